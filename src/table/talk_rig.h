/*
 * Gives a test a table to play at: the client enters through its own lobby code, while the server
 * says only what the test sends with the Say functions. What the client asks lands in mAsked,
 * except for keep-alives, and what goes over the message bus in mTold. AllAsked(), AskedSoFar()
 * and NextAsked() take requests out again, so a request is counted once; mTold grows until the
 * test clears it. EnterTable() comes before anything that needs the link.
 */
#pragma once
#include <sstream>

#include "contracts/game_table.pb.h"
#include "lobby/entry_rig.h"
#include "lobby/entry_util.h"
#include "standin/replay.h"
#include "table/scene.h"
#include "table/table_web.h"

namespace cr {

using enum eMsgId;

inline constexpr const char *kSelf = "100001", *kOther = "200002", *kThird = "300003";

/// For tests: a table whose server says only what a test wants, and writes down what it is asked.
class TalkRig : public EntryRig, public IMsg {
protected:
    explicit TalkRig(EngineConfig c = {}) : EntryRig(std::move(c)) {
        SceneUIInfoMgr::StaticRelease();  // it knows the scene of another test
        table.On(CMD_C2S_GAME_KEEPALIVE,
                 [](auto& link, auto& ask) { link->Answer(ask, CMD_S2C_GAME_KEEPALIVE, gin::common::KeepAliveRsp()); });
        table.OnOther([this](auto&, auto& ask) { mAsked.push_back(ask); });
        for (int id = 1; id < 1200; ++id) MsgMgr::Instance()->Regist(static_cast<eMsg>(id), this);
    }
    // Members go in reverse order, mAsked before table. The server must stop first, as its handler
    // writes to mAsked.
    ~TalkRig() override { table.Stop(); }
    bool HandleMsg(int, eMsg id, const Extra&) override {
        mTold += fmt::format("{} ", static_cast<int>(id));
        if (onMsg) onMsg(id);
        return false;
    }

    void Pass(double seconds) {
        // Rounds up to whole frames: .12 seconds make three, .15 in all.
        for (; seconds > 0; seconds -= .05) Frame(.05);
    }
    /// wasHere: as the server knows.
    void EnterTable(PlayMethodType game, int stake = 0, bool wasHere = false) {
        auto match = std::make_shared<gin::role::MatchRsp>(MakeMatch(static_cast<int>(game)));
        match->set_port(table.Listen());
        match->set_gameinfo("secret");
        match->mutable_game_detail()->set_point2glod(stake);
        Visit::Get().SetSeat(match, game == PlayMethodType::Play_Gin);
        // A failed ASSERT_TRUE leaves only this function; the calling test runs on.
        ASSERT_TRUE(GinEntryUtil::Enter(game));
        // The client speaks first; the answer may follow only when its request has come. Taking
        // that out of mAsked also keeps it from later counts.
        const auto enter = NextAsked<gin::game::EnterGame>(CMD_C2S_GAME_ENTER);
        EXPECT_EQ(enter.gameid(), 0xABC);
        EXPECT_EQ(enter.gameinfo(), "secret");
        EXPECT_EQ(enter.name(), "Asha");
        auto answer = MakePlayers<gin::game::EnterGameRsp>();
        answer.set_reconnect(wasHere);
        Say(CMD_S2C_GAME_ENTER, answer);
        Frame();
    }

