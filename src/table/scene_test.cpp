#include "table/scene.h"

#include <gtest/gtest.h>

#include "core/shared_widgets.h"
#include "engine/engine.h"
#include "engine/picture.h"
#include "engine/renderer.h"

namespace cr {
namespace {

TEST(TableScene, TheWholeTableIsSeenOnEveryScreen) {
    for (auto [w, h] : {std::pair{1280, 720}, {1024, 768}, {1600, 720}}) {
        EngineConfig config;
        config.width = w;
        config.height = h;
        config.drawing = EngineConfig::eOffscreen;
        Engine engine(config);
        RegisterCoreWidgets();
        auto* scene = SceneUIInfoMgr::Instance();
        scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
        engine.Frame(.03);
        engine.Frame(.03);
        if (const char* folder = std::getenv("TABLE_SHOTS"))
            SavePng(engine.GetRenderer().Capture(), fmt::format("{}/scene_{}.png", folder, w));
        for (e3DPos seat : {e3DPos::pos1, e3DPos::pos3, e3DPos::pos5}) {
            const Vec3 at = scene->mUiCamera()->ToScreen(scene->mScenePos()[static_cast<size_t>(seat)].pos);
            EXPECT_GT(at.x, .04f * static_cast<float>(w)) << w;
            EXPECT_LT(at.x, .96f * static_cast<float>(w)) << w;
            EXPECT_LT(at.y, .97f * static_cast<float>(h)) << w;
        }
        // What stands where the table's canvas does is as large as on the screen's own canvas.
        EXPECT_NEAR(GameViewUtil::GetWorldScale(scene->mDefaultScale(), 1) * scene->mDefaultScale(), .003227764f,
                    1e-6f);
        SceneUIInfoMgr::StaticRelease();  // log-out leaves it
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
    }
}

}  // namespace
}  // namespace cr
