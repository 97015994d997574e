/*
 * Plays through the chat, face, friend, invitation and mail views as a scripted player with a
 * scripted server. A test opens a view, taps and types by node path, feeds server messages in with
 * Say or Answer, and takes what the client sent with Asked or Next. What is said at a table goes
 * to a fake table instead, which writes it down as text. Waits stand between the steps because
 * views open, close and unlock over time. People and UIManager are shared objects, so tests that
 * go round in a loop clear them between rounds.
 */
#include "social/social.h"

#include <gmock/gmock.h>

#include "boot/login_mgr.h"
#include "boot/pool_init.h"
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "core/android_back.h"
#include "core/audio_mgr.h"
#include "core/event_listener.h"
#include "core/room_hooks.h"
#include "engine/store.h"
#include "engine/widgets.h"
#include "lobby/entry_rig.h"
#include "lobby/game_choice.h"
#include "lobby/people.h"
#include "lobby/pop_show.h"
#include "lobby/shape_rig.h"
#include "social/devtools/chat_root.h"
#include "social/emoji_panel.h"
#include "social/gamechat_view.h"
#include "social/mail_view.h"
#include "table/table_messages.h"

namespace cr {
namespace {

using enum eMsgId;

/// A table that only listens.
struct QuietTable : ITable {
    // Joining here makes this the table that TableMessages::Say reaches, so a test only has to
    // keep a QuietTable in scope for its views to have somebody to talk to.
    QuietTable() { messages.AddShared(*this, replay, "quiet"); }
    void SendNetMsg(eMsgId id, const google::protobuf::Message& m) override {
        if (id == CMD_C2S_GAME_CHAT) {
            // The cast is to a reference, so a message of another type than its id promises throws
            // std::bad_cast and fails the test. Any id but CMD_C2S_GAME_CHAT is taken for a face.
            auto& chat = dynamic_cast<const gin::game::RoomChat&>(m);
            // Phrase number and typed words stand side by side: phrase 2 without words becomes
            // "phrase2 ", and typed "Hi" with number 0 would be "phrase0Hi ". The space at the end
            // keeps several entries apart.
            said += fmt::format("phrase{}{} ", chat.enummessage(), chat.messagecontext());
        } else {
            auto& emoji = dynamic_cast<const gin::game::DynamicChat&>(m);
            said += fmt::format("{}{} ", emoji.isanimation() ? "moving" : "face", emoji.item());
        }
    }
    void LeaveTable() override {}
    // An empty name means that the role does not sit here. AHostInvites relies on it: its friend
    // "here" has a seat, the other three have none.
    std::string GetPlayerName(std::string_view role) const override { return role == "here" ? "Here" : ""; }
    bool isWatcher() const override { return false; }
    void TakeOtherTable(const gin::game::SwitchTableRsp&) override {}
    bool IsFull() const override { return isFull; }
    bool isFull = false;
    // Hands the text over and leaves an empty one, so that each expectation sees just what was
    // said since the last call.
    std::string Take() { return std::exchange(said, {}); }
    std::string said;
    // Declared before messages, since the constructor passes it there: members are destroyed in
    // reverse order, so it is still alive while messages goes away.
    ReplayState replay;
    TableMessages messages;
};

/// Players are called as their roles there.
struct TalkativeTable : QuietTable {
    // The parameter hides the inherited text of the same name. Each pair becomes one line with the
    // role as its sender, and because GetPlayerName gives the role back, that role is also the
    // name to be seen.
    explicit TalkativeTable(std::initializer_list<std::pair<const char*, const char*>> said) {
        for (auto& [role, words] : said) {
            auto line = std::make_shared<gin::game::RoomChat>();
            line->set_id(role);
            line->set_messagecontext(words);
            lines.push_back(line);
        }
    }
    std::string GetPlayerName(std::string_view role) const override { return std::string(role); }
    // A reference into the table itself, so it is good only as long as the table lives.
    const ChatLines& GetChatData() const override { return lines; }
    ChatLines lines;
};

class Social : public EntryRig {
protected:
    // The base rig is ready before RegistSocial runs. The test framework builds a new fixture for
    // each test, so the views are registered anew each time.
    explicit Social(EngineConfig c = {}) : EntryRig(std::move(c)) { RegistSocial(); }
    void Open(const char* view) {
        // ASSERT_TRUE returns only from the function it stands in: when a view does not open, this
        // helper ends early without the wait, but the test that called it goes on.
        ASSERT_TRUE(UIManager::Instance()->OpenView(view));
        Wait(1);
    }
    // The click puts the cursor into the field and Enter sends. Words are added to what is there
    // already, so Type("") sends the field as it stands, and a test that wants a clean line must
    // empty the field first.
    void Type(const std::string& words) {
        Click("globalChat_view/viewport_tr/inputCom_tr");
        player.Do("type " + words);
        player.Do("key enter");
    }
    // What is not set keeps the protobuf default, and that matters for isonline: in these tests
    // true stands for a friend who is away, so a friend made here is present and in no room.
    static gin::role::FriendList MakeFriend(const std::string& role, int64_t gold = 100) {
        gin::role::FriendList f;
        f.set_role(role);
        f.mutable_headinfo()->set_name("Friend " + role);
        f.set_gold(gold);
        return f;
    }
};

// --- At the table

TEST_F(Social, OneTapSpeaksAtTheTable) {
    QuietTable table;
    const std::string view = "gamechat_view_v1/ChatRoot_tr/";
    const std::string phrases = view + "phrasesScroll_tr/view/phrasesScrollcontent_tr/",
                      faces = view + "emojiScroll_tr/view/emojiScrollContent_tr/",
                      moving = view + "animojiScroll_tr/view/animojiScrollContent_tr/";
    Open("gamechat_view_v1");
    Click(phrases + "2");
    EXPECT_EQ(table.Take(), "phrase2 ");
    Wait(1);
    EXPECT_FALSE(IsShown("gamechat_view_v1")) << "said, and out of the way";

    Open("gamechat_view_v1");
    Click(view + "Emoji_img");
    Click(faces + "5");
    // The reply is not checked, because this second tap may well find nothing to hit. What counts
    // is that the table hears one face and not two.
    player.Do("click " + faces + "6");  // the panel is closing
    EXPECT_EQ(table.Take(), "face5 ") << "quick taps are one";
    Wait(2);

    // A moving face costs: who can't pay sends nothing, and the question can be turned off.
    Lobby().GetPlayer().set_gold(99);
    Open("gamechat_view_v1");
    Click(view + "Animoji_img");
    Wait(1);
    Click(moving + "1");
    // The price lies between the two attempts: with 99 gold the question does not even open, with
    // 100 it does, so a moving face costs exactly 100.
    EXPECT_FALSE(IsOpen("buyemoji_view_v1"));
    Lobby().GetPlayer().set_gold(100);
    Wait(2);
    Click(moving + "1");
    Wait(1);
    EXPECT_EQ(table.Take(), "");
    // The tick lasts beyond this purchase. When the same face is tapped again below, it reaches
    // the table with no question in between.
    Click("buyemoji_view_v1/Root_tr/toggle_img");
    Click("buyemoji_view_v1/Root_tr/ok_img");
    EXPECT_EQ(table.Take(), "moving1 ");
    Wait(2);
    Open("gamechat_view_v1");
    Click(moving + "1");
    EXPECT_EQ(table.Take(), "moving1 ");
}

/// Still faces are free; a moving one is sent when the player owns it, and else for sale.
TEST_F(Social, FacesAreSentOrSold) {
    QuietTable table;
    const std::string rows = "game_emoji/root_tr/", moving = rows + "dynamicScroll_tr/Viewport/dynamicContent_tr/";
    auto send = [&](const std::string& face, bool isMoving) {
        game_emoji::Instance()->DisplayEmoji();
        Wait(1);
        // DisplayEmoji brings the moving faces to the front, so only a still one needs its tab
        // first.
        if (!isMoving) Click(rows + "tabs_tr/StaticBtn_tr");
        EXPECT_EQ(player.Do("click " + (isMoving ? moving : "staticContent_tr/") + face), "ok");
        Wait(1);
        // The panel must be hidden after the tap but still be found in the tree, for it is put
        // away and not destroyed.
        EXPECT_EQ(player.Do("tree game_emoji/root_tr").find("(hidden)") != std::string::npos, true);
    };
    auto buy = [&](bool all) {
        if (all) Click("buyemoji_view/Root_tr/toggle_img");
        // The price is read before ok is tapped, because the view is gone afterwards, and after
        // the tick, because buying all has a price of its own.
        const std::string price = TextAt("buyemoji_view/Root_tr/ok_img/number_txt");
        Click("buyemoji_view/Root_tr/ok_img");
        Wait(1);
        EXPECT_FALSE(IsOpen("buyemoji_view"));
        return price;
    };
    game_emoji::HideEmoji();  // before there was one
    send("5", false);
    EXPECT_EQ(table.Take(), "face5 ");
    Lobby().GetPlayer().set_gem(199);
    send("3", true);
    EXPECT_EQ(buy(false), "200");
    EXPECT_TRUE(Asked<gin::role::BuyOneEmoji>(CMD_C2S_ROLE_BUY_ONE_EMOJI).empty()) << "one gem short";
    Lobby().GetPlayer().set_gem(200);
    send("3", true);
    EXPECT_EQ(buy(false), "200");
    EXPECT_EQ(Next<gin::role::BuyOneEmoji>(CMD_C2S_ROLE_BUY_ONE_EMOJI).num(), 3);

    gin::role::RetRoleEmojiInfo owned;
    owned.add_data(3);
    Say(CMD_S2C_ROLE_RET_ROLE_EMOJI_INFO, owned);
    // Owning is not sending: neither the purchase nor the list of owned faces has said anything at
    // the table. The player has to tap the face once more.
    EXPECT_EQ(table.Take(), "");
    send("3", true);
    EXPECT_EQ(table.Take(), "moving3 ");
    Lobby().GetPlayer().set_gem(400);
    send("1", true);
    // Bought one by one, the three missing faces would come to 3 x 200 = 600 gems. Together they
    // are 400, which is just what the player has.
    EXPECT_EQ(buy(true), "400") << "the three others";
    EXPECT_EQ(Asked<gin::common::EmptyMessage>(CMD_C2S_ROLE_BUY_ALL_EMOJI).size(), 1u);
}

/// The page that the gallery shows: its table answers without a server.
TEST_F(Social, WhatNoGameOpensWorksInTheGallery) {
    Open("mail_view");  // any ground will do
    // The page hangs under the open view, so that it is on the screen and can be tapped like any
    // other node.
    Node* page = Node::CreateRect("page", Node::FindInScene("UGUI/Root/mail_view"));
    page->Stretch();
    MakePeoplePage(page);
    EXPECT_EQ(player.Do("click btnSend"), "ok");
    EXPECT_TRUE(Asked<gin::role::SendFriendGiftReq>(CMD_C2S_ROLE_SEND_FRIEND_GIFT).empty()) << "guests send no gold";
    EXPECT_EQ(player.Do("click chat_btn"), "ok");
    Wait(1);
    EXPECT_EQ(player.Do("click PreContent_tr/2"), "ok");
    Wait(1);
    EXPECT_FALSE(IsShown("gamechat_view")) << "said, and out of the way";
    EXPECT_EQ(player.Do("click chat_btn"), "ok");
    Wait(1);
    EXPECT_EQ(player.Do("click input_tr"), "ok");
    player.Do("type <size=900>Hi");
    EXPECT_EQ(player.Do("click btnSend_tr"), "ok");
    Wait(0.1);
    Node* lines = Node::FindInScene("UGUI/Root/gamechat_view/root_tr/Chat_Scroll_View/Viewport/ChatContent_tr");
    ASSERT_EQ(lines->GetChildCount(), 2);
    EXPECT_EQ(lines->GetChild(0)->Find<Text>("content_txt")->GetText(), "Well played!");
    // Were the markup obeyed, letters of size 900 would make this row far higher than 80. It has
    // to show up as plain characters.
    EXPECT_LT(lines->GetChild(1)->GetSize().y, 80);
    auto* list = lines->GetInParents<ScrollView>();
    for (int more : {12, 1}) {
        // Place y is 1 at the oldest line and 0 at the newest. Both rounds start from the top, so
        // the list has to travel down by itself, for a dozen lines as well as for a single one.
        list->SetPlace({0, 1});
        for (int i = 0; i < more; ++i) {
            Node::FindInScene("UGUI/Root/gamechat_view")->GetInChildren<TextField>()->SetText(std::string(70, 'w'));
            EXPECT_EQ(player.Do("click btnSend_tr"), "ok");
            Wait(0.5);
        }
        EXPECT_NEAR(list->GetPlace().y, 0, .01f) << "the newest line is in sight";
    }
    list->SetPlace({0, 1});
    Wait(1);
    EXPECT_NEAR(list->GetPlace().y, 1, .01f) << "until the next one, older ones can be read";
    AndroidBackInvoke::DoBack();
    Wait(1);
    page->Destroy();  // and its table with it
    Wait(0.1);
    EXPECT_FALSE(TableMessages::GetTable());
}

TEST_F(Social, TheQuickChatsWidgetsAreFoundForAnotherChat) {
    Open("gamechat_view_v1");
    // Nothing is assigned to the component: once added to the node, it must have found the button,
    // label, item, scroll and content of all three tabs by itself.
    auto* root = Node::FindInScene("UGUI/Root/gamechat_view_v1/ChatRoot_tr")->Add<ChatRoot>();
    // The phrases come last on purpose. The view opens on them, and it takes a tap on another tab
    // to hide them, which the check before each tap needs.
    for (auto* tab : {&root->mAnimoji, &root->mEmoji, &root->mPhrases}) {
        ASSERT_TRUE(tab->button && tab->label && tab->item && tab->scroll && tab->content);
        EXPECT_FALSE(tab->scroll->IsActive());
        Click("ChatRoot_tr/" + tab->button->GetNode()->GetName());
        EXPECT_TRUE(tab->scroll->IsActive() && tab->content->GetChildCount() > 0);
    }
}

TEST_F(Social, TheBackKeyClosesWhatIsOnTop) {
    for (const char* view :
         {"friends_view", "privat_friends_view", "mail_view", "globalChat_view", "chat_warm_view", "gamechat_view_v1",
          "gamechat_view", "buyemoji_view", "buyemoji_view_v1", "mailDetail_view"}) {
        Open(view);
        EXPECT_TRUE(IsShown(view)) << view;
        // A box is laid over each view in turn. The first back key may take only the box, the
        // second then takes the view, and neither may bring up a new box.
        UIManager::Instance()->OpenMessageBox("All collected", "500 gold", {});
        Wait(1);
        AndroidBackInvoke::DoBack();
        Wait(1);
        EXPECT_FALSE(IsOpen("comPopWindow_view"));
        EXPECT_TRUE(IsShown(view)) << view;
        AndroidBackInvoke::DoBack();
        Wait(1);
        EXPECT_FALSE(IsShown(view)) << view;
        EXPECT_FALSE(IsOpen("comPopWindow_view")) << "asks whether to quit";
    }
}

TEST_F(Social, WithoutATableNothingIsSaid) {
    { QuietTable gone; }
    // The table was destroyed at its closing brace and is no longer registered, so Say finds
    // nobody and returns false. Further down the view must still close after a tap, though nothing
    // was sent.
    EXPECT_FALSE(TableMessages::Say(CMD_C2S_GAME_CHAT, gin::game::RoomChat()));
    Open("gamechat_view_v1");
    Click("gamechat_view_v1/ChatRoot_tr/phrasesScroll_tr/view/phrasesScrollcontent_tr/1");
    Wait(1);
    EXPECT_FALSE(IsShown("gamechat_view_v1"));
}

/// A flood leaves the table to be seen, and what can't be read is not shown.
TEST_F(Social, NobodyTalksTheTableDown) {
    PoolInit::Instance();
    Open("mail_view");  // any ground will do
    Node* layer = Node::CreateRect("layer", Node::FindInScene("UGUI/Root/mail_view"));
    // The first callback puts every bubble at the origin, since only their number and size count
    // here. Seat 0 and seat 1 get different sides.
    PopShowModel pop([](int, const std::string&) { return std::optional(Vec3(0)); },
                     {PopShowModel::eRight, PopShowModel::eLeft}, layer, {});
    gin::game::RoomChat chat;
    chat.set_id("9");
    // None of these numbers is a phrase that can be shown, and no words were typed with them, so
    // there must be no empty bubble either.
    for (int phrase : {0, -1, 9999}) {
        chat.set_enummessage(phrase);
        pop.ShowPop(chat, 0);
    }
    EXPECT_EQ(layer->GetChildCount(), 0);
    chat.set_messagecontext("Hurry up!");
    for (int i = 0; i < 500; ++i) pop.ShowPop(chat, 0);
    // The limit is three bubbles for each seat, not for the table: after 500 lines from seat 0
    // there are three, and one line from seat 1 makes it 3 + 1 = 4.
    EXPECT_EQ(layer->GetChildCount(), 3);
    pop.ShowPop(chat, 1);
    EXPECT_EQ(layer->GetChildCount(), 4) << "others are heard";
    Wait(4);
    EXPECT_EQ(layer->GetChildCount(), 0);
    // Once its bubbles have gone, the seat that flooded the table is heard again, so the count
    // must go down as bubbles vanish.
    pop.ShowPop(chat, 0);
    EXPECT_EQ(layer->GetChildCount(), 1);
    Wait(4);
    std::vector<Vec2> sizes;  // a few words take little room, also in a bubble that was large before
    for (const char* words : {"Hi", "That was the luckiest hand that I have seen in all my life at this table", "Hi"}) {
        chat.set_messagecontext(words);
        pop.ShowPop(chat, 0);
        ASSERT_EQ(layer->GetChildCount(), 1);
        sizes.push_back(layer->GetChild(0)->GetSize());
        Wait(4);
    }
    EXPECT_LT(sizes[0].x, 100);
    EXPECT_GT(sizes[1].x, 200);
    EXPECT_EQ(sizes[0], sizes[2]);
}

class SocialHeard : public Social {
protected:
    // Sound is asked for because the test below checks whether an AudioSource is really playing.
    SocialHeard() : Social({.sound = true}) {}
};

TEST_F(SocialHeard, APhraseIsSpokenByAManOrAWoman) {
    const auto& phrases = XLuaMgr::Instance()->phrase_chat;
    for (int row : phrases.GetKeys()) {
        // The part after the prefix names the clip: a value of "PHRASE_CHAT_3" would give
        // "say_phrase3", with "_man" or "_woman" behind it. A value shorter than the 12 characters
        // of the prefix makes substr throw, and the test fails.
        const std::string clip = "say_phrase" + phrases.GetStr(row, "value").substr(std::strlen("PHRASE_CHAT_"));
        EXPECT_THAT(AudioMgr::GetAudio(phrases.GetInt(row, "male")), testing::EndsWith(clip + "_man"));
        EXPECT_THAT(AudioMgr::GetAudio(phrases.GetInt(row, "female")), testing::EndsWith(clip + "_woman"));
    }
    PoolInit::Instance();
    Open("mail_view");  // any ground will do
    PopShowModel pop([](int, const std::string&) { return std::optional(Vec3(0)); }, {PopShowModel::eLeft},
                     Node::FindInScene("UGUI/Root/mail_view"), [](int, const std::string&) { return 1; });
    auto* effects = AudioMgr::Instance()->GetNode()->Find<AudioSource>("global_effectsound");
    // Typed words with number 0 must stay silent, and phrase 5 without words must be heard.
    for (auto [phrase, typed] : {std::pair(0, "Hi"), {5, ""}}) {
        gin::game::RoomChat chat;
        chat.set_enummessage(phrase);
        chat.set_messagecontext(typed);
        // Stopped before each line, so that a clip still running from earlier is not taken for the
        // voice of this one.
        effects->Stop();
        pop.ShowPop(chat, 0);
        EXPECT_EQ(effects->IsPlaying(), phrase != 0);
    }
}

// --- The lobby's chat

TEST_F(Social, TheLobbysChatHasItsRules) {
    // The opening of the chat is passed in as a callback, and OpenChat holds it back: the first
    // call brings up only the rules, and the chat opens once the player has agreed.
    auto open = [] { RoomHooks::Get().people.OpenChat([] { UIManager::Instance()->OpenView("globalChat_view"); }); };
    open();
    Wait(1);
    EXPECT_FALSE(IsOpen("globalChat_view"));
    Click("chat_warm_view/content_tr/Gree_tr");
    Wait(1);
    ASSERT_TRUE(IsShown("globalChat_view"));

    EXPECT_EQ(TextAt("globalChat_view/viewport_tr/inputCom_tr/hint_txt"), "Opens at level 3");
    // Counts and empties at once: Asked takes the messages out of the record, so each call tells
    // how many lines went out since the last one.
    auto sent = [this] { return Asked<gin::role::C2SChat>(CMD_C2S_ROLE_CHAT).size(); };
    Type("hello");
    EXPECT_EQ(sent(), 0u) << "a beginner";
    // Enough experience for the level that the hint names. The same word that was held back above
    // now goes out.
    Lobby().GetPlayer().set_exp(5000);
    Click("globalChat_view/viewport_tr/curColorArea_tr");
    Type("hello");
    EXPECT_EQ(sent(), 1u);
    EXPECT_FALSE(IsShown("globalChat_view/viewport_tr/selectArea_tr")) << "the colours would lie over it";
    Type("again");
    EXPECT_EQ(sent(), 0u) << "too soon";
    Wait(5);
    // One coin short of what a blue line costs: with 9,999 nothing leaves, with 10,000 the same
    // text does. Type("") adds no words, so it is what the field still holds that is sent.
    Lobby().GetPlayer().set_gold(9'999);
    People::Get().mColorSetting = eChatColor::eBlue;
    player.Do("key enter");
    Type("");
    EXPECT_EQ(sent(), 0u) << "too poor for blue";
    Lobby().GetPlayer().set_gold(10'000);
    Type("");
    EXPECT_EQ(sent(), 1u);
}

TEST_F(Social, WordsAreKeptUntilAllHaveHeardThem) {
    Lobby().GetPlayer().set_exp(5000);
    UIManager::Instance()->OpenView("globalChat_view");
    Wait(1);
    // Looked up again on each call, because the view is closed and opened anew further down, and a
    // kept pointer could then lead to a field that is gone.
    auto field = [] {
        return Node::FindInScene("UGUI/Root/globalChat_view")->Find<TextField>("viewport_tr/inputCom_tr");
    };
    // Plays the server repeating a line to everybody. The role is the player's own, which is how
    // the client learns that its words have arrived.
    auto say = [this](const std::string& text) {
        gin::role::S2CChat line;
        line.set_role_id("100001"), line.set_name("Asha"), line.set_messagecontext(text);
        Say(CMD_S2C_ROLE_CHAT, line);
        Frame();
    };
    Type("hello");
    EXPECT_EQ(field()->GetText(), "");
    say("hello");
    Wait(6);
    EXPECT_EQ(field()->GetText(), "") << "it was heard";

    // Sending empties the field at first. When no echo follows, the words are back within six
    // seconds so that nothing is lost, and an echo that comes after that takes them out again.
    Type("refused");
    Wait(6);
    EXPECT_EQ(field()->GetText(), "refused");
    say("refused");
    EXPECT_EQ(field()->GetText(), "") << "only late";

    // Each syllable is a consonant and a vowel sign. Of 50, the first 40 are sent, which makes 80
    // code points, and the other 10 stay in the field. The cut must never part a vowel sign from
    // its consonant.
    std::string syllables, rest;  // each is one letter, and two characters
    for (int i = 0; i < 50; ++i) (i < 40 ? syllables : rest) += "कि";
    // The result is thrown away on purpose: this takes the earlier lines out of the record, so
    // that Next below gets the long one.
    Asked<gin::role::C2SChat>(CMD_C2S_ROLE_CHAT);
    field()->SetText(syllables + rest);
    Click("globalChat_view/viewport_tr/send_btn");
    EXPECT_EQ(Next<gin::role::C2SChat>(CMD_C2S_ROLE_CHAT).messagecontext(), syllables);
    EXPECT_EQ(field()->GetText(), rest);
    say(syllables);

    // Words not yet sent must outlive the view: CloseAll takes it away, and the one opened
    // afterwards shows the draft again.
    field()->SetText("half a sen");
    Wait(1);
    UIManager::Instance()->CloseAll(false);  // as after a lost link
    UIManager::Instance()->OpenView("globalChat_view");
    Wait(1);
    EXPECT_EQ(field()->GetText(), "half a sen");
}

/// Only where a setting names the word; the server decides who may.
TEST_F(Social, AnAdministratorAsksInTheChat) {
    Lobby().GetPlayer().set_exp(5000);
    Open("globalChat_view");
    Type("/more coins 500");
    EXPECT_EQ(Asked<gin::role::C2SChat>(CMD_C2S_ROLE_CHAT).size(), 1u) << "like any other line";
    engine->GetStore().SetText("adminWord", "/more");
    // One has an unknown kind, the other something that is no whole number. Neither may become a
    // request to the server.
    for (const char* wrong : {"/more coin 500", "/more coins 5x"}) {
        Type(wrong);
        EXPECT_TRUE(Asked<gin::role::AddRoleInfo>(CMD_C2S_ROLE_CLINE_ADD_SOME).empty());
        Click("globalChat_view/viewport_tr/inputCom_tr");
        // The mistyped command stays in the field, and Type would add to it. Both are 14
        // characters long, so 20 backspaces from the end are enough to clear them.
        player.Do("key end");
        for (int i = 0; i < 20; ++i) player.Do("key backspace");
    }
    // Capitals make no difference to the command word. ChatTime is sent as addtype 4, and 24 goes
    // along as the number.
    Type("/MORE ChatTime 24");
    const auto ask = Next<gin::role::AddRoleInfo>(CMD_C2S_ROLE_CLINE_ADD_SOME);
    EXPECT_TRUE(ask.addtype() == 4 && ask.number() == 24);
    EXPECT_TRUE(Asked<gin::role::C2SChat>(CMD_C2S_ROLE_CHAT).empty());
    Say(CMD_S2C_RET_ROLE_CLINE_ADD_SOME, gin::common::EmptyMessage());
    EXPECT_EQ(Node::FindInScene("UGUI/Root/globalChat_view")->Find<TextField>("viewport_tr/inputCom_tr")->GetText(),
              "");
}

/// Names and words from outside, in every place that shows them: they stay as long as their place, on their line, and
/// are no markup.
TEST_F(Social, StrangersCanNotSpoilTheScreen) {
    LogLines log;
    // Four kinds of trouble: markup with an endless word, direction marks with thousands of line
    // breaks, bytes that are no UTF-8, and the separators that mails are split by together with
    // format placeholders.
    const std::string kBad[] = {"<size=900><color=#ff0000>" + std::string(10'000, 'W'),
                                "\u202E\u202Eevil\u2066" + std::string(10'000, '\n'), std::string(10'000, '\xff'),
                                std::string(500, '#') + "#*##{0}{1}%s"};
    for (auto& bad : kBad) {
        // Just the first 12 bytes name the round in a failure message, as the whole text would
        // bury it.
        SCOPED_TRACE(bad.substr(0, 12));
        QuietTable table;
        gin::role::RetFriendRanking ranking;
        gin::role::TopTwentyFiveRsp top;
        for (int i = 0; i < 3; ++i) {
            auto& info = *ranking.add_data() = MakeFriend(std::to_string(i), std::numeric_limits<int64_t>::max());
            info.mutable_headinfo()->set_name(bad);
            info.mutable_headinfo()->set_icon(-7);
            info.mutable_headinfo()->set_avator(bad);
            info.set_exp(-1);
            info.set_blessstate(gin::role::EachBless);
            auto& row = *top.add_data();
            row.set_role(bad);
            *row.mutable_headinfo() = info.headinfo();
        }
        gin::role::PushAddFriendQuery ask;
        ask.set_role(fmt::format("77{}", &bad - kBad));  // who was refused is silent
        *ask.mutable_headinfo() = ranking.data(0).headinfo();
        gin::role::SetCollectMail mails;
        // The bad text goes into each place that a mail has for words: title and body of a letter,
        // the sender of a gift, and the whole annex without any structure.
        for (auto& text : {"4#*1##0#*" + bad + "##" + bad, "1#*" + bad + "#*1", bad}) {
            auto& mail = *mails.add_data();
            mail.set_id(mails.data_size());
            mail.mutable_annexs()->set_fomattext(text);
            mail.mutable_annexs()->set_times(std::numeric_limits<int64_t>::max());
        }
        Open("friends_view");
        Say(CMD_S2C_ROLE_RET_FRIEND_RANKING, ranking);
        Say(CMD_S2C_ROLE_RET_TOP_TWENTY_FIVE, top);
        for (int i = 0; i < 500; ++i) Say(CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
        Wait(1);
        // Five hundred requests from the same role share one box and do not pile up.
        EXPECT_EQ(Node::FindInScene("UGUI/Root/top_view/friendAddTips")->GetChildCount(), 1);
        EXPECT_EQ(player.Do("click btnNo"), "ok");
        Wait(1);
        Click("friends_view/ViewNode_tr/normalTab/btnFriendsNor_tr");
        Wait(0.2);
        Node* friends = Node::FindInScene("UGUI/Root/friends_view/ViewNode_tr/friendsNode_tr");
        // The size is in bytes. A name of 10,000 characters has to be cut to at most 60 of them
        // before it reaches the label.
        EXPECT_LE(friends->Find<RecyclingList>("list_tr")->GetRow(0)->Find<Text>("name_txt")->GetText().size(), 60u);
        Click("friends_view/ViewNode_tr/btnClose_tr");
        Wait(1);
        Say(CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
        Open("mail_view");
        EXPECT_EQ(player.Do("click details_btn"), "ok");
        Wait(1);
        UIManager::Instance()->CloseAll(false);
        // The mails live in the shared People object and not in the view, so closing the view does
        // not remove them. Without this the next round would start with the old ones.
        People::Get().collectCoinsList.clear();
    }
    // Checked once after all rounds: a text that is merely survived, but with an error in the log,
    // fails too.
    EXPECT_EQ(log.Errors(), "");
}

TEST_F(Social, StrangersLinesStayLines) {
    Open("globalChat_view");
    gin::role::S2CChat line;
    line.set_role_id("9");
    line.set_messagetype(1);
    line.set_name("\u202E<size=400>" + std::string(10'000, 'x'));
    line.set_messagecontext("<size=400>" + std::string(10'000, 'y'));
    for (int i = 0; i < 500; ++i) Say(CMD_S2C_ROLE_CHAT, line);
    Wait(0.1);
    Node* content = Node::FindInScene("UGUI/Root/globalChat_view/viewport_tr/lobbyChatZone_tr/view/content");
    ASSERT_EQ(content->GetChildCount(), 50);
    Node* row = content->GetChild(49);
    // Three things happen to the name: the direction mark is dropped, the markup stays as plain
    // characters, and the long word that does not fit gives way to dots.
    EXPECT_EQ(row->Find<Text>("name_txt")->GetText(), "<size=400>...");
    // Between the two bounds the words may break into several lines, but 10,000 characters do not
    // get a row of their full height.
    EXPECT_LT(row->GetSize().y, 600);
    EXPECT_GT(row->GetSize().y, 40);
}

// --- Friends

TEST_F(Social, AThousandFriendsAndTheirGifts) {
    Open("friends_view");
    Click("friends_view/ViewNode_tr/normalTab/btnFriendsNor_tr");
    gin::role::RetFriendRanking ranking;
    for (int i = 0; i < 1000; ++i) *ranking.add_data() = MakeFriend(std::to_string(i));
    ranking.mutable_data(0)->set_blessstate(gin::role::EachBless);
    ranking.mutable_data(1)->set_blessstate(gin::role::ReceiveBless);
    *ranking.add_data() = MakeFriend("100001");  // the player
    Say(CMD_S2C_ROLE_RET_FRIEND_RANKING, ranking);
    Wait(0.1);
    EXPECT_EQ(People::Get().friendsList.size(), 1000u) << "nobody is their own friend";
    auto* list = Node::FindInScene("UGUI/Root/friends_view/ViewNode_tr/friendsNode_tr")->Find<RecyclingList>("list_tr");
    // One row more than there are friends: the player has a place in the ranking too, though not
    // in friendsList.
    ASSERT_EQ(list->GetCount(), 1001);
    player.Do("press 640 200");
    player.Do("drag 640 600 0.2");
    player.Do("release");
    Wait(0.5);
    // GetRow gives nothing for an entry that has been scrolled out of sight, so a row must be
    // asked for again after scrolling.
    EXPECT_FALSE(list->GetRow(0));
    EXPECT_LE(list->GetNode()->Find("view/content")->GetChildCount(), 12) << "rows are used again";
    list->Get<ScrollView>()->SetPlace({1, 1});
    Wait(0.1);
    // The server named the player last, so the first row belongs to friend 0, whose gift is ready
    // to be opened.
    Node* first = list->GetRow(0);
    ASSERT_TRUE(first && first->Find("btnSendedGold")->IsActive());
    // The second gift on the page is that of friend 1, who has given one but has not got one back.
    // It stays shut, and a tip tells why.
    EXPECT_EQ(player.Do("click gift#2"), "ok");
    Wait(0.1);
    EXPECT_EQ(player.Do("wait text \"Send a gift back, then you can open this one.\" 1"), "ok");
    // Friend 1 is set back by hand, which leaves friend 0 with the only gift. The red point is
    // then lit, so that its going out below proves something.
    People::Get().GetFriendItemData("1")->set_blessstate(gin::role::DefaultBless);
    People::Get().SetBlessRedPoint(true);
    first->Find("btnSendedGold")->Get<EventListener>()->onClick(*std::make_unique<PointerEvent>(), first);
    EXPECT_EQ(Next<gin::role::CollectBlessGiftReq>(CMD_C2S_ROLE_COLLECT_BLESS_GIFT).frole(), "0");
    // The error travels beside the message and not in it: 28 becomes the text SERVER_ERROR_28.
    Say(CMD_S2C_ROLE_COLLECT_BLESS_GIFT, gin::common::EmptyMessage(), 28);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SERVER_ERROR_28")));
    gin::role::CollectBlessGiftRes got;
    // In this answer 0 is the good result, unlike the success flags elsewhere, which are true when
    // all went well.
    got.set_success(0);
    Say(CMD_S2C_ROLE_COLLECT_BLESS_GIFT, got);
    EXPECT_FALSE(People::Get().blessRedPoint()) << "it was the last one";

    // The last friend leaves the player alone.
    ranking.mutable_data()->DeleteSubrange(1, 999);
    // Of the 1,001 entries 999 were taken out from index 1 on, which leaves friend 0 and the
    // player, hence two rows.
    Say(CMD_S2C_ROLE_RET_FRIEND_RANKING, ranking);
    EXPECT_EQ(list->GetCount(), 2);
    gin::role::RetDelFriend gone;
    *gone.mutable_info() = MakeFriend("0");
    Say(CMD_S2C_ROLE_DEL_FRIEND, gone);
    // The player's own row goes together with the last friend. A ranking of one would otherwise
    // hide the note that the page is empty.
    EXPECT_EQ(list->GetCount(), 0);
    EXPECT_TRUE(IsShown("friends_view/ViewNode_tr/friendsNode_tr/empty_tr"));
}

TEST_F(Social, AFirstFriendArrivesOnTheOpenPage) {
    Open("friends_view");
    Click("friends_view/ViewNode_tr/normalTab/btnFriendsNor_tr");
    auto* list = Node::FindInScene("UGUI/Root/friends_view/ViewNode_tr/friendsNode_tr")->Find<RecyclingList>("list_tr");
    // Reports one friend to the open page and returns the names in the order of the rows, so that
    // a single comparison covers both who is there and where.
    auto meet = [&](const char* role, int gold, bool isAway) {
        gin::role::RetFriendForAmInfo news;
        *news.mutable_info() = MakeFriend(role, gold);
        // The flag reads the other way round here: true puts the friend down as away.
        news.mutable_info()->set_isonline(isAway);
        Say(CMD_S2C_ROLE_RET_FRIEND_FOR_AM_INFO, news);
        Frame();
        std::string rows;
        for (int i = 0; i < list->GetCount(); ++i) rows += list->GetRow(i)->Find<Text>("name_txt")->GetText() + ";";
        return rows;
    };
    const struct {
        int gold;  ///< the player has 20,000
        bool isAway;
        std::string rows;
    } cases[] = {
        {19'999, false, "Asha;Friend 7;"}, {20'000, false, "Friend 7;Asha;"}, {90'000, true, "Asha;Friend 7;"}};
    for (auto& c : cases) {
        // An empty ranking sets the page back, so each case begins without friends.
        Say(CMD_S2C_ROLE_RET_FRIEND_RANKING, gin::role::RetFriendRanking());
        EXPECT_TRUE(IsShown("friends_view/ViewNode_tr/friendsNode_tr/empty_tr"));
        // The same news comes twice, and the second time must not add a second row for the same
        // friend.
        for (int told = 0; told < 2; ++told) EXPECT_EQ(meet("7", c.gold, c.isAway), c.rows) << c.gold;
        EXPECT_FALSE(IsShown("friends_view/ViewNode_tr/friendsNode_tr/empty_tr"));
        // The first friend is placed above or below the player by gold and presence, the next one
        // goes to the end even with a million.
        EXPECT_EQ(meet("8", 1'000'000, false), c.rows + "Friend 8;");
    }
    gin::role::RetFriendOnLine back;
    back.set_role("7");
    back.set_success(true);
    // After the last case the rows are Asha, Friend 7 and Friend 8, so row 1 is the friend who was
    // away and now comes back.
    EXPECT_FALSE(list->GetRow(1)->Find("onlinePoint")->IsActive());
    Say(CMD_S2C_ROLE_RET_FRIEND_ONLINE, back);
    Frame();
    EXPECT_TRUE(list->GetRow(1)->Find("onlinePoint")->IsActive());
}

TEST_F(Social, ARequestIsAnsweredOnce) {
    gin::role::PushAddFriendQuery ask;
    ask.set_role("77");
    ask.mutable_headinfo()->set_name("Meera");
    Say(CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    Wait(1);
    EXPECT_EQ(player.Do("click btnYes"), "ok");
    // Tapped while the box is still closing. The first answer stands, and no refusal may follow it
    // to the server.
    player.Do("click btnNo");
    EXPECT_EQ(Next<gin::common::FriendRequest>(CMD_C2S_ROLE_GET_AGREE_ADD_FRIEND).fid(), "77");
    EXPECT_TRUE(Asked<gin::common::FriendRequest>(CMD_C2S_ROLE_GET_DEL_QUERY_FRIEND).empty());
    Wait(1);
    // A search that finds nothing answers with "no: ", so this shows that the button has gone and
    // not merely that it is covered.
    EXPECT_NE(player.Do("tree btnYes").find("no: "), std::string::npos);
}

TEST_F(Social, WhoWasRefusedOrBlockedAsksNoMore) {
    // Sends a request from the role and tells whether the player got to see it, after a second for
    // the box to slide in.
    auto ask = [this](const char* role) {
        gin::role::PushAddFriendQuery query;
        query.set_role(role);
        Say(CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, query);
        Wait(1);
        return IsShown("top_view/friendAddTips/addFriendPopNode");
    };
    // Said before its sender is blocked, so that the last check can tell whether old lines are
    // removed as well.
    gin::role::S2CChat insult;
    insult.set_role_id("78");
    insult.set_messagecontext("Ha!");
    Say(CMD_S2C_ROLE_CHAT, insult);
    EXPECT_TRUE(ask("77"));
    EXPECT_EQ(player.Do("click btnNo"), "ok");
    Wait(1);
    EXPECT_FALSE(ask("77"));
    EXPECT_TRUE(ask("78"));
    EXPECT_EQ(player.Do("click btnBlock"), "ok");
    EXPECT_EQ(Next<gin::role::AddBlackList>(CMD_C2S_ROLE_BLACKLIST_ADD).role(), "78");
    Wait(1);
    EXPECT_FALSE(ask("78"));
    EXPECT_TRUE(People::Get().lobbyChatBackupsDatas.empty()) << "nor is heard what was said before";
}

TEST_F(Social, WideLettersLeaveRoomForOthers) {
    gin::role::S2CChat wide;
    wide.set_role_id("78");
    // Each of these is a single character but drawn very wide, so a limit on the number of
    // characters alone does not keep the line small.
    for (int i = 0; i < 80; ++i) wide.set_messagecontext(wide.messagecontext() + "\uFDFD");
    Say(CMD_S2C_ROLE_CHAT, wide);
    UIManager::Instance()->OpenView("globalChat_view", {false});
    Wait(1);
    Node* lines = Node::FindInScene("UGUI/Root/globalChat_view/viewport_tr/lobbyChatZone_tr/view/content");
    ASSERT_EQ(lines->GetChildCount(), 1);
    // Bounded on both sides: the line has to be shown, and it may not take up the list.
    EXPECT_GT(lines->GetSize().y, 50);
    EXPECT_LT(lines->GetSize().y, 200);
}

TEST_F(Social, ARequestEndsWithTheLogIn) {
    gin::role::PushAddFriendQuery ask;
    ask.set_role("77");
    Say(CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    Wait(1);
    EXPECT_TRUE(IsShown("top_view/friendAddTips/addFriendPopNode"));
    LoginMgr::Instance()->Logout();
    Wait(0.1);
    EXPECT_FALSE(IsShown("top_view/friendAddTips/addFriendPopNode")) << "the next player must not answer it";
}

/// Whoever is free and not here already; the button for all also asks those who play elsewhere.
TEST_F(Social, AHostInvites) {
    QuietTable table;
    Visit::Get().SetSeat(std::make_shared<gin::role::MatchRsp>(MakeMatch(2, "100001")), false);
    GameChoice::Get().mCurChooseGameType = PlayMethodType::Play_13;
    for (const char* role : {"free", "here", "away", "busy"}) {
        // Away is set through isonline, and busy gets a room number of 1, as true is turned into a
        // number. The friend "here" differs only in having a name at the table.
        auto info = std::make_shared<gin::role::FriendList>(MakeFriend(role));
        info->set_isonline(info->role() == "away");
        info->set_roomnum(info->role() == "busy");
        People::Get().friendsList.push_back(info);
    }
    const std::string view = "privat_friends_view/ViewNode_tr/";
    // Joins the roles of all invitations sent since the last call, and checks on the way that each
    // is for this table.
    auto invited = [this] {
        std::string all;
        for (auto& invite : Asked<gin::role::PrivateGameInvite>(CMD_C2S_ROLE_PRIVATE_GAME_INVTIE)) {
            EXPECT_EQ(invite.game_id(), 0xABC);
            for (auto& role : invite.friend_role_id()) all += role + " ";
        }
        return all;
    };
    Open("privat_friends_view");
    EXPECT_EQ(Next<gin::role::PrivateGamePlayerReq>(CMD_C2S_ROLE_PRIVATE_GAME_PLAYER).game_id(), 0xABC);
    Click(view + "tabs_tr/btnFriends_tr");
    Wait(0.1);
    const auto* list = Node::FindInScene("UGUI/Root/" + view + "MyFriendsNode_tr")->Find<RecyclingList>("list_tr");
    for (int i = 0; i < 4; ++i) EXPECT_EQ(list->GetRow(i)->Find("btnInvite")->IsActive(), i == 0) << i;
    gin::role::RetFriendOnLine back;
    back.set_success(true);
    // Both are reported as back. That frees "busy", whose button appears in row 3, but not "here",
    // who still has a seat at this very table.
    for (const char* role : {"here", "busy"}) {
        back.set_role(role);
        Say(CMD_S2C_ROLE_RET_FRIEND_ONLINE, back);
    }
    Wait(0.1);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(list->GetRow(i)->Find("btnInvite")->IsActive(), i == 0 || i == 3) << i;
    EXPECT_EQ(player.Do("click btnInvite"), "ok");
    EXPECT_EQ(invited(), "free ");
    EXPECT_FALSE(list->GetRow(0)->Find("btnInvite")->IsActive());
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("FRIEND_6")));
    Click(view + "btnAddAllFriend_tr");
    // Everybody but the one who is away is asked, including "free", who was invited on his own
    // just before.
    EXPECT_EQ(invited(), "free here busy ");
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("FRIEND_16")));
    Wait(1);
    EXPECT_FALSE(IsOpen("privat_friends_view"));
    Open("privat_friends_view");
    Click(view + "tabs_tr/btnFriends_tr");
    Wait(60);
    // Finds the list afresh, because the view was closed and opened again since the pointer above
    // was taken.
    const auto mayInvite = [&] {
        const auto* friends = Node::FindInScene("UGUI/Root/" + view + "MyFriendsNode_tr");
        return friends->Find<RecyclingList>("list_tr")->GetRow(0)->Find("btnInvite")->IsActive();
    };
    // The button returns between 9 and 11 seconds after the tap. The second round shows that the
    // pause begins anew with each invitation.
    for (int twice = 0; twice < 2; ++twice) {
        EXPECT_EQ(player.Do("click btnInvite"), "ok");
        Wait(9);
        EXPECT_FALSE(mayInvite()) << "it still lies before him";
        Wait(2);
        EXPECT_TRUE(mayInvite());
    }
    // The same news arrives twice. With a seat left the view stays open, and once the table is
    // full it closes by itself.
    for (bool isFull : {false, true}) {
        table.isFull = isFull;
        Tell(eMsg::eFreshPlayer);  // somebody has sat down
        Wait(1);
        EXPECT_EQ(IsOpen("privat_friends_view"), !isFull);
    }
    Open("privat_friends_view");
    Wait(1);
    EXPECT_FALSE(IsOpen("privat_friends_view")) << "there is no seat to invite to";
}

// --- Mail

TEST_F(Social, MailsAreCollectedOneByOneAndAllAtOnce) {
    gin::role::SetCollectMail mails;
    for (int id : {1, 2, 3}) {
        auto& mail = *mails.add_data();
        mail.set_id(id);
        // The mark "#*" parts kind, reward and details, and "##" parts the values within them. So
        // "4#*500##0#*Hello##You" is kind 4 with 500 gold, the title Hello and the text You.
        mail.mutable_annexs()->set_fomattext(id == 3 ? "1#*500##0#*a stranger" : "4#*500##0#*Hello##You");
    }
    Say(CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
    // The same three ids a second time must not double the list: it still has two rows below, not
    // four.
    Say(CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
    Open("mail_view");
    const std::string count =
        "mail_view/collectAllNode/btnCollectAll_tr/btnCollectAllRedPoint_tr/btnCollectAllRedPoint_txt";
    const auto* list = Node::FindInScene("UGUI/Root/mail_view/contentBg")->Find<RecyclingList>("list_tr");
    EXPECT_EQ(list->GetCount(), 2) << "a gift from nobody's friend is hidden";
    EXPECT_EQ(TextAt(count), "2");
    gin::role::RetAgreAddFriend met;
    *met.mutable_info() = MakeFriend("a stranger");
    Say(CMD_S2C_ROLE_RET_AGREE_ADD_FRIEND, met);
    // The hidden gift was kept all along and counts as soon as its sender is a friend. When the
    // friendship ends, the count falls back to 2.
    EXPECT_EQ(TextAt(count), "3") << "a friend's can be taken";
    gin::role::RetDelFriend left;
    *left.mutable_info() = met.info();
    Say(CMD_S2C_ROLE_DEL_FRIEND, left);
    EXPECT_EQ(TextAt(count), "2");
    EXPECT_EQ(list->GetCount(), 2);
    EXPECT_EQ(list->GetRow(0)->Find<Text>("noGainedNode/noGainedTitle_txt")->GetText(), "Hello");
    player.Do("click btn_rewards");  // the newest
    EXPECT_EQ(Next<gin::role::GetColloeRewad>(CMD_C2S_ROLE_GET_DOLLOE_REWAD).mailid(), 2);
    gin::role::RetColloeRewad got;
    got.set_success(true);
    Answer(CMD_S2C_ROLE_RET_DOLLOE_REWAD, got);
    Wait(6);  // nothing was answered on the link itself, and so the screen was covered
    EXPECT_EQ(list->GetCount(), 1);
    EXPECT_EQ(TextAt(count), "1");
    Click("mail_view/collectAllNode/btnCollectAll_tr");
    // Two ways to be refused: an error beside the message gives the server's reason, and a plain
    // answer without success gives a general one. In both cases the mail stays, so the count is
    // still 1.
    for (auto [error, words] : {std::pair(28, "SERVER_ERROR_28"), {0, "EMAIL_FAILED"}}) {
        Say(CMD_S2C_ROLE_RET_CLICK_COREWARD, gin::role::RetClickCoreward(), static_cast<uint16_t>(error));
        EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr(words))) << words;
    }
    EXPECT_EQ(TextAt(count), "1");
    gin::role::RetClickCoreward all;
    all.set_success(true);
    all.set_chipreward(500);
    Say(CMD_S2C_ROLE_RET_CLICK_COREWARD, all);
    Wait(2);
    EXPECT_TRUE(People::Get().collectCoinsList.empty());
    EXPECT_TRUE(IsShown("mail_view/contentBg/empty_tr"));
    EXPECT_TRUE(IsOpen("comPopWindow_view"));
}

TEST_F(Social, EachKindOfMailSaysWhatItIsFor) {
    // In the first case the details are place 3, the cup's name, a prize of 26250, 12 rounds and 9
    // won, so 12 - 9 = 3 are lost. An annex with too few details, or a kind that is not known,
    // keeps a title but gets no text, so that no half sentence is shown.
    const struct {
        const char *annex, *title, *content;
    } cases[] = {
        {"5#*26250##0#*3##0##Evening cup##26250##12##9", "Tournament prize",
         "Evening cup: 9 rounds won, 3 lost. Your prize: 26,250. Place: 3."},
        {"5#*500##0#*3##0", "Tournament prize", ""},
        {"8#*500##0#*Lions - Tigers#*2:1#*0", "Match reward", "Lions - Tigers: 2:1. Well played!"},
        {"8#*500##0#*Lions - Tigers#*2:1#*1", "Match reward", "Lions - Tigers: 2:1. You won!"},
        {"12#*5##1#*0##4", "Tournament: extra prize", "You came in at number 4."},
        {"13#*5##1#*0##6", "Winners' club: extra reward", "Your bets brought you to place 6."},
        {"3#*5000##0#*1##Meera##5000##20", "Your friend is here",
         "Meera has joined you: 5,000 gold and 20 season points are yours."},
        {"3#*2000##0#*0##Meera##2000##0", "Welcome to the table",
         "Meera invited you. Here's 2,000 gold to start with."},
        {"6#*3000##0#*2##3000", "Good to see you again", "Here's 3,000 gold for your next rounds."},
        {"6#*3000##0#*5##3000", "Good to see you again", ""},
        {"11#*90##1#*77", "A gift of gems", "From somebody, with best wishes."},
        {"14#*0", "A message for you", ""},
    };
    Open("mail_view");
    const auto* list = Node::FindInScene("UGUI/Root/mail_view/contentBg")->Find<RecyclingList>("list_tr");
    for (auto& c : cases) {
        gin::role::SetCollectMail mails;
        // The ids rise from 1 to 12 with the cases, and since the newest mail is on top, row 0 is
        // the one just sent.
        mails.add_data()->set_id(&c - cases + 1);
        mails.mutable_data(0)->mutable_annexs()->set_fomattext(c.annex);
        Say(CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
        Frame();
        Node* newest = list->GetRow(0)->Find("noGainedNode");
        EXPECT_EQ(newest->Find<Text>("noGainedTitle_txt")->GetText(), c.title) << c.annex;
        EXPECT_EQ(newest->Find<Text>("noGainedContent_txt")->GetText(), c.content) << c.annex;
    }
}

TEST_F(Social, AMailCollectedWhileTheBoxClosesIsGone) {
    gin::role::SetCollectMail mails;
    for (int id : {1, 2}) {
        auto& mail = *mails.add_data();
        mail.set_id(id);
        mail.mutable_annexs()->set_fomattext("4#*500##0#*Hello##You");
    }
    Say(CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
    Open("mail_view");
    player.Do("click btn_rewards");
    AndroidBackInvoke::DoBack();
    Wait(0.1);
    ASSERT_FALSE(IsShown("mail_view"));
    EXPECT_EQ(Next<gin::role::GetColloeRewad>(CMD_C2S_ROLE_GET_DOLLOE_REWAD).mailid(), 2);
    // One answer comes when nobody waits for it any more, the next is a refusal: the right mail goes, and only it.
    Wait(11);
    mail_view::Collect(1);
    // Nothing set in the answer says which mail it belongs to. It has to be matched to the request
    // that went out first, so mail 2 goes and mail 1 stays, and only then is the request for mail
    // 1 taken from the record.
    gin::role::RetColloeRewad got;
    got.set_success(true);
    Answer(CMD_S2C_ROLE_RET_DOLLOE_REWAD, got);
    ASSERT_EQ(People::Get().collectCoinsList.size(), 1u);
    EXPECT_EQ(People::Get().collectCoinsList[0]->id(), 1);
    EXPECT_EQ(Next<gin::role::GetColloeRewad>(CMD_C2S_ROLE_GET_DOLLOE_REWAD).mailid(), 1);
    // Old tips are cleared first, so that the one found below must come from this refusal.
    TipsMessage::ClearTips();
    Answer(CMD_S2C_ROLE_RET_DOLLOE_REWAD, gin::role::RetColloeRewad(), 20);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SERVER_ERROR_20"))) << "the server's reason";
    EXPECT_EQ(People::Get().collectCoinsList.size(), 1u);
    Open("mail_view");
    EXPECT_EQ(Node::FindInScene("UGUI/Root/mail_view/contentBg")->Find<RecyclingList>("list_tr")->GetCount(), 1);
}

// --- Looks

class SocialLook : public PageLook<Social> {
protected:
    void Shot(std::string_view name) { PageLook::Shot(name, 1); }
};

TEST_P(SocialLook, EveryViewInEveryShape) {
    LogLines log;
    auto* ui = UIManager::Instance();
    gin::role::PushAddFriendQuery ask;
    ask.set_role("77");
    ask.mutable_headinfo()->set_name("Meera Raghunathan");
    ask.mutable_headinfo()->set_icon(4);

    Open("gamechat_view_v1");
    Shot("phrases");
    Click("gamechat_view_v1/ChatRoot_tr/Emoji_img");
    Shot("emoji");
    Click("gamechat_view_v1/ChatRoot_tr/Animoji_img");
    Shot("animoji");
    Click("gamechat_view_v1/ChatRoot_tr/animojiScroll_tr/view/animojiScrollContent_tr/1");
    Shot("cost");
    ui->CloseAll(false);
    ui->OpenView("lobby_view_v2");
    game_emoji::Instance()->DisplayEmoji();
    Shot("faces");
    game_emoji::HideEmoji();
    // The argument is the number of the face on sale.
    ui->OpenView("buyemoji_view", {3});
    Shot("sale");
    ui->CloseAll(false);
    ui->OpenView("lobby_view_v2");
    {
        // The view takes its lines from this table, so it is closed inside the block, before the
        // table is destroyed. One line runs from right to left.
        const TalkativeTable table{{"Meera", "Good luck, everyone!"}, {"Bilal", "What a hand!"}, {"Meera", "شکریہ!"}};
        Open("gamechat_view");
        Shot("talk");
        ui->CloseView("gamechat_view");
    }

    ui->OpenView("chat_warm_view");
    Shot("rules");
    ui->CloseView("chat_warm_view");
    // The remainders mix the rows: two names in different scripts, a long line in two writing
    // directions for every third row, and message types 0 to 3.
    for (int i = 0; i < 9; ++i) {
        gin::role::S2CChat line;
        line.set_role_id("9");
        line.set_name(i % 2 ? "Bilal" : "चित्रा");
        line.set_messagecontext(i % 3 ? "Good luck, everyone!"
                                      : "آج کون کھیلے گا؟ Two seats are free at our table, come and join us.");
        line.set_messagetype(i % 4);
        line.set_seasonsmalllev(i * 2);
        Say(CMD_S2C_ROLE_CHAT, line);
    }
    Open("globalChat_view");
    Shot("chat");
    Click("globalChat_view/viewport_tr/curColorArea_tr");
    Shot("colors");
    ui->CloseView("globalChat_view");

    Open("friends_view");
    gin::role::RetFriendRanking ranking;
    gin::role::TopTwentyFiveRsp top;
    for (int i = 0; i < 12; ++i) {
        // Entry 0 is the player. The gold falls from 20 million to 9 million, so the rows are
        // already in order.
        auto& info = *ranking.add_data() = MakeFriend(i ? std::to_string(i) : "100001", 1'000'000 * (20 - i));
        info.mutable_headinfo()->set_icon(i);
        // Entries 2, 5, 8 and 11 are away, and the gift states below run through five values, so
        // one picture holds many kinds of row.
        info.set_isonline(i % 3 == 2);
        info.set_exp(500 * i);
        info.set_blessstate(static_cast<gin::role::BlessState>(i % 5));
        auto& row = *top.add_data();
        row.set_role(info.role());
        *row.mutable_headinfo() = info.headinfo();
        row.set_gold(info.gold());
    }
    Say(CMD_S2C_ROLE_RET_FRIEND_RANKING, ranking);
    Say(CMD_S2C_ROLE_RET_TOP_TWENTY_FIVE, top);
    Shot("top25");
    gin::role::RetTopToday today;
    *today.mutable_data() = top.data();
    today.set_times(30'000);
    Say(CMD_S2C_ROLE_RET_TOP_TODAY, today);
    Click("friends_view/ViewNode_tr/normalTab/btnBestofDayNor_tr");
    Shot("today");
    Click("friends_view/ViewNode_tr/normalTab/btnFriendsNor_tr");
    Shot("friends");
    Say(CMD_S2C_ROLE_RET_RSP_FRIEND_REQUEST_STATUS, ask);
    Shot("request");
    // The request lies over the page until it is answered, so it has to go before the next tab can
    // be tapped and shown.
    EXPECT_EQ(player.Do("click btnNo"), "ok");
    Wait(1);
    Click("friends_view/ViewNode_tr/normalTab/btnBlackListNor_tr");
    Shot("ignored");
    ui->CloseView("friends_view");
    Open("privat_friends_view");
    Click("privat_friends_view/ViewNode_tr/tabs_tr/btnFriends_tr");
    Shot("invite");
    ui->CloseView("privat_friends_view");

    Open("mail_view");
    Shot("no_mail");
    ui->CloseView("mail_view");
    gin::role::SetCollectMail mails;
    // Four kinds of mail. The last has two rewards in one part, 20 of type 1 and 30 of type 8, and
    // an empty part before its final word.
    const char* kTexts[] = {"4#*500##0#*Welcome##A little something for your first table.", "1#*2000##0#*3",
                            "2#*500##0#*7", "7#*20##1##30##8#*#*Autumn"};
    for (int i = 0; i < 4; ++i) {
        auto& mail = *mails.add_data();
        mail.set_id(i + 1);
        mail.mutable_annexs()->set_fomattext(kTexts[i]);
        // A fixed time, so that the picture does not change with the day on which it is taken.
        mail.mutable_annexs()->set_times(1'760'000'000);
    }
    Say(CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
    Open("mail_view");
    Shot("mail");
    EXPECT_EQ(player.Do("click details_btn"), "ok");
    Shot("letter");
    EXPECT_EQ(log.Errors(), "");
}
/// Each shape and language once; all together when somebody wants to look at them.
INSTANTIATE_TEST_SUITE_P(Shapes, SocialLook, testing::ValuesIn(kPhoneShapes));

}  // namespace
}  // namespace cr
