/*
 * Joins buttons, marks and pages into numbered tabs and switches between them. Set ties a click on
 * each button to Choose, which shows one tab's mark and page, hides the others and tells the owner
 * last. Set itself chooses nothing: until Choose runs, marks and pages stay as they were.
 */
#include "core/tabs.h"

#include "core/button_warp.h"

namespace cr {

std::vector<Tabs::Tab> Tabs::Join(std::span<const Ref<Node>> buttons, std::span<const Ref<Node>> marks,
                                  std::span<const Ref<Node>> pages) {
    std::vector<Tab> tabs;
    // The buttons set the length, so marks and pages must be at least as long.
    for (size_t i = 0; i < buttons.size(); ++i) tabs.push_back({buttons[i], marks[i], pages[i]});
    return tabs;
}

Tabs* Tabs::Set(Node* view, std::vector<Tab> tabs, Delegate<void(int)> then) {
    auto* row = view->GetOrAdd<Tabs>();
    row->mTabs = std::move(tabs);
    row->mThen = std::move(then);
    for (int i = 0; i < std::ssize(row->mTabs); ++i)
        if (Node* button = row->mTabs[i].button.Get())
            ButtonWarp::Get(button, kClick)->SetClickFunc([row = Ref(row), i] {
                if (row) row->Choose(i);
            });
    return row;
}

void Tabs::Choose(int tab) {
    mChosen = tab;
    for (int i = 0; i < std::ssize(mTabs); ++i) {
        if (const auto& mark = mTabs[i].mark) mark->SetActive(i == tab);
        if (const auto& page = mTabs[i].page) page->SetActive(i == tab);
    }
    mThen(tab);
}

}  // namespace cr
