#pragma once
#include <string>

namespace cr {

/// Writes the packs of a whole asset tree into a folder, each named "<pack>_<its SHA-256>", and their list
/// into the pack "Android", as "AssetBundleManifest.json": {"packs": [{"name": "res_bundle_…", "needs": []}, …]}.
/// Texts and tables go into config_bundle, scene/ into scene_bundle, all else into res_bundle; mainlogic_bundle is
/// for code and empty. Older packs of the same names are removed.
bool PackTree(const std::string& assets, const std::string& out);

}  // namespace cr
