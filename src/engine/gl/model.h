#pragma once
#include "engine/gl/painter.h"
#include "engine/gl/scene.h"
#include "engine/gl/targets.h"

namespace cr::gl {

/// The model of a table, below all flat pictures: it has edges in its midst, so it is drawn with several samples a
/// pixel, and kept as a picture of its own.
class Model {
public:
    /// From still to half and back: where the processor draws, a model that changes as a whole is drawn with one frame,
    /// smoothed and shown with the next.
    /// From still or half to rough, and back to still: while the whole model moves, nobody sees the steps at its edges,
    /// and smoothing them would cost half the frame. It is drawn like the rest; once it rests, all is drawn anew.
    enum eState { eStill, eHalf, eRough };
    eState state = eStill;
    bool moved = false;  ///< as a whole, in the last frame

    /// Looks for it in what is drawn now. True when it is another, and there is nothing to build on.
    bool Find(const Scene& scene, Vec2 size, int samples, const Context& context);
    /// True when they are new.
    bool MakeTargets(Vec2 size, int samples, const Context& context);

    void Draw(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts);
    /// One pixel of its samples.
    void Smooth(Vec2 size, const DrawTree::Boxes& parts);

    Scene::Cut end;  ///< it lies below this; nothing while it is rough
    Layer picture;
    Target samples;

private:
    const void* mLast = nullptr;  ///< tells it from another
};

}  // namespace cr::gl
