/*
 * Drives the manager and the queue through real nodes, with prefabs written to a temporary folder
 * and a view class whose layer, size and behaviour follow from its name and first argument. The
 * fixture registers these views, and the tests then check sorting orders, which nodes are active,
 * and which views are still alive. Calls to Frame matter, since the queue moves on once a frame.
 * The last test compares the normal stack with a plain list of names over thousands of random
 * steps.
 */
#include <gtest/gtest.h>
#include <random>

#include "core/pop_page.h"
#include "core/top_view.h"
#include "core/ui_test.h"
#include "engine/graphic.h"

namespace cr {
namespace {

/// "full…" fills the screen, "small…" does not, "pop…" and "note…" lie in their layers.
struct TestView : UIBase {
    int shows = 0;
    std::string text;
    std::function<void()> onShow;
    bool Starts(const char* s) const { return GetNode()->GetName().starts_with(s); }
    bool IsFullScreenView() const override { return Starts("full"); }
    ViewType GetViewType() const override {
        return Starts("pop") || Starts("horse") ? ViewType::Pop : Starts("note") ? ViewType::Notice : ViewType::Normal;
    }
    void OnShow(const Args& args) override {
        // The base goes first, so that the view has its sorting order before it throws, closes
        // itself or opens another over it.
        UIBase::OnShow(args);
        ++shows;
        text = args.Text(0);
        if (text == "throw") throw std::runtime_error("a view's fault");
        if (text == "close") UIManager::Instance()->CloseView(GetNode()->GetName(), this);
        if (text == "open") UIManager::Instance()->OpenView("small1");
    }
};

// The first six are normal views, and the random test picks from them with % 6, so their place in
// the list matters.
const char* const kNames[] = {"full1", "full2", "full3", "small1", "small2", "small3", "pop", "note"};

struct Folder {
    TemporaryFolder folder;
    Folder() {
        for (const char* n : kNames) Write(n);
        Write("top_view");
        Write("horseLamp_view");
    }
    void Write(const std::string& name) {
        folder.Write("prefab/ui/" + name + ".lua", "return node{ '" + name + "', fill = true }");
    }
};

// Folder stands before UiTest among the bases, so the prefab files exist when UiTest is given
// their path, and the folder outlives it.
class Views : protected Folder, public UiTest {
protected:
    UIManager* ui;
    Views() : UiTest({.assetFolder = folder.GetPath()}), ui(UIManager::Instance()) {
        for (const char* n : kNames) UIManager::RegistView<TestView>(n);
        UIManager::RegistView<TestView>("horseLamp_view");
    }
    TestView* Open(const char* name, const Args& args = {}) { return static_cast<TestView*>(ui->OpenView(name, args)); }
};

TEST_F(Views, NormalViewsCoverAndUncoverEachOther) {
    TestView* a = Open("full1", {"first"});
    EXPECT_EQ(a->GetSortingOrder(), 30);
    EXPECT_EQ(a->GetNode()->GetParent(), ui->UiParent());
    TestView* b = Open("full2");
    // full1 is hidden and gives its step back, so 30 - 20 + 20 is 30 again. small1 hides nothing
    // and gets 50.
    EXPECT_EQ(b->GetSortingOrder(), 30);
    EXPECT_FALSE(a->GetNode()->IsActive());
    TestView* c = Open("small1");
    EXPECT_EQ(c->GetSortingOrder(), 50);
    EXPECT_TRUE(b->GetNode()->IsActive());
    Open("small1");
    EXPECT_EQ(c->shows, 1);

    // What nothing full covers any more is seen, below what stays open.
    ui->CloseView("full2");
    EXPECT_TRUE(a->GetNode()->IsActive());
    // full1 is shown anew at 30, and small1 above it is set to 50 again.
    EXPECT_LT(a->GetSortingOrder(), c->GetSortingOrder());
    ui->CloseView("small1");
    EXPECT_FALSE(c->IsAlive());
    EXPECT_TRUE(a->GetNode()->IsActive());
    EXPECT_EQ(Open("small2")->GetSortingOrder(), 50);

    // A hidden view is kept, and comes back with new arguments.
    ui->HideView("full1");
    EXPECT_TRUE(a->IsAlive() && a->isHide);
    EXPECT_EQ(Open("full1", {"again"}), a);
    EXPECT_EQ(a->text, "again");
    ui->HideView("full1");
    // Once hidden it is off the stack, but the cache still has it, so it can be closed by name.
    ui->CloseView("full1");
    EXPECT_FALSE(a->IsAlive());
}

TEST_F(Views, PopUpsAndNoticesHaveTheirOwnOrders) {
    TestView *p1 = Open("pop"), *p2 = Open("pop"), *n = Open("note");
    EXPECT_NE(p1, p2);
    EXPECT_EQ(p1->GetSortingOrder(), 10001);
    EXPECT_EQ(p2->GetSortingOrder(), 10002);
    EXPECT_EQ(n->GetSortingOrder(), 15001);
    ui->CloseView("pop");  // which one?
    EXPECT_TRUE(p1->IsAlive() && p2->IsAlive());
    ui->CloseView("pop", p1);
    ui->HideView("pop", p2);
    EXPECT_FALSE(p1->IsAlive() || p2->IsAlive());
    EXPECT_EQ(Open("pop")->GetSortingOrder(), 10001);

    UIBase* lamp = ui->GetHorseView();
    EXPECT_EQ(ui->GetHorseView(), lamp);
    EXPECT_NE(Open("horseLamp_view"), lamp);
    EXPECT_NE(ui->GetHorseView(), lamp);
}

TEST_F(Views, ThereIsOneTopView) {
    top_view* top = ui->GetTopView();
    ASSERT_TRUE(top);
    EXPECT_EQ(top->GetSortingOrder(), 20001);
    EXPECT_EQ(ui->OpenView("top_view"), top);
    Node* root = top->GetNewChildRoot("tips_msg");
    EXPECT_EQ(root->GetSize(), top->GetNode()->GetSize());
    Open("full1");

    // A log-out leaves it, and what it shows, alone.
    ui->CloseAll(false);
    SingleBase::ReleaseAll();
    EXPECT_EQ(UIManager::Instance()->GetTopView(), top);
    int tops = 0, others = 0;
    for (Node* n : ui->UiParent()->GetChildren()) ++(n->GetName() == "top_view" ? tops : others);
    EXPECT_EQ(tops, 1);
    EXPECT_EQ(others, 1);  // the room's darkening
    int released = 0;
    ui->OnTopViewRelease().Add([&] { ++released; });
    ui->CloseAll(true);
    EXPECT_EQ(released, 1);
    EXPECT_FALSE(top->IsAlive());
    EXPECT_TRUE(ui->GetTopView());
    // The action refers to the local variable released, while the manager lives on after this
    // test. Left in place, it would write to a dead variable when the next top view ends.
    ui->OnTopViewRelease().Clear();
}

TEST_F(Views, AViewOpensInTheNewSceneFromItsFirstFrame) {
    Open("full1");
    engine->ClearScene();
    MakeMainScene();
    // The old root still reads as alive in this frame. Had the pop-up been put under it, it would
    // go with it, and the reference would be null after Frame.
    Ref<UIBase> view(Open("pop"));
    Frame();
    EXPECT_TRUE(view);
}

TEST_F(Views, AnInvitationHidesEverythingForAWhile) {
    TestView *a = Open("full1"), *b = Open("full2"), *p = Open("pop");
    top_view* top = ui->GetTopView();
    ui->HideAll();
    EXPECT_FALSE(b->GetNode()->IsActive() || p->GetNode()->IsActive() || top->GetNode()->IsActive());
    ui->RecoverAllWhenCancelInvite();
    EXPECT_TRUE(b->GetNode()->IsActive() && p->GetNode()->IsActive() && top->GetNode()->IsActive());
    // full1 was already hidden under full2, so HideAll passed over it and the recovery does not
    // bring it up.
    EXPECT_FALSE(a->GetNode()->IsActive());

    // What was put away meanwhile stays away.
    ui->HideAll();
    // This still goes through ShowUncovered, so full1 comes up at once although HideAll is in
    // force.
    ui->HideView("full2");
    ui->RecoverAllWhenCancelInvite();
    EXPECT_FALSE(b->GetNode()->IsActive());
    EXPECT_TRUE(a->GetNode()->IsActive());

    ui->HideAll();
    ui->RecoverAllWhenEnterGame();
    EXPECT_FALSE(a->IsAlive() || b->IsAlive() || p->IsAlive());
    EXPECT_TRUE(top->GetNode()->IsActive());
}

TEST_F(Views, AViewMayFailOrActOnViewsWhileItIsShown) {
    LogLines lines;
    TestView* a = Open("full1", {"throw"});
    EXPECT_NE(lines.All().find("a view's fault"), std::string::npos);
    EXPECT_TRUE(a->GetNode()->IsActive());
    // full2 hid full1 before its own OnShow closed it again, so that closing has to bring full1
    // back. The caller gets null.
    EXPECT_FALSE(Open("full2", {"close"}));
    EXPECT_FALSE(Open("pop", {"close"}));
    EXPECT_TRUE(a->GetNode()->IsActive());
    EXPECT_FALSE(Open("nobody"));

    // small1 opens from inside full2's OnShow and lands over it, as full2 is on the stack by then.
    TestView* b = Open("full2", {"open"});
    EXPECT_TRUE(b->GetNode()->IsActive());
    ui->CloseView("small1");
    ui->CloseView("full2");
    EXPECT_TRUE(a->GetNode()->IsActive());
}

TEST_F(Views, QueuedViewsOpenOneAtATime) {
    auto* queue = StackUIManager::Instance();
    TestView* reward = Open("note");
    queue->AddUi("small1");
    Frame();
    EXPECT_FALSE(ui->UiParent()->Find("small1")) << "the player reads something else";
    queue->RemoveUi("small1");
    ui->CloseView("note", reward);
    std::vector<std::string> seen;
    Action made([&] { seen.push_back("made"); }), hidden([&] { seen.push_back("hidden"); });
    queue->Regist(eStackUIEvent::eCreate, "pop", made);
    queue->Regist(eStackUIEvent::eHide, "pop", hidden);
    queue->AddUi("nobody");
    queue->AddUi("pop", {"one"});
    // Same name and the same empty which as the line before, so it is not queued.
    queue->AddUi("pop", {"two"});
    queue->AddUi("small1");
    {
        LogLines lines;
        // This frame goes to nobody, which fails and leaves the queue; pop opens in the following
        // one.
        Frame();
    }
    Frame();
    auto* pop = ui->UiParent()->Find<TestView>("pop");
    ASSERT_TRUE(pop);
    EXPECT_EQ(pop->text, "one");
    Frame();
    EXPECT_FALSE(ui->UiParent()->Find("small1"));
    ui->CloseView("pop", pop);
    EXPECT_EQ(seen, (std::vector<std::string>{"made", "hidden"}));
    queue->UnRegist(eStackUIEvent::eCreate, "pop", made);
    queue->RemoveUi("pop");
    Frame();
    EXPECT_TRUE(ui->UiParent()->Find("small1"));
    TestView* other = Open("pop");
    EXPECT_EQ(seen.size(), 2u);
    ui->CloseView("small1");
    queue->AddUi("small2");
    Frame();
    EXPECT_FALSE(ui->UiParent()->Find("small2")) << "the player reads something";
    ui->CloseView("pop", other);
    Open("full1");
    Open("full2");
    // Two full-screen views count as a page. Once full2 is closed, full1 alone does not hold up
    // the queue.
    Frame();
    EXPECT_FALSE(ui->UiParent()->Find("small2")) << "the player has chosen a page";
    ui->CloseView("full2");
    Frame();
    EXPECT_TRUE(ui->UiParent()->Find("small2"));
    queue->AddUi("small2");
    queue->AddUi("pop", {"one"}, "1");
    queue->AddUi("pop", {"again"}, "1");
    queue->AddUi("pop", {"two"}, "2");
    ui->CloseView("small2");
    for (const char* text : {"one", "two", "the next lobby's"}) {
        Frame();
        auto* shown = ui->UiParent()->Find<TestView>("pop");
        ASSERT_TRUE(shown);
        EXPECT_EQ(shown->text, text);
        ui->CloseView("pop", shown);
        // The closed entry is still at the front when its twin is added, which AddUi allows
        // because its view is gone. The next Frame removes the one and opens the other.
        if (text == std::string("two")) queue->AddUi("pop", {"the next lobby's"}, "2");
    }
    queue->UnRegist(eStackUIEvent::eHide, "pop", hidden);
}

TEST_F(Views, APageOverAPageHidesIt) {
    struct Page : PopPage {};
    for (auto [name, size] : {std::pair{"list", "960, 668"}, {"person", "1080, 630"}, {"question", "720, 420"}}) {
        folder.Write(
            "prefab/ui/" + std::string(name) + ".lua",
            fmt::format("return node{{ '{}', fill = true, node{{ 'ViewNode_tr', size = {{ {} }} }} }}", name, size));
        UIManager::RegistView<Page>(name);
    }
    std::vector<Ref<PopPage>> pages;
    auto seen = [&] {
        Wait(.6);
        std::string text;
        for (auto& page : pages) {
            auto* group = page ? page->Get<OpacityGroup>() : nullptr;
            // One letter for each page opened so far, in that order: - is gone, x has faded out, o
            // is seen. After list, question and person, xoo says that list alone has faded.
            text += !page ? '-' : group && group->GetAlpha() < .5f ? 'x' : 'o';
        }
        return text;
    };
    auto open = [&](const char* name) {
        pages.emplace_back(static_cast<PopPage*>(ui->OpenView(name)));
        return seen();
    };
    EXPECT_EQ(open("list"), "o");
    EXPECT_EQ(open("question"), "oo") << "a small one shows what it asks about";
    EXPECT_EQ(open("person"), "xoo");
    pages[2]->Close();
    EXPECT_EQ(seen(), "oo-");
    EXPECT_EQ(open("person"), "xo-o");
    ui->CloseView("person", pages[3].Get());
    EXPECT_EQ(seen(), "oo--");
}

/// What a player sees after any opening, closing and hiding: the last opened view, and all below it down to the first
/// that fills the screen; later ones in front.
TEST_F(Views, RandomSequencesKeepTheRightViewsVisible) {
    std::mt19937 random(3);
    std::vector<std::string> open;
    auto full = [](const std::string& n) { return n.starts_with("full"); };
    for (int step = 0; step < 5000; ++step) {
        const std::string name = kNames[random() % 6];
        // 0 to 2 open, 3 closes and 4 hides, so about three steps in five are openings.
        const int what = static_cast<int>(random() % 5);
        if (what < 3) {
            ui->OpenView(name);
            // The list models the stack: opening moves a name to the end, while closing and hiding
            // both take it out.
            std::erase(open, name);
            open.push_back(name);
        } else {
            ui->HideOrCloseView(name, what == 3);
            std::erase(open, name);
        }
        // 10 is the base of the normal layer, so even the lowest seen view must lie above it, and
        // each further one above the one before.
        int order = 10, at = 0;
        size_t seen = open.size();
        while (seen > 0 && !full(open[--seen])) {
        }
        for (size_t i = 0; i < open.size(); ++i) {
            auto* v = ui->UiParent()->Find<TestView>(open[i]);
            ASSERT_TRUE(v);
            // Covered views are not judged: a full-screen view hides its direct neighbour alone,
            // so with full1, small1 and full2 open in that order, full1 stays active out of sight.
            if (i < seen) continue;
            ASSERT_TRUE(v->GetNode()->IsActive()) << "step " << step << ", " << open[i];
            ASSERT_GT(v->GetSortingOrder(), order) << "step " << step << ", " << open[i];
            order = v->GetSortingOrder();
            ++at;
        }
        ASSERT_LT(order, 10000);
        for (const char* n : kNames)
            if (Node* v = ui->UiParent()->Find(n); v && std::find(open.begin(), open.end(), n) == open.end()) {
                ASSERT_FALSE(v->IsActive()) << "step " << step << ", " << n;
            }
        // One step in fifty ends a frame, so views are often closed and made again under the same
        // name within a single one.
        if (step % 50 == 0) Frame();
    }
}

}  // namespace
}  // namespace cr
