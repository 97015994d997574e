/*
 * Gives textures their memory when they are needed and takes it back once no list has held them
 * for a while. A page is awake while its id is set; its reader can fill it again at any later
 * waking. The frame counter is the clock: MarkSeen stamps what the lists hold, and MakeRoom and
 * LetSleep close pages by that stamp.
 */
#include "engine/gl/pages.h"

#include "engine/gl/warm_memory.h"
#include "engine/log.h"

namespace cr::gl {
namespace {

/// Frames: how often pages that nobody shows are looked for, and how long they wait for somebody.
constexpr uint32_t kRound = 32, kPatience = 120;
/// With more bytes of pages than this, those of the last screen make room for the next one's at once.
constexpr size_t kRoom = 48 << 20;

}  // namespace

TexturePtr Pages::Make(int width, int height, const Context& context, Renderer::Reader read) {
    auto page = std::make_shared<GlTexture>(width, height, true, context, std::move(read));
    // Held weakly: a page dies with its last user, and LetSleep drops the entry.
    mPages.push_back(page);
    return page;
}

void Pages::NextFrame() {
    if (++mFrames % kRound == 0) LetSleep();
}

bool Pages::WakeEarly(GlTexture& page) {
    // Keeps MakeRoom off the page until a list holds it. LetSleep does not ask for this, so a page
    // that is never shown goes all the same.
    page.isAwaited = true;
    return Wake(page);
}

bool Pages::Wake(GlTexture& page) {
    page.seen = mFrames;
    if (page.id) return false;
    MakeRoom(page.GetBytes());
    Picture p{page.width, page.height, std::move(mPixels)};
    if (!page.read(p)) {
        LogError("A page of pictures cannot be read");
        // One empty pixel stands in, so that the page opens nevertheless; asleep, it would be
        // found by GetSleeper again and again, and the loop over it would not end.
        p = {page.width = 1, page.height = 1, std::vector<uint8_t>(4)};
    }
    page.Open();
    if (mMemory) mMemory->Use(page.GetBytes());
    mFiller.Fill(page, 0, 0, p);
    mPixels = std::move(p.pixels);
    return true;
}

GlTexture* Pages::GetSleeper(const std::vector<DrawTree::List*>& shown) {
    for (const DrawTree::List* list : shown)
        for (const DrawTree::Batch& b : list->batches)
            for (uint32_t i = 0; i < b.textureCount; ++i)
                if (auto* t = static_cast<GlTexture*>(const_cast<Texture*>(b.textures[i])); !t->id) return t;
    return nullptr;
}

bool Pages::Wake(const std::vector<DrawTree::List*>& shown, size_t mostBytes) {
    size_t bytes = 0;
    while (GlTexture* page = GetSleeper(shown)) {
        // The first page is woken whatever its size, so each call gets further. With 10 MB allowed
        // and pages of 8 and 4, the second waits for the next call.
        if (bytes && bytes + page->GetBytes() > mostBytes) return false;
        Wake(*page);
        bytes += page->GetBytes();
    }
    return true;
}

void Pages::MarkSeen() {
    for (auto& list : mTree.GetAllLists())
        for (DrawTree::Item& item : list->items)
            if (auto* t = static_cast<GlTexture*>(item.texture.get())) {
                t->seen = mFrames;
                t->isAwaited = false;
            }
}

void Pages::MakeRoom(size_t bytes) {
    MarkSeen();
    std::vector<std::shared_ptr<GlTexture>> unseen;
    // From here bytes is the new page together with those awake. At 56 MB, closing 8 MB of the
    // longest unseen is enough; pages shown now or awaited stay even if the room is exceeded.
    for (const auto& weak : mPages)
        if (const auto page = weak.lock(); page && page->id) {
            bytes += page->GetBytes();
            if (page->seen != mFrames && !page->isAwaited) unseen.push_back(page);
        }
    std::ranges::sort(unseen, {}, [](auto& page) { return page->seen; });
    for (const auto& page : unseen) {
        if (bytes <= kRoom) return;
        page->Close();
        bytes -= page->GetBytes();
    }
}

void Pages::LetSleep() {
    MarkSeen();
    bool some = false;
    std::erase_if(mPages, [&](const std::weak_ptr<GlTexture>& weak) {
        const auto page = weak.lock();
        // Stamps are mostly set in these rounds, so the age grows by 32: at 96 a page stays, at
        // 128 it goes.
        if (page && page->id && mFrames - page->seen > kPatience) {
            page->Close();
            some = true;
        }
        return !page;
    });
    if (some && mMemory) mMemory->Trim();
}

}  // namespace cr::gl
