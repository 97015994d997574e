// After a change of the window's size or of the language, every screen is what a start with them gives.
#include "boot/login_mgr.h"
#include "contracts/role_compete.pb.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "engine/effect.h"
#include "engine/reach.h"
#include "engine/widgets.h"
#include "lobby/at_screen.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "lobby/view_inputs.h"
#include "rooms.h"
#include "shop/i_store.h"
#include "shop/purchase_mgr.h"
#include "table/card_widget.h"
#include "table/scene.h"
#include "table/table_web.h"
#include "table/tutorial.h"
#include "tutorial/tutorial_manager.h"

namespace cr {
namespace {

using enum PlayMethodType;

// The shapes are 16:9, 4:3 and 7:3. Their widths must differ, because the table test keeps its
// results by width alone.
constexpr glm::ivec2 kUsual{1280, 720}, kNarrow{1024, 768}, kWide{1680, 720};

/// Pixels of the screen, by the node's path and which of its measures.
using Places = std::map<std::string, float>;

// Part is a fraction of the node's rectangle: 0 is its lower bound and 1 its upper. With a minimum
// of -50 and a size of 200, a part of .5 gives 50, which is then taken to the world and to the
// screen.
Vec2 GetPoint(const Node* n, Vec2 part) {
    return WorldToScreen(n, n->ToWorld(Vec3(n->GetRect().Min() + part * n->GetSize(), 0)));
}

/// visit(node, path) for all that is shown, but for effects and thrown chips, where chance has a part.
template <class F>
void Walk(const Node* parent, const std::string& path, F visit) {
    // Siblings of one name are told apart by number: the first stays "item", the second becomes
    // "item#2". Only shown ones are counted, so hiding one moves the numbers of those after it.
    std::map<std::string, int> seen;
    for (const Node* n : parent->GetChildren()) {
        const Vec3 scale = n->GetLocalScale();
        // A node that is skipped takes all below it along.
        if (!n->IsActive() || scale.x * scale.y == 0 || n->Get<Effect>() || n->GetName() == "Coins_tr") continue;
        const int number = ++seen[n->GetName()];
        const std::string own = path + "/" + n->GetName() + (number > 1 ? fmt::format("#{}", number) : "");
        visit(n, own);
        Walk(n, own, visit);
    }
}

/// One start of the client, on a device that remembers its player.
class Client : public NetTest, public AtScreen, public Tracked {
public:
    // NetTest is built first, with the window's size, so that AtScreen can be given the engine.
    // The remaining steps prepare what the login at the end needs.
    Client(Servers& servers, glm::ivec2 size, const char* language = "eng")
        : NetTest(MakeConfig(servers, size)), AtScreen(*engine), mServers(servers) {
        servers.all.Control("quiet");
        SetConnectType(GameEnter::eLocalSelf);
        NetSettings::Get().mDevServer = fmt::format("127.0.0.1:{}", servers.door);
        // Clients follow one another in one process, so what the last one left in this singleton
        // is dropped before the new one begins.
        SceneUIInfoMgr::StaticRelease();
        RegisterCoreWidgets();
        RegistRooms();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(language);
        GinVodiCache::Instance()->InitCache(20);
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        // Login only begins the work. The wait lets tests count on a lobby and on the player's id;
        // a constructor cannot use ASSERT, so a failed login is reported and construction goes on.
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !RoleInfo::Instance()->mSelfId().empty(); }));
    }
    ~Client() override { EndClient(); }
    // A Client is made as an object inside other tests and is not run as one itself, but the base
    // asks for a body.
    void TestBody() override {}

    using AtScreen::Click, AtScreen::IsShown;

    bool Sees(const std::string& path) { return player.Do("tree " + path).find(" @") != std::string::npos; }
    /// What moves comes to rest. Neither the servers' time passes nor that in which answers are due.
    void Pass(double seconds) {
        // Time is rounded up to whole frames: .25 gives three. Sums of .1 are not exact, so
        // Pass(1) makes eleven frames, not ten.
        for (double t = 0; t < seconds; t += .1) engine->Frame(.1);
    }
    void Resize(glm::ivec2 size) { EXPECT_EQ(player.Do(fmt::format("resize {} {}", size.x, size.y)), "ok"); }
    void GoBack() { EXPECT_EQ(player.Do("key back"), "ok"); }

    /// The lobby answers in order: all that was asked before is here.
    void AwaitAnswers() {
        constexpr eMsgId kAnswer = eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO;
        NetMgr::Instance()->RegistHandle(kAnswer, {this, &Client::OnRanking});
        gin::role::QueryRankData ask;
        ask.set_qureygametype(static_cast<int>(Play_RedBlackFight));
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_QUERY_RANK_INFO, ask);
        // Reading the flag also clears it, so the next call has to wait for an answer of its own.
        EXPECT_TRUE(Until([&] { return std::exchange(mIsAnswered, false); }));
        // The handler holds a pointer to this client, so it is taken back before the client can
        // go.
        NetMgr::Instance()->UnRegistHandle(kAnswer, {this, &Client::OnRanking});
    }
    template <class F>
    [[nodiscard]] bool Comes(F holds, double serverSeconds = 0) {
        // Each try first moves the servers on by serverSeconds and then asks. With the default of
        // 0 their clock stays put, and only the client gets on.
        return Until(
            [&] {
                mServers.all.GetHost().Advance(serverSeconds);
                return holds();
            },
            .1);
    }
    // On the way from the lobby the table's view can be up while the lobby or the hiding view
    // still covers it, so all four conditions are needed.
    static bool IsAt(const char* view) {
        return TableWeb::IsIn() && IsShown(view) && !IsOpen("lobby_view_v2") && !MsgHideView::IsShowing();
    }

    /// Of all that is drawn, and stands still.
    Places Look() {
        // The first measure is the reference. A place is kept only if it is there again within
        // .001 pixel after each of three frames. The steps are uneven, at .07, .26 and .57 seconds
        // in all, so that what swings is hardly met at the same point each time. What appears
        // later is not added.
        Places still = Measure();
        for (double seconds : {.07, .19, .31}) {
            engine->Frame(seconds);
            const Places now = Measure();
            std::erase_if(
                still, [&](auto& p) { return !now.contains(p.first) || std::abs(now.at(p.first) - p.second) > .001f; });
        }
        return still;
    }
    static Places Measure() {
        Places all;
        Walk(UIManager::Instance()->UiParent(), "", [&](const Node* n, const std::string& path) {
            // A node with nothing drawn in it is a mere frame, and its size says nothing about the
            // picture.
            if (!n->GetInChildren<Graphic>()) return;
            const Vec2 at = WorldToScreen(n, n->GetPosition()), from = GetPoint(n, {0, 0}), to = GetPoint(n, {1, 1});
            // Left and right are the rectangle's own ends brought to the screen. For a node that
            // is flipped, its left therefore lies to the right of its right. The bottom edge is
            // not measured.
            for (auto [name, value] :
                 {std::pair(" x", at.x), {" y", at.y}, {" left", from.x}, {" right", to.x}, {" top", to.y}})
                all[path + name] = value;
        });
        return all;
    }
    /// In sight, and open to a finger. What scrolls can be brought there.
    void ExpectButtonsInReach() {
        EXPECT_EQ(Reach::FindFaults(), "");
        const Vec2 screen = engine->GetScreenSize();
        Walk(UIManager::Instance()->UiParent(), "", [&](const Node* n, const std::string& path) {
            if ((!n->Get<IPointerClick>() && !n->Get<Pressable>()) || n->GetInParents<ScrollView>()) return;
            if (path.find("/Helper_tr/") != path.npos) return;  // the goals of 13-card rummy wait beyond the edge
            // Only the middle has to lie in the window: a button 100 pixels wide with its middle
            // at 10 passes, though 40 of them are outside.
            EXPECT_TRUE(Rect(0, 0, screen.x, screen.y).Contains(GetPoint(n, Vec2(.5f)))) << path;
        });
    }

