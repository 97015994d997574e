/*
 * Turns what the server sends into changes of the table. RegistMsgEvents binds each message id to
 * a static handler, which gets the table and either the decoded message or the raw data with its
 * error code. A round passes through NotifyBegin, Begin, the drops, ShowTime, DeclareTurn, the
 * declarations and Over, and NextRound clears the way for another. Later steps lean on earlier
 * ones: DeclareTurn needs the winner that ShowTime has set, and the listeners on the bus read back
 * what a handler has stored before telling them.
 */
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/offers.h"
#include "lobby/role_info.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/rummy13/results/jiesuan_view.h"
#include "rummy/rummy13/results/pool_result.h"
#include "rummy/rummy13/stages.h"
#include "rummy/table/chips.h"

/// What only the 13-card table's server says. The round's messages change the state, then start their stage, then tell
/// the bus.
namespace cr {
namespace {

using enum eMsgId;

void Toast(std::string_view key) {
    TipsMessage::Open(Localization::GetStr(key), 5);
}

// Edits the message in place. The has_headinfo test matters, because mutable_headinfo would add an
// empty head to a settle that came without one.
void CutNames(gin::game::Over& over) {
    for (auto& settle : *over.mutable_settles())
        if (settle.has_headinfo()) TableMessages::CutName(settle.mutable_headinfo());
}

}  // namespace

// Nested in the table, so that the handlers reach its private members. It holds no state of its
// own: what must last goes into t or into shared data.
struct Gin13Rummy::Messages {
    template <class M>
    using Got = std::shared_ptr<M>;

    // --- The table and its players

    static void PlayerPos(Gin13Rummy& t, const Got<gin::game::GamePlayerPos>& m) {
        // Without an own player, or with a position that IsSeat refuses, the old seat stays.
        const auto self = t.mSelfPlayer();
        if (self && IsSeat(m->pos())) self->mGamePlayer->set_pos(m->pos());
    }

    // --- A round, in its order

    static void NotifyBegin(Gin13Rummy& t, const Got<gin::game::NotifyBegin>& m) {
        // The last round was perhaps never dealt, and the chips of who left it still lie there.
        t.mEnterNewGameAction |= !Chip3dInfo::Get()->mEachChips.empty();
        // Comes before the message is stored and its players are added, so that these belong to
        // the new round. The flag above is set earlier still, and |= keeps one that was already
        // raised.
        t.EnterNewGame();
        t.mNotifyBeginData_ = m;
        for (auto& player : m->players()) t.AddOrFreshPlayer(player);
        t.Tell(eMsg::eNotifyGameBegin);
        t.Tell(eMsg::eFreshPlayer);
    }

    static void Begin(Gin13Rummy& t, const Got<gin::game::Begin>& m) {
        // The joker is kept twice: in the table, and in a static that outlives it, which is why
        // ReleaseIns puts that one back to -1.
        t.mCurrentJoker_ = GinVodiData::mDefalutJokerV = m->joker();
        t.mDeclareTime_ = m->declareturn();
        if (GinEntryUtil::mMatchInfo()) GinEntryUtil::mMatchInfo()->mutable_game_detail()->set_jackpot(m->jackpot());
        t.TakeDeal(m);
        // Needs the cards that TakeDeal has just put into the hand, and has to be done before the
        // bus is told, so that a listener finds the groups of this deal and not of the last.
        t.CalcStrategy();
        t.Tell(eMsg::eStartGame);
        t.Tell(eMsg::eBucklePoolGold);
        t.PlayStage(Gin13GameStageMgr::eDealingCard);
        if (t.isWatcher()) t.Tell(eMsg::eObserver);
    }

    static void AllDropCard(Gin13Rummy& t, const Got<gin::game::AllDropCard>& m) {
        t.mAllDropCard_ = m;
        t.Tell(eMsg::eFreshAllDropCard);
    }

    // Returns whether the player was found, and the callers tell the bus only then. Both fields
    // get the same points but have different readers: the gold heads turn mMisc into a loss, the
    // pool heads print mLostPoint.
    static bool SetLost(Gin13Rummy& t, const std::string& role, ePlayerActionState state, int points) {
        const auto player = t.GetPlayerById(role);
        if (!player) {
            LogError("在当前的player当中没有对应的玩家X：{}", role);
            return false;
        }
        player->mActionState(state);
        player->mMisc = player->mLostPoint = points;
        return true;
    }

