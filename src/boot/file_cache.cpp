/*
 * Keeps small records as JSON files in the cache directory of the data folder. A record hands over
 * names with pointers to its members: Save reads through the pointers, Parse writes through them.
 * Failure comes back as false, which the header's templates turn into an empty record or none.
 */
#include "boot/file_cache.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"

namespace cr {

std::string CacheFileUtil::getSavePath(const std::string& path) {
    return Engine::Get().GetConfig().dataFolder + "/cache/" + path;
}

void CacheFileUtil::Save(const std::vector<CacheField>& fields, const std::string& path) {
    // Without a data folder the path would begin at the root of the disk.
    if (Engine::Get().GetConfig().dataFolder.empty()) return;
    nlohmann::ordered_json all = nlohmann::ordered_json::object();
    for (const CacheField& f : fields) std::visit([&](auto* v) { all[f.name] = *v; }, f.value);
    WriteFileWhole(getSavePath(path), all.dump(4, ' ', false, nlohmann::json::error_handler_t::replace), true, false);
}

bool CacheFileUtil::Read(const std::vector<CacheField>& fields, const std::string& path) {
    const std::string file = getSavePath(path);
    const auto json = ReadFileWhole(file);
    return json && Parse(*json, fields, file);
}

bool CacheFileUtil::Parse(std::string_view json, const std::vector<CacheField>& fields, const std::string& source) {
    try {
        const auto all = nlohmann::json::parse(json);
        // A missing name leaves the member as it was. A wrong type throws when earlier members may
        // already be filled, so callers discard the record on false.
        for (const CacheField& f : fields) std::visit([&](auto* v) { *v = all.value(f.name, *v); }, f.value);
        return true;
    } catch (const nlohmann::json::parse_error& e) {
        LogError("file:{},not JSON at byte {}", source, e.byte);  // its words would quote the content
    } catch (const nlohmann::json::exception& e) {
        LogError("file:{},{}", source, e.what());
    }
    return false;
}

void CacheFileUtil::DeleteFile(const std::string& path) {
    // A file that does not exist sets no error here, so deleting twice logs nothing.
    std::error_code fault;
    std::filesystem::remove(getSavePath(path), fault);
    if (fault) LogError("file:{},{}", getSavePath(path), fault.message());
}

double CacheFileUtil::GetSaveTime(int day) {
    return static_cast<double>(Engine::Get().GetUtcMillis()) / 1000 + day * 86400.0;
}

int64_t CacheFileUtil::GetDate(double time) {
    constexpr double kMost = 1e14;  // what a damaged file holds may be beyond any calendar
    // Times before 1970 become 0. The upper limit gives 1e17, well inside int64_t, whereas
    // converting a double beyond its range is undefined.
    return static_cast<int64_t>(std::clamp(time, 0.0, kMost) * 1000);
}

}  // namespace cr
