/*
 * Replays a recorded round by handing its stored messages, one after another, to the handler of
 * NetMgr. ReBuildGame decodes the record, holds live messages back through Replay, and lets a
 * filter drop and rewrite items first. NormalFilter serves a player; WatcherFilter runs the filter
 * it was given and then also takes out what belonged to an earlier seat of the same player. The
 * filters depend on the items being in the order in which they were recorded.
 */
#include "table/rebuild.h"

#include <algorithm>

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "core/msg_mgr.h"
#include "core/system_setting.h"
#include "engine/log.h"
#include "lobby/role_info.h"
#include "lobby/visit.h"
#include "net/net_mgr.h"

namespace cr {
namespace {

using enum eMsgId;

eMsgId IdOf(const gin::game::GamePlayItem& item) {
    return static_cast<eMsgId>(item.pack().cmd());
}

template <size_t N>
void Drop(GamePlayItems& items, const eMsgId (&ids)[N]) {
    std::erase_if(items, [&](auto& item) { return std::ranges::count(ids, IdOf(item)) > 0; });
}

// A damaged body does not stop the replay: it is logged, and the caller goes on with whatever was
// decoded, which may be an empty message.
template <class M>
M Read(const gin::game::GamePlayItem& item) {
    M message;
    if (!Decode(item.pack().msg(), message)) LogError("a recorded {} is damaged", MsgName(IdOf(item)));
    return message;
}

bool IsOwnLeave(const gin::game::GamePlayItem& item) {
    const eMsgId id = IdOf(item);
    return (id == CMD_S2C_GAME_RIVAL_LEAVE || id == CMD_S2C_GAME_RIVAL_KICK) &&
           RoleInfo::Instance()->isSelfId(Read<gin::game::LeaveTable>(item).id());
}

bool IsOwnComing(const gin::game::GamePlayItem& item) {
    return IdOf(item) == CMD_S2C_GAME_RIVAL_ENTER &&
           RoleInfo::Instance()->isSelfId(Read<gin::game::RivalEnter>(item).player().info().roleid());
}

/// What others were told goes. Who comes or goes between the announcement and the deal is told of by itself: the list
/// becomes that of the deal.
void TakeOwn(GamePlayItems& items) {
    std::erase_if(items,
                  [](auto& item) { return item.role_id() != "-1" && !RoleInfo::Instance()->isSelfId(item.role_id()); });
    const auto deal = std::ranges::find_if(items, [](auto& item) {
        return IdOf(item) == CMD_S2C_GAME_BEGIN || IdOf(item) == CMD_S2C_GAME_BEGIN_TEENPATTI;
    });
    // Searches backwards from the deal for the nearest announcement, so those of earlier rounds
    // are left alone. Without a deal the search starts at the end of the list.
    const auto last = std::find_if(std::make_reverse_iterator(deal), items.rend(),
                                   [](auto& item) { return IdOf(item) == CMD_S2C_GAME_NOTIFY_BEGIN; });
    if (last == items.rend()) return;
    const auto notice = last.base() - 1;
    auto begin = Read<gin::game::NotifyBegin>(*notice);
    auto& players = *begin.mutable_players();
    auto remove = [&](const std::string& role) {
        players.erase(
            std::remove_if(players.begin(), players.end(), [&](auto& p) { return p.info().roleid() == role; }),
            players.end());
    };
    // The test also edits the list of players, item by item. If A and B were announced, then A
    // leaves and C enters, the list ends as B and C, and both items are dropped.
    const auto rest = std::remove_if(last.base(), deal, [&](auto& item) {
        if (IdOf(item) == CMD_S2C_GAME_RIVAL_LEAVE) return remove(Read<gin::game::LeaveTable>(item).id()), true;
        if (IdOf(item) != CMD_S2C_GAME_RIVAL_ENTER) return false;
        const auto comes = Read<gin::game::RivalEnter>(item);
        // Removed before being added, so that someone already listed appears once, with the newer
        // data.
        remove(comes.player().info().roleid());
        *players.Add() = comes.player();
        return true;
    });
    items.erase(rest, deal);
    notice->mutable_pack()->set_msg(*Encode(begin));
}

/// Takes the own player from the list, whom the answer to who enters knows better; false: had no seat in this round.
bool TableHasMeBefore(GamePlayItems& items) {
    const auto notice = std::ranges::find(items, CMD_S2C_GAME_NOTIFY_BEGIN, IdOf);
    if (notice == items.end()) return false;
    auto begin = Read<gin::game::NotifyBegin>(*notice);
    auto* players = begin.mutable_players();
    const auto self =
        std::ranges::find_if(*players, [](auto& p) { return RoleInfo::Instance()->isSelfId(p.info().roleid()); });
    if (self == players->end()) return false;
    players->erase(self);
    // The pack holds encoded bytes, and begin is a decoded copy: without this step the change
    // would be lost.
    notice->mutable_pack()->set_msg(*Encode(begin));
    return true;
}

/// Of before. What the player paid, and how they went out, is part of the round.
bool IsOwnHand(const gin::game::GamePlayItem& item) {
    const std::string self = RoleInfo::Instance()->mSelfId();
    switch (IdOf(item)) {
        case CMD_S2C_GMAE_IS_WATCH:
            return Read<gin::game::RetWatchPocker>(item).role() == self;
        case CMD_S2C_GAME_GET_POKER:
            return Read<gin::game::RetPoker>(item).role() == self;
        case CMD_S2C_GAME_GOLD_COIN_CHANGE:
            return Read<gin::game::GoldCoinChange>(item).role() == self;
        default:
            return false;
    }
}

/// Live messages wait, the game neither sends nor is heard.
class Replay {
public:
    Replay(std::string_view name, ReplayState& state)
        : mStop(NetMgr::Instance()->StopHandleMsg(std::string(name) + "断线重连")), mState(state) {
        SystemSetting::Instance()->MuteSound(true);
        mState = {true, true};
    }
    // The state is reset and the sound is back before live messages resume, so none of them is
    // handled as part of the replay.
    ~Replay() {
        mState = {};
        SystemSetting::Instance()->MuteSound(false);
        NetMgr::Instance()->ResumeHandleMsg(mStop);
    }
    // A copy would resume the messages a second time when it is destroyed.
    Replay(const Replay&) = delete;

private:
    const uint64_t mStop;
    ReplayState& mState;
};

/// Whatever fails there, the replay comes to its end.
template <class F>
void Guarded(F step) {
    try {
        step();
    } catch (const std::exception& e) {
        WriteLog(eLogLevel::eException, fmt::format("the replay failed: {}", e.what()));
    }
}

}  // namespace

GamePlayItems NormalFilter::FilterItems(GamePlayItems items) const {
    TakeOwn(items);
    // Cuts away what came before the last kick. With ten items and the last kick at index 6, items
    // 0 to 5 go and the kick itself becomes the first; if it was the player's own, IsOwnLeave
    // removes it below.
    const auto kick =
        std::find_if(items.rbegin(), items.rend(), [](auto& item) { return IdOf(item) == CMD_S2C_GAME_RIVAL_KICK; });
    if (kick != items.rend()) items.erase(items.begin(), kick.base() - 1);
    static constexpr eMsgId kOnce[] = {
        CMD_S2C_GAME_ENTER,
        CMD_S2C_GAME_PLAY,
        CMD_S2C_GAME_UPLOAD_CARD,
        CMD_S2C_GAME_PRE_ROUND_HISTORY,
        CMD_S2C_ROLE_RET_ROLE_EMOJI_INFO,
        CMD_S2C_GAME_CHAT,
        CMD_S2C_GAME_DYNAMIC_CHAT,
    };
    Drop(items, kOnce);
    std::erase_if(items, IsOwnLeave);   // the player is back
    std::erase_if(items, IsOwnComing);  // and not with the seat and the money of then
    return items;
}

GamePlayItems WatcherFilter::FilterItems(GamePlayItems items) const {
    TakeOwn(items);
    // Asked before the inner filter runs, because that one may cut the announcement away together
    // with all that precedes a kick.
    const bool wasHere = TableHasMeBefore(items);
    items = mDecord_.FilterItems(std::move(items));
    if (!wasHere) return items;
    std::erase_if(items, IsOwnHand);
    static constexpr eMsgId kPlayers[] = {
        CMD_S2C_GAME_PICK,
        CMD_S2C_GAME_DROP_CUR_ROUND,
        CMD_S2C_GAME_SWITCH_TABLE,
        CMD_S2C_GAME_MING_CARD_POCKER,
    };
    Drop(items, kPlayers);
    // The deal itself stays in the replay, since the watcher still has to see the round begin;
    // just the cards dealt to the earlier seat are emptied.
    for (auto& item : items) {
        if (IdOf(item) != CMD_S2C_GAME_BEGIN) continue;
        auto begin = Read<gin::game::Begin>(item);
        begin.clear_cards();
        item.mutable_pack()->set_msg(*Encode(begin));
    }
    return items;
}

void ReBuildGameUtil::ReBuildGame(const S2CMsgData& data, ReplayState& state, std::string_view name,
                                  const IRebuildFilter& filter, const std::vector<IRebuildFunction*>& functions) {
    gin::game::GamePlay play;
    // Leaves before Replay exists, so a damaged record neither stops live messages nor calls
    // BeginRebuild or EndRebuild.
    if (!data.Read(play)) return LogError("the recorded round is damaged");
    Visit::Get().mHasHeard = true;

    // Lives to the end of the function, so live messages wait until the end steps have run too.
    const Replay replay(name, state);
    Guarded([&] {
        for (auto* f : functions) f->BeginRebuild();
        Tell(eMsg::eRebuildGameBegin);
        for (auto& item : filter.FilterItems({play.list().begin(), play.list().end()})) {
            // The state belongs to the caller, so the replay can be ended from outside: once
            // mIsRebuild is cleared, the remaining items are skipped.
            if (!state.mIsRebuild) break;
            if (item.pack().code()) continue;  // what was refused has changed nothing, and was said in its time
            LogWarning(".....{}", MsgName(IdOf(item)));
            NetMgr::Instance()->HandleMsg(
                S2CMsgData::Make(IdOf(item), item.pack().msg(), 0, static_cast<uint16_t>(item.pack().code())));
        }
    });
    // Guarded apart from the replay, so that an exception there does not keep the end steps from
    // running.
    Guarded([&] {
        for (auto* f : functions) f->EndRebuild();
        Tell(eMsg::eRebuildGameEnd);
    });
}

void ReBuildGameUtil::ReBuildGame(const S2CMsgData& data, ReplayState& state, std::string_view name, bool isWatcher,
                                  const std::vector<IRebuildFunction*>& functions) {
    // Declared before the watcher filter and so destroyed after it, as that one calls it while
    // filtering.
    const NormalFilter normal;
    const WatcherFilter watcher(normal);
    ReBuildGame(data, state, name, isWatcher ? static_cast<const IRebuildFilter&>(watcher) : normal, functions);
}

}  // namespace cr
