/*
 * Takes the player from the lobby to a game's table, through the lesson's steps and back. Start
 * enters the table, whose message makes InitData load the steps; after that TriggerTutorial ends
 * the current step, and UpdateTutorial makes the next one after a short pause. A timer ends the
 * lesson when an awaited table or trigger stays silent. The ways out meet in EndSteps, which
 * resets the shared state, so code that calls a step must expect the lesson to be over when the
 * call returns.
 */
#include "tutorial/tutorial_manager.h"

#include "boot/platform_bridges.h"
#include "contracts/role_lobby.pb.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/store.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/role_info.h"
#include "lobby/visit.h"
#include "table/table_messages.h"
#include "table/tutorial.h"
#include "tutorial/novice_guide_view.h"
#include "tutorial/tutorial_item.h"

namespace cr {
namespace {

using enum PlayMethodType;

// The position is the lesson's number, which scripts use and the store keeps under kRunning.
// Changing the order would change what a stored number means.
constexpr Lesson kLessons[] = {
    {Play_13, "config/_13CardTutorial_config.txt", "FNISH_TUT_13", "mFirstBeginKey_13Rummy",
     FirebaseAnalytics::COMPLE13TUTORIAL},
    {Play_Gin, "config/_GinTutorial_config.txt", "FNISH_TUT_10", "mFirstBeginKey_10Rummy",
     FirebaseAnalytics::COMPLE10TUTORIAL},
    {Play_Rummy500, "config/_Ry500Tutorial_config.txt", "FNISH_TUT_Ry500", "mFirstBeginKey_Ry500", nullptr},
    {Play_MalayRy_4, "config/_MalayRyTutorial_config.txt", "FNISH_TUT_MalayRy", "mFirstBeginKey_MalayRy", nullptr},
};

constexpr int kCompleted = 3;  // as the server counts the ways out

constexpr eMsg kHeard[] = {eMsg::eGetGameViewIns, eMsg::eGetTutorialViwIns, eMsg::eEnterLobby};

}  // namespace

std::span<const Lesson> GetLessons() {
    return kLessons;
}

int FindLesson(PlayMethodType game) {
    const auto* found = std::ranges::find(kLessons, game, &Lesson::game);
    return found == std::end(kLessons) ? -1 : static_cast<int>(found - kLessons);
}

// --- From the lobby to the table and back

void tutorialManager::Start(int type) {
    if (mIsTutorial || type < 0 || type >= std::ssize(kLessons)) return;
    const PlayMethodType game = kLessons[type].game;
    auto& choice = GameChoice::Get();
    choice.ePrivateGameState = ePrivateGameState::NoPrivate;
    choice.mCurChooseGameType = game;
    // Set before the table is entered, because the handler of the table's message looks up the
    // lesson by it.
    mTutorialType = type;
    AwaitTable();
    const auto seat = std::make_shared<gin::role::MatchRsp>();  // no address: a script is the server
    if (game == Play_13) seat->mutable_game_detail();
    if (game == Play_Gin) seat->mutable_game_detail()->set_score(50);  // which the one round brings
    Visit::Get().SetSeat(seat, game == Play_Gin);
    Engine::Get().GetStore().SetInt(kRunning, type);
    // When the entry is refused there is no table to leave, so resetting the state is enough.
    if (!GinEntryUtil::Enter(game)) EndSteps();
}

void tutorialManager::AwaitTable() {
    // The flag comes before the timer, since Fail does nothing without it.
    MarkTutorialBegin();
    for (eMsg id : kHeard) MsgMgr::Instance()->Regist(id, this);
    Await();
}

void tutorialManager::InitData() {
    // Only the first message from the table begins the lesson; later ones must not load the steps
    // again.
    if (std::exchange(mHasBegun, true)) return;
    if (mTutorialType < 0 || mTutorialType >= std::ssize(kLessons)) return LogError("新手引导配置类型错误");
    StopAwaiting();
    // The view isn't returned here. It arrives in HandleMsg with eGetTutorialViwIns, and must have
    // done so by the check below.
    UIManager::Instance()->OpenView("noviceGuide_view");
    const auto text = Engine::Get().GetAssets().GetBytes(kLessons[mTutorialType].steps);
    auto steps = text ? TutorialFile::Parse(*text) : std::nullopt;
    // One exit for a missing view, an unreadable file, damaged text and an empty list.
    if (!mTutorialView || !steps || steps->empty()) return Fail("it has no steps");
    guideLocalDataItemList = std::move(*steps);
    TriggerTutorial();
}

/// The steps are over; the table is not.
void tutorialManager::EndSteps() {
    mPause.Kill();
    StopAwaiting();
    // Taken out of the member before Clear, which calls out to the table, so that a nested call
    // finds no current step; the local reference keeps it alive meanwhile.
    const auto item = std::exchange(mCurTutorialItem, nullptr);
    if (item) item->Clear();
    if (mTutorialView) UIManager::Instance()->CloseView("noviceGuide_view", mTutorialView.Get());
    EventListener::SetRespondEvent({}, {}, guideEventType::none);
    for (eMsg id : kHeard) MsgMgr::Instance()->UnRegist(id, this);
    NormalClickEventButton = nullptr;
    mIsTutorial = mHasBegun = false;
    // Reset only after Clear, which finds the table by the lesson's number.
    mCurTutorialIndex = mTutorialType = -1;
    guideLocalDataItemList.clear();
}

void tutorialManager::ReleaseInsData() {
    if (!mIsTutorial) return;
    // Looked up before EndSteps sets the number to -1, and with find, which adds no entry for an
    // unknown game.
    const auto table =
        mTutorialType < 0 ? Tutorial::sTables.end() : Tutorial::sTables.find(kLessons[mTutorialType].game);
    Engine::Get().GetStore().Delete(kRunning);
    EndSteps();
    if (table != Tutorial::sTables.end()) table->second.leave();
}

// Unlike ReleaseInsData, neither leaves the table nor deletes kRunning.
void tutorialManager::ReleaseIns() {
    if (mIsTutorial) EndSteps();
    Singleton::ReleaseIns();
}

void tutorialManager::Fail(std::string_view why) {
    if (!mIsTutorial) return;
    // Logged before the release, which resets both numbers. Steps count from 1 here, so 0 means
    // that the first had not begun.
    LogError("the lesson {} ends in step {}: {}", mTutorialType, mCurTutorialIndex + 1, why);
    ReleaseInsData();
    TableMessages::OpenBox("TUT_TITLE", "TUT_BROKEN", "TUT_MSG_BUTTON_2");
}

bool tutorialManager::HandleMsg(int, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eGetTutorialViwIns:
            mTutorialView = Read<eMsg::eGetTutorialViwIns>(extra);
            break;
        case eMsg::eGetGameViewIns:
            if (auto* table = Read<eMsg::eGetGameViewIns>(extra); table && mTutorialType >= 0)
                for (const char* part : Tutorial::sTables[kLessons[mTutorialType].game].distracting)
                    if (Node* n = table->GetNode()->Find(part)) n->SetLocalScale(0);  // the table shows and hides it
            InitData();
            break;
        case eMsg::eEnterLobby:  // the table has ended by another road
            // The table is already gone, so its leave function isn't called. kRunning stays
            // stored, which lets the interrupted lesson be offered again.
            EndSteps();
            break;
        default:
            break;
    }
    return false;
}

