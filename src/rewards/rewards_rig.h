/*
 * Lets tests drive the rewards without real videos: TestVideo stands in as the platform's video
 * source and sends events on command, and RewardsRig sets up the lobby with a daily reward waiting
 * on day 3.
 */
#pragma once
#include "contracts/role_rewards.pb.h"
#include "engine/platform.h"
#include "lobby/entry_rig.h"
#include "rewards/own_video.h"
#include "rewards/rewarded_video.h"
#include "rewards/rewards.h"

namespace cr {

/// Videos that do what a test says.
struct TestVideo : IRewardedVideo {
    // Handed over in Init, so Loaded and Watched may be called only after that.
    Delegate<void(const News&)> tell;
    bool isReady = false;
    int loads = 0, shows = 0;

    TestVideo() { Use(this); }
    ~TestVideo() override {
        // The manager is released while this object is still registered and whole; only then is
        // the pointer taken back.
        AdMobMgr::StaticRelease();
        Use(nullptr);
    }
    static void Use(IRewardedVideo* video) {
        // The platform is copied, changed and set again, so its other members stay as they were.
        Platform all = Platform::Get();
        all.video = video;
        Platform::Set(all);
    }
    void Init(const std::string&, Delegate<void(const News&)> t) override { tell = std::move(t); }
    bool IsReady() override { return isReady; }
    void Load(const std::string&) override { ++loads; }
    void Show() override {
        ++shows;
        // One load serves one show.
        isReady = false;
    }
    void Loaded() {
        isReady = true;
        tell({eLoaded});
    }
    void Watched() {
        // The events of a video watched to its end, in order.
        for (eEvent e : {eOpening, eStarted, eRewarded, eCompleted, eClosed}) tell({e});
    }
};

/// The lobby with this room, and a server that says what a test wants.
class RewardsRig : public EntryRig {
protected:
    // As a member it is built before the constructor's body runs, so it is in place when
    // AdMobMgr::Instance() is first called there.
    TestVideo video;

    explicit RewardsRig(EngineConfig c = {}) : EntryRig(std::move(c)) {
        RegistRewards();
        AdMobMgr::Instance();
        Annex().set_sendtype(true);
        Annex().set_sevenday(3);
    }
    static gin::common::Annex& Annex() { return *Lobby().GetPlayer().mutable_annexs(); }
    static UIBase* Open(const char* view) { return UIManager::Instance()->OpenView(view); }
    static int Count(std::string_view view) {
        int count = 0;
        for (Node* n : Node::FindInScene("UGUI/Root")->GetChildren()) count += n->GetName() == view;
        return count;
    }
};

}  // namespace cr
