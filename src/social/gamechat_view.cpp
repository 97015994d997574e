/*
 * Shows the chat of the current table, sends ready phrases and typed lines to it, and offers a
 * card for sending gold to a friend. The lines are not stored here: on eFreshGameChat the page
 * reads them from the table and fits its rows to them. Outgoing text goes through Say, incoming
 * text through GetWords, and a small layout component keeps the newest line in sight. The card
 * works without the page and holds the friend entry it was made for.
 */
#include "social/gamechat_view.h"

#include "boot/avator.h"
#include "boot/login_mgr.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_social.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/filter_helper.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

// The page slides in from 500 below its resting place at {0, 0}, and Fold sends it back.
constexpr Vec2 kTalkAway{0, -500};

struct PhraseNodes {
    Text* words;
};
const ViewNodes<PhraseNodes> kPhrase("gamechat_view", "root_tr/PreContentItem_tr", {{"item_txt", &PhraseNodes::words}});

struct LineNodes {
    Text *name, *words;
};
const ViewNodes<LineNodes> kLine("gamechat_view", "root_tr/ContentItem_tr",
                                 {{"name_txt", &LineNodes::name}, {"content_txt", &LineNodes::words}});
struct CardNodes {
    Image* head;
    Text *title, *words;
    Node* send;
};
const ViewNodes<CardNodes> kCard("sendGoldsItem", {{"sendGoldsNode/headImage", &CardNodes::head},
                                                   {"sendGoldsNode/title", &CardNodes::title},
                                                   {"sendGoldsNode/content", &CardNodes::words},
                                                   {"sendGoldsNode/btnSend", &CardNodes::send}});

// Sends either a ready phrase by its number, with empty words, or typed words with phrase 0. Since
// 0 stands for no phrase, phrase numbers start at 1.
void Say(int phrase, const std::string& words) {
    gin::game::RoomChat chat;
    chat.set_id(RoleInfo::Instance()->mSelfId());
    if (phrase) chat.set_enummessage(phrase);
    chat.set_messagecontext(words);
    TableMessages::Say(CMD_C2S_GAME_CHAT, chat);
}

// Typed words win over a phrase number and pass the filter before they are shown. A phrase is
// translated on the receiving side, so each player reads it in their own language. An unknown
// number gives an empty line.
std::string GetWords(const gin::game::RoomChat& chat) {
    if (!chat.messagecontext().empty()) return FilterHelper::Instance()->Filter(chat.messagecontext());
    const auto& phrases = XLuaMgr::Instance()->phrase_chat;
    const bool isKnown = phrases.ContainKey_int(chat.enummessage());
    return isKnown ? Localization::GetStr(phrases.GetStr(chat.enummessage(), "value")) : "";
}

/// On the content of a list: whenever it is laid out, its last line comes into sight.
class ChangeChatScrollView : public Component, public ILayoutController {
public:
    void Arrange(int axis) override {
        auto* scroll = GetNode()->GetInParents<ScrollView>();
        // Axis 0 is passed over, as the list scrolls vertically. Without a ScrollView above there
        // is nothing to align to.
        if (axis == 0 || !scroll) return;
        // The part of the content that does not fit. Content 500 high in a view of 320 leaves 180,
        // and moving it up by 180 brings its bottom edge to that of the view. Content that fits is
        // not moved.
        const float beyond = GetPreferredSize(GetNode(), axis) - scroll->GetNode()->GetRect().h;
        if (beyond <= 0) return;
        // A scroll still in motion would carry the list away from the position set next.
        scroll->StopMoving();
        GetNode()->SetAnchoredPosition({GetNode()->GetAnchoredPosition().x, beyond});
    }
};

}  // namespace

const ViewNodes<gamechat_view::Nodes> gamechat_view::kNodes(
    "gamechat_view", {{"root_tr", &Nodes::panel},
                      {"root_tr/back/down_tr", &Nodes::close},
                      {"root_tr/Chat_Scroll_View/Viewport/ChatContent_tr", &Nodes::lines},
                      {"root_tr/ContentItem_tr", &Nodes::line},
                      {"root_tr/PreItem_Scroll_View/Viewport/PreContent_tr", &Nodes::phrases},
                      {"root_tr/PreContentItem_tr", &Nodes::phrase},
                      {"root_tr/input_tr", &Nodes::field},
                      {"root_tr/btnSend_tr", &Nodes::send}});

// --- The table's chat

void gamechat_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    // Added once to the content node, so Refresh needs no scrolling of its own.
    mNodes.lines->Add<ChangeChatScrollView>();
    const auto& phrases = XLuaMgr::Instance()->phrase_chat;
    // Expects the phrase keys to run from 1 to the length without gaps, because k is both the key
    // and the number sent.
    for (int k = 1; k <= phrases.GetLength(); ++k) {
        Node* item = mNodes.phrase->Clone(mNodes.phrases.Get());
        item->SetName(std::to_string(k));
        item->SetActive(true);
        ShowText(kPhrase.Find(item).words, Localization::GetStr(phrases.GetStr(k, "value")));
        ButtonWarp::Get(item, kClick)->SetClickFunc([this, k] {
            Dismiss();  // first: what is said may end the table, and this with it
            Say(k, "");
        });
    }
    ButtonWarp::Get(mNodes.send.Get(), kClick)->SetClickFunc({this, &gamechat_view::Send});
    CloseBy({mNodes.close});
}

