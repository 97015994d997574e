#pragma once
#include <array>
#include <memory>

#include "core/system_base.h"
#include "engine/tween.h"

namespace cr {

class TexasHead;

/// The five seats: who sits there with how many chips, whose turn it is, what they have bet; and the pot, where the
/// bets go when a betting round ends.
class TexasPlayerSystem : public SystemBase {
public:
    TexasPlayerSystem();
    ~TexasPlayerSystem() override;
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void CreateHeads();
    void Fresh(int seat);
    void FreshBet(int seat);
    void DropHands();
    void FreshOwnGold();
    void FreshAll();
    void ShowTurn();
    void EndTurn();
    void CollectBets();
    void ShowPot();

    std::array<std::unique_ptr<TexasHead>, 5> mHeads;
    TexasHead* mTimed = nullptr;
    Tween mCollect;
    int64_t mPotShown = 0;
    bool mHasRest = false;  ///< the gold beside the table has been shown
};

}  // namespace cr
