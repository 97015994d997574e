/*
 * Checks the table's scene by running a real engine offscreen or with its default settings and
 * measuring where world points end up. One test looks at the table from the player's place and
 * from above on several screen shapes, the other follows a card's shadow. Both release the
 * singletons while their engine still lives, so that the next engine starts with fresh ones.
 */
#include "table/scene.h"

#include <gtest/gtest.h>

#include "core/shared_widgets.h"
#include "core/table_model.h"
#include "engine/engine.h"
#include "engine/picture.h"
#include "engine/renderer.h"
#include "engine/testing.h"
#include "table/flight.h"

namespace cr {
namespace {

TEST(TableScene, TheWholeTableIsSeenOnEveryScreen) {
    // The shapes reach from 1024 / 768 = 1.33 to 1728 / 720 = 2.4.
    for (auto [w, h] : {std::pair{1280, 720}, {1024, 768}, {1600, 720}, {1728, 720}}) {
        EngineConfig config;
        config.width = w;
        config.height = h;
        config.drawing = EngineConfig::eOffscreen;
        Engine engine(config);
        RegisterCoreWidgets();
        auto* scene = SceneUIInfoMgr::Instance();
        // The rig is put at the table at once, without the way that ComeToTable would take.
        scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
        engine.Frame(.03);
        engine.Frame(.03);
        if (const char* folder = GetShotsFolder())
            SavePng(engine.GetRenderer().Capture(), fmt::format("{}/scene_{}.png", folder, w));
        // A margin is kept at both sides: at a width of 1280, a seat's x has to lie between 51.2
        // and 1228.8. At a height of 720, its y has to stay below 698.4.
        for (e3DPos seat : {e3DPos::pos1, e3DPos::pos3, e3DPos::pos5}) {
            const Vec3 at = scene->mUiCamera()->ToScreen(scene->mScenePos()[static_cast<size_t>(seat)].pos);
            EXPECT_GT(at.x, .04f * static_cast<float>(w)) << w;
            EXPECT_LT(at.x, .96f * static_cast<float>(w)) << w;
            EXPECT_LT(at.y, .97f * static_cast<float>(h)) << w;
        }
        // What stands where the table's canvas does is as large as on the screen's own canvas.
        EXPECT_NEAR(GameViewUtil::GetWorldScale(scene->mDefaultScale(), 1) * scene->mDefaultScale(), .003227764f,
                    1e-6f);
        // From above, the felt reaches all sides, and its rim rounds off the far corners.
        scene->LeanOverTable();
        // 40 frames of .03 make 1.2 seconds, longer than the camera's way of kWay = 1, so it has
        // arrived when the edges are measured.
        for (int i = 0; i < 40; ++i) engine.Frame(.03);
        if (const char* folder = GetShotsFolder())
            SavePng(engine.GetRenderer().Capture(), fmt::format("{}/above_{}.png", folder, w));
        for (int degrees : {0, 45, 90, 135, 180, 270}) {
            // The edge comes in pixels and is needed in world units. The table lies in the plane y
            // = 0, so the edge's y becomes the world's z.
            const Vec2 edge = TableModel().GetEdge(static_cast<float>(degrees)) / kPixelsPerUnit;
            // Screen pixels become -1 to 1 from side to side: at a width of 1280, x = 640 gives 0
            // and x = 1280 gives 1.
            const Vec2 at = Vec2(scene->mUiCamera()->ToScreen({edge.x, 0, edge.y})) / Vec2(w, h) * 2.f - 1.f;
            const float away = std::max(std::abs(at.x), std::abs(at.y));  // 1: at the edge of the screen
            // Only 45 and 135 leave a remainder: these corners must be inside the screen. The four
            // straight directions must come close to its edge or pass it.
            if (degrees % 90)
                EXPECT_LT(away, .99f) << w << ", " << degrees;
            else
                EXPECT_GT(away, .85f) << w << ", " << degrees;
        }
        SceneUIInfoMgr::StaticRelease();  // log-out leaves it
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
    }
}

TEST(TableScene, TheShadowOfAFlyingCardRunsAlongOnTheFelt) {
    Engine engine(EngineConfig{});
    RegisterCoreWidgets();
    auto* scene = SceneUIInfoMgr::Instance();
    scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
    const auto& places = scene->mScenePos();
    Node* table = Node::Create("table");
    table->SetLocalScale(1 / kPixelsPerUnit);
    Node* card = Node::CreateRect("card", table, {113, 163});
    GameViewUtil::SetWorldPos(places[static_cast<size_t>(e3DPos::pos2_cardPos2)], card);
    FlyTo(card, places[static_cast<size_t>(e3DPos::pilePos)], .5f);
    // The second call comes while the first shadow is there and has to replace it, time included:
    // .3 seconds count from here, not .5.
    for (float seconds : {.5f, .3f}) CastShadow(card, seconds);
    EXPECT_EQ(card->GetChildCount(), 1) << "one for a card that is sent elsewhere on its way";
    // After .15 seconds both the flight of .5 and the shadow of .3 are still under way.
    for (int i = 0; i < 5; ++i) engine.Frame(.03);
    Mesh mesh;
    Node* shadow = card->GetChild(0);
    // The mesh is built by hand to get at the shadow's corners, which are local to its node and
    // are taken to the world below.
    shadow->Get<Image>()->Build(mesh);
    ASSERT_FALSE(mesh.vertices.empty());
    Vec3 middle(0);
    for (const Vertex& v : mesh.vertices) {
        const Vec3 at = shadow->ToWorld(v.position);
        EXPECT_NEAR(at.y, 0, .01f);
        middle += at / static_cast<float>(mesh.vertices.size());
    }
    EXPECT_LT(middle.z, card->GetPosition().z - .1f) << "it is seen below the card";
    // 11 frames make .33 seconds in all: the shadow's time is over, though the card would fly on
    // until .5.
    for (int i = 0; i < 6; ++i) engine.Frame(.03);
    EXPECT_EQ(card->GetChildCount(), 0);
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
}

}  // namespace
}  // namespace cr
