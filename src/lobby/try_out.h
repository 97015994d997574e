#pragma once
#include <functional>
#include <memory>

#include "lobby/lobby_types.h"

namespace cr {

struct ILocalServer;

/// A server inside the client, to look at a game's table while it is being worked on. It lies in the game's devtools,
/// which players' builds leave out, and makes itself known there by one line outside of all functions:
///     const TryOut kTexas(PlayMethodType::Play_Texas, [] { return std::make_shared<TexasLocalServer>(); });
class TryOut {
public:
    using Make = std::function<std::shared_ptr<ILocalServer>()>;
    TryOut(PlayMethodType game, Make make);

    static bool IsOn(PlayMethodType game);  ///< chosen by the "localServer" of the view effects
    static std::shared_ptr<ILocalServer> MakeServer(PlayMethodType game);  ///< none: the network's
};

}  // namespace cr
