#pragma once
#include <memory>

#include "table/stage_system.h"

namespace gin::game {
class Over;
}

namespace cr {

class TexasData;

/// What a hand looks like from the first guest to the last pot. Each show comes to its end: in its time, at once when
/// the hand goes on, or at once in a replay.
enum class eTexasStage { eEnterGame, eDealingCard, eShowDeskCard, eSettlement };

std::shared_ptr<SystemBase> MakeTexasStages(TexasData& table);

/// The result: pot after pot, the main pot last.
class TexasSettlement : public TableStage<eTexasStage::eSettlement, TexasData> {
public:
    using TableStage::TableStage;
    void begin() override;
    void end() override;

private:
    void StopPot();
    void NamePot(const gin::game::Over& pot, bool isMain);
    void ShowPot(const gin::game::Over& pot);
    void ShowHands(const gin::game::Over& pot);
    void ShowType(const gin::game::Over& pot);
    void HideType();
    void LightCards(const gin::game::Over& pot);
    void PayPot(const gin::game::Over& pot, float wait);

    OwnTween mType, mPay;
};

/// Starts it, or brings it to its end at once: what is told again is not played.
Tween PlayTexas(const Tween& show);
void PlayTexasSound(int id);  ///< not in a replay
/// Seconds and other measures of the game's shows, for designers to tune.
float GetTexasTime(const char* key);

}  // namespace cr
