#pragma once
#include <array>
#include <deque>
#include <memory>

#include "core/audio_mgr.h"
#include "core/system_base.h"
#include "games/teenpatti/cards.h"
#include "games/teenpatti/chips.h"
#include "games/teenpatti/show.h"
#include "table/watcher_tip.h"

namespace cr {

/// Draws the parts of the table that eFreshUI names.
class TeenPattiUIFreshSystem : public SystemBase {
public:
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void Fresh(int part);
    void ForceFresh(int part);

    PattiChips mChips;
    PattiCards mCards{mChips};
    PattiShow mShow;
    Tween mRankUpdate;
};

/// Tells who only watches that they can wait, or go to another table.
class TeenPattiObserverSystem : public SystemBase {
public:
    void RegistMsg() override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    std::unique_ptr<ObserverTips> mUIs;
};

}  // namespace cr
