#pragma once
#include <vector>

#include "core/lua_env.h"
#include "core/msg_mgr.h"
#include "core/ui_base.h"

namespace cr {

/// The interpreter of the view scripts, made with the first of them. They reach the client through LuaHelper only.
class LuaViews : public Singleton<LuaViews> {
public:
    std::shared_ptr<LuaEnv> luaEnv;
    LuaRef iluaManage;  ///< LoadLuaFile and UnLoadLuaFile, by the name of a view

    void Init() override;
    void ReleaseIns() override {}

private:
    friend Singleton;
    LuaViews() = default;
};

/// A view whose doings are written in Lua; open it with isLua. assets/lua_txt/lua_script/ui has an example.
class UILua : public UIBase, public IMsg {
public:
    void OnCreate() override;
    void OnUpdate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnRelease() override;
    void OnDestroy() override { UnRegistMsgs(); }
    ViewType GetViewType() const override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void UnRegistMsgs();
    LuaRef iluaView;
    std::vector<int> mMsgs;
    bool mUpdates = true;  ///< until its frame step fails
};

}  // namespace cr
