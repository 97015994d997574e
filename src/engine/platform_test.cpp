/*
 * Tests the queue and the desktop's answers, then the sound, each with a whole Engine on a
 * temporary folder. What is posted waits for engine.Frame, so the tests turn frames and then look
 * at what was logged or is playing. Two of the sound tests turn frames until SDL_mixer plays as
 * much as expected, so a clip that never starts shows as a test that never ends.
 */
#include "engine/platform.h"

#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/engine.h"
#include "engine/sound.h"
#include "engine/testing.h"

namespace cr {
namespace {

TEST(Platform, AnswersOnTheGameThreadAfterTheCall) {
    EngineConfig c;
    TemporaryFolder folder;
    c.dataFolder = folder.GetPath();
    std::string id, seen[2];
    /// What the servers and other players may get to see.
    auto getSeen = [](Engine& engine) {
        std::string all;
        Platform& p = Platform::Get();
        p.device->GetPushToken([&](std::string token) { all += token; });
        for (ISocial* s : {p.facebook, p.google, p.apple})
            s->LogIn([&](SocialAccount a) { all += " " + a.userId + a.pictureUrl; });
        // Delivers the answers while the string they write to still exists.
        engine.Frame(0);
        return all;
    };
    {
        Engine engine(c);
        Platform& p = Platform::Get();
        id = p.device->GetId();
        std::string log;
        p.google->Init([&](bool ok) { log += ok ? "ready" : "failed"; });
        // From another thread, but joined, so that its action surely stands behind the answer of
        // Init.
        std::thread([&] {
            RunOnGameThread([&] {
                log += "|first";
                RunOnGameThread([&] { log += "|next"; });
            });
        }).join();
        EXPECT_EQ(log, "");
        engine.Frame(0);
        EXPECT_EQ(log, "ready|first|next");
        seen[0] = getSeen(engine);
        // Must be dropped with the engine: were it to run in the next one's frame, it would write
        // to a log that is gone.
        RunOnGameThread([&] { log += "|late"; });
    }
    Engine again(c);
    again.Frame(0);
    EXPECT_EQ(Platform::Get().device->GetId(), id) << "the device stays the same";
    seen[1] = getSeen(again);
    EXPECT_EQ(seen[0], seen[1]);
    // One space for each login: all three answered, so the search below does not pass for want of
    // text.
    EXPECT_EQ(std::count(seen[0].begin(), seen[0].end(), ' '), 3);
    EXPECT_EQ(seen[0].find(id), std::string::npos) << "it is all that a guest needs to log in";

    struct Video : IRewardedVideo {
        void Init(const std::string&, Delegate<void(const News&)>) override {}
        bool IsReady() override { return true; }
        void Load(const std::string&) override {}
        void Show() override {}
    } video;
    Platform mine;
    mine.video = &video;
    Platform::Set(mine);
    EXPECT_EQ(Platform::Get().video, &video);
    EXPECT_TRUE(Platform::Get().device);
    // Later tests must not meet a pointer to the local video.
    Platform::Set({});
}

// A WAV file of one channel with 16 bits at 44100 a second: Wave(44100) lasts a second and has
// 88200 bytes of samples behind a header of 44. The numbers are copied as they lie in memory,
// which fits the format where the low byte comes first.
std::string Wave(int samples, int16_t level = 0) {
    std::string data;
    for (int i = 0; i < samples; ++i) data.append(reinterpret_cast<char*>(&level), 2);
    auto word = [](uint32_t v, int bytes) { return std::string(reinterpret_cast<char*>(&v), bytes); };
    return "RIFF" + word(36 + samples * 2, 4) + "WAVEfmt " + word(16, 4) + word(1, 2) + word(1, 2) + word(44100, 4) +
           word(88200, 4) + word(2, 2) + word(16, 2) + "data" + word(samples * 2, 4) + data;
}

TEST(Sound, AClipStartsOnceAFrame) {
    TemporaryFolder folder;
    for (const char* name : {"chips", "click"})
        folder.Write(fmt::format("assets/audio/{}.wav", name), Wave(44100 * 60));
    EngineConfig c;
    c.assetFolder = folder / "assets";
    c.sound = true;
    Engine engine(c);
    Sound& s = engine.GetSound();
    Node *source = Node::Create("source"), *other = Node::Create("other");
    // Of these only the first may start: same clip, same frame, same node. Another clip or another
    // node counts apart, which makes three.
    for (const char* name : {"1", "2", "3"}) s.Play(name, "audio/chips", false, 1, source);
    s.Play("click", "audio/click", false, 1, source);
    s.Play("other", "audio/chips", false, 1, other);  // may be stopped by itself
    while (Mix_Playing(-1) < 3) engine.Frame(0.1);
    EXPECT_TRUE(s.IsPlaying("1") && s.IsPlaying("click") && s.IsPlaying("other"));
    EXPECT_FALSE(s.IsPlaying("2") || s.IsPlaying("3"));
    engine.Frame(0.1);
    // One of the two joins the three that still play; the clips last a minute so that none ends
    // meanwhile.
    for (const char* name : {"2", "3"}) s.Play(name, "audio/chips", false, 1, source);
    EXPECT_EQ(Mix_Playing(-1), 4) << "once more in a later frame";
}

TEST(Sound, ManyAtOnceAreTurnedDownAndOneIsNot) {
    TemporaryFolder folder;
    folder.Write("assets/audio/loud.wav", Wave(44100, 16000));
    EngineConfig c;
    c.assetFolder = folder / "assets";
    c.sound = true;
    Engine engine(c);
    Sound& s = engine.GetSound();
    // What the device's thread hears at the end, twice over: its first samples may be from before.
    static std::atomic<int> sHeard;
    auto hear = [&](int decoded) {
        while (Mix_Playing(-1) < decoded || !Mix_PlayingMusic()) engine.Frame(0.1);
        for (int i = 0; i < 2; ++i) {
            // Zero stands for nothing heard yet, and silence reads the same, so this waits for a
            // sample that is not zero.
            sHeard = 0;
            while (!sHeard) std::this_thread::yield();
        }
        return sHeard.load();
    };
    Mix_SetPostMix([](void*, Uint8* bytes, int) { sHeard = *reinterpret_cast<int16_t*>(bytes); }, nullptr);
    s.Play("1", "audio/loud", true);
    EXPECT_NEAR(hear(0), 16000, 16);
    // Three at full strength would come to 48000, beyond what 16 bits hold. The first plays as
    // music, so only these two count as channels.
    s.Play("2", "audio/loud", true);
    s.Play("3", "audio/loud", true);
    EXPECT_NEAR(hear(2), 32000, 16) << "not cut off at 32767";
}

TEST(Sound, NamedPlayersEndWithTheirOwnerAndWhenToldTo) {
    TemporaryFolder folder;
    folder.Write("assets/audio/loop.wav", Wave(44100));
    folder.Write("assets/audio/bad.wav", "RIFF");
    for (bool on : {true, false}) {
        EngineConfig c;
        c.assetFolder = folder / "assets";
        c.sound = on;
        Engine engine(c);
        Sound& s = engine.GetSound();
        Node* owner = Node::Create("owner");
        s.Play("a", "audio/loop", true, 1, owner);
        s.Play("b", "audio/loop", true);
        engine.Frame(0.1);
        EXPECT_TRUE(s.IsPlaying("a") && s.IsPlaying("b"));
        s.Pause("b", true);
        EXPECT_FALSE(s.IsPlaying("b"));
        s.Pause("b", false);
        owner->Destroy();
        engine.Frame(0.1);
        EXPECT_FALSE(s.IsPlaying("a"));
        EXPECT_TRUE(s.IsPlaying("b"));
        s.Stop("b");
        EXPECT_FALSE(s.IsPlaying("b"));

        LogLines log;
        s.Play("c", "audio/bad", false);
        s.PlayOnce("audio/none");
        s.PlayOnce("audio/none");
        while (s.IsPlaying("c")) engine.Frame(0.1);
        // With sound, one line for the bad clip and one for the missing, though that was asked for
        // twice; without, none.
        EXPECT_EQ(log.Count(), on ? 2u : 0u) << log.All();
    }
}

}  // namespace
}  // namespace cr
