/*
 * Keeps the player's order of games as a list in which a game's index is its place. Init fills it
 * from a JSON file of enum numbers, or with a built-in order; LobbyItemSort moves a game and
 * writes the file anew.
 */
#include "lobby/lobby_item_order.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/log.h"
#include "engine/store.h"
#include "engine/tween.h"

namespace cr {

using Json = nlohmann::json;
using enum PlayMethodType;

static std::string_view NameOf(PlayMethodType type) {
    constexpr std::pair<PlayMethodType, std::string_view> kNames[] = {
        {Play_TeenPatti, "Play_TeenPatti"},
        {Play_Private, "Play_Private"},
        {Play_13, "Play_13"},
        {Play_Gin, "Play_Gin"},
        {Play_Rummy500, "Play_Rummy500"},
        {Play_Pool, "Play_Pool"},
        {Play_Rummy500Tow, "Play_Rummy500Tow"},
        {Play_RedBlackFight, "Play_RedBlackFight"},
        {Play_Texas, "Play_Texas"},
        {Play_MalayRy_3, "Play_MalayRy_3"},
        {Play_MalayRy_4, "Play_MalayRy_4"},
        {Null, "Null"},
        {Play_13PRIX, "Play_13PRIX"},
        {Play_TeenPattiGem, "Play_TeenPattiGem"},
        {WinningGoalTournament, "WinningGoalTournament"},
    };
    // The table ends with the function, but the returned view points at a literal, which stays.
    const auto* name = std::ranges::find(kNames, type, &std::pair<PlayMethodType, std::string_view>::first);
    return name == std::end(kNames) ? "" : name->second;
}

void lobbyItemOrderIns::Init() {
    if (const std::string& folder = Engine::Get().GetConfig().dataFolder; !folder.empty())
        _filePath = folder + "/lobbyitemrealorder.txt";
    if (const auto text = ReadFileWhole(_filePath)) try {
            // The whole array is converted before the first game is added, so a damaged file
            // leaves the list empty for the built-in order.
            for (int type : Json::parse(*text).at("mRealOrderSorts").get<std::vector<int>>())
                mRealOrderSorts.push_back(static_cast<PlayMethodType>(type));
            return;
        } catch (const Json::exception& e) {
            LogError("{}: {}", _filePath, e.what());
        }
    mRealOrderSorts = {Play_Private,   Play_Rummy500, Play_13,          Play_Gin,
                       Play_TeenPatti, Play_Pool,     Play_Rummy500Tow, Play_RedBlackFight};
}

int lobbyItemOrderIns::GetOrder(PlayMethodType type) const {
    const auto i = std::ranges::find(mRealOrderSorts, type);
    if (i != mRealOrderSorts.end()) return static_cast<int>(i - mRealOrderSorts.begin());
    LogError("no contain the type : {}", NameOf(type));
    return -1;
}

void lobbyItemOrderIns::Sort(PlayMethodType type) {
    constexpr size_t kThird = 2;
    // An unknown game leaves the list as it was. A game listed twice loses both entries and comes
    // back once.
    if (!std::erase(mRealOrderSorts, type)) return LogError("init lobby item failed !!!");
    // Counted after the removal: Play_Pool moves up from index 5 to 2, Play_Private back from 0 to
    // 2. In a list left with one game, the place is 1, its end.
    const auto place = static_cast<std::ptrdiff_t>(std::min(kThird, mRealOrderSorts.size()));
    mRealOrderSorts.insert(mRealOrderSorts.begin() + place, type);
}

void lobbyItemOrderIns::LobbyItemSort(PlayMethodType type) {
    Sort(type);
    // The write comes later, so it takes copies: it needs nothing of this object and keeps the
    // order of this call.
    After(0, [path = _filePath, order = mRealOrderSorts] {
        if (!path.empty()) WriteFileWhole(path, Json{{"mRealOrderSorts", order}}.dump(4), false, false);
    });
}

}  // namespace cr
