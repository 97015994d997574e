#pragma once
#include <array>
#include <map>
#include <span>
#include <vector>

#include "cards/card_value.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/text.h"
#include "table/table_view.h"

namespace cr {

/// The table. It stands for one hand; its systems show what happens on it.
class poker_view : public TableView {
public:
    static constexpr int kSeats = 5, kBoard = 5;  ///< seats from the own one on, as the others sit to its right

    template <class T, size_t N>
    using Refs = std::array<Ref<T>, N>;
    struct Nodes {
        Ref<Node> betTotal1_tr, pile1, pile2, pile3, SettleBack_tr, potName_tr, cardAdd_tr, RatioTexasTypeShow_tr,
            fold_tr, check_tr, call_tr, add_tr, allIn_tr, predicFold_tr, predicCheck_tr, predicCall_tr,
            predicAnyCall_tr, predicFoldChoose_tr, predicCheckChoose_tr, predicCallChoose_tr, predicAnyCallChoose_tr,
            addCoinRoot_tr, addPro_tr, addBtn_tr, subBtn_tr, halfPoolBtn_tr, AllPoolBtn_tr, AllInBtn_tr, backBtn_tr,
            confire_tr, commonBtns_tr, TopEv_tr, waitingPlayer_tr, beginsSoon_tr, selfcoin, AutoBuy_tr, tick,
            ratioResultShow_tr, ratioShowBtn_tr, ratioBtn, eyeShow_tr, robot_tr, robotBtn_tr, Down_tr, BtnClose_tr,
            BtnSwitchTable_tr, PopEmojiShow_tr, tip_tr, wifi, actions_tr;
        Ref<Text> betTotalNum1_txt, settleNum_txt, potName_txt, texasTypeInfo_txt, type_txt, callNum_txt, allInNum_txt,
            predicCallNum_txt, AddBetShow_txt, confire_txt, slider0_txt, slider1_txt, slider2_txt, waitingPlayer_txt,
            remainCoin_txt, halfOneBetNum_txt, buyInNum_txt;
        Refs<Node, 5> turnButtons;   ///< fold, check, call, raise, all-in: what is pressed in the nodes above
        Refs<Node, 4> earlyButtons;  ///< fold, check, call, call any
        Refs<Node, 6> oddsRows;
        Refs<Text, 6> oddsNames, oddsChances;
        Refs<Node, 5> settleCards;  ///< what makes the winning hand, by its ranks
        Refs<Text, 5> settleRanks;
        Refs<Node, 4> subCards;  ///< the kickers
        Refs<Text, 4> subRanks;
    };
    Nodes mNodes;

    // --- By seats and places

    /// What a player has bet in this street.
    struct Bet {
        Ref<Node> root, ground, chip;
        Ref<Text> num, turnState;
    };
    /// A player's head; none before it is made.
    struct Head {
        Ref<Node> root, bar, coinControl, plate, fold, observer, allIn, dark, flame, win;
        Ref<Text> coinNum;
    };
    Node* GetHead(int seat) const { return mHeads[static_cast<size_t>(seat)].Get(); }  ///< where it stands
    const Head& MakeHead(int seat);
    const Head& GetHeadUi(int seat) const { return mHeadUis[static_cast<size_t>(seat)]; }
    const Bet& GetBet(int seat) const { return mBets[static_cast<size_t>(seat)]; }
    Node* GetDealCard(int card) const { return mDealCards[static_cast<size_t>(card)].Get(); }  ///< two for each seat
    Node* GetDeskCard(int place) const { return mDeskCards[static_cast<size_t>(place)].Get(); }
    WarpTransePress* GetPanels() const { return GetBar() ? GetBar()->GetTranseClick() : nullptr; }

    // --- Cards that lie open

    void SetFace(Node* card, CardValue value);
    /// These shine, and those of before no longer.
    void Light(std::span<const CardValue> cards);
    /// These are in the shade, and those of before no longer.
    void Darken(std::vector<Ref<Node>> nodes);
    Node* FindCard(CardValue value) const;  ///< none: lies not open

    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void TakePlaces();

    static const ViewNodes<poker_view> kCounted;
    Refs<Node, kSeats> mHeads, mBetRoots;
    std::array<Head, kSeats> mHeadUis;
    std::array<Bet, kSeats> mBets;
    Refs<Node, 2 * kSeats> mDealCards;
    Refs<Node, kBoard> mDeskCards;
    std::map<CardValue, Ref<Node>> mOpenCards;
    std::vector<Ref<Node>> mLit, mDark;
};

}  // namespace cr
