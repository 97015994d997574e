#pragma once
#include "core/button_warp.h"
#include "core/system_base.h"

namespace cr {

class poker_view;

/// What the own player may do: now, in a panel for raises, or as soon as the turn comes.
class TexasBetBtnSystem : public SystemBase {
public:
    TexasBetBtnSystem();
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    enum ePredic { eNone, eFold, eCheck, eCall, eAnyCall };

    void Bind();
    void BindRaise();

    // --- The turn
    void TurnBegin();
    void BetDown();
    void ShowActions(bool on);
    void SendBet(int64_t chips);
    void SendFold();

    // --- Before it
    void FreshPredic();
    void HidePredic();
    void Choose(ePredic what);
    void DoPredic(ePredic what);

    // --- The panel for raises
    void OpenRaise();
    void SetRaise(int64_t chips, bool moveSlider = true);
    void Slide(float part);

    ePredic mPredic = eNone;
    int64_t mPredicCall = 0;  ///< the price that was agreed to
    int64_t mRaise = 0, mLeast = 0, mMost = 0;
    int64_t mTicked = 0;  ///< the amount at the slider's last sound, and when that was
    double mTickTime = 0;
};

}  // namespace cr
