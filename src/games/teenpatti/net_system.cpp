/*
 * Stands between the server and the table. Server messages are written into the shared record and
 * then told on the bus, where heads, cards and stages pick them up; since listeners read the
 * record, the writing has to come before the telling. The other way round, HandleMsgSub turns the
 * player's requests into net messages. Bets, packs and shows pass through Choose, which marks the
 * turn as used with mIsInThanCard until a new turn, the end of the round or ChooseAnew clears it.
 * RegistMsg sets up the handlers, and UnRegistMsg ends them together with the pending timer.
 */
#include "games/teenpatti/net_system.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "engine/engine.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/stages.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "net/paid_requests.h"
#include "net/refusals.h"
#include "table/seated_messages.h"
#include "table/waiting_words.h"

namespace cr {
namespace {

using enum eMsgId;

// eGameChat has no case of its own in HandleMsgSub; it is handled by PassOn, which gets every
// request.
constexpr eMsg kRequests[] = {eMsg::eTP1SeeCard, eMsg::eTP1DiscardPack,   eMsg::eTPThanCardClick, eMsg::eTP1MakeBet,
                              eMsg::eGameChat,   eMsg::eTPAffirmThanCard, eMsg::eSwitchTable};

void Fresh(eTeenPattiUI part) {
    Tell(eMsg::eFreshUI, part);
}
void Play(eTeenPattiStage stage) {
    Tell(eMsg::ePlayStage, stage);
}

}  // namespace

// The handlers for server messages. They are static and take the system as T&, so what must
// outlast a message is kept in t.mData or t.mAnswer.
struct TeenPattiNetSystem::Messages : SeatedMessages<TeenPattiNetSystem, kPattiCards> {
    /// None for who sits not here: what is said of them changes nothing.
    static TeenPattiPlayerData* Find(T& t, std::string_view role) {
        auto* player = t.mData.Find(role);
        // During a rebuild an unknown role is passed over without a log entry. Callers get null
        // either way.
        if (!player && !t.mData.IsRebuild()) LogError("服务器数据异常-0");
        return player;
    }

    // --- Who sits here

    static void NotifyBegin(T& t, const Got<gin::game::NotifyBegin>& m) {
        auto& data = t.mData;
        data.Sit(m->players());
        Tell(eMsg::eFreshPlayer);
        // The message may arrive before the view exists; the seats are recorded all the same.
        if (data.mView) WaitingWords::BeginSoon(data.mView->mBanner.GetWords());
    }

    /// Who comes sits down without a word.
    static void RivalEnter(T& t, const Got<gin::game::RivalEnter>& m) { Sit(t, std::array{m->player()}); }

    // The cards and the marks of the seat are dealt with while the record still knows the player,
    // because the listeners need the id to find the seat. Only then is the player removed and the
    // heads redrawn. The own id is ignored here.
    static void RivalLeave(T& t, const Got<gin::game::LeaveTable>& m) {
        auto& data = t.mData;
        if (!data.Find(m->id()) || IsSelf(m->id())) return;
        data.mUiData.mWillFreshData.push_back(m->id());
        Fresh(eFreshSingleCardsGrp);
        Tell(eMsg::ePlayerLevelGame, m->id());
        data.RemovePlayer(m->id());
        data.mUiData.Forget(m->id());
        Tell(eMsg::eFreshPlayer);
    }

    static void GoldChange(T& t, const Got<gin::game::GoldCoinChange>& m) {
        auto& data = t.mData;
        auto* player = data.Find(m->role());
        if (!player) return;
        auto& info = *player->mPlayer->mutable_info();
        // The message brings the new balance, not the difference, so this has to run before the
        // balance is overwritten below. A winner who had 12,000 and is now told 13,500 has won
        // 1,500. Later changes leave that sum alone, because mWon is no longer zero.
        if (data.mIsGameEnd && !data.mWon && m->role() == data.mWinnerId) data.mWon = m->gold() - data.GetMoney(info);
        data.mIsGemTable ? info.set_gem(m->gold()) : info.set_gold(m->gold());
        if (!data.mIsSettleStage || data.mIsPaid) Tell(eMsg::eFreshPlayer);  // else when the pot has reached the winner
    }

