/*
 * Keeps settings in a map and saves them as one JSON text on a separate thread. Setters change the
 * map and mark it dirty; Frame or Save makes the text on the caller's thread and hands it to the
 * Writer under a lock, so the map itself is not shared. Loading falls back to the ".before" file
 * when the main one is damaged, and that copy is then kept until a new main file has been written.
 */
#include "engine/store.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <condition_variable>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <nlohmann/json.hpp>
#include <thread>

#include "engine/log.h"

namespace cr {
namespace {

using Json = nlohmann::json;

/// None when there is no such file; the fault in `fault` when it is there and damaged.
Json Read(const std::string& file, std::string& fault) {
    std::ifstream in(file, std::ios::binary);
    // Null with an empty fault means a first start, which the constructor must tell from damage.
    if (!in) return nullptr;
    try {
        Json all = Json::parse(in);
        if (!all.is_object()) throw std::runtime_error("not an object");
        // One wrong value, such as 1.5, rejects the whole file before anything of it reaches the
        // store.
        for (auto& [key, value] : all.items())
            if (!value.is_string() && !value.is_number_integer()) throw std::runtime_error("wrong value of " + key);
        return all;
    } catch (const std::exception& e) {
        fault = e.what();
        return nullptr;
    }
}

}  // namespace

/// Of what waits, only the newest is written.
struct Store::Writer {
    const std::string file;
    // Needs no lock: the constructor of Store sets it before the thread exists, and later only
    // Replace touches it, on that thread.
    bool damaged = false;  ///< the file on disk must not replace the one before it

    explicit Writer(std::string f) : file(std::move(f)) {}
    ~Writer() {
        {
            std::lock_guard guard(mLock);
            mEnds = true;
        }
        mChanged.notify_all();
        if (mThread.joinable()) mThread.join();  // after what still waits
    }
    void Write(std::string all) {
        {
            std::lock_guard guard(mLock);
            mNext = std::move(all);
        }
        mChanged.notify_all();
        // Started with the first write, so a store that is only read has no thread.
        if (!mThread.joinable()) mThread = std::thread([this] { Run(); });
    }
    void Finish() {
        std::unique_lock guard(mLock);
        // Both are needed: mNext is already empty while its text is still being written. Returns
        // after a failed write too, which is only logged.
        mChanged.wait(guard, [this] { return !mNext && !mWrites; });
    }

private:
    void Run() {
        std::unique_lock guard(mLock);
        for (;;) {
            mChanged.wait(guard, [this] { return mNext || mEnds; });
            // A waiting text is checked before mEnds, so the last one is written before the thread
            // stops.
            if (!mNext) return;
            const std::string all = *std::exchange(mNext, {});
            // Set under the same lock that emptied mNext; otherwise Finish could see neither and
            // return too early.
            mWrites = true;
            // Unlocked while the disk works, so that Write can leave a newer text without waiting
            // for the flush.
            guard.unlock();
            Replace(all);
            guard.lock();
            mWrites = false;
            mChanged.notify_all();
        }
    }
    void Replace(const std::string& all) {
        // A hard link keeps the old file under its second name while the new one takes its place: at no moment is
        // there none.
        const std::string before = file + ".before";
        if (!damaged) {
            // link fails when the second name exists. Until it is made again, the main file still
            // stands.
            unlink(before.c_str());
            // ENOENT is the first save, with nothing to keep. Where linking fails for another
            // reason, a copy has to do.
            if (link(file.c_str(), before.c_str()) != 0 && errno != ENOENT) {
                std::error_code ignored;
                std::filesystem::copy_file(file, before, std::filesystem::copy_options::overwrite_existing, ignored);
            }
        }
        // Cleared only after success: from then on the main file is good and may become the one
        // before.
        if (WriteFileWhole(file, all, true)) damaged = false;
    }

