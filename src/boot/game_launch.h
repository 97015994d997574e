#pragma once
#include "engine/node.h"
#include "engine/routine.h"

namespace cr {

/// The launch scene's main object. It carries the program's entry as a disabled component: once the packs are up to
/// date, all that is on the object is enabled.
class GameLaunch : public Component {
public:
    static GameLaunch* Instance() { return sInstance.Get(); }
    /// The launch scene: a camera, the loading screen, the start-up dialog and the launcher, which begins in the next
    /// frame. A fixed log-in server is for tests.
    static GameLaunch* MakeScene();

    bool mTestFixNetAddress = false;
    int mFixNetAddress = 1;

    void UpdateDown();  ///< the update ended: hands over to the entry

    void OnStart() override;
    void OnDestroy() override;

private:
    Routine EnableAll();
    static inline Ref<GameLaunch> sInstance;
};

}  // namespace cr
