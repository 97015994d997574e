#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/singleton.h"
#include "engine/assets.h"

namespace cr {

enum class ResSource { EditorLocal, MobileLocal, AssetBundle, Net };

enum class eAssetType { Template, Sprite, Text, Bytes, Audio };

/// What a load gives: the member of the asked type, or nothing.
struct Asset {
    Ref<Node> mTemplate;  ///< the hidden original: clone it
    SpritePtr mSprite;
    std::shared_ptr<const std::string> mBytes;  ///< of texts, sounds and all else

    explicit operator bool() const { return mTemplate || mSprite || mBytes; }
};

using ResLoadAsyncCallBack = Delegate<void(const Asset&)>;

/// One load. Names are either the engine's paths ("prefab/ui/card") or those that tables and scripts use
/// ("Assets/client_res/prefab/ui/card.prefab").
struct AssetItem {
    ResSource resType = ResSource::MobileLocal;
    eAssetType assetType = eAssetType::Template;
    std::string resName;
    std::string assetPath;   ///< the engine's path, or an address
    std::string bundleName;  ///< for packs

    static AssetItem FromResources(eAssetType type, std::string_view name);
    static AssetItem FromBundle(eAssetType type, std::string_view name, std::string_view bundleName);
    static AssetItem FromNet(eAssetType type, std::string_view address);
};

/// An asynchronous load in progress.
class AsyncLoader {
public:
    AsyncLoader(AssetItem item, ResLoadAsyncCallBack callBack)
        : mItem(std::move(item)), mCallBack(std::move(callBack)) {}
    virtual ~AsyncLoader() = default;
    virtual void Start() = 0;
    virtual void Update() = 0;  ///< each frame until done
    bool isStart = false, isDone = false;

protected:
    void End(const Asset& asset) {
        isDone = true;
        mCallBack(asset);
    }
    AssetItem mItem;
    ResLoadAsyncCallBack mCallBack;
};

/// Loaders that are asked every frame. They may start others.
class AsyncLoaders {
public:
    void Add(std::shared_ptr<AsyncLoader> loader) { mLoaders.push_back(std::move(loader)); }
    void Frame();
    size_t Count() const { return mLoaders.size(); }

private:
    std::vector<std::shared_ptr<AsyncLoader>> mLoaders;
};

/// Every asset by its name, from the application or, once packs are in use, from those.
class AssetManager : public MonoSingleton<AssetManager> {
public:
    /// Out of packs, texts come out of config_bundle and all else out of res_bundle, whatever pack is named.
    Asset LoadAsset(eAssetType type, std::string_view name, std::string_view bundleName = {});
    Asset LoadAsset(const AssetItem& item);

    void LoadAssetAsync(eAssetType type, std::string_view name, ResLoadAsyncCallBack callBack,
                        std::string_view bundleName = {});
    void LoadAssetAsync(const AssetItem& item, ResLoadAsyncCallBack callBack);

    void OnUpdate() override { mAyncTasksList.Frame(); }
    void ReleaseIns() override {}

private:
    AsyncLoaders mAyncTasksList;
};

/// By the engine's path, wherever it lies.
Asset FindAsset(eAssetType type, const std::string& path);
std::shared_ptr<AsyncLoader> MakeLoader(const AssetItem& item, ResLoadAsyncCallBack callBack);

}  // namespace cr
