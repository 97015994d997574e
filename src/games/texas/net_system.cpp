/*
 * Turns the server's messages into the state of HoldemTable() and tells the other systems what
 * changed. The handlers test whether a message fits the hand, change the data and then fire
 * events, because hearers read the data when they are called. A hand runs from Begin, which sets
 * mDealerId, to Over, which sets mServerOverData; NextHand clears the table for the following one.
 * New gold waits in mLaterGold while a result is still being shown.
 */
#include "games/texas/net_system.h"

#include <limits>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/game_texas.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/server_error.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "games/texas/entries.h"
#include "games/texas/hand_type.h"
#include "games/texas/poker_view.h"
#include "games/texas/stages.h"
#include "games/texas/table_data.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "net/net_error_code.h"
#include "net/refusals.h"
#include "table/seated_messages.h"

namespace cr {
namespace {

using enum eMsgId;

void FreshPlayer(std::string_view id = {}) {
    // Without an id, all seats are redrawn.
    Tell(eMsg::eFreshPlayer, id);
    if (const auto* table = TableMessages::GetTable(); table && table->isWatcher()) Tell(eMsg::eObserver);
}

void Play(eTexasStage stage) {
    Tell(eMsg::ePlayStage, stage);
}

}  // namespace

struct TexasNetSystem::Messages : SeatedMessages<TexasNetSystem, poker_view::kBoard> {
    static TexasPlayerData* Find(std::string_view role) { return HoldemTable().Find(role); }

    // --- Who sits here

    /// What the player has at the table, and beside it.
    struct Purse {
        // The rest starts at the largest value, so any real purse looks smaller than an empty one:
        // Open passes such a Purse, and the chips first brought to the table are announced.
        int64_t chips = 0, rest = std::numeric_limits<int64_t>::max();
    };
    static Purse GetPurse() {
        const auto* self = HoldemTable().GetSelf();
        if (!self) return {};
        // The head's gold includes the chips at the table: of 20'000 in all with 5'000 here,
        // 15'000 lie beside it.
        return {self->Info().gold(), int64_t{self->Info().headinfo().gold()} - self->Info().gold()};
    }
    /// Gold that becomes chips leaves the purse: nobody should have to guess where it went.
    static void TellFilled(const Purse& before) {
        const Purse now = GetPurse();
        const int64_t filled = now.chips - before.chips;
        // Going from 4'000 to 10'000 is told, as 6'000 is more than a tenth of 10'000; going from
        // 9'950 to 10'000 is not.
        const bool isWorthAWord = filled > now.chips / 10;  // a blind that was lost is not
        // Chips can also grow by winning, but only a refill makes the rest shrink.
        if (TexasData::IsRebuild() || !isWorthAWord || now.rest >= before.rest) return;
        TipsMessage::Open(Localization::Format("TEXAS_FILLED", Amount(filled)), 3);
    }
    static void TimeOut(T&, const S2CMsgData&) {
        if (!TexasData::IsRebuild()) TipsMessage::Open(Localization::GetStr("TIPS_PJ_004"), 5);
    }

    /// Who comes sits down without a word.
    static void RivalEnter(T& t, const Got<gin::game::RivalEnter>& m) { Sit(t, std::array{m->player()}); }

    static void RivalLeave(T&, const Got<gin::game::LeaveTable>& m) {
        auto* player = Find(m->id());
        const auto& seat = Visit::Get().GetSeat();
        if (!player) return LogError("table {}: {}, who leaves, is unknown", seat ? seat->gameid() : 0, m->id());
        if (m->id() == HoldemTable().mSelfId) return;
        // Marked as folded before the message and removed after it, so that hearers can still find
        // the player and clear the cards away.
        player->mPlayerGameState = TexasPlayerData::eGameFold;
        player->mTurnState = eTexasBet::eFold;
        Tell(eMsg::ePlayerLevelGame, m->id());
        HoldemTable().RemovePlayer(m->id());
        FreshPlayer();
    }

    static void Trusteeship(T&, const Got<gin::game::S2CChangeTrusteeShip>& m) {
        auto* player = Find(m->roleid());
        if (!player) return;
        player->mIsRobot = m->state();
        FreshPlayer(m->roleid());
    }

    // --- The hand

    /// What a lost link still says belongs to no hand here.
    static bool IsRunning() { return !HoldemTable().mDealerId.empty() && !HoldemTable().mServerOverData; }

