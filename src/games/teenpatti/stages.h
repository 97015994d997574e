#pragma once
#include <memory>

namespace cr {

class SystemBase;

/// Played by ePlayStage.
enum class eTeenPattiStage { eEnterGame, eRoundBegin, ePlay, eSettlement, eNextRoundReady, eBack2Lobby };

std::shared_ptr<SystemBase> MakeStages();
/// All systems and views of the round end; the connection stays.
void EndTeenPattiRound();

}  // namespace cr
