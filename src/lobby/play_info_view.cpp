#include "lobby/play_info_view.h"

#include <algorithm>

#include "core/button_warp.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/view_nodes.h"
#include "lobby/entry_util.h"
#include "lobby/play_info_panel.h"
#include "lobby/view_parts.h"

namespace cr {

namespace {

struct TabNodes {
    Node *plain, *chosen;
    std::array<Text*, 2> labels;
};
const ViewNodes<TabNodes> kTab("PlayInfo_view", "ViewNode_tr/tabsNode_tr/game_1",
                               {{"normal", &TabNodes::plain},
                                {"choose", &TabNodes::chosen},
                                {"{}/label_txt", &TabNodes::labels, {"normal", "choose"}}});

}  // namespace

const ViewNodes<PlayInfo_view::Nodes> PlayInfo_view::kNodes("PlayInfo_view",
                                                            {{"maskBg_tr", &Nodes::mask},
                                                             {"ViewNode_tr/btnClose_tr", &Nodes::close},
                                                             {"ViewNode_tr/tabsNode_tr", &Nodes::tabs}});

void PlayInfo_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // It doesn't unfold: whoever knows where a stake lies finds it there at once.
    PopUIAnimation::Instance()->InitAnimation(GetNode());
    ComeUp(GetNode());
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
    const auto type = static_cast<PlayMethodType>(args.Int(0));
    if (const GameSign* game = GinEntryUtil::GetSign(type); game && !game->tile.empty()) AddTab(type);
    if (Node* tabs = mNodes.tabs.Get())
        for (int i = 0; i < tabs->GetChildCount(); ++i)
            ButtonWarp::Get(tabs->GetChild(i), kClick)->SetClickFunc([this, i] { OnSwitchTab(i); });
    if (type == PlayMethodType::Play_Private)
        _Base = GetNode()->Add<GameDetail_PrivateTable>();
    else
        _Base = GetNode()->Add<GameDetail_PublicTable>();

    const auto tab = std::ranges::find(types, type);
    MarkTab(tab == types.end() ? -1 : static_cast<int>(tab - types.begin()));
    _Base->InitData(type);
}

void PlayInfo_view::AddTab(PlayMethodType type) {
    Node* tabs = mNodes.tabs.Get();
    if (!tabs || !tabs->GetChildCount() || std::ranges::count(types, type)) return;
    types.push_back(type);
    Node* tab = tabs->GetChild(0)->Clone(tabs);
    const std::string& title = GinEntryUtil::GetSign(type)->title;
    for (Text* label : kTab.Find(tab).labels) {
        if (auto* words = label->Get<LocalizeText>()) words->localKey = title;
        Localization::SetTxt(label, title);
    }
}

void PlayInfo_view::OnSwitchTab(int index) {
    if (index >= static_cast<int>(types.size())) return;
    MarkTab(index);
    _Base->InitData(types[index]);
}

void PlayInfo_view::MarkTab(int index) {
    Node* tabs = mNodes.tabs.Get();
    for (int i = 0; tabs && i < tabs->GetChildCount(); ++i) {
        const TabNodes tab = kTab.Find(tabs->GetChild(i));
        ShowNode(tab.plain, i != index);
        ShowNode(tab.chosen, i == index);
    }
}

void PlayInfo_view::OnHide() {
    UIBase::OnHide();
    if (_Base) _Base->Destroy();
}

}  // namespace cr