    static void NotifyBegin(T&, const Got<gin::game::NotifyBegin>& m) {
        if (!HoldemTable().mDealerId.empty()) NextHand(m->players());  // it was never told
        auto& data = HoldemTable();
        // Numbers out of range are bent into it: a negative blind becomes 0, a countdown of 75
        // becomes 60.
        data.mOneBet = std::max(0, m->point2gold());
        data.mCountdown = std::clamp(m->countdown(), 0, 60);
        // Must be collected before Replace puts the server's list in place; whoever is here but
        // not on that list is seated again afterwards.
        const auto here = data.GetHere();
        data.Replace(m->players());
        for (auto& player : here) data.SitLate(player);
        FreshPlayer();
        TexasData::Fire(eNotifyBegin);
    }

    static void Begin(T&, const Got<gin::game::Begin>& m) {
        auto& data = HoldemTable();
        auto* self = data.GetSelf();
        if (!self || !data.mDealerId.empty()) return;  // of a link that was lost, or said twice: blinds are paid once
        data.mTurnTime = m->turn();
        // Both cards must be among the 52, or neither is taken; the hints then find no own cards
        // and show nothing.
        if (m->cards_size() >= 2 && self->IsIn() && IsTexasCard(m->cards(0)) && IsTexasCard(m->cards(1)))
            self->mTurnCards = {m->cards(0), m->cards(1)};
        // From here on IsRunning holds, and a second Begin is turned away.
        data.mDealerId = m->bankerid();
        // The server leaves the blinds to the clients. Two players: the dealer's is the big one.
        auto* small = data.GetNextValid(data.mDealerId);
        auto* big = small ? data.GetNextValid(small->RoleId()) : nullptr;
        if (small) data.Bet(*small, data.mOneBet / 2, eTexasBet::eLBlind);
        if (big) data.Bet(*big, data.mOneBet, eTexasBet::eMBlind);
        data.BeginBets();
        // If the big blind could pay only 60 of 100, the others still have to match 100. It is set
        // last, so that neither the blinds nor BeginBets decide it.
        data.mTurnMaxBet = data.mOneBet;  // also when a short stack has paid less
        Play(eTexasStage::eDealingCard);
        TexasData::Fire(eHandBegin);
    }

    static void Turn(T&, const Got<gin::game::Turn>& m) {
        // The same id again is a repeat and would restart the clock. Board clears mTurnId, so
        // whoever acted last on one street may still open the next.
        if (!IsRunning() || m->id() == HoldemTable().mTurnId) return;
        HoldemTable().mTurnId = m->id();
        HoldemTable().mHasActed = false;
        TexasData::Fire(eTurnBegin);
    }

    static void Raise(T&, const Got<gin::game::RetRaise>& m) {
        auto* player = Find(m->role());
        // WasTold uses up the turn's one act, so it is asked last: a message dropped for another
        // reason must not spend it.
        if (!player || !IsRunning() || WasTold(*player)) return;
        HoldemTable().Bet(*player, m->gold());
        // Read after Bet, which settles what kind of act the sum was.
        const bool isCheck = player->mTurnState == eTexasBet::eCheck;
        PlayTexasSound(player->mTurnState == eTexasBet::eAllIn ? eSound::eChips
                       : isCheck                               ? eSound::eTableKnocked
                                                               : eSound::eChip);
        Acted(*player);
    }

    /// Nobody acts twice in a turn.
    static bool WasTold(const TexasPlayerData& player) {
        // For the player whose turn it is, the first call returns false and sets the flag, and the
        // next returns true. For others the ids differ, the flag stays as it is and the act
        // passes.
        return player.RoleId() == HoldemTable().mTurnId && std::exchange(HoldemTable().mHasActed, true);
    }
    static void Acted(const TexasPlayerData& player) {
        FreshPlayer(player.RoleId());
        TexasData::Fire(eServerTurnBetDown);
    }

    static void Fold(TexasPlayerData* player) {
        // The own fold and those of rivals come as different messages and meet here; the state
        // itself stops a repeat.
        if (!player || !IsRunning() || player->mPlayerGameState == TexasPlayerData::eGameFold) return;
        player->mPlayerGameState = TexasPlayerData::eGameFold;
        player->mTurnState = eTexasBet::eFold;
        PlayTexasSound(eSound::eCardThrown);
        Acted(*player);
    }
    static void Refused(T&, const S2CMsgData&) { TexasData::Fire(eChoiceRefused); }
    static void OwnFold(T&, const Got<gin::game::DropCurRoundRsp>&) { Fold(HoldemTable().GetSelf()); }
    static void RivalFold(T&, const Got<gin::game::RivalDroped>& m) { Fold(Find(m->id())); }

