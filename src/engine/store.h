#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace cr {

/// Settings that outlive the program: whole numbers and texts by key. Written as a whole, so that a crash leaves the
/// old file or the new one; a damaged file falls back to the one before it.
class Store {
public:
    explicit Store(std::string file);  ///< none: kept in memory only
    ~Store();

    bool Has(std::string_view key) const;
    int64_t GetInt(std::string_view key, int64_t otherwise = 0) const;
    std::string GetText(std::string_view key, std::string_view otherwise = "") const;
    void SetInt(std::string_view key, int64_t value);
    void SetText(std::string_view key, std::string_view value);
    void Delete(std::string_view key);
    void DeleteAll();
    /// At once, and waits for it. Otherwise a thread of its own does it after a frame with changes: flushing a file can
    /// take longer than a frame.
    void Save();
    void Frame();

private:
    struct Writer;
    void Write();
    void Set(std::string_view key, std::variant<int64_t, std::string> value);

    std::map<std::string, std::variant<int64_t, std::string>, std::less<>> mValues;
    bool mDirty = false;
    std::unique_ptr<Writer> mWriter;  ///< none: in memory only
};

/// All of a regular file; none when there is none or it cannot be read.
std::optional<std::string> ReadFileWhole(const std::string& path);

/// Writes a file as a whole: a temporary file, flushed, then renamed. Owner-only when asked. Flushing can take longer
/// than a frame: what a power cut may take does without.
bool WriteFileWhole(const std::string& path, std::string_view bytes, bool ownerOnly = false, bool flushed = true);

}  // namespace cr
