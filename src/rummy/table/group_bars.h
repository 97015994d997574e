#pragma once
#include "core/singleton.h"
#include "engine/image.h"
#include "engine/text.h"
#include "rummy/cards/meld_rules.h"

namespace cr {

/// A coloured bar under neighbouring cards of the hand: it says what they are, and follows them.
class CardGroupBar : public Component {
public:
    void Init(CardList cards);
    void AddMember(const GinVodiData& card);
    void RemoveMember(const GinVodiData& card);
    bool IsSelfEle(const GinVodiData& card) const;
    const CardList& GetCardsDataList() const { return cardsDataList; }
    int GetGroupDataListCount() const { return static_cast<int>(cardsDataList.size()); }
    bool IsOk() const { return isOk; }  ///< a meld
    /// Puts its cards into the order of the hand.
    void Sort(CardSpan hand);

    void OnUpdate() override;

private:
    void RefreshShow();

    CardList cardsDataList;
    bool isOk = false;
};

/// The label of a few cards of the hand, as wide as what is seen of them.
class GroupEffect : public Component {
public:
    CardList mPokes_;
    void OnUpdate() override;
};

/// The hand as groups, from left to right, for tables whose operator centre asks for them. Together the bars hold every
/// card of the hand in its order; only one that is held over the table is in none.
class CardGroupManager : public Singleton<CardGroupManager> {
public:
    /// A bar for each run of one suit.
    void InitGroupData(const CardList& cards, Node* parent);
    /// The hand has changed.
    void FollowHand(const CardList& hand);
    void AddCard(const GinVodiData& card);  ///< picked, at the right end
    void RemoveCard(const GinVodiData& card);
    /// A card is being dragged: it belongs to the bar over its slot, or to none while it is out of the hand.
    void DragUpdate(const GinVodiData& card, int slot, bool isOut);

    void Grouping();           ///< the selected cards become the first group
    void GroupsSort();         ///< keeps the melds, and sorts the rest by suit
    void GroupsSort_NewVer();  ///< as the rules cut the hand

    int GetCardGroupIndex(const GinVodiData& card) const;  ///< -1: in none
    int GetGroupsCount() const { return static_cast<int>(cardGroupsList.size()); }
    const std::vector<Ref<CardGroupBar>>& CardGroupList() const { return cardGroupsList; }
    CardList GetGroupsListSortedData() const;
    std::vector<CardGroup> GetCardGroupsOrgData() const;  ///< empty where no groups are asked for
    void DestroyAll();
    void ReleaseIns() override;

private:
    friend Singleton;
    CardGroupManager() = default;

    void CreateGroupBar(CardList cards, bool first = false);
    void CreateSuitBars(const CardList& cards);
    void RemoveInvailGroups();
    void SetHand(std::string_view action);

    std::vector<Ref<CardGroupBar>> cardGroupsList;
    Ref<Node> parentRoot;
};

}  // namespace cr
