#pragma once
#include "core/system_base.h"

namespace cr {

/// The table's own buttons: ways out, heads, and how the player buys in.
class TexasBtnListenerSystem : public SystemBase {
public:
    TexasBtnListenerSystem();
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void BindTable();
    void BindHeads();
    void BindBuyIn();
    void FreshBuyIn();
    double mBuyInTime = -100;  ///< of the last click
};

}  // namespace cr
