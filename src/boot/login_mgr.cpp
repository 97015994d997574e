/*
 * Starts, watches and ends the log-ins of the different account kinds. Login lets one through if
 * none is running and the gate is open, then hands it to the GameLogin of that kind; OnResult ends
 * the visible effect and, on failure, goes back to the log-in view. LoginServer closes the gate
 * when the server refuses. Once eLoginSuc is heard, the kind is stored for the next AutoLogin, and
 * Logout forgets it.
 */
#include "boot/login_mgr.h"

#include "boot/loading_view.h"
#include "boot/phone_services.h"
#include "boot/platform_bridges.h"
#include "core/game_enter.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/msg_hide_view.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"

namespace cr {

static constexpr const char *Id = "loginProcess", *des = "loginHide";
static constexpr double kPatience = 15;  // as long as the busy overlay

void LoginMgr::Init() {
    auto add = [this](std::unique_ptr<PreLoginBase> p) {
        // Read before p is moved away. It is also the index in mLogins_, so each kind sits at its
        // own enum value.
        const eLoginType type = p->mLoginType;
        mLogins_[type] = std::make_unique<GameLogin>(std::move(p), mLoginServer);
    };
    add(std::make_unique<GuistPreLogin>());
    add(std::make_unique<GooglePreLogin>());
    add(std::make_unique<FaceBookPreLogin>());
    add(std::make_unique<ApplePreLogin>());
    MsgMgr::Instance()->Regist(eMsg::eLoginSuc, this);
}

// Only the three kinds listed here are resumed, and only with the phone services present. After a
// guest, or with nothing stored, the log-in view opens.
void LoginMgr::AutoLogin() {
    LogInfo("auto login");
    const std::string last = Engine::Get().GetStore().GetText(LOGINAUTOSAVE);
    for (eLoginType t : {eGoogle, eFaceBook, eApple})
        if (last == NameOf(t) && PhoneServices::sAreHere) return Login(t, eProcessMove);
    UIManager::Instance()->OpenView("login_view");
}

void LoginMgr::Login(eLoginType t, eLoginEffect effect) {
    if (IsRunning()) return LogWarning("a log-in is running");
    if (t != eGuist && !PhoneServices::Need()) return;
    if (!CheckCanLogin()) return;
    // The previous one may still wait in its identity stage after its time ran out; giving it up
    // makes a late answer harmless to the new one.
    if (mCurrentLogin) mCurrentLogin->Abandon();
    mCurrentLogin = mLogins_[t].get();
    mBeginTime = Engine::Get().GetRealTime();
    mEffect = effect;
    // Comes before the log-in itself, because a cached answer can lead on without a pause and
    // OnResult must find an effect to end.
    BeginEffect();
    mCurrentLogin->Login({this, &LoginMgr::OnResult});
}

// Patience only limits the identity stage: a sign-in begun 10 seconds ago blocks a new one, after
// 15 it no longer does. The server and lobby stages block for as long as they last.
bool LoginMgr::IsRunning() const {
    if (mLoginServer.IsBusy()) return true;  // also for an attempt that was given up: its answer is still to come
    if (!mCurrentLogin || mCurrentLogin->GetStage() == GameLogin::eIdle) return false;
    // A sign-in of the phone may never answer.
    return mCurrentLogin->GetStage() != GameLogin::eIdentity || Engine::Get().GetRealTime() - mBeginTime < kPatience;
}

void LoginMgr::BeginEffect() {
    if (mEffect == eHideMs) return MsgHideView::SetShow(Id, des, true);
    if (mEffect != eProcessMove) return;
    const eLoginType t = mCurrentLogin->LoginType();
    if (t == eFaceBook || t == eGoogle)
        ShowTips(Localization::GetStr(t == eFaceBook ? "LOGIN_LNG_08" : "LOGIN_LNG_07"));
    auto item = loading_view::Report(ResUpdateStage::Login, 1);
    // The log-in has no measurable progress, so a tween fills its share of the bar. The callback
    // holds the item and keeps it alive.
    mTween_ = ValueTo(0, 1, 3, [item](float v) { item->SetProgress(v); });
}

void LoginMgr::EndEffect(bool success) {
    if (mEffect == eHideMs) MsgHideView::SetShow(Id, des, false);
    if (mEffect != eProcessMove || !success) return;
    mTween_.Kill();
    TipsMessage::ClearTips();  // "Logging in…" would still lie over the lobby
}

void LoginMgr::OnResult(eProcessState state) {
    EndEffect(state == eSuccess);
    if (state == eSuccess) return;  // the lobby goes on
    LogError("登陆错误:{}", NameOf(state));
    ShowTips(Localization::GetStr("LOGIN_LNG_09"));
    UIManager::Instance()->OpenView("login_view");
    // Judge leaves the maintenance notice to this line.
    if (state == eServerCrashMaintain) UIManager::Instance()->OpenView("notify_view");
}

void LoginMgr::ShowTips(const std::string& tip) {
    AndroidUtil::Instance()->ShowToast(tip);
}

// --- The gate

void LoginMgr::CloseGate(eProcessState state, const std::string& messageKey, int seconds) {
    // Closed at 100 with 60 seconds, the gate opens once the clock is past 160.
    mLoginState = state;
    mLoginMs_ = messageKey;
    mNextLoginTime = Engine::Get().GetRealTime() + seconds;
}

// A time of 0 means open. When the wait is over this also resets the gate; until then it tells the
// player why, by the state it was closed with.
bool LoginMgr::CheckCanLogin() {
    if (mNextLoginTime == 0 || Engine::Get().GetRealTime() > mNextLoginTime) {
        mNextLoginTime = 0;
        mLoginMs_.clear();
        return true;
    }
    if (mLoginState == eServerCrashMaintain)
        UIManager::Instance()->OpenView("notify_view");
    else
        GlobalGameUtil::ServerMaintainHandle(mLoginMs_);
    return false;
}

// --- Afterwards

bool LoginMgr::HandleMsg(int, eMsg, const Extra&) {
    // Init registers for eLoginSuc alone, so the message needs no check.
    SaveCurrentLogin(true);
    if (mCurrentLogin && mCurrentLogin->LoginType() == eFaceBook) Engine::Get().GetStore().SetInt(kFacebookPaid, 1);
    return false;
}

void LoginMgr::SaveCurrentLogin(bool save) {
    Store& store = Engine::Get().GetStore();
    // Forgetting works without a current log-in; storing needs one, for its name is what AutoLogin
    // compares.
    if (!save) store.Delete(LOGINAUTOSAVE);
    if (!mCurrentLogin) return;
    const char* name = NameOf(mCurrentLogin->LoginType());
    if (save) store.SetText(LOGINAUTOSAVE, name);
    LogInfo("currentLoginTyep:{}", name);
}

void LoginMgr::Logout() {
    if (mCurrentLogin && mCurrentLogin->GetStage() != GameLogin::eIdle) {
        mCurrentLogin->Abandon();
        // An abandoned attempt never reaches OnResult, so its overlay or tween has to be ended
        // here.
        EndEffect(true);
    }
    for (auto& login : mLogins_) login->LoginOut();  // whoever comes next is asked who they are
    SaveCurrentLogin(false);
    Tell(eMsg::eLoginOut);
    UIManager::Instance()->CloseAll(false);
    GameEnter::ReleaseServices();
    // Opened last, since CloseAll would take it away again.
    UIManager::Instance()->OpenView("login_view");
}

void ChangeAccount(eLoginType type) {
    // Asked before logging out, so that a player without the phone services keeps the present
    // account.
    if (!PhoneServices::Need()) return;
    LoginMgr::Instance()->Logout();
    LoginMgr::Instance()->Login(type, eHideMs);
}

void LoginMgr::GetFriendsList() {
    Platform::Get().facebook->GetFriends([](bool ok, std::vector<SocialAccount> friends) {
        // A failure sends no message at all, whereas an empty list of friends is still told.
        if (!ok) return;
        std::vector<std::string> ids;
        for (auto& f : friends) ids.push_back(f.userId);
        Tell(eMsg::eFaceBookFriends, ids);
    });
}

}  // namespace cr
