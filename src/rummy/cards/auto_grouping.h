#pragma once
#include "cards/card_value.h"

namespace cr {

/// What a stretch of a hand is; 0 is no meld.
struct eNGroupType {
    enum : int {
        ePureRun = 2,    // a sequence in which no joker stands for another card
        ePureJoker = 4,  // printed jokers only
        ePureSame = 8,   // one card from several decks
        eRun = 16,       // a sequence in which jokers stand for missing cards
        eSet = 32,
        ePureStay = 64,  // the sequence that a trial was built around
        pureCheck = 15,
    };
    static constexpr bool isPure(int type) { return type & pureCheck; }
    static constexpr bool isRun(int type) { return type & (pureCheck | eRun); }
    static constexpr bool isSet(int type) { return type & eSet; }
    static constexpr bool isSth(int type, int flag) { return type & flag; }
    static constexpr int setSth(int type, int flag) { return type | flag | (flag < eRun ? eRun : 0); }
    static constexpr int rmSth(int type, int flag) { return type & ~flag; }
};

/// The cards from lIdx to rIdx, both included.
struct NGroupData {
    int mSeqType = 0;
    int lIdx = 0;
    int rIdx = 0;

    int Count() const { return rIdx - lIdx + 1; }
    friend bool operator==(const NGroupData&, const NGroupData&) = default;
};

/// Cuts a row of cards into melds and what lies between them, leaving as few cards over as it can. Cards never move.
/// Every pure sequence of the row is tried as the anchor of one trial, which fills the rest from left to right; a new
/// meld may borrow cards from its neighbours. A refused row gives no ranges.
class NGroup {
public:
    /// The grouping that the game goes by: long pure sequences come out as two melds, and a whole hand that lies ready
    /// to be declared is cut so that it can be.
    void NewSrategyWithSplit(CardSpan row, std::vector<NGroupData>& result);
    void NewStrategy(CardSpan row, std::vector<NGroupData>& result);
    /// NewStrategy one trial a frame: call it with the same row until it answers true.
    bool FramecalNewStrategy(CardSpan row, std::vector<NGroupData>& result);
    /// One pass from left to right, without anchors or borrowing.
    void PreStrategy(CardSpan row, std::vector<NGroupData>& result);

    /// What these cards are as they lie (`eNGroupType`), 0 for no meld.
    static int GetSeqType(CardSpan cards);
    static void SplitGroup(const NGroupData& group, std::vector<NGroupData>& result);

private:
    template <class T, int N>
    struct Few {
        std::array<T, N> items{};
        int count = 0;
        void Add(const T& item) { items[count++] = item; }
    };
    using Candidates = Few<NGroupData, 5>;

    struct Trial {
        Few<NGroupData, kMaxGinHand + 1> melds;
        std::array<int, kMaxGinHand> cover{};  // index of the meld that holds a position, or -1
        int noGroupCount = 0;

        void Place(const NGroupData& meld);
    };

    bool Read(CardSpan row);
    void FindPure();
    NGroupData PureGreedy(int p) const;
    Candidates SeqGreedy(int p, int min) const;
    void BorrowSeq(Trial& trial, const NGroupData* anchor) const;
    void SeqTypeChange(NGroupData& meld, int l, int r) const;
    void BuildSeqTypes(std::vector<NGroupData>& result) const;
    bool CanDeclare(const std::vector<NGroupData>& groups) const;
    bool CutForDeclare(std::vector<NGroupData>& result) const;

    template <class Fits>
    static NGroupData Extend(int type, int p, int min, int max, Fits fits);
    NGroupData JokerPure(int p, int min) const;
    NGroupData SamePure(int p, int min) const;
    NGroupData RunCheck(int p, int rank, int step, int min, int max, bool jokersStandIn) const;
    NGroupData SetCheck(int p, int min) const;
    int MeldType(int l, int r) const;
    int SequenceType(int l, int r) const;
    int RunType(int l, int r) const;
    int NormalCount(int l, int r) const;
    bool IsPrinted(int p) const { return GinVodiUtil::GetSuit(mCards[p]) == GinVodiData::Joker; }

    int mCount = 0;
    std::array<CardValue, kMaxGinHand> mCards{};  // without deck copy
    std::array<bool, kMaxGinHand> mIsJoker{};
    Few<NGroupData, kMaxGinHand> mAnchors;
    Trial mBest;
    int mNext = -1;  // the next trial of a search that runs over frames
    std::vector<NGroupData> mGroupTmp;
};

}  // namespace cr
