/*
 * Keeps a game's connection going over a succession of sockets, each on a node of its own. Connect
 * starts a timed attempt; the node's update then drives OnFrame, which tells the owner of the open
 * socket, passes messages to NetMgr and notices a lost link. LoseLink brings up the next socket or
 * asks the owner, with growing pauses. Requests that expect a paired answer wait in a queue until
 * it comes or their tries run out. Callbacks may end the connection, so methods take a Ref to
 * themselves and test it before going on.
 */
#include "net/web_socket_connect.h"

#include "contracts/codec.h"
#include "core/animation_holder.h"
#include "core/global_game_util.h"
#include "core/msg_hide_view.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "net/heart.h"
#include "net/net_error_code.h"
#include "net/net_mgr.h"
#include "net/net_settings.h"
#include "net/refusals.h"

namespace cr {

// --- The socket's object

void WebSocketMono::Init(WebSocketConnect* connect, const std::string& host, eMsgId s2cHeart) {
    mConnect = connect;
    LogWarning("ws connect :{}", host);
    auto address = WebAddress::Parse(host);
    if (!address) return LogError("this is no address");
    // Connect hands out a weak handle to the link, so a shared pointer must own it first. After a
    // bad address mLink stays null, and Send answers false.
    mLink = std::make_shared<WebLink>(*address, s2cHeart);
    mLink->Connect();
}

bool WebSocketMono::Send(eMsgId id, std::string_view body, uint32_t session) {
    if (mLink) return mLink->Send(id, body, session);
    LogWarning("web is not open:{} not send", MsgName(id));
    return false;
}

void WebSocketMono::SetHeartWrong() {
    if (mLink) mLink->mHeartWrong = true;
}

void WebSocketMono::Close() {
    StopListening();
    GetNode()->Destroy();
}

void WebSocketMono::OnUpdate() {
    if (mConnect) mConnect->OnFrame();
}

void WebSocketMono::OnDestroy() {
    if (mLink) mLink->Close();
}

// --- The connection

WebSocketConnect::WebSocketConnect(IWebConfig* owner) : mWebConfig_(owner) {
    if (owner)
        mOwnerLife = &owner->mLife;
    else
        LogError("初始化WebSocketConnect的时候传入的IWebConfig为空");
}

WebSocketConnect::~WebSocketConnect() {
    // Close works on timers and nodes, which need the engine.
    if (Engine::Exists()) Close();
}

void WebSocketConnect::Connect() {
    IWebConfig* owner = Owner();
    if (!owner) return;
    if (mName.empty()) {
        mName = owner->GetWebUniqueName();
        mId_ = fmt::format("{}buildConnect{}", mName, Engine::Get().GetRealTime());
    }
    // Counts attempts until a log-in is accepted or connecting is given up.
    ++mNowTry_;
    TimerNew::RemoveTimer(mBuildConnectCheck_);
    mBuildConnectCheck_ = TimerNew::AddTimer(mBuildConnectTimeOut_, {this, &WebSocketConnect::TimeOut});
    OpenWeb();
}

void WebSocketConnect::OpenWeb() {
    TimerNew::RemoveTimer(mPause);
    CloseWeb();
    IWebConfig* owner = Owner();
    if (!owner) return;
    // Set after CloseWeb, which may have taken the mark away.
    SetBuildBusy(true);
    Node* n = Node::Create(mName);
    n->KeepAcrossScenes();
    mWeb_ = n->Add<WebSocketMono>();
    mWeb_->Init(this, Schemed(owner->GetHost()), owner->GetS2CHeart());
}

void WebSocketConnect::ReConnect() {
    LogInfo("{}:重新连接", mName);
    Close();
    Connect();
    // Comes last because a callback may end this object or send anew, and what it sends should
    // meet the new socket.
    FailRequests();
}

void WebSocketConnect::Close() {
    EndBuild();
    CloseWeb();
}

void WebSocketConnect::AsyClose() {
    EndBuild();
    SetPairBusy(false);
    if (mWeb_) {
        // The object stays a moment, so that the owner's last words find it.
        mWeb_->StopListening();
        SingleAnimation::Get(mWeb_->GetNode())
            ->ShowAni(After(0.1f, {mWeb_.Get(), &WebSocketMono::Close}).SetUnscaled());
        mWeb_ = nullptr;
    }
    mConnected = mUp = false;
    CallState(3);
}

std::shared_ptr<WebLink> WebSocketConnect::TakeLink() {
    // Taken before Close, which lets go of the socket's object. Starting with no heart makes the
    // old heart cycle find itself replaced and stop.
    const auto link = mConnected && mWeb_ && mWeb_->IsConnect() ? mWeb_->TakeLink() : nullptr;
    if (link) link->Start(nullptr);
    Close();
    return link;
}

void WebSocketConnect::CloseWeb() {
    mConnected = mUp = false;
    if (!mWeb_) return;
    mWeb_->Close();
    mWeb_ = nullptr;
    SetPairBusy(false);
    SetBuildBusy(false);
}

void WebSocketConnect::EndBuild() {
    TimerNew::RemoveTimer(mBuildConnectCheck_);
    TimerNew::RemoveTimer(mPause);
    SetBuildBusy(false);
}

void WebSocketConnect::TimeOut() {
    const Ref<WebSocketConnect> self(this);
    IWebConfig* owner = Owner();
    // LoseLink reads kNone as no attempt running, so a timer that has fired must not stay noted.
    mBuildConnectCheck_ = TimerNew::kNone;
    TimerNew::RemoveTimer(mPause);
    // With mTryTime_ at 3, the time-outs of attempts 1 to 3 ask the owner to reconnect, and the
    // fourth gives up.
    if (mNowTry_ > mTryTime_) {
        mNowTry_ = mBreaks = 0;
        Close();
        if (owner) owner->TryTimeOutCallBack();
        if (self) CallState(1);
    } else if (owner && owner->OnReConnect()) {
        if (self) CallState(1);
    } else if (self) {
        SetBuildBusy(false);
    }
}

// During an attempt the next socket is opened under the same time limit, without asking the owner.
// Otherwise the connection closes, and the owner is asked at once or after the pause.
void WebSocketConnect::LoseLink() {
    // Must come before any closing, which clears the mUp that TakePause reads.
    const float pause = TakePause();
    if (mBuildConnectCheck_ != TimerNew::kNone) {  // the attempt goes on
        CloseWeb();
        SetBuildBusy(true);
        mPause = TimerNew::AddTimer(pause, {this, &WebSocketConnect::OpenWeb});
        return FailRequests();
    }
    const Ref<WebSocketConnect> self(this);
    AsyClose();
    if (!self) return;
    if (!pause) return EndPause();
    SetBuildBusy(true);
    mPause = TimerNew::AddTimer(pause, {this, &WebSocketConnect::EndPause});
}

/// Seconds until the next link: a server in trouble must not be flooded.
float WebSocketConnect::TakePause() {
    constexpr double kStands = 10;
    constexpr float kFirst = .25f, kLongest = 3;
    // A link has to stand for ten seconds to clear the count, so a server that accepts and soon
    // drops still gets longer pauses.
    if (mUp && Engine::Get().GetRealTime() - mUpSince >= kStands) mBreaks = 0;
    const int before = mBreaks++;
    // Successive breaks wait 0, 0.25, 0.5, 1, 2 and then 3 seconds; the sixth would be 4 and is
    // capped.
    return before ? std::min(kLongest, std::ldexp(kFirst, std::min(before, 9) - 1)) : 0;
}

void WebSocketConnect::EndPause() {
    mPause = TimerNew::kNone;
    const Ref<WebSocketConnect> self(this);
    if (IWebConfig* owner = Owner()) owner->OnReConnect();
    if (self) SetBuildBusy(IsBuilding());
}

void WebSocketConnect::AddHeartOf(MakeHeart make) {
    const Ref<WebSocketConnect> self(this);
    mNowTry_ = 0;
    // Else the link has gone while its answer waited, and the next is under way.
    const bool isThere = mConnected;
    if (isThere) {
        // A further call for the same link must not restart the time it has stood.
        if (!std::exchange(mUp, true)) mUpSince = Engine::Get().GetRealTime();
        EndBuild();
    }
    CallState(0);
    if (!self) return;
    if (mHeart_) mHeart_->Destroy();
    if (!isThere || !mWeb_ || !mWeb_->GetLink()) return LogError("web is null! when add heart!");
    mHeart_ = make(mWeb_->GetNode());
    mHeart_->SetWebSocketConnect(this);
}

void WebSocketConnect::OnFrame() {
    const Ref<WebSocketConnect> self(this);
    const Ref<WebSocketMono> web = mWeb_;
    // A callback may end the connection or put another socket in place, and then this frame must
    // not go on with the old one.
    auto isCurrent = [&] { return self && web && mWeb_ == web; };

    if (!mConnected && web->IsConnect()) {
        mConnected = true;
        if (IWebConfig* owner = Owner()) owner->OnConnectSuc();
        if (!isCurrent()) return;
    }
    CheckPairs();
    if (!isCurrent()) return;

    // Looked at first: what came over a link before it broke still counts.
    const bool isLost = web->IsLost();
    bool hasNews = false;
    if (mConnected) {
        // The link swaps its list with this one, so mMessages_ has to be empty here; it is cleared
        // after the loop.
        web->GetLink()->TakeMessages(mMessages_);
        hasNews = !mMessages_.empty();
        for (S2CMsgData& data : mMessages_) {
            mPaid.Answer(data.session);
            const bool isTold = data.errorCode && !NetErrorCode::NeedHandleError(data.ms);
            Action failed;
            // Answers carry no reference to their pair entry: an answer settles the oldest request
            // if that one expects its id.
            if (!mPairMsg_.empty() && mPairMsg_.front().mS2C == data.ms) {
                // Moved out before the entry goes, to run after the error was shown.
                if (isTold) failed = std::move(mPairMsg_.front().mFailCallBack);
                mPairMsg_.pop_front();
            }
            if (isTold) {
                GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
                data.ms = RefusalOf(data.ms);
                failed();
            } else {
                mGetMsgHook(data);
            }
            if (!self) return;
            NetMgr::Instance()->AddServerMsg(std::move(data));
        }
        mMessages_.clear();
    }
    // The last words may forbid to come back: they are heard before the next frame.
    if (isLost && !hasNews && isCurrent()) LoseLink();
}

// --- Requests

void WebSocketConnect::SendMsg(eMsgId id, const google::protobuf::Message& contract, int reTryTime,
                               Action failCallBack) {
    SendMsg(id, contract, NetMgr::GetSessionId(), reTryTime, std::move(failCallBack));
}

void WebSocketConnect::SendMsg(eMsgId id, const google::protobuf::Message& contract, uint32_t session, int reTryTime,
                               Action failCallBack) {
    if (auto bts = Encode(contract))
        SendMsg(id, std::move(*bts), session, reTryTime, std::move(failCallBack));
    else
        LogError("{}: the request holds a value outside its list", MsgName(id));
}

void WebSocketConnect::SendMsg(eMsgId id, std::string bts) {
    SendMsg(id, std::move(bts), NetMgr::GetSessionId(), 1, {});
}

void WebSocketConnect::SendMsg(eMsgId id, std::string bts, uint32_t session, int reTryTime, Action failCallBack) {
    // Without a socket a request is dropped and its fail callback does not run.
    if (!mWeb_ || !mPaid.Add(id, bts, session)) return;
    if (NetMgr::ContainPairMsg(id)) {
        mPairMsg_.push_back({id, NetMgr::GetPairSeverMs(id), reTryTime, reTryTime,
                             Engine::Get().GetRealTime() + mRetryTimeDelay, std::move(failCallBack)});
        SetPairBusy(true);
    }
    // The hook may end this connection, so nothing after it touches a member.
    const Ref<WebSocketMono> web = mWeb_;
    mSendMsgHook(id);
    if (web) web->Send(id, bts, session);
}

/// No answer comes to what went over a link that is gone.
void WebSocketConnect::FailRequests() {
    const Ref<WebSocketConnect> self(this);
    mPaid.Clear();
    // The queue is emptied first, so requests sent by a callback join a new one and are not failed
    // along with the old.
    const auto lost = std::exchange(mPairMsg_, {});
    for (size_t i = 0; self && i < lost.size(); ++i) lost[i].mFailCallBack();
}

// Nothing is sent again; a try is just one more delay to wait. With one try and a delay of 5
// seconds, the request drops to 0 after 5 seconds and is removed in the next frame. Only the front
// is timed, so a later request whose time has passed loses a try soon after it moves up.
void WebSocketConnect::CheckPairs() {
    const Ref<WebSocketConnect> self(this);
    while (!mPairMsg_.empty() && mPairMsg_.front().mRemainTryTime <= 0) {
        const PairMsgData old = std::move(mPairMsg_.front());
        mPairMsg_.pop_front();
        LogInfo("{}:尝试次数{},被移除", MsgName(old.mC2S), old.mReTryTime);
        old.mFailCallBack();
        if (!self) return;
    }
    if (mPairMsg_.empty()) return SetPairBusy(false);
    PairMsgData& first = mPairMsg_.front();
    const double now = Engine::Get().GetRealTime();
    if (now <= first.mCheckTime) return;
    --first.mRemainTryTime;
    first.mCheckTime = now + mRetryTimeDelay;
}

// ---

eMsgId WebSocketConnect::S2cHeartMs() const {
    IWebConfig* owner = Owner();
    return owner ? owner->GetS2CHeart() : eMsgId::None;
}

bool WebSocketConnect::NeedMaskControl() const {
    return !mWeb_ || !mWeb_->IsConnect() || !mPairMsg_.empty();
}

void WebSocketConnect::CallState(int state) {
    // The interface is optional, and an owner without it hears nothing.
    if (auto* o = dynamic_cast<IWebStateCallBack*>(Owner())) o->CallState(state);
}

void WebSocketConnect::SetBuildBusy(bool on) {
    if (!mId_.empty()) MsgHideView::SetShow(mId_, mId_, on);
}

void WebSocketConnect::SetPairBusy(bool on) {
    // Turning on is passed on each time, turning off only after it was on, since CheckPairs asks
    // for off in every idle frame.
    if (std::exchange(mPairBusy, on) || on) MsgHideView::SetShow(mName, "webSoket", on);
}

}  // namespace cr
