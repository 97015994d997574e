#include "boot/avator.h"

#include <openssl/evp.h>

#include <filesystem>

#include "boot/res_util.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/picture.h"
#include "engine/store.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace cr {

static constexpr size_t kMostBytes = 5u << 20;
static constexpr int kMostPixels = 2048;
static constexpr int kDrawnPixels = 256;  // no screen shows a head larger

SpritePtr HeadFactory::GetSprite(int index) {
    SpritePtr s =
        Engine::Get().GetAssets().FindSprite(fmt::format("ui_atlas/headImage/photoimg_{}", int64_t{index} + 1));
    if (!s) LogError("本地没有index:{}的icon", index);
    return s;
}

std::string HashStrCreator::Hash(std::string_view text) {
    unsigned char hash[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(text.data(), text.size(), hash, &size, EVP_sha1(), nullptr);
    std::string digits;
    for (unsigned i = 0; i < size; ++i) digits += fmt::format("{:02x}", hash[i]);
    return digits;
}

// --- Downloads

void WWWLoadAvator::LoadAvator(const std::string& url, AvatorCall then) {
    mWillLoadTask_.push_back({url, std::move(then), nullptr});
    BeginNext();
}

void WWWLoadAvator::BeginNext() {
    const double now = Engine::Get().GetRealTime();
    while (!mWillLoadTask_.empty() && mRunning.size() < kMostSlow) {
        const auto quick = std::ranges::count_if(mRunning, [&](auto& l) { return now - l.start < kSlow; });
        if (quick >= static_cast<std::ptrdiff_t>(mMaxDownLoad_)) return;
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
    call.publicOnly = !BootSettings::Get().mHeadsFromAnywhere;
    load.request = Engine::Get().GetHttp().Send(std::move(call));
    load.start = Engine::Get().GetRealTime();
    mRunning.push_back(std::move(load));
}

void WWWLoadAvator::OnUpdate() {
    for (size_t i = 0; i < mRunning.size();) {
        Load& running = mRunning[i];
        if (running.request->IsOk() && !running.decoding.valid())
            running.decoding = std::async(std::launch::async, [request = running.request] {
                return DecodePicture(request->GetBody(), kMostPixels, kDrawnPixels);
            });
        const bool decodes = running.decoding.valid() && running.decoding.wait_for(0s) != std::future_status::ready;
        if (!running.request->IsDone() || decodes) {
            ++i;
            continue;
        }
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

// --- In memory

SpritePtr TextureHolder::GetTexture(const std::string& name) {
    auto i = _mData.find(name);
    if (i == _mData.end()) return nullptr;
    i->second.lastUseTime = Engine::Get().GetRealTime();
    return i->second.tex;
}

void TextureHolder::RegistTexture(const std::string& name, SpritePtr picture) {
    _mData.try_emplace(name, TexData{std::move(picture), Engine::Get().GetRealTime()});
    while (_mData.size() > kMost) {
        auto oldest = _mData.end();
        for (auto i = _mData.begin(); i != _mData.end(); ++i)
            if (i->first != name && i->second.tex.use_count() == 1 &&
                (oldest == _mData.end() || i->second.lastUseTime < oldest->second.lastUseTime))
                oldest = i;
        if (oldest == _mData.end()) return;
        _mData.erase(oldest);
    }
}

void TextureHolder::RemoveUnmarked(float time) {
    const double now = Engine::Get().GetRealTime();
    std::erase_if(_mData, [&](auto& entry) {
        return now - entry.second.lastUseTime > time && entry.second.tex.use_count() == 1;
    });
}

// --- On the disk

std::string AvatorCache::GetFile(const std::string& url) {
    return Engine::Get().GetConfig().dataFolder + "/avators/" + HashStrCreator::Hash(url);
}

SpritePtr AvatorCache::Read(const std::string& url) {
    const std::string file = GetFile(url);
    const auto bytes = ReadFileWhole(file);
    if (!bytes) return nullptr;
    SpritePtr picture = Engine::Get().GetAssets().DecodePicture(*bytes, kMostPixels, kDrawnPixels);
    std::error_code ignored;
    if (picture)
        fs::last_write_time(file, fs::file_time_type::clock::now(), ignored);  // it is in use
    else
        fs::remove(file, ignored);
    return picture;
}

void AvatorCache::Save(const std::string& url, std::string_view bytes) {
    if (Engine::Get().GetConfig().dataFolder.empty()) return;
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
        if (gone) continue;
        sum += e.size;
        all.push_back(std::move(e));
    }
    if (sum <= kMostBytes) return;
    std::sort(all.begin(), all.end(), [](const Entry& a, const Entry& b) { return a.used < b.used; });
    for (size_t i = 0; i < all.size() && sum > kMostBytes; ++i) {
        fs::remove(all[i].path, fault);
        sum -= all[i].size;
    }
}

// --- On an image

void AvatorSetUtil::SetLocalImage(Image* img, int icon) {
    if (!img) return;
    Forget(img);
    img->SetSprite(HeadFactory::GetSprite(icon));  // also none: the former player's head must go
}

void AvatorSetUtil::Forget(Image* img) {
    _mImg2str.erase(Ref<Image>(img));
}

void AvatorSetUtil::SetImage(Image* img, int icon, const std::string& url, bool saveImg) {
    if (url.empty() || !img) return SetLocalImage(img, icon);
    SetLocalImage(img, -1);
    _mImg2str[Ref<Image>(img)] = url;
    LoadImg(url, saveImg);
}

void AvatorSetUtil::LoadImg(const std::string& url, bool saveImg) {
    if (SpritePtr known = TextureHolder::Instance()->GetTexture(url)) return Show(known, url);
    auto [loading, isNew] = _mIsLoading.try_emplace(url, saveImg);
    loading->second |= saveImg;
    if (!isNew) return;
    if (SpritePtr kept = AvatorCache::Read(url)) return OnLoaded(kept, url, {});
    WWWLoadAvator::Instance()->LoadAvator(
        url, [](const SpritePtr& picture, const std::string& from, const std::string& bytes) {
            Instance()->OnLoaded(picture, from, bytes);
        });
}

void AvatorSetUtil::OnLoaded(const SpritePtr& picture, const std::string& url, const std::string& bytes) {
    auto loading = _mIsLoading.find(url);
    const bool save = loading != _mIsLoading.end() && loading->second;
    if (loading != _mIsLoading.end()) _mIsLoading.erase(loading);
    if (!picture) return;
    if (save && !bytes.empty()) AvatorCache::Save(url, bytes);
    TextureHolder::Instance()->RegistTexture(url, picture);
    Show(picture, url);
}

void AvatorSetUtil::Show(const SpritePtr& picture, const std::string& url) {
    std::erase_if(_mImg2str, [&](auto& entry) {
        if (entry.second != url) return !entry.first;
        if (entry.first) entry.first->SetSprite(picture);
        return true;
    });
}

void HeadImgLoad::FreshHead(const data& d) {
    if (!d.mImg) return;
    if (!d.mEmpty) return AvatorSetUtil::Instance()->SetImage(d.mImg, d.mIcon, d.mAvator, false);
    AvatorSetUtil::Instance()->Forget(d.mImg);
    d.mImg->SetSprite("ui_atlas/cards/copy00_btn_nouser");
}

}  // namespace cr
