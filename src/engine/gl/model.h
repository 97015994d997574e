#pragma once
#include "engine/gl/painter.h"
#include "engine/gl/scene.h"
#include "engine/gl/targets.h"

namespace cr::gl {

/// The model of a table, below all flat pictures: it has edges in its midst, so it is drawn with several samples a
/// pixel, and kept as a picture of its own.
class Model {
public:
    /// Looks for it in what is drawn now. True when it is another, and there is nothing to build on.
    bool Find(const Scene& scene, Vec2 size, int samples, const Context& context);
    /// True when they are new.
    bool MakeTargets(Vec2 size, int samples, const Context& context);

    // While the whole model moves, nobody sees the steps at its edges, and smoothing them would cost half the frame. It
    // is drawn like the rest; once it rests, all is drawn anew.

    /// Once a frame: whether it changes as a whole. True when it has come to rest.
    bool Follow(const Scene& scene, bool changes);
    /// At once, for who wants a still picture. True when it moved.
    bool Rest(const Scene& scene);

    /// The parts that changed, into its picture.
    void Draw(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts);

    // Where the processor draws, a model that changes as a whole is drawn with one frame, smoothed and shown with the
    // next.

    void DrawHalf(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts);
    bool IsHalf() const { return mState == eHalf; }
    /// True when it was half.
    bool Finish(Vec2 size);

    Scene::Level GetEnd() const { return mEnd; }  ///< it lies below this; nothing while it moves as a whole
    const Layer& GetPicture() const { return mPicture; }
    const Target& GetSamples() const { return mSamples; }

private:
    void DrawSamples(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts);
    /// One pixel of its samples.
    void Smooth(Vec2 size, const DrawTree::Boxes& parts);

    enum eState { eStill, eHalf, eRough } mState = eStill;
    bool mMoved = false;  ///< as a whole, in the last frame
    Scene::Level mEnd;
    Layer mPicture;
    Target mSamples;
    const void* mLast = nullptr;  ///< tells it from another
};

}  // namespace cr::gl
