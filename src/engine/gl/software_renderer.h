#pragma once
#include "engine/gl/rehearsal.h"
#include "engine/gl/warm_memory.h"
#include "engine/gl/window_copy.h"
#include "engine/gl_renderer.h"

namespace cr::gl {

/// For a machine without a graphics card: there the processor draws, while the game goes on.
class SoftwareRenderer final : public GlRenderer {
public:
    SoftwareRenderer(Window& window, bool shown, std::unique_ptr<WarmMemory> memory);

    TexturePtr MakeTexture(const Picture& p, bool smooth) override;
    void Update(const TexturePtr& t, int x, int y, const Picture& part) override;

private:
    void BeginFrame() override;
    void ShowAllAgain() override;
    bool IsBusy() override;
    void DrawFrame() override;
    void Send() override;
    Level DrawGround() override;
    void AfterDrawing() override;

    void Rehearse();
    bool DrawHalf();
    void KeepCalm();
    static bool IsDone(GLsync& s);

    const std::unique_ptr<WarmMemory> mMemory;
    const std::unique_ptr<WindowCopy> mCopy;  ///< none: frames are presented
    Rehearsal mRehearsal;
    bool mIsFirst = true;  ///< no frame was drawn yet

    /// Parts of textures. Filled at once, the driver would first draw all that reads from them.
    struct Part {
        std::weak_ptr<Texture> texture;
        int x, y;
        Picture picture;
    };
    std::vector<Part> mParts;

    GLsync mUnderWay[2] = {};  ///< the last frames
    bool mTurn = false;        ///< the very last

    /// What lies below all that moved for some time: kept as a picture. With a card, drawing it again costs no more.
    struct Calm {
        Layer picture;
        Level end;                         ///< all below this is in the picture
        Level lowestChange = Scene::kEnd;  ///< since the last look
        float pixels = 0;                  ///< drawn since then
    } mCalm;
};

}  // namespace cr::gl
