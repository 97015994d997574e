#include "table/flight.h"

#include <cmath>

#include "core/shadow_image.h"
#include "engine/engine.h"

namespace cr {
namespace {

/// Cards fly straight from place to place, some of them flat on the felt, where they would hide their shadow. So this
/// is the shadow of a card that flies higher and looks the same: on the same line of sight, nearer to the eye.
class FlightShadow : public ShadowImage {
public:
    void Begin(float seconds) {
        mFrom = mHeight;
        mBegin = Engine::Get().GetTime();
        mSeconds = seconds;
    }
    void OnLateUpdate() override {
        const auto way = static_cast<float>(Engine::Get().GetTime() - mBegin) / mSeconds;
        if (way >= 1) return GetNode()->Destroy();
        mHeight = mFrom * (1 - way) + (1 - mFrom) * std::sin(glm::pi<float>() * way);
        Place();
        ShadowImage::OnLateUpdate();
    }

private:
    void Place() {
        constexpr float kHigh = .2f, kEdge = .3f;
        const Camera* camera = SceneUIInfoMgr::Instance()->mUiCamera();
        const Vec3 card = GetNode()->GetParent()->GetPosition();
        const Vec3 eye = camera ? camera->GetNode()->GetPosition() : card, sight = card - eye;
        if (sight.y > -1e-3f) return SetAlpha(0);
        const float along = (mPlan + kHigh * mHeight - eye.y) / sight.y;
        const Vec3 at = eye + sight * along;
        GetNode()->SetPosition(at);
        GetNode()->SetLocalScale(along);
        // It fades where the felt ends.
        const Vec2 felt(at.x, at.z), inside = glm::min(felt - mRect.mLeftBottom, mRect.mRightTop - felt) / kEdge;
        SetAlpha(glm::clamp(std::min({inside.x, inside.y, 3 * mHeight}), 0.f, 1.f));
    }
    double mBegin = 0;
    float mSeconds = 1, mFrom = 0, mHeight = 0;  ///< from 0 to 1
};

}  // namespace

Tween FlyTo(Node* n, const Scene3dPosWarpItem& to, float seconds, bool local) {
    Ref<Node> node = n;
    std::optional<Scene3dPosWarpItem> from;
    return ValueTo(0, 1, seconds,
                   [=](float t) mutable {
                       if (!node) return;
                       if (!from)
                           from = local ? Scene3dPosWarpItem{node->GetLocalPosition(), node->GetLocalRotation()}
                                        : PlaceOf(node.Get());
                       const Vec3 place = glm::mix(from->pos, to.pos, t);
                       const Quat turn = glm::slerp(from->rot, to.rot, t);
                       if (local) {
                           node->SetLocalPosition(place);
                           node->SetLocalRotation(turn);
                       } else {
                           node->SetPosition(place);
                           node->SetRotation(turn);
                       }
                   })
        .SetOwner(n);
}

void CastShadow(Node* card, float seconds) {
    constexpr const char* kName = "flightShadow";
    constexpr float kSoft = 24, kSeen = .6f;  // of its height: the card hides the rest
    if (Node* old = card->Find(kName)) return old->Get<FlightShadow>()->Begin(seconds);
    const Vec2 size = card->GetSize() + kSoft;
    Node* n = Node::CreateRect(kName, card, {size.x, size.y * kSeen});
    n->SetPivot({.5f, .5f / kSeen});
    n->SetAsFirst();
    auto* shadow = n->Add<FlightShadow>();
    shadow->SetSprite("ui_atlas/cards/shadow");
    shadow->SetTakesTouches(false);
    shadow->SetAlpha(0);
    shadow->Begin(seconds);
}

}  // namespace cr
