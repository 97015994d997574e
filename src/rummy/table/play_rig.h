#pragma once
// A player at the tables of the stand-in server, without the table's view: what the flow knows must be what the server
// knows.
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "rummy/table/rummy_game.h"

namespace cr {

using enum eMsgId;
using Truth = standin::Table::Truth;

class PlayRig : public ServerRig {
protected:
    explicit PlayRig(void (*registGame)(), EngineConfig c = {}) : ServerRig(std::move(c)) {
        registGame();
        UIManager::RegistView("game_view", nullptr);
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !Role().empty(); }));
        all.GetHost().Do([&] {
            all.GetTables().mPace = 100;
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), 10'000'000, 0, 10'000'000));
        });
    }
    static std::string Role() { return RoleInfo::Instance()->mSelfId(); }

    /// The server's time goes on, and what it says arrives.
    void Pass(double seconds = 0.05) {
        all.GetHost().Advance(seconds);
        Frame(seconds);
    }
    template <class F>
    [[nodiscard]] bool Passes(F holds) {
        return Until([&] {
            if (holds()) return true;
            Pass();
            return false;
        });
    }
    Truth GetTruth() {
        Truth mine;
        all.GetHost().Do([&] {
            for (auto& t : all.GetTables().GetTruth())
                if (t.money.contains(Role())) mine = t;
        });
        return mine;
    }
    static std::vector<int> Sorted(std::vector<int> cards) {
        std::ranges::sort(cards);
        return cards;
    }
    static std::vector<int> Cards() {
        std::vector<int> cards;
        for (auto& card : RummyGame::Get()->mCards()) cards.push_back(card.mValue);
        return cards;
    }

    auto GetTableLinks() {
        auto links = all.GetServer().GetLinks();
        all.GetHost().Do(
            [&] { std::erase_if(links, [](auto& link) { return link->GetPath() != standin::Tables::kPath; }); });
        return links;
    }
    void CutLink() {
        for (auto& link : GetTableLinks()) all.GetHost().Do([&] { link->Drop(); });
    }

    // --- What goes wrong between the player and the server, at random moments

    virtual void EnterAgain() {}
    virtual void Move() {}  ///< does something that the player may do now

    bool Chance(int percent) { return static_cast<int>(mRandom() % 100) < percent; }

    /// The client ends without a word, and is started again.
    void Restart() {
        if (!RummyGame::Get()) return;
        RummyGame::Get()->QuitGame();
        EXPECT_TRUE(Until([&] { return GetTableLinks().empty(); }, 0.01));  // the server knows it
        EnterAgain();
    }
    /// Left in peace, the client comes to hold what the server says it holds.
    [[nodiscard]] bool Agrees() {
        return Until(
            [&] {
                all.GetHost().Advance(0.002);  // late answers come
                if (!RummyGame::Get()) return true;
                const Truth truth = GetTruth();
                const auto cards = truth.cards.find(Role());
                return !truth.isPlaying || cards == truth.cards.end() || RummyGame::Get()->isWatcher() ||
                       Sorted(Cards()) == Sorted(cards->second);
            },
            0.01);
    }
    static std::string Print(const std::vector<int>& cards) { return testing::PrintToString(cards); }

    void Spoil() {
        const int kind = static_cast<int>(mRandom() % 8);
        all.GetHost().Do([&] {
            auto& tables = all.GetTables();
            if (kind < 3) tables.Deny(kind ? CMD_C2S_GAME_PICK : CMD_C2S_GAME_DISCARD, 1);
        });
        const standin::Fault late{standin::Fault::eDelay, 1, 0.1};
        if (kind == 3) all.GetServer().Spoil(CMD_S2C_GAME_PICK, late);
        if (kind == 4) all.GetServer().Spoil(CMD_S2C_GAME_DISCARD, late);
        if (kind == 5 || kind == 6) CutLink();
        if (kind == 7) Restart();
    }

    void PlayInTrouble(int rounds) {
        EnterAgain();
        size_t pack = 0;
        int compared = 0;
        while (mStarted < rounds) {
            if (!RummyGame::Get()) EnterAgain();  // a link that breaks too often is given up
            if (Chance(2)) Spoil();
            Move();
            Pass();
            if (!Chance(20)) continue;
            ASSERT_TRUE(Agrees()) << mStarted << ": " << Print(Sorted(Cards())) << "\n"
                                  << Print(Sorted(GetTruth().cards[Role()]));
            const Truth truth = GetTruth();
            EXPECT_EQ(truth.moved, -(truth.pot + truth.kept));
            if (!truth.isPlaying) continue;
            std::vector<int> cards = truth.stock;
            cards.insert(cards.end(), truth.pile.begin(), truth.pile.end());
            for (auto& [role, hand] : truth.cards) cards.insert(cards.end(), hand.begin(), hand.end());
            if (!pack) pack = cards.size();
            ASSERT_EQ(cards.size(), pack);
            ASSERT_EQ(std::set(cards.begin(), cards.end()).size(), pack);
            compared += RummyGame::Get() && !Cards().empty();
        }
        EXPECT_GT(compared, rounds);
    }

    int mStarted = 0;  ///< rounds
    std::mt19937 mRandom{13};
};

}  // namespace cr
