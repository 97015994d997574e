#pragma once
#include <string>
#include <vector>

#include "cards/card_value.h"
#include "engine/tween.h"
#include "net/local_server_web.h"

namespace cr {

/// Plays one hand from a script, without a network. It asks for no move and deals no second hand.
class TexasLocalServer : public ILocalServer, public Tracked {
public:
    ~TexasLocalServer() override { mScript.Kill(); }
    void Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message& contract) override;

private:
    void Begin();
    void Deal();
    void ShowStreet(size_t from, size_t to);
    void End();
    std::string mSelf;
    std::vector<CardValue> mDeck;
    Tween mScript;
};

}  // namespace cr
