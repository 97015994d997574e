/*
 * Fills a sliding panel with faces from two configuration tables, sends the picked face to the
 * table, and sells moving faces for gems. A click becomes a chat message or, for a moving face the
 * player does not own, opens buyemoji_view with that face as its argument. That page sends a
 * purchase request, or opens the gem shop when there are too few gems, and closes either way.
 * Panel and page both listen for eGetBuyedEmojiInfo and read ownership from People again, so
 * neither holds a copy that could grow stale.
 */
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
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "lobby/emoji_show.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

// The hidden place of the panel, 340 above its resting place at {0, 0}. Hide slides to it, Show
// slides back.
constexpr Vec2 kEmojiAway{0, 340};

struct StillFace {
    Image* icon;
};
const ViewNodes<StillFace> kStillFace("game_emoji", "staticItem_tr", {{"icon", &StillFace::icon}});

struct FaceNodes {
    FrameAnimation* face;
    Node* sale;
    Text* price;
};
const ViewNodes<FaceNodes> kFace("game_emoji", "dynamicItem_tr",
                                 {{"icon", &FaceNodes::face},
                                  {"price_tr", &FaceNodes::sale},
                                  {"price_tr/number", &FaceNodes::price}});
struct SaleNodes {
    Node *ground, *panel, *close;
    FrameAnimation* face;
    Node* buy;
    Text* price;
    Node *all, *allMark;
};
const ViewNodes<SaleNodes> kSale("buyemoji_view", {{"close_img", &SaleNodes::ground},
                                                   {"Root_tr", &SaleNodes::panel},
                                                   {"Root_tr/btnClose_tr", &SaleNodes::close},
                                                   {"Root_tr/emoji_tr", &SaleNodes::face},
                                                   {"Root_tr/ok_img", &SaleNodes::buy},
                                                   {"Root_tr/ok_img/number_txt", &SaleNodes::price},
                                                   {"Root_tr/toggle_img", &SaleNodes::all},
                                                   {"Root_tr/toggleicon_img", &SaleNodes::allMark}});

// Looks in the table of moving faces, so a key from the still table must not be passed.
int GetPriceOf(int face) {
    return XLuaMgr::Instance()->animation_emoji.GetInt(face, "gem");
}

// Asks People at each call, so a refresh after a purchase needs no other step to see the new face.
bool IsOwned(int face) {
    return std::ranges::count(People::Get().mBuyedEmojis, face) > 0;
}

}  // namespace

const ViewNodes<game_emoji::Nodes> game_emoji::kNodes(
    "game_emoji", {{"root_tr", &Nodes::panel},
                   {"root_tr/BtnUp_tr", &Nodes::up},
                   {"{}", &Nodes::items, {"staticItem_tr", "dynamicItem_tr"}},
                   {"root_tr/tabs_tr/{}", &Nodes::tabs, {"StaticBtn_tr", "DynBtn_tr"}},
                   {"root_tr/tabs_tr/{}/on_img", &Nodes::tabMarks, {"StaticBtn_tr", "DynBtn_tr"}},
                   {"root_tr/{}", &Nodes::lists, {"staticScroll_tr", "dynamicScroll_tr"}},
                   {"root_tr/{}",
                    &Nodes::rows,
                    {"staticScroll_tr/Viewport/staticContent_tr", "dynamicScroll_tr/Viewport/dynamicContent_tr"}}});

// --- The panel

game_emoji* game_emoji::Instance() {
    // Callers share one panel. Without a top view, or when the prefab cannot be made, sPanel stays
    // empty, the result is null and the next call tries again.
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
    // mIsShown turns false when the closing slide starts, not when it ends, so a call during that
    // slide shows the panel again.
    mIsShown ? Hide() : Show();
}

void game_emoji::OnCreate() {
    mNodes = kNodes.Find(GetNode());
    // As an index false is 0 and true is 1, which matches the still, moving order of the arrays in
    // Nodes.
    for (const bool isMoving : {false, true}) {
        Fill(isMoving);
        ButtonWarp::Get(mNodes.tabs[isMoving].Get(), kClick)->SetClickFunc([this, isMoving] { ShowTab(isMoving); });
    }
    // Must follow Fill: it walks the rows made there and gives the moving ones their picture and
    // price.
    FreshEmojiInfo();
    ButtonWarp::Get(mNodes.up.Get(), kClick)->SetClickFunc({this, &game_emoji::Hide});
    BackKey::Set(mNodes.panel.Get(), {this, &game_emoji::Hide});
    MsgMgr::Instance()->Regist(eMsg::eGetBuyedEmojiInfo, this);
}

bool game_emoji::HandleMsg(int, eMsg, const Extra&) {
    // The message is not examined, because the panel registers for a single one.
    FreshEmojiInfo();
    return false;
}

void game_emoji::Fill(bool isMoving) {
    auto* lua = XLuaMgr::Instance();
    for (int face : (isMoving ? lua->animation_emoji : lua->emoji).GetKeys()) {
        Node* row = mNodes.items[isMoving]->Clone(mNodes.rows[isMoving].Get());
        // The name carries the face: FreshEmojiInfo turns it back into a number, so row names must
        // stay plain numbers.
        row->SetName(std::to_string(face));
        row->SetActive(true);
        if (!isMoving)
            kStillFace.Find(row).icon->SetSprite("ui_atlas/dynamic_face/" + lua->emoji.GetStr(face, "picture_id"));
        ButtonWarp::Get(row, kClick)->SetClickFunc([this, face, isMoving] { Click(face, isMoving); });
    }
}

