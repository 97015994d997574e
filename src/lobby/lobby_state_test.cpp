/*
 * Checks the lobby's client state by handing it encoded messages as if a server had sent them,
 * then looking at the singletons, the message bus, the log and the scene. The fixture sets up a
 * logged-in lobby for each test; Say carries a message in, Listen and HandleMsg collect what the
 * lobby tells others, and Frame or Wait let time pass. Much of the state lives in singletons that
 * outlast a single call, so the order of messages matters, and so does clearing the log between
 * two checks for an opened view.
 */
#include <gmock/gmock.h>

#include <random>

#include "boot/login_mgr.h"
#include "boot/platform_bridges.h"
#include "boot/version.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "core/localization.h"
#include "core/lua_bind.h"
#include "core/room_hooks.h"
#include "core/shared_widgets.h"
#include "core/system_setting.h"
#include "core/tips_message.h"
#include "core/ui_lua.h"
#include "core/xlua_mgr.h"
#include "engine/store.h"
#include "engine/text.h"
#include "lobby/contests.h"
#include "lobby/count_down.h"
#include "lobby/end_client.h"
#include "lobby/entry_util.h"
#include "lobby/fake_table.h"
#include "lobby/game_choice.h"
#include "lobby/game_invoke.h"
#include "lobby/game_lobby.h"
#include "lobby/offers.h"
#include "lobby/people.h"
#include "lobby/rewards.h"
#include "lobby/role_info.h"
#include "lobby/view_inputs.h"
#include "net/net_test.h"

namespace cr {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

/// What the lobby does with what its server says; there is no server.
class LobbyStateTest : public NetTest, public IMsg {
protected:
    std::vector<eMsg> heard;  ///< bus messages that the test listens to
    // The numbers that came with heard messages. Messages without an int add nothing, so this can
    // be shorter than heard.
    std::vector<int64_t> numbers;
    // Stands for being at a table or not; tests assign a bool to it. It is independent of
    // LeaveTable, which only sends the message.
    FakeTable table;

    LobbyStateTest() {
        RegisterCoreWidgets();
        XLuaMgr::Instance()->ReloadLua();
        RegistLobby();
        Localization::ChangeLanguage("eng");
        LogIn();
        Frame();
        // WasOpened searches the log, so what the log-in itself wrote must not count for the test.
        log.Clear();
    }
    ~LobbyStateTest() override {
        EndClient();
        LuaViews::StaticRelease();
        // Tests store lambdas here that hold references to their own locals, so no hook may live
        // on into the next test.
        RoomHooks::Get() = {};
    }

