#pragma once
// For the one file in which a game hears its server: it brings the contracts along.
#include <algorithm>
#include <array>
#include <vector>

#include "cards/card_value.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/msg_mgr.h"
#include "lobby/role_info.h"
#include "table/table_messages.h"
#include "table/table_web.h"

namespace cr {

/// The road to a seat, and what else games say and hear alike whose record keeps its Seats. Net: the system that hears
/// the server, with mMessages, its record as mData, and Open(), called when the player has a seat there. MostCards: of
/// the game's packs.
template <class Net, int MostCards>
struct SeatedMessages {
    using T = Net;
    template <class M>
    using Got = std::shared_ptr<M>;

    /// name: as the replay knows the game. The game adds its own words afterwards.
    static void Listen(T& t, const std::string& name) {
        t.mMessages.AddShared(t, name);
        t.mMessages.mIsLogged = true;
        t.mMessages.On(t, eMsgId::CMD_S2C_GAME_ENTER, &Enter);
        t.mMessages.On(t, eMsgId::CMD_S2C_GAME_RIVAL_ENTER, &RivalEnter);
        t.mMessages.Add(eMsgId::CMD_S2C_GAME_PLAY, [&t, name](const S2CMsgData& data) {
            Now now(t.mData);
            if (auto* web = TableWeb::Now())
                ReBuildGameUtil::ReBuildGame(data, web->GetReplay(), name, t.isWatcher(), {&now});
        });
    }

    static bool IsSelf(const std::string& role) { return RoleInfo::Instance()->isSelfId(role); }

    template <class List>
    static std::vector<CardValue> Cards(const List& list) {
        if (list.size() > MostCards) LogError("a message has {} cards", list.size());
        return {list.begin(), list.begin() + std::min<int>(list.size(), MostCards)};
    }

    static std::string GetName(const T& t, std::string_view role) {
        const auto* player = t.mData.Find(role);
        return player ? player->Info().headinfo().name() : std::string();
    }

    template <class List>
    static void Sit(T& t, const List& players) {
        t.mData.Sit(players);
        Tell(eMsg::eFreshPlayer);
    }

    static void Enter(T& t, const S2CMsgData& message) {
        gin::game::EnterGameRsp answer;
        if (!TableMessages::ReadEnter(message, answer)) return;
        if (std::ranges::none_of(answer.players(), [](auto& player) { return IsSelf(player.info().roleid()); }))
            return LogError("the table has no seat for the player");
        t.mData.RstData();
        t.mData.Sit(answer.players());
        t.Open();
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eGameEnter);
        if (t.mData.IsWatcher()) Tell(eMsg::eObserver);
    }

    /// A lost round is told with everybody as they stood at its deal. What they are now is known before, and set after
    /// it; what hangs on that is drawn anew.
    template <class Table>
    struct Now : IRebuildFunction {
        explicit Now(Table& table) : mTable(table) {
            for (auto& player : table.mPlayers) mPlayers.push_back(*player.mPlayer);
        }
        void BeginRebuild() override {}
        void EndRebuild() override {
            for (auto& now : mPlayers) {
                const auto player = std::ranges::find(mTable.mPlayers, now.info().roleid(), &SeatedPlayer::RoleId);
                if (player == mTable.mPlayers.end()) continue;
                now.set_pos(player->mPlayer->pos());  // the cards lie where they were dealt
                player->TakeNow(now);
            }
            Tell(eMsg::eFreshPlayer);
        }

    private:
        Table& mTable;
        std::vector<gin::game::GamePlayer> mPlayers;
    };

    static void RivalEnter(T& t, const Got<gin::game::RivalEnter>& m) {
        const bool isNew = !t.mData.Find(m->player().info().roleid());
        Sit(t, std::array{m->player()});
        if (isNew && !t.mData.IsRebuild()) TableMessages::SendPlayerEnter(m->player());
    }

    static void Gold(T& t, const Got<gin::game::GoldCoinChange>& m) {
        auto* player = t.mData.Find(m->role());
        if (!player) return;
        player->mPlayer->mutable_info()->set_gold(m->gold());
        Tell(eMsg::eFreshPlayer);
    }

    /// What other systems want the server to hear.
    static void PassOn(eMsg id, const Extra& extra) {
        if (id == eMsg::eGameChat)
            if (const auto* chat = Read<eMsg::eGameChat>(extra)) TableWeb::Send(eMsgId::CMD_C2S_GAME_CHAT, *chat);
        if (id == eMsg::eGameNetMsgSend)
            if (const auto* ask = Read<eMsg::eGameNetMsgSend>(extra)) TableWeb::Send(ask->id, ask->obj);
    }
};

}  // namespace cr
