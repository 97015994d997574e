#include "lobby/lobby_item.h"

#include "core/button_warp.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/effect.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/offers.h"
#include "lobby/rewards.h"

namespace cr {

using enum PlayMethodType;

namespace {

struct GamePicture {
    PlayMethodType type;
    const char *moving, *still;
};
constexpr GamePicture kPictures[] = {
    {Play_TeenPatti, "lobbyItem_patti3", "item_5"},
    {Play_Private, "lobbyItem_private", "item_6"},
    {Play_13, "lobbyItem_13Card", "item_1"},
    {Play_Gin, "lobbyItem_gin", "item_2"},
    {Play_Rummy500, "lobbyItem_persian", "item_3"},
    {Play_Pool, "lobbyItem_pool", "item_7"},
    {Play_Rummy500Tow, "lobbyItem_rummy500", "item_4"},
    {Play_RedBlackFight, "lobbyItem_redblue", "item_8"},
    {Play_Texas, "lobbyItem_texas", ""},
    {Play_MalayRy_3, "lobbyItem_malay3", ""},
    {Play_MalayRy_4, "lobbyItem_malay4", ""},
    {WinningGoalTournament, "lobbyItem_tournament", ""},
};

}  // namespace

lobbyItem_1* lobbyItem_1::Get(Node* tile) {
    return tile->GetOrAdd<lobbyItem_1>();
}

void lobbyItem_1::InitData(int order, PlayMethodType type, Node* parent, Action click) {
    mPlayType = type;
    mRealOrder = order;
    mClickAc_ = std::move(click);
    Node* tile = GetNode();
    tile->SetName(fmt::format("item_{}", order));
    tile->SetParent(parent, false);
    tile->SetLocalRotation(Quat(1, 0, 0, 0));
    tile->SetLocalScale(1);
    tile->SetLocalPosition(Vec3(0));
    ShowPicture();
    tile->SetActive(true);
    ButtonWarp::Get(tile, 2)->SetClickFunc({this, &lobbyItem_1::OnClickPlayGame});
    if (type == Play_MalayRy_4) MsgMgr::Instance()->Regist(eMsg::eMalayRyPlayNow, this);
}

void lobbyItem_1::ShowPicture() {
    auto* still = GetNode()->Find<Image>("icon");
    const auto* picture = std::ranges::find(kPictures, mPlayType, &GamePicture::type);
    if (picture == std::end(kPictures)) return still->GetNode()->SetActive(false);
    Node* moving = Engine::Get().GetAssets().Make(std::string("prefab/lobby_items/") + picture->moving, GetNode());
    still->GetNode()->SetActive(!moving);
    if (!moving) {
        still->SetSprite(std::string("ui_atlas/high_quality/") + picture->still);
        return still->SetNativeSize();
    }
    moving->SetLocalScale({100, 100, 0});  // these pictures measure hundreds of pixels
    moving->SetLocalRotation(Quat(1, 0, 0, 0));
    moving->SetLocalPosition(Vec3(0));
    if (auto* effect = moving->Get<Effect>()) effect->Play("idle", true);
    if (Node* soon = moving->Find("art/soon_img")) soon->SetActive(!GinEntryUtil::IsHere(mPlayType));
}

void lobbyItem_1::OnClickPlayGame() {
    if (!CheckFirstEnter()) Play();
}

bool lobbyItem_1::CheckFirstEnter() {
    if (!RoomHooks::Get().lessons.isOfferDue(static_cast<int>(mPlayType))) return false;
    MsgMgr::Instance()->UnRegist(eMsg::eReCallPlayNow, this);
    MsgMgr::Instance()->Regist(eMsg::eReCallPlayNow, this);
    return UIManager::Instance()->OpenView("firstGuide_view", {mPlayType}) != nullptr;
}

void lobbyItem_1::Play() {
    if (mClickAc_) return mClickAc_();
    GameClickAc();
}

void lobbyItem_1::GameClickAc() {
    if (PrivateTableAndNoTime() || EnterRedBlackFight()) return;
    UIManager::Instance()->OpenView("PlayInfo_view", {mPlayType});
}

bool lobbyItem_1::PrivateTableAndNoTime() const {
    if (mPlayType != Play_Private || Offers::Get().PrivateRoomTime() > 0) return false;
    UIManager::Instance()->OpenView("privateTablePurchase_view");
    return true;
}

bool lobbyItem_1::EnterRedBlackFight() const {
    if (mPlayType != Play_RedBlackFight) return false;
    if (Rewards::Get().BrokeHelp())
        Rewards::Get().OpenBroke();
    else
        GinEntryUtil::enterRedBlack();
    return true;
}

bool lobbyItem_1::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eMalayRyPlayNow) OnClickPlayGame();
    if (id == eMsg::eReCallPlayNow) {
        MsgMgr::Instance()->UnRegist(id, this);
        if (extra.Flag()) Play();
    }
    return false;
}

}  // namespace cr
