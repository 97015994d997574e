#include "social/table_chat.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "core/picture_effects.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/emoji_show.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr float kPanelWidth = 480;
constexpr const char* kDontAsk = "emojiCostWarn";

struct TabParts {
    std::string button, text, chosen, plain, scroll, content, item;
};
const TabParts kTabs[] = {
    {"Phrases_img", "Phrases_txt", "copy00_chat_left_y", "copy00_chat_left_n", "phrasesScroll_tr",
     "phrasesScrollcontent_tr", "PhraseItem_tr"},
    {"Emoji_img", "Emoji_txt", "chat_c_y", "chat_c_n", "emojiScroll_tr", "emojiScrollContent_tr", "emojiItem_tr"},
    {"Animoji_img", "Animoji_txt", "copy00_chat_right_y", "copy00_chat_right_n", "animojiScroll_tr",
     "animojiScrollContent_tr", "animojiItem_tr"},
};

std::vector<std::string> GetPaths() {
    std::vector<std::string> paths{"backTouch_tr", "ChatRoot_tr"};
    for (auto& tab : kTabs)
        for (auto& path :
             {tab.button, tab.button + "/" + tab.text, tab.item, tab.scroll, tab.scroll + "/view/" + tab.content})
            paths.push_back("ChatRoot_tr/" + path);
    return paths;
}
const ViewPaths kChat("prefab/ui/gamechat_view_v1", GetPaths());
const ViewPaths kCost("prefab/ui/buyemoji_view_v1",
                      {"mask_tr", "Root_tr", "Root_tr/btnClose_tr", "Root_tr/ok_img", "Root_tr/warnMsg_txt",
                       "Root_tr/toggle_img", "Root_tr/toggleicon_img"});

int GetPrice(int animoji) {
    return XLuaMgr::Instance()->animation_emoji.GetInt(animoji, "gem");
}

}  // namespace

// --- The panel

void gamechat_view_v1::OnCreate() {
    PageView::OnCreate();
    CloseBy({"backTouch_tr"});
    Node* panel = GetNode()->Find("ChatRoot_tr");
    for (int i = 0; i < eTabs; ++i) {
        const auto tab = static_cast<eTab>(i);
        const TabParts& parts = kTabs[i];
        mTabs[i].scroll = panel->Find(parts.scroll);
        mTabs[i].content = panel->Find(parts.scroll + "/view/" + parts.content);
        mTabs[i].item = panel->Find(parts.item);
        Node* button = panel->Find(parts.button);
        const std::string folder = "ui_atlas/cards/";
        auto look = GroupBtn::ChangeSprite(button->Get<Image>(), folder + parts.chosen, folder + parts.plain,
                                           button->Find<Text>(parts.text));
        GroupBtn::Get(button, mTabButtons, look)->SetClickFunc([this, tab] { ShowTab(tab); });
    }
    mTabButtons.Select(panel->Find<GroupBtn>(kTabs[ePhrases].button));
    ShowTab(ePhrases);
    MsgMgr::Instance()->Regist(eMsg::eGetBuyedEmojiInfo, this);
}

void gamechat_view_v1::OnShow(const Args& args) {
    PageView::OnShow(args);
    Node* panel = GetNode()->Find("ChatRoot_tr");
    panel->SetAnchoredPosition({kPanelWidth, 0});
    SingleAnimation::Get(panel)->ShowAni(
        MoveAnchoredTo(panel, {0, 0}, .3f, eAxis::eX).SetEase(eEase::eOutBack).SetDelay(.05f));
}

bool gamechat_view_v1::HandleMsg(int, eMsg, const Extra&) {
    RefreshAnimoji();
    return false;
}

void gamechat_view_v1::ShowTab(eTab tab) {
    Fill(tab);
    for (int i = 0; i < eTabs; ++i) ShowNode(mTabs[i].scroll, i == tab);
}

Node* gamechat_view_v1::AddItem(eTab tab, int id) {
    Node* item = mTabs[tab].item->Clone(mTabs[tab].content.Get());
    item->SetName(std::to_string(id));
    item->SetActive(true);
    return item;
}

