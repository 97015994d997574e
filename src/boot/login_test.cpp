/*
 * Tests of logging in, from the choice of an account to the lobby's verdict, run through LoginMgr
 * and the rig's local server. Try starts an attempt and runs the client until the lobby is entered
 * or the attempt is idle again; LobbySays then plays the verdict, and until it comes further
 * attempts are refused. What the server answers is changed inside host.Do, because its handler
 * reads it on the host's thread. The later tests take the single sign-ins, the device check, the
 * cached records and the views.
 */
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/rsa.h>

#include <future>

#include "boot/device_verify.h"
#include "boot/file_cache.h"
#include "boot/loading_view.h"
#include "boot/login_rig.h"
#include "core/ear.h"
#include "core/event_listener.h"
#include "engine/store.h"

namespace cr {
namespace {

class LoginTest : public LoginRig {
protected:
    // Stays valid for the whole test, as the rig's destructor releases the singleton after this
    // member is gone.
    LoginMgr& login = *LoginMgr::Instance();

    /// An attempt up to its result, or up to the lobby.
    void Try(eLoginType type, eLoginEffect effect = eHideMs) {
        // The lobby counts entries over the whole test, so a new one shows as a rise above this
        // value. A failed attempt shows by the stage eIdle instead; the null check covers a test
        // in which nothing has been tried yet.
        const int before = lobby.entered;
        login.Login(type, effect);
        EXPECT_TRUE(Until([&] {
            return lobby.entered > before ||
                   (login.mCurrentLogin && login.mCurrentLogin->GetStage() == GameLogin::eIdle);
        }));
    }
    // Calls what the attempt left with the lobby, so an attempt must be waiting there. The tests
    // use 0 for an entry and other numbers for failures.
    void LobbySays(int state) { lobby.mWebStateCallBack(state); }
    bool IsCached() const { return std::filesystem::exists(data / "cache/logincache.txt"); }
};

TEST_F(LoginTest, TheFirstStartAsksWhoThePlayerIs) {
    // Nothing stored, a guest and a name that is no kind at all: none of them may start an
    // attempt, so mCurrentLogin stays null.
    for (const char* last : {"", "eGuist", "eNobody"}) {
        engine->GetStore().SetText("LASTLOGIN", last);
        login.AutoLogin();
        EXPECT_TRUE(IsOpen("login_view")) << last;
        EXPECT_FALSE(login.mCurrentLogin);
        // Without this the next round would find the view of this one still open.
        UIManager::Instance()->CloseAll(false);
    }
}

TEST_F(LoginTest, AGuestReachesTheLobbyAndTheNextTimeFromTheCache) {
    Try(eGuist);
    const auto asked = Asked();
    ASSERT_EQ(asked.size(), 1u);
    const std::string id = Platform::Get().device->GetId();
    EXPECT_EQ(asked[0].account(), id);
    EXPECT_EQ(asked[0].deviceid(), id);
    // The token is 128 encrypted bytes in Base64: 43 groups of 4 characters make 172.
    EXPECT_EQ(asked[0].token().size(), 172u);
    EXPECT_EQ(asked[0].platform(), 1);
    EXPECT_EQ(lobby.token, "lobby-token");
    EXPECT_EQ(NetMgr::Instance()->mLobbyArea.port, port);
    EXPECT_TRUE(MsgHideView::IsShowing()) << "until the lobby has answered";
    LobbySays(0);
    // The overlay is checked a frame after the verdict, not within the call.
    Frame();
    EXPECT_FALSE(MsgHideView::IsShowing());
    EXPECT_FALSE(lobby.mWebStateCallBack);
    Tell(eMsg::eLoginSuc);
    EXPECT_EQ(engine->GetStore().GetText("LASTLOGIN"), "eGuist");

    using std::filesystem::perms;
    // The file holds the lobby token, as the second attempt below shows, so it is readable and
    // writable for its owner alone.
    EXPECT_EQ(std::filesystem::status(data / "cache/logincache.txt").permissions(),
              perms::owner_read | perms::owner_write);
    EXPECT_EQ(log.All().find("lobby-token"), std::string::npos);
    EXPECT_EQ(log.All().find(id), std::string::npos) << "it is all that a guest needs to log in";

    // Cleared so that the same token can come back only from the cache: the server's count stays
    // at 1.
    lobby.token.clear();
    Try(eGuist);
    EXPECT_EQ(lobby.token, "lobby-token");
    EXPECT_EQ(Asked().size(), 1u);
    // A failure in the lobby drops the cached answer, and the next attempt asks the server again,
    // which makes 2.
    LobbySays(2);
    EXPECT_FALSE(IsCached()) << "it may be the reason";
    Try(eGuist);
    EXPECT_EQ(Asked().size(), 2u);
    LobbySays(0);
    // The answer cached by now belongs to the guest, so it must not serve a Google player.
    Try(eGoogle);
    EXPECT_EQ(Asked().size(), 3u) << "another player";
}

TEST_F(LoginTest, OneAttemptAtATime) {
    login.Login(eGuist);
    // Refused while the guest's attempt runs, so mCurrentLogin does not change.
    login.Login(eGoogle);
    EXPECT_EQ(login.mCurrentLogin->LoginType(), eGuist);
    ASSERT_TRUE(Until([&] { return lobby.entered == 1; }));
    // Refused as well, since the attempt goes on until the lobby has given its verdict. The count
    // of 2 at the end is therefore the first attempt and the one started from the Ear.
    login.Login(eGuist);
    // The outcome itself may lead to the next attempt.
    {
        // Starts an attempt from inside the announcement that the last one failed, so the manager
        // must be ready for a new one before it sends the message. The block ends the Ear before a
        // later failure could set it off again.
        Ear again(eMsg::eEnterLobbyFail, [](auto&) { LoginMgr::Instance()->Login(eGuist); });
        LobbySays(1);
    }
    ASSERT_TRUE(Until([&] { return lobby.entered == 2; }));
    // The second attempt now waits for its own verdict; the end of the first must not have cleared
    // its callback.
    EXPECT_TRUE(lobby.mWebStateCallBack);
    EXPECT_EQ(Asked().size(), 2u);
}

TEST_F(LoginTest, ASignInThatNeverAnswersGivesWay) {
    // Plays a plugin whose calls return an empty value and report nothing. It hands out itself as
    // class and as object, and shared_from_this needs a shared_ptr as owner, hence make_shared
    // below.
    struct Silent : IPlugins, IPlugin, std::enable_shared_from_this<Silent> {
        PluginValue Call(const std::string&, const std::vector<PluginValue>&) override { return {}; }
        PluginPtr GetClass(const std::string&) override { return shared_from_this(); }
        PluginPtr New(const std::string&) override { return shared_from_this(); }
    };
    auto silent = std::make_shared<Silent>();
    IPlugins::Set(silent.get());
    login.Login(eGoogle);
    // The guest is refused after 14 seconds and let in after 16, so the limit for a silent sign-in
    // lies between the two.
    Frame(14);
    login.Login(eGuist);
    EXPECT_EQ(login.mCurrentLogin->LoginType(), eGoogle);
    Frame(2);
    login.Login(eGuist);
    EXPECT_EQ(login.mCurrentLogin->LoginType(), eGuist);
    // The literals join into one well-formed answer with an empty picture: late, nothing, account,
    // token. It is thus turned away for coming late and not for its shape.
    Android2UnityMessage::Instance()->GoogleLogin(
        "late"
        "X-X-X"
        "X-X-X"
        "account"
        "X-X-X"
        "token");
    ASSERT_TRUE(Until([&] { return lobby.entered == 1; }));
    EXPECT_EQ(Asked().size(), 1u) << "nobody waits for the late answer";
    // Set was given a raw pointer, so it is withdrawn before silent goes out of scope.
    IPlugins::Set(nullptr);
}

TEST_F(LoginTest, ARefusalSaysWhyAndForHowLong) {
    // What the server is told to answer, the seconds that it asks the client to wait, and the view
    // that must tell the player.
    struct Case {
        int states, wait;
        eProcessState state;
        const char* view;
    };
    for (const Case& c :
         {Case{7, 60, eLoginStateError, "maintainNotify_view"}, Case{4, 30, eServerCrashMaintain, "notify_view"}}) {
        host.Do([&] {
            answer.set_states(c.states);
            answer.set_messages("NET_7");
            answer.set_retrytime(c.wait);
        });
        const size_t before = Asked().size();
        Try(eGuist);
        EXPECT_TRUE(IsOpen(c.view));
        EXPECT_TRUE(IsOpen("login_view"));
        EXPECT_TRUE(IsTold("LOGIN_LNG_09"));
        if (c.states == 7) {
            EXPECT_EQ(TextAt("maintainNotify_view/ViewNode_tr/contentNode/Mask/content_txt"),
                      Localization::GetStr("NET_7"));
        }
        EXPECT_FALSE(IsCached());
        UIManager::Instance()->CloseAll(false);
        // With a wait of 60 the client tries after 59 seconds and is refused without asking the
        // server; 2 seconds later, at 61, the gate is open. With 30 the steps are 29 and 31.
        Frame(c.wait - 1);
        login.Login(eGuist);
        EXPECT_TRUE(IsOpen(c.view)) << "the gate is still closed";
        EXPECT_EQ(Asked().size(), before + 1);
        Frame(2);
        // Only the state is reset. The answer still carries NET_7, yet an accepted log-in must
        // leave mLoginMs empty.
        host.Do([&] { answer.set_states(0); });
        Try(eGuist);
        EXPECT_EQ(Asked().size(), before + 2);
        EXPECT_EQ(login.mLoginMs(), "");
        // Ends the attempt that waits in the lobby, or the next round could not start its own.
        LobbySays(1);
        UIManager::Instance()->CloseAll(false);
    }
    // An error number in the header comes with an empty body; it must reach the log and lead back
    // to the log-in view.
    host.Do([&] { appCode = 162; });
    Try(eGuist);
    EXPECT_NE(log.All().find("返回错误码：162"), std::string::npos);
    EXPECT_TRUE(IsOpen("login_view"));
}

TEST_F(LoginTest, ASilentServerIsAskedThreeTimes) {
    // The first two requests are heard but get no answer; the third does. Each Frame(7) outlasts
    // the client's patience with one try, which makes it send the next.
    server.SpoilHttp("/loginsvr", {.kind = standin::Fault::eSilent, .times = 2});
    login.Login(eGuist, eHideMs);
    for (size_t tries : {1, 2}) {  // the clock stands until the server has heard: a busy machine must not lose a try
        ASSERT_TRUE(Until([&] { return Asked().size() == tries; }));
        Frame(7);
    }
    ASSERT_TRUE(Until([&] { return lobby.entered == 1; }));
    EXPECT_EQ(Asked().size(), 3u);
    LobbySays(1);

    // With -1 the silence has no end, so this attempt must fail when its tries are used up.
    server.SpoilHttp("/loginsvr", {.kind = standin::Fault::eSilent, .times = -1});
    login.Login(eGuist, eHideMs);
    // The time-out names another message, so the attempt must still be waiting for the server.
    Tell(eMsg::eHttpSendTimeOut, eMsgId::CMD_C2S_ACCOUNT_PING);  // somebody else's
    EXPECT_EQ(login.mCurrentLogin->GetStage(), GameLogin::eServer);
    Frame();
    bool covered = true;
    ASSERT_TRUE(Until(
        [&] {
            const bool runs = login.mCurrentLogin->GetStage() != GameLogin::eIdle;
            // Looked at on each poll: one moment with the attempt running and the overlay gone,
            // for example between two tries, makes covered false for good.
            covered = covered && (!runs || MsgHideView::IsShowing());
            return !runs;
        },
        0.02));
    EXPECT_TRUE(covered) << "until the message comes";
    EXPECT_NE(log.All().find("eEnterLoginWrong"), std::string::npos);
    EXPECT_TRUE(IsOpen("login_view"));
}

TEST_F(LoginTest, LogOutEndsWhatRunsAndForgetsTheKind) {
    Try(eGoogle);
    LobbySays(0);
    login.SaveCurrentLogin(true);
    login.Logout();
    EXPECT_FALSE(engine->GetStore().Has("LASTLOGIN"));
    EXPECT_TRUE(IsOpen("login_view"));
    host.Do([&] { answer.set_token("second"); });
    // Holds the host's thread, so that the request below is on its way while its answer cannot
    // come. The shared future keeps the lambda copyable.
    std::promise<void> go;  // until then the server is busy
    host.Post([busy = go.get_future().share()] { busy.wait(); });
    login.Login(eFaceBook);
    ASSERT_TRUE(Until([&] { return login.mCurrentLogin->GetStage() == GameLogin::eServer; }));
    login.Logout();
    // A mark that an answer handed to the lobby would overwrite.
    lobby.token = "none";
    login.Login(eGuist);
    // The log-out does not free the way at once: the Facebook request is still open, so the guest
    // is refused until its answer has come in.
    EXPECT_EQ(login.mCurrentLogin->LoginType(), eFaceBook) << "its answer must not count for the guest";
    go.set_value();
    ASSERT_TRUE(Until([&] {
        // Repeated on each poll, as it is refused until the dropped answer has arrived.
        login.Login(eGuist);
        return login.mCurrentLogin->LoginType() == eGuist;
    }));
    EXPECT_EQ(lobby.token, "none") << "nor for anybody else";
    ASSERT_TRUE(Until([&] { return lobby.token == "second"; }));
    // Google and the guest came in; the Facebook attempt that was logged out did not.
    EXPECT_EQ(lobby.entered, 2);
}

TEST_F(LoginTest, TheLogInViewWaitsForTheLobbysLastAttempt) {
    Try(eGuist);
    // While the lobby is still connecting, a failure is not the last word: the attempt stays in
    // eLobby and its callback can be called again. The same number counts as final once connecting
    // is false.
    lobby.connecting = true;
    LobbySays(1);
    EXPECT_FALSE(IsOpen("login_view"));
    EXPECT_EQ(login.mCurrentLogin->GetStage(), GameLogin::eLobby);
    lobby.connecting = false;
    LobbySays(1);
    EXPECT_TRUE(IsOpen("login_view"));
}

TEST_F(LoginTest, TheNextStartLogsInAsBefore) {
    engine->GetStore().SetText("LASTLOGIN", "eGoogle");
    loading_view::Make();
    login.AutoLogin();
    EXPECT_TRUE(IsTold("LOGIN_LNG_07"));
    // Gives the loading bar time to run to its full 100.
    Wait(4);
    EXPECT_EQ(loading_view::Instance()->GetShown(), 100);
    ASSERT_TRUE(Until([&] { return lobby.entered == 1; }));
    LobbySays(3);
    EXPECT_TRUE(IsOpen("login_view"));
    // The log-in view destroys the loading view when it is created.
    EXPECT_FALSE(loading_view::Instance());
}

// --- Who the player is

TEST_F(LoginTest, GoogleAnswersFourParts) {
    struct Case {
        const char* text;
        eProcessState state;
    };
    MsgMgr& bus = *MsgMgr::Instance();
    // The parts are name, picture, account and token, split at X-X-X. Name and picture may be
    // empty: the second case splits into two empty parts, acc-1 and secret. Two parts, five parts
    // (A, sha, url, acc, secret) or an empty account give eGGException; a text without any
    // separator gives eGGInnerFail.
    for (const Case& c :
         {Case{" Asha X-X-Xhttps://a/bX-X-Xacc-1X-X-Xsecret", eSuccess}, Case{"X-X-XX-X-Xacc-1X-X-Xsecret", eSuccess},
          Case{"AshaX-X-Xhttps://a/b", eGGException}, Case{"AX-X-XshaX-X-XurlX-X-XaccX-X-Xsecret", eGGException},
          Case{"AshaX-X-XurlX-X-XX-X-Xsecret", eGGException}, Case{"cancelled secret", eGGInnerFail},
          Case{"", eGGInnerFail}}) {
        GooglePreLogin google;
        // No case expects this value, so it shows when the callback was not called during SendMsg.
        eProcessState state = eWebClose;
        google.Login([&](eProcessState s) { state = s; });
        bus.SendMsg(0, eMsg::eGoogleLogin, c.text);
        EXPECT_EQ(state, c.state) << c.text;
        // google ends with this round, and the bus must not keep a listener that is gone.
        bus.UnRegist(eMsg::eGoogleLogin, &google);
        if (c.state != eSuccess) continue;
        EXPECT_EQ(google.mAccount, "acc-1");
        EXPECT_EQ(google.GetLoginData().token(), "secret");
        EXPECT_EQ(google.GetLoginData().logintype(), 1);
        EXPECT_EQ(engine->GetStore().GetText("AVATAURL"), google.mAvator);
    }
    // Neither good nor malformed answers may put the player's data into the log.
    for (const char* own : {"secret", "Asha", "acc-1", "https://a/b"})
        EXPECT_EQ(log.All().find(own), std::string::npos) << own;
}

// A social network that answers within the call. ready decides over Init and the friends, knows
// over the profile, and a sign-in counts as done when the account has an id. With late set, LogIn
// hands its callback to the test and answers nothing.
struct Network : ISocial {
    bool ready = true, in = false, knows = true;
    int asked = 0;
    SocialAccount account;
    Delegate<void(SocialAccount)>* late = nullptr;  ///< takes the answer to the next sign-in
    void Init(Delegate<void(bool)> then) override { then(ready); }
    bool IsLoggedIn() override { return in; }
    void LogIn(Delegate<void(SocialAccount)> then) override {
        ++asked;
        if (late) return void(*late = then);
        in = !account.userId.empty();
        then(account);
    }
    void GetProfile(Delegate<void(SocialAccount)> then) override {
        SocialAccount me;
        me.ok = knows;
        me.name = "Asha";
        then(me);
    }
    void LogOut() override { in = false; }
    void GetFriends(Delegate<void(bool, std::vector<SocialAccount>)> then) override {
        SocialAccount a, b;
        a.userId = "1";
        b.userId = "2";
        then(ready, {a, b});
    }
    void Share(const std::string&, const std::string&, Delegate<void(bool)>) override {}
};

TEST_F(LoginTest, FacebookIsAskedOnceAWeek) {
    Network network;
    Platform mine;
    mine.facebook = &network;
    Platform::Set(mine);
    FaceBookPreLogin facebook;
    // Runs one sign-in and returns its result; eWebClose would mean that no answer came.
    auto state = [&] {
        eProcessState result = eWebClose;
        facebook.Login([&](eProcessState s) { result = s; });
        return result;
    };
    network.account.token = "secret";
    // The steps fail one after another in the order in which the sign-in takes them: start,
    // sign-in without an id, cancelled sign-in, profile.
    network.ready = false;
    EXPECT_EQ(state(), eFBInitWrong);
    network.ready = true;
    EXPECT_EQ(state(), eFBLoginWrong) << "without an id";
    network.account.cancelled = true;
    EXPECT_EQ(state(), eFBLoginWrong);
    network.account.cancelled = false;
    network.account.userId = "77";
    network.account.pictureUrl = "https://a/77";
    network.knows = false;
    EXPECT_EQ(state(), eFBGetMeWrong);
    network.knows = true;
    // The failed profile came after a sign-in that worked, so count and state are reset before the
    // counting starts.
    network.asked = 0;
    network.in = false;
    EXPECT_EQ(state(), eSuccess);
    // The name comes from the profile, the id and the picture from the sign-in.
    EXPECT_EQ(facebook.mName, "Asha");
    EXPECT_EQ(facebook.mAccount, "77");
    EXPECT_EQ(facebook.mAvator, "https://a/77");
    // What goes to the log-in server has 172 characters and so is not the network's own token,
    // "secret".
    EXPECT_EQ(facebook.GetLoginData().token().size(), 172u);
    EXPECT_EQ(state(), eSuccess);
    // The second success came from the saved record, so the network was asked once for both.
    EXPECT_EQ(network.asked, 1);
    network.in = false;
    EXPECT_EQ(state(), eSuccess);
    EXPECT_EQ(network.asked, 2) << "logged out there";
    EXPECT_EQ(log.All().find("secret"), std::string::npos);

    login.Logout();
    EXPECT_FALSE(network.in) << "the next player has another account";
    network.account.userId = "78";
    EXPECT_EQ(state(), eSuccess);
    EXPECT_EQ(facebook.mAccount, "78");
    // An answer that comes after the log-out, or after the next attempt, is nobody's.
    Delegate<void(SocialAccount)> late;
    network.late = &late;
    // Logs out first, or the record of account 78 could spare the sign-in that has to be caught
    // here.
    login.Logout();
    // The earlier successes stored a picture; only without it does its absence below prove that
    // the late answer was ignored.
    engine->GetStore().Delete("AVATAURL");
    login.Login(eFaceBook);
    ASSERT_TRUE(late);
    login.Logout();
    // The later calls get their answers at once again; the callback that was caught lives on in
    // the local late.
    network.late = nullptr;
    late(network.account);
    EXPECT_FALSE(engine->GetStore().Has("AVATAURL"));
    EXPECT_FALSE(std::filesystem::exists(data / "cache/facebookcache.txt"));

    std::vector<std::string> friends;
    Ear ear(eMsg::eFaceBookFriends, [&](const Extra& extra) { friends = *extra.As<std::vector<std::string>>(); });
    login.GetFriendsList();
    EXPECT_EQ(friends, (std::vector<std::string>{"1", "2"}));
    // Emptied so that the ids of the first call cannot hide what the failed one brings.
    friends.clear();
    network.ready = false;
    login.GetFriendsList();
    EXPECT_TRUE(friends.empty());
    // The platform holds a pointer to the local network and must drop it before the test ends.
    Platform::Set({});
}

TEST_F(LoginTest, AppleHasOnlyWhatWasSaved) {
    auto state = [] {
        ApplePreLogin apple;
        eProcessState result = eWebClose;
        apple.Login([&](eProcessState s) { result = s; });
        return result;
    };
    EXPECT_EQ(state(), eWebServerWrong);
    // A record cut off before its time, which is in seconds. 4000000000.5 lies in the year 2096,
    // so the record holds; 1000000000 lies in 2001, so it has run out.
    const std::string text = R"({"id": "a", "name": "A", "time": )";
    data.Write("cache/applecache.txt", text + "4000000000.5}");
    EXPECT_EQ(state(), eSuccess);
    data.Write("cache/applecache.txt", text + "1000000000}");
    EXPECT_EQ(state(), eWebServerWrong) << "over";
}

TEST_F(LoginTest, TheServersCanReadTheDeviceCheck) {
    EVP_PKEY* key = EVP_RSA_gen(1024);
    BIGNUM* n = nullptr;
    EVP_PKEY_get_bn_param(key, "n", &n);
    unsigned char bytes[128], text[200];
    // Pads to the full 128 bytes. Their Base64 takes 172 characters and a closing zero, which fits
    // into text. AQAB below is the exponent 65537, the one that EVP_RSA_gen uses.
    BN_bn2binpad(n, bytes, sizeof bytes);
    BN_free(n);
    EVP_EncodeBlock(text, bytes, sizeof bytes);
    BootSettings::Get().mVerifyKey = fmt::format(
        "<RSAKeyValue><Modulus>{}</Modulus><Exponent>AQAB</Exponent></RSAKeyValue>", reinterpret_cast<char*>(text));
    const std::string token = GetDeviceVerify();
    ASSERT_EQ(token.size(), 172u);
    // The padding is random, so even the same time encrypts to another text.
    EXPECT_NE(token, GetDeviceVerify());
    // Decoding 172 characters writes 129 bytes, as the padding counts as a zero byte; the
    // decryption is given the first 128.
    EVP_DecodeBlock(text, reinterpret_cast<const unsigned char*>(token.data()), 172);
    EVP_PKEY_CTX* work = EVP_PKEY_CTX_new(key, nullptr);
    EVP_PKEY_decrypt_init(work);
    size_t size = sizeof bytes;
    ASSERT_EQ(EVP_PKEY_decrypt(work, bytes, &size, text, 128), 1);
    // The decrypted text is the UTC time in milliseconds as decimal digits. It may be up to a
    // minute old but not from the future.
    const int64_t age = engine->GetUtcMillis() - std::stoll(std::string(bytes, bytes + size));
    EXPECT_TRUE(age >= 0 && age < 60000) << age;
    EVP_PKEY_CTX_free(work);
    EVP_PKEY_free(key);

    // No tags, no exponent, and a modulus that is not Base64: each gives an empty token instead of
    // a crash.
    for (const char* damaged :
         {"nonsense", "<Modulus>AAAA</Modulus>", "<Modulus>?</Modulus><Exponent>AQAB</Exponent>"}) {
        BootSettings::Get().mVerifyKey = damaged;
        EXPECT_EQ(GetDeviceVerify(), "") << damaged;
    }
}

TEST_F(LoginTest, CachedRecordsSurviveWhatHappensToFiles) {
    struct Seen {
        std::string text;
        int number = 0;
        double time = 0;
        std::vector<CacheField> Fields() { return {{"text", &text}, {"number", &number}, {"time", &time}}; }
    };
    // Quotes, a line break, a negative number and half a second must come back unchanged:
    // 1704672000.5 seconds are 1704672000500 milliseconds.
    CacheFileUtil::SaveFile(Seen{"a \"b\"\n", -3, 1704672000.5}, "seen.txt");
    auto seen = CacheFileUtil::ReadFile<Seen>("seen.txt");
    EXPECT_EQ(seen.text, "a \"b\"\n");
    EXPECT_EQ(seen.number, -3);
    EXPECT_EQ(CacheFileUtil::GetDate(seen.time), 1704672000500);
    // A record is read as a whole or not at all: in the last case "x" is a good text, but the
    // wrong type of number discards it too.
    for (const char* damaged : {"", "{", "[1]", R"({"text": 5})", R"({"text": "x", "number": "secret"})"}) {
        data.Write("cache/seen.txt", damaged);
        EXPECT_EQ(CacheFileUtil::ReadFile<Seen>("seen.txt").text, "") << damaged;
    }
    EXPECT_NE(log.All().find("file:"), std::string::npos);
    // The complaint about a damaged file must not quote its content.
    EXPECT_EQ(log.All().find("secret"), std::string::npos);
    data.Write("cache/seen.txt", R"({"text": "x", "more": 1})");
    EXPECT_EQ(CacheFileUtil::ReadFile<Seen>("seen.txt").text, "x") << "the rest keeps its defaults";
    CacheFileUtil::DeleteFile("seen.txt");
    EXPECT_FALSE(std::filesystem::exists(data / "cache/seen.txt"));
    // A day counts as 86400 seconds, so seven make 604800.
    EXPECT_EQ(CacheFileUtil::GetSaveTime(7) - CacheFileUtil::GetSaveTime(0), 7 * 86400);
}

// --- The views

TEST_F(LoginTest, MaintenanceIsExplainedOnceDownloaded) {
    // Counted on the host's thread, and therefore also read there through host.Do.
    int downloads = 0;
    server.OnHttp("/release/servermaintain.txt", [&](const standin::HttpAsk&) -> standin::HttpReply {
        ++downloads;
        return {200, R"({"hash": "", "content": "Back at six."})", {}};
    });
    const char* text = "notify_view/root_tr/scroll/Viewport/Content/Content_txt";
    const std::string title = Localization::GetStr("LOGIN_LNG_10") + "\n";
    login.CloseGate(eServerCrashMaintain, "MAINTENANCE_1", 60);
    // In the first round the title stands alone until the download is done; in the second the
    // saved text is there at once. That is why one download serves both.
    for (const char* first : {"", "Back at six."}) {
        login.Login(eGuist);
        EXPECT_EQ(TextAt(text), title + first);
        ASSERT_TRUE(Until([&] { return TextAt(text) == title + "Back at six."; }));
        UIManager::Instance()->CloseAll(false);
        Frame();
    }
    host.Do([&] { EXPECT_EQ(downloads, 1); });
    // The saved text belongs to MAINTENANCE_1, so under the new key it must not be shown, not even
    // for a moment.
    login.CloseGate(eServerCrashMaintain, "MAINTENANCE_2", 60);
    login.Login(eGuist);
    EXPECT_EQ(TextAt(text), title) << "another maintenance";
    // The last attempt has started another download, whose handler uses the local downloads; the
    // server must stop before that goes.
    server.Stop();
}

TEST_F(LoginTest, AGuestBindsAnAccount) {
    UIManager::Instance()->OpenView("joinLogin_view");
    Wait(1);
    EXPECT_EQ(TextAt("joinLogin_view/ViewNode_tr/btnFacebookConnect_tr/Image/faceAward_txt"), "Get 10,000");
    Node* ribbon = Node::FindInScene("UGUI/Root/joinLogin_view/ViewNode_tr/btnFacebookConnect_tr/Image");
    EXPECT_TRUE(ribbon->IsActive());
    EXPECT_FALSE(Node::FindInScene("UGUI/Root/joinLogin_view/ViewNode_tr/btnIosConnect_tr")->IsActive());
    PointerEvent e;
    Node* google = Node::FindInScene("UGUI/Root/joinLogin_view/ViewNode_tr/btnGoogleConnect_tr");
    // The click closes the page, opens the log-in view and starts the attempt with Google by
    // itself.
    google->Get<EventListener>()->OnPointerClick(e);
    EXPECT_FALSE(IsOpen("joinLogin_view"));
    EXPECT_TRUE(IsOpen("login_view"));
    ASSERT_TRUE(Until([&] { return lobby.entered == 1; }));
    EXPECT_EQ(login.mCurrentLogin->LoginType(), eGoogle);

    // What Facebook brought once is promised no more.
    auto promises = [&](eLoginType account) {
        // Takes one player in and out again. The last log-out opens the log-in view, which decides
        // anew whether the ribbon shows.
        login.Logout();
        const int before = lobby.entered;
        login.Login(account);
        EXPECT_TRUE(Until([&] { return lobby.entered > before; }));
        Tell(eMsg::eLoginSuc);
        login.Logout();
        return Node::FindInScene("UGUI/Root/login_view/logicLayer_tr/btnsNode/btn_fcb_tr/Image")->IsActive();
    };
    // The guest goes first, because the mark that a Facebook log-in leaves outlives the log-out.
    EXPECT_TRUE(promises(eGuist));
    EXPECT_FALSE(promises(eFaceBook));
}

}  // namespace
}  // namespace cr
