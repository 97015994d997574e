/*
 * Checks both signal icons and the developers' server choice on views built or loaded here. The
 * quality is set directly, without a server; the pictures follow at once, the blinking with game
 * time.
 */
#include "net/net_state.h"

#include <gtest/gtest.h>

#include "engine/image.h"
#include "engine/widgets.h"
#include "net/net_test.h"

namespace cr {
namespace {

class NetStateTest : public NetTest {
protected:
    Node* view = Node::CreateRect("view", nullptr);
    static void Set(eNetQuality q) { GameViewData::mNetQuality_.SetQuality(q); }
    // The quality is static and would reach the next test. This runs before the base destructor,
    // so the engine still stands.
    ~NetStateTest() override { Set(eNetQuality::eGood); }
};

TEST_F(NetStateTest, OneIconChangesItsPicture) {
    Node* n = view;
    for (const char* name : {"firstView_tr", "netQuality", "netQuality_img"}) n = Node::CreateRect(name, n);
    EXPECT_FALSE(NetStateModel::Init(view));
    auto* image = n->Add<Image>();
    auto* model = NetStateModel::Init(view);
    ASSERT_TRUE(model);
    const SpritePtr good = image->GetSprite();
    ASSERT_TRUE(good);
    Set(eNetQuality::eLost);
    EXPECT_NE(image->GetSprite(), good);
    Wait(0.1);
    const float half = image->GetColor().a;
    EXPECT_LT(half, 1);
    // 0.5 seconds in all: with a cycle of 0.4 that is 0.1 into the second blink, again half faded.
    Wait(0.4);
    EXPECT_LT(image->GetColor().a, 1);  // again and again
    Set(eNetQuality::eGood);
    Wait(0.1);
    EXPECT_EQ(image->GetColor().a, 1);
    EXPECT_EQ(image->GetSprite(), good);
    model->Close();
    Set(eNetQuality::eBad);
    EXPECT_EQ(image->GetSprite(), good);
}

TEST_F(NetStateTest, FourImagesShowOneAtATime) {
    auto system = MakeSystem<WifiSystem>([this] { return view; }, 5.f, 7.f);
    auto seen = [&] {
        std::string names;
        for (Node* n : view->GetChild(0)->GetChildren())
            if (n->GetLocalScale().x > 0) names += n->GetName();
        return names;
    };
    // No icon listens yet, so this one is missed, and the new icon has no earlier connection to go
    // on from.
    Set(eNetQuality::eBad);
    for (int i = 0; i < 2; ++i) Tell(eMsg::eGameViewCreate);
    ASSERT_EQ(view->GetChildCount(), 1);
    EXPECT_EQ(view->GetChild(0)->GetAnchoredPosition(), Vec2(5, 7));
    EXPECT_EQ(seen(), "");
    Set(eNetQuality::eLost);
    EXPECT_EQ(seen(), "3");
    Set(eNetQuality::eGood);
    EXPECT_EQ(seen(), "0");
    system->EndGame();
    Set(eNetQuality::eBad);
    EXPECT_EQ(seen(), "0");
}

TEST_F(NetStateTest, DevelopersChooseTheLogInServer) {
    SetConnectType(GameEnter::eInternet);
    auto* choice = SelNetManual::InitView(view);
    ASSERT_TRUE(choice);
    auto* drop = choice->GetNode()->Find<DropDown>("drop");
    EXPECT_EQ(drop->GetValue(), GameEnter::eInternet);
    // Unlike the first value, this one is reported, and OnNetChange passes it on.
    drop->SetValue(GameEnter::eLocalSelf);
    EXPECT_EQ(GameEnter::Instance()->mNetConnectType, GameEnter::eLocalSelf);
}

}  // namespace
}  // namespace cr
