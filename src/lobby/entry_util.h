#pragma once
#include <functional>
#include <map>
#include <memory>
#include <type_traits>

#include "lobby/entry_base.h"
#include "lobby/lobby_types.h"

namespace cr {

/// From a choice in the lobby to a seat at a table: asks the lobby's server for a table, keeps its answer, and enters
/// the game. A game's room registers its way in at the start; a game without one opens soon, as the player is told.
///
///     GinEntryUtil::Regist<Gin13Entry>(PlayMethodType::Play_13);
///     GinEntryUtil::Regist<TexasEntry, TexasWeb>(PlayMethodType::Play_Texas);
class GinEntryUtil {
public:
    template <class Entry, class Connection = void>
    static void Regist(PlayMethodType game) {
        Door door{[] { return std::make_unique<Entry>(); }, {}};
        if constexpr (!std::is_void_v<Connection>) door.connection = [] { return std::make_shared<Connection>(); };
        Regist(game, std::move(door));
    }
    static bool IsHere(PlayMethodType game) { return Doors().count(game) > 0; }
    /// Into a game by what it registered; false, and the player is told, when it is not here yet.
    static bool Enter(PlayMethodType game);

private:
    struct Door {
        std::function<std::unique_ptr<GameEntryBase>()> entry;
        std::function<std::shared_ptr<IWebEntryConnect>()> connection;  ///< none: the game connects by itself
    };
    static void Regist(PlayMethodType game, Door door) { Doors()[game] = std::move(door); }
    static std::map<PlayMethodType, Door>& Doors();
};

}  // namespace cr
