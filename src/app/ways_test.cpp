// The ways through a table, at each of the seven games: to sit, to lose the link, to come back, to leave.
#include <gmock/gmock.h>

#include <cstdlib>
#include <random>
#include <set>

#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_redblack.pb.h"
#include "contracts/game_table.pb.h"
#include "core/android_back.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/robot.h"
#include "games/malay/entries.h"
#include "games/malay/malay_data.h"
#include "games/redblack/entries.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/rummy500_data.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/table_data.h"
#include "games/texas/entries.h"
#include "games/texas/table_data.h"
#include "lobby/at_screen.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"
#include "net/web_socket_connect.h"
#include "profile/profile.h"
#include "rummy/gin10/entries.h"
#include "rummy/rummy13/entries.h"
#include "rummy/table/rummy_game.h"
#include "social/social.h"
#include "table/card_widget.h"
#include "table/scene.h"
#include "table/table_messages.h"
#include "table/table_web.h"

namespace cr {
namespace {

using enum eMsgId;
using Truth = standin::Table::Truth;

using Money = std::optional<int64_t>;  ///< none: sits not here

Money OfRummy(const std::string& role) {
    const auto player = RummyGame::Get() ? RummyGame::Get()->GetPlayerById(role) : nullptr;
    return player ? Money(player->mGamePlayer->info().gold()) : Money();
}
template <class Data>
Money OfSeats(const std::string& role) {
    const auto* player = Data::Get()->Find(role);
    return player ? Money(player->Info().gold()) : Money();
}
Money OfTexas(const std::string& role) {
    const auto* player = TexasData::Get()->Find(role);
    return player ? Money(player->mCoins) : Money();
}

struct Game {
    const char* name;
    PlayMethodType type;
    const char *view, *unread, *menu;  ///< below the view: the chat's badge, the menu
    Money (*getMoney)(const std::string& role);
    const char* gold;            ///< the own, as the robot finds it
    const char* head = nullptr;  ///< of each seat
};
constexpr const char *kBadge = "/btnsParent/btnChat_tr/chatRedPoint_tr/chatRedPointTips_txt",
                     *kRummyBadge = "/firstView_tr/OutBtns_tr/chatBtn_tr/chatPop_tr/chatPop_txt";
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

class Ways : public ServerRig, public AtScreen, public testing::WithParamInterface<Game> {
protected:
    Ways() : AtScreen(*engine) {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        RegistRummy13();
        RegistGin10();
        RegistRedBlack();
        RegistTeenPatti();
        RegistTexas();
        RegistRummy500();
        RegistMalay();
        RegistProfile();
        RegistSocial();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage("eng");
        GinVodiCache::Instance()->InitCache(20);
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !Role().empty(); }));
        all.GetHost().Do([&] { all.GetTables().mPace = 3; });
    }
    static std::string Role() { return RoleInfo::Instance()->mSelfId(); }

    /// The servers' time goes on with the player's.
    void Pass(double seconds) {
        for (double t = 0; t < seconds; t += .1) {
            if (!mStands) all.GetHost().Advance(.1);
            Frame(.1);
            const bool waits = !TableWeb::IsIn() || MsgHideView::IsShowing();  // what was said arrives in time
            std::this_thread::sleep_for(std::chrono::milliseconds(waits ? 12 : 2));
        }
    }
    template <class F>
    [[nodiscard]] bool Passes(F holds, double seconds = 60) {
        for (double t = 0; t < seconds && !holds(); t += .1) Pass(.1);
        return holds();
    }
    void Sit(int withGold = 60'000) {
        all.GetHost().Do([&] {
            const int64_t gold = all.GetPlayers().Find(Role())->gold();
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), withGold - gold));
        });
        auto& choice = GameChoice::Get();
        choice.mCurChooseGameType = GetParam().type;
        choice.ePrivateGameState = ePrivateGameState::NoPrivate;
        choice.mCurPointIndex = 0;
        if (GetParam().type == PlayMethodType::Play_RedBlackFight)
            ASSERT_TRUE(GinEntryUtil::enterRedBlack());
        else
            ASSERT_TRUE(GinEntryUtil::EnterGame(0, false));
        ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
    }
    /// And can play on.
    bool IsAtTable() {
        return TableWeb::IsIn() && IsOpen(GetParam().view) && !IsOpen("lobby_view_v2") && !MsgHideView::IsShowing();
    }
    bool IsInLobby() { return !TableWeb::IsHere() && !GameLobby::InGame() && IsOpen("lobby_view_v2"); }

    Truth GetTruth() {
        Truth mine;
        all.GetHost().Do([&] {
            for (auto& t : all.GetTables().GetTruth())
                if (t.money.contains(Role())) mine = t;
        });
        return mine;
    }
    void CutLink() {
        for (auto& link : all.GetServer().GetLinks())
            all.GetHost().Do([&, link] {
                if (link->GetPath() == standin::Tables::kPath) link->Drop();
            });
    }
    /// The most that a ring still shows of a turn, or of the time to bet.
    float GetTimeLeft() {
        float most = 0;
        std::vector<Image*> images;
        Node::FindInScene("UGUI/Root/" + std::string(GetParam().view))->CollectInChildren(images);
        for (auto* image : images) {
            const std::string& name = image->GetNode()->GetName();
            const bool isRing = name == "timeImg" || name == "Time_img";
            if (isRing && image->GetNode()->GetParent()->GetLocalScale().x > 0) most = std::max(most, image->GetFill());
        }
        return most;
    }
    bool Reads(std::string_view key) {
        return player.Do("tree UGUI/Root").find(Localization::GetStr(key)) != std::string::npos;
    }
    static void Hear(eMsgId id, const google::protobuf::Message& message) {
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(id, *Encode(message)));
    }
    /// The server says that the round is over.
    void BeginNextRound() {
        if (GetParam().type == PlayMethodType::Play_RedBlackFight) {
            gin::game::Statenotify next;
            next.set_status(gin::game::Statenotify::GameNextRound);
            return Hear(CMD_S2C_GAME_BLACKRED_TURN, next);
        }
        gin::game::PrepareNextRound next;
        all.GetHost().Do([&] {
            for (auto& [role, money] : GetTruth().money) {
                auto& info = *next.add_players()->mutable_info();
                next.mutable_players()->rbegin()->set_pos(next.players_size() - 1);
                info.set_roleid(role);
                info.set_gold(static_cast<int32_t>(money));
                info.mutable_headinfo()->set_name(role);
            }
        });
        Hear(CMD_S2C_GAME_PREPARE_NEXT_ROUND, next);
        if (auto* rummy = RummyGame::Get()) rummy->EnterNewGame();
    }
    int64_t GetAccount() {
        int64_t gold = 0;
        all.GetHost().Do([&] { gold = all.GetPlayers().Find(Role())->gold(); });
        return gold;
    }
    /// All that the table has said so far has been heard: a word of the player has come back behind it.
    void CatchUp() {
        bool isBack = false;
        const uint32_t mark = NetMgr::HEARTMODEVAL + 1'000'000;  // a number that no heart uses
        const NetMgr::Handler hear = [&](const S2CMsgData& beat) { isBack |= beat.session == mark; };
        NetMgr::Instance()->RegistHandle(CMD_S2C_GAME_KEEPALIVE, hear, false);
        if (auto* link = dynamic_cast<WebSocketConnect*>(NetMgr::Instance()->GetGameWeb().get()))
            link->SendMsg(CMD_C2S_GAME_KEEPALIVE, gin::common::KeepAlive(), mark, 1, {});
        EXPECT_TRUE(Until([&] { return isBack; }));
        NetMgr::Instance()->UnRegistHandle(CMD_S2C_GAME_KEEPALIVE, hear);
    }
    /// The servers' time alone goes on until then, and stands from there on.
    template <class F>
    void StandAt(F holds) {
        mStands = true;
        for (int step = 0; step < 600 && !holds(GetTruth()); ++step) all.GetHost().Advance(.1);
        ASSERT_TRUE(holds(GetTruth()));
        CatchUp();
    }

    bool mStands = false;  ///< the servers' time
    std::mt19937 mRandom{27};
    double Random(double most) { return std::uniform_real_distribution<>(0, most)(mRandom); }
};