void gamechat_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // Registered before the first Refresh, which brings in the lines that came while the page was
    // hidden.
    MsgMgr::Instance()->Regist(eMsg::eFreshGameChat, this);
    Refresh();
    Node* panel = mNodes.panel.Get();
    panel->SetAnchoredPosition(kTalkAway);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, {0, 0}, .4f).SetEase(eEase::eOutCubic));
}

void gamechat_view::OnHide() {
    PageView::OnHide();
    MsgMgr::Instance()->UnRegist(eMsg::eFreshGameChat, this);
    // Sent on each hiding, after the page has stopped listening for eFreshGameChat.
    Tell(eMsg::eClearGameChat);
}

bool gamechat_view::HandleMsg(int, eMsg, const Extra&) {
    Refresh();
    return true;
}

// Reuses the rows that are there, clones missing ones and destroys the surplus, so a new line does
// not rebuild the list.
void gamechat_view::Refresh() {
    constexpr size_t kMostLetters = 11, kKept = 10;
    constexpr Color kOwn{.263f, .149f, .059f, 1}, kOthers{.12f, .36f, .62f, 1};
    const ITable* table = TableMessages::GetTable();
    Node* content = mNodes.lines.Get();
    int count = 0;
    // Without a table the list is empty: the body, which uses table, does not run, and the loop
    // below removes the old rows.
    for (auto& chat : table ? table->GetChatData() : ITable::ChatLines()) {
        // One letter more than may be shown is asked for, so that a name that is too long can
        // still be recognised as such.
        std::string name = PlayerName(table->GetPlayerName(chat->id()), kMostLetters + 1);
        if (name.empty()) continue;  // has left
        // A name of 11 letters stays whole. One of 12 or more is cut to its first 10 and three
        // dots.
        if (Text::Begin(name, kMostLetters) != name) name = Text::Begin(name, kKept) + "...";
        // count moves on for shown lines alone, so a skipped sender leaves no gap between the
        // rows.
        Node* row = count < content->GetChildCount() ? content->GetChild(count) : mNodes.line->Clone(content);
        ++count;
        row->SetActive(true);
        const LineNodes line = kLine.Find(row);
        ShowText(line.name, name);
        line.name->SetColor(RoleInfo::Instance()->isSelfId(chat->id()) ? kOwn : kOthers);
        ShowText(line.words, GetWords(*chat));
    }
    // Goes backwards from the old number of children, so the indexes still to come stay valid.
    // With 5 rows and 3 lines, rows 4 and 3 go.
    for (int i = content->GetChildCount(); i > count; --i) content->GetChild(i - 1)->Destroy();
}

void gamechat_view::Send() {
    TextField* field = mNodes.field.Get();
    // An empty field sends nothing and the page stays as it is.
    if (field->GetText().empty()) return;
    constexpr size_t kLongestLine = 80;
    // The line is cut to its first 80 letters without notice. Unlike a phrase, a typed line leaves
    // the page open for the next one.
    Say(0, Text::Begin(field->GetText(), kLongestLine));
    field->SetText("");
}

void gamechat_view::Fold(Action gone) {
    Node* panel = mNodes.panel.Get();
    // gone runs when the slide has ended, not before.
    SingleAnimation::Get(panel)->ShowAni(
        MoveAnchoredTo(panel, kTalkAway, .4f).SetEase(eEase::eInCubic).OnComplete(gone));
}

// --- Gold for a friend

sendGoldsItem* sendGoldsItem::Make(Node* parent, const FriendPtr& info) {
    constexpr size_t kLongestName = 24;
    Node* n = Engine::Get().GetAssets().Make("prefab/ui/sendGoldsItem", parent);
    if (!n) return nullptr;
    auto* card = n->Add<sendGoldsItem>();
    // Shares the entry, so it lives as long as the card even if the friends list is refilled
    // meanwhile.
    card->mFriend = info;
    const auto& head = info->headinfo();
    const CardNodes nodes = kCard.Find(n);
    AvatorSetUtil::Instance()->SetImage(nodes.head, head.icon(), head.avator(), false);
    ShowText(nodes.title, Localization::GetStr("EMAIL_send_1"));
    // The amount is shown for information; Send does not put it into the request.
    ShowText(nodes.words, Localization::Format("EMAIL_send_2", Amount(singleValue::GetInt("NUM_SEND_GOLD")),
                                               PlayerName(head.name(), kLongestName)));
    ButtonWarp::Get(nodes.send, kClick)->SetClickFunc({card, &sendGoldsItem::Send});
    return card;
}

void sendGoldsItem::Send() {
    const GameLogin* login = LoginMgr::Instance()->mCurrentLogin;
    // Guests and players without a login get a tip, and no request is sent.
    if (!login || login->LoginType() == eGuist) return TipsMessage::Open(Localization::GetStr("FRIEND_11"), 5);
    gin::role::SendFriendGiftReq gift;
    // The request names just the receiver. The card does not wait for the answer; friends_view
    // handles it in GiveGiftState while it is shown.
    gift.set_frole(mFriend->role());
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_SEND_FRIEND_GIFT, gift);
}

}  // namespace cr
