/*
 * Connects the lessons to the lobby, the tables and the scripts. It registers the two views, fills
 * the room's lesson hooks with functions that act on the tutorial manager, and repeats an
 * unconfirmed finish after a log-in. Lua gets the lesson's number through a wrapped script
 * installer.
 */
#include "table/tutorial.h"
#include "core/lua_bind.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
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

/// A script names the lesson before it asks for a server to lead it. Without a value it only reads.
int64_t TutorialType(Arg value) {
    auto* type = std::any_cast<int64_t>(&value.Get());
    // The number is fixed while a lesson runs, since its steps and its table are looked up by it.
    // One outside the list is stored as -1, no lesson: with four lessons 3 is kept and 4 becomes
    // -1.
    if (type && !IsRunning())
        Manager().mTutorialType = *type >= 0 && *type < std::ssize(GetLessons()) ? static_cast<int>(*type) : -1;
    return Manager().mTutorialType;
}

struct LogInWatch : IMsg {
    bool HandleMsg(int, eMsg, const Extra&) override {
        tutorialManager::SayAgain();
        return false;
    }
};

}  // namespace

void RegistTutorial() {
    // Static because the message manager is given its address and nothing here takes it back.
    static LogInWatch watch;
    MsgMgr::Instance()->Regist(eMsg::eLoginSuc, &watch);
    UIManager::RegistView<noviceGuide_view>();
    UIManager::RegistView<firstGuide_view>();
    auto& hooks = RoomHooks::Get().lessons;
    hooks.isRunning = &IsRunning;
    hooks.isClickDue = [] { return IsRunning() && tutorialManager::Instance()->NormalClickEventButton; };
    hooks.goOn = &Tell<&tutorialManager::TriggerTutorial>;
    hooks.leave = &Tell<&tutorialManager::ReleaseInsData>;
    hooks.scriptFailed = [] {
        if (IsRunning()) tutorialManager::Instance()->Fail("its script is broken");
    };
    hooks.getLesson = [] { return tutorialManager::Instance()->mTutorialType; };
    hooks.awaitTable = &Tell<&tutorialManager::AwaitTable>;
    auto& install = RoomHooks::Get().scripts.Install;
    // The earlier installer is copied into the new one and runs first. Captured by reference, it
    // would be this very function, calling itself without end.
    install = [others = install](lua_State* l) {
        if (others) others(l);
        LuaServices(l, "tutorialManager").Add<TutorialType>("mTutorialType");
    };
    hooks.start = [](int lesson) { tutorialManager::Instance()->Start(lesson); };
    hooks.areAllDone = &tutorialManager::AreAllDone;
    hooks.isOfferDue = [](int game) { return firstGuide_view::IsDue(static_cast<PlayMethodType>(game)); };
}

}  // namespace cr
