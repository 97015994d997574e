#pragma once
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "cards/card_value.h"
#include "engine/robot_client.h"
#include "engine/testing.h"
#include "standin/stand_in.h"

namespace cr {

/// The whole client, in processes of its own, against the stand-ins.
class Road : public testing::Test {
public:
    TemporaryFolder folder;
    std::unique_ptr<standin::StandIn> servers;
    uint16_t port = 0;

    /// isQuiet: no gift opens a page by itself.
    explicit Road(standin::Host::eClock clock = standin::Host::eReal, bool isQuiet = true) : mClock(clock) {
        signal(SIGPIPE, SIG_IGN);
        std::filesystem::copy(CONTENT "/release", folder / "release", std::filesystem::copy_options::recursive);
        StartServers();
        if (isQuiet) servers->Control("quiet");
    }
    /// Again: they know what they have written down.
    void StartServers() {
        servers.reset();
        servers = std::make_unique<standin::StandIn>(standin::StandIn::Settings{
            .players = folder / "players.db", .content = folder / "release", .clock = mClock});
        port = servers->Listen();
    }

    struct Player;
    std::vector<Player*> players;

    bool isBeginner = false;  ///< else the players know all games, and want no lessons

    /// Each player's device keeps its data in a folder of its own, and speaks a language: "hi".
    std::unique_ptr<RobotClient> Start(std::vector<std::string> more = {}, const std::string& device = "",
                                       const std::string& language = "en") {
        const std::filesystem::path data = std::filesystem::path(folder / device) / "cardroom";
        if (!isBeginner && !std::filesystem::exists(data / "settings")) {
            std::filesystem::create_directories(data);
            std::ofstream(data / "settings")
                << R"({"mFirstBeginKey_13Rummy": "false", "mFirstBeginKey_10Rummy": "false",
                "mFirstBeginKey_Ry500": "false", "mFirstBeginKey_MalayRy": "false"})";
        }
        std::vector<std::string> words{"XDG_DATA_HOME=" + folder / device,
                                       "LANGUAGE=" + language,
                                       CLIENT,
                                       "--robot",
                                       "--packs",
                                       CONTENT "/packaged",
                                       "--server",
                                       fmt::format("127.0.0.1:{}", port)};
        words.insert(words.end(), more.begin(), more.end());
        auto client = std::make_unique<RobotClient>(words);
        if (mClock == standin::Host::eByHand) client->Do("hold");
        return client;
    }
    size_t CountLinks() { return servers->GetServer().GetLinks().size(); }

    // --- What the servers know, once they have heard all that was said

    using Truth = standin::Table::Truth;
    /// The table where this player sits; none: number 0.
    Truth GetTruth(const std::string& role) {
        Truth mine;
        LetOthersFinish();
        servers->GetHost().Do([&] {
            for (auto& t : servers->GetTables().GetTruth())
                if (t.money.contains(role)) mine = t;
        });
        return mine;
    }
    std::vector<std::string> GetHand(const std::string& role) {
        std::vector<std::string> faces;
        Truth truth = GetTruth(role);
        for (int card : truth.cards[role])
            faces.push_back(GinVodiData::GetPokerPath(GinVodiUtil::GetSuit(card), GinVodiUtil::GetRank(card)));
        std::ranges::sort(faces);
        return faces;
    }
    standin::Players::Info GetAccount(const std::string& role) {
        standin::Players::Info info;
        LetOthersFinish();
        servers->GetHost().Do([&] { info = servers->GetPlayers().Find(role).value(); });
        return info;
    }
    std::string GetNewest() {
        std::string role;
        servers->GetHost().Do([&] { role = servers->GetPlayers().GetNewest(1)[0].roleid(); });
        return role;
    }

    /// What a client calls an error is one.
    void ExpectNoErrors(std::string_view allowed = "\n") {
        for (auto& file : std::filesystem::recursive_directory_iterator(folder.GetPath())) {
            if (file.path().parent_path().filename() != "Log") continue;
            std::ifstream log(file.path());
            for (std::string line; std::getline(log, line);) {
                if (line.ends_with(allowed)) continue;
                EXPECT_TRUE(line.find("\tError:") == line.npos && line.find("Exception:") == line.npos) << line;
            }
        }
    }

