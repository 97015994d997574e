#pragma once
#include <memory>
#include <vector>

#include "engine/draw_tree.h"
#include "engine/renderer.h"

namespace cr::gl {

/// All that a frame draws, back to front.
struct Scene {
    /// A place in the order of drawing: before this item of this list.
    struct Level {
        size_t list = 0, item = 0;
        auto operator<=>(const Level&) const = default;
    };
    static constexpr Level kEnd{DrawTree::kNone, 0};

    /// What one camera draws.
    struct Pass {
        Mat4 toClip;  ///< the lists have it too: here it tells that the camera has moved
        bool clears;
        Color background;
        size_t lists;  ///< where its own end
        bool operator==(const Pass&) const = default;
    };
    std::vector<Pass> passes;
    std::vector<DrawTree::List*> lists;
    Color dimming;
    bool operator==(const Scene&) const = default;

    /// cameras: by their depth.
    void Collect(const std::vector<Camera*>& cameras, const DrawTree& tree, const Color& dims);
    /// The lowest item that looks different since the tree's last update.
    Level GetLowestChange() const;
    /// Where that ends which is more than flat pictures: the model of a table. The pointer tells it from another.
    std::pair<Level, const void*> FindModel() const;
};

}  // namespace cr::gl
