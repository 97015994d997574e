#pragma once
#include <string>
#include <vector>

#include "engine/tween.h"
#include "net/local_server_web.h"

namespace cr {

/// Answers from a script, without a network. It judges nothing: every meld is taken for the same one.
class MalayRyLocalServer : public ILocalServer, public Tracked {
public:
    ~MalayRyLocalServer() override;
    void Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message& contract) override;

private:
    std::vector<Tween> mScripts;  ///< they may run side by side
};

}  // namespace cr
