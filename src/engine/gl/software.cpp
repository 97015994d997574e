/*
 * Fences tell how far the driver is with the last two frames, so that a caller can put off the
 * next. Parts of textures queue up until FillNow uploads them in the order in which they came.
 * Rehearse takes one step with each call, using a list that GetRehearsal found.
 */
#include "engine/gl/software.h"

#include <cstring>

namespace cr::gl {
namespace {

constexpr int kKinds = 4 * 2 * 2;

}  // namespace

std::unique_ptr<Software> Software::Find() {
    auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    if (!name || !std::strstr(name, "llvmpipe")) return nullptr;
    return std::make_unique<Software>();
}

bool Software::IsDone(GLsync& s) {
    if (!s) return true;
    // A timeout of zero asks without waiting. A failure ends the fence as well, and the null left
    // behind counts as done.
    if (glClientWaitSync(s, 0, 0) == GL_TIMEOUT_EXPIRED) return false;
    glDeleteSync(std::exchange(s, nullptr));
    return true;
}

void Software::FrameIsOnItsWay() {
    // The turn flips first, so the new fence takes the older one's place. IsBusy must have said no
    // before: only then is that place empty and no fence lost.
    mUnderWay[mTurn = !mTurn] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
}

void Software::FillNow(Filler& filler) {
    for (const Part& p : mParts)
        if (const TexturePtr t = p.texture.lock()) filler.Fill(*t, p.x, p.y, p.picture);
    mParts.clear();
}

const DrawTree::List* Software::GetRehearsal(const DrawTree& tree) const {
    // Step 16 is still to be done: it is the blit after draws 0 to 15.
    if (mRehearsed > kKinds) return nullptr;
    for (auto& list : tree.GetAllLists())
        if (list->buffers[0] && list->indices.size() >= 3) return list.get();
    return nullptr;
}

void Software::Rehearse(const DrawTree::List& list, const Programs& programs, const Layer& screen, const Layer& model,
                        const Target& samples, const Context& context) {
    const int kind = mRehearsed++;
    if (kind == kKinds) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, samples.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, model.frame);
        return glBlitFramebuffer(0, 0, 1, 1, 0, 0, 1, 1, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    // Sides that are no power of two count as another kind.
    const int side = kind & 4 ? 4 : 3;
    const GlTexture texture(side, side, true, context);
    Begin(kind & 8 ? screen.frame : samples.frame, {samples.width, samples.height});
    glEnable(GL_SCISSOR_TEST);
    // No pixel passes an empty scissor, yet the driver still gets the whole draw.
    glScissor(0, 0, 0, 0);
    glUseProgram(programs.GetQuads(kind & 1, kind & 2).id);
    glBindVertexArray(list.buffers[0]);
    glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_INT, nullptr);
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace cr::gl
