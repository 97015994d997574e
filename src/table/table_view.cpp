#include "table/table_view.h"

#include "contracts/common.pb.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/view_parts.h"
#include "table/table_messages.h"

namespace cr {

static constexpr eMsg kChat[] = {eMsg::eGameChatInput, eMsg::eClearGameChat};

TableView::~TableView() = default;

void TableView::OnCreate() {
    UIBase::OnCreate();
    for (eMsg id : kChat) MsgMgr::Instance()->Regist(id, this);
    BackKey::Set(GetNode(), {this, &TableView::LeaveByKey});
}

void TableView::OnDestroy() {
    for (eMsg id : kChat) MsgMgr::Instance()->UnRegist(id, this);
}

void TableView::OnRelease() {
    UIBase::OnRelease();
    MsgMgr::Instance()->SendMsg(0, eMsg::eGameViewClose);
}

void TableView::MakeBar(Node* bar, eRulesPage rules, Node* top) {
    mRoot = bar;
    Delegate<Node*()> getTop;
    if (top) getTop = [top = Ref<Node>(top)] { return top.Get(); };
    mBar = std::make_unique<GameCommonBtn>(bar, getTop, [rules] { OpenRules(rules); });
    // A private table has no like.
    if (const auto* detail = GinEntryUtil::GetNowGameDetail(); detail && !detail->host().empty())
        ShowPart(bar, "Down_tr/BtnSwitchTable_tr", false);
    ShowUnread();
}

void TableView::CloseMenu() {
    if (mBar) mBar->HidePanels();
}

bool TableView::HandleMsg(int, eMsg, const Extra&) {
    ShowUnread();
    return false;
}

void TableView::LeaveByKey() {
    if (!mRoot) return;
    for (const char* leave : {"Down_tr/btnBack_tr", "Down_tr/BtnClose_tr"})
        if (Node* button = mRoot->Find(leave)) {
            button->Get<ButtonWarp>()->Press();
            break;
        }
}

void TableView::ShowUnread() {
    constexpr int kMostShown = 50;
    Node* badge = mRoot ? mRoot->Find("btnsParent/btnChat_tr/chatRedPoint_tr") : nullptr;
    if (!badge) return;
    const int unread = TableMessages::CountUnread();
    badge->SetLocalScale(unread > 0 ? 1.f : 0.f);
    ShowText(badge, "chatRedPointTips_txt", unread > 0 ? std::to_string(std::min(unread, kMostShown)) : "");
}

void ShowTable(std::string_view view) {
    const Node* last = Node::FindInScene(fmt::format("UGUI/Root/{}", view));
    const auto* old = last ? last->Get<TableView>() : nullptr;
    const int panel = old && old->GetBar() ? old->GetBar()->GetOpenPanel() : -1;
    auto* ui = UIManager::Instance();
    last ? ui->CloseView(view) : ui->CloseAll(false);
    auto* table = dynamic_cast<TableView*>(ui->OpenBelow(view));
    if (table && table->GetBar()) table->GetBar()->OpenPanel(panel);
}

}  // namespace cr