/// Cut twice within a second, at any moment, sometimes with a server that refuses or says nothing.
TEST_P(Ways, TroubleEndsAtTheTableOrInTheLobby) {
    const char* chosen = std::getenv("TABLE_TRIALS");
    const int trials = chosen ? std::atoi(chosen) : 4;
    int back = 0, lobby = 0;
    for (int trial = 0; trial < trials; ++trial) {
        SCOPED_TRACE(trial);
        if (!IsAtTable()) Sit();
        if (HasFatalFailure()) return;
        Pass(Random(8));
        enum { eRefused, eSilent, eDropped, eFine };
        const int trouble = static_cast<int>(mRandom() % 8);
        if (trouble == eRefused) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eRefuse, 1, 0, 172});
        if (trouble == eSilent) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eSilent, 1});
        if (trouble == eDropped) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eDrop, 1});
        CutLink();
        Pass(Random(1));
        CutLink();
        Pass(.3);
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
        all.GetServer().Mend();
        Pass(1);
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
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
    Sit();
    for (int cut = 0; cut < 3; ++cut) {
        Pass(7);
        ASSERT_TRUE(IsAtTable()) << cut;
        CutLink();
        Pass(.3);
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }, 5)) << cut;
        EXPECT_TRUE(IsAtTable()) << cut;
        EXPECT_FALSE(IsOpen("comPopWindow_view"));
    }
}

