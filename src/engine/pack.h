#pragma once
#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace cr {

/// Files in one file, each compressed and with its own checksum. Reading is safe from any thread; what is damaged is
/// never handed out.
class Pack {
public:
    struct Entry {
        uint64_t at = 0, packed = 0, plain = 0;
    };

    /// Reads the directory only. None, and one log line that says why, when the file is missing or damaged.
    static std::shared_ptr<const Pack> Open(const std::string& file);
    static std::shared_ptr<const Pack> FromBytes(std::string bytes, const std::string& name);
    ~Pack();

    const std::map<std::string, Entry, std::less<>>& GetEntries() const { return mEntries; }
    std::optional<std::string> Read(std::string_view path) const;
    bool Read(std::string_view path, std::vector<uint8_t>& out) const;
    /// Reads everything once. False at the first damaged entry, which is logged, or when told to stop.
    bool Check(std::atomic<float>& progress, const std::atomic<bool>& stop) const;

private:
    Pack() = default;
    bool ReadDirectory();
    template <class Bytes>
    bool ReadTo(std::string_view path, Bytes& out) const;
    bool Fetch(uint64_t at, uint64_t size, std::string& out) const;

    std::string mName, mBytes;
    int mFile = -1;
    uint64_t mSize = 0;
    std::map<std::string, Entry, std::less<>> mEntries;
};

/// The bytes of a pack. Level 1 is fast, 19 small.
std::string MakePack(const std::map<std::string, std::string>& files, int level);

}  // namespace cr
