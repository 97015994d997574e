/*
 * Keeps the cards on screen in step with the board: most messages lead to Fresh, which sends off
 * cards that have left the board and lays the pile, the melds and the hand again through Put.
 * mPlaces remembers which cards lie on the table and where; layout, drag and flights share it. A
 * deal holds cards back in mUndealt and gives them to the fan one by one. A routine meanwhile
 * looks for pile cards worth taking and fills mWorth, by which LayPile dims the rest.
 */
#include "games/rummy500/desk.h"

#include <cmath>

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "engine/canvas.h"
#include "games/rummy500/net_system.h"
#include "games/rummy500/rummy500_view.h"
#include "table/flight.h"
#include "table/meld_news.h"

namespace cr {
namespace {

constexpr float kWidth = R500CardWidth, kHeight = R500CardHeight;
constexpr float kFlight = .35f;
constexpr float kLeg = .2f;  // of the deal: from one card to the next, its way to the row, its turn
constexpr float kRadius = R500HandRadius;

}  // namespace

// Undoes what Get, LayPile and LayMelds leave on a card. The handlers made in Get are bound to one
// card value, so they must not stay on a node that is to show another.
void R500CardGet::ResetOb(Node* card) {
    if (auto* touches = card->Get<EventListener>()) touches->Destroy();
    const R500CardParts parts = R500CardParts::Find(card);
    parts.face->SetTakesTouches(true);
    parts.isNew->GetNode()->SetActive(false);
}

std::span<const eMsg> Rummy500DeskSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eGameViewClose,  eMsg::eFreshUI,
                                    eMsg::eGameBegin,      eMsg::eRivalPickCard,  eMsg::eRummy500DealingCardsFinish,
                                    eMsg::eFreshTurn,      eMsg::eTableShowFresh, eMsg::eRebuildDelay};
    return kBus;
}

// The steps of the deal hold a bare this, so the deal is killed here and not left to run on with
// the view that owns it.
void Rummy500DeskSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    mDeal.Kill();
    mSearch.Stop();
    ReleaseCards();
}

bool Rummy500DeskSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eGameViewClose:
            ReleaseCards();
            return false;
        case eMsg::eGameBegin:
            Deal();
            return false;
        case eMsg::eRummy500DealingCardsFinish:
            EndDeal();
            return false;
        case eMsg::eRivalPickCard:
            FlyBack(Read<eMsg::eRivalPickCard>(extra).value_or(0));
            return false;
        case eMsg::eFreshTurn:
            Search();
            return false;
        case eMsg::eTableShowFresh:
            if (const auto* meld = Read<eMsg::eTableShowFresh>(extra)) ShowKind(meld->slot);
            return false;
        // Search goes first, since it clears mWorth, by which Fresh dims the pile. mHasComeBack is
        // set for this one Fresh: the whole table is laid at once, and Put then casts no shadows.
        case eMsg::eRebuildDelay:
            Search();
            mHasComeBack = true;
            Fresh();
            mHasComeBack = false;
            return false;
        default:
            Fresh();
            return false;
    }
}

// The order matters: LayMelds fills mRects, which ShowTargets reads. A card that moves between
// hand, pile and melds is still found here and is moved by Put; one found nowhere goes to
// Dispatch.
void Rummy500DeskSystem::Fresh() {
    if (!mData.mView || mData.IsRebuild()) return;  // a replay is shown at its end
    const R500Board shown = mData.GetShown();
    std::set<CardValue> here(shown.hand.begin(), shown.hand.end());
    here.insert(shown.pile.begin(), shown.pile.end());
    // A meld's values carry extension data, while mPlaces is keyed by the plain card; without the
    // removal a melded card would look gone.
    for (auto& meld : shown.melds)
        if (meld)
            for (CardValue card : meld->GetInfo()) here.insert(strategyUtil::RemoveExtensionData(card));
    std::vector<CardValue> gone;
    for (auto& [card, place] : mPlaces)
        if (!here.contains(card)) gone.push_back(card);
    for (CardValue card : gone) Dispatch(card);
    LayPile(shown.pile);
    LayMelds(shown.melds);
    LayHand(shown.hand);
    ShowTargets();
}

