#pragma once
#include <vector>

#include "core/msg_mgr.h"
#include "rummy/table/game_view.h"

namespace cr {

/// A part of the table's view that listens to the bus between Init and Close. Others hear the same messages.
class BusModel : public IGameViewFunctionModel, public IMsg {
public:
    void Init(game_view& view) override {
        mView = &view;
        for (eMsg id : mMs) MsgMgr::Instance()->Regist(id, this);
        OnInit(view);
    }
    void Close() override {
        OnClose();
        for (eMsg id : mMs) MsgMgr::Instance()->UnRegist(id, this);
    }
    bool HandleMsg(int sender, eMsg id, const Extra& extra) final {
        if (mView) OnMsg(id, extra);
        return false;
    }

protected:
    explicit BusModel(std::vector<eMsg> ms, const std::vector<eMsg>& more = {}) : mMs(std::move(ms)) {
        mMs.insert(mMs.end(), more.begin(), more.end());
    }
    virtual void OnInit(game_view& view) {}
    virtual void OnClose() {}
    virtual void OnMsg(eMsg id, const Extra& extra) = 0;

    Ref<game_view> mView;

private:
    std::vector<eMsg> mMs;
};

}  // namespace cr
