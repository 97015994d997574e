// Teen Patti, as people play it: with a show, with nerve, side shows, as a watcher, at a table of one's own, and once
// more after the client has died on the way.
#include <fstream>

#include "road.h"

namespace cr {
namespace {

/// The servers' time passes only with the players', so that a slow machine loses no turn.
class PattiRoad : public Road {
protected:
    PattiRoad() : Road(standin::Host::eByHand) {}

    /// A person with a device of their own.
    struct Player {
        PattiRoad& trial;
        std::string device, role;
        std::unique_ptr<RobotClient> client;
        bool stands = false;  ///< while this player acts, the servers' time does

        std::string Do(const std::string& command) { return client->Do(command); }
        bool Click(const std::string& path) { return Do("click " + path).empty(); }
        void Pass(double seconds) {
            Do(fmt::format("advance {}", seconds));
            if (!stands) trial.servers->GetHost().Advance(seconds);
        }
        bool Sees(const std::string& path) {
            const std::string tree = Do("tree " + path), node = tree.substr(0, tree.find('\n'));
            return !node.starts_with("no: ") && !node.ends_with(" (hidden)");
        }
        std::string ReadText(const std::string& path) {
            const std::string tree = Do("tree " + path), node = tree.substr(0, tree.find('\n'));
            const size_t from = node.find('"'), to = node.rfind('"');
            return from < to ? node.substr(from + 1, to - from - 1) : "";
        }
        /// Gives up after 90 seconds, the machine's and the player's.
        template <class F>
        [[nodiscard]] bool Until(F holds) {
            const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(90);
            for (int passes = 0; !holds(); ++passes) {
                if (passes > 450 && std::chrono::steady_clock::now() > end) return false;
                Pass(0.2);
            }
            return true;
        }
        [[nodiscard]] bool Comes(const std::string& path) {
            return Until([&] { return Sees(path); });
        }
        /// What is there for a while only: on a slow machine it would be gone before it is seen.
        template <class F>
        [[nodiscard]] bool Catches(F holds) {
            stands = true;
            const bool is = Until(holds);
            stands = false;
            return is;
        }

        void LogIn() {
            client = trial.Start({"--guest", "--size", "640x360"}, device);
            ASSERT_TRUE(Comes("lobby_view_v2"));
            trial.servers->GetHost().Do([&] { role = trial.servers->GetPlayers().GetNewest(1)[0].roleid(); });
        }
        /// The client ends without a word, and is started again.
        void Die() {
            client->Kill();
            client = trial.Start({"--guest", "--size", "640x360"}, device);
            ASSERT_TRUE(Catches([&] { return Sees("teenPatti_view"); }));
        }
        /// The game's page, and there the kind of table.
        void SitDown(const char* kind = "") {
            ASSERT_TRUE(Until([&] { return Click("\"lobbyItem_patti3(Clone)\""), Sees("stake_0"); }));
            Pass(0.6);  // the panel stands
            if (*kind) {
                EXPECT_TRUE(Click(kind));
                Pass(1);
            }
            const char* stake = kind == std::string("TabGem_tr") ? "stake_6" : "stake_0";
            ASSERT_TRUE(Comes(stake));
            EXPECT_TRUE(Click(stake));
            ASSERT_TRUE(Comes("teenPatti_view"));
        }
        void Leave() {
            ASSERT_TRUE(
                Until([&] { return Sees("lobby_view_v2") || (Click("btnMenu_tr"), Click("btnBack_tr"), false); }));
            EXPECT_TRUE(Until([&] { return !trial.GetTruth(role).table; })) << "the server was told";
        }

        bool IsMyTurn() { return Sees("operatorNode_tr"); }
        /// Of the own hand, once it is open.
        std::string GetHandName() {
            for (const std::string plate : {"handType", "resultTypeNode"})
                if (const std::string path = "cardGroup_0/" + plate; Sees(path))
                    return ReadText(path + (plate == "handType" ? "/type" : "/result"));
            return "";
        }
        int GetWinner() {
            for (int seat = 0; seat < 5; ++seat)
                if (Sees(fmt::format("head{0}_tr/{0}/state", seat))) return seat;
            return -1;
        }
        [[nodiscard]] bool SeesAWinner() {
            return Catches([&] { return GetWinner() >= 0; });
        }
        /// Does it again and again, until the round is over.
        template <class F>
        [[nodiscard]] bool EndsTheRound(F act) {
            return Until([&] { return act(), !trial.GetTruth(role).isPlaying; }) && SeesAWinner();
        }
        /// Nobody has shown a card: all others have packed.
        bool HasWonByNerve() {
            if (GetWinner()) return false;
            for (int seat = 1; seat < 5; ++seat)
                if (Sees(fmt::format("head{0}_tr/{0}/plate", seat)) &&
                    !Sees(fmt::format("cardGroup_{}/stateLabel", seat)))
                    return false;
            return true;
        }
        void Bet(bool isRaising = false) {
            if (isRaising) Click("btnAdd_tr");
            Click("BtnBlind_tr");
        }
    };

