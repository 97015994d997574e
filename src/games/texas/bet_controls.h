#pragma once
#include <cstdint>

#include "contracts/msg_id.h"
#include "core/system_base.h"
#include "engine/tween.h"

namespace google::protobuf {
class Message;
}

namespace cr {

/// What the own player may do: now, in a panel for raises, or as soon as the turn comes.
class TexasBetBtnSystem : public SystemBase {
public:
    TexasBetBtnSystem();
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    enum ePredic { eNone, eFold, eCheck, eCall, eAnyCall };

    void Bind();
    void BindRaise();

    // --- The turn
    void TurnBegin();
    void BetDown();
    void Fresh();
    void ShowActions(bool isOpen);
    void SendBet(int64_t chips);
    void SendFold();
    void Send(eMsgId id, const google::protobuf::Message& choice);

    // --- Before it
    void FreshPredic();
    void HidePredic();
    void Choose(ePredic what);
    void DoPredic(ePredic what);

    // --- The panel for raises
    void OpenRaise();
    void SetRaise(int64_t chips, bool moveSlider = true);
    void Slide(float part);

    Tween mAnswer;  ///< runs while the server has yet to say what became of the choice
    ePredic mPredic = eNone;
    int64_t mPredicCall = 0;  ///< the price that was agreed to
    int64_t mRaise = 0, mLeast = 0, mMost = 0;
    int64_t mTicked = 0;  ///< the amount at the slider's last sound, and when that was
    double mTickTime = 0;
};

}  // namespace cr
