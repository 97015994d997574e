/*
 * Keeps the state of a round: the hand, the melds, the turn, and what the player has selected or
 * asked for. Begin starts a round, SetTurn passes the turn on and TakeMeld moves cards from the
 * hand to the table. A move the player asks for is held beside the true state and only blended
 * into what is shown, so it can be dropped without undoing anything. Hints are a snapshot, so
 * FreshHints has to run again once the hand, the table or the turn has changed.
 */
#include "games/malay/malay_data.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "games/malay/rules/malay_game.h"
#include "lobby/entry_util.h"
#include "lobby/role_info.h"
#include "lobby/try_out.h"
#include "table/table_web.h"

namespace cr {
namespace {

using strategyUtil::RemoveExtensionData;

constexpr double kPatience = 6;  // seconds for an answer

bool IsSelf(std::string_view role) {
    return RoleInfo::Instance()->isSelfId(role);
}

}  // namespace

MalayRyData::MalayRyData(bool isFourTable)
    : Seats(isFourTable ? 4 : 3, isFourTable ? 4 : 3), mIsFourTable(isFourTable) {}
MalayRyData::~MalayRyData() = default;

std::shared_ptr<MalayRyData> MalayRyData::Get() {
    return GlobalData::Instance()->GetData<MalayRyData>(eMalayRy);
}

bool MalayRyData::IsRebuild() const {
    return TableWeb::IsRebuild();
}

bool MalayRyData::IsWatcher() const {
    const auto* self = GetSelf();
    return self && self->IsWatcher();
}

// --- The round

void MalayRyData::RstData() {
    // The players go first, so that ClearTable has nobody left to reset.
    mPlayers.clear();
    mSettlement = nullptr;
    ClearTable();
}

void MalayRyData::ClearTable() {
    Begin({}, 0);
    // Begin marks the round as running, so this has to come after it.
    mIsGameBegin = false;
}

// Starts a round from the dealt cards. Unknown cards and repeats are left out, and the turn time
// is held between 0 and 600. An empty hand is allowed, for a watcher or a cleared table.
void MalayRyData::Begin(const MalayCards& cards, int turnTime) {
    constexpr int kLongest = 600;
    mHand.clear();
    for (CardValue card : cards)
        if (IsMalayCard(card) && !std::ranges::count(mHand, RemoveExtensionData(card)))
            mHand.push_back(RemoveExtensionData(card));
    mTable.clear();
    mMarks.clear();
    mHints = {};  // the first turn brings some
    mTurnTime = std::clamp(turnTime, 0, kLongest);
    mBoomNums = 1;
    mIsGameBegin = true;
    isMyFirstTurn = !TryOut::IsOn(PlayMethodType::Play_MalayRy_4);  // its hands begin with anything
    mIsPlayStage = false;
    // Also ends any open question and clears the selection left from the last round.
    SetTurn("");
    if (!mHand.empty()) Sort();
    for (auto& player : mPlayers) {
        player.mState = MalayRyPlayerData::eNormal;
        // All players are dealt equally many, so the player's own hand tells the number. A watcher
        // has no hand to count and takes the fixed number instead.
        const size_t dealt = IsWatcher() ? MalayGame::kDealt : mHand.size();
        player.mCardsNum = player.IsWatcher() ? 0 : static_cast<int>(dealt);
    }
}

void MalayRyData::EndRound() {
    SetTurn("");
    mIsGameBegin = mIsPlayStage = false;
}

// Each turn starts with nothing laid and no open question. The selection survives unless the role
// is empty, so cards picked ahead of the turn stay picked.
void MalayRyData::SetTurn(std::string_view role, int number) {
    mTurnRoleId = role;
    mTurnNumber = number;
    mHasLaid = false;
    EndAsk();
    if (role.empty()) mSelected.clear();
}

bool MalayRyData::IsMyTurn() const {
    return !mTurnRoleId.empty() && IsSelf(mTurnRoleId);
}

MalayCards MalayRyData::GetShownHand() const {
    MalayCards hand = mHand;
    // Both tests are needed: a pending fold also counts as asking but has no meld, and a meld
    // stays in mAsked after its time has run out.
    if (mAsked && IsAsking())
        for (CardValue card : mAsked->GetDatas()) std::erase(hand, RemoveExtensionData(card));
    return hand;
}

MalayTable MalayRyData::GetShownTable() const {
    MalayTable table = mTable;
    // A meld that extends an old one takes its place under the same index, as it will once
    // confirmed.
    if (mAsked && IsAsking()) table.insert_or_assign(mAsked->GetGroupIndex(), *mAsked);
    return table;
}

// Puts the full meld at its place and works out which cards are new. With 74, 75, 76 lying there,
// a message with 74 to 77 adds only 77. It returns false for a bad index or when nothing is new,
// and then changes nothing, so a repeated message does no harm.
bool MalayRyData::TakeMeld(int index, const MalayCards& cards, std::string_view role) {
    constexpr size_t kMost = 108;  // there are no more cards
    if (index < 0 || index >= kMostMalayMelds) {
        LogError("there is no place {} for a meld", index);
        return false;
    }
    MalayCards known;
    for (CardValue card : cards)
        if (IsMalayCard(card) && known.size() < kMost) known.push_back(card);
    MalayCards before, added;
    if (const auto old = mTable.find(index); old != mTable.end())
        for (CardValue card : old->second.GetDatas()) before.push_back(RemoveExtensionData(card));
    for (CardValue card : known) {
        // Compared without the extension, so a joker that now stands for another card is not taken
        // for a new one.
        const CardValue plain = RemoveExtensionData(card);
        if (!std::ranges::count(before, plain)) added.push_back(plain);
    }
    if (added.empty()) return false;
    for (CardValue card : added) {
        std::erase(mHand, card);
        std::erase(mSelected, card);
    }
    mTable.insert_or_assign(index, MalayRyTableItem(std::move(known), index, std::string(role)));

    // A new round of turns begins with the first seat that still plays.
    const auto* first = [&]() -> const MalayRyPlayerData* {
        for (int pos = 0; pos < GetSeats(); ++pos)
            if (const auto* player = FindAt(pos);
                player && player->mState == MalayRyPlayerData::eNormal && !player->IsWatcher())
                return player;
        return nullptr;
    }();
    // Marks gather over one round of turns. If seat 0 has folded, seat 1 is the first still
    // playing, and its meld clears the older marks.
    if (first && first->RoleId() == role) mMarks.clear();
    if (const auto* player = Find(role)) mMarks.push_back({index, player->mPos, std::move(added)});
    return true;
}

// --- What the player may do

bool MalayRyData::IsAsking() const {
    // A question ends by the clock alone; nobody has to call EndAsk for the hand and table to show
    // their true state again.
    return (mAsked || mIsAskingFold) && Engine::Get().GetTime() < mAskedUntil;
}

void MalayRyData::AskToLay(const MalayRyTableItem& meld) {
    EndAsk();
    mAsked = meld;
    mAskedUntil = Engine::Get().GetTime() + kPatience;
    mSelected.clear();
}

void MalayRyData::AskToFold() {
    EndAsk();
    mIsAskingFold = true;
    mAskedUntil = Engine::Get().GetTime() + kPatience;
    mSelected.clear();
}

void MalayRyData::EndAsk() {
    mAsked.reset();
    mIsAskingFold = false;
}

// A fold counts from the moment it is asked for. Any state other than eNormal counts too, so a
// player who is out can't play either.
bool MalayRyData::HasFolded() const {
    const auto* self = GetSelf();
    return mIsAskingFold || (self && self->mState != MalayRyPlayerData::eNormal);
}

int64_t MalayRyData::GetLeavingPrice() const {
    const auto match = GinEntryUtil::mMatchInfo();
    const int64_t bet = match ? match->game_detail().point2glod() : 0;
    const auto* self = GetSelf();
    if (!self || !mIsGameBegin || mSettlement) return 0;
    // Never more than the player owns: a bet of 100, 30 points and a multiplier of 2 make 6000,
    // but with 5000 gold the price is 5000.
    return std::min(bet * MalayGame::GetPoints(mHand) * mBoomNums, int64_t{self->Info().gold()});
}

bool MalayRyData::CanPlay() const {
    return mIsGameBegin && IsMyTurn() && !IsWatcher() && !mHasLaid && !HasFolded() && !IsAsking();
}

void MalayRyData::FreshHints() {
    mHints = mIsGameBegin && !mHasLaid && !HasFolded() ? MalayRyHints(mHand, mTable, isMyFirstTurn) : MalayRyHints();
    // The number counts into the old list and would mean nothing in the new one.
    mShownHints = 0;
}

// Selects the next hint at each call, and after the last one selects nothing before starting over.
// With two hints the calls give the first, the second, none, then the first again.
void MalayRyData::ShowNextHint() {
    const auto& hints = mHints.mPossibles;
    mSelected.clear();
    if (mShownHints < hints.size())
        Select(hints[mShownHints++][0].GetDatas());
    else
        mShownHints = 0;
}

// Chooses the cards to mark in the hand. A selection that can be laid comes first; otherwise it is
// the first hint during the player's turn, and outside it the one shown last.
MalayCards MalayRyData::GetMarked() const {
    if (HasFolded() || !mHints.IsPossible()) return {};
    if (!GetTargets().empty()) return mSelected;
    // mShownHints is one ahead of the hint on show: after two calls of ShowNextHint it is 2, and
    // the index is 1. It never exceeds the number of hints, so the index stays in range.
    const size_t shown = IsMyTurn() || !mShownHints ? 0 : mShownHints - 1;
    MalayCards cards = mHints.mPossibles[shown][0].GetDatas();
    for (CardValue& card : cards) card = RemoveExtensionData(card);  // in the hand, a joker stands for nothing yet
    return cards;
}

// Keeps only cards that are in the hand, each once, so the selection can't hold a card that was
// laid meanwhile.
void MalayRyData::Select(const MalayCards& cards) {
    mSelected.clear();
    for (CardValue card : cards)
        if (const CardValue plain = RemoveExtensionData(card);
            std::ranges::count(mHand, plain) && !std::ranges::count(mSelected, plain))
            mSelected.push_back(plain);
}

// Gives, for each place on the table, the melds that the selection could make there. It is
// calculated at each call and is empty when the player may not play.
std::map<int, std::vector<MalayRyTableItem>> MalayRyData::GetTargets() const {
    if (!CanPlay() || mSelected.empty()) return {};
    MalayRummyCalcator calcator;
    calcator.PossibleCalc(mSelected, mTable, isMyFirstTurn);
    return std::move(calcator.mCalcResults);
}

void MalayRyData::Sort() {
    mSelected.clear();
    // Each call switches between the two orders, by suit and by rank.
    mIsSortedBySuit = !mIsSortedBySuit;
    const auto key = [this](CardValue card) {
        const int suit = GinVodiUtil::GetSuit(card), rank = GinVodiUtil::GetRank(card);
        // The factor 20 is larger than any rank or suit, so groups don't mix: suit 2, rank 5 gives
        // 45 by suit and 102 by rank. Cards without a suit get 0 and come first, and the stable
        // sort keeps their order.
        return !suit ? 0 : mIsSortedBySuit ? suit * 20 + rank : rank * 20 + suit;
    };
    std::ranges::stable_sort(mHand, {}, key);
}

}  // namespace cr
