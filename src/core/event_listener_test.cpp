/*
 * Drives a pointer through taps and drags over placed nodes and compares the exact order of the
 * callbacks that follow. The fixture's recorders append the object's name and a word to one shared
 * string, and reading that string empties it, so an expectation covers what happened since the
 * last reading. The tests go from plain taps and drags, over a parent that takes the drags its
 * child ignores, to the tutorial's limits and to pages that open or close above a touched object.
 */
#include "core/event_listener.h"

#include <gtest/gtest.h>

#include "core/back_key.h"
#include "core/widget_test.h"

namespace cr {
namespace {

class ListenerTest : public WidgetTest {
protected:
    std::string heard;
    Node* Listen(const std::string& name, Vec2 at, Node* parent = nullptr) {
        Node* n = Place(name, at, {100, 100}, parent);
        auto* l = EventListener::get(n);
        auto note = [this](const char* what) {
            // Just the pointer is kept, which works because each call of note passes a literal
            // that lives as long as the program.
            return [this, what](PointerEvent&, Node* ob) { heard += ob->GetName() + " " + what + ", "; };
        };
        l->onClick = note("click");
        l->onClickDown = note("down");
        l->onClickUp = note("up");
        l->onDragBegin = note("begin");
        l->onDrag = note("drag");
        l->onDragEnd = note("end");
        return n;
    }
    std::string Take() { return std::exchange(heard, {}); }
    std::string TapAndDrag(Vec2 at) {
        Tap(at);
        Drag(at, at + Vec2(30, 0));
        return Take();
    }
};

TEST_F(ListenerTest, ATapClicksAndADragDoesNot) {
    Node* a = Listen("a", {0, 0});
    Tap({0, 0});
    EXPECT_EQ(Take(), "a down, a up, a click, ");
    Drag({0, 0}, {30, 0});
    EXPECT_EQ(Take(), "a down, a begin, a drag, a up, a end, ");
    Tap({0, 0});
    EXPECT_EQ(Take(), "a down, a up, a click, ");
    EXPECT_EQ(EventListener::get(a), EventListener::get(a));
    EXPECT_EQ(EventListener::get(nullptr), nullptr);
    // Replaces the recorder for clicks alone. Down and up are still appended, but this handler
    // assigns instead of appending, so "another" is all that remains.
    a->Get<EventListener>()->onClick = [this] { heard = "another"; };
    Tap({0, 0});
    EXPECT_EQ(Take(), "another");
}

TEST_F(ListenerTest, WhoWantsNoDragsLeavesThemToTheListAbove) {
    Node* list = Listen("list", {0, 0});
    Node* row = Place("row", {0, 0}, {50, 50}, list);
    EventListener::get(row)->onClick = [this] { heard += "row"; };
    Tap({0, 0});
    EXPECT_EQ(Take(), "row");
    Drag({0, 0}, {20, 0});
    // The press landed on the row, so the list gets the drag without a down or an up.
    EXPECT_EQ(Take(), "list begin, list drag, list end, ");
}

TEST_F(ListenerTest, TheTutorialLimitsWhoRespondsToWhat) {
    Node *a = Listen("a", {-200, 0}), *b = Listen("b", {0, 0});
    Listen("other", {200, 0});
    EventListener::SetRespondEvent({b}, {{a}}, guideEventType::click);
    // Under the click limit the drag on a counts as a second click, while b answers with clicks
    // alone, without down or up. The object in neither list stays silent.
    EXPECT_EQ(TapAndDrag({-200, 0}), "a down, a up, a click, a down, a up, a click, ");
    EXPECT_EQ(TapAndDrag({0, 0}), "b click, b click, ");
    EXPECT_EQ(TapAndDrag({200, 0}), "");
    EventListener::SetRespondEvent({b}, {{a}}, guideEventType::drag);
    // Now the tap on a yields nothing, and its drag comes without down and up.
    EXPECT_EQ(TapAndDrag({-200, 0}), "a begin, a drag, a end, ");
    EXPECT_EQ(TapAndDrag({0, 0}), "b click, b click, ");
    EXPECT_EQ(TapAndDrag({200, 0}), "");
    EventListener::SetRespondEvent({}, {}, guideEventType::none);
    Tap({200, 0});
    EXPECT_EQ(Take(), "other down, other up, other click, ");
}

TEST_F(ListenerTest, ADragCutShortByTheTutorialLeavesItsObjectClickable) {
    Listen("a", {0, 0});
    Press({0, 0});
    Move({30, 0});
    EventListener::SetRespondEvent({}, EventListener::Objects{}, guideEventType::click);
    // Adds no second "drag" to the record, since the limit set in the middle of the gesture
    // already holds.
    Move({40, 0});
    Release({40, 0});
    EXPECT_EQ(Take(), "a down, a begin, a drag, a up, a end, ");
    EventListener::SetRespondEvent({}, {}, guideEventType::none);
    Tap({0, 0});
    EXPECT_EQ(Take(), "a down, a up, a click, ");
}

TEST_F(ListenerTest, ADragOverWhichSomethingOpensEndsWithoutEffect) {
    Node *card = Listen("card", {0, 0}), *page = Place("page", {0, 0}, {400, 400});
    // Starts as true, so that the check below also fails when onDragEnd is not called at all.
    bool isLetGo = true;
    EventListener::get(card)->onDragEnd = [&](PointerEvent& e, Node*) { isLetGo = e.dragging; };
    page->SetActive(false);
    BackKey::Set(page, [] {});
    Press({0, 0});
    Move({30, 0});
    // Opening the page has to end the drag at once, with dragging false, before the finger is
    // lifted.
    page->SetActive(true);
    EXPECT_FALSE(isLetGo);
    Take();
    Release({30, 0});
    EXPECT_EQ(Take(), "");

    // A closing page takes no touch: it is meant for what lies below.
    Tap({0, 0});
    EXPECT_EQ(Take(), "");
    // Closing can begin once; the second call reports that it is already under way.
    EXPECT_TRUE(BackKey::BeginClosing(page));
    EXPECT_FALSE(BackKey::BeginClosing(page));
    Wait(.5);
    Tap({0, 0});
    EXPECT_EQ(Take(), "card down, card up, card click, ");
    // The page is still active, so once its closing has ended it takes touches again and the card
    // hears nothing.
    BackKey::EndClosing(page);
    Tap({0, 0});
    EXPECT_EQ(Take(), "");
}

}  // namespace
}  // namespace cr
