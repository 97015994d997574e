/*
 * Fills a popup with a list of activities read from a table, each with its texts, an icon, the
 * player's progress and a button that leads there. InitData() clones a row per table entry and
 * remembers it in _itemList under the name of its target; RefAllActiveState() looks that name up
 * in kProgress to paint the row, and Go() acts on it when the button is tapped. The same target
 * string therefore has to be spelled alike in the table, in kProgress and in Go().
 */
#include "rewards/all_active.h"

#include <algorithm>
#include <map>

#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/help_pages.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/online_reward.h"

namespace cr {
namespace {

// The done mark and the button are independent of each other: GetHelp() leaves both off.
struct Row {
    Text *title, *detail;
    Image* icon;
    Text* schedule;
    Node *done, *go;
};
const ViewNodes<Row> kRow("allActive_view", "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr",
                          {{"title", &Row::title},
                           {"detail", &Row::detail},
                           {"icon", &Row::icon},
                           {"schedule", &Row::schedule},
                           {"fulfill", &Row::done},
                           {"btnGO", &Row::go}});

constexpr const char* kFacebook = "LoginFacebook";

// Without a current login the answer is no, so the row for linking the account remains visible.
bool IsWithFacebook() {
    const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
    return login && login->LoginType() == eFaceBook;
}

const gin::common::Annex& GetAnnex() {
    return GameLobby::Instance()->GetPlayer().annexs();
}

/// What a line says of the player.
struct Progress {
    std::string schedule;  ///< "2/5"; empty: there are no steps
    // The defaults also serve targets that kProgress does not know: shown, not done, and with a
    // button.
    bool isDone = false, canGo = true, isShown = true;
};

Progress GetSignIn() {
    // A set sendtype means there is still something to fetch, so done is its opposite.
    const bool isOpen = GetAnnex().sendtype();
    return {.isDone = !isOpen, .canGo = isOpen};
}

Progress GetHelp() {
    return {.schedule = fmt::format("{}/{}", GetAnnex().backroptnum(), singleValue::GetInt("BROKE_TIME")),
            .canGo = false};  // it comes when it is needed
}

Progress GetVideos() {
    const auto& ladder = Rewards::Get().mCurRewardFromAdsItemList;
    const auto gained = std::ranges::count_if(ladder, [](auto& r) { return r->isgained(); });
    // With an empty ladder 0 equals 0: the row reads "0/0", counts as done and has no button.
    const bool isDone = gained == std::ssize(ladder);
    return {.schedule = fmt::format("{}/{}", gained, ladder.size()), .isDone = isDone, .canGo = !isDone};
}

Progress GetRounds() {
    const int got = OnlineReward::GetRewardsNum();
    // Four rewards give "4/5" with the button; the fifth swaps the button for the done mark.
    return {.schedule = fmt::format("{}/5", got), .isDone = got >= 5, .canGo = got < 5};
}

Progress GetLessons() {
    // The hook may be unset. The lessons then count as not done, and the button stays.
    const auto& areAllDone = RoomHooks::Get().lessons.areAllDone;
    const bool isDone = areAllDone && areAllDone();
    return {.isDone = isDone, .canGo = !isDone};
}

// Holds functions rather than values, so each painting reads the player's present state. The keys
// are views of string literals, which live as long as the program. The last entry tests a single
// bit: a reward value of 24 contains 16 and hides the row, 8 does not and shows it.
const std::map<std::string_view, Progress (*)()> kProgress = {
    {"sevenDayDaily_view", GetSignIn},
    {"broke_help_view", GetHelp},
    {"rewardsFromAds_view", GetVideos},
    {"PlayInfo_view", GetRounds},
    {"tutorial_view", GetLessons},
    {"dial_view", [] { return Progress{.isShown = false}; }},
    {kFacebook, [] { return Progress{.isShown = !IsWithFacebook()}; }},
    {"feedback_view", [] { return Progress{.isShown = !GetAnnex().comment()}; }},
    {"fbreward_view", [] { return Progress{.isShown = !(GetAnnex().reward() & 16)}; }},
};

}  // namespace

const ViewNodes<allActive_view::Nodes> allActive_view::kNodes(
    "allActive_view", {{"maskBg_tr", &Nodes::mask},
                       {"ViewNode_tr/btnClose_tr", &Nodes::close},
                       {"ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr", &Nodes::row},
                       {"ViewNode_tr/rankListNode_tr/bg/rankScroll_tr/Viewport/rankList_tr", &Nodes::rows},
                       {"ViewNode_tr/titleNode/title_txt", &Nodes::title}});

void allActive_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
}

void allActive_view::OnShow(const Args& args) {
    // Has to come before the painting, which only walks the rows that InitData() has put into
    // _itemList.
    InitData();
    RefAllActiveState();
    PopPage::OnShow(args);
}

void allActive_view::InitData() {
    const auto& table = XLuaMgr::Instance()->all_active;
    ShowText(mNodes.title, Localization::GetStr("ACTIVE_LIST"));
    // Runs up to and including the length and skips absent keys, so the table may start at 0 or at
    // 1: a length of 3 tries 0, 1, 2 and 3.
    for (int i = 0; i <= table.GetLength(); ++i) {
        if (!table.ContainKey_int(i)) continue;
        Node* copy = mNodes.row->Clone(mNodes.rows.Get());
        // Switched on explicitly, so the row it is cloned from may itself be hidden.
        copy->SetActive(true);
        const Row row = kRow.Find(copy);
        ShowText(row.title, Localization::GetStr(table.GetStr(i, "title")));
        ShowText(row.detail, Localization::GetStr(table.GetStr(i, "content")));
        row.icon->SetSprite("ui_atlas/lobby/" + table.GetStr(i, "text"));
        row.icon->SetNativeSize();
        const std::string target = table.GetStr(i, "open_interface");
        // Captures the target by value, since the string ends with this pass of the loop.
        ButtonWarp::Get(row.go, kClick)->SetClickFunc([this, target] { Go(target); });
        _itemList.emplace_back(target, copy);
    }
}

void allActive_view::RefAllActiveState() {
    for (auto& [target, node] : _itemList) {
        const auto paint = kProgress.find(target);
        const Progress now = paint == kProgress.end() ? Progress() : paint->second();
        node->SetActive(now.isShown);
        const Row row = kRow.Find(node.Get());
        ShowText(row.schedule, now.schedule);
        // Targets without steps leave the schedule empty, and its node is then switched off.
        row.schedule->GetNode()->SetActive(!now.schedule.empty());
        ShowNode(row.done, now.isDone);
        ShowNode(row.go, now.canGo);
    }
}

void allActive_view::Go(const std::string& target) {
    // A second tap while the popup is closing must not open another view.
    if (IsClosing()) return;
    Close();
    // Neither this target nor the lessons are opened as a view by name, so both branch off before
    // OpenView().
    if (target == kFacebook) return ChangeAccount(eFaceBook);
    if (target == "tutorial_view") return OpenLessons();
    Args args;
    // The only target that is handed an argument; the others open with none.
    if (target == "PlayInfo_view") args = {PlayMethodType::Play_MalayRy_4};
    UIManager::Instance()->OpenView(target, args);
}

}  // namespace cr
