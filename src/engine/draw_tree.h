#pragma once
#include <array>
#include <memory>
#include <vector>

#include "engine/canvas.h"
#include "engine/graphic.h"

namespace cr {

/// The scene's graphics as triangles in the world, ready to draw: a list for each canvas that is ordered on its own.
/// A list lives as long as its canvas, and only what changed is written to it again.
class DrawTree {
public:
    /// The most textures that a batch can take from, so that texts between pictures do not part it.
    static constexpr uint32_t kSlots = 4;

    /// `patience`: how many pixels a picture may move before it is drawn again, as long as it moves.
    explicit DrawTree(uint32_t slots, float patience = 0) : mSlots(slots), mPatience(patience) {}

    struct Vertex {
        Vec3 position;
        Vec2 uv;
        uint32_t color;  ///< premultiplied; without alpha it adds light
        uint32_t look;   ///< the texture's slot, and eLook
    };
    enum eLook : uint32_t { eGrey = 4, ePlain = 8, eUndimmed = 16 };

    /// A part of the screen, which reaches from -1 to 1.
    struct Box {
        Vec2 min{1e9f}, max{-1e9f};
        bool IsEmpty() const { return min.x >= max.x || min.y >= max.y; }
        void Add(Vec2 p) {
            min = glm::min(min, p);
            max = glm::max(max, p);
        }
        void Add(const Box& b) {
            if (b.IsEmpty()) return;
            min = glm::min(min, b.min);
            max = glm::max(max, b.max);
        }
        bool Meets(const Box& b) const {
            return min.x < b.max.x && b.min.x < max.x && min.y < b.max.y && b.min.y < max.y;
        }
        Box Cut(const Box& b) const { return {glm::max(min, b.min), glm::min(max, b.max)}; }
        float GetArea() const { return IsEmpty() ? 0 : (max.x - min.x) * (max.y - min.y); }
    };
    /// A few boxes that hold all that was added. Those that would waste little become one.
    class Boxes {
    public:
        void Clear() { mCount = 0; }
        void Add(Box b);
        const Box* begin() const { return mBoxes.data(); }
        const Box* end() const { return mBoxes.data() + mCount; }
        bool IsEmpty() const { return !mCount; }
        bool IsAll() const { return mCount == 1 && mBoxes[0].GetArea() > 3.99f; }

    private:
        static constexpr size_t kMost = 12;
        std::array<Box, kMost + 1> mBoxes;
        size_t mCount = 0;
    };

    struct Batch {
        std::array<const Texture*, kSlots> textures{};
        uint32_t textureCount = 0;
        bool multiplies = false, solid = false;
        bool hasLooks = false;  ///< more than one texture, plain colours or grey
        int mask = -1;
        uint32_t firstIndex = 0, indexCount = 0;
        size_t firstItem = 0, endItem = 0;
    };
    /// What changed and is not on the graphics card yet.
    struct Span {
        uint32_t from = ~0u, to = 0;
        bool IsEmpty() const { return from >= to; }
        void Add(uint32_t first, uint32_t count) {
            from = std::min(from, first);
            to = std::max(to, first + count);
        }
    };

    struct Item {
        Graphic* graphic;
        int group, mask;  ///< the nearest above, or -1
        TexturePtr texture{};
        bool multiplies = false, grey = false;
        uint32_t place = 0;
        uint32_t waiting = 0;  ///< the place that it will be drawn at, unless it goes on
        uint32_t slot = 0;
        uint32_t vertex = 0, vertexCount = 0, vertexRoom = 0, index = 0, indexRoom = 0;
        bool fresh = true;     ///< never written
        bool changed = true;   ///< in this update
        bool shifted = false;  ///< has another room than before
        Box box;               ///< of what was last written
        bool boxKnown = false;
        bool operator==(const Item& o) const { return graphic == o.graphic && group == o.group && mask == o.mask; }
    };
    struct Group {
        OpacityGroup* group;
        int parent;
        float alpha = -1;  ///< with those above
        bool changed = false;
        bool IsOf(const Group& o) const { return group == o.group; }
        bool operator==(const Group& o) const { return group == o.group && parent == o.parent; }
    };
    struct Clip {
        Mask* mask;
        int parent;
        glm::mat3 toShape{0};  ///< from the screen (GetScreenPlane) to a shape that reaches from -1 to 1
        bool circle = false;
        Vec2 fade{0};  ///< how much of the shape fades towards its lower and its upper edge
        Box bounds{};  ///< on the screen, with those above
        bool IsOf(const Clip& o) const { return mask == o.mask; }
        bool operator==(const Clip& o) const { return mask == o.mask && parent == o.parent; }
    };

    static constexpr size_t kNone = ~size_t{0};

    struct Outline {
        Canvas* canvas = nullptr;
        Camera* camera = nullptr;
        uint32_t layers = 0;  ///< that the camera saw
        std::vector<Item> items;
        std::vector<Group> groups;
        std::vector<Clip> masks;
    };
    struct List : Outline {
        Mat4 toClip{0};
        bool stale = true;        ///< some items are new or gone
        size_t modelEnd = 0;      ///< behind the last item that needs several samples a pixel
        size_t firstChanged = 0;  ///< the lowest item that looks different since the last update; kNone
        std::vector<Vertex> vertices;
        std::vector<uint32_t> indices;
        std::vector<Batch> batches;
        Span newVertices, newIndices;
        uint32_t buffers[3] = {};  ///< the renderer's: vertex array, vertices, indices
        size_t sizes[2] = {};      ///< of the last two
    };

    /// Edges between pixels are softened.
    void SetSmooth(bool on);
    /// Brings the lists up to date. `treeChanged`: graphics came, went or changed places.
    void Update(bool treeChanged);
    /// What looks different since then; all of the screen when that would take longer to find out.
    const Boxes& GetChanged() const { return mChanged; }
    static const Box& GetBox(const List& list, Item& item);
    /// Back to front, those of all cameras together.
    const std::vector<List*>& GetLists() const { return mOrdered; }
    /// With those that wait for another canvas.
    const std::vector<std::unique_ptr<List>>& GetAllLists() const { return mLists; }
    int GetRebuilt() const { return mRebuilt; }  ///< graphics written in the last update

private:
    struct Above {
        int outline = -1, group = -1, mask = -1;
    };
    void Collect();
    void Walk(Node* node, Above above);
    Above Open(Canvas* canvas, const Above& above);
    void Replace(List& list, Outline& by);
    bool IsNear(const List& list, const Item& item) const;
    void Touch(const List& list, Item& item);
    void Update(List& list);
    void UpdateMasks(List& list);
    void Arrange(List& list);
    void MakeBatches(List& list);
    void Write(List& list, Item& item);
    void WriteIndices(List& list, const Item& item);

    const uint32_t mSlots;
    const float mPatience;
    bool mSmooth = false;
    std::vector<std::unique_ptr<List>> mLists;
    std::vector<List*> mOrdered;
    std::vector<Outline> mOutlines;  ///< of the last walk; kept for their memory
    int mOutlineCount = 0;
    int mRebuilt = 0, mTouched = 0;
    Boxes mChanged;
};

}  // namespace cr
