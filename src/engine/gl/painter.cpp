/*
 * Uploads the lists' vertices and indices, and draws a chosen stretch of a scene into the bound
 * target. Send has to come before Draw, as it makes the vertex array that Prepare binds. Draw
 * walks passes, lists and batches; DrawBatch splits the area by the batch's masks; DrawItems joins
 * the items that meet the area into few calls. Levels and areas are half open, so that
 * neighbouring stretches neither overlap nor leave a gap.
 */
#include "engine/gl/painter.h"

#include <cstddef>

namespace cr::gl {
namespace {

using Level = Scene::Level;
// Must match the array sizes in the shaders. Of a longer chain, Prepare passes on the innermost
// ones.
constexpr int kMostMasks = 8;  ///< one inside the other

/// Cuts `inner` to what a mask lets through whole, and `outer` to what it lets through at all.
void Fit(const DrawTree::Clip& c, Vec2 size, Area& inner, Area& outer) {
    const glm::mat3& m = c.toShape;
    const Vec2 scale(m[0][0], m[1][1]);
    // Straight, within some hundredths of a pixel over the whole screen?
    const float slack = .01f / std::max(size.x, size.y);
    const float least = std::min(std::abs(scale.x), std::abs(scale.y));
    // Written as a negation so that a NaN in m[2][2], too, takes the careful way.
    if (!(m[2][2] > 0) ||
        !(std::max({std::abs(m[0][1]), std::abs(m[1][0]), std::abs(m[0][2]), std::abs(m[1][2])}) <= slack * least)) {
        // Turned or in perspective: its bounds limit the outside, and with an empty inside the
        // mask is asked everywhere.
        outer = outer.Cut(Area::Around(c.bounds, size));
        inner = {};
        return;
    }
    // Solves for where the shape reaches -1 and 1, in pixels. With scale 2, no offset and a width
    // of 800, middle is 400 and half 200: pixels 200 to 600.
    const Vec2 middle = (-Vec2(m[2]) / scale + 1.f) / 2.f * size, half = glm::abs(m[2][2] / scale) / 2.f * size;
    // Keeps rounding errors from costing a pixel: an outer edge at 199.99 becomes 200, not 199.
    constexpr float kNear = .02f;
    outer = outer.Cut({glm::ivec2(glm::floor(middle - half + kNear)), glm::ivec2(glm::ceil(middle + half - kNear))});
    // The square inside a circle, less one pixel for the soft edge: a radius of 100 gives 69.71.
    Vec2 whole = c.circle ? half * .7071f - 1.f : half;
    // A fade is measured in halves of the height. The larger one is taken off at both ends, since
    // the area is kept symmetrical about the middle.
    whole.y -= half.y * std::max(c.fade.x, c.fade.y);
    inner = inner.Cut({glm::ivec2(glm::ceil(middle - whole - kNear)), glm::ivec2(glm::floor(middle + whole + kNear))});
}

}  // namespace

void Painter::Send(DrawTree::List& list) {
    if (list.newVertices.IsEmpty() && list.newIndices.IsEmpty()) return;
    if (!list.buffers[0]) {
        glGenVertexArrays(1, &list.buffers[0]);
        glGenBuffers(2, &list.buffers[1]);
        glBindVertexArray(list.buffers[0]);
        glBindBuffer(GL_ARRAY_BUFFER, list.buffers[1]);
        // The vertex array remembers this binding, but not that of GL_ARRAY_BUFFER, which is
        // therefore bound anew below at each call.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, list.buffers[2]);
        using V = DrawTree::Vertex;
        auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(V), at(offsetof(V, position)));
        glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(V), at(offsetof(V, uv)));
        glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, sizeof(V), at(offsetof(V, color)));
        // The look is a set of bits and has to arrive as an integer; the other call would turn it
        // into a float.
        glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(V), at(offsetof(V, look)));
        for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
    }
    // Before any indices are sent: they go to the buffer of whichever vertex array is bound.
    glBindVertexArray(list.buffers[0]);
    glBindBuffer(GL_ARRAY_BUFFER, list.buffers[1]);
    auto send = [](GLenum kind, auto& data, DrawTree::Span& span, size_t& size) {
        span.to = std::min(span.to, static_cast<uint32_t>(data.size()));  // it may have shrunk since
        if (span.IsEmpty()) {
            span = {};
            return;
        }
        constexpr size_t kOne = sizeof(data[0]);
        // Replaced as a whole, the old buffer may still be read from.
        if (data.size() > size || (span.to - span.from) * 2 > data.size()) {
            // Of 1000 elements, 600 changed ones replace the whole buffer, while 400 are written
            // into it.
            glBufferData(kind, static_cast<GLsizeiptr>(data.size() * kOne), data.data(), GL_DYNAMIC_DRAW);
            size = data.size();
        } else {
            glBufferSubData(kind, static_cast<GLintptr>(span.from * kOne),
                            static_cast<GLsizeiptr>((span.to - span.from) * kOne), data.data() + span.from);
        }
        span = {};
    };
    send(GL_ARRAY_BUFFER, list.vertices, list.newVertices, list.sizes[0]);
    send(GL_ELEMENT_ARRAY_BUFFER, list.indices, list.newIndices, list.sizes[1]);
}

