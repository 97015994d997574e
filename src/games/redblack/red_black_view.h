#pragma once
#include <array>

#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "table/table_view.h"

namespace cr {

/// The red versus black table: places and widgets, no game. The systems of a round work on it.
class red_black_view : public TableView {
public:
    struct Nodes {
        Ref<Image> bluePro_img, redPro_img, JokerBlue_img, JokerRed_img;
        Ref<Text> blueRate_txt, redRate_txt;
        Ref<Node> blueResult_tr, redResult_tr, trend_tr, blueRays_tr, redRays_tr;
        Ref<Node> blackHighTip_tr, redHighTip_tr, resultHighTip_tr, nonRaycast_tr;
        Ref<Node> chips_tr, choose_tr, waitNextTip_tr, waitNextTipCenter_tr;
        Ref<Text> waitNextTip_txt;
        Ref<Node> Coins_tr, Number_tr, emojiChat_tr, Time_tr;
        Ref<Image> Time_img, star_img;
        Ref<Text> Time_txt;
        Ref<Node> gameBeginAniNode_tr, redPart, blackPart, vsPart;
        Ref<Node> willBegin_tr, BetStart_tr, winner_tr, wifi;
        Ref<Image> willBeginTop_img, willBeginDown_img, willBeginBand_img;
        Ref<Text> willBeginLabel_txt, winner_txt;
        Ref<Node> commonBtn_tr, BtnClose_tr;
    } mNodes;

    // By the numbers that the game uses everywhere: chips, areas, seats, cards.
    template <class T, size_t N>
    using Refs = std::array<Ref<T>, N>;
    Refs<Node, 5> mChips, mChipSels;
    Refs<Text, 5> mChipText;
    Refs<Node, 3> mAreas, mAreaRects, mStarPoses, mSelfMarks, mLost;
    Refs<Text, 3> mSelfCoins, mTotalCoins;
    Refs<Node, 8> mHeades;
    Refs<Node, 6> mCards, mCardPoses;
    std::shared_ptr<const Curve> GetCurve(size_t i) const;

    /// Everything as it was at first, for the next round. What the player has opened above the table stays open.
    void Renew();

    /// Announces the bets or the result. Seconds.
    float TransitAniBegin(bool isBetStart);
    void ShowWinner(const std::string& words);
    void TransitAniEnd();

    void OnCreate() override;
    void SetChildSortingOrder(int rootOrder) override;

private:
    void FindParts();
    void Announce();
    void Call(const Ref<Node>& words, float seconds);
    Tween mBanner, mCall;
};

}  // namespace cr
