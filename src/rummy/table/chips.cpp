/*
 * Ties a pile of chips in the scene to the number that shows its amount on the canvas. The
 * component sits on the number's node and follows the pile in its late update. Hiding sets the
 * scale to zero and leaves the nodes active. Destroying the number destroys the pile too.
 */
#include "rummy/table/chips.h"

#include "core/animation_holder.h"
#include "core/number_show.h"
#include "engine/when_resized.h"

namespace cr {

ChipNumber* ChipNumber::CreateChipNumber(Node* chip, Node* number) {
    chip->SetActive(true);
    number->SetActive(true);
    auto* c = number->Add<ChipNumber>();
    c->mChip_ = chip;
    c->mText_ = number->GetInChildren<Text>(true);
    c->mEnable(false);
    return c;
}

void ChipNumber::mNum(int64_t amount) {
    if (mText_) mText_->SetText(NumberShow::GetShowNumber(amount, true, false));
}

void ChipNumber::mEnable(bool on) {
    if (mChip_) mChip_->SetLocalScale(on ? 1.f : 0.f);
    EnableNumber(on);
}

void ChipNumber::EnableNumber(bool on) {
    GetNode()->SetLocalScale(on ? 1.f : 0.f);
}

Sequence ChipNumber::GetShowSeq() {
    Sequence s;
    if (!mChip_) return s;
    // Flat in y but full in x and z, since the tween below changes y alone.
    mChip_->SetLocalScale({1, 0, 1});
    s.Append(ScaleTo(mChip_.Get(), Vec3(1), .3f, eAxis::eY).SetEase(eEase::eOutBounce));
    s.Call([self = Ref(this)] {
        if (self) self->mEnable(true);
    });
    return s;
}

void ChipNumber::ShowEffect() {
    if (mChip_) SingleAnimation::Get(mChip_.Get())->ShowAni(GetShowSeq());
}

void ChipNumber::OnCreate() {
    // After a resize a pile at rest has another place on the screen. Forgetting the followed
    // position makes the next late update place the number again.
    GetNode()->Add<WhenResized>([this] { mFollowed = kNowhere; });
}

void ChipNumber::OnLateUpdate() {
    if (!mChip_ || mChip_->GetPosition() == mFollowed) return;
    mFollowed = mChip_->GetPosition();
    GameViewUtil::SetScrPos(mFollowed - Vec3(0, .2f, 0), GetNode());
}

void ChipNumber::OnDestroy() {
    if (mChip_) mChip_->Destroy();
}

ChipNumber* CreatePlayerChipNumber(game_view& view, GameViewHeadInfo& head) {
    auto* places = view.GetFunctionModel<Gin3DPosModel>();
    Node *chip = places ? places->mChip() : nullptr, *label = view.mNodes.ChipNum_tr.Get();
    // The flag is set once both templates are there, so a call that failed for want of one can be
    // repeated.
    if (head.mIsDeclare || !chip || !label) return nullptr;
    head.mIsDeclare = true;
    Node* made = chip->Clone(places->M3DParent_());
    made->SetPosition(head.mChipPos);
    Node* number = label->Clone(view.mNodes.secondView_tr.Get());
    if (Node* cards = view.mNodes.InitCardPos_tr.Get())
        number->SetSiblingIndex(std::max(0, cards->GetSiblingIndex() - 1));
    return ChipNumber::CreateChipNumber(made, number);
}

}  // namespace cr