// --- One step after another

void tutorialManager::TriggerTutorial() {
    // While the pause runs the old step has ended and the next isn't made, so a second report of
    // the same act must not end anything.
    if (!mIsTutorial || !mHasBegun || mPause.IsAlive()) return;
    // No current step means that the lesson is just starting: the first step comes without a
    // pause.
    if (!mCurTutorialItem) return UpdateTutorial();
    if (!mCurTutorialItem->CanEnd()) return;
    const auto item = mCurTutorialItem;  // it may end all
    item->End();
    // The last step's End has completed the lesson and lowered the flag, and then no pause may
    // lead to a further step.
    if (mIsTutorial) mPause = After(mTutorialItemAnimationTime, {this, &tutorialManager::UpdateTutorial});
}

void tutorialManager::UpdateTutorial() {
    // Cleared first, so that a trigger during the new step's Begin isn't mistaken for one in the
    // pause.
    mPause = {};
    // The index starts at -1, so the first call takes step 0. Running past the end is a failure,
    // because the last step completes the lesson in its End.
    const GuideLocalData* step = GetTutorialItemData(++mCurTutorialIndex);
    if (!step) return Fail("there is no further step");
    const auto item = mCurTutorialItem = tutorialItem::Make(*step, mTutorialView.Get());
    if (!item) return Fail("it is of no known kind");
    // Filled in before Begin, which may end the lesson and reset number and index to -1. The
    // message still names the step that began, with index 0 sent as step 1.
    gin::role::TutorialLogs log;
    log.set_gametype(static_cast<int>(kLessons[mTutorialType].game));
    log.set_step(mCurTutorialIndex + 1);
    item->Begin();
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_TUTORIAL_INFO_LOG, log);
}