    // --- The round

    /// Play begins with whatever comes first after the deal.
    static void BeginPlay(const T& t) {
        // Both Turn and Seen call this, since either may come first; the flag keeps the stage from
        // being played twice.
        if (!t.mData.mIsPlayStage) Play(eTeenPattiStage::ePlay);
    }

    static void Begin(T& t, const Got<gin::game::GemeBegin>& m) {
        auto& data = t.mData;
        if (!data.GetSelf()) return;  // of a link that was lost
        // The whole message is kept, as the heads later read the banker and the length of a turn
        // from it.
        data.mGameBeginData = m;
        data.TurnRoleId.clear();
        data.mTableBets = m->prizepool();
        data.mBasicBets = m->basic();
        data.mIsMarchGame = !t.isWatcher();
        // Assigned, not added, so nothing of an earlier round is left. With a basic bet of 100 and
        // a raise of 200 later, Pay brings the sum to 300. A watcher pays nothing.
        if (data.mIsMarchGame) data.GetSelf()->mPaid = m->basic();
        for (auto* player : data.GetTabelPosList()) data.mUiData.mHandCardsStateData.push_back(player->RoleId());
        Play(eTeenPattiStage::eRoundBegin);
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eGameBegin);
    }

    static void Turn(T& t, const Got<gin::game::RoundTeenPatti>& m) {
        auto& data = t.mData;
        // End has cleared the turn, and a late message must not set it again.
        if (data.mIsGameEnd) return;
        data.TurnRoleId = m->role();
        data.mIsInThanCard = data.mIsSelThanCard = false;
        data.ThinkFreshId.clear();
        // Otherwise the timer of the last choice could run out in this turn and open the buttons
        // again after the player has already chosen.
        t.mAnswer.Kill();
        // Comes after the clearing above, so even a turn of an unknown role ends the old one.
        if (!Find(t, m->role())) return;
        if (data.IsMyTurn()) PlaySound(eSound::eMyTurn);
        BeginPlay(t);
        Tell(eMsg::eFreshTurn);
    }

    static void Seen(T& t, const Got<gin::game::RetWatchPocker>& m) {
        auto* player = Find(t, m->role());
        if (!player) return;
        BeginPlay(t);
        // Only a blind player becomes a seeing one. Whoever has packed stays packed, even if this
        // message comes late.
        if (player->mType == PlayerGameType::Dark) player->mType = PlayerGameType::Know;
        t.mData.mUiData.mHandCardsStateData.push_back(m->role());
        if (IsSelf(m->role())) Tell(eMsg::eTP2SeeCard);
        Fresh(eHandCards);
    }

    static void OwnCards(T& t, const Got<gin::game::RetMingCard>& m) {
        auto& data = t.mData;
        auto* self = data.GetSelf();
        if (!self) return;
        self->SetCards(Cards(m->pocker()), m->cardtype());
        // False keeps the hand open once it has been turned; Hand below works out the same flag
        // for compared cards.
        data.mUiData.mHandCardsAniData[self->RoleId()] = false;
        Fresh(eHandCardsAni);
        Tell(eMsg::eTP2SeeCard);
    }

    // Books a payment for both bets and shows. The payer's sum grows by the amount, while the pot
    // is given as a total. For an unknown role the pot is still brought up to date.
    static void Pay(T& t, const std::string& role, int64_t paid, bool hasSeen, int64_t pot) {
        if (auto* player = Find(t, role)) player->mPaid += paid;
        t.mData.SetPaid(paid, hasSeen, pot);
        Tell(eMsg::eTP2MakeBet);
        // The desk's sums are not refreshed here. The refresh travels with the entry, to be called
        // by whoever plays it.
        t.mData.mUiData.mAddBetsInfos.push_back({role, paid, [] { Fresh(eDeskBets); }});
        Fresh(eAddBets);
    }