    static GameLobby& Lobby() { return *GameLobby::Instance(); }
    static void Say(eMsgId id, const google::protobuf::Message& message, uint16_t error = 0) {
        // Makes the lobby if a test has released it, so that the message finds a listener.
        GameLobby::Instance();
        NetMgr::Instance()->HandleMsg(S2CMsgData::Make(id, *Encode(message), 0, error));
    }
    static void LogIn(int gold = 10'000, std::string_view role = "100001") {
        gin::role::LoginRsp answer;
        auto& player = *answer.mutable_playeinfo();
        player.set_roleid(role.data(), role.size());
        player.set_gold(gold);
        // 12,345 gems are what the gem display test shows as 12.34.
        player.set_gem(12'345);
        player.set_lastlogintime(1'000'000);
        player.set_win(1);
        // Read as the two ids 7 and 8; the empty pieces between the semicolons are dropped.
        player.mutable_annexs()->set_blacklist(";7;;8;");
        Say(eMsgId::CMD_S2C_ROLE_LOGIN, answer);
    }
    static void SetGold(int gold) {
        gin::role::UpdatePlayerMoney money;
        money.set_gold(gold);
        Say(eMsgId::CMD_S2C_ROLE_UPDATE_MONEY, money);
    }
    static void LeaveTable() { Tell(eMsg::eEnterLobby); }

    void Listen(std::initializer_list<eMsg> ids) {
        for (eMsg id : ids) MsgMgr::Instance()->Regist(id, this);
    }
    bool HandleMsg(int, eMsg id, const Extra& extra) override {
        heard.push_back(id);
        // The check comes first because many messages carry no number or another type.
        if (extra.Holds<int>()) numbers.push_back(extra.Number());
        return false;
    }
    /// Whether the view is there, or was asked for where it is still to be made.
    bool WasOpened(const std::string& view) {
        // A view counts as opened if its node is in the scene or if the log complains that no such
        // view exists. The second way keeps answering yes until log.Clear() is called.
        return Node::FindInScene("UGUI/Root/" + view) ||
               log.All().find("no view is called " + view) != std::string::npos;
    }
};

// --- Any push at any time

template <class M>
std::pair<eMsgId, std::string> Push(eMsgId id, const M& message = {}) {
    return {id, *Encode(message)};
}

// Samples of what a server may push, already encoded, for the tests that feed them in any order,
// damaged, or during a logout.
std::vector<std::pair<eMsgId, std::string>> AllPushes() {
    std::vector<std::pair<eMsgId, std::string>> all;
    auto add = [&](eMsgId id, const auto& message) { all.push_back(Push(id, message)); };
    gin::role::FriendList guest;
    // The same role comes in the list, in the agreement and in the confirmation, so a lobby that
    // gets them all must still count one friend.
    guest.set_role("200001");
    guest.mutable_headinfo()->set_name("Guest");
    {
        gin::role::UpdatePlayerMoney m;
        m.set_gold(700);
        m.set_gem(7);
        add(eMsgId::CMD_S2C_ROLE_UPDATE_MONEY, m);
        gin::role::RefreshPlayerInfo info;
        info.set_exp(5);
        info.set_gold(700);
        info.set_gem(7);
        add(eMsgId::CMD_S2C_ROLE_REFRESH_PLAYER_INFO, info);
    }
    {
        gin::role::RetFriendList list;
        *list.add_data() = guest;
        add(eMsgId::CMD_S2C_ROLE_RET_FRIEND_LIST, list);
        gin::role::RetAgreAddFriend agreed;
        *agreed.mutable_info() = guest;
        add(eMsgId::CMD_S2C_ROLE_RET_AGREE_ADD_FRIEND, agreed);
        gin::role::RetFriendForAmInfo confirmed;
        *confirmed.mutable_info() = guest;
        add(eMsgId::CMD_S2C_ROLE_RET_FRIEND_FOR_AM_INFO, confirmed);
        gin::role::RetFriendOnLine online;
        online.set_role("200001");
        add(eMsgId::CMD_S2C_ROLE_RET_FRIEND_ONLINE, online);
        gin::role::PushAddFriendQuery ask;
        ask.set_role("200002");
        add(eMsgId::CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    }
    {
        gin::role::SetCollectMail mails;
        mails.add_data()->set_id(1);
        mails.add_data()->set_id(2);
        add(eMsgId::CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
        gin::role::S2CChat line;
        line.set_role_id("200001");
        line.set_name("Guest");
        line.set_messagecontext("hello");
        add(eMsgId::CMD_S2C_ROLE_CHAT, line);
        gin::role::S2CChatList lines;
        // 60 lines are more than the 50 that are kept, so the limit is put to work.
        for (int i = 0; i < 60; ++i) *lines.add_chats() = line;
        add(eMsgId::CMD_S2C_ROLE_CHAT_LIST, lines);
    }
    {
        gin::role::ActiveIsOpen open;
        auto& spin = *open.add_activeinfo();
        spin.set_type(1);
        spin.set_time(100);
        add(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_OPEN, open);
        gin::role::ActiveClose close;
        close.set_type(1);
        add(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_CLOSE, close);
        gin::role::RewardFromAds videos;
        videos.add_itemlist()->set_surplustime(100);
        videos.set_resetsurplustime(1000);
        add(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
    }
    gin::role::RoomChipControlRes stakes;
    // The message is reused and not cleared: game 2 goes out with one stake, game 100 with two.
    for (int type : {2, 100}) {
        stakes.set_gametype(type);
        stakes.add_chipinfo()->set_roomminlimit(500);
        add(eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, stakes);
    }
    // From here on the messages are empty, so handlers meet nothing but default values.
    add(eMsgId::CMD_S2C_GAME_ENV, gin::common::GameEnv());
    add(eMsgId::CMD_S2C_ROLE_SPECIAL_OFFER, gin::role::NotifySpecialOffer());
    add(eMsgId::CMD_S2C_ROLE_PRIX_STATE, gin::role::PrixState());
    add(eMsgId::CMD_S2C_QUIZ_RANK_STATE, gin::role::QuizSeasonState());
    add(eMsgId::CMD_S2C_ROLE_BLESS_GIFT_NOTIFY, gin::role::BlessGiftNotify());
    add(eMsgId::CMD_S2C_ROLE_BROAD_TOP_MESSAGE, gin::role::BroadTopMessage());
    add(eMsgId::CMD_S2C_RET_ANNOUNCEMENT, gin::role::AnnouncementItem());
    add(eMsgId::CMD_S2C_ROLE_LUCKY_SPIN_DATA, gin::role::S2CLuckySpinData());
    return all;
}

TEST_F(LobbyStateTest, EveryPushInAnyOrderTwiceAndForWhoeverIsHere) {
    // A fixed seed, so that a failing order comes again on the next run.
    std::mt19937 random(3);
    auto pushes = AllPushes();
    // The copy is needed: a vector can't insert a range of itself, as growing would invalidate the
    // iterators.
    auto more = pushes;
    pushes.insert(pushes.end(), more.begin(), more.end());
    for (int round = 0; round < 30; ++round) {
        std::shuffle(pushes.begin(), pushes.end(), random);
        // The log-in falls at a random place, so some pushes arrive before there is a player.
        const size_t loggedIn = random() % pushes.size();
        // Each round starts with a new lobby, while People and Rewards keep what earlier rounds
        // left in them.
        GameLobby::StaticRelease();
        table = round % 3 == 0;
        for (size_t i = 0; i < pushes.size(); ++i) {
            // Even rounds log in as another player than odd ones, and the log-in after the loop
            // brings a third, so state is also carried across a change of player.
            if (i == loggedIn) LogIn(700, round % 2 ? "100001" : "100002");
            GameLobby::Instance();
            NetMgr::Instance()->HandleMsg(S2CMsgData::Make(pushes[i].first, pushes[i].second));
            // About one push in four is followed by a frame of half a second, so timers and
            // delayed work run between messages as well.
            if (random() % 4 == 0) Frame(0.5);
        }
        LogIn(700, "100003");
        EXPECT_EQ(Lobby().GetPlayer().gold(), 700);
        EXPECT_EQ(RoleInfo::Instance()->mSelfId(), "100003");
        // The guest arrived several times by different messages, yet stands in the list once.
        EXPECT_THAT(People::Get().friendsList, SizeIs(1));
        EXPECT_THAT(People::Get().collectCoinsList, SizeIs(2));
        EXPECT_LE(People::Get().lobbyChatBackupsDatas.size(), People::kMostChatLines);
        // Opening the same activity again must not leave a second countdown beside the first.
        EXPECT_LE(Rewards::Get().activityTweens.size(), 1u);
        LeaveTable();
        Frame(0.5);
    }
}

TEST_F(LobbyStateTest, DamagedPushesChangeNothing) {
    // Differs from the 10,000 of the log-in and the 700 in the pushes, so a partly applied message
    // would show.
    SetGold(4000);
    for (auto& [id, body] : AllPushes())
        for (const std::string& damaged :
             {std::string("\x0a\xff\xff", 3), std::string("\x08", 1), std::string(40, '\xff')})
            NetMgr::Instance()->HandleMsg(S2CMsgData::Make(id, damaged));
    EXPECT_EQ(Lobby().GetPlayer().gold(), 4000);
    EXPECT_THAT(People::Get().friendsList, IsEmpty());
}

// --- Money

TEST_F(LobbyStateTest, MoneyChangesAreToldAndTheOldStateIsKept) {
    Listen({eMsg::eRefreshHeadInfo, eMsg::eRefreshLobbyItemBetInfo, eMsg::eRefOlRewardBtnState});
    gin::role::RefreshPlayerInfo info;
    info.set_exp(9);
    info.set_gold(20'000);
    Say(eMsgId::CMD_S2C_ROLE_REFRESH_PLAYER_INFO, info);
    // The order is part of the check, and each message is told once.
    EXPECT_THAT(heard, ElementsAre(eMsg::eRefreshHeadInfo, eMsg::eRefreshLobbyItemBetInfo, eMsg::eRefOlRewardBtnState));
    EXPECT_EQ(Lobby().GetPlayer().gold(), 20'000);
    // The answer before the change is kept apart, so old and new gold can be compared: 10,000
    // against 20,000.
    EXPECT_EQ(Lobby().mlastLoginRsp->playeinfo().gold(), 10'000);
    EXPECT_EQ(Lobby().GetPlayer().annexs().blacklist(), ";7;;8;");  // not sent: as before
    EXPECT_EQ(RoleInfo::Instance()->mLoginRsp()->playeinfo().gold(), 20'000);
}

TEST_F(LobbyStateTest, HelpIsOfferedToTheBankrupt) {
    // The offer isn't opened inside the message that causes it but in a later frame, hence the
    // Frame before the look.
    const auto isOffered = [&] {
        Frame();  // its turn comes
        return WasOpened("broke_help_view");
    };
    gin::role::RoomChipControlRes stakes;
    stakes.set_gametype(2);
    // The lowest limit of a room becomes the line of bankruptcy. It is strict: 500 gold is still
    // enough, 499 is not.
    stakes.add_chipinfo()->set_roomminlimit(500);
    Say(eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, stakes);
    EXPECT_EQ(Rewards::Get().brokenValue(), 500);
    SetGold(500);
    EXPECT_FALSE(isOffered());
    SetGold(499);
    EXPECT_TRUE(isOffered());

    // Without this the offer made just before would answer for the next check.
    log.Clear();
    table = true;
    // Two drops during one table end in a single offer, which waits until the table is left.
    SetGold(300);
    SetGold(200);
    EXPECT_FALSE(isOffered());
    table = false;
    LeaveTable();
    EXPECT_TRUE(isOffered());
    log.Clear();
    // The waiting offer is used up, so leaving again brings nothing.
    LeaveTable();
    EXPECT_FALSE(isOffered());

    table = true;
    SetGold(100);
    SetGold(800);  // rich again when the table is over
    LeaveTable();
    EXPECT_FALSE(isOffered());
    // The helps already taken now equal the configured limit, so even a single piece of gold
    // brings no further offer.
    Lobby().GetPlayer().mutable_annexs()->set_backroptnum(singleValue::GetInt("BROKE_TIME"));
    table = false;
    SetGold(1);
    EXPECT_FALSE(isOffered());
}

TEST_F(LobbyStateTest, StakesAreKeptByGame) {
    Listen({eMsg::eRefGameChipsData, eMsg::eRefDailyPrixInfo});
    // Null until stakes for that game have arrived.
    EXPECT_FALSE(GameChoice::Get().GetGameChipsDataCarry(PlayMethodType::Play_13PRIX));
    gin::role::RoomChipControlRes stakes;
    stakes.set_gametype(100);
    // A lone stake with a bet of -1 doesn't open the tournament; the bet of 10 added below does.
    stakes.add_chipinfo()->set_roombet(-1);
    Say(eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, stakes);
    EXPECT_FALSE(Contests::Get().tournamentActive);
    stakes.add_chipinfo()->set_roombet(10);
    Say(eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, stakes);
    EXPECT_TRUE(Contests::Get().tournamentActive);
    // The second message replaces the first: two stakes, not one and two together.
    EXPECT_EQ(GameChoice::Get().GetGameChipsDataCarry(PlayMethodType::Play_13PRIX)->chipinfo_size(), 2);
    EXPECT_THAT(numbers, ElementsAre(100, 100));
}

TEST_F(LobbyStateTest, PurchasesAreConsumedOnce) {
    std::vector<std::string> consumed;
    // Takes the place of the shop, so consumed orders can be counted.
    RoomHooks::Get().shop.consume = [&](const std::string& order) { consumed.push_back(order); };
    Listen({eMsg::eFreshStoreWhenRechargeGold, eMsg::eFreshStoreWhenRechargeGem});
    struct Case {
        int result;
        const char *product, *type;
        uint16_t error;
        bool consumes, tells;
    };
    // A purchase is consumed for results 0, 1 and 2, but told only for a 0 with a known product
    // and type. The unknown product gold_x isn't consumed, the unknown type silver is consumed
    // silently, and result 7 or an error in the message itself does neither.
    for (const Case& c : {Case{0, "gold_7", "gold", 0, true, true}, Case{0, "diamond_2", "diamond", 0, true, true},
                          Case{0, "gold_x", "gold", 0, false, false}, Case{0, "gold_7", "silver", 0, true, false},
                          Case{1, "gold_7", "gold", 0, true, false}, Case{2, "gold_7", "gold", 0, true, false},
                          Case{7, "gold_7", "gold", 0, false, false}, Case{0, "gold_7", "gold", 5, false, false}}) {
        consumed.clear();
        heard.clear();
        gin::role::ResultRecharge charge;
        charge.set_result(c.result);
        charge.set_orderid("order");
        charge.set_product_id(c.product);
        charge.set_product_type(c.type);
        charge.set_amount(5000);
        Say(eMsgId::CMD_S2C_ROLE_RECHARGE_RESULT, charge, c.error);
        // The bool counts as 0 or 1, so an order consumed twice would fail here too.
        EXPECT_EQ(consumed.size(), c.consumes) << c.result << c.product << c.type;
        EXPECT_EQ(heard.size(), c.tells) << c.result << c.product << c.type;
    }
    EXPECT_TRUE(TipsMessage::IsHas("charge error code：7"));
    // Never cleared in the loop, so this covers all cases: only the two that are told bring their
    // amount.
    EXPECT_EQ(numbers, std::vector<int64_t>(2, 5000));
}

// --- What waits for the end of a table

TEST_F(LobbyStateTest, DeferredActionsRunOnceAndInOrder) {
    std::string ran;
    // The text is captured by value, since the lambda runs long after act has returned.
    auto act = [&](const char* what) { return [&ran, what] { ran += what; }; };
    // An action without a name is not taken, nor is an empty function under a name; neither x nor
    // a failed call shows up below.
    Lobby().AddEnterLobbyAction("", act("x"));
    Lobby().AddEnterLobbyAction("none", {});
    Lobby().AddEnterLobbyAction("first", act("x"));
    Lobby().AddEnterLobbyAction("second", [&] {
        ran += "2";
        // Added while the list is being run, so it waits for the next time a table is left and
        // must not upset the run under way.
        Lobby().AddEnterLobbyAction("later", act("4"));
        // What one action throws must not keep the third from running.
        throw std::runtime_error("no");
    });
    Lobby().AddEnterLobbyAction("third", act("3"));
    Lobby().AddEnterLobbyAction("first", act("1"));  // in its old place
    // Kept in a list of its own: leaving a table doesn't run it, only the showing of the lobby
    // does, and once.
    Lobby().AddShowLobbyViewAction("shown", act("s"));
    LeaveTable();
    EXPECT_EQ(ran, "123");
    LeaveTable();
    LeaveTable();
    EXPECT_EQ(ran, "1234");
    Tell(eMsg::eLobbyViewShow);
    Tell(eMsg::eLobbyViewShow);
    EXPECT_EQ(ran, "1234s");
}

TEST_F(LobbyStateTest, LoggingOutInsideAnyCallIsSound) {
    bool after = false;
    // The first action releases the lobby whose list is being run; the second must run all the
    // same.
    auto addTwo = [&] {
        Lobby().AddEnterLobbyAction("NetDisconnect", [] { LoginMgr::Instance()->Logout(); });
        Lobby().AddEnterLobbyAction("next", [&] { after = true; });
    };
    addTwo();
    // Only the address is compared later; the object behind it is gone by then.
    const GameLobby* old = &Lobby();
    LeaveTable();
    EXPECT_TRUE(after);
    EXPECT_NE(&Lobby(), old);
    EXPECT_EQ(Lobby().GetPlayer().gold(), 0);

    struct LogsOut : IMsg {
        bool HandleMsg(int, eMsg id, const Extra&) override {
            // Unregisters before logging out, so nothing told during the logout can call it again.
            MsgMgr::Instance()->UnRegist(id, this);
            LoginMgr::Instance()->Logout();
            return false;
        }
    } listener;
    // Each round logs out from inside a different message of the lobby, so each handler is tried
    // with its lobby vanishing halfway through.
    for (eMsg id : {eMsg::eRefreshHeadInfo, eMsg::eLoginSuc, eMsg::eRefGameChipsData, eMsg::eUpdateRewardsFromAds,
                    eMsg::eRefreshLobbyChat, eMsg::eLobbyReconnect}) {
        LogIn();
        MsgMgr::Instance()->Regist(id, &listener);
        if (id == eMsg::eLobbyReconnect) Lobby().OnReConnect();
        // The log-in above came before the listener was registered, so this message needs a second
        // one. As that one ends in a logout, the lobby's view must not open afterwards.
        if (id == eMsg::eLoginSuc) {
            LogIn();
            Frame();
            EXPECT_FALSE(Node::FindInScene("UGUI/Root/lobby_view_v2"));
        }
        for (auto& [push, body] : AllPushes()) {
            GameLobby::Instance();
            NetMgr::Instance()->HandleMsg(S2CMsgData::Make(push, body));
        }
        Wait(3);  // no countdown of the old lobby goes on
    }
}

TEST_F(LobbyStateTest, WhateverEndsAMatchRequestAlsoFreesThePlayer) {
    // Four ways for a request to end without a table: a reconnect, a timeout, the release of the
    // lobby and a refused log-in.
    for (const Action& end : std::initializer_list<Action>{
             [] { Lobby().OnReConnect(); },
             [] { Lobby().TryTimeOutCallBack(); },
             [] { GameLobby::StaticRelease(); },
             [] { Say(eMsgId::CMD_S2C_ROLE_LOGIN, gin::role::LoginRsp(), 162); },
         }) {
        // Puts the player into the state of having asked for a match, which is what has to be
        // undone.
        Visit::Get().Go(Visit::eAsked);
        end();
        EXPECT_FALSE(GameChoice::isConnectMatch());
    }
    // An answer that got lost with the connection would leave this false, so a reconnect has to
    // set it again.
    RoleDisplayInfo::CanBeAsked() = false;
    Lobby().OnReConnect();
    EXPECT_TRUE(RoleDisplayInfo::CanBeAsked());
}

TEST_F(LobbyStateTest, ScriptsReachTheLobby) {
    lua_State* l = LuaViews::Instance()->luaEnv->Get();
    // On failure Lua leaves its message on top of the stack, which is what index -1 prints.
    auto run = [&](const char* script) { EXPECT_EQ(luaL_dostring(l, script), LUA_OK) << lua_tostring(l, -1); };
    // The functions only count in Lua globals, which a later script checks. The enter action adds
    // mCurKnockAndGin(), set to 1 here, so ran equals 1 only if it ran once.
    run("lobby = LuaHelper.GetGameLobby() lobby.mCurKnockAndGin(1) "
        "lobby.mCurSettleCondition(100)"
        "lobby.AddEnterLobbyAction('script', function() ran = (ran or 0) + lobby.mCurKnockAndGin() end)"
        "lobby.AddReleaseAction(function() ended = (ended or 0) + 1 end)"
        "LuaHelper.RegistNet(12594, function(body) heard = body end, false)");
    EXPECT_EQ(GameChoice::Get().mCurSettleCondition, 100);
    LeaveTable();
    LeaveTable();
    SetGold(5);
    GameShareFunction::DoReleaseAction();
    GameShareFunction::DoReleaseAction();
    // A handler gets the body as text, its bytes in decimal joined by dashes: the message with 5
    // gold arrives as 8-5. Both kinds of action were triggered twice and ran once.
    run("assert(ran == 1 and ended == 1 and heard == '8-5', heard)");
    EXPECT_EQ(Lobby().GetPlayer().gold(), 5);

    run("lobby.AddBlackList('7') lobby.SetSpinTaskStateList({3, 1}) assert(lobby.blessRedPoint(true))"
        "assert(lobby.IsContainInBlackList('7') and lobby.GetSpinTaskStateList()[1] == 3)"
        "assert(not lobby.spinFinish() and lobby.GetFriendItemData('7') == '')");
    // The script's write is seen from C++, so both work on the same state.
    EXPECT_TRUE(People::Get().blessRedPoint());
    run("lobby.SpecialOffer('\\8\\2\\16\\1\\24\\60') lobby.SetMaskSkipDetails({})");  // number 2, open, a minute
    EXPECT_EQ(Offers::Get().SpecialOfferLeft(), 60);

    // How the player likes a table: 16,000 gold is where the level of 50 begins.
    RoleInfo::Instance()->setInfoList.clear();
    // Both sides of the lowest border are tried: 3,199 gold is too little for any level and gives
    // -1, 3,200 gives level 0.
    for (auto [gold, level] :
         {std::pair(3'199, -1), std::pair(3'200, 0), std::pair(16'000, 1), std::pair(500'000, 3)}) {
        SetGold(gold);
        EXPECT_EQ(RoleInfo::Instance()->GetPlayMehodPointIndex(PlayMethodType::Play_Gin), level) << gold;
    }
    // Game 3 has no wish in the cleared list and still gets a default, while game 2 gets an empty
    // list. The second wish for game 2 replaces the first, so one is stored; {5, 1} comes back
    // filled up with zeros.
    run("assert(RoleInfo.isSelfId(RoleInfo.mSelfId()) and RoleInfo.isSelfId('guid') and not RoleInfo.isSelfId(''))"
        "assert(table.concat(RoleInfo.GetSetInfo(3), ' ') == '3 3 0 0 100' and #RoleInfo.GetSetInfo(2) == 0)"
        "RoleInfo.SetSetInfoItem({2, 1, 1}) RoleInfo.SetSetInfoItem({2, 0, 1, 0, 50})"
        "assert(table.concat(RoleInfo.GetSetInfo(2), ' ') == '2 0 1 0 50')"
        "local all = RoleInfo.GetSetInfoList() assert(#all == 1)"
        "all[2] = {5, 1} RoleInfo.SetSetInfoList(all)"
        "assert(table.concat(RoleInfo.GetSetInfo(5), ' ') == '5 1 0 0 0')");
    EXPECT_EQ(RoleInfo::Instance()->setInfoList.size(), 2u);

    // Takes away the match, so that the first read below finds nothing.
    Visit::Get().SetSeat(nullptr, false);
    // Escapes in Lua are decimal, and the letter a comes back as 97. The second body is damaged,
    // so the read after it still gives the first one.
    run("assert(GinEntryUtil.mMatchInfo() == '')"
        "GinEntryUtil.mMatchInfo('\\10\\1a\\16\\5\\24\\7\\34\\0')"
        "GinEntryUtil.mMatchInfo('\\10\\99')"
        "now = GinEntryUtil.mMatchInfo() assert(now == '10-1-97-16-5-24-7-34-0', now)");
    EXPECT_EQ(GinEntryUtil::mMatchInfo()->gameid(), 7);
}

// A game that does nothing but count how often it is entered. The count is static because the
// lobby makes the entries itself and the test never holds one.
struct SeenEntry : GameEntryBase {
    static inline int sEntered = 0;
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    std::shared_ptr<IGameViewCreator> GetCreator() override { return nullptr; }
    // The comma counts first and then returns 0.
    int Enter() override { return ++sEntered, 0; }
};

TEST_F(LobbyStateTest, ALogInLeadsBackToTheRunningTable) {
    GinEntryUtil::Regist<SeenEntry>(PlayMethodType::Play_13, {});
    GinEntryUtil::Regist<SeenEntry>(PlayMethodType::Play_Gin, {});
    struct Case {
        int64_t match, gin;
        bool atTable;
        int entered;
    };
    // A game id of 0 means that no table is running. With both 5 and 6 given, one table is
    // entered, and it is the one of match, not of gin_match. Someone already at a table is neither
    // entered again nor shown the lobby.
    for (const Case& c : {Case{0, 0, false, 0}, Case{5, 0, false, 1}, Case{0, 6, false, 1}, Case{5, 6, false, 1},
                          Case{5, 6, true, 0}}) {
        gin::role::LoginRsp answer;
        answer.mutable_playeinfo()->set_roleid("100001");
        answer.mutable_match()->set_gameid(c.match);
        answer.mutable_match()->mutable_game_detail()->set_game_type(2);
        answer.mutable_gin_match()->set_gameid(c.gin);
        answer.mutable_gin_match()->mutable_game_detail()->set_game_type(3);
        table = c.atTable;
        // Closes the lobby's view of the case before, which WasOpened would otherwise find.
        UIManager::Instance()->CloseAll(false);
        SeenEntry::sEntered = 0;
        Say(eMsgId::CMD_S2C_ROLE_LOGIN, answer);
        EXPECT_EQ(SeenEntry::sEntered, c.entered) << c.match << " " << c.gin;
        EXPECT_EQ(WasOpened("lobby_view_v2"), !c.atTable);
        if (c.entered) {
            EXPECT_EQ(GameChoice::Get().mCurChooseGameType,
                      c.match ? PlayMethodType::Play_13 : PlayMethodType::Play_Gin);
        }
    }
}

// --- Countdowns

TEST_F(LobbyStateTest, CountdownsKeepTheirPaceWhateverIsSentAgain) {
    gin::role::ActiveIsOpen open;
    open.add_activeinfo()->set_type(1);
    open.mutable_activeinfo(0)->set_time(100);
    gin::role::RewardFromAds videos;
    // Three steps, the first already gained, so the second is the one whose time runs.
    for (int i = 0; i < 3; ++i) videos.add_itemlist()->set_surplustime(50);
    videos.mutable_itemlist(0)->set_isgained(true);
    videos.set_resetsurplustime(1000);
    // The same state is sent three times. If each started a countdown of its own, 100 would fall
    // to 70 in ten seconds and not to 90.
    for (int i = 0; i < 3; ++i) {
        Say(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_OPEN, open);
        Say(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
    }
    // The odd half second keeps the check away from the edge of a tick: ten whole seconds have
    // passed.
    Wait(10.5);
    const auto& steps = Rewards::Get().mCurRewardFromAdsItemList;
    EXPECT_EQ(Rewards::Get().openActivityItemDic[ActivityType::LuckSpin]->time(), 90);
    EXPECT_EQ(Rewards::Get().mRewardFromAdsTotalSurplusTime, 990);
    EXPECT_EQ(steps[0]->surplustime(), 50);
    EXPECT_EQ(steps[1]->surplustime(), 40);
    // The third step stands still until it is its turn.
    EXPECT_EQ(steps[2]->surplustime(), 50);
    // Ends the countdown but leaves the list filled: five more seconds change no number, and steps
    // can still be read.
    Rewards::Get().ReleaseDataWhenRewardsFromAdsFinsihed();
    Wait(5);
    EXPECT_EQ(Rewards::Get().mRewardFromAdsTotalSurplusTime, 990);
    EXPECT_EQ(steps[1]->surplustime(), 40);
}

TEST_F(LobbyStateTest, NoTimeFromAServerRunsOver) {
    for (const int64_t seconds : {INT64_MIN, int64_t{INT32_MIN}, int64_t{INT32_MAX}, INT64_MAX}) {
        SCOPED_TRACE(seconds);
        // These fields have 32 bits, so INT64_MAX is sent as 2,147,483,647 and INT64_MIN as the
        // lowest int.
        const auto small = static_cast<int32_t>(std::clamp<int64_t>(seconds, INT32_MIN, INT32_MAX));
        gin::role::NotifySpecialOffer offer;
        offer.set_opened(1);
        offer.set_endtime(seconds);
        Say(eMsgId::CMD_S2C_ROLE_SPECIAL_OFFER, offer);
        gin::role::ActiveIsOpen open;
        open.add_activeinfo()->set_type(1);
        open.mutable_activeinfo(0)->set_time(small);
        Say(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_OPEN, open);
        gin::role::RewardFromAds videos;
        videos.add_itemlist()->set_surplustime(small);
        videos.set_resetsurplustime(small);
        Say(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
        // Long enough for a tick: taking one from the lowest value would wrap round to a huge
        // positive time.
        Wait(1.5);
        const auto& r = Rewards::Get();
        for (const int64_t left : std::initializer_list<int64_t>{
                 Offers::Get().SpecialOfferLeft(), SecondsUntil(seconds), r.mRewardFromAdsTotalSurplusTime,
                 r.openActivityItemDic.at(ActivityType::LuckSpin)->time(),
                 r.mCurRewardFromAdsItemList[0]->surplustime()})
            EXPECT_EQ(left > 0, seconds > 0) << left;
    }
}

TEST_F(LobbyStateTest, PrivateTimeFollowsTheServersClock) {
    struct Case {
        int64_t now, end, left;
    };
    // What is left is the end less the server's time, never below 0. Two cases cross or pass
    // 2,147,483,647: from 2,147,483,600 to 2,147,484,600 it must be 1,000, which 32 bits could not
    // carry.
    for (const Case& c : {Case{1000, 1600, 600}, Case{1000, 1000, 0}, Case{1'700'000'000, 0, 0},
                          Case{1'700'000'000, 1'600'000'000, 0}, Case{2'147'483'600, 2'147'484'600, 1000},
                          Case{2'200'000'000, 0, 0}, Case{2'200'000'000, 2'200'000'100, 100}}) {
        Lobby().SetServerTime(c.now);
        gin::role::BuyPrivateRoomTimeRet bought;
        bought.set_endtime(c.end);
        Say(eMsgId::CMD_S2C_ROLE_BUY_PRIVATE_ROOM_TIME, bought);
        EXPECT_EQ(Offers::Get().PrivateRoomTime(), c.left) << c.now;
    }
    gin::common::GameEnv clock;
    // This message counts in milliseconds, and the remainder is dropped: 5,999 gives 5 seconds.
    clock.set_servetime(5'999);
    Say(eMsgId::CMD_S2C_GAME_ENV, clock);
    EXPECT_EQ(Lobby().ServerTime(), 5);
    Wait(2.5);
    // At least 7 and not exactly, as the clock may run a little further than the wait.
    EXPECT_GE(Lobby().ServerTime(), 7);
}

// --- Chat, friends, mail

gin::role::S2CChat MakeChat(const std::string& role, const std::string& text, int type = 0) {
    gin::role::S2CChat chat;
    chat.set_role_id(role);
    chat.set_name("Name");
    chat.set_messagecontext(text);
    chat.set_messagetype(type);
    return chat;
}

TEST_F(LobbyStateTest, ChatKeepsTheNewestLinesOfThoseWhoAreHeard) {
    // Lines of these two players are dropped, from the history as well as live.
    EXPECT_THAT(People::Get().mBlackList, ElementsAre("7", "8"));
    for (int i = 0; i < 10; ++i) Say(eMsgId::CMD_S2C_ROLE_CHAT, MakeChat("1", "live", 7));
    gin::role::S2CChatList history;
    // Ten live lines leave room for 40 of the 60, so the history is kept from 20 to 59, placed
    // after the live ones.
    for (int i = 0; i < 60; ++i) *history.add_chats() = MakeChat(i % 2 ? "1" : "2", std::to_string(i));
    *history.add_chats() = MakeChat("7", "unheard");
    Say(eMsgId::CMD_S2C_ROLE_CHAT_LIST, history);
    const auto& kept = People::Get().lobbyChatBackupsDatas;
    ASSERT_THAT(kept, SizeIs(50));
    EXPECT_EQ(kept[9].content, "live") << "a history pushes none out";
    EXPECT_EQ(kept[10].content, "20") << "the newest that there is room for";
    EXPECT_EQ(kept.back().content, "59");
    // A history goes only into the backup list; here there are just the ten live lines.
    EXPECT_THAT(People::Get().lobbyChatDatas, SizeIs(10));
    // The player's own words that nobody has confirmed yet. Finding them in a history clears them,
    // even though the full list can't take the line.
    People::Get().unheard.words = "tea?";
    *history.add_chats() = MakeChat("100001", "tea?");
    Say(eMsgId::CMD_S2C_ROLE_CHAT_LIST, history);
    EXPECT_EQ(kept.back().content, "59");
    EXPECT_EQ(People::Get().unheard.words, "") << "all have heard it, though there is no room for it";
    // Unlike a history, live lines do push out the oldest, so 50 of them replace the whole list.
    // The size tag in the text must be gone, with only the lobby's own colour around it.
    for (int i = 0; i < 50; ++i) Say(eMsgId::CMD_S2C_ROLE_CHAT, MakeChat("1", "<size=900>big", 2));
    Say(eMsgId::CMD_S2C_ROLE_CHAT, MakeChat("8", "unheard"));
    EXPECT_THAT(kept, SizeIs(50));
    // 10 and 50 live lines; neither the history nor the unheard player counts.
    EXPECT_EQ(People::Get().unread, 60);
    const std::string& line = kept.front().content;
    EXPECT_TRUE(line.starts_with("<color=#42e14a>") && line.ends_with("big</color>")) << line;
    EXPECT_EQ(line.find("<size"), line.npos);
}

TEST_F(LobbyStateTest, AfterAReconnectNoLineStandsTwice) {
    auto& kept = People::Get().lobbyChatBackupsDatas;
    // The text compared at the end covers the whole list, so it must start empty.
    kept.clear();
    gin::role::S2CChatList history;
    // The same words twice in a row are two real lines, so dropping equal lines one by one would
    // lose some.
    for (const char* text : {"tea?", "tea?", "yes"}) *history.add_chats() = MakeChat("1", text, 1);
    Say(eMsgId::CMD_S2C_ROLE_CHAT_LIST, history);
    Say(eMsgId::CMD_S2C_ROLE_CHAT, MakeChat("2", "yes", 1));
    *history.add_chats() = MakeChat("2", "yes", 1);
    *history.add_chats() = MakeChat("2", "missed");
    *history.add_chats() = MakeChat("1", "tea?", 1);  // once more
    // The history now repeats four known lines and adds two. The known ones are recognised by
    // their order, so the last tea? is kept although it looks like the first.
    Say(eMsgId::CMD_S2C_ROLE_CHAT_LIST, history);
    std::string all;
    // Cuts off the opening colour tag. A plain line has no bracket: find gives npos, adding 1
    // wraps to 0, and the whole line is taken.
    for (auto& line : kept) all += line.id + line.content.substr(line.content.find('>') + 1) + " ";
    EXPECT_EQ(all, "1tea?</color> 1tea?</color> 1yes</color> 2yes</color> 2missed 1tea?</color> ");
}

TEST_F(LobbyStateTest, FriendsComeAndGo) {
    Listen({eMsg::eRefreshFriendListWhenAdd, eMsg::eRefreshFriendListWhenDelete, eMsg::eUpdateFriendRedPoint});
    gin::role::RetAgreAddFriend agreed;
    agreed.mutable_info()->set_role("1");
    Say(eMsgId::CMD_S2C_ROLE_RET_AGREE_ADD_FRIEND, agreed);
    EXPECT_FALSE(People::Get().IsContainFriend("1"));  // nobody to show
    agreed.mutable_info()->mutable_headinfo()->set_name("Ravi");
    Say(eMsgId::CMD_S2C_ROLE_RET_AGREE_ADD_FRIEND, agreed);
    gin::role::RetFriendOnLine online;
    online.set_role("1");
    // A success of false is not taken as being offline: the friend still counts as online below.
    online.set_success(false);
    Say(eMsgId::CMD_S2C_ROLE_RET_FRIEND_ONLINE, online);
    EXPECT_EQ(People::Get().GetFriendItemData("1")->isonline(), 1);
    // The list handed in is the very one that is searched and changed.
    People::Get().UpdateFriendsSendGoldState(People::Get().friendsList, true);
    EXPECT_TRUE(People::Get().GetFriendItemData("1")->issend());
    gin::role::RetDelFriend gone;
    gone.mutable_info()->set_role("1");
    Say(eMsgId::CMD_S2C_ROLE_DEL_FRIEND, gone);
    // The second removal finds nobody and must do no harm.
    Say(eMsgId::CMD_S2C_ROLE_DEL_FRIEND, gone);
    EXPECT_THAT(People::Get().friendsList, IsEmpty());
    UIManager::Instance()->CloseAll(false);  // the lobby's screen keeps this message to itself
    People::Get().SetBlessRedPoint(true);
    // Coming and going carry no number, so the only one heard is the 1 of the red point.
    EXPECT_THAT(numbers, ElementsAre(1));
}

TEST_F(LobbyStateTest, OneFriendAsksAtATime) {
    int asked = 0;
    Ref<Node> prompt;
    // Stands in for the real prompt. The node it leaves under the given place is what shows the
    // lobby that somebody is already asking.
    RoomHooks::Get().people.askFriend = [&](Node* place, const gin::role::PushAddFriendQuery&) {
        ++asked;
        prompt = Node::Create("addFriendPopNode", place);
    };
    gin::role::PushAddFriendQuery ask;
    Say(eMsgId::CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    Say(eMsgId::CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    EXPECT_EQ(asked, 1);
    // With the prompt gone, only the setting below can hold back the third request.
    prompt->Destroy();
    Frame();
    SystemSetting::Instance()->SetFriendsRequest(false);
    Say(eMsgId::CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    EXPECT_EQ(asked, 1);
}

TEST_F(LobbyStateTest, NamesAndGemsFitTheirPlace) {
    struct Case {
        const char* name;
        const char* shown;
    };
    // Up to 11 letters stay as they are; 12 are cut to 10 and three dots, and line breaks are
    // dropped. A Hindi letter counts as one together with its signs and joined consonants, so the
    // long name has 12 and is never cut inside a letter.
    for (const Case& c :
         {Case{"ElevenChars", "ElevenChars"}, Case{"TwelveChars!", "TwelveChar..."}, Case{"Two\nlines", "Twolines"},
          Case{"", ""}, Case{"कृष्णमूर्ति श्रीनिवासनायडू", "कृष्णमूर्ति श्रीनिवासना..."}, Case{"शिव", "शिव"}})
        EXPECT_EQ(GameLobby::ShowpPlayerName(c.name, true), c.shown);
    EXPECT_EQ(GameLobby::ShowpPlayerName("A very long name indeed", false), "A very long name indeed");
    // Thousands with two decimals, cut and not rounded: 12,345 gives 12.34, and 999 gives 0.99
    // instead of 1.
    EXPECT_FLOAT_EQ(Lobby().GetGemNum(), 12.34f);
    EXPECT_FLOAT_EQ(GameLobby::ChangeNumTwo(999), 0.99f);
}

TEST_F(LobbyStateTest, OnlyInvitationsLeaveTheClipboard) {
    // Has commas and colons like an invitation but lacks its mark, so it must neither be written
    // to the log nor be cleared from the clipboard.
    SDKUtil::CopyStrShearPlate("my secret: one, two: three: four");
    People::Get().InvitationCode();
    EXPECT_EQ(log.All().find("secret"), std::string::npos);
    gin::role::InvitationCodeRewardRet answer;
    answer.set_success(1);
    Say(eMsgId::CMD_S2C_ROLE_INVITATION_CODE_RETURN, answer);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SHARED_48")));
    EXPECT_EQ(SDKUtil::GetTextFromClipboard(), "my secret: one, two: three: four");
    // With the mark in front the text is an invitation, and a successful answer empties the
    // clipboard so that it isn't used again.
    SDKUtil::CopyStrShearPlate(People::sInvitationMark + ":100002,XY12:end");
    Say(eMsgId::CMD_S2C_ROLE_INVITATION_CODE_RETURN, answer);
    EXPECT_EQ(SDKUtil::GetTextFromClipboard(), "");
}

// --- Notices

TEST_F(LobbyStateTest, ANewVersionIsOfferedInTheLobbyOnly) {
    gin::role::ResUpdate update;
    // Only the last part is higher than that of the running program, which is enough for an offer.
    for (int part : {VersionUtil::BigVer(), 0, 0, VersionUtil::littleVer() + 1}) update.add_verlist(part);
    table = true;
    // Sent so often that some of them surely ask; at a table the question has to wait until the
    // lobby is shown.
    for (int i = 0; i < 99; ++i) Say(eMsgId::CMD_S2C_ROLE_RES_UPDATE, update);  // one in four asks
    EXPECT_FALSE(WasOpened("comPopWindow_view"));
    table = false;
    Tell(eMsg::eLobbyViewShow);
    EXPECT_TRUE(WasOpened("comPopWindow_view"));
}

TEST_F(LobbyStateTest, AClockCountsDownToZeroAndEndsWithItsNode) {
    Node* at = Node::Create("clock");
    auto* text = at->Add<Text>();
    int ended = 0;
    // 3,725 seconds are 1 hour, 2 minutes and 5 seconds.
    auto* clock = CountDown::Set(
        at, Lobby().ServerTime() + 3725, [&] { ++ended; }, "in {0}");
    EXPECT_EQ(text->GetText(), "in 01:02:05");
    // The clock follows the server's time and not the frames, so moving that time on by 3,724
    // leaves 1 second.
    Lobby().SetServerTime(Lobby().ServerTime() + 3724);
    Frame();
    EXPECT_EQ(text->GetText(), "in 00:00:01");
    EXPECT_EQ(ended, 0);
    // 99 seconds past the end: the clock stays at zero, and a further frame doesn't run the end
    // action again.
    Lobby().SetServerTime(Lobby().ServerTime() + 100);
    Frame();
    Frame(1);
    EXPECT_EQ(text->GetText(), "in 00:00:00");
    EXPECT_EQ(clock->GetLeft(), 0);
    EXPECT_EQ(ended, 1);
    // The end action destroys the node that holds the clock, so the clock must not touch itself
    // after calling it. The last two frames would show it.
    CountDown::SetLeft(at, 1, [at] { at->Destroy(); });
    Lobby().SetServerTime(Lobby().ServerTime() + 100);
    Frame();
    Frame(1);
}

TEST_F(LobbyStateTest, NoticesAreShownUntilTheyAreKnown) {
    // Nothing has been stored yet, so the notice counts as new.
    EXPECT_TRUE(GameLobby::GetIsShowNotice(5));
    // The stored number is the last notice seen. 4 is below 5 and shows it, 5 doesn't; text that
    // isn't wholly a number counts as nothing seen, although it starts with a 9.
    for (auto [seen, shown] : {std::pair{"4", true}, {"5", false}, {"9 apples", true}}) {
        engine->GetStore().SetText("locbby_notice_list", seen);
        EXPECT_EQ(GameLobby::GetIsShowNotice(5), shown) << seen;
    }
    gin::role::AnnouncementItem item;
    item.set_version(6);
    engine->GetStore().SetText("locbby_notice_list", "5");
    Say(eMsgId::CMD_S2C_RET_ANNOUNCEMENT, item);
    // The view opens a moment after the message, not within it, so a little time has to pass
    // first.
    EXPECT_FALSE(WasOpened("lobby_notice_view"));
    Frame(0.1);
    EXPECT_TRUE(WasOpened("lobby_notice_view"));
}

}  // namespace
}  // namespace cr
