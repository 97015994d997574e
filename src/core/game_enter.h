#pragma once
#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "engine/math.h"
#include "engine/routine.h"

namespace cr {

/// Where assets come from: the source tree, what was built in, or downloaded packs.
enum class PublishType { Editor, MobileLocal, MobileAssetBundle };

/// What other rooms bring into the start, in the order in which it runs. What is empty is left out.
struct StartParts {
    Action loadPacks;  ///< with packs only; posts eUpdateResAndLoadRes when they are in
    // Services, each made by its first use. A log-out makes them again.
    Action serverChoice, phoneMessages, attribution, pushMessages, feedBack, rewardedVideo;
    Action cardCache;
    Action autoLogin;
    Action pictures;  ///< begins to bring in what the first screen needs
};

/// The program's main entry once its resources are there. Lives to the end and has the last word on the back key.
class GameEnter : public Component, public IMsg {
public:
    enum eNetConnectType {
        eLocal10,
        eRemote10,
        eLocal9,
        eLocal202,
        eLocalSelf,
        eInternet,
        eInternetTest,
        eLocal129,
        eReviewSever,
        eCloudTest
    };

    static void LaunchMainLogic(eNetConnectType net, PublishType publish, StartParts parts);
    static GameEnter* Instance() { return mInstance.Get(); }  ///< none before it has started

    eNetConnectType mNetConnectType = eInternet;
    PublishType mCurPublishType = PublishType::Editor;
    void SetNetConnectType(int t) { mNetConnectType = static_cast<eNetConnectType>(t); }

    static void SetUIGlobalColor(Color c);

    /// For log-out: ends every service that does not outlive it, and makes those again that the start had made.
    static void ReleaseServices();

    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void ApplyScreenSettings();
    void MakeServices();
    Routine StartSteps();

    StartParts mParts;
    static inline Ref<GameEnter> mInstance;
};

}  // namespace cr