    // Serves both the answer to the own drop and the news of a rival's. Gin13Head takes the loss
    // off the player's gold on each ePlayerDroped, so telling a drop of 20 points twice would
    // charge 40.
    static void ShowDrop(Gin13Rummy& t, const std::string& role, int points) {
        const auto player = t.GetPlayerById(role);
        if (player && player->mActionState() == ePlayerActionState::eDroped) return;  // said twice, paid once
        if (!SetLost(t, role, ePlayerActionState::eDroped, points)) return;
        t.Tell(eMsg::ePlayerDroped, role);
        t.Tell(eMsg::eFreshPlayer);
    }

    static void Drop(Gin13Rummy& t, const Got<gin::game::DropCurRoundRsp>& m) {
        t.mDropData_ = m;
        // Only 1 means that the drop took place. Another answer is stored and told, but leaves the
        // player's state and points alone.
        if (m->dropstate() == 1) ShowDrop(t, RoleInfo::Instance()->mSelfId(), m->lostmoney());
        t.Tell(eMsg::eDrop);
    }

    static void RivalDrop(Gin13Rummy& t, const Got<gin::game::RivalDroped>& m) { ShowDrop(t, m->id(), m->lostmoney()); }

    // --- Its end

    static void ShowTime(Gin13Rummy& t, const Got<gin::game::RivalDeclareShowTime>& m) {
        // From here on GetExitLostPoint charges the invalid points of the hand instead of the
        // price of a drop.
        t.mDeclareShowData_ = m;
        t.SetWinner(m->id());
        t.mIsDeclared = IsSelf(m->id());
        // A rival's card was never in this hand, so && keeps Shown from being asked about it. The
        // flag is written before the bus is told of the throw.
        GlobalData::Instance()->GetSingleData<DeclareInfo>(eDeclareInfo)->mThrowCardInHand =
            IsSelf(m->id()) && t.mHand.Shown(m->declarecard());
        t.Tell(eMsg::eThrowCardEffect);
        t.PlayStage(Gin13GameStageMgr::eThrowCard);
    }

    // The winner counts as declared at once, and the others who still play have yet to declare.
    // Who has left or dropped keeps that state, since GetExitLostPoint and the heads go by it.
    static void DeclareTurn(Gin13Rummy& t, const S2CMsgData&) {
        for (auto& player : t.mWarpPlayers_) {
            const auto state = player->mActionState();
            if (player->GetRoleId() == t.mWiner())
                player->mActionState(ePlayerActionState::eDeclared);
            else if (state != ePlayerActionState::eLeaveTable && state != ePlayerActionState::eDroped)
                player->mActionState(ePlayerActionState::eDeclaring);
        }
        t.PlayStage(Gin13GameStageMgr::eDeclare);
        t.Tell(eMsg::eDeclaringTime);
    }

    static void RivalDeclare(Gin13Rummy& t, const Got<gin::game::RivalDeclare>& m) {
        // For an id that isn't at the table SetLost logs an error, and the bus hears nothing.
        if (SetLost(t, m->id(), ePlayerActionState::eDeclared, m->misc())) t.Tell(eMsg::eRivalDeclared, m->id());
    }

    static void Declare(Gin13Rummy& t, const S2CMsgData& data) {
        // A refused show leaves the hand as it is.
        t.mIsDeclared = !data.errorCode;
        if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
        gin::game::DeclareRsp answer;
        if (!data.Read(answer)) return LogError("the declaration is damaged");
        t.SetWinner(answer.winner());
        if (const auto self = t.mSelfPlayer()) self->mActionState(ePlayerActionState::eDeclared);
        // The answer may carry the points of several players. An id without a player here is
        // passed over in silence, unlike in SetLost.
        for (auto& declare : answer.declares())
            if (const auto player = t.GetPlayerById(declare.id())) player->mMisc = player->mLostPoint = declare.misc();
        t.Tell(eMsg::eGameDeclarCallBack);
    }

    static void Over(Gin13Rummy& t, const Got<gin::game::Over>& m) {
        // Outside a game the result is ignored as a whole: neither gold nor pool points change.
        if (!t.mInGame_) return;
        t.mGameOverData_ = m;
        CutNames(*m);
        for (auto& settle : *m->mutable_settles()) {
            if (IsSelf(settle.id())) TakeOwnHead(settle.mutable_headinfo());
            // The server's total replaces the gold and isn't added to it, and a settle without a
            // total leaves it as it was. This comes before eGameOverCallback, because the heads
            // then read the winner's gold from here.
            if (const auto player = t.GetPlayerById(settle.id()); player && settle.has_totalmoney())
                player->mGamePlayer->mutable_info()->set_gold(settle.totalmoney());
        }
        PoolPointData::Get()->SetPoint(*m);
        t.SetWinner(m->winerid());
        t.PlayStage(Gin13GameStageMgr::eEndEffect);
        t.Tell(eMsg::eGameOverCallback);
    }

