/*
 * Walks through the screens of the profile, tournament, matches and club and takes a picture of
 * each state. The tests play the server: Say delivers made-up answers, OpenView and Click move
 * through the pages, and Shot names the picture. Steps build on each other, so the order of
 * messages, clicks and openings matters; some answers must be there before a view opens, others
 * come after it. Two explicit expectations stand among the pictures: that a confirmed tip closes,
 * and that won and lost stand in reading order.
 */
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_social.pb.h"
#include "engine/widgets.h"
#include "lobby/entry_rig.h"
#include "lobby/shape_rig.h"
#include "lobby/view_inputs.h"
#include "profile/level_up.h"
#include "profile/match_data.h"
#include "profile/profile.h"

namespace cr {
namespace {

/// Every screen of this room, as players see it.
class ProfileLook : public PageLook<EntryRig> {
protected:
    // GetData runs before the base is constructed, so it has to be static.
    ProfileLook() : PageLook(GetData()) { RegistProfile(); }
    static std::string GetData() {
        // One folder serves all tests and lasts until the program ends; the file is written anew
        // for each.
        static const TemporaryFolder kFolder;
        kFolder.Write("version_1.txt", R"({"mVersionNum": "v.1.4.2"})");
        return kFolder.GetPath();
    }
};

TEST_P(ProfileLook, Settings) {
    gin::role::RetFriendList friends;
    // Short and long names in Latin, Devanagari and Arabic script show how each fits its label.
    const char* names[] = {"Meera", "Arjun Raghunathan of the Western Hills", "फ़राह", "عائشہ", "Tom", "Nadia", "Li"};
    for (int i = 0; i < 7; ++i) {
        auto& f = *friends.add_data();
        f.set_role(std::to_string(i));
        f.mutable_headinfo()->set_name(names[i]);
        f.mutable_headinfo()->set_icon(i + 1);
        f.set_exp(1000 * i);
        // Each friend has a quarter of the gold of the one before, from 3,100,000,000 down to
        // 756,835, so that amounts of many lengths appear.
        f.set_gold(3'100'000'000 >> (2 * i));
    }
    Say(eMsgId::CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    UIManager::Instance()->OpenView("setting_view");
    gin::role::RetFirebaseFriend chosen;
    // These are roles from the list above, where the role is the index: the second, fourth and
    // fifth friend.
    for (const char* role : {"1", "3", "4"}) chosen.add_frole(role);
    Say(eMsgId::CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST, chosen);
    Shot("settings");
    Click("tabInviteCode_tr");
    Shot("settings_code");
    Click("tabNotification_tr");
    Shot("settings_friends");
    Click("tabUser_tr");
    Click("btnTermsOfService_tr");
    Shot("settings_terms");
}

TEST_P(ProfileLook, Profile) {
    auto& own = Lobby().GetPlayer();
    own.set_exp(5000);
    own.set_win(412);
    own.set_lost(390);
    own.set_winmax(1'250'000);
    // Counted from the server's clock, so it lies ahead whenever the test runs.
    own.set_room_time(static_cast<int>(Lobby().ServerTime()) + 50'000);
    auto& season = *own.mutable_annexs()->mutable_seanson();
    season.set_seasonid(12);
    season.set_seasonlev(7);
    season.set_score(1010);
    season.set_timedescript("01/12 - 31/12/2026");
    // Taken after the fields and the season are filled in, because the season is a part of own,
    // and before the view opens.
    RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(own);
    UIManager::Instance()->OpenView("roleinfo_view_v2");
    gin::role::GetSeasonData data;
    data.set_role(own.roleid());
    *data.mutable_seanson() = season;
    data.mutable_seasonreward()->set_boxreward(0x0a);
    Say(eMsgId::CMD_S2C_ROLE_GET_SEASON_DATA, data);
    Shot("profile");
    Click("tabPerformance_tr");
    Shot("profile_results");
    Click("tabSeason_tr");
    gin::role::SeasonRankDataS2C ranking;
    // Rank 12 is the row with i = 11 below: level 19 - 3 = 16 and score 7000 - 1100 = 5900.
    ranking.set_myrank(12);
    const char* names[] = {"Meera", "Arjun Raghunathan", "फ़राह", "عائشہ", "Tom", "Nadia", "Li"};
    for (int i = 0; i < 50; ++i) {
        auto& row = *ranking.add_allranklist();
        row.set_rankindex(i + 1);
        row.mutable_headinfo()->set_name(names[i % 7]);
        row.mutable_headinfo()->set_icon(i % 12);
        row.mutable_headinfo()->set_avator("");
        // Three rows share each level, from 19 down to 3 in the last row, where 49 / 3 = 16.
        row.set_seasonlev(19 - i / 3);
        row.set_seasonscore(7000 - 100 * i);
    }
    Say(eMsgId::CMD_S2C_ROLE_PULL_SEASON_TOP_RANK, ranking);
    Shot("profile_season");
    Click("seasonRankHead_tr");
    Shot("profile_ladder");
    Click("btnCloseRules_tr");
    Click("tabInformation_tr");
    Click("informationNode_tr/headMask");
    Shot("profile_face");
    Click("btnCloseHeadIcon_tr");
    Click("lvStar_tr");
    Shot("profile_level");

    // A reference to the selected player, so the changes below turn the next profile into somebody
    // else's. The season data gets the same role.
    auto& other = RoleDisplayInfo::GetSelected();
    other.roleId = "7";
    other.name = "Meera of the Western Hills";
    data.set_role("7");
    // Closes everything and opens the profile afresh, since the selected player has changed; the
    // answers about friendship and season follow once it is open.
    auto openOther = [&](bool isFriend) {
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("lobby_view_v2");
        UIManager::Instance()->OpenView("roleinfo_view_v2");
        gin::common::FriendRequestStatus status;
        status.set_success(isFriend);
        Say(eMsgId::CMD_S2C_ROLE_RET_FRIEND_STATUS, status);
        Say(eMsgId::CMD_S2C_ROLE_GET_SEASON_DATA, data);
    };
    openOther(false);
    Shot("profile_other");
    gin::role::RetFriendList friends;
    // The friend list now names role 7 too, so it agrees with the status that openOther sends.
    friends.add_data()->set_role("7");
    Say(eMsgId::CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    openOther(true);
    Shot("profile_friend");
    Click("tabSendGift_tr");
    Shot("profile_gift");
    // A rise from index 9 to 10 with 1520 - 1460 = 60 points more, told before the view that shows
    // it is opened.
    gin::game::SeasonInfoUpdateData change;
    change.mutable_lastitem()->set_index(9);
    change.mutable_lastitem()->set_inttergralscore(1460);
    change.mutable_nowitem()->set_index(10);
    change.mutable_nowitem()->set_inttergralscore(1520);
    change.set_totalrewardsgold(20'000);
    Say(eMsgId::CMD_S2C_GAME_SEASON_INFO, change);
    UIManager::Instance()->CloseAll(false);
    UIManager::Instance()->OpenView("lobby_view_v2");
    UIManager::Instance()->OpenView("rankUpdate_view");
    Wait(2.7);
    Shot("rank");
    UIManager::Instance()->CloseAll(false);
    UIManager::Instance()->OpenView("lobby_view_v2");
    UIManager::Instance()->OpenView("newseasontip_view");
    Shot("new_season");
    Click("newseasontip_view/ViewNode_tr/detailNode/btnConfirm_tr");
    // The tip gets 0.6 seconds to go away after the click.
    Wait(0.6);
    EXPECT_FALSE(IsOpen("newseasontip_view"));
    // Set by hand, as LevelWatch does it, before OnShow reads it.
    lvup_view::level = 20;
    UIManager::Instance()->OpenView("lvup_view");
    // The card grows for 0.5 seconds and four fades of 0.5 follow, so everything is visible after
    // 2.5. The page starts to leave five seconds later.
    Wait(2.5);
    Shot("level_up");
}

TEST_P(ProfileLook, Tournament) {
    using enum eMsgId;
    SayStakes(PlayMethodType::Play_13PRIX, {{800, 2'000'000'000, 10}});
    // The phase ends 754 seconds ahead, which is 12 minutes and 34 seconds. Without an award the
    // message carries no reward.
    auto phase = [](int state, int award = 0) { Say(CMD_S2C_ROLE_PRIX_STATE, MakeTournament(state, 754, award)); };
    // 21 people and a pool of 105,000 make 5,000 for each.
    auto info = [](bool isSigned) { Say(CMD_S2C_ROLE_PRIX_SIGNUP_INFO, MakeSignUps(isSigned, 21, 105'000)); };
    phase(1);
    UIManager::Instance()->OpenView("dailyPrix_view1");
    info(false);
    Shot("tournament");
    Click("tabPerformance_tr");
    Shot("tournament_rules");
    Click("tabSeason_tr");
    Shot("tournament_places");
    info(true);
    phase(2);
    gin::role::PrixRankS2C ranking;
    ranking.set_gametype(100);
    const char* names[] = {"Meera", "Arjun Raghunathan", "फ़राह", "عائشہ", "Tom", "Nadia", "Li"};
    for (int i = 0; i < 18; ++i) {
        auto& row = *ranking.add_toprank();
        // The third row gets a role of its own and is copied into myrank below, so the list and
        // the player's own line agree: rank 3, 16,850 points, 13 wins.
        row.set_role(i == 2 ? "100001" : std::to_string(i));
        row.set_name(names[i % 7]);
        row.set_icon(i % 12);
        row.set_avator("");
        row.set_rankno(i + 1);
        row.set_scores(18'250 - 700 * i);
        // Neighbours share their number of wins, 14, 14, 13, 13 and so on, while their scores
        // differ.
        row.set_wintimes(14 - i / 2);
        row.set_totaltimes(20);
        row.set_lv(30 - i);
    }
    *ranking.mutable_myrank() = ranking.toprank(2);
    Say(CMD_S2C_ROLE_PRIX_RANK, ranking);
    Shot("tournament_ranking");
    phase(3, 26'250);
    Shot("tournament_award");
}

TEST_P(ProfileLook, Matches) {
    using enum eMsgId;
    const char* names[] = {"Tigers", "Arjun's Eleven of the Western Hills", "फ़राह", "عائشہ", "Zero Lag", "Comets"};
    gin::game::WinningGoalsData matches;
    for (int i = 0; i < 9; ++i) {
        // Starts are 80 seconds apart, from 754 to 1394 seconds ahead. Every third match,
        // beginning with the first, is E-SPORTS.
        auto m = MakeGame(i + 1, 754 + 80 * i, i % 3 ? "SOCCER" : "E-SPORTS");
        m.set_teama(names[i % 6]);
        m.set_teamb(names[(i + 1) % 6]);
        // Every second match has a handicap of 15 tenths, that is 1.5. The third is played for
        // gems, and the second has betting forbidden.
        m.set_atoconcede(i % 2 * 15);
        m.set_currencycategory(i == 2);
        m.set_bforbidbet(i == 1);
        *matches.add_data() = m;
    }
    UIManager::Instance()->OpenView("winning_goals_view");
    gin::game::WinningGoalsBetData bets;
    // As many as the bets that are still open in the log below.
    bets.set_unpublishedresultsnum(2);
    Say(CMD_S2C_RET_BET_WINNINGGOALS_DATA_BY_ROLE, bets);
    Say(CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, matches);
    Wait(1);  // the lobby has come in
    Click("main_btn2_disabled_tr");
    Shot("matches");
    Click("main_btn1_new_tr");
    Shot("matches_bet");
    UIManager::Instance()->CloseView("winningBetTip_view",
                                     Node::FindInScene("UGUI/Root/winningBetTip_view")->Get<UIBase>());
    Click("option6_tr");
    Shot("matches_help");
    Click("option4_tr");
    // An answer without matches brings up the empty page.
    Say(CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, gin::game::WinningGoalsData());
    Shot("matches_none");
    Click("option5_tr");
    gin::game::WinningGoalsBetLogData log;
    for (int i = 0; i < 8; ++i) {
        auto& bet = *log.add_data();
        // The assignment yields the bet's own copy, so the changes below leave matches alone.
        auto& m = *bet.mutable_race() = matches.data(i);
        bet.set_bettarget(1 + i % 2);
        bet.set_created("");
        // A start long past makes this match count as being played, while the first still counts
        // down.
        if (i == 1) m.set_matchsystemdate("1");
        if (i < 2) continue;
        m.set_datastate(3);
        m.set_ascore(20);
        // Gives 2, 0, 1 in turn after division by ten, against 2 for the other team, so the
        // results vary.
        m.set_bscore(i % 3 * 10);
    }
    // MatchLog drops a page whose number is not the one it asked for, and its first request is for
    // page 1.
    log.set_pagenum(1);
    log.set_perpagenum(20);
    log.set_totalnum(8);
    Say(CMD_S2C_RET_BET_LOG_WINNINGGOALS, log);
    Shot("matches_log");
    Frame();
    Node::FindInScene("UGUI/Root/winning_goals_view/main/myScrollView")->Get<ScrollView>()->SetPlace({1, .5f});
    Shot("matches_log2");
    UIManager::Instance()->CloseView("winning_goals_view");

    gin::role::QuizSeasonState season;
    // Began long ago and ends well ahead of the server's clock, so the season is running.
    season.set_starttime(1);
    season.set_endtime(Lobby().ServerTime() + 500'000);
    Say(CMD_S2C_QUIZ_RANK_STATE, season);
    UIManager::Instance()->OpenView("winningclub_view");
    gin::role::QuizRankS2C ranking;
    for (int i = 0; i < 12; ++i) {
        auto& row = *ranking.add_toprank();
        row.set_rankno(i + 1);
        row.set_name(names[i % 6]);
        row.set_icon(i);
        // Halves from row to row, from 1,234,567 to 602 in the twelfth.
        row.set_winmoney(1'234'567 >> i);
        row.set_wintimes(20 - i);
        row.set_losetimes(7 + i);
    }
    *ranking.mutable_myrank() = ranking.toprank(4);
    Say(CMD_S2C_RET_QUIZ_RANK, ranking);
    Shot("club");
    auto* results = Node::FindInScene("UGUI/Root/winningclub_view")
                        ->Find<Text>("ViewNode_tr/ranking_page_tr/rankingInfo/result_value");
    const bool isUrdu = GetParam().language == std::string("urd");
    auto getX = [&](const char* number) {
        // The place just behind the number's first digit.
        return results->GetCaret(static_cast<int>(results->GetText().find(number)) + 1).x;
    };
    // The player's own line is the fifth row, with 20 - 4 = 16 won and 7 + 4 = 11 lost. In Urdu
    // the 16 has to stand to the right of the 11, elsewhere to the left.
    EXPECT_EQ(getX("16<") > getX("11<"), isUrdu) << "as \"won / lost\" is read";
    Click("tabPerformance_tr");
    Shot("club_rules");
    Click("tabInformation_tr");
    Shot("club_winnings");
}

// Runs every test above once for each phone shape.
INSTANTIATE_TEST_SUITE_P(Shapes, ProfileLook, testing::ValuesIn(kPhoneShapes));

}  // namespace
}  // namespace cr
