// The ways through a table, at each of the seven games: to sit, to lose the link, to come back, to leave.
#include <gmock/gmock.h>

#include <cstdlib>
#include <lua.hpp>
#include <random>
#include <set>

#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_malay.pb.h"
#include "contracts/game_redblack.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/android_back.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/tips_message.h"
#include "core/ui_lua.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/robot.h"
#include "games/malay/malay_data.h"
#include "games/malay/rules/malay_game.h"
#include "games/rummy500/rummy500_data.h"
#include "games/teenpatti/table_data.h"
#include "games/texas/table_data.h"
#include "lobby/at_screen.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"
#include "net/web_socket_connect.h"
#include "pupil.h"
#include "rooms.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "standin/replay.h"
#include "table/card_widget.h"
#include "table/scene.h"
#include "table/table_messages.h"
#include "table/table_web.h"
#include "table/way_out.h"
#include "tutorial/tutorial_manager.h"

namespace cr {
namespace {

using enum eMsgId;

using Money = std::optional<int64_t>;  ///< none: sits not here

// Serves both rummy rows. RummyGame::Get() may be null, and then nobody counts as seated: the
// answer is none, as it is for a role that the running game does not know.
Money OfRummy(const std::string& role) {
    const auto player = RummyGame::Get() ? RummyGame::Get()->GetPlayerById(role) : nullptr;
    return player ? Money(player->mGamePlayer->info().gold()) : Money();
}
// For the games whose data can be searched by role and hands out an Info(). Unlike OfRummy it
// takes it for granted that Data::Get() is there.
template <class Data>
Money OfSeats(const std::string& role) {
    const auto* player = Data::Get()->Find(role);
    return player ? Money(player->Info().gold()) : Money();
}
// Reads the chips in front of the seat and not the account, which the other readers take from
// Info(). At this table the two are different sums, as the test of the shown gold spells out with
// its hasChips.
Money OfTexas(const std::string& role) {
    const auto* player = TexasData::Get()->Find(role);
    return player ? Money(player->mCoins) : Money();
}

// One row of the table that drives the parameterised tests. unread and menu begin with a slash and
// are appended to view, below UGUI/Root. A null getMoney or head makes the tests that need them
// skip, or leave out that part.
struct Game {
    const char* name;
    PlayMethodType type;
    const char *view, *unread, *menu;  ///< below the view: the chat's badge, the menu
    Money (*getMoney)(const std::string& role);
    const char* gold;            ///< the own, as the robot finds it
    const char* head = nullptr;  ///< of each seat
};
// The address of kRummyBadge matters as well as its text: the test of heads and chat compares the
// pointer to choose the chat button's name, so a rummy row has to use this constant and not a copy
// of its text.
constexpr const char *kBadge = "/btnsParent/btnChat_tr/chatRedPoint_tr/chatRedPointTips_txt",
                     *kRummyBadge = "/firstView_tr/OutBtns_tr/chatBtn_tr/chatPop_tr/chatPop_txt";
// The names do double duty. They become the suffixes of the test names, so they must be unique and
// purely alphanumeric, and they are the keys by which two tests look up a game's own pages. In a
// head pattern the seat number fills every brace: at TeenPatti, seat 2 gives head2_tr/2.
const Game kGames[] = {
    {"Rummy13", PlayMethodType::Play_13, "game_view", kRummyBadge, "/firstView_tr/Down_tr", OfRummy,
     "HeadParent_tr/Coin_txt", "Head{}_tr"},
    {"Gin", PlayMethodType::Play_Gin, "game_view", kRummyBadge, "/firstView_tr/Down_tr", OfRummy,
     "HeadParent_tr/Coin_txt", "Head{}_tr"},
    {"Rummy500", PlayMethodType::Play_Rummy500, "rummy500_view", kBadge, "/Down_tr", OfSeats<Rummy500Data>,
     "gold/gold_txt"},
    {"MalayRummy", PlayMethodType::Play_MalayRy_3, "malayRy_view", kBadge, "/Down_tr", OfSeats<MalayRyData>,
     "gold/gold_txt"},
    {"TeenPatti", PlayMethodType::Play_TeenPatti, "teenPatti_view", kBadge, "/Down_tr", OfSeats<TeenPattiData>,
     "head0_tr/0/coinRoot/coinNum", "head{0}_tr/{0}"},
    {"Holdem", PlayMethodType::Play_Texas, "poker_view",
     "/commonBtns_tr/btnsParent/btnChat_tr/chatRedPoint_tr/chatRedPointTips_txt", "/commonBtns_tr/Down_tr", OfTexas,
     "remainCoin_txt", "head{}_tr/head"},
    {"RedVersusBlack", PlayMethodType::Play_RedBlackFight, "red_black_view",
     "/commonBtn_tr/btnsParent/btnChat_tr/chatRedPoint_tr/chatRedPointTips_txt", "/commonBtn_tr/Down_tr", nullptr,
     "head0_tr/rb_head(Clone)/coinControl/coinRoot/coinNum"},
};

// Holds both ends of the wire in one process. The client is moved by frames and touched by the
// robot, player; the servers are reached through all, and their data is read and changed inside
// GetHost().Do. Their clock moves when it is told to, which lets a test hold a round still while
// the client goes on. ServerRig stands first among the bases, since bases are built in that order
// and AtScreen is handed the engine.
class Ways : public ServerRig, public AtScreen, public testing::WithParamInterface<Game> {
protected:
    // Leaves every test logged in as a guest, in the lobby, with a role. The singletons outlive a
    // test, so what the tests depend on is set again here, the language among it: some tests
    // compare whole English sentences.
    Ways() : AtScreen(*engine) {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        RegistRooms();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage("eng");
        GinVodiCache::Instance()->InitCache(20);
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !Role().empty(); }));
        all.GetHost().Do([&] { all.GetTables().mPace = 3; });
    }

    /// The servers' time goes on with the player's.
    void Pass(double seconds) {
        // Goes in steps of a tenth, the servers first and then one frame, so that the client sees
        // in a frame what has just happened. A span is rounded up to whole steps: .25 takes three,
        // at 0, .1 and .2.
        for (double t = 0; t < seconds; t += .1) {
            // With mStands set, frames and real time still go on, but no turn, deal or time limit
            // that hangs on the servers' clock comes nearer.
            if (!mStands) all.GetHost().Advance(.1);
            Frame(.1);
            const bool waits = !TableWeb::IsIn() || MsgHideView::IsShowing();  // what was said arrives in time
            // Messages cross between threads in real time, whereas game time here runs far faster.
            // Without a real pause a wait counted in steps could be used up before an answer had
            // any chance to arrive.
            std::this_thread::sleep_for(std::chrono::milliseconds(waits ? 12 : 2));
        }
    }
    // The seconds are game time, counted in steps of Pass. After success the condition is asked
    // once more for the return value, so one that clicks or sends must remember that it has
    // succeeded; see Learner::Until, or isTapped in the test of local tables.
    template <class F>
    [[nodiscard]] bool Passes(F holds, double seconds = 60) {
        for (double t = 0; t < seconds && !holds(); t += .1) Pass(.1);
        return holds();
    }
    // A failed ASSERT in here ends this helper and not the test that called it. A caller for whom
    // going on makes no sense has to ask HasFatalFailure() afterwards.
    void Sit(int withGold = 60'000) {
        AskForSeat(GetParam().type, withGold);
        ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
    }
    /// The next round begins with the player in it.
    void SitAndPlay() {
        // Asks the server's truth, which may be a moment ahead of what the client shows. Tests
        // that need the client to have understood the deal wait a little longer or ask for
        // isWatcher() too.
        Sit();
        ASSERT_TRUE(Passes([&] { return GetTruth().isPlaying; }));
    }
    // Only asks. Whether the server has given a seat is told by FindSeat(), and whether the client
    // has arrived by TableWeb::IsIn(), so that a test can step in between the two.
    void AskForSeat(PlayMethodType game, int withGold = 60'000) {
        all.GetHost().Do([&] {
            const int64_t gold = all.GetPlayers().Find(Role())->gold();
            // Pay takes a difference, not a balance. With 61,200 on the account and 60,000 wanted
            // it is paid -1,200, so each visit starts from a known sum, whatever the last one has
            // won or lost.
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), withGold - gold));
        });
        // EnterGame is not told the game; it is chosen here beforehand. The private state is reset
        // as well, since another test sets it to PrivateGuest.
        auto& choice = GameChoice::Get();
        choice.mCurChooseGameType = game;
        choice.ePrivateGameState = ePrivateGameState::NoPrivate;
        choice.mCurPointIndex = 0;
        if (game == PlayMethodType::Play_RedBlackFight)
            ASSERT_TRUE(GinEntryUtil::enterRedBlack());
        else
            ASSERT_TRUE(GinEntryUtil::EnterGame(0, false));
    }
    /// And can play on.
    bool IsAtTable() {
        // Stricter than TableWeb::IsIn(): the view must be up, the lobby gone and the waiting
        // picture away. It looks for the view of the test's own game, so tests that go to another
        // game ask IsIn() and FindSeat() instead.
        return TableWeb::IsIn() && IsOpen(GetParam().view) && !IsOpen("lobby_view_v2") && !MsgHideView::IsShowing();
    }
    // Tells how things stand for the client alone. The server may still keep a seat, so tests
    // about leaving ask for !FindSeat() as well.
    bool IsInLobby() { return !TableWeb::IsHere() && !GameLobby::InGame() && IsOpen("lobby_view_v2"); }

    // The server's account. The client's copy is GameLobby's GetPlayer().gold(), and comparing the
    // two is the point of some tests.
    int64_t GetGold() {
        int64_t gold = 0;
        all.GetHost().Do([&] { gold = all.GetPlayers().Find(Role())->gold(); });
        return gold;
    }
    /// The game at which the server keeps a seat for the player, who may not have come yet.
    std::optional<PlayMethodType> FindSeat() {
        // Empty when the server knows no seat. Comparing the result with a game is therefore false
        // for no seat and for a seat elsewhere alike.
        std::optional<PlayMethodType> game;
        all.GetHost().Do([&] {
            if (const auto place = all.GetTables().FindPlace(Role()))
                game = static_cast<PlayMethodType>(place->detail.game_type());
        });
        return game;
    }
    /// The most that a ring still shows of a turn, or of the time to bet.
    float GetTimeLeft() {
        // The view must exist, as its node is used unchecked. With no ring in sight the answer is
        // 0, which callers take as nothing running.
        float most = 0;
        std::vector<Image*> images;
        Node::FindInScene("UGUI/Root/" + std::string(GetParam().view))->CollectInChildren(images);
        for (auto* image : images) {
            const std::string& name = image->GetNode()->GetName();
            const bool isRing = name == "timeImg" || name == "Time_img";
            // A ring whose parent is scaled to nothing may keep its last fill. Counting it would
            // report time for a turn that is over.
            if (isRing && image->GetNode()->GetParent()->GetLocalScale().x > 0) most = std::max(most, image->GetFill());
        }
        return most;
    }
    // Takes a localization key and searches for its words in the whole UI tree, so that a test
    // need not know which window or tip carries them.
    bool Reads(std::string_view key) {
        return player.Do("tree UGUI/Root").find(Localization::GetStr(key)) != std::string::npos;
    }
    // Hands the message to the client's handlers directly, past the link. The server neither sends
    // it nor knows of it, so its truth stays as it was.
    static void Hear(eMsgId id, const google::protobuf::Message& message) {
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(id, *Encode(message)));
    }
    /// The server says that the round is over.
    void BeginNextRound() {
        // This game has no PrepareNextRound here: a change of its state stands for the new round.
        if (GetParam().type == PlayMethodType::Play_RedBlackFight) {
            gin::game::Statenotify next;
            next.set_status(gin::game::Statenotify::GameNextRound);
            return Hear(CMD_S2C_GAME_BLACKRED_TURN, next);
        }
        // Only the client is told; at the server the old round runs on. The seats are filled with
        // the roles and sums that the server really has, so the view is rebuilt from people it can
        // show.
        gin::game::PrepareNextRound next;
        all.GetHost().Do([&] {
            for (auto& [role, money] : GetTruth().money) {
                auto& info = *next.add_players()->mutable_info();
                // The player has just been added, so the size is one ahead: the first gets place
                // 0, the second 1. The places thus run without a gap in the order of the server's
                // list.
                next.mutable_players()->rbegin()->set_pos(next.players_size() - 1);
                info.set_roleid(role);
                info.set_gold(static_cast<int32_t>(money));
                info.mutable_headinfo()->set_name(role);
            }
        });
        Hear(CMD_S2C_GAME_PREPARE_NEXT_ROUND, next);
        // The message is followed by the call that opens the round at a rummy table, so the caller
        // need not wait for the table to come to it by itself.
        if (auto* rummy = RummyGame::Get()) rummy->EnterNewGame();
    }
    /// The next round does, at the tables where it is long.
    static bool ClosesPages() {
        using enum PlayMethodType;
        // Splits the tests of pages in two: at these games an open page must go when the round
        // begins, at the others it must stay. A game that changes its habit has to be moved here.
        const auto game = GetParam().type;
        return game == Play_13 || game == Play_Gin || game == Play_MalayRy_3;
    }
    /// All that the table has said so far has been heard: a word of the player has come back behind it.
    void CatchUp() {
        // Sends a heartbeat with a number of its own over the table's link and waits for its echo.
        // A link keeps its order, so whatever the server sent before the echo has been handled by
        // then.
        bool isBack = false;
        const uint32_t mark = NetMgr::HEARTMODEVAL + 1'000'000;  // a number that no heart uses
        // The result is gathered with |=, because ordinary heartbeats go on with other numbers,
        // and one that comes after the echo must not wipe it out.
        const NetMgr::Handler hear = [&](const S2CMsgData& beat) { isBack |= beat.session == mark; };
        NetMgr::Instance()->RegistHandle(CMD_S2C_GAME_KEEPALIVE, hear, false);
        // If the web is no such link nothing is sent, and the wait below then reports the failure.
        if (auto* link = dynamic_cast<WebSocketConnect*>(NetMgr::Instance()->GetGameWeb().get()))
            link->SendMsg(CMD_C2S_GAME_KEEPALIVE, gin::common::KeepAlive(), mark, 1, {});
        EXPECT_TRUE(Until([&] { return isBack; }));
        // The handler holds references to locals of this function, so it must be gone before they
        // are.
        NetMgr::Instance()->UnRegistHandle(CMD_S2C_GAME_KEEPALIVE, hear);
    }
    /// The servers' time alone goes on until then, and stands from there on.
    template <class F>
    void StandAt(F holds) {
        // Asks the server's truth after every tenth of a second and so stops at the first moment
        // that fits, for at most 600 steps or 60 seconds. No frame is drawn on the way; CatchUp
        // then brings the client to the same moment.
        mStands = true;
        for (int step = 0; step < 600 && !holds(GetTruth()); ++step) all.GetHost().Advance(.1);
        ASSERT_TRUE(holds(GetTruth()));
        CatchUp();
    }

    // Nothing sets it back: once a test has stopped the clock, Pass moves only the client for the
    // rest of that test, unless the test calls Advance itself.
    bool mStands = false;  ///< the servers' time
    // The seed is fixed and the fixture is new for each test, so the same delays and troubles are
    // drawn on every run, and a trial that fails can be sought again by its number.
    std::mt19937 mRandom{27};
    double Random(double most) { return std::uniform_real_distribution<>(0, most)(mRandom); }
};

