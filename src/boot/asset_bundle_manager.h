#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "boot/asset_manager.h"
#include "boot/loading_view.h"
#include "core/singleton.h"
#include "engine/routine.h"

namespace cr {

/// A pack in use: by who loaded it, and by each pack that needs it.
struct AssetBundleEx {
    std::string bundle;  ///< its name
    int refCount = 1;
    void Append() { ++refCount; }
    bool Release();  ///< true when it was the last: the pack is closed, what came from it stays
};

/// The packs in the data folder.
class AssetBundleManager : public MonoSingleton<AssetBundleManager> {
public:
    /// Loads the packs that the program lives on, then posts eUpdateResAndLoadRes. Damaged ones bring the start-up
    /// dialog.
    void Initialize();
    bool HasPacks() const { return !dependenceContainer.empty(); }  ///< the program runs on packs

    /// Loads the item's pack first, if need be.
    Asset LoadAsset(const AssetItem& item);
    void LoadAssetAsync(const AssetItem& item, ResLoadAsyncCallBack callBack);
    AssetBundleEx* LoadBundle(const std::string& pack);  ///< with all that it needs; none when it is damaged
    void LoadBundleAsync(const std::string& pack);       ///< the same, spread over frames

    AssetBundleEx* GetBundleExItem(const std::string& name);  ///< none when not loaded
    void UnLoadBundleEx(const std::string& pack);             ///< lets go of what it needs
    void RemoveBundleFromLocalContainer(const std::string& pack);
    void UnLoadAll();

    void OnUpdate() override;
    void ReleaseIns() override {}

private:
    /// A pack on its way in.
    struct AsyncBundleOnlyLoader {
        std::string mBundleName;
        std::shared_ptr<Request> request;
        std::shared_ptr<StageItem> stageItem;  ///< the loading screen follows one of them
    };
    struct Waiting {
        AssetItem item;
        ResLoadAsyncCallBack callBack;
    };
    bool ReadList();
    bool Open(const std::string& pack);
    AssetBundleEx* AddBundleToLocalContainer(const std::string& name);
    Routine LoadAll();

    std::map<std::string, AssetBundleEx> loadedAssetBundleContainer;
    std::map<std::string, std::vector<std::string>> dependenceContainer;
    AsyncLoaders bundleExistLoaders;
    std::vector<AsyncBundleOnlyLoader> bundleNotExistLoaders;
    std::vector<Waiting> mWaiting;  ///< for their packs
};

}  // namespace cr
