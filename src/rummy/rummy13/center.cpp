#include "rummy/rummy13/center.h"

#include "contracts/role_lobby.pb.h"
#include "core/number_show.h"
#include "lobby/entry_util.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/center_panel.h"

namespace cr {
namespace {

void Write(Node* panel, const char* text, int64_t number) {
    if (auto* t = panel ? panel->Find<Text>(text) : nullptr) t->SetText(NumberShow::GetShowNumber(number, true, false));
}

}  // namespace

void GameCenterInfo::Init(game_view& view) {
    mPanel = CenterPanel::Make("game_info0", view);
    if (!mPanel) return;
    mPanel->Find<Image>("ImageCoin")
        ->SetSprite(mIsPrix ? "ui_atlas/cards/bg_table_chip" : "ui_atlas/cards/bg_table_golds");
    auto* caption = mPanel->Find<Image>("num_type");
    caption->SetSprite(mIsPrix ? "ui_atlas/cards/bg_table_chipscore" : "ui_atlas/cards/bg_table_goldsscore");
}

void GameCenterInfo::InitCenter(game_view& view) {
    CenterPanel::Place(mPanel.Get(), view);
}

void GameCenterInfo::Show() {
    Write(mPanel.Get(), "point", Gin13Rummy::Instance()->GetPoint2Gold());
    CenterPanel::Fade(mPanel.Get(), 1, .5f);
}

void GameCenterInfo::Hide() {
    CenterPanel::Fade(mPanel.Get(), 0, .5f);
}

void pool_game_center::Init(game_view& view) {
    mPanel = CenterPanel::Make("pool_game_center", view);
}

void pool_game_center::InitCenter(game_view& view) {
    CenterPanel::Place(mPanel.Get(), view);
}

void pool_game_center::Show() {
    if (!mPanel) return;
    if (auto match = GinEntryUtil::mMatchInfo) {
        Write(mPanel.Get(), "entryBet_txt", match->game_detail().point2glod());
        Write(mPanel.Get(), "winnings_txt", match->game_detail().jackpot());
    }
    mPanel->Find<Text>("round_txt")->SetText(std::to_string(Gin13Rummy::Instance()->GetRound()));
    CenterPanel::Fade(mPanel.Get(), 1, .3f);
}

void pool_game_center::Hide() {
    CenterPanel::Fade(mPanel.Get(), 0, .3f);
}

}  // namespace cr
