#pragma once
#include <string>
#include <vector>

#include "engine/tween.h"
#include "games/redblack/red_black_data.h"
#include "net/local_server_web.h"

namespace cr {

/// Plays the same round from a script again and again, without a network: a crowd bets, and red wins. It counts the
/// player's chips, but the result is written down and takes no account of them.
class redBlackLocalServer : public ILocalServer, public Tracked {
public:
    ~redBlackLocalServer() override { Stop(); }
    void Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message& contract) override;

private:
    struct Player {
        std::string role;
        RBChipCounts chips{};
    };
    void Enter();
    void Show();
    void OpenBets();
    void TakeBet(const google::protobuf::Message& contract);
    void LetCrowdBet();
    void Report() const;
    void Settle();
    void Stop();

    std::vector<Player> players;  ///< by seat, then those who have none
    Tween mScript, mGoldDownTween;
};

}  // namespace cr
