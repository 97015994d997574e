/*
 * Runs a red-black round as three stages: entering the table, betting, and the result. The latter
 * two fill a step list in begin() and play it; end() brings the steps to rest and empties the
 * list, so a stage has to end before it begins again. The stages share the round's data object,
 * whose view may be missing and is therefore checked before use. A result message first puts the
 * faces on the cards and then starts the settlement.
 */
#include "games/redblack/stages.h"

#include "cards/card_value.h"
#include "contracts/game_redblack.pb.h"
#include "games/redblack/red_black_data.h"
#include "games/redblack/red_black_view.h"
#include "games/redblack/steps.h"
#include "lobby/game_lobby.h"
#include "table/table_view.h"

namespace cr {
namespace {

constexpr int kShowsChoice = 1;

class EnterGame : public IGameStage {
public:
    explicit EnterGame(RedBlackFightData& data) : mData(data) {}
    int stageName() const override { return RedBlackFightStages::eEnterGame; }
    void begin() override {
        // mShown is static, so a later stage object still finds the open table and renews it
        // instead of opening a second one.
        if (auto* view = mShown.Get()) {
            view->Renew();
        } else {
            ShowTable("red_black_view");
            mShown = mData.mView;
        }
        // Who comes in the middle of a result has nothing to do yet.
        mWait = After(kPatience, [this] {
            if (mData.mView) mData.mView->mNodes.waitNextTipCenter_tr->SetActive(true);
        });
    }
    void end() override {
        mWait.Kill();
        if (mData.mView) mData.mView->mNodes.waitNextTipCenter_tr->SetActive(false);
    }

private:
    static constexpr float kPatience = 1.5f;
    static inline Ref<red_black_view> mShown;
    RedBlackFightData& mData;
    OwnTween mWait;
};

class RoundBegin : public IGameStage {
public:
    explicit RoundBegin(RedBlackFightData& data) : mData(data) {}
    int stageName() const override { return RedBlackFightStages::eRoundBegin; }
    void begin() override {
        constexpr float kBeforeClock = .6f;
        auto& steps = mSteps.list;
        // mBetEndTime is in milliseconds, server time and mBetTime in seconds. With 15 seconds to
        // bet and the end at 100, time 85 leaves 15, which is not late; at 86 only 14 are left and
        // the opening is skipped.
        const bool isLate = mData.mBetEndTime / 1000 - GameLobby::Instance()->ServerTime() < mData.mBetTime;
        if (isLate) {
            LayCards();
            // Who has only lost the link for a moment bets on.
            if (RedBlackFightData::mSeenRound != mData.mBetEndTime) ShowLate();
        } else {
            // The end time serves as the round's mark; being static, it is still there when a new
            // data object takes over.
            RedBlackFightData::mSeenRound = mData.mBetEndTime;
            steps.push_back(MakeVersus(mData));
            steps.push_back(MakeDeal(mData));
        }
        steps.push_back(MakeNotice([] { Tell(eMsg::eRBBeginAniDown); }, 0));
        // On time, this comes at 1.85 + 1.2 = 3.05 seconds and the clock at 3.65; for a late
        // player the clock starts after .6.
        steps.push_back(MakeNotice([] { Tell(eMsg::eFreshUI, kShowsChoice); }, kBeforeClock));
        steps.push_back(MakeCountdown(mData));
        mSteps.Play();
    }
    void end() override {
        mSteps.End();
        if (mData.mView) mData.mView->TransitAniEnd();
    }

private:
    /// The round has long begun; the next one is for this player too.
    void ShowLate() {
        CloseBets(mData);
        if (mData.mView) mData.mView->mNodes.waitNextTipCenter_tr->SetActive(true);
    }
    // Puts the cards where the deal would have left them, since a late player gets no deal step.
    void LayCards() {
        if (!mData.mView) return;
        for (size_t i = 0; i < mData.mView->mCards.size(); ++i) {
            auto& card = mData.mView->mCards[i];
            card->SetLocalPosition(mData.mView->mCardPoses[i]->GetLocalPosition());
            card->SetActive(true);
        }
    }
    RedBlackFightData& mData;
    RBSteps mSteps;
};

class Settlement : public IGameStage {
public:
    explicit Settlement(RedBlackFightData& data) : mData(data) {}
    int stageName() const override { return RedBlackFightStages::eSettlement; }
    void begin() override {
        constexpr float kBanner = 1.8f;
        // Ending the betting stage stops its clock but closes nothing, so bets are closed here in
        // case time was left.
        CloseBets(mData);
        auto& steps = mSteps.list;
        steps.push_back(MakeOpenHands(mData));
        steps.push_back(MakeFrameLight(mData));
        steps.push_back(MakeWinGolds(mData));
        steps.push_back(MakeShowWin(mData));
        if (mData.mView) {
            mData.mView->mNodes.waitNextTipCenter_tr->SetActive(false);
            mData.mView->TransitAniBegin(false);
        }
        mSteps.Play(kBanner);
        mData.SetCurrentSelectChip(-1, false);
        Tell(eMsg::eFreshUI, kShowsChoice);
    }
    void end() override {
        mSteps.End();
        if (mData.mView) mData.mView->TransitAniEnd();
    }

private:
    RedBlackFightData& mData;
    RBSteps mSteps;
};

/// On the cards that still lie face down. False: some are missing.
bool ShowFaces(RedBlackFightData& data) {
    std::vector<int> cards;
    for (auto* hand : {&data.mSettle->bluecard(), &data.mSettle->redcard()})
        cards.insert(cards.end(), hand->cards().begin(), hand->cards().end());
    // Blue's cards come first, then red's, matched to the view by index. Without a view no face is
    // set, but the count still decides whether the settlement plays.
    for (size_t i = 0; data.mView && i < std::min(cards.size(), data.mView->mCards.size()); ++i) {
        const GinVodiData card(cards[i]);
        data.mView->mCards[i]->Get<Image>()->SetSprite(GinVodiData::GetPokerSprite(card.mSuit, card.mRank));
    }
    if (cards.size() >= 6) return true;
    LogError("the result has only {} cards", cards.size());
    return false;
}

}  // namespace

void RedBlackFightStages::InitStage() {
    mStages.push_back(std::make_unique<EnterGame>(mData));
    mStages.push_back(std::make_unique<RoundBegin>(mData));
    mStages.push_back(std::make_unique<Settlement>(mData));
}

std::span<const eMsg> RedBlackFightStages::Hears() const {
    static constexpr eMsg kHeard[] = {eMsg::ePlayStage, eMsg::eRBSettlement};
    return kHeard;
}

bool RedBlackFightStages::HandleMsgSub(int sender, eMsg id, const Extra& extra) {
    if (id != eMsg::eRBSettlement) return StageSystem::HandleMsgSub(sender, id, extra);
    if (ShowFaces(mData)) PlayStage(eSettlement);
    return false;
}

}  // namespace cr
