/*
 * Hands the life of a view to a Lua table. LuaViews makes the interpreter and finds scripts among
 * the assets; UILua asks the scripts' manager for the table of its node's name, then passes
 * creation, showing, frames, messages and hiding on to it.
 */
#include "core/ui_lua.h"

#include "core/back_key.h"
#include "core/lua_bind.h"
#include "core/lua_helper.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/log.h"

namespace cr {

void LuaViews::Init() {
    luaEnv = LuaEnv::Make([](const std::string& n) -> std::optional<std::string> {
        LogInfo("load lua file : {}", n);
        Assets& assets = Engine::Get().GetAssets();
        const std::string scripts = "lua_txt/lua_script/";
        // The first file that exists wins, so a module hides a view script of the same name.
        for (auto& file : {scripts + "module/" + n + ".lua.txt", scripts + "ui/" + n + ".lua.txt",
                           scripts + "lib/" + n + ".lua.txt", "lua_table/" + n + "/" + n + ".txt"})
            if (assets.Has(file)) return assets.GetBytes(file);
        return {};
    });
    LuaHelper::Install(luaEnv->Get());
    if (luaEnv->Require("main")) iluaManage = luaEnv->GetGlobal("luaManager");
}

void UILua::OnCreate() {
    RoomHooks::Get().scripts.prepare();
    const std::string name = GetNode()->GetName();
    iluaView = CallLuaMethod<LuaRef>(LuaViews::Instance()->iluaManage, "LoadLuaFile", name);
    if (!iluaView) {
        LogError("no script of the view {}", name);
        // UIBase::OnCreate is skipped, so the node never joins the UI parent and isInit stays
        // false.
        return GetNode()->Destroy();
    }
    UIBase::OnCreate();
    CallLuaMethod(iluaView, "OnCreate_Lua", GetNode(), static_cast<Component*>(this));
}

void UILua::OnUpdate() {
    // One failed call clears the flag for good, so a faulty Update_Lua isn't run again in the next
    // frame.
    if (mUpdates) mUpdates = CallLuaMethod<LuaDone>(iluaView, "Update_Lua").ok;
}

void UILua::OnShow(const Args& args) {
    UIBase::OnShow(args);
    if (GetViewType() == ViewType::Pop)
        BackKey::Set(GetNode(), [this] { UIManager::Instance()->CloseView(GetNode()->GetName(), this); });
    CallLuaMethod(iluaView, "OnShow_Lua", args);
    // Ids of an earlier show go first; otherwise a second OnShow without a hide between would
    // overwrite mMsgs and leave them registered.
    UnRegistMsgs();
    mMsgs = CallLuaMethod<std::vector<int>>(iluaView, "SetMsg_Lua");
    for (int id : mMsgs) MsgMgr::Instance()->Regist(static_cast<eMsg>(id), this);
}

void UILua::OnHide() {
    UIBase::OnHide();
    CallLuaMethod(iluaView, "OnHide_Lua");
    UnRegistMsgs();
}

void UILua::OnRelease() {
    // Copied before the base destroys the node, as unloading needs it last.
    const std::string name = GetNode()->GetName();
    UIBase::OnRelease();
    CallLuaMethod(iluaView, "OnDestroy_Lua");
    LogWarning("卸载lua文件{}", name);
    CallLuaMethod(LuaViews::Instance()->iluaManage, "UnLoadLuaFile", name);
}

void UILua::UnRegistMsgs() {
    // mMsgs is emptied before the loop, so OnDestroy after OnHide finds nothing left to do.
    for (int id : std::exchange(mMsgs, {})) MsgMgr::Instance()->UnRegist(static_cast<eMsg>(id), this);
}

ViewType UILua::GetViewType() const {
    const auto type = static_cast<ViewType>(CallLuaMethod<int>(iluaView, "GetViewType_Lua"));
    return type == ViewType::Pop || type == ViewType::Notice || type == ViewType::Top ? type : ViewType::Normal;
}

bool UILua::HandleMsg(int sender, eMsg id, const Extra&) {
    return CallLuaMethod<bool>(iluaView, "HandleMsg_Lua", sender, id);
}

}  // namespace cr