// --- The hand

/// A fan; the chosen cards stand out, and a dragged one leaves a gap where it would go.
void Rummy500DeskSystem::LayHand(const R500Cards& hand) {
    constexpr float kChosen = 26;
    R500Cards cards = hand;
    if (!std::ranges::count(cards, mDragged)) mDragged = 0;  // it went from under the finger
    std::erase(cards, mDragged);
    const size_t count = cards.size() + (mDragged ? 1 : 0);
    Node* fan = mData.mView->mNodes.HandCards_tr.Get();
    if (std::exchange(mHandSize, count) != count) Engine::Get().GetInput().Arrives(fan);  // other cards lie there
    const float step = R500HandStep(count);
    for (size_t i = 0; i < cards.size(); ++i) {
        // Its place in the fan stays free: count and i include the undealt cards, so a dealt card
        // goes straight to where it will lie in the full hand.
        if (mUndealt.contains(cards[i])) continue;
        // Cards from the gap on move up by one. With five cards, one of them dragged and mGap 2,
        // the other four take the places 0, 1, 3 and 4.
        const size_t at = i + (mDragged && i >= mGap);
        // Measured from the middle: five places run from -2 to 2 steps, and the third stands
        // upright. The layer's origin is the centre of the circle, hence sine for x and cosine for
        // y.
        const float angle = (static_cast<float>(at) - static_cast<float>(count - 1) / 2) * step;
        const float radius = kRadius + (std::ranges::count(mData.mSelected, cards[i]) ? kChosen : 0);
        Put(cards[i],
            {mData.mView->mNodes.HandCards_tr,
             {radius * std::sin(angle), radius * std::cos(angle)},
             1,
             -glm::degrees(angle)},
            static_cast<int>(i));
        Node* card = mCards.GetSingleCard(cards[i]);
        if (!card) continue;
        Image* face = R500CardParts::Find(card).face;
        face->SetTakesTouches(true);
        face->SetColor(mData.IsWaiting(cards[i]) ? R500Dim : Color::White());
    }
}

void Rummy500DeskSystem::OnClick(CardValue card) {
    const auto& hand = mData.GetBoard().hand;
    if (!std::ranges::count(hand, card) || mData.IsAsking() || mData.IsWaiting(card)) return;
    PlaySound(eSound::eCardTouched);
    mData.Select(card, !std::ranges::count(mData.mSelected, card));
    Tell(eMsg::eFreshUI);
    GuidedGroup::Cards selected;
    for (CardValue one : mData.mSelected) selected.emplace_back(FindCard(one));
    mGuided.OnTap(FindCard(card), selected);
}

/// It rides along the fan, wherever the finger is. Who orders the hand has no meld in mind.
void Rummy500DeskSystem::OnDrag(CardValue card, PointerEvent& e) {
    constexpr float kLifted = 40;
    const auto& hand = mData.GetBoard().hand;
    // The checks below are made at the pick-up alone. If LayHand or Deal clears mDragged midway,
    // the next event counts as a new pick-up and has to pass them again.
    const bool isPickedUp = mDragged != card;
    if (isPickedUp && (!std::ranges::count(hand, card) || mIsDealing || mData.IsAsking() || mData.IsWaiting(card)))
        return;
    Node* layer = mData.mView ? mData.mView->mNodes.HandCards_tr.Get() : nullptr;
    Vec2 pointer;
    if (!layer || !ScreenToLocal(layer, e.position, pointer)) return;
    // At the limit, half the radius, the card is tilted by 30 degrees and stands at about .87 of
    // the radius plus kLifted; the root below stays well above zero.
    const float x = std::clamp(pointer.x, -kRadius / 2, kRadius / 2);
    mDragged = card;
    mGap = 0;
    // The gap is the number of other hand cards whose place lies left of the finger. It must be
    // known before Fresh, since LayHand leaves room by it.
    for (CardValue other : hand)
        if (other != card && mPlaces.contains(other)) mGap += mPlaces[other].at.x < x;
    if (isPickedUp) mData.mSelected.clear();
    isPickedUp ? Tell(eMsg::eFreshUI) : Fresh();
    Node* moved = mCards.GetSingleCard(card);
    if (!moved) return;
    KillTweens(moved);
    moved->SetLocalPosition({x, std::sqrt(kRadius * kRadius - x * x) + kLifted, 0});
    moved->SetLocalEuler({0, 0, -glm::degrees(std::asin(x / kRadius))});
    moved->SetLocalScale(1.12f);
    moved->SetAsLast();
    mPlaces[card] = {};  // nowhere, but still on the table
}

