#include "net/web_link.h"

#include "engine/log.h"
#include "net/heart.h"
#include "net/net_mgr.h"

namespace cr {

void WebLink::Connect() {
    // A weak handle: the socket must not keep what keeps the socket.
    mClient = WebSocketClient::Connect(mAddress, [weak = weak_from_this()](std::string bytes) {
        if (auto self = weak.lock()) self->OnMessage(std::move(bytes));
    });
}

bool WebLink::Send(eMsgId id, std::string_view body, uint32_t session) {
    if (IsConnect() && mClient->Send(FrameHeader::Pack(id, body, session))) return true;
    LogWarning("web is not open:{} not send", MsgName(id));
    return false;
}

void WebLink::Start(std::shared_ptr<HeartCycle> heart) {
    mClient->Repeat(HeartCycle::sLookEvery, [weak = weak_from_this(), heart, fresh = true]() mutable {
        auto self = weak.lock();
        if (!self) return false;
        if (std::exchange(fresh, false)) self->mHeart = heart;
        return heart && self->IsCurrent(heart.get()) && heart->Look(*self);
    });
}

void WebLink::TakeMessages(std::vector<S2CMsgData>& into) {
    std::lock_guard hold(mMul_);
    into.swap(mMessages_);
    if (NetMgr::Instance()->mCanHandleMsg()) mWaiting = 0;  // else they wait on in the hub
}

void WebLink::OnMessage(std::string bytes) {
    for (bool hasData = true; hasData; bytes.clear()) {
        S2CMsgData data = mPack.GetData(std::move(bytes), hasData);
        if (hasData) OnFrame(std::move(data));
    }
    if (mPack.IsBroken() && !mHeartWrong.exchange(true)) LogError("a frame of impossible length: the link is broken");
}

void WebLink::OnFrame(S2CMsgData data) {
    if (data.errorCode) LogWarning("Ms:{} ErrorCode:{}", MsgName(data.ms), data.errorCode);
    // Higher numbers are the resume check's, which listens through the hub.
    if (data.ms == mS2cHeart && !data.errorCode && data.session < NetMgr::HEARTMODEVAL) {
        if (mHeart) mHeart->OnAnswer(data.session);
        return;
    }
    std::lock_guard hold(mMul_);
    mWaiting += data.size + sizeof data + sizeof *data.ob;
    mIsFlooded |= mWaiting > kMostWaiting;  // later ones have a hole before them, even when there is room again
    if (!mIsFlooded) return mMessages_.push_back(std::move(data));
    if (!mHeartWrong.exchange(true)) LogError("more messages than anyone can read: the link is broken");
}

}  // namespace cr
