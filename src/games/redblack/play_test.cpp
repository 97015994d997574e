#include "contracts/game_redblack.pb.h"
#include "games/redblack/entries.h"
#include "games/redblack/red_black_data.h"
#include "lobby/entry_util.h"
#include "net/net_mgr.h"
#include "table/play_rig.h"

#include <set>

namespace cr {
namespace {

using Data = RedBlackFightData;

/// A player at the stand-in's table, without its view: money and bets are what the server knows.
class RedBlackPlay : public TableRig {
protected:
    RedBlackPlay() : TableRig(RegistRedBlack, "red_black_view") {
        all.GetHost().Do([&] {
            all.GetTables().mCrowd = 2;
            all.GetTables().mPace = 10;
        });
    }

    void Enter() {
        double asked = sNow;
        ASSERT_TRUE(GinEntryUtil::enterRedBlack());
        ASSERT_TRUE(Until([&] {
            if (IsAtTable() && Data::mShowData) return true;
            // A link that broke too often leads back to the lobby: the player tries again.
            if (!IsAtTable() && sNow - asked > 5) {
                asked = sNow;
                GinEntryUtil::enterRedBlack();
            }
            TableRig::Pass(0.01);  // the first word may be lost
            return false;
        }));
    }
    /// The table's server never waits for a player: its time goes on when all that was said has been heard.
    void Pass(double seconds = 0.1) {
        for (int i = 0; i < 2; ++i) {
            if (IsAtTable()) Watch();
            if (!i) TableRig::Pass(seconds);
            Settle();
        }
    }
    template <class F>
    [[nodiscard]] bool Passes(F holds) {
        for (int i = 0; i < 2000 && !holds(); ++i) Pass();
        return holds();
    }
    static int64_t Gold() { return Data::Get()->GetHeadData(Data::kSelf)->mGold(); }
    /// As the button does.
    Data::eAnswer Bet(int area, int chip) {
        const auto data = Data::Get();
        data->mCurrentSelChip = chip;
        const auto answer = data->Bet(area);
        if (answer != Data::eTaken) return answer;
        gin::game::onceRaise bet;
        bet.set_type(static_cast<gin::game::onceRaise::RaiseType>(area));
        bet.set_index(static_cast<gin::game::onceRaise::BetIndex>(chip));
        TableWeb::Send(CMD_C2S_GAME_BLACKRED_BET, bet);
        return answer;
    }

    bool IsAtTable() const override { return NetMgr::Instance()->isInGame(); }
    void Quit() override { TableWeb::Leave(true); }
    void EnterAgain() override { Enter(); }
    Words GetWords() const override {
        return {{CMD_C2S_GAME_BLACKRED_BET}, {CMD_S2C_GAME_BLACKRED_RAISE, CMD_S2C_GAME_BLACKRED_TURN}};
    }
    bool Agrees() override { return true; }

    // --- What is heard, and what comes twice

    void Watch() {
        NetMgr::Instance()->GetGameWeb()->mGetMsgHook = [this](const S2CMsgData& data) {
            ++mHeard[data.ms];
            const bool isOfRound = data.ms >= CMD_S2C_GAME_BLACKRED_SHOW && data.ms <= CMD_S2C_GAME_BLACKRED_TURN;
            if (isOfRound && mIsTroubled && Chance(10)) NetMgr::Instance()->AddServerMsg(data);
        };
    }
    /// All that a player sees of the bets and of the money is what the server holds.
    void Compare(const Truth& truth) {
        const auto data = Data::Get();
        RBChipCounts all{};
        for (auto& [role, chips] : truth.cards)
            for (size_t c = 0; c < chips.size(); ++c) all[c] += chips[c];
        RBChipCounts others = all;
        std::set<std::string> seen;
        for (size_t seat = 0; seat < Data::kOthers; ++seat) {
            const std::string& role = data->GetHeadId(seat);
            if (role.empty() || !truth.money.contains(role)) continue;
            const auto bets = truth.cards.find(role);
            RBChipCounts chips{};
            if (bets != truth.cards.end()) std::ranges::copy(bets->second, chips.begin());
            ASSERT_EQ(data->GetBets(seat), chips) << seat;
            const int64_t staked = data->mSettle ? 0 : data->GetGold(chips);
            ASSERT_EQ(data->GetHeadData(seat)->mGold(), truth.money.at(role) - staked) << seat;
            if (seen.insert(role).second)
                for (size_t c = 0; c < chips.size(); ++c) others[c] -= chips[c];
        }
        ASSERT_EQ(data->GetBets(Data::kOthers), others);
        for (size_t area = 0; area < kRBAreas; ++area) ASSERT_EQ(data->GetTotal(area), data->GetGold(all, area));
    }

