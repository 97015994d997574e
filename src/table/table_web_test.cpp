#include "table/table_web.h"

#include "contracts/game_rummy.pb.h"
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
    LittleWeb() : TableWeb("little") { sWeb = this; }
    bool OnReConnect() override { return false; }
    static inline LittleWeb* sWeb = nullptr;
};

struct LittleStages : StageSystem {
    struct Stage : IGameStage {
        explicit Stage(int id) : id(id) {}
        const int id;
        int stageName() const override { return id; }
        void begin() override { sLog += fmt::format("+{} ", id); }
        void end() override { sLog += fmt::format("-{} ", id); }
    };
    LittleStages() : StageSystem(2) {}
    void InitStage() override {
        for (int i = 0; i < 3; ++i) mStages.push_back(std::make_unique<Stage>(i));
    }
};

struct LittleGame : SystemBase, ITable {
    LittleGame() {
        mMessages.AddShared(*this, LittleWeb::sWeb->GetReplay(), "little");
        mMessages.On(
            *this, CMD_S2C_GAME_TURN, +[](LittleGame& g, const std::shared_ptr<gin::game::Turn>& turn) {
                sLog += "turn:" + turn->id() + (LittleWeb::sWeb->GetReplay().mIsRebuild ? "(again) " : " ");
                g.SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
            });
    }
    bool HandleMsgSub(int, eMsg, const Extra&) override { return false; }
    void EndGame() override {
        SystemBase::EndGame();
        mMessages.End();
    }
    void LeaveTable() override {
        sLog += "left ";
        MsgMgr::Instance()->SendMsg(0, eMsg::eGameOver);
    }
    void SendNetMsg(eMsgId id, const google::protobuf::Message& m) override { LittleWeb::sWeb->SendNetMsg(id, m); }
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
        sSystems = {MakeSystem<LittleGame>(), MakeStageSystem<LittleStages>()};
        MsgMgr::Instance()->SendMsg(0, eMsg::ePlayStage, 0);
        return nullptr;
    }
    int Enter() override { return 0; }
};

class LittleTable : public TalkRig {
protected:
    LittleTable() {
        sLog.clear();
        GinEntryUtil::Regist<LittleEntry, LittleWeb>(PlayMethodType::Play_Texas, {});
        EnterTable(PlayMethodType::Play_Texas);
        EXPECT_EQ(Take(), "+0 ");
    }
    ~LittleTable() override {
        LittleEntry::sSystems.clear();
        NetMgr::Instance()->CloseGameWeb();
    }
    static std::string Take() { return std::exchange(sLog, {}); }
    static gin::game::RoomChat Says(const char* role, const char* text) {
        gin::game::RoomChat chat;
        chat.set_id(role);
        chat.set_messagecontext(text);
        return chat;
    }
};

TEST_F(LittleTable, HearsWhatAllTablesAreTold) {
    mTold.clear();
    Say(CMD_S2C_GAME_CHAT, Says(kOther, "Hello"));
    EXPECT_EQ(Told({eMsg::eShowGameChatPop, eMsg::eRadioTableMsg}), "1033 1097 ");
    mTold.clear();
    Say(CMD_S2C_GAME_CHAT, Says("nobody", "Hello"));
    EXPECT_EQ(Told({eMsg::eShowGameChatPop, eMsg::eRadioTableMsg}), "1033 ");
    People::Get().AddBlackList(kOther);
    mTold.clear();
    Say(CMD_S2C_GAME_CHAT, Says(kOther, "Hello"));
    EXPECT_EQ(Told({eMsg::eShowGameChatPop, eMsg::eRadioTableMsg}), "") << "who is blocked";
    gin::game::SwitchTableRsp other;
    other.set_gameid(77);
    Say(CMD_S2C_GAME_SWITCH_TABLE, other, 5);
    EXPECT_EQ(Take(), "") << "refused";
    Say(CMD_S2C_GAME_SWITCH_TABLE, other);
    EXPECT_EQ(Take(), "switched:77 ");
}

/// The stages see the end too, and nothing is heard after it.
TEST_F(LittleTable, IsLeftOnceOnTheServersWord) {
    Say(CMD_S2C_GAME_TRUSTEESHIP_QUIT, gin::common::EmptyMessage());
    EXPECT_EQ(Take(), "left -0 +2 ");
    Say(CMD_S2C_GAME_TRUSTEESHIP_QUIT, gin::common::EmptyMessage());
    Say(CMD_S2C_GAME_CHAT, Says(kOther, "Hello"));
    MsgMgr::Instance()->SendMsg(0, eMsg::ePlayStage, 1);
    EXPECT_EQ(Take(), "");
}

TEST_F(LittleTable, SendsNothingWhileItsRoundIsToldAgain) {
    gin::game::Turn turn;
    turn.set_id(kOther);
    gin::game::GamePlay play;
    auto& item = *play.mutable_list()->Add();
    item.set_role_id("-1");
    item.mutable_pack()->set_cmd(static_cast<int>(CMD_S2C_GAME_TURN));
    item.mutable_pack()->set_msg(*Encode(turn));
    Say(CMD_S2C_GAME_PLAY, play);
    EXPECT_EQ(Take(), "turn:200002(again) ");
    EXPECT_EQ(AllAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT).size(), 0u);
    Say(CMD_S2C_GAME_TURN, turn);
    EXPECT_EQ(Take(), "turn:200002 ");
    NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
}

}  // namespace
}  // namespace cr
