/*
 * Plays scripted hands at a table of five, in every shape of kLookShapes, and takes a picture at
 * each stage. Messages and clicks come in the order of a real game, with Pass letting the
 * animations run between them. Each step builds on those before it, so a changed bet or wait
 * alters the later pictures.
 */
#include "boot/pool_init.h"
#include "games/texas/scripted_texas.h"
#include "lobby/shape_rig.h"

namespace cr {
namespace {

TEST(TexasLook, EveryStage) {
    const char* folder = GetShotsFolder();
    for (const LookShape& s : kLookShapes) {
        ScriptedTexas t(s.width, s.height, s.language, folder);
        const Shots shoot{folder, t.robot, s};
        auto click = [&](const char* path) { EXPECT_EQ(t.robot.Do(fmt::format("click {}", path)), "ok") << path; };
        // Names and sums differ in length and script, so one picture shows how the heads cope with
        // each.
        t.Sit(0, "Asha", 3, 12'500);
        t.Sit(1, "Meera", 1, 24'600);
        t.Sit(2, "Callum O'Sullivan", 2, 8'150);
        t.Sit(3, "小明", 4, 1'250'300);
        t.Sit(4, "Vikram Raghunathan", 6, 1'700);
        t.Enter();
        ASSERT_TRUE(t.Table().mView);
        t.Pass(1.5);
        shoot("01wait");
        // Seat 3 deals, so with blinds of 50 and 100, seat 4 pays the small and seat 0 the big
        // one. Their later 250 and 200 bring both to the 300 of seat 2.
        t.Begin(3, {49, 50});
        t.Pass(1.7);
        shoot("02deal");
        t.Pass(2.3);
        t.Turn(1);
        t.Bet(1, 100);
        t.Turn(2);
        t.Bet(2, 300);
        t.Turn(3);
        t.Pass(1);
        shoot("03before");
        click("predicAnyCall_tr/btnroot");
        t.Pass(.3);
        shoot("04chosen");
        // The second click takes the choice back, so that seat 0 still has to decide when its turn
        // comes.
        click("predicAnyCall_tr/btnroot");
        t.Fold(3);
        t.Turn(4);
        t.Bet(4, 250);
        t.Turn(0);
        t.Pass(1);
        shoot("05turn");
        click("add_tr/btnroot");
        t.Pass(.3);
        shoot("06raise");
        PoolInit::Instance()->Init();  // of bubbles
        for (int pos = 0; pos < 5; ++pos) {
            gin::game::RoomChat chat;
            chat.set_id(t.Id(pos));
            // Long text at even seats, short at odd ones.
            chat.set_messagecontext(pos % 2 ? "Good luck!" : "That was the luckiest hand that I have seen today!");
            t.Hear(CMD_S2C_GAME_CHAT, chat);
        }
        t.Pass(.8);
        shoot("06talk");
        t.Bet(0, 200);
        t.Turn(1);
        t.Bet(1, 200);
        t.Board({51, 52, 24});
        t.Pass(3);
        shoot("07flop");
        t.Turn(4);
        // All that seat 4 has left: 50 + 250 + 1400 make its 1700. What seats 0 and 2 bet later
        // goes into a side pot, 2000 each.
        t.Bet(4, 1400);
        t.Turn(0);
        t.Pass(1);
        click("ratioShowBtn_tr/root");
        t.Pass(.3);
        shoot("08odds");
        t.Bet(0, 1400);
        t.Turn(1);
        t.Fold(1);
        t.Turn(2);
        t.Bet(2, 1400);
        t.Board({53});
        t.Pass(2.5);
        t.Turn(0);
        t.Bet(0, 2000);
        t.Turn(2);
        t.Bet(2, 2000);
        t.Pass(.5);
        t.Board({67});
        t.Pass(2.5);
        shoot("09river");
        t.End({{{4, 0, false, {17, 33}}, {0, 5700, true, {49, 50}}, {2, 0, false, {29, 45}}},
               {{0, 4000, true, {49, 50}}, {2, 0, false, {29, 45}}}});
        // The waits must fit the show: 1.9 falls within the side pot, which comes first, and 2.8
        // more within the main pot.
        t.Pass(1.9);
        shoot("10side_pot");
        t.Pass(2.8);
        shoot("11main_pot");
        t.Pass(1);
        click("btnMenu_tr");
        t.Pass(.5);
        shoot("12menu");
        click("commonBtns_tr/selfcoin");
        t.Pass(.5);
        shoot("13buyin");
        t.NextHand();
        t.Pass(1);
        EXPECT_FALSE(t.Table().mServerOverData);
        shoot("14next");

        // All others give up; then the own player is away, and at last a guest at a table that plays.
        t.Begin(4, {17, 33});
        t.Pass(4);
        t.Turn(2);
        t.Fold(2);
        t.Turn(3);
        t.Bet(3, 100);
        t.Turn(4);
        t.Fold(4);
        t.Turn(0);
        click("btnMenu_tr");
        t.Pass(.5);
        click("BtnClose_tr");
        t.Pass(.5);
        shoot("15leave");
        click("btnClose_tr");
        t.Bet(0, 600);
        t.Turn(1);
        t.Fold(1);
        t.Turn(3);
        t.Fold(3);
        // The 850 are 50 and 600 from seat 0, the blind of 100 from seat 1 and 100 from seat 3. No
        // cards are shown, as nobody else is left.
        t.End({{{0, 850, true, {}}}});
        t.Pass(2.2);
        shoot("16all_folded");
        t.SetAway(0, true);
        t.Pass(.5);
        shoot("17away");
        t.players[0].mutable_info()->set_iswatcher(true);
        t.NextHand();
        // A watcher is dealt no cards.
        t.Begin(3, {});
        t.Pass(4);
        t.Turn(4);
        t.Pass(.5);
        shoot("18watching");
    }
}

}  // namespace
}  // namespace cr
