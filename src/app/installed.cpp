/*
 * Finds the folders that lie beside the running program, opens the two first packs and then loads
 * what the start needs, so a damaged install shows at once.
 */
#include "installed.h"

#include <filesystem>

#include "boot/res_util.h"
#include "engine/assets.h"
#include "engine/engine.h"

namespace cr {

// Follows the program's own link in /proc, so the folder it is started from does not matter:
// /opt/x/cardroom gives /opt/x/assets.
static std::string Beside(const char* name) {
    std::error_code none;
    return std::filesystem::read_symlink("/proc/self/exe", none).replace_filename(name);
}

std::string Installed::GetAssets() {
    return Beside("assets");
}

std::string Installed::GetPacks() {
    return Beside("packaged");
}

bool Installed::Open() {
    Assets& assets = Engine::Get().GetAssets();
    for (const char* name : {ResUtil::configBundleName, ResUtil::resBundleName})  // the newest ones take their place
        if (!assets.OpenPack(GetPacks() + "/Android/" + name, name)) return false;
    return assets.GetTemplate("prefab/ui/loading_view") && assets.GetTemplate("prefab/ui/globalTipsNode") &&
           assets.GetBytes("resources/bigVer.txt") && assets.GetBytes("resources/deviceVerify.txt");
}

}  // namespace cr
