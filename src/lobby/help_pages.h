#pragma once
#include "core/ui_manager.h"

namespace cr {

/// The rules in the help centre; its template names the pages by these numbers.
enum class eRulesPage { eRummy13 = 0, eRummy500 = 1, eTeenPatti = 2, eGin = 3, eRedBlack = 5, eTexas = 6, eMalay = 7 };

/// For a table's help button: the rules of its game, and nothing that would lead away from the table.
inline void OpenRules(eRulesPage page) {
    constexpr int kRules = 0;
    UIManager::Instance()->OpenView("help_view", {kRules, page});
}

/// Where each game's lesson can be taken, as often as one likes.
inline void OpenLessons() {
    constexpr int kLessons = 3;
    UIManager::Instance()->OpenView("help_view", {kLessons});
}

}  // namespace cr
