/*
 * Feeds made-up records of a round to the two filters and to a whole replay, and checks what comes
 * through. Add and AddOf pile the records up in play. Filter hands a copy of them to a filter and
 * returns the ids, while the messages themselves stay in left for a closer look. Replay encodes
 * play and sends it through ReBuildGame, after which mSeen tells in which order the begin, the
 * handlers and the end were heard. The player logged in is "me" throughout.
 */
#include "table/rebuild.h"

#include <gmock/gmock.h>

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/core_test.h"
#include "core/system_setting.h"
#include "engine/store.h"
#include "lobby/role_info.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

using enum eMsgId;
using testing::ElementsAre;

class RebuildTest : public CoreTest, public IMsg {
protected:
    RebuildTest() {
        auto login = std::make_shared<gin::role::LoginRsp>();
        login->mutable_playeinfo()->set_roleid("me");
        RoleInfo::Instance()->SetLoginRsp(login);
        for (eMsg id : {eMsg::eRebuildGameBegin, eMsg::eRebuildGameEnd}) MsgMgr::Instance()->Regist(id, this);
    }
    // Without this the login and the pointer to this fixture would stay in the singletons and
    // reach the next test.
    ~RebuildTest() override {
        RoleInfo::StaticRelease();
        MsgMgr::StaticRelease();
    }
    bool HandleMsg(int, eMsg id, const Extra&) override {
        // Registered for two ids only, so what isn't the begin is the end.
        mSeen += id == eMsg::eRebuildGameBegin ? "begin " : "end";
        return false;
    }

    // The role is whom a record was meant for. Those for "-1" can pass the filters like those for
    // "me", while those for "other" fall out.
    void Add(eMsgId id, const google::protobuf::Message& message = gin::game::Quit(), const char* role = "-1") {
        auto& item = *play.add_list();
        item.set_role_id(role);
        item.mutable_pack()->set_cmd(static_cast<int>(id));
        item.mutable_pack()->set_msg(*Encode(message));
    }
    template <class M>
    void AddOf(eMsgId id, const char* who) {
        M message;
        // Some messages name their player in role, others in id. Which setter there is gets
        // settled at compile time for each M.
        if constexpr (requires { message.set_role(who); })
            message.set_role(who);
        else
            message.set_id(who);
        Add(id, message);
    }
    std::vector<eMsgId> Filter(const IRebuildFilter& filter) {
        std::vector<eMsgId> ids;
        // The filter gets copies, so play stays whole and one test can filter it again after
        // adding more.
        left = filter.FilterItems({play.list().begin(), play.list().end()});
        for (auto& item : left) ids.push_back(static_cast<eMsgId>(item.pack().cmd()));
        return ids;
    }
    void Replay() {
        play.set_game_id(1);
        play.set_role_id("me");
        ReBuildGameUtil::ReBuildGame(S2CMsgData::Make(CMD_S2C_GAME_PLAY, *Encode(play)), state, "test", normal);
    }

    gin::game::GamePlay play;
    GamePlayItems left;
    NormalFilter normal;
    ReplayState state;
    std::string mSeen;
};

TEST_F(RebuildTest, OnlyTheOwnRoundIsTold) {
    Add(CMD_S2C_GAME_BEGIN, gin::game::Quit(), "other");
    Add(CMD_S2C_GAME_BEGIN, gin::game::Quit(), "me");
    Add(CMD_S2C_GAME_CHAT);
    AddOf<gin::game::LeaveTable>(CMD_S2C_GAME_RIVAL_LEAVE, "me");
    AddOf<gin::game::LeaveTable>(CMD_S2C_GAME_RIVAL_LEAVE, "other");
    // Of five records two are left: the begin for "other" and the chat fall out, and so does one
    // of the two leaves.
    EXPECT_THAT(Filter(normal), ElementsAre(CMD_S2C_GAME_BEGIN, CMD_S2C_GAME_RIVAL_LEAVE));

    AddOf<gin::game::LeaveTable>(CMD_S2C_GAME_RIVAL_KICK, "other");
    Add(CMD_S2C_GAME_TURN);
    // The kick is the sixth of seven records, and the telling starts with it: the begin and the
    // leave that passed above are gone.
    EXPECT_THAT(Filter(normal), ElementsAre(CMD_S2C_GAME_RIVAL_KICK, CMD_S2C_GAME_TURN));
    AddOf<gin::game::LeaveTable>(CMD_S2C_GAME_RIVAL_KICK, "me");
    Add(CMD_S2C_GAME_TURN);
    // The own kick is the eighth of nine. It cuts off what came before like any other, but is left
    // out itself, so only the ninth remains.
    EXPECT_THAT(Filter(normal), ElementsAre(CMD_S2C_GAME_TURN)) << "who was sent away and came back stays";
}

