/*
 * Fills the panel in the middle of the table when its base asks for it. Nodes are looked up by
 * path at each fill, and a picture that is not found is skipped. Amounts come from the match
 * chosen in the lobby or from the running game.
 */
#include "rummy/rummy13/center.h"

#include "contracts/role_lobby.pb.h"
#include "core/view_nodes.h"
#include "lobby/entry_util.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {

namespace {

struct StakeNodes {
    Image *coin, *caption;
    Text* worth;
};
const ViewNodes<StakeNodes> kStakeNodes("game_info0", {{"ImageCoin", &StakeNodes::coin},
                                                       {"num_type", &StakeNodes::caption},
                                                       {"point", &StakeNodes::worth}});
struct PoolNodes {
    Text *entry, *prize, *round;
};
const ViewNodes<PoolNodes> kPoolNodes("pool_game_center", {{"entryBet_txt", &PoolNodes::entry},
                                                           {"winnings_txt", &PoolNodes::prize},
                                                           {"round_txt", &PoolNodes::round}});

}  // namespace

void GameCenterInfo::Fill(Node* panel) {
    const StakeNodes n = kStakeNodes.Find(panel);
    if (n.coin) n.coin->SetSprite(mIsPrix ? "ui_atlas/cards/bg_table_chip" : "ui_atlas/cards/bg_table_golds");
    if (n.caption)
        n.caption->SetSprite(mIsPrix ? "ui_atlas/cards/bg_table_chipscore" : "ui_atlas/cards/bg_table_goldsscore");
    const auto* game = Gin13Rummy::Instance();
    const auto match = GinEntryUtil::mMatchInfo();
    // Before the round is announced the match tells the stake, and afterwards the game does.
    // Without a match the game is asked too, so match is not read when it is empty.
    const bool isAnnounced = game->mNotifyBeginData() || !match;
    ShowText(n.worth, Amount(isAnnounced ? game->GetPoint2Gold() : match->game_detail().point2glod()));
}

void pool_game_center::Fill(Node* panel) {
    const PoolNodes n = kPoolNodes.Find(panel);
    // With no match, entry and prize keep the text they have; the round comes from the game and is
    // written anyway.
    if (const auto match = GinEntryUtil::mMatchInfo()) {
        ShowText(n.entry, Amount(match->game_detail().point2glod()));
        ShowText(n.prize, Amount(match->game_detail().jackpot()));
    }
    ShowText(n.round, std::to_string(Gin13Rummy::Instance()->GetRound()));
    FacePlayer();
}

}  // namespace cr
