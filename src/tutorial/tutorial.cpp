#include "table/tutorial.h"
#include "core/room_hooks.h"
#include "core/tfr_text.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "net/local_server_web.h"
#include "tutorial/first_guide_view.h"
#include "tutorial/novice_guide_view.h"
#include "tutorial/tutorial_manager.h"

namespace cr {
namespace {

bool IsRunning() {
    return tutorialManager::Exists() && tutorialManager::Instance()->IsInTutorial();
}

/// None is made for whoever asks without need.
template <void (tutorialManager::*Do)()>
void Tell() {
    if (tutorialManager::Exists()) (tutorialManager::Instance()->*Do)();
}

struct LogInWatch : IMsg {
    bool HandleMsg(int, eMsg, const Extra&) override {
        tutorialManager::SayAgain();
        return false;
    }
};

}  // namespace

void RegistTutorial() {
    static LogInWatch watch;
    MsgMgr::Instance()->Regist(eMsg::eLoginSuc, &watch);
    UIManager::RegistView<noviceGuide_view>();
    UIManager::RegistView<firstGuide_view>();
    Tutorial::sIsInTutorial = TFRText::sIsTutorial = &IsRunning;
    Tutorial::sIsClickDue = [] { return IsRunning() && tutorialManager::Instance()->NormalClickEventButton; };
    Tutorial::sTriggerTutorial = &Tell<&tutorialManager::TriggerTutorial>;
    Tutorial::sReleaseInsData = &Tell<&tutorialManager::ReleaseInsData>;
    LuaLocalServer::sFailed = [] {
        if (IsRunning()) tutorialManager::Instance()->Fail("its script is broken");
    };
    GinEntryUtil::sTutorialType = [] { return tutorialManager::Instance()->mTutorialType; };
    GinEntryUtil::sBeginTutorial = &Tell<&tutorialManager::InitData>;
    Tutorial::sStart = [](int lesson) { tutorialManager::Instance()->Start(lesson); };
    RoomHooks::Get().lessons.isOfferDue = [](int game) {
        return firstGuide_view::IsDue(static_cast<PlayMethodType>(game));
    };
}

}  // namespace cr
