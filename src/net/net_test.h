#pragma once
#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "core/game_enter.h"
#include "core/main_scene.h"
#include "core/msg_hide_view.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/renderer.h"
#include "engine/testing.h"
#include "net/heart.h"
#include "net/net_mgr.h"
#include "net/net_settings.h"
#include "standin/kit.h"

namespace cr {

/// An engine whose clock a test turns by hand, also for the heartbeats, and a stand-in server.
class NetTest : public testing::Test {
protected:
    static inline std::atomic<double> sNow{0};
    static double Now() { return sNow; }

    LogLines log;
    std::unique_ptr<Engine> engine;
    standin::Host host{standin::Host::eByHand};
    standin::Server server{host};
    uint16_t port = server.Listen();

    explicit NetTest(EngineConfig c = {}) {
        HeartCycle::sClock = Now;
        HeartCycle::sLookEvery = 0.001;
        NetSettings::Get() = {.mDevServer = fmt::format("127.0.0.1:{}", port)};
        c.clocks.real = Now;
        c.clocks.utcMillis = [today = c.clocks.utcMillis()] { return today; };
        engine = std::make_unique<Engine>(c);
        engine->GetRenderer().SetLazy(true);
        MakeMainScene();
        MsgHideView::Create();
        NetMgr::Instance();
    }
    ~NetTest() override {
        UIManager::Instance()->CloseAll(true);
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        engine.reset();
    }

    /// Time passes only when all threads have done what was due. What the kernel still holds back is not seen: so there
    /// is a limit in Until, too.
    void Frame(double seconds = 0) {
        if (seconds > 0) LetOthersFinish();
        sNow = sNow + seconds;
        engine->Frame(seconds);
    }
    /// As the launcher chose it.
    void SetConnectType(GameEnter::eNetConnectType type) {
        if (!GameEnter::Instance()) {
            GameEnter::LaunchMainLogic(type, PublishType::MobileAssetBundle, {});  // waits for packs for ever
            Frame();
        }
        GameEnter::Instance()->SetNetConnectType(type);
    }
    /// Game time, in tenths.
    void Wait(double seconds) {
        for (long n = std::lround(seconds * 10); n > 0; --n) Frame(0.1);
    }
    /// Frames in which no time passes, unless told otherwise, until the network has done its part. Game time runs at
    /// most ten times as fast as real time: on a busy machine, answers would come after their time-outs.
    template <class F>
    [[nodiscard]] bool Until(F holds, double seconds = 0) {
        return GoOnUntil(holds, [&] {
            Frame(seconds);
            std::this_thread::sleep_for(std::chrono::duration<double>(seconds / 10));
        });
    }
};

}  // namespace cr
