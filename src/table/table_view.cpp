/*
 * Runs what the views of all tables have in common, and changes views between rounds. MakeBar
 * finds the buttons below a node and builds the bar on them; chat messages on the bus then keep
 * the badge up to date. The view created last is remembered, and the back key presses its leave
 * button. The free functions at the end replace a table's view or clear away what lies over it.
 */
#include "table/table_view.h"

#include "contracts/common.pb.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/when_resized.h"
#include "lobby/chat_red_point.h"
#include "lobby/entry_util.h"
#include "lobby/view_parts.h"
#include "table/scene.h"
#include "table/tutorial.h"

namespace cr {

const ViewNodes<TableView::Nodes> TableView::kBarNodes("teenPatti_view",
                                                       {{"btnsParent/btnChat_tr/chatRedPoint_tr", &Nodes::badge},
                                                        {"btnsParent/btnChat_tr/chatRedPoint_tr/chatRedPointTips_txt",
                                                         &Nodes::unread},
                                                        {"Down_tr/BtnSwitchTable_tr", &Nodes::switches, kMayLack},
                                                        {"Down_tr/btnBack_tr", &Nodes::leave, kMayLack}});
/// At some tables the button that leaves has another name.
const ViewNodes<TableView::Nodes> TableView::kOtherLeave("poker_view", "commonBtns_tr",
                                                         {{"Down_tr/BtnClose_tr", &Nodes::leave}});

// Heard from OnCreate to OnDestroy; both lists must match, so both loops use this one.
static constexpr eMsg kChat[] = {eMsg::eGameChatInput, eMsg::eClearGameChat};

TableView::~TableView() = default;

void TableView::OnCreate() {
    UIBase::OnCreate();
    for (eMsg id : kChat) MsgMgr::Instance()->Regist(id, this);
    BackKey::Set(GetNode(), &AskToLeave);
    sNow = this;
}

/// Until the camera is there, seats and panels would float on the wall.
void TableView::OnShow(const Args& args) {
    constexpr float kFade = .3f;
    UIBase::OnShow(args);
    if (!SceneUIInfoMgr::Instance()->IsComing()) return;
    auto* all = GetNode()->GetOrAdd<OpacityGroup>();
    all->SetAlpha(0);
    // The delay makes the fade end just as the camera arrives: for a way of 1 second it would
    // start at .7.
    FadeTo(all, 1, kFade).SetDelay(SceneUIInfoMgr::kWay - kFade);
}

void TableView::OnDestroy() {
    for (eMsg id : kChat) MsgMgr::Instance()->UnRegist(id, this);
}

void TableView::OnRelease() {
    UIBase::OnRelease();
    Tell(eMsg::eGameViewClose);
}

void TableView::MakeBar(Node* bar, eRulesPage rules, Node* top) {
    mBarNodes = kBarNodes.Find(bar);
    // Fills the gap in the same set of nodes, so the rest of the code needn't know which name the
    // button had.
    if (!mBarNodes.leave) kOtherLeave.Find(bar, mBarNodes);
    Delegate<Node*()> getTop;
    // Held as a Ref and looked up on each call, since the bar keeps this function for later.
    if (top) getTop = [top = Ref<Node>(top)] { return top.Get(); };
    mBar = std::make_unique<GameCommonBtn>(bar, getTop, [rules] { OpenRules(rules); });
    // A private table has no like.
    if (const auto* detail = GinEntryUtil::GetNowGameDetail(); detail && !detail->host().empty())
        ShowNode(mBarNodes.switches, false);
    // Lines may have come before the bar was there, so the badge is set once without waiting for a
    // message.
    ShowUnread();
}

void TableView::LeanOverTable() {
    const auto lean = [] { SceneUIInfoMgr::Instance()->LeanOverTable(); };
    lean();
    // After a change of size the camera must lean first; what is laid anew on eFreshUI then finds
    // it in its new place.
    GetNode()->Add<WhenResized>([lean] {
        lean();
        Tell(eMsg::eFreshUI);
    });
}

void TableView::CloseMenu() {
    if (mBar) mBar->HidePanels();
}

// Which message it was doesn't matter, as the count is read afresh from ChatRedPoint.
bool TableView::HandleMsg(int, eMsg, const Extra&) {
    ShowUnread();
    return false;
}

void TableView::AskToLeave() {
    // Pressing the real button keeps one way out for both, whatever the game has tied to it.
    if (sNow && sNow->mBarNodes.leave) sNow->mBarNodes.leave->Get<ButtonWarp>()->Press();
}

void TableView::ShowUnread() {
    constexpr int kMostShown = 50;
    // Messages are heard from OnCreate on, which can be before MakeBar has found the badge.
    if (!mBarNodes.badge) return;
    const int unread = ChatRedPoint::Instance()->Count();
    mBarNodes.badge->SetLocalScale(unread > 0 ? 1.f : 0.f);
    // 7 unread lines show as 7, 73 as 50, and none as an empty text under a badge scaled to
    // nothing.
    ShowText(mBarNodes.unread, unread > 0 ? std::to_string(std::min(unread, kMostShown)) : "");
}

void ShowTable(std::string_view view) {
    const Node* last = Node::FindInScene(fmt::format("UGUI/Root/{}", view));
    const auto* old = last ? last->Get<TableView>() : nullptr;
    // Must be read before the old view closes below; -1 stands for no old bar.
    const int panel = old && old->GetBar() ? old->GetBar()->GetOpenPanel() : -1;
    auto* ui = UIManager::Instance();
    last ? ui->CloseView(view) : ui->CloseAll(false);
    auto* table = dynamic_cast<TableView*>(ui->OpenBelow(view));
    if (table && table->GetBar()) table->GetBar()->OpenPanel(panel);
}

void CloseOverTable(const UIBase* table, std::initializer_list<const char*> pages) {
    auto* ui = UIManager::Instance();
    // Pages that aren't open are passed over, so a caller can name all that might be.
    for (const char* page : pages)
        if (const Node* view = ui->UiParent()->Find(page)) ui->CloseView(page, view->Get<UIBase>());
    if (table) Engine::Get().GetInput().Arrives(table->GetNode());
}

void CloseAllOverTable(const UIBase* table) {
    // A lesson's table keeps what lies over it. Without a table the views close even in a lesson.
    if (table && Tutorial::IsInTutorial()) return;
    // Broadcasts that came during the result are still to be read, and a new rank is shown only once.
    UIManager::Instance()->CloseAll(
        false, {table ? table->GetNode()->GetName() : "", "purchase_sheet", "horseLamp_view", "rankUpdate_view"});
    // With no pages named this closes nothing more; it just tells the input that the table
    // arrives, after the rest has closed.
    CloseOverTable(table, {});
}

}  // namespace cr
