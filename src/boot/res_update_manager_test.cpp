/*
 * Plays whole starts against packs published into a temporary folder and a test server that can
 * spoil its answers. Most tests publish a first set, start, change an asset and publish a second,
 * then compare the set in the data folder with one of the two. Which files were asked for shows
 * whether packs came from the application or the server. The last part runs the update in a child
 * process and kills it at random moments, to show that the data folder holds a complete set
 * afterwards.
 */
#include "boot/res_update_manager.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>

#include <random>

#include "boot/boot_test.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {
namespace {

using standin::Fault;
using testing::ElementsAre;
using testing::IsEmpty;

using UpdateTest = BootTest;

void Click(const char* button) {
    globalTipsNode::Instance()->GetNode()->Find<Button>(button)->Click();
}

// The first start copies the packs and clears the flag. The second finds the build's mark and
// leaves the newer packaged set alone; the third finds a foreign mark and copies. None of them
// asks the server.
TEST_F(UpdateTest, ABuildsPacksAreCopiedOnce) {
    const std::string first = PublishNow();
    Begin();
    ResUpdateManager::SetUpdateFlag(true);  // left by an earlier installation
    ASSERT_TRUE(GoOn());
    EXPECT_EQ(GetSet(), first);
    EXPECT_FALSE(GetStore().Has(ResUtil::updateLaunchKey));

    folder.Write("assets/text/en.txt", "two");
    const std::string second = PublishNow();
    ASSERT_TRUE(Start());
    EXPECT_EQ(GetSet(), first);

    GetStore().SetText(ResUtil::unzipKeyNew, "0_7");  // copied by another build
    GetStore().Save();
    ASSERT_TRUE(Start());
    EXPECT_EQ(GetSet(), second);
    EXPECT_THAT(TakeAsked(), IsEmpty());
}

// Each kind of damage is met twice, with an older set in place and with an empty data folder. The
// start goes on in both cases, but leaves no mark, so the copy is tried again.
TEST_F(UpdateTest, APackagedSetThatIsNotWholeIsNotTaken) {
    const std::string first = PublishNow();
    ASSERT_TRUE(Start());
    KeepData();
    folder.Write("assets/text/en.txt", "two");
    const std::string second = PublishNow();
    const std::pair<const char*, std::string> cases[] = {{"Android/res_bundle", "damaged"},
                                                         {"Android/Android", "damaged"},
                                                         {"version_1.txt", "{"},
                                                         {"version_1.txt", "{}"},
                                                         {"version_1.txt", first}};  // of another set
    for (auto& [file, bytes] : cases) {
        const std::string path = std::string("content/packaged/") + file, good = folder.Read(path);
        for (bool fresh : {false, true}) {
            SCOPED_TRACE(fmt::format("{} {}", file, fresh));
            RestoreData(fresh);
            Replace(path, bytes);
            Begin();
            // Without the mark the start takes this for a build whose packs were not copied yet.
            GetStore().Delete(ResUtil::unzipKeyNew);
            ASSERT_TRUE(GoOn());
            EXPECT_FALSE(GetStore().Has(ResUtil::unzipKeyNew));
            if (fresh)
                EXPECT_EQ(folder.Read("data/version_1.txt"), VersionManager::CreateNullVersionFile());
            else
                EXPECT_EQ(GetSet(), first);
            Replace(path, good);
            ASSERT_TRUE(Start());
            EXPECT_EQ(GetSet(), second) << "the next start copies again";
        }
    }
}

// The first case shows that equal versions stop the comparison although a hash differs. In the
// second, the last counter belongs to no pack, so just the dependence pack is fetched.
TEST_F(UpdateTest, OnlyWhatChangedIsFetched) {
    struct Case {
        const char *remote, *local;
        std::vector<std::pair<std::string, std::string>> remoteHashes;
        std::vector<std::string> expected;
    };
    // Before: every pack's hash is "1".
    const Case cases[] = {
        {"v.1.1.1", "v.1.1.1", {{"res_bundle", "2"}}, {}},
        {"v.1.1.2", "v.1.1.1", {}, {"Android"}},
        {"v.2.1.1", "v.1.1.1", {}, {"mainlogic_bundle", "Android"}},
        {"v.1.2.1", "v.1.1.1", {{"config_bundle", "2"}}, {"config_bundle", "Android"}},
        {"v.1.1.2", "v.1.1.1", {{"scene_bundle", "2"}}, {"scene_bundle", "Android"}},
        {"v.2.2.2", "v.1.1.1", {{"res_bundle", "2"}}, {"mainlogic_bundle", "config_bundle", "res_bundle", "Android"}},
        {"v.2.1.1", "v.1.1.1", {{"config_bundle", "2"}}, {"mainlogic_bundle", "config_bundle", "Android"}},
    };
    for (auto& c : cases) {
        VersionConfig local{1, c.local, {}};
        for (const char* name : {"mainlogic_bundle", "config_bundle", "res_bundle", "scene_bundle"})
            local.mBundlesHashItemList.push_back({name, "1"});
        VersionConfig remote = local;
        remote.mVersionNum = c.remote;
        // Changes the listed hashes in the server's version alone; the local ones stay "1".
        for (auto& [name, hash] : c.remoteHashes)
            for (auto& item : remote.mBundlesHashItemList)
                if (item.bundleName == name) item.hashCode = hash;
        std::vector<std::string> names;
        for (auto& d : ResUpdateManager::GetDownloads(remote, local, false)) names.push_back(d.mName);
        EXPECT_EQ(names, c.expected) << c.remote;
        // Fetching all ignores versions and hashes: four packs and the dependence pack.
        EXPECT_EQ(ResUpdateManager::GetDownloads(remote, local, true).size(), 5u);
    }
    using Type = ResUpdateManager::downloadTaskType;
    // Worked out from the shares: 0.6 * 50 = 30, then (1 - 0.6 - 0.3) / 2 * 50 = 2.5, then 0.8 *
    // 50 = 40 for a scene pack without resources, and the full 50 for a lone other file.
    EXPECT_FLOAT_EQ(ResUpdateManager::CalcDownloadWeight(Type::Res, true, true, 2), 30);
    EXPECT_FLOAT_EQ(ResUpdateManager::CalcDownloadWeight(Type::Other, true, true, 2), 2.5);
    EXPECT_FLOAT_EQ(ResUpdateManager::CalcDownloadWeight(Type::Scene, false, true, 1), 40);
    EXPECT_FLOAT_EQ(ResUpdateManager::CalcDownloadWeight(Type::Other, false, false, 1), 50);
}

// Faults hit the version file, a pack or the dependence pack in turn, and after each failed start
// the first set must still be in use.
TEST_F(UpdateTest, AnUpdateThatFailsLeavesTheOldSetAndCanBeTriedAgain) {
    const std::string first = PublishNow();
    ASSERT_TRUE(Start());
    AskForUpdate();
    const std::string oldList = folder.Read("content/release/Android");
    folder.Write("assets/text/en.txt", "two");
    folder.Write("assets/sound/click", "clack");
    const std::string second = PublishNow(), list = folder.Read("content/release/Android");

    const std::pair<const char*, Fault::eKind> cases[] = {
        {"version_1.txt", Fault::eRefuse},   {"version_1.txt", Fault::eNonsense}, {"version_1.txt", Fault::eCut},
        {"res_bundle", Fault::eRefuse},      {"res_bundle", Fault::eCut},         {"config_bundle", Fault::eCut},
        {"config_bundle", Fault::eNonsense}, {"Android", Fault::eNonsense},
    };
    for (auto& [file, kind] : cases) {
        SCOPED_TRACE(fmt::format("{} {}", file, static_cast<int>(kind)));
        server.SpoilHttp(std::string(kPath) + file, {kind});
        ASSERT_FALSE(Start());
        EXPECT_EQ(GetSet(), first);
    }
    // This file has no hash to fail, so the comparison of its list with the version file is what
    // must refuse it.
    Replace("content/release/Android", oldList);  // whole, but of another set
    ASSERT_FALSE(Start());
    EXPECT_EQ(GetSet(), first);
    Replace("content/release/Android", list);
    // Tries again within the same run, by the dialog's button, instead of by a new start.
    Click("ViewNode_tr/btnSure_tr");
    EXPECT_FALSE(IsDialogShown());
    TakeAsked();
    ASSERT_TRUE(GoOn());
    EXPECT_EQ(GetSet(), second);
    // The text and the sound lie in two different packs; the scene and logic packs did not change
    // and are not asked for.
    EXPECT_THAT(TakeAsked(), ElementsAre("Android", "config_bundle", "res_bundle", "version_1.txt"));

    ASSERT_TRUE(Start());
    // After a good update the flag stays at eCheck, so a later start still reads the version file,
    // finds it equal and stops there.
    EXPECT_THAT(TakeAsked(), ElementsAre("version_1.txt")) << "it looks until the lobby says otherwise";
}

TEST_F(UpdateTest, ADataFolderThatTakesNothingIsNotBlamedOnTheNetwork) {
    auto read = [] {
        return globalTipsNode::Instance()->GetNode()->Find<Text>("ViewNode_tr/contentNode/content_txt")->GetText();
    };
    PublishNow();
    // A link to a place that does not exist makes it impossible to create anything below the data
    // folder.
    std::filesystem::create_symlink("nowhere/data", folder / "data");  // rights would not stop root
    Begin();
    AskForUpdate();
    ASSERT_FALSE(GoOn());
    EXPECT_THAT(read(), testing::HasSubstr("data folder"));

    RestoreData(true);
    ASSERT_TRUE(Start());
    AskForUpdate();
    server.SpoilHttp(std::string(kPath) + "version_1.txt", {Fault::eRefuse});
    ASSERT_FALSE(Start());
    // The first letter is left out, so that the word is found with a capital or without.
    EXPECT_THAT(read(), testing::HasSubstr("etwork"));
}

TEST_F(UpdateTest, ANewerApplicationIsAskedFor) {
    PublishNow();
    ASSERT_TRUE(Start());
    AskForUpdate();
    // The released file is a hard link to the packaged one. Removing it first keeps the new text
    // out of the packaged file, which writing through the link would change too.
    std::filesystem::remove(folder / "content/release/version_1.txt");
    folder.Write("content/release/version_1.txt", R"({"mBigVerionNum": 1000, "mVersionNum": "v.9.9.9"})");
    // Both rounds must stop before any download, since big version 1000 is above the program's
    // own. The page decides whether the dialog offers a way to the update.
    for (const char* page : {"", "https://example.com/cardroom"}) {
        BootSettings::Get().mStorePage = page;
        ASSERT_FALSE(Start());
        const Node* update = globalTipsNode::Instance()->GetNode()->Find("ViewNode_tr/btnSure_tr");
        EXPECT_EQ(update->IsActive(), *page != '\0') << "it would lead nowhere";
    }
    Click("ViewNode_tr/btnQuit_tr");
    EXPECT_TRUE(engine->IsQuitting());
}

TEST_F(UpdateTest, ARepairFetchesEveryPackWhateverIsThere) {
    const std::string first = PublishNow();
    // One round loses an installed pack, the other the packaged version file. The second shows
    // that a repair does not depend on what came with the application.
    for (const char* harmed : {"data/AssetBundle/res_bundle", "content/packaged/version_1.txt"}) {
        SCOPED_TRACE(harmed);
        ASSERT_TRUE(Start());
        std::filesystem::remove(folder / harmed);
        globalTipsNode::Instance()->ShowDownloadResErrorTips();
        Click("ViewNode_tr/btnSure_tr");
        EXPECT_TRUE(engine->IsQuitting());

        // The repair's first try fails on one pack. The stored flag must survive that, so that the
        // following start fetches the whole set again.
        server.SpoilHttp(std::string(kPath) + "res_bundle", {Fault::eRefuse});
        ASSERT_FALSE(Start());
        TakeAsked();
        ASSERT_TRUE(Start()) << "still to be done";
        // Five packs and the version file. The later start asks for the version file alone,
        // because the flag has gone back to a plain check.
        EXPECT_EQ(TakeAsked().size(), 6u);
        EXPECT_EQ(GetSet(), first);
        ASSERT_TRUE(Start());
        EXPECT_EQ(TakeAsked().size(), 1u);
    }
}

// The turn is taken here as another running program would take it. The half file must be untouched
// after ten frames, which shows that the waiting start has not reached the stage.
TEST_F(UpdateTest, ASecondStartWaitsForTheFirst) {
    const std::string first = PublishNow();
    Begin();
    {
        PackStage::Turn other;
        ASSERT_TRUE(other.Take());
        folder.Write("data/AssetBundle.new/res_bundle", "half of it");
        for (int i = 0; i < 10; ++i) engine->Frame(1 / 30.);
        EXPECT_EQ(folder.Read("data/AssetBundle.new/res_bundle"), "half of it");
    }
    // The block's end has given the turn back, so the start can now finish.
    ASSERT_TRUE(GoOn());
    EXPECT_EQ(GetSet(), first);
    // The turn must be free again once the start is over, or a second program would wait as long
    // as the first one runs.
    EXPECT_TRUE(PackStage::Turn().Take()) << "who plays keeps nobody waiting";
}

// The version file in the stage is the mark of a complete set. Without it the staged packs are
// ignored; with it Settle must finish the change, however many packs were already moved.
TEST_F(UpdateTest, AnInterruptedChangeIsFinished) {
    const std::string first = PublishNow();
    ASSERT_TRUE(Start());
    folder.Write("assets/text/en.txt", "two");
    const std::string second = PublishNow();
    const char* packs[] = {"Android", "config_bundle", "mainlogic_bundle", "res_bundle", "scene_bundle"};
    auto copy = [&](const std::string& name, const std::string& to) {
        folder.Write("data/" + to + "/" + name, folder.Read("content/release/" + name));
    };
    for (const char* p : packs) copy(p, "AssetBundle.new");
    ASSERT_TRUE(PackStage::Settle());
    EXPECT_EQ(GetSet(), first) << "without its mark it does not count";

    for (int moved = 0; moved <= 5; ++moved) {
        // With moved at 3, the first three packs are in their final place and the last two still
        // in the stage. At 0 none has been moved, and at 5 just the version file remains to be
        // moved.
        for (int i = 0; i < 5; ++i) copy(packs[i], i < moved ? "AssetBundle" : "AssetBundle.new");
        copy("version_1.txt", "AssetBundle.new");
        ASSERT_TRUE(PackStage::Settle());
        EXPECT_EQ(GetSet(), second) << moved;
        EXPECT_FALSE(std::filesystem::exists(folder / "data/AssetBundle.new"));
    }
}

// --- The plug is pulled.

/// What the killed program runs: an update, in a data folder that its parent names.
TEST(UpdateToBeKilled, DISABLED_Run) {
    // The folders and the server come from the environment, because the parent test has made them
    // and looks at the data folder after the kill.
    BootSettings::Get().mContentServer = std::getenv("CR_CONTENT");
    BootSettings::Get().mPackagedFolder = std::getenv("CR_PACKAGED");
    EngineConfig c;
    c.assetFolder = std::getenv("CR_APP");
    c.dataFolder = std::getenv("CR_DATA");
    Engine engine(c);
    auto* entry = GameLaunch::MakeScene()->GetNode()->Add<Entry>();
    // Switched off so that the start can be seen to switch it on. The loop below ends with that,
    // or with a dialog when the update failed.
    entry->SetEnabled(false);
    while (!entry->IsEnabled() && !globalTipsNode::Instance()->GetNode()->IsActive()) engine.Frame(1 / 30.);
    EXPECT_TRUE(entry->IsEnabled());
}

// Runs the update in a process of its own, since a kill must strike at any instruction and not
// just between two frames.
class KilledUpdate : public BootTest {
protected:
    pid_t Spawn() {
        const std::string variables[] = {"CR_CONTENT=" + BootSettings::Get().mContentServer,
                                         "CR_PACKAGED=" + BootSettings::Get().mPackagedFolder,
                                         "CR_APP=" + folder / "app", "CR_DATA=" + folder / "data"};
        std::vector<char*> environment;
        // These stand before the inherited variables, so that a look-up from the front meets them
        // first. They point into the array above, which must live until the spawn.
        for (auto& v : variables) environment.push_back(const_cast<char*>(v.c_str()));
        for (char** v = environ; *v; ++v) environment.push_back(*v);
        environment.push_back(nullptr);
        // The child's test is disabled to keep it out of ordinary runs, so it must be named and
        // disabled tests allowed.
        const char* words[] = {"boot_test", "--gtest_filter=UpdateToBeKilled.DISABLED_Run",
                               "--gtest_also_run_disabled_tests", nullptr};
        posix_spawn_file_actions_t quiet;
        posix_spawn_file_actions_init(&quiet);
        // Streams 1 and 2 are the child's output and errors; silenced, they do not mix with this
        // test's report.
        for (int stream : {1, 2}) posix_spawn_file_actions_addopen(&quiet, stream, "/dev/null", O_WRONLY, 0);
        pid_t child = -1;
        // The program starts itself again, so the child runs the same code as this test.
        EXPECT_EQ(posix_spawn(&child, "/proc/self/exe", &quiet, nullptr, const_cast<char**>(words), environment.data()),
                  0);
        posix_spawn_file_actions_destroy(&quiet);
        return child;
    }
    bool HasChanged(const std::string& now) { return folder.Read("data/version_1.txt") == now; }
    /// On a busy machine, the change may be over before anybody has looked.
    void WaitForBegin(const std::string& last) {
        while (!std::filesystem::exists(folder / "data/AssetBundle.new") && !HasChanged(last))
            std::this_thread::yield();
    }
};

// A first run is left to finish, to learn how long a change takes; later ones are killed at a
// random point in that time. Each must leave the old set or the new one, and the next start must
// reach the new one.
TEST_F(KilledUpdate, TheNextStartFindsTheOldSetOrTheNewOne) {
    using Clock = std::chrono::steady_clock;
    // A fixed seed, so that the asset bytes are the same in each run; the moment of a kill still
    // depends on the measured time.
    std::mt19937_64 random(20);
    // 3 MiB of random bytes, which do not compress well and give the change enough work to be
    // interrupted. Each draw fills 8 bytes, and the size is a multiple of 8.
    std::string noise(3 << 20, 0);
    auto publish = [&] {
        for (size_t i = 0; i < noise.size(); i += 8) std::memcpy(&noise[i], std::array{random()}.data(), 8);
        folder.Write("assets/sound/click", noise);
        folder.Write("assets/text/en.txt", noise.substr(0, 1 << 20));
        return PublishNow();
    };
    const std::string first = publish();
    ASSERT_TRUE(Start());
    AskForUpdate();
    KeepData();
    const std::string second = publish();

    // Counts the outcomes: index 0 for kills that left the old set or none, index 1 for those that
    // left the new one.
    int whole[2] = {};
    for (bool fresh : {false, true}) {
        auto length =
            Clock::duration::max();  // of a change: the shortest yet, since others had to wait for a processor
        auto run = [&](Clock::duration killAfter) {
            RestoreData(fresh);
            const pid_t child = Spawn();
            WaitForBegin(second);
            const auto began = Clock::now();
            while (Clock::now() - began < killAfter && !HasChanged(second)) std::this_thread::yield();
            // The shortest time seen is kept, but at least 1000 ticks. A change that is over
            // before the clock starts would otherwise give almost 0, and the remainder taken below
            // needs a divisor above 0.
            if (HasChanged(second)) length = std::min(length, std::max(Clock::now() - began, Clock::duration(1000)));
            kill(child, SIGKILL);
            waitpid(child, nullptr, 0);
        };
        // No kill can come before the change is done, so this run sets the length that the random
        // ones need.
        run(Clock::duration::max());
        // At least ten kills, and more until one has come early enough. The counts are kept
        // between the two rounds, so the second makes just ten.
        for (int i = 0; i < 10 || !whole[0]; ++i) {
            // Reaches a tenth beyond the measured length, so that some kills may fall after the
            // change: a length of 2000 ticks gives 0 to 2199.
            run(Clock::duration(random() % (length.count() * 11 / 10)));
            Begin();
            // Does what the next start would do first, so the set can be judged before the update
            // itself goes on.
            ASSERT_TRUE(PackStage::Settle());
            const std::string set = GetSet();
            // With an empty data folder there is no old set to fall back on, so having none is
            // allowed there.
            EXPECT_TRUE(set == second || set == (fresh ? "no set" : first)) << set;
            ++whole[set == second];
            ASSERT_TRUE(GoOn());
            EXPECT_EQ(GetSet(), second);
        }
    }
}

}  // namespace
}  // namespace cr
