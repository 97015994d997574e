/*
 * Plays rummy rounds through the client's Gin13Rummy flow and compares its hand, gold, stock and
 * pile with the server state read by GetTruth. PlayTest supplies the player: Enter takes a seat,
 * Play makes one sensible move at a time, and HandleMsg counts the start and game-over messages on
 * which the waits depend. The tests of a return play to a chosen moment, cut the link, set
 * mStarted to zero and wait for the next start message before comparing. TroubleTest swaps the
 * sensible player for one who moves partly by chance.
 */
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "lobby/contests.h"
#include "rummy/rummy13/entries.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/game_view.h"
#include "rummy/table/hand.h"
#include "rummy/table/play_rig.h"
#include "standin/hand_search.h"

/// Whole rounds at the tables of the stand-in server, without the table's view: what the flow knows must be what the
/// server knows.
namespace cr {
namespace {

using enum eMsgId;

class PlayTest : public PlayRig, public IMsg {
protected:
    PlayTest() : PlayRig(RegistRummy13) {
        for (eMsg id : {eMsg::eGameOverCallback, eMsg::eStartGame}) MsgMgr::Instance()->Regist(id, this);
    }
    bool HandleMsg(int, eMsg id, const Extra&) override {
        // Only two ids are registered, so whatever is not a start counts as a game over.
        ++(id == eMsg::eStartGame ? mStarted : mOver);
        // The winner is kept at the first game over after mOver was reset; later rounds leave it
        // alone.
        if (id == eMsg::eGameOverCallback && mOver == 1) mFirstWinner = Flow().mWiner();
        return false;
    }

    static Gin13Rummy& Flow() { return *Gin13Rummy::Instance(); }

    void Enter(PlayMethodType game) {
        AskForSeat(game);
        ASSERT_TRUE(Until([] { return Gin13Rummy::mIsInGame() && Flow().mSelfPlayer(); }, .01));
    }
    void SignUp() {
        gin::role::PrixSignUpC2S sign;
        sign.set_gametype(100);
        GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_PRIX_SIGNUP, sign);
        // The sign-up must have come back before the tournament is told to begin.
        ASSERT_TRUE(Until([] { return Contests::Get().PSinfo->issigned(); }));
        all.Control("tournament game");
    }
    /// As a good player would: true when something was done.
    bool Play() {
        // Makes at most one move and waits for its effect, so callers can loop until it returns
        // false. False means there is nothing to do at the moment, not that the round has ended.
        auto& flow = Flow();
        const auto self = flow.mSelfPlayer();
        if (!Gin13Rummy::mIsInGame() || !self || flow.isWatcher() || flow.isDroped() || flow.mGameOverData())
            return false;
        // Stands before the check of mDeclareShowData below, which would otherwise return false
        // and leave this player's own hand undeclared. No card is thrown here, hence -1.
        if (self->mActionState() == ePlayerActionState::eDeclaring) {
            Arrange();
            flow.DeclareCard(-1);
            EXPECT_TRUE(Until([&] { return self->mActionState() == ePlayerActionState::eDeclared; }));
            return true;
        }
        if (flow.mDeclareShowData() || flow.isTurnPickCard() || !flow.isCanGetCard()) return false;
        EXPECT_TRUE(flow.SetCachePickCard(pickCardType::mPile, flow.GetTurnData()->pilecard()));
        // The search in Arrange has to see the drawn card too: 13 in hand and one from the pile
        // make 14.
        EXPECT_TRUE(Until([&] { return flow.OriCards().size() == 14; }));
        const CardValue card = Arrange();
        // Arrange has just run CalcStrategy, so mGroups speaks of the hand as it now lies.
        if (flow.mGroups().CanGin()) {
            flow.DeclareCard(flow.mGroups().DeclareDiscardCard());
            EXPECT_TRUE(Until([&] { return flow.mDeclareShowData() != nullptr; }));
        } else {
            flow.DiscardCard(card);
            EXPECT_TRUE(Until([&] { return flow.OriCards().size() == 13; }));
        }
        return true;
    }
    /// Lays the hand as well as it can be. Returns what is missed least.
    static CardValue Arrange() {
        const auto best = standin::HandSearch(Cards(), Flow().mCurrentJoker()).Find();
        CardList order;
        for (auto& group : best.groups)
            for (CardValue card : group) order.emplace_back(card);
        // The discard goes last, and only if the groups left a card over. With 13 of 14 cards
        // grouped, 13 < 14 and it is added; with 13 of 13 grouped nothing is added. A negative
        // discard means there is none.
        if (best.discard >= 0 && order.size() < Flow().mCards().size()) order.emplace_back(best.discard);
        Flow().SetCards(order);
        // Has to follow SetCards, since the strategy is worked out from the new order.
        Flow().CalcStrategy();
        return best.discard;
    }

