/*
 * Opens the packs of the data folder, keeps count of who needs each, and serves loads of assets
 * out of them. LoadBundle does it at once. LoadBundleAsync queues loaders that OnUpdate moves into
 * loadedAssetBundleContainer as they finish, while asset loads wait in mWaiting until that queue
 * is empty. Both ways follow dependenceContainer, which ReadList has to fill first, and bring in
 * what a pack needs before the pack itself.
 */
#include "boot/asset_bundle_manager.h"

#include "boot/global_tips_node.h"
#include "boot/pack_list.h"
#include "boot/res_util.h"
#include "core/msg_mgr.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace cr {

static void ShowDamaged() {
    if (auto* tips = globalTipsNode::Instance()) tips->ShowDownloadResErrorTips();
}

bool AssetBundleEx::Release() {
    // Others still need the pack: only the count goes down.
    if (--refCount > 0) return false;
    // The name is copied because the call erases the map entry that holds this very object; a
    // reference to the member would dangle by the time ClosePack uses it. Nothing here may touch a
    // member afterwards.
    AssetBundleManager::Instance()->RemoveBundleFromLocalContainer(std::string(bundle));
    return true;
}

void AssetBundleManager::Initialize() {
    // Without a list nothing is queued and eUpdateResAndLoadRes is not posted, so the start-up
    // stops at the dialog.
    if (!ReadList()) {
        ShowDamaged();
        return;
    }
    for (const char* pack : {ResUtil::resBundleName, ResUtil::configBundleName, ResUtil::sceneBundleName})
        LoadBundleAsync(pack);
    StartRoutine(LoadAll());
}

bool AssetBundleManager::ReadList() {
    auto list = PackList::Read(ResUtil::bundleReadPath() + "/" + ResUtil::DependenceBundleName);
    if (!list) return false;
    // Cleared only after a successful read, so a failed one leaves the former list in place.
    dependenceContainer.clear();
    for (auto& pack : list->packs) dependenceContainer[pack.name] = std::move(pack.needs);
    return true;
}

// Ends even when packs are damaged, since OnUpdate takes those off the queue too; the message then
// comes in addition to the dialog.
Routine AssetBundleManager::LoadAll() {
    while (!bundleNotExistLoaders.empty()) co_await NextFrame();
    Tell(eMsg::eUpdateResAndLoadRes);
}

bool AssetBundleManager::Open(const std::string& pack) {
    return Engine::Get().GetAssets().OpenPack(ResUtil::bundleReadPath() + "/" + pack, pack);
}

void AssetBundleManager::LoadBundleAsync(const std::string& pack) {
    // Already on its way: a second loader would open the same pack twice.
    for (auto& l : bundleNotExistLoaders)
        if (l.mBundleName == pack) return;
    // Packs in use are only counted once more; the others join the queue ahead of this one. The
    // comparison keeps a pack that names itself from recursing forever.
    for (auto& needed : dependenceContainer[pack])
        if (auto* bundle = GetBundleExItem(needed))
            bundle->Append();
        else if (needed != pack)
            LoadBundleAsync(needed);

    AsyncBundleOnlyLoader loader{pack, nullptr, nullptr};
    if (pack == ResUtil::resBundleName) loader.stageItem = loading_view::Report(ResUpdateStage::LoadResBundle, 1);
    // When the pack can't be opened, request stays null, which OnUpdate takes for damage.
    if (Open(pack)) loader.request = Engine::Get().GetAssets().LoadPack(pack);
    bundleNotExistLoaders.push_back(std::move(loader));
}

void AssetBundleManager::OnUpdate() {
    bool damaged = false;
    // The predicate does the work as well: it reports progress, keeps unfinished loaders and books
    // the finished ones as loaded or damaged.
    std::erase_if(bundleNotExistLoaders, [&](AsyncBundleOnlyLoader& l) {
        if (l.stageItem) l.stageItem->SetProgress(l.request ? l.request->GetProgress() : 1);
        if (l.request && !l.request->IsDone()) return false;
        if (l.request && l.request->IsOk())
            AddBundleToLocalContainer(l.mBundleName);
        else
            damaged = true;
        return true;
    });
    // Once after the sweep, however many packs failed in this frame.
    if (damaged) ShowDamaged();
    // Waits for the whole queue, so that needed packs are in as well. The list is taken out first
    // because a callback may ask for another asset and add to mWaiting during the loop.
    if (bundleNotExistLoaders.empty())
        for (auto& w : std::exchange(mWaiting, {})) {
            // A pack that failed still answers its callers, with an empty asset.
            if (GetBundleExItem(w.item.bundleName))
                bundleExistLoaders.Add(MakeLoader(w.item, std::move(w.callBack)));
            else
                w.callBack({});
        }
    bundleExistLoaders.Frame();
}

AssetBundleEx* AssetBundleManager::LoadBundle(const std::string& pack) {
    // Asking again for a loaded pack does not raise its count; only packs that need it do.
    if (auto* loaded = GetBundleExItem(pack)) return loaded;
    // Checked before the lookup below, as operator[] would add an unknown name to the list.
    if (!dependenceContainer.contains(pack)) {
        LogError("no pack is called {}", pack);
        return nullptr;
    }
    for (auto& needed : dependenceContainer[pack])
        if (auto* bundle = GetBundleExItem(needed))
            bundle->Append();
        else if (needed != pack)
            LoadBundle(needed);
    return Open(pack) ? AddBundleToLocalContainer(pack) : nullptr;
}

Asset AssetBundleManager::LoadAsset(const AssetItem& item) {
    return LoadBundle(item.bundleName) ? FindAsset(item.assetType, item.assetPath) : Asset();
}

void AssetBundleManager::LoadAssetAsync(const AssetItem& item, ResLoadAsyncCallBack callBack) {
    if (GetBundleExItem(item.bundleName)) {
        bundleExistLoaders.Add(MakeLoader(item, std::move(callBack)));
        return;
    }
    LoadBundleAsync(item.bundleName);
    mWaiting.push_back({item, std::move(callBack)});
}

// Starts the count at 1, also over an existing entry. The pointer holds until the entry is erased,
// since a map does not move its elements.
AssetBundleEx* AssetBundleManager::AddBundleToLocalContainer(const std::string& name) {
    return &(loadedAssetBundleContainer[name] = {name});
}

AssetBundleEx* AssetBundleManager::GetBundleExItem(const std::string& name) {
    auto i = loadedAssetBundleContainer.find(name);
    return i == loadedAssetBundleContainer.end() ? nullptr : &i->second;
}

// Lowers the count of each needed pack by one and leaves the pack itself open, so it is to be
// called once per load.
void AssetBundleManager::UnLoadBundleEx(const std::string& pack) {
    auto i = dependenceContainer.find(pack);
    if (i == dependenceContainer.end()) {
        LogWarning("not exist bundle named by :{}", pack);
        return;
    }
    // Release may erase from loadedAssetBundleContainer, which is not the map walked here.
    for (auto& needed : i->second)
        if (auto* bundle = GetBundleExItem(needed)) bundle->Release();
}

void AssetBundleManager::RemoveBundleFromLocalContainer(const std::string& pack) {
    if (loadedAssetBundleContainer.erase(pack))
        Engine::Get().GetAssets().ClosePack(pack);
    else
        LogWarning("the bundle is not exist !!!");
}

// Closes packs whatever their counts say. The dependence list stays, so they can be loaded again.
void AssetBundleManager::UnLoadAll() {
    for (auto& [name, bundle] : std::exchange(loadedAssetBundleContainer, {}))
        Engine::Get().GetAssets().ClosePack(name);
}

}  // namespace cr
