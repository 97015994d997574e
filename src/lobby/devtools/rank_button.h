#pragma once
#include "core/audio_mgr.h"
#include "core/ui_manager.h"

namespace cr {

/// For a button of the lobby that leads to a ranking. It has none, and no room has made such a view known.
inline void OnClickRank() {
    PlaySound(eSound::eRankingOpen);
    UIManager::Instance()->OpenView("rank_view");
}

}  // namespace cr
