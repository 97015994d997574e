#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets.h"

namespace cr {

struct HttpCall {
    std::string url;  ///< http and https only
    std::string method = "GET";
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    struct FormPart {
        std::string name, fileName, type, data;
    };
    std::vector<FormPart> form;  ///< sent as multipart/form-data when not empty
    std::string toFile;          ///< streams the body there instead of keeping it
    float timeout = 30;          ///< seconds for the whole call; 0: none
    float connectTimeout = 10;
    float stallTimeout = 0;  ///< seconds in which nothing comes; 0: none
    size_t mostBytes = 64u << 20;
    bool publicOnly = false;  ///< for addresses from strangers: never this machine or the private network
};

/// Polled on the game thread; ok when an answer came with a status of 200 to 299. Dropping the last pointer abandons
/// the call.
class HttpRequest : public Request {
public:
    virtual int GetStatus() const = 0;  ///< 0: no answer
    virtual const std::string& GetError() const = 0;
    virtual const std::string& GetBody() const = 0;
    virtual std::string GetHeader(std::string_view name) const = 0;  ///< case does not matter
};

class Http {
public:
    Http();
    ~Http();
    std::shared_ptr<HttpRequest> Send(HttpCall call);
    void Frame();

private:
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
