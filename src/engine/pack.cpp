/*
 * Writes and reads packs: a fixed head, the compressed files one after another, and a compressed
 * JSON directory that gives each name its offset, packed length and plain length. Opening loads
 * the directory through the same Fetch and Decompress that later serve the entries, and Fetch
 * hides whether the bytes lie in memory or behind a descriptor. After ReadDirectory a pack no
 * longer changes, and pread moves no shared file position, so readers on several threads do not
 * disturb each other.
 */
#include "engine/pack.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zstd.h>

#include <cstring>
#include <nlohmann/json.hpp>

#include "engine/log.h"

namespace cr {
namespace {

// The file: magic, where the directory is and how long; the contents; the directory. Numbers are little-endian, as is
// every machine this runs on.
constexpr char kMagic[8] = {'C', 'R', 'P', 'A', 'C', 'K', '1', '\n'};
// This is 1 GiB. It bounds the memory that a size claimed in a frame's header can ask for, before
// anything is unpacked.
constexpr uint64_t kMostPlain = 1u << 30;
struct Head {
    char magic[8];
    uint64_t directory, size;
};

std::string Compress(std::string_view plain, int level) {
    std::unique_ptr<ZSTD_CCtx, decltype(&ZSTD_freeCCtx)> context(ZSTD_createCCtx(), ZSTD_freeCCtx);
    ZSTD_CCtx_setParameter(context.get(), ZSTD_c_compressionLevel, level);
    ZSTD_CCtx_setParameter(context.get(), ZSTD_c_checksumFlag, 1);
    // Sized for the worst case so that the compressor cannot run out of room, then cut to the
    // length it wrote.
    std::string out(ZSTD_compressBound(plain.size()), 0);
    out.resize(ZSTD_compress2(context.get(), out.data(), out.size(), plain.data(), plain.size()));
    return out;
}

/// Verifies the checksum too.
template <class Bytes>
bool Decompress(const std::string& packed, Bytes& plain) {
    uint64_t size = ZSTD_getFrameContentSize(packed.data(), packed.size());
    if (size > kMostPlain) return false;  // also the two error values
    plain.resize(size);
    // An error code is a huge number and size is at most kMostPlain, so one comparison catches
    // both a failure and a short result.
    return ZSTD_decompress(plain.data(), size, packed.data(), packed.size()) == size;
}

}  // namespace

Pack::~Pack() {
    if (mFile >= 0) close(mFile);
}

std::shared_ptr<const Pack> Pack::Open(const std::string& file) {
    // The constructor is private, which keeps std::make_shared out. From here the pointer owns the
    // descriptor, so the early returns below close it through the destructor.
    std::shared_ptr<Pack> pack(new Pack);
    pack->mName = file;
    pack->mFile = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat s;
    if (pack->mFile < 0 || fstat(pack->mFile, &s) != 0) {
        LogError("pack {}: {}", file, std::strerror(errno));
        return nullptr;
    }
    pack->mSize = s.st_size;
    return pack->ReadDirectory() ? pack : nullptr;
}

std::shared_ptr<const Pack> Pack::FromBytes(std::string bytes, const std::string& name) {
    std::shared_ptr<Pack> pack(new Pack);
    pack->mName = name;
    // The size must be taken before the move empties the string.
    pack->mSize = bytes.size();
    pack->mBytes = std::move(bytes);
    return pack->ReadDirectory() ? pack : nullptr;
}

bool Pack::Fetch(uint64_t at, uint64_t size, std::string& out) const {
    // Written without at + size, which could wrap around and pass. With mSize 100, at 10 and size
    // 95, the second test finds 95 > 90 and refuses.
    if (at > mSize || size > mSize - at) return false;
    if (mFile < 0) {
        out.assign(mBytes, at, size);
        return true;
    }
    out.resize(size);
    // pread may deliver less than asked, so it repeats from where it stopped. Zero means the file
    // ended early, for instance because it was shortened after opening.
    for (size_t done = 0; done < size;) {
        ssize_t n = pread(mFile, out.data() + done, size - done, at + done);
        if (n <= 0) return false;
        done += n;
    }
    return true;
}

bool Pack::ReadDirectory() {
    std::string packed, plain;
    Head head;
    auto refuse = [&](const char* why) {
        LogError("pack {} is refused: {}", mName, why);
        return false;
    };
    if (!Fetch(0, sizeof head, packed)) return refuse("too short");
    std::memcpy(&head, packed.data(), sizeof head);
    if (std::memcmp(head.magic, kMagic, sizeof kMagic) != 0) return refuse("not a pack of this version");
    if (!Fetch(head.directory, head.size, packed)) return refuse("cut off");
    if (!Decompress(packed, plain)) return refuse("its directory is damaged");
    try {
        auto all = nlohmann::json::parse(plain);
        // A missing or mistyped number throws and lands in the catch below. Offsets are not
        // compared with the file here; Fetch does that when the entry is read.
        for (auto& [name, e] : all.items()) mEntries[name] = {e.at(0), e.at(1), e.at(2)};
    } catch (const nlohmann::json::exception& e) {
        return refuse(e.what());
    }
    return true;
}

template <class Bytes>
bool Pack::ReadTo(std::string_view path, Bytes& out) const {
    auto i = mEntries.find(path);
    // A path that is not in the pack is an ordinary answer and is not logged, unlike damage.
    if (i == mEntries.end()) return false;
    std::string packed;
    if (Fetch(i->second.at, i->second.packed, packed) && Decompress(packed, out) && out.size() == i->second.plain)
        return true;
    LogError("pack {}: {} is damaged", mName, path);
    return false;
}

std::optional<std::string> Pack::Read(std::string_view path) const {
    std::string plain;
    return ReadTo(path, plain) ? std::optional(std::move(plain)) : std::nullopt;
}

bool Pack::Read(std::string_view path, std::vector<uint8_t>& out) const {
    return ReadTo(path, out);
}

bool Pack::Check(std::atomic<float>& progress, const std::atomic<bool>& stop) const {
    uint64_t done = 0;
    for (auto& [name, entry] : mEntries) {
        // stop is looked at between entries, so a large entry is still finished first.
        if (stop || !Read(name)) return false;
        done += entry.packed;
        // Counted in packed bytes. The head and the directory are part of mSize but not of done.
        progress = static_cast<float>(static_cast<double>(done) / mSize);
    }
    return true;
}

std::string MakePack(const std::map<std::string, std::string>& files, int level) {
    // Room for the head comes first, so out.size() is already an offset from the start of the
    // file: the first entry lies at 24.
    std::string out(sizeof(Head), 0);
    nlohmann::json directory = nlohmann::json::object();
    for (auto& [name, plain] : files) {
        std::string packed = Compress(plain, level);
        directory[name] = {out.size(), packed.size(), plain.size()};
        out += packed;
    }
    std::string packed = Compress(directory.dump(), level);
    // The head can be filled in only now, when the place and packed length of the directory are
    // known.
    Head head{{}, out.size(), packed.size()};
    std::memcpy(head.magic, kMagic, sizeof kMagic);
    std::memcpy(out.data(), &head, sizeof head);
    return out + packed;
}

}  // namespace cr
