#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace cr {

/// A member of a cached record and its name in the file.
struct CacheField {
    const char* name;
    std::variant<std::string*, int*, double*> value;
};

/// Small records as JSON texts, for the owner's eyes only: some hold a credential. A record lists its members:
///     struct Seen { std::string key; std::vector<CacheField> Fields() { return {{"key", &key}}; } };
class CacheFileUtil {
public:
    static std::string getSavePath(const std::string& path);

    template <class T>
    static void SaveFile(T record, const std::string& path) {
        Save(record.Fields(), path);
    }
    /// An empty record when there is no file, or it is damaged.
    template <class T>
    static T ReadFile(const std::string& path) {
        T record;
        return Read(record.Fields(), path) ? record : T();
    }
    static void DeleteFile(const std::string& path);

    /// The same form from elsewhere. None, with a log line, when it is not sound.
    template <class T>
    static std::optional<T> Parse(std::string_view json, const std::string& source) {
        T record;
        return Parse(json, record.Fields(), source) ? std::optional(record) : std::nullopt;
    }

    static double GetSaveTime(int day);   ///< so many days from now, in seconds since 1970
    static int64_t GetDate(double time);  ///< such a time in the engine's milliseconds

private:
    static void Save(const std::vector<CacheField>& fields, const std::string& path);
    static bool Read(const std::vector<CacheField>& fields, const std::string& path);
    static bool Parse(std::string_view json, const std::vector<CacheField>& fields, const std::string& source);
};

}  // namespace cr
