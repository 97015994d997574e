#pragma once

namespace cr {

/// Said with eTableShowFresh: a meld was laid or has grown.
struct MeldNews {
    int slot = 0;
    int boom = 0;  ///< by so much it has raised Malay rummy's multiplier
};

}  // namespace cr