    static void NextRound(Gin13Rummy& t, const Got<gin::game::PrepareNextRound>& m) {
        // The master of a private table whose time has run out, 0 included, leaves instead of
        // playing on. The quit is sent while the table still exists; after QuitGame t may be gone,
        // so the lines that follow don't touch it.
        if (GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateMaster &&
            Offers::Get().PrivateRoomTime() <= 0) {
            t.SendNetMsg(CMD_C2S_GAME_QUIT, gin::game::Quit());
            t.QuitGame();
            return TableMessages::OpenBox("TIPS_PRIVATE_TABLE_3", "TIPS_PRIVATE_TABLE_4", "SHARED_5");
        }
        t.RebuildWarpPlayer(m->players());
        t.EnterNewGame();
    }

    static void PoolPoints(Gin13Rummy& t, const Got<gin::game::AllPoolPoint>& m) {
        PoolPointData::Get()->SetPoint(*m);
        t.Tell(eMsg::eFreshPlayer);
    }

    /// The last one at the table has won the pool.
    static void PoolResult(Gin13Rummy& t, const Got<gin::game::PoolUpdate>& m) {
        t.mCurPoolCoreResultData = m;
        // The message is kept even if no view opens, since GetLeavingPrice looks at its
        // big_settle.
        if (m->big_settle() && t.GetPlayerCount() <= 1) poolJiesuanResult_view::OpenView();
    }

    static void PreRound(Gin13Rummy&, const Got<gin::game::PreRoundHistoryRsp>& m) {
        if (!m->havedata()) return Toast("TIPS_PJ_007");
        CutNames(*m->mutable_gameover());
        // The pointer leads to the result inside m but shares the ownership of all of m, so the
        // result lives as long as the view holds it.
        jiesuan_view::OpenView({.mCloseDestory = true, .mOverData = {m, &m->gameover()}});
    }

    // --- The ways out that the server knows

    static void Quit(Gin13Rummy& t, const S2CMsgData&) { t.QuitGame(); }

    static void DismissTable(Gin13Rummy& t, const S2CMsgData&) {
        // The table may be gone after this, so the box and its callback use nothing of t.
        t.QuitGame();
        TableMessages::OpenBox("SHARED_22", "PRIX_TIPS_20", "PRIX_TIPS_21",
                               [] { UIManager::Instance()->OpenView("dailyPrix_view1"); });
    }
};

void Gin13Rummy::RegistMsgEvents() {
    On(CMD_S2C_GAME_PLAYER_POS, &Messages::PlayerPos);

    On(CMD_S2C_GAME_NOTIFY_BEGIN, &Messages::NotifyBegin);
    On(CMD_S2C_GAME_BEGIN, &Messages::Begin);
    On(CMD_S2C_GAME_RET_ALL_DROP_CARD, &Messages::AllDropCard);
    On(CMD_S2C_GAME_DROP_CUR_ROUND, &Messages::Drop);
    On(CMD_S2C_GAME_RIVAL_DROPED, &Messages::RivalDrop);
    On(CMD_S2C_GAME_RIVAL_SHOWTIME, &Messages::ShowTime);
    On(CMD_S2C_GAME_DECLARE_TURN, &Messages::DeclareTurn);
    On(CMD_S2C_GAME_RIVAL_DECLARE, &Messages::RivalDeclare);
    On(CMD_S2C_GAME_DECLARE, &Messages::Declare);
    On(CMD_S2C_GAME_OVER, &Messages::Over);
    On(CMD_S2C_GAME_POOL_UPDATE, &Messages::PoolResult);
    On(CMD_S2C_GAME_PRE_ROUND_HISTORY, &Messages::PreRound);
    On(CMD_S2C_GAME_ALL_POOL_POINT, &Messages::PoolPoints);
    On(CMD_S2C_GAME_PREPARE_NEXT_ROUND, &Messages::NextRound);

    On(CMD_S2C_GAME_QUIT, &Messages::Quit);
    On(CMD_S2C_GAME_DISMISS_TABLE, &Messages::DismissTable);
}

}  // namespace cr
