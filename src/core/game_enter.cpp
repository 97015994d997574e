/*
 * Brings the program up from a single node that outlives the scenes. OnStart prepares screen, back
 * key, threads and audio; StartSteps then builds the main scene, the services, the language and
 * the sound, spread over frames, and logs in last. With downloaded packs these steps wait for the
 * message that the packs are in. The same object offers to quit on the back key and makes the
 * services again after a log-out.
 */
#include "core/game_enter.h"

#include "core/android_back.h"
#include "core/audio_mgr.h"
#include "core/custom_debug_writer.h"
#include "core/localization.h"
#include "core/main_scene.h"
#include "core/message_box.h"
#include "core/msg_hide_view.h"
#include "core/system_setting.h"
#include "core/thread_mgr.h"
#include "core/ui_render_util.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/renderer.h"
#include "engine/store.h"

namespace cr {

static constexpr int kMostRows = 1080;  // finer screens cost more than they show

void GameEnter::LaunchMainLogic(eNetConnectType net, PublishType publish, StartParts parts) {
    // The fields are filled in after Add, so OnStart, which reads them, has to run later than this
    // call.
    auto* enter = Node::Create("GameEnter")->Add<GameEnter>();
    enter->mNetConnectType = net;
    enter->mCurPublishType = publish;
    enter->mParts = std::move(parts);
}

void GameEnter::OnStart() {
    CustomDebugWriter::Instance()->DelatePreLogFile();
    ApplyScreenSettings();
    // StartSteps clears the scene later, and this node has to outlive that.
    GetNode()->KeepAcrossScenes();
    AndroidBackInvoke::Regist(this);  // the first one is asked last
    mInstance = this;
    ThreadMgr::Instance();
    AudioMgr::Instance();
    SetUIGlobalColor(Color::White());
    GetNode()->Add<AndroidBackCheck>();
    if (mCurPublishType == PublishType::MobileAssetBundle) {
        // Registered before the loading begins, so that the message is not missed even if it comes
        // at once.
        MsgMgr::Instance()->Regist(eMsg::eUpdateResAndLoadRes, this);
        mParts.loadPacks();
    } else {
        StartRoutine(StartSteps());
    }
}

void GameEnter::ApplyScreenSettings() {
    Engine::Get().SetMostRows(kMostRows);
    auto* device = Platform::Get().device;
    const int processors = device->GetProcessorCount();
    LogWarning("SystemInfo.operatingSystem:{}", device->GetSystem());
    LogWarning("SystemInfo.deviceModel:{}", device->GetModel());
    LogWarning("SystemInfo.processorCount:{}", processors);
    auto* setting = SystemSetting::Instance();
    // A stored choice is kept. Without one the processors decide: 8 turn it on, 4 leave it off.
    if (Engine::Get().GetStore().Has(SystemSetting::anti_key)) {
        setting->SetAnti(setting->Anti());
    } else {
        setting->SetAnti(processors > 7);
        LogWarning("抗锯齿默认设置:{}", setting->Anti() ? "True" : "False");
    }
}

/// One step a frame, so that the screen goes on moving.
Routine GameEnter::StartSteps() {
    Engine::Get().ClearScene();
    MakeMainScene();
    MakeServices();
    mParts.pictures();
    co_await NextFrame();

    MsgHideView::Create();
    auto* setting = SystemSetting::Instance();
    Localization::ChangeLanguage(setting->Language());
    auto* audio = AudioMgr::Instance();
    // The switches come before the music, so that a player who turned it off doesn't hear it
    // start.
    audio->EnableEffectSound(setting->Sound());
    audio->EnableBackgroundSound(setting->Music());
    audio->Play(eSound::eLobbyMusic, true);
    co_await NextFrame();

    mParts.cardCache();
    co_await NextFrame();

    mParts.autoLogin();
}

// Runs at the start and again after each ReleaseServices, so only what may be made repeatedly
// belongs here. Pictures, card cache and login stay in StartSteps.
void GameEnter::MakeServices() {
    XLuaMgr::Instance();
    mParts.serverChoice();
    MainThreadActionHandle::Instance();
    mParts.phoneMessages();
    mParts.attribution();
    mParts.pushMessages();
    UIRenderUtil::Instance();
    mParts.feedBack();
    mParts.rewardedVideo();
}

void GameEnter::ReleaseServices() {
    // Releasing comes first, or the services just made would be ended as well.
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
    if (mInstance) mInstance->MakeServices();
}

void GameEnter::SetUIGlobalColor(Color c) {
    Engine::Get().GetRenderer().SetDimming(c);
}

bool GameEnter::HandleMsg(int, eMsg id, const Extra&) {
    if (id == eMsg::eUpdateResAndLoadRes) {
        // Unregistered before the start, so that a second message can't run the steps twice.
        MsgMgr::Instance()->UnRegist(id, this);
        StartRoutine(StartSteps());
    } else if (id == eMsg::eAndroidBack) {
        auto* box = AndroidBackMessageBox::Instance();
        // Without a box the back key counts as not handled.
        if (!box) return false;
        box->SetDataWithLocalKey("QUIT_GAME_01", "QUIT_GAME_02", "SHARED_9", "SHARED_10", [] { Engine::Get().Quit(); },
                                 {});
    }
    return true;
}

void GameEnter::OnDestroy() {
    SetUIGlobalColor(Color::White());
    AndroidBackInvoke::Unregist(this);
    MsgMgr::Instance()->UnRegist(eMsg::eUpdateResAndLoadRes, this);
}

}  // namespace cr
