#include "core/ui_render_util.h"

#include "core/animation_holder.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/renderer.h"

namespace cr {
namespace {

constexpr float kDark = .55f, kPlaneAlpha = .59f, kShadeTime = .3f;

/// Marks a darker element, in its copies too. Halving and doubling are exact, so the tint comes back as it was,
/// whatever others did to it meanwhile.
struct Darker : Component {};

/// Marks what was turned grey as a whole; an element is grey as long as anything from it upwards is marked.
struct Greyed : Component {
    int why = 0;
};

/// What it wore before it came to rest.
struct Resting : Component {
    SpritePtr ground;
    Color words;
};

/// Buttons that can't be pressed now look alike, whatever colour they are: a flat plaque with pale words.
void Rest(Graphic* g) {
    static constexpr Color kPale = Color::Hex(0xfff6e2, .75f);
    auto* image = g->Get<Image>();
    std::string_view name = image && image->GetSprite() ? std::string_view(image->GetSprite()->name) : "";
    name.remove_prefix(name.rfind('/') + 1);
    auto is = [name](std::string_view kind) { return name.starts_with(kind); };
    auto* resting = g->Get<Resting>();
    if (g->IsGrey() && !resting) {
        const bool isRound = is("round_");
        if (isRound || is("button_") || is("btn_") || is("lobby_btn")) {
            g->GetNode()->Add<Resting>()->ground = image->GetSprite();
            image->SetSprite(isRound ? "ui_atlas/common/round_grey" : "ui_atlas/common/button_grey");
        } else if ((!image || is("icon_")) && g->GetNode()->GetInParents<Resting>()) {
            g->GetNode()->Add<Resting>()->words = g->GetColor();
            g->SetColor(kPale);
        }
    } else if (!g->IsGrey() && resting) {
        // Unless somebody has given it another look meanwhile.
        if (resting->ground && (is("round_grey") || is("button_grey"))) image->SetSprite(resting->ground);
        if (!resting->ground && g->GetColor() == kPale) g->SetColor(resting->words);
        resting->Destroy();
    }
}

void SetGrey(Node* root, const std::vector<Graphic*>& all, bool on, int why) {
    if (on) {
        for (Graphic* g : all)
            if (g->IsGrey() && !g->GetNode()->GetInParents<Greyed>()) g->GetNode()->Add<Greyed>();  // it was by itself
        root->GetOrAdd<Greyed>()->why |= why;
    } else if (auto* mark = root->Get<Greyed>(); mark && !(mark->why &= ~why)) {
        mark->Destroy();
    }
    for (Graphic* g : all) {
        g->SetGrey(g->GetNode()->GetInParents<Greyed>());
        Rest(g);
    }
}

Renderer& GetRenderer() {
    return Engine::Get().GetRenderer();
}

void SetDarker(Graphic* g, bool on) {
    auto* mark = g->Get<Darker>();
    if ((mark != nullptr) == on) return;
    const float by = on ? .5f : 2;
    g->SetTint(g->GetTint() * Color{by, by, by, 1});
    if (on)
        g->GetNode()->Add<Darker>();
    else
        mark->Destroy();
}

Graphic* GetPlane() {
    Node* n = Node::FindInScene("UGUI/Root/backImag/firstPlan");
    return n ? n->Get<Graphic>() : nullptr;
}

bool IsThere(const Node* tr) {
    if (tr && tr->GetName() != "null") return true;
    LogError("hight light transform is null!!!");
    return false;
}

}  // namespace

void UIRenderUtil::GrayAll(Node* tr, bool gray, eWhy why) {
    if (!IsThere(tr)) return;
    std::vector<Graphic*> all;
    tr->CollectInChildren(all, true);
    SetGrey(tr, all, gray, why);
}

void UIRenderUtil::ChangeAll(Node* tr, int t, bool changeTo) {
    if (!IsThere(tr)) return;
    if (t & eGray) GrayAll(tr, changeTo);
    std::vector<Graphic*> all;
    tr->CollectInChildren(all, true);
    for (Graphic* g : all) {
        if (t & eNoControl) g->SetUndimmed(changeTo);
        if (t & eMulColor) SetDarker(g, changeTo);
    }
}

void UIRenderUtil::ChangeAllColor(Node* ob, Color color) {
    if (!ob) return;
    std::vector<Graphic*> all;
    ob->CollectInChildren(all, true);
    for (Graphic* g : all) g->SetColor(color);
}

int UIRenderUtil::GetCurrentInfo(const Graphic* element) {
    if (!element) return 0;
    return (element->IsGrey() ? eGray : 0) | (element->IsUndimmed() ? eNoControl : 0) |
           (element->Get<Darker>() ? eMulColor : 0);
}

void UIRenderUtil::Init() {
    GetRenderer().SetDimming(Color::White());
    MsgMgr::Instance()->Regist(eMsg::eUIBacking, this);
}

/// A log-out in the middle of a tutorial must not leave the next screens in the dark.
void UIRenderUtil::ReleaseIns() {
    MsgMgr::Instance()->UnRegist(eMsg::eUIBacking, this);
    mShading.Kill();
    GetRenderer().SetDimming(Color::White());
    if (Graphic* plane = GetPlane()) plane->GetNode()->SetActive(false);
    Singleton::ReleaseIns();
}

bool UIRenderUtil::HandleMsg(int, eMsg ms, const Extra& extra) {
    if (ms == eMsg::eUIBacking) Shade(Read<eMsg::eUIBacking>(extra));
    return false;
}

void UIRenderUtil::Shade(bool on) {
    mShading.Kill();
    const float to = on ? kDark : 1;
    Sequence s;
    s.Append(ValueTo([] { return GetRenderer().GetDimming().r; },
                     [](float v) {
                         GetRenderer().SetDimming({v, v, v, GetRenderer().GetDimming().a});
                     },
                     to, kShadeTime));
    if (Graphic* plane = GetPlane()) {
        Node* n = plane->GetNode();
        if (on) n->SetActive(true);
        s.Join(FadeTo(plane, on ? kPlaneAlpha : 0, kShadeTime));
        if (!on) s.Call([n = Ref<Node>(n)] { n->SetActive(false); });
        SingleAnimation::Get(n)->ShowAni(s);
    }
    mShading = s;
}

void UIFlash::CreateTween() {
    RemoveTween();
    Sequence s;
    s.Interval(beginWaitTime).Append(MoveLocalTo(GetNode(), posEnd, mTime).SetEase(mEasy)).Interval(endWaitTime);
    mTween_ = s.SetLoops(loopTime, mLoopType).SetOwner(GetNode());
}

void UIFlash::RemoveTween() {
    std::exchange(mTween_, {}).Kill();
    GetNode()->SetLocalPosition(posBegin);
}

}  // namespace cr
