/*
 * Sends a request and repeats it on a timer, one timer for each message id, until it is settled,
 * no longer owed or tried often enough.
 */
#include "rewards/claims.h"

#include "contracts/codec.h"
#include "lobby/game_lobby.h"

namespace cr {

void Claims::Ask(eMsgId id, const google::protobuf::Message& request, Delegate<bool()> isOwed) {
    constexpr float kPatience = 8;
    constexpr int kTries = 5;
    Settle(id);
    GameLobby::Instance()->SendNetMsg(id, request);
    Sequence again;
    again.Interval(kPatience)
        .Call([this, id, isOwed, body = Encode(request).value_or(""), tries = 1]() mutable {
            // tries counts the first sending too: with the link up, the request goes out at 0, 8,
            // 16, 24 and 32 s, and at 40 the claim is dropped.
            if (!isOwed() || tries >= kTries) return Settle(id);
            auto* lobby = GameLobby::Instance();
            // Without a link the turn is skipped and costs no try.
            if (!lobby->HasLink()) return;
            ++tries;
            lobby->SendNetMsg(static_cast<int>(id), body);
        })
        .SetLoops(-1);
    mOpen[id] = again;
}

void Claims::Settle(eMsgId id) {
    if (auto open = mOpen.extract(id)) open.mapped().Kill();
}

void Claims::ReleaseIns() {
    for (auto& [id, again] : mOpen) again.Kill();
    mOpen.clear();
    Singleton::ReleaseIns();
}

}  // namespace cr