    template <class M>
    static M MakePlayers() {
        M m;
        // Seats 0, 1 and 2 in this order, with the own player at 0.
        int pos = 0;
        for (auto* role : {kSelf, kOther, kThird}) {
            auto& player = *m.add_players();
            player.mutable_info()->set_roleid(role);
            player.mutable_info()->set_gold(1000);
            player.mutable_info()->mutable_headinfo()->set_name(role);
            player.set_pos(pos++);
        }
        return m;
    }
    template <class M>
    static void SayPlayers(eMsgId id) {
        Say(id, MakePlayers<M>());
    }
    static void SayChat(const std::string& role, const std::string& text) {
        gin::game::RoomChat chat;
        chat.set_id(role);
        chat.set_messagecontext(text);
        Say(CMD_S2C_GAME_CHAT, chat);
    }
    static void SayLeft(const char* role, int lost = 0) {
        gin::game::LeaveTable left;
        left.set_id(role);
        left.set_lost_point(lost);
        Say(CMD_S2C_GAME_RIVAL_LEAVE, left);
    }
    /// From now on the server plays for the own player, or no longer.
    static void SayAway(bool isAway) {
        gin::game::S2CChangeTrusteeShip change;
        change.set_roleid(kSelf);
        change.set_state(isAway);
        Say(CMD_S2C_GAME_CHANGE_TRUSTEESHIP, change);
    }
    template <class M>
    std::vector<M> AllAsked(eMsgId id) {
        std::vector<M> all;
        Frame();
        // The server's handler fills mAsked, so it is searched and emptied within host.Do().
        // Requests with other ids stay for later calls.
        host.Do([&] {
            std::erase_if(mAsked, [&](auto& ask) {
                if (ask.id != id) return false;
                EXPECT_TRUE(ask.Read(all.emplace_back()));
                return true;
            });
        });
        return all;
    }
    /// All that was sent until now has arrived when a greeting has.
    template <class M>
    std::vector<M> AskedSoFar(eMsgId id) {
        // Needs a table: Send() is lost without one, and the greeting would be awaited in vain.
        TableWeb::Send(CMD_C2S_GAME_CHAT, gin::common::EmptyMessage());
        NextAsked<gin::common::EmptyMessage>(CMD_C2S_GAME_CHAT);
        return AllAsked<M>(id);
    }
    template <class M>
    M NextAsked(eMsgId id) {
        std::vector<M> all;
        // Goes on until at least one has come; further ones of the same id in that batch are
        // dropped with it.
        EXPECT_TRUE(Until([&] { return !(all = AllAsked<M>(id)).empty(); })) << MsgName(id);
        return all.empty() ? M() : all[0];
    }
    /// Of these messages, what the bus carried.
    std::string Told(std::initializer_list<eMsg> ids) const {
        // With "5 1033 7 1097 " in mTold, asking for 1097 and 1033 gives "1033 1097 ": the order
        // is that of the bus.
        std::string told;
        std::istringstream all(mTold);
        for (int id; all >> id;)
            if (std::ranges::count(ids, static_cast<eMsg>(id))) told += fmt::format("{} ", id);
        return told;
    }

    struct Way {
        int quits;  ///< that the server hears
        std::function<void()> go;
    };
    /// Each way out after each moment of a round: the server hears of it once at most, and nothing stays behind.
    void TryEveryWayOut(PlayMethodType game, const std::vector<std::function<void()>>& moments,
                        const std::vector<Way>& ways, const char* view, const char* result) {
        for (size_t moment = 0; moment < moments.size(); ++moment)
            for (size_t way = 0; way < ways.size(); ++way) {
                SCOPED_TRACE(fmt::format("moment {}, way {}", moment, way));
                if (!TableWeb::IsHere()) EnterTable(game);
                // Plays the round from its start up to this moment: for moment 2 it calls 0, 1 and
                // 2.
                for (size_t i = 0; i <= moment; ++i) moments[i]();
                // Throws away earlier goodbyes, so that only those of this way count.
                AllAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
                ways[way].go();
                EXPECT_FALSE(TableWeb::IsHere());
                EXPECT_FALSE(NetMgr::Instance()->isInGame());
                EXPECT_FALSE(IsOpen(view));
                // A fifth of a second, in which a late result would show up.
                for (int i = 0; i < 4; ++i) Frame(.05);
                EXPECT_FALSE(IsOpen(result));
                // quits is read as yes or no here. NextAsked() takes the one goodbye, and the line
                // after it expects no other.
                if (ways[way].quits) NextAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT);
                EXPECT_TRUE(AllAsked<gin::game::Quit>(CMD_C2S_GAME_QUIT).empty());
            }
    }

    standin::Server table{host};
    std::vector<standin::Frame> mAsked;
    std::string mTold;
    std::function<void(eMsg)> onMsg;
};

}  // namespace cr
