#pragma once
#include "cards/group_color.h"
#include "rummy/cards/meld_rules.h"

namespace cr {

/// One group of a hand.
class GinVodiGroup : public MeldKind {
public:
    /// Judged by the rules, wherever the cards lie.
    explicit GinVodiGroup(CardList cards);
    /// Typed by the grouping of the live hand (`eNGroupType`).
    GinVodiGroup(CardList cards, int seqType);

    /// Both judge the group anew.
    void AddCard(const GinVodiData& card);
    void RemoveCard(const GinVodiData& card);

    /// What all its cards cost.
    int GetRankNumber() const;
    const GroupColor& GetCircleColor() const;
    std::string ToString() const;

    int VodiNum() const { return static_cast<int>(mPokes.size()); }
    const GinVodiData& operator[](int i) const { return mPokes[i]; }

    CardList mPokes;

private:
    CardValue GetInvalid() const;
};

/// A 13-card hand as groups: what it costs, whether it may be declared, and which card is then given up.
class GinVodiGroups : public CardColors {
public:
    static constexpr GroupColor mCanNotCalcCol{0.6f, 0.6f, 0.6f, 1};
    /// Sequence, set, pure sequence.
    static constexpr std::array<GroupColor, 3> mCircleColors{
        {{1, 0.83137256f, 0, 1}, {0, 0.6901961f, 1, 1}, {0, 0.8627451f, 0.101960786f, 1}}};
    /// Tints that consecutive melds take in turn.
    static constexpr std::array<GroupColor, 3> mGroupColors{
        {{1, 0.9607843f, 0.654902f, 1}, {0.75686276f, 0.9607843f, 1, 1}, {0.6039216f, 1, 0.7607843f, 1}}};

    /// An empty hand. With normalGin, a declaration also asks for a meld of four and at most one stray card.
    GinVodiGroups(bool normalGin, int sucValue) : mNormalGin(normalGin), mSucValue(sucValue) {}
    /// A shown hand, as the server grouped it, every group judged as it lies. After escape (the player left the table)
    /// every card counts. A hand that is none comes back empty.
    GinVodiGroups(std::span<const CardGroup> groups, int wildJoker, bool escape);

    /// The same as a player sent it: it takes all that the live table lets players send.
    static GinVodiGroups AsSent(std::span<const CardGroup> groups, int wildJoker);
    /// A live hand, grouped in the order in which it is held.
    static GinVodiGroups AsHeld(CardSpan cards);
    /// Whether 13 cards, with the discard gone, win the round: all in melds, two of them sequences, one of those pure.
    bool CanShow() const;

    /// Each form replaces the hand; a refused one leaves it empty. CalcResult comes next.
    void SetGroupData(std::span<const CardGroup> groups, int wildJoker, bool escape);
    void SetGroupData(std::span<const CardList> groups, std::span<const int> seqTypes, bool escape);
    void SetGroupData(CardSpan hand, std::span<const NGroupData> groupInfo, bool escape);
    void CalcResult();

    int GetInvalidNum() const;
    bool CanCalcInvalidNum() const { return mHasPure && mHas2Runs && !mEscape; }
    bool CanCalcDeclare() const;
    /// The dearest card outside the melds, the first of equals; -1 for none.
    CardValue GetMaxNoGroupCard() const;
    /// What the last group of more than three cards can give up; -1 for none.
    CardValue Get4CardGroupCard() const;
    /// The discard to suggest after a pick: what would still be loose in the sorted hand. -1 for none.
    CardValue GetWillThrowCard() const;
    static int GetGroupWeight(const GinVodiGroup& group);
    /// A copy, heaviest first.
    std::vector<GinVodiGroup> GetSortGroups() const;

    const std::vector<GinVodiGroup>& GetGroups() const { return mGroups; }
    bool HasPure() const { return mHasPure; }
    bool Has2Runs() const { return mHas2Runs; }
    bool IsNormalGen() const { return mNormalGin; }
    bool IsEscape() const { return mEscape; }
    int SucValue() const { return mSucValue; }
    bool CanGin() const { return mCanGin; }
    bool CanKike() const { return mCanKike; }
    int InvalidNum() const { return mInvalidNum; }
    CardValue DeclareDiscardCard() const { return mDeclareDiscardCard; }
    int TotalCardNum() const { return mTotalCardNum; }

private:
    void Clear(bool escape);
    void Check();
    void CalcGenOrKike();
    int GetPoint(CardValue card) const;

    std::vector<GinVodiGroup> mGroups;
    bool mNormalGin = false;
    int mSucValue = 0;
    bool mEscape = false;
    bool mHasPure = false;
    bool mHas2Runs = false;
    bool mHas4Group = false;
    bool mHasValidNotGroup = false;
    bool mCanGin = false;
    bool mCanKike = false;
    int mInvalidNum = 0;
    CardValue mDeclareDiscardCard = -1;
    int mTotalCardNum = 0;
};

}  // namespace cr