// If the card left the hand during the drag, LayHand has set mDragged to 0 and nothing is moved.
// Otherwise mGap is its new place, and the order is sent on only if the hand has changed.
void Rummy500DeskSystem::OnDragEnd(CardValue card) {
    if (std::exchange(mDragged, 0) != card) return;
    const R500Cards before = mData.GetBoard().hand;
    mData.MoveCard(card, mGap);
    if (mData.GetBoard().hand != before) Rummy500NetSystem::TellOrder(mData);
    Tell(eMsg::eFreshUI);
}

// --- The pile and the melds

void Rummy500DeskSystem::LayPile(const R500Cards& pile) {
    constexpr float kScale = .66f, kStep = 44, kEdge = 10;
    Node* area = mData.mView->mNodes.discard_tr.Get();
    if (mIsDealing || !area) return;
    const float width = kWidth * kScale, room = area->GetSize().x - 2 * kEdge - width;
    // Cards stand 44 apart until the row gets too long: with a room of 400, five cards keep 44, as
    // 100 would fit, while 21 cards get 20. The max keeps the divisor at 1 for an empty pile or a
    // single card.
    const float step = std::min(kStep, room / std::max(1.f, static_cast<float>(pile.size()) - 1));
    const float left = area->GetRect().x + kEdge + width / 2, middle = area->GetRect().Center().y;
    // While the player may pick, cards not in mWorth are dimmed; they light up as Search adds
    // them.
    const bool chooses = mData.CanPick();
    for (size_t i = 0; i < pile.size(); ++i) {
        Put(pile[i], {area, {left + step * static_cast<float>(i), middle}, kScale}, static_cast<int>(i));
        Node* card = mCards.GetSingleCard(pile[i]);
        if (!card) continue;
        Image* face = R500CardParts::Find(card).face;
        face->SetTakesTouches(false);
        face->SetColor(chooses && !mData.mWorth.contains(pile[i]) ? R500Dim : Color::White());
    }
}

