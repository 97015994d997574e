#pragma once
#include "games/teenpatti/table_data.h"

namespace cr {

/// What a hand is called out as.
void PlayTypeSound(eCardsGroupType type);
void PlayTypeVoice(const TeenPattiData& table, const TeenPattiPlayerData& player);
bool IsWoman(const TeenPattiPlayerData& player);

}  // namespace cr
