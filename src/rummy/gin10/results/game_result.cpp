/*
 * Fills and shows the page at the end of a 10-card game. OnShow takes the outcome set beforehand,
 * fills the page once and, if the last round's board is still to come, hides it until that board's
 * message or a timeout calls Appear. The numbers are read from the table's result, which OnRelease
 * clears. Leaving and playing again both go through Quit, which closes the page before it tells
 * the table.
 */
#include "rummy/gin10/results/game_result.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/money_check.h"
#include "lobby/view_parts.h"
#include "rummy/gin10/results/gin_jiesuan_view.h"
#include "rummy/gin10/results/verdict.h"
#include "table/rank_rise.h"
#include "table/tutorial.h"

namespace cr {

using enum eGinJiesuanResultType;

#define PAGE "ViewNode_tr/normalLostAndSpWinNode_tr/"
#define CONTENT PAGE "contentNode/"
static const ViewNodes<PlayerParts> kSelf("GinJiesuanResult_view",
                                          {{CONTENT "selfHeadInfo/selfNameLabel_txt", &PlayerParts::name},
                                           {CONTENT "selfHeadInfo/selfCoinLabel_txt", &PlayerParts::gold},
                                           {CONTENT "selfHeadInfo/headMask/selfHeadImage_img", &PlayerParts::head},
                                           {CONTENT "selfHeadInfo/icon_star/selfLv_txt", &PlayerParts::level}}),
    kRival("GinJiesuanResult_view", {{CONTENT "opHeadInfo/opNameLabel_txt", &PlayerParts::name},
                                     {CONTENT "opHeadInfo/opCoinLabel_txt", &PlayerParts::gold},
                                     {CONTENT "opHeadInfo/headMask/opHeadImage_img", &PlayerParts::head},
                                     {CONTENT "opHeadInfo/icon_star/opLv_txt", &PlayerParts::level}});
struct ResultNodes {
    Text *title, *words, *game, *jackpot, *total;
    std::array<Text*, 2> points;  ///< the own player's, the other's
    std::array<Node*, 2> marks;   ///< of who has won
    Node* sums;
};
// The {0} is filled in with each name in turn, in the order of the array: points[0] is at
// selfHeadInfo/selfChipLabel_txt, points[1] at opHeadInfo/opChipLabel_txt.
static const ViewNodes<ResultNodes> kResult(
    "GinJiesuanResult_view", {{PAGE "constNode/titleNode/titleLabel_txt", &ResultNodes::title},
                              {CONTENT "contentDesLabel_txt", &ResultNodes::words},
                              {CONTENT "roundInfoNode", &ResultNodes::sums},
                              {CONTENT "roundInfoNode/gameNode/gameLabel_txt", &ResultNodes::game},
                              {CONTENT "roundInfoNode/jackpotNode/jackpotLabel_txt", &ResultNodes::jackpot},
                              {CONTENT "roundInfoNode/totalwinNode/totalwinLabel_txt", &ResultNodes::total},
                              {CONTENT "{0}HeadInfo/{0}ChipLabel_txt", &ResultNodes::points, {"self", "op"}},
                              {CONTENT "{0}HeadInfo/{0}SignWinnerIcon_tr", &ResultNodes::marks, {"self", "op"}}});

/// A friend's table ends with its game, and only the friend can open another.
static bool IsGuest() {
    return GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateGuest;
}

// Without a table or a result it gives an empty one, so callers can read it without a check. The
// shared pointer keeps it alive even if the table drops its own.
static std::shared_ptr<const GinJiesuanResultData> GetResult() {
    auto* table = IGinResults::Get();
    return table && table->mCurGinJiesuanResultData ? table->mCurGinJiesuanResultData
                                                    : std::make_shared<GinJiesuanResultData>();
}

void GinJiesuanResult_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    if (std::exchange(mIsFilled, true)) return GetNode()->SetActive(!mIsWaiting);  // another view lay over it
    // Taken and reset to End in one step, so that a page opened later without a type doesn't
    // inherit this one.
    mCurJiesuanType = std::exchange(mJiesuanType, End);
    Fill(mCurJiesuanType == NormalWin, Tutorial::IsInTutorial() ? 10'000 : GetResult()->total_win);
    if (mCurJiesuanType != NormalWin) FillPlayers(mCurJiesuanType == NormalLose);
    if (IsGuest()) OfferOnlyToLeave();
    MsgMgr::Instance()->Regist(eMsg::eRefreshHeadInfo, this);

    auto* table = IGinResults::Get();
    const bool comesBoard = table && table->mCurGinRoundJiesuanData;
    // Nothing is waited for if no board is due, if the rival has left or if no type was set.
    if (!comesBoard || mCurJiesuanType == OpExistWin || mCurJiesuanType == End) return Appear();
    mIsWaiting = true;
    GetNode()->SetActive(false);
    MsgMgr::Instance()->Regist(eMsg::eShowGinJiesuanResultView, this);
    // The board comes with the last card. If that never does, the result must still be seen.
    After(10, [self = Ref(this)] {
        // If the board is open by now, the page goes on waiting for its message. The Ref covers a
        // page that was closed in the meantime.
        if (self && self->mIsWaiting && !ginJiesuanView::mIns) self->Appear();
    }).SetOwner(GetNode());
}

void GinJiesuanResult_view::OnRelease() {
    UIBase::OnRelease();
    for (eMsg id : {eMsg::eShowGinJiesuanResultView, eMsg::eRefreshHeadInfo}) MsgMgr::Instance()->UnRegist(id, this);
    if (auto* table = IGinResults::Get()) {
        // Left in place, both would pass for the results of the next game.
        table->mCurGinJiesuanResultData = nullptr;
        table->mCopyCurGinRoundJiesuanData = nullptr;
    }
}

bool GinJiesuanResult_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id == eMsg::eRefreshHeadInfo)  // the lobby tells what the game has brought, sooner or later than the table
        kSelf.Find(GetNode()).Show(GameLobby::Instance()->GetPlayer());
    else
        Appear();
    return false;
}

