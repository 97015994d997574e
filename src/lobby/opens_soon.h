#pragma once

namespace cr {

/// A friendly word where a door leads nowhere: to a game that this build leaves out, or a page whose address its
/// publisher has not filled in.
struct OpensSoon {
    static void Tell();
};

}  // namespace cr
