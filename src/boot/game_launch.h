#pragma once
#include "core/game_enter.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace cr {

/// The launch scene's main object. It carries the program's entry as a disabled component: once the packs are up to
/// date, all that is on the object is enabled.
class GameLaunch : public Component {
public:
    static GameLaunch* Instance() { return sInstance.Get(); }
    /// The launch scene: a camera, the loading screen, the start-up dialog, and the launcher, which begins in the next
    /// frame.
    static GameLaunch* MakeScene();

    GameEnter::eNetConnectType mConnectNet = GameEnter::eInternet;
    PublishType mCurPublishType = PublishType::MobileAssetBundle;
    bool mTestFixNetAddress = false;  ///< for developers: one log-in server, whichever is near or fast
    int mFixNetAddress = 1;           ///< its row of server_ip

    void UpdateDown();  ///< the update ended: hands over to the entry

    void OnStart() override;
    void OnDestroy() override;

private:
    Routine EnableAll();
    static inline Ref<GameLaunch> sInstance;
};

/// Enabled by the launcher: enters the program proper.
class MainLogic : public Component {
public:
    explicit MainLogic(StartParts parts) : mParts(std::move(parts)) {}
    void OnStart() override;

private:
    StartParts mParts;  ///< what other rooms bring; the packs are loaded anyway
};

}  // namespace cr
