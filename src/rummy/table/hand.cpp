/*
 * Lays the cards of the hand on an arc and turns taps and drags into selecting, reordering and
 * discarding. Each card node carries an operator that eases towards a target place and scale; the
 * manager assigns these targets and keeps the lists of held and selected cards. A dragged card is
 * out of the held list and stands in curChooseCard until the drag ends, so counts and slots during
 * a drag must add it. The operator centre decides what may be discarded and is told of each
 * reorder or discard; its answer can rebuild the hand within the call, which is why such calls
 * come last.
 */
#include "rummy/table/hand.h"

#include "core/audio_mgr.h"
#include "core/event_listener.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "rummy/table/group_bars.h"

namespace cr {
namespace {

constexpr float kDoubleTap = .2f;
constexpr float kLifted = 30;  ///< a card that can't be discarded rides this far above the others
constexpr float kSpeed = 12;   ///< of the way that is left, in a second
constexpr float kNear = .75f;  ///< in card heights above the hand: the card begins to leave it; at 1 it has left

Vec3 OnCircle(float x, float above = 0) {
    constexpr float r = CardOperatorManager::Radius;
    // Beyond the radius the square root below would have a negative argument, so x stops at the
    // ends of the arc.
    x = std::clamp(x, -r, r);
    return {x, std::sqrt(r * r - x * x) + above, 0};
}

/// Where the finger is counts: a card that can't be thrown stays above the hand.
bool IsOverPile(const IDiscardRange* pile, Node* card, Vec2 pointer) {
    Vec2 finger;
    if (!pile || !ScreenToLocal(card->GetParent(), pointer, finger)) return false;
    // The circle's centre is the parent's origin, so the finger's distance from it tells how far
    // above the hand it is. Nearer than three quarters of a card height, the pile isn't asked.
    if (glm::length(finger) < CardOperatorManager::Radius + card->GetSize().y * kNear) return false;
    const Vec3 place = card->GetLocalPosition();
    // The range test takes a node, so the card is moved under the finger for the question and put
    // back afterwards.
    card->SetLocalPosition(Vec3(finger, 0));
    const bool isOver = pile->isInThrowRange(card);
    card->SetLocalPosition(place);
    return isOver;
}

}  // namespace

// --- A card

CardValue CardOperator::GetValue() const {
    auto* card = GetNode()->Get<GinVodiMono>();
    return card ? card->value : -1;
}

bool CardOperator::ListensTo(ePointer) const {
    // Without a centre only the card's own flag counts.
    const ICardOperator* center = Hand().mOperCenter;
    return mHears && !(center && center->IsLocked());
}

/// The card may come from the pile, or on its way there: it neither flies on nor is picked at a tap.
void CardOperator::OnCreate() {
    KillTweens(GetNode());
    if (auto* listener = Get<EventListener>()) listener->Destroy();
}

void CardOperator::OnUpdate() {
    if (!mMoves) return;
    Node* n = GetNode();
    // At 60 frames a second this is 12/60, a fifth of the remaining way per frame. The cap at 1
    // keeps a frame longer than 1/12 s from overshooting.
    const float part = std::min(1.f, kSpeed * Engine::Get().GetDeltaTime());
    auto follow = [part](auto now, auto to, float close) {
        // Covering a share of the rest never quite arrives, so the last bit is jumped.
        return glm::distance(now, to) < close ? to : glm::mix(now, to, part);
    };
    const Vec3 size = follow(n->GetLocalScale(), Vec3(curScaleFactor, 1), .002f);
    if (size != n->GetLocalScale()) n->SetLocalScale(size);
    // The scale above still eases for a dragged card; only place and turn are left to OnDrag.
    if (Hand().curChooseCard == Ref(this)) return;  // the finger moves it
    const Vec3 now = n->GetLocalPosition(), place = follow(now, targetPosition, .2f);
    // The turn aims at what suits the place reached now, not the final slot, so the card tilts
    // along the arc as it slides.
    const Quat turn = n->GetLocalRotation(), to = CardOperatorManager::GetTurn(place);
    if (place != now) n->SetLocalPosition(place);
    // A quaternion and its negative are the same rotation, hence the absolute value. Close enough,
    // the turn is set exactly.
    if (std::abs(glm::dot(turn, to)) < .999999f)
        n->SetLocalRotation(glm::slerp(turn, to, part));
    else if (turn != to)
        n->SetLocalRotation(to);
}

void CardOperator::OnPointerClick(PointerEvent&) {
    auto& hand = Hand();
    const bool isGuided = !hand.GetTutorialGroupCardsList().empty();
    // In a tutorial taps count only while a group of cards is to be selected.
    if (Tutorial::IsInTutorial() && !isGuided) return;
    hand.UpdateScaleWhenClick(this);
    if (isGuided) return hand.CheckGuideGroup(GetNode());
    const double now = Engine::Get().GetRealTime();
    // The time is stored with every tap: taps at 10.00 and 10.15 s make a double tap, as .15 is
    // below .2.
    const bool again = now - std::exchange(_oldClickTime, now) < kDoubleTap;
    // A tapped card is still in the list, so the size is passed as it is; during a drag it needs
    // one more.
    if (!again || !hand.MayDiscard(*this, static_cast<int>(hand.cardsList.size()))) return;
    hand.ClearSelectedList();
    DiscardCard();
}

void CardOperator::OnDragBegin(PointerEvent&) {
    auto& hand = Hand();
    if (hand.curChooseCard) {
        LogError("the last card is not set null");
        return;
    }
    auto at = std::find(hand.cardsList.begin(), hand.cardsList.end(), Ref(this));
    if (at == hand.cardsList.end()) {
        LogError("-1");
        return;
    }
    // Both slots start where the card was; orgIndex stays for the way back and for ChangeCard.
    orgIndex = nowIndex = static_cast<int>(at - hand.cardsList.begin());
    hand.cardsList.erase(at);
    hand.curChooseCard = this;
    curScaleFactor = Vec2(hand.kSelected);
    PlaySound(eSound::eCardLifted);
}

void CardOperator::OnDrag(PointerEvent& e) {
    auto& hand = Hand();
    Vec2 pointer;
    if (hand.curChooseCard != Ref(this) || !ScreenToLocal(GetNode()->GetParent(), e.position, pointer)) return;
    // Taken before the card moves: the thresholds below judge the place it had from the previous
    // event.
    const float before = glm::length(GetNode()->GetLocalPosition()), height = GetNode()->GetSize().y;
    const bool canLeave = hand.MayDiscard(*this, static_cast<int>(hand.cardsList.size()) + 1);
    Vec3 place(pointer, 0);
    // A card that may not go is held on a raised arc. One that may slides along the arc while the
    // finger is inside the circle, and follows it freely outside.
    if (!canLeave)
        place = OnCircle(pointer.x, kLifted);
    else if (glm::length(pointer) < hand.Radius)
        place = OnCircle(pointer.x);
    GetNode()->SetLocalPosition(place);
    GetNode()->SetLocalRotation(CardOperatorManager::GetTurn(place));
    CalcNowIndex();

    // Two thresholds: with cards 100 high, the card leaves its group and shows at the pile from 75
    // above the arc, while the others close the gap only from 100.
    const bool isOut = canLeave && before > hand.Radius + height;
    hand.UpdateTargetCard(isOut);
    hand.UpdateCardScaleWhenDrag(isOut);
    const bool leaves = canLeave && before > hand.Radius + height * kNear;
    if (leaves) {
        GetNode()->SetAsFirst();
        if (hand.discardSource) hand.discardSource->SetPos(GetNode());
    }
    if (CardGroupManager::Exists())
        CardGroupManager::Instance()->DragUpdate(IGameData::MakeCard(GetValue()), nowIndex, leaves);
}

void CardOperator::OnDragEnd(PointerEvent& e) {
    auto& hand = Hand();
    if (hand.curChooseCard != Ref(this)) return;
    const float away = glm::length(GetNode()->GetLocalPosition()) - hand.Radius, height = GetNode()->GetSize().y;
    const bool isOverPile = IsOverPile(hand.discardSource.get(), GetNode(), e.position);
    const bool isLetGo = e.dragging;  // not when something has opened, or the window was lost meanwhile
    // A throw needs a real release, the hand's and the centre's consent, and either a full card
    // height above the arc or the finger over the pile.
    const bool discard = isLetGo && hand.IsCanBeDiscard() && (away > height || isOverPile) &&
                         hand.MayDiscard(*this, static_cast<int>(hand.cardsList.size()) + 1);
    // Set before UpdateCardEnd, which inserts the card at nowIndex.
    if (isOverPile || !isLetGo) nowIndex = orgIndex;  // refused, it is no wish to lie among the cards below
    if (!discard) {                                   // else the pile is heard
        PlaySound(eSound::eCardTouched);
        hand.UpdateCardEnd();
        hand.ResetCardPositon();
    }
    // Cleared only now, because UpdateCardEnd reads it. The dragged card's scale is reset by
    // itself below; if it was thrown, it is not in the list that ClearSelectedList resets.
    hand.curChooseCard = nullptr;
    curScaleFactor = Vec2(hand.kUnselected);
    hand.ClearSelectedList();
    // Last: all this changes the hand, which may come back anew from inside.
    if (discard) return DiscardCard();
    // Read before ChangeCard, which may bring the hand back anew and change what is compared here.
    const bool isGuided = hand.tutorialHandleCard == Ref(GetNode()) && hand.tutorialTargetPosIndex == nowIndex;
    if (CardGroupManager::Exists())
        CardGroupManager::Instance()->DragUpdate(IGameData::MakeCard(GetValue()), nowIndex, false);
    // In its old slot the card changes nothing for the centre, so only the bars are matched to the
    // hand.
    if (orgIndex == nowIndex)
        hand.RefreshBars();
    else if (hand.mOperCenter)
        hand.mOperCenter->ChangeCard(orgIndex, nowIndex);
    if (!isGuided) return;
    hand.SetGuideMoveEvent(nullptr, -1);
    Tutorial::TriggerTutorial();
}

/// Hidden under the finger, it hears of no end: it goes back to where it was taken from.
void CardOperator::OnDisable() {
    if (!CardOperatorManager::Exists() || Hand().curChooseCard != Ref(this)) return;
    // The slot comes first, then the insertion that uses it, and only then is the dragged card
    // forgotten.
    nowIndex = orgIndex;
    Hand().UpdateCardEnd();
    Hand().ResetCardPositon();
    Hand().curChooseCard = nullptr;
    if (!CardGroupManager::Exists()) return;
    CardGroupManager::Instance()->DragUpdate(IGameData::MakeCard(GetValue()), nowIndex, false);
    Hand().RefreshBars();
}

// The slot is the number of cards at or left of the dragged one, which isn't in the list itself.
// With cards at -100, 0 and 100, x = 30 gives slot 2.
void CardOperator::CalcNowIndex() {
    const float x = GetNode()->GetLocalPosition().x;
    nowIndex = 0;
    for (auto& card : Hand().cardsList)
        if (card && x >= card->GetNode()->GetLocalPosition().x) ++nowIndex;
}

void CardOperator::DiscardCard() {
    auto& hand = Hand();
    // The value is read first: Remove destroys this operator, and from then on only locals are
    // used.
    const CardValue value = GetValue();
    // It stays where it is, for the flight to the pile.
    hand.Remove(GetNode());
    hand.ResetCardPositon();
    if (CardGroupManager::Exists()) CardGroupManager::Instance()->RemoveCard(GinVodiData(value));
    if (!hand.mOperCenter) return;
    hand.mOperCenter->DiscardCard(value);
    // Refused: it comes back.
    if (!CardOperatorManager::Exists() || !Hand().mOperCenter) return;
    const CardList& cards = Hand().mOperCenter->mCards();
    if (std::find(cards.begin(), cards.end(), GinVodiData(value)) != cards.end()) Tell(eMsg::eFreshCards);
}

// --- The hand

void CardOperatorManager::Init() {
    MsgMgr::Instance()->Regist(eMsg::eThrowCardClick, this);
}

void CardOperatorManager::ReleaseIns() {
    ClearAll();
    mOperCenter = nullptr;
    // The bus must drop its pointer before the instance is given up.
    MsgMgr::Instance()->UnRegist(eMsg::eThrowCardClick, this);
    Singleton::ReleaseIns();
}

bool CardOperatorManager::HandleMsg(int, eMsg, const Extra&) {
    // Only eThrowCardClick is registered here, so the id needn't be looked at.
    DiscardCardFromHandCards();
    return false;
}

Quat CardOperatorManager::GetTurn(Vec3 place) {
    // The angle from straight up, clockwise for places on the right: (0, 1) gives no turn, (1, 1)
    // gives -45 degrees.
    return glm::angleAxis(-std::atan2(place.x, place.y), Vec3(0, 0, 1));
}

CardOperatorManager::Slot CardOperatorManager::GetOrgPosAndRot(int index, int count) {
    // The share of the spread, from the left: slot 1 of 5 is at .25. A single card takes the
    // middle, which also avoids dividing by zero.
    const float part = count > 1 ? static_cast<float>(index) / static_cast<float>(count - 1) : .5f;
    const float angle = kFirst - kSpread * part;
    const Vec3 place{Radius * std::cos(angle), Radius * std::sin(angle), 0};
    return {place, GetTurn(place)};
}

CardOperator* CardOperatorManager::Take(Node* card, int index, int count) {
    auto* oper = card->GetOrAdd<CardOperator>();
    // Undoes MaskAllCardsAction and CloseAllCardsTimer: a card taken into the hand again hears and
    // moves.
    oper->mHears = oper->mMoves = true;
    oper->curScaleFactor = Vec2(kUnselected);
    const Slot slot = GetOrgPosAndRot(index, count);
    oper->targetPosition = slot.place;
    if (const auto* game = IGameData::Get(); game && game->isRebuild()) {  // a replay puts it there at once
        card->SetLocalScale(kUnselected);
        card->SetLocalPosition(slot.place);
        card->SetLocalRotation(slot.turn);
    }
    return oper;
}

void CardOperatorManager::InitCardsData(const std::vector<Ref<Node>>& cards, std::unique_ptr<IDiscardRange> range) {
    discardSource = std::move(range);
    RefreshCardList(cards);
}

void CardOperatorManager::RefreshCardList(const std::vector<Ref<Node>>& cards, size_t coming) {
    const size_t slots = cards.size() + coming;
    // Cards announced earlier count as already there. From 13 cards, 13 and one coming is growth
    // (14 > 13); when the 14th then arrives, 14 > 13 + 1 is false and the input isn't told twice.
    const bool hasGrown =
        cardsList.size() && slots > cardsList.size() + (curChooseCard ? 1 : 0) + std::exchange(mComing, coming);
    if (hasGrown && cards[0]) Engine::Get().GetInput().Arrives(cards[0]->GetParent());  // other cards lie there
    auto before = std::exchange(cardsList, {});
    // The dragged card joins the old ones, so a refresh ends the drag: its later events find
    // another curChooseCard and return.
    if (curChooseCard) before.push_back(std::exchange(curChooseCard, nullptr));
    ClearSelectedList();
    for (size_t i = 0; i < cards.size(); ++i) {
        if (!cards[i]) continue;
        // Slots are spread for the coming cards too, leaving room at the right end. An empty entry
        // is skipped but keeps its slot.
        cardsList.push_back(Take(cards[i].Get(), static_cast<int>(i), static_cast<int>(slots)));
        cards[i]->SetSiblingIndex(static_cast<int>(i));
    }
    // A card not taken over loses only its operator; the node itself stays.
    for (auto& old : before)
        if (old && std::find(cardsList.begin(), cardsList.end(), old) == cardsList.end()) old->Destroy();
    // The bars wait until the coming cards have arrived, and an empty hand doesn't touch them.
    if (!cards.empty() && !coming) RefreshBars();
}

void CardOperatorManager::AddCard(Node* card) {
    // The slot given here is provisional; ResetCardPositon spreads the whole hand again, with the
    // new card at the right end.
    cardsList.push_back(Take(card, 0, 1));
    ResetCardScale();
    ResetCardPositon();
}

void CardOperatorManager::Remove(Node* card) {
    auto* oper = card->Get<CardOperator>();
    if (!oper) return;
    // The operator leaves all three places that refer to it before it is destroyed.
    std::erase(cardsList, Ref(oper));
    std::erase(selectedCardsList, Ref(oper));
    if (curChooseCard == Ref(oper)) curChooseCard = nullptr;
    oper->Destroy();
}

CardList CardOperatorManager::GetSelectedCardDataList() const {
    // In the order of tapping, not of the hand; Grouping builds its new bar in this order.
    CardList cards;
    for (auto& card : selectedCardsList)
        if (auto* widget = card ? card->Get<GinVodiMono>() : nullptr) cards.push_back(widget->mData);
    return cards;
}

void CardOperatorManager::DiscardCardFromHandCards() {
    if (selectedCardsList.size() != 1) return;
    // A copy, because the next line empties the list.
    Ref<CardOperator> card = selectedCardsList.front();
    ClearSelectedList();
    if (card) card->DiscardCard();
}

void CardOperatorManager::MaskAllCardsAction() {
    for (auto& card : cardsList)
        if (card) card->mHears = false;
}

void CardOperatorManager::CloseAllCardsTimer() {
    for (auto& card : cardsList)
        if (card) card->mMoves = false;
}

void CardOperatorManager::ClearAll() {
    RefreshCardList({});
    // Needed apart from the refresh, which leaves the bars alone for an empty hand.
    if (CardGroupManager::Exists()) CardGroupManager::Instance()->DestroyAll();
}

bool CardOperatorManager::MayDiscard(const CardOperator& card, int handSize) const {
    // handSize must include the card in question, even while it is dragged and out of the list.
    return mOperCenter && handSize == mOperCenter->mCanDiscardCardsNums() &&
           mOperCenter->isCanDiscardCard(card.GetValue());
}

/// Makes room at the slot of the dragged card, or closes up when it has left.
void CardOperatorManager::UpdateTargetCard(bool isOut) {
    // Needs a dragged card. With 13 others and the gap at 4, cards 0 to 3 keep their slots and 4
    // to 12 move to 5 to 13. When it is out, they take places 0 to 12 of the same 14, so the
    // spacing holds and the right end stays free.
    const int gap = curChooseCard->nowIndex, slots = static_cast<int>(cardsList.size()) + 1;
    for (int i = 0; i < slots - 1; ++i) {
        const int slot = i < gap ? i : i + 1;
        auto& card = cardsList[static_cast<size_t>(i)];
        if (!card) continue;
        card->targetPosition = GetOrgPosAndRot(isOut ? i : slot, slots).place;
        card->GetNode()->SetSiblingIndex(slot);
    }
}

void CardOperatorManager::UpdateCardScaleWhenDrag(bool isOut) {
    const int gap = curChooseCard->nowIndex;
    // In the list without the dragged card, gap - 1 and gap are its left and right neighbours.
    for (int i = 0; i < static_cast<int>(cardsList.size()); ++i)
        if (auto& card = cardsList[static_cast<size_t>(i)])
            card->curScaleFactor = Vec2(!isOut && (i == gap || i == gap - 1) ? kBesideGap : kUnselected);
}

/// The dragged card is back in the hand.
void CardOperatorManager::UpdateCardEnd() {
    // The slot may lie past the end if the hand has become shorter. The caller clears
    // curChooseCard afterwards.
    const int index = std::clamp(curChooseCard->nowIndex, 0, static_cast<int>(cardsList.size()));
    cardsList.insert(cardsList.begin() + index, curChooseCard);
    ResetCardScale();
}

void CardOperatorManager::ResetCardPositon() {
    const int count = static_cast<int>(cardsList.size());
    for (int i = 0; i < count; ++i)
        if (auto& card = cardsList[static_cast<size_t>(i)]) {
            card->targetPosition = GetOrgPosAndRot(i, count).place;
            card->GetNode()->SetSiblingIndex(i);
        }
}

void CardOperatorManager::UpdateScaleWhenClick(CardOperator* card) {
    // A second tap takes the card out of the selection again.
    const bool wasSelected = std::erase(selectedCardsList, Ref(card)) > 0;
    if (!wasSelected) selectedCardsList.push_back(card);
    card->curScaleFactor = Vec2(wasSelected ? kUnselected : kSelected);
}

void CardOperatorManager::ResetCardScale() {
    for (auto& card : cardsList)
        if (card) card->curScaleFactor = Vec2(kUnselected);
}

void CardOperatorManager::RefreshBars() {
    // Unlike the other uses here, this doesn't ask whether the group manager exists, only whether
    // the table wants groups.
    if (mOperCenter && mOperCenter->mIsNeedGroup()) CardGroupManager::Instance()->FollowHand(mOperCenter->mCards());
}

void CardOperatorManager::SetGuideMoveEvent(Node* card, int index) {
    // OnDragEnd compares both with the card let go and its slot; null and -1 end the guidance.
    tutorialHandleCard = card;
    tutorialTargetPosIndex = index;
}

void CardOperatorManager::SetGuideGroupEvent(const std::vector<Ref<Node>>& cards) {
    tutorialGroupCardsList.Await(cards);
}

void CardOperatorManager::CheckGuideGroup(Node* tapped) {
    GuidedGroup::Cards selected;
    // The tapped card has already been added or taken out by UpdateScaleWhenClick, so this is the
    // selection after the tap.
    for (auto& card : selectedCardsList) selected.emplace_back(card ? card->GetNode() : nullptr);
    tutorialGroupCardsList.OnTap(tapped, selected);
}

void CardOperatorManager::ClearSelectedList() {
    selectedCardsList.clear();
    ResetCardScale();
}

}  // namespace cr
