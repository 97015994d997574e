/*
 * Packs an asset tree, updates the version file and shows the result in the release folder as hard
 * links to the packaged files. The version file must exist before the hashes are arranged, and it
 * is linked after the packs, so a client that reads it finds them in place.
 */
#include "boot/publish.h"

#include <filesystem>

#include "boot/res_util.h"
#include "boot/version.h"
#include "engine/log.h"
#include "engine/pack_tree.h"
#include "engine/store.h"

namespace fs = std::filesystem;

namespace cr {

bool Publish(const std::string& assets, const std::string& out) {
    const fs::path packaged = fs::path(out) / "packaged", release = fs::path(out) / "release";
    BootSettings::Get().mPackagedFolder = packaged;
    std::error_code fault;
    fs::create_directories(packaged / "Android", fault);
    fs::create_directories(release, fault);
    // Counting begins with an empty state.
    if (!fs::exists(ResUtil::versionFileExportPath()) &&
        !WriteFileWhole(ResUtil::versionFileExportPath(), VersionManager::CreateNullVersionFile()))
        return false;
    if (!PackTree(assets, ResUtil::androidBundleExportPath())) return false;
    VersionManager::ArrangeBundlesHash(ResUtil::androidBundleExportPath());

    auto show = [&](const fs::path& file) {
        // A hard link cannot be made over an existing name, so the old one goes first. Removing a
        // missing file is no error, and the next call sets the fault anew.
        fs::remove(release / file.filename(), fault);
        fs::create_hard_link(file, release / file.filename(), fault);
        if (fault) LogError("{}: {}", file.string(), fault.message());
        return !fault;
    };
    for (auto& e : fs::directory_iterator(packaged / "Android"))
        if (!show(e.path())) return false;
    return show(ResUtil::versionFileExportPath());  // last: it announces the others
}

}  // namespace cr
