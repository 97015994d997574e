#pragma once

namespace cr {

/// The gallery's own pages; their looks are in assets/prefab/gallery.
void AddOwnPages();

}  // namespace cr
