/*
 * Names the table's five stages and declares the maker of their system.
 */
#pragma once
#include <memory>

namespace cr {

class Rummy500Data;
class SystemBase;

enum eRY500Stage { eEnterGame, eDealingCard, ePlay, eSettlement, eNextRoundReady };

std::shared_ptr<SystemBase> MakeRummy500Stages(Rummy500Data& data);

}  // namespace cr
