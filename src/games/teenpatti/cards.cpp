/*
 * Shows each seat's three cards from the deal until they go back to the cache. Deal runs one timed
 * sequence that lays them face down; FreshStates, Turn and RemoveLeft each take a list of roles
 * out of the table's mUiData and empty it, so a request is served once. mHands holds the cards by
 * seat, the own ones at 0. EndDeal and EndTurn cut a motion short and put the cards where it would
 * have left them; in a rebuild that state is set without motion.
 */
#include "games/teenpatti/cards.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "games/teenpatti/chips.h"
#include "games/teenpatti/sounds.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/view_parts.h"
#include "table/card_widget.h"

namespace cr {
namespace {

constexpr float kStep = 35, kRest = .65f, kRaised = .75f;
constexpr float kChipsLand = .8f, kGap = .2f, kFlight = .4f, kPop = .3f, kFlipHalf = .15f, kLookAt = 1;
// The time for one hand to turn over: 2 x .15 x 3 = .9 s. A rival's hand waits that long at a
// show.
constexpr float kHandTurns = 2 * kFlipHalf * kPattiCards, kBreath = .5f;

/// They lie in a small fan.
Vec3 PlaceOf(int index) {
    return {static_cast<float>(index) * kStep, index == 1 ? 3 : 0, 0};
}
Vec3 TurnOf(int index, bool isUp) {
    // Leans 5, 0 and -5 degrees. Half a turn about y mirrors the card, so a face-down one needs
    // the opposite sign to lean the same way.
    const float lean = 5.f * static_cast<float>(1 - index);
    return isUp ? Vec3(0, 0, lean) : Vec3(0, 180, -lean);
}

std::string NameOf(eCardsGroupType type) {
    // Indexed by the type's own number, so the enum fixes the order and a new type needs its text
    // at its place. Null is caught before the lookup.
    static constexpr const char* kTexts[] = {"GV_25", "GV_24", "GV_23", "GV_19", "GV_22", "PATTI_TRAIL"};
    return type == eCardsGroupType::Null ? "" : Localization::GetStr(kTexts[static_cast<int>(type)]);
}

/// Tells newcomers what an open hand is. The winner's says it in gold.
void ShowName(const TeenPattiData& table, int pos, bool on) {
    const auto* player = table.FindAt(pos);
    if (!player || !table.mView) return;
    const auto& hand = table.mView->GetCards(pos);
    const std::string name = NameOf(player->mGrpEnum);
    ShowText(hand.kindWord, name);
    ShowNode(hand.kind, on && !name.empty() && !(table.mIsGameEnd && table.mWinnerId == player->RoleId()));
}

void Pop(Sequence& s, float at, Node* card, float seconds) {
    s.Insert(at, ScaleTo(card, Vec3(kRaised), seconds).SetEase(eEase::eInSine));
    s.Insert(at + seconds, ScaleTo(card, Vec3(kRest), seconds).SetEase(eEase::eInSine));
}

}  // namespace

// --- The deal

/// One card each, three times round, after the boots have landed.
void PattiCards::Deal() {
    EndDeal();
    auto& table = PattiTable();
    if (!table.mView) return;
    // Set before the rebuild check: EndDeal returns at once without it, and the cards would not be
    // laid.
    mIsDealing = true;
    mChips.FlyBoots();
    if (table.IsRebuild()) return EndDeal();
    const auto players = table.GetTabelPosList();
    Sequence s;
    s.CallAt(kChipsLand, [this] { mChips.LandBoots(); });
    // For two players the six cards leave at 1.0, 1.2 and so on to 2.0 s. The last lands at 2.4,
    // when the own cards begin to pop one after the other, and DealEnded comes at 3.2.
    float at = kChipsLand;
    for (int index = 0; index < kPattiCards; ++index)
        for (auto* player : players) s.CallAt(at += kGap, [this, pos = player->mPos, index] { DealOne(pos, index); });
    at += kFlight;
    for (int index = 0; index < kPattiCards; ++index)
        s.CallAt(at + .1f * static_cast<float>(index), [this, index] {
            // The own seat may hold no full hand, for instance when the player only watches.
            if (mHands[0].size() != kPattiCards || !mHands[0][static_cast<size_t>(index)]) return;
            Node* card = mHands[0][static_cast<size_t>(index)]->GetNode();
            Sequence pop;
            Pop(pop, 0, card, kPop);
            SingleAnimation::Get(card)->ShowAni(pop);
        });
    s.CallAt(at + .2f + 2 * kPop, [this] { DealEnded(); });
    mDeal = s.SetOwner(table.mView->GetNode());
}

/// A card of this seat, face down; none when its player has gone.
GinVodiMono* PattiCards::Lay(int pos, int index) {
    auto& table = PattiTable();
    auto& hand = mHands[static_cast<size_t>(pos)];
    Node* parent = table.mView ? table.mView->GetCards(pos).parent.Get() : nullptr;
    const auto* player = table.FindAt(pos);  // may have come since, and only watch
    // The size test keeps the cards in order and lets a card be laid only once: with two laid,
    // EndDeal's calls for 0 and 1 return here and 2 is laid.
    if (!parent || !player || player->IsWatcher() || static_cast<int>(hand.size()) != index) return nullptr;
    // Any card will do while it lies face down; SetFaces gives it its value later.
    GinVodiMono* card = GinVodiCache::Instance()->GetFromCache(GinVodiData(GinVodiUtil::SuitRank2Value(1, 1)));
    if (!card) return nullptr;
    hand.emplace_back(card);
    Node* n = card->GetNode();
    n->SetActive(true);
    n->SetParent(parent, false);
    n->SetLocalEuler(TurnOf(index, false));
    n->SetLocalScale(kRest);
    n->SetAnchoredPosition(Vec2(0));
    n->SetLocalPosition(PlaceOf(index));
    return card;
}

void PattiCards::DealOne(int pos, int index) {
    auto* card = Lay(pos, index);
    if (!card) return;
    PlaySound(eSound::eCardDealt);
    Node* n = card->GetNode();
    n->SetPosition(PattiTable().mView->mNodes.dealCardRoot_tr->GetPosition());
    n->SetLocalScale(0);
    Sequence flight;
    flight.Append(ScaleTo(n, Vec3(kRest), kFlight));
    flight.Join(MoveLocalTo(n, PlaceOf(index), kFlight));
    flight.Join(RotateTo(n, TurnOf(index, false) + Vec3(0, 0, 360), kFlight));
    SingleAnimation::Get(n)->ShowAni(flight);
}

void PattiCards::EndDeal() {
    if (!mIsDealing) return;
    // Killed first, or its later steps would lay cards and report the end a second time.
    mDeal.Kill();
    mChips.LandBoots();
    for (auto* player : PattiTable().GetTabelPosList()) {
        for (int index = 0; index < kPattiCards; ++index) Lay(player->mPos, index);
        int index = 0;
        for (auto& card : mHands[static_cast<size_t>(player->mPos)]) {
            if (!card) continue;
            EndAnimations(card->GetNode());
            card->GetNode()->SetLocalPosition(PlaceOf(index));
            card->GetNode()->SetLocalScale(kRest);
            card->GetNode()->SetLocalEuler(TurnOf(index++, false));
        }
    }
    DealEnded();
}

void PattiCards::DealEnded() {
    // The flag falls before the message, since FreshStates does nothing while it is up.
    mIsDealing = false;
    Tell(eMsg::eFreshUI, eHandCards);
}

// --- What has become of them

void PattiCards::FreshStates() {
    auto& table = PattiTable();
    // Leaves the list as it is during a deal, so that these roles are served by a call after it.
    if (!table.mView || mIsDealing) return;
    teenPatti_view& view = *table.mView;
    for (auto& role : std::exchange(table.mUiData.mHandCardsStateData, {})) {
        const auto* player = table.Find(role);
        if (!player || player->mPos < 0) continue;
        const int pos = player->mPos;
        const PlayerGameType state = player->mType;
        const bool isSelf = pos == 0, isIn = table.mGameBeginData && !player->IsWatcher() && !table.mIsGameEnd;
        // The own one asks to look; the others' say that they have.
        const auto& [see, packed] = std::tie(view.GetCards(pos).see, view.GetCards(pos).packed);
        ShowNode(see, isIn && state == (isSelf ? PlayerGameType::Dark : PlayerGameType::Know));
        // Who lost the last show has not packed: the head says so.
        const bool hasLostShow = role == table.mLoseId && table.GetSurvivePlayers().size() < 2;
        ShowNode(packed, state == PlayerGameType::Pack && !hasLostShow);
        if (isSelf && see) ButtonWarp::Get(see.Get(), kClick)->SetClickFunc([] { Tell(eMsg::eTP1SeeCard); });
        // In this state the cards keep the tint they had, so a packed hand stays grey.
        if (state == PlayerGameType::End) continue;
        for (auto& card : mHands[static_cast<size_t>(pos)])
            if (card)
                card->SetGroupColor(state == PlayerGameType::Pack ? GroupColor{.5f, .5f, .5f, 1}
                                                                  : GroupColor{1, 1, 1, 1});
    }
}

void PattiCards::HideSeeButtons() {
    const auto view = PattiTable().mView;
    for (int pos = 0; view && pos < TeenPattiData::kSeats; ++pos) ShowNode(view->GetCards(pos).see, false);
}

void PattiCards::SetFaces(const TeenPattiPlayerData& player) {
    auto& hand = mHands[static_cast<size_t>(player.mPos)];
    // Stops at the shorter of the two, as a hand may be half laid or have fewer known cards.
    for (size_t i = 0; i < std::min(hand.size(), player.mCards.size()); ++i)
        if (hand[i]) hand[i]->SetPureData(GinVodiData(player.mCards[i]));
}

void PattiCards::SetTurned(Hand& hand, bool isUp) {
    int index = 0;
    for (auto& card : hand) {
        // Counted for a missing card too, so that the others keep their own lean.
        const Vec3 turn = TurnOf(index++, isUp);
        if (!card) continue;
        EndAnimations(card->GetNode());
        card->GetNode()->SetLocalScale(kRest);
        card->GetNode()->SetLocalEuler(turn);
    }
}

/// One card after the other, and for a look only: down again. At a show the own hand comes first; then the rival's, and
/// its last card takes its time.
void PattiCards::Turn() {
    auto& table = PattiTable();
    if (!table.mView) return;
    for (auto& [role, back] : std::exchange(table.mUiData.mHandCardsAniData, {})) {
        const auto* player = table.Find(role);
        if (!player || player->mPos < 0 || player->mCards.empty()) continue;
        Hand& hand = mHands[static_cast<size_t>(player->mPos)];
        if (hand.empty()) continue;
        SetFaces(*player);
        const bool isShow = std::ranges::count(table.mUiData.mInLight, role), isRival = isShow && player->mPos;
        if (isShow && !isRival) ShowNode(table.mView->GetCards(0).see, false);  // all see them
        // Straight to the end state: with back set the hand ends face down, so here it is not
        // turned up at all.
        if (table.IsRebuild()) {
            SetTurned(hand, !back);
            ShowName(table, player->mPos, !back);
            continue;
        }
        // One run for each seat, as two would pull at the same cards. Those that have finished
        // leave the list here too.
        std::erase_if(mFlips, [&](auto& flip) {
            if (flip.pos == player->mPos) flip.run.Kill();
            return !flip.run.IsAlive();
        });
        Sequence s;
        float at = isRival ? kHandTurns : 0;
        auto turn = [&](bool isUp) {
            int index = 0;
            for (auto& card : hand) {
                const Vec3 turned = TurnOf(index++, isUp);
                if (!card) continue;
                if (isRival && isUp && index == kPattiCards) at += kBreath;
                s.CallAt(at, [] { PlaySound(eSound::eCardTicks); });
                Pop(s, at, card->GetNode(), kFlipHalf);
                s.Insert(at, RotateTo(card->GetNode(), turned, 2 * kFlipHalf));
                at += 2 * kFlipHalf;
            }
        };
        turn(true);
        s.CallAt(at, [pos = player->mPos] {
            auto& now = PattiTable();
            ShowName(now, pos, true);
            const auto* self = now.GetSelf();
            if (self && pos == 0 && !now.mIsGameEnd) PlayTypeSound(self->mGrpEnum);
        });
        // At a show the own hand is up at .9 s and the rival's, after its breath, at 2.3. The
        // added 1.4 s makes both wait until 3.3, so that they turn down together.
        at += kLookAt + (isShow && !isRival ? kHandTurns + kBreath : 0);
        if (back) {
            s.CallAt(at, [pos = player->mPos] { ShowName(PattiTable(), pos, false); });
            turn(false);
        }
        mFlips.push_back({player->mPos, back, s.SetOwner(table.mView->GetNode())});
    }
}

void PattiCards::EndTurn() {
    // Finished runs have left their cards right; only live ones are cut short and set to their
    // end, face down where isBack is set.
    for (auto& flip : std::exchange(mFlips, {})) {
        if (!flip.run.IsAlive()) continue;
        flip.run.Kill();
        SetTurned(mHands[static_cast<size_t>(flip.pos)], !flip.isBack);
        ShowName(PattiTable(), flip.pos, !flip.isBack);
    }
}

void PattiCards::ShowType() {
    auto& table = PattiTable();
    const auto* winner = table.Find(table.mWinnerId);
    if (!table.mView || !winner || winner->mPos < 0 || winner->mGrpEnum == eCardsGroupType::Null) return;
    const auto& hand = table.mView->GetCards(winner->mPos);
    Node* badge = hand.won.Get();
    if (!badge) return;
    ShowText(hand.wonWord, NameOf(winner->mGrpEnum));
    ShowName(table, winner->mPos, false);
    badge->SetActive(true);
    badge->SetLocalScale(0);
    SingleAnimation::Get(badge)->ShowAni(ScaleTo(badge, Vec3(1), .35f).SetEase(eEase::eOutBack));
    PlayTypeSound(winner->mGrpEnum);
    PlayTypeVoice(table, *winner);
}

// --- They go

void PattiCards::RemoveLeft() {
    auto& table = PattiTable();
    for (auto& role : std::exchange(table.mUiData.mWillFreshData, {})) {
        // Seats are found by role, so this must run while the player is still at the table; a role
        // not found is passed over and its cards stay.
        const auto* player = table.Find(role);
        if (!player || player->mPos < 0 || !table.mView) continue;
        const auto& n = table.mView->GetCards(player->mPos);
        for (auto* part : {&n.see, &n.packed, &n.kind, &n.won}) ShowNode(*part, false);
        Remove(mHands[static_cast<size_t>(player->mPos)]);
    }
}

void PattiCards::Remove(Hand& hand) {
    // The hand is emptied here, so that Lay can start again at index 0.
    for (auto& card : std::exchange(hand, {}))
        if (card) GinVodiCache::Instance()->Add2Cache(card.Get());
}

void PattiCards::Clear() {
    // Motions end before the cards go back, or they would go on moving cards that another hand has
    // since taken from the cache.
    mDeal.Kill();
    for (auto& flip : mFlips) flip.run.Kill();
    // The cache may be gone before the table; the cards are then left alone.
    if (GinVodiCache::Exists())
        for (Hand& hand : mHands) Remove(hand);
}

}  // namespace cr
