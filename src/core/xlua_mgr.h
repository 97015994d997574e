#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/lua_env.h"
#include "core/singleton.h"
#include "engine/math.h"

// The configuration tables. Each is a global of the scripts that answers the calls below; on a table that is not
// there, and for a row or field that is missing, the answer is 0 or an empty text.

namespace cr {

/// Rows by number.
class lua_table_interface {
public:
    explicit operator bool() const { return static_cast<bool>(mTable); }
    bool ContainKey_int(int id) const;
    int GetInt(int id, std::string_view field) const;
    std::string GetStr(int id, std::string_view field) const;
    float GetFloat(int id, std::string_view field) const;
    std::vector<int> GetKeys() const;  ///< in rising order
    int GetLength() const;

private:
    friend class XLuaMgr;
    LuaRef mTable;
};

/// Entries by name.
class singleValue_interface {
public:
    explicit operator bool() const { return static_cast<bool>(mTable); }
    bool ContainKey_str(std::string_view key) const;
    int GetInt(std::string_view key, std::string_view field) const;

private:
    friend class XLuaMgr;
    LuaRef mTable;
};

/// Times, lengths, colours and sounds of the table effects.
class view_effect {
public:
    explicit operator bool() const { return static_cast<bool>(mTable); }
    float GetFloat(std::string_view key) const;
    int GetAudioInt(std::string_view key) const;  ///< a sound id; -1: none
    Vec3 GetVector3(std::string_view key) const;
    int GetDropNumber(int pickCard) const;  ///< points that a drop costs

private:
    friend class XLuaMgr;
    LuaRef mTable;
};

/// The servers of the tutorial tables, as scripts: GetLuaServer gives the table to call (lua_bind.h).
class IGetServerLua {
public:
    explicit operator bool() const { return static_cast<bool>(mTable); }
    LuaRef GetLuaServer(std::string_view name) const;

private:
    friend class XLuaMgr;
    LuaRef mTable;
};

class XLuaMgr : public Singleton<XLuaMgr> {
public:
    view_effect mViewEffect;
    lua_table_interface sevendays_reward, buying_diamonds, buy_gold, sound_effects, phrase_chat, lvup_reward, item,
        emoji, animation_emoji, spin_condition, spin_reward, activity_open, detail, buyPrivateChat, online_reward,
        exchange_gold, exchange_gem, special_offer, season, prix, details_gold, details_gems, area, all_active,
        ads_interface, language_country, server_ip, season_rank_award, send_gems;
    singleValue_interface detsingle_valueail, country_server;
    IGetServerLua local_server_lua;

    static LuaEnv& env() { return *Instance()->mEnv; }

    void Init() override;
    void LoadLua();
    void ReloadLua();  ///< reads every configuration script again
    void LoadStoreConfig(bool isGold);
    void ReleaseIns() override {}

private:
    friend Singleton;
    XLuaMgr() = default;
    void LuaInterfaceInit();

    std::shared_ptr<LuaEnv> mEnv;
};

/// The single named numbers.
struct singleValue {
    static int GetInt(std::string_view key);  ///< -1 without the table
};

}  // namespace cr
