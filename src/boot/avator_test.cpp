#include "boot/avator.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/image.h"
#include "engine/picture.h"
#include "engine/testing.h"
#include "standin/kit.h"

namespace cr {
namespace {

/// Other players' heads, on a server that answers when it is told to.
class AvatorTest : public testing::Test {
protected:
    TemporaryFolder data;
    LogLines log;
    double now = 0;
    std::unique_ptr<Engine> engine;
    standin::Host host{standin::Host::eByHand};
    standin::Server server{host};
    uint16_t port = server.Listen();
    std::vector<std::string> asked;  ///< host's thread
    AvatorSetUtil* heads;

    AvatorTest() {
        server.OnHttp("/", [this](const standin::HttpAsk& ask) -> standin::HttpReply {
            asked.push_back(ask.path);
            if (ask.path == "/gone") return {404, "", {}};
            if (ask.path == "/text") return {200, "no picture", {}};
            if (ask.path == "/huge") return {200, std::string(6 << 20, 'x'), {}};
            if (ask.path == "/wide") return {200, Png(2049), {}};
            // The slash counts too: /one gives a picture 4 pixels wide and /second one of 7, so a
            // width tells which address a sprite came from.
            return {200, Png(ask.path.size()), {}};
        });
        Start();
    }
    ~AvatorTest() override {
        server.Stop();  // before what its handlers write
        End();
    }
    void Start() {
        WWWLoadAvator::sFromAnywhere = true;
        EngineConfig c;
        c.dataFolder = data.GetPath();
        // The engine reads this member as its real clock, so a test ages textures by setting it,
        // without waiting.
        c.clocks.real = [this] { return now; };
        engine = std::make_unique<Engine>(c);
        // End has released the instance of an earlier run, so the pointer must be fetched anew
        // after each start.
        heads = AvatorSetUtil::Instance();
    }
    void End() {
        // The singletons are released while the engine still exists, the reverse of the order in
        // Start.
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        engine.reset();
    }