/// Cut twice within a second, at any moment, sometimes with a server that refuses or says nothing.
TEST_P(Ways, TroubleEndsAtTheTableOrInTheLobby) {
    // The variable asks for a longer hunt, for example 200 trials instead of 4. atoi turns words
    // into 0, and then no trial is run at all.
    const char* chosen = std::getenv("TABLE_TRIALS");
    const int trials = chosen ? std::atoi(chosen) : 4;
    int back = 0, lobby = 0;
    for (int trial = 0; trial < trials; ++trial) {
        SCOPED_TRACE(trial);
        if (!IsAtTable()) Sit();
        // Sit() may have failed with an ASSERT, which returns from Sit() only. Going on would cut
        // a link that is not there.
        if (HasFatalFailure()) return;
        Pass(Random(8));
        enum { eRefused, eSilent, eDropped, eFine };
        // Of the eight values 0, 1 and 2 spoil the answer to entering, and 3 to 7 leave it alone.
        // So five trials in eight, on average, have to do with the two cuts only.
        const int trouble = static_cast<int>(mRandom() % 8);
        if (trouble == eRefused) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eRefuse, 1, 0, 172});
        if (trouble == eSilent) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eSilent, 1});
        if (trouble == eDropped) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eDrop, 1});
        CutLink();
        Pass(Random(1));
        // Up to a second after the first cut, the second may hit the old link, the attempt to come
        // back, or a table just reached again.
        CutLink();
        // Gives the client time to notice. Right after the cut IsAtTable() can still be true from
        // before, and the wait below would end without having tested anything.
        Pass(.3);
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
        all.GetServer().Mend();
        Pass(1);
        // Asked a second time, a second after the first: being at the table or in the lobby has to
        // last, and not be a stop on the way to somewhere else.
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
        // Either end is accepted. The counts are only recorded, so that a shift from one to the
        // other can be noticed in the output.
        IsAtTable() ? ++back : ++lobby;
    }
    EXPECT_EQ(back + lobby, trials);
    RecordProperty("back", back);
    RecordProperty("lobby", lobby);
    std::cout << GetParam().name << ": " << trials << " trials, " << back << " back at the table, " << lobby
              << " in the lobby\n";
}

/// A link that let the player in and broke again is no failed try.
TEST_P(Ways, ThreeCutsAShortWhileApartAreOvercome) {
    // Each cut comes seven seconds after the last, with the player back at the table in between. A
    // client that added up its failures without clearing them on success would give up here.
    Sit();
    for (int cut = 0; cut < 3; ++cut) {
        Pass(7);
        ASSERT_TRUE(IsAtTable()) << cut;
        CutLink();
        Pass(.3);
        // Waits for either end and then insists on the table, so that a client which hangs and one
        // which goes home are told apart in the report.
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }, 5)) << cut;
        EXPECT_TRUE(IsAtTable()) << cut;
        EXPECT_FALSE(IsOpen("comPopWindow_view"));
    }
}

