#pragma once
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/event_listener.h"
#include "core/msg_mgr.h"
#include "core/singleton.h"
#include "engine/tween.h"
#include "lobby/lobby_types.h"
#include "tutorial/step_data.h"

namespace cr {

class noviceGuide_view;
class tutorialItem;

/// The games that are taught, by the lessons' numbers.
struct Lesson {
    PlayMethodType game;
    const char* steps;    ///< their file
    const char* reward;   ///< what it brings, among the single values
    const char* offered;  ///< the stored setting that reads "false" once the player has chosen
    const char* event;    ///< what advertisers hear of its end; none
};
std::span<const Lesson> GetLessons();
int FindLesson(PlayMethodType game);  ///< -1: there is none

/// Leads through one lesson: the game's own table with a script for its server, and steps that each wait for one thing.
/// Only what a step asks for can be touched. The end of the last step, the player, or whatever goes wrong takes it back
/// to the lobby.
class tutorialManager : public Singleton<tutorialManager>, public IMsg {
public:
    static constexpr float mTutorialItemAnimationTime = .5f;  ///< between two steps

    /// The stored number of the lesson that runs: who was thrown out of it is offered it again.
    static constexpr const char* kRunning = "lessonRunning";

    /// From the lobby to the table. Nothing happens where there is no lesson, or during one.
    void Start(int type);
    void MarkTutorialBegin() { mIsTutorial = true; }
    void AwaitTable();  ///< it is being entered
    void InitData();    ///< it stands: the first step
    void ReleaseInsData();
    bool IsInTutorial() const { return mIsTutorial; }
    /// The player did what the step asked for. Between steps, and before a step has begun, there is nothing to do.
    void TriggerTutorial();
    /// It can't go on: the log and the player are told, and the lobby is back.
    void Fail(std::string_view why);

    bool IsLastTutorialItem(const GuideLocalData& step) const;
    const GuideLocalData* GetTutorialItemData(int index) const;  ///< none past the end
    /// Only these respond, besides the lesson's own buttons and whatever lies above it.
    void SetRespondEventTarget(const EventListener::Objects& objects, guideEventType type) const;
    void SendBeginnerOver(int buttonClick) const;
    void Complete();
    static bool AreAllDone();  ///< by this player, on this machine: servers don't tell
    /// After a log-in, when a finished lesson has brought nothing: the link may have been lost just then.
    static void SayAgain();
    void Await();  ///< from now on, something must happen soon
    void StopAwaiting();

    int mTutorialType = -1;
    int mCurTutorialIndex = -1;
    std::shared_ptr<tutorialItem> mCurTutorialItem;
    Ref<noviceGuide_view> mTutorialView;
    Ref<Node> NormalClickEventButton;  ///< what a step wants pressed now

    void ReleaseIns() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    friend Singleton;
    tutorialManager() = default;
    void UpdateTutorial();
    void EndSteps();

    bool mIsTutorial = false, mHasBegun = false;
    std::vector<GuideLocalData> guideLocalDataItemList;
    Tween mPause, mPatience;
};

inline tutorialManager& Manager() {
    return *tutorialManager::Instance();
}

/// Makes the lessons known to the lobby and to all tables. Once, at the start.
void RegistTutorial();

}  // namespace cr
