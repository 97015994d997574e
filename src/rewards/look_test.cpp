/*
 * Brings the room's screens into chosen states and takes a picture of each, once for every shape
 * that EveryShape gives. Server messages are faked with Say, then a view is opened by name, shot
 * and usually closed before the next. State is shared within a test: what a message, an annex
 * field or a loaded video sets stays for the later pictures, so the order of the steps matters.
 */
#include "contracts/role_social.pb.h"
#include "lobby/award.h"
#include "lobby/rewards.h"
#include "lobby/shape_rig.h"
#include "rewards/inner_dial.h"
#include "rewards/rewards_rig.h"

namespace cr {
namespace {

/// Every screen of this room, as players see it.
class RewardsLook : public PageLook<RewardsRig> {
protected:
    // A failed ASSERT_TRUE leaves only this helper, not the test, so a view that does not open
    // costs its own picture and the later ones are still tried.
    void Show(const char* view, const std::string& name = "") {
        ASSERT_TRUE(Open(view)) << view;
        Shot(name.empty() ? view : name);
        UIManager::Instance()->CloseAll(false);
    }
    // The first got steps are collected, and the next one carries the wait. SayLadder(3, 754)
    // marks steps 0 to 2 as gained and gives step 3 the 754. The amounts run 1000, 5, 3000, 5,
    // 5000, with the type alternating.
    static void SayLadder(int got, int wait) {
        gin::role::RewardFromAds videos;
        for (int i = 0; i < 5; ++i) {
            auto& step = *videos.add_itemlist();
            step.set_rewardtype(i % 2);
            step.set_rewardnum(i % 2 ? 5 : 1000 * (i + 1));
            step.set_isgained(i < got);
            step.set_surplustime(i == got ? wait : 0);
        }
        videos.set_gainfinsh(false);
        videos.set_resetsurplustime(40'000);
        Say(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, videos);
    }
};

TEST_P(RewardsLook, Gifts) {
    ShowAward(false, 12'500);
    Wait(1);
    Shot("award");
    UIManager::Instance()->CloseAll(false);
    ShowAward(true, 5);
    Wait(1);
    Shot("award_gems");
    UIManager::Instance()->CloseAll(false);
    // Must come before video.Loaded(), which changes what this same view shows; hence the name of
    // its own.
    Show("sevenDayDaily_view", "days_loading");
    video.Loaded();
    Show("sevenDayDaily_view");
    Show("broke_help_view");
    SayLadder(1, 0);
    Show("rewardsFromAds_view");
    SayLadder(3, 754);
    Show("rewardsFromAds_view", "ladder_waits");
    Annex().set_todayboard(3);
    Annex().set_onlinereward(1);
    Show("allActive_view");
    Show("fbreward_view");
    // Not through Show, because the code is to arrive while the view is open and before the
    // picture.
    Open("share_view");
    gin::role::InvitationCodeReward code;
    code.set_code("100001");
    Say(eMsgId::CMD_S2C_ROLE_RET_INVATATION_CODE, code);
    Shot("share_view");
}

TEST_P(RewardsLook, Wheels) {
    gin::role::ActiveIsOpen open;
    auto& activity = *open.add_activeinfo();
    activity.set_type(1);
    activity.set_time(30'000);
    Say(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_OPEN, open);
    Lobby().GetPlayer().set_exp(5000);
    Annex().set_reward(4);
    Open("lobby_view_v2");
    Shot("lobby", 1.1);
    gin::role::ReturnRouletteInfo info;
    for (int done : {5, 1, 600, 5, 1, 600}) info.add_task(done);
    info.set_success(true);
    Say(eMsgId::CMD_S2C_ROLE_RETURN_ROULETTE_INFO, info);
    EXPECT_EQ(Rewards::Get().spinTaskStateList.size(), 6u);
    Open("dial_view");
    Wait(3);
    Shot("dial_view");
    Click("btnRules_tr");
    Click("rulesItem0_tr");
    Shot("dial_rules");
    UIManager::Instance()->CloseAll(false);
    Annex().set_reward(0);
    for (auto& [name, rows] :
         {std::pair("dial_last", std::vector{5, 15}), std::pair("dial_again", std::vector{5, 14, 7, 16})}) {
        Rewards::Get().lastRewardIndexList = rows;
        Open("dial_view");
        Wait(1);
        Shot(name);
        UIManager::Instance()->CloseAll(false);
    }
    innerDial_view::Instance()->Open();
    Shot("inner_dial");
    innerDial_view::Close();

    Lobby().GetPlayer().set_win(3);
    gin::role::S2CLuckySpinData spin;
    spin.mutable_spindata()->set_outerdiskid(31);
    spin.mutable_spindata()->set_innerdiskid(45);
    spin.mutable_spindata()->set_outerdiskhitpos(4);
    spin.mutable_spindata()->set_innerdiskhitpos(4);
    Say(eMsgId::CMD_S2C_ROLE_LUCKY_SPIN_DATA, spin);
    Wait(.3);
    EXPECT_TRUE(IsOpen("luckSpin_view"));
    Shot("luckSpin_view");
    // The wheel has not been spun yet, so closing asks first; the last picture is of that
    // question.
    Click("luckSpin_view/ViewNode_tr/spinNode_tr/btnClose_tr");
    Wait(.5);
    Shot("luckSpin_question");
}

INSTANTIATE_TEST_SUITE_P(Shapes, RewardsLook, EveryShape());

}  // namespace
}  // namespace cr
