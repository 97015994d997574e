/*
 * Plays one scripted game for each screen shape and language in kLookShapes and takes a picture at
 * every stage. Only two things are checked by the test itself, that the view exists and that the
 * next round clears the end flag; the rest is judged by eye. One table lives through all the steps
 * of a shape, so each step builds on what the earlier ones left behind, and the times given to
 * Pass decide how far the animations are in a picture.
 */
#include "games/teenpatti/scripted_patti.h"
#include "lobby/shape_rig.h"

namespace cr {
namespace {

TEST(PattiLook, EveryStage) {
    const char* folder = GetShotsFolder();
    for (const LookShape& s : kLookShapes) {
        SCOPED_TRACE(fmt::format("{} {}", s.width, s.language));
        ScriptedPatti t(s.width, s.height, s.language, folder);
        const Shots shoot{folder, t.robot, s};
        // Names differ in length and script and sums in digits, to show how the heads fit them.
        t.Sit(0, "Asha", 3, 12'500);
        t.Sit(1, "Meera", 1, 24'600);
        t.Sit(2, "Callum O'Sullivan", 2, 8'150);
        t.Sit(3, "小明", 4, 1'250'300);
        t.Sit(4, "Vikram Raghunathan", 6, 17'300);
        t.Enter();
        // Ends the whole test, further shapes included, as nothing after it works without a view.
        ASSERT_TRUE(t.Table().mView);
        t.Pass(1.5);
        shoot("01wait");
        t.Begin();
        t.Pass(.5);
        shoot("02boot");
        t.Pass(2.2);
        shoot("03deal");
        t.Pass(3);
        t.Turn(4);
        t.Raise(4, 100, false);
        t.Pass(.2);
        t.See(3);
        shoot("04rival");
        t.Turn(0);
        t.Pass(1);
        shoot("05blind");
        t.See(0, {65, 66, 67}, 4);
        t.Pass(2);
        shoot("06seen");
        t.Raise(0, 200, true);
        t.SetMoney(0, 12'250);
        t.Turn(1);
        t.Pack(1);
        t.Turn(2);
        t.See(2);
        t.Raise(2, 400, true);
        t.Turn(3);
        t.Ask(3, 2);
        t.Pass(.5);
        shoot("07request");
        t.Pass(1.5);
        shoot("08thinks");
        t.Answer(2, true);
        t.Pass(.8);
        shoot("09agreed");
        t.Turn(3);
        // Now the own seat is asked, which shows other parts of the screen than seat 2 did.
        t.Ask(3, 0);
        t.Pass(2);
        shoot("10asked");
        t.Answer(0, true);
        t.ShowHand(0, {65, 66, 67}, 4);
        t.ShowHand(3, {20, 36, 55}, 1);
        t.Pass(1.3);
        shoot("11compared");
        t.Pass(2);
        t.Compare(3, 0, 0, 400, true);
        t.Pass(.9);
        shoot("12beaten");
        t.Turn(4);
        t.Pack(4);
        t.End(0, {{0, {65, 66, 67}, 4}, {2, {17, 33, 50}, 1}}, true);
        t.SetMoney(0, 13'532);
        t.Pass(1.4);
        shoot("13forced");
        t.Pass(2.2);
        shoot("14result");
        t.Pass(1);
        shoot("15paid");
        t.robot.Do("click btnMenu_tr");
        t.Pass(.5);
        shoot("16menu");
        t.NextRound();
        t.Pass(1);
        EXPECT_FALSE(t.Table().mIsGameEnd);
        shoot("17next");

        for (int pos : {0, 2}) t.SetAway(pos, true);
        gin::game::RoomChat chat;
        chat.set_id(t.Id(1));
        chat.set_messagecontext("What a hand!");
        t.Hear(CMD_S2C_GAME_CHAT, chat);
        gin::game::DynamicChat face;
        // Both seats send the same item, but only seat 3 sends it animated.
        for (int pos : {3, 4}) {
            face.set_id(t.Id(pos));
            face.set_item(2);
            face.set_isanimation(pos == 3);
            t.Hear(CMD_S2C_GAME_DYNAMIC_CHAT, face);
        }
        t.Pass(1);
        shoot("18away");
        t.SetAway(0, false);
        t.players[0].mutable_info()->set_iswatcher(true);
        t.Enter();
        t.Begin();
        t.Pass(6);
        t.Turn(2);
        t.Pass(1);
        shoot("19watch");

        t.players[0].mutable_info()->set_iswatcher(false);
        // Leaves seats 0 to 2, so the gem table is also seen with two empty seats.
        t.players.resize(3);
        t.Enter<TeenPattiGemEntry>();
        t.Pass(1.5);
        shoot("20gems");
    }
}

}  // namespace
}  // namespace cr
