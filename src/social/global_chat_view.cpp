/*
 * Shows the lobby's and a private table's chat as rows and sends what the player types; a second
 * page asks for agreement to the rules. Arriving lines wait in lists held by People: HandleMsg
 * only raises a flag, and OnUpdate then has AddWaiting turn them into rows, provided the shown
 * list stands at its end. A typed line passes through Send, which cuts it and hands it to the
 * lobby or the table; OnSaid notes it, so that KeepWords can give it back if it stays unheard.
 * Draft, colour and unread count live in People too and so outlast the page.
 */
#include "social/global_chat_view.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "core/animation_holder.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/filter_helper.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/small_widgets.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/rich_text.h"
#include "engine/store.h"
#include "engine/widgets.h"
#include "lobby/chat_red_point.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "social/people_rows.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr int kMostRows = 50, kLongestLine = 80;
constexpr Vec2 kChatAway{-560, 0}, kPlace{0, 0};
// Indexed by the number of eChatColor, as are the colour buttons and their prices: a new colour
// needs its place in all of them.
constexpr const char* kColors[] = {"chat_wihte", "chat_blue", "chat_green", "chat_purple"};

struct ChatLineNodes {
    Text *name, *words;
};
const ViewNodes<ChatLineNodes> kChatLine("globalChat_view", "viewport_tr/globalChatItem",
                                         {{"name_txt", &ChatLineNodes::name}, {"content_txt", &ChatLineNodes::words}});
struct RulesNodes {
    Node *ground, *panel, *agree;
};
const ViewNodes<RulesNodes> kRules("chat_warm_view", {{"backTouch_tr", &RulesNodes::ground},
                                                      {"content_tr", &RulesNodes::panel},
                                                      {"content_tr/Gree_tr", &RulesNodes::agree}});

int ColorPrice() {
    return singleValue::GetInt("NUM_CHAT_COLOUR");
}

/// In the lobby.
int GetSpeakersLevel() {
    return singleValue::GetInt("LEVEL_CHAT");
}
bool MaySpeak() {
    return LevelFormula::TranslateExp2Lv(GameLobby::Instance()->GetPlayer().exp()) >= GetSpeakersLevel();
}

// Whole thousands only, as the division drops the rest: a price of 2000 reads "2k", and so does
// 2500.
std::string ShortPrice(eChatColor color) {
    return color == eChatColor::eWhite ? Localization::GetStr("CHAT_4") : fmt::format("{}k", ColorPrice() / 1000);
}

std::string ToLower(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

/// Servers count characters, not letters, of which some have several.
std::string FirstLine(const std::string& typed) {
    // In UTF-8 the bytes of the form 10xxxxxx continue a character, so counting the others counts
    // the characters.
    auto begins = [](char c) { return (c & 0xC0) != 0x80; };
    std::string words = Text::Begin(typed, kLongestLine);
    // Takes one letter fewer until the characters fit: 80 letters of two characters each make 160,
    // and the loop ends at 40 letters. One letter is kept even if it is too long by itself, so
    // that a typed text never gives an empty line.
    for (size_t letters = kLongestLine; std::ranges::count_if(words, begins) > kLongestLine && letters > 1;)
        words = Text::Begin(typed, --letters);
    return words;
}

/// On the side of the button that opens it: the lobby's changes with the language, a table's does not.
void PutAway(Node* panel) {
    if (!GameLobby::InGame()) panel->GetOrAdd<ChangesSide>();
    panel->SetAnchoredPosition(Mirrored::Place(panel, kChatAway));
}

// The player's id is part of the key, so each account on a device agrees for itself.
std::string AgreedKey() {
    return RoleInfo::Instance()->mSelfId() + "chatWarm";
}

/// On a line: who said it.
struct Author : Component {
    // Written anew by Show whenever the row is used again; OnUpdate compares it with the black
    // list.
    std::string role;
};

}  // namespace

