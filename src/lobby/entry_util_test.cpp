/*
 * Plays the server's part for GinEntryUtil: a test fills GameChoice, calls an entry function,
 * reads the request with Next or Asked and feeds the answer in with Say. Visit keeps the state
 * between request and answer, so most tests set or end a wait there before the next step. What was
 * entered is read from sEntered, a string of game numbers in the order of entry. The later tests
 * break the link or the log-in in the middle of that path and look at what the player is left
 * with.
 */
#include "lobby/entry_util.h"

#include "core/message_box.h"
#include "core/room_hooks.h"
#include "lobby/entry_rig.h"
#include "lobby/fake_table.h"
#include "lobby/game_choice.h"

namespace cr {
namespace {

using enum PlayMethodType;
using gin::role::GinMatchRsp;
using gin::role::MatchRsp;

class MatchTest : public EntryRig {};

// Nine games, each tried with and without a private state, make eighteen passes; every pass reads
// the same four fields of the request.
TEST_F(MatchTest, EachGameAsksInItsOwnWay) {
    struct Case {
        PlayMethodType game;
        // Whether the game heeds the private state at all. Pool and the two MalayRy games do not:
        // for them a PrivateMaster must leave no trace in the request.
        bool hasPrivate;
    };
    auto* info = EnterGameInfo::Get().get();
    for (const Case& c : {Case{Play_13, true},
                          {Play_TeenPatti, true},
                          {Play_Rummy500, true},
                          {Play_Rummy500Tow, true},
                          {Play_TeenPattiGem, true},
                          {Play_Texas, true},
                          {Play_Pool, false},
                          {Play_MalayRy_3, false},
                          {Play_MalayRy_4, false}}) {
        for (auto whose : {ePrivateGameState::NoPrivate, ePrivateGameState::PrivateMaster}) {
            // Both have to hold. PrivateMaster with Play_13 expects is_private and the id 77;
            // PrivateMaster with Play_Pool expects an ordinary request with the id 0.
            const bool isPrivate = whose != ePrivateGameState::NoPrivate && c.hasPrivate;
            SCOPED_TRACE(fmt::format("{} {}", static_cast<int>(c.game), isPrivate));
            GameChoice::Get().mCurChooseGameType = c.game;
            GameChoice::Get().mCurPointIndex = 3;
            GameChoice::Get().ePrivateGameState = whose;
            // Ends the wait that the previous pass has left behind, so that each EnterGame starts
            // from the same state.
            Visit::Get().StopAsking();
            // The flag and the 9 are planted so that a reset can be told from a value that was
            // left alone.
            info->isNoPrivateRoomInvite = true;
            info->roomID = 9;
            EXPECT_TRUE(GinEntryUtil::EnterGame(77, false));
            EXPECT_TRUE(GameChoice::isConnectMatch());
            const auto request = Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH);
            EXPECT_EQ(request.gametype(), static_cast<int>(c.game));
            EXPECT_EQ(request.point2glod(), 3);
            EXPECT_EQ(request.is_private(), isPrivate);
            EXPECT_EQ(request.private_game_id(), isPrivate ? 77 : 0);
            // An ordinary table of a game with private ones clears the room: Play_13 ends with 0.
            // The same game as a private table keeps the 9, and so does Play_Pool in both passes.
            EXPECT_EQ(info->roomID, c.hasPrivate && !isPrivate ? 0 : 9);
            // The flag goes the way of the room: cleared together with it, or untouched like it.
            EXPECT_EQ(info->isNoPrivateRoomInvite, info->roomID != 0);
        }
    }
    // The last pass of the loop is still waiting for its table, so this call must not send
    // anything.
    GinEntryUtil::enter13PRIX();
    EXPECT_TRUE(Asked<gin::role::Match>(eMsgId::CMD_C2S_ROLE_PRIX_MATCH).empty()) << "a table is asked for";
    Visit::Get().StopAsking();
    for (int click = 0; click < 3; ++click) GinEntryUtil::enter13PRIX();
    EXPECT_EQ(Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_PRIX_MATCH).point2glod(), 0);
    Wait(5.2);
    GinEntryUtil::enter13PRIX();
    Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_PRIX_MATCH);  // a server that stays silent may be asked anew
}

