#pragma once
#include "core/system_base.h"

namespace cr {

/// What the player touches. It asks over the bus; nothing here speaks to the server.
class TeenPattiBtnListenerSystem : public SystemBase {
public:
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void BindTable();
    void BindHeads();
};

}  // namespace cr
