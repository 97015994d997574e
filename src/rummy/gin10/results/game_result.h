#pragma once
#include "core/msg_mgr.h"
#include "rummy/table/result_view.h"

namespace cr {

enum class eGinJiesuanResultType { NormalWin, NormalLose, OpExistWin, End };

/// The end of a 10-card game. It waits for the board of the last round (eShowGinJiesuanResultView), unless there is
/// none to wait for.
class GinJiesuanResult_view : public GameResultView, public IMsg {
public:
    /// Set before it is opened, by its name.
    static inline eGinJiesuanResultType mJiesuanType = eGinJiesuanResultType::End;

    GinJiesuanResult_view() : GameResultView("GinRummy_Settle_Time") {}
    void OnShow(const Args& args) override;
    void OnRelease() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void FillPlayers(bool isNormalLose);
    void Appear();
    void Leave() override { Quit(false); }
    void NewGame() override;
    void Quit(bool isQuit);

    eGinJiesuanResultType mCurJiesuanType = eGinJiesuanResultType::End;
    bool mIsFilled = false, mIsWaiting = false;
};

}  // namespace cr
