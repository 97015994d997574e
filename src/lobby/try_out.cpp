/*
 * Keeps a maker of a local server for each registered game and calls it only when IsOn agrees.
 */
#include "lobby/try_out.h"

#include <map>

#include "core/xlua_mgr.h"

namespace cr {

// Inside a function, so that it exists even when a global TryOut elsewhere registers first during
// start-up.
static std::map<PlayMethodType, TryOut::Make>& Makers() {
    static std::map<PlayMethodType, TryOut::Make> makers;
    return makers;
}

TryOut::TryOut(PlayMethodType game, Make make) {
    Makers()[game] = std::move(make);
}

bool TryOut::IsOn(PlayMethodType game) {
    return Makers().contains(game) && XLuaMgr::Instance()->mViewEffect.GetFloat("localServer") >= 0;
}

std::shared_ptr<ILocalServer> TryOut::MakeServer(PlayMethodType game) {
    return IsOn(game) ? Makers()[game]() : nullptr;
}

}  // namespace cr
