/*
 * Puts players' heads on images, from the built-in set or from an address. SetImage shows a
 * placeholder and notes in _mImg2str which address the image waits for; LoadImg then looks in
 * memory, on the disk and on the net, in that order. OnLoaded stores what came, and Show hands it
 * to the images still waiting. TextureHolder keeps the pictures in memory and drops those that
 * nobody else holds.
 */
#include "boot/avator.h"

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/log.h"

namespace cr {

static constexpr int kDrawnPixels = 256;  // no screen shows a head larger

// Files count from 1: index 0 is photoimg_1, and -1 gives the placeholder photoimg_0. The sum is
// done in 64 bits so that the largest int does not overflow.
SpritePtr HeadFactory::GetSprite(int index) {
    SpritePtr s =
        Engine::Get().GetAssets().FindSprite(fmt::format("ui_atlas/headImage/photoimg_{}", int64_t{index} + 1));
    if (!s) LogError("本地没有index:{}的icon", index);
    return s;
}

// --- In memory

SpritePtr TextureHolder::GetTexture(const std::string& name) {
    auto i = _mData.find(name);
    if (i == _mData.end()) return nullptr;
    // Each request renews the time, by which the oldest picture is chosen and RemoveUnmarked
    // decides.
    i->second.lastUseTime = Engine::Get().GetRealTime();
    return i->second.tex;
}

void TextureHolder::RegistTexture(const std::string& name, SpritePtr picture) {
    // A name already known keeps its picture and its time.
    _mData.try_emplace(name, TexData{std::move(picture), Engine::Get().GetRealTime()});
    // A use count of 1 means that only this map holds the picture. The oldest such one goes, but
    // not the newcomer. If all others are in use, the map stays above kMost.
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
        // Both must hold: not asked for within the last seconds, and held by nobody else.
        return now - entry.second.lastUseTime > time && entry.second.tex.use_count() == 1;
    });
}

PictureFolder GetHeadFolder() {
    return {Engine::Get().GetConfig().dataFolder + "/avators"};
}

// --- On an image

void AvatorSetUtil::SetLocalImage(Image* img, int icon) {
    if (!img) return;
    // Otherwise a download still under way would later replace this picture.
    Forget(img);
    img->SetSprite(HeadFactory::GetSprite(icon));  // also none: the former player's head must go
}

void AvatorSetUtil::Forget(Image* img) {
    _mImg2str.erase(Ref<Image>(img));
}

void AvatorSetUtil::SetImage(Image* img, int icon, const std::string& url, bool saveImg) {
    if (url.empty() || !img) return SetLocalImage(img, icon);
    // Has to come before the entry below, because it forgets the image. The entry in turn has to
    // precede LoadImg, which may show a known picture at once.
    SetLocalImage(img, -1);
    _mImg2str[Ref<Image>(img)] = url;
    LoadImg(url, saveImg);
}

void AvatorSetUtil::LoadImg(const std::string& url, bool saveImg) {
    if (SpritePtr known = TextureHolder::Instance()->GetTexture(url)) return Show(known, url);
    // One load per address: later callers only add their wish to save, and their images are served
    // by the same result.
    auto [loading, isNew] = _mIsLoading.try_emplace(url, saveImg);
    loading->second |= saveImg;
    if (!isNew) return;
    // Passes no bytes, so that OnLoaded does not write the file to the disk again.
    if (SpritePtr kept = GetHeadFolder().Read(url, kDrawnPixels)) return OnLoaded(kept, url, {});
    WWWLoadAvator::Instance()->LoadAvator(
        url, kDrawnPixels, [](const SpritePtr& picture, const std::string& from, const std::string& bytes) {
            Instance()->OnLoaded(picture, from, bytes);
        });
}

void AvatorSetUtil::OnLoaded(const SpritePtr& picture, const std::string& url, const std::string& bytes) {
    auto loading = _mIsLoading.find(url);
    const bool save = loading != _mIsLoading.end() && loading->second;
    // Erased before the check for a picture, so that a failed address can be tried again.
    if (loading != _mIsLoading.end()) _mIsLoading.erase(loading);
    // The images keep their placeholder and their entries; a later success for the same address
    // still reaches them.
    if (!picture) return;
    if (save && !bytes.empty() && !Engine::Get().GetConfig().dataFolder.empty()) GetHeadFolder().Save(url, bytes);
    TextureHolder::Instance()->RegistTexture(url, picture);
    Show(picture, url);
}

// Serves every image waiting for this address and removes its entry. On the way, entries for other
// addresses go too if their image reference is empty.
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
    // The player has left: without this, a head still loading would appear on the empty seat.
    AvatorSetUtil::Instance()->Forget(d.mImg);
    d.mImg->SetSprite("ui_atlas/cards/copy00_btn_nouser");
}

}  // namespace cr
