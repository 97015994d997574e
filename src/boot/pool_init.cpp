/*
 * Gives each card and pop-up pool a way to clone its prefab and to take copies back, and stocks a
 * scene node with ready clones, one a frame. Templates come through GetOri on both sides, and
 * where one cannot be loaded nothing is stocked for its path. Pool copies rest under a static,
 * inactive holder that outlives scenes; preloaded ones hang under the component's own node until
 * Make detaches them.
 */
#include "boot/pool_init.h"

#include "boot/asset_manager.h"

namespace cr {

template <class Tag>
void PoolInit::Set(const char* name, int count) {
    using Pool = GameObjectPool<Tag>;
    const std::string path = std::string("prefab/ui/") + name;
    // The path is captured by value, because the pool calls this function after Set has returned.
    // With a count of 0, as for texas_card, the pool can make copies but starts with none.
    Pool::SetPool(
        [path]() -> Node* {
            Node* original = GetOri(path);
            return original ? original->Clone(mOb.Get()) : nullptr;
        },
        RelseOb);
    if (count > 0 && GetOri(path)) Pool::Init(count);  // else its game is not here yet
}

void PoolInit::Init() {
    if (!mOb) {
        mOb = Node::CreateRect("GameObjectPools", nullptr);
        mOb->KeepAcrossScenes();
        mOb->SetActive(false);
    }
    Set<LeftCommPop>("popleft", 2);
    Set<RightCommPop>("popright", 2);
    Set<PileCard>("pilecard", 2);
    Set<RummyCardSingleGet>("rummy500_card", 20);
    Set<MalayRyCardSingleGet>("malayRy_card", 20);
    Set<TexasCardSingleGet>("texas_card", 0);
}

void PoolInit::RelseOb(Node* n) {
    n->SetParent(mOb.Get());
    n->SetLocalScale(1);
    n->SetLocalPosition(Vec3(0));
}

Node* PoolInit::GetOri(std::string_view path) {
    return AssetManager::Instance()->LoadAsset(eAssetType::Template, path).mTemplate.Get();
}

// --- PrefabPreLoad

static constexpr std::pair<const char*, int> kPreLoads[] = {{"prefab/ui/card", 30}};

void PrefabPreLoad::OnCreate() {
    sInstance = this;
    GetNode()->SetPosition(Vec3(999));  // out of sight
}

void PrefabPreLoad::OnStart() {
    StartRoutine(Load());
}

Routine PrefabPreLoad::Load() {
    co_await NextFrame();
    for (auto& [path, count] : kPreLoads)
        for (int i = 0; i < count; ++i) {
            Node* original = PoolInit::GetOri(path);
            if (!original) break;
            SavePrefab(original->Clone(GetNode()), path);
            co_await NextFrame();
        }
}

Node* PrefabPreLoad::Make(const std::string& path) {
    if (Node* copy = Instance() ? Instance()->GetPrefab(path) : nullptr) {
        copy->SetParent(nullptr, false);
        return copy;
    }
    Node* original = PoolInit::GetOri(path);
    return original ? original->Clone() : nullptr;
}

Node* PrefabPreLoad::GetPrefab(const std::string& path) {
    auto& ready = mPreLoad_[path];
    // A saved copy may have been destroyed meanwhile, which leaves its Ref empty. Such entries are
    // dropped until a live one turns up; an empty list falls through to a fresh clone.
    while (!ready.empty()) {
        Node* n = ready.back().Get();
        ready.pop_back();
        if (n) return n;
    }
    Node* original = PoolInit::GetOri(path);
    return original ? original->Clone() : nullptr;
}

void PrefabPreLoad::SavePrefab(Node* n, const std::string& path) {
    mPreLoad_[path].emplace_back(n);
    n->SetParent(GetNode());
    n->SetLocalPosition(Vec3(0));
}

}  // namespace cr
