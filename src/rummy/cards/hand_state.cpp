/*
 * Keeps the player's view of the hand, mCards_, in step with the server's, mOriCards_. Only the
 * server's messages change mOriCards_; a pick or discard by the player is just noted as on its
 * way. The handlers update these notes and then call RebuildClientCards, which works out the view
 * from them and keeps the player's order.
 */
#include "rummy/cards/hand_state.h"

#include "engine/log.h"

namespace cr {

void HandState::Clear() {
    mCards_.clear();
    mOriCards_.clear();
    mServerGroups.clear();
    mPickCardCound = 0;
    mIsMyTurn = false;
    ResetPick();
}

// Forgets an unanswered discard too, but leaves mCards_ as it is, so a caller that keeps the hand
// has to rebuild it afterwards.
void HandState::ResetPick() {
    isTurnPickCard = mIsPickOnItsWay = false;
    mCachePickType = pickCardType::mNoUse;
    mCachePickCard = mDiscardOnItsWay = -1;
}

void HandState::Deal(std::vector<CardValue> cards, std::mt19937_64& random, int wildRank) {
    Clear();
    mWildRank = wildRank;
    const int count = static_cast<int>(cards.size());
    // At most seven cards move: with 13 cards, i runs from 12 down to 6. The partner always lies
    // below i, so no card is swapped with itself, and the bound of 1 keeps the range from being
    // empty.
    for (int i = count - 1; i >= std::max(1, count - 7); --i)
        std::swap(cards[i], cards[std::uniform_int_distribution(0, i - 1)(random)]);
    mOriCards_ = std::move(cards);
    RebuildClientCards();
}

/// What the player should see stays in its order; the rest goes, and what is missing comes last.
bool HandState::RebuildClientCards() {
    std::vector<CardValue> missing = mOriCards_;
    if (mIsPickOnItsWay && std::ranges::count(missing, mCachePickCard) == 0) missing.push_back(mCachePickCard);
    // This comes after the pick is added, so that a card picked and discarded before either answer
    // stays out of the hand.
    std::erase(missing, mDiscardOnItsWay);
    // Each match uses up its entry in missing. A second copy in mCards_ therefore finds none and
    // goes, and what is left over was not shown yet.
    const auto gone = std::erase_if(mCards_, [&](const GinVodiData& card) {
        const auto it = std::ranges::find(missing, card.mValue);
        if (it == missing.end()) return true;
        missing.erase(it);
        return false;
    });
    for (CardValue card : missing) mCards_.emplace_back(card, mWildRank);
    return gone > 0 || !missing.empty();
}

bool HandState::Turn(bool isMine) {
    mIsMyTurn = isMine;
    ResetPick();
    return RebuildClientCards();
}

bool HandState::SetCachePickCard(int pickType, CardValue card) {
    if (!mIsMyTurn || isTurnPickCard) return false;
    mCachePickType = pickType;
    mCachePickCard = card;
    isTurnPickCard = mIsPickOnItsWay = true;
    if (pickType == pickCardType::mPile) --mRemainCard;
    ++mPickCardCound;
    RebuildClientCards();
    return true;
}

// Only reports, and reads the old state to do so: callers run it before they change mOriCards_,
// the cached pick or mCards_. The result is empty if the card is no longer shown or is the
// server's too.
HandState::PickResult HandState::TakeBack() {
    PickResult result;
    if (GetCardIdxFromClientCards(mCachePickCard) >= 0 && std::ranges::count(mOriCards_, mCachePickCard) == 0)
        result = {mCachePickCard, mCachePickType};
    if (result.takenBackTo == pickCardType::mDiscardPile) mDiscardCard = mCachePickCard;
    return result;
}

HandState::PickResult HandState::PickAnswered(CardValue card) {
    if (std::ranges::count(mOriCards_, card)) return {};  // said twice
    PickResult result;
    if (mIsPickOnItsWay && mCachePickCard != card) result = TakeBack();
    // A confirmed pick was shown and counted by SetCachePickCard. One that the server made unasked
    // is new here.
    result.isShown = !mIsPickOnItsWay || mCachePickCard != card;
    mPickCardCound += result.isShown;
    mIsPickOnItsWay = false;
    isTurnPickCard = true;
    mCachePickCard = card;
    mOriCards_.push_back(card);
    RebuildClientCards();
    return result;
}

HandState::PickResult HandState::PickRefused() {
    if (!mIsPickOnItsWay) return {};  // the server has picked meanwhile
    const PickResult result = TakeBack();
    if (mCachePickType == pickCardType::mPile) ++mRemainCard;
    --mPickCardCound;
    ResetPick();
    RebuildClientCards();
    return result;
}

bool HandState::DiscardCard(CardValue card) {
    // A hand of 13 needs a 14th card first. Since the discard leaves the view at once, a second
    // one is refused as well.
    if (std::ssize(mCards_) <= mSize || GetCardIdxFromClientCards(card) < 0) return false;
    mDiscardCard = mDiscardOnItsWay = card;
    RebuildClientCards();
    return true;
}

bool HandState::DiscardAnswered(CardValue card) {
    // Has to be read before the rebuild takes the card out. If the server discarded another card
    // than the player did, the player's own comes back at the end of the hand.
    const bool wasInHand = GetCardIdxFromClientCards(card) >= 0;
    mDiscardCard = card;
    mDiscardOnItsWay = -1;
    std::erase(mOriCards_, card);
    RebuildClientCards();
    return wasInHand;
}

bool HandState::DiscardRefused() {
    // The card is still in mOriCards_ or is the pick on its way, so the rebuild puts it back, as
    // the last one.
    mDiscardOnItsWay = -1;
    return RebuildClientCards();
}

void HandState::ForceDiscard(CardValue card) {
    mIsPickOnItsWay = false;
    DiscardAnswered(card);
}

bool HandState::Shown(CardValue card) {
    const bool wasInHand = GetCardIdxFromClientCards(card) >= 0;
    std::erase(mOriCards_, card);
    RebuildClientCards();
    return wasInHand;
}

bool HandState::ChangeCard(int from, int to) {
    const int count = static_cast<int>(mCards_.size());
    if (std::min(from, to) < 0 || std::max(from, to) >= count) {
        LogError("ChangeCard ori:{} to :{}", from, to);
        return false;
    }
    const GinVodiData card = mCards_[from];
    mCards_.erase(mCards_.begin() + from);
    // The erase has moved later cards down, yet the card still ends up at index to: from 1 to 4
    // among five cards, it is inserted behind the remaining four.
    mCards_.insert(mCards_.begin() + to, card);
    return true;
}

bool HandState::SetCards(CardSpan order) {
    const int count = static_cast<int>(order.size());
    if (count < mSize || count > mSize + 1) {
        LogError("cards number = {}", count);
        return false;
    }
    const CardList wanted(order.begin(), order.end());  // it may be this very hand
    // Sorts by place in the list. Cards it lacks all get its end and stay last in their old order,
    // and listed cards that have left the hand are ignored: a, b, c turns d, c, a into a, c, d.
    std::ranges::stable_sort(mCards_, {}, [&](const GinVodiData& card) { return std::ranges::find(wanted, card); });
    return true;
}

int HandState::GetCardIdxFromClientCards(CardValue card) const {
    const auto it = std::ranges::find(mCards_, card, &GinVodiData::mValue);
    return it == mCards_.end() ? -1 : static_cast<int>(it - mCards_.begin());
}

std::vector<CardGroup> HandState::GetServerGroups(CardValue without) const {
    CardGroup rest;
    for (const GinVodiData& card : mCards_)
        if (card.mValue != without) rest.push_back(card.mValue);
    std::vector<CardGroup> groups = mServerGroups;
    // A card stays only if it can be taken out of rest, so one that was discarded, is given up or
    // already sits in an earlier group drops out.
    for (CardGroup& group : groups) std::erase_if(group, [&](CardValue card) { return !std::erase(rest, card); });
    groups.push_back(std::move(rest));  // what came after the grouping
    std::erase_if(groups, &CardGroup::empty);
    return groups;
}

}  // namespace cr
