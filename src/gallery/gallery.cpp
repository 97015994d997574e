/*
 * Keeps the list of pages and shows one of them at a time in the gallery's view. Regist makes the
 * view and the pages known; when the view opens, OnCreate makes a tab for each page in the list,
 * and a tab that is switched on has its page built afresh. The list belongs to no view and is read
 * once for the tabs, so pages have to be added before the view opens.
 */
#include "gallery/gallery.h"

#include "core/localization.h"
#include "core/system_setting.h"
#include "core/transform_helper.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/widgets.h"
#include "gallery/card_table.h"
#include "gallery/pages.h"

namespace cr {
namespace {

struct TabNodes {
    std::array<Text*, 2> labels;
};
// A tab carries its name twice, the second time below on_img, so both texts are set together.
const ViewNodes<TabNodes> kTab("gallery", "rail_tr/pages_tr/tab_tr",
                               {{"{}", &TabNodes::labels, {"label_txt", "on_img/label_txt"}}});

struct Page {
    std::string name;
    GalleryPage build;
    bool wholeScreen;
};
// Made at the first call, so pages can be added even while other static objects are being set up.
std::vector<Page>& Pages() {
    static std::vector<Page> pages;
    return pages;
}

}  // namespace

const ViewNodes<Gallery::Nodes> Gallery::kNodes("gallery", {{"rail_tr", &Nodes::rail},
                                                            {"rail_tr/pages_tr", &Nodes::tabs},
                                                            {"rail_tr/language_tr", &Nodes::languages},
                                                            {"page_tr", &Nodes::place},
                                                            {"menu_btn", &Nodes::menu}});

void AddGalleryPage(std::string name, GalleryPage build, bool wholeScreen) {
    // A page added again under the same name replaces the old one and moves to the end, so calling
    // Regist repeatedly does not lengthen the list.
    std::erase_if(Pages(), [&](Page& p) { return p.name == name; });
    Pages().push_back({std::move(name), std::move(build), wholeScreen});
}

std::vector<std::string> Gallery::GetPages() {
    std::vector<std::string> names;
    for (Page& p : Pages()) names.push_back(p.name);
    return names;
}

void Gallery::Regist() {
    UIManager::RegistView<Gallery>("gallery");
    AddOwnPages();
    AddGalleryPage("Card table", CardTable::Make, true);
}

void Gallery::OnCreate() {
    UIBase::OnCreate();
    mNodes = kNodes.Find(GetNode());
    TransformHelper::GenList<Toggle>(
        mNodes.tabs.Get(), static_cast<int>(Pages().size()),
        [this](int i, Toggle* tab) {
            const std::string& name = Pages()[static_cast<size_t>(i)].name;
            tab->GetNode()->SetName(name);
            for (Text* label : kTab.Find(tab->GetNode()).labels) label->SetText(name);
            // The name is captured as a copy, since a reference into the list would not survive a
            // change to it.
            tab->onChange.Set([this, name](bool on) {
                if (on) ShowPage(name);
            });
            // Comes after onChange is set, so that switching on the first tab opens its page.
            tab->SetOn(i == 0);
        },
        false);

    Node* rail = mNodes.rail.Get();
    mNodes.menu->onClick.Set([rail] { rail->SetActive(!rail->IsSelfActive()); });

    // In the order of the list in the template.
    static constexpr const char* kLanguages[] = {"eng", "chn", "hin", "guj", "mar", "ban", "urd"};
    DropDown* language = mNodes.languages.Get();
    const std::string now = SystemSetting::Instance()->Language();
    // The place in the array is the index in the list: "hin" gives 2.
    language->SetValue(static_cast<int>(std::find(std::begin(kLanguages), std::end(kLanguages), now) - kLanguages),
                       false);
    language->onChange.Set([](int i) { Localization::ChangeLanguage(kLanguages[i]); });
}

// Goes through the tab, so that the list and the page shown agree. An unknown name changes
// nothing.
void Gallery::ChoosePage(std::string_view name) {
    Node* tab = mNodes.tabs->Find(name);
    if (tab) tab->Get<Toggle>()->SetOn(true);
}

void Gallery::ShowPage(std::string_view name) {
    // The page that is already shown keeps its state instead of being built again.
    if (mPage == name) return;
    for (Page& p : Pages()) {
        if (p.name != name) continue;
        mPage = name;
        Node* place = mNodes.place.Get();
        place->DestroyChildren();
        if (p.wholeScreen)
            place->Stretch();
        else
            place->Stretch(256, 12, 12, 12);
        GetNode()->Get<Image>()->SetEnabled(!p.wholeScreen);
        mNodes.rail->SetActive(!p.wholeScreen);
        mNodes.menu->GetNode()->SetActive(p.wholeScreen);
        Node* page = Node::CreateRect(name, place);
        page->Stretch();
        p.build(page);
        return;
    }
}

}  // namespace cr
