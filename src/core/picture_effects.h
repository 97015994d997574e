#pragma once
#include <string>
#include <vector>

#include "engine/image.h"
#include "engine/routine.h"
#include "engine/tween.h"

namespace cr {

/// Turns a raw image into a blurred picture of the screen, as the ground of a pop-up.
class BlurImageEffect : public Component {
public:
    static BlurImageEffect* Get(RawImage* image);
    /// needHide: what must not be in the picture, usually the pop-up itself.
    void ShowEffect(Node* needHide);

private:
    Routine Capture(Ref<Node> needHide);
};

/// What the screen shows now fades away over whatever comes: call it before a change of the whole screen.
void FadeFromLastFrame(float seconds = .2f);

/// A picture cut to a circle without a mask.
class CircleImage : public Image {
public:
    void Build(Mesh& mesh) override;
    bool Hits(Vec2 local) const override;
};

/// Plays numbered sprites on the image beside it, for ever.
class FrameAnimation : public Component {
public:
    std::string path;  ///< folder; empty: the faces of the chat
    std::string mFormatStr = "yel_face{0}";
    glm::ivec2 mClampIndex{0, 0};  ///< first and last frame
    float mTotalTime = 1;
    bool mPlayOnAwake = false;

    void Play();

    void OnCreate() override;
    void OnEnable() override {
        if (mPlayOnAwake && !mTween.IsAlive()) Play();  // ended while its object lay in a pool
        mTween.Restart();
    }
    void OnDisable() override { mTween.Pause(); }
    void OnDestroy() override { mTween.Kill(); }
    void OnCloned(const CloneMap&) override { mTween = {}; }

private:
    void CreateFrame();
    std::vector<SpritePtr> mFrames_;
    Tween mTween;
};

}  // namespace cr