private:
    const standin::Host::eClock mClock;
};

/// A person with a device of their own. All players' time and the servers' (by hand) pass together, so that a slow
/// machine loses no turn.
struct Road::Player {
    explicit Player(Road& all, std::string itsDevice = "", std::string itsLanguage = "en")
        : trial(all), device(std::move(itsDevice)), language(std::move(itsLanguage)) {
        trial.players.push_back(this);
    }
    ~Player() { std::erase(trial.players, this); }
    Player(const Player&) = delete;

    Road& trial;
    std::string device, role, language;
    std::unique_ptr<RobotClient> client;
    bool stands = false;  ///< while this player acts, all others' time does

    /// Once all have done what was due: answers would come too late for a client that runs ahead.
    std::string Do(const std::string& command) {
        LetOthersFinish();
        return client->Do(command);
    }
    /// In steps, between which they can answer.
    void Pass(double seconds) {
        for (double step; (step = std::min(seconds, .25)) > 1e-6; seconds -= step) {
            for (Player* p : trial.players)
                if (p->client && (p == this || !stands)) p->Do(fmt::format("advance {}", step));
            if (!stands) trial.servers->GetHost().Advance(step);
        }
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
        const bool before = std::exchange(stands, true), is = Until(holds);
        stands = before;
        return is;
    }
    bool Tap(const std::string& path) { return Do("click " + path).empty(); }
    /// In the row of a list that shows this text; false: looks further down.
    bool TapBeside(const std::string& list, const std::string& text, const std::string& button) {
        std::string tree = Do("tree " + list);
        const size_t at = tree.find('"' + text + '"'), row = tree.rfind("(Clone)", at), end = tree.find("(Clone)", at);
        if (at == tree.npos) {
            for (auto* word : {"press 320 110", "drag 320 200 0.2", "release"}) Do(word);
            return false;
        }
        tree = tree.substr(row, end - row);
        int x = 0, y = 0;
        const size_t found = tree.find(' ' + button + " @");
        return found != tree.npos && std::sscanf(tree.c_str() + tree.find('@', found), "@%d %d", &x, &y) == 2 &&
               Tap(fmt::format("{} {}", x, y));
    }
    /// What still comes or goes may lie over it.
    void Click(const std::string& path) {
        std::string why;
        EXPECT_TRUE(Catches([&] { return (why = Do("click " + path)).empty(); })) << why;
    }
    /// What is yet to come, once it stands. False: it never came.
    [[nodiscard]] bool MeetsAndClicks(const std::string& path) {
        if (!Comes(path)) return false;
        Pass(1);
        Click(path);
        return true;
    }
    /// In the chat that is open.
    void Say(const std::string& words) {
        Click("inputCom_tr");
        Do("type " + words);
        Do("key enter");
    }
    void GoBack() {
        Do("key back");
        Pass(1);
    }

    bool Sees(const std::string& path) {
        const std::string node = ReadNode(path);
        return !node.starts_with("no: ") && !node.ends_with(" (hidden)");
    }
    /// Somewhere on the screen.
    bool Reads(const std::string& text) { return Do(fmt::format("wait text \"{}\" 0", text)).empty(); }
    std::string ReadText(const std::string& path) {
        const std::string node = ReadNode(path);
        const size_t from = node.find('"'), to = node.rfind('"');
        return from < to ? node.substr(from + 1, to - from - 1) : "";
    }
    int64_t ReadMoney(const std::string& path) {
        std::string text = ReadText(path);
        std::erase(text, ',');
        return std::atoll(text.c_str());
    }
    std::string ReadNode(const std::string& path) {
        const std::string tree = Do("tree " + path);
        return tree.substr(0, tree.find('\n'));
    }

