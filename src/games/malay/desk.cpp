/*
 * Lays out the hand, the melds, new cards held up in the middle, the marks on the latest cards,
 * the places a selection can go to, and the multiplier. Most of it runs through Fresh, which reads
 * mData and sends cards to a Place by Put. Later steps lean on earlier ones: LayMelds fills mRects
 * for ShowTargets and FlyBoom, and LayMarks reads mPlaces. Timers take new cards from the middle
 * to their meld. A touch changes the selection and tells eFreshUI. Cards are keyed by their value
 * without the extension data, which says what a joker stands for.
 */
#include "games/malay/desk.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/event_listener.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/renderer.h"
#include "games/malay/malay_view.h"
#include "lobby/view_parts.h"
#include "table/turn_line.h"

namespace cr {
namespace {

using strategyUtil::RemoveExtensionData;

constexpr float kWidth = MalayCardWidth, kHeight = MalayCardHeight;
// A new card reaches the middle after .5, rests there until 1, and then needs .3 to its meld.
// Burst waits for the sum, 1.3.
constexpr float kFlight = .3f, kShowFlight = .5f, kShowTime = 1;
const Color kDim{.5f, .5f, .5f, 1};

struct BurstParts {
    Image* rays;
    Particles* stars;
};
const ViewNodes<BurstParts> kBurst("malayRy_view", "contentNode/tableNode_tr/boomEffect",
                                   {{"rays_img", &BurstParts::rays}, {"stars", &BurstParts::stars}});
struct GrownParts {
    Text* number;
};
const ViewNodes<GrownParts> kGrown("malayRy_view", "contentNode/tableNode_tr/flyBoom_tr",
                                   {{"boom_txt", &GrownParts::number}});

}  // namespace

// Undoes what Put, Dress and the deal have done to a card, so that it can serve for another value.
// The click has to go as well, because it holds the value it was made for.
void MalayCardGet::ResetOb(Node* card) {
    EndAnimations(card);
    card->SetLocalEuler(Vec3(0));
    if (auto* touches = card->Get<EventListener>()) touches->Destroy();
    const MalayCardParts parts = MalayCardParts::Find(card);
    parts.face->SetTakesTouches(true);
    parts.face->SetColor(Color::White());
    for (Node* part : {parts.tip, parts.standsFor->GetNode()}) part->SetActive(false);
}

std::span<const eMsg> MalayRyDeskSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eGameViewClose, eMsg::eFreshUI,
                                    eMsg::eDealingBegin,   eMsg::eDealingEnd,    eMsg::eTableShowFresh,
                                    eMsg::eRebuildDelay};
    return kBus;
}

void MalayRyDeskSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    Clear();
}

// The timer is stopped first, since its steps would call Fresh on the emptied state. A label still
// in flight may later take its number off mFlying, and the lower bound of 0 in FlyBoom covers
// that.
void MalayRyDeskSystem::Clear() {
    mShowing.Kill();
    ReleaseCards();
    mSeen.clear();
    mShown.clear();
    mIsDealing = mIsLanding = false;
    mFlying = 0;
}

bool MalayRyDeskSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eGameViewClose:
            Clear();
            return false;
        case eMsg::eDealingBegin:
            Deal();
            return false;
        case eMsg::eDealingEnd:
            EndDeal();
            return false;
        case eMsg::eTableShowFresh:
            if (const auto* meld = Read<eMsg::eTableShowFresh>(extra)) FlyBoom(*meld);
            return false;
        default:
            // Set just for this Fresh: Show then takes the melds as known and does not hold them
            // up after a rebuild.
            mHasComeBack = id == eMsg::eRebuildDelay;
            Fresh();
            mHasComeBack = false;
            return false;
    }
}

void MalayRyDeskSystem::Fresh() {
    if (!mData.mView || mData.IsRebuild()) return;  // a replay is shown at its end
    const MalayCards hand = mData.GetShownHand();
    const MalayTable table = mData.GetShownTable();
    // Hand and table together, jokers without their extension data, as mPlaces knows them. A card
    // in neither is given back and its place forgotten.
    std::set<CardValue> here(hand.begin(), hand.end());
    for (auto& [index, meld] : table)
        for (CardValue card : meld.GetDatas()) here.insert(RemoveExtensionData(card));
    std::erase_if(mPlaces, [&](auto& known) {
        if (here.contains(known.first)) return false;
        mCards.ReleaseCard(known.first);
        return true;
    });
    Show(table);
    LayShown();  // first: it gives a new card its size and place
    LayMelds(table);
    if (!mIsDealing) LayHand(hand);
    LayMarks();
    ShowTargets(table);
    ShowBoom();
}

