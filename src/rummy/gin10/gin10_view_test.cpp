/*
 * Opens the 10-card view in a scripted client and checks that its nodes are found and land on
 * their places of the 3D table.
 */
#include "rummy/gin10/gin10_view.h"

#include <gtest/gtest.h>

#include "rummy/gin10/entries.h"
#include "table/scripted_client.h"

namespace cr {
namespace {

class Gin10View : public testing::Test, protected ScriptedClient {
protected:
    Gin10View() : ScriptedClient(1280, 720, "eng", GetShotsFolder()) { RegistGin10(); }
};

TEST_F(Gin10View, LaysItsThingsOnTheTable) {
    // Collects from before the view opens, so that a complaint while its nodes are looked up fails
    // the test.
    LogLines log;
    UIManager::Instance()->OpenView("gin10_view");
    gin10_view* view = gin10_view::mIns.Get();
    ASSERT_TRUE(view);
    EXPECT_EQ(log.All(), "");

    auto* scene = SceneUIInfoMgr::Instance();
    // The camera must look as it does in the game before the message comes, since the rival's head
    // is placed by what the camera sees.
    scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
    engine.Frame(.1);
    Tell(eMsg::eEnterGameStageEnd);
    view->mNodes.Down_tr->SetActive(true);
    engine.Frame(.1);
    if (const char* folder = GetShotsFolder()) {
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
    // Sent once more with the view closed: its registration must have ended by then, and mIns must
    // read as empty.
    Tell(eMsg::eEnterGameStageEnd);
    EXPECT_FALSE(gin10_view::mIns);
}

}  // namespace
}  // namespace cr
