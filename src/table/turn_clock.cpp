#include "table/turn_clock.h"

#include "engine/engine.h"

namespace cr {

void TurnClock::Hear(const S2CMsgData& message, bool isReplay) {
    switch (message.ms) {
        case eMsgId::CMD_S2C_GAME_PREPARE_NEXT_ROUND:
        case eMsgId::CMD_S2C_GAME_SWITCH_TABLE:
            mTurns.clear();
            return;
        case eMsgId::CMD_S2C_GAME_PLAY:
            mTold = 0;
            return;
        case eMsgId::CMD_S2C_GAME_BEGIN:
        case eMsgId::CMD_S2C_GAME_BEGIN_TEENPATTI:
        case eMsgId::CMD_S2C_GAME_DRAW_CARD:  // who ends a street may open the next, in the very same words
        case eMsgId::CMD_S2C_GAME_TURN:
        case eMsgId::CMD_S2C_GAME_DECLARE_TURN:
        case eMsgId::CMD_S2C_GAME_PERSIANRUMMY_TURN:
        case eMsgId::CMD_S2C_GAME_ROUND_TEENPATTI:
            break;
        default:
            return;
    }
    Turn turn{std::string(message.Bytes()), Engine::Get().GetRealTime()};
    if (!isReplay) {
        if (mTurns.empty() || mTurns.back().said != turn.said) mTurns.push_back(std::move(turn));
        return;
    }
    if (mTold < mTurns.size() && mTurns[mTold].said != turn.said) mTurns.resize(mTold);  // another round
    if (mTold++ == mTurns.size()) mTurns.push_back(std::move(turn));
}

float TurnClock::GetSpent() const {
    return mTurns.empty() ? 0 : static_cast<float>(Engine::Get().GetRealTime() - mTurns.back().begin);
}

}  // namespace cr
