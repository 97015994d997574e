/*
 * Loads pictures over HTTP, a limited number at a time, and keeps picture bytes in a folder of
 * limited size. A request waits in a queue, then runs; OnUpdate polls the running ones, has each
 * finished body decoded on another thread, and makes the sprite and calls back itself. The folder
 * works apart from this: it names files by a hash of the address and uses their write times to
 * tell which were used last.
 */
#include "core/picture_download.h"

#include <openssl/evp.h>

#include <algorithm>
#include <filesystem>

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/picture.h"
#include "engine/store.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace cr {

static constexpr size_t kMostBytes = 5u << 20;
static constexpr size_t kDigits = 40;  // of a file's name

std::string HashStrCreator::Hash(std::string_view text) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), hash, &size, EVP_sha1(), nullptr);
    std::string digits;
    // Two digits for each byte: the 20 bytes of SHA-1 give the 40 of kDigits, by which Save knows
    // its own files.
    for (unsigned i = 0; i < size; ++i) digits += fmt::format("{:02x}", hash[i]);
    return digits;
}

// --- Downloads

void WWWLoadAvator::LoadAvator(const std::string& url, int keptPixels, AvatorCall then) {
    mWillLoadTask_.push_back({url, keptPixels, std::move(then), nullptr});
    BeginNext();
}

void WWWLoadAvator::BeginNext() {
    while (!mWillLoadTask_.empty() && mRunning.size() < mMaxDownLoad_) {
        // Taken from the back, so the latest request starts first.
        Load next = std::move(mWillLoadTask_.back());
        mWillLoadTask_.pop_back();
        Begin(std::move(next));
    }
}

void WWWLoadAvator::Begin(Load load) {
    HttpCall call;
    call.url = load.url;
    call.mostBytes = kMostBytes;
    call.timeout = 15;
    call.connectTimeout = 5;
    call.stallTimeout = 5;
    call.publicOnly = !sFromAnywhere;
    load.request = Engine::Get().GetHttp().Send(std::move(call));
    mRunning.push_back(std::move(load));
}

void WWWLoadAvator::OnUpdate() {
    for (size_t i = 0; i < mRunning.size();) {
        Load& running = mRunning[i];
        // A valid future marks a decoding already begun; without that test each update would start
        // another.
        if (running.request->IsOk() && !running.decoding.valid())
            running.decoding = std::async(std::launch::async, [request = running.request, kept = running.keptPixels] {
                return DecodePicture(request->GetBody(), kMostPixels, kept);
            });
        const bool decodes = running.decoding.valid() && running.decoding.wait_for(0s) != std::future_status::ready;
        // A failed request never gets a decoding, so it passes here as soon as it is done and is
        // reported with a null picture.
        if (!running.request->IsDone() || decodes) {
            ++i;
            continue;
        }
        // Taken out of the list before the callback, which may call LoadAvator and so change
        // mRunning. The index stays, as the next load moves into this place.
        const Load load = std::move(mRunning[i]);
        mRunning.erase(mRunning.begin() + static_cast<long>(i));
        SpritePtr picture;
        if (load.request->IsOk())
            picture = Assets::MakeSprite(load.decoding.get());
        else
            LogWarning("{}", load.request->GetError());
        load.then(picture, load.url, load.request->GetBody());
    }
    BeginNext();
}

// --- On the disk

std::string PictureFolder::GetFile(std::string_view url) const {
    return (fs::path(path) / HashStrCreator::Hash(url)).string();
}

SpritePtr PictureFolder::Read(std::string_view url, int keptPixels) const {
    const std::string file = GetFile(url);
    const auto bytes = ReadFileWhole(file);
    if (!bytes) return nullptr;
    SpritePtr picture = Engine::Get().GetAssets().DecodePicture(*bytes, WWWLoadAvator::kMostPixels, keptPixels);
    std::error_code ignored;
    // The write time serves as the time of last use, which Save sorts by. A file that can't be
    // decoded is removed, so the next Read finds none.
    if (picture)
        fs::last_write_time(file, fs::file_time_type::clock::now(), ignored);  // it is in use
    else
        fs::remove(file, ignored);
    return picture;
}

void PictureFolder::Save(std::string_view url, std::string_view bytes) const {
    const std::string file = GetFile(url);
    if (!WriteFileWhole(file, bytes, false, false)) return;
    struct Entry {
        fs::file_time_type used;
        uintmax_t size;
        fs::path path;
    };
    std::vector<Entry> all;
    uintmax_t sum = 0;
    std::error_code fault;
    for (fs::directory_iterator i(fs::path(file).parent_path(), fault), end; !fault && i != end; i.increment(fault)) {
        std::error_code gone;
        Entry e{i->last_write_time(gone), i->file_size(gone), i->path()};
        if (gone || e.path.filename().string().size() != kDigits) continue;  // a script may keep more there
        sum += e.size;
        all.push_back(std::move(e));
    }
    // The sum includes the file just written. Being the newest, it comes last in the order of
    // removal.
    if (sum <= kMostBytes) return;
    std::sort(all.begin(), all.end(), [](const Entry& a, const Entry& b) { return a.used < b.used; });
    for (size_t i = 0; i < all.size() && sum > kMostBytes; ++i) {
        fs::remove(all[i].path, fault);
        sum -= all[i].size;
    }
}

}  // namespace cr
