#include "lobby/lobby_item_order.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/log.h"
#include "engine/store.h"
#include "engine/tween.h"

namespace cr {

using Json = nlohmann::json;
using enum PlayMethodType;

static const char* NameOf(PlayMethodType type) {
    switch (type) {
        case Play_TeenPatti:
            return "Play_TeenPatti";
        case Play_Private:
            return "Play_Private";
        case Play_13:
            return "Play_13";
        case Play_Gin:
            return "Play_Gin";
        case Play_Rummy500:
            return "Play_Rummy500";
        case Play_Pool:
            return "Play_Pool";
        case Play_Rummy500Tow:
            return "Play_Rummy500Tow";
        case Play_RedBlackFight:
            return "Play_RedBlackFight";
        case Play_Texas:
            return "Play_Texas";
        case Play_MalayRy_3:
            return "Play_MalayRy_3";
        case Play_MalayRy_4:
            return "Play_MalayRy_4";
        case Null:
            return "Null";
        case Play_13PRIX:
            return "Play_13PRIX";
        case Play_TeenPattiGem:
            return "Play_TeenPattiGem";
        case WinningGoalTournament:
            return "WinningGoalTournament";
    }
    return "";
}

void lobbyItemOrderIns::Init() {
    if (const std::string& folder = Engine::Get().GetConfig().dataFolder; !folder.empty())
        _filePath = folder + "/lobbyitemrealorder.txt";
    if (const auto text = ReadFileWhole(_filePath)) try {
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
    if (!std::erase(mRealOrderSorts, type)) return LogError("init lobby item failed !!!");
    const auto place = static_cast<std::ptrdiff_t>(std::min(kThird, mRealOrderSorts.size()));
    mRealOrderSorts.insert(mRealOrderSorts.begin() + place, type);
}

void lobbyItemOrderIns::LobbyItemSort(PlayMethodType type) {
    Sort(type);
    After(0, [path = _filePath, order = mRealOrderSorts] {
        if (!path.empty()) WriteFileWhole(path, Json{{"mRealOrderSorts", order}}.dump(4));
    });
}

}  // namespace cr