/// Whatever the table has done meanwhile.
TEST_P(Ways, TheQuestionBeforeLeavingNamesWhatIsTaken) {
    const auto game = GetParam().type;
    if (game == PlayMethodType::Play_MalayRy_3 || game == PlayMethodType::Play_RedBlackFight)
        GTEST_SKIP() << "costs nothing, or isn't allowed";
    int asked = 0;
    // Leaves at four different moments, as what is at stake may grow, shrink or be settled while
    // the table plays on.
    for (const double played : {1., 4., 8., 20.}) {
        SCOPED_TRACE(played);
        Sit();
        // Both sides must agree: the server is playing, and the client no longer takes itself for
        // a watcher. Otherwise the question could be left out simply because the deal has not been
        // heard.
        ASSERT_TRUE(Passes([&] { return GetTruth().isPlaying && !TableMessages::GetTable()->isWatcher(); }));
        const int round = GetTruth().round;
        Pass(played);
        const bool isFirstRound = GetTruth().round == round;  // others have cost something too
        AndroidBackInvoke::DoBack();
        Wait(.6);
        // Stays 0 if no question comes, or if hold'em asks only about the cards. In neither case
        // is there a sum to compare.
        std::string sum = "0";
        if (IsOpen("comPopWindow_view")) {
            ++asked;
            const std::string words = TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt");
            if (words != Localization::GetStr("EXIT_CARDS")) {  // hold'em, before the first bet
                EXPECT_THAT(words,
                            testing::MatchesRegex(game == PlayMethodType::Play_Gin
                                                      ? "If you leave now, you won't get your entry of 10 gold back\\."
                                                      : "If you leave now, you lose [0-9,]+ gold\\."));
                sum = words;
                // Keeps the digits alone, so "you lose 1,250 gold" becomes 1250 and can be set
                // against a plain number. At gin the sentence gives 10.
                std::erase_if(sum, [](char c) { return c < '0' || c > '9'; });
            }
            EXPECT_EQ(player.Do("click btnSure_tr"), "ok");
        }
        // Waits for the seat to be gone at the server too, so that the price of leaving is on the
        // account before it is read.
        ASSERT_TRUE(Passes([&] { return IsInLobby() && !FindSeat(); }));
        if (sum != "0" && isFirstRound) {
            // Sit() began with exactly 60,000. If 58,750 are left, the question must have said
            // 1250.
            EXPECT_EQ(std::to_string(60'000 - GetGold()), sum);
        }
    }
    // Without this the test would also pass if no question ever came: every check of the words
    // stands behind an open window.
    EXPECT_GE(asked, 2);
}

/// From a lost link on until it is told, nobody gives up a round unasked: it may have been dealt meanwhile.
TEST_P(Ways, WhoseRoundIsUnknownIsAsked) {
    if (GetParam().type == PlayMethodType::Play_RedBlackFight) GTEST_SKIP() << "the answer says all";
    Sit();
    // The client must have known for certain that nothing was being played. The doubt below then
    // comes from the lost link alone.
    ASSERT_FALSE(GetTruth().isPlaying);
    // With -1 the fault stays until Mend(), so every try to come back breaks off and the link
    // remains lost for as long as the pages below are walked through.
    all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eDrop, -1});
    CutLink();
    ASSERT_TRUE(Until([] { return Visit::Get().Where() == Visit::eLinkLost; }));
    // Looks for the words of the unknown round and puts the question away again, so that the next
    // button is judged by a question of its own. Still being at the table is part of it: going
    // first and asking later would not do.
    const auto isAsked = [&] {
        Wait(.1);
        const bool asks = TableWeb::IsHere() && Reads("EXIT_UNKNOWN");
        WayOut::Close();
        return asks;
    };
    AndroidBackInvoke::DoBack();
    EXPECT_TRUE(isAsked());
    // The buttons by which a result page lets the player go. Rummy500 has two such pages, hence
    // the multimap; hold'em and TeenPatti have no entry, and the loop below does nothing for them.
    const std::multimap<std::string, std::string> results{
        {"Rummy13", "jiesuan_view/parent/levelParent_tr/levelBtn_tr"},
        {"Gin", "GinJiesuanResult_view/ViewNode_tr/normalLostAndSpWinNode_tr/btnLeave_tr"},
        {"Rummy500", "ry500jiesuan_view/constNode/btnLeave_tr"},
        {"Rummy500", "RummyTowJiesuanResult_view/ViewNode_tr/normalWinNode_tr/btnLeaveNormalWin_tr"},
        {"MalayRummy", "malayRyJiesuan_view/constNode/btnExit_tr"},
    };
    for (auto [i, end] = results.equal_range(GetParam().name); i != end; ++i) {
        // The view's name is the path up to its first slash: "jiesuan_view/parent/..." gives
        // "jiesuan_view".
        const std::string view = i->second.substr(0, i->second.find('/'));
        UIManager::Instance()->OpenView(view, {JieSuanData{.mShowTitle = true}});
        Wait(.3);
        Node::FindInScene("UGUI/Root/" + i->second)->Get<ButtonWarp>()->Press();
        EXPECT_TRUE(isAsked()) << view;
        UIManager::Instance()->CloseView(view);
    }
    all.GetServer().Mend();
    ASSERT_TRUE(Passes([&] { return IsAtTable(); }));

    ASSERT_TRUE(Passes([&] { return GetTruth().isPlaying && !TableMessages::GetTable()->isWatcher(); }));
    // The second kind of doubt: the link is back and the table shown, but the record of the round
    // has been swallowed once. Being at the table does not yet mean knowing what is played there.
    all.GetServer().Spoil(CMD_S2C_GAME_PLAY, {standin::Fault::eSilent, 1});
    CutLink();
    Pass(.3);
    ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
    AndroidBackInvoke::DoBack();
    EXPECT_TRUE(isAsked());
}

/// Back after a lost link, the player knows how much time is left.
TEST_P(Ways, ATurnRunsOnWhileThePlayerComesBack) {
    Sit();
    // Part of the ring must already be gone. With a full ring before the cut, one that wrongly
    // started afresh would pass the comparison below; below .7 it would stand out.
    ASSERT_TRUE(Passes([&] { return GetTimeLeft() > 0 && GetTimeLeft() < .7f; }, 120));
    const float before = GetTimeLeft();
    CutLink();
    Pass(.2);
    ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
    Pass(.2);
    EXPECT_LE(GetTimeLeft(), before);
}

// The seat moves to another table during the visit, so the address with which the client first
// came in is out of date by the time the link is cut.
TEST_P(Ways, ALostLinkLeadsToTheTableOfNow) {
    if (GetParam().type == PlayMethodType::Play_RedBlackFight) GTEST_SKIP() << "there is one table for all";
    Sit();
    const int64_t first = GetTruth().table;
    EXPECT_TRUE(TableMessages::Say(CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage()));
    int64_t now = 0;
    // The number can be 0 while the player is between two tables. Neither that nor the old table
    // counts as having arrived.
    ASSERT_TRUE(Passes([&] { return (now = GetTruth().table) && now != first; }));
    Pass(.5);
    CutLink();
    Pass(.3);
    ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
    EXPECT_TRUE(IsAtTable());
    EXPECT_EQ(GetTruth().table, now);
}

/// Unless he has gone elsewhere meanwhile.
TEST_P(Ways, ALateAnswerStillLeadsToTheTable) {
    using enum PlayMethodType;
    // Nine seconds on the servers' clock, longer than the client is willing to wait. The test
    // moves that clock by hand, so it decides when the answer arrives.
    constexpr double kLate = 9;
    // The other game must differ from the one under test, or the last case could not tell which of
    // the two answers was followed.
    const PlayMethodType game = GetParam().type, other = game == Play_13 ? Play_TeenPatti : Play_13;
    enum { eNothing, eLesson, eLostLink, eOtherGame };
    for (int meanwhile : {eNothing, eLesson, eLostLink, eOtherGame}) {
        SCOPED_TRACE(meanwhile);
        // Gin is matched by a message of its own; spoiling the general one would leave its answer
        // on time.
        all.GetServer().Spoil(game == Play_Gin ? CMD_S2C_ROLE_GIN_MATCH_RET : CMD_S2C_ROLE_MATCH,
                              {standin::Fault::eDelay, 1, kLate});
        AskForSeat(game);
        // The seat exists at the server while the client has not heard of it. That is the state
        // all four cases start from.
        ASSERT_TRUE(Until([&] { return FindSeat() == game; }, .01));
        // By now the client has stopped waiting: the picture is gone and the lobby can be used,
        // which is what makes it possible to go elsewhere.
        Wait(5.3);
        ASSERT_FALSE(MsgHideView::IsShowing());
        ASSERT_TRUE(IsInLobby());
        if (meanwhile == eLesson) Manager().Start(FindLesson(Play_Gin));
        if (meanwhile == eLostLink) all.GetServer().DropAll();  // the next log-in names what he has asked for
        if (meanwhile == eOtherGame) {
            AskForSeat(other);
            ASSERT_TRUE(Until([&] { return FindSeat() == other; }, .01));
        }
        const TableWeb* before = TableWeb::Now();
        all.GetHost().Advance(kLate);  // and no more: a seat is kept for longer
        if (meanwhile == eLesson) {
            Pass(.5);
            // A late answer may fetch the player out of the lobby, but not out of a lesson: the
            // table link must still be the same one.
            EXPECT_EQ(TableWeb::Now(), before);
            EXPECT_TRUE(Manager().IsInTutorial());
            Manager().ReleaseInsData();
            continue;
        }
        ASSERT_TRUE(Until([] { return TableWeb::IsIn(); }, .01));
        // Asks the server which game he sits at. If he has asked for another game meanwhile, the
        // later wish wins over the late answer.
        EXPECT_EQ(GetTruth().game, static_cast<int>(meanwhile == eOtherGame ? other : game));
        TableWeb::Leave(true);
        // The next case waits for a seat to appear, so this one has to be gone first.
        ASSERT_TRUE(Until([&] { return !FindSeat(); }));
    }
}