void game_emoji::FreshEmojiInfo() {
    for (Node* row : mNodes.rows[true]->GetChildren()) {
        const int face = std::atoi(row->GetName().c_str());
        const FaceNodes n = kFace.Find(row);
        PlayFace(n.face, face);
        // An owned face loses its price tag, so after a purchase the same row turns from an offer
        // into a face to send.
        ShowNode(n.sale, !IsOwned(face));
        ShowText(n.price, std::to_string(GetPriceOf(face)));
    }
}

void game_emoji::Show() {
    mIsShown = true;
    Node* panel = mNodes.panel.Get();
    panel->SetActive(true);
    // Ends the closing that Hide began, which matters when the panel is shown again before its
    // slide out is over.
    BackKey::EndClosing(panel);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, {0, 0}, .3f).SetEase(eEase::eOutBack));
    ShowTab(true);
}

void game_emoji::Hide() {
    mIsShown = false;
    Node* panel = mNodes.panel.Get();
    // When the closing is refused no slide starts, though mIsShown is already false by then.
    if (!BackKey::BeginClosing(panel)) return;
    // The panel stays active until the slide is over, since switching it off at once would hide
    // the movement.
    SingleAnimation::Get(panel)->ShowAni(
        MoveAnchoredTo(panel, kEmojiAway, .3f).SetEase(eEase::eInCubic).OnComplete([panel] {
            panel->SetActive(false);
        }));
}

void game_emoji::ShowTab(bool isMoving) {
    for (const bool each : {false, true}) {
        ShowNode(mNodes.lists[each], each == isMoving);
        ShowNode(mNodes.tabMarks[each], each == isMoving);
    }
    // The chosen list starts from its beginning, wherever it was scrolled to before.
    mNodes.rows[isMoving]->SetAnchoredPosition({0, 0});
}

void game_emoji::Click(int face, bool isMoving) {
    // Ownership is tested at the click, not when the row was made, so a face bought meanwhile is
    // sent at once. Still faces skip the test.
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
    // Must come before Refresh and PlayFace, which both use mFace.
    mFace = args.Int(0);
    const SaleNodes n = kSale.Find(GetNode());
    CloseBy({n.ground, n.close});
    ButtonWarp::Get(n.buy, kClick)->SetClickFunc({this, &buyemoji_view::Buy});
    // Switches between this one face and all missing ones. Refresh then updates the mark and the
    // price together.
    ButtonWarp::Get(n.all, kClick)->SetClickFunc([this] {
        mIsAll = !mIsAll;
        Refresh();
    });
    MsgMgr::Instance()->Regist(eMsg::eGetBuyedEmojiInfo, this);
    Refresh();
    PlayFace(n.face, mFace);
    // Starts from nothing before the delayed growth; otherwise the panel would stand at full size
    // for the first tenth of a second.
    n.panel->SetLocalScale(0);
    ScaleTo(n.panel, Vec3(1), .3f).SetEase(eEase::eOutBack).SetDelay(.1f);
}

void buyemoji_view::OnHide() {
    UIBase::OnHide();
    MsgMgr::Instance()->UnRegist(eMsg::eGetBuyedEmojiInfo, this);
}

bool buyemoji_view::HandleMsg(int, eMsg, const Extra&) {
    Refresh();
    return false;
}

// The price of the one face, or the sum over the moving faces not owned yet. With prices 10, 20
// and 30 and the second one owned, the sum is 10 + 30 = 40, and it is 0 when none is missing.
int buyemoji_view::GetPrice() const {
    if (!mIsAll) return GetPriceOf(mFace);
    int sum = 0;
    for (int face : XLuaMgr::Instance()->animation_emoji.GetKeys())
        if (!IsOwned(face)) sum += GetPriceOf(face);
    return sum;
}

void buyemoji_view::Refresh() {
    const SaleNodes n = kSale.Find(GetNode());
    ShowNode(n.allMark, mIsAll);
    ShowText(n.price, Amount(GetPrice()));
}

void buyemoji_view::Buy() {
    auto* lobby = GameLobby::Instance();
    // The price is worked out anew at the click. Having exactly enough will do: a price of 40
    // passes with 40 gems and leads to the shop with 39.
    if (GetPrice() > lobby->GetPlayer().gem()) {
        RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGems);
    } else if (mIsAll) {
        // The request names no faces and no price.
        lobby->SendNetMsg(CMD_C2S_ROLE_BUY_ALL_EMOJI, gin::common::EmptyMessage());
    } else {
        gin::role::BuyOneEmoji one;
        one.set_num(mFace);
        lobby->SendNetMsg(CMD_C2S_ROLE_BUY_ONE_EMOJI, one);
    }
    // Does not wait for the answer; the emoji panel drops the price tags when eGetBuyedEmojiInfo
    // arrives.
    Dismiss();
}

}  // namespace cr
