/*
 * Runs HTTP calls through curl without blocking: Send sets up a Transfer and returns, and data
 * moves only while Frame runs. Within it curl hands headers to TakeHeader and the body to
 * TakeBody, and for each call that has ended Frame calls Finish, which settles the error and the
 * file. A body meant for a file is written beside it and renamed at the end. Destroying a request
 * before that abandons it. Calls with publicOnly go through a multi handle of their own, and the
 * address of each new socket is checked.
 */
#include "engine/http.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "engine/this_machine.h"

namespace cr {
namespace {

std::string Lower(std::string_view s) {
    std::string l(s);
    std::transform(l.begin(), l.end(), l.begin(), [](unsigned char c) { return std::tolower(c); });
    return l;
}

bool IsPublic(const unsigned char* v4) {
    struct Block {
        uint32_t address;
        int bits;
    };
    constexpr Block kOthers[] = {{0x00000000, 8},  {0x0a000000, 8},  {0x64400000, 10}, {0x7f000000, 8},
                                 {0xa9fe0000, 16}, {0xac100000, 12}, {0xc0000000, 24}, {0xc0a80000, 16},
                                 {0xc6120000, 15}, {0xe0000000, 3}};
    const uint32_t a = uint32_t{v4[0]} << 24 | v4[1] << 16 | v4[2] << 8 | v4[3];
    // An address lies in a block when their leading bits are equal, so that nothing of the XOR is
    // left once the other bits are shifted out: 0xac140101 against 0xac100000 with 12 bits gives
    // 0x40101, and >> 20 makes that 0, so it is not public.
    return std::none_of(std::begin(kOthers), std::end(kOthers),
                        [a](const Block& b) { return (a ^ b.address) >> (32 - b.bits) == 0; });
}

bool IsPublic(const sockaddr& a) {
    if (a.sa_family == AF_INET)
        return IsPublic(reinterpret_cast<const unsigned char*>(&reinterpret_cast<const sockaddr_in&>(a).sin_addr));
    if (a.sa_family != AF_INET6) return false;
    const unsigned char* v6 = reinterpret_cast<const sockaddr_in6&>(a).sin6_addr.s6_addr;
    constexpr unsigned char kMapped[12] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xff, 0xff},
                            kTranslated[12] = {0, 0x64, 0xff, 0x9b};
    // An IPv6 address that carries an IPv4 one is judged by that: here by its last four bytes, in
    // the next case by bytes 2 to 5.
    if (!std::memcmp(v6, kMapped, 12) || !std::memcmp(v6, kTranslated, 12)) return IsPublic(v6 + 12);
    if (v6[0] == 0x20 && v6[1] == 0x02) return IsPublic(v6 + 2);
    // Of the rest, only those that begin with the bits 001 pass: 0x2a >> 5 is 1, but 0xfd >> 5 is
    // 7.
    return v6[0] >> 5 == 1;
}

/// Hosts that are reached directly: those that the system names, and this machine, which no proxy could find.
std::string GetUnproxied() {
    const char* named = std::getenv("no_proxy");
    if (!named || !*named) named = std::getenv("NO_PROXY");
    if (named && std::string_view(named) == "*") return named;  // counts only when it stands alone
    return fmt::format("localhost,127.0.0.0/8,::1,{}", named ? named : "");
}

// Shared by Http and its transfers, so the handle lives until the last request is gone, even after
// Http itself.
struct Multi {
    Multi() {
        static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
        (void)once;
        handle = curl_multi_init();
    }
    ~Multi() { curl_multi_cleanup(handle); }
    CURLM* handle;
};

// One call, from its set-up to its result. curl is given pointers to the object and to members of
// it, so it must stay where it was made.
class Transfer : public HttpRequest {
public:
    Transfer(std::shared_ptr<Multi> multi, HttpCall call) : mMulti(std::move(multi)), mCall(std::move(call)) {
        Prepare();
        if (mDone) return;
        curl_multi_add_handle(mMulti->handle, mEasy);
    }
    ~Transfer() override { Close(); }

