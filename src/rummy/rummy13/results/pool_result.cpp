/*
 * Shows how a whole pool ended for the player and leads on from there. OnShow reads the result
 * kept by the running game, fills the page and listens for a new table and for the message to show
 * itself; OnHide takes both registrations back. The page ends in one of three ways: leaving,
 * starting another pool, or moving on when the server sends a new table. The result stays with the
 * game until the page is released.
 */
#include "rummy/rummy13/results/pool_result.h"

#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/msg_id.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/money_check.h"
#include "lobby/view_parts.h"
#include "net/net_mgr.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {

static constexpr const char* kName = "poolJiesuanResult_view";

namespace {

struct PoolNote {
    Text* words;
};
const ViewNodes<PoolNote> kPoolNote(kName, {{"ViewNode_tr/normalLostAndSpWinNode_tr/contentNode/roundInfoNode/"
                                             "bar_darkbrown2/lose_tip_txt",
                                             &PoolNote::words}});

}  // namespace

// Both the end of the countdown and the wish to leave can lead here, so a page that is already
// open is kept.
void poolJiesuanResult_view::OpenView() {
    if (!IsOpen()) UIManager::Instance()->OpenView(kName);
}

void poolJiesuanResult_view::OnCreate() {
    GameResultView::OnCreate();
    mIns = this;
}

void poolJiesuanResult_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_GAME_POOL_NEW_TABLE, {this, &poolJiesuanResult_view::NewTable});
    MsgMgr::Instance()->Regist(eMsg::eShowGinJiesuanResultView, this);
    // Without a result the page still opens, as a loss with 0 money and 0 points.
    const auto result = Gin13Rummy::mIsInGame() ? Gin13Rummy::Instance()->mCurPoolCoreResultData : nullptr;
    Fill(result && result->winer_id() == GameLobby::Instance()->GetPlayer().roleid(), result ? result->winmoney() : 0);
    ShowText(kPoolNote.Find(GetNode()).words, Localization::Format("TIPS_POOL_LOST", result ? result->point() : 0));
    // The rows of the round's result take their totals from here, so they must be filled before
    // this page is shown.
    PoolPointData::Get()->ResetData();
    ShowView();
}

void poolJiesuanResult_view::OnHide() {
    UIBase::OnHide();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_GAME_POOL_NEW_TABLE, {this, &poolJiesuanResult_view::NewTable});
    MsgMgr::Instance()->UnRegist(eMsg::eShowGinJiesuanResultView, this);
}

void poolJiesuanResult_view::OnRelease() {
    UIBase::OnRelease();
    // While a finished result is kept, jiesuan_view::AskToLeave opens this page instead of asking.
    if (Gin13Rummy::mIsInGame()) Gin13Rummy::Instance()->mCurPoolCoreResultData = nullptr;
}

bool poolJiesuanResult_view::HandleMsg(int, eMsg, const Extra&) {
    ShowView();
    return false;
}

void poolJiesuanResult_view::Leave() {
    ClosePage();
    if (Gin13Rummy::mIsInGame()) Gin13Rummy::Instance()->QuitGame();
}

void poolJiesuanResult_view::NewGame() {
    // Checked first, so that a refusal leaves the page open and the old game untouched.
    if (!MayPlayAgain()) return;
    // The old game is quit before the next is entered.
    Leave();
    GinEntryUtil::enterPool101();
}

// Unlike NewGame, this stays in the running game and does not quit it.
void poolJiesuanResult_view::NewTable(const S2CMsgData&) {
    ClosePage();
    if (Gin13Rummy::mIsInGame()) Gin13Rummy::Instance()->EnterNewGame();
}

}  // namespace cr
