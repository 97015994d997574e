#pragma once
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "engine/input.h"
#include "rummy/table/game_data.h"
#include "table/card_widget.h"
#include "table/tutorial.h"

namespace cr {

class CardOperatorManager;

/// Where a card that is held over the table lies.
struct IDiscardRange {
    virtual ~IDiscardRange() = default;
    virtual void SetPos(Node* card) = 0;
    virtual bool isInThrowRange(const Node* card) const = 0;  ///< over the pile
};

/// A card of the hand, on the card's own node: it moves to its slot by itself, and takes taps and drags.
class CardOperator : public Component,
                     public IPointerClick,
                     public IDragBegin,
                     public IDrag,
                     public IDragEnd,
                     public IListensAtTimes {
public:
    CardOperator() = default;
    CardOperator(const CardOperator&) = delete;  // a copy of the card is only looked at

    Vec2 curScaleFactor{1};
    Vec3 targetPosition{0};  ///< in the space of the hand

    void DiscardCard();
    CardValue GetValue() const;
    int NowIndex() const { return nowIndex; }  ///< the slot that it would drop into

    void OnCreate() override;
    bool ListensTo(ePointer) const override;
    void OnPointerClick(PointerEvent& e) override;
    void OnDragBegin(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnDragEnd(PointerEvent& e) override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    friend CardOperatorManager;
    void CalcNowIndex();

    bool mHears = true, mMoves = true;
    int orgIndex = 0;  ///< where its drag began
    int nowIndex = 0;
    double _oldClickTime = 0;
};

/// The own cards, fanned on a large circle below the table. A tap selects, a drag moves a card within the hand or, held
/// over the table, discards it; so does a double tap. What is allowed is the operator centre's business.
class CardOperatorManager : public Singleton<CardOperatorManager>, public IMsg {
public:
    static constexpr float Radius = 3000;                       ///< of the circle, in design pixels
    static constexpr float kSpread = .3207f, kFirst = 1.7311f;  ///< angles of the fan and of its first card
    static constexpr float kUnselected = 1, kBesideGap = 1.1f, kSelected = 1.2f;

    ICardOperator* mOperCenter = nullptr;

    void InitCardsData(const std::vector<Ref<Node>>& cards, std::unique_ptr<IDiscardRange> range);
    /// The hand has changed: these are its cards now, and so many more will come to the right of them. Ends a drag.
    void RefreshCardList(const std::vector<Ref<Node>>& cards, size_t coming = 0);
    void AddCard(Node* card);
    void Remove(Node* card);
    struct Slot {
        Vec3 place;
        Quat turn;
    };
    static Slot GetOrgPosAndRot(int index, int count);
    static Quat GetTurn(Vec3 place);  ///< upright on the circle

    CardList GetSelectedCardDataList() const;  ///< in the order of their selection
    void ClearSelectedList();
    int GetSelectedCardsCount() const { return static_cast<int>(selectedCardsList.size()); }
    void DiscardCardFromHandCards();  ///< the selected card, when it is the only one
    void MaskAllCardsAction();        ///< the hand is only looked at from now on
    void CloseAllCardsTimer();        ///< and stays where it is
    void ClearAll();
    const std::vector<Ref<CardOperator>>& CardsList() const { return cardsList; }
    CardOperator* GetChooseCard() const { return curChooseCard.Get(); }

    // What a lesson waits for: this card at that place of the hand, or just these cards selected. Until then no drag
    // discards.
    void SetGuideMoveEvent(Node* card, int index);  ///< none: no longer
    void SetGuideGroupEvent(const std::vector<Ref<Node>>& cards);
    Node* GetGuideMoveEventCard() const { return tutorialHandleCard.Get(); }
    int GetGuideMoveEventTargetIndex() const { return tutorialTargetPosIndex; }
    const std::vector<Ref<Node>>& GetTutorialGroupCardsList() const { return tutorialGroupCardsList.Get(); }
    bool IsCanBeDiscard() const { return !tutorialHandleCard && tutorialGroupCardsList.Get().empty(); }

    void Init() override;
    void ReleaseIns() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    friend Singleton;
    friend CardOperator;
    CardOperatorManager() = default;

    CardOperator* Take(Node* card, int index, int count);
    bool MayDiscard(const CardOperator& card, int handSize) const;
    void UpdateTargetCard(bool isOut);
    void UpdateCardScaleWhenDrag(bool isOut);
    void UpdateCardEnd();
    void ResetCardPositon();
    void UpdateScaleWhenClick(CardOperator* card);
    void ResetCardScale();
    void RefreshBars();
    void CheckGuideGroup(Node* tapped);

    std::vector<Ref<CardOperator>> cardsList, selectedCardsList;
    Ref<CardOperator> curChooseCard;  ///< being dragged, and not in the list
    size_t mComing = 0;               ///< cards that the fan has room for already
    std::unique_ptr<IDiscardRange> discardSource;
    Ref<Node> tutorialHandleCard;
    int tutorialTargetPosIndex = -1;
    GuidedGroup tutorialGroupCardsList;
};

inline CardOperatorManager& Hand() {
    return *CardOperatorManager::Instance();
}

}  // namespace cr