// The names of tabs, lists and lines stand in the order of eTab, which indexes all these arrays.
const ViewNodes<globalChat_view::Nodes> globalChat_view::kNodes(
    "globalChat_view", {{"mask_tr", &Nodes::mask},
                        {"viewport_tr", &Nodes::panel},
                        {"viewport_tr/close_tr", &Nodes::close},
                        {"viewport_tr/tabs_tr/{}", &Nodes::tabs, {"tabLobby_tr", "tabTable_tr"}},
                        {"viewport_tr/tabs_tr/{}/on_img", &Nodes::tabMarks, {"tabLobby_tr", "tabTable_tr"}},
                        {"viewport_tr/{}", &Nodes::lists, {"lobbyChatZone_tr", "tableChatZone_tr"}},
                        {"viewport_tr/{}/view/content", &Nodes::lines, {"lobbyChatZone_tr", "tableChatZone_tr"}},
                        {"viewport_tr/globalChatItem", &Nodes::line},
                        {"viewport_tr/inputCom_tr", &Nodes::field},
                        {"viewport_tr/inputCom_tr/hint_txt", &Nodes::hint},
                        {"viewport_tr/send_btn", &Nodes::send},
                        {"viewport_tr/selectArea_tr", &Nodes::colors},
                        {"viewport_tr/selectArea_tr/btn_{}", &Nodes::colorButtons},
                        {"viewport_tr/selectArea_tr/btn_{}/price_txt", &Nodes::colorPrices},
                        {"viewport_tr/curColorArea_tr", &Nodes::color},
                        {"viewport_tr/curColorArea_tr/price_txt", &Nodes::price}});

// --- Its life

void globalChat_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.mask, mNodes.close});
    for (int i = 0; i < eTabs; ++i) {
        const auto tab = static_cast<eTab>(i);
        ButtonWarp::Get(mNodes.tabs[i].Get(), kClick)->SetClickFunc([this, tab] { ShowTab(tab); });
        // Scrolling back to the end lets in what had to wait. Only the shown tab counts, since
        // AddWaiting works on mTab whichever list has moved.
        mNodes.lists[i]->onScroll.Add([this, tab](Vec2) {
            if (tab == mTab) AddWaiting();
        });
    }
    // A drag beside the panel closes the page without marking it read: Fold then leaves the unread
    // count as it is.
    EventListener::get(mNodes.mask.Get())->onDragBegin = [this] {
        mIsRead = false;
        Dismiss();
    };
    BackKey::Hides(mNodes.colors.Get());

    mNodes.field->onEnter.Add([this](const std::string&) { Send(); });
    ButtonWarp::Get(mNodes.send.Get(), kClick)->SetClickFunc({this, &globalChat_view::Send});

    for (int i = 0; i < static_cast<int>(std::size(kColors)); ++i) {
        const auto color = static_cast<eChatColor>(i);
        ShowText(mNodes.colorPrices[i], ShortPrice(color));
        ButtonWarp::Get(mNodes.colorButtons[i].Get(), kClick)->SetClickFunc([this, color] {
            ChooseColor(color, true);
        });
    }
    ButtonWarp::Get(mNodes.color->GetNode(), kClick)->SetClickFunc([this] { ShowNode(mNodes.colors, true); });
}

void globalChat_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // The page is kept between openings, so a drag that closed it last time would otherwise still
    // count.
    mIsRead = true;
    // Answers 0 for as long as the page is shown; OnHide puts an empty action in its place.
    ChatRedPoint::Instance()->SetChatDataAction([] { return 0; });
    // Each registration here is undone in OnHide. Lines that come in between stay in People's
    // lists until a tab is shown.
    for (eMsg id : {eMsg::eRefreshLobbyChat, eMsg::eRefreshTableChat}) MsgMgr::Instance()->Regist(id, this);
    NetMgr::Instance()->RegistHandle(CMD_S2C_RET_ROLE_CLINE_ADD_SOME, {this, &globalChat_view::OnGranted});

    const bool hasTable = GameLobby::InGame() && GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate;
    ShowNode(mNodes.tabs[eTable], hasTable);
    // Only the first time: the lobby's rows come from the backup, and what waits is dropped rather
    // than added after it. This has to precede ShowTab, which would add the waiting lines.
    if (!std::exchange(mIsFilled, true)) {
        Add(eLobby, People::Get().lobbyChatBackupsDatas);
        People::Get().lobbyChatDatas.clear();
        mTab = hasTable ? eTable : eLobby;
        mNodes.field->SetText(People::Get().draft);
    }
    // The tab chosen last time is kept only while there is a table; without one the lobby is
    // shown, even if mTab still names the other.
    ShowTab(hasTable ? mTab : eLobby);
    ChooseColor(People::Get().mColorSetting, false);

    Node* panel = mNodes.panel.Get();
    // The panel is put outside first, as the movement starts from where it stands.
    PutAway(panel);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, kPlace, .2f).SetEase(eEase::eOutBack));
}