// Reached straight from OnShow, by the board's message or by the timeout. mIsWaiting is cleared
// first, so a timeout that comes later does nothing.
void GinJiesuanResult_view::Appear() {
    mIsWaiting = false;
    MsgMgr::Instance()->UnRegist(eMsg::eShowGinJiesuanResultView, this);
    ShowView();
    if (GetResult()->isWin) PlaySound(eSound::eWon);
    ShowRankRise(1);
}

void GinJiesuanResult_view::FillPlayers(bool isNormalLose) {
    const ResultNodes n = kResult.Find(GetNode());
    const auto result = GetResult();
    ShowText(n.title, Localization::GetStr(isNormalLose ? "JS_UI_11" : "JS_UI_10"));
    // A loser reads the verdict on the game and a second text after it. Guests at a friend's table
    // don't get the second, as they can't open another game.
    std::string words = isNormalLose ? GinVerdict::OfGame() : Localization::GetStr("JS_UI_12");
    if (isNormalLose && !IsGuest()) words += " " + Localization::GetStr("JS_UI_13");
    ShowText(n.words, words);
    kSelf.Find(GetNode()).Show(GameLobby::Instance()->GetPlayer());
    // An empty result, as GetResult may give, has no rival to show.
    if (result->opInfo) kRival.Find(GetNode()).Show(*result->opInfo);
    ShowText(n.points[0], std::to_string(result->selfTotalPoint));
    ShowText(n.points[1], std::to_string(result->opTotalPoint));
    ShowNode(n.marks[0], result->isWin);
    ShowNode(n.marks[1], !result->isWin);
    ShowNode(n.sums, result->isWin);  // three zeros would deny the words above them
    if (!result->isWin) n.words->GetNode()->SetAnchoredPosition({0, 52});  // in their place
    ShowText(n.game, Amount(result->isWin ? result->game : 0));
    ShowText(n.jackpot, Amount(result->isWin ? result->jackpot : 0));
    // Added up from the two amounts above it, so the three lines agree: 4000 and 25,000 give
    // 29,000.
    ShowText(n.total, Amount(result->isWin ? result->game + result->jackpot : 0));
}

void GinJiesuanResult_view::Quit(bool isQuit) {
    ClosePage();
    if (auto* table = IGinResults::Get()) table->QuitGame(isQuit);
}

void GinJiesuanResult_view::NewGame() {
    if (!MayPlayAgain()) return;
    auto& choice = GameChoice::Get();
    // Another table like this one, which this run may never have chosen.
    const auto match = GinEntryUtil::mGinMatchInfo();
    // A beginners' table isn't taken as a model; the choice made before then stands.
    if (match && match->has_game_detail() && !match->game_detail().beginner()) {
        choice.mCurPointIndex = match->game_detail().point2glod();
        choice.mCurSettleCondition = match->game_detail().score();
        choice.mCurKnockAndGin = match->game_detail().knock_gin();
    }
    // The old table is left before a new one is asked for. The choice has been filled in by now,
    // from match data read while the table was still there.
    Quit(true);
    GinEntryUtil::enterGin10(GinEntryUtil::kNewTable, false);
}

}  // namespace cr
