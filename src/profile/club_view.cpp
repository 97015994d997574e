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
#include "engine/image.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "engine/widgets.h"
#include "lobby/contests.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

const ViewPaths kPaths("prefab/ui/winningclub_view", {"maskBg_tr",
                                                      "ViewNode_tr/titleNode/btnClose_tr",
                                                      "ViewNode_tr/tabsNode/tabInformation_tr/choose",
                                                      "ViewNode_tr/tabsNode/tabSeason_tr/choose",
                                                      "ViewNode_tr/tabsNode/tabPerformance_tr/choose",
                                                      "ViewNode_tr/award_page_tr",
                                                      "ViewNode_tr/ranking_page_tr",
                                                      "ViewNode_tr/help_page_tr",
                                                      "ViewNode_tr/ranking_page_tr/rankingInfo/btninfo_tr",
                                                      "ViewNode_tr/ranking_page_tr/rankingInfo/sort_num",
                                                      "ViewNode_tr/ranking_page_tr/rankingInfo/name_value",
                                                      "ViewNode_tr/ranking_page_tr/ranking_v_tr/Viewport/c_rank_tr",
                                                      "ViewNode_tr/ranking_page_tr/rank_item_tr/sort_num",
                                                      "ViewNode_tr/ranking_page_tr/rank_item_tr/head",
                                                      "ViewNode_tr/ranking_page_tr/rank_item_tr/name_value",
                                                      "ViewNode_tr/ranking_page_tr/rank_item_tr/lv_value",
                                                      "ViewNode_tr/ranking_page_tr/rank_item_tr/result_value",
                                                      "ViewNode_tr/ranking_page_tr/rank_item_tr/icon_value",
                                                      "ViewNode_tr/ranking_page_tr/noRank_txt",
                                                      "ViewNode_tr/btn_policy_tr",
                                                      "ViewNode_tr/endTime_txt",
                                                      "btntip_tr"});

constexpr float kRefresh = 300;  // seconds

}  // namespace

void winningclub_view::OnCreate() {
    PopPage::OnCreate();
    Node* n = GetNode();
    Tabs::Set(n,
              {{"ViewNode_tr/tabsNode/tabInformation_tr", "ViewNode_tr/award_page_tr"},
               {"ViewNode_tr/tabsNode/tabSeason_tr", "ViewNode_tr/ranking_page_tr"},
               {"ViewNode_tr/tabsNode/tabPerformance_tr", "ViewNode_tr/help_page_tr"}},
              {});
    CloseBy({"maskBg_tr", "ViewNode_tr/titleNode/btnClose_tr"});
    ButtonWarp::Get(n->Find("ViewNode_tr/btn_policy_tr"), kClick)
        ->SetClickFunc({this, &winningclub_view::OnClickGoToBet});
    ButtonWarp::Get(n->Find("ViewNode_tr/ranking_page_tr/rankingInfo/btninfo_tr"), kClick)->SetClickFunc([this] {
        ShowPart(GetNode(), "btntip_tr", true);
    });
    BackKey::Hides(n->Find("btntip_tr"), {""});
    n->Find<RecyclingList>("ViewNode_tr/ranking_page_tr/ranking_v_tr")
        ->Setup(n->Find("ViewNode_tr/ranking_page_tr/rank_item_tr"),
                [this](Node* row, int i) { LoadItem(row, rankData->toprank(i)); });
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_RET_QUIZ_RANK, this, &winningclub_view::ReRankData);
}

void winningclub_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    GetNode()->Get<Tabs>()->Choose(eRank);
    ShowAside(GetNode(), "ViewNode_tr/ranking_page_tr/rankingInfo/name_value",
              PlayerName(GameLobby::Instance()->GetPlayer().headinfo().name(), 40));
    AskRank();
    Sequence().Interval(kRefresh).Call([this] { AskRank(); }).SetLoops(-1).SetOwner(GetNode());
    Tick();
    Sequence().Interval(1).Call([this] { Tick(); }).SetLoops(-1).SetOwner(GetNode());
}

void winningclub_view::OnRelease() {
    PopPage::OnRelease();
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
    const bool isOpen = season && season->starttime() <= now && now <= season->endtime();
    auto* bet = ButtonWarp::Get(GetNode()->Find("ViewNode_tr/btn_policy_tr"), kClick);
    if (isOpen && bet->mState() == ButtonWarp::eDisable) AskRank();  // it has just begun
    bet->SetBtnState(isOpen ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    const int64_t left = isOpen ? season->endtime() - now : 0;
    ShowText(GetNode(), "ViewNode_tr/endTime_txt",
             isOpen ? Localization::Format("LUCKY_SPIN_01",
                                           fmt::format("{}:{:02}:{:02}", left / 3600, left / 60 % 60, left % 60))
                    : Localization::GetStr("TOURNAMENT_CLUB_TIPS_1"));
}

void winningclub_view::ReRankData(const gin::role::QuizRankS2C& answer) {
    rankData = std::make_shared<gin::role::QuizRankS2C>(answer);
    GlobalGameUtil::PrintJson(answer);
    auto* list = GetNode()->Find<RecyclingList>("ViewNode_tr/ranking_page_tr/ranking_v_tr");
    list->SetCount(answer.toprank_size());
    list->Refresh();
    ShowPart(GetNode(), "ViewNode_tr/ranking_page_tr/noRank_txt", answer.toprank().empty());
    if (answer.has_myrank() && answer.myrank().rankno() != -1)
        LoadItem(GetNode()->Find("ViewNode_tr/ranking_page_tr/rankingInfo"), answer.myrank());
}

void winningclub_view::LoadItem(Node* row, const gin::role::QuizRecord& r) {
    const int64_t bets = int64_t{r.wintimes()} + r.losetimes();
    const double rate = bets > 0 ? std::nearbyint(1000. * r.wintimes() / static_cast<double>(bets)) / 10 : 0;
    ShowText(row, "sort_num", std::to_string(r.rankno()));
    ShowAside(row, "name_value", PlayerName(r.name(), 40));
    ShowText(row, "lv_value", fmt::format("{}%", rate));
    ShowAside(row, "result_value",  // in the order of its heading
              fmt::format("<color=#2f8f57>{}</color> / <color=#c4202e>{}</color>", r.wintimes(), r.losetimes()));
    ShowText(row, "icon_value", NumberShow::GetShowNumber(r.winmoney(), false, false));
    if (auto* head = row->Find<Image>("head")) AvatorSetUtil::Instance()->SetImage(head, r.icon(), r.avator(), true);
}

void winningclub_view::OnClickGoToBet() {
    UIManager::Instance()->OpenView("winning_goals_view");
    UIManager::Instance()->CloseView("winningclub_view", this);
}

}  // namespace cr
