/*
 * Lets a player send a phrase, a still face or a paid moving face from a sliding panel with three
 * tabs. A tab's items are built the first time it is shown and then reused. A tap goes through
 * OnTap, which drops taps that come too fast and then sends the message and closes the panel. A
 * moving face first passes a check of the player's spare gold and, unless the player has turned it
 * off, a question in a second view, which receives the sending step as an action and runs it on
 * confirmation.
 */
#include "social/table_chat.h"

#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/localization.h"
#include "core/picture_effects.h"
#include "core/pop_ui_animation.h"
#include "core/room_hooks.h"
#include "core/small_widgets.h"
#include "core/trans_press.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/emoji_show.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

// How far to the right of its resting place the panel starts in OnShow and ends in Fold.
constexpr float kPanelWidth = 480;
// Key in the local store; the value 1 stops the question about cost.
constexpr const char* kDontAsk = "emojiCostWarn";

/// The buttons' pictures, from left to right: chosen, and not.
constexpr const char* kTabPictures[][2] = {{"copy00_chat_left_y", "copy00_chat_left_n"},
                                           {"chat_c_y", "chat_c_n"},
                                           {"copy00_chat_right_y", "copy00_chat_right_n"}};

struct PhraseItem {
    Text* words;
};
// Looks up the parts inside one item. The same item node serves as the template that AddItem
// clones, so these paths must hold for the clones too.
const ViewNodes<PhraseItem> kPhraseItem("gamechat_view_v1", "ChatRoot_tr/PhraseItem_tr",
                                        {{"item_txt", &PhraseItem::words}});
struct EmojiItem {
    Image* icon;
};
const ViewNodes<EmojiItem> kEmoji("gamechat_view_v1", "ChatRoot_tr/emojiItem_tr", {{"icon", &EmojiItem::icon}});
struct AnimojiItem {
    FrameAnimation* face;
    Text* price;
};
const ViewNodes<AnimojiItem> kAnimoji("gamechat_view_v1", "ChatRoot_tr/animojiItem_tr",
                                      {{"icon", &AnimojiItem::face}, {"number", &AnimojiItem::price}});

struct CostNodes {
    Node *mask, *panel, *close, *pay;
    Text* words;
    Node *silence, *silenceMark;
};
const ViewNodes<CostNodes> kCost("buyemoji_view_v1", {{"mask_tr", &CostNodes::mask},
                                                      {"Root_tr", &CostNodes::panel},
                                                      {"Root_tr/btnClose_tr", &CostNodes::close},
                                                      {"Root_tr/ok_img", &CostNodes::pay},
                                                      {"Root_tr/warnMsg_txt", &CostNodes::words},
                                                      {"Root_tr/toggle_img", &CostNodes::silence},
                                                      {"Root_tr/toggleicon_img", &CostNodes::silenceMark}});

// Read from the table at each call and not stored, so the label and the check before sending both
// follow a changed price.
int GetPrice(int animoji) {
    return XLuaMgr::Instance()->animation_emoji.GetInt(animoji, "gem");
}

}  // namespace

const ViewNodes<gamechat_view_v1::Nodes> gamechat_view_v1::kNodes(
    "gamechat_view_v1",
    {{"backTouch_tr", &Nodes::ground},
     {"ChatRoot_tr", &Nodes::panel},
     {"ChatRoot_tr/{}", &Nodes::buttons, {"Phrases_img", "Emoji_img", "Animoji_img"}},
     {"ChatRoot_tr/{}", &Nodes::labels, {"Phrases_img/Phrases_txt", "Emoji_img/Emoji_txt", "Animoji_img/Animoji_txt"}},
     {"ChatRoot_tr/{}", &Nodes::items, {"PhraseItem_tr", "emojiItem_tr", "animojiItem_tr"}},
     {"ChatRoot_tr/{}", &Nodes::scrolls, {"phrasesScroll_tr", "emojiScroll_tr", "animojiScroll_tr"}},
     {"ChatRoot_tr/{}",
      &Nodes::contents,
      {"phrasesScroll_tr/view/phrasesScrollcontent_tr", "emojiScroll_tr/view/emojiScrollContent_tr",
       "animojiScroll_tr/view/animojiScrollContent_tr"}}});

// --- The panel

