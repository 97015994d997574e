/*
 * Shows an amount on a text node and animates it from the last settled value to a new target. A
 * caller sets the start with InitFromNum, then a target, then asks for the animation; equal values
 * animate nothing. The floating difference runs on a clone of the node, the counting on the node
 * itself.
 */
#include "core/number_show_ani.h"

#include "core/animation_holder.h"
#include "core/number_show.h"

namespace cr {

NumberShowAni* NumberShowAni::Get(Node* ob) {
    return ob ? ob->GetOrAdd<NumberShowAni>() : nullptr;
}

void NumberShowAni::InitFromNum(int64_t num) {
    mCount_.Kill();  // it may be of who sat here before
    mFromNum_ = mToNum_ = num;
    Show(num);
}

void NumberShowAni::Show(int64_t num) {
    if (auto* text = GetNode()->Get<Text>())
        text->SetText((mIsGain_ && num > 0 ? "+" : "") + NumberShow::GetShowNumber(num, true, false));
}

void NumberShowAni::ShowAni() {
    if (mFromNum_ == mToNum_) return;
    // Float must come first: Count sets mFromNum_ to the target, and the difference would be 0.
    Float(mToNum_ - mFromNum_);
    Count(.6f);
}

void NumberShowAni::ShowAni(float seconds) {
    // The values are compared when the wait ends, so a target set meanwhile still counts.
    SingleAnimation::Get(GetNode())->ShowAni(After(seconds, [self = Ref<NumberShowAni>(this)] {
        if (self) self->ShowAni();
    }));
}

void NumberShowAni::ShowAniOnlyNumber() {
    if (mFromNum_ != mToNum_) Count(0);
}

void NumberShowAni::Float(int64_t num) {
    Node* copy = GetNode()->Clone(GetNode()->GetParent());
    auto* text = copy->Get<Text>();
    if (!text) return copy->Destroy();
    text->SetColor(num > 0 ? mPositiveCol_ : mNegativeCol_);
    text->SetText((num > 0 ? "+" : "") + NumberShow::GetShowNumber(num, true, false));
    // It appears on its way: two numbers on each other are none.
    const float alpha = text->GetColor().a;
    text->SetAlpha(0);
    const float rise = std::max(mRise_, text->GetPreferredSize(1));  // clear of the sum, however large that is
    copy->SetAnchoredPosition(copy->GetAnchoredPosition() + mFrom_);
    Sequence s;
    s.Append(MoveAnchoredTo(copy, copy->GetAnchoredPosition() + Vec2(0, rise), .6f, eAxis::eY));
    s.Insert(.3f, FadeTo(text, alpha, .15f));
    s.Interval(.8f).Call([copy = Ref<Node>(copy)] { copy->Destroy(); });
    SingleAnimation::Get(copy)->ShowAni(s);
}

void NumberShowAni::Count(float wait) {
    Sequence s;
    s.Interval(wait).Append(NumberTo(mFromNum_, mToNum_, .3f, {this, &NumberShowAni::Show}));
    // Moved on at once, while the text still counts: a target set from now on is measured from
    // here.
    mFromNum_ = mToNum_;
    // Kept so that InitFromNum can stop the count.
    mCount_ = s;
    SingleAnimation::Get(GetNode())->ShowAni(s);
}

}  // namespace cr
