#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace cr {

struct BundleHashItem {
    std::string bundleName;
    std::string hashCode;  ///< SHA-256 of the pack, in hexadecimal
};

/// What the version file says: one state of all packs.
struct VersionConfig {
    int mBigVerionNum = -1;   ///< the application that these packs need
    std::string mVersionNum;  ///< "v.{0}.{1}.{2}": changes of the logic, the configuration, the resources and scenes
    std::vector<BundleHashItem> mBundlesHashItemList;

    /// None when it isn't one. Missing members keep their defaults.
    static std::optional<VersionConfig> Parse(std::string_view json);
    std::string ToJson() const;
    std::string GetHash(std::string_view bundleName) const;  ///< empty: it has none
    std::vector<std::string> GetParts() const;               ///< "v" and the three counters
};

/// The numbers that a build carries, and what players and servers are told of them.
class VersionUtil {
public:
    static int BigVer() { return Read("bigVer", mBigVer_); }
    static int littleVer() { return Read("littleVer", mLitVer_); }
    static int packVer() { return Read("pack_ver", mPackVer_); }
    static std::string resVer();      ///< the local packs' counters without dots; empty when unknown
    static std::string versionAll();  ///< "1.{BigVer}.{resVer}.{packVer}.{littleVer}"
    static void Forget() { mBigVer_ = mLitVer_ = mPackVer_ = -1; }

private:
    static int Read(const std::string& resource, int& cache);
    static inline int mBigVer_ = -1, mLitVer_ = -1, mPackVer_ = -1;
};

/// The publishing step, for the build.
class VersionManager {
public:
    /// Stands where no better state is known: every pack counts as changed.
    static std::string CreateNullVersionFile();
    /// Takes the hashes off the names of freshly built packs and raises the counters of what changed.
    static void ArrangeBundlesHash(const std::string& folder);
    static void CheckVersionFile(std::vector<BundleHashItem> hashes);
};

}  // namespace cr
