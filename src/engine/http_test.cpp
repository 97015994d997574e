/*
 * Runs HTTP calls against test servers that hold a fixed answer for each path. The fixture owns
 * one client and makes a call blocking by running its frames until the request is done, so a test
 * can read status, headers, body and error straight after. The tests cover plain exchanges, calls
 * dropped while they run, calls that must fail with a telling error, the choice between a proxy
 * and a direct way, and addresses refused when just public ones are allowed. Proxy variables are
 * unset again after use, because the environment belongs to the whole process.
 */
#include "engine/http.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/slow_look_up.h"
#include "engine/test_server.h"
#include "engine/testing.h"
#include "engine/this_machine.h"

namespace cr {
namespace {

using testing::HasSubstr;

// Extra headers must bring their own line end, because the blank line that closes the head follows
// directly: "AppCode: 7\r\n" gives one header line and then the empty one.
std::string Answer(const std::string& status, const std::string& body, const std::string& headers = "") {
    return fmt::format("HTTP/1.1 {}\r\nContent-Length: {}\r\nConnection: close\r\n{}\r\n{}", status, body.size(),
                       headers, body);
}

class HttpTest : public testing::Test {
protected:
    // Spins without sleeping until the call is done, so a call without an answer holds the test
    // until its timeout, 30 seconds by default.
    std::shared_ptr<HttpRequest> Do(HttpCall call) {
        auto r = http.Send(std::move(call));
        while (!r->IsDone()) http.Frame();
        return r;
    }
    Http http;
    TemporaryFolder folder;
};

TEST_F(HttpTest, SendsAndReceives) {
    std::string large(3 << 20, 'x');
    TestServer server({{"/ok", Answer("200 OK", "hello", "AppCode: 7\r\n")},
                       {"/there", Answer("302 Found", "", "Location: /ok\r\nAppCode: 9\r\n")},
                       {"/none", Answer("404 Not Found", "no such")},
                       {"/large", Answer("200 OK", large)}});
    HttpCall post;
    post.url = server.url + "/ok";
    post.method = "POST";
    post.headers = {{"cmd", "12"}, {"sessionID", ""}};
    // The explicit length of 3 keeps the zero byte and the b behind it; without it the string
    // would end after the a.
    post.body = std::string("a\0b", 3);
    auto r = Do(post);
    EXPECT_TRUE(r->IsOk()) << r->GetError();
    EXPECT_EQ(r->GetBody(), "hello");
    EXPECT_EQ(r->GetHeader("appcode"), "7");
    EXPECT_THAT(server.GetRequest(), HasSubstr("cmd: 12\r\nsessionID:\r\n"));
    EXPECT_TRUE(server.GetRequest().ends_with(post.body));

    HttpCall form;
    form.url = server.url + "/ok";
    form.form = {{"file", "log.txt", "text/plain", "line"}};
    EXPECT_TRUE(Do(form)->IsOk());
    // The method was left at its default, GET, so the form itself has to turn the call into a
    // POST.
    EXPECT_THAT(server.GetRequest(), HasSubstr("POST /ok"));
    EXPECT_THAT(server.GetRequest(),
                HasSubstr("name=\"file\"; filename=\"log.txt\"\r\nContent-Type: text/plain\r\n\r\nline"));

    r = Do({server.url + "/there"});
    EXPECT_TRUE(r->IsOk());
    EXPECT_EQ(r->GetHeader("AppCode"), "7") << "the last answer's";

    HttpCall file;
    file.url = server.url + "/large";
    file.toFile = folder / "pack";
    r = Do(file);
    EXPECT_TRUE(r->IsOk()) << r->GetError();
    EXPECT_EQ(folder.Read("pack"), large);

    file.url = server.url + "/none";
    r = Do(file);
    EXPECT_FALSE(r->IsOk());
    EXPECT_EQ(r->GetStatus(), 404);
    EXPECT_EQ(r->GetBody(), "no such");
    EXPECT_EQ(folder.Read("pack"), large) << "a refusal replaces no file";
}

TEST_F(HttpTest, AnAbandonedCallDoesNotWaitForItsLookUp) {
    auto r = http.Send({"http://slow.test/"});
    http.Frame();
    // Makes sure that the look-up has begun before the last pointer goes. Dropped earlier, the
    // call might have nothing to wait for, and the test would prove nothing.
    SlowLookUp::WaitForBegin();
    r = nullptr;
    EXPECT_TRUE(SlowLookUp::End());
}

TEST_F(HttpTest, RefusesWhatItShould) {
    std::string secret = "file://" + (folder / "secret");
    folder.Write("secret", "secret");
    // The redirect of /round leads to itself, /cut promises 900 bytes and delivers 4, and /large
    // has 5000 where the cases allow 4000. No answer is listed for /silent, which is used for the
    // timeouts.
    TestServer server({{"/away", Answer("302 Found", "", "Location: " + secret + "\r\n")},
                       {"/round", Answer("302 Found", "", "Location: /round\r\n")},
                       {"/cut", "HTTP/1.1 200 OK\r\nContent-Length: 900\r\n\r\nhalf"},
                       {"/large", Answer("200 OK", std::string(5000, 'x'))}});
    struct Case {
        std::string url;
        const char* error;
    };
    const Case kCases[] = {{secret, "file"},
                           {server.url + "/away", "file"},
                           {server.url + "/round", "redirects"},
                           {server.url + "/cut", "bytes remaining"},
                           {server.url + "/large", "larger than 4000 bytes"},
                           {server.url + "/silent", "timed out"},
                           {"http://127.0.0.1:1/", "connect"},
                           {"", "URL"}};
    for (auto& c : kCases) {
        HttpCall call;
        call.url = c.url;
        call.toFile = folder / "out";
        call.mostBytes = 4000;
        if (c.url.ends_with("/silent")) call.timeout = 0.2f;
        auto r = Do(call);
        EXPECT_FALSE(r->IsOk()) << c.url;
        EXPECT_THAT(r->GetError(), HasSubstr(c.error)) << c.url;
        EXPECT_FALSE(std::filesystem::exists(folder / "out"));
        EXPECT_FALSE(std::filesystem::exists(folder / "out.part")) << c.url;
    }
    HttpCall split;
    split.url = server.url + "/large";
    // Sent as it is, this value would add a second header, admin. The path itself answers with 200
    // and stays below the default size limit, so the error has to come from the header.
    split.headers = {{"name", "x\r\nadmin: 1"}};
    EXPECT_THAT(Do(split)->GetError(), HasSubstr("line break"));

    auto left = http.Send({server.url + "/silent"});
    http.Frame();
    left.reset();  // abandoned on its way
    // One more frame must cope with a call that nobody holds any longer.
    http.Frame();
}

TEST_F(HttpTest, ThisMachineIsReachedWithoutAProxy) {
    TestServer server({{"/ok", Answer("200 OK", "direct")}}), proxy({{"//far.example/ok", Answer("200 OK", "proxy")}});
    const std::string port = server.url.substr(server.url.rfind(':'));
    auto get = [&](const std::string& host) { return Do({.url = "http://" + host + "/ok", .timeout = 10})->GetBody(); };
    for (const char* name : {"http_proxy", "all_proxy"}) {
        setenv(name, proxy.url.c_str(), 1);
        EXPECT_EQ(get("far.example"), "proxy") << name;
        for (const char* host : {"127.0.0.1", "localhost"}) EXPECT_EQ(get(host + port), "direct") << name << host;
        // Nothing has to answer at port 1. What counts is that the proxy is not asked, so its last
        // request stays the one for far.example.
        for (const char* host : {"127.1.2.3:1", "[::1]:1"}) get(host);
        EXPECT_THAT(proxy.GetRequest(), HasSubstr("far.example")) << "the last that it heard of";
        for (const char* own : {"other.example,0.0.0.0", "*"}) {  // the system's exceptions still count
            setenv("no_proxy", own, 1);
            EXPECT_EQ(get("0.0.0.0" + port), "direct") << own;
            unsetenv("no_proxy");
        }
        // Left set, http_proxy would still be in force while all_proxy is tried.
        unsetenv(name);
    }
}

TEST(ThisMachine, IsNoOtherThatLooksLikeIt) {
    for (std::string host : {"127.0.0.1:18090", "127.8.0.1", "LocalHost:1/x", "[::1]:80"})
        EXPECT_TRUE(IsThisMachine("http://" + host)) << host;
    // The host is what counts: text before an @ is user information, and a slash or # ends the
    // host, so example.com#@localhost leads to example.com.
    for (std::string host : {"", "10.0.0.1:80", "127.0.0.1.example.com", "localhost.example.com:80",
                             "127.0.0.1:80@example.com", "example.com/127.0.0.1", "example.com#@localhost", "[::2]"})
        EXPECT_FALSE(IsThisMachine("http://" + host)) << host;
}

TEST_F(HttpTest, StrangersAddressesLeadNowhereInside) {
    TestServer server({{"/head", Answer("200 OK", "x")}});
    const std::string port = server.url.substr(server.url.rfind(':'));
    for (std::string host : {"127.0.0.1", "localhost", "2130706433", "0.0.0.0", "[::1]", "[::ffff:127.0.0.1]"}) {
        HttpCall call;
        call.url = "http://" + host + port + "/head";
        // Shows first that the server can be reached, so that the refusal below is owed to
        // publicOnly.
        if (host == "127.0.0.1") {
            EXPECT_TRUE(Do(call)->IsOk());
        }
        call.publicOnly = true;
        EXPECT_FALSE(Do(call)->IsOk()) << host;
    }
}

}  // namespace
}  // namespace cr