/// The link lives, but the round that he is to see is never told, or not to be read. The server lets him in: he stays.
TEST_P(Ways, WhoHearsNothingOfTheRoundComesBackOnceMore) {
    if (GetParam().type == PlayMethodType::Play_RedBlackFight) GTEST_SKIP() << "the answer says all";
    enum { eLost, eDamaged, eAlwaysLost };
    for (int record : {eLost, eDamaged, eAlwaysLost}) {
        SCOPED_TRACE(record);
        if (!IsAtTable()) Sit();
        ASSERT_TRUE(Passes([&] { return GetTruth().isPlaying; }));
        Pass(1);
        // The record of the round is left out or made unreadable, once or for good. Entering
        // itself succeeds each time, so the client cannot lay the trouble on the link.
        all.GetServer().Spoil(
            CMD_S2C_GAME_PLAY,
            {record == eDamaged ? standin::Fault::eNonsense : standin::Fault::eSilent, record == eAlwaysLost ? -1 : 1});
        CutLink();
        Pass(.3);
        // Long enough for a client that keeps starting over, or gives up, to show it.
        if (record == eAlwaysLost) Pass(30);
        // With the record lost for good mHasHeard cannot be asked for; staying at the table is
        // then all that is expected. In the other two cases the second try must bring the round.
        EXPECT_TRUE(Passes([&] { return IsAtTable() && (Visit::Get().mHasHeard || record == eAlwaysLost); }));
        EXPECT_FALSE(IsOpen("comPopWindow_view"));
        all.GetServer().Mend();
    }
}

/// The link breaks in place of an answer, and the table that the client knows has no seat for the player any more.
TEST_P(Ways, WhoIsTurnedAwayGoesWhereHeSits) {
    // The server carries out what is asked, and the link breaks where the answer should have come.
    // So the client still believes in the old table while the seat there is gone. True once the
    // link was lost and then either a table or a window has come.
    const auto loseAnswer = [&](eMsgId ask, eMsgId answer) {
        all.GetServer().Spoil(answer, {standin::Fault::eDrop, 1});
        TableWeb::Send(ask, gin::common::EmptyMessage());
        return Until([] { return !TableWeb::IsIn(); }) &&
               Until([] { return TableWeb::IsIn() || IsOpen("comPopWindow_view"); }, .01);
    };
    Sit();
    if (GetParam().type != PlayMethodType::Play_RedBlackFight) {  // there is one table for all
        const int64_t first = GetTruth().table;
        ASSERT_TRUE(loseAnswer(CMD_C2S_GAME_SWITCH_TABLE, CMD_S2C_GAME_SWITCH_TABLE));
        ASSERT_FALSE(IsOpen("comPopWindow_view"));
        ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
        // The new seat is found although the client never heard of the switch.
        EXPECT_NE(GetTruth().table, first);
        EXPECT_EQ(FindSeat(), GetParam().type);
    }
    all.GetServer().Spoil(CMD_S2C_GAME_QUIT, {standin::Fault::eDrop, 1});
    TableWeb::Send(CMD_C2S_GAME_QUIT, gin::common::EmptyMessage());
    // The quit has been carried out unheard. The client must take the break for the end of the
    // visit and not try to win the seat back.
    ASSERT_TRUE(Passes([&] { return IsInLobby() && Visit::Get().Where() == Visit::eFree; }));
    EXPECT_FALSE(FindSeat());
    EXPECT_FALSE(IsOpen("comPopWindow_view")) << "he wanted to leave";
}

/// A host who is no client: he says what a test wants, and hears nothing.
struct DeafLink : standin::Link {
    // GetPath() returns a reference, so the string has to live as long as the link. IsOpen() stays
    // true, and so the tables see a host who is present although whatever they send him is
    // dropped.
    std::string path = standin::Tables::kPath;
    const std::string& GetPath() const override { return path; }
    uint16_t GetPort() const override { return 0; }
    bool IsOpen() const override { return true; }
    void Send(const standin::Frame&) override {}
    void SendRaw(std::string) override {}
    void Close() override {}
    void Drop() override {}
};

// The host is played by the test through a DeafLink and the guest is the real client. The order
// matters: the host opens the table, enters it, the guest follows by its number, and the round
// begins at the host's word.
TEST_P(Ways, APrivateTableOffersNoOtherAndShowsItsResultAlthoughTheHostLeaves) {
    using enum PlayMethodType;
    const PlayMethodType game = GetParam().type;
    if (!GinEntryUtil::GetSign(game)->canBePrivate) GTEST_SKIP() << "all its tables are public";
    // The two share the rummy table, where the player is made to draw and lock by hand. At the
    // other games both seats are handed over to play by themselves.
    const bool isRummy = game == Play_13 || game == Play_Gin;
    // At gin the round ends the game, or the host gives it up between two rounds.
    for (int score : game == Play_Gin ? std::vector{10, 500} : std::vector{0}) {
        SCOPED_TRACE(score);
        const auto link = std::make_shared<DeafLink>();
        // Goes straight to the tables, in the host's own context, as though the words had come in
        // over the link.
        const auto hostSays = [&](eMsgId id, const google::protobuf::Message& words) {
            all.GetHost().Do([&] { all.GetTables().Handle(link, {id, 0, 0, *Encode(words)}); });
        };
        gin::game::EnterGame enter;
        all.GetHost().Do([&] {
            const std::string role = all.GetPlayers().GetRole(eGuist, "the host");
            standin::Tables::Wish wish{{}, 0, true, GinEntryUtil::kNewTable};
            wish.detail.set_game_type(static_cast<int>(game));
            wish.detail.set_score(score);
            standin::Tables::Place place;
            // Match fills place. Its number is used twice below: by the host to enter, and by the
            // guest in place of the 0 with which AskForSeat asks for a public table.
            EXPECT_EQ(all.GetTables().Match(role, wish, place), standin::eDone);
            enter.set_token(all.GetPlayers().MakeToken(role));
            enter.set_gameid(place.id);
            all.GetTables().SetLuck(Role(), isRummy);
        });
        hostSays(CMD_C2S_GAME_ENTER, enter);
        GameChoice::Get().mCurChooseGameType = game;
        GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateGuest;
        ASSERT_TRUE(GinEntryUtil::EnterGame(enter.gameid(), false));
        ASSERT_TRUE(Passes([&] { return IsAtTable(); }));

        hostSays(CMD_C2S_GAME_PRIVATE_GAME_BEGIN, gin::game::PrivateGameBegin());
        ASSERT_TRUE(Passes([&] { return GetTruth().isPlaying; }));
        Pass(1);
        const Node* menu = Node::FindInScene(fmt::format("UGUI/Root/{}{}", GetParam().view, GetParam().menu));
        // Asks for the button's own flag. The menu is closed at this moment, so whether it is
        // visible would be false for any button.
        EXPECT_FALSE(menu->Find("BtnSwitchTable_tr")->IsSelfActive());

        gin::game::C2SChangeTrusteeShip away;
        away.set_state(true);
        hostSays(CMD_C2S_GAME_CHANGE_TRUSTEESHIP, away);
        if (!isRummy) TableWeb::Send(CMD_C2S_GAME_CHANGE_TRUSTEESHIP, away);
        ASSERT_TRUE(Passes(
            [&] {
                // Tried on every step: lock if the button can be tapped, otherwise draw from the
                // pile when it is the player's turn and a card is due. The state is asked again
                // each time, so the loop also gets over turns that belong to the host.
                if (isRummy && player.Do("click GinLock_tr") != "ok" && RummyGame::Get()->mIsMyTurn() &&
                    RummyGame::Get()->isCanGetCard())
                    player.Do("click pileCard_tr");
                return !GetTruth().isPlaying;
            },
            300));
        const int64_t gold = GetGold();
        bool hasHeard = false;
        // The message may leave no trace on the screen, so it is caught as it arrives. Without
        // that proof the check that the player is still here could pass simply by being early.
        NetMgr::Instance()->GetGameWeb()->mGetMsgHook = [&](const S2CMsgData& data) {
            hasHeard |= data.ms == CMD_S2C_GAME_RIVAL_LEAVE || data.ms == CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE;
        };
        hostSays(CMD_C2S_GAME_QUIT, gin::game::Quit());
        ASSERT_TRUE(Until([&] { return hasHeard; }));
        ASSERT_TRUE(TableWeb::IsHere());
        // The hook refers to hasHeard, which lives in this round of the loop only.
        NetMgr::Instance()->GetGameWeb()->mGetMsgHook = {};
        if (game != Play_Gin) {
            ASSERT_TRUE(Passes([&] { return IsInLobby(); }));
            EXPECT_TRUE(Reads("TIPS_PRIVATE_TABLE_2"));
            continue;
        }
        ASSERT_TRUE(Passes([&] { return IsShown("GinJiesuanResult_view"); }));
        // With 500 to reach, one round does not end the game, and the player is paid when the host
        // gives up. With 10 it was paid at the end of the round, so the host's leaving must add
        // nothing.
        EXPECT_EQ(GetGold() > gold, score == 500) << "else he was paid before";
        Hear(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, gin::game::PrivateGameHostLeave());  // as a server may say
        EXPECT_TRUE(IsShown("GinJiesuanResult_view"));
        const int64_t before = GetGold();
        // Which of the two buttons is there depends on the result. The lambda remembers its tap,
        // since Passes asks once more after success and by then the button may be gone.
        const auto leaves = [&, isTouched = false]() mutable {  // once the page has opened
            for (const char* button : {"btnLeaveNormalWin_tr", "btnLeave_tr"})
                isTouched = isTouched || player.Do(fmt::format("click {}", button)) == "ok";
            return isTouched;
        };
        Pass(1);
        for (const char* button : {"btnBackNormalWin_tr", "btnNewGame_tr"})
            EXPECT_NE(player.Do(fmt::format("click {}", button)), "ok") << "only the host can open another table";
        ASSERT_TRUE(Passes(leaves));
        ASSERT_TRUE(Passes([&] { return IsInLobby(); }));
        Pass(2);
        // Two seconds later he is still in the lobby and nothing has been paid: leaving the result
        // has not quietly led to a new table.
        EXPECT_TRUE(IsInLobby() && GetGold() == before) << "there is no other table to play at";
    }
}

