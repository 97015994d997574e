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
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/rich_text.h"
#include "engine/store.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/people.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "social/chat_red_point.h"
#include "social/people_rows.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr int kMostRows = 50, kLongestLine = 80;
constexpr Vec2 kAway{-560, 0}, kPlace{0, 0};
constexpr const char* kLists[] = {"viewport_tr/lobbyChatZone_tr", "viewport_tr/tableChatZone_tr"};
constexpr const char* kRooms[] = {"viewport_tr/tabs_tr/tabLobby_tr", "viewport_tr/tabs_tr/tabTable_tr"};
constexpr const char* kField = "viewport_tr/inputCom_tr";
constexpr const char* kColors[] = {"chat_wihte", "chat_blue", "chat_green", "chat_purple"};

const ViewPaths kChat("prefab/ui/globalChat_view",
                      {"mask_tr", "viewport_tr", "viewport_tr/tabs_tr/tabLobby_tr/on_img",
                       "viewport_tr/tabs_tr/tabTable_tr/on_img", "viewport_tr/lobbyChatZone_tr/view/content",
                       "viewport_tr/tableChatZone_tr/view/content", "viewport_tr/inputCom_tr", "viewport_tr/send_btn",
                       "viewport_tr/globalChatItem/name_txt", "viewport_tr/globalChatItem/content_txt",
                       "viewport_tr/selectArea_tr/btn_0", "viewport_tr/selectArea_tr/btn_3",
                       "viewport_tr/curColorArea_tr/price_txt"});
const ViewPaths kRules("prefab/ui/chat_warm_view", {"backTouch_tr", "content_tr", "content_tr/Gree_tr"});

int ColorPrice() {
    return singleValue::GetInt("NUM_CHAT_COLOUR");
}

std::string ShortPrice(eChatColor color) {
    return color == eChatColor::eWhite ? Localization::GetStr("CHAT_4") : fmt::format("{}k", ColorPrice() / 1000);
}

std::string ToLower(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

/// Servers count characters, not letters, of which some have several.
std::string FirstLine(const std::string& typed) {
    auto begins = [](char c) { return (c & 0xC0) != 0x80; };
    std::string words = Text::Begin(typed, kLongestLine);
    for (size_t letters = kLongestLine; std::ranges::count_if(words, begins) > kLongestLine && letters > 1;)
        words = Text::Begin(typed, --letters);
    return words;
}

/// On the side of the button that opens it: the lobby's changes with the language, a table's does not.
void PutAway(Node* panel) {
    if (!GameLobby::InGame()) panel->GetOrAdd<ChangesSide>();
    panel->SetAnchoredPosition(Mirrored::Place(panel, kAway));
}

std::string AgreedKey() {
    return RoleInfo::Instance()->mSelfId() + "chatWarm";
}

/// On a line: who said it.
struct Author : Component {
    std::string role;
};

}  // namespace

// --- Its life

void globalChat_view::OnCreate() {
    PageView::OnCreate();
    CloseBy({"mask_tr"});
    Node* n = GetNode();
    for (int i = 0; i < eTabs; ++i) {
        const auto tab = static_cast<eTab>(i);
        mLists[i] = n->Find(kLists[i]);
        ButtonWarp::Get(n->Find(kRooms[i]), kClick)->SetClickFunc([this, tab] { ShowTab(tab); });
        if (auto* scroll = mLists[i]->Get<ScrollView>())
            scroll->onScroll.Add([this, tab](Vec2) {
                if (tab == mTab) AddWaiting();
            });
    }
    EventListener::get(n->Find("mask_tr"))->onDragBegin = [this] {
        mIsRead = false;
        Dismiss();
    };
    BackKey::Hides(n->Find("viewport_tr/selectArea_tr"));

    if (auto* field = n->Find<TextField>(kField)) field->onEnter.Add([this](const std::string&) { Send(); });
    ButtonWarp::Get(n->Find("viewport_tr/send_btn"), kClick)->SetClickFunc({this, &globalChat_view::Send});

    for (int i = 0; i < static_cast<int>(std::size(kColors)); ++i) {
        const auto color = static_cast<eChatColor>(i);
        Node* button = n->Find(fmt::format("viewport_tr/selectArea_tr/btn_{}", i));
        ShowText(button, "price_txt", ShortPrice(color));
        ButtonWarp::Get(button, kClick)->SetClickFunc([this, color] { ChooseColor(color, true); });
    }
    ButtonWarp::Get(n->Find("viewport_tr/curColorArea_tr"), kClick)->SetClickFunc([this] {
        ShowPart(GetNode(), "viewport_tr/selectArea_tr", true);
    });
}

