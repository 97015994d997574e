#include "social/emoji_panel.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/picture_effects.h"
#include "core/room_hooks.h"
#include "core/top_view.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "lobby/emoji_show.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr Vec2 kAway{0, 340};
constexpr const char *kStill = "root_tr/staticScroll_tr", *kMoving = "root_tr/dynamicScroll_tr";
constexpr const char *kStillRows = "root_tr/staticScroll_tr/Viewport/staticContent_tr",
                     *kMovingRows = "root_tr/dynamicScroll_tr/Viewport/dynamicContent_tr";

const ViewPaths kPanel("prefab/ui/game_emoji",
                       {kStillRows, kMovingRows, "staticItem_tr/icon", "dynamicItem_tr/icon", "dynamicItem_tr/price_tr",
                        "dynamicItem_tr/price_tr/number", "root_tr/tabs_tr/DynBtn_tr/on_img",
                        "root_tr/tabs_tr/StaticBtn_tr/on_img", "root_tr/BtnUp_tr"});
const ViewPaths kSale("prefab/ui/buyemoji_view",
                      {"close_img", "Root_tr/btnClose_tr", "Root_tr/emoji_tr", "Root_tr/ok_img",
                       "Root_tr/ok_img/number_txt", "Root_tr/toggle_img", "Root_tr/toggleicon_img"});

int GetPriceOf(int face) {
    return XLuaMgr::Instance()->animation_emoji.GetInt(face, "gem");
}

bool IsOwned(int face) {
    return std::ranges::count(People::Get().mBuyedEmojis, face) > 0;
}

}  // namespace

// --- The panel

game_emoji* game_emoji::Instance() {
    if (sPanel) return sPanel.Get();
    top_view* top = UIManager::Instance()->GetTopView();
    Node* panel =
        top ? Engine::Get().GetAssets().Make("prefab/ui/game_emoji", top->GetNewChildRoot("emoji_root")) : nullptr;
    if (panel) sPanel = panel->Add<game_emoji>();
    return sPanel.Get();
}

void game_emoji::HideEmoji() {
    if (sPanel && sPanel->mIsShown) sPanel->Hide();
}

void game_emoji::DisplayEmoji() {
    mIsShown ? Hide() : Show();
}

void game_emoji::OnCreate() {
    Node* n = GetNode();
    Fill(kStillRows, "staticItem_tr", false);
    Fill(kMovingRows, "dynamicItem_tr", true);
    FreshEmojiInfo();
    auto bind = [n](const char* path, Action click) {
        ButtonWarp::Get(n->Find(path), kClick)->SetClickFunc([click = std::move(click)] { click(); });
    };
    bind("root_tr/BtnUp_tr", {this, &game_emoji::Hide});
    bind("root_tr/tabs_tr/DynBtn_tr", [this] { ShowTab(true); });
    bind("root_tr/tabs_tr/StaticBtn_tr", [this] { ShowTab(false); });
    BackKey::Set(n->Find("root_tr"), {this, &game_emoji::Hide});
    MsgMgr::Instance()->Regist(eMsg::eGetBuyedEmojiInfo, this);
}

bool game_emoji::HandleMsg(int, eMsg, const Extra&) {
    FreshEmojiInfo();
    return false;
}

void game_emoji::Fill(const char* content, const char* item, bool isMoving) {
    auto* lua = XLuaMgr::Instance();
    for (int face : (isMoving ? lua->animation_emoji : lua->emoji).GetKeys()) {
        Node* row = GetNode()->Find(item)->Clone(GetNode()->Find(content));
        row->SetName(std::to_string(face));
        row->SetActive(true);
        if (!isMoving)
            row->Find<Image>("icon")->SetSprite("ui_atlas/dynamic_face/" + lua->emoji.GetStr(face, "picture_id"));
        ButtonWarp::Get(row, kClick)->SetClickFunc([this, face, isMoving] { Click(face, isMoving); });
    }
}

void game_emoji::FreshEmojiInfo() {
    for (Node* row : GetNode()->Find(kMovingRows)->GetChildren()) {
        const int face = std::atoi(row->GetName().c_str());
        PlayFace(row->Find<FrameAnimation>("icon"), face);
        ShowPart(row, "price_tr", !IsOwned(face));
        ShowText(row, "price_tr/number", std::to_string(GetPriceOf(face)));
    }
}

