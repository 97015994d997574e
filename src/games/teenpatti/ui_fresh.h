#pragma once
#include "core/system_base.h"
#include "games/teenpatti/cards.h"
#include "games/teenpatti/chips.h"
#include "games/teenpatti/show.h"

namespace cr {

/// Draws the parts of the table that eFreshUI names.
class TeenPattiUIFreshSystem : public SystemBase {
public:
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void Fresh(int part);
    void ForceFresh(int part);

    PattiChips mChips;
    PattiCards mCards{mChips};
    PattiShow mShow;
};

}  // namespace cr