// --- The hand

/// A row. Few cards begin at the left, many fill it.
float MalayRyDeskSystem::GetHandX(size_t i, size_t count) const {
    // x counts from the middle of the area. Up to eight cards keep a step of 90.87; from nine on
    // it shrinks where needed, so that the last card ends 10 before the right edge. The max keeps
    // one card from dividing by zero.
    constexpr float kEdge = 10, kStep = 90.87f;
    constexpr size_t kFew = 8;
    const float room = mData.mView->mNodes.handCardsArea_tr->GetSize().x;
    const float all = (room - 2 * kEdge - kWidth) / std::max(1.f, static_cast<float>(count) - 1);
    const float step = count <= kFew ? kStep : std::min(kStep, all);
    return kEdge - room / 2 + kWidth / 2 + static_cast<float>(i) * step;
}

void MalayRyDeskSystem::LayHand(const MalayCards& hand) {
    constexpr float kChosen = 30;
    Node* area = mData.mView->mNodes.handCardsArea_tr.Get();
    if (!area) return;
    const MalayCards marked = mData.GetMarked();
    const float middle = area->GetRect().Center().y;
    for (size_t i = 0; i < hand.size(); ++i) {
        const bool isChosen = std::ranges::count(mData.mSelected, hand[i]);
        Put(hand[i], {area, {GetHandX(i, hand.size()), middle + (isChosen ? kChosen : 0)}}, static_cast<int>(i));
        Dress(hand[i], false);
        Node* card = mCards.GetSingleCard(hand[i]);
        if (card) MalayCardParts::Find(card).tip->SetActive(std::ranges::count(marked, hand[i]) > 0);
    }
}

void MalayRyDeskSystem::OnClick(CardValue card) {
    if (mIsDealing || mData.HasFolded() || mData.IsAsking() || !std::ranges::count(mData.GetHand(), card)) return;
    PlaySound(eSound::eCardTouched);
    // erase returns how many it removed, so 0 means the card was not chosen yet and is added now.
    // New choices go to the end, in the order of the touches.
    if (!std::erase(mData.mSelected, card)) mData.mSelected.push_back(card);
    Tell(eMsg::eFreshUI);
    GuidedGroup::Cards selected;
    for (CardValue one : mData.mSelected) selected.emplace_back(FindCard(one));
    mGuided.OnTap(FindCard(card), selected);
}

// --- The melds

/// New cards are held up for a moment, in a row in the middle of the table.
void MalayRyDeskSystem::Show(const MalayTable& table) {
    std::set<CardValue> seen;
    MalayCards added;
    for (auto& [index, meld] : table)
        for (CardValue value : meld.GetDatas()) {
            const CardValue card = RemoveExtensionData(value);
            if (seen.insert(card).second && !mSeen.contains(card)) added.push_back(card);
        }
    // Stored before the early return below, so that melds met on coming back are not taken for new
    // ones later.
    mSeen = std::move(seen);
    std::erase_if(mShown, [this](CardValue card) { return !mSeen.contains(card); });
    if (added.empty() || mHasComeBack) return;
    mShown = std::move(added);
    mIsLanding = true;
    mShowing.Kill();
    // Two steps: emptying mShown lets Fresh send the cards to their melds, and after their flight
    // LayMarks may frame them. mShowing holds the step that waits, so Clear and Deal can stop
    // either.
    mShowing = After(kShowTime, [this] {
                   mShown.clear();
                   Fresh();
                   mShowing = After(kFlight, [this] {
                                  mIsLanding = false;
                                  LayMarks();
                              }).SetOwner(mData.mView->GetNode());
               }).SetOwner(mData.mView->GetNode());
}