void game_emoji::Show() {
    mIsShown = true;
    Node* panel = GetNode()->Find("root_tr");
    panel->SetActive(true);
    BackKey::EndClosing(panel);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, {0, 0}, .3f).SetEase(eEase::eOutBack));
    ShowTab(true);
}

void game_emoji::Hide() {
    mIsShown = false;
    Node* panel = GetNode()->Find("root_tr");
    if (!BackKey::BeginClosing(panel)) return;
    SingleAnimation::Get(panel)->ShowAni(
        MoveAnchoredTo(panel, kAway, .3f).SetEase(eEase::eInCubic).OnComplete([panel] { panel->SetActive(false); }));
}

void game_emoji::ShowTab(bool isMoving) {
    Node* n = GetNode();
    ShowPart(n, kMoving, isMoving);
    ShowPart(n, kStill, !isMoving);
    ShowPart(n, "root_tr/tabs_tr/DynBtn_tr/on_img", isMoving);
    ShowPart(n, "root_tr/tabs_tr/StaticBtn_tr/on_img", !isMoving);
    n->Find(isMoving ? kMovingRows : kStillRows)->SetAnchoredPosition({0, 0});
}

void game_emoji::Click(int face, bool isMoving) {
    if (isMoving && !IsOwned(face)) {
        UIManager::Instance()->OpenView("buyemoji_view", {face});
    } else {
        gin::game::DynamicChat emoji;
        emoji.set_id(RoleInfo::Instance()->mSelfId());
        emoji.set_item(face);
        emoji.set_isanimation(isMoving);
        TableMessages::Say(CMD_C2S_GAME_DYNAMIC_CHAT, emoji);
    }
    Hide();
}

// --- The sale

void buyemoji_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    mFace = args.Int(0);
    Node* panel = GetNode()->Find("Root_tr");
    CloseBy({"close_img", "Root_tr/btnClose_tr"});
    ButtonWarp::Get(panel->Find("ok_img"), kClick)->SetClickFunc({this, &buyemoji_view::Buy});
    ButtonWarp::Get(panel->Find("toggle_img"), kClick)->SetClickFunc([this] {
        mIsAll = !mIsAll;
        Refresh();
    });
    MsgMgr::Instance()->Regist(eMsg::eGetBuyedEmojiInfo, this);
    Refresh();
    PlayFace(panel->Find<FrameAnimation>("emoji_tr"), mFace);
    panel->SetLocalScale(0);
    ScaleTo(panel, Vec3(1), .3f).SetEase(eEase::eOutBack).SetDelay(.1f);
}

void buyemoji_view::OnHide() {
    UIBase::OnHide();
    MsgMgr::Instance()->UnRegist(eMsg::eGetBuyedEmojiInfo, this);
}

bool buyemoji_view::HandleMsg(int, eMsg, const Extra&) {
    Refresh();
    return false;
}

int buyemoji_view::GetPrice() const {
    if (!mIsAll) return GetPriceOf(mFace);
    int sum = 0;
    for (int face : XLuaMgr::Instance()->animation_emoji.GetKeys())
        if (!IsOwned(face)) sum += GetPriceOf(face);
    return sum;
}

void buyemoji_view::Refresh() {
    ShowPart(GetNode(), "Root_tr/toggleicon_img", mIsAll);
    ShowText(GetNode(), "Root_tr/ok_img/number_txt", Amount(GetPrice()));
}

void buyemoji_view::Buy() {
    auto* lobby = GameLobby::Instance();
    if (GetPrice() > lobby->GetPlayer().gem()) {
        RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGems);
    } else if (mIsAll) {
        lobby->SendNetMsg(CMD_C2S_ROLE_BUY_ALL_EMOJI, gin::common::EmptyMessage());
    } else {
        gin::role::BuyOneEmoji one;
        one.set_num(mFace);
        lobby->SendNetMsg(CMD_C2S_ROLE_BUY_ONE_EMOJI, one);
    }
    Dismiss();
}

}  // namespace cr