TEST_F(RebuildTest, AWatcherSeesTheRoundWithoutTheCardsOfBefore) {
    gin::game::NotifyBegin notice;
    notice.add_players()->mutable_info()->set_roleid("other");
    gin::game::Begin begin;
    begin.add_cards(17);
    begin.set_joker(4);
    // Clears play first, since the second call must not add its seven records to those of the
    // first.
    auto fill = [&] {
        play.Clear();
        Add(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
        Add(CMD_S2C_GAME_BEGIN, begin);
        Add(CMD_S2C_GAME_PICK);
        AddOf<gin::game::RetRaise>(CMD_S2C_GAME_RAISE, "other");
        AddOf<gin::game::RetRaise>(CMD_S2C_GAME_RAISE, "me");
        AddOf<gin::game::RetPoker>(CMD_S2C_GAME_GET_POKER, "me");
        Add(CMD_S2C_GAME_TURN);
    };
    // Holds a reference to normal, which must outlive it and does so as a member of the fixture.
    const WatcherFilter watcher(normal);
    fill();
    EXPECT_EQ(Filter(watcher).size(), 7u) << "had no seat";

    // Now the notice names the own player too, and the same seven records shrink to five: the pick
    // and the fetched card go, both raises stay.
    notice.add_players()->mutable_info()->set_roleid("me");
    fill();
    ASSERT_THAT(Filter(watcher), ElementsAre(CMD_S2C_GAME_NOTIFY_BEGIN, CMD_S2C_GAME_BEGIN, CMD_S2C_GAME_RAISE,
                                             CMD_S2C_GAME_RAISE, CMD_S2C_GAME_TURN))
        << "what was paid counts";
    // Decodes into the objects that were sent, so from here on they hold what the filter left: one
    // player of two, no card 17, but still joker 4.
    ASSERT_TRUE(Decode(left[0].pack().msg(), notice) && Decode(left[1].pack().msg(), begin));
    ASSERT_EQ(notice.players_size(), 1) << "the own player is known by now";
    EXPECT_EQ(notice.players(0).info().roleid(), "other");
    EXPECT_EQ(begin.cards_size(), 0);
    EXPECT_EQ(begin.joker(), 4);
}

/// Who sits down just before the cards come plays as well, and who has gone doesn't.
TEST_F(RebuildTest, TheListOfPlayersIsThatOfTheDeal) {
    auto sit = [](gin::game::GamePlayer* player, const char* role) {
        player->mutable_info()->set_roleid(role);
        player->set_pos(0);
    };
    gin::game::NotifyBegin notice;
    notice.set_gameid(1);
    notice.set_countdown(2);
    notice.set_point2gold(10);
    for (const char* role : {"gone", "stays"}) sit(notice.add_players(), role);
    Add(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
    Add(CMD_S2C_GAME_NOTIFY_BEGIN, notice, "other");
    auto enter = [&](const char* role) {
        gin::game::RivalEnter comes;
        sit(comes.mutable_player(), role);
        Add(CMD_S2C_GAME_RIVAL_ENTER, comes);
    };
    // Until the deal the list follows who comes and goes: "gone stays" gains late, loses gone and
    // gains me. The records of these steps vanish, as their outcome is in the notice.
    enter("late");
    AddOf<gin::game::LeaveTable>(CMD_S2C_GAME_RIVAL_LEAVE, "gone");
    enter("me");
    Add(CMD_S2C_GAME_BEGIN_TEENPATTI);
    // Comes after the deal, so it stays a record of its own and isn't added to the list.
    enter("watches");
    const std::vector kLeft{CMD_S2C_GAME_NOTIFY_BEGIN, CMD_S2C_GAME_BEGIN_TEENPATTI, CMD_S2C_GAME_RIVAL_ENTER};
    const WatcherFilter watcher(normal);
    for (auto [filter, players] :
         {std::pair<const IRebuildFilter*, std::string>{&normal, "stays late me "}, {&watcher, "stays late "}}) {
        EXPECT_EQ(Filter(*filter), kLeft);
        ASSERT_TRUE(Decode(left[0].pack().msg(), notice));
        std::string named;
        for (auto& player : notice.players()) named += player.info().roleid() + " ";
        EXPECT_EQ(named, players);
    }
}

TEST_F(RebuildTest, WhateverFailsTheTableGoesOnLive) {
    auto* sound = SystemSetting::Instance();
    // Stored as on beforehand, so that the handler can tell sound that is merely silenced from a
    // setting that was saved.
    sound->SetSound(true);
    const NetMgr::Handler handler([&](const S2CMsgData&) {
        mSeen += "turn ";
        EXPECT_TRUE(state.mStopSendMsg && state.mIsRebuild);
        EXPECT_FALSE(sound->Sound());
        EXPECT_EQ(engine->GetStore().GetInt(SystemSetting::sound_key), 1) << "a crash now must not leave it off";
        EXPECT_FALSE(NetMgr::Instance()->mCanHandleMsg());
        // True at the second turn, when mSeen is "begin turn turn ". The other three of the five
        // records are then never handed out.
        if (mSeen.ends_with("turn turn ")) throw std::runtime_error("no");
    });
    NetMgr::Instance()->RegistHandle(CMD_S2C_GAME_TURN, handler);
    for (int i = 0; i < 5; ++i) Add(CMD_S2C_GAME_TURN);
    Replay();
    EXPECT_EQ(mSeen, "begin turn turn end");
    EXPECT_FALSE(state.mStopSendMsg || state.mIsRebuild);
    EXPECT_TRUE(sound->Sound());
    EXPECT_TRUE(NetMgr::Instance()->mCanHandleMsg());
}

TEST_F(RebuildTest, AGameThatEndsHearsNoMore) {
    NetMgr::Instance()->RegistHandle(CMD_S2C_GAME_TURN, [&](const S2CMsgData&) {
        mSeen += "turn ";
        // Stands for a game that ends within its own message: the second turn is dropped, yet the
        // end is still announced.
        state.mIsRebuild = false;
    });
    Add(CMD_S2C_GAME_TURN);
    Add(CMD_S2C_GAME_TURN);
    Replay();
    EXPECT_EQ(mSeen, "begin turn end");
}

}  // namespace
}  // namespace cr
