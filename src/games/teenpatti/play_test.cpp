#include "contracts/game_teenpatti.pb.h"
#include "core/button_warp.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/stages.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "table/record_rig.h"

/// Whole rounds at the tables of the stand-in server.
namespace cr {
namespace {

constexpr MsgWith<void> kPack = eMsg::eTP1DiscardPack, kShow = eMsg::eTPThanCardClick, kBet = eMsg::eTP1MakeBet;

class PattiPlay : public RecordRig<TeenPattiData> {
protected:
    PattiPlay() : RecordRig(RegistTeenPatti, "teenPatti_view", PlayMethodType::Play_TeenPatti) {
        RegistTeenPatti();  // with its view
    }
    bool IsMyMove() const { return IsAtTable() && Table().CanBet(); }
    Words GetWords() const override {
        return {{CMD_C2S_GAME_RAISE, CMD_C2S_GAME_RATIO_CARD, CMD_C2S_GAME_IS_WATCH, CMD_C2S_GAME_DROP_CUR_ROUND},
                {CMD_S2C_GAME_RAISE, CMD_S2C_GAME_ROUND_TEENPATTI, CMD_S2C_GAME_TEENPATTI_END}};
    }
    bool Agrees() override {
        return AgreesOnce([&] {
            if (!IsAtTable() || !Table().mGameBeginData) return true;
            const Truth truth = GetTruth();
            const auto money = truth.money.find(Role());
            return !truth.isPlaying || money == truth.money.end() ||
                   (Table().GetOwnMoney() == money->second && Table().mTableBets == truth.pot);
        });
    }
    void Move() override;

