/*
 * Names the stages of a Malay rummy round and declares their maker.
 */
#pragma once
#include <memory>

namespace cr {

class MalayRyData;
class SystemBase;

enum eMalayRyStage { eEnterGame, eGameBegin, eGamePlay, eSettlement, eGameReBegin };

std::shared_ptr<SystemBase> MakeMalayRyStages(MalayRyData& data);

}  // namespace cr