void MalayRyDeskSystem::LayShown() {
    constexpr float kMost = 7;
    Node* layer = mData.mView->mNodes.midderLayer_tr.Get();
    const auto count = static_cast<float>(mShown.size());
    const float width = std::min(count, kMost) * kWidth;
    // Up to seven cards lie side by side, more overlap in the width of seven. Thirteen give a step
    // of 6 * kWidth / 12, half a card.
    const float step = count > kMost ? (width - kWidth) / (count - 1) : kWidth;
    for (size_t i = 0; i < mShown.size(); ++i)
        Put(mShown[i], {layer, {(kWidth - width) / 2 + static_cast<float>(i) * step, 0}}, static_cast<int>(i));
}

/// A grid that grows in steps, with room for one meld more. Each line gives long melds more room than short ones, and
/// the cards are as large as they fit with their corners in sight.
void MalayRyDeskSystem::LayMelds(const MalayTable& table) {
    constexpr float kLargest = .8f, kSmallest = .48f, kCorner = 35, kOpen = 50, kEdge = 7, kGap = 8;
    constexpr std::pair<int, int> kGrids[] = {{3, 3}, {4, 3}, {4, 4}, {5, 4}, {6, 4}};  // columns, lines
    Node* area = mData.mView->mNodes.cardsArea_tr.Get();
    if (!area) return;
    const Rect room = area->GetRect();
    const int count = GetNewGroupIndex(table), places = std::min(count + 1, kMostMalayMelds);
    // The first grid with a free cell beyond count is taken: 8 fits {3, 3} with 9 places, while 9
    // needs {4, 3} and shows 10 places in (10 + 3) / 4 = 3 lines. When no grid is large enough,
    // the last one serves.
    auto grid = std::ranges::find_if(kGrids, [&](auto& g) { return g.first * g.second > count; });
    const auto [columns, most] = grid == std::end(kGrids) ? kGrids[4] : *grid;
    const int lines = (places + columns - 1) / columns;
    // Divided by the grid's lines and not by those in use, so the height changes when the grid
    // does and not with each new line.
    const float lineHeight = room.h / static_cast<float>(most);
    const auto getCards = [&](int i) {
        const auto meld = table.find(i);
        return meld == table.end() ? 3.f : static_cast<float>(meld->second.GetEleCount());
    };
    /// Of a line, without what shows of the covered cards; and how many these are.
    struct Line {
        float rest = 0, covered = 0;
    };
    std::vector<Line> all(static_cast<size_t>(lines));
    float scale = std::min(kLargest, (lineHeight - kGap - 2 * kEdge) / kHeight);
    // Shrinks the cards until the widest line fits or the smallest size is reached. Each round
    // sums the lines afresh, so that the sums match the final scale after the break.
    for (;; scale -= .02f) {
        float widest = 0;
        for (int line = 0; line < lines; ++line) {
            auto& l = all[static_cast<size_t>(line)] = {};
            for (int i = line * columns; i < std::min(places, (line + 1) * columns); ++i) {
                l.rest += 2 * kEdge + kWidth * scale + kGap;
                l.covered += getCards(i) - 1;
            }
            // Each covered card needs 35 * scale in sight. Three melds of three at .8 have 6
            // covered cards and need 6 * 28 = 168 beside the whole ones. The gap after the last
            // place does not count.
            widest = std::max(widest, l.rest + l.covered * kCorner * scale - kGap);
        }
        if (widest <= room.w || scale <= kSmallest) break;
    }
    float y = room.Center().y + lineHeight * static_cast<float>(lines - 1) / 2;
    for (int line = 0; line < lines; ++line, y -= lineHeight) {
        const auto& l = all[static_cast<size_t>(line)];
        // Opens the cards as far as the room allows, up to 50 * scale. At the smallest size the
        // step may fall below what kCorner asks for, to fit a crowded line into the room.
        const float step = std::min(kOpen * scale, (room.w + kGap - l.rest) / std::max(1.f, l.covered));
        const int first = line * columns, end = std::min(places, first + columns);
        const float spare = room.w + kGap - l.rest - l.covered * step;
        const float more = std::min(spare / static_cast<float>(end - first), 26.f);  // air, where there is some
        float x = room.Center().x - (l.rest + l.covered * step + more * static_cast<float>(end - first) - kGap) / 2;
        for (int i = first; i < end; ++i) {
            const float width = 2 * kEdge + kWidth * scale + (getCards(i) - 1) * step + more;
            const float height = kHeight * scale + 2 * kEdge;
            // Set for an empty place too, as a new meld can be aimed at it.
            mRects[static_cast<size_t>(i)] = {x, y - height / 2, width, height};
            float at = x + kEdge + (kWidth * scale + more) / 2;
            x += width + kGap;
            const auto meld = table.find(i);
            if (meld == table.end()) continue;
            // A range of 128 orders for each meld keeps its cards together in the stack: meld 2
            // begins at 256.
            int order = i * 128;
            for (CardValue value : meld->second.GetDatas()) {
                const CardValue card = RemoveExtensionData(value);
                // A card still held up in the middle is left to LayShown, but the position moves
                // on, so its gap in the meld stays open.
                if (!std::ranges::count(mShown, card)) Put(card, {area, {at, y}, scale}, order++);
                Dress(value, true);
                at += step;
            }
        }
    }
}

