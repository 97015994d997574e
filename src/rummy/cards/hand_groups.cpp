/*
 * Holds a hand as groups and works out its points, whether it can be declared and which card to
 * give up. The SetGroupData variants all clear the old groups, copy the new ones and end in Check,
 * which counts the cards and sets the flags. CalcResult builds on those flags: it adds up the
 * points first and then judges the declaration. AsSent and AsHeld do all this in one call. The
 * card lists come from a pool, and Clear hands them back. A card value of -1 stands for no card.
 */
#include "rummy/cards/hand_groups.h"

#include "engine/list_pool.h"
#include "engine/log.h"
#include "rummy/cards/sort_hand.h"

namespace cr {
namespace {

using Lists = ListPool<GinVodiData>;

// Used where the type of a group is known already, so the rules need not judge its cards again.
MeldKind KindOf(int seqType) {
    MeldKind kind;
    kind.mIsSet = eNGroupType::isSet(seqType);
    kind.mIsJoker = eNGroupType::isSth(seqType, eNGroupType::ePureJoker);
    kind.mIsRun = eNGroupType::isRun(seqType);
    kind.mIsPure = eNGroupType::isPure(seqType);
    return kind;
}

CardList CopyOf(CardSpan cards) {
    CardList copy = Lists::Get();
    copy.assign(cards.begin(), cards.end());
    return copy;
}

}  // namespace

// The base is set up before the member, so the cards are judged before they are moved away.
GinVodiGroup::GinVodiGroup(CardList cards) : MeldKind(GinJokerInfinite().Calc(cards)), mPokes(std::move(cards)) {}

GinVodiGroup::GinVodiGroup(CardList cards, int seqType) : MeldKind(KindOf(seqType)), mPokes(std::move(cards)) {
    mInvalidCard = GetInvalid();
}

void GinVodiGroup::AddCard(const GinVodiData& card) {
    mPokes.push_back(card);
    MeldKind::operator=(GinJokerInfinite().Calc(mPokes));
}

// Takes out the first equal card only. If there is none, the cards stay as they are.
void GinVodiGroup::RemoveCard(const GinVodiData& card) {
    if (const auto it = std::ranges::find(mPokes, card); it != mPokes.end()) mPokes.erase(it);
    MeldKind::operator=(GinJokerInfinite().Calc(mPokes));
}

/// Only an end of a sequence can go, and a joker there is the cheaper one to miss.
CardValue GinVodiGroup::GetInvalid() const {
    if (!isValid() || mPokes.empty()) return -1;
    // The front card is the usual choice. The back one goes only when a run has a joker there and
    // none in front: 4 5 6 joker gives up the joker, and so does joker 5 6 7.
    const bool isLast = mIsRun && !mPokes.front().IsJoker() && mPokes.back().IsJoker();
    return (isLast ? mPokes.back() : mPokes.front()).mValue;
}

int GinVodiGroup::GetRankNumber() const {
    int points = 0;
    for (const GinVodiData& card : mPokes) points += card.GetPoint();
    return points;
}

const GroupColor& GinVodiGroup::GetCircleColor() const {
    // Pure is asked first, so a group that is both pure and a run gets the colour for pure.
    if (mIsPure) return GinVodiGroups::mCircleColors[2];
    if (mIsRun) return GinVodiGroups::mCircleColors[0];
    return mIsSet ? GinVodiGroups::mCircleColors[1] : GinVodiGroups::mCanNotCalcCol;
}

std::string GinVodiGroup::ToString() const {
    return fmt::format("isRun:{}====isPure:{}====isSet:{}====isJoker:{}", mIsRun, mIsPure, mIsSet, mIsJoker);
}

// Fills in the groups and their flags; points and declaration come only with CalcResult.
GinVodiGroups::GinVodiGroups(std::span<const CardGroup> groups, int wildJoker, bool escape) {
    SetGroupData(groups, wildJoker, escape);
}

GinVodiGroups GinVodiGroups::AsSent(std::span<const CardGroup> groups, int wildJoker) {
    GinVodiGroups hand(true, 0);
    hand.SetGroupData(groups, wildJoker, false);
    hand.CalcResult();
    return hand;
}

GinVodiGroups GinVodiGroups::AsHeld(CardSpan cards) {
    GinJokerInfinite rules;
    // Has to run before the group information is read from the same rules object.
    rules.GetCardsGroups(cards);
    GinVodiGroups hand(true, 0);
    hand.SetGroupData(cards, rules.GetGroupInfo(), false);
    hand.CalcResult();
    return hand;
}

// Meant for a hand after the discard, one card below the largest size.
bool GinVodiGroups::CanShow() const {
    return mTotalCardNum == kMaxGinHand - 1 && mHasPure && mHas2Runs &&
           std::ranges::all_of(mGroups, &GinVodiGroup::isValid);
}

void GinVodiGroups::Clear(bool escape) {
    // The lists must be given back before the groups are destroyed. The card count goes to zero
    // because Check adds to it.
    for (GinVodiGroup& group : mGroups) Lists::Release(std::move(group.mPokes));
    mGroups.clear();
    mTotalCardNum = 0;
    mEscape = escape;
}

void GinVodiGroups::SetGroupData(std::span<const CardGroup> groups, int wildJoker, bool escape) {
    std::vector<CardList> cards;
    std::vector<int> seqTypes;
    for (const CardGroup& group : groups) {
        // Skipped groups get no type either, so lists and types stay in step.
        if (group.empty()) continue;
        CardList& list = cards.emplace_back();
        for (CardValue value : group) list.emplace_back(value, wildJoker);
        seqTypes.push_back(NGroup::GetSeqType(list));
    }
    SetGroupData(cards, seqTypes, escape);
}

void GinVodiGroups::SetGroupData(std::span<const CardList> groups, std::span<const int> seqTypes, bool escape) {
    CardList hand;
    for (const CardList& group : groups) hand.insert(hand.end(), group.begin(), group.end());
    Clear(escape);
    // Types belong to groups by position, so the numbers must agree. If a test fails, the hand
    // stays empty and Check runs on no groups.
    if (IsGinHand(hand) && groups.size() == seqTypes.size())
        for (size_t i = 0; i < groups.size(); ++i) mGroups.emplace_back(CopyOf(groups[i]), seqTypes[i]);
    Check();
}

void GinVodiGroups::SetGroupData(CardSpan hand, std::span<const NGroupData> groupInfo, bool escape) {
    Clear(escape);
    if (IsGinHand(hand)) {
        int next = 0;
        for (const NGroupData& group : groupInfo) {
            // The ranges must follow each other without gap or overlap. For 13 cards, 0-2, 3-6 and
            // 7-12 move next to 3, 7 and 13; if the second began at 4, next would stay at 3 and
            // the hand would be dropped.
            if (group.lIdx != next || group.rIdx < next || group.rIdx >= static_cast<int>(hand.size())) break;
            mGroups.emplace_back(CopyOf(hand.subspan(group.lIdx, group.Count())), group.mSeqType);
            next = group.rIdx + 1;
        }
        if (next != static_cast<int>(hand.size())) {  // a card in no group would cost nothing
            LogError("the groups are not those of the hand");
            Clear(escape);
        }
    }
    Check();
}

// Expects a card count of zero, as left by Clear.
void GinVodiGroups::Check() {
    int runs = 0, strays = 0;
    bool hasPure = false, hasLong = false, hasLooseGroup = false;
    for (const GinVodiGroup& group : mGroups) {
        mTotalCardNum += group.VodiNum();
        hasPure |= group.mIsPure;
        runs += group.mIsRun;
        hasLong |= group.isValid() && group.VodiNum() > 3;
        if (group.isValid()) continue;
        ++strays;
        hasLooseGroup |= group.VodiNum() > 1;
    }
    mHasPure = hasPure;
    mHas2Runs = runs >= 2;
    mHas4Group = mHas2Runs && hasLong;
    // At most one group may be no meld, and it may hold only a single card.
    mHasValidNotGroup = !hasLooseGroup && strays < 2;
}

// The points must be fresh each time, because the judgement that follows may lower them by the
// discard.
void GinVodiGroups::CalcResult() {
    mInvalidNum = GetInvalidNum();
    CalcGenOrKike();
}

int GinVodiGroups::GetInvalidNum() const {
    const bool meldsAreFree = CanCalcInvalidNum();
    int points = 0;
    for (const GinVodiGroup& group : mGroups)
        if (!meldsAreFree || !group.isValid()) points += group.GetRankNumber();
    // When melds are not free, each card counts, but 95 points are cut to 80. When they are free,
    // only the groups that are no melds count, without a cap.
    return meldsAreFree ? points : std::min(points, 80);
}

bool GinVodiGroups::CanCalcDeclare() const {
    // A normal game also asks for a meld of more than three cards and no more than one stray card.
    return mHasPure && mHas2Runs && (!mNormalGin || (mHasValidNotGroup && mHas4Group));
}

void GinVodiGroups::CalcGenOrKike() {
    mCanKike = mCanGin = false;
    mDeclareDiscardCard = -1;
    if (!CanCalcDeclare()) return;

    int discarded = 0;
    // Only a full hand has a card to discard: the dearest one outside the melds, or else one that
    // a long meld can spare.
    if (mTotalCardNum == kMaxGinHand) {
        mDeclareDiscardCard = GetMaxNoGroupCard();
        if (mDeclareDiscardCard == -1) mDeclareDiscardCard = Get4CardGroupCard();
        if (mDeclareDiscardCard == -1) {
            LogError("在现在牌组中没有找到可以declare丢弃的牌,13张是必须能够找到的！");
            return;
        }
        discarded = GetPoint(mDeclareDiscardCard);
    }
    // A single stray card of 9 points leaves 9 - 9 = 0, which is gin. A discard from a meld may
    // cost more than the deadwood, so the result is held at zero.
    const int rest = std::max(0, mInvalidNum - discarded);
    mCanGin = rest == 0;
    mCanKike = mInvalidNum <= mSucValue;
    if (mCanGin || mCanKike) mInvalidNum = rest;
}

int GinVodiGroups::GetPoint(CardValue card) const {
    for (const GinVodiGroup& group : mGroups)
        for (const GinVodiData& held : group.mPokes)
            if (held.mValue == card) return held.GetPoint();
    // A card that is not in the hand costs nothing.
    return 0;
}

CardValue GinVodiGroups::GetMaxNoGroupCard() const {
    CardValue best = -1;
    // Starts below zero so that a card worth 0 points can still be chosen. Of equal cards the
    // first wins.
    int most = -1;
    for (const GinVodiGroup& group : mGroups) {
        if (group.isValid()) continue;
        for (const GinVodiData& card : group.mPokes)
            if (card.GetPoint() > most) {
                most = card.GetPoint();
                best = card.mValue;
            }
    }
    return best;
}

CardValue GinVodiGroups::Get4CardGroupCard() const {
    CardValue card = -1;
    // With several long groups the last one decides.
    for (const GinVodiGroup& group : mGroups)
        if (group.VodiNum() > 3) card = group.mInvalidCard;
    return card;
}

CardValue GinVodiGroups::GetWillThrowCard() const {
    if (mTotalCardNum != kMaxGinHand) return -1;
    // A card that was just picked lies last, where it fits nowhere yet.
    const GinVodiGroups sorted = AsHeld(SortHand(*this));
    CardList loose;
    for (const GinVodiGroup& group : sorted.mGroups)
        if (!group.isValid()) loose.insert(loose.end(), group.mPokes.begin(), group.mPokes.end());
    // The search goes backwards through the hand as it lies, so the loose card nearest the end is
    // named, not the dearest.
    for (auto group = mGroups.rbegin(); group != mGroups.rend(); ++group)
        for (auto card = group->mPokes.rbegin(); card != group->mPokes.rend(); ++card)
            // Nobody is advised to give a joker away.
            if (!card->IsJoker() && std::ranges::count(loose, *card)) return card->mValue;
    // No loose card but jokers: a long meld has to give one up.
    return sorted.Get4CardGroupCard();
}

int GinVodiGroups::GetGroupWeight(const GinVodiGroup& group) {
    // Each weight exceeds the sum of those below it, so a set with 8 + 4 = 12 still ranks behind a
    // run with 16.
    return group.mIsPure * 32 + group.mIsRun * 16 + group.mIsSet * 8 + group.mIsJoker * 4;
}

std::vector<GinVodiGroup> GinVodiGroups::GetSortGroups() const {
    // Sorts a copy, so the hand keeps its order; groups of equal weight stay in that order too.
    std::vector<GinVodiGroup> groups = mGroups;
    std::ranges::stable_sort(groups, std::greater(), GetGroupWeight);
    return groups;
}

}  // namespace cr
