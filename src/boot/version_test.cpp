/*
 * Tests the version numbers, the publishing step, the digest list and the content server's address
 * against real files in a temporary folder. The fixture points the engine and BootSettings at
 * subfolders of it, so the tests write input files there, call the static functions and check
 * results or files. Settings and cached numbers are static and outlive a test, which is why the
 * fixture resets them.
 */
#include "boot/version.h"

#include <gtest/gtest.h>

#include "boot/md5_creator.h"
#include "boot/res_util.h"
#include "engine/engine.h"
#include "engine/testing.h"

namespace cr {
namespace {

struct VersionTest : testing::Test {
    TemporaryFolder folder;
    LogLines log;
    // Declared last, so it is destroyed first, while the folder and the log still exist.
    std::unique_ptr<Engine> engine;

    VersionTest() {
        BootSettings::Get().mPackagedFolder = folder / "packaged";
        // Numbers cached by an earlier test would otherwise hide the files that this one writes.
        VersionUtil::Forget();
        EngineConfig c;
        c.assetFolder = folder / "assets";
        c.dataFolder = folder / "data";
        engine = std::make_unique<Engine>(c);
    }
    ~VersionTest() override {
        BootSettings::Get() = {};
        VersionUtil::Forget();
    }
};

TEST_F(VersionTest, TheBuildsNumbersAreReadOnceTheyAreThere) {
    folder.Write("assets/resources/bigVer.txt", "3\r\n");
    folder.Write("assets/resources/pack_ver.txt", "7x");
    EXPECT_EQ(VersionUtil::BigVer(), 3);
    EXPECT_EQ(VersionUtil::littleVer(), 0);
    EXPECT_EQ(VersionUtil::packVer(), 0) << "no whole number";
    folder.Write("assets/resources/littleVer.txt", "12");
    folder.Write("assets/resources/bigVer.txt", "4");
    // The failed read above left nothing in the cache, so the new file is seen; bigVer was read
    // successfully and keeps its 3 although the file now says 4.
    EXPECT_EQ(VersionUtil::littleVer(), 12) << "read again after a failure";
    EXPECT_EQ(VersionUtil::BigVer(), 3) << "kept";

    EXPECT_EQ(VersionUtil::resVer(), "");
    folder.Write("data/version_1.txt", VersionManager::CreateNullVersionFile());
    // Made up of the fixed 1, bigVer 3, "000" from v.0.0.0, 0 for the refused "7x", and littleVer
    // 12.
    EXPECT_EQ(VersionUtil::versionAll(), "1.3.000.0.12");
    folder.Write("data/version_1.txt", R"({"mVersionNum": "v.3.5.12"})");
    EXPECT_EQ(VersionUtil::resVer(), "3512");
}

TEST_F(VersionTest, PublishingRaisesTheCountersOfWhatChanged) {
    auto publish = [&](std::initializer_list<const char*> packs) {
        // Each file's content is its original name, so that the checks at the end can tell which
        // file was renamed to the plain name.
        for (const char* pack : packs) folder.Write(std::string("packaged/Android/") + pack, pack);
        VersionManager::ArrangeBundlesHash(folder / "packaged/Android");
        return *VersionConfig::Parse(folder.Read("packaged/version_1.txt"));
    };
    // Four of these six yield a hash: other_bundle has no counter, and the manifest is skipped by
    // its ending.
    auto all = {"mainlogic_bundle_a1", "config_bundle_b1", "res_bundle_c1.pack",
                "scene_bundle_d1",     "other_bundle_e1",  "res_bundle_c1.manifest"};
    auto empty = publish(all);
    EXPECT_EQ(empty.mBigVerionNum, -1);
    EXPECT_EQ(empty.mVersionNum, "v.0.0.0");
    // These are the three entries of the null version, not the packs just published.
    EXPECT_EQ(empty.mBundlesHashItemList.size(), 3u);
    // Now the hashes meet the empty ones of the null version, so each counter goes up by one.
    EXPECT_EQ(publish(all).mVersionNum, "v.1.1.1");
    EXPECT_EQ(publish(all).mVersionNum, "v.1.1.1") << "the same again";
    auto next = publish({"mainlogic_bundle_a1", "config_bundle_b1", "res_bundle_c2.pack", "scene_bundle_d2"});
    EXPECT_EQ(next.mVersionNum, "v.1.1.2") << "resources and scenes count once";
    EXPECT_EQ(next.GetHash("res_bundle"), "c2");
    EXPECT_EQ(next.GetHash("other_bundle"), "");
    EXPECT_EQ(folder.Read("packaged/Android/scene_bundle"), "scene_bundle_d2");
    EXPECT_EQ(folder.Read("packaged/Android/res_bundle.pack"), "res_bundle_c2.pack");
}

TEST_F(VersionTest, AFolderIsListedByDigests) {
    EXPECT_FALSE(MD5Creator::WriteMd5(ResUtil::bundleReadPath()));
    EXPECT_TRUE(MD5Creator::ReadMd5().empty());
    // The blank, the ampersand and the quotes in the name must survive writing and reading back.
    folder.Write("data/AssetBundle/a & \"b\"", "abc");
    folder.Write("data/AssetBundle/a.meta", "");
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(MD5Creator::WriteMd5(ResUtil::bundleReadPath()));
    auto files = MD5Creator::ReadMd5();
    // Only one entry is expected: a.meta isn't listed, and writing the list twice adds nothing.
    ASSERT_EQ(files.size(), 1u);
    EXPECT_EQ(files["a & \"b\""].md5, "90-01-50-98-3C-D2-4F-B0-D6-96-3F-7D-28-E1-7F-72");
    EXPECT_EQ(files["a & \"b\""].size, "3");
}

TEST_F(VersionTest, TheContentServerIsReachedSafelyOrNotAtAll) {
    // Pairs of a setting and the address expected for the file "x"; empty means refused. The case
    // with '@' begins like this machine's address, but its host is what follows the sign.
    const std::pair<const char*, const char*> cases[] = {
        {"https://cards.example/release/", "https://cards.example/release/x"},
        {"https://cards.example/release", "https://cards.example/release/x"},
        {"http://127.0.0.1:80/", "http://127.0.0.1:80/x"},
        {"http://cards.example/", ""},
        {"http://127.0.0.1:80@cards.example/", ""},
        {"ftp://cards.example/", ""},
    };
    for (auto& [setting, address] : cases) {
        BootSettings::Get().mContentServer = setting;
        EXPECT_EQ(ResUtil::remoteUrl("x"), address);
    }
}

}  // namespace
}  // namespace cr