    /// As the account that was here last, else as a guest.
    void Start() { client = trial.Start({"--guest", "--size", "640x360"}, device, language); }
    /// The client ends without a word, and is started again. No round ends while a slow machine does so.
    [[nodiscard]] bool DiesAndReturns(const char* table) {
        client->Kill();
        Start();
        return Catches([&] { return Sees(table); });
    }
    void LogIn() {
        Start();
        ASSERT_TRUE(Comes("lobby_view_v2"));
        role = trial.GetNewest();
    }

    // --- In the lobby

    void ChangeFace(int head) {
        Pass(1);
        Click("HeadInfo/headMask/headImage_img");
        Pass(0.6);
        Click("informationNode_tr/headMask");
        Click(fmt::format("HeadIconContent_tr/head_{}", head + 1));  // the account's own is the first
        Click("btnGenderGirl_tr");
        Click("btnChooseGender_tr");
        EXPECT_TRUE(Until([&] { return trial.GetAccount(role).headinfo().icon() == head; }));
        Pass(0.5);
        Click("roleinfo_view_v2/ViewNode_tr/btnClose_tr");
        Pass(0.6);
    }
    /// The lobby's, whose rules are read once.
    void OpenChat() {
        Click("lobbyChat_tr");
        ASSERT_TRUE(MeetsAndClicks("Gree_tr"));
        ASSERT_TRUE(Comes("inputCom_tr"));
        Pass(0.5);
    }
    void OpenFriends() {
        ASSERT_TRUE(Until([&] { return Do("click btnFriends_tr").empty(); }));  // a toast may lie over it
        ASSERT_TRUE(MeetsAndClicks("btnFriendsNor_tr"));
    }
    /// Who said these words in the chat; none: empty.
    std::string FindLine(const std::string& words) {
        for (int i = 1; i < 50; ++i) {
            const std::string row = fmt::format("globalChatItem(Clone)/content_txt#{}", i);
            if (!Sees(row)) break;
            if (ReadText(row) == words) return fmt::format("globalChatItem(Clone)/name_txt#{}", i);
        }
        return "";
    }
    /// Who said these words in the chat, where others talk too and lines move.
    void Befriend(Player& speaker, const std::string& words) {
        Pass(1);  // the chat is read
        ASSERT_TRUE(Until([&] {
            const std::string line = FindLine(words);
            return !line.empty() && Tap(line);
        }));
        ASSERT_TRUE(MeetsAndClicks("btnAddFriend_tr"));
        ASSERT_TRUE(speaker.MeetsAndClicks("btnYes"));
    }
    /// Taps on the game's tile, which may be farther to the right or left, until that shows something.
    void ChooseGame(const std::string& tile, const std::string& shown) {
        int swipes = 0;
        ASSERT_TRUE(Until([&] {
            if (Sees(shown)) return true;
            if (Tap("\"" + tile + "\"")) return false;
            if (Sees(shown)) return true;  // it came just now, and lies over the tile
            if (Tap("firstGuide_view/ViewNode_tr/bg/skip_tr")) return false;
            const bool isBack = swipes++ / 4 % 2;
            for (auto* word : {isBack ? "press 60 180" : "press 560 180",
                               isBack ? "drag 560 180 0.3" : "drag 60 180 0.3", "release"})
                Do(word);
            return false;
        }));
    }
    /// To the game's cheapest table.
    void SitDown(const std::string& tile, const std::string& view) {
        ChooseGame(tile, "stake_0");
        Pass(1);  // the panel stands
        Click("stake_0");
        ASSERT_TRUE(Comes(view));
    }

    /// What the hint shows goes to the first place that is lit. places: their path, with {} for the number.
    void LayAHint(const std::string& button, const char* places, int count) {
        Tap(button);
        Do("advance 0.4");
        for (int place = 0; place < count; ++place)
            if (Tap(fmt::format(fmt::runtime(places), place))) break;
        Do("advance 0.4");
    }

    // --- At the rummy tables

