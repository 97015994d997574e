#pragma once
#include <string>

#include "core/singleton.h"
#include "engine/platform.h"
#include "engine/tween.h"

namespace cr {

/// Keeps one rewarded video loaded, and plays it when somebody asks. Made at the start; a log-out leaves it alone.
class AdMobMgr : public Singleton<AdMobMgr> {
public:
    enum eAdLoadState { eNone, eLoading, eSuc, eFail, ePlayed };

    /// eAdLoadDown tells of changes.
    bool isLoaded() const;
    /// Now, or once it is loaded, if that takes no longer than five seconds. onRewarded runs once, when the player has
    /// watched enough; never for who turns it off before, or has logged out meanwhile.
    void PlayAdmob(Action onRewarded);
    void RequestAds();
    void ShowLoading();
    void HideLoading();

    void Init() override;
    void ReleaseIns() override {}

private:
    friend Singleton;
    AdMobMgr() = default;
    void OnNews(const IRewardedVideo::News& news);
    void Load();
    void OnAdLoaded();
    void OnAdFailLoad(const std::string& why);
    void OnAdClosed();
    void OnAdRewarded(const IRewardedVideo::News& news);
    bool IsSamePlayer() const;

    IRewardedVideo* mRewardVedio = nullptr;
    eAdLoadState mAdLoadState = eNone;
    Action mFinishAc_;
    std::string mPlayer;     ///< who asked
    bool mCanPlay_ = false;  ///< somebody waits for it
    Tween mLoadingTween;     ///< gives up on it
    Tween mRetry;
    int mFailures = 0;  ///< in a row
};

}  // namespace cr
