#pragma once
#include <optional>
#include <string>
#include <vector>

namespace cr {

/// What the pack "Android" says of the others.
struct PackList {
    struct Item {
        std::string name;                ///< "res_bundle"
        std::string hash;                ///< that the build appended to it
        std::vector<std::string> needs;  ///< names of all packs it depends on
    };
    std::vector<Item> packs;

    static std::optional<PackList> Read(const std::string& manifestPack);  ///< none, with a log line, when damaged
};

}  // namespace cr
