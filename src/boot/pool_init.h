#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/pools.h"
#include "core/singleton.h"
#include "engine/routine.h"

namespace cr {

// What tables need in numbers: GameObjectPool<PileCard>::Get().
struct LeftCommPop {};
struct RightCommPop {};
struct PileCard {};
struct RummyCardSingleGet {};
struct MalayRyCardSingleGet {};
struct TexasCardSingleGet {};

/// Fills those pools at the first lobby entry after each log-in.
class PoolInit : public Singleton<PoolInit> {
public:
    void Init() override;
    static void RelseOb(Node* n);  ///< back under the hidden holder, as new
    static Node* GetOri(std::string_view path);

private:
    friend Singleton;
    PoolInit() = default;
    template <class Tag>
    void Set(const char* name, int count);
    static inline Ref<Node> mOb;
};

/// Ready copies of the card for a scene that carries it, made one a frame: then none is made in the midst of a deal.
class PrefabPreLoad : public Component {
public:
    static PrefabPreLoad* Instance() { return sInstance.Get(); }
    /// A copy that stands alone: a ready one, if the scene has some. None without a template.
    static Node* Make(const std::string& path);
    Node* GetPrefab(const std::string& path);
    void SavePrefab(Node* n, const std::string& path);
    void OnCreate() override;
    void OnStart() override;

private:
    Routine Load();
    std::map<std::string, std::vector<Ref<Node>>> mPreLoad_;
    static inline Ref<PrefabPreLoad> sInstance;
};

}  // namespace cr