private:
    // Static, because it runs before the bases are built. Every start uses the same data folder
    // and the same seed, so the next client finds the player of the last one, and chance begins
    // alike.
    static EngineConfig MakeConfig(Servers& servers, glm::ivec2 size) {
        EngineConfig c;
        c.width = size.x;
        c.height = size.y;
        c.dataFolder = servers.data / "client";
        c.clocks.seed = 1;
        return c;
    }
    void OnRanking(const S2CMsgData& data) {
        gin::role::WinRateRankItem answer;
        // Other answers may come under the same id, so only one that can be read and is for the
        // game asked about counts. The |= keeps an earlier yes when a later answer does not fit.
        mIsAnswered |= data.Read(answer) && answer.respgametype() == static_cast<int>(Play_RedBlackFight);
    }

    Servers& mServers;
    bool mIsAnswered = false;
};

// Compares the places both screens have, with one pixel allowed for rounding. Those missing from
// the changed screen are passed over here and only lower the count that is checked at the end.
void ExpectAlike(const Places& changed, const Places& started) {
    size_t compared = 0, wrong = 0;
    std::string which;
    for (auto& [path, value] : started) {
        const auto other = changed.find(path);
        if (other == changed.end()) continue;
        ++compared;
        // Every fault is counted, but only the first eight are written out.
        if (std::abs(other->second - value) > 1 && ++wrong <= 8)
            which += fmt::format("{}: {:.0f}, not {:.0f}\n", path, other->second, value);
    }
    EXPECT_EQ(wrong, 0u) << which;
    // More than two thirds must be found again: of 100 places at least 67. An empty start fails
    // too, since 0 is not greater than 0.
    EXPECT_GT(compared, started.size() * 2 / 3) << "it is another screen";
}

