/*
 * Gives the table top a sound when it is clicked, and shows in the middle of the table which rule
 * is played. The two models are independent of each other. InitCenter builds the print, picks its
 * rule text and hides its shadow; Show and Hide then only animate those nodes, and do nothing
 * before InitCenter has found them.
 */
#include "rummy/table/knock.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"

namespace cr {

// --- Knocking

void GinKnockTable::Init(game_view&) {
    Node* top = Node::FindInScene("Table_Proxy/TableTop");
    if (!top) return;
    EventListener::get(top)->onClick = PointerCall([](PointerEvent& e, Node* top) {
        // The top counts as an ellipse. With a size of 400 x 200, a click at (100, 50) gives (.5,
        // .5), length .71, and sounds; the corner (200, 100) gives length 1.41 and stays silent.
        Vec2 at;
        if (ScreenToLocal(top, e.position, at) && glm::length(at / (top->GetSize() * .5f)) <= 1)
            PlaySound(eSound::eTableKnocked);
    });
}

void GinKnockTable::Close() {
    if (Node* top = Node::FindInScene("Table_Proxy/TableTop")) EventListener::get(top)->onClick = {};
}

// --- The rule

void GinKikeInfoShowModel::InitCenter(game_view& view) {
    Node* table = view.mNodes.secondView_tr.Get();
    if (mGinKikeInfo) mGinKikeInfo->Destroy();
    mGinKikeInfo = table ? Engine::Get().GetAssets().Make("prefab/ui/ginkike_info", table) : nullptr;
    if (!mGinKikeInfo) return;
    mGinKikeInfo->SetAsFirst();  // cards fly over it
    const Scene3dPosWarpItem& center = view.GetScenePos(e3DPos::centerPos);
    // Between the other player and the piles.
    GameViewUtil::SetWorldPos({center.pos + Vec3(0, 0, 1.09f), center.rot}, mGinKikeInfo.Get());
    mGinKikeInfo->SetLocalScale(GameViewUtil::GetWorldScale(SceneUIInfoMgr::Instance()->mDefaultScale(), 1));
    // The rule is asked for here only; a later change shows after the next InitCenter.
    mRule = mGinKikeInfo->Find(mIsGinAndKike() ? "mask/ginAndKike" : "mask/gin");
    mShadowImg = mGinKikeInfo->Find<Image>("shadow");
    if (mShadowImg) mShadowImg->SetAlpha(0);
}

void GinKikeInfoShowModel::Show() {
    if (!mRule || !mShadowImg) return;
    const auto& looks = XLuaMgr::Instance()->mViewEffect;
    SingleAnimation::Get(mGinKikeInfo.Get())
        ->ShowAni(Sequence()
                      .Interval(looks.GetFloat("ginkikeShowDelayTime"))
                      .Append(FadeTo(mShadowImg.Get(), .627f, looks.GetFloat("ginkikeColorShow")))
                      .Interval(looks.GetFloat(" ginkikeInter"))
                      .Append(MoveAnchoredTo(mRule.Get(), {0, 1}, looks.GetFloat("ginkikeInfoShow"), eAxis::eY)));
}

// Undoes Show in reverse order: text first, then shadow, .5 s in all.
void GinKikeInfoShowModel::Hide() {
    if (!mRule || !mShadowImg) return;
    SingleAnimation::Get(mGinKikeInfo.Get())
        ->ShowAni(Sequence()
                      .Append(MoveAnchoredTo(mRule.Get(), {0, -72}, .3f, eAxis::eY))
                      .Interval(.1f)
                      .Append(FadeTo(mShadowImg.Get(), 0, .1f)));
}

}  // namespace cr
