#pragma once
#include <vector>

#include "engine/routine.h"
#include "engine/text.h"
#include "rummy/cards/gin_strategy.h"
#include "table/card_widget.h"

namespace cr {

/// The template's.
struct OfflineNodes {
    Ref<Node> playing, deck, gin, knock;                               ///< while the round lasts
    Ref<Node> pile, hand, circle, sorting;                             ///< circle: on which the own hand is fanned
    Ref<Node> bySet, bySequence, byBoth, play;                         ///< buttons
    Ref<Node> names, ownMelds, ownRest, otherMelds, otherRest, other;  ///< other: where the other player sits
    Ref<Node> again;
    Ref<Text> turn;
    static OfflineNodes Of(Node* root);
};

/// The card's one widget, tinted by its meld. A new one appears where the start is.
GinVodiMono* ShowCard(const VodiData& card, Node* parent, const Node* start = nullptr);
/// Flies it to a place of its own there.
void LayCard(const VodiData& card, Node* parent, float x, float seconds, const Node* start = nullptr);
void HideCard(CardValue card);

/// The own cards in a row. Selecting, moving and throwing them is the business of the hand that all tables share.
class PosWarp {
public:
    explicit PosWarp(Node* root);
    void FreshCard(const VodiList& cards);
    void PlayCard();  ///< the selected one

private:
    const OfflineNodes mNodes;
};

/// Where cards of one side lie in a row, centred on 0: the left edge of the first, and the step within a meld.
struct CardRow {
    float origin, step;
    /// All lengths in design pixels; inner: how many cards follow another one of their meld.
    static CardRow GetOriX(float length, int inner, int groups);
    static CardRow GetMeldOri(int inner, int groups) { return GetOriX(610, inner, groups); }
    static CardRow GetDeadWoodOri(int inner) { return GetOriX(440, inner, 1); }
    static constexpr float kCard = 100, kOverlap = 6;
};

/// A side of the settlement.
struct LayVodi {
    VodiList mCards;
    std::vector<VodiInnerData> mInner;
    VodiList mConnectVodi, mNoConnectVodi;

    explicit LayVodi(const std::vector<int>& list);
    void Split();
};

/// A table on a page, from its first to its last card.
class OfflineTable : public Component {
public:
    static void Make(Node* page);
    void OnCreate() override;
    void OnDestroy() override;

private:
    void Again();
};

}  // namespace cr
