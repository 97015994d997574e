#include "core/button_warp.h"

#include <gtest/gtest.h>

#include "core/game_common_btn.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/ui_render_util.h"
#include "core/widget_test.h"

namespace cr {
namespace {

class ButtonTest : public WidgetTest {
protected:
    ~ButtonTest() override {
        TipsMessage::ClearTips();
        UIManager::Instance()->CloseAll(true);
    }
};

TEST_F(ButtonTest, ADisabledButtonIsGreyAndSaysWhy) {
    Node* n = Place("buy", {0, 0});
    int clicks = 0;
    ButtonWarp* button = ButtonWarp::Get(n, -1)->SetClickFunc([&] { ++clicks; });
    Tap({0, 0});
    EXPECT_EQ(clicks, 1);
    button->SetBtnState(ButtonWarp::eDisable);
    EXPECT_TRUE(n->Get<Image>()->IsGrey());
    Tap({0, 0});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(ButtonWarp::Get(n, 2), button);
    EXPECT_EQ(button->mState(), ButtonWarp::eDisable);
    button->SetBtnState(ButtonWarp::eNormal);
    EXPECT_FALSE(n->Get<Image>()->IsGrey());

    // A list row copied from one whose button is disabled.
    button->SetBtnState(ButtonWarp::eDisable);
    Node* copy = n->Clone(canvas);
    button->SetBtnState(ButtonWarp::eNormal);
    ButtonWarp::Get(copy, -1)->SetBtnState(ButtonWarp::eNormal);
    EXPECT_FALSE(copy->Get<Image>()->IsGrey());
    copy->Destroy();

    std::string states;
    button->SetStateEffect([&](ButtonWarp::eBtnState s) { states += std::to_string(s); });
    button->SetBtnState(ButtonWarp::eDisable);
    button->SetBtnState(ButtonWarp::eDisable);
    button->SetBtnState(ButtonWarp::eNormal);
    EXPECT_EQ(states, "10");
    EXPECT_FALSE(n->Get<Image>()->IsGrey());

    LogLines lines;
    ButtonWarp::Get(nullptr, 2)->SetClickFunc([] {});
    EXPECT_EQ(lines.Count(), 1u);
}

TEST_F(ButtonTest, AtRestAllButtonsLookAlike) {
    struct Look {
        std::string ground;
        Color words;
        bool operator==(const Look&) const = default;
    };
    struct Case {
        const char *ground, *resting;
        Color words;
    };
    for (const Case& c : {Case{"button_gold", "button_grey", Color::Hex(0x43260f)},
                          {"button_wood", "button_grey", Color::Hex(0xfff6e2)},
                          {"round_gold", "round_grey", Color::Hex(0x43260f)}}) {
        Node* n = Place(c.ground, {0, 0});
        n->Get<Image>()->SetSprite("ui_atlas/common/" + std::string(c.ground));
        auto* words = Node::CreateRect("words", n)->Add<Text>();
        words->SetColor(c.words);
        auto look = [](Node* button) {
            return Look{button->Get<Image>()->GetSprite()->name, button->GetChild(0)->Get<Text>()->GetColor()};
        };
        const Look awake = look(n);
        auto* button = ButtonWarp::Get(n, -1);
        button->SetBtnState(ButtonWarp::eDisable);
        UIRenderUtil::GrayAll(canvas, true);  // with all around it
        UIRenderUtil::GrayAll(canvas, false);
        EXPECT_EQ(look(n).ground, "ui_atlas/common/" + std::string(c.resting));
        EXPECT_EQ(look(n).words, Color::Hex(0xfff6e2).WithAlpha(.75f));
        Node* copy = n->Clone(canvas);
        for (Node* each : {n, copy}) {
            ButtonWarp::Get(each, -1)->SetBtnState(ButtonWarp::eNormal);
            EXPECT_EQ(look(each), awake) << c.ground;
        }
    }
}

TEST_F(ButtonTest, ASwitchSlidesAndReportsItsClicks) {
    Node* n = Place("sound", {0, 0}, {92, 48});
    Node* knob = Place("dropdown_purple", {0, 0}, {30, 30}, n);
    bool on = true;
    std::string log;
    RoomHooks::Get().lobby.countClick = [&](int type) { log += std::to_string(type); };
    n->Add<SwitchBtn>()->Init([&] { return on; }, [&](bool v) { on = v; }, 17, -1);
    EXPECT_EQ(knob->GetLocalPosition().x, 24);
    Tap({0, -40});  // a thumb's way of hitting it
    EXPECT_FALSE(on);
    EXPECT_GT(knob->GetLocalPosition().x, -25);
    Tap({0, 0});  // in the middle of its way
    Tap({0, 0});
    Wait(.3);
    EXPECT_FALSE(on);
    EXPECT_EQ(knob->GetLocalPosition().x, -25);
    EXPECT_EQ(log, "171717");
    RoomHooks::Get().lobby.countClick = {};
}

TEST_F(ButtonTest, ALabelCountsDownUntilItsButtonCanBeUsed) {
    Node* button = Place("change", {0, 0});
    Node* label = Node::CreateRect("label", button);
    auto* text = label->Add<Text>();
    LogLines lines;
    auto* count = label->Add<BtnShowCountDown>();
    Frame();
    EXPECT_EQ(lines.All(), "BtnShowClock没有初始化\n");
    now = 100;
    double used = 98;
    count->Init([&] { return used; }, button, 4.4f, "wait {0} s", "Change");
    EXPECT_EQ(text->GetText(), "wait 2 s");
    EXPECT_TRUE(button->Get<Image>()->IsGrey());
    Wait(2.1);
    EXPECT_EQ(text->GetText(), "wait 0 s");
    EXPECT_TRUE(button->Get<Image>()->IsGrey());
    Wait(1);
    EXPECT_EQ(text->GetText(), "Change");
    EXPECT_FALSE(button->Get<Image>()->IsGrey());
    used = now;
    label->SetActive(false);
    Wait(1.5);
    EXPECT_EQ(text->GetText(), "Change");
    label->SetActive(true);
    EXPECT_EQ(text->GetText(), "wait 2 s");

    // Disabled meanwhile, and enabled while another count runs.
    auto* warp = ButtonWarp::Get(button, 2);
    warp->SetBtnState(ButtonWarp::eDisable);
    Wait(4);
    EXPECT_EQ(text->GetText(), "Change");
    EXPECT_TRUE(button->Get<Image>()->IsGrey());
    used = now;
    Wait(1);
    warp->SetBtnState(ButtonWarp::eNormal);
    EXPECT_TRUE(button->Get<Image>()->IsGrey());
    Wait(5);
    EXPECT_FALSE(button->Get<Image>()->IsGrey());
}

// --- The tables' bar

class BarTest : public ButtonTest {
protected:
    Node* root;
    std::string calls;

