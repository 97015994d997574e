#pragma once
#include "core/msg_mgr.h"
#include "core/ui_base.h"
#include "engine/tween.h"

namespace cr {

struct S2CMsgData;

/// The end of a pool: who has won it, and another one if the player likes. After a while it leaves by itself.
class poolJiesuanResult_view : public UIBase, public IMsg {
public:
    static inline Ref<poolJiesuanResult_view> mIns;
    static bool IsOpen() { return mIns && !mIns->isHide; }
    static void OpenView();  ///< once

    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnHide() override;
    void OnRelease() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void ShowView();
    void Fill();
    void CountDown();
    void ClosePage();
    void Leave();
    void NewPool();
    void NewTable(const S2CMsgData& data);

    Tween surplusTween;
    int mSeconds = 0;
};

}  // namespace cr
