/*
 * Checks loading by name, from packs and from the net, along with the one-time download and the
 * pools of ready copies. BootTest supplies the temporary folder, the server and the engine. Most
 * tests write files first, then start an engine on them and run frames through Until, because
 * asynchronous loads and pack loaders only advance frame by frame.
 */
#include "boot/asset_manager.h"

#include <gmock/gmock.h>

#include "boot/asset_bundle_manager.h"
#include "boot/boot_test.h"
#include "boot/pack_list.h"
#include "boot/pool_init.h"
#include "boot/single_down_load.h"
#include "core/ear.h"
#include "engine/pack.h"

namespace cr {
namespace {

using testing::ElementsAre;

class AssetTest : public BootTest {
protected:
    /// An application of its own: nothing but what its packs hold.
    void BeginWithPacks() { StartEngine("nothing"); }
};

// Runs the same loads twice, first on the source tree and then on packs, and expects the same
// answers for both ways of naming.
TEST_F(AssetTest, EveryNameFindsItsAssetWhereverItLies) {
    folder.Write("assets/prefab/ui/gift.lua", "return node{ 'gift' }");
    folder.Write("assets/ui_atlas/common/dot.svg",
                 R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="6"><rect width="8" height="6"/></svg>)");
    // Comes after the files are written, since the round with packs has to find them too.
    PublishNow();
    ASSERT_TRUE(Start());
    for (bool packs : {false, true}) {
        SCOPED_TRACE(packs);
        BeginWithPacks();
        if (packs) {
            // Listens before Initialize, so that the message can't be missed.
            Ear ready(eMsg::eUpdateResAndLoadRes);
            AssetBundleManager::Instance()->Initialize();
            ASSERT_TRUE(Until([&] { return ready.heard > 0; }));
        } else {
            StartEngine("assets");
        }
        auto* assets = AssetManager::Instance();
        for (const char* name : {"Assets/client_res/prefab/ui/gift.prefab", "prefab/ui/gift"})
            EXPECT_EQ(assets->LoadAsset(eAssetType::Template, name).mTemplate->GetName(), "gift");
        // The wrong pack is named on purpose, here and for the text below: the synchronous
        // overload chooses the pack by type.
        for (const char* name : {"Assets/client_res/ui_atlas/common/dot.asset", "ui_atlas/common/dot"})
            EXPECT_EQ(assets->LoadAsset(eAssetType::Sprite, name, "config_bundle").mSprite->size, Vec2(8, 6));
        for (const char* name : {"Assets/client_res/text/en.txt", "text/en"})
            EXPECT_EQ(*assets->LoadAsset(eAssetType::Text, name, "res_bundle").mBytes, "one");
        EXPECT_FALSE(assets->LoadAsset(eAssetType::Text, "text/none"));
        // Refused without a connection, as net items load only asynchronously.
        EXPECT_FALSE(assets->LoadAsset(AssetItem::FromNet(eAssetType::Text, "http://127.0.0.1/")));

        std::vector<std::string> came;
        auto take = [&](const Asset& a) {
            // Notes which member arrived, with "none" for an empty asset, so that failures are
            // counted like successes.
            came.push_back(a.mSprite ? a.mSprite->name : a.mBytes ? *a.mBytes : "none");
        };
        // Here the packs are the right ones, because the asynchronous overload takes them as
        // given.
        assets->LoadAssetAsync(eAssetType::Sprite, "ui_atlas/common/dot", take, "res_bundle");
        assets->LoadAssetAsync(eAssetType::Text, "text/none", take, "config_bundle");
        assets->LoadAssetAsync(AssetItem::FromNet(eAssetType::Text, ResUtil::remoteUrl("version_1.txt")), take);
        assets->LoadAssetAsync(AssetItem::FromNet(eAssetType::Text, ResUtil::remoteUrl("missing")), take);
        // Four answers for four loads: the missing text and the missing address have to call back
        // too.
        ASSERT_TRUE(Until([&] { return came.size() == 4; }));
        // The loads finish in no fixed order. The two "none" are the missing text and the missing
        // address.
        std::sort(came.begin(), came.end());
        EXPECT_EQ(came, (std::vector<std::string>{"none", "none", "ui_atlas/common/dot",
                                                  folder.Read("content/release/version_1.txt")}))
            << came[2];
    }
}

// Damage to a single pack shows the dialog and lets the start-up go on, while damage to the
// dependence list shows the dialog and stops it.
TEST_F(AssetTest, DamagedPacksBringTheDialogAndNoEndlessLoading) {
    PublishNow();
    ASSERT_TRUE(Start());
    KeepData();
    // Null bytes leave the pack missing instead of damaged. goesOn says whether
    // eUpdateResAndLoadRes is expected.
    struct Case {
        const char *pack, *bytes;
        bool goesOn;
    };
    for (auto& c :
         {Case{"res_bundle", "damaged", true}, {"config_bundle", nullptr, true}, {"Android", "damaged", false}}) {
        SCOPED_TRACE(c.pack);
        RestoreData(false);
        std::filesystem::remove(folder / "data/AssetBundle/" + c.pack);
        if (c.bytes) folder.Write(std::string("data/AssetBundle/") + c.pack, c.bytes);
        ASSERT_TRUE(Start());
        Ear ready(eMsg::eUpdateResAndLoadRes);
        AssetBundleManager::Instance()->Initialize();
        // goesOn compares as 1 or 0: the message has to come exactly once or not at all, along
        // with the dialog.
        EXPECT_TRUE(Until([&] { return IsDialogShown() && ready.heard == c.goesOn; }));
    }
}

// Follows the count of "fonts", which both "views" and "tables" need, and then gives the list
// reader lists that it has to refuse.
TEST_F(AssetTest, PacksCountWhoNeedsThem) {
    const std::string packs = folder / "data/AssetBundle/";
    for (const char* name : {"fonts", "views", "tables"})
        folder.Write(std::string("data/AssetBundle/") + name, MakePack({{std::string(name) + ".txt", name}}, 1));
    // Initialize asks for these three whatever the list says, so they exist, though empty.
    for (const char* name : {"res_bundle", "config_bundle", "scene_bundle"})
        folder.Write(std::string("data/AssetBundle/") + name, MakePack({}, 1));
    // Names in the list carry a number that the manager drops: "views_2" is loaded as "views".
    folder.Write("data/AssetBundle/Android", MakePack({{"AssetBundleManifest.json", R"({"packs": [
        {"name": "fonts_1", "needs": []}, {"name": "views_2", "needs": ["fonts_1"]},
        {"name": "tables_3", "needs": ["fonts_1"]}]})"}},
                                                      1));
    BeginWithPacks();
    auto* manager = AssetBundleManager::Instance();
    manager->Initialize();
    // Loading "views" brings in "fonts" with a count of 1; "tables" finds it loaded and makes it
    // 2.
    ASSERT_TRUE(manager->LoadBundle("views"));
    ASSERT_TRUE(manager->LoadBundle("tables"));
    EXPECT_EQ(manager->GetBundleExItem("fonts")->refCount, 2);
    // Takes "fonts" from 2 to 1, so it stays open; letting go of "tables" brings it to 0 and
    // closes it.
    manager->UnLoadBundleEx("views");
    EXPECT_TRUE(engine->GetAssets().HasPack("fonts"));
    manager->UnLoadBundleEx("tables");
    EXPECT_FALSE(engine->GetAssets().HasPack("fonts"));
    // Unloading lets go only of what a pack needs, not of the pack itself.
    EXPECT_TRUE(engine->GetAssets().HasPack("views"));
    EXPECT_FALSE(manager->LoadBundle("none"));
    // A proper pack, but without a manifest inside.
    EXPECT_FALSE(PackList::Read(packs + "fonts"));
    // A chain of 50,000 packs, each needing the one before it. It has no circle, yet it has to be
    // refused: loading goes one call deeper for each link.
    std::string deep = R"([{"name": "0_1", "needs": []})";
    for (int i = 1; i < 50'000; ++i) deep += fmt::format(R"(, {{"name": "{}_1", "needs": ["{}_1"]}})", i, i - 1);
    // In turn: two packs that need each other; a circle that shows only once the numbers are
    // dropped, as a_1 and a_3 are both "a"; a name that leads out of the folder; and the long
    // chain.
    for (std::string endless :
         {std::string(R"([{"name": "a_1", "needs": ["b_2"]}, {"name": "b_2", "needs": ["a_1"]}])"),
          std::string(R"([{"name": "a_1", "needs": []}, {"name": "b_2", "needs": ["a_1"]},
                           {"name": "a_3", "needs": ["b_2"]}])"),
          std::string(R"([{"name": "a_1", "needs": ["../../outside"]}])"), deep + "]"}) {
        folder.Write("data/AssetBundle/bad",
                     MakePack({{"AssetBundleManifest.json", "{\"packs\": " + endless + "}"}}, 1));
        // The message is cut to 200 characters because the chain is huge.
        EXPECT_FALSE(PackList::Read(packs + "bad")) << endless.substr(0, 200);
    }

