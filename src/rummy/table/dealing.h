#pragma once
#include "rummy/table/game_view.h"

namespace cr {

class GinVodiMono;

struct DealingInfo {
    int BankerPosId = 0;
    CardValue FirstCardId = -1;  ///< the first open card
    int Joker = -1;              ///< the wild rank; -1: a game without
    CardList mCards;             ///< the own hand
};

/// The deal: a pointer finds the dealer, the own cards fly into the hand, the wild card and the first open card are
/// laid out. Made for one deal; DownDealingAni puts everything in its place at any instant.
class DealingCardAni : public Component {
public:
    void Play(DealingInfo info, Action end);  ///< without cards: only the end
    void DownDealingAni();

private:
    void SpinPointer(Sequence& s);
    void ShowDealer(Sequence& s);
    void ShowWildCard(Sequence& s);
    void ShowFirstCard(Sequence& s);
    Routine DealCards();
    GinVodiMono* mJokerCard();

    DealingInfo mInfo;
    Ref<game_view> mView;
    Ref<GinVodiMono> mJokerCard_;
};

}  // namespace cr
