#pragma once
#include <memory>
#include <vector>

#include "engine/draw_tree.h"
#include "engine/renderer.h"

namespace cr::gl {

/// All that a frame draws, back to front.
struct Scene {
    /// A place in the order of drawing: before this item of this list.
    struct Cut {
        size_t list = 0, item = 0;
        auto operator<=>(const Cut&) const = default;
    };
    static constexpr Cut kEnd{DrawTree::kNone, 0};

    struct Solid {
        std::shared_ptr<const std::vector<MeshView::Point>> points;
        TexturePtr texture;
        Mat4 toWorld;
        Color color;
        bool lit;
        bool operator==(const Solid&) const = default;
    };
    /// What one camera draws.
    struct Pass {
        Mat4 toClip;
        bool clears;
        Color background;
        size_t solids, lists;  ///< where its own end
        bool operator==(const Pass&) const = default;
    };
    std::vector<Pass> passes;
    std::vector<Solid> solids;
    std::vector<DrawTree::List*> lists;
    Color dimming;
    bool operator==(const Scene&) const = default;

    /// cameras: by their depth.
    void Collect(const std::vector<Camera*>& cameras, const std::vector<MeshView*>& meshes, const DrawTree& tree,
                 const Color& dims);
    /// The lowest item that looks different since the tree's last update.
    Cut GetLowestChange() const;
    /// Where that ends which is more than flat pictures: the model of a table. The pointer tells it from another.
    std::pair<Cut, const void*> FindModel() const;
};

}  // namespace cr::gl
