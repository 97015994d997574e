#include "table/turn_clock.h"

#include <algorithm>

#include "contracts/role_lobby.pb.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/visit.h"

namespace cr {
namespace {

// For who is started anew in the middle of a round: where a turn was heard last, and when.
constexpr const char *kTable = "turnTable", *kTime = "turnTime";
constexpr double kLongAgo = -1e6;

int64_t GetTable() {
    const auto& seat = Visit::Get().GetSeat();
    return seat ? seat->gameid() : 0;
}

}  // namespace

TurnClock::TurnClock() : mLastWord(kLongAgo) {
    const auto& store = Engine::Get().GetStore();
    if (store.GetInt(kTable) != GetTable()) return;
    const int64_t silence = std::max<int64_t>(0, Engine::Get().GetUtcMillis() - store.GetInt(kTime));
    mLastWord = Engine::Get().GetRealTime() - static_cast<double>(silence) / 1000;
}

void TurnClock::Hear(const S2CMsgData& message, bool isReplay) {
    switch (message.ms) {
        case eMsgId::CMD_S2C_GAME_PLAY:
            mTold = 0;
            return;
        case eMsgId::CMD_S2C_GAME_ENTER:
            return;  // the silence ends with the round that follows
        case eMsgId::CMD_S2C_GAME_SWITCH_TABLE:
            mTurns.clear();
            mLastWord = kLongAgo;
            return;
        case eMsgId::CMD_S2C_GAME_PREPARE_NEXT_ROUND:
            mTurns.clear();
            break;
        case eMsgId::CMD_S2C_GAME_BEGIN:
        case eMsgId::CMD_S2C_GAME_BEGIN_TEENPATTI:
        case eMsgId::CMD_S2C_GAME_DRAW_CARD:  // who ends a street may open the next, in the very same words
        case eMsgId::CMD_S2C_GAME_TURN:
        case eMsgId::CMD_S2C_GAME_DECLARE_TURN:
        case eMsgId::CMD_S2C_GAME_PERSIANRUMMY_TURN:
        case eMsgId::CMD_S2C_GAME_ROUND_TEENPATTI:
        case eMsgId::CMD_S2C_GAME_RATIO_CARD_INFO:  // and who was refused may have his turn again
            isReplay ? HearAgain(std::string(message.Bytes())) : HearTurn(std::string(message.Bytes()));
            break;
        default:
            break;
    }
    if (!isReplay) mLastWord = Engine::Get().GetRealTime();
}

void TurnClock::HearTurn(std::string said) {
    if (!mTurns.empty() && mTurns.back().said == said) return;
    mTurns.push_back({std::move(said), Engine::Get().GetRealTime()});
    auto& store = Engine::Get().GetStore();
    store.SetInt(kTable, GetTable());
    store.SetInt(kTime, Engine::Get().GetUtcMillis());
}

void TurnClock::HearAgain(std::string said) {
    if (mTold < mTurns.size() && mTurns[mTold].said != said) mTurns.resize(mTold);  // another round
    if (mTold++ == mTurns.size()) mTurns.push_back({std::move(said), mLastWord});
}

float TurnClock::GetSpent() const {
    return mTurns.empty() ? 0 : static_cast<float>(Engine::Get().GetRealTime() - mTurns.back().begin);
}

}  // namespace cr