/// Back after a lost link, the player knows how much time is left.
TEST_P(Ways, ATurnRunsOnWhileThePlayerComesBack) {
    Sit();
    ASSERT_TRUE(Passes([&] { return GetTimeLeft() > 0 && GetTimeLeft() < .7f; }, 120));
    const float before = GetTimeLeft();
    CutLink();
    Pass(.2);
    ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
    Pass(.2);
    EXPECT_LE(GetTimeLeft(), before);
}

TEST_P(Ways, ALostLinkLeadsToTheTableOfNow) {
    if (GetParam().type == PlayMethodType::Play_RedBlackFight) GTEST_SKIP() << "there is one table for all";
    Sit();
    const int64_t first = GetTruth().table;
    EXPECT_TRUE(TableMessages::Say(CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage()));
    int64_t now = 0;
    ASSERT_TRUE(Passes([&] { return (now = GetTruth().table) && now != first; }));
    Pass(.5);
    CutLink();
    Pass(.3);
    ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
    EXPECT_TRUE(IsAtTable());
    EXPECT_EQ(GetTruth().table, now);
}

TEST_P(Ways, WhoLeavesAndComesBackSeesTheMoneyOfNow) {
    if (!GetParam().getMoney) GTEST_SKIP() << "bets are shown as the server counts them";
    for (int visit = 0; visit < 3; ++visit) {
        Sit();
        ASSERT_TRUE(Passes([&] { return GetTruth().isPlaying; }));
        Pass(4 + 3 * visit);
        TableWeb::Leave(true);
        Pass(.3);
        Sit(55'000);  // not as they began the round
        std::string wrong;
        EXPECT_TRUE(Passes(
            [&] {
                wrong = "";
                if (!IsAtTable()) return false;
                for (auto& [role, money] : GetTruth().money)
                    if (const Money shown = GetParam().getMoney(role); shown && *shown != money)
                        wrong += fmt::format("{}: {}, not {}; ", role, *shown, money);
                return wrong.empty();
            },
            10))
            << wrong;
        if (IsAtTable()) TableWeb::Leave(true);
        Pass(.3);
    }
}

/// The round stands still meanwhile: nothing waits for its end.
TEST_P(Ways, TheGoldThatIsShownIsTheGoldThatOneHas) {
    const int64_t chips = GetParam().type == PlayMethodType::Play_Texas ? 1'000 : 0;  // shown apart
    auto isShown = [&](const char* when) {
        SCOPED_TRACE(when);
        const int64_t gold = GetAccount();
        CatchUp();
        ASSERT_TRUE(Until([&] { return GameLobby::Instance()->GetPlayer().gold() == gold; }));
        Wait(1.2);  // it counts
        EXPECT_EQ(GameLobby::Instance()->GetPlayer().gold(), gold);
        EXPECT_THAT(player.Do(fmt::format("tree {}", GetParam().gold)),
                    testing::HasSubstr('"' + Amount(gold - chips) + '"'));
    };
    auto pay = [&](int gold) { all.GetHost().Do([&] { EXPECT_TRUE(all.GetPlayers().Pay(Role(), gold)); }); };
    mStands = true;
    Sit();
    EXPECT_EQ(TipsMessage::IsHas(Localization::Format("TEXAS_FILLED", Amount(chips))), chips > 0);
    StandAt([](const Truth& t) { return t.isPlaying; });
    pay(20'000);
    isShown("bought");
    pay(-300);
    isShown("spent");

    TipsMessage::ClearTips();
    CutLink();
    ASSERT_TRUE(Until([] { return !TableWeb::IsIn(); }));
    pay(500);
    ASSERT_TRUE(Passes([&] { return IsAtTable(); }, 600));
    EXPECT_FALSE(TipsMessage::IsHas(Localization::Format("TEXAS_FILLED", Amount(chips))));
    isShown("collected while the link was lost");

    gin::game::GoldCoinChange old;
    old.set_role(Role());
    old.set_gold(48'800);
    gin::game::GamePlay play;
    auto& item = *play.add_list();
    item.set_role_id("-1");
    item.mutable_pack()->set_cmd(static_cast<int>(CMD_S2C_GAME_GOLD_COIN_CHANGE));
    item.mutable_pack()->set_msg(*Encode(old));
    Hear(CMD_S2C_GAME_PLAY, play);
    EXPECT_EQ(GameLobby::Instance()->GetPlayer().gold(), GetAccount()) << "a round told again leaves the account alone";

    for (int gold : {55'000, 45'000}) {  // where one may, as a watcher
        TableWeb::Leave(true);
        ASSERT_TRUE(Until([&] { return !GetTruth().table; }));
        Sit(gold);
        isShown("here again");
    }
}

TEST_P(Ways, BeforeTheDealLeavingIsFreeAndNobodyWarnsOfIt) {
    if (GetParam().type == PlayMethodType::Play_RedBlackFight) GTEST_SKIP() << "nothing is paid without a bet";
    mStands = true;
    Sit();
    StandAt([](const Truth& t) { return t.round == 1 && !t.isPlaying; });
    Wait(1.5);
    AndroidBackInvoke::DoBack();
    ASSERT_TRUE(Passes([&] { return IsInLobby(); }));
    ASSERT_TRUE(Until([&] { return !GetTruth().table; }));
    EXPECT_EQ(GetAccount(), 60'000);

    Sit();
    StandAt([](const Truth& t) { return t.isPlaying; });
    Wait(1.5);
    AndroidBackInvoke::DoBack();
    EXPECT_TRUE(TableWeb::IsHere()) << "now it costs";
}

TEST_P(Ways, HeadsAndTheChatOpenByATap) {
    mStands = true;
    Sit();
    StandAt([](const Truth& t) { return t.isPlaying; });
    Wait(2);
    std::set<std::string> opened, here;
    for (int seat = 0; GetParam().head && seat < 6; ++seat) {
        const std::string tap = "click " + fmt::format(fmt::runtime(GetParam().head), seat);
        all.GetServer().Mend();
        all.GetServer().Spoil(CMD_S2C_ROLE_RET_FRIEND_STATUS, {standin::Fault::eSilent, 1});
        if (player.Do(tap) != "ok") continue;
        Wait(.6);
        player.Do(tap);                    // nothing has come of the first
        if (IsOpen("roleinfo_view_v2")) {  // the server is asked first
            const std::string name = "roleinfo_view_v2/ViewNode_tr/informationNode_tr/userName_txt";
            ASSERT_TRUE(Until([&] { return !TextAt(name).empty(); }));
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

TEST_P(Ways, BetweenRoundsOnlyTheTableIsReplaced) {
    Sit();
    ASSERT_TRUE(Passes([&] { return GetTruth().isPlaying; }));
    Pass(2);
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    const std::string view = std::string("UGUI/Root/") + GetParam().view;
    Node* menu = Node::FindInScene(view + GetParam().menu);
    Node* button = menu->GetParent()->Find("btnsParent/rightTopNode/btnMenu_tr");
    if (!button) button = menu->GetParent()->Find("OutBtns_tr/rightTopBtn_tr/BtnDown_tr");  // of the rummy tables
    button->Get<ButtonWarp>()->Press();
    EXPECT_TRUE(menu->IsActive());
    for (const char* open : {"roleinfo_view_v2", "gamechat_view_v1"}) UIManager::Instance()->OpenView(open);
    BeginNextRound();
    Frame(.1);
    EXPECT_TRUE(IsShown("roleinfo_view_v2"));
    EXPECT_TRUE(IsShown("gamechat_view_v1"));
    EXPECT_TRUE(IsShown(GetParam().view));
    EXPECT_TRUE(Node::FindInScene(view + GetParam().menu)->IsActive());
}

TEST_P(Ways, EachTableAnswersTheBackKeyTheChatAndARefusal) {
    Sit();
    ASSERT_TRUE(Passes([&] { return GetTruth().money.size() > 1; }));
    Pass(1);
    gin::game::RoomChat line;
    ASSERT_TRUE(Passes([&] {
        for (auto& [role, money] : GetTruth().money)
            if (role != Role() && TableMessages::SitsHere(role)) line.set_id(role);
        return !line.id().empty();
    }));
    line.set_messagecontext("Hello");
    const std::string badge = GetParam().view + std::string(GetParam().unread);
    const int before = std::atoi(TextAt(badge).c_str());
    Hear(CMD_S2C_GAME_CHAT, line);
    EXPECT_GT(std::atoi(TextAt(badge).c_str()), before);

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

}  // namespace
}  // namespace cr
