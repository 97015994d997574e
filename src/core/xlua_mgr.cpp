/*
 * Binds the configuration tables of the scripts to C++ objects and passes each query on to the Lua
 * method of the same name. Init makes the environment with a loader that reads modules from the
 * assets, then LoadLua runs the main script, and only after that has succeeded are the globals
 * fetched into the tables. The tables hold on to what the globals were at that moment, so whoever
 * runs scripts again has to bind again.
 */
#include "core/xlua_mgr.h"

#include "core/lua_bind.h"
#include "engine/assets.h"
#include "engine/log.h"

namespace cr {

bool lua_table_interface::ContainKey_int(int id) const {
    return CallLuaMethod<bool>(mTable, "ContainKey_int", id);
}
int lua_table_interface::GetInt(int id, std::string_view field) const {
    return CallLuaMethod<int>(mTable, "GetInt", id, field);
}
std::string lua_table_interface::GetStr(int id, std::string_view field) const {
    return CallLuaMethod<std::string>(mTable, "GetStr", id, field);
}
float lua_table_interface::GetFloat(int id, std::string_view field) const {
    return CallLuaMethod<float>(mTable, "GetFloat", id, field);
}
std::vector<int> lua_table_interface::GetKeys() const {
    return CallLuaMethod<std::vector<int>>(mTable, "GetKeys");
}
int lua_table_interface::GetLength() const {
    return CallLuaMethod<int>(mTable, "GetLength");
}

bool singleValue_interface::ContainKey_str(std::string_view key) const {
    return CallLuaMethod<bool>(mTable, "ContainKey_str", key);
}
int singleValue_interface::GetInt(std::string_view key, std::string_view field) const {
    return CallLuaMethod<int>(mTable, "GetInt", key, field);
}

float view_effect::GetFloat(std::string_view key) const {
    return CallLuaMethod<float>(mTable, "GetFloat", key);
}
int view_effect::GetAudioInt(std::string_view key) const {
    // Tested here because a table that is not there would otherwise answer 0, which can't be told
    // from a sound id.
    return mTable ? CallLuaMethod<int>(mTable, "GetAudioInt", key) : -1;
}
Vec3 view_effect::GetVector3(std::string_view key) const {
    return CallLuaMethod<Vec3>(mTable, "GetVector3", key);
}
int view_effect::GetDropNumber(int pickCard) const {
    return CallLuaMethod<int>(mTable, "GetDropNumber", pickCard);
}

LuaRef IGetServerLua::GetLuaServer(std::string_view name) const {
    return CallLuaMethod<LuaRef>(mTable, "GetLuaServer", name);
}

namespace {

/// A script that returns the names of the modules below a folder.
std::string ListModules(const Assets& assets, std::string_view folder) {
    std::string names;
    // Files a/b.txt and a/c.txt give "return {[[a/b]],[[a/c]],}". Long brackets keep Lua from
    // reading escapes in the paths, and it allows the last comma.
    for (const std::string& file : assets.List(folder))
        if (file.ends_with(".txt")) names += fmt::format("[[{}]],", file.substr(0, file.size() - 4));
    return "return {" + names + "}";
}

}  // namespace

void XLuaMgr::Init() {
    // The loader of all modules. A name that ends in a slash asks for the list of the modules
    // below that folder and gets it as a script of its own; any other is read from its .txt file.
    mEnv = LuaEnv::Make([](const std::string& module) -> std::optional<std::string> {
        Assets& assets = Engine::Get().GetAssets();
        if (module.ends_with('/')) return ListModules(assets, module.substr(0, module.size() - 1));
        const std::string file = module + ".txt";
        // Has is asked first because GetBytes warns about what it can't find.
        return assets.Has(file) ? assets.GetBytes(file) : std::nullopt;
    });
    LoadLua();
}

void XLuaMgr::LoadLua() {
    std::string fault;
    // When the script fails, the tables stay as they were: empty at the start, the former ones
    // after ReloadLua.
    if (mEnv->Require("lua_txt/luamain", &fault))
        LuaInterfaceInit();
    else
        LogError("lua do string wrong!{}", fault);
}

void XLuaMgr::ReloadLua() {
    // Lua's require hands back a loaded module without running it again, so they are forgotten
    // first.
    mEnv->Forget("lua_txt");
    mEnv->Forget("lua_table");
    LoadLua();
}

void XLuaMgr::LoadStoreConfig(bool isGold) {
    const char* module = isGold ? "lua_table/buy_gold/buy_gold" : "lua_table/buy_diamonds/buying_diamonds";
    mEnv->Forget(module);
    // On failure the former table stays bound.
    if (!mEnv->Require(module)) return;
    if (isGold)
        buy_gold.mTable = mEnv->GetGlobal("buy_gold");
    else
        buying_diamonds.mTable = mEnv->GetGlobal("buying_diamonds");
}

void XLuaMgr::LuaInterfaceInit() {
    // Generic, as the tables have several types; each has XLuaMgr as a friend, which opens its
    // mTable.
    auto bind = [&](auto& table, const char* global) { table.mTable = mEnv->GetGlobal(global); };
    bind(mViewEffect, "view_effect");
    bind(sevendays_reward, "sevendays_reward");
    bind(buying_diamonds, "buying_diamonds");
    bind(buy_gold, "buy_gold");
    bind(sound_effects, "sound_effects");
    bind(phrase_chat, "phrase_chat");
    // The global's name can differ from the member's, here and for a few others below, and it is
    // the string that must agree with the scripts.
    bind(lvup_reward, "level");
    bind(item, "item");
    bind(emoji, "emoji");
    bind(animation_emoji, "animation_emoji");
    bind(spin_condition, "spin_condition");
    bind(spin_reward, "spin_reward");
    bind(activity_open, "activity_open");
    bind(detail, "details");
    bind(detsingle_valueail, "single_value");
    bind(buyPrivateChat, "buy_private_chat");
    bind(online_reward, "online_reward");
    bind(exchange_gold, "exchange_gold");
    bind(exchange_gem, "exchange_gems");
    bind(special_offer, "special_offer");
    bind(season, "season");
    bind(prix, "prix");
    bind(details_gold, "details_gold");
    bind(details_gems, "details_gems");
    bind(area, "area");
    bind(all_active, "activity_interface");
    bind(ads_interface, "ads_interface");
    bind(language_country, "language_country");
    bind(server_ip, "server_ip");
    bind(country_server, "country_server");
    bind(season_rank_award, "season_rank_award");
    bind(local_server_lua, "local_server_lua");
    bind(send_gems, "send_gems");
}

int singleValue::GetInt(std::string_view key) {
    const auto& lua = XLuaMgr::Instance()->detsingle_valueail;
    // Without the table the answer is -1; with it, a missing key gives 0.
    return lua ? lua.GetInt(key, "value") : -1;
}

}  // namespace cr