// --- Tables

struct Table {
    // Becomes the end of the test's name, so it must be unique and made of letters, digits or
    // underscores.
    const char* name;
    PlayMethodType game;
    const char* view;
    const char* awaited = nullptr;  ///< the round goes on until this is shown
    bool isLesson = false;
};
const Table kTables[] = {
    {"Rummy13", Play_13, "game_view"},
    {"Pool", Play_Pool, "game_view"},
    {"Gin", Play_Gin, "game_view"},
    {"Rummy500", Play_Rummy500, "rummy500_view", "rummy500_view/finger_tr"},
    {"Malay", Play_MalayRy_3, "malayRy_view"},
    {"TeenPatti", Play_TeenPatti, "teenPatti_view"},
    {"Holdem", Play_Texas, "poker_view"},
    {"RedVersusBlack", Play_RedBlackFight, "red_black_view"},
    {"Rummy13Lesson", Play_13, "game_view", nullptr, true},
    {"GinLesson", Play_Gin, "game_view", nullptr, true},
    {"Rummy500Lesson", Play_Rummy500, "rummy500_view", nullptr, true},
    {"MalayLesson", Play_MalayRy_4, "malayRy_view", nullptr, true},
};

/// The servers' time stands in the midst of a round, so each start comes back to the same table.
class Tables : public Servers, public testing::TestWithParam<Table> {
protected:
    const Table& table = GetParam();

    void Enter() {
        auto& choice = GameChoice::Get();
        choice.mCurChooseGameType = table.game;
        choice.ePrivateGameState = ePrivateGameState::NoPrivate;
        choice.mCurPointIndex = 0;
        EXPECT_TRUE(table.game == Play_RedBlackFight ? GinEntryUtil::enterRedBlack()
                                                     : GinEntryUtil::EnterGame(0, false));
    }
    /// In a window that was another when the room was made.
    void BeginRound() {
        Client client(*this, kWide);
        // Made while the window is still wide, so that the resize on the next line meets it
        // already there.
        SceneUIInfoMgr::Instance();
        client.Resize(kNarrow);
        Enter();
        ASSERT_TRUE(client.Comes([&] { return client.IsAt(table.view); }));
        const std::string role = RoleInfo::Instance()->mSelfId();
        // Counts the tries at which a running table holds this player's money. Each try moves the
        // servers .2 seconds on, so with one such table more than 40 steps are at least 8.2
        // seconds of play.
        int steps = 0;
        ASSERT_TRUE(client.Comes(
            [&] {
                all.GetHost().Do([&] {
                    for (auto& t : all.GetTables().GetTruth()) steps += t.isPlaying && t.money.contains(role);
                });
                return table.awaited ? client.IsShown(table.awaited) : steps > 40;
            },
            .2));
        client.Pass(3);
        client.ExpectButtonsInReach();
        RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
        UIManager::Instance()->OpenView("roleinfo_view_v2");  // over the table
        client.AwaitAnswers();
        client.Pass(2);
        client.ExpectButtonsInReach();
    }
    void Come(Client& client) {
        if (table.isLesson) {
            client.AwaitAnswers();
            RoomHooks::Get().lessons.start(FindLesson(table.game));
            ASSERT_TRUE(client.Comes([&] { return client.Sees("guideTips_txt"); }));
        } else {
            // This game is entered anew at each start. For the others the seat taken in BeginRound
            // is still held, and the client is brought back to it after login.
            if (table.game == Play_RedBlackFight) Enter();
            ASSERT_TRUE(client.Comes([&] { return client.IsAt(table.view); }));
        }
        client.Pass(4);
    }
};