/// Whose the latest cards are.
void MalayRyDeskSystem::LayMarks() {
    constexpr float kEdge = 5;
    auto& n = mData.mView->mNodes;
    for (size_t i = 0; i < n.marks.size(); ++i) {
        if (!n.marks[i] || !n.badges[i]) return;
        Node *frame = n.marks[i]->GetNode(), *badge = n.badges[i]->GetNode();
        const MalayMark* mark = i < mData.mMarks.size() ? &mData.mMarks[i] : nullptr;
        Rect at;
        // While new cards land, the last mark waits for them; older ones may stay in sight.
        bool isLaid = mark && (!mIsLanding || i + 1 < mData.mMarks.size());
        for (CardValue card : mark ? mark->cards : MalayCards()) {
            const auto place = mPlaces.find(card);
            isLaid = isLaid && place != mPlaces.end() && place->second.layer == n.cardsArea_tr;
            if (!isLaid) break;
            // Widens the frame card by card; a width of 0 means none has been counted. Cards 80
            // wide with corners at 0 and 40 give 0 to 80, then 0 to 120.
            const Vec2 size = Vec2(kWidth, kHeight) * place->second.scale, corner = place->second.at - size / 2.f;
            const float right = std::max(at.w ? at.x + at.w : corner.x, corner.x + size.x);
            at.x = at.w ? std::min(at.x, corner.x) : corner.x;
            at = {at.x, corner.y, right - at.x, size.y};
        }
        frame->SetActive(isLaid);
        badge->SetActive(isLaid);
        if (!isLaid) continue;
        frame->SetLocalPosition(Vec3(at.Center(), 0));
        frame->SetSize(at.Size() + Vec2(2 * kEdge));
        n.marks[i]->SetSprite(fmt::format("ui_atlas/malay/border_p{}", mark->pos + 1));
        badge->SetLocalPosition({at.x + at.w - 8, at.y + 8, 0});
        n.badges[i]->SetSprite(fmt::format("ui_atlas/malay/img_p{}", mark->pos + 1));
    }
}

/// Where the chosen cards can go.
void MalayRyDeskSystem::ShowTargets(const MalayTable& table) {
    constexpr float kHalf = .5f;
    auto& n = mData.mView->mNodes;
    if (!n.fingerLayer_tr) return;
    const auto targets = mData.GetTargets();
    for (int i = 0; i < kMostMalayMelds; ++i) {
        const auto slot = static_cast<size_t>(i);
        Node *place = n.places[slot].Get(), *finger = n.fingers[slot] ? n.fingers[slot]->GetNode() : nullptr;
        if (!place || !finger) continue;
        const bool isLit = targets.contains(i), isMeld = table.contains(i);
        const Rect at = mRects[slot];
        // A lit place without a meld is where a new one would begin, and it shows newWords.
        place->SetActive(isMeld || isLit);
        place->SetLocalPosition(Vec3(at.Center(), 0));
        place->SetSize(at.Size());
        ShowNode(n.frames[slot], isLit);
        ShowNode(n.newWords[slot], !isMeld);
        finger->SetActive(isLit);
        finger->SetLocalPosition({at.Center().x, at.y + 24, 0});
    }
    auto* blinks = SingleAnimation::Get(n.fingerLayer_tr.Get());
    if (targets.empty()) return blinks->ClearAni();
    blinks->ShowAni(After(kHalf, {}).SetLoops(-1).OnStep({this, &MalayRyDeskSystem::Blink}));
}