// Ten cards have a request of their own, with other fields. The first half comes to it by way of
// Play_Private, where ePrivateGameType names the game; the second chooses Play_Gin and asks for
// the tutorial.
TEST_F(MatchTest, TenCardsTutorialsAndPrivateTables) {
    GameChoice::Get().mCurPointIndex = 2;
    GameChoice::Get().mCurKnockAndGin = 1;
    GameChoice::Get().mCurChooseGameType = Play_Private;
    GameChoice::Get().ePrivateGameType = ePrivateGameType::Play_Gin;
    GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateMaster;
    GinEntryUtil::EnterGame(1, false);
    auto request = Next<gin::role::GinMatch>(eMsgId::CMD_C2S_ROLE_GIN_MATCH);
    // The whole message is compared, so a field that is newly set shows up here too. The bet 2 is
    // mCurPointIndex, knock_gin comes from mCurKnockAndGin = 1, and 50 is the default of
    // mCurSettleCondition.
    EXPECT_EQ(request.ShortDebugString(), "game_type: 3 game_bet: 2 knock_gin: true score: 50 private_game_id: 1");
    Visit::Get().StopAsking();
    GameChoice::Get().mCurChooseGameType = Play_Gin;
    GinEntryUtil::EnterGame(1, true);
    request = Next<gin::role::GinMatch>(eMsgId::CMD_C2S_ROLE_GIN_MATCH);
    // The tutorial goes its own way: the bet is 0 although the index is still 2, the score is 10
    // instead of 50, and no private id is sent although the state is still PrivateMaster.
    EXPECT_EQ(request.ShortDebugString(), "game_type: 3 game_bet: 0 knock_gin: true score: 10 beginner: true");
    for (auto nothing : {Null, Play_RedBlackFight, Play_13PRIX, WinningGoalTournament}) {
        GameChoice::Get().mCurChooseGameType = nothing;
        EXPECT_FALSE(GinEntryUtil::EnterGame(1, false));
    }
}

TEST_F(MatchTest, AnAnswerEntersItsGame) {
    const auto answer = [](const google::protobuf::Message& match, eMsgId id = eMsgId::CMD_S2C_ROLE_MATCH) {
        // Puts the visit where a request would have left it, so that the answer meets somebody who
        // waits for it.
        Visit::Get().Go(Visit::eAsked);
        Say(id, match);
    };
    for (int game : {0, 2, 4, 5, 6, 8, 9, 10, 100, 101}) answer(MakeMatch(game));
    answer(MakeMatch<GinMatchRsp>(3), eMsgId::CMD_S2C_ROLE_GIN_MATCH_RET);
    // The 3 stands last because the ten-card answer is sent last, as a message of its own type.
    EXPECT_EQ(sEntered, "0 2 4 5 6 8 9 10 100 101 3 ");
    EXPECT_NE(log.All().find("gin13 table id is :abc"), std::string::npos);

    GinEntryUtil::Regist<Entry<7>>(Play_RedBlackFight, {.name = "redBlack"});
    for (auto game : {Play_TeenPattiGem, Play_RedBlackFight}) {
        GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateMaster;  // of the last table
        answer(MakeMatch(static_cast<int>(game)));
        EXPECT_EQ(GameChoice::Get().mCurChooseGameType, game) << "a store at the table goes by it";
        EXPECT_EQ(GameChoice::Get().ePrivateGameState, ePrivateGameState::NoPrivate);
    }

    // Emptied once for both answers below: the check after them proves that neither has entered
    // anything.
    sEntered = "";
    answer(MakeMatch(12));
    // The log says that the client has no such type; a game without an entry must leave this
    // trace.
    EXPECT_NE(log.All().find("客户端没有对应的type:12"), std::string::npos);
    MatchRsp bare = MakeMatch(2);
    // The game 2 is known and was entered above; without its details it must be turned away all
    // the same.
    bare.clear_game_detail();
    answer(bare);
    EXPECT_EQ(sEntered, "");

    // The host's role id decides whose table it is: the player's own 100001 makes him the master,
    // another's 7 a guest, and an empty one means no private table.
    for (auto [hostRole, whose] : {std::pair{"100001", ePrivateGameState::PrivateMaster},
                                   {"7", ePrivateGameState::PrivateGuest},
                                   {"", ePrivateGameState::NoPrivate}}) {
        answer(MakeMatch(4, hostRole));
        EXPECT_EQ(GameChoice::Get().ePrivateGameState, whose) << hostRole;
        EXPECT_EQ(GameChoice::Get().ePrivateGameType, ePrivateGameType::Play_Rummy500);
        EXPECT_EQ(GameChoice::Get().mCurChooseGameType, Play_Rummy500);
        // The table's id is text and is read as a hexadecimal number: "abc" gives 2748.
        EXPECT_EQ(GinEntryUtil::GetNowGameId(), 0xABC);
    }
}

