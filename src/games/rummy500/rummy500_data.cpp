/*
 * Keeps the player's view of a round and answers what may be done in it. What is known for sure
 * goes into mBoard through Begin, TakeHand, TakePile and TakeMeld. A move that still waits for its
 * answer is held in mAsk, and GetShown lays it over a copy of the board. SetTurn resets what
 * belongs to a single turn. The selection, the turn flags and the board together decide what
 * GetFit, GetTargets, GetHints and CanDiscard offer.
 */
#include "games/rummy500/rummy500_data.h"

#include <algorithm>

#include "contracts/game_rummy500.pb.h"
#include "contracts/game_table.pb.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/role_info.h"
#include "table/table_web.h"

namespace cr {
namespace {

using strategyUtil::RemoveExtensionData;

constexpr size_t kMostPlayers = 12;
constexpr const char* kFirstGame = "FirstGameTagRummy500";  // stored once it is over

bool IsSelf(std::string_view role) {
    return RoleInfo::Instance()->isSelfId(role);
}

// Strips what jokers stand for, and drops values that are no cards and cards named twice. The
// order of the rest is kept.
R500Cards Plain(const R500Cards& cards) {
    R500Cards plain;
    for (CardValue value : cards) {
        const CardValue card = RemoveExtensionData(value);
        if (IsR500Card(value) && !std::ranges::count(plain, card)) plain.push_back(card);
    }
    return plain;
}

}  // namespace

// Melds are not touched: this clears a card from the two places it can leave.
void R500Board::Take(CardValue card) {
    std::erase(hand, card);
    std::erase(pile, card);
}

Rummy500Data::Rummy500Data(bool isMatch) : Seats(kSeats, kMostPlayers), mIsMatch(isMatch) {}
Rummy500Data::~Rummy500Data() = default;

std::shared_ptr<Rummy500Data> Rummy500Data::Get() {
    return GlobalData::Instance()->GetData<Rummy500Data>(eRummy500);
}

bool Rummy500Data::IsRebuild() const {
    return TableWeb::IsRebuild();
}

// --- Players

bool Rummy500Data::IsWatcher() {
    const auto* self = GetSelf();
    return !self || self->IsWatcher();
}

int Rummy500Data::CountPlaying() const {
    return static_cast<int>(std::ranges::count_if(mPlayers, [](auto& p) { return !p.IsWatcher(); }));
}

// --- The round

void Rummy500Data::RstData() {
    mPlayers.clear();
    mIsAnnounced = false;
    mSettleData = nullptr;
    ClearTable();
}

void Rummy500Data::ClearTable() {
    mGameBeginData = nullptr;
    mTableRemainCardsNum = 0;
    mIsPlayStage = false;
    SetTurn("");
    mBoard = {};
    mFresh.clear();
}

void Rummy500Data::Begin(std::shared_ptr<const gin::game::Begin> begin) {
    mGameBeginData = std::move(begin);
    mSettleData = nullptr;
    mBigSettleData = nullptr;
    // Sort turns this flag round, so with false here the new hand comes out sorted by suit.
    mIsPlayStage = mIsSortedBySuit = false;
    SetTurn("");
    // A pack with its two jokers has 54 cards, so no more can be left.
    mTableRemainCardsNum = std::clamp(mGameBeginData->jackpot(), 0, 54);
    mBoard = {};
    mFresh.clear();
    const auto& cards = mGameBeginData->cards();
    mBoard.hand = Plain({cards.begin(), cards.end()});
    Sort();
    // If the value is no card, Plain drops it and the pile starts empty.
    TakePile({mGameBeginData->firstcardid()});
    // Without cards in the message the number follows from the players: 13 each for two, otherwise
    // 7.
    const int dealt = mGameBeginData->cards_size() ? mGameBeginData->cards_size() : CountPlaying() == 2 ? 13 : 7;
    for (auto& player : mPlayers) {
        player.mHandCardsNum = player.IsWatcher() ? 0 : dealt;
        player.mScore = 0;
    }
    if (auto* self = GetSelf()) self->mTotal = mGameBeginData->playertotalscore();
}

bool Rummy500Data::IsFirstGame() {
    return !Engine::Get().GetStore().Has(kFirstGame);
}

void Rummy500Data::EndFirstGame() {
    // Having watched a game does not count as having played the first one.
    if (!IsWatcher()) Engine::Get().GetStore().SetText(kFirstGame, "1");
}

void Rummy500Data::SetTurn(std::string_view role, int round) {
    // This must run before the new role is stored, since IsMyTurn still has to see the old turn.
    // The marks on fresh cards thus last through the others' turns and go when the player's own
    // ends; for a watcher they go at each change.
    if (IsMyTurn() || IsWatcher()) mFresh.clear();
    mTurnRoleId = role;
    mRound = round;
    mIsPickCard = mIsDiscard = false;
    mSelectCard = 0;
    mWorth.clear();
    EndAsk();
    // A selection outlives a change of turn and is dropped only when nobody is to move.
    if (role.empty()) mSelected.clear();
}

bool Rummy500Data::IsMyTurn() const {
    return !mTurnRoleId.empty() && IsSelf(mTurnRoleId);
}

int Rummy500Data::GetTurnTime() const {
    constexpr int kLongest = 600;
    return mGameBeginData ? std::clamp(mGameBeginData->turn(), 0, kLongest) : 0;
}

R500Board Rummy500Data::GetShown() const {
    R500Board shown = mBoard;
    if (!IsAsking()) return shown;
    // The cards leave their old place first and are then added to the new one, so none is shown
    // twice. A discard goes from the hand to the end of the pile.
    for (CardValue card : mAsk.cards) shown.Take(RemoveExtensionData(card));
    switch (mAsk.kind) {
        case Ask::ePile:
            shown.hand.insert(shown.hand.end(), mAsk.cards.begin(), mAsk.cards.end());
            break;
        case Ask::eDiscard:
            shown.pile.insert(shown.pile.end(), mAsk.cards.begin(), mAsk.cards.end());
            break;
        case Ask::eLay: {
            // The number for a new meld is higher than any place in use, so it is cut to the end
            // of the list: with three melds, 18 becomes 3 and a place is added there.
            const auto slot = std::min(static_cast<size_t>(mAsk.slot), shown.melds.size());
            R500Cards all = slot < shown.melds.size() && shown.melds[slot] ? shown.melds[slot]->GetInfo() : R500Cards();
            all.insert(all.end(), mAsk.cards.begin(), mAsk.cards.end());
            if (slot == shown.melds.size()) shown.melds.emplace_back();
            // Jokers must carry their cards by now, or Read finds no meld and the place is shown
            // empty.
            shown.melds[slot] = R500Meld::Read(std::move(all));
            break;
        }
        default:
            break;
    }
    return shown;
}

void Rummy500Data::TakeHand(std::string_view role, const R500Cards& cards, bool isWhole) {
    const R500Cards plain = Plain(cards);
    // Of another player's cards only one thing matters here: they no longer lie in the pile.
    if (!IsSelf(role) || IsWatcher())  // who left and came back has no hand
        return void(std::erase_if(mBoard.pile, [&](CardValue card) { return std::ranges::count(plain, card) > 0; }));
    // The hand is trimmed and filled up instead of replaced, so the order the player gave it
    // stays; new cards go to the end.
    if (isWhole) std::erase_if(mBoard.hand, [&](CardValue card) { return !std::ranges::count(plain, card); });
    for (CardValue card : plain) {
        std::erase(mBoard.pile, card);
        if (!std::ranges::count(mBoard.hand, card)) mBoard.hand.push_back(card);
    }
}

void Rummy500Data::TakePile(const R500Cards& cards, bool isWhole) {
    const R500Cards plain = Plain(cards);
    if (isWhole) mBoard.pile.clear();
    // Taking the cards out first keeps each in one place, even if the same card is told twice.
    // They then go on top, at the end.
    Remove(plain);
    mBoard.pile.insert(mBoard.pile.end(), plain.begin(), plain.end());
}

void Rummy500Data::TakeMeld(int slot, R500Cards cards) {
    if (slot < 0 || slot >= static_cast<int>(kMostMelds)) return LogError("there is no place {} for a meld", slot);
    const auto at = static_cast<size_t>(slot);
    auto meld = R500Meld::Read(std::move(cards));
    // Places can be told out of order; those between stay empty until their melds come.
    if (mBoard.melds.size() <= at) mBoard.melds.resize(at + 1);
    if (meld) {
        Remove(meld->GetInfo());
        // Only cards that were not there before are marked: if 5h 6h 7h grows by 8h, just 8h is
        // fresh.
        const R500Cards before = mBoard.melds[at] ? Plain(mBoard.melds[at]->GetInfo()) : R500Cards();
        for (CardValue card : Plain(meld->GetInfo()))
            if (!std::ranges::count(before, card)) mFresh.insert(card);
    }
    // Cards that make no meld empty the place, and empty places at the end are then cut off. Those
    // in the middle stay, since a slot is an index.
    mBoard.melds[at] = std::move(meld);
    while (!mBoard.melds.empty() && !mBoard.melds.back()) mBoard.melds.pop_back();
}

void Rummy500Data::Remove(const R500Cards& cards) {
    for (CardValue card : cards) mBoard.Take(RemoveExtensionData(card));
    // Keeps the selection within the hand.
    std::erase_if(mSelected, [&](CardValue card) { return !std::ranges::count(mBoard.hand, card); });
}

// --- What the player may do

bool Rummy500Data::IsAsking() const {
    // A move without an answer lapses by itself; after that time GetShown gives the plain board
    // again.
    return mAsk.kind != Ask::eNothing && Engine::Get().GetTime() < mAsk.until;
}

void Rummy500Data::SetAsk(Ask::eKind kind, R500Cards cards, int slot) {
    mAsk = {kind, std::move(cards), slot, Engine::Get().GetTime() + kAnswerTime};
    if (kind == Ask::eLay || kind == Ask::eDiscard) mSelected.clear();  // what was in mind outlives the draw
}

bool Rummy500Data::CanPick() const {
    return IsMyTurn() && !mIsDiscard && !mIsPickCard && !IsAsking();
}

// Differs from CanPick only in that a card must have been picked, so the two are never true
// together.
bool Rummy500Data::CanPlay() const {
    return IsMyTurn() && !mIsDiscard && mIsPickCard && !IsAsking();
}

void Rummy500Data::Select(CardValue card, bool on) {
    // Erasing first moves a card that is chosen again to the end instead of adding it twice.
    std::erase(mSelected, card);
    if (on && std::ranges::count(mBoard.hand, card)) mSelected.push_back(card);
    // While mSelectCard is set, a selection without it is dropped whole. That card has to be
    // chosen before others, and letting go of it lets go of the rest.
    if (mSelectCard && !std::ranges::count(mSelected, mSelectCard)) mSelected.clear();
}

bool Rummy500Data::IsWaiting(CardValue card) const {
    return mSelectCard && card != mSelectCard && !std::ranges::count(mSelected, mSelectCard);
}

R500Fit Rummy500Data::GetFit(int slot) const {
    if (!CanPlay() || (mSelectCard && !std::ranges::count(mSelected, mSelectCard))) return {};
    const RummySeleData cards(mSelected);
    // A new meld needs a free place, so a full table offers only the melds that lie there.
    if (slot == R500Lay::kNew) return mBoard.melds.size() < kMostMelds ? R500Meld::ConnectNew(cards) : R500Fit();
    if (slot < 0 || slot >= std::ssize(mBoard.melds)) return {};
    const auto& meld = mBoard.melds[static_cast<size_t>(slot)];
    return meld ? meld->Connect(cards) : R500Fit();
}

std::vector<int> Rummy500Data::GetTargets() const {
    std::vector<int> targets;
    // The number for a new meld is the last one tried; places past the end of the table give no
    // fit.
    for (int slot = 0; slot <= R500Lay::kNew; ++slot)
        if (GetFit(slot)) targets.push_back(slot);
    return targets;
}

bool Rummy500Data::CanDiscard() const {
    // While mSelectCard is set, that card has to be laid before anything can be thrown.
    return CanPlay() && !mSelectCard && mSelected.size() == 1;
}

std::vector<R500Cards> Rummy500Data::GetHints() const {
    if (!CanPlay()) return {};
    return mSelectCard ? FindHintsWith(mSelectCard, mBoard.hand, mBoard.melds)
                       : FindHints(mBoard.hand, mBoard.melds, kMostHints);
}

void Rummy500Data::MoveCard(CardValue card, size_t to) {
    // The card is taken out before the place is counted, so the index means the hand without it;
    // one that is too high puts it last.
    if (!std::erase(mBoard.hand, card)) return;
    mBoard.hand.insert(mBoard.hand.begin() + static_cast<int>(std::min(to, mBoard.hand.size())), card);
}

void Rummy500Data::Sort() {
    mSelected.clear();
    mIsSortedBySuit = !mIsSortedBySuit;
    const auto key = [this](CardValue card) {
        const int suit = GinVodiUtil::GetSuit(card), rank = GinVodiUtil::GetRank(card);
        // 20 is more than the highest rank or suit, so the second part never outweighs the first:
        // suit 2 with rank 5 gives 45 by suit and 102 by rank. Jokers have suit 0 and come first
        // by suit.
        return mIsSortedBySuit ? suit * 20 + rank : rank * 20 + suit;
    };
    std::ranges::sort(mBoard.hand, {}, key);
}

}  // namespace cr
