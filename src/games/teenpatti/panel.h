#pragma once
#include "core/system_base.h"
#include "engine/math.h"
#include "engine/tween.h"

namespace cr {

class TeenPattiData;

/// What the player can do and what it costs; out of turn, the table's limits in its place.
class TeenPattiPanelSystem : public SystemBase {
public:
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void Fresh(TeenPattiData& table);
    void FreshLimits(TeenPattiData& table);
    void FreshAwaited(TeenPattiData& table);
    void ShowQuestion(TeenPattiData& table);
    void FreshMoneyWarning(TeenPattiData& table);
    void StartTwinkle();
    void EndTwinkle();
    void Paint(bool isRed);

    Tween mTwinkle;
    Color mBetColor;          ///< of the bet's button, while nothing blinks
    bool mIsFinally = false;  ///< for the last stake, more blinks
};

}  // namespace cr
