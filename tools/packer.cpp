#include <cstdio>
#include <filesystem>

#include "boot/res_util.h"
#include "boot/version.h"
#include "engine/pack_tree.h"
#include "engine/store.h"

namespace fs = std::filesystem;
using namespace cr;

int main(int count, char** words) {
    if (count != 3) {
        std::fprintf(stderr,
                     "usage: packer ASSETS OUT\n"
                     "Makes the packs of an asset tree and counts what changed since the last time:\n"
                     "  OUT/packaged  goes with the application\n"
                     "  OUT/release   is what a content server shows\n");
        return 2;
    }
    const fs::path packaged = fs::path(words[2]) / "packaged", release = fs::path(words[2]) / "release";
    BootSettings::Get().mPackagedFolder = packaged;
    std::error_code fault;
    fs::create_directories(packaged / "Android", fault);
    fs::create_directories(release, fault);
    if (!fs::exists(ResUtil::versionFileExportPath()) &&
        !WriteFileWhole(ResUtil::versionFileExportPath(), VersionManager::CreateNullVersionFile()))
        return 1;
    if (!PackTree(words[1], ResUtil::androidBundleExportPath())) return 1;
    VersionManager::ArrangeBundlesHash(ResUtil::androidBundleExportPath());

    auto show = [&](const fs::path& file) {
        fs::remove(release / file.filename(), fault);
        fs::create_hard_link(file, release / file.filename(), fault);
        if (fault) std::fprintf(stderr, "%s: %s\n", file.c_str(), fault.message().c_str());
        return !fault;
    };
    for (auto& e : fs::directory_iterator(packaged / "Android"))
        if (!show(e.path())) return 1;
    return show(ResUtil::versionFileExportPath()) ? 0 : 1;  // last: it announces the others
}
