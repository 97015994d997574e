/*
 * Derives the local paths and the download address of the packs and their version file from the
 * engine's configuration and from BootSettings. Each call reads these anew, so a changed setting
 * takes effect at once.
 */
#include "boot/res_util.h"

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/this_machine.h"
#include "net/net_settings.h"

namespace cr {

BootSettings& BootSettings::Get() {
    static BootSettings s;
    return s;
}

std::string ResUtil::dataFolder() {
    return Engine::Get().GetConfig().dataFolder;
}
std::string ResUtil::bundleReadPath() {
    return dataFolder() + "/AssetBundle";
}
std::string ResUtil::versionFileReadPath() {
    return dataFolder() + "/" + versionName_1;
}
std::string ResUtil::androidBundleExportPath() {
    return BootSettings::Get().mPackagedFolder + "/Android";
}
std::string ResUtil::versionFileExportPath() {
    return BootSettings::Get().mPackagedFolder + "/" + versionName_1;
}

std::string ResUtil::remoteUrl(const std::string& file) {
    std::string url = Schemed(BootSettings::Get().mContentServer);
    if (!url.ends_with('/')) url += '/';
    // The hash list comes from there too: over an open line, anyone could replace both.
    if ((url.starts_with("https://") || IsThisMachine(url)) && url.find('@') == url.npos) return url + file;
    LogError("the content server's address must begin with https: {}", url);
    return {};
}

}  // namespace cr
