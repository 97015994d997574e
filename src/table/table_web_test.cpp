/*
 * Tests the link between a visit and its table with the smallest game that can be built from
 * systems. LittleTable registers LittleEntry and LittleWeb and enters, which brings up LittleGame
 * and LittleStages; what these do goes as short words into sLog. A test lets the server speak, or
 * loses the link by calling OnReConnect(), and compares Take() with the words it expects, in their
 * order. Take() empties the log, so a comparison covers just what came after the one before.
 */
#include "table/table_web.h"

#include "contracts/game_rummy.pb.h"
#include "core/tips_message.h"
#include "engine/store.h"
#include "lobby/people.h"
#include "net/net_mgr.h"
#include "table/stage_system.h"
#include "table/table_messages.h"
#include "table/talk_rig.h"

namespace cr {
namespace {

std::string sLog;  ///< what the little game did

/// A game built from systems, as small as one can be.
struct LittleWeb : TableWeb {
    LittleWeb() : TableWeb("little") {}
    PlayMethodType GetGame() const override { return PlayMethodType::Play_Texas; }
};

struct LittleStages : StageSystem {
    struct Stage : IGameStage {
        explicit Stage(int id) : id(id) {}
        const int id;
        int stageName() const override { return id; }
        void begin() override { sLog += fmt::format("+{} ", id); }
        void end() override { sLog += fmt::format("-{} ", id); }
    };
    void InitStage() override {
        for (int i = 0; i < 3; ++i) mStages.push_back(std::make_unique<Stage>(i));
    }
};

struct LittleGame : SystemBase, ITable {
    LittleGame() {
        mMessages.AddShared(*this, "little");
        mMessages.On(
            *this, CMD_S2C_GAME_ENTER, +[](LittleGame&, const S2CMsgData& data) {
                gin::game::EnterGameRsp players;
                if (TableMessages::ReadEnter(data, players)) sLog += "in ";
            });
        // Answers a turn with a message, whether the turn is live or told again: what reaches the
        // server then shows if sending is held back during a replay.
        mMessages.On(
            *this, CMD_S2C_GAME_TURN, +[](LittleGame& g, const std::shared_ptr<gin::game::Turn>& turn) {
                sLog += "turn:" + turn->id() + (TableWeb::IsRebuild() ? "(again) " : " ");
                g.SendNetMsg(CMD_C2S_GAME_CHANGE_TRUSTEESHIP, gin::game::C2SChangeTrusteeShip());
            });
    }
    bool HandleMsgSub(int, eMsg, const Extra&) override { return false; }
    void EndGame() override {
        SystemBase::EndGame();
        // sSystems keeps the object alive after its end, so its handlers have to be ended here and
        // cannot wait for a destructor.
        mMessages.End();
    }
    void LeaveTable() override {
        sLog += "left ";
        ITable::LeaveTable();
    }
    std::string GetPlayerName(std::string_view role) const override { return role == kOther ? "Ravi" : ""; }
    bool isWatcher() const override { return false; }
    void TakeOtherTable(const gin::game::SwitchTableRsp& table) override {
        sLog += fmt::format("switched:{} ", table.gameid());
    }
    TableMessages mMessages;
};

struct LittleEntry : GameEntryBase {
    static inline std::vector<std::shared_ptr<SystemBase>> sSystems;
    std::shared_ptr<IGameStageMgr> GetState() override { return nullptr; }
    std::shared_ptr<IGameViewCreator> GetCreator() override {
        // Both new systems exist before the assignment lets go of the last round's. They must be
        // there before stage 0 is told, or nobody would hear it.
        sSystems = {MakeSystem<LittleGame>(), MakeStageSystem<LittleStages>()};
        Tell(eMsg::ePlayStage, 0);
        return nullptr;
    }
    int Enter() override { return 0; }
};

class LittleTable : public TalkRig {
protected:
    LittleTable() {
        // sLog outlives a test, so what the last one left must go before the entry is checked. The
        // stage begins while the systems are built, before the server's answer is read: hence "+0
        // " before "in ".
        sLog.clear();
        GinEntryUtil::Regist<LittleEntry, LittleWeb>(PlayMethodType::Play_Texas, {});
        EnterTable(PlayMethodType::Play_Texas);
        EXPECT_EQ(Take(), "+0 in ");
    }
    ~LittleTable() override {
        // sSystems is static and would carry the systems into the next test. They go before the
        // connection, and both before the base class stops the server.
        LittleEntry::sSystems.clear();
        NetMgr::Instance()->CloseGameWeb();
    }
    static std::string Take() { return std::exchange(sLog, {}); }
};

TEST_F(LittleTable, HearsWhatAllTablesAreTold) {
    mTold.clear();
    SayChat(kOther, "Hello");
    EXPECT_EQ(Told({eMsg::eShowGameChatPop, eMsg::eRadioTableMsg}), "1033 1097 ");
    mTold.clear();
    SayChat("nobody", "Hello");
    EXPECT_EQ(Told({eMsg::eShowGameChatPop, eMsg::eRadioTableMsg}), "1033 ");
    People::Get().AddBlackList(kOther);
    mTold.clear();
    SayChat(kOther, "Hello");
    EXPECT_EQ(Told({eMsg::eShowGameChatPop, eMsg::eRadioTableMsg}), "") << "who is blocked";
    gin::game::SwitchTableRsp other;
    other.set_gameid(77);
    Say(CMD_S2C_GAME_SWITCH_TABLE, other, 5);
    EXPECT_EQ(Take(), "") << "refused";
    Say(CMD_S2C_GAME_SWITCH_TABLE, other);
    EXPECT_EQ(Take(), "switched:77 ");
    TableWeb::Now()->OnReConnect();
    EXPECT_EQ(NextAsked<gin::game::EnterGame>(CMD_C2S_GAME_ENTER).gameid(), 77) << "there leads the way back";
}

/// The stages see the end too, and nothing is heard after it.
TEST_F(LittleTable, IsLeftOnceOnTheServersWord) {
    TipsMessage::Open("Now discard");
    Say(CMD_S2C_GAME_TRUSTEESHIP_QUIT, gin::common::EmptyMessage());
    EXPECT_EQ(Take(), "left -0 ");
    EXPECT_FALSE(TipsMessage::IsHas("Now discard")) << "what the table said goes with it";
    Say(CMD_S2C_GAME_TRUSTEESHIP_QUIT, gin::common::EmptyMessage());
    SayChat(kOther, "Hello");
    Tell(eMsg::ePlayStage, 1);
    EXPECT_EQ(Take(), "");
}

/// Wherever it happens, and however often.
TEST_F(LittleTable, ALostLinkEndsAtTheTableOrInTheLobbyWithAWord) {
    enum { eLetIn, eRefused, eSilence, eLeaves };
    for (int end : {eLetIn, eRefused, eSilence, eLeaves})
        for (int losses : {1, 2, 3}) {
            SCOPED_TRACE(fmt::format("end {}, {} losses", end, losses));
            // Takes away the box or lobby of the run before, which the IsOpen() checks below would
            // otherwise find.
            UIManager::Instance()->CloseAll(false);
            if (!TableWeb::IsHere()) EnterTable(PlayMethodType::Play_Texas);
            Take();
            for (int i = 0; i < losses; ++i) TableWeb::Now()->OnReConnect();
            EXPECT_EQ(Take(), "") << "what was there stays in sight";
            EXPECT_TRUE(TableWeb::IsHere() && !TableWeb::IsIn());
            if (end == eLetIn) SayPlayers<gin::game::EnterGameRsp>(CMD_S2C_GAME_ENTER);
            if (end == eRefused) Say(CMD_S2C_GAME_ENTER, gin::common::EmptyMessage(), 171);
            if (end == eRefused) {  // the lobby is asked first, and knows of no other seat
                EXPECT_TRUE(Until([] { return IsOpen("comPopWindow_view"); }));
            }
            if (end == eSilence) TableWeb::Now()->TryTimeOutCallBack();
            if (end == eLeaves) TableWeb::Leave(true), TableWeb::Leave(true);
            EXPECT_EQ(Take(), end == eLetIn ? "-0 +0 in " : "-0 ");
            EXPECT_EQ(TableWeb::IsIn(), end == eLetIn);
            EXPECT_EQ(TableWeb::IsHere(), end == eLetIn);
            EXPECT_EQ(IsOpen("lobby_view_v2"), end != eLetIn);
            EXPECT_EQ(IsOpen("comPopWindow_view"), end == eRefused || end == eSilence);
            // Now() still gives the table sat at last, also after leaving. The call stands before
            // && and so runs after eLetIn too; the next run then starts with a link that is lost
            // already.
            EXPECT_FALSE(TableWeb::Now()->OnReConnect() && end != eLetIn) << "who has left stays away";
        }
}

/// The client was started anew. Between rounds there is nothing to tell, and nobody needs to say so.
TEST_F(LittleTable, AsksOnceMoreForARoundThatGoesOnUntold) {
    enum { eQuiet, eTold, eUntold };
    for (int round : {eQuiet, eTold, eUntold}) {
        SCOPED_TRACE(round);
        TableWeb::Leave(false);
        EnterTable(PlayMethodType::Play_Texas, 0, true);
        if (round == eTold) Say(CMD_S2C_GAME_PLAY, gin::game::GamePlay());
        gin::game::Turn turn;
        turn.set_id(kOther);
        if (round != eQuiet) Say(CMD_S2C_GAME_TURN, turn);
        // EnterTable() has already taken the first request out of mAsked, so one found after these
        // four seconds is a second.
        Wait(4);
        if (round == eUntold)
            NextAsked<gin::game::EnterGame>(CMD_C2S_GAME_ENTER);
        else
            EXPECT_EQ(AllAsked<gin::game::EnterGame>(CMD_C2S_GAME_ENTER).size(), 0u);
    }
}

/// Servers tell a lost round again without its times.
TEST_F(LittleTable, ATurnThatWasHeardBeforeRunsOn) {
    standin::Replay replay;
    // Keeps the turn for the record in any case; with isLive false the client does not hear it
    // until sayAgain().
    auto say = [&](int number, bool isLive = true) {
        gin::game::Turn turn;
        turn.set_turn(number);
        turn.set_id(kOther);
        replay.Keep(CMD_S2C_GAME_TURN, *Encode(turn), standin::Replay::All());
        if (isLive) Say(CMD_S2C_GAME_TURN, turn);
    };
    const auto sayAgain = [&] { Say(CMD_S2C_GAME_PLAY, replay.Tell(0, kSelf, 1)); };
    const auto spent = [] { return TableWeb::Now()->GetTurns().GetSpent(); };
    say(1);
    Wait(3);
    say(2);
    Wait(5);
    // Turn 1 began at 0 s and turn 2 at 3 s; it is now 8 s. CMD_S2C_GAME_PLAY sets mTold to 0, so
    // each telling matches both turns from the start, adds none and leaves 8 - 3 = 5.
    for (int twice = 0; twice < 2; ++twice) sayAgain();
    EXPECT_NEAR(spent(), 5, .01);
    // Turn 3 lies past the end of mTurns and gets mLastWord, the 3 s of turn 2, as its beginning:
    // again 8 - 3 = 5.
    say(3, false);  // while the link was gone
    sayAgain();
    EXPECT_NEAR(spent(), 5, .01) << "as old as the silence";
    Wait(2);
    replay.Clear();
    // At 10 s, turn 7 is not what mTurns has in first place, so the old turns are dropped and 7
    // begins at mLastWord: 10 - 3 = 7.
    say(7, false);  // another round
    sayAgain();
    EXPECT_NEAR(spent(), 7, .01);

    // Who is started anew has heard the last turn in another life, who only comes to watch has heard none.
    for (const bool wasHere : {true, false}) {
        say(8);
        TableWeb::Leave(false);
        auto& store = engine->GetStore();
        // Instead of waiting, the stored time is moved back 5000 ms; the TurnClock of the new
        // table takes its last word from there.
        store.SetInt("turnTime", store.GetInt("turnTime") - 5000);
        // 1 is not the seat's game id 0xABC, so the clock finds no word of this table and starts
        // from kLongAgo.
        if (!wasHere) store.SetInt("turnTable", 1);
        EnterTable(PlayMethodType::Play_Texas, 0, wasHere);
        sayAgain();
        // Without a last word more than a million seconds seem spent; the cut to 100 lets one
        // comparison serve both cases.
        EXPECT_NEAR(std::min(spent(), 100.f), wasHere ? 5 : 100, .1);
    }
}

TEST_F(LittleTable, SendsNothingWhileItsRoundIsToldAgain) {
    gin::game::Turn turn;
    turn.set_id(kOther);
    standin::Replay replay;
    replay.Keep(CMD_S2C_GAME_TURN, *Encode(turn), standin::Replay::All());
    Say(CMD_S2C_GAME_PLAY, replay.Tell(0, kSelf, 1));
    EXPECT_EQ(Take(), "turn:200002(again) ");
    EXPECT_EQ(AllAsked<gin::game::C2SChangeTrusteeShip>(CMD_C2S_GAME_CHANGE_TRUSTEESHIP).size(), 0u);
    // The same turn, now live: no "(again)", and the answer of LittleGame gets through.
    Say(CMD_S2C_GAME_TURN, turn);
    EXPECT_EQ(Take(), "turn:200002 ");
    NextAsked<gin::game::C2SChangeTrusteeShip>(CMD_C2S_GAME_CHANGE_TRUSTEESHIP);
}

}  // namespace
}  // namespace cr
