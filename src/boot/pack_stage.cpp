/*
 * Changes a set of packs by way of a second folder, so that an interruption can be mended at the
 * next start. Begin empties the stage, the caller fills it through File, and Commit writes the
 * version file as the mark and lets Settle move everything over. Settle also runs on its own: with
 * the mark it carries on moving, without it the stage is dropped. The order of writes, renames and
 * syncs is what keeps this true.
 */
#include "boot/pack_stage.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

#include "boot/pack_list.h"
#include "boot/res_util.h"
#include "engine/log.h"
#include "engine/store.h"

namespace fs = std::filesystem;

namespace cr {
namespace {

std::string Folder() {
    return ResUtil::bundleReadPath() + ".new";
}

/// Makes the names in a folder as lasting as the files.
void Sync(const std::string& folder) {
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0) return;
    fsync(handle);
    close(handle);
}

/// The mark goes first: what is left without it never counts.
bool Drop() {
    std::error_code fault;
    // A mark that was not there is no fault. If it cannot be removed, the packs stay too, since a
    // mark over half a stage would count as complete.
    if (fs::remove(PackStage::File(ResUtil::versionName_1), fault)) Sync(Folder());
    if (!fault) fs::remove_all(Folder(), fault);
    if (fault) LogError("{}: {}", Folder(), fault.message());
    return !fault;
}

}  // namespace

PackStage::Turn::Turn() {
    std::error_code fault;
    fs::create_directories(ResUtil::bundleReadPath(), fault);
    mFolder = open(ResUtil::bundleReadPath().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}

PackStage::Turn::~Turn() {
    if (mFolder >= 0) close(mFolder);
}

bool PackStage::Turn::Take() {
    // The lock is on the folder in use, because Drop removes the stage itself. LOCK_NB makes a
    // busy lock fail at once instead of waiting.
    return flock(mFolder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;  // a disk without locks stops nobody
}

std::string PackStage::File(const std::string& name) {
    return Folder() + "/" + name;
}

bool PackStage::Begin() {
    std::error_code fault;
    if (!Drop()) return false;
    fs::create_directories(Folder(), fault);
    if (fault) LogError("{}: {}", Folder(), fault.message());
    return !fault;
}

bool PackStage::Commit(const std::string& versionFile) {
    // The packs' names must last before the mark is written, or a power cut could leave a mark
    // without its packs.
    Sync(Folder());
    if (!WriteFileWhole(File(ResUtil::versionName_1), versionFile)) return false;
    Sync(Folder());
    Sync(ResUtil::dataFolder());
    return Settle();
}

bool PackStage::Settle() {
    std::error_code fault;
    if (!fs::exists(File(ResUtil::versionName_1), fault)) return Drop();
    auto move = [&](const std::string& from, const std::string& to) {
        if (!fault) fs::rename(from, to, fault);
    };
    fs::create_directories(ResUtil::bundleReadPath(), fault);
    // Names are gathered first, as renaming while a directory is being read may skip entries.
    std::vector<std::string> names;
    for (auto& e : fs::directory_iterator(Folder(), fault)) names.push_back(e.path().filename());
    for (auto& name : names)
        if (name != ResUtil::versionName_1) move(File(name), ResUtil::bundleReadPath() + "/" + name);
    Sync(ResUtil::bundleReadPath());
    // The mark moves last. If a rename fails before it, those after it are skipped and the mark
    // stays, so the next Settle moves what is left.
    move(File(ResUtil::versionName_1), ResUtil::versionFileReadPath());
    Sync(ResUtil::dataFolder());
    if (fault) {
        LogError("new packs cannot be put in place: {}", fault.message());
        return false;
    }
    return Drop();
}

bool IsListOf(const std::string& manifestPack, const VersionConfig& version) {
    auto list = PackList::Read(manifestPack);
    if (!list) return false;
    for (const char* name :
         {ResUtil::configBundleName, ResUtil::resBundleName, ResUtil::sceneBundleName, ResUtil::delBundleName}) {
        auto pack = std::find_if(list->packs.begin(), list->packs.end(), [&](auto& p) { return p.name == name; });
        // An empty hash is refused by itself, so that two missing hashes do not pass as equal.
        if (pack == list->packs.end() || pack->hash.empty() || pack->hash != version.GetHash(name)) {
            LogError("{} and the version file do not agree on {}", manifestPack, name);
            return false;
        }
    }
    return true;
}

}  // namespace cr
