/*
 * Runs a single step of a lesson, with a subclass for each kind of demand. Begin keeps the step at
 * once or waits for its trigger message; Keep then darkens the table and shows the text, and the
 * acting kinds also find their targets, limit touches to them and start a hint. End undoes this
 * once the player has acted and completes the lesson after the last step, while Clear undoes it
 * when the lesson stops. The manager's lesson number decides which table's functions are used.
 */
#include "tutorial/tutorial_item.h"

#include "contracts/common.pb.h"
#include "core/ui_manager.h"
#include "core/ui_render_util.h"
#include "engine/log.h"
#include "table/tutorial.h"
#include "tutorial/tutorial_manager.h"

namespace cr {
namespace {

// Looked up anew at each call, because the lesson's number changes. Below 0 it gives a default
// entry instead of indexing the lessons.
const LessonTable& Table() {
    const int type = Manager().mTutorialType;
    static const LessonTable kNone;
    return type < 0 ? kNone : Tutorial::sTables[GetLessons()[static_cast<size_t>(type)].game];
}

// eNone means that the step waits for no message; StopWaiting then has nothing to unregister.
eMsg TriggerOf(const GuideLocalData& step) {
    switch (static_cast<guideTriggerType>(step.trigger_type)) {
        case guideTriggerType::MessageTrigger:
            return eMsg::eRefreshTutorial;
        case guideTriggerType::LocalTrigger:
            return eMsg::eTutorialTriggerFromLocal;
        default:
            return eMsg::eNone;
    }
}

}  // namespace

// A malformed text and a card that isn't there both end in null; the malformed one logs two lines,
// the first from the parser.
Node* tutorialItem::FindCard(const std::string& text, ePlace place) {
    const auto card = TutorialFile::GetCardValue(text);
    Node* found = card ? Table().findCard(*card, place == eOpenPile) : nullptr;
    if (!found) LogError("the card is not find !!! {}", text);
    return found;
}

Node* tutorialItem::FindObject(const std::string& path) {
    Node* found = UIManager::Instance()->UiParent()->Find(path);
    if (!found) LogError("the obj is not find !!! {}", path);
    return found;
}

void tutorialItem::Begin() {
    switch (static_cast<guideTriggerType>(itemData.trigger_type)) {
        case guideTriggerType::AutoTrigger:
            return Keep();
        case guideTriggerType::ButtonTrigger:  // nothing is shown: the table goes on as without a lesson
            return EventListener::SetRespondEvent({}, {}, guideEventType::none);
        default:
            break;
    }
    Manager().Await();
    // Registered before the server is told, so that an answer which comes at once is still heard.
    MsgMgr::Instance()->Regist(TriggerOf(itemData), this);
    if (itemData.isNeedSendMsg && TriggerOf(itemData) == eMsg::eRefreshTutorial) Table().tell();
}

// Begin leaves a button step without keeping it. By mIsKept alone it could not end, and the lesson
// would stall there.
bool tutorialItem::CanEnd() const {
    return mIsKept || itemData.trigger_type == static_cast<int>(guideTriggerType::ButtonTrigger);
}

// A repeated trigger is ignored, as keeping the step twice would light and arm it twice.
bool tutorialItem::HandleMsg(int, eMsg, const Extra&) {
    if (!mIsKept) Keep();
    return false;
}

// The silence timer stops along with the waiting, so it doesn't limit how long the player takes
// over the step.
void tutorialItem::StopWaiting() {
    if (const eMsg id = TriggerOf(itemData); id != eMsg::eNone) MsgMgr::Instance()->UnRegist(id, this);
    Manager().StopAwaiting();
}

void tutorialItem::Keep() {
    // Set before anything is shown, so that a trigger arriving during the calls below finds the
    // step already kept.
    mIsKept = true;
    StopWaiting();
    if (itemData.isNeedMask) Light();
    if (noviceGuideView) noviceGuideView->ShowTips(itemData, tutorialManager::mTutorialItemAnimationTime);
}

/// The objects are looked for only now: the last cards may have come with the trigger.
void tutorialItem::Light() {
    // For this kind the highlighted cards are looked for in the open pile, for the others on the
    // table. A name that isn't found is logged and skipped, and the step goes on.
    const bool isPile = itemData.guide_type == static_cast<int>(guideType::PickCard_DiscardPile_Ry500);
    for (auto& name : itemData.highLightObjList)
        if (Node* n = itemData.isCardHighLightObj ? FindCard(name, isPile ? eOpenPile : eTable) : FindObject(name))
            operObjList.emplace_back(n);
    // Kept apart from the list, which can be empty although the darkness is on.
    mIsDark = true;
    Tell(eMsg::eUIBacking, true);
    for (auto& n : operObjList) UIRenderUtil::ChangeAll(n.Get(), UIRenderUtil::eNoControl, true);
}

// Does its work once for each Light: after the last step End calls it, and then Clear does again
// by way of the manager. Light stores only nodes it found, so an empty reference here is one whose
// node has gone since.
void tutorialItem::Unlight() {
    if (!std::exchange(mIsDark, false)) return;
    Tell(eMsg::eUIBacking, false);
    for (auto& n : std::exchange(operObjList, {}))
        if (n) UIRenderUtil::ChangeAll(n.Get(), UIRenderUtil::eNoControl, false);
}

// Runs in whatever state the step is, even before its trigger. A null card with index -1 and an
// empty group call off what the table may have been told to await.
void tutorialItem::Clear() {
    StopWaiting();
    Unlight();
    if (Table().awaitMove) Table().awaitMove(nullptr, -1);
    if (Table().awaitGroup) Table().awaitGroup({});
}

void tutorialItem::End() {
    Unlight();
    Manager().SetRespondEventTarget({}, guideEventType::none);
    Manager().NormalClickEventButton = nullptr;
    if (noviceGuideView) noviceGuideView->HideTips(itemData, tutorialManager::mTutorialItemAnimationTime);
    // Fetched from the manager because the last step is recognised by its address, and itemData is
    // a copy.
    const GuideLocalData* now = Manager().GetTutorialItemData(Manager().mCurTutorialIndex);
    if (now && Manager().IsLastTutorialItem(*now)) Manager().Complete();
    // These messages go out after the last step too, when Complete has already ended the lesson.
    // That works because itemData belongs to this step and TriggerTutorial holds a reference to
    // the step meanwhile.
    if (itemData.trigger_type == static_cast<int>(guideTriggerType::LocalTrigger)) Tell(eMsg::eTutorialTriggerToLocal);
    if (itemData.isNeedThrowMsg) TellFromScript(0, MsgByName(itemData.localMsgId));
}

// --- The kinds

namespace {

using Targets = std::vector<Ref<Node>>;

void Let(const Targets& objects, guideEventType type) {
    Manager().SetRespondEventTarget(objects, type);
}

/// What the player must do is read, found and pointed at. A step that can't do so ends the lesson.
class ActingItem : public tutorialItem {
public:
    using tutorialItem::tutorialItem;
    void Keep() override {
        tutorialItem::Keep();
        const auto item = TutorialFile::ParseItem(itemData.itemData);
        // Fail calls Clear on this very step and leaves the table, so nothing may follow it here.
        if (!noviceGuideView || !item || !Arm(*item, *noviceGuideView)) Manager().Fail("what it needs is missing");
    }
    void End() override {
        if (noviceGuideView) noviceGuideView->CheckAndCloseAllTween();
        tutorialItem::End();
    }

protected:
    // False means that something needed is missing. Each kind below decides this before it changes
    // the table's expectation or the touch filter, so a refusal leaves neither half set.
    virtual bool Arm(const GuideItemData& item, noviceGuide_view& view) = 0;
};

// Doesn't read the nested text, so that may be empty here, while an acting step would fail on it.
class tutorialNoOperatorItem : public tutorialItem {
public:
    using tutorialItem::tutorialItem;
    void Keep() override {
        tutorialItem::Keep();
        Let({}, guideEventType::none);
    }
};

class tutorialNormalClickItem : public ActingItem {
public:
    using ActingItem::ActingItem;

protected:
    bool Arm(const GuideItemData& item, noviceGuide_view& view) override {
        return Press(FindObject(item.btnAbsPath), item, view);
    }
    // A missing or inactive target is refused, since the player could not press it. Recording the
    // button makes the room's isClickDue hook answer true until End clears it.
    static bool Press(Node* target, const GuideItemData& item, noviceGuide_view& view) {
        if (!target || !target->IsActive()) return false;
        Let({target}, guideEventType::click);
        Manager().NormalClickEventButton = target;
        view.NormalClickAnimationBegin(target, item.isFinger, {item.offest_x, item.offest_y});
        return true;
    }
};

class tutorialPickCard_DiscardPileItem_Ry500 : public tutorialNormalClickItem {
    using tutorialNormalClickItem::tutorialNormalClickItem;
    bool Arm(const GuideItemData& item, noviceGuide_view& view) override {
        return Press(FindCard(item.cardId, eOpenPile), item, view);
    }
};

class tutorialPickCard_DiscardPileItem : public ActingItem {
    using ActingItem::ActingItem;
    // The card must be found although the hint is given only the pile.
    bool Arm(const GuideItemData& item, noviceGuide_view& view) override {
        Node *card = FindCard(item.cardId), *pile = FindObject(noviceGuide_view::kPile);
        if (!card || !pile) return false;
        Let({card, pile->Find("throwTouch_tr")}, guideEventType::click);  // which lies over the cards
        view.PickCardAnimationBegin(pile);
        return true;
    }
};

class tutorialPickCard_NormalPile : public ActingItem {
    using ActingItem::ActingItem;
    // Unlike Press, this leaves NormalClickEventButton unset, so isClickDue stays false during the
    // step.
    bool Arm(const GuideItemData& item, noviceGuide_view& view) override {
        Node* pile = FindObject(item.btnAbsPath);
        if (!pile || !pile->IsActive()) return false;
        Let({pile}, guideEventType::click);
        view.PickCardAnimationBegin(pile);
        return true;
    }
};

class tutorialMoveCardItem : public ActingItem {
    using ActingItem::ActingItem;
    bool Arm(const GuideItemData& item, noviceGuide_view& view) override {
        Node *card = FindCard(item.cardId), *to = FindCard(item._desCardId);
        if (!card || !to || !Table().awaitMove) return false;
        // The table is told the card and the index; the second card only shows the hint where to
        // go.
        Table().awaitMove(card, item.targetIndex);
        Let({card}, guideEventType::drag);
        view.MoveCardAnimationBegin(card, to);
        return true;
    }
};

class tutorialGroupCardsItem : public ActingItem {
    using ActingItem::ActingItem;
    bool Arm(const GuideItemData& item, noviceGuide_view& view) override {
        Targets cards;
        for (auto& text : item.cardsList) {
            Node* card = FindCard(text);
            if (!card) return false;
            cards.emplace_back(card);
        }
        // An empty list is refused, because to the table it means that no group is awaited.
        // Returning from the loop at the first missing card likewise keeps a partial group from
        // being asked for.
        if (cards.empty() || !Table().awaitGroup) return false;
        Table().awaitGroup(cards);
        Let(cards, guideEventType::click);
        view.GroupCardAnimationBegin(cards);
        return true;
    }
};
using tutorialGroupCardsItem_Ry500 = tutorialGroupCardsItem;  // the hands differ, and each table knows its own
using tutorialGroupCardsItem_MalayRy = tutorialGroupCardsItem;

class tutorialVodiCardItem : public ActingItem {
    using ActingItem::ActingItem;
    // Gives the table no destination to await, unlike the move step; it only limits dragging to
    // this card.
    bool Arm(const GuideItemData& item, noviceGuide_view& view) override {
        Node* card = FindCard(item.cardId);
        if (!card) return false;
        Let({card}, guideEventType::drag);
        view.VodiCardAnimationBegin(card);
        return true;
    }
};

// Gives the differing constructors one signature, so that their pointers fit in one array.
template <class Item>
std::shared_ptr<tutorialItem> MakeItem(const GuideLocalData& step, noviceGuide_view* view) {
    return std::make_shared<Item>(step, view);
}

}  // namespace

std::shared_ptr<tutorialItem> tutorialItem::Make(const GuideLocalData& step, noviceGuide_view* view) {
    // The file's guide_type is the index, so the order must be that of the guideType enum: 4,
    // MoveCard, makes a tutorialMoveCardItem. A new kind needs its entry at the same position in
    // both.
    constexpr decltype(&MakeItem<tutorialItem>) kMakers[] = {
        MakeItem<tutorialNoOperatorItem>,
        MakeItem<tutorialNormalClickItem>,
        MakeItem<tutorialPickCard_DiscardPileItem>,
        MakeItem<tutorialPickCard_NormalPile>,
        MakeItem<tutorialMoveCardItem>,
        MakeItem<tutorialGroupCardsItem>,
        MakeItem<tutorialVodiCardItem>,
        MakeItem<tutorialPickCard_DiscardPileItem_Ry500>,
        MakeItem<tutorialGroupCardsItem_Ry500>,
        MakeItem<tutorialGroupCardsItem_MalayRy>,
    };
    const int kind = step.guide_type;
    // With ten makers, -1 and 10 give null, on which the manager ends the lesson.
    return kind >= 0 && kind < static_cast<int>(std::size(kMakers)) ? kMakers[kind](step, view) : nullptr;
}

}  // namespace cr
