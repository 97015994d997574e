/*
 * Keeps a rewarded video loading or loaded, and pays the player who asked for it. PlayAdmob shows
 * a ready video at once; otherwise it puts up the waiting sign, and OnAdLoaded shows the video if
 * it comes in time. OnNews turns the platform's events into state: a close starts the next load, a
 * failure a delayed retry. mCanPlay_ tells whether somebody waits and mPlayer who asked, so that
 * another account is not paid.
 */
#include "rewards/rewarded_video.h"

#include <algorithm>

#include "boot/phone_services.h"
#include "core/localization.h"
#include "core/msg_hide_view.h"
#include "core/tips_message.h"
#include "engine/log.h"
#include "lobby/role_info.h"

namespace cr {
namespace {

constexpr const char* APPID = "cardroom";
constexpr const char* UNITID = "cardroom/reward";
constexpr const char* ADMODID = "LOADINGADS";
constexpr float kPatience = 5;

}  // namespace

void AdMobMgr::Init() {
    mRewardVedio = Platform::Get().video;
    mRewardVedio->Init(APPID, {this, &AdMobMgr::OnNews});
    if (PhoneServices::sAreHere) RequestAds();
}

void AdMobMgr::OnNews(const IRewardedVideo::News& news) {
    switch (news.event) {
        case IRewardedVideo::eLoaded:
            return OnAdLoaded();
        case IRewardedVideo::eFailed:
            return OnAdFailLoad(news.text);
        case IRewardedVideo::eRewarded:
            return OnAdRewarded(news);
        case IRewardedVideo::eCompleted:
            return LogWarning("ad completed ......");
        case IRewardedVideo::eClosed:
            return OnAdClosed();
        default:
            return;
    }
}

bool AdMobMgr::isLoaded() const {
    const bool loaded = mAdLoadState == eSuc;
    LogWarning("ad is load down:{}", loaded);
    return loaded;
}

void AdMobMgr::RequestAds() {
    // A failure leaves the state at eLoading, so this does nothing while a retry is pending
    // either. That is why the retry itself, and PlayAdmob during the pause, call Load directly.
    if (mAdLoadState == eLoading) return;
    Load();
}

void AdMobMgr::Load() {
    // Otherwise a pending retry would start a second load beside this one.
    mRetry.Kill();
    mAdLoadState = eLoading;
    Tell(eMsg::eAdLoadDown);
    mRewardVedio->Load(UNITID);
}

void AdMobMgr::PlayAdmob(Action onRewarded) {
    if (!PhoneServices::Need()) return;
    const bool isReady = mRewardVedio->IsReady();
    LogWarning("is ad is loaded:{}", isReady);
    mFinishAc_ = std::move(onRewarded);
    mPlayer = RoleInfo::Instance()->mSelfId();
    if (isReady) return mRewardVedio->Show();
    ShowLoading();
    // Patience counts from the latest request: asked at 0 and again at 2 seconds, it ends at 7.
    mLoadingTween.Kill();
    mLoadingTween = After(kPatience, [self = Ref(this)] {
        TipsMessage::Open(Localization::GetStr("WATCH_tips_3"), 5);
        if (self) self->HideLoading();
    });
    mRetry.IsAlive() ? Load() : RequestAds();  // who waits need not wait for the next try as well
}

void AdMobMgr::ShowLoading() {
    mCanPlay_ = true;
    MsgHideView::SetShow(ADMODID, ADMODID, true);
}

void AdMobMgr::HideLoading() {
    mCanPlay_ = false;
    MsgHideView::SetShow(ADMODID, ADMODID, false);
}

void AdMobMgr::OnAdLoaded() {
    // Read before HideLoading, which clears it.
    const bool isAwaited = mCanPlay_;
    mAdLoadState = eSuc;
    mFailures = 0;
    HideLoading();
    mLoadingTween.Kill();
    if (isAwaited && IsSamePlayer()) mRewardVedio->Show();
    Tell(eMsg::eAdLoadDown);
}

/// Again after 1, 2, 4 … 60 seconds.
void AdMobMgr::OnAdFailLoad(const std::string& why) {
    LogWarning("no ad: {}", why);
    HideLoading();
    // The shift stops at 6, so a long row of failures cannot overflow it: 1 << 5 gives 32, and 1
    // << 6 gives 64, which is cut to 60.
    const float wait = std::min(60.f, static_cast<float>(1 << std::min(mFailures++, 6)));
    mRetry = After(wait, {this, &AdMobMgr::Load});
}

void AdMobMgr::OnAdClosed() {
    mAdLoadState = ePlayed;
    RequestAds();
}

void AdMobMgr::OnAdRewarded(const IRewardedVideo::News& news) {
    LogWarning("on ad reward{}:::::{}", news.amount, news.text);
    const Action claim = std::exchange(mFinishAc_, {});  // a second event pays nothing
    if (IsSamePlayer()) claim();
}

bool AdMobMgr::IsSamePlayer() const {
    return mPlayer == RoleInfo::Instance()->mSelfId();
}

}  // namespace cr