void gamechat_view_v1::Fill(eTab tab) {
    if (std::exchange(mTabs[tab].isFilled, true)) return;
    auto* lua = XLuaMgr::Instance();
    if (tab == ePhrases) {
        for (int k = 1; k <= lua->phrase_chat.GetLength(); ++k) {
            Node* item = AddItem(tab, k);
            ShowText(item, "item_txt", Localization::GetStr(lua->phrase_chat.GetStr(k, "value")));
            GroupBtn::Get(item, mPhrases, GroupBtn::ChangeBackAlpha(item->Get<Image>()))->SetClickFunc([this, tab, k] {
                OnTap(tab, k);
            });
        }
        return;
    }
    for (int id : (tab == eEmoji ? lua->emoji : lua->animation_emoji).GetKeys()) {
        Node* item = AddItem(tab, id);
        if (tab == eEmoji)
            if (auto* image = item->Find<Image>("icon"))
                image->SetSprite("ui_atlas/dynamic_face/" + lua->emoji.GetStr(id, "picture_id"));
        ButtonWarp::Get(item, kClick)->SetClickFunc([this, tab, id] { OnTap(tab, id); });
    }
    if (tab == eAnimoji) RefreshAnimoji();
}

void gamechat_view_v1::RefreshAnimoji() {
    Node* content = mTabs[eAnimoji].content.Get();
    if (!content) return;
    for (Node* item : content->GetChildren()) {
        const int id = std::atoi(item->GetName().c_str());
        ShowText(item, "number", Amount(GetPrice(id)));
        PlayFace(item->Find<FrameAnimation>("icon"), id);
    }
}

/// Quick taps are taken for one.
void gamechat_view_v1::OnTap(eTab tab, int id) {
    constexpr double kBetweenTaps = 1.5;
    const double now = Engine::Get().GetRealTime();
    if (now - mTabs[tab].lastTap < kBetweenTaps) return;
    mTabs[tab].lastTap = now;
    if (tab == eAnimoji) return SendAnimoji(id);
    if (tab == eEmoji) return SendEmoji(id, false);
    gin::game::RoomChat chat;
    chat.set_id(RoleInfo::Instance()->mSelfId());
    chat.set_enummessage(id);
    TableMessages::Say(CMD_C2S_GAME_CHAT, chat);
    Dismiss();
}

void gamechat_view_v1::SendAnimoji(int id) {
    const int price = GetPrice(id);
    if (GameLobby::Instance()->GetPlayer().gold() < price)
        return RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGold);
    Action send = [self = Ref(this), id] {
        if (self) self->SendEmoji(id, true);
    };
    if (!buyemoji_view_v1::IsShowEmojiCost()) return send();
    UIManager::Instance()->OpenView("buyemoji_view_v1", {Localization::Format("EMOJI_popup_2", Amount(price)), send});
}

void gamechat_view_v1::SendEmoji(int id, bool isAnimated) {
    gin::game::DynamicChat emoji;
    emoji.set_id(RoleInfo::Instance()->mSelfId());
    emoji.set_item(id);
    emoji.set_isanimation(isAnimated);
    TableMessages::Say(CMD_C2S_GAME_DYNAMIC_CHAT, emoji);
    Dismiss();
}

void gamechat_view_v1::Fold(Action gone) {
    Node* panel = GetNode()->Find("ChatRoot_tr");
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, {kPanelWidth, 0}, .3f, eAxis::eX)
                                             .SetEase(eEase::eOutBack)
                                             .SetDelay(.2f)
                                             .OnComplete(gone));
}

// --- The question

bool buyemoji_view_v1::IsShowEmojiCost() {
    return Engine::Get().GetStore().GetInt(kDontAsk) != 1;
}

void buyemoji_view_v1::OnShow(const Args& args) {
    PageView::OnShow(args);
    mConfirm = args.GetAction(1);
    CloseBy({"mask_tr", "Root_tr/btnClose_tr"});
    Node* panel = GetNode()->Find("Root_tr");
    ShowText(panel, "warnMsg_txt", args.Text(0));
    ButtonWarp::Get(panel->Find("ok_img"), kClick)->SetClickFunc({this, &buyemoji_view_v1::OnConfirm});
    ButtonWarp::Get(panel->Find("toggle_img"), kClick)->SetClickFunc({this, &buyemoji_view_v1::OnToggle});
    panel->SetLocalScale(0);
    ScaleTo(panel, Vec3(1), .3f).SetEase(eEase::eOutBack).SetDelay(.1f);
}

void buyemoji_view_v1::OnToggle() {
    mDontAsk = !mDontAsk;
    ShowPart(GetNode(), "Root_tr/toggleicon_img", mDontAsk);
}

void buyemoji_view_v1::OnConfirm() {
    if (mDontAsk) Engine::Get().GetStore().SetInt(kDontAsk, 1);
    std::exchange(mConfirm, {})();
    Dismiss();
}

}  // namespace cr
