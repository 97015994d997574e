#pragma once
#include <random>
#include <vector>

#include "cards/card_value.h"
#include "engine/tween.h"
#include "net/local_server_web.h"

namespace cr {

/// For developers: a script of the words that all tables share. It seats two players and deals; its turns and picks are
/// not those of Rummy 500, whose table lets them pass. To play, take R500OfflineServer.
///     Rummy500Web::sServer = [] { return std::make_shared<Rummy500LocalServer>(); };
class Rummy500LocalServer : public ILocalServer, public Tracked {
public:
    static constexpr const char* kRival = "aaaaaa";

    ~Rummy500LocalServer() override { mScript.Kill(); }
    void Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message& contract) override;

private:
    void Enter(const std::string& role);
    void Deal();
    void GiveTurn(std::string role, std::string next);
    CardValue Draw();

    std::mt19937_64 mRandom{1};
    std::vector<CardValue> mCards_;  ///< shuffled
    Tween mScript;
};

}  // namespace cr
