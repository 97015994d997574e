#pragma once
#include <array>

#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "table/round_banner.h"
#include "table/table_view.h"

namespace cr {

/// The table. It stands for one round; its systems show what happens on it.
class teenPatti_view : public TableView {
public:
    static constexpr int kSeats = 5;  ///< from the own one on, as the others sit to its right

    struct Nodes {
        /// A seat's cards, and what is said of them.
        struct Cards {
            Ref<Node> root, parent, see, packed, compared, kind, won;
            Ref<Text> kindWord, wonWord;
        };
        std::array<Ref<Node>, kSeats> heads, hands;  ///< where they float, and lie
        Ref<Node> banner, dealCardRoot_tr, operatorNode_tr, BtnPack_tr, btnShow_tr, BtnBlind_tr, btnReduce_tr,
            btnAdd_tr, chip_coin_tr, chip_gem_tr, infoShowAreaNode_tr, thanCard_tr, chipsNodeParent_tr, deskChips_tr,
            deskNode_tr, pile_tr, affirmThanCard_tr, btn_no_tr, btn_yes_tr, Down_tr, btnBack_tr, BtnSwitchTable_tr,
            firstView_tr, popShow_tr, trusteeship_tr, trusteCancel_tr, won_tr, share_txt, awaited_tr, wifi, turn_tr;
        Ref<Image> forceResultTopBg_tr, forceResultDownBg_tr;
        Ref<Text> btnShow_txt, BtnBlind_label_txt, chipContent_txt, ask_txt, blinds_txt, bootValue_txt, maxChaal_txt,
            maxPot_txt, totalChips_txt, won_txt, awaited_txt, forceResult_txt;
    };
    Nodes mNodes;
    /// Made by the heads' system.
    std::array<Ref<Node>, kSeats> mHeads;
    Ref<Text> mOwnMoney;

    const Nodes::Cards& GetCards(int pos) const;  ///< empty for no seat
    Node* GetHeadPlace(int pos) const;
    /// The middle of a seat's head, for what lies in this node; its own place for no seat.
    Vec3 GetHeadPlaceIn(int pos, const Node* node) const;

    RoundBanner mBanner;
    void ShowPot(bool on = true);  ///< in its place

    void OnCreate() override;
    void OnShow(const Args& args) override;

protected:
private:
    void TakePlaces();
    std::array<Nodes::Cards, kSeats> mCards;
    void ShowWaiting();
    Vec3 mPotPlace{0};
};

}  // namespace cr
