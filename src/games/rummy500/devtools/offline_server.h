#pragma once
#include <array>
#include <random>

#include "engine/tween.h"
#include "games/rummy500/rules/r500_game.h"
#include "net/local_server_web.h"

namespace cr {

/// For developers: a table for two inside the client, against one simple player. No money, one round after
/// another. It keeps the same game as the real servers' stand-in.
///     Rummy500Web::sServer = [] { return std::make_shared<R500OfflineServer>(); };
class R500OfflineServer : public ILocalServer, public Tracked {
public:
    static constexpr const char* kRival = "9999";

    explicit R500OfflineServer(uint32_t seed = 1) : mRandom(seed) {}
    ~R500OfflineServer() override;
    void Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message& contract) override;

    const R500Game& GetGame() const { return mGame; }
    const R500Hand& GetHand(size_t seat) const { return mHands[seat]; }

private:
    void Enter();
    void BeginRound();
    void NextTurn();
    void Think();
    void Force();
    void Stop();  ///< nobody may do anything, and nothing follows
    void Wait(float seconds, void (R500OfflineServer::*then)());
    bool Pick(size_t seat, CardValue fromPile);
    bool Lay(size_t seat, int slot, const R500Cards& cards);
    bool Discard(size_t seat, CardValue card, bool isForced = false);
    void End();
    static std::string Role(size_t seat);

    std::mt19937_64 mRandom;
    R500Game mGame;
    std::array<R500Hand, 2> mHands;  ///< the own one first
    std::array<int, 2> mTotals{};
    size_t mTurn = 1;  ///< the next one is the player's
    int mTurns = 0;
    bool mIsPlaying = false;  ///< somebody may do something
    Tween mWait, mTimeOut;
};

}  // namespace cr