    static void Raise(T& t, const Got<gin::game::RetRaise>& m) {
        constexpr int kNoBet = 2;
        // Asked before the lookup: for the own player this answer means that no bet was made, so
        // the choice is opened again. For others it is ignored.
        if (m->types() == kNoBet && IsSelf(m->role())) return t.ChooseAnew();
        if (m->types() == kNoBet || !Find(t, m->role())) return;
        Pay(t, m->role(), m->gold(), m->mingbrand(), m->prizepool());
    }

    // Shared by those who pack and those who lose a show, so both look alike from here on. The
    // heads take their dark state from mIsPack.
    static void SetPacked(T& t, TeenPattiPlayerData& player) {
        player.mType = PlayerGameType::Pack;
        player.mIsPack = true;
        t.mData.mUiData.mHandCardsStateData.push_back(player.RoleId());
        Fresh(eHandCards);
        Tell(eMsg::eTP2DiscardPack);
    }

    static void Pack(T& t, const Got<gin::game::DropCardTeenPatti>& m) {
        if (auto* player = Find(t, m->role())) SetPacked(t, *player);
    }

    // Opens the choice at once, without waiting for the timer that Choose has set.
    static void Refused(T& t, const S2CMsgData&) { t.ChooseAnew(); }

    // --- Show and side show

    static void Launched(T& t, const Got<gin::game::RatioCardInfo>& m) {
        if (!Find(t, m->roleid())) return;
        auto& data = t.mData;
        data.mUiData.mThanCardBrandData = {m->roleid(), m->otherrole()};
        // Has to be set before the refresh below, as the heads find the player who is asked
        // through it.
        data.ThinkFreshId = m->otherrole();
        if (IsSelf(m->roleid())) {  // who comes back still waits
            data.mIsInThanCard = true;
            Tell(eMsg::eTPClickThanCardAffirm);
        }
        Fresh(eThanCardBrand);
    }

    static void Asked(T& t, const Got<gin::game::AskName>& m) {
        t.mData.mAskerId = m->role_id();
        // Stays set until the player answers, the server reports an answer for them, a new turn
        // begins or the round ends.
        t.mData.mIsSelThanCard = true;
        Tell(eMsg::eTPSetYouThanCard);
    }

    static void Answered(T& t, const Got<gin::game::OthervalAttitude>& m) {
        if (!Find(t, m->othervalid())) return;
        auto& data = t.mData;
        data.DecisionsFreshId = m->othervalid();
        data.ThinkFreshId.clear();
        if (IsSelf(m->othervalid())) {  // in time or not
            data.mIsSelThanCard = false;
            Tell(eMsg::eTPRefOpBtnState);
        }
        // The two result types are borrowed for yes and no: the heads only test for LastWin.
        Tell(eMsg::eFreshHeadThanDecisions,
             m->agreestat() ? ResuitFreshType::LastWin : ResuitFreshType::ThanCardDefeated);
    }

    static void Hand(T& t, const Got<gin::game::RetPoker>& m) {
        auto* player = Find(t, m->role());
        if (!player) return;
        t.mData.mIsEndShowCard = false;
        player->SetCards(Cards(m->poker()), m->cardtype());
        t.mData.mUiData.mInLight.push_back(m->role());
        // Whoever knows these cards keeps seeing them, and the last two hands stay open until the result.
        const bool isLast = t.mData.GetSurvivePlayers().size() == 2;
        // With three still in, a rival's hand gives true and is closed again, while the own hand
        // gives false if it was already seen. With two left it is false for both.
        t.mData.mUiData.mHandCardsAniData[m->role()] =
            !isLast && !(IsSelf(m->role()) && player->mType == PlayerGameType::Know);
        Fresh(eHandCardsAni);
    }

