#include "engine/gl/model.h"

namespace cr::gl {

bool Model::Find(const Scene& scene, Vec2 size, int wantedSamples, const Context& context) {
    const void* last = nullptr;
    std::tie(end, last) = scene.FindModel();
    const bool isOther = std::exchange(mLast, last) != last;
    return (last && MakeTargets(size, wantedSamples, context)) || isOther;
}

bool Model::MakeTargets(Vec2 size, int wantedSamples, const Context& context) {
    const int w = static_cast<int>(size.x), h = static_cast<int>(size.y);
    const bool isNew = picture.Make(w, h, context);
    return samples.Make(w, h, wantedSamples) || isNew;
}

void Model::Draw(Painter& painter, const Scene& scene, Vec2 size, const DrawTree::Boxes& parts) {
    glEnable(GL_SCISSOR_TEST);
    Begin(samples.frame, size);
    for (const DrawTree::Box& b : parts) {
        const Area part = Area::Of(b, size);
        if (part.IsEmpty()) continue;
        SetScissor(part);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        painter.Draw(scene, size, {}, end, part);
    }
    glDisable(GL_SCISSOR_TEST);
}

void Model::Smooth(Vec2 size, const DrawTree::Boxes& parts) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, samples.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, picture.frame);
    for (const DrawTree::Box& b : parts) {
        const Area a = Area::Of(b, size);
        if (!a.IsEmpty())
            glBlitFramebuffer(a.min.x, a.min.y, a.max.x, a.max.y, a.min.x, a.min.y, a.max.x, a.max.y,
                              GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
}

}  // namespace cr::gl
