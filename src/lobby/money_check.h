#pragma once
#include <cstdint>
#include <string_view>

#include "engine/delegate.h"

namespace cr {

enum class eMoneyEnum { eGold, eDiamond };

/// Whether the player may sit where so much money is wanted. If not, a dialog says why and, with too little, leads to
/// the store; toStore runs when that opens. Before the lobby has answered nobody may, and nothing is said.
bool IsMoneyLess(eMoneyEnum money, int64_t floor, int64_t ceiling, const Action& toStore = {});

/// The dialog alone; isShort: of money, else there is too much. missing: named, when it is known.
void OpenTipsWhenMoneyLess(eMoneyEnum money, std::string_view textKey, bool isShort, const Action& toStore = {},
                           int64_t missing = 0, const char* goldButton = "SHARED_16");

/// Before a seat is given up for another at a table like it: whether the player may sit there. If not, the dialog says
/// why, and the seat stays.
bool MayPlayAgain();
/// How much gold the player lacks to stay for another round here. 0: none, or the lobby doesn't know yet.
int64_t GetMissingGold();
/// The store, where there is some to be had.
void GetGold();

}  // namespace cr