void Painter::Draw(const Scene& scene, Vec2 size, const Level& from, const Level& to, const Area& part) {
    size_t list = 0;
    for (const Scene::Pass& pass : scene.passes) {
        const Level start{list, 0};
        // A pass clears only if its beginning is within the stretch. Starting later, the clearing
        // would wipe out what was drawn before.
        if (from <= start && start < to) {
            SetScissor(part);
            if (pass.clears) {
                const Color& c = pass.background;
                glClearColor(c.r, c.g, c.b, 1);
                glClear(GL_COLOR_BUFFER_BIT);
            }
        }
        for (; list < pass.lists; ++list) {
            if (list < from.list || list > to.list) continue;
            // From {1, 5} to {2, 3}, list 1 is drawn from item 5 on and list 2 up to item 2.
            const size_t first = list == from.list ? from.item : 0;
            const size_t end = list == to.list ? to.item : DrawTree::kNone;
            for (const DrawTree::Batch& b : scene.lists[list]->batches)
                DrawBatch({scene, size}, *scene.lists[list], b, std::max(first, b.firstItem), std::min(end, b.endItem),
                          part);
            // Solid batches switch blending off, and others expect it to be on.
            glEnable(GL_BLEND);
        }
    }
}

void Painter::DrawBatch(const Frame& f, DrawTree::List& list, const DrawTree::Batch& b, size_t first, size_t end,
                        const Area& part) {
    if (first >= end) return;
    if (b.mask < 0) return DrawItems(f, list, b, first, end, part, false);
    Area inner = part, outer = part;
    // Each mask up the chain narrows both areas further.
    for (int i = b.mask; i >= 0; i = list.masks[static_cast<size_t>(i)].parent)
        Fit(list.masks[static_cast<size_t>(i)], f.size, inner, outer);
    if (outer.IsEmpty()) return;
    // On a graphics card, one call with the mask is preferred to five.
    if (inner.IsEmpty() || !mIsSoftware) return DrawItems(f, list, b, first, end, outer, true);
    // Only at its edges does a mask need to be asked at every pixel.
    DrawItems(f, list, b, first, end, inner, false);
    // The strips below and above take the whole width, those at the sides just the height of the
    // inside. They must not overlap, or translucent items would be blended twice there.
    DrawItems(f, list, b, first, end, {outer.min, {outer.max.x, inner.min.y}}, true);
    DrawItems(f, list, b, first, end, {{outer.min.x, inner.max.y}, outer.max}, true);
    DrawItems(f, list, b, first, end, {{outer.min.x, inner.min.y}, {inner.min.x, inner.max.y}}, true);
    DrawItems(f, list, b, first, end, {{inner.max.x, inner.min.y}, {outer.max.x, inner.max.y}}, true);
}