    static void Board(T&, const Got<gin::game::DrawCard>& m) {
        if (!IsRunning()) return;
        auto& cards = HoldemTable().mCards;
        // Unknown cards, those already on the board and those beyond its size are skipped. If the
        // same flop comes twice, the second adds nothing, the sizes match, and no street ends
        // again.
        const size_t before = cards.size();
        for (CardValue card : m->cards())
            if (IsTexasCard(card) && cards.size() < poker_view::kBoard && !std::ranges::count(cards, card))
                cards.push_back(card);
        if (cards.size() == before) return;
        HoldemTable().mTurnId.clear();
        Play(eTexasStage::eShowDeskCard);
        TexasData::Fire(eBigTurnEnd);
    }

    static void Over(T&, const Got<gin::game::TexasOver>& m) {
        auto& data = HoldemTable();
        if (!IsRunning()) return;
        // Set before the events, because the heads and hints tell by it that this is the result
        // and not just another street.
        data.mServerOverData = m;
        data.mTurnId.clear();
        // The last bets go to the pot before the settlement begins to pay it out.
        TexasData::Fire(eBigTurnEnd);
        TexasData::Fire(eGameSettle);
        Play(eTexasStage::eSettlement);
    }

    /// Who left this hand and is back only watches, but what they bet in it counts.
    static void Replay(T&, const S2CMsgData& data) {
        if (!HoldemTable().mDealerId.empty()) NextHand(HoldemTable().GetHere());  // told once more: on a clean table
        struct : Now<TexasData> {
            using Now::Now;
            void EndRebuild() override {
                // The base finishes the rebuild first; the two events then let the clock and the
                // choices start from the state that was reached.
                Now::EndRebuild();
                if (HoldemTable().mServerOverData) return;  // the result is shown, and offers nothing
                TexasData::Fire(eTurnBegin);
                TexasData::Fire(eServerTurnBetDown);
            }
        } now(HoldemTable());
        if (auto* web = TableWeb::Now())
            ReBuildGameUtil::ReBuildGame(data, web->GetReplay(), "texaspoker", NormalFilter(), {&now});
    }

    // --- Money

    /// The result comes before it is seen: until then the player's gold stays as it was.
    static void GoldChange(T& t, const Got<gin::game::GoldCoinChange>& m) {
        if (m->role() != HoldemTable().mSelfId) return;
        // It carries totals and not differences, so a newer message may replace one that still
        // waits.
        t.mLaterGold = m;
        // With a result on the table but its pots not yet shown, the gold stays here until
        // eSettleDown calls TakeGold.
        if (!HoldemTable().mServerOverData || t.mArePotsShown) TakeGold(t);
    }
    static void TakeGold(T& t) {
        auto* self = HoldemTable().GetSelf();
        // Taken out in the same step, so no message is applied twice.
        const auto gold = std::exchange(t.mLaterGold, nullptr);
        if (!gold || !self) return;
        auto& info = *self->mPlayer->mutable_info();
        info.mutable_headinfo()->set_gold(gold->gold());
        // These are the chips at the table, while the line above sets the whole; GetPurse
        // subtracts one from the other.
        info.set_gold(gold->carrygold());
        FreshPlayer(self->RoleId());
    }

    static void BuyIn(T&, const Got<gin::game::S2CTexasAutoBuyGold>& m) {
        HoldemTable().mAutoBuyIn = m;
        TexasData::Fire(eAutoBuyIn);
    }

    // --- The next hand, and other ways out

    /// From here on, all is the next hand's.
    template <class List>
    static void NextHand(const List& players) {
        // The buy-in setting outlasts a hand, so it is carried over Renew. The purse is read here
        // too, because TellFilled needs the sums from before the new list of players.
        const auto buyIn = HoldemTable().mAutoBuyIn;
        const Purse purse = GetPurse();
        if (auto* web = TableWeb::Now()) web->Renew();
        HoldemTable().mAutoBuyIn = buyIn;
        HoldemTable().Replace(players);
        FreshPlayer();
        TellFilled(purse);
        if (buyIn) TexasData::Fire(eAutoBuyIn);
    }
    static void PrepareNextRound(T&, const Got<gin::game::PrepareNextRound>& m) { NextHand(m->players()); }

