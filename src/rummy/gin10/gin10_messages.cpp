/*
 * Turns the messages of the 10-card table's server into game state, stage changes and events for
 * the views. RegistMsgEvents binds each command to a static handler in Messages, which gets the
 * game and either the decoded message or the raw data. A round goes from NotifyBegin, which sets
 * up players and flags, through Begin with the deal, to the show and the settlement. NextRound
 * prepares another one, while GameOver opens the result page.
 */
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "lobby/game_lobby.h"
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/gin10/results/game_result.h"
#include "rummy/gin10/stages.h"

/// What only the 10-card table's server says.
namespace cr {
namespace {

using enum eMsgId;

}  // namespace

struct Gin10Rummy::Messages {
    template <class M>
    using Got = std::shared_ptr<M>;

    static void NotifyBegin(Gin10Rummy& t, const Got<gin::game::NotifyBegin>& m) {
        t.EnterNewGame();
        t.mCurGinRoundJiesuanData = nullptr;  // told again to who comes back: no board will show it
        t.mNotifyBeginData_ = m;
        for (auto& player : m->players()) t.AddOrFreshPlayer(player);
        // From the second round on the stake counts as paid. In the first it depends on
        // isStakePaid, until Begin sets the flag.
        t.mIsStakePaid = t.isStakePaid() || m->round() > 1;
        t.mIsGameIn = true;
        // The events go out last, so that listeners find the players and flags already up to date.
        t.Tell(eMsg::eFreshPlayer);
        t.Tell(eMsg::eNotifyGameBegin);
    }

    static void Begin(Gin10Rummy& t, const Got<gin::game::Begin>& m) {
        t.mIsStakePaid = true;
        // The order matters: the strategy is worked out on the cards just dealt, and the dealing
        // stage plays after both.
        t.TakeDeal(m);
        t.CalcStrategy();
        t.PlayStage(Gin10GameStageMgr::eDealingCard);
    }

    // Takes the raw data because the error code and ms have to be looked at before there is an
    // answer to decode.
    static void Declare(Gin10Rummy& t, const S2CMsgData& data) {
        // ShowTime sets mDeclareShowData_, so an error arriving after it must not reset
        // mIsDeclared or show a message.
        if (data.errorCode && t.mDeclareShowData_) return;  // pressed twice: the first did it
        // A refused show leaves the hand as it is.
        t.mIsDeclared = !data.errorCode;
        if (data.errorCode) return GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
        gin::game::DeclareRsp answer;
        if (!data.Read(answer)) return LogError("the declaration is damaged");
        t.SetWinner(answer.winner());
        for (auto& declare : answer.declares()) {
            const auto player = t.GetPlayerById(declare.id());
            // An id that matches no player at the table is skipped, and the other declarations
            // still count.
            if (!player) continue;
            player->mMisc = declare.misc();
            player->mActionState(ePlayerActionState::eDeclared);
        }
        t.Tell(eMsg::eGameDeclarCallBack);
    }

    static void ShowTime(Gin10Rummy& t, const Got<gin::game::RivalDeclareShowTime>& m) {
        t.mDeclareShowData_ = m;
        // The show is stored and played whoever made it, but only the player's own show changes
        // the hand.
        if (IsSelf(m->id())) t.mHand.Shown(m->declarecard());
        t.Tell(eMsg::eThrowCardEffect);
        t.PlayStage(Gin10GameStageMgr::eThrowCard);
    }

    static void RoundSettle(Gin10Rummy& t, const Got<gin::game::GinRummyRoundSettle>& m) {
        // Both pointers share one object. NotifyBegin clears only the first, so the copy still
        // gives access to the round's data afterwards.
        t.mCurGinRoundJiesuanData = t.mCopyCurGinRoundJiesuanData = std::make_shared<ginJiesuanData>(*m);
    }

    static void GameOver(Gin10Rummy& t, const Got<gin::game::GinRummyGameOver>& m) {
        using enum eGinJiesuanResultType;
        // The name is cut in the message itself, before the result data is built from it, so the
        // result page gets the short form.
        if (m->op().has_headinfo()) TableMessages::CutName(m->mutable_op()->mutable_headinfo());
        t.mCurGinJiesuanResultData = std::make_shared<GinJiesuanResultData>(*m);
        // Without a quit the result is a plain win or loss. After a quit only the player who
        // stayed is expected to get this message, and the win has a type of its own.
        if (!m->quit())
            GinJiesuanResult_view::mJiesuanType = m->is_own_win() ? NormalWin : NormalLose;
        else if (m->is_own_win())
            GinJiesuanResult_view::mJiesuanType = OpExistWin;
        else
            LogError("中途退出，退出方不应收到结算消息");
        // The rival may be gone from the table by now, so the gold is updated only if the id is
        // still found.
        if (const auto rival = t.GetPlayerById(m->op().roleid()))
            rival->mGamePlayer->mutable_info()->set_gold(m->op().gold());
        t.mIsGameIn = false;
        // The page opens last, after its data and result type have been set above.
        UIManager::Instance()->OpenView("GinJiesuanResult_view");
    }

    static void HostLeft(Gin10Rummy& t, const S2CMsgData&) {
        // GameOver sets this data, so a host who leaves after the end of the game doesn't pull the
        // player away from the result page.
        if (t.mCurGinJiesuanResultData) return;  // the game is over anyway, and its last page leads out
        t.QuitGame();
        TableMessages::OpenBox("TIPS_PRIVATE_TABLE_1", "TIPS_PRIVATE_TABLE_2", "SHARED_5");
    }

    static void MatchTimeOut(Gin10Rummy& t, const S2CMsgData&) {
        // The tip is queued under its key before the table is quit, so it is already waiting when
        // the lobby is entered.
        GameLobby::Instance()->AddEnterLobbyAction("match_time_out",
                                                   [] { TipsMessage::Open(Localization::GetStr("LOBBY_22"), 5); });
        t.QuitGame();
    }

    static void NextRound(Gin10Rummy& t, const Got<gin::game::PrepareNextRound>& m) {
        // The player list is rebuilt from the message, unlike in NotifyBegin, which adds or
        // refreshes players one by one.
        t.RebuildWarpPlayer(m->players());
        t.EnterNewGame();
    }
};

// Declare, HostLeft and MatchTimeOut take the raw S2CMsgData; the other handlers name their
// message type in the signature and receive it decoded. A new handler needs a line here to be
// called.
void Gin10Rummy::RegistMsgEvents() {
    On(CMD_S2C_GAME_NOTIFY_BEGIN, &Messages::NotifyBegin);
    On(CMD_S2C_GAME_BEGIN, &Messages::Begin);
    On(CMD_S2C_GAME_DECLARE, &Messages::Declare);
    On(CMD_S2C_GAME_RIVAL_SHOWTIME, &Messages::ShowTime);
    On(CMD_S2C_GAME_GIN_ROUND_SETTLE, &Messages::RoundSettle);
    On(CMD_S2C_GAME_GIN_GAMEOVER, &Messages::GameOver);
    On(CMD_S2C_GAME_PREPARE_NEXT_ROUND, &Messages::NextRound);
    On(CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE, &Messages::HostLeft);
    On(CMD_S2C_GAME_MATCH_TIMEOUT, &Messages::MatchTimeOut);
}

}  // namespace cr
