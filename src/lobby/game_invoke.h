#pragma once
#include <vector>

#include "core/global_data.h"
#include "engine/delegate.h"

namespace cr {

/// What else is to end with a rummy table.
struct GameInvoke : IGlobalData {
    std::vector<Action> mReleaseAc;
    int getGlobalDataKey() const override { return eGameInvoke; }
};

struct GameShareFunction {
    /// For a table's controller, when it goes: runs each action once.
    static void DoReleaseAction() {
        auto invoke = GlobalData::Instance()->GetSingleData<GameInvoke>(eGameInvoke);
        for (const Action& end : std::exchange(invoke->mReleaseAc, {})) end();
    }
};

}  // namespace cr
