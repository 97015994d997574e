#pragma once
#include <string>

#include "boot/version.h"

namespace cr {

/// New packs gather here and take the place of those in use all together: whenever the program ends, the next start
/// finds the old set or the new one, whole. The version file, which comes in last, marks a stage as complete.
class PackStage {
public:
    /// The right to use the stage, which one program has at a time. It ends with this object, or with its program.
    class Turn {
    public:
        Turn();
        ~Turn();
        Turn(const Turn&) = delete;
        bool Take();  ///< false: another program has it

    private:
        int mFolder;
    };

    static std::string File(const std::string& name);
    static bool Begin();  ///< empty
    /// All that changed is here, checked and on the disk. From now on the new set counts.
    static bool Commit(const std::string& versionFile);
    /// Finishes a change that was interrupted, or forgets one that was not complete. Before packs are read.
    static bool Settle();
};

/// Whether the list of packs names exactly those that the version file does. It has no hash there itself.
bool IsListOf(const std::string& manifestPack, const VersionConfig& version);

}  // namespace cr
