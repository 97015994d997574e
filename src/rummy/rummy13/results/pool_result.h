#pragma once
#include "core/msg_mgr.h"
#include "rummy/table/result_view.h"

namespace cr {

struct S2CMsgData;

/// The end of a pool. The server may begin another one at the same table.
class poolJiesuanResult_view : public GameResultView, public IMsg {
public:
    static inline Ref<poolJiesuanResult_view> mIns;
    static bool IsOpen() { return mIns && !mIns->isHide; }
    static void OpenView();  ///< once

    poolJiesuanResult_view() : GameResultView("PoolRummy_Settle_Time") {}
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnRelease() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Leave() override;
    void NewGame() override;
    void NewTable(const S2CMsgData& data);
};

}  // namespace cr
