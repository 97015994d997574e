/*
 * Shows a box that counts down on its OK button and then closes itself. Instance makes the box or
 * returns the open one, OnCreate puts the countdown into the button, and Show fills in the words
 * and starts the count. Timer, buttons and back key all end in Close; Drop removes the box without
 * animation or sound.
 */
#include "rummy/table/no_cards.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/text.h"

namespace cr {

namespace {

struct NoCardsNodes {
    Text *seconds, *words;
};
const ViewNodes<NoCardsNodes> kNoCardsNodes("timewithdes",
                                            {{"backTime", &NoCardsNodes::seconds}, {"decribe", &NoCardsNodes::words}});

}  // namespace

// With a box open, top stays null and that box is returned; without a top view the result is null.
NoCardsMessageBox* NoCardsMessageBox::Instance() {
    top_view* top = mInstance_ ? nullptr : UIManager::Instance()->GetTopView();
    if (!top) return mInstance_.Get();
    Node* root = top->GetNewChildRoot("nocardms");
    root->SetAsFirst();  // below the toasts
    if (Node* box = CreateOb(root)) mInstance_ = box->Add<NoCardsMessageBox>();
    return mInstance_.Get();
}

void NoCardsMessageBox::Drop() {
    if (auto box = std::exchange(mInstance_, {})) box->GetNode()->GetParent()->Destroy();
}

void NoCardsMessageBox::OnCreate() {
    Init();
    NoBtn_tr->SetActive(false);
    // Scaled to nothing, since the countdown takes the place of the button's own text.
    OkBtn_txt->GetNode()->SetLocalScale(0);
    if (Node* time = Engine::Get().GetAssets().Make("prefab/ui/timewithdes", OkBtn_tr.Get())) {
        const NoCardsNodes n = kNoCardsNodes.Find(time);
        mTimeTxt = n.seconds;
        if (n.words) n.words->SetText(Localization::GetStr("FINISH_BUTTON"));
    }
    BackKey::Set(GetNode(), {this, &NoCardsMessageBox::Close}, {OkBtn_tr, btnClose_tr, back_tr});
}

void NoCardsMessageBox::Show() {
    title_txt->SetText(Localization::GetStr("FINISH_TITLE"));
    content_txt->SetText(Localization::GetStr("FINISH_TIPS"));
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
    SingleAnimation::Get(GetNode())->ShowAni(After(.1f, {this, &NoCardsMessageBox::BeginTimeDown}));
}

void NoCardsMessageBox::BeginTimeDown() {
    if (!mTimeTxt) return;
    // 3, 2 and 1 stand for a second each; 0 has no interval, so Close follows at once, 3 s after
    // the count began.
    Sequence beats;
    for (int left = 3; left >= 0; --left)
        beats.Call([text = mTimeTxt, left] { text->SetText(std::to_string(left)); }).Interval(left ? 1 : 0);
    beats.Call({this, &NoCardsMessageBox::Close});
    SingleAnimation::Get(mTimeTxt->GetNode())->ShowAni(beats);
}

void NoCardsMessageBox::Close() {
    // Clearing mInstance_ first makes a second Close, say from the timer during the closing
    // animation, return here, and lets Instance make a new box meanwhile.
    if (mInstance_.Get() != this) return;
    mInstance_ = nullptr;
    PlaySound(kCloseSound);
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), [this] { GetNode()->GetParent()->Destroy(); });
}

}  // namespace cr
