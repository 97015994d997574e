#pragma once
#include <array>
#include <memory>
#include <vector>

#include "engine/tween.h"
#include "games/teenpatti/table_data.h"

namespace cr {

class GinVodiMono;
class PattiChips;
class teenPatti_view;

/// The hands on the table: three cards at each seat, dealt face down, turned when the server shows them.
class PattiCards {
public:
    explicit PattiCards(PattiChips& chips) : mChips(chips) {}
    ~PattiCards() { Clear(); }

    void Deal();
    void EndDeal();
    void FreshStates();
    void HideSeeButtons();
    void Turn();
    void EndTurn();
    void RemoveLeft();
    void ShowType();
    void Clear();  ///< back to the cache

private:
    using Hand = std::vector<Ref<GinVodiMono>>;
    struct Flip {
        int pos;
        bool isBack;
        Tween run;
    };
    Hand* GetHand(int pos) { return pos >= 0 ? &mHands[static_cast<size_t>(pos)] : nullptr; }
    void Remove(Hand& hand);
    GinVodiMono* Lay(int pos, int index);
    void DealOne(int pos, int index);
    void DealEnded();
    static void SetTurned(Hand& hand, bool isUp);
    void SetFaces(const TeenPattiPlayerData& player);

    PattiChips& mChips;
    std::array<Hand, TeenPattiData::kSeats> mHands;
    Tween mDeal;
    bool mIsDealing = false;
    std::vector<Flip> mFlips;
};

}  // namespace cr
