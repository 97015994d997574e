/*
 * Sorts an asset tree into packs, turns the drawings of each folder into an atlas, and writes
 * every pack under a name that ends in its hash. All input is read before the output folder is
 * touched, so an unreadable asset leaves the older packs in place. The list comes last because it
 * needs the finished names.
 */
#include "engine/pack_tree.h"

#include <glib.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/atlas.h"
#include "engine/log.h"
#include "engine/pack.h"
#include "engine/store.h"

namespace fs = std::filesystem;

namespace cr {
namespace {

constexpr int kLevel = 15;
using Files = std::map<std::string, std::string>;

// Expects a path relative to the assets. The first folder is asked before the ending, so
// "scene/a.json" goes into scene_bundle.
const char* PackOf(const fs::path& path) {
    std::string folder = path.begin()->string(), ending = path.extension();
    if (folder == "scene") return "scene_bundle";
    if (folder == "config" || folder.starts_with("lua_") || ending == ".txt" || ending == ".json")
        return "config_bundle";
    return "res_bundle";
}

}  // namespace

bool PackTree(const std::string& assets, const std::string& out) {
    // All four are named up front, so a pack without files is written and listed too, and the
    // removal below knows every name.
    std::map<std::string, Files> packs{
        {"config_bundle", {}}, {"res_bundle", {}}, {"scene_bundle", {}}, {"mainlogic_bundle", {}}};
    std::map<std::string, Files> drawings;  // by folder
    std::error_code fault;
    for (auto& e : fs::recursive_directory_iterator(assets, fault)) {
        fs::path path = e.path().lexically_relative(assets);
        if (!e.is_regular_file() || path.extension() == ".md") continue;
        if (*path.begin() == "resources") continue;  // belongs to the application, not to its packs
        auto bytes = ReadFileWhole(e.path());
        if (!bytes) {
            LogError("{} cannot be read", e.path().string());
            return false;
        }
        if (path.extension() == ".svg")
            drawings[path.parent_path()][path.stem()] = std::move(*bytes);
        else
            packs[PackOf(path)][path] = std::move(*bytes);
    }
    if (fault) {
        LogError("{}: {}", assets, fault.message());
        return false;
    }
    // merge keeps what is already there: a file from the tree wins over an atlas output of the
    // same path.
    for (auto& [folder, svgs] : drawings) packs["res_bundle"].merge(MakeAtlas(folder, svgs));

    for (auto& e : fs::directory_iterator(out, fault)) {
        std::string name = e.path().filename();
        // Cuts at the last underscore, as pack names contain one themselves: "res_bundle_ab12"
        // gives "res_bundle". "Android" has none, stays whole and matches no pack.
        if (packs.contains(name.substr(0, name.rfind('_')))) fs::remove(e.path(), fault);
    }
    nlohmann::json list = nlohmann::json::array();
    for (auto& [name, files] : packs) {
        std::string bytes = MakePack(files, kLevel);
        // Taken over the finished bytes, so changed contents get a new name. GLib allocates the
        // text, which is freed once full holds a copy.
        gchar* hash =
            g_compute_checksum_for_data(G_CHECKSUM_SHA256, reinterpret_cast<const guchar*>(bytes.data()), bytes.size());
        std::string full = name + "_" + hash;
        g_free(hash);
        if (!WriteFileWhole(out + "/" + full, bytes)) return false;
        list.push_back({{"name", full}, {"needs", nlohmann::json::array()}});
        LogInfo("{}: {} files, {} KB", full, files.size(), bytes.size() / 1024);
    }
    return WriteFileWhole(out + "/Android",
                          MakePack({{"AssetBundleManifest.json", nlohmann::json{{"packs", list}}.dump()}}, kLevel));
}

}  // namespace cr