    // Takes the raw message, unlike most handlers, because a refusal arrives here as an error code
    // instead of a result.
    static void Compared(T& t, const S2CMsgData& message) {
        auto& data = t.mData;
        if (message.errorCode) {  // the player may choose again
            GlobalGameUtil::ShowCommonError(static_cast<int>(message.ms), message.errorCode);
            return t.ChooseAnew();
        }
        gin::game::RetRatioCard m;
        if (!message.Read(m)) return LogError("the result of a show is damaged");
        if (!Find(t, m.ratiorole())) return;
        // If A asked B and B wins, A is the loser; if A wins, it is B.
        const std::string& loser = m.winer() == m.otherrole() ? m.ratiorole() : m.otherrole();
        data.mLoseId = data.ResuitFreshId = loser;
        data.mWinnerId = m.winer();
        // Counted before SetPacked below marks the loser as packed.
        if (data.GetSurvivePlayers().size() >= 2) {
            data.mUiData.ThanCardObjDate = {m.otherrole(), m.ratiorole()};
            Fresh(ThanCardFollow);
        }
        Tell(eMsg::eFreshHeadResult, ResuitFreshType::ThanCardDefeated);
        // Looks in the record directly, so a loser who is no longer there is skipped without a log
        // entry.
        if (auto* player = data.Find(loser)) SetPacked(t, *player);
        // With 1,000 on the table, a result that says 1,400 brings a payment not yet booked. One
        // that says 1,000 was booked before, and Pay would count it twice.
        if (m.prizepool() != data.mTableBets)  // else it was told when they asked
            Pay(t, m.ratiorole(), m.money(), m.mingbrand(), m.prizepool());
    }

    // --- The end

    static void End(T& t, const Got<gin::game::AllRolePockers>& m) {
        auto& data = t.mData;
        if (!data.GetSelf()) return;
        // ResuitFreshId is set as well, because the heads look there for the seat that gets the
        // win mark.
        data.mWinnerId = data.ResuitFreshId = m->winer();
        data.mIsForceSettle = m->force();
        // From here on a late Turn is ignored, and the winner's next change of balance counts as
        // the gain.
        data.mIsGameEnd = data.mIsEndShowCard = true;
        data.mIsMarchGame = data.mIsInThanCard = data.mIsSelThanCard = false;
        data.TurnRoleId.clear();
        for (auto& hand : m->packers()) {
            auto* player = data.Find(hand.role());
            if (!player) continue;
            player->SetCards(Cards(hand.cards()), hand.cardtype());
            // The cards were stored above; what is skipped is only the change of type and turning
            // the hand once more.
            if (IsSelf(hand.role()) && player->mType == PlayerGameType::Know) continue;  // they lie open
            player->mType = PlayerGameType::End;
            data.mUiData.mHandCardsStateData.push_back(hand.role());
            data.mUiData.mHandCardsAniData[hand.role()] = false;
        }
        // Told before the stage is played, so clocks and thoughts have stopped when the settlement
        // begins.
        Tell(eMsg::eTPSingleGameEnd);
        Play(eTeenPattiStage::eSettlement);
    }

    static void NextRound(T&, const Got<gin::game::PrepareNextRound>& m) { Renew(m->players()); }
    /// From here on, all is the next round's: its record, and its systems.
    template <class List>
    static void Renew(const List& players) {
        // Renewed before anything is written. The record is then fetched through PattiTable() at
        // each step instead of being passed in, so no reference from before the renewal is used.
        if (auto* web = TableWeb::Now()) web->Renew();
        PattiTable().RstData();
        PattiTable().Sit(players);
        Tell(eMsg::eFreshPlayer);
        Tell(eMsg::eTPRefOpBtnState);
    }

    // --- Turns that were missed, and tables that are no more

    static void TimeOut(T& t, const Got<gin::game::RoundTimeOutRsp>& m) {
        constexpr int kLast = 3;
        // Missed turns reported while the table is being restored are past, so neither the tip nor
        // the removal applies.
        if (t.mData.IsRebuild()) return;  // the player is back
        // The third miss ends like a removal by the server. Removed does not read its message, so
        // an empty one will do.
        if (m->count() == kLast) return Removed(t, {});
        TipsMessage::Open(Localization::GetStr("TIPS_PJ_004"), 5);
    }

