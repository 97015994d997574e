/*
 * Hashes the plain files of one folder into an XML list beside them, and reads the list of the
 * packs in use back into a map by file name. WriteMd5 and ReadMd5 share the list's name and its
 * shape: a "Files" node with "File" entries that carry name, MD5 and size as attributes. A change
 * to the shape in one has to be made in the other too.
 */
#include "boot/md5_creator.h"

#include <openssl/evp.h>

#include <fmt/format.h>

#include <boost/property_tree/xml_parser.hpp>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "boot/res_util.h"
#include "engine/log.h"
#include "engine/store.h"

namespace fs = std::filesystem;
namespace pt = boost::property_tree;

namespace cr {

static constexpr const char* kName = "version_md5";

bool MD5Creator::WriteMd5(const std::string& folder) {
    std::error_code fault;
    if (!fs::is_directory(folder, fault)) {
        LogError("the directory is not exist");
        return false;
    }
    std::vector<fs::path> files;
    for (auto& e : fs::directory_iterator(folder))
        if (e.is_regular_file(fault)) files.push_back(e.path());
    // A directory is read in no fixed order; sorted, the same files give the same list.
    std::sort(files.begin(), files.end());

    pt::ptree list;
    auto& all = list.put("Files", "");
    for (auto& file : files) {
        const std::string name = file.filename();
        // The list's own name ends in "_md5", so a second run does not hash the result of the
        // first.
        if (name.ends_with(".meta") || name.ends_with("_md5")) continue;
        const auto bytes = ReadFileWhole(file);
        if (!bytes) {
            LogError("{} cannot be read", file.string());
            continue;
        }
        unsigned char sum[EVP_MAX_MD_SIZE];
        unsigned size = 0;
        EVP_Digest(bytes->data(), bytes->size(), sum, &size, EVP_md5(), nullptr);
        pt::ptree& entry = all.add("File", "");
        entry.put("<xmlattr>.FileName", name);
        // The bytes 0x0C and 0x1F become "0C-1F": two capital digits for each byte, with dashes
        // between.
        entry.put("<xmlattr>.MD5", fmt::format("{:02X}", fmt::join(sum, sum + size, "-")));
        entry.put("<xmlattr>.Size", bytes->size());
    }
    std::ostringstream text;
    pt::write_xml(text, list);
    return WriteFileWhole(folder + "/" + kName, text.str());
}

std::map<std::string, MD5Creator::File> MD5Creator::ReadMd5() {
    std::map<std::string, File> files;
    std::ifstream in(ResUtil::bundleReadPath() + "/" + kName);
    if (!in) {
        LogError("no md5 file");
        return files;
    }
    try {
        pt::ptree list;
        pt::read_xml(in, list);
        for (auto& [kind, entry] : list.get_child("Files"))
            if (kind == "File")  // of two with the same name the first counts
                files.emplace(entry.get<std::string>("<xmlattr>.FileName"),
                              File{entry.get<std::string>("<xmlattr>.MD5"), entry.get<std::string>("<xmlattr>.Size")});
    } catch (const pt::ptree_error& e) {
        // Broken XML, no "Files" node or a missing attribute end here; entries read before that
        // stay in the result.
        LogError("{}: {}", kName, e.what());
    }
    return files;
}

}  // namespace cr
