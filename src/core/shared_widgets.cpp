#include "core/shared_widgets.h"

#include "core/localization.h"
#include "core/picture_effects.h"
#include "core/shadow_image.h"
#include "core/small_widgets.h"
#include "core/tfr_text.h"
#include "core/ui_render_util.h"
#include "engine/template.h"
#include "engine/widgets.h"

// The settings of the shared widgets in templates; **x** is meant by a bare value.
//
//   circle        = true beside an image: cuts it to a circle without a mask
//   table_shadow  = true beside an image: draws it as its own shadow on the table
//   hint          = true beside a text: shows the pictures of its <quad … /> tags
//   key           **key**: shows a text by its key, in the player's language
//   sign_word     = true on a text over a sign's picture: says in the player's language what the picture stands for
//   curves        a list of { keys = { { time, value }, … }, smooth }: easing curves that code reads by their place
//   flash         from, to (local positions), seconds, wait (before, after), loops (-1: for ever), to_and_fro
//   frames        **name** (with {0} for the number), folder, range, seconds, play: numbered sprites on the image
//   rotate        = true: turns for ever, like a coin; { flat = true }: slowly like a wheel, as rays do
//   click_sound   = true: clicks when pressed, unless code gave it a sound
//   softly        **seconds**: the picture comes softly whenever it is switched on
//   mirrored      = true: its children change sides in languages that are written from the right, in a row or grid too;
//                   without children, its picture does
//   changes_side  = true: the same for itself alone
//   mask_drag     = true: keeps drags from the list around it

namespace cr {
namespace {

void ReadFlash(Node* n, const Props& p) {
    auto* f = n->GetOrAdd<UIFlash>();
    f->posBegin = Vec3(p.Pair("from"), 0);
    f->posEnd = Vec3(p.Pair("to"), 0);
    f->mTime = p.Number("seconds", f->mTime);
    const Vec2 wait = p.Pair("wait", {f->beginWaitTime, f->endWaitTime});
    f->beginWaitTime = wait.x;
    f->endWaitTime = wait.y;
    f->loopTime = static_cast<int>(p.Number("loops", -1));
    if (p.Flag("to_and_fro")) f->mLoopType = eLoop::eYoyo;
}

void ReadFrames(Node* n, const Props& p) {
    auto* f = n->GetOrAdd<FrameAnimation>();
    f->path = p.Text("folder", f->path);
    f->mFormatStr = p.Text("name", f->mFormatStr);
    f->mClampIndex = glm::ivec2(p.Pair("range", {1, 1}));
    f->mTotalTime = p.Number("seconds", f->mTotalTime);
    f->mPlayOnAwake = p.Flag("play", true);
}

void ReadCurves(Node* n, const Props& p) {
    auto* c = n->GetOrAdd<AnimationCurveRepositor>();
    c->mCurves.clear();
    for (auto& part : p.GetList()) c->mCurves.push_back(std::make_shared<const Curve>(ReadCurve(*part)));
}

void ReadRotate(Node* n, const Props& p) {
    constexpr Vec3 kFlat{0, 0, -20};
    if (!p.Flag("on", true)) return;
    auto* r = n->GetOrAdd<Rotate>();
    if (p.Flag("flat")) r->speed = kFlat;
}

template <class T>
void Have(Node* n, const Props& p) {
    if (p.Flag("on", true)) n->GetOrAdd<T>();
}

}  // namespace

void RegisterCoreWidgets() {
    RegisterEngineWidgets();
    RegisterKind("circle", Have<CircleImage>);
    RegisterKind("table_shadow", Have<ShadowImage>);
    RegisterKind("hint", Have<TFRText>);
    RegisterLocalizeText();
    RegisterWidget("rotate", ReadRotate, "on");
    RegisterKind("click_sound", Have<ClickSound>);  // heard before the button hides them both
    RegisterWidget("mirrored", Have<Mirrored>, "on");
    RegisterWidget("changes_side", Have<ChangesSide>, "on");
    RegisterWidget(
        "softly", [](Node* n, const Props& p) { n->GetOrAdd<ComesSoftly>()->seconds = p.Number("seconds"); },
        "seconds");
    RegisterWidget("mask_drag", Have<MaskDrag>, "on");
    RegisterWidget("curves", ReadCurves);
    RegisterWidget("flash", ReadFlash);
    RegisterWidget("frames", ReadFrames, "name");
}

}  // namespace cr