/// Whatever ends the wait, the player can go on.
TEST_F(MatchTest, EveryWayOutOfTheWaitForATable) {
    const std::string poor = Localization::GetStr("SERVER_ERROR_128");
    struct Case {
        const char* what;
        std::function<void()> end;
        // The text is compared with the one of error 128 alone. An empty one therefore means that
        // this text is not shown, not that nothing is.
        std::string told, entered;
        bool isBack;  ///< in the lobby
    };
    const Case cases[] = {
        {"a seat", [] { Say(eMsgId::CMD_S2C_ROLE_MATCH, MakeMatch(2)); }, "", "2 ", false},
        {"a seat, late, while the key asks whether to quit",
         [this] {
             // Kept only to be compared: once the seat has come, Instance() must be another box,
             // so the question is gone.
             const auto* question = AndroidBackMessageBox::Instance();
             AndroidBackMessageBox::Instance()->SetData("", "Quit?", "Yes", "No", {}, {});
             Wait(9);
             Say(eMsgId::CMD_S2C_ROLE_MATCH, MakeMatch(2));
             EXPECT_NE(AndroidBackMessageBox::Instance(), question);
         },
         "", "2 ", false},
        {"a game from the future", [] { Say(eMsgId::CMD_S2C_ROLE_MATCH, MakeMatch(12)); }, "", "", true},
        {"a refusal", [] { Say(eMsgId::CMD_S2C_ROLE_MATCH, MatchRsp(), 128); }, poor, "", true},
        {"maintenance", [] { Say(eMsgId::CMD_S2C_ROLE_MATCH, MatchRsp(), 169); }, "", "", true},
        {"nonsense", [] { NetMgr::Instance()->HandleMsg(S2CMsgData::Make(eMsgId::CMD_S2C_ROLE_MATCH, "\xff", 0, 0)); },
         "", "", true},
        {"a log-out", [] { GameLobby::StaticRelease(); }, "", "", false},
        // The last: the lobby opens again whenever the link is back.
        {"a lost link", [] { Lobby().OnReConnect(); }, "", "", false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // True after the log-out case. EnterGame must then refuse, and a role id is all that
        // IsLoggedIn needs for the next case to go on.
        if (!GameLobby::IsLoggedIn()) {
            EXPECT_FALSE(GinEntryUtil::EnterGame(1, false));
            Lobby().GetPlayer().set_roleid("100001");
        }
        sEntered = "";
        TipsMessage::ClearTips();
        GameChoice::Get().mCurChooseGameType = Play_13;
        // Closes the views beforehand, so that lobby_view_v2, if open at the end, was opened by
        // what ended the wait.
        UIManager::Instance()->CloseAll(false);
        Frame();
        EXPECT_TRUE(GinEntryUtil::EnterGame(1, false));
        EXPECT_TRUE(GameChoice::isConnectMatch());
        c.end();
        EXPECT_FALSE(GameChoice::isConnectMatch());
        EXPECT_EQ(sEntered, c.entered);
        EXPECT_EQ(TipsMessage::IsHas(poor), c.told == poor);
        EXPECT_EQ(IsOpen("lobby_view_v2"), c.isBack);
    }
}

/// Whoever adds a game need not ask for its stakes before.
TEST_F(MatchTest, AnotherTableLikeTheLastWaitsForItsStakes) {
    MatchRsp last = MakeMatch(5);
    last.mutable_game_detail()->set_point2glod(100);
    Visit::Get().SetSeat(std::make_shared<MatchRsp>(last), false);
    GinEntryUtil::EnterAgain(Play_Pool);
    Wait(1);
    // With no stakes of this game at hand, the bet 100 cannot be turned into a row yet, so no
    // table may be asked for.
    EXPECT_TRUE(Asked<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH).empty());
    SayStakes(Play_Pool, {{0, 1000, 10}, {1000, 9000, 100}});
    Wait(.2);
    // The request carries the row, not the bet. The last table was played for 100; the rows bet 10
    // and 100, so the match is row 1.
    EXPECT_EQ(Next<gin::role::Match>(eMsgId::CMD_C2S_ROLE_MATCH).ShortDebugString(), "gameType: 5 point2Glod: 1");
}

