#include "gallery/gallery.h"

#include "core/localization.h"
#include "core/system_setting.h"
#include "core/transform_helper.h"
#include "core/ui_manager.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "gallery/card_table.h"
#include "gallery/pages.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/gallery",
                       {"rail_tr/pages_tr/tab_tr/on_img/label_txt", "rail_tr/language_tr", "page_tr", "menu_btn"});

struct Page {
    std::string name;
    GalleryPage build;
    bool wholeScreen;
};
std::vector<Page>& Pages() {
    static std::vector<Page> pages;
    return pages;
}

}  // namespace

void AddGalleryPage(std::string name, GalleryPage build, bool wholeScreen) {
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
    TransformHelper::GenList<Toggle>(
        GetNode()->Find("rail_tr/pages_tr"), static_cast<int>(Pages().size()),
        [this](int i, Toggle* tab) {
            const std::string& name = Pages()[static_cast<size_t>(i)].name;
            tab->GetNode()->SetName(name);
            for (auto path : {"label_txt", "on_img/label_txt"}) tab->GetNode()->Find<Text>(path)->SetText(name);
            tab->onChange.Set([this, name](bool on) {
                if (on) ShowPage(name);
            });
            tab->SetOn(i == 0);
        },
        false);

    Node* rail = GetNode()->Find("rail_tr");
    GetNode()->Find<Button>("menu_btn")->onClick.Set([rail] { rail->SetActive(!rail->IsSelfActive()); });

    // In the order of the list in the template.
    static constexpr const char* kLanguages[] = {"eng", "chn", "hin", "guj", "mar", "ban", "urd"};
    auto* language = GetNode()->Find<DropDown>("rail_tr/language_tr");
    const std::string now = SystemSetting::Instance()->Language();
    language->SetValue(static_cast<int>(std::find(std::begin(kLanguages), std::end(kLanguages), now) - kLanguages),
                       false);
    language->onChange.Set([](int i) { Localization::ChangeLanguage(kLanguages[i]); });
}

void Gallery::ChoosePage(std::string_view name) {
    Node* tab = GetNode()->Find("rail_tr/pages_tr")->Find(name);
    if (tab) tab->Get<Toggle>()->SetOn(true);
}

void Gallery::ShowPage(std::string_view name) {
    if (mPage == name) return;
    for (Page& p : Pages()) {
        if (p.name != name) continue;
        mPage = name;
        Node* place = GetNode()->Find("page_tr");
        place->DestroyChildren();
        if (p.wholeScreen)
            place->Stretch();
        else
            place->Stretch(256, 12, 12, 12);
        GetNode()->Get<Image>()->SetEnabled(!p.wholeScreen);
        GetNode()->Find("rail_tr")->SetActive(!p.wholeScreen);
        GetNode()->Find("menu_btn")->SetActive(p.wholeScreen);
        Node* page = Node::CreateRect(name, place);
        page->Stretch();
        p.build(page);
        return;
    }
}

}  // namespace cr
