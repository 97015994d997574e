/*
 * Runs the start-up, the back key and the debug log against a real Engine, with the calendar
 * clock, the device and the data folder in the test's hands. Begin builds the engine and End takes
 * it down, while the folder lives as long as the fixture, so a second Begin in one test acts as a
 * restart with the stored data kept. Start-up parts only note their names in heard, which turns
 * the order of steps into a list to compare. Work that is spread over frames moves on when a test
 * calls Frame.
 */
#include <gtest/gtest.h>
#include <chrono>
#include <csignal>
#include <set>

#include "core/android_back.h"
#include "core/audio_mgr.h"
#include "core/custom_debug_writer.h"
#include "core/event_listener.h"
#include "core/game_enter.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/msg_hide_view.h"
#include "core/shared_widgets.h"
#include "core/system_setting.h"
#include "core/ui_test.h"
#include "engine/input.h"
#include "engine/platform.h"
#include "engine/store.h"
#include "engine/test_server.h"

namespace cr {
namespace {

// Milliseconds since 1970 for a wall time in UTC+8. The fields are first read as if they were UTC,
// then eight hours go off: 14:07:33 becomes 06:07:33 UTC. The log tests expect 14:07:33 back in
// the written lines.
int64_t At(int year, unsigned month, unsigned day, int hour, int minute, int second) {
    using namespace std::chrono;
    auto t = sys_days(std::chrono::year(year) / month / day) + hours(hour) + minutes(minute) + seconds(second);
    return duration_cast<milliseconds>(t.time_since_epoch()).count() - 8 * 3600000;  // given in UTC+8
}

struct PlainPhone : IDevice {
    int processors = 8;
    std::string GetId() override { return "id"; }
    std::string GetModel() override { return "phone"; }
    std::string GetSystem() override { return "system"; }
    std::string GetCountry() override { return "IN"; }
    std::string GetLanguage() override { return "hi"; }
    int GetProcessorCount() override { return processors; }
    std::string GetClipboard() override { return ""; }
    void SetClipboard(const std::string&) override {}
    void OpenAddress(const std::string&) override {}
    void Vibrate(int) override {}
    void GetPushToken(Delegate<void(std::string)>) override {}
};

struct Start : testing::Test {
    TemporaryFolder folder;
    LogLines lines;
    int64_t utc = At(2024, 3, 5, 14, 7, 33);
    PlainPhone phone;
    std::unique_ptr<Engine> engine;
    std::vector<std::string> heard;