void globalChat_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    mIsRead = true;
    ChatRedPoint::Instance()->SetChatDataAction([] { return 0; });
    for (eMsg id : {eMsg::eRefreshLobbyChat, eMsg::eRefreshTableChat}) MsgMgr::Instance()->Regist(id, this);
    NetMgr::Instance()->RegistHandle(CMD_S2C_RET_ROLE_CLINE_ADD_SOME, {this, &globalChat_view::OnGranted});

    const bool hasTable = GameLobby::InGame() && GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate;
    ShowPart(GetNode(), "viewport_tr/tabs_tr/tabTable_tr", hasTable);
    if (!std::exchange(mIsFilled, true)) {
        Add(eLobby, People::Get().lobbyChatBackupsDatas);
        People::Get().lobbyChatDatas.clear();
        mTab = hasTable ? eTable : eLobby;
        if (auto* field = GetNode()->Find<TextField>(kField)) field->SetText(People::Get().draft);
    }
    ShowTab(hasTable ? mTab : eLobby);
    ChooseColor(People::Get().mColorSetting, false);

    Node* panel = GetNode()->Find("viewport_tr");
    PutAway(panel);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, kPlace, .2f).SetEase(eEase::eOutBack));
}

void globalChat_view::OnHide() {
    UIBase::OnHide();
    for (eMsg id : {eMsg::eRefreshLobbyChat, eMsg::eRefreshTableChat}) MsgMgr::Instance()->UnRegist(id, this);
    NetMgr::Instance()->UnRegistHandle(CMD_S2C_RET_ROLE_CLINE_ADD_SOME, {this, &globalChat_view::OnGranted});
    ChatRedPoint::Instance()->SetChatDataAction({});
    MsgMgr::Instance()->SendMsg(0, eMsg::eLobbyChatIconShow);
}

void globalChat_view::Fold(Action gone) {
    const Action then = [gone, isRead = mIsRead] {
        if (isRead) {
            People::Get().unread = 0;
            TableMessages::ClearUnread();
        }
        gone();
        if (isRead) MsgMgr::Instance()->SendMsg(0, eMsg::eRefreshLobbyChat);
    };
    Node* panel = GetNode()->Find("viewport_tr");
    const Vec2 away = Mirrored::Place(panel, kAway);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, away, .2f).SetEase(eEase::eLinear).OnComplete(then));
}

void globalChat_view::OnUpdate() {
    KeepWords();
    mPause = std::max(0.f, mPause - Engine::Get().GetDeltaTime());
    if (!std::exchange(mHasNews, false)) return;
    AddWaiting();
    for (auto& list : mLists)
        for (Node* row : list->Find("view/content")->GetChildren())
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
    return tab == eLobby ? People::Get().lobbyChatDatas : People::Get().tableChatDatas;
}

void globalChat_view::ShowTab(eTab tab) {
    mTab = tab;
    for (int i = 0; i < eTabs; ++i) {
        ShowNode(mLists[i], i == tab);
        ShowPart(GetNode()->Find(kRooms[i]), "on_img", i == tab);
    }
    ShowPart(GetNode(), "viewport_tr/curColorArea_tr", tab == eLobby);
    ShowPart(GetNode(), "viewport_tr/selectArea_tr", false);
    GoToEnd();
    AddWaiting();
}

bool globalChat_view::IsAtEnd(eTab tab) const {
    const auto* scroll = mLists[tab]->Get<ScrollView>();
    if (!scroll || scroll->GetContent()->GetSize().y <= scroll->GetViewport()->GetSize().y) return true;
    return scroll->GetPlace().y < .01f;
}

