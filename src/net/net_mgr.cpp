/*
 * Queues what the servers send and hands it to the handlers registered for each message id, and
 * looks after the table's connection. In a frame, OnUpdate moves a finished HTTP answer into the
 * queue and OnLateUpdate then dispatches it. Handler lists are not edited in place: a change makes
 * a new list and parks the old one, so handlers may register and unregister while a list is being
 * called. Within a list an empty entry opens a group that replaces those before it until it is
 * taken out again.
 */
#include "net/net_mgr.h"

#include <atomic>

#include "core/room_hooks.h"
#include "engine/log.h"
#include "net/net_error_code.h"
#include "net/web_socket_client.h"

namespace cr {
namespace {

// Read from request to answer by GetPairSeverMs; a request that is not listed there gives None.
constexpr std::pair<eMsgId, eMsgId> kPairs[] = {
    {eMsgId::CMD_C2S_ROLE_SET_SETTING, eMsgId::CMD_S2C_ROLE_RET_SETTING},
    {eMsgId::CMD_C2S_ROLE_LOGIN, eMsgId::CMD_S2C_ROLE_LOGIN},
    {eMsgId::CMD_C2S_ROLE_RECHARGE_TOKEN, eMsgId::CMD_S2C_ROLE_RECHARGE_RESULT},
    {eMsgId::CMD_C2S_ROLE_QUEST_BUY, eMsgId::CMD_S2C_ROLE_RESULT_BUY_TOKEN},
    {eMsgId::CMD_C2S_ROLE_MATCH, eMsgId::CMD_S2C_ROLE_MATCH},
    {eMsgId::CMD_C2S_ROLE_SEND_FRIEND_GIFT, eMsgId::CMD_S2C_ROLE_SEND_FRIEND_GIFT},
    {eMsgId::CMD_C2S_ROLE_GET_ROLE_INFO, eMsgId::CMD_S2C_ROLE_RET_ROLE_INFO},
    {eMsgId::CMD_C2S_ROLE_GET_BEGINNER_IP, eMsgId::CMD_S2C_ROLE_RESULT_BEGINNER_IP},
    {eMsgId::CMD_C2S_ROLE_GIN_MATCH, eMsgId::CMD_S2C_ROLE_GIN_MATCH_RET},
    {eMsgId::CMD_C2S_ROLE_GET_CLICK_COREWARD, eMsgId::CMD_S2C_ROLE_RET_CLICK_COREWARD},
    {eMsgId::CMD_C2S_ROLE_GET_DOLLOE_REWAD, eMsgId::CMD_S2C_ROLE_RET_DOLLOE_REWAD},
};

}  // namespace

void NetMgr::OnCreate() {
    // These two functions capture nothing, so the hooks do not depend on this object's lifetime.
    RoomHooks::Get().net.messageName = [](int id) { return MsgName(static_cast<eMsgId>(id)); };
    RoomHooks::Get().net.errorText = [](int code) { return std::string(NetErrorCode::GetErrorText(code)); };
    // Has to precede the first request, whose address GetHost looks up by the key chosen here.
    ChooseUrlKey();
    mCountry = GetCountry();
}

void NetMgr::OnDestroy() {
    WebSocketClient::StopAll();
}

void NetMgr::OnUpdate() {
    HttpStep();
}

/// When all links have handed in what they got, so that the frame which is drawn next shows it.
void NetMgr::OnLateUpdate() {
    DispatchMessages();
}

// --- Handlers

NetMgr::Handlers& NetMgr::GetHandlers(eMsgId id) {
    // Creates the entry on first use. The log line is formatted once and kept, as DispatchMessages
    // writes it for each message.
    Handlers& h = mHandleDic_[id];
    if (h.line.empty()) h.line = fmt::format("receve msg {}======================", MsgName(id));
    return h;
}

// Applies the change to a copy and swaps it in. The old list moves to mOldLists, because Dispatch
// may be walking through it at this moment; the next DispatchMessages lets it go.
void NetMgr::Change(eMsgId id, const std::function<void(std::vector<Handler>&)>& change) {
    auto& list = GetHandlers(id).list;
    auto next = std::make_unique<std::vector<Handler>>();
    if (list) *next = *list;
    change(*next);
    mOldLists.push_back(std::exchange(list, std::move(next)));
}

/// Whoever is alone has an empty one before it. Those before the last of these wait until who replaced them is gone.
static size_t GetFirst(const std::vector<NetMgr::Handler>& list) {
    // Walks back to the last empty entry and gives its index, or 0 if there is none. With _ for an
    // empty entry, {A, _, B, C} gives 1, so A is not called.
    size_t first = list.size();
    while (first > 0 && list[--first]) {
    }
    return first;
}

static bool TakeOut(std::vector<NetMgr::Handler>& list, const NetMgr::Handler& handler) {
    // An empty handler is not searched for, since it would match the entries that separate the
    // groups.
    const auto found = handler ? std::ranges::find(list, handler) : list.end();
    if (found == list.end()) return false;
    // The empty entry directly before the handler goes with it: {A, _, B} without B becomes {A},
    // and A is called again.
    const bool isAlone = found != list.begin() && !found[-1];
    list.erase(found - isAlone, found + 1);
    return true;
}

/// Whoever registers a new function each time never takes the old ones out. The first one stays: it is the lobby's.
static void DropForgotten(std::vector<NetMgr::Handler>& list) {
    constexpr long kMost = 20;
    auto next = [&](auto from) { return std::find(from, list.end(), nullptr); };
    // With 20 groups the second oldest is dropped before RegistHandle adds another, so the number
    // stays at 20. The count also guarantees that the searches below have entries to find.
    if (std::ranges::count(list, nullptr) < kMost) return;
    const auto second = next(list.begin() + 1);
    list.erase(second, next(second + 1));
}

// With singleRegist the handler opens a new group at the end, and an earlier registration of the
// same one is taken out first. Without it the handler joins the current group, and a duplicate is
// logged and refused.
void NetMgr::RegistHandle(eMsgId id, Handler handler, bool singleRegist) {
    Change(id, [&](auto& list) {
        if (singleRegist) {
            TakeOut(list, handler);
            DropForgotten(list);
            list.emplace_back();
        } else if (std::ranges::count(list, handler)) {
            return LogError("已经有注册的消息{}", MsgName(id));
        }
        if (handler) list.push_back(std::move(handler));
    });
}

void NetMgr::UnRegistHandle(eMsgId id, const Handler& handler) {
    Change(id, [&](auto& list) { TakeOut(list, handler); });
}

// Remembers the handlers by id as well, so that UnRegistLuaHandle can take them out without being
// given them.
void NetMgr::RegistLuaHandle(eMsgId id, Handler handler, bool singleRegist) {
    if (singleRegist) UnRegistLuaHandle(id);
    mLuaHandlers[id].push_back(handler);
    RegistHandle(id, std::move(handler), singleRegist);
}

void NetMgr::UnRegistLuaHandle(eMsgId id) {
    for (const Handler& handler : std::exchange(mLuaHandlers[id], {})) UnRegistHandle(id, handler);
}

// Calls the handlers at once, past the queue and without asking mCanHandleMsg.
void NetMgr::HandleMsg(const S2CMsgData& data) {
    auto i = mHandleDic_.find(data.ms);
    if (i != mHandleDic_.end()) Dispatch(i->second, data);
}

void NetMgr::Dispatch(const Handlers& handlers, const S2CMsgData& data) {
    // The plain pointer outlasts a change made by a handler, since Change keeps the replaced list.
    // Whoever registers during the call is first called for the next message.
    const auto* list = handlers.list.get();
    if (!list) return;
    for (size_t i = GetFirst(*list); i < list->size(); ++i) (*list)[i](data);
}

void NetMgr::DispatchMessages() {
    const auto old = std::exchange(mOldLists, {});  // what a handler holds may take others out as it goes
    // New messages are fetched once the current round is used up. If handling is paused midway,
    // mRoundAt keeps the place and the rest comes before anything newer.
    if (mRoundAt == mRound.size()) {
        mRound.clear();
        mRound.swap(mMessages_);
        mRoundAt = 0;
    }
    while (mRoundAt < mRound.size() && mCanHandleMsg()) {
        // Taken out and counted before the handlers run, so a message whose handler throws is not
        // handed out again; the remaining handlers of that message are skipped.
        const S2CMsgData data = std::move(mRound[mRoundAt++]);
        const Handlers& handlers = GetHandlers(data.ms);
        WriteLog(eLogLevel::eLog, handlers.line);
        try {
            Dispatch(handlers, data);
        } catch (const std::exception& e) {
            WriteLog(eLogLevel::eException, fmt::format("{}: {}", MsgName(data.ms), e.what()));
        }
    }
}

// Returns the number under which the reason is kept, so several stops can exist side by side. An
// empty reason is refused with 0.
uint64_t NetMgr::StopHandleMsg(std::string_view reason) {
    if (reason.empty()) {
        LogError("需要填写停止消息处理的原因!");
        return 0;
    }
    mStops[++mLastStop] = reason;
    return mLastStop;
}

// --- Requests

uint32_t NetMgr::GetSessionId() {
    static std::atomic<uint32_t> last{0};
    uint32_t now = last, next;
    do {
        // Widened to 64 bits so that adding 1 cannot overflow before the remainder is taken.
        // Numbers run up to HEARTMODEVAL - 1 and then start again at 0. If another thread got in
        // between, the exchange fails, reloads now and the loop tries again.
        next = static_cast<uint32_t>((now + 1ull) % HEARTMODEVAL);
    } while (!last.compare_exchange_weak(now, next));
    return next;
}

eMsgId NetMgr::GetPairSeverMs(eMsgId id) {
    for (auto& [request, answer] : kPairs)
        if (request == id) return answer;
    return eMsgId::None;
}

// --- The table's connection

void NetMgr::SetGameWeb(std::shared_ptr<IWebFuction> web) {
    // The old connection's close actions run before the new one is in place.
    CloseGameWeb();
    mGameWeb_ = std::move(web);
}

void NetMgr::CloseGameWeb() {
    // Holds a share of its own, so the connection lives until the end of this call even if
    // mGameWeb_ is replaced meanwhile.
    const auto web = mGameWeb_;
    if (!web || web == mClosingWeb) return;
    // The owner, which hears of it, or an action may close again, or set the next one.
    const auto outer = std::exchange(mClosingWeb, web);
    web->AsyClose();
    // The list is emptied before its actions run, so one added by an action waits for the next
    // close.
    for (Action& ac : std::exchange(mGameWebCloseAcs, {})) ac();
    // An action may have set a new connection, which must not be cleared here.
    if (mGameWeb_ == web) mGameWeb_ = nullptr;
    mClosingWeb = outer;
}

void NetMgr::AddGameWebCloseAc(Action ac) {
    if (ac) mGameWebCloseAcs.push_back(std::move(ac));
}

}  // namespace cr
