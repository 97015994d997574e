/*
 * Finds out whether a connection still lives. HeartCycle sends beats, remembers the session of the
 * one that is unanswered, and rates the link by the time its answer takes; a beat still open when
 * the next is due marks the link as wrong. HeartBase starts that cycle on its socket and, when the
 * game resumes, sends a check of its own with three seconds to answer. NetReconnectControl limits
 * attempts by name.
 */
#include "net/heart.h"

#include <chrono>
#include <thread>

#include "contracts/common.pb.h"
#include "core/msg_hide_view.h"
#include "core/msg_mgr.h"
#include "core/room_hooks.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "net/net_mgr.h"
#include "net/web_socket_connect.h"

namespace cr {

void netQuality::SetQuality(eNetQuality q) {
    // Stored before the news goes out, so a listener that looks finds the new value.
    mQuality_ = q;
    Tell(eMsg::eNetQuality);
}

// --- The beats

double HeartCycle::Now() {
    using namespace std::chrono;
    // In seconds. The steady clock does not jump when the system time is changed.
    return sClock ? sClock() : duration<double>(steady_clock::now().time_since_epoch()).count();
}

bool HeartCycle::Look(WebLink& link) {
    const double now = Now();
    // After a beat at 0, a look at 10 does nothing and one at 10.1 goes on.
    if (now - mLast <= 10) return true;
    // A session other than 0 means that the last beat has no answer yet. That is why 0 is skipped
    // when the next id is drawn.
    if (mPreSession_ || mSimuHeartBreak) {
        Rate(eNetQuality::eLost);
        link.mHeartWrong = true;
        LogInfo("heart break:{}", std::hash<std::thread::id>()(std::this_thread::get_id()));
        return false;
    }
    while (!mPreSession_) mPreSession_ = NetMgr::GetSessionId();
    gin::common::KeepAlive beat;
    // Wall time in milliseconds, unlike the steady seconds that the cycle measures with.
    beat.set_client_utc_time(static_cast<uint64_t>(
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
            .count()));
    mLast = mSendTime_ = now;  // before sending: the answer may be quick
    link.Send(mRequest, *Encode(beat), mPreSession_);
    return true;
}

void HeartCycle::Begin() {
    if (mRatesLink) GameViewData::mNetQuality_.SetQuality(eNetQuality::eGood);
}

void HeartCycle::OnAnswer(uint32_t session) {
    // The log says that the heartbeat received does not match. The open beat stays open, so a
    // stray answer can't keep a dead link alive.
    if (session != mPreSession_) return LogError("收到的心跳不匹配:{}:{}", mPreSession_, session);
    mPreSession_ = 0;
    // Seconds to milliseconds: an answer after 0.6 s gives 600, which is eNormal.
    Rate(GetQuality((Now() - mSendTime_) * 1000));
}

eNetQuality HeartCycle::GetQuality(double milliseconds) {
    if (milliseconds < 500) return eNetQuality::eGood;
    if (milliseconds < 1000) return eNetQuality::eNormal;
    return milliseconds < 2000 ? eNetQuality::eBad : eNetQuality::eLost;
}

void HeartCycle::Rate(eNetQuality q) {
    // Captured by value, since the call may run after Rate has returned.
    if (mRatesLink) RunOnGameThread([q] { GameViewData::mNetQuality_.SetQuality(q); });
}

// --- The component

void HeartBase::SetWebSocketConnect(WebSocketConnect* connect) {
    mWeb_ = connect;
    mCycle->Begin();
    if (auto* socket = Get<WebSocketMono>()) socket->GetLink()->Start(mCycle);
}

void HeartBase::SessionUnEqual() {
    if (mWeb_) mWeb_->ReConnect();
}

void HeartBase::SimuHeartBreak() {
    mCycle->mSimuHeartBreak = true;
}

void HeartBase::DownConnectCheck() {
    // An id of 0 means that no check is open, so calling this again is harmless.
    if (!mCheckId) return;
    // Rebuilds the name under which OnPause showed the busy view and clears the id in the same
    // step.
    const std::string busy = fmt::format("connectCheck{}", std::exchange(mCheckId, 0));
    MsgHideView::SetShow(busy, busy, false);
    TimerNew::RemoveTimer(mCheckTimer);
    NetMgr::Instance()->UnRegistHandle(mCheckAnswer, {this, &HeartBase::OnCheckAnswer});
}

void HeartBase::OnPause(bool paused) {
    LogInfo("game pause.....................................{}", paused ? "True" : "False");
    // Pausing abandons an open check, and resuming replaces it, so there is never more than one.
    DownConnectCheck();
    if (paused || !mWeb_) return;
    const uint32_t id = uniId_++;
    // Kept in a member because DownConnectCheck must unregister the same id.
    mCheckAnswer = mWeb_->S2cHeartMs();
    if (mCheckAnswer == eMsgId::None) return LogError("websocketconnect config is null");
    const eMsgId request = mCheckAnswer == eMsgId::CMD_S2C_ROLE_KEEPALIVE ? eMsgId::CMD_C2S_ROLE_KEEPALIVE
                                                                          : eMsgId::CMD_C2S_GAME_KEEPALIVE;
    LogInfo("Send {},check connect............", MsgName(request));
    // Set only after the early returns above, which therefore leave nothing to undo.
    mCheckId = id;
    mCheckStart = Engine::Get().GetRealTime();
    mCheckTimer = TimerNew::AddTimer(3, {this, &HeartBase::OnCheckTimeOut});
    const std::string busy = fmt::format("connectCheck{}", id);
    MsgHideView::SetShow(busy, busy, true);
    // Registered before sending, so that a quick answer finds its handler.
    NetMgr::Instance()->RegistHandle(mCheckAnswer, {this, &HeartBase::OnCheckAnswer});
    mWeb_->SendMsg(request, gin::common::KeepAlive(), id, 1, {});
}

void HeartBase::OnCheckAnswer(const S2CMsgData& data) {
    // Ordinary beats may be answered under the same message id; only the session tells the check's
    // own answer apart.
    if (data.session == mCheckId) {
        LogInfo("receiveTime is {} milliseconds", (Engine::Get().GetRealTime() - mCheckStart) * 1000);
        DownConnectCheck();
    }
    data.Release();
}

void HeartBase::OnCheckTimeOut() {
    // Ends the check first, so the busy view goes away whichever way this turns out.
    DownConnectCheck();
    // While messages wait, so may the answer. The beats go on.
    if (!NetMgr::Instance()->mCanHandleMsg()) return;
    if (auto* socket = Get<WebSocketMono>()) {
        socket->SetHeartWrong();
        LogWarning("web is wrong.................{}", GetNode()->GetName());
    }
}

void HeartBase::OnFocus(bool focused) {
    LogInfo("OnApplicationFocus=====================");
    if (focused) RoomHooks::Get().lobby.send(eMsgId::CMD_C2S_GAME_ENV, gin::common::EmptyMessage());
}

// ---

bool NetReconnectControl::CanReconnect(const std::string& name) {
    // A name not seen before starts at 0.
    int& count = mReconnectCount_[name];
    // The first two calls for a name give true. The third gives false and resets the count, so the
    // fourth gives true again.
    if (++count <= 2) return true;
    count = 0;
    return false;
}

}  // namespace cr
