/*
 * Drives the developers' table tools through a scripted client. A Workbench lays a canvas over the
 * running table, a test puts a tool or a follower on its page, then presses a button or moves a
 * node and lets time pass. What comes out is compared as log text, as positions or as captured
 * pixels. The tools act during frames, so a Pass has to lie between a change and the look at its
 * result.
 */
#include <gmock/gmock.h>

#include "engine/renderer.h"
#include "engine/widgets.h"
#include "rummy/table/devtools/card_tools.h"
#include "rummy/table/devtools/scene_tools.h"
#include "table/scripted_client.h"

namespace cr {
namespace {

/// A canvas in front of the table, for the developers' tools.
struct Workbench : ScriptedClient {
    // Drawing is off by default; the comparison of captured pictures asks for it.
    explicit Workbench(bool draws = false) : ScriptedClient(640, 360, "eng", draws) {
        scene->SetRig(scene->mCameraPos(), scene->mSceneInfo().mCamGameForward);
        canvas->SetCamera(scene->mUiCamera());
    }
    // The log is cleared after the pause and right before the click, so the returned text begins
    // with what the click wrote, not with what the frames before it did.
    std::string Press(const std::string& button) {
        Pass(.1);
        log.Clear();
        EXPECT_EQ(robot.Do("click " + button), "ok");
        return log.All();
    }
    SceneUIInfoMgr* scene = SceneUIInfoMgr::Instance();
    Node* page = Node::CreateRect("page", scene->mRoot()->Find("Root"));
    Canvas* canvas = page->Add<Canvas>();
    LogLines log;
};

TEST(RummyTools, ATypedHandIsGrouped) {
    Workbench w;
    w.page->Add<NewGroupTest>();
    // The default joker is static and would carry over into later tests, so its value is kept here
    // and put back at the end.
    const int wild = GinVodiData::mDefalutJokerV;
    // In the last hand the joker is 5: the 5 of spades fills the gap between the 9 and the jack of
    // diamonds, the three kings make a set, and the 10 of hearts is left over.
    const std::pair<const char*, const char*> cases[] = {
        {"cards:1:A 1:2 1:3 ", "no joker......\n"},
        {"joker:10 cards:5:A 1:|", "joker:   10\nno cards......\n"},
        {"joker:5 cards:1:A 1:2 1:3 2:9 3:5 2:J 1:K 2:K 4:K 4:10",
         "joker:   5\nvodi:    1:A 1:2 1:3 2:9 3:5 2:J 1:K 2:K 4:K 4:10 \n"
         "66:Pure:  ♣:A ♣:2 ♣:3 \n16:Run:  ♦:9 ♠:5 ♦:J \n32:Set:  ♣:K ♦:K ♥:K \n0:None:  ♥:10 \n"},
    };
    for (auto [typed, told] : cases) {
        w.page->GetInChildren<TextField>()->SetText(typed);
        EXPECT_EQ(w.Press("group_btn"), told);
    }
    GinVodiData::mDefalutJokerV = wild;
}

TEST(RummyTools, CardsBecomeValuesAndCardsAgain) {
    Workbench w;
    auto* tool = w.page->Add<GenerateCardOrgData>();
    // The rank takes the low four bits, the suit the next three, and the first number counts 128:
    // {1, 4, 13} gives 128 + 64 + 13 = 205.
    tool->handCards = {{0, 1, 1}, {1, 4, 13}};
    EXPECT_EQ(w.Press("generate_btn"), "handCards :17 ,205 ,\nstickCards :\n");
    // A joker carries the card it stands for from bit 9 upwards, so both values must come back as
    // suit 4, rank 13.
    for (CardValue king : {205, 1 | 205 << 9}) {  // itself, and a joker that stands for it
        tool->codeCard = king;
        EXPECT_EQ(w.Press("revert_btn"), "_suit :4\n_rank :13\n");
    }

    // A copy of the node has a hand of its own.
    Node* holder = Node::Create("holder");
    holder->Add<TestInitCard>()->mData = {5, {17, 205}};
    auto* copy = holder->Clone()->Get<TestInitCard>();
    // The original goes before the copy is read, so a hand shared between the two would show.
    holder->Destroy();
    EXPECT_THAT(copy->mData.mCard, testing::ElementsAre(17, 205));
}

TEST(RummyTools, ANodeFollowsAThingOfTheScene) {
    Workbench w;
    Node *chip = Node::Create("chip"), *label = Node::CreateRect("label", w.page);
    auto* follows = label->Add<UI2Scene>();
    follows->m3DGame = chip;
    GameViewUtil::SetWorldPos(w.scene->mScenePos()[static_cast<size_t>(e3DPos::jokePos)], chip);
    w.Pass(.1);
    EXPECT_LT(glm::distance(label->GetPosition(), chip->GetPosition()), .001f);
    // A quaternion and its negative are the same rotation, hence the absolute value.
    EXPECT_NEAR(std::abs(glm::dot(label->GetRotation(), chip->GetRotation())), 1, .001f);

    follows->mType = UI2Scene::eToScreen;
    chip->SetPosition({1, 0, 0});
    w.Pass(.1);
    EXPECT_GT(glm::distance(label->GetPosition(), chip->GetPosition()), .1f) << "not without canvas and camera";
    follows->mCanvas = w.canvas;
    follows->mUICamera = w.scene->mUiCamera();
    w.Pass(.1);
    // The label is seen at the same screen point as the chip but lies on the canvas, so its depth
    // is the plane distance and not the chip's own.
    const Vec3 seen = follows->mUICamera->ToScreen(label->GetPosition());
    EXPECT_LT(glm::distance(Vec2(seen), Vec2(follows->mUICamera->ToScreen(chip->GetPosition()))), .5f);
    EXPECT_NEAR(seen.z, w.canvas->GetPlaneDistance(), .01f);
    // The label still follows the chip here; a frame has to pass without its target.
    chip->Destroy();
    w.Pass(.1);
}

TEST(RummyTools, APictureStandsInForTheScene) {
    Workbench w(true);
    w.engine.GetRenderer().SetLazy(true);
    // Mean absolute difference of the pixel values after a short pause; 0 means the same picture.
    auto differs = [&](const Picture& from) {
        w.Pass(.1);
        const Picture now = w.engine.GetRenderer().Capture();
        double sum = 0;
        for (size_t i = 0; i < now.pixels.size(); ++i) sum += std::abs(now.pixels[i] - from.pixels[i]);
        return sum / static_cast<double>(now.pixels.size());
    };
    w.Pass(.1);
    const Picture table = w.engine.GetRenderer().Capture();
    auto* picture = Node::CreateRect("picture", w.page)->Add<RawImage>();
    picture->GetNode()->Stretch();
    Node* view = Node::CreateRect("view", w.page, Vec2(700));
    view->Add<Image>();
    EXPECT_GT(differs(table), 30);

    // SetTexture puts the table into the picture and switches the scene's own nodes off, so from
    // here the table is seen through the picture alone.
    auto* still = GamePreRenderStaticScene::Instance();
    still->SetTexture(picture);
    EXPECT_FALSE(Node::FindInScene("Table_Proxy")->IsActive() || Node::FindInScene("sceen")->IsActive());
    EXPECT_GT(differs(table), 30) << "the interface is drawn again";
    view->Destroy();
    EXPECT_LT(differs(table), 1) << "but is not in the picture";
    // The picture is hidden and the real scene has to look as it did at the start.
    still->DisableTexture(picture);
    EXPECT_FALSE(picture->GetNode()->IsActive());
    EXPECT_LT(differs(table), 1);
    GamePreRenderStaticScene::StaticRelease();  // log-out leaves it
}

}  // namespace
}  // namespace cr
