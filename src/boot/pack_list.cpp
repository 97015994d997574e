#include "boot/pack_list.h"

#include <nlohmann/json.hpp>

#include "engine/log.h"
#include "engine/pack.h"

namespace cr {

std::optional<PackList> PackList::Read(const std::string& manifestPack) {
    auto pack = Pack::Open(manifestPack);
    auto text = pack ? pack->Read("AssetBundleManifest.json") : std::nullopt;
    if (!text) return {};
    // "res_bundle_0c1f…": the hash comes after the last "_".
    auto split = [](const std::string& full) {
        const size_t cut = full.rfind('_');
        return cut == full.npos ? std::pair(full, std::string()) : std::pair(full.substr(0, cut), full.substr(cut + 1));
    };
    try {
        PackList list;
        const auto all = nlohmann::json::parse(*text);
        for (auto& p : all.at("packs")) {
            auto [name, hash] = split(p.at("name"));
            Item item{name, hash, {}};
            for (auto& needed : p.at("needs")) item.needs.push_back(split(needed).first);
            if (name.find('/') != name.npos) throw std::runtime_error("a pack's name is a path");
            list.packs.push_back(std::move(item));
        }
        return list;
    } catch (const std::exception& e) {
        LogError("{}: {}", manifestPack, e.what());
        return {};
    }
}

}  // namespace cr
