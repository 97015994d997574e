/*
 * Reads and writes the version file, and composes the full version text from it and from number
 * files of the application. On the reading side, VersionUtil parses the file in the data folder
 * through VersionConfig. On the publishing side, ArrangeBundlesHash moves the hashes out of the
 * pack names and hands them to CheckVersionFile, which compares them with the recorded ones,
 * raises the counters and rewrites the file in the packaged folder.
 */
#include "boot/version.h"

#include <charconv>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "boot/res_util.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"

namespace fs = std::filesystem;

namespace cr {
namespace {

/// What a changed pack raises: the counters of "v.{0}.{1}.{2}".
int CounterOf(std::string_view bundleName) {
    if (bundleName == ResUtil::delBundleName) return 0;
    if (bundleName == ResUtil::configBundleName) return 1;
    // Resources and scenes share the last counter. With -1 a name is marked as no published pack,
    // and ArrangeBundlesHash leaves such files alone.
    return bundleName == ResUtil::resBundleName || bundleName == ResUtil::sceneBundleName ? 2 : -1;
}

}  // namespace

std::optional<VersionConfig> VersionConfig::Parse(std::string_view json) {
    try {
        auto all = nlohmann::json::parse(json);
        VersionConfig v;
        // A missing member takes the default given here, but one of the wrong type throws, and
        // then the whole file counts as damaged.
        v.mBigVerionNum = all.value("mBigVerionNum", -1);
        v.mVersionNum = all.value("mVersionNum", "");
        for (auto& item : all.value("mBundlesHashItemList", nlohmann::json::array()))
            v.mBundlesHashItemList.push_back({item.value("bundleName", ""), item.value("hashCode", "")});
        return v;
    } catch (const nlohmann::json::exception& e) {
        LogError("a version file is damaged: {}", e.what());
        return {};
    }
}

std::string VersionConfig::ToJson() const {
    // The ordered variant writes the members in this order instead of sorting them by name.
    nlohmann::ordered_json all{{"mBigVerionNum", mBigVerionNum}, {"mVersionNum", mVersionNum}};
    auto& list = all["mBundlesHashItemList"] = nlohmann::ordered_json::array();
    for (auto& item : mBundlesHashItemList)
        list.push_back({{"bundleName", item.bundleName}, {"hashCode", item.hashCode}});
    // Bytes that aren't valid UTF-8 are replaced, because dump would otherwise throw on them.
    return all.dump(4, ' ', false, nlohmann::json::error_handler_t::replace);
}

std::string VersionConfig::GetHash(std::string_view bundleName) const {
    for (auto& item : mBundlesHashItemList)
        if (item.bundleName == bundleName) return item.hashCode;
    return {};
}

std::vector<std::string> VersionConfig::GetParts() const {
    // Begins with one empty part that the characters go into: "v.1.0.2" gives "v", "1", "0", "2",
    // and an empty version gives a single empty string.
    std::vector<std::string> parts(1);
    for (char c : mVersionNum)
        if (c == '.')
            parts.emplace_back();
        else
            parts.back() += c;
    return parts;
}

int VersionUtil::Read(const std::string& resource, int& cache) {
    if (cache != -1) return cache;
    // From the application itself: a downloaded pack has no say in this.
    const std::string file = Engine::Get().GetConfig().assetFolder + "/resources/" + resource + ".txt";
    const std::string text = ReadFileWhole(file).value_or("");
    int number = 0;
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Only blanks and line ends may follow the number: "3\r\n" gives 3, while "7x" is refused. A
    // file that can't be read counts as empty text, which holds no number and fails as well.
    if (fault != std::errc() || text.find_first_not_of(" \r\n", end - text.data()) != text.npos) {
        LogError("{} holds no whole number", file);
        // The cache stays at -1, so the next call reads the file again.
        return 0;
    }
    return cache = number;
}

std::string VersionUtil::resVer() {
    auto text = ReadFileWhole(ResUtil::versionFileReadPath());
    auto version = text ? VersionConfig::Parse(*text) : std::nullopt;
    if (!version) {
        LogError("{} cannot be read", ResUtil::versionFileReadPath());
        return {};
    }
    std::erase_if(version->mVersionNum, [](char c) { return c == 'v' || c == '.'; });
    return version->mVersionNum;
}

std::string VersionUtil::versionAll() {
    return fmt::format("1.{}.{}.{}.{}", BigVer(), resVer(), packVer(), littleVer());
}

std::string VersionManager::CreateNullVersionFile() {
    // An empty hash differs from every non-empty one, so the next comparison sees each of these
    // packs as changed.
    return VersionConfig{
        -1, "v.0.0.0", {{ResUtil::delBundleName, ""}, {ResUtil::configBundleName, ""}, {ResUtil::resBundleName, ""}}}
        .ToJson();
}

void VersionManager::ArrangeBundlesHash(const std::string& folder) {
    std::error_code fault;
    if (!fs::is_directory(folder, fault)) {
        LogError("directory is not exist !!!");
        return;
    }
    // The paths are collected before anything is renamed, since renaming during the iteration
    // could disturb the listing. Sorting gives the hash list an order that doesn't depend on the
    // file system.
    std::vector<fs::path> files;
    for (auto& e : fs::directory_iterator(folder)) files.push_back(e.path());
    std::sort(files.begin(), files.end());
    std::vector<BundleHashItem> hashes;
    for (auto& file : files) {
        const std::string ending = file.extension(), stem = file.stem();
        const size_t cut = stem.rfind('_');
        if (cut == stem.npos || ending == ".meta" || ending == ".manifest") continue;
        // The last underscore separates name and hash: "res_bundle_c1.pack" gives "res_bundle" and
        // "c1", and the file becomes "res_bundle.pack". A pack already renamed to "res_bundle"
        // would give the name "res", which has no counter and is skipped.
        const std::string name = stem.substr(0, cut);
        if (CounterOf(name) < 0) continue;
        hashes.push_back({name, stem.substr(cut + 1)});
        fs::rename(file, file.parent_path() / (name + ending), fault);
        if (fault) LogError("{}: {}", file.string(), fault.message());
    }
    CheckVersionFile(std::move(hashes));
}

void VersionManager::CheckVersionFile(std::vector<BundleHashItem> hashes) {
    const std::string file = ResUtil::versionFileExportPath();
    auto text = ReadFileWhole(file);
    if (!text) {
        // The first run only lays down the null version and doesn't record its hashes. A second
        // run with all three listed packs then turns v.0.0.0 into v.1.1.1.
        WriteFileWhole(file, CreateNullVersionFile());
        return;
    }
    auto version = VersionConfig::Parse(*text);
    if (!version) return;
    int counters[3] = {};
    if (std::sscanf(version->mVersionNum.c_str(), "v.%d.%d.%d", &counters[0], &counters[1], &counters[2]) != 3) {
        LogError("{}: {} is no version", file, version->mVersionNum);
        return;
    }
    bool raised[3] = {};
    for (auto& old : version->mBundlesHashItemList)
        for (auto& now : hashes)
            if (now.bundleName == old.bundleName) {
                const int c = CounterOf(old.bundleName);
                // The exchange stands last so that only a real change marks the counter as raised.
                // If res_bundle and scene_bundle both change, the first takes v.1.1.1 to v.1.1.2
                // and the second adds nothing.
                if (c >= 0 && now.hashCode != old.hashCode && !std::exchange(raised[c], true)) ++counters[c];
                break;
            }
    version->mVersionNum = fmt::format("v.{}.{}.{}", counters[0], counters[1], counters[2]);
    // The list is replaced as a whole: a pack without a hash in this run drops out, and one that
    // wasn't listed before raises no counter until a later run finds it changed.
    version->mBundlesHashItemList = std::move(hashes);
    WriteFileWhole(file, version->ToJson());
}

}  // namespace cr
