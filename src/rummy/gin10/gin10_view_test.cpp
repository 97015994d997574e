#include "rummy/gin10/gin10_view.h"

#include <gtest/gtest.h>

#include "core/localization.h"
#include "core/main_scene.h"
#include "core/shared_widgets.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/robot.h"
#include "engine/testing.h"
#include "rummy/gin10/entries.h"

namespace cr {
namespace {

TEST(Gin10View, LaysItsThingsOnTheTable) {
    const char* folder = GetShotsFolder();
    TemporaryFolder data;
    EngineConfig config;
    config.dataFolder = data.GetPath();
    if (folder) config.drawing = EngineConfig::eOffscreen;
    Engine engine(config);
    Robot robot(engine);
    SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
    RegisterCoreWidgets();
    MakeMainScene();
    XLuaMgr::Instance()->LoadLua();
    Localization::ChangeLanguage("eng");
    RegistGin10();
    LogLines log;
    UIManager::Instance()->OpenView("gin10_view");
    gin10_view* view = gin10_view::mIns.Get();
    ASSERT_TRUE(view);
    EXPECT_EQ(log.All(), "");

    auto* scene = SceneUIInfoMgr::Instance();
    scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
    engine.Frame(.1);
    Tell(eMsg::eEnterGameStageEnd);
    view->mNodes.Down_tr->SetActive(true);
    engine.Frame(.1);
    if (folder) {
        EXPECT_EQ(robot.Do(fmt::format("shot {}/gin10_view.png", folder)), "ok");
    }
    const Gin3DPosModel places;
    const auto& n = view->mNodes;
    for (auto [thing, at] : {std::pair{n.Table_tr, e3DPos::throwCardPos},
                             {n.pileCard_tr, e3DPos::centerPos},
                             {n.area_declare_tr, e3DPos::declareCardPos}})
        EXPECT_LT(glm::distance(thing->GetPosition(), places.GetPos(at).pos), .01f) << thing->GetName();
    const Node* rival = view->mNodes.Head1_tr.Get();
    EXPECT_LT(glm::distance(rival->GetPosition(), GameViewUtil::GetPosOver(places.GetPos(e3DPos::pos3).pos, rival)),
              .01f);

    UIManager::Instance()->CloseAll(true);
    Tell(eMsg::eEnterGameStageEnd);
    EXPECT_FALSE(gin10_view::mIns);
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
    MsgMgr::StaticRelease();
}

}  // namespace
}  // namespace cr
