#pragma once
#include <array>
#include <memory>

#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "games/rummy500/rummy500_data.h"
#include "table/round_banner.h"
#include "table/table_view.h"

namespace cr {

inline constexpr float R500CardWidth = 105, R500CardHeight = 152;
inline constexpr Color R500Dim{.62f, .62f, .62f, 1};  ///< cards of no use now
inline constexpr float R500HandRadius = 1550;         ///< of the hand's arc
/// The angle from one card of a hand to the next.
inline float R500HandStep(size_t cards) {
    constexpr float kWidest = .42f, kStep = .045f;
    return std::min(kStep, kWidest / std::max(1.f, static_cast<float>(cards) - 1));
}

struct R500CardParts {
    Image *face, *isNew;
    static R500CardParts Find(Node* card);
};

/// The Rummy 500 table: places and widgets, no game. The table's systems work on it.
class rummy500_view : public TableView {
public:
    struct Nodes {
        Ref<Node> melds_tr, pilecard_tr, backTop, discard_tr, card_tips_tr, HandCards_tr, hintBtn_tr, sortBtn_tr,
            start_tr, invite_tr, host_tr, btnPointDetail_tr, btnBack_tr, BtnSwitchTable_tr, jokerChose_tr, jokerShade,
            jokerClose, discardPile_tr, pileShade, pileClose, pilePanel, discardbg_tr, groupAni_tr, banner, finger_tr,
            topCanvas_tr, showPop_tr, trusteeship_tr, trusteCancel_tr, wifi, pilecardPos_tr, dealPos_tr,
            dealingCardMiddle_tr;
        Ref<Image> pickCardAreaTip_img, disArea_img, discardHigh_img;
        Ref<Text> remaincard_txt, pileTitle, discardarea_txt, card_tips_txt, meldPoint_txt, gold_txt, kind_txt,
            empty_txt, sortLabel;
        std::array<Ref<Node>, Rummy500Data::kMostMelds + 1> targets;  ///< the melds, and a new one
        std::array<Ref<Node>, R500Fit::kMostPlaces> jokerRows;
    } mNodes;
    std::array<Ref<Node>, 4> mHeads;

    RoundBanner mBanner;
    void ShowWaiting();  ///< for the next round

    /// For a deal, the stock stands in the middle of a clear table. Returns its way back, and the pile's coming.
    Tween LendStock();
    void RestStock();  ///< at once

    /// Comes and goes until it is told to stop; what can be done now.
    static void Pulse(Node* light, bool on);

    void OnCreate() override;
};

}  // namespace cr
