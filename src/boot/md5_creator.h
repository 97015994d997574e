#pragma once
#include <map>
#include <string>

namespace cr {

/// The list "version_md5" of a folder of packs: what a publisher compares two of them by. Not for checking downloads.
struct MD5Creator {
    struct File {
        std::string md5;  ///< "0C-1F-…"
        std::string size;
    };
    static bool WriteMd5(const std::string& folder);
    static std::map<std::string, File> ReadMd5();  ///< of the packs in use; empty, with a log line, without a list
};

}  // namespace cr
