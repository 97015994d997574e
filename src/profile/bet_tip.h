#pragma once
#include <string>

#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "engine/text.h"

namespace cr {

struct BetOffer {
    bool isForGems = false;
    int stake = 0;
    int side = 1;
    int payout = 0;
    int handicap = 0;  ///< that the first side gives, in tenths
    std::string team;
    Action place;
};

/// Asks before a bet, until the player no longer wants to be asked.
class winningBetTip_view : public PageView {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    ViewType GetViewType() const override { return ViewType::Pop; }
    static bool IsSilenced();

private:
    void Confirm();

    struct Nodes {
        Ref<Node> mask, close, place;
        Ref<Text> stake;
        Ref<Node> gold, gems;
        Ref<Text> title, words;
        Ref<Node> silence, silenceMark;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
    BetOffer mOffer;
    bool isSaveOpen = false;
};

}  // namespace cr