    bool mIsTroubled = false;
    std::map<eMsgId, int> mHeard;
};

TEST_F(RedBlackPlay, ARoundWonAndTheNext) {
    all.Control("luck 1 " + Role());
    Enter();
    const int64_t gold = Gold();
    ASSERT_TRUE(Passes([] { return Data::Get()->mIsBetting; }));
    EXPECT_EQ(Bet(eRBRed, 2), Data::eTaken);
    EXPECT_EQ(Bet(eRBBlue, 0), Data::eOtherColor);
    EXPECT_EQ(Bet(eRBLuck, 1), Data::eTaken);
    ASSERT_TRUE(Passes([] { return Data::Get()->mSelfTotalBetCoin() == 600; }));
    EXPECT_EQ(Gold(), gold - 600);
    const auto round = Data::Get();
    ASSERT_TRUE(Passes([&] { return round->mSettle != nullptr; }));
    EXPECT_TRUE(round->mSettle->winstate());
    EXPECT_EQ(Bet(eRBRed, 0), Data::eClosed);
    const int64_t won = round->mSettle->goldchange(Data::kSelf);
    EXPECT_GE(won, 1000);
    EXPECT_EQ(Gold(), gold - 600 + won);
    CutLink();  // who is back sees the result again, and it counts once
    ASSERT_TRUE(Passes([&] { return Data::Get() != round && Data::Get()->GetHeadData(Data::kSelf)->mWinNum == won; }));
    EXPECT_EQ(Gold(), gold - 600 + won);
    ASSERT_TRUE(Passes([&] { return Data::Get() != round && Data::Get()->mIsBetting; }));
    EXPECT_EQ(Gold(), gold - 600 + won);
    EXPECT_EQ(Gold(), GetTruth().money[Role()]);
    EXPECT_EQ(Data::Get()->mSelfTotalBetCoin(), 0);
    TableWeb::Leave(true);
    EXPECT_FALSE(GameLobby::InGame());
}

/// As long as the client lets a player bet, the server takes it, however the two clocks stand.
TEST_F(RedBlackPlay, NoFairBetIsLate) {
    Enter();
    auto* lobby = GameLobby::Instance();
    for (int round = 0; round < 12; ++round) {
        // Whole seconds, and the way to here: the client's clock may be behind.
        lobby->SetServerTime(lobby->ServerTime() + (round % 2 ? -1 : round > 0));
        ASSERT_TRUE(Passes([] { return Data::Get()->mIsBetting; }));
        const auto data = Data::Get();
        int taken = 0;
        while (data->mIsBetting) {
            taken += Bet(eRBLuck, 0) == Data::eTaken;
            Pass(0.05 + 0.01 * round);
        }
        ASSERT_GT(taken, 40);
        ASSERT_TRUE(Passes([&] { return data->mSettle != nullptr; }));
        EXPECT_EQ(data->GetBets(Data::kSelf)[eRBLuck * kRBChips], taken);
    }
}

TEST_F(RedBlackPlay, MoneyAndBetsAreRightIn300Rounds) {
    constexpr int kRounds = 300;
    mIsTroubled = true;
    int compared = 0, results = 0;
    bool isWhole = false;  // nothing was lost since the last show
    while (results < kRounds) {
        if (!IsAtTable()) Enter();  // a link that breaks too often is given up
        const int trouble = static_cast<int>(mRandom() % 1000);
        if (trouble < 8) CutLink();
        if (trouble >= 8 && trouble < 12) Restart();
        if (trouble >= 12 && trouble < 32) {
            constexpr eMsgId kLost[] = {CMD_S2C_GAME_BLACKRED_SHOW, CMD_S2C_GAME_BLACKRED_RAISE,
                                        CMD_S2C_GAME_BLACKRED_SETTLE, CMD_S2C_GAME_BLACKRED_TURN};
            all.GetServer().Spoil(kLost[trouble % 4], {standin::Fault::eSilent, 1});
            isWhole = false;
        }
        for (int i = 0; i < 4; ++i)
            if (IsAtTable() && Data::Get()->mIsBetting && Chance(20))
                Bet(static_cast<int>(mRandom() % 3), static_cast<int>(mRandom() % 4));
        mHeard.clear();
        Pass(1);
        if (!IsAtTable() || !Data::Get()->GetHeadData(Data::kSelf)) continue;
        if (trouble < 12) isWhole = false;
        const bool hasShow = mHeard[CMD_S2C_GAME_BLACKRED_SHOW], hasResult = mHeard[CMD_S2C_GAME_BLACKRED_SETTLE];
        if (hasShow) isWhole = trouble >= 32;
        const Truth truth = GetTruth();
        ASSERT_EQ(truth.moved, -(truth.pot + truth.kept));
        const bool isOver = !truth.isPlaying;
        if (!isWhole || !mHeard[CMD_S2C_GAME_BLACKRED_RAISE] || isOver != hasResult) continue;
        Compare(truth);
        if (HasFatalFailure()) return;
        ++compared;
        results += hasResult;
    }
    EXPECT_GT(compared, kRounds * 10);
}

}  // namespace
}  // namespace cr
