/*
 * Draws the changed parts of the model into a target with several samples a pixel and resolves
 * them into a plain picture. Follow and Rest lead the state: eRough while the whole model moves,
 * with an empty mEnd, so that nothing counts as lying below it. DrawHalf leaves the samples
 * unresolved as eHalf until Finish.
 */
#include "engine/gl/model.h"

namespace cr::gl {

bool Model::Find(const Scene& scene, Vec2 size, int samples, const Context& context) {
    const void* last = nullptr;
    std::tie(mEnd, last) = scene.FindModel();
    const bool isOther = std::exchange(mLast, last) != last;
    // Without a model the targets stay untouched, but its going still counts as a change.
    return (last && MakeTargets(size, samples, context)) || isOther;
}

bool Model::MakeTargets(Vec2 size, int samples, const Context& context) {
    const int w = static_cast<int>(size.x), h = static_cast<int>(size.y);
    const bool isNew = mPicture.Make(w, h, context);
    // The samples are made first: behind a true isNew, the || would skip them.
    return mSamples.Make(w, h, samples) || isNew;
}

bool Model::Follow(const Scene& scene, bool changes) {
    // One changed frame is not yet a movement. With changes of no, yes, yes, no, the third call
    // turns rough and the fourth returns true.
    if (!std::exchange(mMoved, changes) || !changes) return Rest(scene);
    mState = eRough;
    mEnd = {};
    return false;
}

bool Model::Rest(const Scene& scene) {
    if (mState != eRough) return false;
    mState = eStill;
    mEnd = scene.FindModel().first;
    return true;
}

void Model::Draw(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts) {
    DrawSamples(painter, scene, size, parts);
    Smooth(size, parts);
}

void Model::DrawHalf(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts) {
    DrawSamples(painter, scene, size, parts);
    mState = eHalf;
}

bool Model::Finish(Vec2 size) {
    if (mState != eHalf) return false;
    mState = eStill;
    DrawTree::Boxes all;
    all.Add(kWholeScreen);
    // The parts given to DrawHalf are not kept, so the whole picture is resolved.
    if (mEnd > Scene::Level{}) Smooth(size, all);
    return true;
}

void Model::DrawSamples(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts) {
    glEnable(GL_SCISSOR_TEST);
    Begin(mSamples.frame, size);
    for (const DrawTree::Box& b : parts) {
        const Area part = Area::Of(b, size);
        if (part.IsEmpty()) continue;
        SetScissor(part);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        painter.Draw(scene, size, {}, mEnd, part);
    }
    // The scissor cuts blits too: left on, Smooth would reach no further than the last part.
    glDisable(GL_SCISSOR_TEST);
}

void Model::Smooth(Vec2 size, const DrawTree::Boxes& parts) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, mSamples.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, mPicture.frame);
    for (const DrawTree::Box& b : parts) {
        const Area a = Area::Of(b, size);
        if (!a.IsEmpty())
            glBlitFramebuffer(a.min.x, a.min.y, a.max.x, a.max.y, a.min.x, a.min.y, a.max.x, a.max.y,
                              GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
}

}  // namespace cr::gl
