#pragma once

namespace cr::gl {

/// Mesa's driver is a library that goes and comes with every context, which takes longer than all else about one, and
/// loses some memory each time.
void KeepDriver();

}  // namespace cr::gl
