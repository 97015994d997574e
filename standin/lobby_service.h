#pragma once
#include <type_traits>

#include "standin/kept.h"

namespace cr::standin {

/// A part of the lobby, such as mail. Each is written in a file of its own, which ends with one line:
///     const AddLobbyService<Mail> kMail;
/// Its constructor names the requests that it answers; kept.h keeps what it remembers of each player.
class LobbyService {
public:
    explicit LobbyService(LobbyServer& lobby) : mLobby(lobby) {}
    virtual ~LobbyService() = default;
    LobbyService(const LobbyService&) = delete;

    /// Is logging in: what they get now, the answer tells.
    virtual void Prepare(const std::string& role) {}
    virtual void Welcome(const std::string& role) {}  ///< has just logged in
    virtual void Farewell(const std::string& role) {}
    virtual void OnPlayed(const std::string& role, const LobbyServer::Played& game) {}
    /// Whether a new table of this game may be looked for.
    virtual bool MayPlay(const std::string& role, int gameType) const { return true; }

protected:
    static constexpr const char* kNobody = "0";  ///< whose notes are the house's own

    /// Nothing opens a page by itself: for tests of something else.
    bool IsQuiet() const { return !mQuiet.Get(kNobody).empty(); }
    void SetQuiet() { mQuiet.Set(kNobody, "yes"); }

    /// f(role, request, answer) fills in the answer. It may return an error.
    template <class Request, class Reply, class F>
    void On(eMsgId id, eMsgId answerId, F f) {
        mLobby.On(id, [answerId, f](const std::string& role, const LinkPtr& link, const Frame& ask) {
            Request request;
            Reply answer;
            if (!ask.Read(request)) return;
            if constexpr (std::is_void_v<decltype(f(role, request, answer))>) {
                f(role, request, answer);
                link->Answer(ask, answerId, answer);
            } else {
                const eServerError error = f(role, request, answer);
                link->Answer(ask, answerId, answer, error);
            }
        });
    }
    /// The same without an answer.
    template <class Request, class F>
    void On(eMsgId id, F f) {
        mLobby.On(id, [f](const std::string& role, const LinkPtr&, const Frame& ask) {
            Request request;
            if (ask.Read(request)) f(role, request);
        });
    }

    LobbyServer& mLobby;

private:
    Kept<std::string> mQuiet{mLobby, "quiet"};
};

template <class S>
struct AddLobbyService {
    AddLobbyService() {
        LobbyServer::KnownServices().push_back([](LobbyServer& lobby) { return std::make_unique<S>(lobby); });
    }
};

}  // namespace cr::standin