TEST_P(Ways, WhoLeavesAndComesBackSeesTheMoneyOfNow) {
    if (!GetParam().getMoney) GTEST_SKIP() << "bets are shown as the server counts them";
    for (int visit = 0; visit < 3; ++visit) {
        SitAndPlay();
        // Leaves after 4, 7 and 10 seconds, so that the sums the client remembers from the old
        // visit differ from try to try.
        Pass(4 + 3 * visit);
        TableWeb::Leave(true);
        Pass(.3);
        // A sum other than the first 60,000, so that a number kept from the earlier visit shows up
        // as wrong.
        Sit(55'000);  // not as they began the round
        std::string wrong;
        EXPECT_TRUE(Passes(
            [&] {
                // Built anew on each try, so a failure names the sums that were wrong last and not
                // those on the way. Roles that the client does not show yet are passed over: a
                // seat may fill later, but a shown sum must be right.
                wrong = "";
                if (!IsAtTable()) return false;
                for (auto& [role, money] : GetTruth().money)
                    if (const Money shown = GetParam().getMoney(role); shown && *shown != money)
                        wrong += fmt::format("{}: {}, not {}; ", role, *shown, money);
                return wrong.empty();
            },
            10))
            << wrong;
        // He may have been led home meanwhile, and then there is nothing to leave.
        if (IsAtTable()) TableWeb::Leave(true);
        Pass(.3);
    }
}

/// The round stands still meanwhile: nothing waits for its end.
TEST_P(Ways, TheGoldThatIsShownIsTheGoldThatOneHas) {
    const bool hasChips = GetParam().type == PlayMethodType::Play_Texas;  // shown apart
    auto isShown = [&](const char* when) {
        SCOPED_TRACE(when);
        // At hold'em the chips on the table still belong to the account, but the label beside them
        // shows the rest: of 60,000 with 1,000 in chips it has to name 59,000. Elsewhere nothing
        // is taken off.
        const int64_t gold = GetGold(), chips = hasChips ? GetTruth().money[Role()] : 0;
        CatchUp();
        ASSERT_TRUE(Until([&] { return GameLobby::Instance()->GetPlayer().gold() == gold; }));
        Wait(1.2);  // it counts
        // Asked again after the counting, since a late message with an older sum could have set
        // the number back.
        EXPECT_EQ(GameLobby::Instance()->GetPlayer().gold(), gold);
        // The quotes are part of what is sought. Without them 5,000 would also be found within
        // 55,000.
        EXPECT_THAT(player.Do(fmt::format("tree {}", GetParam().gold)),
                    testing::HasSubstr('"' + Amount(gold - chips) + '"'));
    };
    auto pay = [&](int gold) { all.GetHost().Do([&] { EXPECT_TRUE(all.GetPlayers().Pay(Role(), gold)); }); };
    // Set before sitting down, so that no round begins until StandAt lets it. A deal in between
    // would move the very sums that are compared.
    mStands = true;
    Sit();
    EXPECT_EQ(TipsMessage::IsHas(Localization::Format("TEXAS_FILLED", "1,000")), hasChips);
    StandAt([](const Truth& t) { return t.isPlaying; });
    pay(20'000);
    isShown("bought");
    pay(-300);
    isShown("spent");

    // The tip of the first visit would otherwise still be found below, where coming back must not
    // fill up the chips again.
    TipsMessage::ClearTips();
    CutLink();
    ASSERT_TRUE(Until([] { return !TableWeb::IsIn(); }));
    pay(500);
    ASSERT_TRUE(Passes([&] { return IsAtTable(); }, 600));
    EXPECT_FALSE(TipsMessage::IsHas(Localization::Format("TEXAS_FILLED", "1,000")));
    isShown("collected while the link was lost");

    all.GetServer().Spoil(CMD_S2C_ROLE_UPDATE_MONEY, {standin::Fault::eDrop, 1});
    // A changed log-in answer is the sign that the lobby has logged in anew. The news of the money
    // was lost with the link, so the sum has to come with that answer.
    const auto logIn = GameLobby::Instance()->mLoginRsp;
    pay(700);
    ASSERT_TRUE(Until([&] { return GameLobby::Instance()->mLoginRsp != logIn; }, .01));
    isShown("the lobby's link broke in place of the news");

    // A record of the round can contain a change of gold from long ago. Telling it again may
    // restore the table, but must not put its 48,800 in place of today's account.
    gin::game::GoldCoinChange old;
    old.set_role(Role());
    old.set_gold(48'800);
    standin::Replay replay;
    replay.Keep(CMD_S2C_GAME_GOLD_COIN_CHANGE, *Encode(old), standin::Replay::All());
    Hear(CMD_S2C_GAME_PLAY, replay.Tell(0, Role(), 1));
    EXPECT_EQ(GameLobby::Instance()->GetPlayer().gold(), GetGold()) << "a round told again leaves the account alone";

    for (int gold : {55'000, 45'000}) {  // where one may, as a watcher
        TableWeb::Leave(true);
        // Waits until the server has no table for the player. Otherwise the next Sit() could find
        // the old seat again instead of taking a new one.
        ASSERT_TRUE(Until([&] { return !GetTruth().table; }));
        Sit(gold);
        isShown("here again");
    }
}

TEST_P(Ways, WhereLeavingCostsNothingBeforeTheDealNobodyWarnsOfIt) {
    if (GetParam().type == PlayMethodType::Play_RedBlackFight) GTEST_SKIP() << "nothing is paid without a bet";
    const bool costs = GetParam().type == PlayMethodType::Play_13;  // from the announcement on
    mStands = true;
    Sit();
    // The round has been announced but no card dealt. That moment is short, which is why the
    // servers' clock has to stand still.
    StandAt([](const Truth& t) { return t.round == 1 && !t.isPlaying; });
    Wait(1.5);
    AndroidBackInvoke::DoBack();
    Wait(.6);
    ASSERT_EQ(IsOpen("comPopWindow_view"), costs);
    if (costs) player.Do("click btnSure_tr");
    ASSERT_TRUE(Passes([&] { return IsInLobby(); }));
    ASSERT_TRUE(Until([&] { return !GetTruth().table; }));
    // The warning and the price must go together: whoever was asked has paid something, and
    // whoever was not still has the full 60,000.
    EXPECT_EQ(GetGold() < 60'000, costs);

    Sit();
    StandAt([](const Truth& t) { return t.isPlaying; });
    Wait(1.5);
    AndroidBackInvoke::DoBack();
    // The same key at the same table, but after the deal. It must not take the player away at
    // once.
    EXPECT_TRUE(TableWeb::IsHere()) << "now it costs";
}

/// And goes where he likes next.
TEST_P(Ways, WhoLeavesWhileTheLinkIsLostKeepsNoSeat) {
    using enum PlayMethodType;
    const PlayMethodType other = GetParam().type == Play_13 ? Play_TeenPatti : Play_13;
    // Six states in which the player goes: table link lost, both links lost, both lost before the
    // client has noticed, not yet inside, by the back key, and with a server that does not answer
    // the farewell.
    enum { eTableLost, eBothLost, eBothLostUnnoticed, eEntering, eByKey, eSilent };
    for (int link : {eTableLost, eBothLost, eBothLostUnnoticed, eEntering, eByKey, eSilent}) {
        SCOPED_TRACE(link);
        if (link == eByKey && GetParam().type == Play_MalayRy_3) continue;  // its server says when one may go
        // Leaves as soon as the client has a table at all, before it has been let in. There is no
        // round to wait for in this case.
        if (link == eEntering) {
            AskForSeat(GetParam().type);
            ASSERT_TRUE(Until([] { return TableWeb::IsHere(); }, .01));
        } else {
            SitAndPlay();
            Pass(1);
        }
        if (link == eTableLost || link == eBothLost) CutLink();
        if (link == eBothLost) {  // once more: now there is a pause before the next try
            ASSERT_TRUE(Until([] { return !TableWeb::IsIn(); }));
            ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
        }
        if (link == eBothLost || link == eBothLostUnnoticed) all.Control("drop");
        if (link == eTableLost || link == eBothLost) {
            // Makes sure the client knows of the loss. The unnoticed case leaves this out on
            // purpose and goes at once.
            ASSERT_TRUE(Until([] { return !TableWeb::IsIn() || MsgHideView::IsShowing(); }));
        }
        if (link == eSilent) all.GetServer().Spoil(CMD_S2C_GAME_QUIT, {standin::Fault::eSilent, 1});
        if (link == eByKey) {  // it is heard under the waiting picture, and its question stands in front
            // Holds the next link back for three seconds, so that the waiting picture is up for
            // long enough to press the key under it.
            all.GetServer().SpoilOpening({standin::Fault::eDelay, 1, 3});
            CutLink();
            ASSERT_TRUE(Until([] { return MsgHideView::IsShowing(); }));
            EXPECT_EQ(player.Do("key back"), "ok");
            if (!IsOpen("comPopWindow_view") && TableWeb::IsHere())
                player.Do("key back");  // it took a watcher's tip away
            Wait(.6);
            EXPECT_TRUE(MsgHideView::IsShowing() || IsInLobby());
            if (IsOpen("comPopWindow_view")) {
                EXPECT_EQ(player.Do("click btnSure_tr"), "ok");
            }
        } else {
            TableWeb::Leave(true);
        }
        // Both ends have to agree: the lobby is shown, and the server has given the seat free
        // although the farewell had no link to travel on at first.
        EXPECT_TRUE(Passes([&] { return !FindSeat() && IsInLobby(); }, 10));
        Pass(1);
        // The farewell may still be under way after the lobby is shown. The next visit begins once
        // it is done and the lobby's own link stands.
        ASSERT_TRUE(
            Passes([&] { return Visit::Get().Where() == Visit::eFree && !GameLobby::Instance()->IsConnecting(); }));
        Sit();
        TableWeb::Leave(true);
        // Asks for another game right behind leaving, without a wait. The farewell to the first
        // table must neither hold up the new seat nor take it away.
        AskForSeat(other);
        EXPECT_TRUE(Passes([&] { return TableWeb::IsIn() && FindSeat() == other; }, 10));
        TableWeb::Leave(true);
        EXPECT_TRUE(Passes([&] { return IsInLobby() && !FindSeat(); }, 10));
    }
}

/// The table's server is away for a while, and the lobby stands. Nobody has asked to go.
TEST_P(Ways, ASeatWaitsUntilItsServerIsBack) {
    SitAndPlay();
    const int64_t table = GetTruth().table;
    // The servers' clock stands, so the round cannot end and the seat cannot run out while the
    // client tries and gives up.
    mStands = true;
    // New links are refused until Mend(), while the lobby's link, which is already open, lives on.
    all.GetServer().SpoilOpening({standin::Fault::eRefuse, -1});
    CutLink();
    ASSERT_TRUE(Passes([&] { return Reads("NET_8"); }, 90));
    EXPECT_TRUE(IsInLobby());
    all.GetServer().Mend();
    Pass(8);
    // Giving up on the link is not leaving. If the client had sent a farewell as soon as the
    // server was back, the seat would be gone after these eight seconds.
    EXPECT_EQ(FindSeat(), GetParam().type);
    AskForSeat(GetParam().type);
    EXPECT_TRUE(Passes([&] { return IsAtTable(); }));
    EXPECT_EQ(GetTruth().table, table);
}

/// Nobody has asked to go: what was paid at the table is not given up.
TEST_P(Ways, WhoLosesTheLobbyTooIsLedBackByTheNextLogIn) {
    SitAndPlay();
    const int64_t table = GetTruth().table;
    mStands = true;
    // New links get no answer, and then the existing ones are dropped: neither the lobby nor the
    // table can be reached until Mend().
    all.GetServer().SpoilOpening({standin::Fault::eSilent, -1});
    all.Control("drop");
    ASSERT_TRUE(Passes([&] { return Reads("NET_7"); }, 90));
    // One message for one trouble: with the lobby gone too, the words about the table alone must
    // not appear beside it.
    EXPECT_FALSE(Reads("NET_8"));
    all.GetServer().Mend();
    Pass(8);
    EXPECT_TRUE(FindSeat());
    EXPECT_EQ(player.Do("click btnSure_tr"), "ok");
    ASSERT_TRUE(Passes([] { return !GameLobby::Exists(); }));
    LoginMgr::Instance()->Login(eGuist, eProcessMove);
    // Nobody asks for a seat here. The log-in alone has to lead back, to the very table that was
    // left.
    EXPECT_TRUE(Passes([&] { return IsAtTable(); }));
    EXPECT_EQ(GetTruth().table, table);
}

TEST_P(Ways, WhoMayNotLeaveIsLedBackToHisSeat) {
    // Two kinds of no. An error in the answer to a quit leaves the player free and in the lobby; a
    // real denial brings him back to the table.
    Sit();
    all.GetServer().Spoil(CMD_S2C_GAME_QUIT, {standin::Fault::eRefuse, 1});
    TableWeb::Leave(true);
    ASSERT_TRUE(Until([&] { return !FindSeat(); }));
    Pass(1);
    EXPECT_TRUE(IsInLobby()) << "an error refuses nothing";

    SitAndPlay();
    const int64_t table = GetTruth().table;
    all.Control("deny 16404");
    TableWeb::Leave(true);
    // He is in the lobby at once and does not wait for the server's word. The denial comes later
    // and then has to undo that.
    EXPECT_TRUE(IsInLobby());
    EXPECT_TRUE(Passes([&] { return IsAtTable(); }));
    EXPECT_EQ(GetTruth().table, table);
    EXPECT_TRUE(Reads("TIPS_MALAY_RUMMY_1"));
}

TEST_P(Ways, ASeatThatIsTakenAnewIsNotGivenBack) {
    if (GetParam().type == PlayMethodType::Play_MalayRy_3) GTEST_SKIP() << "its server says when one may go";
    SitAndPlay();
    CutLink();
    ASSERT_TRUE(Until([] { return !TableWeb::IsIn(); }));
    LetOthersFinish();  // the client's next try has come through
    // The next link opens three seconds late, so the farewell is still on its way when the same
    // seat is asked for again a moment later.
    all.GetServer().SpoilOpening({standin::Fault::eDelay, 1, 3});
    TableWeb::Leave(true);
    Wait(.1);
    AskForSeat(GetParam().type);
    ASSERT_TRUE(Until([] { return TableWeb::IsIn(); }, .01));
    // Longer than the three seconds of delay: a farewell that was merely late would have arrived
    // by now and emptied the seat.
    Pass(5);
    EXPECT_TRUE(IsAtTable());
    // A log-in is the other occasion on which an unfinished farewell could be made up for, so both
    // links are dropped once to try it.
    all.Control("drop");  // nor does the next log-in
    Pass(1);
    EXPECT_TRUE(Passes([&] { return IsAtTable(); }));
    Pass(3);
    EXPECT_TRUE(IsAtTable());
}

TEST_P(Ways, HeadsAndTheChatOpenByATap) {
    // A round that goes on could move seats or open pages between two taps.
    mStands = true;
    Sit();
    StandAt([](const Truth& t) { return t.isPlaying; });
    Wait(2);
    std::set<std::string> opened, here;
    for (int seat = 0; GetParam().head && seat < 6; ++seat) {
        const std::string tap = "click " + fmt::format(fmt::runtime(GetParam().head), seat);
        // Clears the fault left from the seat before, which may not have been used up, and then
        // swallows the first answer about the friend's status for this seat.
        all.GetServer().Mend();
        all.GetServer().Spoil(CMD_S2C_ROLE_RET_FRIEND_STATUS, {standin::Fault::eSilent, 1});
        // Not every number has a head at every table; those that cannot be tapped are passed over.
        // The comparison of names below makes sure that nobody was missed.
        if (player.Do(tap) != "ok") continue;
        Wait(.6);
        player.Do(tap);                    // nothing has come of the first
        if (IsOpen("roleinfo_view_v2")) {  // the server is asked first
            const std::string name = "roleinfo_view_v2/ViewNode_tr/informationNode_tr/userName_txt";
            ASSERT_TRUE(Until([&] { return !TextAt(name).empty(); }));
            // Collected by name, so that the order of the seats does not matter. In the end the
            // profiles opened must be exactly the people the server has at this table.
            opened.insert(TextAt(name));
        }
        Wait(.6);
        if (IsOpen("roleinfo_view_v2") || IsOpen("privat_friends_view")) AndroidBackInvoke::DoBack();
        Wait(.6);
        EXPECT_FALSE(IsOpen("roleinfo_view_v2")) << "two taps, one profile";
    }
    for (auto& [role, name] : GetTruth().names) here.insert(name);
    if (GetParam().head) {
        EXPECT_EQ(opened, here);
    }

    Click(GetParam().unread == kRummyBadge ? "chatBtn_tr" : "btnChat_tr");
    Wait(.6);
    Click("Gree_tr");  // its rules, the first time
    Wait(.6);
    EXPECT_TRUE(IsShown("globalChat_view"));
}

/// Elsewhere rounds are short, and what the player has opened stays.
TEST_P(Ways, TheNextRoundIsSeenAtRummy) {
    SitAndPlay();
    Pass(2);
    // The profile page shows whoever is selected, so somebody has to be before it is opened.
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    const std::string view = std::string("UGUI/Root/") + GetParam().view;
    Node* menu = Node::FindInScene(view + GetParam().menu);
    Node* button = menu->GetParent()->Find("btnsParent/rightTopNode/btnMenu_tr");
    if (!button) button = menu->GetParent()->Find("OutBtns_tr/rightTopBtn_tr/BtnDown_tr");  // of the rummy tables
    button->Get<ButtonWarp>()->Press();
    EXPECT_TRUE(menu->IsActive());
    const std::vector<const char*> pages{"roleinfo_view_v2", "gamechat_view_v1", "innerStore_view"};
    for (const char* page : pages) UIManager::Instance()->OpenView(page);
    Wait(.5);
    BeginNextRound();
    Frame(.1);
    // At the games that close their pages all three must be gone, at the others all three must
    // still be there. Only the table's own view stays in either case.
    for (const char* page : pages) EXPECT_EQ(IsShown(page), !ClosesPages()) << page;
    EXPECT_TRUE(IsShown(GetParam().view));
    EXPECT_EQ(Node::FindInScene(view + GetParam().menu)->IsActive(), !ClosesPages());
    if (!ClosesPages()) return;

    // The key was meant for a page; later it is heard.
    const auto isAsked = [&] { return !TableWeb::IsIn() || IsOpen("comPopWindow_view"); };
    // The first press falls just after the pages have vanished and is swallowed; had it been
    // heard, it would have begun to leave the table. The second, half a second later, must work.
    player.Do("key back");
    Wait(.5);
    EXPECT_FALSE(isAsked());
    player.Do("key back");
    EXPECT_TRUE(Passes(isAsked, 5));
}

/// The player has asked for it in the store, which has closed meanwhile.
TEST_P(Ways, APurchaseGoesOnOverTheNextRound) {
    if (!ClosesPages()) GTEST_SKIP() << "everything stays";
    SitAndPlay();
    gin::role::QuestBuy ask;
    ask.set_produceid("gold_1");
    // Sends the request as the store would, without opening the store. So the sheet that follows
    // has no page beneath it on which its life could depend.
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_QUEST_BUY, ask);
    ASSERT_TRUE(Passes([] { return IsShown("purchase_sheet"); }));
    BeginNextRound();
    Wait(1);
    // The new round closes pages at these games, but this sheet is an order under way.
    EXPECT_TRUE(IsShown("purchase_sheet"));
    const int64_t gold = GetGold();
    Click("purchase_sheet/ViewNode_tr/buy_tr");
    // The sheet must not only be seen but still work: the gold has to arrive at the server.
    EXPECT_TRUE(Passes([&] { return GetGold() > gold + 50'000; }));
}

TEST_P(Ways, TheKeyClosesWhatLiesOnTheTableAndKeepsTheSeat) {
    SitAndPlay();
    Pass(2);
    const std::string table = GetParam().view;
    // Presses the key once and checks that exactly this page goes, without a question about
    // leaving. The result tells whether the player still has the seat.
    auto closes = [&](const std::string& path) {
        SCOPED_TRACE(path);
        EXPECT_TRUE(IsShown(path));
        AndroidBackInvoke::DoBack();
        Wait(.8);
        EXPECT_FALSE(IsShown(path));
        EXPECT_FALSE(IsOpen("comPopWindow_view") || Node::FindInScene("messagebox_model(Clone)")) << "it asks";
        return TableWeb::IsIn();
    };

    // Each game's own: panels below its view, and views.
    const std::multimap<std::string, std::string> own{
        {"Rummy13", "dropTipsWindow_view"},
        {"Rummy500", "/discardPile_tr"},
        {"Rummy500", "/jokerChose_tr"},
        {"Rummy500", "rummy500Detail_view"},
        {"Rummy500", "ry500jiesuan_view"},
        {"MalayRummy", "/boomTipNode_tr"},
        {"MalayRummy", "/selPage_tr"},
        {"MalayRummy", "malayRyJiesuanResult_view"},
        {"MalayRummy", "malayRyJiesuan_view"},
        {"Holdem", "/commonBtns_tr/AutoBuy_tr"},
        {"Holdem", "/commonBtns_tr/addCoinRoot_tr"},
        {"Holdem", "/commonBtns_tr/ratioResultShow_tr"},
        {"RedVersusBlack", "rb_list_view"},
        {"RedVersusBlack", "trend_view"},
    };
    for (auto [i, end] = own.equal_range(GetParam().name); i != end; ++i) {
        const bool isPanel = i->second.starts_with('/');
        if (isPanel)
            Node::FindInScene("UGUI/Root/" + table + i->second)->SetActive(true);
        else
            UIManager::Instance()->OpenView(i->second);
        ASSERT_TRUE(closes(isPanel ? table + i->second : i->second));
    }

    // The next round's view is the newest, and lies below them all, unless it closes them.
    if (ClosesPages()) {
        // Where a new round closes pages it has to begin before they are opened, or nothing would
        // be left to close. At the other games it begins after them, further down, so that the key
        // has to see past a newer view.
        BeginNextRound();
        Wait(.5);
    }
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    const std::vector<std::string> pages{"roleinfo_view_v2", "innerStore_view", "gamechat_view_v1", "help_view"};
    Node* bar = Node::FindInScene("UGUI/Root/" + table + GetParam().menu)->GetParent();
    Node* menu = bar->Find("btnsParent/rightTopNode/btnMenu_tr");
    if (!menu) menu = bar->Find("OutBtns_tr/rightTopBtn_tr/BtnDown_tr");
    // Clicks at the place on the screen and not by name, so whatever lies on top there receives
    // it. The second click must not shut the menu that the first has opened.
    const Vec3 at = SceneUIInfoMgr::Instance()->mUiCamera()->ToScreen(menu->GetPosition());
    for (int twice = 0; twice < 2; ++twice) Click(fmt::format("{} {}", std::lround(at.x), std::lround(at.y)));
    EXPECT_TRUE(IsShown(table + GetParam().menu)) << "a double click opens it";
    // Opened from the last to the first, so that the first lies on top. The loop below can then
    // close them in the order of the list, and the menu, which lies lowest, at the end.
    for (auto page = pages.rbegin(); page != pages.rend(); ++page) UIManager::Instance()->OpenView(*page);
    if (!ClosesPages()) BeginNextRound();
    Frame(.1);
    for (const std::string& page : pages) ASSERT_TRUE(closes(page));
    EXPECT_TRUE(closes(table + GetParam().menu));
}

TEST_P(Ways, EachTableAnswersTheBackKeyTheChatAndARefusal) {
    Sit();
    ASSERT_TRUE(Passes([&] { return GetTruth().money.size() > 1; }));
    Pass(1);
    gin::game::RoomChat line;
    ASSERT_TRUE(Passes([&] {
        // The line must come from somebody else whom the client has already seated: a word of
        // one's own, or of someone unknown to it, would not have to count as unread.
        for (auto& [role, money] : GetTruth().money)
            if (role != Role() && TableMessages::SitsHere(role)) line.set_id(role);
        return !line.id().empty();
    }));
    line.set_messagecontext("Hello");
    const std::string badge = GetParam().view + std::string(GetParam().unread);
    // An empty badge reads as 0, so a hidden counter and one that was never set compare alike.
    const int before = std::atoi(TextAt(badge).c_str());
    Hear(CMD_S2C_GAME_CHAT, line);
    EXPECT_GT(std::atoi(TextAt(badge).c_str()), before);
    UIManager::Instance()->OpenView("globalChat_view");
    Hear(CMD_S2C_GAME_CHAT, line);
    EXPECT_EQ(std::atoi(TextAt(badge).c_str()), 0) << "all is read";
    UIManager::Instance()->CloseView("globalChat_view");
    Hear(CMD_S2C_GAME_CHAT, line);
    // Exactly 1, and not the earlier count plus one: opening the chat has to clear the counter and
    // not merely hide it.
    EXPECT_EQ(std::atoi(TextAt(badge).c_str()), 1);

    // The refusal is given straight to the client. The server has refused nothing and still keeps
    // the seat unless the client leaves by itself.
    gin::game::SwitchTableMoneystat poor;
    poor.set_moneystat(0);
    Hear(CMD_S2C_GAME_SWITCH_TABLE_NO_MONEY, poor);
    EXPECT_TRUE(Passes([&] { return Reads("EXIT_tips_4"); }));  // other words may be on the screen still

    if (!IsAtTable()) Sit();  // some send the poor home
    AndroidBackInvoke::DoBack();
    Frame(.1);
    EXPECT_FALSE(Reads("QUIT_GAME_02")) << "the table is left, not the client";
}

INSTANTIATE_TEST_SUITE_P(All, Ways, testing::ValuesIn(kGames), [](auto& game) { return std::string(game.param.name); });

// --- What only some games have

class OtherWays : public Ways {
protected:
    // The tests below are no parameterised ones although they inherit from Ways. GetParam() may
    // not be called in them, nor the helpers that use it, such as Sit() and IsAtTable();
    // AskForSeat, FindSeat and IsInLobby do not need it.
    ~OtherWays() override { XLuaMgr::Instance()->ReloadLua(); }  // what a test has changed there would outlive it
    static void RunScript(lua_State* l, const std::string& script) {
        // On failure Lua leaves its message on top of the stack, and it is read only then.
        EXPECT_EQ(luaL_dostring(l, script.c_str()), LUA_OK) << lua_tostring(l, -1);
    }
    void AskForLesson(int lesson) {
        RunScript(LuaViews::Instance()->luaEnv->Get(),
                  fmt::format("tutorialManager.mTutorialType({}) GameLobby.EnterTutorialGame()", lesson));
        ASSERT_TRUE(Until([] { return TableWeb::IsIn(); }));
    }
    // Counts what is open at the server. With the lobby alone it is 1 and with a table there it is
    // 2, which shows whether a table runs at the server or inside the client.
    size_t CountLinks() { return all.GetServer().GetLinks().size(); }

    /// The pupil's finger and eyes.
    struct Learner {
        // The interface that the Pupil template drives: it offers Do, Tap, Click, Sees and
        // waiting, all on this fixture. Do turns the robot's "ok" into an empty string, so that
        // anything left over is an error or the text asked for.
        OtherWays& rig;
        std::string Do(const std::string& command) {
            const std::string answer = rig.player.Do(command);
            return answer == "ok" ? "" : answer;
        }
        void Pass(double seconds) { rig.Pass(seconds); }
        bool Until(const std::function<bool()>& holds) {
            // Passes asks again after success. The flag keeps a tap that has worked from being
            // made a second time.
            bool has = false;  // asking may be a tap: not once more
            return rig.Passes([&] { return has = has || holds(); });
        }
        bool Tap(const std::string& path) { return Do("click " + path).empty(); }
        void Click(const std::string& path) {
            EXPECT_TRUE(Until([&] { return Tap(path); })) << path;
        }
        bool Sees(const std::string& path) {
            // A missing node is answered with "no: ", and a hidden one is marked at the end of the
            // first line. Marks on further lines belong to its children and say nothing about the
            // node itself.
            const std::string tree = Do("tree " + path);
            return !tree.starts_with("no: ") && !tree.substr(0, tree.find('\n')).ends_with(" (hidden)");
        }
        bool Comes(const std::string& view) {
            return Until([&] { return IsShown(view); });
        }
    } learner{*this};
};

TEST_F(OtherWays, AServerLeadsALesson) {
    for (int lesson : {0, 2}) {
        SCOPED_TRACE(kLessons[lesson].name);
        const int64_t gold = GetGold();
        AskForLesson(lesson);
        // A second link besides the lobby's proves that this lesson is led by the server.
        ASSERT_TRUE(Until([&] { return CountLinks() == 2; }, .01));
        Pupil<Learner>{learner, kLessons[lesson]}.Play();
        if (HasFailure()) return;
        EXPECT_TRUE(Until([&] { return GetGold() == gold + 2000; })) << "the reward";
    }
    AskForLesson(0);
    CutLink();
    ASSERT_TRUE(Until([&] { return IsInLobby(); }, .01));
    EXPECT_TRUE(Reads("TUT_TIT_07"));

    Manager().Start(FindLesson(PlayMethodType::Play_Gin));  // that address is not the next lesson's
    ASSERT_TRUE(Passes([] { return TableWeb::IsIn(); }));
    // The lesson is running, yet the server counts the lobby's link alone: the broken lesson's
    // address has not been used for this one.
    EXPECT_TRUE(Until([&] { return CountLinks() == 1; }, .01));
}

TEST_F(OtherWays, TheMalayLessonKeepsTheRules) {
    Manager().Start(FindLesson(PlayMethodType::Play_MalayRy_4));
    size_t dealt = 0;
    std::vector<gin::game::BroadcastRivalDiscard> moves;
    gin::game::S2CGameSettle settle;
    // Listens to the lesson from outside and keeps three things: how many cards were dealt, the
    // sets laid down, and the final reckoning. These are checked against the rules once the lesson
    // is over.
    const NetMgr::Handler hear = [&](const S2CMsgData& data) {
        gin::game::Begin begin;
        if (data.ms == CMD_S2C_GAME_BEGIN && data.Read(begin)) dealt = begin.cards().size();
        // The right side is reached only for the message that is meant, so moves grows by one for
        // each set laid, and a message that cannot be read fails the test.
        EXPECT_TRUE(data.ms != CMD_S2C_GAME_RIVAL_STICK || data.Read(moves.emplace_back()));
        EXPECT_TRUE(data.ms != CMD_S2C_GAME_SETTLE || data.Read(settle));
    };
    constexpr eMsgId kHeard[] = {CMD_S2C_GAME_BEGIN, CMD_S2C_GAME_RIVAL_STICK, CMD_S2C_GAME_SETTLE};
    for (eMsgId id : kHeard) NetMgr::Instance()->RegistHandle(id, hear, false);
    Pupil<Learner>{learner, kLessons[3]}.Play();
    // The handler refers to locals of this test and must not outlive them.
    for (eMsgId id : kHeard) NetMgr::Instance()->UnRegistHandle(id, hear);

    ASSERT_EQ(settle.players_size(), 4);
    for (auto& row : settle.players()) {
        if (row.role() == Role()) continue;
        SCOPED_TRACE(row.role());
        MalayHand hand{{row.cards().begin(), row.cards().end()}};
        EXPECT_EQ(MalayGame::GetPoints(hand.cards), row.point());
        const auto move = std::ranges::find(moves, row.role(), &gin::game::BroadcastRivalDiscard::role);
        const auto meld =
            move == moves.end() ? MalayCards() : MalayCards(move->pickcards().begin(), move->pickcards().end());
        // Puts the laid cards back with those left over. Together they must be as many as were
        // dealt, or the lesson has made cards up or lost some.
        hand.cards.insert(hand.cards.end(), meld.begin(), meld.end());
        EXPECT_EQ(hand.cards.size(), dealt);
        if (meld.empty()) continue;
        // Lets the real rules lay the same set from the rebuilt hand: their verdict must agree
        // with what was announced, and what was announced as left must match the reckoning.
        EXPECT_EQ(MalayGame().Lay(hand, row.role(), 0, meld, false), move->boom());
        EXPECT_EQ(move->oddcards(), row.cards_size());
    }
}

TEST_F(OtherWays, ALocalTableNeedsNoServer) {
    // Wraps the Lua function so that one key reads 0 and every other one goes to the original with
    // its self. In Lua 0 counts as true, so "and 0 or get(...)" does yield 0 for that key. The
    // fixture reloads Lua afterwards.
    RunScript(XLuaMgr::env().Get(), R"(local get = view_effect.GetFloat
        function view_effect:GetFloat(key) return key == "localServer" and 0 or get(self, key) end)");
    const struct {
        PlayMethodType game;
        const char* view;
    } cases[] = {{PlayMethodType::Play_Texas, "poker_view"}, {PlayMethodType::Play_MalayRy_4, "malayRy_view"}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.view);
        UIManager::Instance()->OpenView("PlayInfo_view", {c.game});
        bool isTapped = false;
        ASSERT_TRUE(Passes([&] {
            const char* stake = "PlayInfo_view/ViewNode_tr/detailInfoNode/GoldNode_tr/stake_0";
            // Remembers the tap, since the entry may vanish as soon as the game opens, and the
            // condition is asked again after success.
            return isTapped = isTapped || player.Do(fmt::format("click {}", stake)) == "ok";
        }));
        ASSERT_TRUE(Passes([&] { return TableWeb::IsIn() && IsShown(c.view); }));
        EXPECT_TRUE(TableMessages::SitsHere(Role()));
        Wait(12);  // all that it has to say by itself
        EXPECT_FALSE(FindSeat());
        // After twelve seconds of play the server still knows of no seat and of no link but the
        // lobby's: the table lives in the client.
        EXPECT_EQ(CountLinks(), 1u);
        // Keeps pressing back, or agreeing if asked, until the lobby is there. How many steps that
        // takes may differ between the two games.
        ASSERT_TRUE(Passes([&] {
            if (IsInLobby()) return true;
            IsOpen("comPopWindow_view") ? void(player.Do("click btnSure_tr")) : AndroidBackInvoke::DoBack();
            return false;
        }));
    }
}

TEST_F(OtherWays, TheDiscardIsTakenByATap) {
    all.Control("crowd 1");
    for (auto game : {PlayMethodType::Play_Gin, PlayMethodType::Play_13}) {
        AskForSeat(game);
        // Not a joker, which stays where it is.
        ASSERT_TRUE(Passes([&] {
            const auto* rummy = RummyGame::Get();
            // The client must be allowed to draw, and the server's topmost discard must be a card
            // that can be taken.
            return rummy && rummy->isCanGetCard() && !GinVodiData(GetTruth().pile.back()).IsJoker();
        }));
        Wait(1);
        const Truth before = GetTruth();
        const Node* top = GinVodiMono::GetSingleCard(GinVodiData(before.pile.back()))->GetNode();
        const Vec3 at = SceneUIInfoMgr::Instance()->mUiCamera()->ToScreen(top->GetPosition());
        // Taps the place where the card lies, twice in a row. The sizes below show that the quick
        // second tap takes no second card.
        for (int twice = 0; twice < 2; ++twice) Click(fmt::format("{} {}", std::lround(at.x), std::lround(at.y)));
        ASSERT_TRUE(Until([&] { return GetTruth().pile != before.pile; }));
        Pass(1);
        Truth now = GetTruth();
        // Both sides are counted: one card less on the server's pile, that same card last in the
        // player's hand, and as many cards in the client's hand as in the server's.
        EXPECT_EQ(now.pile.size(), before.pile.size() - 1);
        EXPECT_EQ(now.cards[Role()].back(), before.pile.back());
        EXPECT_EQ(RummyGame::Get()->mCards().size(), now.cards[Role()].size());
        EXPECT_EQ(top->GetParent()->GetName(), "CardPos_tr");
        TableWeb::Leave(true);
        ASSERT_TRUE(Until([&] { return !FindSeat(); }));
    }
}

TEST_F(OtherWays, ThePreviousRoundCanBeLookedAt) {
    all.Control("crowd 1");
    const auto isTurn = [] { return RummyGame::Get() && RummyGame::Get()->isCanGetCard(); };
    AskForSeat(PlayMethodType::Play_13);
    ASSERT_TRUE(Passes(isTurn));
    Wait(1);
    // In the first round there is nothing to look back at, so the button must not be seen.
    EXPECT_FALSE(learner.Sees("RecordBtn_tr"));
    // Dropping is the quickest way to end a round, and it gives the record a cost that can be
    // checked.
    Click("Drop_tr");
    Wait(.5);
    Click("dropTipsWindow_view/ViewNode_tr/btnSure_tr");
    ASSERT_TRUE(Until([&] { return !GetTruth().isPlaying; }));
    ASSERT_TRUE(Passes([&] { return GetTruth().round == 2 && GetTruth().isPlaying && isTurn(); }));
    // Looks twice, as a page that opens once may still fail to come back after it was closed.
    for (int twice = 0; twice < 2; ++twice) {
        Wait(1);
        Click("RecordBtn_tr");
        ASSERT_TRUE(Until([] { return IsShown("jiesuan_view"); }));
        Wait(1);
        EXPECT_NE(player.Do("tree jiesuan_view").find("200\""), std::string::npos) << "what the drop has cost";
        Click("levelBtn_tr");
        ASSERT_TRUE(Passes([] { return !IsShown("jiesuan_view"); }));
        // The button that closes the page here is the one that leaves the table after a round.
        // While a round is running it must only close, and the seat has to stay.
        EXPECT_EQ(FindSeat(), PlayMethodType::Play_13);
    }
    Click("pileCard_tr");
    // Thirteen cards and the one just drawn make 14: the turn was still open after both looks.
    EXPECT_TRUE(Until([&] { return GetTruth().cards[Role()].size() == 14; })) << "the round goes on";
}

}  // namespace
}  // namespace cr
