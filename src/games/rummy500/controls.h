#pragma once
#include <optional>

#include "games/rummy500/rummy500_data.h"
#include "table/card_single_get.h"
#include "table/way_out.h"

namespace cr {

/// What the player touches besides the cards, and the words that say what can be done now.
class Rummy500BtnListenerSystem : public SystemBase {
public:
    explicit Rummy500BtnListenerSystem(Rummy500Data& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

    static Node* FindOpenCard(CardValue card);  ///< in the open pile of the running table

private:
    void BindTable();
    void Fresh();
    void FreshHost();
    std::string GetAdvice() const;
    void ShowFinger();
    struct Touch {
        Vec3 at;
        float turn = 0;  ///< 0: the finger comes from below
    };
    std::optional<Touch> GetNextTouch() const;

    void OnClickPack();
    void OnClickPile();
    void OnClickHint();
    void OnClickSort();
    void OnClickMeld(int slot);
    void Go(WayOut::eWay way, Action go);

    void OpenPile();
    void ClosePile();
    void FreshPile();

    Rummy500Data& mData;
    std::vector<R500Cards> mHints;  ///< of the hand as it is now
    size_t mHintIndex = 0;
    bool mHasThrown = false;            ///< the last card, by itself, in this turn
    R500Cards mHintsFor;                ///< the hand that they were sought for
    std::vector<Ref<Node>> mPileCards;  ///< in the open pile
    R500Cards mPileShown;
};

}  // namespace cr