    int mOver = 0;
    std::string mFirstWinner;
};

TEST_F(PlayTest, EveryGameIsPlayedToItsEndAndGoesOn) {
    for (auto game : {PlayMethodType::Play_13, PlayMethodType::Play_Pool, PlayMethodType::Play_13PRIX}) {
        SCOPED_TRACE(static_cast<int>(game));
        // Sent before the seat is taken; the check of mFirstWinner below counts on this player
        // winning the first round.
        all.Control("luck 1 " + Role());
        if (game == PlayMethodType::Play_13PRIX) SignUp();
        Enter(game);
        // Starts told while Enter was waiting do not count towards the two awaited below.
        mStarted = mOver = 0;
        bool isNext = false;
        ASSERT_TRUE(Passes([&] {
            while (Play()) {
            }
            // The exchange is reached only when mOver is 1 and gives back the old value: false the
            // first time, true afterwards. So the change of table happens once, however often this
            // condition is asked.
            if (game == PlayMethodType::Play_13PRIX && mOver == 1 && !std::exchange(isNext, true)) {
                Flow().AsynCloseWeb();  // each game has a table of its own
                Flow().DropNewGame();
                Flow().ClearGameData();
                GinEntryUtil::enter13PRIX();
            }
            return mStarted >= 2;
        }));
        EXPECT_EQ(mFirstWinner, Role());
        const Truth truth = GetTruth();
        EXPECT_EQ(Flow().mSelfPlayer()->mGamePlayer->info().gold(), truth.money.at(Role()));
        // Sorted on both sides, because Arrange lays the hand in an order of its own.
        EXPECT_EQ(Sorted(Cards()), Sorted(truth.cards.at(Role())));
        Flow().SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
        Flow().QuitGame();
        // The next game of the loop must not begin while the server still holds this table.
        ASSERT_TRUE(Passes([&] { return !GetTruth().table; })) << "the server was told";
    }
}

TEST_F(PlayTest, ALostRoundIsToldAgain) {
    Enter(PlayMethodType::Play_13);
    ASSERT_TRUE(Passes([&] { return Flow().isCanGetCard(); }));
    Flow().SetCachePickCard(pickCardType::mPile, Flow().GetTurnData()->pilecard());
    ASSERT_TRUE(Until([&] { return Flow().OriCards().size() == 14; }));
    const auto hand = Cards();

    CutLink();
    mStarted = 0;
    // 14 and not 13: the card picked before the cut must come back with the hand.
    ASSERT_TRUE(Until([&] { return mStarted == 1 && Flow().mCards().size() == 14; }, 0.001));
    EXPECT_EQ(Sorted(Cards()), Sorted(hand));
    EXPECT_EQ(Flow().GetRemainCardNum(), std::ssize(GetTruth().stock));
    EXPECT_TRUE(Flow().mIsMyTurn() && Flow().isTurnPickCard());
    EXPECT_FALSE(Flow().isRebuild());
    EXPECT_FALSE(Flow().mShowWaitRival());
    // The returned hand must also be playable: the discard has to bring it from 14 to 13.
    Flow().DiscardCard(hand[0]);
    EXPECT_TRUE(Until([&] { return Flow().OriCards().size() == 13; }));
}

/// A rival who has picked and thinks.
TEST_F(PlayTest, AReturnInARivalsTurnKnowsTheStock) {
    Enter(PlayMethodType::Play_13);
    ASSERT_TRUE(Passes([&] {
        while (Play()) {
        }
        // More than 13 cards means a rival has picked and not yet discarded, so the stock is
        // already one card shorter.
        return std::ranges::any_of(GetTruth().cards,
                                   [](auto& of) { return of.first != Role() && of.second.size() > 13; });
    }));
    CutLink();
    mStarted = 0;
    ASSERT_TRUE(Until([&] { return mStarted == 1 && Flow().GetTurnData() && !Flow().isRebuild(); }, 0.001));
    EXPECT_EQ(Flow().GetRemainCardNum(), std::ssize(GetTruth().stock));
}

TEST_F(PlayTest, ALossIsTakenFromThePurseOnce) {
    // The purse is read from the view, so the view is registered before the seat is taken.
    UIManager::RegistView<game_view>();
    Enter(PlayMethodType::Play_13);
    ASSERT_TRUE(Passes([&] { return Flow().isCanGetCard() && game_view::mIns; }));
    const int before = GetTruth().money[Role()];
    gin::game::DropCurRound drop;
    drop.set_id(Role());
    Flow().SendNetMsg(CMD_C2S_GAME_DROP_CUR_ROUND, drop);
    ASSERT_TRUE(Until([] { return Flow().isDroped(); }));
    auto purse = [] { return game_view::mIns->mCoinTxt()->GetToNum(); };
    const int after = GetTruth().money[Role()];
    EXPECT_LT(after, before);
    EXPECT_EQ(purse(), after);
    CutLink();
    mStarted = 0;
    ASSERT_TRUE(Until([&] { return mStarted == 1 && Flow().isDroped(); }, 0.001));
    // If 1000 became 980 by the drop, the purse must still show 980 after the return; 960 would
    // mean the loss was taken twice.
    EXPECT_EQ(purse(), after);
    EXPECT_EQ(Flow().mSelfPlayer()->mGamePlayer->info().gold(), after);
}

TEST_F(PlayTest, WhatBlinksGoesWhenTheTimeIsUp) {
    UIManager::RegistView<game_view>();
    Enter(PlayMethodType::Play_13);
    LetTurnsRunOut(
        13, [] { return Flow().mGroups().GetWillThrowCard(); }, [] { Arrange(); });
}

TEST_F(PlayTest, AReturnFindsTheHandWhereItLay) {
    UIManager::RegistView<game_view>();
    Enter(PlayMethodType::Play_13);
    ASSERT_TRUE(Passes([&] { return Flow().isCanGetCard() && game_view::mIns; }));
    // The greatest distance of a card from its target. It is 0 for an empty list, so the wait for
    // 13 cards below is what gives the check its meaning.
    auto farthest = [] {
        float most = 0;
        for (auto& card : CardOperatorManager::Instance()->CardsList())
            most = std::max(most, glm::distance(card->GetNode()->GetLocalPosition(), card->targetPosition));
        return most;
    };
    CutLink();
    mStarted = 0;
    ASSERT_TRUE(
        Until([&] { return mStarted == 1 && CardOperatorManager::Instance()->CardsList().size() == 13; }, 0.001));
    EXPECT_LT(farthest(), 1);
}

/// Below the card of now, nothing lies that somebody has taken.
TEST_F(PlayTest, AReturnFindsThePileAsItIs) {
    UIManager::RegistView<game_view>();
    Enter(PlayMethodType::Play_13);
    ASSERT_TRUE(Passes([&] {
        const auto* pick = Flow().GetRivalPickCard();
        // Asked before Play, which would draw a card and so end the very moment that is sought.
        if (Flow().isCanGetCard() && pick && pick->card() > 0) return true;
        Play();
        return false;
    }));
    CutLink();
    mStarted = 0;
    ASSERT_TRUE(Until([&] { return mStarted == 1 && Flow().GetTurnData() && !Flow().isRebuild(); }, 0.001));
    EXPECT_TRUE(ShowsPile(GetTruth().pile));
}

/// Plays on, whatever goes wrong.
class TroubleTest : public PlayTest {
protected:
    void EnterAgain() override { Enter(PlayMethodType::Play_13); }
    // Unlike Play, sends one move and does not wait for its effect.
    void Move() override {
        auto& flow = Flow();
        const auto self = flow.mSelfPlayer();
        if (!self || flow.isWatcher() || flow.isDroped() || flow.mGameOverData()) return;
        if (self->mActionState() == ePlayerActionState::eDeclaring) {
            // Otherwise the hand is declared just as it lies, valid or not.
            if (Chance(70)) Arrange();
            return flow.DeclareCard(-1);
        }
        if (flow.mDeclareShowData() || !flow.mIsMyTurn()) return;
        if (flow.isTurnPickCard()) {
            // The picked card has not arrived yet. This also keeps the index below, 0 to 13,
            // inside the hand.
            if (flow.mCards().size() < 14) return;
            const CardValue card = Arrange();
            const CardValue any = flow.mCards()[mRandom() % 14].mValue;
            if (flow.mGroups().CanGin()) return flow.DeclareCard(flow.mGroups().DeclareDiscardCard());
            // Reached only when the hand cannot gin, so this is a wrong declaration made on
            // purpose.
            if (Chance(5)) return flow.DeclareCard(any);
            return flow.DiscardCard(Chance(30) ? any : card);
        }
        // Dropping is tried only before a card is picked, as the branch above has returned by
        // then.
        if (Chance(2)) {
            gin::game::DropCurRound drop;
            drop.set_id(Role());
            return flow.SendNetMsg(CMD_C2S_GAME_DROP_CUR_ROUND, drop);
        }
        if (Chance(30))
            flow.SetCachePickCard(pickCardType::mDiscardPile, flow.GetTurnData()->upcard());
        else
            flow.SetCachePickCard(pickCardType::mPile, flow.GetTurnData()->pilecard());
    }
};

TEST_F(TroubleTest, NoCardAndNoCoinIsLostIn300Rounds) {
    PlayInTrouble(300);
}

/// The same with all that is drawn, caught in the middle of its movements.
TEST_F(TroubleTest, WhatIsShownGoesAlong) {
    // With the view registered, the same moves also run through the drawn table.
    UIManager::RegistView<game_view>();
    PlayInTrouble(25);
}

}  // namespace
}  // namespace cr
