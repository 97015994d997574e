/*
 * Shows what needs a player's attention: chat bubbles and faces beside the heads, lights over
 * stock and pile, and a blinking card to discard. The chat model translates between the server's
 * positions and seats on the screen, in GetSeat one way and in GetPlace the other. The two
 * reminders are driven by bus messages alone: these switch them on, and the messages of a new turn
 * or state switch them off again.
 */
#include "rummy/table/pop_ups.h"

#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/role_info.h"

namespace cr {

// --- Chat

GameViewShowPopModel::GameViewShowPopModel(std::vector<Seat> seats)
    : BusModel({eMsg::eJiesuanViewOpen}), mSeats(std::move(seats)) {}

void GameViewShowPopModel::OnInit(game_view& view) {
    std::vector<PopShowModel::eDir> sides;
    for (auto& seat : mSeats) sides.push_back(seat.side);
    auto getGender = [](int, const std::string& roleId) {
        const auto* game = IGameData::Get();
        const auto player = game ? game->GetPlayerById(roleId) : nullptr;
        // Bits 6 and 7 of area: 64 gives 1, 128 gives 2. An unknown player gives 0.
        return player && player->mGamePlayer ? player->mGamePlayer->info().area() >> 6 & 3 : 0;
    };
    // Bubbles end with the view, and this with it.
    Node* layer = view.mNodes.popParent_tr.Get();
    mLayer_ = layer;
    mShow_ = std::make_unique<PopShowModel>(
        [this](int seat, const std::string&) { return GetPlace(seat, mSeats[static_cast<size_t>(seat)].offset); },
        std::move(sides), layer, getGender);
    mFaces =
        std::make_unique<EmojiShowModelSeq>([this](int seat, const std::string&) { return GetPlace(seat, Vec3(0)); },
                                            layer, [this](const std::string& roleId) { return GetSeat(roleId); });
}

int GameViewShowPopModel::GetSelfPos() const {
    const auto* game = IGameData::Get();
    const auto self = game ? game->GetPlayerById(RoleInfo::Instance()->mSelfId()) : nullptr;
    return self ? self->GetPos() : -1;
}

// Seats are relative to the own position, so without an own seat nobody has one and chat is not
// shown.
int GameViewShowPopModel::GetSeat(const std::string& roleId) const {
    const auto* game = IGameData::Get();
    const auto player = game ? game->GetPlayerById(roleId) : nullptr;
    const int self = GetSelfPos();
    if (!player || self < 0) return -1;
    return PopShowModel::LogicPos2UIPos(self, player->GetPos(), static_cast<int>(mSeats.size()));
}

void GameViewShowPopModel::ShowPop(const gin::game::RoomChat& chat) {
    // Who speaks can't be seen before the camera has arrived.
    if (Node* table = mView ? mView->mNodes.secondView_tr.Get() : nullptr; table && !table->IsActive()) {
        // Tries again every .3 s until the table is active. The lambda holds its own copy of the
        // chat, as the reference would not last that long.
        After(.3f, [this, chat] { ShowPop(chat); }).SetOwner(mView->GetNode());
        return;
    }
    const int seat = GetSeat(chat.id());
    if (seat >= 0 && mShow_) mShow_->ShowPop(chat, seat);
}

std::optional<Vec3> GameViewShowPopModel::GetPlace(int seat, Vec3 offset) const {
    const int pos = PopShowModel::UIPos2LogicPos(GetSelfPos(), seat, static_cast<int>(mSeats.size()));
    const auto* heads = mView ? mView->mGameHead() : nullptr;
    const auto* head = heads ? heads->GetHeadInfoByPos(pos) : nullptr;
    if (!head || !head->mHead) {
        LogError("不存在pos:{0}的head", seat);
        return {};
    }
    // The offset is in the head's own space, so it scales and turns with the head before it is
    // carried over to the layer.
    return GameViewUtil::GetPosOver(head->mHead->GetNode()->ToWorld(offset), mLayer_.Get());
}

// --- The reminder to pick

void NotifyPickCard::Init(Node* parent, Node* marked) {
    mHookParent = parent;
    mRefTr = marked;
}

void NotifyPickCard::ShowEffect(bool show) {
    if (!mHookParent || !mRefTr) return;
    if (!mEffect_) {
        // Made at the first show only; hiding before that creates nothing. Later calls just switch
        // the same node on or off.
        mEffect_ = show ? Engine::Get().GetAssets().Make("prefab/ui/warn_effect", mHookParent.Get()) : nullptr;
        if (!mEffect_) return;
        auto follow = [effect = mEffect_, to = mRefTr] {
            if (!to) return;
            effect->SetPosition(to->GetPosition());
            effect->SetRotation(to->GetRotation());
        };
        // Called once directly so that the light starts in the right place; the loop then repeats
        // it every .1 s.
        follow();
        // Following and pulsing run side by side on one node, hence MultiAnimation.
        auto* moves = MultiAnimation::Get(mEffect_.Get());
        moves->ShowAni(Sequence().Call(follow).Interval(.1f).SetLoops(-1));
        if (auto* image = mEffect_->Get<Image>())
            moves->ShowAni(FadeTo(image, 1, 2).SetLoops(-1, eLoop::eYoyo).SetEase(eEase::eInOutBack));
    }
    mEffect_->SetActive(show);
}

GinShowPickWarn::GinShowPickWarn(std::function<bool()> showDiscard)
    : BusModel({eMsg::eFreshTurn, eMsg::ePickCard, eMsg::eGameDeclarCallBack, eMsg::eGameOverCallback}),
      mShowDiscard_(std::move(showDiscard)) {}

void GinShowPickWarn::OnInit(game_view& view) {
    Node* layer = view.mNodes.warnPick_tr.Get();
    mCards_[0].Init(layer, view.mNodes.pileCard_tr.Get());
    mCards_[1].Init(layer, view.mNodes.Table_tr.Get());
}

void GinShowPickWarn::OnMsg(eMsg id, const Extra&) {
    const auto* game = IGameData::Get();
    const bool isTurn = id == eMsg::eFreshTurn || id == eMsg::ePickCard;
    // A declaration or the end of the game leaves isTurn false, which puts out both lights. So
    // does a pick, once the game counts it as made.
    const bool mustPick = isTurn && game && game->mIsMyTurn() && !game->isTurnPickCard();
    mCards_[0].ShowEffect(mustPick);
    // The pile has a further condition; without a function it is lit together with the stock.
    mCards_[1].ShowEffect(mustPick && (!mShowDiscard_ || mShowDiscard_()));
}

// --- The card to discard

GinThrowCardBlink::GinThrowCardBlink(std::function<bool()> mustDiscard, std::function<CardValue()> getCard)
    : BusModel({eMsg::eCalcedGin13Groups, eMsg::eCalcedGin10Groups, eMsg::eFreshTurn, eMsg::eTurnTimeWarn,
                eMsg::eThrowCardEffect}),
      mNeedShowBlinkNum_(std::move(mustDiscard)),
      mGetBlinkCard_(std::move(getCard)) {}

void GinThrowCardBlink::OnMsg(eMsg id, const Extra&) {
    if (id == eMsg::eFreshTurn || id == eMsg::eThrowCardEffect) {
        mBeginBlink_ = false;
        return DisableBlinkCard();
    }
    // Stays set after the time warning, so that a hand grouped anew moves the blinking to the card
    // that is now right. Before the warning, new groups change nothing.
    mBeginBlink_ |= id == eMsg::eTurnTimeWarn;
    if (mBeginBlink_ && mNeedShowBlinkNum_()) ShowBlink();
}

void GinThrowCardBlink::ShowBlink() {
    const CardValue value = mGetBlinkCard_();
    if (value < 0) return LogError("find discard card wrong!");
    // The old card must stop first: mBlinkCard_ is the only record of it, and it is overwritten
    // next.
    DisableBlinkCard();
    mBlinkCard_ = GinVodiMono::GetSingleCard(IGameData::MakeCard(value));
    if (mBlinkCard_) mBlinkCard_->ShowBlink(true);
}

// Static, like mBlinkCard_, so it can be called without the model; with nothing blinking it does
// no harm.
void GinThrowCardBlink::DisableBlinkCard() {
    if (mBlinkCard_) mBlinkCard_->ShowBlink(false);
    mBlinkCard_ = nullptr;
}

}  // namespace cr