void globalChat_view::GoToEnd() {
    Engine::Get().GetLayout().Settle(GetNode());
    auto* scroll = mLists[mTab]->Get<ScrollView>();
    if (!scroll || scroll->GetContent()->GetSize().y <= scroll->GetViewport()->GetSize().y) return;
    scroll->StopMoving();
    scroll->SetPlace({0, 0}, false);
}

void globalChat_view::AddWaiting() {
    auto& waiting = GetWaiting(mTab);
    if (waiting.empty() || !IsAtEnd(mTab)) return;
    Add(mTab, std::exchange(waiting, {}));
    GoToEnd();
}

/// The oldest rows are used again.
void globalChat_view::Add(eTab tab, const People::ChatLines& lines) {
    Node* content = mLists[tab]->Find("view/content");
    for (auto& line : lines) {
        Node* row = content->GetChild(0);
        if (content->GetChildCount() < kMostRows)
            row = GetNode()->Find("viewport_tr/globalChatItem")->Clone(content);
        else
            row->SetAsLast();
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
    if (auto* name = row->Find<Text>("name_txt")) {
        constexpr size_t kMost = 12, kKept = 10;
        const std::string whole = Text::Begin(line.name, kMost + 1), shown = Text::Begin(line.name, kMost);
        name->SetText(whole == shown ? shown : Text::Begin(shown, kKept) + "...");
        name->SetColor(tier == 2 ? kPastMaster : tier == 3 ? kGreatMaster : kName);
        EventListener::get(name->GetNode())->onClick = [role = line.id] { AskProfile(role); };
    }
    if (auto* words = row->Find<Text>("content_txt")) {
        words->SetMarkup(isLobby);  // the lobby colours its lines; a table's are as they were written
        words->SetColor(isLobby ? kLobbyWords : kTableWords);
        words->SetSize(kWords);
        words->SetText(FilterHelper::Instance()->Filter(line.content));
        if (words->GetPreferred(kRoom.x).y <= kRoom.y) return;
        // Some letters are as wide as a sentence.
        words->GetNode()->SetSize(kRoom);
        const std::string plain = RichText::Read(words->GetText(), isLobby).text;
        words->SetMarkup(false);
        SetFitting(words, plain, kWords);
    }
}

// --- Speaking

void globalChat_view::Send() {
    auto* field = GetNode()->Find<TextField>(kField);
    if (!field || field->GetText().empty()) return;
    if (IsAskedAsAdministrator(field->GetText())) return;
    const std::string words = FirstLine(field->GetText());
    if (mTab == eLobby) return SendToLobby(words);
    gin::game::RoomChat chat;
    chat.set_id(RoleInfo::Instance()->mSelfId());
    chat.set_messagecontext(words);
    const bool isHeard = TableMessages::Say(CMD_C2S_GAME_CHAT, chat);
    if (!isHeard) MsgMgr::Instance()->SendMsg(0, eMsg::eGameChat, chat);
    OnSaid(words, isHeard);
}

void globalChat_view::SendToLobby(const std::string& words) {
    constexpr float kBetweenLines = 5;
    auto* lobby = GameLobby::Instance();
    const auto& self = lobby->GetPlayer();
    const int level = singleValue::GetInt("LEVEL_CHAT");
    if (mPause > 0) return TipsMessage::Open(Localization::GetStr("TIPS_LOBBY_4"));
    if (LevelFormula::TranslateExp2Lv(self.exp()) < level)
        return TipsMessage::Open(Localization::Format("RULE_CHAT_7", level));
    if (People::Get().mColorSetting != eChatColor::eWhite && self.gold() < ColorPrice())
        return TipsMessage::Open(Localization::GetStr("LOBBY_TIPS_10"));
    mPause = kBetweenLines;
    gin::role::C2SChat chat;
    chat.set_messagecontext(words);
    chat.set_messagetype(static_cast<int>(People::Get().mColorSetting));
    lobby->SendNetMsg(CMD_C2S_ROLE_CHAT, chat);
    OnSaid(words, true);
}

/// What was too long for one line stays to be sent next.
void globalChat_view::OnSaid(const std::string& words, bool comesBack) {
    auto* field = GetNode()->Find<TextField>(kField);
    if (comesBack) People::Get().unheard = {words, Engine::Get().GetRealTime()};
    field->SetText(std::string(field->GetText()).substr(words.size()));
}

/// The link may be lost, or the server may refuse a line without an answer.
void globalChat_view::KeepWords() {
    constexpr double kPatience = 5;
    auto& people = People::Get();
    auto* field = GetNode()->Find<TextField>(kField);
    if (!field) return;
    auto& line = people.unheard;
    if (!line.words.empty() && !line.isReturned && Engine::Get().GetRealTime() - line.since > kPatience) {
        line.isReturned = true;
        mReturned = line.words;
        if (field->GetText().empty()) field->SetText(line.words);
        TipsMessage::Open(Localization::GetStr("CHAT_UNHEARD"));
    }
    if (!mReturned.empty() && line.words.empty()) {  // it was only late
        if (field->GetText() == mReturned) field->SetText("");
        mReturned.clear();
    }
    people.draft = field->GetText();
}

/// "WORD kind amount", where the word is a setting: none, and nobody asks. Whether it is granted, the server decides.
bool globalChat_view::IsAskedAsAdministrator(const std::string& words) {
    static constexpr std::string_view kKinds[] = {"coins",    "gems",         "exp", "roomtime",
                                                  "chattime", "broadmessage", "spin"};
    const std::string word = Engine::Get().GetStore().GetText("adminWord");
    std::istringstream parts(ToLower(words));
    std::string first, kind, amount, more;
    if (word.empty() || !(parts >> first >> kind >> amount) || parts >> more || first != ToLower(word)) return false;
    gin::role::AddRoleInfo ask;
    int number = 0;
    const auto type = std::ranges::find(kKinds, kind);
    const auto read = std::from_chars(amount.data(), amount.data() + amount.size(), number);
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
    GetNode()->Find<TextField>(kField)->SetText("");
    TipsMessage::Open("gain success");
}

/// tells: what it costs, when the player has just chosen it.
void globalChat_view::ChooseColor(eChatColor color, bool tells) {
    const bool isNew = std::exchange(People::Get().mColorSetting, color) != color;
    ShowPart(GetNode(), "viewport_tr/selectArea_tr", false);
    if (auto* image = GetNode()->Find<Image>("viewport_tr/curColorArea_tr"))
        image->SetSprite(std::string("ui_atlas/lobby/") + kColors[static_cast<int>(color)]);
    if (auto* price = GetNode()->Find<Text>("viewport_tr/curColorArea_tr/price_txt")) {
        const bool isFree = color == eChatColor::eWhite;
        price->SetText(ShortPrice(color));
        price->SetColor(isFree ? Color{0, 0, 0, 1} : Color{1, 1, 1, 1});
        price->SetOutline({.16f, .09f, .04f, 1}, isFree ? 0 : 2);
    }
    if (!tells || !isNew || color == eChatColor::eWhite) return;
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("SHARED_22"),
                                          Localization::Format("LOBBY_TIPS_9", Amount(ColorPrice())), {},
                                          Localization::GetStr("SHARED_18"));
}

// --- The rules

void chat_warm_view::ShowChatWarm(const Action& agreed) {
    if (Engine::Get().GetStore().Has(AgreedKey())) return agreed();
    UIManager::Instance()->OpenView("chat_warm_view", {agreed});
}

void chat_warm_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    if (args.Count()) mAgreed = args.GetAction(0);  // none after a result has covered it
    CloseBy({"backTouch_tr"});
    SetThen([] { MsgMgr::Instance()->SendMsg(0, eMsg::eLobbyChatIconShow); });
    ButtonWarp::Get(GetNode()->Find("content_tr/Gree_tr"), kClick)->SetClickFunc({this, &chat_warm_view::OnAgree});
    Node* panel = GetNode()->Find("content_tr");
    PutAway(panel);
    SingleAnimation::Get(panel)->ShowAni(MoveAnchoredTo(panel, kPlace, .2f).SetDelay(.05f));
}

void chat_warm_view::OnAgree() {
    Engine::Get().GetStore().SetInt(AgreedKey(), 0);
    SetThen(mAgreed);
    Dismiss();
}

}  // namespace cr