/// In lines, as large as they fit; room for a new one stays free, so that nothing moves when it is needed.
void Rummy500DeskSystem::LayMelds(const R500Melds& melds) {
    constexpr float kGap = 22, kBetween = 8, kShown = 33;  // of a card that lies below the next
    Node* area = mData.mView->mNodes.melds_tr.Get();
    if (!area) return;
    const Rect room = area->GetRect();
    const size_t count = std::min(melds.size(), Rummy500Data::kMostMelds);
    const size_t places = std::min(count + 1, Rummy500Data::kMostMelds);
    const auto getWidth = [&](size_t i, float scale) {
        const size_t cards = i < count && melds[i] ? melds[i]->GetInfo().size() : 3;
        return (kWidth + kShown * (static_cast<float>(cards) - 1)) * scale;
    };
    float scale = .86f;
    std::vector<size_t> ends;  // of the lines
    // Tries smaller scales until the lines fit the height. The breaks depend on the scale, so each
    // pass finds them anew; below .42 the result is taken as it is.
    for (;; scale -= .02f) {
        ends.clear();
        float x = 0;
        for (size_t i = 0; i < places; ++i) {
            const float width = getWidth(i, scale) + kGap;
            // The gap after a line's last meld needs no room. Without x > 0, a meld wider than the
            // area would leave an empty line before it.
            if (x > 0 && x + width - kGap > room.w) {
                ends.push_back(i);
                x = 0;
            }
            x += width;
        }
        ends.push_back(places);
        if (scale < .42f || static_cast<float>(ends.size()) * (kHeight * scale + kBetween) <= room.h) break;
    }
    mRects = {};
    size_t i = 0;
    const float line = kHeight * scale + kBetween;
    float y = room.Center().y + line * (static_cast<float>(ends.size()) - 1) / 2;
    for (size_t end : ends) {
        float width = -kGap;
        for (size_t k = i; k < end; ++k) width += getWidth(k, scale) + kGap;
        float x = room.Center().x - width / 2;
        for (; i < end; ++i) {
            const float w = getWidth(i, scale);
            // A place for a new meld goes to the last index, however many melds there are: with
            // four of them, i = 4 is stored at kMostMelds. The others keep their own slot.
            mRects[i == count ? Rummy500Data::kMostMelds : i] = {x, y - kHeight * scale / 2, w, kHeight * scale};
            for (size_t c = 0; i < count && melds[i] && c < melds[i]->GetInfo().size(); ++c) {
                const CardValue card = strategyUtil::RemoveExtensionData(melds[i]->GetInfo()[c]);
                const float at = x + (kWidth / 2 + kShown * static_cast<float>(c)) * scale;
                // Fourteen orders per meld keep the melds apart: card 3 of meld 2 gets 31, and
                // meld 3 begins at 42.
                Put(card, {area, {at, y}, scale}, static_cast<int>(i * 14 + c));
                Node* node = mCards.GetSingleCard(card);
                if (!node) continue;
                const R500CardParts parts = R500CardParts::Find(node);
                parts.face->SetTakesTouches(false);
                parts.face->SetColor(Color::White());
                parts.isNew->GetNode()->SetActive(mData.mFresh.contains(card));
            }
            x += w + kGap;
        }
        y -= line;
    }
}

void Rummy500DeskSystem::ShowTargets() {
    constexpr float kMargin = 12;
    const auto targets = mData.GetTargets();
    for (int slot = 0; slot <= R500Lay::kNew; ++slot) {
        Node* light = mData.mView->mNodes.targets[static_cast<size_t>(slot)].Get();
        if (!light) continue;
        const Rect at = mRects[static_cast<size_t>(slot)];
        light->SetLocalPosition(Vec3(at.Center(), 0));
        light->SetSize(at.Size() + Vec2(2 * kMargin));
        rummy500_view::Pulse(light, std::ranges::count(targets, slot) > 0);
    }
}

void Rummy500DeskSystem::ShowKind(int slot) {
    const auto& melds = mData.GetBoard().melds;
    if (!mData.mView || mData.IsRebuild()) return;
    auto& n = mData.mView->mNodes;
    if (!n.groupAni_tr || !n.kind_txt || slot < 0 || slot >= std::ssize(melds)) return;
    const auto& meld = melds[static_cast<size_t>(slot)];
    if (!meld) return;
    Fresh();
    Node* ribbon = n.groupAni_tr.Get();
    n.kind_txt->SetText(Localization::GetStr(meld->GetType() == eLinkedType::eRun ? "R500_RUN" : "R500_SET"));
    // Over the meld, so that its cards are seen.
    constexpr float kGap = 4;
    const Rect at = mRects[static_cast<size_t>(slot)], room = n.melds_tr->GetRect();
    const Vec2 half = ribbon->GetSize() / 2.f;
    // Keeps the ribbon within the area: with room.x -300, a width of 600 and half.x 80, x stays
    // between -220 and 220. For a ribbon wider than the area the max lifts the upper bound to the
    // lower, since std::clamp needs them in order.
    const float x = std::clamp(at.Center().x, room.x + half.x, std::max(room.x + half.x, room.x + room.w - half.x));
    ribbon->SetPosition(n.melds_tr->ToWorld({x, at.y + at.h + half.y + kGap, 0}));
    ribbon->SetActive(true);
    ribbon->SetLocalScale(0);
    Sequence s;
    s.Append(ScaleTo(ribbon, Vec3(1), .25f).SetEase(eEase::eOutBack)).Interval(.8f);
    s.Append(ScaleTo(ribbon, Vec3(0), .2f));
    SingleAnimation::Get(ribbon)->ShowAni(s);
}

