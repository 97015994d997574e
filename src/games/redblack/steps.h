#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "core/msg_mgr.h"
#include "table/own_tween.h"

namespace cr {

class RedBlackFightData;

/// One thing after another that a stage shows. Where there is no view, only time passes.
struct RBStep {
    virtual ~RBStep() = default;
    virtual float GetAniTime() const = 0;  ///< seconds until the next one begins
    virtual void BeginAni() = 0;
    virtual void EndAni() {}  ///< all at rest at once, whether it ran, runs or never began
};

/// Plays steps, each when those before it have had their time.
class RBSteps {
public:
    std::vector<std::unique_ptr<RBStep>> list;
    void Play(float wait = 0);
    void End();

private:
    OwnTween mTween;  ///< a log-out ends nothing before
};

// --- Of a round's beginning
std::unique_ptr<RBStep> MakeVersus(RedBlackFightData& data);
std::unique_ptr<RBStep> MakeDeal(RedBlackFightData& data);
/// Posts once, at the latest when the stage ends.
std::unique_ptr<RBStep> MakeNotice(void (*post)(), float seconds);
/// The clock; when it has run down, the table is closed to bets.
std::unique_ptr<RBStep> MakeCountdown(RedBlackFightData& data);
void CloseBets(RedBlackFightData& data);

// --- Of its result
std::unique_ptr<RBStep> MakeOpenHands(RedBlackFightData& data);
std::unique_ptr<RBStep> MakeFrameLight(RedBlackFightData& data);
std::unique_ptr<RBStep> MakeWinGolds(RedBlackFightData& data);
std::unique_ptr<RBStep> MakeShowWin(RedBlackFightData& data);

/// Whether the stronger hand pays those who bet on luck: a pair of nines or more.
bool HasLuck(const RedBlackFightData& data);
/// The seats to which the chips fly; the others' when nobody has won.
std::vector<size_t> GetWinners(const RedBlackFightData& data);

}  // namespace cr
