#pragma once
#include <memory>

#include "core/system_base.h"
#include "engine/tween.h"

namespace gin::game {
class Over;
}

namespace cr {

class poker_view;
class TexasData;
class TexasScore;
struct TexasPlayerData;

/// What a hand looks like from the deal to the last pot. Every show comes to its end: in its time, at once when the
/// hand goes on, or at once in a replay.
class TexasShowSystem : public SystemBase {
public:
    TexasShowSystem();
    ~TexasShowSystem() override;
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    // --- Before the hand
    void ShowWaiting();
    void HideWaiting();
    void Announce();

    // --- Cards
    void Deal();
    void EndDeal() { mDeal.Complete(); }
    void FreshHands();  ///< who is out has none
    void ShowBoard();

    // --- The result: pot after pot, the main pot last
    void Settle();
    void NamePot(const gin::game::Over& pot, bool isMain);
    void ShowPot(const gin::game::Over& pot);
    void ShowHands(const gin::game::Over& pot);
    void ShowType(const gin::game::Over& pot);
    void HideType();
    void LightCards(const gin::game::Over& pot);
    void PayPot(const gin::game::Over& pot, float wait);

    Tween mWaiting, mDeal, mBoard, mSettle, mType, mPay;
    size_t mShown = 0;  ///< cards of the board
};

/// Starts it, or brings it to its end at once: what is told again is not played.
Tween PlayTexas(const Tween& show);
void PlayTexasSound(int id);  ///< not in a replay
/// Seconds and other measures of the game's shows, for designers to tune.
float GetTexasTime(const char* key);

}  // namespace cr
