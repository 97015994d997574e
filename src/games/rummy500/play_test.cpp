#include "contracts/game_rummy500.pb.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/net_system.h"
#include "games/rummy500/rummy500_view.h"
#include "table/record_rig.h"

/// Whole rounds at the tables of the stand-in server, without the view.
namespace cr {
namespace {

using Net = Rummy500NetSystem;

class Rummy500Play : public RecordRig<Rummy500Data> {
protected:
    Rummy500Play() : RecordRig(RegistRummy500, "rummy500_view", PlayMethodType::Play_Rummy500) {
        // The result views get no maker, since these tests run on the record alone.
        for (auto* view : {"ry500jiesuan_view", "RummyTowJiesuanResult_view", "rummy500Detail_view"})
            UIManager::RegistView(view, nullptr);
    }
    Words GetWords() const override {
        return {{CMD_C2S_GAME_PERSIANRUMMY_PICK, CMD_C2S_GAME_PERSIANRUMMY_STICK, CMD_C2S_GAME_PERSIANRUMMY_DISCARD},
                {CMD_S2C_GAME_PERSIANRUMMY_PICK, CMD_S2C_GAME_PERSIANRUMMY_STICK, CMD_S2C_GAME_PERSIANRUMMY_DISCARD,
                 CMD_S2C_GAME_PERSIANRUMMY_TURN}};
    }
    /// What the client holds is what the server knows.
    static bool IsSame(const Truth& truth) {
        // Hands are compared sorted, because the player may order them freely. The pile must match
        // in order and the melds slot by slot. A watcher's hand is left out, and so is the money
        // of a role the server does not list.
        const auto& board = Table().GetBoard();
        const auto hand = truth.cards.find(Role());
        if (hand != truth.cards.end() && !Table().IsWatcher() && Sorted(board.hand) != Sorted(hand->second))
            return false;
        if (board.pile != truth.pile || board.melds.size() != truth.melds.size()) return false;
        for (size_t i = 0; i < truth.melds.size(); ++i)
            if (!board.melds[i] || board.melds[i]->GetInfo() != truth.melds[i]) return false;
        const auto money = truth.money.find(Role());
        return Table().mTableRemainCardsNum == std::ssize(truth.stock) &&
               (money == truth.money.end() || Table().GetSelf()->Info().gold() == money->second);
    }
    bool Agrees() override {
        return AgreesOnce([&] {
            // Between rounds or away from the table there is nothing to compare, which counts as
            // agreement.
            if (!IsAtTable() || !Table().mGameBeginData || !Table().GetSelf()) return true;
            const Truth truth = GetTruth();
            return !truth.isPlaying || IsSame(truth);
        });
    }
    void Move() override;
    void PlayOn();

    std::shared_ptr<const gin::game::Begin> mRound;
    int mWaits = 0, mLaid = 0, mPicked = 0;
};

/// One step, as a good player has it.
void Rummy500Play::PlayOn() {
    auto& table = Table();
    if (table.CanPick()) {
        const auto& board = table.GetBoard();
        const auto worth = FindPileHints(board.hand, board.pile, board.melds);
        // Even a useful pile is sometimes passed over, so that both ways of picking are tried.
        if (worth.empty() || Chance(50)) return Net::PickStock(table);
        ++mPicked;
        return Net::PickPile(table, worth.begin()->first);
    }
    if (!table.CanPlay()) return;
    const auto hints = table.GetHints();
    // A card that must be used after a pick from the pile has to leave at least one possible lay.
    ASSERT_TRUE(!table.mSelectCard || !hints.empty());
    if (!hints.empty()) {
        table.mSelected = hints[0];
        const auto targets = table.GetTargets();
        ASSERT_FALSE(targets.empty());
        const auto places = table.GetFit(targets[0]).GetPlaces(RummySeleData(table.mSelected));
        // The first set of places that says something about jokers; if none does, an empty list
        // goes to Lay.
        const auto place = std::ranges::find_if(places, [](auto& p) { return !p.empty(); });
        ++mLaid;
        return Net::Lay(table, targets[0], place == places.end() ? R500Cards() : *place);
    }
    table.mSelected = {table.GetBoard().hand.front()};
    Net::Discard(table);
}

void Rummy500Play::Move() {
    if (!IsAtTable()) return;
    auto& table = Table();
    // mRound keeps the old message alive, so a new one cannot get the same address and each round
    // is counted once.
    if (table.mGameBeginData && table.mGameBeginData != mRound) {
        mRound = table.mGameBeginData;
        ++mStarted;
    }
    Repeat(CMD_S2C_GAME_PERSIANRUMMY_PICK, CMD_S2C_GAME_PERSIANRUMMY_TIMEOUT_DISCARD);
    if (Chance(1) && Chance(30)) Tell(eMsg::eSwitchTable);
    // Whatever was refused or never answered, the player can soon go on.
    mWaits = table.IsMyTurn() && table.IsAsking() ? mWaits + 1 : 0;
    // Counts steps in a row in which an own ask stays open. An ask that does not run out would
    // fail the test here instead of hanging it.
    ASSERT_LT(mWaits, 200);
    if (!table.CanPick() && !table.CanPlay()) return;
    // Two calls without a pause act like a double tap; the second meets the ask of the first.
    for (int taps = Chance(20) ? 2 : 1; taps; --taps) PlayOn();
    Settle();
}

TEST_F(Rummy500Play, ARoundWonByGoingOutAndTheNext) {
    all.Control("luck 1 " + Role());
    Enter(mGame);
    const int64_t before = GetTruth().money.at(Role());
    ASSERT_TRUE(Passes([&] {
        if (IsAtTable()) PlayOn();
        return Table().mSettleData != nullptr;
    }));
    const auto settle = Table().mSettleData;
    int64_t won = 0;
    // Server and client must both show the gold from before plus this amount.
    for (auto& item : settle->items())
        if (item.role() == Role()) won = item.winlostgold();
    EXPECT_GT(won, 0);
    EXPECT_EQ(GetTruth().money.at(Role()), before + won);
    EXPECT_EQ(Table().GetSelf()->Info().gold(), before + won);
    ASSERT_TRUE(Passes([&] { return Table().mGameBeginData != nullptr; }));
    EXPECT_TRUE(Agrees());
    EXPECT_EQ(Table().GetBoard().melds.size(), 0u);
    QuitAndBeForgotten();
}

TEST_F(Rummy500Play, AWholeMatchForTwo) {
    Enter(PlayMethodType::Play_Rummy500Tow);
    ASSERT_TRUE(Passes([&] {
        if (IsAtTable()) PlayOn();
        return Table().mBigSettleData != nullptr;
    }));
    int best = 0;
    // The match has to run until somebody has at least 500 points in all.
    for (auto& player : Table().mPlayers) best = std::max(best, player.mTotal);
    EXPECT_GE(best, 500);
    Quit();
}

TEST_F(Rummy500Play, CardsMeldsAndMoneyAreRightIn300Rounds) {
    constexpr int kRounds = 300;
    int compared = 0;
    PlayInTrouble(kRounds, [&](const Truth&) { ++compared; });
    EXPECT_GT(compared, kRounds);
    EXPECT_GT(mLaid, kRounds);
    // With 300 rounds, more than 30 picks must have come from the pile.
    EXPECT_GT(mPicked, kRounds / 10);
}

}  // namespace
}  // namespace cr
