/*
 * Plays random rounds and holds the client's picture of the table against what the server knows.
 * `Move` starts each step: it notes a new round, fails on a request that stays open too long, and
 * lays a meld through `PlayOn`. `Agrees` compares hand, melds, multiplier and gold, but only while
 * both sides are in a round. `mLaid` lets the long test show that cards were really laid.
 */
#include "contracts/game_malay.pb.h"
#include "games/malay/entries.h"
#include "games/malay/malay_data.h"
#include "games/malay/net_system.h"
#include "table/record_rig.h"

/// Whole rounds at the tables of the stand-in server, without the view.
namespace cr {
namespace {

class MalayPlay : public RecordRig<MalayRyData> {
protected:
    MalayPlay() : RecordRig(RegistMalay, "malayRy_view", PlayMethodType::Play_MalayRy_4) {
        for (auto* view : {"malayRyJiesuan_view", "malayRyJiesuanResult_view"}) UIManager::RegistView(view, nullptr);
    }
    Words GetWords() const override {
        return {{CMD_C2S_GAME_STICK, CMD_C2S_GAME_FOLD},
                {CMD_S2C_GAME_STICK, CMD_S2C_GAME_RIVAL_STICK, CMD_S2C_GAME_FOLD, CMD_S2C_GAME_TURN}};
    }
    /// What the client holds is what the server knows, and no card is lost or there twice.
    static bool IsSame(const Truth& truth) {
        const auto hand = truth.cards.find(Role());
        const auto money = truth.money.find(Role());
        if (hand != truth.cards.end() && Sorted(Table().GetHand()) != Sorted(hand->second)) return false;
        // The loop below goes through the client's melds alone, so without this a meld that only
        // the server has would pass unnoticed.
        if (Table().GetTable().size() != truth.melds.size()) return false;
        for (auto& [index, meld] : Table().GetTable())
            if (meld.GetDatas() != truth.melds[static_cast<size_t>(index)]) return false;
        if (Table().mBoomNums != truth.more.at("boom")) return false;
        return money == truth.money.end() || Table().GetSelf()->Info().gold() == money->second;
    }
    bool Agrees() override {
        return AgreesOnce([&] {
            // Before the round has begun there is nothing to compare, and that counts as
            // agreement.
            if (!IsAtTable() || !Table().mIsGameBegin || !Table().GetSelf()) return true;
            const Truth truth = GetTruth();
            return !truth.isPlaying || IsSame(truth);
        });
    }
    /// One step, as a good player has it.
    void PlayOn() {
        auto& table = Table();
        // Outside the player's turn, or with no hint left, this does nothing, so callers may call
        // it at every step.
        if (!table.CanPlay() || !table.GetHints().IsPossible()) return;
        const auto& hints = table.GetHints().mPossibles;
        table.Select(hints[mRandom() % hints.size()][0].GetDatas());
        const auto targets = table.GetTargets();
        ASSERT_FALSE(targets.empty()) << "a hint goes nowhere";
        const auto& melds = targets.begin()->second;
        ++mLaid;
        MalayRyNetSystem::StickCards(table, melds[mRandom() % melds.size()]);
    }
    void Move() override;

    bool mIsInRound = false;
    int mWaits = 0, mLaid = 0;
};

void MalayPlay::Move() {
    if (!IsAtTable()) return;
    auto& table = Table();
    // Counts the edge only: false to true is a new round, true to true is the same one going on.
    if (!std::exchange(mIsInRound, table.mIsGameBegin) && mIsInRound) ++mStarted;
    Repeat(CMD_S2C_GAME_STICK, CMD_S2C_GAME_SETTLE);
    // Whatever was refused or never answered, the player can soon go on.
    mWaits = table.IsMyTurn() && table.IsAsking() ? mWaits + 1 : 0;
    // One step without an open request sets the count back to 0, so only 200 in a row fail.
    ASSERT_LT(mWaits, 200);
    if (!table.CanPlay()) return;
    for (int taps = Chance(20) ? 2 : 1; taps; --taps) PlayOn();
    Settle();
}

TEST_F(MalayPlay, ARoundWonAndTheNext) {
    for (const auto game : {PlayMethodType::Play_MalayRy_4, PlayMethodType::Play_MalayRy_3}) {
        SCOPED_TRACE(static_cast<int>(game));
        all.Control("luck 1 " + Role());
        Enter(game);
        const int64_t before = GetTruth().money.at(Role());
        ASSERT_TRUE(Passes([&] {
            if (IsAtTable()) PlayOn();
            return Table().mSettlement != nullptr;
        }));
        const auto settle = Table().mSettlement;
        int64_t won = 0;
        // In spite of its name, `lostgold` is positive for a winner: 500 before and 100 here must
        // make 600 at the server.
        for (auto& player : settle->players())
            if (player.role() == Role()) won = player.lostgold();
        EXPECT_GT(won, 0);
        EXPECT_EQ(GetTruth().money.at(Role()), before + won);
        ASSERT_TRUE(Passes([&] { return Table().mIsGameBegin; }));
        EXPECT_TRUE(Agrees());
        QuitAndBeForgotten();
    }
}

TEST_F(MalayPlay, CardsMeldsAndMoneyAreRightIn300Rounds) {
    constexpr int kRounds = 300;
    int compared = 0;
    PlayInTrouble(kRounds, [&](const Truth&) { ++compared; });
    // Without these two counts the test would also pass if nothing had been compared or laid.
    EXPECT_GT(compared, kRounds);
    EXPECT_GT(mLaid, kRounds);
}

}  // namespace
}  // namespace cr
