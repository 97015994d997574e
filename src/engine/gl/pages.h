#pragma once
#include <memory>
#include <vector>

#include "engine/draw_tree.h"
#include "engine/gl/textures.h"

namespace cr::gl {

class WarmMemory;

/// Textures that sleep, without memory, while nobody shows them.
class Pages {
public:
    /// memory: none where a graphics card has its own.
    Pages(const DrawTree& tree, Filler& filler, WarmMemory* memory) : mTree(tree), mFiller(filler), mMemory(memory) {}

    TexturePtr Make(int width, int height, const Context& context, Renderer::Reader read);
    /// Each frame: those that nobody has shown for some time fall asleep.
    void NextFrame();
    /// Before it is shown. True when it slept.
    bool WakeEarly(GlTexture& page);
    /// All that these lists show. False: there are more than these bytes, and some still sleep.
    bool Wake(const std::vector<DrawTree::List*>& shown, size_t mostBytes);
    static bool HasSleeper(const std::vector<DrawTree::List*>& shown) { return GetSleeper(shown); }

private:
    static GlTexture* GetSleeper(const std::vector<DrawTree::List*>& shown);
    bool Wake(GlTexture& page);
    void MarkSeen();
    void MakeRoom(size_t bytes);
    void LetSleep();

    const DrawTree& mTree;
    Filler& mFiller;
    WarmMemory* const mMemory;
    std::vector<std::weak_ptr<GlTexture>> mPages;
    std::vector<uint8_t> mPixels;  ///< kept: fresh memory costs as much as the rest of a page
    uint32_t mFrames = 0;
};

}  // namespace cr::gl
