/*
 * Takes pictures of the pages between the lobby and a table, in several phone shapes. The tests
 * feed the client with server messages or write into its shared state, open a view and shoot it.
 * One of them also checks directly on which side a part of the invitation stands.
 */
#include "contracts/role_compete.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/small_widgets.h"
#include "engine/platform.h"
#include "lobby/entry_rig.h"
#include "lobby/game_choice.h"
#include "lobby/horse_lamp.h"
#include "lobby/offers.h"
#include "lobby/people.h"
#include "lobby/private_table_purchase.h"
#include "lobby/rewards.h"
#include "lobby/round_detail_view.h"
#include "lobby/shape_rig.h"

namespace cr {
namespace {

/// Every view on the way to a table, as players see it.
class EntryLook : public PageLook<EntryRig> {
protected:
};

TEST_P(EntryLook, Lobby) {
    // These fields are written straight into the client's state, while the season, tournament,
    // stakes and videos below arrive as messages and run through their handlers.
    auto& player = Lobby().GetPlayer();
    player.set_gold(1'250'300);
    player.set_exp(5000);
    player.mutable_headinfo()->set_name("Asha Raghunathan");
    People::Get().unread = 7;
    People::Get().SetBlessRedPoint(true);
    Rewards::Get().mRedPointFreshs[eRedPointEnum::eSeasonRewards] = true;
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds, so each part of the time has something to
    // show.
    Offers::Get().mCoolEndTime = Lobby().ServerTime() + 3725;
    gin::role::QuizSeasonState season;
    // Longer than a day: 100,000 seconds are 1 day, 3 hours, 46 minutes and 40 seconds.
    season.set_endtime(Lobby().ServerTime() + 100'000);
    Say(eMsgId::CMD_S2C_QUIZ_RANK_STATE, season);
    gin::role::PrixState tournament;
    tournament.set_gametype(100);
    // Not kPlaying, so RefDailyPrix stores the state without announcing a start.
    tournament.set_state(1);
    tournament.set_endsec(Lobby().ServerTime() + 7000);
    Say(eMsgId::CMD_S2C_ROLE_PRIX_STATE, tournament);
    SayStakes(PlayMethodType::Play_13PRIX, {{100, 2'000'000'000, 10}});
    Platform::Get().video->Load();
    Wait(2);
    gin::role::RewardFromAds videos;
    videos.set_gainfinsh(false);
    videos.set_resetsurplustime(9000);
    auto& video = *videos.add_itemlist();
    video.set_rewardtype(0);
    video.set_rewardnum(100);
    video.set_isgained(false);
    video.set_surplustime(90);
    Say(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
    // The lobby is opened anew once all the news is in, so it starts from the full state.
    UIManager::Instance()->CloseAll(false);
    UIManager::Instance()->OpenView("lobby_view_v2");
    HorseLampTips::Open(Localization::Format("LOBBY_MARQUEE_1", "Meera", "250,000"));
    Wait(6);
    Shot("lobby");

    gin::role::AnnouncementItem news;
    news.set_body(
        "Tonight at eight the big tournament begins. Everybody who sits down gets 10,000 chips to play with, and the "
        "best ten share the pot.\n\nRead more at https://cards.example/tonight or look for #BigNight everywhere.");
    UIManager::Instance()->OpenView("lobby_notice_view", {news});
    Shot("notice");
    UIManager::Instance()->CloseAll(false);
    // CloseAll comes before this, so the lobby has to be opened again to lie behind the tips.
    UIManager::Instance()->OpenView("lobby_view_v2");
    UIManager::Instance()->OpenView("newGameTips_view");
    Shot("tips");
}

TEST_P(EntryLook, Stakes) {
    UIManager::Instance()->OpenView("PlayInfo_view", {PlayMethodType::Play_13});
    // Still fits a 32-bit int, whose limit is 2,147,483,647.
    constexpr int kMost = 2'000'000'000;
    // Here the page is open before its stakes arrive; in the loop below they come first.
    SayStakes(PlayMethodType::Play_13, {{800, 100'000, 10},
                                        {4000, 500'000, 50},
                                        {16'000, 2'000'000, 200},
                                        {80'000, kMost, 1000},
                                        {400'000, kMost, 5000},
                                        {1'600'000, kMost, 20'000}});
    gin::role::WinRateRankItem ranking;
    ranking.set_respgametype(2);
    // Latin, Devanagari and Arabic script, so the rows hold letters of different height and
    // direction.
    const char* names[] = {"Meera", "Arjun Raghunathan", "फ़राह", "عائشہ", "Tom", "Nadia", "Li"};
    for (int i = 0; i < 7; ++i) {
        auto& row = *ranking.add_winranklist();
        row.set_rank(i + 1);
        row.set_headicon(i + 1);
        row.set_headavator("");
        row.set_playername(names[i]);
        // Falls from 713 in the first row to 527 in the seventh.
        row.set_winrate(713 - 31 * i);
        row.set_area(i);
    }
    Say(eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO, ranking);
    Shot("stakes");
    for (auto [game, name] : {std::pair(PlayMethodType::Play_Gin, "gin"),
                              {PlayMethodType::Play_TeenPattiGem, "gems"},
                              {PlayMethodType::Play_Texas, "holdem"}}) {
        // Closes the page of the game before, so that each picture is of a newly opened one.
        UIManager::Instance()->CloseAll(false);
        SayStakes(game, {{100, 100'000, 50}, {4000, kMost, 20'000}, {400'000, kMost, 10'000'000}});
        UIManager::Instance()->OpenView("PlayInfo_view", {game});
        Shot(fmt::format("stakes_{}", name));
    }
    UIManager::Instance()->CloseAll(false);
    Lobby().GetPlayer().set_room_time(1'040'000);
    SayStakes(PlayMethodType::Play_13, {{800, kMost, 10}, {4000, kMost, 50}, {16'000, kMost, 200}});
    UIManager::Instance()->OpenView("PlayInfo_view", {PlayMethodType::Play_Private});
    Shot("private");
}

TEST_P(EntryLook, PrivateTables) {
    gin::role::PrivateGameInviteNotify invite;
    invite.set_game_id(42);
    auto& host = *invite.mutable_host_info();
    host.set_roleid("7");
    host.set_gold(1'250'000);
    host.set_exp(5000);
    host.mutable_headinfo()->set_name("Meera Krishnan");
    host.mutable_headinfo()->set_icon(2);
    auto& detail = *invite.mutable_game_detail();
    detail.set_game_type(2);
    detail.set_point2glod(0);
    // The same id as the roleid above, so the table belongs to the one who invites.
    detail.set_host("7");
    SayStakes(PlayMethodType::Play_13, {{800, 2'000'000'000, 10}});
    Say(eMsgId::CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY, invite);
    Wait(0.5);
    Shot("invitation");
    const float x = Node::FindInScene("UGUI/Root/private_room/ViewNode_tr/left_tr")->GetLocalPosition().x;
    // Both sides must agree: x is positive just when the language reads from right to left.
    EXPECT_EQ(x > 0, Mirrored::IsRightToLeft()) << "who is asked stands where the words begin";
    UIManager::Instance()->CloseAll(false);
    UIManager::Instance()->OpenView("privateTablePurchase_view");
    Shot("table_time");
    UIManager::Instance()->CloseAll(false);
    UIManager::Instance()->OpenView("lobby_view_v2");
    // Opened over the lobby, unlike the purchase page before it.
    innerPrivatePurchase_view::Open();
    Shot("table_time_inside");
}

TEST_P(EntryLook, BeforeATable) {
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_13;
    GameChoice::Get().mCurPointScore = 50;
    UIManager::Instance()->OpenView("roundDetail_view");
    Shot("room");
    UIManager::Instance()->HideView("roundDetail_view");
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_Gin;
    Visit::Get().SetSeat(std::make_shared<gin::role::MatchRsp>(MakeMatch(3)), true);
    GinEntryUtil::mGinMatchInfo()->mutable_game_detail()->set_score(50);
    UIManager::Instance()->OpenView("roundDetail_view");
    Wait(1);
    Shot("room_waiting");
    gin::common::PlayerInfo rival;
    rival.set_gold(1'250'300);
    rival.set_exp(5000);
    rival.mutable_headinfo()->set_name("Meera Krishnamurthy");
    rival.mutable_headinfo()->set_icon(4);
    // The function owns a copy of the rival, and the message below tells the open page that there
    // is news.
    WaitingTable::Get().GetRivals = [rival] { return std::vector{rival}; };
    Tell(eMsg::eFreshPlayer);
    Shot("room_rival");
    // The function lives in shared state, so without this the next phone shape would start with a
    // rival already there.
    WaitingTable::Get() = {};
}

// A new entry in kPhoneShapes adds four runs, one for each test above.
INSTANTIATE_TEST_SUITE_P(Shapes, EntryLook, testing::ValuesIn(kPhoneShapes));

}  // namespace
}  // namespace cr
