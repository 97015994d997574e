#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets.h"
#include "engine/math.h"

namespace cr {

/// The settings of one widget in a template, as its author wrote them (assets/prefab/README.md has the notation). A
/// wrong type logs file and place and counts as missing. "1", "2", … are the settings without a name.
class Props {
public:
    virtual ~Props() = default;
    virtual bool Has(std::string_view key) const = 0;
    virtual float Number(std::string_view key, float otherwise = 0) const = 0;
    virtual bool Flag(std::string_view key, bool otherwise = false) const = 0;
    virtual std::string Text(std::string_view key, std::string_view otherwise = "") const = 0;
    virtual Color GetColor(std::string_view key, Color otherwise = {}) const = 0;  ///< "#RRGGBB[AA]" or a theme name
    virtual Vec2 Pair(std::string_view key, Vec2 otherwise = {0, 0}) const = 0;
    virtual Vec4 Four(std::string_view key, Vec4 otherwise = {0, 0, 0, 0}) const = 0;
    virtual std::vector<std::string> Texts(std::string_view key) const = 0;
    virtual std::vector<float> Numbers(std::string_view key) const = 0;
    /// Settings within settings, such as the time lines of an effect: one by its name, all names in alphabetical
    /// order, and what stands in a list without names. Valid as long as the reader runs.
    virtual std::shared_ptr<Props> Part(std::string_view key) const = 0;
    virtual std::vector<std::string> GetNames() const = 0;
    virtual std::vector<std::shared_ptr<Props>> GetList() const = 0;
    virtual SpritePtr GetSprite(std::string_view key) const = 0;
    /// A node of the same template by its path from the widget's own node ("." is that node, "../" the one above).
    virtual Node* GetNode(std::string_view key) const = 0;
    virtual void Complain(std::string_view what) const = 0;  ///< with file and place
};

/// Makes a component of a template's node: `image = { sprite = "ui_atlas/common/panel" }` calls the reader "image".
/// Every room registers its own widgets, once, at start. `main` is the setting meant by a bare value: with "sprite",
/// `image = "ui_atlas/common/panel"` says the same.
/// All nodes stand before the first reader runs, and the readers run in the order of their registration, each over
/// the whole tree: a toggle registered after the image finds the image that is its mark.
using WidgetReader = std::function<void(Node*, const Props&)>;
void RegisterWidget(std::string_view name, WidgetReader reader, std::string_view main = "");
/// A special image or text, written beside the plain one: `circle = true, image = "…"`. It is there before all others,
/// which then set it.
void RegisterKind(std::string_view name, WidgetReader reader);

/// What a view looks for in its template, declared beside the view's code, so that a check finds what is missing:
///     static const ViewPaths kPaths("prefab/ui/lobby_view", {"top/head_img", "games_tr"});
struct ViewPaths {
    struct Entry {
        std::string path;
        std::vector<std::string> children;
    };
    ViewPaths(std::string_view path, std::vector<std::string> children);
    static const std::vector<Entry>& GetAll();
};

/// Reads every template and returns all faults, a line each: errors, unknown settings, missing sprites and nodes, and
/// paths that a view asks for in vain.
std::vector<std::string> CheckTemplates(Assets& assets);

}  // namespace cr
