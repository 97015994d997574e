/*
 * Builds a card table in the world, seen by a camera of its own, and lets the player sort a hand
 * and throw cards from it. Cards are not moved directly: code sets a card's target, perhaps starts
 * a flight with Fly, and OnUpdate has the cards in mHand, mPile and mOthers follow their targets.
 * A card in none of these lists stands still. Pointer events go from the card to the table, which
 * decides by list and by mCarried what they mean. DealHand is a routine that spreads over many
 * frames, and Tap and Lift do nothing while a deal is on.
 */
#include "gallery/card_table.h"

#include <glm/gtc/quaternion.hpp>

#include "cards/pack.h"
#include "core/table_model.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/sound.h"
#include "engine/widgets.h"

namespace cr {
namespace {

// Where things stand, in design pixels: x to the right, y up, z away from the player.
constexpr Vec3 kCamera{0, 830, -1010};
constexpr float kPitch = 37.5f, kFieldOfView = 35;
constexpr Vec3 kHandPlace{0, 132, -398};
constexpr float kHandTilt = 42, kHandSize = .7f;
constexpr Vec3 kLamp{0, 352, 330};

constexpr Vec2 kCardSize{150, 210};
// Between neighbours in the hand, before kHandSize shrinks it; and the scale of a card on the
// table, where 150 by 210 becomes about 87 by 122.
constexpr float kSpacing = 66, kOnTable = .58f;
constexpr float kThrowHeight = 150;  ///< a card carried this far above the hand leaves it
constexpr Vec2 kDeckPlace{-62, 20}, kPilePlace{62, 20};

// The angle goes to TableModel for the chair, the name plate, the cards and the chips, so changing
// it moves them together. The head is the number in the name of a sprite.
struct Seat {
    float degrees;
    int head;
    const char *name, *money, *chips;
    int count;
};
constexpr Seat kSeats[] = {{188, 3, "Meera", "24,600", "blue", 7},
                           {126, 2, "Callum", "8,150", "red", 4},
                           {54, 5, "Zola", "51,900", "black", 9},
                           {-8, 4, "Vikram", "17,300", "green", 6}};
constexpr int kSeatCards = 5;

struct TableNodes {
    Button* deal;
};
// The paths must match the nodes of the prefab; Make uses the button without a check.
const ViewNodes<TableNodes> kTable("prefab/gallery/card_table", {{"deal_btn", &TableNodes::deal}});

struct SeatNodes {
    Image* head;
    Text *name, *money;
};
const ViewNodes<SeatNodes> kSeat("prefab/gallery/table_seat", {{"mask_tr/head_img", &SeatNodes::head},
                                                               {"plate_img/name_txt", &SeatNodes::name},
                                                               {"plate_img/money_txt", &SeatNodes::money}});

// The flip is applied first and the turn after it, so a turn goes the same way round whichever
// side is up. In the other order a card that lies face down would turn backwards.
Quat ToQuat(const TableCard::Pose& p) {
    return FromEuler({0, 0, p.turn}) * FromEuler({0, p.faceUp ? 0.f : 180.f, 0});
}

Image* Put(Node* parent, const char* name, std::string_view sprite, Vec2 size) {
    auto* i = Node::CreateRect(name, parent, size)->Add<Image>();
    if (!sprite.empty()) i->SetSprite(sprite);
    i->SetTakesTouches(false);
    return i;
}

void Play(const char* sound) {
    Engine::Get().GetSound().PlayOnce(sound);
}

/// The same card of a pack: scattered, but never twice the same.
float Scatter(int seed, float most) {
    // The remainder is 0 to 100 for seeds from 0 up, which makes -1 to 1 times the most. Seed 1
    // gives 7919 % 101 = 41, so 41 / 50 - 1 = -.18, and with a most of 7 it is -1.26.
    return (static_cast<float>(seed * 7919 % 101) / 50 - 1) * most;
}

}  // namespace

// --- A card

void TableCard::Init(CardTable* table, GinVodiData card) {
    // Only the face takes touches. Its wider shadow does not, or a card could be caught beside its
    // edge.
    mTable = table;
    mCard = card;
    mShadow = Put(GetNode(), "shadow_img", "ui_atlas/cards/shadow", kCardSize + 22.f)->GetNode();
    auto* face = Put(GetNode(), "face_img", GinVodiData::GetPokerPath(card.mSuit, card.mRank), kCardSize);
    face->SetBack(Engine::Get().GetAssets().GetSprite("ui_atlas/cards/back"));
    face->SetTakesTouches(true);
}

// Sets the pose in the parent's space and fits the shadow to it. Height is -z, as z points away
// from the player, and is divided by the size because the shadow is a child and scales with the
// card. The size must therefore not be 0.
void TableCard::Place(Vec3 place, const Quat& turn, float size) {
    Node* n = GetNode();
    n->SetLocalPosition(place);
    n->SetLocalRotation(turn);
    n->SetLocalScale(size);
    if (!mShadow) return;
    // It lies on what is below, whichever side is up.
    const float up = std::max(0.f, -place.z) / size;
    // The shadow turns with the card, so its offset is turned back first to fall the same way on
    // the table. Higher up it grows and fades: the carried card at z -52 and size 1.06 is 49 up,
    // which gives a scale of 1.06 and an alpha of .80. Beyond 200 neither changes.
    const Quat back = glm::conjugate(turn);
    mShadow->SetLocalPosition(back * Vec3(kShadow * up + Vec2(1, -2), up * .9f));
    mShadow->SetLocalScale(1 + std::min(up, 200.f) * .0012f);
    mShadow->Get<Image>()->SetAlpha(.95f - std::min(up, 200.f) * .003f);
}

void TableCard::DropShadow() {
    if (mShadow) mShadow->Destroy();
}

// Starts a flight from where the node is now, in its present parent's space, so a new parent has
// to be set before. The target can still change on the way. Forgetting the rest makes Follow run
// even if the target is the old one. The spin is in degrees, added at the start and gone at the
// landing.
void TableCard::Fly(float seconds, float height, float spin) {
    mRest.reset();
    mFromPlace = GetNode()->GetLocalPosition();
    mFromTurn = GetNode()->GetLocalRotation();
    mFromSize = GetNode()->GetLocalScale().x;
    mTime = 0;
    mSeconds = seconds;
    mHeight = height;
    mSpin = spin;
}

// One step towards the target, either along a timed flight or by closing part of the gap. A card
// that has arrived costs one comparison until its target changes.
void TableCard::Follow(float seconds) {
    if (mRest == target) return;
    const Quat turn = ToQuat(target);
    if (IsFlying()) {
        mTime = std::min(mTime + seconds, mSeconds);
        const float t = mTime / mSeconds, e = Ease(eEase::eOutCubic, t);
        // The sine is 0 at both ends, so the card leaves and lands at its proper height; the
        // easing puts the top of the arc before half time.
        const float arc = std::sin(glm::pi<float>() * Ease(eEase::eOutQuad, t));
        Vec3 place = glm::mix(mFromPlace, target.place, e);
        place.z -= mHeight * arc;
        Quat now = glm::slerp(mFromTurn, turn, Ease(eEase::eInOutSine, t));
        if (mSpin != 0) now = FromEuler({0, 0, mSpin * (1 - e)}) * now;
        return Place(place, now, glm::mix(mFromSize, target.size, e));
    }
    // The same way in a second, however long its frames are.
    const float part = 1 - std::exp(-16 * seconds);
    // At 60 frames a second the part is .234 and at 30 it is .413, the same as two steps of .234.
    Node* n = GetNode();
    Vec3 place = glm::mix(n->GetLocalPosition(), target.place, part);
    // Closing a part of the gap never quite ends, so the last bit is jumped. Only then can the
    // exact comparisons below hold and the card come to rest.
    if (glm::distance(place, target.place) < .3f) place = target.place;
    Quat now = glm::slerp(n->GetLocalRotation(), turn, part);
    // A quaternion and its negative are the same turn, hence the absolute value. The limit is
    // about a quarter of a degree.
    if (std::abs(glm::dot(now, turn)) > .999998f) now = turn;
    float size = glm::mix(n->GetLocalScale().x, target.size, part);
    if (std::abs(size - target.size) < .001f) size = target.size;
    Place(place, now, size);
    mRest.reset();
    if (place == target.place && now == turn && size == target.size) mRest = target;
}

void TableCard::OnPointerClick(PointerEvent&) {
    if (mTable) mTable->Tap(this);
}
// The place of the press, not of the finger now: it has already moved by the time a drag is
// noticed, and the grip should be where it touched the card.
void TableCard::OnDragBegin(PointerEvent& e) {
    if (mTable) mTable->Lift(this, e.pressPosition);
}
void TableCard::OnDrag(PointerEvent& e) {
    if (mTable) mTable->Carry(this, e.position);
}
void TableCard::OnDragEnd(PointerEvent& e) {
    if (mTable) mTable->Drop(this, e.position);
}

// --- The table

void CardTable::Make(Node* page) {
    Node* view = Engine::Get().GetAssets().Make("prefab/gallery/card_table", page);
    if (!view) return;
    auto* table = view->Add<CardTable>();
    kTable.Find(view).deal->onClick.Set({table, &CardTable::Deal});
    table->Deal();
}

// The order matters: the camera is there before the canvases that take it and before FitCamera,
// and MakeTable makes the plane on which MakeSeats lays things.
void CardTable::OnCreate() {
    // Not below the page: that stands on the screen, this in the world.
    Node* stage = Node::Create("card_table_stage");
    mStage = stage;
    stage->SetLocalScale(1 / kPixelsPerUnit);
    Node* eye = Node::Create("camera", stage);
    eye->SetLocalPosition(kCamera);
    eye->SetLocalEuler({kPitch, 0, 0});
    mCamera = eye->Add<Camera>();
    auto* canvas = stage->Add<Canvas>();
    canvas->SetSpace(Canvas::eWorld);
    canvas->SetCamera(mCamera.Get());
    canvas->SetOrder(0);
    FitCamera();
    Engine::Get().OnScreenSize().Add({this, &CardTable::FitCamera});
    MakeTable();
    MakeSeats();
    MakeLamp(stage, kLamp, kPitch);

    // The hand has a canvas of its own with a higher order, which puts it in front of the table
    // whatever lies there.
    Node* hand = Node::CreateRect("hand", stage, {kSpacing * kHand + kCardSize.x, kCardSize.y});
    mHandRoot = hand;
    auto* front = hand->Add<Canvas>();
    front->SetSpace(Canvas::eWorld);
    front->SetCamera(mCamera.Get());
    front->SetOrder(1);
    hand->SetLocalPosition(kHandPlace);
    hand->SetLocalEuler({kHandTilt, 0, 0});
    hand->SetLocalScale(kHandSize);
}

void CardTable::MakeTable() {
    Node* stage = mStage.Get();
    MakeWall(stage);
    Node* plane = Node::CreateRect("plane", stage, Vec2(0));
    mPlane = plane;
    // Lays the plane flat: its y runs away from the player and its -z points up, so cards on the
    // table rise with negative z just as those in the hand do.
    plane->SetLocalEuler({90, 0, 0});
    const TableModel model;
    model.MakeFloor(plane);
    for (const Seat& seat : kSeats) model.MakeChair(plane, seat.degrees);
    model.MakeTable(plane);
    auto* pool = Put(plane, "light", "ui_atlas/table/lamp_light", model.felt * 2.f);
    pool->SetBlend(eBlend::eAdd);
    pool->SetAlpha(.3f);

    Put(plane, "emblem", "ui_atlas/table/emblem", Vec2(330))->GetNode()->SetLocalPosition({0, 30, 0});
    mGlow = Put(plane, "glow", "ui_atlas/cards/glow", (kCardSize + 40.f) * kOnTable)->GetNode();
    mGlow->SetLocalPosition(Vec3(kPilePlace, 0));
    mGlow->SetActive(false);
    Node* slot = Put(plane, "slot", "ui_atlas/cards/slot", kCardSize * kOnTable)->GetNode();
    slot->SetLocalPosition(Vec3(kPilePlace, 0));
    MakeChips(plane, {-30, 178}, "red", 4);
    MakeChips(plane, {32, 182}, "black", 2);
    MakeChips(plane, {4, 134}, "blue", 3);
    // Empty nodes that serve as origins for the cards put below them. They are 124 apart and a
    // card there is 87 wide, which leaves 37 between deck and pile.
    mDeckRoot = Node::CreateRect("deck", plane, Vec2(0));
    mDeckRoot->SetLocalPosition(Vec3(kDeckPlace, 0));
    mPileRoot = Node::CreateRect("pile", plane, Vec2(0));
    mPileRoot->SetLocalPosition(Vec3(kPilePlace, 0));
}

void CardTable::MakeSeats() {
    const TableModel model;
    for (const Seat& seat : kSeats) {
        const Vec2 at = model.GetEdge(seat.degrees, model.kRim * .5f);
        Node* n = Engine::Get().GetAssets().Make("prefab/gallery/table_seat", mStage.Get());
        // Without the prefab mSeats stays empty, and DealHand then deals to the player alone.
        if (!n) return;
        // The edge is a point in the plane, whose y is the stage's z.
        n->SetLocalPosition({at.x, 66, at.y + 20});
        n->SetLocalEuler({kPitch * .7f, 0, 0});
        const SeatNodes parts = kSeat.Find(n);
        parts.head->SetSprite(fmt::format("ui_atlas/headImage/photoimg_{}", seat.head));
        parts.name->SetText(seat.name);
        parts.money->SetText(seat.money);

        const Vec2 inwards = glm::normalize(-at);
        const Vec2 cards = model.GetEdge(seat.degrees, -84);
        Node* place = Node::CreateRect("cards", mPlane.Get(), Vec2(0));
        place->SetLocalPosition(Vec3(cards, 0));
        // Zero for a seat straight across, whose cards point at the player. One at the left end,
        // facing along x, would need 90 degrees to point at the middle and gets half of it, 45.
        place->SetLocalEuler({0, 0, glm::degrees(std::atan2(inwards.x, -inwards.y)) * .5f});
        mSeats.push_back(place);
        MakeChips(mPlane.Get(), model.GetEdge(seat.degrees + (at.x < 0 ? -15.f : 15.f), -52), seat.chips, seat.count);
    }
}

void CardTable::FitCamera() {
    if (!mCamera) return;
    // What the design size shows is always seen, as on any screen.
    const Vec2 screen = Engine::Get().GetScreenSize();
    // Above 1 only on screens narrower in shape than the design, where the view grows in height to
    // keep its width. What is seen goes with the tangent, so that is scaled and not the angle: at
    // three quarters of the design's shape it is 4/3, and 35 degrees become about 45.6.
    const float more = std::max(1.f, kDesignSize.x / kDesignSize.y * screen.y / screen.x);
    mCamera->fieldOfView = glm::degrees(2 * std::atan(std::tan(glm::radians(kFieldOfView) / 2) * more));
}

// The stage is no child of the page, so being shown, hidden and destroyed has to be passed on to
// it by hand.
void CardTable::OnEnable() {
    if (mStage) mStage->SetActive(true);
}

void CardTable::OnDisable() {
    if (mStage) mStage->SetActive(false);
}

void CardTable::OnDestroy() {
    if (mStage) mStage->Destroy();
}

// --- Dealing

TableCard* CardTable::Draw(Node* to, CardValue value) {
    // Made on top of the deck, face down, and only then given to its new parent. Callers take the
    // value off mDeck afterwards, so the height still counts this card.
    Node* n = Node::CreateRect("card", mDeckRoot.Get(), kCardSize);
    n->SetLocalPosition({0, 0, -.9f * static_cast<float>(mDeck.size())});
    n->SetLocalScale(kOnTable);
    n->SetLocalEuler({0, 180, 0});
    auto* card = n->Add<TableCard>();
    card->Init(this, GinVodiData(value));
    n->SetParent(to);
    return card;
}

// Adds or removes backs until they fit mDeck. Child 0 is the shadow and the rest are backs, so
// nothing else may be below the deck now. For 52 cards there are 13 backs, the top one at -.9 * 4
// * 13 = -46.8, just where Draw starts a card; 50 cards still need 13.
void CardTable::ShowDeck() {
    constexpr int kStep = 4;  // cards for each one that is drawn
    const int count = (static_cast<int>(mDeck.size()) + kStep - 1) / kStep;
    Node* deck = mDeckRoot.Get();
    while (deck->GetChildCount() > count + 1) deck->GetChild(deck->GetChildCount() - 1)->Destroy();
    if (!deck->GetChildCount())
        Put(deck, "shadow", "ui_atlas/cards/shadow", (kCardSize + 50.f) * kOnTable)
            ->GetNode()
            ->SetLocalPosition({7, -8, 0});
    while (deck->GetChildCount() < count + 1) {
        const int i = deck->GetChildCount();
        Node* n = Put(deck, "back", "ui_atlas/cards/back", kCardSize * kOnTable)->GetNode();
        n->SetLocalPosition({Scatter(i, .8f), Scatter(i + 5, .8f), -.9f * kStep * static_cast<float>(i)});
        n->SetLocalEuler({0, 0, Scatter(i + 9, 1.f)});
    }
}

// A deal still under way is stopped first, or two routines would draw from the same deck.
void CardTable::Deal() {
    mDealing.Stop();
    mDealing = StartRoutine(DealHand());
}

Routine CardTable::DealHand() {
    // All that lies about goes back first.
    std::vector<Ref<TableCard>> old;
    for (auto* list : {&mHand, &mPile, &mOthers}) {
        for (auto& card : *list)
            if (card) old.push_back(card);
        list->clear();
    }
    // A drag that was going on ends here: Carry and Drop ignore a card that is not mCarried.
    mPicked = mCarried = nullptr;
    mGlow->SetActive(false);
    if (!old.empty()) {
        // Kept in a list during the wait, so that OnUpdate moves them and another Deal would find
        // them.
        mOthers = old;
        for (size_t i = 0; i < old.size(); ++i) {
            TableCard* card = old[i].Get();
            card->GetNode()->SetParent(mDeckRoot.Get());
            card->DropShadow();  // all on one place, they would be black
            card->target = {{0, 0, -30}, 0, kOnTable, false};
            // They start together and land one after another. Up to 42 cards are down before the
            // wait below ends: the last takes .3 + .006 * 41 = .546 seconds.
            card->Fly(.3f + .006f * static_cast<float>(i), 60);
        }
        Play("audio/shuffle");
        co_await Seconds(.55f);
        // They have to be gone before ShowDeck, which would count them as backs.
        for (auto& card : old)
            if (card) card->GetNode()->Destroy();
        mOthers.clear();
    }

    mDeck = ShuffledPacks(Engine::Get().GetRandom(), 1, 0);
    ShowDeck();
    co_await Seconds(.15f);

    // In the first five rounds each seat gets a card before the player does. The pack must hold
    // enough for all, as nothing here checks for an empty deck.
    for (int i = 0; i < kHand; ++i) {
        for (size_t seat = 0; seat < mSeats.size() && i < kSeatCards; ++seat) {
            FlyToSeat(seat, i);
            co_await Seconds(.03f);
        }
        TableCard* card = Draw(mHandRoot.Get(), mDeck.back());
        mDeck.pop_back();
        mHand.push_back(card);
        // OnUpdate gives the card its slot but leaves this side as it is, so the hand stays hidden
        // until the loop below turns it.
        card->target.faceUp = false;
        card->Fly(.42f, 150, 40);
        ShowDeck();
        Play("audio/deal");
        co_await Seconds(.07f);
    }
    // With the .07 before it this is longer than the last card's flight of .42, so that one has
    // landed before the cards turn over.
    co_await Seconds(.4f);
    for (int i = 0; i < static_cast<int>(mHand.size()); ++i) {
        if (TableCard* card = mHand[static_cast<size_t>(i)].Get()) {
            card->target.faceUp = true;
            card->Fly(.34f, 60);
        }
        if (i % 4 == 0) Play("audio/card_flip");
        co_await Seconds(.035f);
    }
}

void CardTable::FlyToSeat(size_t seat, int i) {
    TableCard* card = Draw(mSeats[seat].Get(), mDeck.back());
    mDeck.pop_back();
    const float side = static_cast<float>(i) - (kSeatCards - 1) / 2.f;
    // A small fan: side runs from -2 to 2, so the first card lies at x -34 and y -6, turned by 14
    // degrees. Each later one is .5 higher and covers the one before.
    card->target = {{side * 17, -side * side * 1.5f, -.5f * static_cast<float>(i)}, -side * 7, .42f, false};
    card->Fly(.4f, 80, 90);
    mOthers.push_back(card);
}

// --- The hand

TableCard::Pose CardTable::GetSlot(size_t index) const {
    // The carried card leaves its gap open as long as it is over the hand.
    const auto leaving = mLeaving ? std::find(mHand.begin(), mHand.end(), mCarried) - mHand.begin() : kHand;
    // When a card is leaving, the others close up: the count drops by one and those after it move
    // one to the left. Of 13 cards with number 5 leaving, number 6 counts as 5 of 12, so its side
    // is -.5 and its x -33. The squared side lowers both ends into an arc.
    const float count = static_cast<float>(mHand.size()) - (mLeaving ? 1 : 0);
    float at = static_cast<float>(index);
    if (mLeaving && static_cast<ptrdiff_t>(index) > leaving) --at;
    const float side = at - (count - 1) / 2;
    return {{side * kSpacing, -side * side * .85f, 0}, -side * 1.3f, 1, true};
}

// Puts the nodes in the order of mHand. The carried card is passed over, as Lift has made it the
// last. Carry need not call this, since moving one card leaves the order of the others alone.
void CardTable::Arrange() {
    int at = 0;
    for (auto& card : mHand)
        if (card && card != mCarried) card->GetNode()->SetSiblingIndex(at++);
}

// Slots are worked out anew in each frame, so changing mHand, mPicked or mLeaving is enough to
// make the cards move.
void CardTable::OnUpdate() {
    const float seconds = Engine::Get().GetDeltaTime();
    for (size_t i = 0; i < mHand.size(); ++i) {
        TableCard* card = mHand[i].Get();
        if (!card) continue;
        const bool faceUp = card->target.faceUp;
        if (mCarried != mHand[i]) {
            card->target = GetSlot(i);
            if (mPicked == mHand[i]) card->target.place += Vec3(0, 34, -10);
        } else {
            // It hangs from the finger and sways with its speed.
            const Vec2 to = mFinger - mGrip;
            // The card lags behind a fast finger, and the lag gives the tilt: 100 to the left of
            // it makes -12 degrees, of which a frame takes .35, so -4.2 from rest.
            mSway =
                glm::mix(mSway, std::clamp((to.x - card->GetNode()->GetLocalPosition().x) * -.12f, -16.f, 16.f), .35f);
            card->target = {Vec3(to, -52), mSway, 1.06f, true};
        }
        card->target.faceUp = faceUp;
    }
    for (auto* list : {&mHand, &mPile, &mOthers})
        for (auto& card : *list)
            if (card) card->Follow(seconds);
}

// A tap in the hand picks the card, or puts it back if it was picked. One on a card outside the
// hand, at a seat too, throws the picked card.
void CardTable::Tap(TableCard* card) {
    if (IsDealing()) return;
    if (std::find(mHand.begin(), mHand.end(), Ref(card)) == mHand.end()) {
        if (mPicked) Throw(mPicked.Get(), 25);  // a tap on the pile
        return;
    }
    mPicked = mPicked == Ref(card) ? nullptr : card;
    Play("audio/click");
}

void CardTable::Lift(TableCard* card, Vec2 finger) {
    if (IsDealing() || std::find(mHand.begin(), mHand.end(), Ref(card)) == mHand.end()) return;
    if (!ScreenToLocal(mHandRoot.Get(), finger, mFinger)) return;
    mCarried = card;
    mPicked = nullptr;
    mSway = 0;
    // Where on the card the finger holds it. Carry and OnUpdate subtract this, so the card does
    // not jump to put its middle under the finger.
    mGrip = mFinger - Vec2(card->GetNode()->GetLocalPosition());
    card->GetNode()->SetAsLast();
    mGlow->SetActive(true);
    Play("audio/card_flip");
}

void CardTable::Carry(TableCard* card, Vec2 finger) {
    if (mCarried != Ref(card) || !ScreenToLocal(mHandRoot.Get(), finger, mFinger)) return;
    const Vec2 at = mFinger - mGrip;
    // Above the line the order stays as it was, so a card brought back finds its gap.
    mLeaving = at.y > kThrowHeight;
    if (mLeaving) return;
    // GetSlot the other way round: with 13 cards the middle is 6, and x -140 gives -2.12 + 6 =
    // 3.88, so place 4. Beyond the ends it is the first or last.
    const float middle = static_cast<float>(mHand.size() - 1) / 2;
    const auto to = static_cast<ptrdiff_t>(
        std::clamp(std::round(at.x / kSpacing + middle), 0.f, static_cast<float>(mHand.size() - 1)));
    const auto from = std::find(mHand.begin(), mHand.end(), mCarried);
    const auto place = mHand.begin() + to;
    // Moves the one card and shifts those between by one: in A B C D E, B to place 3 gives A C D B
    // E, and D to place 1 gives A D B C E.
    if (from < place) std::rotate(from, from + 1, place + 1);
    if (from > place) std::rotate(place, from, from + 1);
}

void CardTable::Drop(TableCard* card, Vec2 finger) {
    if (mCarried != Ref(card)) return;
    // Once more with the last position, so that the place of release decides between throwing and
    // keeping.
    Carry(card, finger);
    mGlow->SetActive(false);
    // Before Arrange, which would otherwise leave this card out.
    mCarried = nullptr;
    if (std::exchange(mLeaving, false)) return Throw(card, std::clamp(mSway * 6, -90.f, 90.f));
    Arrange();
    Play("audio/card_down");
}

// Moves a card from the hand to the pile. The count includes the card itself, so each lies 1
// higher than the last; the first gets x -1.26, y 1.56 and a turn of 4.5 degrees. The parent
// changes before Fly, which reads its start in the new space.
void CardTable::Throw(TableCard* card, float spin) {
    std::erase(mHand, Ref(card));
    if (mPicked == Ref(card)) mPicked = nullptr;
    mPile.push_back(card);
    const int count = static_cast<int>(mPile.size());
    card->GetNode()->SetParent(mPileRoot.Get());
    card->target = {{Scatter(count, 7), Scatter(count + 3, 6), -1.f * static_cast<float>(count)},
                    Scatter(count + 8, 14),
                    kOnTable,
                    true};
    card->Fly(.36f, 70, spin);
    // Sounds before the flight of .36 ends, when easing has left only some two per cent of the
    // way.
    After(.26f, [] { Play("audio/card_down"); }).SetOwner(GetNode());
    Arrange();
}

}  // namespace cr