    bool IsDone() const override { return mDone; }
    bool IsOk() const override { return mDone && mError.empty() && IsGood(mStatus); }
    float GetProgress() const override {
        // Also guards the question below: once the call is done, there is no handle left to ask.
        if (mDone) return 1;
        curl_off_t total = 0;
        curl_easy_getinfo(mEasy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
        return total > 0 ? std::min(1.f, static_cast<float>(mReceived) / static_cast<float>(total)) : 0;
    }
    int GetStatus() const override { return mStatus; }
    const std::string& GetError() const override { return mError; }
    const std::string& GetBody() const override { return mBody; }
    std::string GetHeader(std::string_view name) const override {
        auto i = mHeaders.find(Lower(name));
        return i == mHeaders.end() ? "" : i->second;
    }

    void Finish(CURLcode result) {
        // An error noted by TakeBody comes first, since curl would only report that writing
        // failed.
        if (result != CURLE_OK && mError.empty()) mError = *mErrorText ? mErrorText : curl_easy_strerror(result);
        // Closing writes what is still buffered, so a full disk may show only here. It has to come
        // before the renaming.
        if (mFile && std::fclose(std::exchange(mFile, nullptr)) != 0 && mError.empty()) mError = "the disk is full";
        if (!mCall.toFile.empty() && IsGood(mStatus)) {
            if (mError.empty() && !mHasPart) {  // an empty answer is an empty file
                if (FILE* f = std::fopen(Part().c_str(), "wb")) std::fclose(f);
            }
            // Whoever opens the target finds the old file or the whole new one, never a part.
            if (mError.empty() && std::rename(Part().c_str(), mCall.toFile.c_str()) != 0)
                mError = "cannot write " + mCall.toFile;
        }
        mDone = true;
        Close();
    }

private:
    static bool IsGood(int status) { return status >= 200 && status < 300; }
    std::string Part() const { return mCall.toFile + ".part"; }

    void Fail(std::string why) {
        mError = std::move(why);
        mDone = true;
        Close();
    }

    // Takes the handle out of the multi before freeing it, and frees the headers and the form,
    // which it refers to, only afterwards. Each pointer is set to null, so that a second call, as
    // from the destructor after Finish, does nothing.
    void Close() {
        if (mEasy) {
            curl_multi_remove_handle(mMulti->handle, mEasy);
            curl_easy_cleanup(std::exchange(mEasy, nullptr));
        }
        curl_slist_free_all(std::exchange(mSent, nullptr));
        curl_mime_free(std::exchange(mForm, nullptr));
        if (mFile) std::fclose(std::exchange(mFile, nullptr));
        if (std::exchange(mHasPart, false)) std::remove(Part().c_str());  // still there: it failed or was abandoned
    }

    // curl copies the address and the other option strings, but not the body, the header list or
    // the error buffer: these must stay in place until Close.
    void Prepare() {
        mEasy = curl_easy_init();
        // curl reads the value as the type that the option expects, and nothing converts it on the
        // way: whole numbers must be passed as long or curl_off_t, not as int.
        auto set = [this](CURLoption option, auto value) { curl_easy_setopt(mEasy, option, value); };
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_ERRORBUFFER, mErrorText);
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);  // an abandoned call does not wait for the end of its name look-up
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        // What began encrypted stays so.
        set(CURLOPT_REDIR_PROTOCOLS_STR, Lower(mCall.url).starts_with("https:") ? "https" : "http,https");
        if (const char* trusted = std::getenv("SSL_CERT_FILE")) set(CURLOPT_CAINFO, trusted);  // as for WebSockets
        set(CURLOPT_NOPROXY, GetUnproxied().c_str());
        set(CURLOPT_FOLLOWLOCATION, 1L);
        set(CURLOPT_MAXREDIRS, 5L);
        set(CURLOPT_ACCEPT_ENCODING, "");
        set(CURLOPT_BUFFERSIZE, 256L << 10);  // it is read once a frame
        set(CURLOPT_TIMEOUT_MS, static_cast<long>(mCall.timeout * 1000));
        set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(mCall.connectTimeout * 1000));
        // Ends the call when less than a byte a second came for that many whole seconds. 0.5 is
        // raised to 1, since 0 would turn the check off.
        if (mCall.stallTimeout > 0) {
            set(CURLOPT_LOW_SPEED_LIMIT, 1L);
            set(CURLOPT_LOW_SPEED_TIME, std::max(1L, static_cast<long>(mCall.stallTimeout)));
        }
        if (mCall.publicOnly) {
            set(CURLOPT_PROXY, "");  // it would hide where the call leads
            set(
                CURLOPT_OPENSOCKETFUNCTION, +[](void*, curlsocktype, curl_sockaddr* a) -> curl_socket_t {
                    // Asked for each new connection, after the name look-up and for redirects too,
                    // so it is the address really called that gets checked. A refusal makes the
                    // connection fail.
                    return IsPublic(a->addr) ? socket(a->family, a->socktype | SOCK_CLOEXEC, a->protocol)
                                             : CURL_SOCKET_BAD;
                });
        }
        set(CURLOPT_URL, mCall.url.c_str());