TEST_P(Tables, FollowTheWindow) {
    if (!table.isLesson) BeginRound();
    // An ASSERT in BeginRound leaves only that function, so the test has to stop itself.
    if (HasFatalFailure()) return;
    std::map<int, Places> started;
    // The usual size must come last: its client is resized through all three and compared with the
    // starts noted before, its own among them. The other clients end with their pass of the loop,
    // so no two live at once.
    for (glm::ivec2 size : {kNarrow, kWide, kUsual}) {
        Client client(*this, size);
        ASSERT_NO_FATAL_FAILURE(Come(client));
        started[size.x] = client.Look();
        if (size != kUsual) continue;
        for (glm::ivec2 next : {kNarrow, kWide, kUsual}) {
            SCOPED_TRACE(next.x);
            client.Resize(next);
            client.Pass(1);
            ExpectAlike(client.Look(), started[next.x]);
            client.ExpectButtonsInReach();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(All, Tables, testing::ValuesIn(kTables), [](auto& t) { return std::string(t.param.name); });

// --- The lobby and its pages

struct Page {
    const char* view;  ///< none: the lobby alone
    Args args = {};
    std::vector<std::string> mirrored = {};  ///< ends of paths: in Urdu these stand as in a mirror
    const char* tab = nullptr;
    double seconds = 2.5;  ///< until it is looked at
};
// Results of separate tours are matched by the place in this list, so every call must give the
// same pages in the same order.
std::vector<Page> GetPages() {
    return {
        {nullptr, {}, {"/btnSetting_tr", "/btnFriends_tr", "/headLv", "/wheel_door"}},
        {"PlayInfo_view", {Play_13}, {"/stake_0", "/stake_1", "/game_1", "/TabPool_tr"}},
        {"PlayInfo_view", {Play_TeenPatti}, {"/stake_6", "/stake_7"}, "TabGem_tr"},
        {"PlayInfo_view", {Play_Private}, {"/stake_0", "/privateTabItem0_tr"}},
        {"store_view", {0}, {"/storeBuyGoldsItem(Clone)/contentNode", "/tabBuyGolds_tr"}},
        {"store_view", {1}, {"/storeBuyGemsItem(Clone)#5/contentNode"}},
        {"store_view", {1}, {"/storeBuyGemsItem(Clone)#6/contentNode"}, nullptr, .1},  // it waits to slide in
        {"store_view", {2}, {"/BuyGemToGoldItem(Clone)"}},
        {"dial_view", {}, {"/btnBack_tr", "/btnBack_tr/icon_img", "/btnRules_tr"}, nullptr, 5},
        {"roleinfo_view_v2", {}, {"/edit_img"}},
        {"roleinfo_view_v2", {}, {}, "edit_img"},
        {"roleinfo_view_v2", {}, {}, "tabSeason_tr"},
        {"setting_view"},
        {"friends_view"},
        {"globalChat_view", {true}, {"globalChat_view/viewport_tr"}},  // beside its button
        {"mail_view"},
        {"help_view"},
        {"feedback_view"},
        {"allActive_view"},
        {"sevenDayDaily_view"},
        {"rewardsFromAds_view"},
        {"gold2gem_view"},
        {"share_view"},
        {"dailyPrix_view1"},
        {"winning_goals_view", {}, {"/item_tr(Clone)/left/namename"}},
        {"winningclub_view"},
    };
}

/// look(page, its number) at each in turn.
template <class F>
void Tour(Client& client, F look) {
    size_t number = 0;
    for (const Page& page : GetPages()) {
        SCOPED_TRACE(fmt::format("page {}: {}", number, page.view ? page.view : "the lobby"));
        client.AwaitAnswers();
        PurchaseMgr::Instance()->SetCurrentPurchase(DumbIAP::Instance());  // late prices would move the rows again
        RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
        const Ref<UIBase> view = page.view ? UIManager::Instance()->OpenView(page.view, page.args) : nullptr;
        // What the view asked for on opening has to be here before the time for coming to rest
        // begins; a late answer would move things again.
        client.AwaitAnswers();
        client.Pass(page.seconds);
        EXPECT_TRUE(client.IsShown(page.view ? page.view : "lobby_view_v2"));
        if (page.tab) {
            client.Click(page.tab);
            client.AwaitAnswers();
            client.Pass(page.seconds);
        }
        look(page, number++);
        // Each page is closed before the next is opened, so that none is measured with another
        // over it. The lobby has no view to close.
        if (view) UIManager::Instance()->CloseView(page.view, view.Get());
    }
}

std::vector<Places> LookAtAll(Client& client) {
    std::vector<Places> all;
    Tour(client, [&](const Page&, size_t) {
        client.ExpectButtonsInReach();
        all.push_back(client.Look());
    });
    return all;
}

// Gives the first match in the order of the paths, so the end must be long enough to name one
// node, with the measure behind it, as in "/stake_0 left". If there is none, it reports a failure
// and returns 0.
float Find(const Places& places, const std::string& end) {
    const auto found = std::ranges::find_if(places, [&](auto& p) { return p.first.ends_with(end); });
    EXPECT_NE(found, places.end()) << end;
    return found == places.end() ? 0 : found->second;
}

struct Pages : Servers, testing::Test {
    // The client ends with this call, before the caller makes the next.
    std::vector<Places> LookAtAStart(glm::ivec2 size, const char* language) {
        Client client(*this, size, language);
        return LookAtAll(client);
    }
};

TEST_F(Pages, FollowTheWindow) {
    const auto narrow = LookAtAStart(kNarrow, "urd");
    Client client(*this, kWide, "urd");
    Tour(client, [&](const Page& page, size_t i) {
        if (page.seconds < 1) return;  // it is on its way
        client.ExpectButtonsInReach();
        const Places wide = client.Look();
        // Wide comes second, which also puts the window back: the next page is first looked at in
        // the wide one.
        for (auto [size, started] : {std::pair(kNarrow, &narrow[i]), std::pair(kWide, &wide)}) {
            client.Resize(size);
            client.Pass(1);
            ExpectAlike(client.Look(), *started);
        }
    });
}

TEST_F(Pages, ANoticeTakesNoTouchBesideItself) {
    for (glm::ivec2 size : {kNarrow, kUsual}) {
        Client client(*this, size);
        // The notice stays for 60 seconds, so it is still up when the reach of the buttons behind
        // it is checked.
        TipsMessage::Open("Saved.", 60);
        client.Pass(2);
        EXPECT_TRUE(client.Sees("tipsMessage/transNode"));
        client.ExpectButtonsInReach();
    }
}

TEST_F(Pages, FollowTheLanguage) {
    const auto english = LookAtAStart(kUsual, "eng");
    Client client(*this, kUsual, "urd");
    const auto urdu = LookAtAll(client);
    const auto pages = GetPages();
    for (size_t i = 0; i < pages.size(); ++i)
        for (const std::string& path : pages[i].mirrored) {
            // Mirrored, the left edge lies where the right one was: English 20 to 80 gives an Urdu
            // left of 1280 - 80 = 1200. The arrow is flipped as well, so its own left end comes to
            // lie on the right, at 1280 - 20 = 1260.
            const char* side = path.ends_with("/icon_img") ? " left" : " right";  // an arrow turns round
            EXPECT_NEAR(Find(urdu[i], path + " left"), kUsual.x - Find(english[i], path + side), 1) << path;
        }

    // The client is in Urdu here, so English goes first and Urdu brings it back. Both ways are
    // compared with a fresh start in that language.
    for (auto [language, started] : {std::pair("eng", &english), std::pair("urd", &urdu)}) {
        SCOPED_TRACE(language);
        client.Click("btnSetting_tr");
        client.Pass(1);
        client.Click(fmt::format("language_tr/{}", language));
        client.GoBack();
        client.Pass(1);
        // The names come from a structured binding, so the list is captured by an initializer.
        Tour(client, [&, started = started](const Page&, size_t i) { ExpectAlike(client.Look(), (*started)[i]); });
    }
}

}  // namespace
}  // namespace cr
