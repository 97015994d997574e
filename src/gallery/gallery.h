#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "core/ui_base.h"
#include "core/view_nodes.h"

namespace cr {

class Button;
class DropDown;

/// Fills an empty rectangle, some 1000 x 690 at least. What it leaves running ends with the page.
using GalleryPage = std::function<void(Node* page)>;
/// Before the gallery opens. Pages stand in the order in which they came.
/// A page for the whole screen has no ground, and the list of pages behind a button.
void AddGalleryPage(std::string name, GalleryPage build, bool wholeScreen = false);

/// Every widget and effect that the views are made of, to be tried by hand: the living manual.
class Gallery : public UIBase {
public:
    /// Makes the view "gallery" and its own pages known.
    static void Regist();
    static std::vector<std::string> GetPages();

    void ChoosePage(std::string_view name);  ///< as if chosen from the list
    const std::string& GetPage() const { return mPage; }
    void OnCreate() override;

private:
    void ShowPage(std::string_view name);
    struct Nodes {
        Ref<Node> rail, tabs;
        Ref<DropDown> languages;
        Ref<Node> place;
        Ref<Button> menu;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    std::string mPage;
};

}  // namespace cr
