#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/assets.h"
#include "engine/delegate.h"
#include "lobby/entry_base.h"
#include "lobby/lobby_types.h"

namespace gin::common {
class GameDetail;
}
namespace gin::role {
class MatchRsp;
}  // namespace gin::role

namespace cr {

struct LobbyHandlers;

/// What the lobby must know of a game to offer it and to ask for its tables.
struct GameSign {
    std::string name;     ///< in the log
    std::string title;    ///< the key of its name
    std::string tile;     ///< its picture among the games, of prefab/lobby_items; without one it is a page of another's
    float usualLoss = 1;  ///< in stakes, multipliers counted: who loses a round pays about as much
    bool canBePrivate = false;          ///< a request for a private table names it
    std::vector<std::string> assets{};  ///< of its first screen; they come while the player chooses a stake
};

/// From a choice in the lobby to a seat at a table: asks the lobby's server for a table, keeps its answer, and enters
/// the game. A game's room registers its way in at the start; a game without one opens soon, as the player is told.
///
///     GinEntryUtil::Regist<TexasEntry, TexasWeb>(PlayMethodType::Play_Texas,
///                                                {.name = "Texas", .title = "TUT_RUL_UI_08", .tile = "texas"});
class GinEntryUtil {
public:
    template <class Entry, class Connection = void>
    static void Regist(PlayMethodType game, GameSign sign) {
        Door door{[] { return std::make_unique<Entry>(); }, {}, std::move(sign)};
        if constexpr (!std::is_void_v<Connection>) door.connection = [] { return std::make_shared<Connection>(); };
        Doors()[game] = std::move(door);
    }
    static bool IsHere(PlayMethodType game) { return Doors().count(game) > 0; }
    static const GameSign* GetSign(PlayMethodType game);           ///< none: the game is not here
    static std::vector<PlayMethodType> GetGames();                 ///< all that are here
    static std::shared_ptr<Request> Preload(PlayMethodType game);  ///< the pictures that its table would else wait for
    /// Into a game by what it registered; false, and the player is told, when it is not here yet.
    static bool Enter(PlayMethodType game);
    /// The game's parts alone, for a table whose connection stands already.
    static void BuildTable(PlayMethodType game);

    // --- The last table's address, id and rules, as the lobby's server named them (visit.h). None before.

    static std::shared_ptr<gin::role::MatchRsp> mMatchInfo();     ///< none when it is one of the 10-card game
    static std::shared_ptr<gin::role::MatchRsp> mGinMatchInfo();  ///< and only then here
    /// Of the table where the player sits now; none and 0 where friends cannot be invited.
    static const gin::common::GameDetail* GetNowGameDetail();
    static int64_t GetNowGameId();

    // --- Asking for a table of the game and stake that the lobby holds as chosen. False: it opens soon, or there is
    // nobody to ask for: the way back from the last table may have ended in a log-out.

    static constexpr int64_t kNewTable = 1;  ///< as the id of a private table
    static bool EnterGame(int64_t roomId, bool tutorial);
    static bool enterGin10(int64_t roomId, bool tutorial);
    /// Another table like the last, which he has left, once the game's stakes are here. If they have none like it, or
    /// don't come in time, he chooses in the lobby.
    static void EnterAgain(PlayMethodType game, float patience = 5);
    static void enterPool101() { EnterAgain(PlayMethodType::Play_Pool); }
    static bool enterMalay3() { return Ask(PlayMethodType::Play_MalayRy_3); }
    static bool enterMalay4() { return Ask(PlayMethodType::Play_MalayRy_4); }
    static bool enter13PRIX() { return Ask(PlayMethodType::Play_13PRIX); }
    static bool enterRedBlack() { return Ask(PlayMethodType::Play_RedBlackFight); }

    // --- Entering by an answer

    /// Into the game that the answer names: any but gin, which has an answer of its own. Its name is older than most
    /// games, and stays because people look for it.
    static bool EnterGin13OrPool(const std::shared_ptr<gin::role::MatchRsp>& answer);
    static bool Gin10MatchEnter();
    static bool Rummy500Enter() { return EnterMatched(PlayMethodType::Play_Rummy500); }
    static bool Rummy500TowEnter() { return EnterMatched(PlayMethodType::Play_Rummy500Tow); }
    static bool EnterMatched(PlayMethodType game);
    static void AddHandlers(LobbyHandlers& h);

private:
    struct Door {
        std::function<std::unique_ptr<GameEntryBase>()> entry;
        std::function<std::shared_ptr<IWebEntryConnect>()> connection;  ///< none: the game connects by itself
        GameSign sign;
    };
    static std::map<PlayMethodType, Door>& Doors();
    static bool Ask(PlayMethodType game, int64_t roomId = 0);
    static std::shared_ptr<gin::role::MatchRsp> GetNowMatch();
};

}  // namespace cr
