#include "rummy/cards/meld_rules.h"

namespace cr {
namespace {

/// Neighbours with one tag are one group. Three passes set the tags: identical triples, sequences, sets. Ranks and
/// suits are working ones: a joker has 0 until it stands for a card.
class Regrouping {
public:
    explicit Regrouping(CardSpan hand) : mHand(hand), n(static_cast<int>(hand.size())) {}

    std::vector<CardList> Run() {
        int first = 0;  // the first card that is no joker
        while (first < n && mHand[first].IsJoker()) ++first;
        if (n == 1 || first == n) return {CardList(mHand.begin(), mHand.end())};

        for (int i = 0; i < n; ++i)
            if (!mHand[i].IsJoker()) {
                rank[i] = mHand[i].mRank;
                suit[i] = mHand[i].mSuit;
            }
        if (first == 0)
            tag[0] = -1;
        else
            tag[first] = 1;

        TagTriples();
        for (int p = first; p < n - 1; ++p) {
            TagPair(p);
            if (p + 1 == n - 1) JoinJokersBefore(p);
        }
        TagSets();

        std::vector<CardList> groups;
        for (int i = 0; i < n; ++i) {
            if (i == 0 || tag[i] != tag[i - 1]) groups.emplace_back();
            groups.back().push_back(mHand[i]);
        }
        return groups;
    }

private:
    bool IsOneSuit(int a, int b) const { return suit[a] == suit[b]; }

    void Take(int i, int newRank, int newSuit, int newTag) {
        rank[i] = newRank;
        suit[i] = newSuit;
        tag[i] = newTag;
    }

    void TagTriples() {
        for (int i = 0; i < n - 2; ++i) {
            if (!rank[i] || rank[i] != rank[i + 1] || rank[i] != rank[i + 2]) continue;
            if (!IsOneSuit(i, i + 1) || !IsOneSuit(i, i + 2)) continue;
            for (int k = i; k < i + 3; ++k) rank[k] = tag[k] = 100 + i;
            i += 2;
        }
    }

    void TagPair(int p) {
        const int q = p + 1;
        const bool hasKingBefore = p >= 1 && rank[p - 1] == 13 && IsOneSuit(p - 1, p);
        if (rank[q] - rank[p] == 1 && IsOneSuit(p, q)) {
            if (hasKingBefore && rank[p] == 1)
                ++tagNum;  // no sequence goes on past the ace
            else
                tag[p] = tag[q] = tagNum;
        } else if (rank[q] == 1 && rank[p] == 13 && IsOneSuit(p, q)) {
            if (p >= 1 && (rank[p - 1] == 0 || (rank[p - 1] == 12 && IsOneSuit(p - 1, p)))) {
                tag[p] = tag[q] = tagNum;
                JoinJokersBefore(p);
            } else {
                ++tagNum;
            }
        } else if (rank[q] != 0) {
            JoinJokersBefore(p);
            ++tagNum;
            if (tag[q] <= 99) tag[q] = tagNum;
        } else {
            TagJoker(p, q);
        }
    }

    /// The joker q behind the card p.
    void TagJoker(int p, int q) {
        const int r = p + 2;
        if (p >= 1 && IsOneSuit(p - 1, p)) {
            if (rank[p - 1] == 12 && rank[p] == 13) return Take(q, 1, suit[p], tagNum);
            if (rank[p - 1] == 13 && rank[p] == 1) {
                JoinJokersBefore(p);
                ++tagNum;
                return;
            }
            if (rank[p] - rank[p - 1] == 1) return Take(q, rank[p] + 1, suit[p], tag[p]);
        }
        if (r < n && rank[r] == 0 && rank[p] != 13) {
            if (p == 0) tag[0] = tagNum;
            Take(q, rank[p] + 1, suit[p], tagNum);
            Take(r, rank[p] + 2, suit[p], tagNum);
        } else if (r < n && IsOneSuit(p, r) && (rank[r] == rank[p] + 2 || rank[r] == rank[p] - 11)) {
            if (p == 0) tag[0] = tagNum;
            Take(q, rank[p] + 1, suit[p], tagNum);
        } else if (p >= 1 && rank[p - 1] == 0 && rank[p] != 1) {
            Take(q, rank[p] + 1, suit[p], tagNum);
            Take(p - 1, rank[p] - 1, suit[p], tagNum);
        } else {
            ++tagNum;
        }
    }

    /// Jokers in front of the sequence that holds p join it as lower cards.
    void JoinJokersBefore(int p) {
        int k = p - 1;
        while (k >= 0 && tag[k] == tag[p]) --k;
        for (; k >= 0 && rank[k] == 0 && tag[k + 1] <= 99; --k) {
            if (rank[k + 1] <= 1) return Take(k, 0, 0, 0);
            Take(k, rank[k + 1] - 1, suit[k + 1], tag[k + 1]);
        }
    }

    void TagSets() {
        int lastTag = -2;  // of the card last taken into any window
        for (int begin = 0; begin < n - 1; ++begin)
            for (int last = n - 1; last >= begin + 2; --last) {
                if (!IsSetWindow(begin, last, lastTag)) continue;
                std::fill(tag + begin, tag + last + 1, tag[last - 1]);
                begin = last;
                break;
            }
    }

    /// A window must not cut a piece off a meld of the earlier passes.
    bool IsSetWindow(int begin, int last, int& lastTag) const {
        for (int i = begin; i <= last; ++i) {
            const int t = tag[i];
            if (t == lastTag && i >= 2 && tag[i - 2] == t) return false;
            if (i == last) {
                if (i + 2 < n && tag[i + 2] == t && t != 0) return false;
                if (tag[i - 2] == t) return false;
                if (i + 1 < n && tag[i - 1] == t && tag[i + 1] == t) return false;
            }
            lastTag = t;
        }
        return GinJokerInfinite::IsSet(mHand.subspan(begin, last - begin + 1));
    }

    const CardSpan mHand;
    const int n;
    int rank[kMaxGinHand] = {};
    int suit[kMaxGinHand] = {};
    int tag[kMaxGinHand] = {};
    int tagNum = 1;
};

}  // namespace

std::vector<CardList> GinJokerInfinite::NewRuleCombine(CardSpan hand) const {
    if (hand.empty()) return {};
    // A refused hand stays as it is held: no card may get lost.
    if (!IsGinHand(hand)) return {CardList(hand.begin(), hand.end())};
    return Regrouping(hand).Run();
}

}  // namespace cr
