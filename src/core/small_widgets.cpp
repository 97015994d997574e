#include "core/small_widgets.h"

#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/system_setting.h"
#include "engine/engine.h"
#include "engine/from_right.h"
#include "engine/layout.h"
#include "engine/text.h"

namespace cr {

void Rotate::OnUpdate() {
    angle.y += 100 * Engine::Get().GetDeltaTime();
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
    if (auto* g = Get<Graphic>(); g && mAlpha >= 0) g->SetAlpha(mAlpha);
    mAlpha = -1;
}

bool Mirrored::IsRightToLeft() {
    return SystemSetting::Instance()->Language() == "urd";
}

static void MirrorText(Node* n) {
    auto* text = n->Get<Text>();
    if (!text) return;
    if (auto* mark = n->Get<FromRight>())
        mark->Destroy();
    else
        n->Add<FromRight>();
    text->OnResize();
}

static void MirrorPlace(Node* n) {
    MirrorText(n);
    const Vec2 min = n->GetAnchorMin(), max = n->GetAnchorMax(), place = n->GetAnchoredPosition();
    n->SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
    n->SetPivot({1 - n->GetPivot().x, n->GetPivot().y});
    n->SetAnchoredPosition({-place.x, place.y});
}

void Mirrored::OnUpdate() {
    const bool mirrored = IsRightToLeft();
    if (std::exchange(mIsMirrored, mirrored) == mirrored) return;
    if (auto* row = Get<LineLayout>(); row && !row->vertical) {
        row->reversed = !row->reversed;
        for (Node* n : GetNode()->GetChildren()) MirrorText(n);
        return row->Changed();
    }
    if (GetNode()->GetChildCount() == 0) return GetNode()->SetLocalScale(GetNode()->GetLocalScale() * Vec3(-1, 1, 1));
    for (Node* n : GetNode()->GetChildren()) MirrorPlace(n);
}

void ChangesSide::OnUpdate() {
    const Node* around = GetNode()->GetParent();
    if (around && around->Get<Mirrored>()) return;  // it sees to it
    const bool mirrored = Mirrored::IsRightToLeft();
    if (std::exchange(mIsMirrored, mirrored) != mirrored) MirrorPlace(GetNode());
}

}  // namespace cr