void globalChat_view::OnHide() {
    UIBase::OnHide();
    for (eMsg id : {eMsg::eRefreshLobbyChat, eMsg::eRefreshTableChat}) MsgMgr::Instance()->UnRegist(id, this);
    NetMgr::Instance()->UnRegistHandle(CMD_S2C_RET_ROLE_CLINE_ADD_SOME, {this, &globalChat_view::OnGranted});
    ChatRedPoint::Instance()->SetChatDataAction({});
    Tell(eMsg::eLobbyChatIconShow);
}

void globalChat_view::Fold(Action gone) {
    // Holds copies and not the page itself, so nothing of the page is needed after gone has run.
    // The count is cleared before the message is told, so whoever hears it finds 0.
    const Action then = [gone, isRead = mIsRead] {
        if (isRead) People::Get().unread = 0;
        gone();
        if (isRead) Tell(eMsg::eRefreshLobbyChat);
    };
    Node* panel = mNodes.panel.Get();
    const Vec2 away = Mirrored::Place(panel, kChatAway);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, away, .2f).SetEase(eEase::eLinear).OnComplete(then));
}

void globalChat_view::OnUpdate() {
    // Stands before the early return: the wait for an answer and the draft must go on when there
    // is no news.
    KeepWords();
    mPause = std::max(0.f, mPause - Engine::Get().GetDeltaTime());
    if (!std::exchange(mHasNews, false)) return;
    // If the player has scrolled up, this adds nothing although the flag is already down; the
    // lines stay in their list, and scrolling to the end fetches them.
    AddWaiting();
    // Comes after AddWaiting because Add switches its rows on. Both lists are searched, not only
    // the shown one.
    for (auto& lines : mNodes.lines)
        for (Node* row : lines->GetChildren())
            if (auto* author = row->Get<Author>(); author && People::Get().IsContainInBlackList(author->role))
                row->SetActive(false);
}

/// Many lines may come at once: they are laid out together.
bool globalChat_view::HandleMsg(int, eMsg, const Extra&) {
    mHasNews = true;
    return false;
}

// --- The lines

People::ChatLines& globalChat_view::GetWaiting(eTab tab) const {
    // A reference, because AddWaiting empties the list through it.
    return tab == eLobby ? People::Get().lobbyChatDatas : People::Get().tableChatDatas;
}

void globalChat_view::ShowTab(eTab tab) {
    // Set before all else: GoToEnd and AddWaiting below work on mTab.
    mTab = tab;
    for (int i = 0; i < eTabs; ++i) {
        mNodes.lists[i]->GetNode()->SetActive(i == tab);
        ShowNode(mNodes.tabMarks[i], i == tab);
    }
    mNodes.color->GetNode()->SetActive(tab == eLobby);
    ShowNode(mNodes.colors, false);
    // The level matters in the lobby alone; a player below it reads there which level is needed.
    ShowText(mNodes.hint, tab == eTable || MaySpeak() ? Localization::GetStr("CHAT_HINT")
                                                      : Localization::Format("LUCKY_SPIN_23", GetSpeakersLevel()));
    // First to the end, then the new lines: AddWaiting refuses while the list stands higher up.
    GoToEnd();
    AddWaiting();
}

