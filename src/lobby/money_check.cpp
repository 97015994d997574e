#include "lobby/money_check.h"

#include "contracts/common.pb.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {

bool IsMoneyLess(eMoneyEnum money, int64_t floor, int64_t ceiling, const Action& toStore) {
    const auto& player = GameLobby::Instance()->GetPlayer();
    if (player.roleid().empty()) return true;
    const bool isGold = money == eMoneyEnum::eGold;
    const int64_t own = isGold ? player.gold() : player.gem();
    if (floor <= own && own <= ceiling) return false;
    const bool isShort = own < floor;
    OpenTipsWhenMoneyLess(money,
                          !isShort ? "GAME_DET_05"
                          : isGold ? "TIPS_LACK_GOLD_2"
                                   : "TIPS_LACK_GEM_2",
                          isShort, toStore, floor - own);
    return true;
}

void OpenTipsWhenMoneyLess(eMoneyEnum money, std::string_view textKey, bool isShort, const Action& toStore,
                           int64_t missing, const char* goldButton) {
    enum { eGoldPage, eGemPage, eExchangePage };
    struct Way {
        int page;
        const char* button;
    } way{eGemPage, "BUY_L_05"};
    if (money == eMoneyEnum::eGold) {
        const int price = XLuaMgr::Instance()->exchange_gold.GetInt(1, "expend_gem");
        const bool canExchange = GameLobby::Instance()->GetPlayer().gem() >= price;
        way = canExchange ? Way{eExchangePage, "BUY_L_16"} : Way{eGoldPage, goldButton};
    }
    Action confirm([] {});
    if (isShort)
        confirm = Action([page = way.page, toStore] {
            if (UIManager::Instance()->OpenView("store_view", {page})) toStore();
        });
    std::string text = Localization::GetStr(textKey);
    if (missing > 0) text += "\n" + Localization::Format("PLAY_MISSING", Amount(missing));
    UIManager::Instance()->OpenMessageBox(Localization::GetStr(isShort ? "TIPS_LACK_GOLD_1" : "SHARED_22"), text,
                                          confirm, Localization::GetStr(isShort ? way.button : "SHARED_18"));
}

}  // namespace cr
