// Malay rummy, as people play it: from its tile to a round won, and the same after the client has died on the way; once
// at a table for four, once for three.
#include "road.h"

namespace cr {
namespace {

/// The servers' time passes only with the player's, so that a slow machine loses no turn.
class MalayRoad : public Road {
protected:
    MalayRoad() : Road(standin::Host::eByHand) {}

    /// Meanwhile the servers' time stands: no round ends while a slow machine starts the client.
    void Open(const char* view) {
        client = Start({"--guest", "--size", "640x360"});
        ASSERT_TRUE(Until([&] { return Sees(view); }, true));
    }
    void Pass(double seconds) {
        Do(fmt::format("advance {}", seconds));
        servers->GetHost().Advance(seconds);
    }
    /// Gives up after 90 seconds, the machine's and the player's. stands: the servers' time does.
    template <class F>
    [[nodiscard]] bool Until(F holds, bool stands = false) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90);
        for (int passes = 0; !holds(); ++passes) {
            if (passes > 450 && std::chrono::steady_clock::now() > end) return false;
            stands ? static_cast<void>(Do("advance 0.2")) : Pass(0.2);
        }
        return true;
    }
    [[nodiscard]] bool Comes(const std::string& path) {
        return Until([&] { return Sees(path); });
    }
    bool IsPlaying() {
        bool isPlaying = false;
        servers->GetHost().Do([&] {
            for (auto& table : servers->GetTables().GetTruth()) isPlaying |= table.isPlaying;
        });
        return isPlaying;
    }
    void SitDown(bool isForThree) {
        const std::string tile = fmt::format("\"lobbyItem_malay{}(Clone)\"", isForThree ? 3 : 4);
        Pass(1);
        ASSERT_TRUE(Until([&] {
            if (Sees("stake_0")) return true;
            if (!Do("click " + tile).empty() && isForThree) {  // one of the last, and a prize may lie over the lobby
                for (auto* word : {"press 560 180", "drag 60 180 0.3", "release"}) Do(word);
                Pass(1);
            }
            return false;
        }));
        Pass(1);  // the panel stands
        Expect("click stake_0");
        ASSERT_TRUE(Comes("malayRy_view"));
    }
    /// What the hint shows goes where it is lit.
    void LayAHint() {
        Do("click btnHint_tr");
        Do("advance 0.4");
        for (int place = 0; place < 24; ++place)
            if (Do(fmt::format("click tabItem_{}/frame", place)).empty()) break;
        Do("advance 0.4");
        Do("click selItem_0");
    }
};

TEST_F(MalayRoad, ARoundIsWonAlsoWhenTheClientDies) {
    Open("lobby_view_v2");
    servers->Control("crowd 3");
    servers->Control("pace 3");
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        servers->Control("luck");
        SitDown(dies);
        ASSERT_TRUE(Until([&] {
            if (Sees("btnHint_tr")) LayAHint();
            return Do("tree cardsArea_tr").find("malayRy_card") != std::string::npos;
        }));
        if (dies) {
            client->Kill();
            Open("malayRy_view");
            ASSERT_TRUE(Until([&] { return Sees("handCardsArea_tr/malayRy_card(Clone)"); }));
        }
        ASSERT_TRUE(Until([&] { return LayAHint(), !IsPlaying(); }));
        ASSERT_TRUE(Until([&] { return Sees("malayRyJiesuan_view"); }, true)) << "before the next round begins";
        EXPECT_EQ(Do("wait text \"You won!\" 5"), "");
        EXPECT_EQ(Sees("SingleItem3_tr"), !dies);
        Expect("click constNode/btnExit_tr");
        ASSERT_TRUE(Comes("lobby_view_v2"));
    }
}

}  // namespace
}  // namespace cr