// --- One card

Vec3 Rummy500DeskSystem::GetSource() const {
    // While a rival has the turn, cards come from that player's head and, through Dispatch, go
    // there; otherwise pilecard_tr serves for both.
    const auto* player = mData.mTurnRoleId.empty() || mData.IsMyTurn() ? nullptr : mData.Find(mData.mTurnRoleId);
    const auto& from = player && player->mPos >= 0 ? mData.mView->mHeads[static_cast<size_t>(player->mPos)]
                                                   : mData.mView->mNodes.pilecard_tr;
    return from ? from->ToWorld(Vec3(from->GetRect().Center(), 0)) : Vec3(0);
}

Node* Rummy500DeskSystem::Get(CardValue value, Node* layer) {
    const auto onNew = [&](Node* card) {
        card->SetParent(layer, false);
        card->SetLocalEuler({0, 180, 0});  // it turns up on its way
        card->SetLocalScale(.6f);
        card->SetPosition(GetSource());
        auto* touches = EventListener::get(card);
        touches->onClick = WhileHere([this, value] { OnClick(value); });
        touches->onDrag = [self = Ref(this), value](PointerEvent& e, Node*) {
            if (self) self->OnDrag(value, e);
        };
        touches->onDragEnd = WhileHere([this, value] { OnDragEnd(value); });
    };
    return mCards.GetSingleCard(value, onNew);
}

void Rummy500DeskSystem::Put(CardValue value, const Place& place, int order) {
    constexpr float kFromRow = .15f;
    Node* card = Get(value, place.layer.Get());
    // Those of a meld throw no shadows: so many at once would cost too much.
    const bool isAlone = !mIsDealing && !mHasComeBack && place.layer != mData.mView->mNodes.melds_tr;
    // A card that stays in its layer only shifts, so it casts no shadow. A new card has no entry
    // yet; the lookup makes an empty one, and so it counts as changed.
    if (card && isAlone && mPlaces[value].layer != place.layer) CastShadow(card, kFlight);
    Move(card, value, place, order, mIsDealing ? kFromRow : kFlight);
}

void Rummy500DeskSystem::Dispatch(CardValue value) {
    mPlaces.erase(value);
    Node* card = mCards.GetSingleCard(value);
    if (!card || !mData.mGameBeginData) return mCards.ReleaseCard(value);
    KillTweens(card);
    MoveTo(card, GetSource(), kFlight);
    CastShadow(card, kFlight);
    ScaleTo(card, Vec3(.3f), kFlight);
    // It may have come back to the table on its way.
    After(kFlight, [self = Ref(this), value] {
        if (self && !self->mPlaces.contains(value)) self->mCards.ReleaseCard(value);
    }).SetOwner(card);
}

// --- The deal

/// From the stock in the middle of the table, one card after another; then the stock makes room for the melds.
void Rummy500DeskSystem::Deal() {
    // Goes before the rest: the steps of an old deal would go on bringing cards into the new one,
    // and its OnKill puts the stock back.
    mDeal.Kill();
    mDragged = 0;
    mIsDealing = false;
    mUndealt.clear();
    if (mData.IsRebuild()) return;  // what lies here stays in sight until the replay's end
    ReleaseCards();
    if (!mData.mView) return;
    const R500Cards& hand = mData.GetBoard().hand;
    mIsDealing = true;
    mUndealt = {hand.begin(), hand.end()};
    const auto count = static_cast<float>(hand.size());
    Sequence s;
    for (size_t i = 0; i < hand.size(); ++i) {
        constexpr float kStep = 50;
        const auto n = static_cast<float>(i);
        // Card 3 leaves at .6 s, lies in the row at .8 and has turned by 1.0, when the second call
        // frees it for the fan. One card flies while the one before it turns.
        s.CallAt(kLeg * n, [this, card = hand[i], x = kStep * (n - count / 2)] { FlyToRow(card, x); });
        s.CallAt(kLeg * (n + 2), [this, card = hand[i]] {
            mUndealt.erase(card);
            Fresh();
        });
    }
    // The moment the last card lands: of 13 it leaves at 2.4 s and arrives at 2.6.
    s.Insert(kLeg * count, mData.mView->LendStock());
    // However the deal ends: the view may outlive this system.
    s.OnKill([view = mData.mView] {
        if (view) view->RestStock();
    });
    s.SetOwner(mData.mView->GetNode());
    mDeal = s;
}

