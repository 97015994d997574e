/*
 * Opens the round results and the pool's end in every shape of kPhoneShapes and takes a named
 * picture of each state. MakeOver supplies one crowded round, which the test then alters into a
 * lost round and a pool round. For each shape a new client logs the player in, and show picks the
 * game, opens a view, shoots it and closes it again. Apart from one check of the list's layout,
 * what can fail is a line in the log.
 */
#include <gtest/gtest.h>

#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/ui_manager.h"
#include "engine/text.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "lobby/shape_rig.h"
#include "lobby/visit.h"
#include "rummy/rummy13/entries.h"
#include "rummy/rummy13/flow_rig.h"
#include "rummy/rummy13/results/jiesuan_view.h"
#include "table/scripted_client.h"

namespace cr {
namespace {

// A negative gold makes a loser, whose win state is 1; the winner has 0. The total follows the
// gold: -3,150 leaves 1,247,150. The icon is the id's first digit, so "200002" gets icon 2, and an
// id has to begin with a digit.
gin::game::PlayerSettle MakeSettle(const char* id, const char* name, int gold, int points,
                                   std::vector<CardGroup> groups) {
    gin::game::PlayerSettle s;
    s.set_id(id);
    s.set_gold(gold);
    s.set_totalmoney(1'250'300 + gold);
    s.mutable_headinfo()->set_name(name);
    s.mutable_headinfo()->set_icon(id[0] - '0');
    s.set_winstate(gold < 0);
    s.set_misc(points);
    WriteGroups(groups, s.mutable_groups());
    return s;
}

std::shared_ptr<gin::game::Over> MakeOver() {
    auto over = std::make_shared<gin::game::Over>();
    over->set_gameid(1);
    over->set_wildjocker(5);
    // Gives count neighbouring cards of one suit: run(kClub, 2, 4) holds kClub + 2 to kClub + 5.
    auto run = [](int suit, int from, int count) {
        CardGroup g;
        for (int i = 0; i < count; ++i) g.push_back(suit + from + i);
        return g;
    };
    *over->add_settles() = MakeSettle("200002", "Vikram", -3'150, 21,
                                      {run(kClub, 2, 4),
                                       {kHeart + 9, kSpade + 9, kClub + 9},
                                       run(kDiamond, 10, 2),
                                       {kHeart + 1, kSpade + 4},
                                       {kClub + 12, kHeart + 13}});
    *over->add_settles() = MakeSettle("100001", "Asha Raghunathan", 18'400, 0,
                                      {run(kSpade, 1, 4),
                                       {kHeart + 6, kHeart + 7, kDiamond + 5},
                                       {kHeart + 12, kSpade + 12, kClub + 12},
                                       run(kDiamond, 7, 3)});
    // The row without cards: no groups, and an action state of 1.
    auto dropped = MakeSettle("300003", "Meera", -3'000, 20, {});
    dropped.set_actionstate(1);
    *over->add_settles() = dropped;
    *over->add_settles() = MakeSettle("400004", "Callum the Magnificent", -12'000, 80,
                                      {run(kClub, 6, 3),
                                       {kHeart + 2, kSpade + 8, kClub + 11, kDiamond + 13, kHeart + 11, kSpade + 7,
                                        kClub + 3, kDiamond + 1, kHeart + 8, kSpade + 10}});
    // Both rows carry the same id and differ by name. The loss is wide to print yet keeps the
    // total positive: 1,250,300 - 1,150,000 = 100,300.
    for (const char* name : {"Imran", "Priyanka"})
        *over->add_settles() = MakeSettle("500005", name, -1'150'000, 65,
                                          {run(kClub, 8, 3),
                                           run(kDiamond, 2, 3),
                                           {kHeart + 2, kSpade + 8},
                                           run(kSpade, 9, 3),
                                           {kHeart + 11, kHeart + 1}});
    over->set_commistion(920);
    return over;
}

TEST(ResultsLook, EveryResultOpensInEveryShape) {
    const char* folder = GetShotsFolder();
    for (const LookShape& s : kPhoneShapes) {
        struct Client : ScriptedClient {
            explicit Client(const LookShape& s) : ScriptedClient(s.width, s.height, s.language, true) {}
        } client(s);
        RegistLobby();
        RegistRummy13();
        auto answer = std::make_shared<gin::role::LoginRsp>();
        auto& player = *answer->mutable_playeinfo();
        // The id of the second settle in MakeOver, which makes Asha's row the player's own.
        player.set_roleid("100001");
        player.mutable_headinfo()->set_name("Asha Raghunathan");
        player.mutable_headinfo()->set_icon(3);
        RoleInfo::Instance()->SetLoginRsp(answer);
        GameLobby::Instance()->mLoginRsp = answer;
        LogLines log;
        auto shot = [&](const char* name, const char* wait = "2.5") {
            // Without a folder for pictures the asked wait is ignored and .8 seconds pass instead.
            client.robot.Do(std::string("advance ") + (folder ? wait : ".8"));
            Shots{folder, client.robot, s}(name);
        };
        auto show = [&](PlayMethodType game, const char* view, const JieSuanData& what, const char* name,
                        const char* wait = "2.5") {
            GameChoice::Get().mCurChooseGameType = game;
            UIManager::Instance()->OpenView(view, {what});
            shot(name, wait);
            UIManager::Instance()->CloseView(view);
        };
        // Opens the list in a window of the given size, changes the window to the shape's own size
        // and returns the line that describes the sixth and last row. Equal lines for two opening
        // sizes mean that the layout doesn't depend on the size at opening.
        auto getLastRowOpenedAt = [&](int width, int height) {
            client.engine.SetScreenSize(width, height);
            GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_13;
            UIManager::Instance()->OpenView("jiesuan_view", {JieSuanData{true, true, false, MakeOver()}});
            client.robot.Do("advance .8");
            client.engine.SetScreenSize(s.width, s.height);
            const std::string row = client.robot.Do("tree scrollContent_tr/Item_tr#6");
            UIManager::Instance()->CloseView("jiesuan_view");
            return row.substr(0, row.find('\n'));
        };
        if (s.width == 1280) {
            const std::string row = getLastRowOpenedAt(s.width, s.height);
            // Makes sure a row with a position was found; otherwise two equal failures would
            // satisfy the comparison below.
            EXPECT_NE(row.find('@'), row.npos) << row;
            EXPECT_EQ(getLastRowOpenedAt(1024, 768), row) << "the list follows the window";
        }
        auto lost = MakeOver();
        // Winner and loser change places: the first settle now wins 9,000 and the player's own,
        // the second, loses as much. Cards and points stay as they were.
        lost->mutable_settles(0)->set_winstate(0);
        lost->mutable_settles(0)->set_gold(9'000);
        lost->mutable_settles(1)->set_winstate(1);
        lost->mutable_settles(1)->set_gold(-9'000);
        auto pool = MakeOver();
        // In the pool round the gold field carries the round's points, and the pool's sum lies 34
        // above them: Vikram's 21 points become gold 21 and pool points 55.
        for (auto& settle : *pool->mutable_settles()) {
            settle.set_gold(settle.misc());
            settle.set_poolpoint(settle.misc() + 34);
        }
        PoolPointData::Get()->SetPoint(*pool);
        show(PlayMethodType::Play_13, "jiesuan_view", {true, true, false, MakeOver()}, "flying", ".7");
        show(PlayMethodType::Play_13, "jiesuan_view", {true, true, false, MakeOver()}, "won");
        show(PlayMethodType::Play_Pool, "jiesuan_view", {true, true, false, pool}, "pool");
        show(PlayMethodType::Play_13, "jiesuan_view", {false, false, true, lost}, "before");
        show(PlayMethodType::Play_13PRIX, "jiesuan_prix_view", {true, true, false, MakeOver()}, "prix");
        gin::role::RoomChipControlRes stakes;  // the next round can't be paid
        stakes.set_gametype(static_cast<int>(Visit::Get().GetGame()));
        auto& stake = *stakes.add_chipinfo();
        // The bet of 50 is the one the seat is given below, so this floor of 4,000 applies. The
        // login above set no gold, which leaves the player under it.
        stake.set_roomminlimit(4'000);
        stake.set_roommaxlimit(500'000);
        stake.set_roombet(50);
        GameChoice::Get().UpdataGameChipsControl(stakes);
        auto seat = std::make_shared<gin::role::MatchRsp>();
        seat->mutable_game_detail()->set_point2glod(50);
        Visit::Get().SetSeat(seat, false);
        show(PlayMethodType::Play_13, "jiesuan_view", {true, true, false, lost}, "poor");
        Visit::Get().SetSeat(nullptr, false);
        UIManager::Instance()->OpenView("poolJiesuanResult_view");
        shot("pool_lost", "1");
        // As the winner sees it.
        Node* panel = Node::FindInScene("UGUI/Root/poolJiesuanResult_view/ViewNode_tr");
        // The two halves of the panel are switched by hand, as no message in this test has named a
        // winner.
        panel->GetChild(0)->SetActive(true);
        panel->GetChild(1)->SetActive(false);
        panel->Find<Text>("normalWinNode_tr/valuePoint/normalWinCoins_txt")->SetText("+45,600");
        shot("pool_won", "1");
        EXPECT_EQ(log.All(), "");
    }
}

}  // namespace
}  // namespace cr