void Painter::DrawItems(const Frame& f, DrawTree::List& list, const DrawTree::Batch& b, size_t first, size_t end,
                        const Area& part, bool masked) {
    if (part.IsEmpty()) return;
    // In the -1 to 1 of the items' boxes: pixel 200 of 800 becomes -.5.
    const DrawTree::Box cut{Vec2(part.min) / f.size * 2.f - 1.f, Vec2(part.max) / f.size * 2.f - 1.f};
    bool ready = false;
    auto draw = [&](uint32_t from, uint32_t to) {
        // State is set with the first call, so a batch with no item in this area costs none.
        if (!std::exchange(ready, true)) {
            SetScissor(part);
            Prepare(f, list, b, masked);
        }
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(to - from), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(from * sizeof(uint32_t)));
    };
    uint32_t from = 0, to = 0;
    for (size_t i = first; i < end; ++i) {
        DrawTree::Item& item = list.items[i];
        if (!item.indexRoom || !DrawTree::GetBox(list, item).Meets(cut)) continue;
        // Items whose indices follow each other share a call: 0 to 6, 6 to 12 and 18 to 24 make
        // two. A skipped item leaves a gap and ends the run.
        if (item.index != to) {
            if (from < to) draw(from, to);
            from = item.index;
        }
        to = item.index + item.indexRoom;
    }
    if (from < to) draw(from, to);
}

void Painter::Prepare(const Frame& f, const DrawTree::List& list, const DrawTree::Batch& b, bool masked) {
    const Program& p = mPrograms.GetQuads(b.hasLooks, masked);
    glUseProgram(p.id);
    glUniformMatrix4fv(p.toClip, 1, false, &list.toClip[0][0]);
    glUniform3f(p.dimming, f.scene.dimming.r, f.scene.dimming.g, f.scene.dimming.b);
    if (masked) {
        glm::mat3 masks[kMostMasks];
        GLint circles[kMostMasks];
        Vec2 fades[kMostMasks];
        int count = 0;
        // Innermost first: the vertex shader works out entry 0 itself, the pixel shader the
        // others.
        for (int i = b.mask; i >= 0 && count < kMostMasks; i = list.masks[static_cast<size_t>(i)].parent) {
            const DrawTree::Clip& mask = list.masks[static_cast<size_t>(i)];
            masks[count] = mask.toShape;
            circles[count] = mask.circle;
            fades[count++] = mask.fade;
        }
        glUniformMatrix3fv(p.masks, count, false, &masks[0][0][0]);
        glUniform1iv(p.circles, count, circles);
        glUniform2fv(p.fades, count, &fades[0].x);
        glUniform1i(p.maskCount, count);
        glUniform2f(p.pixel, 2 / f.size.x, 2 / f.size.y);
    }
    for (GLuint i = 0; i < b.textureCount; ++i) {
        glActiveTexture(GL_TEXTURE0 + i);
        glBindTexture(GL_TEXTURE_2D, static_cast<const GlTexture*>(b.textures[i])->id);
    }
    // Code that binds a single texture, such as Fill, relies on slot 0 being the active one.
    glActiveTexture(GL_TEXTURE0);
    // Under a mask even solid items have soft edges, which need blending.
    b.solid && !masked ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
    // Colours carry their alpha already, hence GL_ONE. When multiplying, a pixel of zeros leaves
    // the target as it was.
    glBlendFunc(b.multiplies ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glBindVertexArray(list.buffers[0]);
}

// Pixel for pixel, without scaling, and replacing what was there, so blending is off meanwhile.
void Painter::Fill(const GlTexture& from) {
    glUseProgram(mPrograms.copying.id);
    glBindTexture(GL_TEXTURE_2D, from.id);
    glBindVertexArray(mPrograms.noVertices);
    glDisable(GL_BLEND);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glEnable(GL_BLEND);
}

}  // namespace cr::gl
