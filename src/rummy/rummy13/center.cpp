#include "rummy/rummy13/center.h"

#include "contracts/role_lobby.pb.h"
#include "lobby/entry_util.h"
#include "lobby/view_parts.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {

void GameCenterInfo::Fill(Node* panel) {
    auto picture = [panel](const char* path, const char* name) {
        if (auto* image = panel->Find<Image>(path)) image->SetSprite(name);
    };
    picture("ImageCoin", mIsPrix ? "ui_atlas/cards/bg_table_chip" : "ui_atlas/cards/bg_table_golds");
    picture("num_type", mIsPrix ? "ui_atlas/cards/bg_table_chipscore" : "ui_atlas/cards/bg_table_goldsscore");
    const auto* game = Gin13Rummy::Instance();
    const auto match = GinEntryUtil::mMatchInfo();
    const bool isAnnounced = game->mNotifyBeginData() || !match;
    ShowText(panel, "point", Amount(isAnnounced ? game->GetPoint2Gold() : match->game_detail().point2glod()));
}

void pool_game_center::Fill(Node* panel) {
    if (const auto match = GinEntryUtil::mMatchInfo()) {
        ShowText(panel, "entryBet_txt", Amount(match->game_detail().point2glod()));
        ShowText(panel, "winnings_txt", Amount(match->game_detail().jackpot()));
    }
    ShowText(panel, "round_txt", std::to_string(Gin13Rummy::Instance()->GetRound()));
}

}  // namespace cr