void gamechat_view_v1::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    TransePress::Get(mNodes.ground.Get())->mFunc = {this, &gamechat_view_v1::Close};
    for (int i = 0; i < eTabs; ++i) {
        const std::string folder = "ui_atlas/cards/";
        // The end pictures differ, so a right-to-left layout takes them in reverse: with three
        // tabs, button 0 uses pair 2, button 1 keeps pair 1 and button 2 uses pair 0.
        const auto& pictures = kTabPictures[Mirrored::IsRightToLeft() ? eTabs - 1 - i : i];
        auto look = GroupBtn::ChangeSprite(mNodes.buttons[i].Get(), folder + pictures[0], folder + pictures[1],
                                           mNodes.labels[i].Get());
        // Draws the button as not chosen; the selection after the loop then lights one.
        look(false);
        GroupBtn::Get(mNodes.buttons[i]->GetNode(), mTabButtons, look)->SetClickFunc([this, i] {
            // A face that costs may lie where a phrase did.
            if (i == eAnimoji && !mNodes.scrolls[i]->IsSelfActive()) ComeUp(mNodes.scrolls[i].Get());
            ShowTab(static_cast<eTab>(i));
        });
    }
    mTabButtons.Select(mNodes.buttons[ePhrases]->Get<GroupBtn>());
    ShowTab(ePhrases);
    MsgMgr::Instance()->Regist(eMsg::eGetBuyedEmojiInfo, this);
}

void gamechat_view_v1::OnShow(const Args& args) {
    PageView::OnShow(args);
    Node* panel = mNodes.panel.Get();
    // Placed at the start by hand, because the slide waits .05 s and the panel would otherwise be
    // seen at its old position.
    panel->SetAnchoredPosition({kPanelWidth, 0});
    SingleAnimation::Get(panel)->ShowAni(
        MoveAnchoredTo(panel, {0, 0}, .3f, eAxis::eX).SetEase(eEase::eOutBack).SetDelay(.05f));
}

// Runs for the one message registered in OnCreate, so the id isn't checked. If the moving faces
// haven't been built yet, Fill will read the new prices when they are.
bool gamechat_view_v1::HandleMsg(int, eMsg, const Extra&) {
    RefreshAnimoji();
    return false;
}

// Fills before showing, so a tab opened for the first time already has its items.
void gamechat_view_v1::ShowTab(eTab tab) {
    Fill(tab);
    for (int i = 0; i < eTabs; ++i) ShowNode(mNodes.scrolls[i], i == tab);
}

// The node's name carries the id: RefreshAnimoji turns it back into a number to find the price and
// the face. Renaming items would break that.
Node* gamechat_view_v1::AddItem(eTab tab, int id) {
    Node* item = mNodes.items[tab]->Clone(mNodes.contents[tab].Get());
    item->SetName(std::to_string(id));
    item->SetActive(true);
    return item;
}

void gamechat_view_v1::Fill(eTab tab) {
    // Sets the flag and tests its old value in one step, so a second call adds no duplicate items.
    if (std::exchange(mTabs[tab].isFilled, true)) return;
    auto* lua = XLuaMgr::Instance();
    if (tab == ePhrases) {
        // Phrases are numbered from 1 up to and including the length, while both kinds of faces go
        // by the keys of their tables.
        for (int k = 1; k <= lua->phrase_chat.GetLength(); ++k) {
            Node* item = AddItem(tab, k);
            ShowText(kPhraseItem.Find(item).words, Localization::GetStr(lua->phrase_chat.GetStr(k, "value")));
            GroupBtn::Get(item, mPhrases, GroupBtn::ChangeBackAlpha(item->Get<Image>()))->SetClickFunc([this, tab, k] {
                OnTap(tab, k);
            });
        }
        return;
    }
    for (int id : (tab == eEmoji ? lua->emoji : lua->animation_emoji).GetKeys()) {
        Node* item = AddItem(tab, id);
        if (tab == eEmoji)
            kEmoji.Find(item).icon->SetSprite("ui_atlas/dynamic_face/" + lua->emoji.GetStr(id, "picture_id"));
        ButtonWarp::Get(item, kClick)->SetClickFunc([this, tab, id] { OnTap(tab, id); });
    }
    if (tab == eAnimoji) RefreshAnimoji();
}

