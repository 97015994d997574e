/*
 * Plays the tournament page by sending it phases, sign-ups and rankings as the server would, then
 * checks its button, advice, prizes and places. What the page offers depends on several messages
 * together, so the helpers send them apart and a test can change one while the rest stand. Further
 * tests press the button repeatedly to see that one request goes out at a time, and read the prize
 * bands and the recycled list. Time runs in the rig through Wait, which is how countdowns and
 * missing answers are tried.
 */
#include "engine/widgets.h"
#include "lobby/entry_rig.h"
#include "lobby/view_parts.h"
#include "profile/match_data.h"
#include "profile/profile.h"

namespace cr {
namespace {

using enum eMsgId;

class TournamentTest : public EntryRig {
protected:
    static constexpr const char* kView = "dailyPrix_view1/ViewNode_tr/";

    TournamentTest() {
        RegistProfile();
        SayStakes(PlayMethodType::Play_13PRIX, {{800, 2'000'000'000, 10}});
    }
    static void SayPhase(int state, int seconds = 1000, int award = 0) {
        Say(CMD_S2C_ROLE_PRIX_STATE, MakeTournament(state, seconds, award));
    }
    static void SayInfo(bool isSigned) { Say(CMD_S2C_ROLE_PRIX_SIGNUP_INFO, MakeSignUps(isSigned, 8, 100'001)); }
    // chips belong to the player's own record, which has place -1. The others hold 9000 chips each
    // and take places 1, 2 and so on. An empty own makes a record that belongs to nobody.
    static void SayRank(int chips, int others = 0, const char* own = "100001") {
        gin::role::PrixRankS2C answer;
        answer.set_gametype(100);
        auto add = [](gin::role::PrixRankRecord& r, const std::string& role, int chips, int place) {
            r.set_role(role);
            // The name carries a format mark and a tag on purpose: it has to appear on the page
            // letter for letter.
            r.set_name("{0} <b>" + role);
            r.set_icon(-7);
            r.set_avator("");
            r.set_rankno(place);
            r.set_scores(chips);
            r.set_wintimes(3);
            r.set_totaltimes(4);
            r.set_lv(9);
        };
        add(*answer.mutable_myrank(), own, chips, -1);
        for (int i = 0; i < others; ++i) add(*answer.add_toprank(), std::to_string(i), 9000, i + 1);
        Say(CMD_S2C_ROLE_PRIX_RANK, answer);
    }
    void Press() { Click(std::string(kView) + "btn_policy_tr"); }
};

TEST_F(TournamentTest, OneButtonForWhatCanBeDone) {
    // An empty button or advice means that the node must be hidden. No row expects both, and the
    // last two expect neither.
    struct Case {
        int state, seconds;
        bool isSigned;
        int chips, award;
        const char *button, *advice;
    };
    SayPhase(1);
    UIManager::Instance()->OpenView("dailyPrix_view1");
    // The rows differ in one thing at a time where they can. In state 2 with 1000 seconds left, a
    // signed player with 9000 chips gets the button and one with 4999 gets advice; with 100
    // seconds left 9000 is no help either. State 77 is unknown to the page and must offer nothing.
    for (const Case& c :
         {Case{1, 1000, false, 0, 0, "PRIX_BUTTON_1", ""}, Case{1, 1000, true, 0, 0, "", "PRIX_TIPS_7"},
          Case{2, 1000, true, 9000, 0, "PRIX_BUTTON_2", ""}, Case{2, 1000, true, 4999, 0, "", "PRIX_BUTTON_7"},
          Case{2, 1000, false, 9000, 0, "", "PRIX_TIPS_8"}, Case{2, 100, true, 9000, 0, "", "PRIX_TIPS_11"},
          Case{3, 100, true, 9000, 0, "", "PRIX_TIPS_10"}, Case{3, 100, true, 9000, 500, "PRIX_BUTTON_3", ""},
          Case{0, 0, true, 9000, 0, "", ""}, Case{77, 100, true, 9000, 0, "", ""}}) {
        SCOPED_TRACE(fmt::format("state {} {}", c.state, c.seconds));
        SayPhase(c.state, c.seconds, c.award);
        SayInfo(c.isSigned);
        SayRank(c.chips);
        Frame();
        EXPECT_EQ(IsShown(std::string(kView) + "award_page_tr"), c.state != 2);
        EXPECT_EQ(IsShown(std::string(kView) + "btn_policy_tr"), *c.button != 0);
        EXPECT_EQ(IsShown(std::string(kView) + "tips_txt"), *c.advice != 0);
        if (*c.button) {
            EXPECT_EQ(TextAt(std::string(kView) + "btn_policy_tr/btn_policy_txt"), Localization::GetStr(c.button));
        }
        if (*c.advice) {
            EXPECT_EQ(TextAt(std::string(kView) + "tips_txt"), Localization::GetStr(c.advice));
        }
    }
    // What the last minutes hid comes back with the award, and time runs while one looks.
    SayPhase(2, 182);
    SayInfo(true);
    SayRank(9000);
    // A ranking without a role must not replace the player's 9000 chips, so the button stays.
    SayRank(0, 0, "");  // nobody's
    EXPECT_TRUE(IsShown(std::string(kView) + "btn_policy_tr"));
    // The button is there with 182 seconds left and gone at about 179, though no message comes in
    // between.
    Wait(3);
    EXPECT_FALSE(IsShown(std::string(kView) + "btn_policy_tr"));
    SayPhase(3, 100, 500);
    EXPECT_TRUE(IsShown(std::string(kView) + "btn_policy_tr"));
    SayRank(0);
    // The zero chips sent before belong to the finished tournament. Passing through states 1 and 2
    // must drop them, and the record without a role must not bring them back.
    for (int state : {1, 2}) SayPhase(state);
    SayRank(0, 0, "");
    EXPECT_TRUE(IsShown(std::string(kView) + "btn_policy_tr")) << "out of the last one, not of the next";
}

TEST_F(TournamentTest, EachThingIsAskedForOnce) {
    SayPhase(1);
    UIManager::Instance()->OpenView("dailyPrix_view1");
    SayInfo(false);
    Wait(0.5);
    // Reading the requests also removes them, so each call counts those sent since the last one.
    auto signUps = [this] { return Asked<gin::role::PrixSignUpC2S>(CMD_C2S_ROLE_PRIX_SIGNUP).size(); };
    // Nine gems are one too few: a tip and no request. Ten are just enough.
    Lobby().GetPlayer().set_gem(9);
    Press();
    EXPECT_EQ(signUps(), 0u);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("PRIX_TIPS_6")));
    Lobby().GetPlayer().set_gem(10);
    // The second press comes before an answer and must send nothing.
    Press();
    Press();
    EXPECT_EQ(signUps(), 1u);
    gin::role::PrixSignUpS2C answer;
    answer.set_gametype(100);
    answer.set_result(166);
    Say(CMD_S2C_ROLE_PRIX_SIGNUP, answer);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("TIPS_LACK_GEM_2")));
    Press();
    EXPECT_EQ(signUps(), 1u) << "refused, and tried again";
    Say(CMD_S2C_ROLE_PRIX_SIGNUP, answer, 1);
    Press();
    Wait(6);  // no answer
    Press();
    // Both presses above count: the first went out because an answer had come, the second because
    // six seconds had passed without one.
    EXPECT_EQ(signUps(), 2u);
    answer.set_result(0);
    Say(CMD_S2C_ROLE_PRIX_SIGNUP, answer);
    EXPECT_TRUE(IsOpen("comPopWindow_view"));
    // The first text is kept to compare with the one two seconds later, which must have changed
    // with the countdown.
    const std::string words = "comPopWindow_view/ViewNode_tr/contentNode/content_txt", first = TextAt(words);
    Wait(2);
    EXPECT_NE(TextAt(words), first) << "time runs in the box, too";
    Click("comPopWindow_view/ViewNode_tr/btnSure_tr");
    Wait(0.5);

    SayPhase(3, 100, 26'000);
    Wait(2);
    Press();
    Press();
    EXPECT_EQ(Asked<gin::role::PrixGetRewardC2S>(CMD_C2S_ROLE_PRIX_GET_REWARD).size(), 1u);
    gin::role::PrixGetRewardS2C award;
    award.set_gametype(100);
    award.set_result(0);
    // The button is checked before each answer and so shows what the previous one did. It is still
    // there after 0 gold, gone after 26,000, and an answer of 500 still brings its tip.
    for (int gold : {0, 26'000, 500}) {
        EXPECT_EQ(IsShown(std::string(kView) + "btn_policy_tr"), gold != 500) << "it waits until it is given";
        award.set_gold(gold);
        Say(CMD_S2C_ROLE_PRIX_RET_REWARD, award);
        EXPECT_EQ(TipsMessage::IsHas(Localization::Format("LOBBY_REWARD_4", Amount(gold))), gold > 0);
    }

    // It opens by itself when the tables open, and is there once.
    SayPhase(2);
    // The page is asked for once more although the phase has opened it, and the scene must still
    // hold a single one.
    UIManager::Instance()->OpenView("dailyPrix_view1");
    Frame();
    int open = 0;
    for (Node* view : Node::FindInScene("UGUI/Root")->GetChildren()) open += view->GetName() == "dailyPrix_view1";
    EXPECT_EQ(open, 1);
}

TEST_F(TournamentTest, PrizesAndPlaces) {
    const std::string places = std::string(kView) + "ranking_page_tr/";
    SayPhase(1);
    UIManager::Instance()->OpenView("dailyPrix_view1");
    Wait(0.5);
    Click("tabSeason_tr");
    EXPECT_TRUE(IsShown(places + "ranking_tip_txt"));
    // 36,000 seconds are ten hours, hence the "10:" below. The rest of the text is left out
    // because it runs on.
    SayPhase(2, 36'000);
    EXPECT_FALSE(IsShown(places + "ranking_tip_txt"));
    SayInfo(true);
    SayRank(9000, 7);
    EXPECT_EQ(TextAt(std::string(kView) + "endTime_end_txt/endTime_txt").substr(0, 3), "10:");
    const Node* bands = Node::FindInScene("UGUI/Root/" + std::string(kView) + "award_page_tr/award_c_tr");
    std::string all;
    // The bands are read in the order of their nodes, so a right prize in the wrong place fails as
    // well. The first prize fits a quarter of the 100,001 from SayInfo, 25,000.25, with the
    // fraction dropped.
    for (Node* band : bands->GetChildren())
        all += band->Find<Text>("ranking_text")->GetText() + ":" + band->Find<Text>("aw_value")->GetText() + " ";
    EXPECT_EQ(all, "1:25,000 2:15,000 3:10,000 4-10:3,000 11-30:800 31-60:430 ");
    auto* list = Node::FindInScene("UGUI/Root/" + places + "ranking_v_tr")->Get<RecyclingList>();
    // The list has 20 rows though the ranking brought seven others. Row 19 therefore has no player
    // and must show its invalid part.
    EXPECT_EQ(list->GetCount(), 20);
    Wait(0.5);
    ASSERT_TRUE(list->GetRow(0));
    EXPECT_EQ(list->GetRow(0)->Find<Text>("valid/name_value")->GetText(), "{0} <b>0");
    // The list is scrolled to its end and given time to fill, since a row out of sight may not
    // exist. That is also why GetRow is asserted before it is used.
    list->Get<ScrollView>()->SetPlace({1, 0});
    Wait(0.5);
    ASSERT_TRUE(list->GetRow(19));
    EXPECT_TRUE(list->GetRow(19)->Find("invalid")->IsActive());
}

}  // namespace
}  // namespace cr
