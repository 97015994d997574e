#pragma once
#include <array>
#include <memory>

#include "engine/image.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "games/malay/rules/malay_hints.h"
#include "table/round_banner.h"
#include "table/table_view.h"

namespace cr {

inline constexpr float MalayCardWidth = 105, MalayCardHeight = 152;

inline constexpr size_t kMalayMarks = 8;  ///< shown at once, at most

struct MalayCardParts {
    Image *face, *standsFor;
    Node* tip;
    static MalayCardParts Find(Node* card);
};

/// The Malay rummy table: places and widgets, no game. The table's systems work on it.
class malayRy_view : public TableView {
public:
    struct Nodes {
        Ref<Node> cardsArea_tr, fingerLayer_tr, midderLayer_tr, boomLayer_tr, flyBoom_tr, boomEffect, handCardsArea_tr,
            vsBtns_tr, btnHint_tr, btnSort_tr, tips_tr, btnBack_tr, popNode_tr, boomTipNode_tr, selPage_tr, selCont_tr,
            selShade, selClose, banner, PopEmojiShow_tr, popShow_tr, trusteeship_tr, trusteCancel_tr, wifi;
        Ref<Text> boom_txt, gold_txt, tips_txt, sortLabel;
        std::array<Ref<Node>, kMostMalayMelds> places, frames, newWords;  ///< of the melds; what lights one up
        std::array<Ref<Image>, kMostMalayMelds> fingers;
        std::array<Ref<Image>, kMalayMarks> marks, badges;  ///< whose cards these are
        std::array<Ref<Node>, 9> choices, choiceCards;
    } mNodes;
    std::array<Ref<Node>, 4> mHeads;
    /// Where a seat is shown: three sit on three sides.
    static int GetPlace(int pos, bool isFourTable) { return pos == 2 && !isFourTable ? 3 : pos; }
    Node* GetHead(int pos) const;

    RoundBanner mBanner;
    void OnCreate() override;
};

}  // namespace cr
