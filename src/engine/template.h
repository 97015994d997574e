#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets.h"
#include "engine/math.h"

namespace cr {

/// The settings of one widget in a template, as its author wrote them. A wrong type logs file and place and counts
/// as missing.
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
    virtual SpritePtr GetSprite(std::string_view key) const = 0;
    /// A node of the same template by its path from the widget's own node; given once the whole tree stands.
    virtual Node* GetNode(std::string_view key) const = 0;
    virtual void Complain(std::string_view what) const = 0;  ///< with file and place
};

/// Makes a component of a template's node: `image = { sprite = "ui_atlas/common/panel" }` calls the reader "image".
/// Every room registers its own widgets, once, at start.
using WidgetReader = std::function<void(Node*, const Props&)>;
void RegisterWidget(std::string_view name, WidgetReader reader);

}  // namespace cr