void MalayRyDeskSystem::Blink() {
    mIsFingerDown = !mIsFingerDown;
    if (!mData.mView) return;
    for (auto& finger : mData.mView->mNodes.fingers)
        if (finger && finger->GetNode()->IsSelfActive())
            finger->SetSprite(mIsFingerDown ? "ui_atlas/tutorial/hand2" : "ui_atlas/tutorial/hand1");
}

// --- One card

Vec3 MalayRyDeskSystem::GetSource() const {
    // A new card comes from the head of the player whose turn it is, or from the origin when there
    // is none.
    const auto* player = mData.mTurnRoleId.empty() ? nullptr : mData.Find(mData.mTurnRoleId);
    const Node* head = player ? mData.mView->GetHead(player->mPos) : nullptr;
    return head ? head->GetPosition() : Vec3(0);
}

void MalayRyDeskSystem::Put(CardValue value, const Place& place, int order) {
    // The start of a new card: size 0 at the player's head, so that it grows on its way. The click
    // keeps the plain value, which OnClick looks for in the hand.
    const auto onNew = [&](Node* card) {
        card->SetParent(place.layer.Get(), false);
        card->SetLocalEuler(Vec3(0));
        card->SetLocalScale(0);
        card->SetPosition(GetSource());
        EventListener::get(card)->onClick = [self = Ref(this), value] {
            if (self) self->OnClick(value);
        };
    };
    const bool isShown = place.layer == mData.mView->mNodes.midderLayer_tr;
    Move(mCards.GetSingleCard(value, onNew), value, place, order, isShown ? kShowFlight : kFlight);
}

/// A joker on the table shows what it stands for. There, and for who has folded, no card can be touched.
void MalayRyDeskSystem::Dress(CardValue value, bool isOnTable) {
    const CardValue plain = RemoveExtensionData(value);
    Node* card = mCards.GetSingleCard(plain);
    if (!card) return;
    const auto [face, stands, tip] = MalayCardParts::Find(card);
    face->SetTakesTouches(!isOnTable);
    face->SetColor(!isOnTable && mData.HasFolded() ? kDim : Color::White());
    if (isOnTable) tip->SetActive(false);
    // The rest concerns jokers, whose suit is 0. Both branches set the face, since the same card
    // may pass from the hand to the table or back.
    if (GinVodiUtil::GetSuit(plain)) return;
    stands->GetNode()->SetActive(isOnTable);
    if (isOnTable) {
        face->SetSprite("ui_atlas/malay/joker1");
        stands->SetSprite(
            fmt::format("ui_atlas/malay/joker_{}", GinVodiUtil::GetRank(strategyUtil::GetExtensionData(value))));
    } else {
        face->SetSprite(GinVodiData::GetPokerSprite(0, GinVodiUtil::GetRank(plain)));
    }
}

// --- The deal

/// From the right edge, face down; then they turn.
void MalayRyDeskSystem::Deal() {
    constexpr float kFrom = 670, kBetween = .05f, kLanding = .5f, kTurn = 1, kTurnBetween = .001f;
    if (mData.IsRebuild()) {  // what lies here stays in sight until the replay's end
        mShowing.Kill();
        mShown.clear();
        mIsDealing = mIsLanding = false;
        return;
    }
    Clear();
    if (!mData.mView || !mData.mView->mNodes.handCardsArea_tr) return;
    mIsDealing = true;
    PlaySound(eSound::eCardDealt);
    Node* area = mData.mView->mNodes.handCardsArea_tr.Get();
    const auto& hand = mData.GetHand();
    const float middle = area->GetRect().Center().y;
    for (size_t i = 0; i < hand.size(); ++i) {
        const Place place{area, {GetHandX(i, hand.size()), middle}};
        mPlaces[hand[i]] = place;  // it has a way of its own there
        Put(hand[i], place, static_cast<int>(i));
        Node* card = mCards.GetSingleCard(hand[i]);
        if (!card) continue;
        // Overrides the start that Put gives a new card: full size, off to the right, face down.
        card->SetLocalScale(1);
        card->SetLocalPosition({kFrom, middle, 0});
        card->SetLocalEuler({0, 180, 0});
        const auto n = static_cast<float>(i);
        Sequence s;
        // The tenth card, n = 9, starts at .45, lands at .95, begins to turn at .959 and lies open
        // at 1.959. The end of the deal does not hang on this but on eDealingEnd.
        s.Interval(n * kBetween).Append(MoveLocalTo(card, Vec3(place.at, 0), kLanding).SetEase(eEase::eOutBack));
        s.Interval(n * kTurnBetween).Append(RotateTo(card, Vec3(0), kTurn).SetEase(eEase::eOutCirc));
        s.SetOwner(card);
    }
    Fresh();
}

