#pragma once
#include "engine/gl/model.h"

namespace cr::gl {

/// The driver compiles a program when it first meets a kind of target and texture: one a frame, before a screen needs
/// them all at once.
class Rehearsal {
public:
    /// Something that can be drawn for that; none when all is done, or nothing is there.
    const DrawTree::List* GetPiece(const DrawTree& tree) const;
    void Next(const DrawTree::List& piece, const Programs& programs, const Layer& screen, const Model& model,
              const Context& context);

private:
    int mDone = 0;
};

}  // namespace cr::gl
