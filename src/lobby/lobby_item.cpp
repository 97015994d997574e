/*
 * Sets up one tile of the lobby's row and decides where a tap on it leads. InitData gives the tile
 * its game, picture and place and wires the tap. A tap first checks whether a lesson is due; if
 * its page opens, the tap ends there, and HandleMsg goes on with it when the answer comes as a
 * message. Play then runs the action given to InitData or, without one, looks for the game's own
 * page.
 */
#include "lobby/lobby_item.h"

#include "core/button_warp.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/entry_util.h"
#include "lobby/offers.h"
#include "lobby/rewards.h"

namespace cr {

using enum PlayMethodType;

namespace {

struct TileNodes {
    Node* icon;
};
const ViewNodes<TileNodes> kTile("lobby_view_v2", "AlphaEvent_tr/ItemsContainer_tr/lobbyItem_tr",
                                 {{"icon", &TileNodes::icon}});

}  // namespace

/// Two tiles lead to no game of their own.
static std::string GetPicture(PlayMethodType type) {
    if (type == Play_Private) return "private";
    if (type == WinningGoalTournament) return "tournament";
    const GameSign* game = GinEntryUtil::GetSign(type);
    // A type without a sign gives an empty name, so ShowPicture then asks for the bare prefix
    // "lobbyItem_".
    return game ? game->tile : "";
}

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
    ButtonWarp::Get(tile, kClick)->SetClickFunc({this, &lobbyItem_1::OnClickPlayGame});
    // This game can also be started by a message, which HandleMsg treats as a tap, lesson
    // included.
    if (type == Play_MalayRy_4) MsgMgr::Instance()->Regist(eMsg::eMalayRyPlayNow, this);
}

void lobbyItem_1::ShowPicture() {
    kTile.Find(GetNode()).icon->SetActive(false);
    Node* moving = Engine::Get().GetAssets().Make("prefab/lobby_items/lobbyItem_" + GetPicture(mPlayType), GetNode());
    if (!moving) return;
    moving->SetLocalScale({100, 100, 0});  // these pictures measure hundreds of pixels
    moving->SetLocalRotation(Quat(1, 0, 0, 0));
    moving->SetLocalPosition(Vec3(0));
}

void lobbyItem_1::OnClickPlayGame() {
    if (!CheckFirstEnter()) Play();
}

bool lobbyItem_1::CheckFirstEnter() {
    if (!RoomHooks::Get().lessons.isOfferDue(static_cast<int>(mPlayType))) return false;
    // Taken off before it is added, so that a second tap before the answer does not register the
    // tile twice.
    MsgMgr::Instance()->UnRegist(eMsg::eReCallPlayNow, this);
    MsgMgr::Instance()->Regist(eMsg::eReCallPlayNow, this);
    // If the page does not open, this is false and the tap goes straight on to Play.
    return UIManager::Instance()->OpenView("firstGuide_view", {mPlayType}) != nullptr;
}

void lobbyItem_1::Play() {
    // The given action replaces GameClickAc whole, with its checks for private time and for the
    // broke.
    if (mClickAc_) return mClickAc_();
    GameClickAc();
}

void lobbyItem_1::GameClickAc() {
    // A tile may be tapped while the offer of a lesson folds up, which leads there, too.
    if (Node::FindInScene("UGUI/Root/PlayInfo_view") || PrivateTableAndNoTime() || EnterRedBlackFight()) return;
    UIManager::Instance()->OpenView("PlayInfo_view", {mPlayType});
}

bool lobbyItem_1::PrivateTableAndNoTime() const {
    if (mPlayType != Play_Private || Offers::Get().PrivateRoomTime() > 0) return false;
    UIManager::Instance()->OpenView("privateTablePurchase_view");
    return true;
}

/// Elsewhere the table's pictures come while a stake is chosen.
static Routine EnterWithPictures() {
    // Both locals live in the coroutine's frame, so they last through the wait.
    const auto pictures = GinEntryUtil::Preload(Play_RedBlackFight);
    const Delegate<bool()> areThere = [pictures] { return pictures->IsDone(); };
    co_await Until(areThere);
    GinEntryUtil::enterRedBlack();
}

bool lobbyItem_1::EnterRedBlackFight() {
    if (mPlayType != Play_RedBlackFight) return false;
    // Either way the tap is used up: true keeps GameClickAc from opening PlayInfo_view as well.
    if (Rewards::Get().BrokeHelp())
        Rewards::Get().OpenBroke(true);
    else
        StartRoutine(EnterWithPictures());
    return true;
}

bool lobbyItem_1::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eMalayRyPlayNow) OnClickPlayGame();
    if (id == eMsg::eReCallPlayNow) {
        // One answer is enough. Were the tile still listening, an answer meant for another tile
        // would start this game, too.
        MsgMgr::Instance()->UnRegist(id, this);
        if (Read<eMsg::eReCallPlayNow>(extra)) Play();
    }
    return false;
}

}  // namespace cr
