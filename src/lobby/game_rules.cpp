/*
 * Puts into words what a table costs and how its game is scored, for players who are about to sit
 * down or look at a round's result. One function picks a game's name and up to three rows from the
 * stake, the localized texts and configured numbers; the other shows or hides the price of a point
 * for the current match.
 */
#include "lobby/game_rules.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "lobby/entry_util.h"
#include "lobby/view_parts.h"

namespace cr {

using enum PlayMethodType;

GameRules GameRules::Of(PlayMethodType game, int64_t stake, const gin::common::GameDetail& detail) {
    auto text = [](const char* key) { return Localization::GetStr(key); };
    // Both rows show the same amount; the label tells whether the stake is paid for each point or
    // as a whole.
    const Row perPoint{text("MES_GAME_02"), Amount(stake)}, whole{text("MES_GAME_12"), Amount(stake)};
    const auto& effect = XLuaMgr::Instance()->mViewEffect;
    const Row drop{text("MES_GAME_04"), fmt::format("{}/{}", effect.GetDropNumber(0), effect.GetDropNumber(1))};
    const std::string most = text("MES_GAME_03");
    switch (game) {
        case Play_13:
            return {text("MES_GAME_06"), {perPoint, {most, "80"}, drop}};
        case Play_Pool:
            return {text("MES_GAME_10"), {whole, {most, "101"}, drop}};
        case Play_Rummy500:
            return {text("MES_GAME_07"),
                    {perPoint,
                     {most, text("MES_GAME_25")},
                     {text("MES_GAME_23"),
                      Localization::Format("MES_GAME_24", singleValue::GetInt("RUMMY500_LEAVE_POINT"))}}};
        case Play_Rummy500Tow:
            // Rows that are not given stay empty strings, so a caller must expect fewer than three
            // filled ones.
            return {text("MES_GAME_11"), {}};
        // Only this game reads detail. The jackpot is a whole fifth, rounded down: a stake of 100
        // gives 20, a stake of 4 gives 0.
        case Play_Gin:
            return {
                text(detail.knock_gin() ? "GAME_DET_13" : "GAME_DET_12"),
                {whole, {text("JS_UI_04"), Amount(detail.score())}, {text("MES_GAME_13"), Amount(GinJackpot(stake))}}};
        // The first row pairs half the stake with the stake, in whole numbers: 50 gives 25 and 50,
        // while 5 gives 2 and 5. The second row is a hundred stakes, here 5000 and 500.
        case Play_Texas:
            return {text("TUT_RUL_UI_08"),
                    {{{text("MES_GAME_12"), Amount(stake / 2) + "/" + Amount(stake)},
                      {text("LOBBY_18"), Amount(stake * 100)},
                      {text("LOBBY_19"), "5"}}}};
        case Play_TeenPatti:
        case Play_TeenPattiGem:
            return {text("MES_GAME_19"),
                    {whole,
                     {text("SHOW_TEEN_PATTI_7"), Amount(stake * singleValue::GetInt("MAX_CHAAL"))},
                     {text("SHOW_TEEN_PATTI_8"), Amount(stake * singleValue::GetInt("MAX_POT"))}}};
        default:
            // An unknown game still shows its stake, in a row without a label.
            return {"key not found", {{{"", Amount(stake)}}}};
    }
}

void ShowStake(Text* words, bool isPerPoint) {
    if (!words) return;
    const auto match = GinEntryUtil::mMatchInfo();
    // Zero stands for "no price": without a match, or when points are not paid singly, the node is
    // hidden.
    const int64_t price = isPerPoint && match ? match->game_detail().point2glod() : 0;
    words->GetNode()->SetActive(price > 0);
    words->SetText(Localization::GetStr("MES_GAME_02") + ": " + Amount(price));
}

}  // namespace cr