    std::string Png(size_t width) {
        Picture p{static_cast<int>(width), 4};
        // Four rows of four bytes a pixel make 16 bytes for each column.
        p.pixels.assign(width * 16, 200);
        SavePng(p, data / "made.png");
        return data.Read("made.png");
    }
    std::string Url(const std::string& name) const { return fmt::format("http://127.0.0.1:{}/{}", port, name); }
    static Image* NewImage() { return Node::CreateRect("head", nullptr)->Add<Image>(); }
    /// The downloaded ones are as wide as their path is long.
    static int Width(Image* i) { return i->GetSprite() ? static_cast<int>(i->GetSprite()->size.x) : 0; }
    static bool IsWaiting(Image* i) { return i->GetSprite() == HeadFactory::GetSprite(-1); }
    template <class F>
    [[nodiscard]] bool Until(F holds) {
        return GoOnUntil(holds, [this] { engine->Frame(0.01); });
    }
    // True after a failed load as well, as it asks only whether loading has ended; what the image
    // shows must be checked separately.
    [[nodiscard]] bool Loaded(const std::string& url) {
        return Until([&] { return !heads->IsInLoading(url); });
    }
    size_t Asked() {
        size_t n = 0;
        // Runs on the host's thread, where the handler appends, so the vector is not read in the
        // middle of a change.
        host.Do([&] { n = asked.size(); });
        return n;
    }
};

TEST_F(AvatorTest, EachImageShowsTheHeadItWasGivenLast) {
    Image *a = NewImage(), *b = NewImage(), *again = NewImage(), *builtIn = NewImage(), *ended = NewImage();
    heads->SetImage(a, 3, "", false);
    EXPECT_EQ(a->GetSprite(), HeadFactory::GetSprite(3));
    EXPECT_EQ(a->GetSprite()->name.find("photoimg_4") == std::string::npos, false);
    // Five images wait for one address and share its download. With /second that makes the two
    // requests counted below.
    for (Image* i : {a, b, again, builtIn, ended}) heads->SetImage(i, 0, Url("one"), false);
    EXPECT_TRUE(IsWaiting(a));
    heads->SetImage(again, 0, Url("second"), false);
    heads->SetImage(builtIn, 5, "", false);
    // This image goes while its picture is on the way; the load must still end for the others.
    ended->GetNode()->Destroy();
    ASSERT_TRUE(Loaded(Url("one")) && Loaded(Url("second")));
    EXPECT_EQ(Width(a), 4);
    EXPECT_EQ(a->GetSprite(), b->GetSprite());
    EXPECT_EQ(Width(again), 7);
    EXPECT_EQ(builtIn->GetSprite(), HeadFactory::GetSprite(5)) << "not overwritten by its former address";
    EXPECT_EQ(Asked(), 2u);
    heads->SetImage(builtIn, 0, Url("one"), false);
    EXPECT_EQ(Width(builtIn), 4) << "known already";
    heads->SetImage(builtIn, 500, "", false);
    EXPECT_FALSE(builtIn->GetSprite()) << "the former player's head";
    EXPECT_NE(log.All().find("本地没有index:500的icon"), std::string::npos);
}

TEST_F(AvatorTest, WhatIsNoDecentPictureLeavesThePlaceholder) {
    // The first four reach the server and get a 404, plain text, 6 MiB of one letter and a picture
    // 2049 pixels wide. The other four are not usable web addresses.
    for (const std::string& url :
         {Url("gone"), Url("text"), Url("huge"), Url("wide"), std::string("file:///etc/passwd"),
          std::string("ftp://127.0.0.1/x"), std::string("nonsense \n"), std::string("http://")}) {
        Image* i = NewImage();
        // A saved copy is asked for here, so the missing file below shows that a failed load
        // leaves nothing on disk.
        heads->SetImage(i, 0, url, true);
        ASSERT_TRUE(Loaded(url)) << url;
        EXPECT_TRUE(IsWaiting(i)) << url;
        EXPECT_FALSE(std::filesystem::exists(GetHeadFolder().GetFile(url))) << url;
    }
}

TEST_F(AvatorTest, SavedHeadsNeedNoDownload) {
    const std::string url = Url("face");
    heads->SetImage(NewImage(), 0, url, false);
    // Joins the load that the line before began. Only this call asks for a saved copy, and that is
    // enough for the file to be written.
    heads->SetImage(NewImage(), 0, url, true);
    ASSERT_TRUE(Loaded(url));
    EXPECT_EQ(HashStrCreator::Hash("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    const std::string file = "avators/" + HashStrCreator::Hash(url);
    ASSERT_TRUE(std::filesystem::exists(data / file));
    End();
    Start();
    Image* i = NewImage();
    // No frame runs before the check: a saved head is in place when SetImage returns, and the
    // count of requests stays at 1.
    heads->SetImage(i, 0, url, false);
    EXPECT_EQ(Width(i), 5);
    EXPECT_EQ(Asked(), 1u);

    data.Write(file, "damaged");
    End();
    Start();
    i = NewImage();
    // The damaged file is removed and the address asked for again. As this call wants no saved
    // copy, no file is left at the end.
    heads->SetImage(i, 0, url, false);
    ASSERT_TRUE(Loaded(url));
    EXPECT_EQ(Width(i), 5);
    EXPECT_EQ(Asked(), 2u);
    EXPECT_FALSE(std::filesystem::exists(data / file));
}

TEST_F(AvatorTest, TheFolderKeepsWhatWasUsedLast) {
    const std::string big(20 << 20, 'x');
    const auto hour = std::chrono::hours(1);
    const auto time = std::filesystem::file_time_type::clock::now() - 10 * hour;
    for (int i = 0; i < 3; ++i) {
        // Before the third save, file 0 moves to hour 5 while file 1 stays at hour 1. Dropping the
        // oldest must then take 1, though 0 was saved first.
        if (i == 2) std::filesystem::last_write_time(GetHeadFolder().GetFile("0"), time + 5 * hour);
        GetHeadFolder().Save(std::to_string(i), big);
        if (i < 2) std::filesystem::last_write_time(GetHeadFolder().GetFile(std::to_string(i)), time + i * hour);
    }
    EXPECT_TRUE(std::filesystem::exists(GetHeadFolder().GetFile("0")));
    EXPECT_FALSE(std::filesystem::exists(GetHeadFolder().GetFile("1")));
    EXPECT_TRUE(std::filesystem::exists(GetHeadFolder().GetFile("2")));
}

TEST_F(AvatorTest, SixAtOnceAndTheNewestNext) {
    server.SpoilHttp("/1", {.kind = standin::Fault::eDelay, .seconds = 0.2});
    for (int i = 2; i <= 6; ++i)
        server.SpoilHttp("/" + std::to_string(i), {.kind = standin::Fault::eDelay, .seconds = 60});
    for (int i = 1; i <= 10; ++i) heads->LoadImg(Url(std::to_string(i)), false);
    ASSERT_TRUE(Until([&] { return Asked() == 6; }));
    // Ends the delay of /1 alone, as the others have 60 seconds. Its one free place serves the
    // waiting four in turn, so their order shows, and /7 comes last.
    host.Advance(0.2);
    ASSERT_TRUE(Loaded(Url("7")));
    host.Do([&] {
        // The first six may arrive in any order, so the comparison begins after them.
        EXPECT_EQ(std::vector(asked.begin() + 6, asked.end()), (std::vector<std::string>{"/10", "/9", "/8", "/7"}));
    });
}

TEST_F(AvatorTest, PicturesGoWhenNobodyShowsThem) {
    Image* i = NewImage();
    for (const char* name : {"a", "bb", "ccc"}) {
        heads->SetImage(i, 0, Url(name), false);
        ASSERT_TRUE(Loaded(Url(name)));
    }
    auto* holder = TextureHolder::Instance();
    now = 100;
    // Asking counts as use: bb is now dated 100, while a stays at 0.
    holder->GetTexture(Url("bb"));
    now = 150;
    // At 150, a was last used 150 seconds ago and goes. The image i has moved on to ccc, which
    // therefore stays despite its age.
    TextureGC::GC(100);
    EXPECT_FALSE(holder->GetTexture(Url("a")));
    EXPECT_TRUE(holder->GetTexture(Url("bb"))) << "asked for 50 seconds ago";
    EXPECT_TRUE(holder->GetTexture(Url("ccc"))) << "still shown";
    now = 200;
    // With bb and ccc still held, kMost more would make kMost + 2. The holder drops others to stay
    // at its limit, but not the one on show.
    for (size_t n = 0; n < TextureHolder::kMost; ++n)
        holder->RegistTexture(std::to_string(n), std::make_shared<Sprite>());
    EXPECT_EQ(holder->Count(), TextureHolder::kMost);
    EXPECT_TRUE(holder->GetTexture(Url("ccc")));
}

}  // namespace
}  // namespace cr
