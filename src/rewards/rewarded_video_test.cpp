/*
 * Checks when AdMobMgr loads, shows and pays, first with a fake video whose events the tests send
 * by hand, then with the house's own clip. The first load has already been asked for when a test
 * begins, so loads starts at 1 and a close adds the next. claims counts the payments, and Wait
 * lets patience and retries run out.
 */
#include "rewards/rewards_rig.h"

namespace cr {
namespace {

class VideoTest : public RewardsRig {
protected:
    int claims = 0;
    void Play() {
        AdMobMgr::Instance()->PlayAdmob([this] { ++claims; });
    }
    bool IsBusy() {
        Frame();
        return MsgHideView::IsShowing();
    }
    static bool HasGivenUp() { return TipsMessage::IsHas(Localization::GetStr("WATCH_tips_3")); }
};

TEST_F(VideoTest, PaysOnceForEachThatWasWatched) {
    video.Loaded();
    EXPECT_TRUE(AdMobMgr::Instance()->isLoaded());
    Play();
    EXPECT_EQ(video.shows, 1);
    EXPECT_FALSE(IsBusy());
    EXPECT_EQ(claims, 0) << "not before it was watched";
    video.Watched();
    video.tell({IRewardedVideo::eRewarded});
    EXPECT_EQ(claims, 1);
    EXPECT_EQ(video.loads, 2) << "the next one";
    video.Loaded();
    Play();
    video.tell({IRewardedVideo::eClosed});
    EXPECT_EQ(claims, 1) << "turned off";

    video.Loaded();
    Play();
    Lobby().GetPlayer().set_roleid("another");  // who has logged in meanwhile
    video.Watched();
    EXPECT_EQ(claims, 1);
}

TEST_F(VideoTest, ComesWhenItIsLoadedInTime) {
    Play();
    EXPECT_TRUE(IsBusy());
    Wait(2);
    Play();  // the first one's patience must not end the second
    // Now at 6 seconds: the first patience would have ended at 5, the second lasts until 7.
    Wait(4);
    EXPECT_TRUE(IsBusy());
    video.Loaded();
    EXPECT_EQ(video.shows, 1);
    EXPECT_FALSE(IsBusy());
    // Goes past the 7 seconds, to show that the loaded video has stopped the timer.
    Wait(6);
    EXPECT_FALSE(HasGivenUp());
    video.Watched();

    Play();
    Wait(5.2);
    EXPECT_TRUE(HasGivenUp());
    EXPECT_FALSE(IsBusy());
    video.Loaded();
    EXPECT_EQ(video.shows, 1) << "too late: the player taps again";
}

TEST_F(VideoTest, FailuresAreTriedAgainEverMoreRarely) {
    for (int i = 0; i < 8; ++i) {
        const int loads = video.loads;
        // Pauses of 1, 2, 4, 8, 16, 32, 60 and 60 seconds, each looked at half a second before its
        // end and 0.2 after.
        const double wait = std::min(60, 1 << i);
        video.tell({IRewardedVideo::eFailed, "no network"});
        Wait(wait - .5);
        EXPECT_EQ(video.loads, loads) << i;
        Wait(.7);
        EXPECT_EQ(video.loads, loads + 1) << i;
    }
    video.tell({IRewardedVideo::eFailed});
    const int loads = video.loads;
    Play();
    EXPECT_EQ(video.loads, loads + 1) << "a player does not wait a minute";
}

/// The house's own clip, to its end and not.
TEST_F(VideoTest, TheClipPaysOnlyWhoWatchesIt) {
    // AdMobMgr takes the platform's video in its Init, so it has to be made anew once the clip is
    // installed.
    AdMobMgr::StaticRelease();
    ShowOwnVideos("");
    AdMobMgr::Instance();
    for (bool watches : {false, true}) {
        claims = 0;
        // Without an address a load takes 0.1 seconds. In the second round it is the load that the
        // first round's close set off.
        Wait(.5);
        ASSERT_TRUE(AdMobMgr::Instance()->isLoaded());
        Play();
        Wait(4);
        const std::string clip = "top_view/own_video/own_video(Clone)/";
        EXPECT_EQ(TextAt(clip + "left_tr/left_txt"), "Your reward in 6 s");
        if (watches)
            Wait(6.3);
        else
            Click(clip + "btnClose_tr");
        Wait(.2);
        EXPECT_FALSE(IsOpen(clip + "btnClose_tr"));
        // 0 for the clip that was turned off, 1 for the one seen to its end.
        EXPECT_EQ(claims, watches);
    }
}

}  // namespace
}  // namespace cr
