/*
 * Compares the player's gold or gems with what a stake demands and, where they do not fit, opens a
 * dialog that can lead to the store. GetRangeHere finds the limits of the table he sits at for
 * MayPlayAgain and GetMissingGold, whereas IsMoneyLess takes limits from its caller. FindPage
 * chooses the store page and OpenStore shows it, as a view in the lobby or through the room's hook
 * during a game.
 */
#include "lobby/money_check.h"

#include <algorithm>
#include <limits>

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "lobby/visit.h"

namespace cr {
namespace {

struct Range {
    // As they stand, these limits ask for no money and set no upper bound. GetRangeHere returns
    // them when there is no seat or its stake cannot be found.
    int64_t floor = 0, ceiling = std::numeric_limits<int64_t>::max();
};

/// Of the purses that the player's table takes.
Range GetRangeHere() {
    const auto& seat = Visit::Get().GetSeat();
    if (!seat) return {};
    const PlayMethodType game = Visit::Get().GetGame();
    const int bet = seat->game_detail().point2glod();  // gin's answer has the row itself
    // A row that was not found is negative and is caught by the test below.
    const int row = Visit::Get().IsForGin() ? bet : GameChoice::Get().FindStake(game, bet);
    const auto stakes = GameChoice::Get().GetGameChipsDataCarry(game);
    if (!stakes || row < 0 || row >= stakes->chipinfo_size()) return {};
    const auto& stake = stakes->chipinfo(row);
    const bool isPublic = seat->game_detail().host().empty();  // friends play with friends, however rich
    return {stake.roomminlimit(), isPublic ? stake.roommaxlimit() : Range().ceiling};
}

using Shop = RoomHooks::Shop;

/// Who has gems for it needs no other money.
Shop::ePage FindPage(eMoneyEnum money) {
    if (money != eMoneyEnum::eGold) return Shop::eGems;
    const int price = XLuaMgr::Instance()->exchange_gold.GetInt(1, "expend_gem");
    // Just enough gems count: at a price of 20, a player with 20 gets the exchange page, one with
    // 19 the page that sells gold.
    return GameLobby::Instance()->GetPlayer().gem() >= price ? Shop::eGemsToGold : Shop::eGold;
}

/// A table goes on below it.
bool OpenStore(Shop::ePage page) {
    if (!GameLobby::InGame()) return UIManager::Instance()->OpenView("store_view", {static_cast<int>(page)});
    RoomHooks::Get().shop.openAtTable(page);
    return true;
}

}  // namespace

bool IsMoneyLess(eMoneyEnum money, int64_t floor, int64_t ceiling, const Action& toStore) {
    const auto& player = GameLobby::Instance()->GetPlayer();
    if (player.roleid().empty()) return true;
    const bool isGold = money == eMoneyEnum::eGold;
    const int64_t own = isGold ? player.gold() : player.gem();
    // Both limits are inclusive. With a floor of 1000, a purse of 1000 passes and one of 999 opens
    // the dialog with 1 missing.
    if (floor <= own && own <= ceiling) return false;
    const bool isShort = own < floor;
    // The difference is negative for a purse that is too full, and the dialog then names no
    // missing amount.
    OpenTipsWhenMoneyLess(money,
                          !isShort ? "GAME_DET_05"
                          : isGold ? "TIPS_LACK_GOLD_2"
                                   : "TIPS_LACK_GEM_2",
                          isShort, toStore, floor - own);
    return true;
}

bool MayPlayAgain() {
    const Range range = GetRangeHere();
    return !IsMoneyLess(eMoneyEnum::eGold, range.floor, range.ceiling);
}

int64_t GetMissingGold() {
    return std::max<int64_t>(0, GetRangeHere().floor - GameLobby::Instance()->GetPlayer().gold());
}

void GetGold() {
    OpenStore(FindPage(eMoneyEnum::eGold));
}

void OpenTipsWhenMoneyLess(eMoneyEnum money, std::string_view textKey, bool isShort, const Action& toStore,
                           int64_t missing, const char* goldButton) {
    const Shop::ePage page = FindPage(money);
    const char* button = page == Shop::eGems ? "BUY_L_05" : page == Shop::eGold ? goldButton : "BUY_L_16";
    // With too much money the dialog merely informs, so its button does nothing.
    Action confirm([] {});
    if (isShort)
        confirm = Action([page, toStore] {
            // The action is captured by value, as the button is pressed after this function has
            // returned.
            if (OpenStore(page)) toStore();
        });
    std::string text = Localization::GetStr(textKey);
    if (missing > 0) text += "\n" + Localization::Format("PLAY_MISSING", Amount(missing));
    UIManager::Instance()->OpenMessageBox(Localization::GetStr(isShort ? "TIPS_LACK_GOLD_1" : "SHARED_22"), text,
                                          confirm, Localization::GetStr(isShort ? button : "SHARED_18"));
}

}  // namespace cr
