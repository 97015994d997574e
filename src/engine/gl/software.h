#pragma once
#include <memory>
#include <vector>

#include "engine/gl/painter.h"
#include "engine/gl/warm_memory.h"
#include "engine/gl/window_copy.h"

namespace cr::gl {

/// What only a machine without a graphics card needs: there the processor draws, while the game goes on.
class Software {
public:
    /// None where there is a graphics card.
    static std::unique_ptr<Software> Find();

    // --- Frames that are still being drawn

    /// The driver takes a few targets and then blocks until they are drawn. Two frames are enough; one (isAlone) where
    /// the next changes what is not yet shown or read, or has more targets than one.
    bool IsBusy(bool isAlone) { return !IsDone(mUnderWay[!mTurn]) || (isAlone && !IsDone(mUnderWay[mTurn])); }
    bool IsLastDone() { return IsDone(mUnderWay[mTurn]); }
    void FrameIsOnItsWay();

    // --- Parts of textures: filled at once, the driver would first draw all that reads from them

    void Fill(const TexturePtr& texture, int x, int y, const Picture& part) { mParts.push_back({texture, x, y, part}); }
    bool HasParts() const { return !mParts.empty(); }
    void FillNow(Filler& filler);

    // --- The driver compiles a program when it first meets a kind of target and texture: one a frame, before a screen
    // needs them all at once

    /// Something that can be drawn for that; none when all is done, or nothing is there.
    const DrawTree::List* GetRehearsal(const DrawTree& tree) const;
    void Rehearse(const DrawTree::List& list, const Programs& programs, const Layer& screen, const Layer& model,
                  const Target& samples, const Context& context);

    // --- What lies below all that moved for some time: kept as a picture. Elsewhere, drawing it again costs no more

    struct Calm {
        Layer picture;
        Scene::Cut end;                         ///< all below this is in the picture
        Scene::Cut lowestChange = Scene::kEnd;  ///< since the last look
        float pixels = 0;                       ///< drawn since then
    } calm;

    WarmMemory memory;
    std::unique_ptr<WindowCopy> window;  ///< none: frames are presented

private:
    static bool IsDone(GLsync& s);

    struct Part {
        std::weak_ptr<Texture> texture;
        int x, y;
        Picture picture;
    };
    std::vector<Part> mParts;
    GLsync mUnderWay[2] = {};
    bool mTurn = false;
    int mRehearsed = 0;
};

}  // namespace cr::gl