    std::string came;
    // Forgets the counts but keeps the list, so the next load has to bring in "tables" and "fonts"
    // afresh.
    manager->UnLoadAll();
    manager->LoadAssetAsync(AssetItem::FromBundle(eAssetType::Text, "tables", "tables"),
                            [&](const Asset& a) { came = *a.mBytes; });
    ASSERT_TRUE(Until([&] { return came == "tables"; }));
    // Counted from 1 again, for "tables" alone; nothing is left over from before UnLoadAll.
    EXPECT_EQ(manager->GetBundleExItem("fonts")->refCount, 1);
}

// Two kinds of callback are compared: those registered for an address, and the one handed to a
// single DownLoad call.
TEST_F(AssetTest, AFileIsFetchedOnceAndAgainAfterAFailure) {
    PublishNow();
    BeginWithPacks();
    auto* single = SingleDownLoad::Instance();
    const std::string url = ResUtil::remoteUrl("version_1.txt");
    std::vector<std::string> told;
    auto tell = [&](const char* what) { return [&told, what](HttpRequest&) { told.emplace_back(what); }; };
    const Action done = [&] { told.emplace_back("done"); };
    // Registered twice, yet told only once per download, as the check after the third call shows.
    single->RegistDownCallBack(url, done);
    single->RegistDownCallBack(url, done);
    // Spoils the first attempt, so that a second one is needed.
    server.SpoilHttp(std::string(kPath) + "version_1.txt", {standin::Fault::eRefuse});
    single->DownLoad(url, tell("first"));
    ASSERT_TRUE(Until([&] { return log.All().find("download::") != std::string::npos; }));
    // It failed once the next call starts another one.
    ASSERT_TRUE(Until([&] {
        // Called again on every turn until something is told. Calls made while a download is
        // running must not add up, hence exactly one "second" below.
        single->DownLoad(url, tell("second"));
        return !told.empty();
    }));
    EXPECT_THAT(told, testing::Contains("second").Times(1));
    told.clear();
    // The file is already there: the registered callback is told at once, without a frame in
    // between, and "third" is not.
    single->DownLoad(url, tell("third"));
    EXPECT_THAT(told, ElementsAre("done"));
    single->UnregistDownCallBack(url, done);
    single->DownLoad(url, tell("fourth"));
    // Still the single entry from before: after unregistering, the fourth call tells nobody.
    EXPECT_THAT(told, ElementsAre("done"));
}

// Covers the pools that PoolInit fills at log-in and the copies that PrefabPreLoad makes over
// several frames.
TEST_F(AssetTest, TablesFindTheirCopiesReady) {
    for (const char* name : {"pilecard", "rummy500_card", "card"})
        folder.Write(fmt::format("assets/prefab/ui/{}.lua", name), fmt::format("return node{{ '{}' }}", name));
    StartEngine("assets");
    // The second round stands for another log-in. The idle copies outlive StaticRelease, so the
    // counts must stay at 2 and 20 and not double.
    for (int logIn = 0; logIn < 2; ++logIn) {
        PoolInit::Instance();
        for (int i = 0; i < 3; ++i) engine->Frame(0.1);
        EXPECT_EQ(GameObjectPool<PileCard>::CountIdle(), 2);
        EXPECT_EQ(GameObjectPool<RummyCardSingleGet>::CountIdle(), 20) << "no more after another log-in";
        PoolInit::StaticRelease();
    }
    // No prefab was written for this card, so the pool has nothing to copy and gives null.
    EXPECT_FALSE(GameObjectPool<TexasCardSingleGet>::Get()) << "no template";
    Node* card = GameObjectPool<PileCard>::Get();
    // Changed on purpose: Release has to hide the card and put its scale back to 1 for the next
    // user.
    card->SetParent(nullptr);
    card->SetLocalScale(3);
    EXPECT_TRUE(card->IsActive());
    GameObjectPool<PileCard>::Release(card);
    EXPECT_FALSE(card->IsActive());
    EXPECT_EQ(card->GetLocalScale(), Vec3(1));

    auto* ready = Node::Create("ready")->Add<PrefabPreLoad>();
    // 40 frames of 1/30 s, about 1.3 s, are enough for all 30 copies.
    for (int i = 0; i < 40; ++i) engine->Frame(1 / 30.);
    EXPECT_EQ(ready->GetNode()->GetChildCount(), 30);
    Node* taken = nullptr;
    // One more than the 30 prepared: the last has to be made on demand.
    for (int i = 0; i < 31; ++i) {
        taken = ready->GetPrefab("prefab/ui/card");
        ASSERT_TRUE(taken);
        taken->SetParent(nullptr);
    }
    // The store is empty after 31 takes, so the next request has to return this very node.
    ready->SavePrefab(taken, "prefab/ui/card");
    EXPECT_EQ(ready->GetPrefab("prefab/ui/card"), taken);
    EXPECT_FALSE(ready->GetPrefab("prefab/ui/none"));
}

}  // namespace
}  // namespace cr