bool globalChat_view::IsAtEnd(eTab tab) const {
    const ScrollView* scroll = mNodes.lists[tab].Get();
    // A list shorter than its window cannot scroll and counts as being at its end. Otherwise the
    // place is 0 at the newest line, with a little room for rounding.
    if (scroll->GetContent()->GetSize().y <= scroll->GetViewport()->GetSize().y) return true;
    return scroll->GetPlace().y < .01f;
}

void globalChat_view::GoToEnd() {
    // Rows just added have no final size until the layout has settled, and the comparison below
    // depends on it.
    Engine::Get().GetLayout().Settle(GetNode());
    ScrollView* scroll = mNodes.lists[mTab].Get();
    if (scroll->GetContent()->GetSize().y <= scroll->GetViewport()->GetSize().y) return;
    // Else a swipe still running would carry the list away from the end again.
    scroll->StopMoving();
    scroll->SetPlace({0, 0}, false);
}

void globalChat_view::AddWaiting() {
    auto& waiting = GetWaiting(mTab);
    if (waiting.empty() || !IsAtEnd(mTab)) return;
    // The list is emptied in the same step, so no line is added twice.
    Add(mTab, std::exchange(waiting, {}));
    GoToEnd();
}

/// The oldest rows are used again.
void globalChat_view::Add(eTab tab, const People::ChatLines& lines) {
    Node* content = mNodes.lines[tab].Get();
    for (auto& line : lines) {
        // New rows go last, so the first child is the oldest. With 50 rows and three new lines,
        // the three oldest are moved to the end and written over; of 60 lines at once, only the
        // last 50 remain.
        Node* row = content->GetChild(0);
        if (content->GetChildCount() < kMostRows)
            row = mNodes.line->Clone(content);
        else
            row->SetAsLast();
        // A row used again may have been hidden because its former author is on the black list.
        row->SetActive(true);
        Show(row, line, tab == eLobby);
    }
}

void globalChat_view::Show(Node* row, const globalChatDataItem& line, bool isLobby) {
    constexpr Color kName{.906f, .655f, .227f, 1}, kPastMaster{.267f, .647f, 1, 1}, kGreatMaster{1, .204f, .973f, 1};
    constexpr Color kLobbyWords{.898f, .863f, .851f, 1}, kTableWords{.275f, .745f, .812f, 1};
    constexpr float kWords = 23;
    constexpr Vec2 kRoom{456, 150};
    row->GetOrAdd<Author>()->role = line.id;
    const int tier = XLuaMgr::Instance()->season.GetInt(line.seasonSmallLev, "type");
    const ChatLineNodes n = kChatLine.Find(row);
    if (Text* name = n.name) {
        constexpr size_t kMost = 12, kKept = 10;
        const std::string whole = Text::Begin(line.name, kMost + 1), shown = Text::Begin(line.name, kMost);
        // One letter more than allowed is read to see whether something is missing: 12 letters
        // stay whole, 13 become the first 10 and three dots.
        name->SetText(whole == shown ? shown : Text::Begin(shown, kKept) + "...");
        name->SetColor(tier == 2 ? kPastMaster : tier == 3 ? kGreatMaster : kName);
        // The role is held by value, so the click does not depend on the line, which is gone once
        // the rows are made.
        EventListener::get(name->GetNode())->onClick = [role = line.id] { AskProfile(role); };
    }
    if (Text* words = n.words) {
        words->SetMarkup(isLobby);  // the lobby colours its lines; a table's are as they were written
        words->SetColor(isLobby ? kLobbyWords : kTableWords);
        // Size and markup are set each time, since a row used again may still have what the
        // fitting below gave it.
        words->SetSize(kWords);
        words->SetText(FilterHelper::Instance()->Filter(line.content));
        if (words->GetPreferred(kRoom.x).y <= kRoom.y) return;
        // Some letters are as wide as a sentence.
        words->GetNode()->SetSize(kRoom);
        // The markup is read out before it is switched off; otherwise its signs would appear as
        // letters. A line that has to be fitted therefore loses its own colours.
        const std::string plain = RichText::Read(words->GetText(), isLobby).text;
        words->SetMarkup(false);
        SetFitting(words, plain, kWords);
    }
}

