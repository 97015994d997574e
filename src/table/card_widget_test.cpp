/*
 * Checks which object a card value leads to as widgets pass between the live cards and the cache
 * of idle ones. The tests take cards through GetSingleCard, then change, return or destroy them,
 * and compare pointers to see whether the same object comes back. The live cards and the cache are
 * singletons, so the fixture releases them after each test.
 */
#include "table/card_widget.h"

#include <gtest/gtest.h>

#include "core/event_listener.h"
#include "core/shared_widgets.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"

namespace cr {
namespace {

class Cards : public testing::Test {
protected:
    Engine engine;
    Node* table = nullptr;

    void SetUp() override {
        RegisterCoreWidgets();
        XLuaMgr::Instance()->LoadLua();
        table = Node::CreateRect("table", nullptr);
    }
    // The engine is a member of the fixture and outlives this call, so the singletons are released
    // while it still exists.
    void TearDown() override {
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
    }
};

TEST_F(Cards, StayTheSameObjectWhileTheyAreLive) {
    const GinVodiData ace(17, 5), otherAce(145, 5), wild(69, 5), joker(1, 5);
    GinVodiMono* a = GinVodiMono::GetSingleCard(ace, table);
    a->GetNode()->SetLocalPosition({30, 40, 0});
    EXPECT_EQ(GinVodiMono::GetSingleCard(ace, table), a);
    EXPECT_EQ(a->GetNode()->GetLocalPosition(), Vec3(30, 40, 0));
    EXPECT_NE(GinVodiMono::GetSingleCard(otherAce, table), a);
    auto marked = [](GinVodiMono* card) { return card->GetNode()->Find("joker")->GetLocalScale().x > 0; };
    EXPECT_FALSE(marked(a));
    EXPECT_TRUE(marked(GinVodiMono::GetSingleCard(wild, table)));
    EXPECT_FALSE(marked(GinVodiMono::GetSingleCard(joker, table)));
}

TEST_F(Cards, ComeBackFromTheCacheClean) {
    auto* cache = GinVodiCache::Instance();
    cache->InitCache(3);
    GinVodiMono* card = GinVodiMono::GetSingleCard(GinVodiData(17), table);
    Node* n = card->GetNode();
    int clicks = 0;
    EventListener::get(n)->onClick = [&] { ++clicks; };
    card->SetGroupColor({1, 0, 0, .2f});
    card->ShowBlink(true);
    MoveLocalTo(n, {500, 0, 0}, 1);
    // One frame of .1 s leaves the one-second move under way when the card goes into the cache.
    engine.Frame(.1);

    cache->AddSingleCard2Cache();
    EXPECT_FALSE(GinVodiMono::IsContainCard(GinVodiData(17)));
    // Three were made and one was taken, so its return brings the count from 2 back to 3.
    EXPECT_EQ(cache->Count(), 3);
    ASSERT_EQ(GinVodiMono::GetSingleCard(GinVodiData(18), table), card);
    const Vec3 at = n->GetLocalPosition();
    // With the frame before, this makes 1.1 s: a move that had survived the cache would have
    // reached its end by now.
    for (int i = 0; i < 10; ++i) engine.Frame(.1);
    EXPECT_EQ(n->GetLocalPosition(), at);
    EXPECT_EQ(n->Find<Image>("Card")->GetColor(), Color::White());
    EXPECT_FALSE(n->Get<EventListener>());
}

/// A loose widget of the same value goes; the live one stays known.
TEST_F(Cards, OnlyTheLiveOneLeavesTheRegister) {
    GinVodiMono* live = GinVodiMono::GetSingleCard(GinVodiData(17), table);
    GinVodiCache::Instance()->Add2Cache(GinVodiMono::CreateCard(GinVodiData(17)));
    EXPECT_EQ(GinVodiMono::GetSingleCard(GinVodiData(17)), live);
    // One that went with its view is replaced.
    live->GetNode()->Destroy();
    EXPECT_NE(GinVodiMono::GetSingleCard(GinVodiData(17)), live);
}

}  // namespace
}  // namespace cr