void MalayRyDeskSystem::EndDeal() {
    // exchange tells whether a deal was shown here. When Deal returned early in a rebuild, the
    // known places stay.
    if (std::exchange(mIsDealing, false)) mPlaces.clear();  // whatever still flies takes its place now
    Fresh();
}

// --- The multiplier

void MalayRyDeskSystem::ShowBoom() {
    // Numbers still flying are held back: with mBoomNums 5 and a label of 2 on its way the counter
    // shows X3, and X5 when it arrives.
    const int shown = mData.mBoomNums - mFlying;
    if (auto& text = mData.mView->mNodes.boom_txt)
        text->SetText(shown > 1 ? fmt::format("X{}", shown) : "X 1");  // a larger one needs the room
}

/// Rays and stars, when the cards of the meld have landed.
void MalayRyDeskSystem::Burst(Vec3 at) {
    constexpr int kStars = 40;
    constexpr float kLanded = kShowTime + kFlight, kGrow = .3f, kFade = .8f;
    auto& n = mData.mView->mNodes;
    if (!n.boomEffect) return;
    // Works on a clone, so several can run at once. It starts at 1.3, is full at 1.6 and faded at
    // 2.4, when the clone is destroyed.
    Node* effect = n.boomEffect->Clone(n.boomLayer_tr.Get());
    const auto [rays, stars] = kBurst.Find(effect);
    effect->SetLocalPosition(at);
    rays->GetNode()->SetLocalScale(0);
    Sequence s;
    s.Interval(kLanded).Call([effect, stars] {
        effect->SetActive(true);
        stars->Burst(kStars);
    });
    s.Append(ScaleTo(rays->GetNode(), Vec3(1), kGrow).SetEase(eEase::eOutBack));
    s.Append(FadeTo(rays, 0, kFade)).Call([effect] { effect->Destroy(); });
    s.SetOwner(effect);
}

/// From the meld that has earned it to the counter.
void MalayRyDeskSystem::FlyBoom(const MeldNews& meld) {
    constexpr float kSeen = .4f, kHop = .2f, kHigh = 5, kFly = .5f;
    if (!mData.mView || mData.IsRebuild() || meld.slot < 0 || meld.slot >= kMostMalayMelds) return;
    auto& n = mData.mView->mNodes;
    if (!n.flyBoom_tr || !n.boomLayer_tr || !n.popNode_tr) return;
    Fresh();  // the meld has its place
    Burst(Vec3(mRects[static_cast<size_t>(meld.slot)].Center(), 0));
    Node* label = n.flyBoom_tr->Clone(n.boomLayer_tr.Get());
    const Vec3 from(mRects[static_cast<size_t>(meld.slot)].Center(), 0), up = from + Vec3(0, kHigh, 0);
    label->SetActive(true);
    label->SetLocalPosition(from);
    label->SetLocalScale(0);
    ShowText(kGrown.Find(label).number, fmt::format("X {}", meld.boom));
    // Fresh has already shown the full number, so the ShowBoom at the end takes this part back
    // until the label arrives.
    mFlying += meld.boom;
    if (auto* line = TurnLine::Get(n.tips_tr.Get())) line->Remark(Localization::Format("MALAY_GREW", mData.mBoomNums));
    Sequence s;
    s.Interval(kShowTime).Call([] { PlaySound(eSound::eMultiplierUp); });
    s.Append(ScaleTo(label, Vec3(1), kSeen).SetEase(eEase::eOutBack));
    for (const Vec3& at : {up, from, up, from}) s.Append(MoveLocalTo(label, at, kHop));
    // The label arrives after 1 + .4 + 4 * .2 + .5 = 2.7. It is removed even if the system or the
    // view is gone by then.
    s.Append(MoveTo(label, n.popNode_tr->GetPosition(), kFly)).Call([self = Ref(this), label, grown = meld.boom] {
        label->Destroy();
        if (!self || !self->mData.mView) return;
        self->mFlying = std::max(0, self->mFlying - grown);
        self->ShowBoom();
    });
    s.SetOwner(label);
    ShowBoom();
}

}  // namespace cr
