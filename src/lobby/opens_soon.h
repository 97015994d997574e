#pragma once

namespace cr {

/// What the lobby has a door for and nobody has built yet: a friendly word instead of nothing at all. The views
/// are listed in opens_soon.cpp. Once a game (GinEntryUtil) or view (UIManager) is registered, this is silent about it.
struct OpensSoon {
    static void Tell();
    /// From now on, views of the list say so when they are opened.
    static void WatchViews();
};

}  // namespace cr
