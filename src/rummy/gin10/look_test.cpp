#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "engine/robot.h"
#include "rummy/gin10/entries.h"
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/gin10/results/gin_board.h"
#include "rummy/table/game_view.h"
#include "rummy/table/hand.h"
#include "rummy/table/play_rig.h"

namespace cr {
namespace {

EngineConfig Sized(int width, int height, bool draws) {
    EngineConfig c;
    c.width = width;
    c.height = height;
    if (draws) c.drawing = EngineConfig::eOffscreen;
    return c;
}

/// A player who sees the table.
class SeenGame : public PlayRig {
public:
    SeenGame(int width, int height, const char* language, const char* folder)
        : PlayRig(RegistGin10, Sized(width, height, folder)), mFolder(folder), mWidth(width) {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(language);
        UIManager::RegistView<game_view>();
        all.GetHost().Do([&] { all.GetTables().mPace = 1; });
    }
    void TestBody() override {}

    void Shoot(const char* name) {
        if (mFolder) {
            EXPECT_EQ(mRobot.Do(fmt::format("shot {}/{}_{}.png", mFolder, mWidth, name)), "ok");
        }
    }
    void See(double seconds) {
        for (double t = 0; t < seconds; t += 1. / 30) Pass(1. / 30);
    }
    template <class F>
    bool SeesUntil(F holds) {
        for (int i = 0; i < 3000; ++i) {
            if (holds()) return true;
            Pass(1. / 30);
        }
        return false;
    }
    static Gin10Rummy& Flow() { return *Gin10Rummy::Instance(); }

    /// From the lobby to the second round or the game's result, with a look at each stage of the first.
    void PlayRound(int score) {
        all.Control("luck 1 " + Role());
        auto* lobby = GameLobby::Instance();
        lobby->mCurChooseGameType = PlayMethodType::Play_Gin;
        lobby->mCurPointIndex = 0;
        lobby->mCurSettleCondition = score;
        ASSERT_TRUE(GinEntryUtil::enterGin10(0, false));
        ASSERT_TRUE(SeesUntil([] { return game_view::mIns && Flow().mSelfPlayer(); }));
        See(1.2);
        Shoot("1wait");
        ASSERT_TRUE(SeesUntil([] { return Flow().mBeginInfo() != nullptr; }));
        See(1.5);
        Shoot("2deal");
        ASSERT_TRUE(SeesUntil([] { return Flow().isCanGetCard(); }));
        See(1);
        Shoot("3turn");
        Flow().SetCachePickCard(pickCardType::mPile, Flow().GetTurnData()->pilecard());
        See(1.5);
        EXPECT_TRUE(Flow().mIsGen());
        Shoot("4gin");
        ASSERT_TRUE(game_view::mIns->mNodes.GinLock_tr->IsActive());
        const Node* button = game_view::mIns->mNodes.GinLock_tr.Get();
        const Vec2 at = WorldToScreen(button, button->GetPosition());
        EXPECT_EQ(mRobot.Do(fmt::format("click {} {}", at.x, at.y)), "ok");
        ASSERT_TRUE(SeesUntil([] { return Flow().mDeclareShowData() != nullptr; }));
        See(1);
        Shoot("5show");
        See(3.2);
        Shoot("6down");
        ASSERT_TRUE(SeesUntil([] { return ginJiesuanView::mIns.Get() != nullptr; }));
        See(4);
        Shoot("7board");
        for (auto& card : CardOperatorManager::Instance()->CardsList()) EXPECT_FALSE(card->ListensTo(ePointer::eDrag));
        if (Flow().mCurGinJiesuanResultData) {
            auto isShown = [] {
                const Node* view = Node::FindInScene("UGUI/Root/GinJiesuanResult_view");
                return view && view->IsActive();
            };
            EXPECT_FALSE(isShown());
            ASSERT_TRUE(SeesUntil(isShown));
            See(2);
            return Shoot("9result");
        }
        const auto round = Flow().mBeginInfo();
        ASSERT_TRUE(SeesUntil([&] { return Flow().mBeginInfo() != round && Flow().mIsMyTurn(); }));
        See(1);
        Shoot("8next");
        EXPECT_EQ(Flow().mCards().size(), 10u);
    }

private:
    const char* const mFolder;
    const int mWidth;
    Robot mRobot{*engine};
};

struct Shape {
    int width, height;
    const char* language;
};
class Gin10Look : public testing::TestWithParam<Shape> {};

/// Pictures of the table are kept in the folder that TABLE_SHOTS names.
TEST_P(Gin10Look, ARound) {
    const Shape& s = GetParam();
    SeenGame(s.width, s.height, s.language, std::getenv("TABLE_SHOTS")).PlayRound(100);
}
TEST_P(Gin10Look, AGame) {
    const Shape& s = GetParam();
    SeenGame(s.width, s.height, s.language, std::getenv("TABLE_SHOTS")).PlayRound(20);
}
INSTANTIATE_TEST_SUITE_P(EveryShape, Gin10Look,
                         testing::Values(Shape{1280, 720, "eng"}, Shape{1600, 720, "hin"}, Shape{1024, 768, "urd"}));

}  // namespace
}  // namespace cr
