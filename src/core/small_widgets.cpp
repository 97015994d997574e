/*
 * Gives small components their behaviour: turning, clicking, appearing softly, and above all
 * mirroring for Urdu. Turn handles a container and SetSide a single node; both compare with a
 * stored state first, mIsMirrored or a marker component, so a repeated call changes nothing.
 * FollowLanguage brings what exists into line after a change of language, while OnCreate and
 * OnChildrenChanged see to what comes later.
 */
#include "core/small_widgets.h"

#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/system_setting.h"
#include "engine/engine.h"
#include "engine/from_right.h"
#include "engine/layout.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {

void Rotate::OnUpdate() {
    angle += speed * Engine::Get().GetDeltaTime();
    GetNode()->SetLocalEuler(angle);
}

void ClickSound::OnPointerClick(PointerEvent&) {
    if (!Get<ButtonWarp>()) AudioMgr::Instance()->PlayOneShot(AudioClip("audio/click"));
}

void ComesSoftly::OnEnable() {
    auto* g = Get<Graphic>();
    if (!g) return;
    mAlpha = g->GetColor().a;
    g->SetAlpha(0);
    FadeTo(g, mAlpha, seconds).OnComplete([this] { mAlpha = -1; });
}

void ComesSoftly::OnDisable() {
    KillTweens(GetNode());
    // Hidden in the middle of a fade, the picture gets its own alpha back; otherwise the next
    // OnEnable would take the half-faded value for the full one.
    if (auto* g = Get<Graphic>(); g && mAlpha >= 0) g->SetAlpha(mAlpha);
    mAlpha = -1;
}

bool Mirrored::IsRightToLeft() {
    return SystemSetting::Instance()->Language() == "urd";
}

namespace {

/// Its node has changed sides. Copies know it too, so nothing is mirrored twice.
class OnOtherSide : public Component {};

/// False when it was so already.
template <class Mark>
bool SetMark(Node* n, bool on) {
    auto* mark = n->Get<Mark>();
    if (on == (mark != nullptr)) return false;
    if (on)
        n->Add<Mark>();
    else
        mark->Destroy();
    return true;
}

void SetSide(Node* n, bool fromRight) {
    if (!SetMark<OnOtherSide>(n, fromRight)) return;
    if (auto* text = n->Get<Text>(); text && SetMark<FromRight>(n, fromRight)) text->OnResize();
    // Mirrors about the parent's middle: anchors from 0 to 0.25 become 0.75 to 1, a pivot of 0
    // becomes 1, a place of 30 becomes -30. Doing it twice restores the start, so the same lines
    // serve both directions.
    const Vec2 min = n->GetAnchorMin(), max = n->GetAnchorMax(), place = n->GetAnchoredPosition();
    n->SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
    n->SetPivot({1 - n->GetPivot().x, n->GetPivot().y});
    n->SetAnchoredPosition({-place.x, place.y});
}

bool ArrangesChildren(const Node* n) {
    return n->Get<LineLayout>() || n->Get<GridLayout>();
}

}  // namespace

Vec2 Mirrored::Place(const Node* n, Vec2 anchored) {
    return {n->Get<OnOtherSide>() ? -anchored.x : anchored.x, anchored.y};
}

void Mirrored::FollowLanguage() {
    const bool fromRight = IsRightToLeft();
    std::vector<Mirrored*> all;
    std::vector<ChangesSide*> alone;
    for (Node* root : Engine::Get().GetRoots()) {
        // Both lists are gathered before anything turns, as turning adds and destroys components.
        root->CollectInChildren(all, true);
        root->CollectInChildren(alone, true);
    }
    for (auto* one : all) one->Turn(fromRight);
    for (auto* one : alone) SetSide(one->GetNode(), fromRight);
}

void Mirrored::OnCreate() {
    Node* n = GetNode();
    // Settled at creation: a picture that gets children later still flips only its own scale and
    // leaves them alone.
    mIsPicture |= n->GetChildCount() == 0 && n->Get<Graphic>() && !ArrangesChildren(n);
    Turn(IsRightToLeft());
}

void Mirrored::OnChildrenChanged() {
    if (!mIsMirrored || mIsPicture) return;
    for (Node* child : GetNode()->GetChildren()) SetSide(child, true);
}

void Mirrored::Turn(bool fromRight) {
    if (std::exchange(mIsMirrored, fromRight) == fromRight) return;
    Node* n = GetNode();
    if (mIsPicture) return n->SetLocalScale(n->GetLocalScale() * Vec3(-1, 1, 1));
    for (Node* child : n->GetChildren()) SetSide(child, fromRight);
    if (ArrangesChildren(n) && SetMark<FromRight>(n, fromRight)) Engine::Get().GetLayout().Invalidate(n);
    if (auto* slider = n->Get<Slider>(); slider && SetMark<FromRight>(n, fromRight)) slider->OnResize();
}

void ChangesSide::OnCreate() {
    SetSide(GetNode(), Mirrored::IsRightToLeft());
}

}  // namespace cr
