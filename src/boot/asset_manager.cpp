/*
 * Turns a name and a type into an AssetItem and loads it from the application, a pack or the net.
 * Synchronous loads end in FindAsset, which asks the engine by path. Asynchronous ones become
 * AsyncLoader objects that AsyncLoaders::Frame starts in one frame and updates in later ones until
 * they have called back. Loads from packs go through AssetBundleManager, which sees to it that the
 * pack is open first.
 */
#include "boot/asset_manager.h"

#include "boot/asset_bundle_manager.h"
#include "boot/res_util.h"
#include "core/asset_path.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/log.h"

namespace cr {
namespace {

// Brings both ways of naming to one path. Templates and pictures pass false to AssetPath, the
// other types true.
std::string ToPath(eAssetType type, std::string_view name) {
    std::string path(AssetPath(name, type != eAssetType::Template && type != eAssetType::Sprite));
    // A text that AssetPath leaves unchanged has no ending yet: "text/en" becomes "text/en.txt",
    // the same file that "Assets/client_res/text/en.txt" leads to.
    if (type == eAssetType::Text && AssetPath(path) == path) path += ".txt";
    return path;
}

/// From the application or a loaded pack. Pictures and templates are brought in a little a frame.
class ResourceAssetAsyncLoader : public AsyncLoader {
public:
    using AsyncLoader::AsyncLoader;
    void Start() override {
        isStart = true;
        // The other types need no preparation: mRequest stays null and the first Update delivers
        // them.
        if (mItem.assetType == eAssetType::Template || mItem.assetType == eAssetType::Sprite)
            mRequest = Engine::Get().GetAssets().Preload({mItem.assetPath});
    }
    void Update() override {
        // The outcome of the request is not looked at; if it brought nothing, FindAsset gives an
        // empty asset and the callback still runs.
        if (!mRequest || mRequest->IsDone()) End(FindAsset(mItem.assetType, mItem.assetPath));
    }

private:
    std::shared_ptr<Request> mRequest;
};

// Fetches over HTTP, with assetPath as the address. A failure is logged and ends in an empty
// asset, so the caller hears of it either way.
class WWWAssetAsyncLoader : public AsyncLoader {
public:
    using AsyncLoader::AsyncLoader;
    void Start() override {
        isStart = true;
        HttpCall call;
        call.url = mItem.assetPath;
        mWww = Engine::Get().GetHttp().Send(std::move(call));
    }
    void Update() override {
        if (!mWww->IsDone()) return;
        Asset asset;
        if (!mWww->IsOk())
            LogWarning("{}: {} {}", mItem.assetPath, mWww->GetStatus(), mWww->GetError());
        else if (mItem.assetType == eAssetType::Sprite)
            asset.mSprite = Engine::Get().GetAssets().DecodePicture(mWww->GetBody());
        else
            asset.mBytes = std::make_shared<std::string>(mWww->GetBody());
        End(asset);
    }

private:
    std::shared_ptr<HttpRequest> mWww;
};

}  // namespace

AssetItem AssetItem::FromResources(eAssetType type, std::string_view name) {
    return {ResSource::MobileLocal, type, std::string(name), ToPath(type, name), {}};
}
AssetItem AssetItem::FromBundle(eAssetType type, std::string_view name, std::string_view bundleName) {
    return {ResSource::AssetBundle, type, std::string(name), ToPath(type, name), std::string(bundleName)};
}
// The address serves as name and path and skips ToPath, which could alter it.
AssetItem AssetItem::FromNet(eAssetType type, std::string_view address) {
    return {ResSource::Net, type, std::string(address), std::string(address), {}};
}

void AsyncLoaders::Frame() {
    // The count is taken beforehand: a loader added by a callback has its first turn in the next
    // frame. The pointer is copied because such an addition may reallocate the vector.
    for (size_t i = 0, n = mLoaders.size(); i < n; ++i) {
        auto loader = mLoaders[i];  // more may join
        if (!loader->isStart)
            loader->Start();
        else if (!loader->isDone)
            loader->Update();
    }
    // Only after the loop, so that the indices above stay right.
    std::erase_if(mLoaders, [](auto& l) { return l->isDone; });
}

// Fills at most one member, the one for the type; texts, sounds and other bytes share mBytes. What
// is not found leaves the asset empty.
Asset FindAsset(eAssetType type, const std::string& path) {
    Assets& assets = Engine::Get().GetAssets();
    Asset asset;
    if (type == eAssetType::Template) {
        asset.mTemplate = assets.GetTemplate(path);
    } else if (type == eAssetType::Sprite) {
        asset.mSprite = assets.GetSprite(path);
    } else if (auto bytes = assets.GetBytes(path)) {
        asset.mBytes = std::make_shared<std::string>(std::move(*bytes));
    }
    return asset;
}

// Items from packs get the same loader as those of the application: their pack is open by then,
// and the path is enough to find them.
std::shared_ptr<AsyncLoader> MakeLoader(const AssetItem& item, ResLoadAsyncCallBack callBack) {
    if (item.resType == ResSource::Net) return std::make_shared<WWWAssetAsyncLoader>(item, std::move(callBack));
    return std::make_shared<ResourceAssetAsyncLoader>(item, std::move(callBack));
}

Asset AssetManager::LoadAsset(eAssetType type, std::string_view name, std::string_view) {
    // Until a pack list has been read, everything comes from the application.
    if (!AssetBundleManager::Instance()->HasPacks()) return LoadAsset(AssetItem::FromResources(type, name));
    return LoadAsset(AssetItem::FromBundle(
        type, name, type == eAssetType::Text ? ResUtil::configBundleName : ResUtil::resBundleName));
}

Asset AssetManager::LoadAsset(const AssetItem& item) {
    switch (item.resType) {
        case ResSource::MobileLocal:
            return FindAsset(item.assetType, item.assetPath);
        case ResSource::AssetBundle:
            return AssetBundleManager::Instance()->LoadAsset(item);
        // A download takes frames to arrive, so there is nothing to return here.
        case ResSource::Net:
            LogError("asset from net can not by sync method, please by 'LoadAssetAync' !!!");
            return {};
        default:
            LogError("ResSourceType is not right value");
            return {};
    }
}

// Unlike the synchronous overload, this one uses the pack as named, so a caller has to name the
// right one once packs are in use.
void AssetManager::LoadAssetAsync(eAssetType type, std::string_view name, ResLoadAsyncCallBack callBack,
                                  std::string_view bundleName) {
    LoadAssetAsync(AssetBundleManager::Instance()->HasPacks() ? AssetItem::FromBundle(type, name, bundleName)
                                                              : AssetItem::FromResources(type, name),
                   std::move(callBack));
}

// The callback does not run inside this call, even for an asset at hand; it comes from a later
// Frame.
void AssetManager::LoadAssetAsync(const AssetItem& item, ResLoadAsyncCallBack callBack) {
    if (item.resType == ResSource::AssetBundle)
        AssetBundleManager::Instance()->LoadAssetAsync(item, std::move(callBack));
    else
        mAyncTasksList.Add(MakeLoader(item, std::move(callBack)));
}

}  // namespace cr
