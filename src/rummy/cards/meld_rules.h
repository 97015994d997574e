#pragma once
#include "rummy/cards/auto_grouping.h"

namespace cr {

/// What a few cards are when they are put together.
struct MeldKind {
    bool mIsSet = false;
    bool mIsJoker = false;  // jokers only
    bool mIsRun = false;
    bool mIsPure = false;
    CardValue mInvalidCard = -1;  // what four cards or more can give up, -1 for none

    bool isValid() const { return mIsJoker || mIsSet || mIsRun; }
};

/// The cards of one group of a hand, as they go to the server.
using CardGroup = std::vector<CardValue>;

/// From and to the groups of a message: a list of records with `cards`.
template <class Messages>
std::vector<CardGroup> ReadGroups(const Messages& messages) {
    std::vector<CardGroup> groups;
    for (const auto& message : messages) groups.emplace_back(message.cards().begin(), message.cards().end());
    return groups;
}
template <class Messages>
void WriteGroups(std::span<const CardGroup> groups, Messages* messages) {
    messages->Clear();
    for (const CardGroup& group : groups) messages->Add()->mutable_cards()->Add(group.begin(), group.end());
}

/// The card that blinks when a player's time runs short, and goes when it is up: the one that the game's rules advise,
/// else the last of the hand; a joker only when there is nothing else. advised: -1 for none, as is the answer without
/// cards.
CardValue GetCardToThrow(CardValue advised, CardSpan hand);

/// The rules of a 13-card table. A joker is a printed joker or any card of the round's wild rank; a meld may hold any
/// number of them.
class GinVodiRuleBase {
public:
    virtual ~GinVodiRuleBase() = default;

    virtual MeldKind Calc(CardSpan cards) const = 0;
    /// Builds groups for a whole hand by a search over its suits; the previous groups when that fails.
    virtual std::vector<CardList> CombineCards(CardSpan hand, const std::vector<CardList>& previous) const {
        return {};
    }
    /// Cuts the hand where neighbours stop forming a meld; cards never move.
    virtual std::vector<CardList> NewRuleCombine(CardSpan hand) const { return {}; }
    /// Lays a selection out as a meld. One that is none comes back as it was.
    virtual CardList GroupCalc(CardSpan group, bool& isInvalid) const {
        isInvalid = false;
        return {};
    }

    /// The hand in groups, found in the order in which it is held. Valid until the next call.
    const std::vector<CardGroup>& GetCardsGroups(CardSpan hand);
    /// The same groups as ranges of the hand.
    const std::vector<NGroupData>& GetGroupInfo() const { return mGroupInfo; }

private:
    NGroup mNGroup;
    std::vector<NGroupData> mGroupInfo;
    std::vector<CardGroup> mGroupsRes;
};

/// The rules in force. They judge cards by themselves, not by their place in the hand, so on a few melds they differ
/// from the grouping of the live hand: an ace with two jokers is a set here and a sequence there.
class GinJokerInfinite final : public GinVodiRuleBase {
public:
    MeldKind Calc(CardSpan cards) const override;
    std::vector<CardList> CombineCards(CardSpan hand, const std::vector<CardList>& previous) const override;
    std::vector<CardList> NewRuleCombine(CardSpan hand) const override;
    CardList GroupCalc(CardSpan group, bool& isInvalid) const override;

    /// Whether these are a set: one rank in distinct suits, and jokers.
    static bool IsSet(CardSpan cards);
};

/// Stricter rules that no table uses yet: a meld relies on one joker at most, besides those at their own place in a
/// run.
class GinVodiRules final : public GinVodiRuleBase {
public:
    MeldKind Calc(CardSpan cards) const override;
};

}  // namespace cr
