#pragma once
#include <gtest/gtest.h>

#include <thread>

#include "boot/file_check.h"
#include "boot/game_launch.h"
#include "boot/global_tips_node.h"
#include "boot/loading_view.h"
#include "boot/pack_stage.h"
#include "boot/publish.h"
#include "boot/res_update_manager.h"
#include "boot/res_util.h"
#include "core/singleton.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "engine/testing.h"
#include "standin/kit.h"

namespace cr {

/// Stands for the program proper: enabled when the update has ended.
class Entry : public Component {};

/// A content server, and a client whose data folder outlives its runs.
class BootTest : public testing::Test {
protected:
    static constexpr const char* kPath = "/resources/cdn_publish/release/";

    TemporaryFolder folder;
    LogLines log;
    std::vector<std::string> asked;  ///< of the server; host's thread
    standin::Host host;
    standin::Server server{host};
    uint16_t port = server.Listen();
    std::unique_ptr<Engine> engine;
    Ref<Entry> entry;

    BootTest() {
        BootSettings::Get().mContentServer = fmt::format("http://127.0.0.1:{}{}", port, kPath);
        server.OnHttp(kPath, [this](const standin::HttpAsk& ask) -> standin::HttpReply {
            const std::string name = ask.path.substr(std::string_view(kPath).size());
            asked.push_back(name);
            if (!std::filesystem::exists(folder / ("content/release/" + name))) return {404, "", {}};
            return {200, folder.Read("content/release/" + name), {}};
        });
        // The application has its templates, and no pictures: those take their time.
        std::filesystem::create_directories(folder / "app");
        for (const char* part : {"prefab", "resources"})
            std::filesystem::copy(std::string("assets/") + part, folder / "app/" + part,
                                  std::filesystem::copy_options::recursive);
        folder.Write("assets/text/en.txt", "one");
        folder.Write("assets/sound/click", "click");
        folder.Write("assets/scene/room", "room");
    }
    ~BootTest() override {
        End();
        BootSettings::Get() = {};
    }

    /// Packs and version file of the small tree as it is now.
    std::string PublishNow() {
        EXPECT_TRUE(Publish(folder / "assets", folder / "content"));
        return folder.Read("content/release/version_1.txt");
    }
    std::vector<std::string> TakeAsked() {
        std::vector<std::string> all;
        host.Do([&] { all.swap(asked); });
        std::sort(all.begin(), all.end());
        return all;
    }

    void Replace(const std::string& file, const std::string& bytes) {
        std::filesystem::remove(folder / file);  // published files have two names
        folder.Write(file, bytes);
    }
    /// The data folder as it is now, for later.
    void KeepData() {
        End();
        std::filesystem::copy(folder / "data", folder / "kept", std::filesystem::copy_options::recursive);
    }
    void RestoreData(bool empty) {
        End();
        std::filesystem::remove_all(folder / "data");
        if (!empty) std::filesystem::copy(folder / "kept", folder / "data", std::filesystem::copy_options::recursive);
    }

    void StartEngine(const char* assets) {
        End();
        EngineConfig c;
        c.assetFolder = folder / assets;
        c.dataFolder = folder / "data";
        engine = std::make_unique<Engine>(c);
    }
    void Begin() {
        StartEngine("app");
        entry = GameLaunch::MakeScene()->GetNode()->Add<Entry>();
        entry->SetEnabled(false);
    }
    void End() {
        if (!engine) return;
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        engine.reset();
    }
    void AskForUpdate() {
        ResUpdateManager::SetUpdateFlag(true);
        GetStore().Save();
    }
    Store& GetStore() { return engine->GetStore(); }

    template <class F>
    [[nodiscard]] bool Until(F holds) {
        return GoOnUntil(holds, [this] { engine->Frame(1 / 30.); });
    }
    static bool IsDialogShown() { return globalTipsNode::Instance()->GetNode()->IsActive(); }
    /// True when the program proper starts, false when the dialog comes instead.
    bool Start() {
        Begin();
        return GoOn();
    }
    bool GoOn() {
        EXPECT_TRUE(Until([&] { return entry->IsEnabled() || IsDialogShown(); }));
        return entry->IsEnabled();
    }

    /// The version file of the packs in use. Every pack must be as it lists them.
    static std::string GetSet(const TemporaryFolder& folder) {
        const std::string text = folder.Read("data/version_1.txt");
        auto version = VersionConfig::Parse(text);
        if (!version || version->mBundlesHashItemList.size() != 4) return "no set";
        for (auto& item : version->mBundlesHashItemList) {
            auto check = CheckFile(folder / ("data/AssetBundle/" + item.bundleName), item.hashCode);
            while (!check->IsDone()) std::this_thread::yield();
            if (!check->IsOk()) return item.bundleName + " is not of this set";
        }
        return IsListOf(folder / "data/AssetBundle/Android", *version) ? text : "the list is not of this set";
    }
    std::string GetSet() { return GetSet(folder); }
};

}  // namespace cr