// --- Speaking

void globalChat_view::Send() {
    TextField* field = mNodes.field.Get();
    if (field->GetText().empty()) return;
    // Asked before the text is cut and before the tab is looked at, so it works the same in both
    // tabs, and such a text is not sent as chat.
    if (IsAskedAsAdministrator(field->GetText())) return;
    const std::string words = FirstLine(field->GetText());
    if (mTab == eLobby) return SendToLobby(words);
    gin::game::RoomChat chat;
    chat.set_id(RoleInfo::Instance()->mSelfId());
    chat.set_messagecontext(words);
    const bool isHeard = TableMessages::Say(CMD_C2S_GAME_CHAT, chat);
    // When Say returns false, the line is told on this side instead, and OnSaid does not wait for
    // it to come back.
    if (!isHeard) Tell(eMsg::eGameChat, chat);
    OnSaid(words, isHeard);
}

void globalChat_view::SendToLobby(const std::string& words) {
    constexpr float kBetweenLines = 5;
    auto* lobby = GameLobby::Instance();
    const auto& self = lobby->GetPlayer();
    // Every refusal returns before the pause starts and before the field is touched, so the player
    // keeps the words and can try again.
    if (mPause > 0) return TipsMessage::Open(Localization::GetStr("TIPS_LOBBY_4"));
    if (!MaySpeak()) return TipsMessage::Open(Localization::Format("RULE_CHAT_7", GetSpeakersLevel()));
    if (People::Get().mColorSetting != eChatColor::eWhite && self.gold() < ColorPrice())
        return TipsMessage::Open(Localization::GetStr("LOBBY_TIPS_10"));
    // Counted down in OnUpdate; it holds for the lobby only, a table's lines do not ask for it.
    mPause = kBetweenLines;
    gin::role::C2SChat chat;
    chat.set_messagecontext(words);
    chat.set_messagetype(static_cast<int>(People::Get().mColorSetting));
    lobby->SendNetMsg(CMD_C2S_ROLE_CHAT, chat);
    OnSaid(words, true);
}

/// What was too long for one line stays to be sent next.
void globalChat_view::OnSaid(const std::string& words, bool comesBack) {
    TextField* field = mNodes.field.Get();
    ShowNode(mNodes.colors, false);  // it lies over the newest line
    // Only one line is watched at a time: a newer one takes the place of the one before.
    if (comesBack) People::Get().unheard = {words, Engine::Get().GetRealTime()};
    // The words are the beginning of the text, so their length in bytes is where the rest starts:
    // of 100 plain letters, 80 are sent and 20 stay.
    field->SetText(std::string(field->GetText()).substr(words.size()));
}

/// The link may be lost, or the server may refuse a line without an answer.
void globalChat_view::KeepWords() {
    constexpr double kPatience = 5;
    auto& people = People::Get();
    TextField* field = mNodes.field.Get();
    auto& line = people.unheard;
    // The mark isReturned makes this happen once for a line; without it the tip would open at
    // every update after five seconds.
    if (!line.words.empty() && !line.isReturned && Engine::Get().GetRealTime() - line.since > kPatience) {
        line.isReturned = true;
        mReturned = line.words;
        // Only into an empty field, so that nothing typed meanwhile is lost.
        if (field->GetText().empty()) field->SetText(line.words);
        TipsMessage::Open(Localization::GetStr("CHAT_UNHEARD"));
    }
    // Empty words mean the line is no longer waited for. The copy is taken out of the field only
    // if the player has not changed it.
    if (!mReturned.empty() && line.words.empty()) {  // it was only late
        if (field->GetText() == mReturned) field->SetText("");
        mReturned.clear();
    }
    // Saved at each update, so that a new page can begin with it in OnShow.
    people.draft = field->GetText();
}

