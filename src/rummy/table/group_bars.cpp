/*
 * Splits the hand into groups and draws a coloured bar under each, which measures its place anew
 * from the card nodes on every update. The manager's list of bars is the record of the grouping:
 * read from left to right, it gives the order of the hand. Changes come from two sides. When the
 * hand, a pick, a discard or a drag changes first, the bars are adjusted to it; when the player
 * groups or sorts, the bars change first and SetHand passes their order to the operator centre.
 * Edits that take single cards out of bars are followed by RemoveInvailGroups, which drops the
 * empty ones.
 */
#include "rummy/table/group_bars.h"

#include <limits>

#include "boot/asset_manager.h"
#include "engine/log.h"
#include "rummy/table/hand.h"

namespace cr {
namespace {

constexpr float kBarY = -25, kBarHeight = 50, kLabelHeight = 53;
const GinJokerInfinite kRules;

bool Contains(CardSpan cards, const GinVodiData& card) {
    return std::ranges::find(cards, card) != cards.end();
}

void FreshGroupResult() {
    Tell(eMsg::eFreshGroupResult);
}

/// The hand as it is seen; a dragged card counts while it is in a group.
std::vector<Ref<CardOperator>> GetFan() {
    auto fan = Hand().CardsList();
    auto* dragged = Hand().GetChooseCard();
    // A drag takes the card out of CardsList(), so it is put back here at its slot, capped at the
    // end of the list. Held over the table it is in no group and stays left out.
    if (dragged && CardGroupManager::Instance()->GetCardGroupIndex(GinVodiData(dragged->GetValue())) >= 0)
        fan.insert(fan.begin() + std::min<std::ptrdiff_t>(dragged->NowIndex(), std::ssize(fan)), dragged);
    return fan;
}

struct Span {
    float left = 0, right = 0;
};

/// From the first card's left edge to where the next card of the hand covers the last one.
Span GetSpan(CardSpan cards) {
    // For three unscaled cards 100 wide at x 0, 40 and 80, with the first two in the group: left
    // is -50, the last member ends at 90, but the third card begins at 30, so the span is -50 to
    // 30.
    constexpr float kNone = std::numeric_limits<float>::max();
    const bool closesGaps = Hand().GetChooseCard();
    Span span{kNone, -kNone};
    float before = kNone, next = kNone;
    for (auto& card : GetFan()) {
        if (!card) continue;
        const Node* n = card->GetNode();
        const float x = n->GetLocalPosition().x, half = n->GetSize().x * n->GetLocalScale().x / 2;
        if (Contains(cards, GinVodiData(card->GetValue()))) {
            // During a drag the cards stand apart around the open slot; starting at the right edge
            // of the card before keeps the bars joined. The min below ignores this where the cards
            // overlap.
            if (span.left == kNone && closesGaps) span.left = before;
            span = {std::min(span.left, x - half), std::max(span.right, x + half)};
            next = kNone;
        } else if (next == kNone) {
            next = x - half;
        }
        before = x + half;
    }
    // No member is in the fan: an empty span, not the extreme values the search began with.
    if (span.left == kNone) return {};
    return {span.left, std::max(span.left, std::min(span.right, next))};
}

}  // namespace

// --- A bar

void CardGroupBar::Init(CardList cards) {
    cardsDataList = std::move(cards);
    // The pivot is on the left edge because OnUpdate passes the left end of the span as the
    // position.
    GetNode()->SetPivot({0, .5f});
    RefreshShow();
    OnUpdate();
}

void CardGroupBar::RefreshShow() {
    constexpr float kAlpha = 179 / 255.f;
    constexpr Color kRed{1, 0, 0, kAlpha}, kGreen{0, 1, 0, kAlpha}, kBlue{0, 0, 1, kAlpha};
    const MeldKind kind = kRules.Calc(cardsDataList);
    isOk = kind.isValid();
    // What is both set and run is shown as a run. A valid group that is neither gets the green bar
    // and the text "joker".
    const bool isSet = kind.mIsSet && !kind.mIsRun;
    if (auto* image = GetNode()->Get<Image>()) image->SetColor(!isOk ? kRed : isSet ? kBlue : kGreen);
    if (auto* text = GetNode()->Find<Text>("TextContent"))
        text->SetText(!isOk ? "" : kind.mIsRun ? (kind.mIsPure ? "pure" : "impure") : isSet ? "Set" : "joker");
}

void CardGroupBar::AddMember(const GinVodiData& card) {
    if (IsSelfEle(card)) return;
    cardsDataList.push_back(card);
    RefreshShow();
}

void CardGroupBar::RemoveMember(const GinVodiData& card) {
    if (std::erase(cardsDataList, card)) RefreshShow();
}

bool CardGroupBar::IsSelfEle(const GinVodiData& card) const {
    return Contains(cardsDataList, card);
}

void CardGroupBar::Sort(CardSpan hand) {
    // The sort key is the card's position in the hand, so a card the hand doesn't hold gets the
    // end position and moves behind the others.
    std::ranges::stable_sort(cardsDataList, {}, [hand](auto& card) { return std::ranges::find(hand, card); });
}

void CardGroupBar::OnUpdate() {
    const Span span = GetSpan(cardsDataList);
    GetNode()->SetAnchoredPosition({span.left, kBarY});
    GetNode()->SetSize({span.right - span.left, kBarHeight});
}

void GroupEffect::OnUpdate() {
    const Span span = GetSpan(mPokes_);
    GetNode()->SetSize({span.right - span.left, kLabelHeight});
    GetNode()->SetAnchoredPosition({(span.left + span.right) / 2, 0});
}

// --- All of them

void CardGroupManager::CreateGroupBar(CardList cards, bool first) {
    const Asset bar =
        AssetManager::Instance()->LoadAsset(eAssetType::Template, "Assets/client_res/prefab/ui/cardgroup_bar.prefab");
    // Without the template or a parent no bar is made, and the cards remain in no group.
    if (!bar.mTemplate || !parentRoot) return;
    auto* made = bar.mTemplate->Clone(parentRoot.Get())->Add<CardGroupBar>();
    cardGroupsList.insert(first ? cardGroupsList.begin() : cardGroupsList.end(), made);
    made->Init(std::move(cards));
}

void CardGroupManager::CreateSuitBars(const CardList& cards) {
    // Only neighbours are joined: suits A A B A give three bars, not two. For one bar per suit the
    // caller sorts first, as GroupsSort does.
    for (auto from = cards.begin(); from != cards.end();) {
        const auto to = std::find_if(from, cards.end(), [&](auto& card) { return card.mSuit != from->mSuit; });
        CreateGroupBar({from, to});
        from = to;
    }
}

void CardGroupManager::InitGroupData(const CardList& cards, Node* parent) {
    DestroyAll();
    parentRoot = parent;
    // A single card gets no bar.
    if (cards.size() > 1) CreateSuitBars(cards);
    FreshGroupResult();
}

void CardGroupManager::FollowHand(const CardList& hand) {
    const CardList held = GetGroupsListSortedData();
    if (!held.empty() && held.size() < hand.size()) {
        // One is new: it joins the card on its right, at the right end the last group.
        const auto card = std::ranges::find_if(hand, [&](auto& c) { return !Contains(held, c); });
        if (card != hand.end()) {
            // With bars AB and CD and the hand A B X C D, X joins the bar of C; the sort below
            // then moves it to the front, giving AB and XCD. A right neighbour in no bar gives -1,
            // which becomes the first bar.
            const int right = card + 1 == hand.end() ? GetGroupsCount() - 1 : GetCardGroupIndex(card[1]);
            cardGroupsList[static_cast<size_t>(std::max(0, right))]->AddMember(*card);
        }
    }
    for (auto& bar : cardGroupsList) bar->Sort(hand);
    const CardList sorted = GetGroupsListSortedData();
    // The grouping survives only if the bars, read in a row, now equal the hand. Otherwise, as
    // when two cards are new or a card has moved across groups, it is rebuilt from the suits.
    if (sorted == hand) return;
    if (sorted.size() != hand.size())
        LogError("重构");
    else
        for (auto& card : sorted)
            if (!Contains(hand, card)) LogError("错误的牌： {}", card.mRank);
    InitGroupData(hand, parentRoot.Get());
}

void CardGroupManager::AddCard(const GinVodiData& card) {
    if (GetCardGroupIndex(card) >= 0) return;
    // A finished meld isn't touched: the card then starts a bar of its own. An unfinished last
    // group takes it in.
    if (cardGroupsList.empty() || cardGroupsList.back()->IsOk())
        CreateGroupBar({card});
    else
        cardGroupsList.back()->AddMember(card);
    FreshGroupResult();
}

void CardGroupManager::RemoveCard(const GinVodiData& card) {
    const int index = GetCardGroupIndex(card);
    if (index < 0) return;
    cardGroupsList[static_cast<size_t>(index)]->RemoveMember(card);
    RemoveInvailGroups();
    FreshGroupResult();
}

void CardGroupManager::DragUpdate(const GinVodiData& card, int slot, bool isOut) {
    if (cardGroupsList.empty()) return;
    const int own = GetCardGroupIndex(card);
    int to = -1;
    // Adds up bar sizes until they pass the slot. With bars of 3 and 4 cards, slot 2 is in bar 0
    // and slot 3 in bar 1; a slot past the end falls to the last bar. When the card is out, the
    // loop doesn't run and the target stays -1.
    for (int end = 0; !isOut && to + 1 < GetGroupsCount() && end <= slot;)
        end += cardGroupsList[static_cast<size_t>(++to)]->GetGroupDataListCount();
    if (to == own) return;
    // Both indices were taken before the edit, so empty bars may go only after both are used;
    // removing one shifts those behind it.
    if (to >= 0) cardGroupsList[static_cast<size_t>(to)]->AddMember(card);
    if (own >= 0) cardGroupsList[static_cast<size_t>(own)]->RemoveMember(card);
    RemoveInvailGroups();
    FreshGroupResult();
}

void CardGroupManager::RemoveInvailGroups() {
    std::erase_if(cardGroupsList, [](auto& bar) {
        if (bar->GetGroupDataListCount()) return false;
        bar->GetNode()->Destroy();
        return true;
    });
}

void CardGroupManager::Grouping() {
    const CardList selected = Hand().GetSelectedCardDataList();
    if (selected.empty()) return;
    // The selected cards may come from several bars, so each bar is asked to give up each of them.
    for (auto& bar : cardGroupsList)
        for (auto& card : selected) bar->RemoveMember(card);
    RemoveInvailGroups();
    CreateGroupBar(selected, true);
    SetHand("grouping");
    FreshGroupResult();
}

void CardGroupManager::GroupsSort() {
    // With no bars at all this returns too, since the test holds for an empty list.
    if (!Hand().mOperCenter || std::ranges::all_of(cardGroupsList, [](auto& bar) { return bar->IsOk(); })) return;
    std::erase_if(cardGroupsList, [](auto& bar) {
        if (bar->IsOk()) return false;
        bar->GetNode()->Destroy();
        return true;
    });
    CardList loose;
    // Whatever no kept meld holds is collected again from the centre's cards, not from the bars
    // just destroyed.
    for (CardValue card : Hand().mOperCenter->OriCards())
        if (GetCardGroupIndex(GinVodiData(card)) < 0) loose.push_back(IGameData::MakeCard(card));
    std::ranges::stable_sort(loose, {}, &GinVodiData::mValueNoStack);
    CreateSuitBars(loose);
    SetHand("sort");
}

void CardGroupManager::GroupsSort_NewVer() {
    if (!Hand().mOperCenter) return;
    LogError("传入数据：{}", Hand().mOperCenter->OriCards().size());
    // The new groups are worked out before the old bars go, and replace them all, finished melds
    // included.
    const auto groups = kRules.NewRuleCombine(Hand().mOperCenter->mCards());
    DestroyAll();
    for (auto& group : groups) CreateGroupBar(group);
    LogError("传出数据：{}", GetGroupsListSortedData().size());
    SetHand("sort");
}

/// The hand lies as the groups do.
void CardGroupManager::SetHand(std::string_view action) {
    const CardList hand = GetGroupsListSortedData();
    // An unexpected count is only logged; the hand is set all the same.
    if (hand.size() != 13 && hand.size() != 14) {
        LogError("error appear {} function， count : {}", action, hand.size());
        for (auto& bar : cardGroupsList) {
            std::string line;
            for (auto& card : bar->GetCardsDataList()) line += "  " + card.ToString();
            if (action == "sort") LogError("{}", line);
        }
    }
    Hand().ClearSelectedList();
    if (Hand().mOperCenter) Hand().mOperCenter->SetCards(hand);
}

int CardGroupManager::GetCardGroupIndex(const GinVodiData& card) const {
    const auto at = std::ranges::find_if(cardGroupsList, [&](auto& bar) { return bar->IsSelfEle(card); });
    return at == cardGroupsList.end() ? -1 : static_cast<int>(at - cardGroupsList.begin());
}

CardList CardGroupManager::GetGroupsListSortedData() const {
    CardList cards;
    for (auto& bar : cardGroupsList)
        cards.insert(cards.end(), bar->GetCardsDataList().begin(), bar->GetCardsDataList().end());
    return cards;
}

std::vector<CardGroup> CardGroupManager::GetCardGroupsOrgData() const {
    std::vector<CardGroup> groups;
    // The bars are read only if the centre asks for groups; each gives one list of plain card
    // values, in bar order.
    if (!Hand().mOperCenter || !Hand().mOperCenter->mIsNeedGroup()) return groups;
    for (auto& bar : cardGroupsList) {
        CardGroup& group = groups.emplace_back();
        for (auto& card : bar->GetCardsDataList()) group.push_back(card.mValue);
    }
    return groups;
}

void CardGroupManager::DestroyAll() {
    // The list is emptied before the nodes go, so nothing that runs meanwhile finds a bar in it
    // that is being destroyed.
    for (auto& bar : std::exchange(cardGroupsList, {}))
        if (bar) bar->GetNode()->Destroy();
}

void CardGroupManager::ReleaseIns() {
    DestroyAll();
    Singleton::ReleaseIns();
}

}  // namespace cr