/// Face down; there it turns.
void Rummy500DeskSystem::FlyToRow(CardValue value, float x) {
    const auto& row = mData.mView->mNodes.dealingCardMiddle_tr;
    Node* card = row ? Get(value, row.Get()) : nullptr;
    if (!card) return;
    PlaySound(eSound::eCardDealt);
    card->SetSiblingIndex(0);  // below the one that is turning
    // Entered by hand because Put is passed over. LayHand skips the card while it is in mUndealt,
    // so the two legs below run undisturbed.
    mPlaces[value] = {row, {x, 0}};
    Sequence s;
    s.Append(MoveLocalTo(card, {x, 0, 0}, kLeg)).Join(ScaleTo(card, Vec3(1), kLeg));
    s.Append(RotateShortTo(card, Vec3(0), kLeg).SetEase(eEase::eOutCubic));
    s.SetOwner(card);
}

// Also cuts a deal short: with mUndealt empty and mIsDealing off, Fresh lays the whole hand and
// the pile.
void Rummy500DeskSystem::EndDeal() {
    mDeal.Kill();
    mIsDealing = false;
    mUndealt.clear();
    Fresh();
}

/// A card that only the rival sees. None: they took from the pile.
void Rummy500DeskSystem::FlyBack(int pos) {
    if (mData.IsRebuild() || !mData.mView || pos < 0 || pos >= Rummy500Data::kSeats) return;
    Node* top = mData.mView->mNodes.backTop.Get();
    const auto& head = mData.mView->mHeads[static_cast<size_t>(pos)];
    if (!top || !head) return;
    // A copy known neither to mCards nor to mPlaces, so Fresh leaves it alone and it has to be
    // destroyed on arrival.
    Node* card = top->Clone(mData.mView->mNodes.topCanvas_tr.Get());
    card->SetPosition(top->GetPosition());
    card->SetLocalScale(.62f);
    ScaleTo(card, Vec3(.3f), kFlight);
    CastShadow(card, kFlight);
    MoveTo(card, head->GetPosition(), kFlight).OnComplete([n = Ref(card)] {
        if (n) n->Destroy();
    });
}

// --- What the pile is worth

void Rummy500DeskSystem::Search() {
    // One step a frame spreads the work. A new call replaces the old search, which looked at an
    // earlier hand and pile; a running one ends by itself once CanPick turns false.
    mSearch.Stop();
    mData.mWorth.clear();
    if (!mData.mView || mData.IsRebuild() || !mData.CanPick()) return;
    // The system and the search are parameters, not captures: they live in the coroutine's frame,
    // while the lambda itself is gone when Search returns.
    auto search = [](Ref<Rummy500DeskSystem> self, R500PileSearch s) -> Routine {
        for (size_t known = 0; self && s.Step();) {
            co_await NextFrame();
            if (!self || !self->mData.CanPick()) co_return;
            if (s.mFound.size() == known) continue;
            known = s.mFound.size();
            for (auto& [card, hints] : s.mFound) self->mData.mWorth.insert(card);
            Tell(eMsg::eFreshUI);
        }
    };
    const auto& board = mData.GetBoard();
    mSearch = mData.mView->StartRoutine(search(Ref(this), R500PileSearch(board.hand, board.pile, board.melds)));
}

}  // namespace cr
