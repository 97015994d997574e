#pragma once
#include <vector>

#include "cards/card_value.h"
#include "core/system_base.h"
#include "engine/tween.h"

namespace cr {

/// What the own cards are worth: the hand that they make is named and shines, and a panel tells the chances of better
/// ones.
class TexasHintSystem : public SystemBase {
public:
    TexasHintSystem();
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void HandBegin();
    void StreetEnd();
    void BetDown();
    void Hide();
    void ShowOwnType();
    void ShowOdds();
    void FreshOdds();
    /// Own cards and board; empty for who plays no more.
    static std::vector<CardValue> GetKnown();

    Tween mType, mOdds;
    bool mHasOdds = false;  ///< worth a look
    bool mIsOpen = false;   ///< the player looks
};

}  // namespace cr