// Used both for the first fill and for later price changes, so it works from the items that exist
// and not from the table.
void gamechat_view_v1::RefreshAnimoji() {
    for (Node* item : mNodes.contents[eAnimoji]->GetChildren()) {
        const AnimojiItem n = kAnimoji.Find(item);
        const int id = std::atoi(item->GetName().c_str());
        ShowText(n.price, Amount(GetPrice(id)));
        PlayFace(n.face, id);
    }
}

/// Quick taps are taken for one.
void gamechat_view_v1::OnTap(eTab tab, int id) {
    constexpr double kBetweenTaps = 1.5;
    const double now = Engine::Get().GetRealTime();
    // A refused tap doesn't move the mark: after a tap at 10.0, one at 11.0 is dropped, but one at
    // 11.5 passes. The mark starts at -100, so the first tap passes even when the clock is near
    // zero.
    if (now - mTabs[tab].lastTap < kBetweenTaps) return;
    // Marked before the branches, so a tap that only leads to the shop or the question also holds
    // back the next one in this tab.
    mTabs[tab].lastTap = now;
    if (tab == eAnimoji) return SendAnimoji(id);
    if (tab == eEmoji) return SendEmoji(id, false);
    gin::game::RoomChat chat;
    chat.set_id(RoleInfo::Instance()->mSelfId());
    chat.set_enummessage(id);
    TableMessages::Say(CMD_C2S_GAME_CHAT, chat);
    Dismiss();
}

// Ends in one of three ways: the shop when spare gold is below the price, an immediate send when
// the question is turned off, or the question. With no table the gold check is skipped.
void gamechat_view_v1::SendAnimoji(int id) {
    const int price = GetPrice(id);
    const ITable* table = TableMessages::GetTable();
    if (table && table->GetSpareGold() < price) return RoomHooks::Get().shop.openAtTable(RoomHooks::Shop::eGold);
    // The question may outlive this panel, so the action holds a Ref and does nothing once the
    // panel is gone.
    Action send = [self = Ref(this), id] {
        if (self) self->SendEmoji(id, true);
    };
    if (!buyemoji_view_v1::IsShowEmojiCost()) return send();
    // The order matters: buyemoji_view_v1 reads the text as argument 0 and the action as argument
    // 1.
    UIManager::Instance()->OpenView("buyemoji_view_v1", {Localization::Format("EMOJI_popup_2", Amount(price)), send});
}

// Still and moving faces share one message. Their ids come from separate tables, so the flag is
// what tells the receiver which table is meant.
void gamechat_view_v1::SendEmoji(int id, bool isAnimated) {
    gin::game::DynamicChat emoji;
    emoji.set_id(RoleInfo::Instance()->mSelfId());
    emoji.set_item(id);
    emoji.set_isanimation(isAnimated);
    TableMessages::Say(CMD_C2S_GAME_DYNAMIC_CHAT, emoji);
    Dismiss();
}

// The reverse of the slide in OnShow. The action is handed on as the end of the movement, so it
// runs only after the panel has moved out.
void gamechat_view_v1::Fold(Action gone) {
    Node* panel = mNodes.panel.Get();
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
    const CostNodes n = kCost.Find(GetNode());
    CloseBy({n.mask, n.close});
    ShowText(n.words, args.Text(0));
    ButtonWarp::Get(n.pay, kClick)->SetClickFunc({this, &buyemoji_view_v1::OnConfirm});
    ButtonWarp::Get(n.silence, kClick)->SetClickFunc({this, &buyemoji_view_v1::OnToggle});
    // Shrunk at once, since the growth starts only after .1 s and the panel would first flash at
    // full size.
    n.panel->SetLocalScale(0);
    ScaleTo(n.panel, Vec3(1), .3f).SetEase(eEase::eOutBack).SetDelay(.1f);
}

// Changes only this view's own flag and the mark; the choice is stored on confirmation, so closing
// the question leaves the setting as it was.
void buyemoji_view_v1::OnToggle() {
    mDontAsk = !mDontAsk;
    ShowNode(kCost.Find(GetNode()).silenceMark, mDontAsk);
}

void buyemoji_view_v1::OnConfirm() {
    if (mDontAsk) Engine::Get().GetStore().SetInt(kDontAsk, 1);
    // The action is taken out of the field before it runs, so this view no longer holds it while
    // the face is sent and the views close.
    std::exchange(mConfirm, {})();
    Dismiss();
}

}  // namespace cr
