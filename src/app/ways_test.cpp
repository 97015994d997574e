// The ways through a table, at each of the seven games: to sit, to lose the link, to come back, to leave.
#include <cstdlib>
#include <random>

#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/android_back.h"
#include "core/message_box.h"
#include "core/tips_message.h"
#include "core/xlua_mgr.h"
#include "engine/robot.h"
#include "games/malay/entries.h"
#include "games/redblack/entries.h"
#include "games/rummy500/entries.h"
#include "games/teenpatti/entries.h"
#include "games/texas/entries.h"
#include "lobby/at_screen.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "profile/profile.h"
#include "rummy/gin10/entries.h"
#include "rummy/rummy13/entries.h"
#include "social/social.h"
#include "table/card_widget.h"
#include "table/scene.h"
#include "table/table_messages.h"
#include "table/table_web.h"

namespace cr {
namespace {

using enum eMsgId;
using Truth = standin::Table::Truth;

struct Game {
    const char* name;
    PlayMethodType type;
    const char* view;
};
constexpr Game kGames[] = {
    {"Rummy13", PlayMethodType::Play_13, "game_view"},
    {"Gin", PlayMethodType::Play_Gin, "game_view"},
    {"Rummy500", PlayMethodType::Play_Rummy500, "rummy500_view"},
    {"MalayRummy", PlayMethodType::Play_MalayRy_3, "malayRy_view"},
    {"TeenPatti", PlayMethodType::Play_TeenPatti, "teenPatti_view"},
    {"Holdem", PlayMethodType::Play_Texas, "poker_view"},
    {"RedVersusBlack", PlayMethodType::Play_RedBlackFight, "red_black_view"},
};

class Ways : public ServerRig, public AtScreen, public testing::WithParamInterface<Game> {
protected:
    Ways() : AtScreen(*engine) {
        SceneUIInfoMgr::StaticRelease();  // the one of an earlier test knows another scene
        RegistRummy13();
        RegistGin10();
        RegistRedBlack();
        RegistTeenPatti();
        RegistTexas();
        RegistRummy500();
        RegistMalay();
        RegistProfile();
        RegistSocial();
        XLuaMgr::Instance()->LoadLua();
        GinVodiCache::Instance()->InitCache(20);
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !Role().empty(); }));
        all.GetHost().Do([&] { all.GetTables().mPace = 3; });
    }
    static std::string Role() { return RoleInfo::Instance()->mSelfId(); }

    /// The servers' time goes on with the player's.
    void Pass(double seconds) {
        for (double t = 0; t < seconds; t += .1) {
            all.GetHost().Advance(.1);
            Frame(.1);
            const bool waits = !TableWeb::IsIn() || MsgHideView::IsShowing();  // what was said arrives in time
            std::this_thread::sleep_for(std::chrono::milliseconds(waits ? 12 : 2));
        }
    }
    template <class F>
    [[nodiscard]] bool Passes(F holds, double seconds = 60) {
        for (double t = 0; t < seconds && !holds(); t += .1) Pass(.1);
        return holds();
    }
    void Sit() {
        constexpr int kGold = 60'000;
        all.GetHost().Do([&] {
            const int64_t gold = all.GetPlayers().Find(Role())->gold();
            EXPECT_TRUE(all.GetPlayers().Pay(Role(), kGold - gold));
        });
        auto& choice = GameChoice::Get();
        choice.mCurChooseGameType = GetParam().type;
        choice.ePrivateGameState = ePrivateGameState::NoPrivate;
        choice.mCurPointIndex = 0;
        if (GetParam().type == PlayMethodType::Play_RedBlackFight)
            ASSERT_TRUE(GinEntryUtil::enterRedBlack());
        else
            ASSERT_TRUE(GinEntryUtil::EnterGame(0, false));
        ASSERT_TRUE(Passes([&] { return IsAtTable(); }));
    }
    /// And can play on.
    bool IsAtTable() {
        return TableWeb::IsIn() && IsOpen(GetParam().view) && !IsOpen("lobby_view_v2") && !MsgHideView::IsShowing();
    }
    bool IsInLobby() { return !TableWeb::IsHere() && !GameLobby::InGame() && IsOpen("lobby_view_v2"); }

    Truth GetTruth() {
        Truth mine;
        all.GetHost().Do([&] {
            for (auto& t : all.GetTables().GetTruth())
                if (t.money.contains(Role())) mine = t;
        });
        return mine;
    }
    void CutLink() {
        for (auto& link : all.GetServer().GetLinks())
            all.GetHost().Do([&, link] {
                if (link->GetPath() == standin::Tables::kPath) link->Drop();
            });
    }
    std::mt19937 mRandom{27};
    double Random(double most) { return std::uniform_real_distribution<>(0, most)(mRandom); }
};

/// Cut twice within a second, at any moment, sometimes with a server that refuses or says nothing.
TEST_P(Ways, TroubleEndsAtTheTableOrInTheLobby) {
    const char* chosen = std::getenv("TABLE_TRIALS");
    const int trials = chosen ? std::atoi(chosen) : 4;
    int back = 0, lobby = 0;
    for (int trial = 0; trial < trials; ++trial) {
        SCOPED_TRACE(trial);
        if (!IsAtTable()) Sit();
        if (HasFatalFailure()) return;
        Pass(Random(8));
        enum { eRefused, eSilent, eDropped, eFine };
        const int trouble = static_cast<int>(mRandom() % 8);
        if (trouble == eRefused) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eRefuse, 1, 0, 172});
        if (trouble == eSilent) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eSilent, 1});
        if (trouble == eDropped) all.GetServer().Spoil(CMD_S2C_GAME_ENTER, {standin::Fault::eDrop, 1});
        CutLink();
        Pass(Random(1));
        CutLink();
        Pass(.3);
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
        all.GetServer().Mend();
        Pass(1);
        ASSERT_TRUE(Passes([&] { return IsAtTable() || IsInLobby(); }));
        IsAtTable() ? ++back : ++lobby;
    }
    EXPECT_EQ(back + lobby, trials);
    RecordProperty("back", back);
    RecordProperty("lobby", lobby);
    std::cout << GetParam().name << ": " << trials << " trials, " << back << " back at the table, " << lobby
              << " in the lobby\n";
}

INSTANTIATE_TEST_SUITE_P(All, Ways, testing::ValuesIn(kGames),
                         [](auto& game) { return std::string(game.param.name); });

}  // namespace
}  // namespace cr