    BarTest() {
        root = Node::CreateRect("bar", canvas, kDesignSize);
        Node* buttons = Node::CreateRect("btnsParent", root, kDesignSize);
        Node* layer = Place("TopEv_tr", {0, 0}, kDesignSize, buttons);
        layer->Get<Image>()->SetTakesTouches(false);
        Node* corner = Node::CreateRect("rightTopNode", buttons);
        Place("btnMenu_tr", {-300, 0}, {100, 100}, corner);
        Node* reward = Node::CreateRect("btnOnlineReward", corner);
        Place("btnOnlineReward_tr", {-150, 0}, {100, 100}, reward);
        Node* schedule = Node::CreateRect("Ol_rewards_schedule_txt", reward->GetChild(0));
        schedule->Add<Text>();
        Place("btnHelp_tr", {0, 0}, {100, 100}, buttons);
        Place("btnEmoji_tr", {150, 0}, {100, 100}, buttons);
        Place("btnChat_tr", {300, 0}, {100, 100}, buttons);
        for (auto name : {"Down_tr", "Ol_rewards_win_tr"}) {
            Place(name, {0, 200}, {400, 100}, root)->SetActive(false);
        }
        Place("BtnStore_tr", {0, 0}, {100, 100}, root->Find("Down_tr"));

        auto& rewards = RoomHooks::Get().onlineRewards;
        rewards.getSchedule = [] { return "2/5"; };
        rewards.getCount = [this] { return collected; };
        rewards.show = [this](Node*, bool show) { calls += show ? "reward " : "no reward "; };
        RoomHooks::Get().shop.openAtTable = [this](auto) { calls += "store "; };
    }
    ~BarTest() override { RoomHooks::Get() = {}; }
    int collected = 0;
    bool IsOpen(const char* panel) { return root->Find(panel)->IsActive(); }
};

TEST_F(BarTest, OnePanelIsOpenAtATimeAndAnyTouchClosesIt) {
    LogLines lines;
    GameCommonBtn bar(root, {}, [this] { calls += "help "; });
    for (int i = 0; i < 2; ++i) Tap({-300, 0});
    EXPECT_TRUE(IsOpen("Down_tr")) << "a double click opens";
    auto tap = [this](Vec2 at) {
        Wait(.5);
        Tap(at);
    };
    tap({-300, 0});
    EXPECT_FALSE(IsOpen("Down_tr"));
    tap({-300, 0});
    tap({-150, 0});
    EXPECT_FALSE(IsOpen("Down_tr"));
    EXPECT_TRUE(IsOpen("Ol_rewards_win_tr"));
    tap({0, -200});  // beside everything
    EXPECT_FALSE(IsOpen("Ol_rewards_win_tr"));
    tap({-300, 0});
    tap({0, 200});
    EXPECT_FALSE(IsOpen("Down_tr"));
    EXPECT_EQ(std::exchange(calls, {}), "reward no reward store no reward ");
    tap({-300, 0});
    tap({0, 0});
    EXPECT_FALSE(IsOpen("Down_tr"));
    RoomHooks::Get().lobby.countClick = [this](int type) { calls += std::to_string(type); };
    tap({150, 0});
    EXPECT_EQ(calls, "help no reward 15") << "faces are counted";
    RoomHooks::Get().lobby.countClick = {};
}

TEST_F(BarTest, TheTouchThatClosesAPanelGoesOnToWhatLiesBelow) {
    Node* card = Place("card", {0, -200});
    card->SetAsFirst();
    int clicks = 0;
    EventListener::get(card)->onClick = [&] { ++clicks; };
    GameCommonBtn bar(root, {}, {});
    Tap({-300, 0});
    Tap({0, -200});
    EXPECT_FALSE(IsOpen("Down_tr"));
    EXPECT_EQ(clicks, 1);

    // The layer is there only while a panel is open, whatever closed it, and a button without one doesn't bring it.
    const std::pair<const char*, std::vector<Vec2>> kWays[] = {{"help", {{0, 0}}},
                                                               {"emoji", {{150, 0}}},
                                                               {"the store", {{-300, 0}, {0, 200}}},
                                                               {"the menu's own button", {{-300, 0}, {-300, 0}}}};
    for (auto& [what, taps] : kWays) {
        for (Vec2 tap : taps) {
            Tap(tap);
            Wait(.5);
        }
        clicks = 0;
        Tap({0, -200});
        EXPECT_EQ(clicks, 1) << "after " << what;
    }
}

TEST_F(BarTest, WithEveryRewardCollectedTheirButtonIsGone) {
    collected = 5;
    GameCommonBtn bar(root, {}, {});
    EXPECT_FALSE(root->Find("btnsParent/rightTopNode/btnOnlineReward/btnOnlineReward_tr")->IsActive());
}

TEST_F(BarTest, AClickPassesOnceInItsTime) {
    int clicks = 0;
    Action click = GameCommonBtn::WarpClickFrequency([&] { ++clicks; }, 10, "Not yet");
    now = 11;
    click();
    now = 21;
    click();
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(TipsMessage::IsHas("Not yet"));
    now = 21.1;
    click();
    EXPECT_EQ(clicks, 2);
}

}  // namespace
}  // namespace cr