    ~PattiRoad() override {
        // What a client calls an error is one.
        for (auto& file : std::filesystem::recursive_directory_iterator(folder.GetPath())) {
            if (file.path().parent_path().filename() != "Log") continue;
            std::ifstream log(file.path());
            for (std::string line; std::getline(log, line);)
                EXPECT_TRUE(line.find("\tError:") == line.npos && line.find("Exception:") == line.npos) << line;
        }
    }
    /// The table where this player sits; none: number 0.
    standin::Table::Truth GetTruth(const std::string& role) {
        standin::Table::Truth mine;
        servers->GetHost().Do([&] {
            for (auto& t : servers->GetTables().GetTruth())
                if (t.money.contains(role)) mine = t;
        });
        return mine;
    }
};

TEST_F(PattiRoad, AShowIsWonAlsoWhenTheClientDies) {
    servers->Control("crowd 1");
    Player a{*this, "a"};
    a.LogIn();
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        servers->Control("luck");
        a.SitDown(dies ? "TabGem_tr" : "");
        ASSERT_TRUE(a.Until([&] { return a.Click("cardGroup_0/btnSee"); }));
        ASSERT_TRUE(a.Catches([&] { return a.GetHandName() == "Trail"; }));
        if (dies) {
            a.Die();
            EXPECT_TRUE(a.Catches([&] { return a.GetHandName() == "Trail"; })) << "the cards lie open again";
        }
        // Whoever sits there may pack before it comes to that.
        ASSERT_TRUE(a.EndsTheRound([&] { a.Click("btnShow_tr"); }));
        EXPECT_EQ(a.GetWinner(), 0) << "three aces";
        a.Leave();
    }
}

/// Two friends: one has the nerve, the other packs.
TEST_F(PattiRoad, AllPackAtATableOfOnesOwnAlsoWhenTheClientDies) {
    servers->Control("pace 2");
    Player host{*this, "host"}, guest{*this, "guest"};
    host.LogIn();
    guest.LogIn();
    host.SitDown("TabPrivate_tr");
    ASSERT_TRUE(host.Comes("Invite_tr"));
    host.Pass(1);
    EXPECT_TRUE(host.Click("Invite_tr"));
    ASSERT_TRUE(host.Comes("btnInvite"));
    host.Pass(0.6);
    EXPECT_TRUE(host.Click("btnInvite"));
    EXPECT_TRUE(host.Click("privat_friends_view/ViewNode_tr/btnClose_tr"));
    ASSERT_TRUE(guest.Comes("private_room"));
    ASSERT_TRUE(guest.Until([&] { return guest.Click("btnPolicy_tr"), guest.Sees("teenPatti_view"); }));
    ASSERT_TRUE(host.Until([&] { return host.Click("Start_tr"), !host.Sees("Start_tr"); }));
    for (const bool dies : {false, true}) {
        SCOPED_TRACE(dies);
        const int64_t before = GetTruth(host.role).money.at(host.role);
        ASSERT_TRUE(host.Until([&] {
            if (guest.IsMyTurn()) guest.Bet();
            return host.IsMyTurn();
        }));
        const std::string stake = host.ReadText("chipContent_txt");
        EXPECT_TRUE(host.Click("btnAdd_tr"));
        EXPECT_EQ(std::stoi(host.ReadText("chipContent_txt")), 2 * std::stoi(stake));
        EXPECT_TRUE(host.Click("BtnBlind_tr"));
        if (dies) host.Die();
        ASSERT_TRUE(host.Until([&] {
            if (host.IsMyTurn()) host.Bet();  // the server may not have heard it before
            return guest.IsMyTurn();
        }));
        ASSERT_TRUE(guest.EndsTheRound([&] { guest.Click("BtnPack_tr"); }));
        ASSERT_TRUE(host.SeesAWinner());
        EXPECT_TRUE(host.HasWonByNerve());
        EXPECT_GT(GetTruth(host.role).money.at(host.role), before);
        ASSERT_TRUE(host.Until([&] { return host.GetWinner() < 0 && guest.GetWinner() < 0; })) << "the next round";
    }
    guest.Leave();
    host.Leave();
}

TEST_F(PattiRoad, SideShowsAndAWatcher) {
    servers->Control("crowd 2");
    servers->Control("pace 3");
    Player a{*this, "a"}, b{*this, "b"};
    a.LogIn();
    b.LogIn();
    a.SitDown();
    // Asks whenever it is possible, and agrees when asked, round after round.
    bool hasAsked = false, wasAsked = false;
    ASSERT_TRUE(a.Until([&] {
        if (a.Sees("cardGroup_0/btnSee")) a.Click("cardGroup_0/btnSee");
        if (a.Sees("affirmThanCard_tr")) {
            wasAsked = true;
            EXPECT_TRUE(a.Click("btn_yes_tr"));
            EXPECT_TRUE(a.Until([&] { return !a.Sees("affirmThanCard_tr"); }));
        }
        if (a.IsMyTurn()) {
            a.Click("btnShow_tr");
            for (int i = 0; i < 5 && !hasAsked; ++i) {
                a.Do("advance 0.1");
                hasAsked = a.Sees("ThanCardTipsItem/sideShow");
            }
            a.Bet();
        }
        return hasAsked && wasAsked;
    })) << hasAsked
        << wasAsked;

    // Who comes while they play sees it, and joins the next round.
    servers->Control("pace 1");
    ASSERT_TRUE(a.Until([&] { return a.IsMyTurn(); }));
    b.stands = true;  // else the round could end meanwhile
    b.SitDown();
    EXPECT_EQ(GetTruth(a.role).table, GetTruth(b.role).table);
    ASSERT_TRUE(b.Comes("btn_wait"));
    EXPECT_TRUE(b.Click("btn_wait"));
    b.stands = false;
    ASSERT_TRUE(b.Until([&] { return a.Click("BtnPack_tr"), b.Sees("cardGroup_0/btnSee"); }));
    b.Leave();
    a.Leave();
}

}  // namespace
}  // namespace cr