/// "WORD kind amount", where the word is a setting: none, and nobody asks. Whether it is granted, the server decides.
bool globalChat_view::IsAskedAsAdministrator(const std::string& words) {
    // The place in this list is the number sent as the type, so the order must not change: "gems"
    // is 1.
    static constexpr std::string_view kKinds[] = {"coins",    "gems",         "exp", "roomtime",
                                                  "chattime", "broadmessage", "spin"};
    const std::string word = Engine::Get().GetStore().GetText("adminWord");
    std::istringstream parts(ToLower(words));
    std::string first, kind, amount, more;
    // Anything but exactly three parts with the right first word is ordinary chat and returns
    // false. Once the word fits, the answer is true even if the rest is wrong, so the text does
    // not reach the chat.
    if (word.empty() || !(parts >> first >> kind >> amount) || parts >> more || first != ToLower(word)) return false;
    gin::role::AddRoleInfo ask;
    int number = 0;
    const auto type = std::ranges::find(kKinds, kind);
    const auto read = std::from_chars(amount.data(), amount.data() + amount.size(), number);
    // The whole part must be a number that fits an int: "12x" stops before its end, and too many
    // digits give an error.
    if (type == std::end(kKinds) || read.ec != std::errc() || read.ptr != amount.data() + amount.size()) {
        TipsMessage::Open("its a fault farmat !!!");
        return true;
    }
    ask.set_addtype(static_cast<int>(type - std::begin(kKinds)));
    ask.set_number(number);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_CLINE_ADD_SOME, ask);
    return true;
}

void globalChat_view::OnGranted(const S2CMsgData&) {
    // The field is emptied only here, when the answer comes; until then the request stays in it.
    mNodes.field->SetText("");
    TipsMessage::Open("gain success");
}

/// tells: what it costs, when the player has just chosen it.
void globalChat_view::ChooseColor(eChatColor color, bool tells) {
    // The colour is kept in People, where SendToLobby reads it; the old value shows whether the
    // choice is a new one.
    const bool isNew = std::exchange(People::Get().mColorSetting, color) != color;
    ShowNode(mNodes.colors, false);
    mNodes.color->SetSprite(std::string("ui_atlas/lobby/") + kColors[static_cast<int>(color)]);
    const bool isFree = color == eChatColor::eWhite;
    mNodes.price->SetText(ShortPrice(color));
    mNodes.price->SetColor(isFree ? Color{0, 0, 0, 1} : Color{1, 1, 1, 1});
    mNodes.price->SetOutline({.16f, .09f, .04f, 1}, isFree ? 0 : 2);
    // Quiet when the page merely opens, when the same colour is pressed again, and for white,
    // which costs nothing.
    if (!tells || !isNew || color == eChatColor::eWhite) return;
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("SHARED_22"),
                                          Localization::Format("LOBBY_TIPS_9", Amount(ColorPrice())), {},
                                          Localization::GetStr("SHARED_18"));
}

// --- The rules

void chat_warm_view::ShowChatWarm(const Action& agreed) {
    // Only the presence of the key counts, not its value: OnAgree stores 0.
    if (Engine::Get().GetStore().Has(AgreedKey())) return agreed();
    UIManager::Instance()->OpenView("chat_warm_view", {agreed});
}

void chat_warm_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    if (args.Count()) mAgreed = args.GetAction(0);  // none after a result has covered it
    const RulesNodes n = kRules.Find(GetNode());
    CloseBy({n.ground});
    // What follows if the page is closed without agreeing; OnAgree replaces it.
    SetThen([] { Tell(eMsg::eLobbyChatIconShow); });
    ButtonWarp::Get(n.agree, kClick)->SetClickFunc({this, &chat_warm_view::OnAgree});
    PutAway(n.panel);
    SingleAnimation::Get(n.panel)->ShowAni(MoveAnchoredTo(n.panel, kPlace, .2f).SetDelay(.05f));
}

void chat_warm_view::OnAgree() {
    Engine::Get().GetStore().SetInt(AgreedKey(), 0);
    // Must precede Dismiss, so that the agreed action follows the closing and not the one set in
    // OnShow.
    SetThen(mAgreed);
    Dismiss();
}

}  // namespace cr