    static void Prompt(T& t, const S2CMsgData& data) {
        gin::common::CommonPrompt prompt;
        if (!data.Read(prompt)) return LogError("a prompt is damaged");
        const int why = prompt.promptno();
        if (why == ServerError::eTooPoor) return TableMessages::NoMoney(t, data);
        // Answered as if the server had sent the other message, so that its listener does the work
        // for both.
        if (why == ServerError::eAbsent)
            return NetMgr::Instance()->HandleMsg(S2CMsgData::Make(CMD_S2C_GAME_TRUSTEESHIP_QUIT, "", 0, 0));
        // The tip is left for the lobby to open, and has to be queued before the table is left.
        GameLobby::Instance()->AddEnterLobbyAction("gin13EnterError",
                                                   [why] { TipsMessage::Open(NetErrorCode::GetNetErrorStr(why), 5); });
        t.LeaveTable();
    }
};

void TexasNetSystem::RegistMsg() {
    using M = Messages;
    SystemBase::RegistMsg();
    auto& m = mMessages;
    M::Listen(*this, "texaspoker");
    m.On(*this, CMD_S2C_GAME_PLAY, &M::Replay);
    m.On(*this, CMD_S2C_GAME_RIVAL_ENTER, &M::RivalEnter);
    m.On(*this, CMD_S2C_GAME_RIVAL_LEAVE, &M::RivalLeave);
    m.On(*this, CMD_S2C_GAME_CHANGE_TRUSTEESHIP, &M::Trusteeship);
    m.On(*this, CMD_S2C_GAME_NOTIFY_BEGIN, &M::NotifyBegin);
    m.On(*this, CMD_S2C_GAME_BEGIN, &M::Begin);
    m.On(*this, CMD_S2C_GAME_TURN, &M::Turn);
    m.On(*this, CMD_S2C_GAME_RAISE, &M::Raise);
    m.On(*this, CMD_S2C_GAME_DROP_CUR_ROUND, &M::OwnFold);
    m.On(*this, CMD_S2C_GAME_RIVAL_DROPED, &M::RivalFold);
    // A refusal arrives under an id of its own; a raise and a fold that were refused both end in
    // eChoiceRefused.
    for (eMsgId id : {CMD_S2C_GAME_RAISE, CMD_S2C_GAME_DROP_CUR_ROUND}) m.On(*this, RefusalOf(id), &M::Refused);
    m.On(*this, CMD_S2C_GAME_DRAW_CARD, &M::Board);
    m.On(*this, CMD_S2C_GAME_OVER, &M::Over);
    m.On(*this, CMD_S2C_GAME_GOLD_COIN_CHANGE, &M::GoldChange);
    m.On(*this, CMD_S2C_GAME_TEXAS_AUTO_BUY_GOLD, &M::BuyIn);
    m.On(*this, CMD_S2C_GAME_PREPARE_NEXT_ROUND, &M::PrepareNextRound);
    m.On(*this, CMD_S2C_COMMON_PROMPT, &M::Prompt);
    m.On(*this, CMD_S2C_GAME_TIMEOUT, &M::TimeOut);
    HoldemTable().On(eSettleDown, [self = Ref(this)] {
        if (!self) return;
        // From now on gold is taken as it comes, and what has waited is applied at once.
        self->mArePotsShown = true;
        M::TakeGold(*self);
    });
}

void TexasNetSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mMessages.End();
}

// --- What the shared messages ask for

/// Who comes back finds the chips as they were.
void TexasNetSystem::Open() {
    if (!TableWeb::Now()->IsBack()) Messages::TellFilled({});
}

std::string TexasNetSystem::GetPlayerName(std::string_view roleId) const {
    return Messages::GetName(*this, roleId);
}

bool TexasNetSystem::isWatcher() const {
    return mData.IsWatcher();
}

bool TexasNetSystem::IsFull() const {
    return HoldemTable().IsFull();
}

int64_t TexasNetSystem::GetSpareGold() const {
    return HoldemTable().GetRest();
}

/// There is gold left that the player didn't want to bring here.
std::string_view TexasNetSystem::GetWhyPoor() const {
    const auto& buyIn = HoldemTable().mAutoBuyIn;
    // Without a setting, or with one whose changedstate is on, there is no special reason to give.
    if (!buyIn || buyIn->changedstate()) return {};
    // With a minimum of 1'000, a rest of 5'000 gives this text; a rest of 400 gives none, as the
    // gold itself is too little.
    return HoldemTable().GetRest() >= buyIn->minbetchip() ? "TEXAS_NO_CHIPS" : "";
}

/// Who is led out, whatever the reason, has his seat until he says goodbye.
void TexasNetSystem::LeaveTable() {
    TableWeb::Leave(true);
}

void TexasNetSystem::TakeOtherTable(const gin::game::SwitchTableRsp& table) {
    // Another table is taken like a next hand: cards, bets and dealer of the old one go, the
    // buy-in setting stays, and the players come from the answer.
    Messages::NextHand(table.game_data().players());
}

}  // namespace cr
