// Hold'em as people come to it: with two taps, through hands won and lost, and away again.
#include <fstream>

#include "road.h"

namespace cr {
namespace {

/// The servers' time passes only with the player's, so that a slow machine loses no turn.
class Poker : public Road {
protected:
    Poker() : Road(standin::Host::eByHand) {
        client = Start({"--guest", "--size", "640x360"});
        EXPECT_TRUE(Comes("lobby_view_v2"));
        servers->GetHost().Do([&] { role = servers->GetPlayers().GetNewest(1)[0].roleid(); });
    }
    ~Poker() override {
        // What a client calls an error is one.
        for (auto& file : std::filesystem::recursive_directory_iterator(folder.GetPath())) {
            if (file.path().parent_path().filename() != "Log") continue;
            std::ifstream log(file.path());
            for (std::string line; std::getline(log, line);)
                EXPECT_TRUE(line.find("\tError:") == line.npos && line.find("Exception:") == line.npos) << line;
        }
    }
    bool Click(const std::string& path) { return client->Do("click " + path).empty(); }
    /// Gives up after 60 seconds, the machine's and the player's.
    template <class F>
    [[nodiscard]] bool Until(F holds) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        for (int passes = 0; !holds(); ++passes) {
            if (passes > 300 && std::chrono::steady_clock::now() > end) return false;
            client->Do("advance 0.2");
            servers->GetHost().Advance(0.2);
        }
        return true;
    }
    [[nodiscard]] bool Comes(const std::string& path) {
        return Until([&] { return Sees(path); });
    }
    void Enter() {
        for (auto* word : {"advance 3", "press 500 190", "drag 100 190 0.4", "release"})
            client->Do(word);  // it stands further right
        ASSERT_TRUE(Until([&] { return Click("lobbyItem_texas(Clone)") && Sees("stake_0"); }));
        client->Do("advance 0.5");  // the panel stands
        EXPECT_TRUE(Click("stake_0"));
        ASSERT_TRUE(Comes("poker_view"));
    }
    /// Checks, calls, or puts everything in.
    void Stay() {
        for (auto* button :
             {"actions_tr/check_tr/btnroot", "actions_tr/call_tr/btnroot", "actions_tr/allIn_tr/btnroot"})
            if (Sees(button) && Click(button)) return;
    }
    void RaiseAll() {
        if (Sees("actions_tr/add_tr/btnroot") && Click("actions_tr/add_tr/btnroot")) {
            client->Do("advance 0.2");
            Click("AllInBtn_tr");
            Click("confire_tr");
        }
        Stay();
    }
    bool HasWon() { return Sees("head0_tr/head/win"); }
    /// As long as the next hand isn't dealt.
    bool IsDealt() { return Sees("deal0_tr/dealCard1/card1_tr") && !Sees("SettleResult/group/settleCard0_tr"); }

    std::string role;
};

TEST_F(Poker, HandsWonByCardsAndByNerveAlthoughTheClientDied) {
    Enter();
    servers->Control("luck 1");
    ASSERT_TRUE(Until([&] { return IsDealt(); }));
    ASSERT_TRUE(Until([&] { return Stay(), Sees("settleCard0_tr"); })) << "a show-down";

    // Everything, again and again: sooner or later nobody dares.
    ASSERT_TRUE(Until([&] { return RaiseAll(), HasWon() && !Sees("settleCard0_tr"); }));

    servers->Control("luck 1");
    ASSERT_TRUE(Until([&] { return !HasWon() && IsDealt(); }));
    client->Kill();
    client = Start({"--guest", "--size", "640x360"});
    ASSERT_TRUE(Comes("poker_view")) << "back at the table";
    ASSERT_TRUE(Until([&] { return IsDealt(); }));
    ASSERT_TRUE(Until([&] { return Stay(), HasWon(); }));

    ASSERT_TRUE(Until([&] {
        if (Sees("lobby_view_v2")) return true;
        if (!Click("btnSure_tr")) client->Do("key back");
        return false;
    }));
    size_t tables = 1;
    EXPECT_TRUE(Until([&] {
        servers->GetHost().Do([&] { tables = servers->GetTables().GetTruth().size(); });
        return !tables;
    }));
}

}  // namespace
}  // namespace cr
