#pragma once
#include <utility>
#include <vector>

#include "net/net_mgr.h"
#include "net/refusals.h"

namespace cr {

/// The server's answers that one screen waits for. With the screen they go.
class Answers {
public:
    Answers() = default;
    Answers(const Answers&) = delete;
    ~Answers() {
        for (auto& [id, handler] : mHandlers) NetMgr::Instance()->UnRegistHandle(id, handler);
    }
    /// Damaged ones are dropped. So are errors, which the network shows, except where it leaves that to us.
    /// isAlone: in place of who listens already.
    template <class M, class T>
    void On(eMsgId id, T* screen, void (T::*hear)(const M&), bool isAlone = true) {
        auto handler = [screen = Ref<T>(screen), hear](const S2CMsgData& data) {
            M answer;
            if (screen && !data.errorCode && data.Read(answer)) (screen.Get()->*hear)(answer);
        };
        Regist(id, std::move(handler), isAlone);
    }
    /// Hears refusals too.
    void Add(eMsgId id, NetMgr::Handler handler, bool isAlone = true) {
        auto refused = [handler](S2CMsgData data) {
            data.ms = RefusalOf(data.ms);
            handler(data);
        };
        Regist(RefusalOf(id), std::move(refused), isAlone);
        Regist(id, std::move(handler), isAlone);
    }

private:
    void Regist(eMsgId id, NetMgr::Handler handler, bool isAlone) {
        NetMgr::Instance()->RegistHandle(id, handler, isAlone);
        mHandlers.emplace_back(id, std::move(handler));
    }

    std::vector<std::pair<eMsgId, NetMgr::Handler>> mHandlers;
};

}  // namespace cr
