#include "lobby/play_info_view.h"

#include <algorithm>

#include "core/button_warp.h"
#include "core/localization.h"
#include "engine/template.h"
#include "lobby/entry_util.h"
#include "lobby/play_info_panel.h"
#include "lobby/view_parts.h"

namespace cr {

static const ViewPaths kPaths("prefab/ui/PlayInfo_view", {"maskBg_tr", "ViewNode_tr/titleNode/title_txt",
                                                          "ViewNode_tr/tabsNode_tr", "ViewNode_tr/btnClose_tr"});

void PlayInfo_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    CloseBy({"maskBg_tr", "ViewNode_tr/btnClose_tr"});
    const auto type = static_cast<PlayMethodType>(args.Int(0));
    if (const GameSign* game = GinEntryUtil::GetSign(type); game && !game->tile.empty()) AddTab(type);
    if (Node* tabs = GetNode()->Find("ViewNode_tr/tabsNode_tr"))
        for (int i = 0; i < tabs->GetChildCount(); ++i)
            ButtonWarp::Get(tabs->GetChild(i), 2)->SetClickFunc([this, i] { OnSwitchTab(i); });
    if (type == PlayMethodType::Play_Private)
        _Base = GetNode()->Add<GameDetail_PrivateTable>();
    else
        _Base = GetNode()->Add<GameDetail_PublicTable>();

    const auto tab = std::ranges::find(types, type);
    MarkTab(tab == types.end() ? -1 : static_cast<int>(tab - types.begin()));
    _Base->InitData(type);
}

void PlayInfo_view::AddTab(PlayMethodType type) {
    Node* tabs = GetNode()->Find("ViewNode_tr/tabsNode_tr");
    if (!tabs || !tabs->GetChildCount() || std::ranges::count(types, type)) return;
    types.push_back(type);
    Node* tab = tabs->GetChild(0)->Clone(tabs);
    const std::string& title = GinEntryUtil::GetSign(type)->title;
    for (const char* label : {"normal/label_txt", "choose/label_txt"}) {
        if (auto* words = tab->Find<LocalizeText>(label)) words->localKey = title;
        Localization::SetTxt(tab->Find<Text>(label), title);
    }
    constexpr float kGap = 10;
    const float height = (tabs->GetSize().y + kGap) / static_cast<float>(types.size()) - kGap;
    for (Node* each : tabs->GetChildren()) each->SetSize({each->GetSize().x, height});
}

void PlayInfo_view::OnSwitchTab(int index) {
    if (index >= static_cast<int>(types.size())) return;
    MarkTab(index);
    _Base->InitData(types[index]);
}

void PlayInfo_view::MarkTab(int index) {
    Node* tabs = GetNode()->Find("ViewNode_tr/tabsNode_tr");
    for (int i = 0; tabs && i < tabs->GetChildCount(); ++i) {
        ShowPart(tabs->GetChild(i), "normal", i != index);
        ShowPart(tabs->GetChild(i), "choose", i == index);
    }
}

void PlayInfo_view::OnHide() {
    UIBase::OnHide();
    if (_Base) _Base->Destroy();
}

}  // namespace cr
