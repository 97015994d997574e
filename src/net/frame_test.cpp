/*
 * Checks the frame header's bytes, the cutting of frames from a stream however it is split, the
 * limits on length, the sharing of bodies, and the building of web addresses. Cut drives a pack as
 * a socket's reader would, and a long run of random damage tests that bytes are neither invented
 * nor hoarded.
 */
#include "net/frame.h"

#include <gtest/gtest.h>

#include <random>

#include "net/net_settings.h"
#include "net/web_socket_client.h"

namespace cr {
namespace {

constexpr eMsgId kLogin = eMsgId::CMD_C2S_ROLE_LOGIN;

/// All frames that the pieces hold, as "session:body ".
std::string Cut(TcpConnectPack& pack, const std::vector<std::string>& pieces) {
    std::string found;
    // The piece is a copy, cleared after its first use; the calls that follow pass nothing and
    // drain what is left.
    for (std::string piece : pieces)
        for (bool hasData = true; hasData; piece.clear()) {
            const S2CMsgData d = pack.GetData(piece, hasData);
            if (hasData) found += fmt::format("{}:{} ", d.session, d.Bytes());
        }
    return found;
}

TEST(Frame, HasTheHeaderThatServersRead) {
    // The length byte 0x11 is 17, 12 for the header and 5 for the body. The explicit 12 keeps the
    // literal from ending at its first zero.
    EXPECT_EQ(FrameHeader::Pack(kLogin, "12345", 7), std::string("\x30\x01\0\0\0\x11\0\0\0\0\0\x07", 12) + "12345");
}

TEST(Frame, IsCutOutHoweverItArrives) {
    const std::string a = FrameHeader::Pack(kLogin, "abc", 1), b = FrameHeader::Pack(kLogin, "", 2),
                      c = FrameHeader::Pack(kLogin, "defgh", 3), all = a + b + c;
    // 15 + 12 + 17 bytes. The cut at 7 below falls inside the first header, and the one at 20
    // inside the second, which spans 15 to 26.
    EXPECT_EQ(all.size(), 44u);
    for (auto& pieces : std::vector<std::vector<std::string>>{
             {a, b, c}, {all}, {a + b, c}, {all.substr(0, 7), all.substr(7)}, {all.substr(0, 20), all.substr(20)}}) {
        TcpConnectPack pack;
        EXPECT_EQ(Cut(pack, pieces), "1:abc 2: 3:defgh ");
    }
    TcpConnectPack slow;
    std::string found;
    for (char one : all) found += Cut(slow, {std::string(1, one)});
    EXPECT_EQ(found, "1:abc 2: 3:defgh ");
}

TEST(Frame, OfAnImpossibleLengthBreaksTheLink) {
    for (auto [length, broken] : {std::pair(0u, true),
                                  {11u, true},
                                  {12u, false},
                                  {FrameHeader::kMostFrame, false},
                                  {FrameHeader::kMostFrame + 1, true},
                                  {0xffffffffu, true}}) {
        SCOPED_TRACE(length);
        std::string bytes = FrameHeader::Pack(kLogin, "", 1);
        // Overwrites the length, which lies big-endian in bytes 2 to 5.
        for (int i = 0; i < 4; ++i) bytes[2 + i] = static_cast<char>(length >> 8 * (3 - i));
        TcpConnectPack pack;
        // For kMostFrame only the header is there, so the pack waits for more without being
        // broken.
        Cut(pack, {bytes});
        EXPECT_EQ(pack.IsBroken(), broken);
        if (broken) {
            // A sound frame does not mend a broken pack.
            EXPECT_EQ(Cut(pack, {FrameHeader::Pack(kLogin, "", 1)}), "");
        }
    }
}

TEST(Frame, ReleaseReachesEveryCopy) {
    const S2CMsgData one = S2CMsgData::Make(kLogin, "body"), other = one;
    one.Release();
    EXPECT_EQ(other.Bytes(), "");
}

TEST(Frame, DamageNeitherCrashesNorGrows) {
    // A fixed seed makes each run repeat the same damage.
    std::mt19937 random(1);
    auto below = [&](size_t n) { return static_cast<size_t>(random() % n); };
    size_t cut = 0, sent = 0, broken = 0;
    TcpConnectPack pack;
    for (int round = 0; round < 100'000; ++round) {
        std::string bytes(below(64), 0);
        for (char& c : bytes) c = static_cast<char>(random());
        // About one round in eight stays pure noise; the others begin as a well-formed frame.
        if (below(8)) bytes = FrameHeader::Pack(static_cast<eMsgId>(random() % 0x7000), bytes, random());
        if (!below(16)) bytes[below(bytes.size() + 1)] ^= static_cast<char>(1 << below(8));  // may hit the end mark
        // A shortened frame makes the pack take the start of the next piece for its missing end,
        // so later lengths are read from the wrong place.
        if (!below(16)) bytes.resize(below(bytes.size() + 1));
        sent += bytes.size();
        for (bool hasData = true; hasData; bytes.clear()) {
            const S2CMsgData d = pack.GetData(bytes, hasData);
            if (!hasData) break;
            ASSERT_EQ(d.size, d.Bytes().size() + FrameHeader::kSize);
            cut += d.size;
        }
        // No more bytes may come out than went in.
        ASSERT_LE(cut, sent);
        if (pack.IsBroken()) {  // the link is rebuilt
            pack = {};
            // The new pack holds nothing, so the counts start again with it.
            sent = cut = 0;
            ++broken;
        }
        // After draining, what waits is less than one frame, and an accepted frame is at most
        // kMostFrame long.
        ASSERT_LE(sent - cut, FrameHeader::kMostFrame + 100);  // all that may be waiting
    }
    // Shows that the damage did reach the length check, or the run would prove little.
    EXPECT_GT(broken, 100u);
}

TEST(Address, HoldsNothingButHostAndPort) {
    EXPECT_EQ(WebUrl("10.0.0.7", 9001, "/logic"), "ws://10.0.0.7:9001/logic");
    EXPECT_EQ(WebUrl("lobby-1.example.com", 65535, "/game"), "ws://lobby-1.example.com:65535/game");
    // Each of these is empty or has a character that would end the host early, add a part to the
    // address or break the line.
    for (const char* host : {"", "a b", "a/b", "me@evil", "a:1", "a?x", "a#", "a\r\nX: 1"})
        EXPECT_EQ(WebUrl(host, 80, "/game"), "") << host;
    for (int port : {0, -1, 65536, 1 << 30}) EXPECT_EQ(WebUrl("a", port, "/game"), "") << port;
    for (const char* url : {"http://a/", "ws://", "ws://a:x/", "ws://a:1x/", "ws://a/\n"})
        EXPECT_FALSE(WebAddress::Parse(url)) << url;
    // Without a port in the address, wss means 443.
    EXPECT_EQ(WebAddress::Parse("wss://a")->port, 443);

    // The settings are shared by the whole process, so the flag is put back below.
    NetSettings::Get().mSecure = true;
    EXPECT_EQ(WebUrl("a", 80, "/game"), "wss://a:80/game");
    EXPECT_EQ(Schemed("http://a"), "https://a");
    // An address that is already secure stays as it is.
    EXPECT_EQ(Schemed("wss://a"), "wss://a");
    NetSettings::Get().mSecure = false;
    EXPECT_EQ(Schemed("http://a"), "http://a");
}

}  // namespace
}  // namespace cr
