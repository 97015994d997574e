#pragma once
#include <map>
#include <string>
#include <vector>

#include "games/teenpatti/table_data.h"
#include "table/own_tween.h"

namespace cr {

/// Money on its way: from the players to the pot, and from there to the winner.
class PattiChips {
public:
    ~PattiChips();

    void FlyBoots();   ///< of all who play
    void LandBoots();  ///< at once, if they are still flying
    void FlyBets();
    void EndBets();
    void FreshPot();
    void PayWinner();
    void ShowForced();  ///< that the server ended the round, before its result
    void EndForced();

private:
    struct Flight {
        Ref<Node> chip;
        Tween run;
        Action then;
        bool isBoot;
    };
    void Fly(const TeenPattiUi::AddBetsData& bet, float seconds, bool isBoot);
    void Land(Flight flight);
    void LandAll(bool areBoots);
    void FreshPile(int64_t pot);

    std::map<int, Flight> mFlights;
    int mLast = 0;
    int mChipsShown = 0;
    int64_t mPotShown = 0;
    OwnTween mForced, mToWinner;
};

}  // namespace cr