    std::mutex mLock;
    std::condition_variable mChanged;
    std::optional<std::string> mNext;
    bool mWrites = false, mEnds = false;
    std::thread mThread;
};

Store::Store(std::string file) {
    if (file.empty()) return;
    std::string fault;
    Json all = Read(file, fault);
    mWriter = std::make_unique<Writer>(file);
    if (!fault.empty()) {
        LogError("{} is damaged, the settings before it are used: {}", file, fault);
        mWriter->damaged = true;
        fault.clear();
        all = Read(file + ".before", fault);
        if (!fault.empty()) LogError("{}.before is damaged too: {}", file, fault);
    }
    if (all.is_null()) return;
    for (auto& [key, value] : all.items()) {
        if (value.is_string())
            mValues[key] = value.get<std::string>();
        else
            mValues[key] = value.get<int64_t>();
    }
}

// Destroying the Writer waits for texts already handed over. A change made after the last Frame or
// Save is not among them.
Store::~Store() = default;

bool Store::Has(std::string_view key) const {
    return mValues.find(key) != mValues.end();
}

int64_t Store::GetInt(std::string_view key, int64_t otherwise) const {
    auto i = mValues.find(key);
    const int64_t* n = i == mValues.end() ? nullptr : std::get_if<int64_t>(&i->second);
    return n ? *n : otherwise;
}

std::string Store::GetText(std::string_view key, std::string_view otherwise) const {
    auto i = mValues.find(key);
    const std::string* t = i == mValues.end() ? nullptr : std::get_if<std::string>(&i->second);
    return t ? *t : std::string(otherwise);
}

void Store::SetInt(std::string_view key, int64_t value) {
    Set(key, value);
}

void Store::SetText(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}

void Store::Set(std::string_view key, std::variant<int64_t, std::string> value) {
    auto [i, isNew] = mValues.try_emplace(std::string(key), value);
    // Setting the same value again leaves the store as it is, so repeated setters cause no disk
    // writes.
    if (!isNew && i->second == value) return;
    i->second = std::move(value);
    mDirty = true;
}

void Store::Delete(std::string_view key) {
    auto i = mValues.find(key);
    if (i == mValues.end()) return;
    mValues.erase(i);
    mDirty = true;
}

void Store::DeleteAll() {
    mDirty |= !mValues.empty();
    mValues.clear();
}

void Store::Save() {
    Write();
    if (mWriter) mWriter->Finish();
}

void Store::Frame() {
    if (mDirty) Write();
}

void Store::Write() {
    mDirty = false;
    if (!mWriter) return;
    Json all = Json::object();
    for (auto& [key, value] : mValues) std::visit([&, &k = key](auto& v) { all[k] = v; }, value);
    // Texts that came from outside may hold broken UTF-8; one of them must not keep the others from being saved.
    mWriter->Write(all.dump(1, ' ', false, Json::error_handler_t::replace));
}

std::optional<std::string> ReadFileWhole(const std::string& path) {
    std::error_code none;
    if (!std::filesystem::is_regular_file(path, none)) return {};  // reading a folder would throw
    std::ifstream in(path, std::ios::binary);
    if (!in) return {};
    return std::string(std::istreambuf_iterator<char>(in), {});
}

bool WriteFileWhole(const std::string& path, std::string_view bytes, bool ownerOnly, bool flushed) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    std::string temporary = path + ".XXXXXX";
    // Creates the file with rights for the owner only, hence the fchmod for the others. It lies
    // beside the target because rename cannot cross file systems.
    int file = mkostemp(temporary.data(), O_CLOEXEC);
    auto fail = [&](const char* step) {
        LogError("{} cannot be written: {}: {}", path, step, std::strerror(errno));
        if (file >= 0) close(file);
        unlink(temporary.c_str());
        return false;
    };
    if (file < 0) return fail("create");
    // write may take only some of the bytes, or be interrupted by a signal before any.
    for (size_t done = 0; done < bytes.size();) {
        ssize_t n = write(file, bytes.data() + done, bytes.size() - done);
        if (n < 0 && errno == EINTR) continue;
        if (n <= 0) return fail("write");
        done += n;
    }
    if (!ownerOnly && fchmod(file, 0644) != 0) return fail("rights");
    // Before the rename: otherwise a power cut could leave the new name on a file without its
    // contents.
    if (flushed && fsync(file) != 0) return fail("flush");
    // Given up before closing, so that fail does not close the same number a second time.
    int opened = std::exchange(file, -1);
    if (close(opened) != 0) return fail("close");
    if (rename(temporary.c_str(), path.c_str()) != 0) return fail("rename");
    return true;
}

}  // namespace cr