        if (!mCall.form.empty()) {
            mForm = curl_mime_init(mEasy);
            for (auto& p : mCall.form) {
                curl_mimepart* part = curl_mime_addpart(mForm);
                curl_mime_name(part, p.name.c_str());
                curl_mime_data(part, p.data.data(), p.data.size());
                if (!p.fileName.empty()) curl_mime_filename(part, p.fileName.c_str());
                if (!p.type.empty()) curl_mime_type(part, p.type.c_str());
            }
            set(CURLOPT_MIMEPOST, mForm);
        } else if (mCall.method == "HEAD") {
            set(CURLOPT_NOBODY, 1L);
        } else if (mCall.method != "GET" || !mCall.body.empty()) {
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(mCall.body.size()));
            set(CURLOPT_POSTFIELDS, mCall.body.c_str());
            // Setting the body makes it a POST; this only changes the word that is sent, as for a
            // PUT or for a GET that has a body.
            if (mCall.method != "POST") set(CURLOPT_CUSTOMREQUEST, mCall.method.c_str());
        }
        mSent = curl_slist_append(mSent, "Expect:");  // else a large body waits a second for a go-ahead
        for (auto& [name, value] : mCall.headers) {
            // To curl, a name with a colon and nothing after it means leaving that header out; the
            // semicolon sends it empty.
            std::string line = value.empty() ? name + ";" : name + ": " + value;
            // A line break would begin another header, and a zero byte would cut the line short.
            // The length of 3 is given so that the zero counts among the characters.
            if (line.find_first_of(std::string_view("\r\n\0", 3)) != line.npos)
                return Fail("the header " + name + " holds a line break");
            mSent = curl_slist_append(mSent, line.c_str());
        }
        set(CURLOPT_HTTPHEADER, mSent);

        set(CURLOPT_HEADERDATA, this);
        set(
            CURLOPT_HEADERFUNCTION, +[](char* data, size_t one, size_t size, void* self) {
                static_cast<Transfer*>(self)->TakeHeader({data, one * size});
                return one * size;
            });
        set(CURLOPT_WRITEDATA, this);
        set(
            CURLOPT_WRITEFUNCTION, +[](char* data, size_t one, size_t size, void* self) -> size_t {
                // Returning less than was given makes curl end the call with an error, which then
                // reaches Finish.
                return static_cast<Transfer*>(self)->TakeBody({data, one * size}) ? one * size : 0;
            });
    }

    void TakeHeader(std::string_view line) {
        while (!line.empty() && std::isspace(static_cast<unsigned char>(line.back()))) line.remove_suffix(1);
        if (line.starts_with("HTTP/")) {  // the next answer after a redirect
            mHeaders.clear();
            long status = 0;
            curl_easy_getinfo(mEasy, CURLINFO_RESPONSE_CODE, &status);
            // Set with the status line, so that TakeBody knows it before the first piece of the
            // body.
            mStatus = static_cast<int>(status);
            return;
        }
        size_t colon = line.find(':');
        if (colon == line.npos) return;
        std::string_view value = line.substr(colon + 1);
        while (!value.empty() && std::isspace(static_cast<unsigned char>(value.front()))) value.remove_prefix(1);
        // Of several headers with the same name, the last one stays.
        mHeaders[Lower(line.substr(0, colon))] = value;
    }

    bool TakeBody(std::string_view data) {
        // Counted for files and texts alike; an answer of exactly mostBytes still passes.
        mReceived += data.size();
        if (mReceived > mCall.mostBytes) {
            mError = fmt::format("the answer is larger than {} bytes", mCall.mostBytes);
            return false;
        }
        if (mCall.toFile.empty() || !IsGood(mStatus)) {  // a refusal's text does not belong into the file
            mBody += data;
            return true;
        }
        if (!mFile) mFile = std::fopen(Part().c_str(), "wb");
        mHasPart |= mFile != nullptr;
        if (mFile && std::fwrite(data.data(), 1, data.size(), mFile) == data.size()) return true;
        mError = "cannot write " + mCall.toFile;
        return false;
    }

    std::shared_ptr<Multi> mMulti;
    HttpCall mCall;
    CURL* mEasy = nullptr;
    curl_slist* mSent = nullptr;
    curl_mime* mForm = nullptr;
    FILE* mFile = nullptr;
    char mErrorText[CURL_ERROR_SIZE] = "";
    std::string mError, mBody;
    std::map<std::string, std::string> mHeaders;
    size_t mReceived = 0;
    int mStatus = 0;
    bool mDone = false, mHasPart = false;
};

}  // namespace

