#pragma once
#include "core/xlua_mgr.h"
#include "engine/robot.h"
#include "standin/replay.h"
#include "table/play_rig.h"
#include "table/table_web.h"

namespace cr {

/// A player of a game whose record is a Data, and whose link a TableWeb.
template <class Data>
class RecordRig : public TableRig {
protected:
    RecordRig(void (*registGame)(), const char* view, PlayMethodType game) : TableRig(registGame, view), mGame(game) {
        XLuaMgr::Instance()->LoadLua();
        SetGold();
    }
    static Data& Table() { return *Data::Get(); }

    bool IsAtTable() const override { return TableWeb::IsHere(); }
    void Enter(PlayMethodType game) {
        AskForSeat(mGame = game);
        ASSERT_TRUE(Until([&] { return IsAtTable() && Table().GetSelf(); }, .01));
    }
    void EnterAgain() override { Enter(mGame); }
    void Quit() override { TableWeb::Leave(true); }
    void QuitAndBeForgotten() {
        Quit();
        EXPECT_FALSE(GameLobby::InGame());
        EXPECT_TRUE(Passes([&] { return !GetTruth().table; })) << "the server was told";
    }

    // --- What the server said is told again up to every message: the table must stand as it stood then

    struct Look {
        const char *view, *moving;  ///< moving: a part that is there for a moment only
        double rest;                ///< seconds until nothing else moves
    };
    using Players = gin::game::EnterGameRsp;

    /// play: a step of the player, while rounds are heard. getPlayers: as they are told to who comes back; none: as
    /// they sat before the round.
    template <class Web, class Entry>
    void CompareReplays(const Look& look, size_t rounds, const std::function<void()>& play,
                        const std::function<Players()>& getPlayers = {}) {
        std::vector<std::vector<S2CMsgData>> heard(1);
        NetMgr::Instance()->GetGameWeb()->mGetMsgHook = [&](const S2CMsgData& data) {
            constexpr eMsgId kOthers[] = {CMD_S2C_GAME_KEEPALIVE, CMD_S2C_GAME_SWITCH_TABLE, CMD_S2C_GAME_PLAY};
            if (data.errorCode || std::ranges::count(kOthers, data.ms)) return;
            if (data.ms == CMD_S2C_GAME_PREPARE_NEXT_ROUND) heard.emplace_back();
            heard.back().push_back(data);
        };
        ASSERT_TRUE(Passes([&] {
            play();
            return heard.size() > rounds + 1;
        }));
        Quit();
        heard.pop_back();
        heard.erase(heard.begin());
        for (auto& round : heard) {
            gin::game::PrepareNextRound next;
            ASSERT_TRUE(round.front().Read(next));
            round.erase(round.begin());
            Players players;
            *players.mutable_players() = next.players();
            CompareReplay<Web, Entry>(look, round, players, getPlayers);
            if (HasFatalFailure()) return;
        }
    }

    PlayMethodType mGame;
    int mReplays = 0;  ///< that were compared

private:
    template <class Web, class Entry>
    void CompareReplay(const Look& look, const std::vector<S2CMsgData>& round, const Players& first,
                       const std::function<Players()>& getPlayers) {
        auto begin = [&](const Players& players) {
            EnterGameConfigData::Get()->mConnection = std::make_shared<Web>();  // leads nowhere
            Entry().EnterGame();
            NetMgr::Instance()->HandleMsg(S2CMsgData::Make(CMD_S2C_GAME_ENTER, *Encode(players)));
        };
        auto hear = [&](const S2CMsgData& data) {
            NetMgr::Instance()->HandleMsg(data);
            EXPECT_FALSE(TableWeb::IsRebuild());
            for (double t = 0; t < look.rest; t += 0.25) Frame(0.25);
            return GetPicture(look);
        };
        struct Moment {
            std::string picture;
            Players players;
        };
        std::vector<Moment> live;
        begin(first);
        for (auto& data : round) {
            const std::string picture = hear(data);
            live.push_back({picture, getPlayers ? getPlayers() : first});
        }
        standin::Replay replay;
        for (size_t i = 0; i < round.size(); ++i) {
            replay.Keep(round[i].ms, std::string(round[i].Bytes()), standin::Replay::All());
            begin(live[i].players);
            const std::string picture = hear(S2CMsgData::Make(CMD_S2C_GAME_PLAY, *Encode(replay.Tell(0, Role(), 1))));
            ASSERT_EQ(picture, live[i].picture)
                << "after " << i + 1 << " of " << round.size() << ": " << MsgName(round[i].ms);
            ++mReplays;
        }
    }
    /// All that the players see of the table.
    std::string GetPicture(const Look& look) {
        std::istringstream tree(Robot(*engine).Do(std::string("tree ") + look.view));
        std::string picture;
        for (std::string line; std::getline(tree, line);)
            if (line.find(look.moving) == line.npos && line.find("(hidden)") == line.npos) picture += line + "\n";
        return picture;
    }
};

}  // namespace cr