const GuideLocalData* tutorialManager::GetTutorialItemData(int index) const {
    return index >= 0 && index < std::ssize(guideLocalDataItemList) ? &guideLocalDataItemList[index] : nullptr;
}

// Compares addresses, so the step must come from GetTutorialItemData; a copy with equal contents
// isn't the last.
bool tutorialManager::IsLastTutorialItem(const GuideLocalData& step) const {
    return !guideLocalDataItemList.empty() && &step == &guideLocalDataItemList.back();
}

void tutorialManager::SetRespondEventTarget(const EventListener::Objects& objects, guideEventType type) const {
    if (!mTutorialView) return;
    EventListener::SetRespondEvent(mTutorialView->GetOwnButtons(), objects, type);
}

/// A script that falls silent must not keep the player at its table.
void tutorialManager::Await() {
    constexpr float kLongest = 30;
    // Only one timer runs at a time: each call starts the 30 seconds anew.
    StopAwaiting();
    mPatience = After(kLongest, [] { Instance()->Fail("the table is silent"); });
}

void tutorialManager::StopAwaiting() {
    std::exchange(mPatience, {}).Kill();
}

static void SayOver(int game, int buttonClick) {
    gin::role::BeginnerOver over;
    over.set_gametype(game);
    over.set_buttonclick(buttonClick);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_BEGINNER_OVER, over);
}

void tutorialManager::SendBeginnerOver(int buttonClick) const {
    if (mTutorialType >= 0) SayOver(static_cast<int>(kLessons[mTutorialType].game), buttonClick);
}

void tutorialManager::SayAgain() {
    auto& store = Engine::Get().GetStore();
    // The store holds the game's number, not the lesson's; -1 stands for nothing unpaid. The entry
    // is deleted before the message goes, so it is repeated once.
    const int game = static_cast<int>(store.GetInt(Rewards::UnpaidLesson(), -1));
    if (game < 0) return;
    store.Delete(Rewards::UnpaidLesson());
    SayOver(game, kCompleted);
}

// The player's id in front keeps the players of one device apart; lesson.offered alone, as
// Complete writes it, is shared by them.
static std::string DoneKey(const Lesson& lesson) {
    return RoleInfo::Instance()->mSelfId() + lesson.offered + "Done";
}

bool tutorialManager::AreAllDone() {
    return std::ranges::all_of(kLessons, [](auto& l) { return Engine::Get().GetStore().Has(DoneKey(l)); });
}

void tutorialManager::Complete() {
    SendBeginnerOver(kCompleted);
    if (mTutorialType >= 0) {
        const Lesson& lesson = kLessons[mTutorialType];
        auto& store = Engine::Get().GetStore();
        // Left for SayAgain, which repeats the message at the next log-in if the entry is still
        // there.
        store.SetInt(Rewards::UnpaidLesson(), static_cast<int>(lesson.game));
        store.SetInt(DoneKey(lesson), 1);
        store.SetText(lesson.offered, "false");  // the offer promises gold that comes only once
        if (lesson.event) FirebaseAnalytics::LogEvent(lesson.event);
    }
    // Comes last, because it resets the lesson's number, which the message and the stored entries
    // above depend on.
    ReleaseInsData();
}

}  // namespace cr
