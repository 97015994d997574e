#pragma once
#include <memory>

#include "core/game_common_btn.h"
#include "core/system_base.h"

namespace cr {

/// What the player touches. It asks over the bus; nothing here speaks to the server.
class TeenPattiBtnListenerSystem : public SystemBase {
public:
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void BindTable();
    void BindHeads();
    void BindHost();
    void FreshHost();

    std::unique_ptr<GameCommonBtn> mBar;
};

}  // namespace cr
