#include "rummy/rummy13/center.h"

#include "boot/asset_manager.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/number_show.h"
#include "engine/widgets.h"
#include "lobby/entry_util.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {
namespace {

/// Below everything else that lies on the table; unseen until it is shown.
Node* MakePanel(const char* name, game_view& view) {
    const Asset panel = AssetManager::Instance()->LoadAsset(eAssetType::Template, std::string("prefab/ui/") + name);
    if (!panel.mTemplate) return nullptr;
    Node* n = panel.mTemplate->Clone(view.mNodes.secondView_tr.Get());
    n->SetAsFirst();
    n->GetOrAdd<OpacityGroup>()->SetAlpha(0);
    return n;
}

void Place(Node* panel, game_view& view) {
    if (!panel) return;
    GameViewUtil::SetWorldPos(view.GetScenePos(e3DPos::centerPos), panel);
    panel->SetLocalScale(GameViewUtil::GetWorldScale(SceneUIInfoMgr::Instance()->mDefaultScale(), 1));
}

void Fade(Node* panel, float alpha, float seconds) {
    if (panel) SingleAnimation::Get(panel)->ShowAni(FadeTo(panel->Get<OpacityGroup>(), alpha, seconds));
}

void Write(Node* panel, const char* text, int64_t number) {
    if (auto* t = panel ? panel->Find<Text>(text) : nullptr) t->SetText(NumberShow::GetShowNumber(number, true, false));
}

}  // namespace

void GameCenterInfo::Init(game_view& view) {
    mPanel = MakePanel("game_info0", view);
    if (!mPanel) return;
    mPanel->Find<Image>("ImageCoin")
        ->SetSprite(mIsPrix ? "ui_atlas/cards/bg_table_chip" : "ui_atlas/cards/bg_table_golds");
    auto* caption = mPanel->Find<Image>("num_type");
    caption->SetSprite(mIsPrix ? "ui_atlas/cards/bg_table_chipscore" : "ui_atlas/cards/bg_table_goldsscore");
}

void GameCenterInfo::InitCenter(game_view& view) {
    Place(mPanel.Get(), view);
}

void GameCenterInfo::Show() {
    Write(mPanel.Get(), "point", Gin13Rummy::Instance()->GetPoint2Gold());
    Fade(mPanel.Get(), 1, .5f);
}

void GameCenterInfo::Hide() {
    Fade(mPanel.Get(), 0, .5f);
}

void pool_game_center::Init(game_view& view) {
    mPanel = MakePanel("pool_game_center", view);
}

void pool_game_center::InitCenter(game_view& view) {
    Place(mPanel.Get(), view);
}

void pool_game_center::Show() {
    if (!mPanel) return;
    if (auto match = GinEntryUtil::mMatchInfo) {
        Write(mPanel.Get(), "entryBet_txt", match->game_detail().point2glod());
        Write(mPanel.Get(), "winnings_txt", match->game_detail().jackpot());
    }
    mPanel->Find<Text>("round_txt")->SetText(std::to_string(Gin13Rummy::Instance()->GetRound()));
    Fade(mPanel.Get(), 1, .3f);
}

void pool_game_center::Hide() {
    Fade(mPanel.Get(), 0, .3f);
}

}  // namespace cr
