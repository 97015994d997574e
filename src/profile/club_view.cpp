/*
 * Shows the season's ranking of bettors and a button that leads to the betting view. OnShow asks
 * for the ranking at once and then every 300 seconds; ReRankData keeps a copy of the answer, and
 * the list's row callback reads from that copy through LoadItem. Separately, Tick compares the
 * server time with the season in Contests each second to set the countdown and the bet button.
 */
#include "profile/club_view.h"

#include <cmath>

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/tabs.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/tween.h"
#include "engine/widgets.h"
#include "lobby/contests.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

struct BettorRow {
    Text *place, *name, *rate, *results, *won;
    Image* head;
};
// LoadItem applies these paths to the rankingInfo node too, so that one needs children of the same
// names as a list row.
const ViewNodes<BettorRow> kBettorRow("winningclub_view", "ViewNode_tr/ranking_page_tr/rank_item_tr",
                                      {{"sort_num", &BettorRow::place},
                                       {"name_value", &BettorRow::name},
                                       {"lv_value", &BettorRow::rate},
                                       {"result_value", &BettorRow::results},
                                       {"icon_value", &BettorRow::won},
                                       {"head", &BettorRow::head}});

constexpr float kRefresh = 300;  // seconds

}  // namespace

// Tabs, marks and pages are joined by position and chosen by eTabEnum, so the three name lists
// must keep one order: tabSeason_tr is second, as are ranking_page_tr and eRank.
const ViewNodes<winningclub_view::Nodes> winningclub_view::kNodes(
    "winningclub_view",
    {{"maskBg_tr", &Nodes::mask},
     {"ViewNode_tr/titleNode/btnClose_tr", &Nodes::close},
     {"ViewNode_tr/tabsNode/{}", &Nodes::tabs, {"tabInformation_tr", "tabSeason_tr", "tabPerformance_tr"}},
     {"ViewNode_tr/tabsNode/{}/choose", &Nodes::tabMarks, {"tabInformation_tr", "tabSeason_tr", "tabPerformance_tr"}},
     {"ViewNode_tr/{}", &Nodes::pages, {"award_page_tr", "ranking_page_tr", "help_page_tr"}},
     {"ViewNode_tr/btn_policy_tr", &Nodes::bet},
     {"ViewNode_tr/endTime_txt", &Nodes::timeLeft},
     {"ViewNode_tr/ranking_page_tr/ranking_v_tr", &Nodes::list},
     {"ViewNode_tr/ranking_page_tr/rank_item_tr", &Nodes::row},
     {"ViewNode_tr/ranking_page_tr/noRank_txt", &Nodes::noRank},
     {"ViewNode_tr/ranking_page_tr/rankingInfo", &Nodes::own},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/head", &Nodes::ownHead},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/name_value", &Nodes::ownName},
     {"ViewNode_tr/ranking_page_tr/rankingInfo/btninfo_tr", &Nodes::explain},
     {"btntip_tr", &Nodes::words}});

void winningclub_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    Tabs::Set(GetNode(), Tabs::Join(mNodes.tabs, mNodes.tabMarks, mNodes.pages), {});
    CloseBy({mNodes.mask, mNodes.close});
    ButtonWarp::Get(mNodes.bet.Get(), kClick)->SetClickFunc({this, &winningclub_view::OnClickGoToBet});
    ButtonWarp::Get(mNodes.explain.Get(), kClick)->SetClickFunc([this] { ShowNode(mNodes.words, true); });
    BackKey::Hides(mNodes.words.Get(), {mNodes.words});
    // The callback dereferences rankData, which is null until the first answer; the count may be
    // raised only after ReRankData has stored one.
    mNodes.list->Setup(mNodes.row.Get(), [this](Node* row, int i) { LoadItem(row, rankData->toprank(i)); });
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_RET_QUIZ_RANK, this, &winningclub_view::ReRankData);
}