    Start() {
        // A fixture is made anew for every test, but the widgets are registered once in the
        // process; the static takes care of that.
        static const bool kOnce = (RegisterCoreWidgets(), true);
        (void)kOnce;
        Platform::Set({.device = &phone});
        Begin();
    }
    // Ends the former engine first, so a test may call it again with another screen size.
    void Begin(int width = 1280, int height = 720) {
        End();
        EngineConfig c;
        c.width = width;
        c.height = height;
        c.dataFolder = folder.GetPath();
        // Reads the field at each call, so that a test moves the clock by assigning utc.
        c.clocks.utcMillis = [this] { return utc; };
        engine = std::make_unique<Engine>(c);
    }
    // Views and singletons go while the engine still exists; it is let go last. A second call
    // finds no engine and returns, which Begin and the destructor rely on.
    void End() {
        if (!engine) return;
        UIManager::Instance()->CloseAll(true);
        CustomDebugWriter::StaticRelease();
        SystemSetting::StaticRelease();
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        engine.reset();
    }
    ~Start() override {
        End();
        // The platform holds a pointer to phone, a member that dies right after this body.
        Platform::Set({});
    }
    void Frame() { engine->Frame(1 / 30.0); }
    // Keeps the bare pointer until the part runs, so pass literals.
    Action Say(const char* what) {
        return [this, what] { heard.push_back(what); };
    }
    // Filled by position: the names have to stand in the order of StartParts' fields, or heard
    // would tell of the wrong part.
    StartParts Parts() {
        return {Say("packs"),    Say("choice"), Say("phone"), Say("attribution"), Say("push"),
                Say("feedback"), Say("video"),  Say("cards"), Say("login")};
    }
    // Press and release fall into separate frames, so one call costs two frames of 1/30 second.
    void Back() {
        engine->GetInput().KeyDown(eKeyBack);
        Frame();
        engine->GetInput().KeyUp(eKeyBack);
        Frame();
    }
};

using Words = std::vector<std::string>;
// The parts that run together in one go. Packs, cards and login are left out, since they have
// moments of their own.
const Words kServices{"choice", "phone", "attribution", "push", "feedback", "video"};

// Frame 1 clears the launch scene, makes the UI root and runs the services; frame 2 brings the
// language, the music and MsgHideView; frame 3 runs the cards and frame 4 the login.
TEST_F(Start, StepsRunOneAFrame) {
    Node::Create("launch scene");
    GameEnter::LaunchMainLogic(GameEnter::eInternetTest, PublishType::MobileLocal, Parts());
    // Launching only arranges the start; the instance comes with the next frame.
    EXPECT_FALSE(GameEnter::Instance());
    Frame();
    EXPECT_EQ(GameEnter::Instance()->mNetConnectType, GameEnter::eInternetTest);
    EXPECT_FALSE(Node::FindInScene("launch scene"));
    EXPECT_TRUE(Node::FindInScene("UGUI/Root"));
    EXPECT_EQ(heard, kServices);
    EXPECT_FALSE(Node::FindInScene("UGUI/Root/MsgHideView"));
    Frame();
    EXPECT_TRUE(Node::FindInScene("UGUI/Root/MsgHideView"));
    EXPECT_EQ(Localization::GetStr("SHARED_9"), "हाँ");  // the phone speaks Hindi
    auto* music = AudioMgr::Instance()->GetNode()->Find<AudioSource>("global_backgroundsound");
    EXPECT_EQ(music->clip, "audio/music");
    EXPECT_TRUE(music->loop);
    EXPECT_EQ(heard, kServices);
    Frame();
    EXPECT_EQ(heard.back(), "cards");
    Frame();
    EXPECT_EQ(heard.back(), "login");

    // What the start made comes back after a log-out; the steps do not.
    heard.clear();
    // The services run again inside this call, without a frame. The five frames after it show that
    // neither cards nor login follow.
    GameEnter::ReleaseServices();
    EXPECT_EQ(heard, kServices);
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_EQ(heard, kServices);
}

// With asset bundles the start stops after "packs" until the message says that the resources are
// there. The services then run within Tell, and a repeated message does not run them twice.
TEST_F(Start, WaitsForThePacks) {
    GameEnter::LaunchMainLogic(GameEnter::eInternet, PublishType::MobileAssetBundle, Parts());
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_EQ(heard, Words{"packs"});
    heard.clear();
    Tell(eMsg::eUpdateResAndLoadRes);
    EXPECT_EQ(heard, kServices);
    Tell(eMsg::eUpdateResAndLoadRes);
    EXPECT_EQ(heard, kServices);
}

TEST_F(Start, ChoosesWhatTheDeviceCanShow) {
    struct Case {
        int processors;
        Vec2 screen, drawn;
        bool anti;
    };
    // A height above 1080 is drawn at 1080, as 2560x1440 becomes 1920x1080; one of 1080 stays.
    // Smooth edges start at eight processors: seven are too few.
    const Case cases[] = {{8, {2560, 1440}, {1920, 1080}, true},
                          {4, {2532, 1170}, {2336, 1080}, false},
                          {7, {2400, 1080}, {2400, 1080}, false}};
    for (auto& c : cases) {
        Begin(static_cast<int>(c.screen.x), static_cast<int>(c.screen.y));
        // The folder is shared by all rounds, so without this the choice of the round before would
        // still hold.
        engine->GetStore().DeleteAll();
        phone.processors = c.processors;
        lines.Clear();
        GameEnter::LaunchMainLogic(GameEnter::eInternet, PublishType::Editor, {});
        Frame();
        EXPECT_EQ(engine->GetScreenSize(), c.drawn);
        EXPECT_EQ(SystemSetting::Instance()->Anti(), c.anti);
        EXPECT_NE(lines.All().find(c.anti ? "抗锯齿默认设置:True" : "抗锯齿默认设置:False"), std::string::npos);
    }
    // From then on the setting holds.
    phone.processors = 16;
    // The store is not emptied this time. The last round stored "off" for seven processors, and
    // even sixteen do not change it; no line about a default is logged either.
    Begin();
    lines.Clear();
    GameEnter::LaunchMainLogic(GameEnter::eInternet, PublishType::Editor, {});
    Frame();
    EXPECT_FALSE(SystemSetting::Instance()->Anti());
    EXPECT_EQ(lines.All().find("抗锯齿"), std::string::npos);
}

// Returning true takes the key, and nobody further down is asked. If all refuse, the question
// whether to quit comes up.
TEST_F(Start, TheBackKeyAsksTheNewestFirst) {
    struct Table : IMsg {
        bool takes = true, leaves = false;
        int asked = 0;
        bool HandleMsg(int, eMsg id, const Extra&) override {
            asked += id == eMsg::eAndroidBack;
            // Leaves the list while the list is being asked; the older entry must still get its
            // turn.
            if (leaves) AndroidBackInvoke::Unregist(this);
            return takes;
        }
    } below, table;
    auto question = [] { return Node::FindInScene("messagebox_model(Clone)"); };
    GameEnter::LaunchMainLogic(GameEnter::eInternet, PublishType::Editor, {});
    Frame();
    Frame();
    AndroidBackInvoke::Regist(&below);
    AndroidBackInvoke::Regist(&table);
    // Registered twice on purpose: one press must still ask it once.
    AndroidBackInvoke::Regist(&table);
    Back();
    EXPECT_EQ(table.asked, 1);
    EXPECT_EQ(below.asked, 0);
    table.takes = below.takes = false;
    table.leaves = true;
    Back();
    EXPECT_EQ(below.asked, 1);
    ASSERT_TRUE(question());
    // Both tables are off the list now, so the next press goes straight to the question.
    AndroidBackInvoke::Unregist(&below);

    // It works after a log-out too, and quits.
    GameEnter::ReleaseServices();
    // The old box has to go, or finding one below would prove nothing.
    question()->Destroy();
    Back();
    EXPECT_EQ(table.asked, 2);
    ASSERT_TRUE(question());
    question()->Get<AndroidBackMessageBox>()->OkBtn_tr->Get<EventListener>()->onClick(*std::make_unique<PointerEvent>(),
                                                                                      nullptr);
    EXPECT_TRUE(engine->IsQuitting());
}

// A press right after Arrives does not reach the page. Ten more frames, a third of a second, are
// enough for it to count.
TEST_F(Start, TheBackKeyIsNotForWhatHasJustComeUp) {
    struct Page : Component, IMsg {
        int asked = 0;
        // The count is never zero here, so the page takes each press that reaches it.
        bool HandleMsg(int, eMsg, const Extra&) override { return ++asked; }
    };
    GameEnter::LaunchMainLogic(GameEnter::eInternet, PublishType::Editor, {});
    Frame();
    auto* page = Node::Create("page")->Add<Page>();
    AndroidBackInvoke::Regist(page);
    engine->GetInput().Arrives(page->GetNode());
    Back();
    EXPECT_EQ(page->asked, 0);
    for (int i = 0; i < 10; ++i) Frame();
    Back();
    EXPECT_EQ(page->asked, 1);
}

// --- Logs

struct Logs : Start {
    // Initialised after the base's constructor, so the engine already exists when the writer is
    // made.
    CustomDebugWriter* writer = CustomDebugWriter::Instance();
    // The role is 000 until SetRoleId names another; the day comes from the fixture's clock.
    const std::string file = "Log/log_000_20240305.txt";
    void Log(std::string_view text, eLogLevel level = eLogLevel::eLog) { writer->LogCallBack(text, "stack", level); }
    bool Has(const std::string& name) { return std::filesystem::exists(folder / name); }
};

// Thirty plain lines stay in memory and the 31st writes them all. An error does not wait: it
// writes at once, along with the exception and the warning held before it.
TEST_F(Logs, LinesAreWrittenInBatches) {
    Log("first");
    for (int i = 0; i < 29; ++i) Log("more");
    EXPECT_FALSE(Has(file));
    Log("last");
    std::string text = folder.Read(file);
    EXPECT_TRUE(text.starts_with("[24/03/05  14:07:33]\tLog:first\n\n["));
    EXPECT_TRUE(text.ends_with("last\n\n"));

    // Of this name only "12-ab" reaches the file name; dots, slash and underscore are dropped.
    writer->SetRoleId("../12-ab_");
    Log("an exception", eLogLevel::eException);
    Log("a warning", eLogLevel::eWarning);
    EXPECT_FALSE(Has("Log/log_12-ab_20240305.txt"));
    Log("an error", eLogLevel::eError);
    EXPECT_NE(folder.Read("Log/log_12-ab_20240305.txt").find("Warning:a warning\nstack"), std::string::npos);

    // After ten quiet minutes, and on the next day.
    utc = At(2024, 3, 6, 0, 0, 1);
    // A single plain line is written here, though 31 were needed above, and it opens the new day's
    // file.
    Log("night");
    EXPECT_TRUE(Has("Log/log_12-ab_20240306.txt"));
}

TEST_F(Logs, AFullDiskCostsNoEndlessMemoryOrWarnings) {
    std::filesystem::remove_all(folder / "Log");
    // A plain file where the folder should be makes every write fail.
    folder.Write("Log", "in the way");
    for (int i = 0; i < 5000; ++i) Log(std::to_string(i), eLogLevel::eError);
    // The first and the last find agree, so there is no second warning among 5000 failures.
    EXPECT_EQ(lines.All().find("cannot be written"), lines.All().rfind("cannot be written"));
    std::filesystem::remove(folder / "Log");
    std::filesystem::create_directory(folder / "Log");
    utc += 60000;
    Log("free again", eLogLevel::eError);
    std::string text = folder.Read(file);
    // Of the lines held back the oldest were dropped: 2000 is gone, 4999 is still there.
    EXPECT_EQ(text.find("Error:2000\n"), std::string::npos);
    EXPECT_NE(text.find("Error:4999\n"), std::string::npos);
}

// The value goes and the key stays, with or without quotes. An empty value must not swallow the
// next field, and a mere mention without ":" or "=" is left alone.
TEST_F(Logs, SecretsAreStruckOut) {
    const std::pair<const char*, const char*> cases[] = {
        {"token=abc123&x=1", "token=***&x=1"},
        {R"({"Password": "p w", "id": 4})", R"({"Password": "***", "id": 4})"},
        {"Authorization: Bearer xyz.1", "Authorization: *** ***"},
        {R"({"token": "", "id": 5})", R"("id": 5})"},
        {"sessionID:42, fine", "sessionID:***, fine"},
        {"the token was refused", "the token was refused"},
    };
    for (auto& [text, written] : cases) Log(text, eLogLevel::eError);
    std::string all = folder.Read(file);
    for (auto& [text, written] : cases) EXPECT_NE(all.find(written), std::string::npos) << text << "\n" << all;
}

// 61 lines are logged and the crash file holds the last 60, so "step 0." falls out. The full stop
// keeps "step 1." from matching "step 10.".
TEST_F(Logs, WhoDiesSaysWhere) {
    for (int i = 0; i < 60; ++i) Log(fmt::format("step {}.", i));
    Log("the last step");
    // Dies in a child process; this one lives on and reads the file that the child left.
    EXPECT_DEATH(raise(SIGSEGV), "");
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
    const std::string text = folder.Read("Log/crash");
    EXPECT_NE(text.find("died of signal 11"), std::string::npos);
    EXPECT_NE(text.find("core_test("), std::string::npos);
    EXPECT_NE(text.find("Log:the last step"), std::string::npos);
    EXPECT_NE(text.find("Log:step 1."), std::string::npos) << "also what is in the day's file";
    EXPECT_EQ(text.find("Log:step 0."), std::string::npos) << "60 lines, however long the day was";

    // The next start sends it in, once.
    TestServer server(
        std::map<std::string, std::string>{{"/api/upload", "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"}});
    ASSERT_TRUE(Has("Log/crash"));
    // The crash file waits until an address is known, and goes once it has been sent.
    writer->SetServer(server.url);
    EXPECT_TRUE(GoOnUntil([&] { return !Has("Log/crash"); }, [this] { Frame(); }));
    EXPECT_NE(server.GetRequest().find("died of signal 11"), std::string::npos);
#endif
}

// Seen from 1 March 2024, five days back (25 February, it is a leap year) stays and six days back
// goes. Names without a role and a real date in the expected places are not touched.
TEST_F(Logs, OldDaysGo) {
    utc = At(2024, 3, 1, 9, 0, 0);
    for (const char* name : {"log_000_20240229", "log_7_20240225", "log_7_20240224", "log_7_20231231",
                             "log_a_b_20230101", "notes", "log_7_99999999", "log_7_2023x"})
        folder.Write(std::string("Log/") + name + ".txt", "x");
    writer->DelatePreLogFile();
    std::set<std::string> left;
    for (auto& f : std::filesystem::directory_iterator(folder / "Log")) left.insert(f.path().stem());
    EXPECT_EQ(left, (std::set<std::string>{"log_000_20240229", "log_7_20240225", "log_a_b_20230101", "notes",
                                           "log_7_99999999", "log_7_2023x"}));
}

TEST_F(Logs, AnExceptionSendsTheLatestLinesInOnce) {
    TestServer server(
        std::map<std::string, std::string>{{"/api/upload", "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"}});
    // Runs frames until the server's request contains the text, then returns that request.
    auto wait = [&](const char* text) {
        EXPECT_TRUE(
            GoOnUntil([&] { return server.GetRequest().find(text) != std::string::npos; }, [this] { Frame(); }));
        return server.GetRequest();
    };
    Log("nowhere to go", eLogLevel::eException);
    writer->SetServer(server.url);
    Log("java.net.ConnectException: refused");
    Log("older");
    // Logged on another thread, while the sending is awaited with frames on this one.
    std::thread([&] { Log("newer", eLogLevel::eException); }).join();
    std::string sent = wait("newer");
    EXPECT_NE(sent.find("filename=\"20240305140733__000.txt\""), std::string::npos);
    // The newest line comes first in what is sent.
    EXPECT_LT(sent.find("newer"), sent.find("older"));
    Log("again", eLogLevel::eException);

    // A day's file, when the server asks.
    writer->UploadLogFile("7", "20240305");
    sent = wait("log_000_20240305.txt");
    EXPECT_NE(sent.find("again"), std::string::npos);
    EXPECT_NE(lines.All().find("没有log文件：log_7_20240305.txt"), std::string::npos);
}

}  // namespace
}  // namespace cr