/// He may still be looking at his last table's result.
TEST_F(MatchTest, ATableThatWasFoundWhileTheLinkBrokeIsNamedByTheNextLogIn) {
    FakeTable last;
    for (int i = 0; i < 8; ++i) {
        // The three bits of i give all eight mixtures: i = 5 is at the result, not found, late.
        const bool isAtResult = i & 1, isFound = i & 2, isLate = i & 4;
        SCOPED_TRACE(fmt::format("{} {} {}", isAtResult, isFound, isLate));
        last = isAtResult;
        sEntered = "";
        TipsMessage::ClearTips();
        GinEntryUtil::enter13PRIX();
        // Long enough for the wait to lapse; the player is then no longer told that there is no
        // table.
        if (isLate) Wait(6);
        Lobby().OnReConnect();
        gin::role::LoginRsp login = *Lobby().mLoginRsp;
        // The log-in answer is a copy of the last one, which may still name the table that an
        // earlier pass has found.
        login.clear_match();
        if (isFound) *login.mutable_match() = MakeMatch(100);
        Say(eMsgId::CMD_S2C_ROLE_LOGIN, login);
        EXPECT_EQ(sEntered, isFound ? "100 " : "");
        EXPECT_EQ(TipsMessage::IsHas(Localization::GetStr("SERVER_ERROR_8")), !isFound && !isLate)
            << "who waits no more";
    }
}

TEST_F(MatchTest, TheTutorialsTableHasAnAddress) {
    int type = 0, begun = 0;
    RoomHooks::Get().lessons.getLesson = [&] { return type; };
    RoomHooks::Get().lessons.awaitTable = Action([&] { ++begun; });
    gin::role::ResultBeginnerIP answer;
    for (const char* bad : {"", "10.0.0.1", "10.0.0.1:", "10.0.0.1:x", "10.0.0.1:80x"}) {
        answer.set_ip(bad);
        Say(eMsgId::CMD_S2C_ROLE_RESULT_BEGINNER_IP, answer);
    }
    EXPECT_EQ(sEntered, "");
    answer.set_ip(" 10.0.0.1 : 8080 ");
    // Two of the three lessons lead to a table, of the games 2 and 4, and awaitTable runs once for
    // each.
    for (int t : {0, 2, 5}) {
        type = t;
        Say(eMsgId::CMD_S2C_ROLE_RESULT_BEGINNER_IP, answer);
    }
    EXPECT_EQ(sEntered, "2 4 ");
    EXPECT_EQ(begun, 2);
    EXPECT_EQ(GinEntryUtil::mMatchInfo()->ip(), "10.0.0.1");
    EXPECT_EQ(GinEntryUtil::mMatchInfo()->port(), 8080);
    // Both hooks refer to locals of this test and must not outlive it.
    RoomHooks::Get().lessons.getLesson = {};
    RoomHooks::Get().lessons.awaitTable = {};
}

}  // namespace
}  // namespace cr