    static void Removed(T& t, const S2CMsgData&) {
        t.LeaveTable();
        TableMessages::OpenBox("OVERTIME_tips_1", "OVERTIME_tips_3", "SHARED_1");
    }
};

void TeenPattiNetSystem::AddMessages() {
    using M = Messages;
    auto& m = mMessages;
    M::Listen(*this, "teenPatti");
    m.On(*this, CMD_S2C_GAME_NOTIFY_BEGIN, &M::NotifyBegin);
    m.On(*this, CMD_S2C_GAME_RIVAL_ENTER, &M::RivalEnter);
    m.On(*this, CMD_S2C_GAME_RIVAL_LEAVE, &M::RivalLeave);
    m.On(*this, CMD_S2C_GAME_GOLD_COIN_CHANGE, &M::GoldChange);
    m.On(*this, CMD_S2C_GAME_BEGIN_TEENPATTI, &M::Begin);
    m.On(*this, CMD_S2C_GAME_ROUND_TEENPATTI, &M::Turn);
    m.On(*this, CMD_S2C_GMAE_IS_WATCH, &M::Seen);
    m.On(*this, CMD_S2C_GAME_MING_CARD_POCKER, &M::OwnCards);
    m.On(*this, CMD_S2C_GAME_RAISE, &M::Raise);
    m.On(*this, CMD_S2C_GAME_DROP_CARD_TEENPATTI, &M::Pack);
    // Raise and pack have their refusals under ids of their own. A refused show needs no entry
    // here, as Compared sees its error code.
    for (eMsgId id : {CMD_S2C_GAME_RAISE, CMD_S2C_GAME_DROP_CUR_ROUND}) m.On(*this, RefusalOf(id), &M::Refused);
    m.On(*this, CMD_S2C_GAME_RATIO_CARD_INFO, &M::Launched);
    m.On(*this, CMD_S2C_GAME_SHOWASK, &M::Asked);
    m.On(*this, CMD_S2C_GAME_RATIO_CARD_ATTITUDE, &M::Answered);
    m.On(*this, CMD_S2C_GAME_GET_POKER, &M::Hand);
    m.On(*this, CMD_S2C_GAME_RATIO_CARD, &M::Compared);
    m.On(*this, CMD_S2C_GAME_TEENPATTI_END, &M::End);
    m.On(*this, CMD_S2C_GAME_PREPARE_NEXT_ROUND, &M::NextRound);
    m.On(*this, CMD_S2C_GAME_TIMEOUT, &M::TimeOut);
    m.On(*this, CMD_S2C_GAME_TRUSTEESHIP_QUIT, &M::Removed);
}

std::span<const eMsg> TeenPattiNetSystem::Hears() const {
    return kRequests;
}

void TeenPattiNetSystem::RegistMsg() {
    SystemBase::RegistMsg();
    AddMessages();
}

void TeenPattiNetSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    // The timer calls back into this system and must not fire once it has stopped listening.
    mAnswer.Kill();
    mMessages.End();
}

// --- What the shared messages ask for

std::string TeenPattiNetSystem::GetPlayerName(std::string_view roleId) const {
    return Messages::GetName(*this, roleId);
}

bool TeenPattiNetSystem::isWatcher() const {
    return mData.IsWatcher();
}

bool TeenPattiNetSystem::IsFull() const {
    return PattiTable().IsFull();
}

bool TeenPattiNetSystem::IsForGems() const {
    return mData.mIsGemTable;
}

void TeenPattiNetSystem::TakeOtherTable(const gin::game::SwitchTableRsp& table) {
    Messages::Renew(table.game_data().players());
    // The record is asked for again, because Renew has just replaced what it held.
    if (PattiTable().IsWatcher()) Tell(eMsg::eObserver);
}

// --- What the player asks for