    std::shared_ptr<const gin::game::GemeBegin> mRound;
    int mTries = 0;  ///< of one turn
};

/// Anything that the buttons offer, some of it twice.
void PattiPlay::Move() {
    if (!IsAtTable()) return;
    auto& table = Table();
    if (table.mGameBeginData && table.mGameBeginData != mRound) {
        mRound = table.mGameBeginData;
        ++mStarted;
    }
    const auto& n = table.mView->mNodes;
    const bool isOpen = n.operatorNode_tr->IsSelfActive();
    ASSERT_EQ(isOpen, table.IsMyTurn() && table.mIsMarchGame && !table.IsPack() && !table.mIsSelThanCard);
    const bool isLit = isOpen && n.BtnBlind_tr->Get<ButtonWarp>()->mState() == ButtonWarp::eNormal;
    ASSERT_LE(isLit, table.CanBet());  // it rests until the cards have been read
    if (Chance(1)) Tell(eMsg::eSwitchTable);
    if (table.mIsSelThanCard) return Tell(eMsg::eTPAffirmThanCard, Chance(50));
    // Nobody has to wait for the end of the turn's 20 seconds.
    mTries = table.CanBet() ? mTries + 1 : 0;
    ASSERT_LT(mTries, 200);
    if (!mTries) return;
    if (Chance(10)) Tell(eMsg::eTP1SeeCard);
    if (Chance(30)) table.SetBetRate(Chance(50) ? 1 : -1);
    const auto what = Chance(15) ? kPack : Chance(30) ? kShow : kBet;
    for (int taps = Chance(20) ? 2 : 1; taps && IsMyMove(); --taps) Tell(what);
    Settle();
}

TEST_F(PattiPlay, ARoundWonByAShowAndOneBecauseAllPacked) {
    all.Control("luck 9 " + Role());
    Enter(mGame);
    int64_t before = GetTruth().money.at(Role());
    ASSERT_TRUE(Passes([&] { return IsMyMove() || Table().mIsGameEnd; }));
    Tell(eMsg::eTP1SeeCard);
    ASSERT_TRUE(Until([] { return !Table().GetSelf()->mCards.empty(); }));
    EXPECT_TRUE(Table().IsSee());
    EXPECT_EQ(Table().GetSelf()->mGrpEnum, eCardsGroupType::Set);
    EXPECT_EQ(Table().GetStake(), 2 * Table().mBasicBets);
    // A busy machine may miss a turn, which loses even with three aces: then the next round tells.
    ASSERT_TRUE(Passes([&] {
        if (!Table().mGameBeginData) before = GetTruth().money.at(Role());
        if (IsMyMove()) {
            Tell(Table().CanShow() ? kShow : kBet);
            EXPECT_TRUE(Until([&] { return !IsMyMove() || Table().mIsGameEnd; }));  // before the turn's time is over
        }
        return Table().mIsGameEnd && Table().mWinnerId == Role();
    }));
    EXPECT_GT(GetTruth().money.at(Role()), before);

    // The next round begins at a table of its own; now everybody else goes.
    const auto* last = &Table();
    ASSERT_TRUE(Passes([&] { return &Table() != last && IsMyMove(); }));
    EXPECT_FALSE(Table().IsSee());
    ASSERT_TRUE(Passes([&] {
        if (IsMyMove()) Tell(eMsg::eTP1DiscardPack);
        return Table().IsPack() || Table().mIsGameEnd;
    }));
    ASSERT_TRUE(Passes([&] { return Table().mIsGameEnd; }));
    EXPECT_NE(Table().mWinnerId, Role());
    QuitAndBeForgotten();
}

/// Whoever raises without looking makes simple players give up, in the end. The server opens the cards after some
/// turns.
TEST_F(PattiPlay, NerveBeatsSimplePlayers) {
    Enter(mGame);
    bool hasWon = false;
    ASSERT_TRUE(Passes([&] {
        if (!IsAtTable()) ComeBack();  // all was lost
        auto& table = Table();
        const auto others = table.GetTabelPosList();
        // The server opens the cards of who stays blind for long: such a win tells nothing.
        hasWon =
            table.mIsGameEnd && !table.IsSee() && table.mWinnerId == Role() && std::ranges::all_of(others, [](auto* p) {
                return p->RoleId() == Role() || (p->mType == PlayerGameType::Pack && p->mCards.empty());
            });
        if (!IsMyMove() || hasWon) return hasWon;
        table.SetBetRate(table.IsMaxChaal() ? -1 : 1);
        Tell(eMsg::eTP1MakeBet);
        return false;
    }));
    EXPECT_FALSE(Table().IsSee());
    EXPECT_TRUE(Until([&] { return Table().GetOwnMoney() == GetTruth().money.at(Role()); })) << "the pot has come";
}

TEST_F(PattiPlay, ATableForGemsTakesNoGold) {
    auto info = [&] {
        standin::Players::Info info;
        all.GetHost().Do([&] { info = *all.GetPlayers().Find(Role()); });
        return info;
    };
    const auto before = info();
    Enter(PlayMethodType::Play_TeenPattiGem);
    EXPECT_TRUE(Table().mIsGemTable);
    ASSERT_TRUE(Passes([&] { return IsMyMove() || Table().mIsGameEnd; }));
    EXPECT_EQ(info().gold(), before.gold());
    EXPECT_EQ(info().gem(), Table().GetOwnMoney());
    EXPECT_NE(info().gem(), before.gem());
    Quit();
}

TEST_F(PattiPlay, AReplayLeavesWhatLivePlayLeft) {
    Enter(mGame);
    const auto play = [&] {
        if (IsMyMove()) {
            if (Chance(30)) Tell(eMsg::eTP1SeeCard);
            Tell(Chance(20) ? kPack : Chance(40) ? kShow : kBet);
        }
        if (IsAtTable() && Table().mIsSelThanCard) Tell(eMsg::eTPAffirmThanCard, Chance(60));
    };
    const auto getPlayers = [] {
        Players now;
        for (int pos = 0; pos < TeenPattiData::kSeats; ++pos)
            if (auto* p = Table().FindAt(pos)) *now.add_players() = *p->mPlayer;
        return now;
    };
    CompareReplays<TeenpattiWeb, TeenPattiGoldEntry>({"teenPatti_view", "think_text", 10}, 24, play, getPlayers);
    EXPECT_GT(mReplays, 500);
}

TEST_F(PattiPlay, NoCoinIsLostIn300Rounds) {
    PlayInTrouble(300, [](const Truth& truth) {
        for (auto& [role, money] : truth.money) EXPECT_GE(money, 0);
    });
}

}  // namespace
}  // namespace cr
