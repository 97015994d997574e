#pragma once
#include <map>

#include "contracts/msg_id.h"
#include "core/singleton.h"
#include "engine/delegate.h"
#include "engine/tween.h"

namespace google::protobuf {
class Message;
}

namespace cr {

/// What a player has earned is asked for until the server has heard of it: the link may be lost just then. Each is paid
/// once whatever is sent, since the server counts. A log-out ends it.
class Claims : public Singleton<Claims> {
public:
    /// isOwed: false as soon as other news shows that it was given.
    void Ask(eMsgId id, const google::protobuf::Message& request, Delegate<bool()> isOwed);
    void Settle(eMsgId id);  ///< it was answered

    void ReleaseIns() override;

private:
    friend Singleton;
    Claims() = default;
    std::map<eMsgId, Tween> mOpen;
};

}  // namespace cr
