/*
 * Draws what a plain image cannot: a blurred copy of the screen behind a pop-up, the last frame
 * fading away over a new screen, a circle built as a mesh, and a loop of numbered sprites. The
 * first two get their texture from the renderer, the blurred one in a routine that lets frames
 * pass first. The circle writes its own vertices and tests touches against the same shape. The
 * loop collects its sprites before a tween picks from them by index.
 */
#include "core/picture_effects.h"

#include <numbers>

#include "core/animation_holder.h"
#include "core/local_proxy.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/renderer.h"

namespace cr {

// --- BlurImageEffect

BlurImageEffect* BlurImageEffect::Get(RawImage* image) {
    return image ? image->GetNode()->GetOrAdd<BlurImageEffect>() : nullptr;
}

void BlurImageEffect::ShowEffect(Node* needHide) {
    SingleAnimation::Get(GetNode())->ShowAni(Capture(needHide));
}

// Runs over several frames, so both objects are held as Refs and tested again before use. Until
// the capture is there, the ground is only a faint black without a texture.
Routine BlurImageEffect::Capture(Ref<Node> needHide) {
    const Ref<RawImage> image = Component::Get<RawImage>();
    if (!image) co_return;
    image->SetTexture(nullptr);
    image->SetColor(Color::Black().WithAlpha(.1f));
    GetNode()->SetLocalScale(1);
    co_await NextFrame();
    {
        // However the routine ends, the pop-up comes back.
        struct Hidden {
            Ref<Node> node;
            ~Hidden() {
                if (node) node->SetLocalScale(1);
            }
        } hidden{needHide};
        if (needHide) needHide->SetLocalScale(0);
        co_await EndOfFrame();
        // Leaving here still runs the destructor of hidden, so a ground that was closed meanwhile
        // does not leave the pop-up at scale 0.
        if (!image) co_return;
        image->SetTexture(Engine::Get().GetRenderer().CaptureBlurred());
    }
    image->SetColor(Color::White());
}

// Lays a copy of the screen over the UI, holds it for .05 seconds, fades it out and destroys its
// node. Without a UI root or a captured texture there is no fade at all.
void FadeFromLastFrame(float seconds) {
    Node* root = UIManager::Instance()->UiParent();
    const TexturePtr last = root ? Engine::Get().GetRenderer().CaptureTexture() : nullptr;
    if (!last) return;
    Node* n = Node::CreateRect("lastFrame", root);
    auto* canvas = n->Add<Canvas>();
    canvas->SetCamera(UIManager::Instance()->UiCamera());
    canvas->SetOrder(std::numeric_limits<int16_t>::max());
    auto* image = n->Add<RawImage>();  // takes touches too: they are meant for what it shows
    image->SetTexture(last);
    // Making the new screen takes a long frame, which would be most of the fade.
    After(.05f, [image, n, seconds] { FadeTo(image, 0, seconds).OnComplete([n] { n->Destroy(); }); }).SetOwner(n);
}

// --- CircleImage

void CircleImage::Build(Mesh& mesh) {
    constexpr int kRim = 30;
    static const std::vector<Vec2> kPoints = [] {
        std::vector<Vec2> points;
        for (int i = 0; i < kRim; ++i) {
            // Steps of 12 degrees run from 225 down to -123; one more would be 225 again, so the
            // circle closes.
            const float angle = glm::radians(225.f - 12.f * static_cast<float>(i));
            points.push_back(Vec2(std::cos(angle), std::sin(angle)) * .5f);
        }
        points.push_back({0, 0});
        return points;
    }();
    const Rect uv = GetSprite() ? GetSprite()->uv : Rect{};
    const Rect place = GetNode()->GetRect();
    for (Vec2 p : kPoints)
        mesh.vertices.push_back(
            {Vec3(place.Min() + place.Size() * (p + .5f), 0), uv.Min() + uv.Size() * (p + .5f), GetColor().Pack()});
    // Corners are counted from 0, so the mesh must come in empty.
    auto add = [&mesh](std::initializer_list<int> corners) {
        for (int corner : corners) mesh.indices.push_back(static_cast<uint16_t>(corner));
    };
    for (int i = 0; i < kRim; ++i) add({i, (i + 1) % kRim, kRim});
    // Around it, a rim that fades out: no stairs on a light ground.
    constexpr float kSoft = 1.2f;
    for (int i = 0; i < kRim; ++i) {
        // A copy, not a reference: push_back below may move the vertices.
        Vertex v = mesh.vertices[static_cast<size_t>(i)];
        // Twice the point has length 1, so the rim is 1.2 units wide whatever the size of the
        // image.
        v.position += Vec3(kPoints[static_cast<size_t>(i)] * 2.f * kSoft, 0);
        v.color = GetColor().WithAlpha(0).Pack();
        mesh.vertices.push_back(v);
        const int next = (i + 1) % kRim, out = kRim + 1;
        add({i, out + i, out + next, i, out + next, next});
    }
}

bool CircleImage::Hits(Vec2 local) const {
    const Rect r = GetNode()->GetRect();
    // Dividing by the size makes an ellipse of it: in 100 x 60, a point (40, 20) from the centre
    // gives about .52 and misses. An empty rect is turned away before the division.
    return r.w > 0 && r.h > 0 && glm::length((local - r.Center()) / r.Size()) <= .5f;
}

// --- FrameAnimation

void FrameAnimation::OnCreate() {
    if (mPlayOnAwake) Play();
}

void FrameAnimation::CreateFrame() {
    // The name is joined on without a separator, so a path of one's own must end in a slash.
    const std::string folder = path.empty() ? "ui_atlas/dynamic_face/" : path;
    mFrames_.clear();
    for (int i = mClampIndex.x; i <= mClampIndex.y; ++i)
        mFrames_.push_back(
            Engine::Get().GetAssets().GetSprite(folder + Localization::FormatText(mFormatStr, {std::to_string(i)})));
    LocalProxy::Post(this, "CreateFrame", "FrameAnimation");
}

void FrameAnimation::Play() {
    // The old tween must end first: it reads mFrames_, which CreateFrame clears.
    mTween.Kill();
    CreateFrame();
    auto* image = Get<Image>();
    if (!image || mFrames_.empty()) return;
    // Both ends are valid indices: three sprites give frames 0 to 2.
    mTween = NumberTo(0, static_cast<int64_t>(mFrames_.size()) - 1, mTotalTime,
                      [this, image](int64_t frame) {
                          const SpritePtr& sprite = mFrames_[static_cast<size_t>(frame)];
                          if (!sprite) return;  // the one before stays
                          image->SetSprite(sprite);
                          image->SetColor(Color::White());
                          image->SetNativeSize();
                      })
                 .SetEase(eEase::eLinear)
                 .SetLoops(-1)
                 .SetOwner(GetNode());
}

}  // namespace cr
