#pragma once
#include <string_view>

namespace cr {

/// Tables and scripts may name an asset as its makers do, "Assets/client_res/ui_atlas/cards/Clubs1.asset". The engine
/// calls it "ui_atlas/cards/Clubs1": pictures and templates have no ending there.
inline std::string_view AssetPath(std::string_view name, bool keepsEnding = false) {
    constexpr std::string_view kRoot = "Assets/client_res/";
    if (name.starts_with(kRoot)) name.remove_prefix(kRoot.size());
    return keepsEnding ? name : name.substr(0, name.find('.', name.rfind('/') + 1));
}

}  // namespace cr
