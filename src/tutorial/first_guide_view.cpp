/*
 * Offers a lesson and remembers the answer. Both buttons log the choice, set with SetThen what
 * follows the closing, and go through ReleaseData, which stores the answer and closes the page. A
 * close by another way stores nothing and tells eReCallPlayNow false, so the offer stays due.
 */
#include "tutorial/first_guide_view.h"

#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "tutorial/tutorial_manager.h"

namespace cr {
namespace {

struct GuideNodes {
    Text* words;
    Node *begin, *skip;
};
const ViewNodes<GuideNodes> kGuide("firstGuide_view", {{"ViewNode_tr/bg/content_txt", &GuideNodes::words},
                                                       {"ViewNode_tr/bg/btn_tr", &GuideNodes::begin},
                                                       {"ViewNode_tr/bg/skip_tr", &GuideNodes::skip}});
constexpr const char* kError = "the var \"mCurMethodType\" is Error !!!";

void LogChoice(int onclickType) {
    gin::role::PlayOnclick click;
    click.set_gametype(static_cast<int>(GameChoice::Get().mCurChooseGameType));
    click.set_onclicktype(onclickType);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_PLAY_ONCLICK_LOG, click);
}

}  // namespace

bool firstGuide_view::IsDue(PlayMethodType game) {
    const int lesson = FindLesson(game);
    // FindLesson gives a negative number for a game without a lesson, and that must not become an
    // index.
    if (lesson < 0 || !GinEntryUtil::IsHere(game)) return false;
    auto& store = Engine::Get().GetStore();
    // Any text but "false" means unanswered, a missing entry too. The second test brings back a
    // lesson that was broken off after a yes; its default of -1 equals no lesson's index.
    return store.GetText(GetLessons()[static_cast<size_t>(lesson)].offered) != "false" ||
           store.GetInt(tutorialManager::kRunning, -1) == lesson;
}

void firstGuide_view::OnCreate() {
    PopPage::OnCreate();
    const GuideNodes n = kGuide.Find(GetNode());
    ButtonWarp::Get(n.begin, kClick)->SetClickFunc({this, &firstGuide_view::OnClickSkipTutorial});
    ButtonWarp::Get(n.skip, -1)->SetClickFunc({this, &firstGuide_view::OnClickClose});
}

void firstGuide_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    mCurMethodType = static_cast<PlayMethodType>(args.Int(0, static_cast<int>(PlayMethodType::Null)));
    const int lesson = FindLesson(mCurMethodType);
    // Without a lesson there is no reward to look up, and the text stays empty.
    const auto reward = lesson < 0 ? 0 : singleValue::GetInt(GetLessons()[static_cast<size_t>(lesson)].reward);
    SetFitting(kGuide.Find(GetNode()).words, lesson < 0 ? "" : Localization::Format("TUT_TUT_UI_02", Amount(reward)),
               32);
}

void firstGuide_view::Close() {
    // While the page is closing already, an answer may have set its own follow-up, which must not
    // be replaced.
    if (!IsClosing()) SetThen([] { Tell(eMsg::eReCallPlayNow, false); });
    PopPage::Close();
}

void firstGuide_view::OnClickSkipTutorial() {
    constexpr int kBegins = 4;
    // A second tap while the page folds up would log and start the lesson twice.
    if (IsClosing()) return;
    LogChoice(kBegins);
    const int lesson = FindLesson(mCurMethodType);
    if (lesson < 0) LogError(kError);
    ReleaseData();
    // Once this has folded up: a table closes all that lies before it.
    SetThen([lesson] {
        // False keeps the asker from going on to the game, since the lesson opens a table of its
        // own.
        Tell(eMsg::eReCallPlayNow, false);
        tutorialManager::Instance()->Start(lesson);
    });
}

void firstGuide_view::OnClickClose() {
    constexpr int kSkips = 5;
    if (IsClosing()) return;
    LogChoice(kSkips);
    // True sends the asker on to the game.
    SetThen([] { Tell(eMsg::eReCallPlayNow, true); });
    ReleaseData();
}

void firstGuide_view::ReleaseData() {
    const int lesson = FindLesson(mCurMethodType);
    if (lesson < 0) {
        LogError(kError);
    } else {
        auto& store = Engine::Get().GetStore();
        store.SetText(GetLessons()[static_cast<size_t>(lesson)].offered, "false");
        // Broken off, it was offered again: until this answer.
        if (store.GetInt(tutorialManager::kRunning, -1) == lesson) store.Delete(tutorialManager::kRunning);
    }
    // The base is called directly: this class's Close would set the follow-up for no answer, and a
    // skip would then tell false instead of true.
    PopPage::Close();
}

}  // namespace cr