bool IsThisMachine(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), curl_url_cleanup);
    char* found = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) ||
        curl_url_get(parts.get(), CURLUPART_HOST, &found, 0))
        return false;
    const std::string host = Lower(found);
    curl_free(found);
    unsigned char v4[4];
    // An IPv6 host comes with its brackets, and every IPv4 address whose first byte is 127 counts.
    return host == "localhost" || host == "[::1]" || (inet_pton(AF_INET, host.c_str(), v4) == 1 && v4[0] == 127);
}

struct Http::State {
    std::shared_ptr<Multi> multi = std::make_shared<Multi>();
    /// Apart from the others: connections are used again, and theirs may lead anywhere.
    std::shared_ptr<Multi> publicOnly = std::make_shared<Multi>();
};

Http::Http() : mState(std::make_unique<State>()) {}
Http::~Http() = default;

std::shared_ptr<HttpRequest> Http::Send(HttpCall call) {
    auto& multi = call.publicOnly ? mState->publicOnly : mState->multi;
    return std::make_shared<Transfer>(multi, std::move(call));
}

void Http::Frame() {
    for (CURLM* multi : {mState->multi->handle, mState->publicOnly->handle}) {
        int running, left;
        curl_multi_perform(multi, &running);
        while (CURLMsg* m = curl_multi_info_read(multi, &left)) {
            if (m->msg != CURLMSG_DONE) continue;
            Transfer* t = nullptr;
            CURLcode result = m->data.result;  // the message goes with the handle
            // The pointer is still good: a Transfer that is destroyed takes its handle out of the
            // multi first.
            curl_easy_getinfo(m->easy_handle, CURLINFO_PRIVATE, &t);
            t->Finish(result);
        }
    }
}

}  // namespace cr