bool TeenPattiNetSystem::IsGoldLack() const {
    // More than a question: when money is lacking it also tells the player so, in gems or gold
    // according to the table. It therefore belongs only where a bet is really being tried.
    if (!mData.IsGoldLack()) return false;
    TipsMessage::Answer(Localization::GetStr(mData.mIsGemTable ? "TIPS_LACK_GEM_2" : "GV_35"));
    return true;
}

/// Once a turn, however late the answer is: a second bet would count for the next one.
void TeenPattiNetSystem::Choose(eMsgId id, const google::protobuf::Message& choice) {
    // Without a right to bet, the request is dropped silently and nothing is marked as used.
    if (!mData.CanBet()) return;
    SendNetMsg(id, choice);
    mData.mIsInThanCard = true;
    // If no answer comes in time, the choice is opened again. A show gets no timer, because the
    // one who is asked may think for a while and that must not look like a lost answer.
    if (id != CMD_C2S_GAME_RATIO_CARD) mAnswer = After(kRefusalPatience, {this, &TeenPattiNetSystem::ChooseAnew});
    Tell(eMsg::eTPClickThanCardAffirm);
}

// The way back from Choose, reached by a refusal, an answer without a bet, a failed show or the
// timer. The timer is stopped first, so that it cannot cut into the next choice.
void TeenPattiNetSystem::ChooseAnew() {
    mAnswer.Kill();
    mData.mIsInThanCard = false;
    Tell(eMsg::eTPRefOpBtnState);
}

bool TeenPattiNetSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    const std::string self = RoleInfo::Instance()->mSelfId();
    switch (id) {
        case eMsg::eTP1SeeCard: {
            const auto* player = mData.GetSelf();
            // Only a blind player can ask to see. The request does not go through Choose, so
            // looking at the cards does not use up the turn.
            if (!player || player->mType != PlayerGameType::Dark) break;
            constexpr double kSecondTap = 1;
            const double now = Engine::Get().GetRealTime();
            // The time of every tap is stored, even of one that is turned down. After a request at
            // 10.0, taps at 10.6 and 11.2 are both dropped, as each comes only .6 after the one
            // before.
            if (now - std::exchange(mLastSee, now) < kSecondTap) break;
            gin::game::WatchPoker see;
            see.set_role(self);
            SendNetMsg(CMD_C2S_GAME_IS_WATCH, see);
            break;
        }
        case eMsg::eTP1DiscardPack: {
            gin::game::DropCurRound pack;
            pack.set_id(self);
            Choose(CMD_C2S_GAME_DROP_CUR_ROUND, pack);
            break;
        }
        case eMsg::eTP1MakeBet: {
            if (IsGoldLack()) break;
            gin::game::Raise raise;
            raise.set_role(self);
            // The chosen rate is sent, not a sum; what was really paid comes back in the server's
            // answer.
            raise.set_multiple(mData.mBetRate);
            Choose(CMD_C2S_GAME_RAISE, raise);
            break;
        }
        case eMsg::eTPThanCardClick: {
            // The lack of money is checked first, so the player hears of it even when a show is
            // not possible.
            if (IsGoldLack() || !mData.CanShow()) break;
            gin::game::RatioCard show;
            show.set_multiple(mData.mBetRate);
            Choose(CMD_C2S_GAME_RATIO_CARD, show);
            break;
        }
        case eMsg::eTPAffirmThanCard: {
            gin::game::AgreeStatua answer;
            answer.set_status(Read<eMsg::eTPAffirmThanCard>(extra));
            // Closes the question at once. Answered clears it again, which matters when the player
            // gave no answer in time.
            mData.mIsSelThanCard = false;
            SendNetMsg(CMD_C2S_GAME_SHOWASK, answer);
            break;
        }
        case eMsg::eSwitchTable:
            SendNetMsg(CMD_C2S_GAME_SWITCH_TABLE, gin::common::EmptyMessage());
            break;
        default:
            break;
    }
    // The breaks above leave only the switch, so every request gets here, even one that was turned
    // down.
    Messages::PassOn(id, extra);
    return false;
}

}  // namespace cr
