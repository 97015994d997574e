#pragma once
#include <memory>

namespace cr {

class SystemBase;
class TeenPattiData;

/// Played by ePlayStage.
enum class eTeenPattiStage { eEnterGame, eRoundBegin, ePlay, eSettlement };

std::shared_ptr<SystemBase> MakeStages(TeenPattiData& table);

}  // namespace cr
