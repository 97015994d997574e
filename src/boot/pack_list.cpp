/*
 * Turns the JSON manifest inside a pack into a list of packs with their hashes and needs, and
 * refuses the whole list when one entry cannot be used. Errors in the JSON and broken rules are
 * both thrown, and meet in one handler that logs them and returns nothing.
 */
#include "boot/pack_list.h"

#include <nlohmann/json.hpp>
#include <set>

#include "engine/log.h"
#include "engine/pack.h"

namespace cr {

static constexpr int kDeepest = 30;  ///< packs that need packs that need …

std::optional<PackList> PackList::Read(const std::string& manifestPack) {
    auto pack = Pack::Open(manifestPack);
    auto text = pack ? pack->Read("AssetBundleManifest.json") : std::nullopt;
    if (!text) return {};
    // "res_bundle_0c1f…": the hash comes after the last "_".
    auto split = [](const std::string& full) {
        // "res_bundle_0c1f" gives "res_bundle" and "0c1f"; a name without "_" stays whole, with an
        // empty hash.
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
        // Packs are loaded after those they need: a round would never end, and what is not listed is no pack of ours.
        std::set<std::string> loadable, listed;
        // Each round adds the packs whose needs were met in the rounds before; the copy keeps the
        // order of the list from mattering. With A needing B and B needing C, C comes in round
        // one, B in two, A in three. A circle never gets in, nor does a chain of more than 30.
        for (int depth = 0; depth < kDeepest; ++depth) {
            const auto before = loadable;
            for (auto& p : list.packs)
                if (std::all_of(p.needs.begin(), p.needs.end(),
                                [&](auto& needed) { return needed == p.name || before.contains(needed); }))
                    loadable.insert(p.name);
        }
        for (auto& p : list.packs) {
            if (!loadable.contains(p.name)) throw std::runtime_error(p.name + " needs packs that cannot be loaded");
            if (!listed.insert(p.name).second) throw std::runtime_error(p.name + " is listed twice");
        }
        return list;
    } catch (const std::exception& e) {
        LogError("{}: {}", manifestPack, e.what());
        return {};
    }
}

}  // namespace cr
