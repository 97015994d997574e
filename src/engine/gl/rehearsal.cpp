/*
 * Walks through sixteen draws that write no pixels and then one small blit, a step with each call
 * of Next, as long as GetPiece finds a list whose vertex array can be lent for it.
 */
#include "engine/gl/rehearsal.h"

namespace cr::gl {
namespace {

constexpr int kKinds = 4 * 2 * 2;

}  // namespace

const DrawTree::List* Rehearsal::GetPiece(const DrawTree& tree) const {
    if (mDone > kKinds) return nullptr;
    for (auto& list : tree.GetAllLists())
        if (list->buffers[0] && list->indices.size() >= 3) return list.get();
    return nullptr;
}

void Rehearsal::Next(const DrawTree::List& piece, const Programs& programs, const Layer& screen, const Model& model,
                     const Context& context) {
    const Target& samples = model.GetSamples();
    // The bits choose the case: 1 looks, 2 masks, 4 the texture's side, 8 the target. So 13 draws
    // with looks and no masks, from a 4 x 4 texture, to the screen.
    const int kind = mDone++;
    if (kind == kKinds) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, samples.frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, model.GetPicture().frame);
        return glBlitFramebuffer(0, 0, 1, 1, 0, 0, 1, 1, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    }
    // Sides that are no power of two count as another kind.
    const int side = kind & 4 ? 4 : 3;
    const GlTexture texture(side, side, true, context);
    Begin(kind & 8 ? screen.frame : samples.frame, {samples.width, samples.height});
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 0, 0);
    glUseProgram(programs.GetQuads(kind & 1, kind & 2).id);
    glBindVertexArray(piece.buffers[0]);
    glDrawElements(GL_TRIANGLES, 3, GL_UNSIGNED_INT, nullptr);
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace cr::gl