    /// To the cheapest table of a kind, which has a tab unless it is the usual one.
    void Enter(const std::string& tab = "") {
        Click("item_0");
        ASSERT_TRUE(Comes("stake_0"));
        Pass(1);  // the panel stands
        if (!tab.empty()) {
            Click(tab);
            Pass(1);
            ASSERT_TRUE(Comes("stake_0"));  // the server has said the stakes
        }
        Click("stake_0");
        ASSERT_TRUE(Comes("game_view"));
    }
    /// A private one, where a friend is invited and comes.
    void OpenTableFor(Player& guest, const std::string& name) {
        Enter("TabPrivate_tr");
        Pass(1.5);
        Click("Invite_tr");
        Pass(0.6);  // the panel stands
        Click("tabs_tr/btnFriends_tr");
        ASSERT_TRUE(Until([&] { return TapBeside("privat_friends_view", name, "btnInvite"); }));
        Click("privat_friends_view/ViewNode_tr/btnClose_tr");
        ASSERT_TRUE(guest.MeetsAndClicks("btnPolicy_tr"));
        ASSERT_TRUE(guest.Comes("game_view"));
    }
    /// What was won is shown until one says yes.
    void TakeAward() {
        ASSERT_TRUE(MeetsAndClicks("award_view/btnOk_tr"));
        ASSERT_TRUE(Until([&] { return !Sees("award_view"); }));
    }
    /// To the lobby, through whatever asks on the way. The money there is the server's.
    void Leave() {
        ASSERT_TRUE(Until([&] {
            if (Sees("lobby_view_v2")) return true;
            if (!Tap("OkBtn_tr") && !Tap("comPopWindow_view/ViewNode_tr/btnSure_tr")) Do("key back");
            return false;
        }));
        Pass(1);  // what was earned may be told
        EXPECT_TRUE(Until([&] { return !Sees("lvup_view") && !Sees("rankUpdate_view"); })) << "they go by themselves";
        EXPECT_TRUE(Until([&] { return ReadMoney("headCoinLabel_txt") == trial.GetAccount(role).gold(); }));
    }
    /// On a slow machine the next round would begin before the result is seen.
    [[nodiscard]] bool ResultComes(const std::string& path) {
        return Until([&] { return !trial.GetTruth(role).isPlaying; }) && Catches([&] { return Sees(path); });
    }
    /// The faces that lie in the hand, sorted.
    std::vector<std::string> GetHand() {
        std::vector<std::string> faces;
        const std::string hand = Do("tree CardPos_tr"), mark = " Card @";
        for (size_t at = 0; (at = hand.find(mark, at)) != hand.npos; ++at) {
            const size_t from = hand.find('[', at) + 1;
            faces.push_back(hand.substr(from, hand.find(']', from) - from));
        }
        std::ranges::sort(faces);
        return faces;
    }
    /// Presses the button for it, when there is one.
    bool Declare() { return Sees("GinLock_tr") && Do("click GinLock_tr").empty(); }
    /// In the midst of a round.
    void ComeBack() {
        ASSERT_TRUE(DiesAndReturns("game_view"));
        EXPECT_TRUE(Until([&] { return HoldsItsHand(); }));
    }
    /// What the server says it holds.
    bool HoldsItsHand() {
        const auto hand = trial.GetHand(role);
        return !hand.empty() && GetHand() == hand;
    }
    /// Waits for the own turn, and takes a card. The server knows it; here it may still fly.
    void Pick(size_t cards = 14) {
        ASSERT_TRUE(Until([&] {
            Do("click pileCard_tr");
            if (trial.GetHand(role).size() == cards) return true;
            Do("wait nothing 0.5");  // quicker taps are taken for one
            return false;
        }));
    }
    /// Picks or discards. False: it is not the moment.
    bool Play() {
        const size_t cards = GetHand().size();
        if (cards == 13) {
            Do("click pileCard_tr");
            Do("wait nothing 0.5");
            return GetHand().size() == 14;
        }
        if (cards != 14 || !Do("press CardPos_tr/card#14").empty()) return false;
        Do("drag Table_tr");
        Do("release");
        Pass(0.3);
        return GetHand().size() == 13;
    }
};

}  // namespace cr