void winningclub_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    GetNode()->Get<Tabs>()->Choose(eRank);
    const auto& own = GameLobby::Instance()->GetPlayer().headinfo();  // until there is a place
    AvatorSetUtil::Instance()->SetImage(mNodes.ownHead.Get(), own.icon(), own.avator(), true);
    ShowAside(mNodes.ownName, PlayerName(own.name(), 40));
    AskRank();
    // The loop waits a whole interval before its first call, hence the direct AskRank above; Tick
    // is called directly for the same reason.
    Sequence().Interval(kRefresh).Call([this] { AskRank(); }).SetLoops(-1).SetOwner(GetNode());
    Tick();
    Sequence().Interval(1).Call([this] { Tick(); }).SetLoops(-1).SetOwner(GetNode());
}

void winningclub_view::OnRelease() {
    PopPage::OnRelease();
    // The handlers are bound to this view, so they are dropped on release and not left until
    // destruction.
    mAnswers.reset();
}

void winningclub_view::AskRank() {
    GameLobby::Instance()->SendNetMsg(CMD_C2S_GET_QUIZ_RANK, gin::common::EmptyMessage());
}

/// Bets count while the season runs.
void winningclub_view::Tick() {
    auto* lobby = GameLobby::Instance();
    const auto& season = Contests::Get().quizInfo;
    const int64_t now = lobby->ServerTime();
    // Both ends of the season count as open, and a missing season counts as closed.
    const bool isOpen = season && season->starttime() <= now && now <= season->endtime();
    auto* bet = ButtonWarp::Get(mNodes.bet.Get(), kClick);
    // The old button state has to be read before SetBtnState replaces it. That way the ranking is
    // asked for once on the change from disabled to open, not every second.
    if (isOpen && bet->mState() == ButtonWarp::eDisable) AskRank();  // it has just begun
    bet->SetBtnState(isOpen ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    // The season may be null here, but it is dereferenced only when isOpen has proved it present.
    const int64_t left = isOpen ? season->endtime() - now : 0;
    // Hours are not wrapped into days: 3725 seconds give 1:02:05, and 90000 give 25:00:00.
    ShowText(mNodes.timeLeft, isOpen ? Localization::Format("LUCKY_SPIN_01", fmt::format("{}:{:02}:{:02}", left / 3600,
                                                                                         left / 60 % 60, left % 60))
                                     : Localization::GetStr("TOURNAMENT_CLUB_TIPS_1"));
}

void winningclub_view::ReRankData(const gin::role::QuizRankS2C& answer) {
    // Stored before the list is touched, because its rows are filled from rankData and not from
    // the answer.
    rankData = std::make_shared<gin::role::QuizRankS2C>(answer);
    GlobalGameUtil::PrintJson(answer);
    mNodes.list->SetCount(answer.toprank_size());
    mNodes.list->Refresh();
    ShowNode(mNodes.noRank, answer.toprank().empty());
    // A rankno of -1 means no place. The own row then keeps what it showed before, at first the
    // head and name from OnShow.
    if (answer.has_myrank() && answer.myrank().rankno() != -1) LoadItem(mNodes.own.Get(), answer.myrank());
}

void winningclub_view::LoadItem(Node* node, const gin::role::QuizRecord& r) {
    const BettorRow row = kBettorRow.Find(node);
    // Widened before adding, so that two large counts cannot overflow an int.
    const int64_t bets = int64_t{r.wintimes()} + r.losetimes();
    // The percentage is rounded to one decimal: 2 wins and 1 loss give 1000 * 2 / 3 = 666.7,
    // rounded to 667, then 66.7. Without bets it is 0, which avoids dividing by zero.
    const double rate = bets > 0 ? std::nearbyint(1000. * r.wintimes() / static_cast<double>(bets)) / 10 : 0;
    ShowText(row.place, std::to_string(r.rankno()));
    ShowAside(row.name, PlayerName(r.name(), 40));
    ShowText(row.rate, fmt::format("{}%", rate));
    ShowAside(row.results,  // in the order of its heading
              fmt::format("<color=#2f8f57>{}</color> / <color=#c4202e>{}</color>", r.wintimes(), r.losetimes()));
    ShowText(row.won, NumberShow::GetShowNumber(r.winmoney(), false, false));
    AvatorSetUtil::Instance()->SetImage(row.head, r.icon(), r.avator(), true);
}

void winningclub_view::OnClickGoToBet() {
    UIManager::Instance()->OpenView("winning_goals_view");
    UIManager::Instance()->CloseView("winningclub_view", this);
}

}  // namespace cr
