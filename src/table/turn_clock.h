#pragma once
#include <string>
#include <vector>

#include "net/frame.h"

namespace cr {

/// When the turns of a round began. Servers tell a lost round again without its times: a turn that was heard before
/// began when it was heard first, any other is taken to be as old as the silence. Too little time shown does no harm.
class TurnClock {
public:
    TurnClock();
    void Hear(const S2CMsgData& message, bool isReplay);  ///< whatever a table hears
    float GetSpent() const;                               ///< seconds of the turn that runs

private:
    void HearTurn(std::string said);
    void HearAgain(std::string said);

    struct Turn {
        std::string said;
        double begin;
    };
    std::vector<Turn> mTurns;  ///< of the round, in their order, with the deal and the streets
    size_t mTold = 0;          ///< so many have been told again
    double mLastWord;          ///< that was heard before the silence; long ago: none
};

}  // namespace cr
