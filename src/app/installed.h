#pragma once
#include <string>

namespace cr {

/// The folder that "cmake --install" lays out: the program, "assets/resources", and its first packs in "packaged".
struct Installed {
    static std::string GetAssets();
    static std::string GetPacks();
    /// The loading screen and its dialog come before any update, so they are taken from the first packs. False when
    /// something that the start needs is missing or damaged.
    static bool Open();
};

}  // namespace cr
