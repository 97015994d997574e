/*
 * Plays the settings page as a player would, with clicks and typed keys, while the test speaks for
 * the server. The fixture registers the views and opens the page, so a test starts with it on
 * screen. Checks look at what is shown, what is stored and what was sent. The page reads its state
 * when it is shown, so tests that change state from outside close and reopen it. Requests are
 * taken off the record as they are read, so a later count covers new ones alone.
 */
#include <gmock/gmock.h>

#include "boot/login_mgr.h"
#include "contracts/role_social.pb.h"
#include "core/system_setting.h"
#include "engine/store.h"
#include "lobby/entry_rig.h"
#include "profile/profile.h"

namespace cr {
namespace {

using enum eMsgId;
using gin::common::EmptyMessage;
using gin::common::RetBoolMsg;
using testing::UnorderedElementsAre;

class SettingsTest : public EntryRig {
protected:
    static constexpr const char *kSwitches = "setting_view/settingNode_tr/setDetailNode_1/",
                                *kAccount = "setting_view/settingNode_tr/connectNode/",
                                *kFriends = "setting_view/notificationNode_tr/";

    SettingsTest() {
        RegistProfile();
        Open();
    }
    static void Open() { UIManager::Instance()->OpenView("setting_view"); }
    static void Close() { UIManager::Instance()->CloseView("setting_view"); }
    // Also fails the test when both icons or neither are shown, so a half-drawn switch can't pass
    // for off.
    static bool IsOn(const std::string& row) {
        EXPECT_NE(IsShown(kSwitches + row + "/openIcon"), IsShown(kSwitches + row + "/closeIcon"));
        return IsShown(kSwitches + row + "/openIcon");
    }
    static void SayBool(eMsgId id, bool success) {
        RetBoolMsg answer;
        answer.set_success(success);
        Say(id, answer);
    }
    // The waits give the box time to open before the click and to go away after it.
    void Press(const char* button) {
        Wait(0.5);
        Click(std::string("comPopWindow_view/ViewNode_tr/") + button);
        Wait(0.5);
    }
    // Joins the roles of the requests not yet read. An empty result may mean no request or a
    // request with nobody in it, so a test that must tell them apart reads the message itself.
    std::vector<std::string> Saved() {
        std::vector<std::string> roles;
        for (auto& wish : Asked<gin::role::GetNeedPushFriens>(CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS))
            roles.insert(roles.end(), wish.frole().begin(), wish.frole().end());
        return roles;
    }
    static void SayFriends(std::initializer_list<const char*> names) {
        gin::role::RetFriendList friends;
        for (const char* name : names) {
            // Role and name are the same word, so a search by name and a saved list of roles can
            // be checked against the same strings. The entry just added is the last one, hence
            // rbegin.
            friends.add_data()->set_role(name);
            friends.mutable_data()->rbegin()->mutable_headinfo()->set_name(name);
        }
        Say(CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
    }
    static void SayChosen(std::initializer_list<const char*> roles) {
        gin::role::RetFirebaseFriend chosen;
        for (const char* role : roles) chosen.add_frole(role);
        Say(CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST, chosen);
    }
};

TEST_F(SettingsTest, SwitchesWorkAtOnceAndStay) {
    // One row for each switch kept on the device. The getter is checked beside the stored number,
    // because a switch could be saved under its key and still not reach the code that asks for it.
    struct Case {
        const char *row, *key;
        bool (SystemSetting::*get)() const;  ///< what sounds, tables and invitations go by
        bool asks;
    };
    for (const Case& c :
         {Case{"SoundsNode_tr", "sound", &SystemSetting::Sound, false},
          Case{"VibrationNode_tr", "vibration", &SystemSetting::Vibration, false},
          Case{"MusicNode_tr", "music", &SystemSetting::Music, false},
          Case{"FriendsRequestsNode_tr", "friendsRequest", &SystemSetting::FriendsRequest, true},
          Case{"ChallengeRequestsNode_tr", "challengeRequest", &SystemSetting::ChallengeRequest, true}}) {
        SCOPED_TRACE(c.key);
        auto& store = engine->GetStore();
        EXPECT_TRUE(IsOn(c.row));
        // Switches that ask are first turned down: the box is closed and the icon must still be
        // on.
        if (c.asks) {
            Click(kSwitches + std::string(c.row));
            Press("btnClose_tr");
            EXPECT_TRUE(IsOn(c.row)) << "not confirmed";
        }
        Click(kSwitches + std::string(c.row));
        if (c.asks) Press("btnSure_tr");
        EXPECT_FALSE(IsOn(c.row));
        // The fallback is the opposite of what is expected, here 1 against 0 and below 0 against
        // 1, so a key that was not written fails the check.
        EXPECT_EQ(store.GetInt(c.key, 1), 0);
        EXPECT_FALSE((SystemSetting::Instance()->*c.get)());
        // Reopening makes the page draw the switch from the saved setting, not from icons left
        // over from the click.
        Close();
        Open();
        Wait(1);
        EXPECT_FALSE(IsOn(c.row));
        Click(kSwitches + std::string(c.row));
        if (c.asks) Press("btnSure_tr");
        EXPECT_TRUE(IsOn(c.row));
        EXPECT_EQ(store.GetInt(c.key, 0), 1);
        EXPECT_TRUE((SystemSetting::Instance()->*c.get)());
    }
}

TEST_F(SettingsTest, SmoothEdges) {
    const std::string row = "setting_view/settingNode_tr/setDetailNode_0/anti_tr/";
    // The page was opened by the fixture before this call and doesn't hear of it, so it has to be
    // shown again to mark the right choice.
    SystemSetting::Instance()->SetAnti(false);
    Close();
    Open();
    Click(row + "antiClose");
    EXPECT_FALSE(IsOpen("comPopWindow_view")) << "they are off";
    Click(row + "antiOpen");
    EXPECT_EQ(TextAt("comPopWindow_view/ViewNode_tr/contentNode/content_txt"), Localization::GetStr("TIPS_SETTING_1"));
    Press("btnSure_tr");
    EXPECT_TRUE(SystemSetting::Instance()->Anti());
    EXPECT_TRUE(IsShown(row + "antiOpen/choose"));
    EXPECT_FALSE(IsShown(row + "antiClose/choose"));
}

/// The server keeps this switch: it turns with the answers that were asked for.
TEST_F(SettingsTest, NotificationsFollowTheServer) {
    const std::string row = "NotificationsNode_tr";
    // The answer says whether the request succeeded, not which way the switch now stands.
    auto answer = [](bool success) { SayBool(CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET, success); };
    auto asked = [&] { return Asked<EmptyMessage>(CMD_C2S_ROLE_RECEIVE_FORWARD_NEWS).size(); };
    EXPECT_FALSE(IsOn(row));
    Click(kSwitches + row);
    EXPECT_EQ(asked(), 1u);
    EXPECT_FALSE(IsOn(row)) << "no answer yet";
    answer(true);
    EXPECT_TRUE(IsOn(row));
    EXPECT_TRUE(Lobby().IsNotification);
    // No click stands behind this answer, so it must not turn the switch back.
    answer(true);
    EXPECT_TRUE(IsOn(row)) << "the same answer again";
    Click(kSwitches + row);
    answer(false);
    EXPECT_TRUE(IsOn(row));
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SETTINGS_NOT_SAVED")));
    // Two requests are under way before the first answer. The answers turn the switch from on to
    // off and back to on.
    Click(kSwitches + row);
    Click(kSwitches + row);
    answer(true);
    answer(true);
    EXPECT_TRUE(IsOn(row)) << "there and back";
    // The page stops listening when it closes, so this answer reaches the lobby alone and the
    // reopened page reads it there.
    Click(kSwitches + row);
    Close();
    answer(true);
    Open();
    EXPECT_FALSE(IsOn(row)) << "turned while the page was closed";
    // An answer to a request made before the logout arrives after it, and the login page must stay
    // open.
    Click(kSwitches + row);
    LoginMgr::Instance()->Logout();
    answer(true);
    EXPECT_TRUE(IsOpen("login_view"));
}

TEST_F(SettingsTest, TheLanguageChangesAtOnce) {
    const std::string title = "setting_view/ground_tr/title_tr/title_txt",
                      languages = "setting_view/settingNode_tr/setDetailNode_0/language_tr/";
    // eng comes last, so its mark must be gone for the six languages before it and back at the
    // end.
    for (const char* language : {"hin", "ban", "mar", "guj", "urd", "chn", "eng"}) {
        const std::string before = TextAt(title);
        Click(languages + language);
        EXPECT_EQ(TextAt(title), Localization::GetStr("SETTINGS_1"));
        EXPECT_EQ(engine->GetStore().GetText("LANGUAGE"), language);
        // The loading text is stored in the chosen language too, which is the work of
        // KeepPlayersLanguage.
        EXPECT_EQ(engine->GetStore().GetText("TIPS_LOADING_9"), Localization::GetStr("TIPS_LOADING_9"));
        EXPECT_TRUE(IsShown(languages + language + "/choose"));
        EXPECT_EQ(IsShown(languages + "eng/choose"), language == std::string("eng"));
    }
}

TEST_F(SettingsTest, WhatAnAccountOffers) {
    LoginServer server;
    struct Case {
        std::unique_ptr<PreLoginBase> account;
        const char* words;
        bool connectFacebook, connectGoogle, logOut;
    };
    // After the words come the buttons for connecting Facebook, connecting Google and logging out.
    // Apple and Google accounts get the same offer.
    Case cases[] = {{std::make_unique<GuistPreLogin>(), "SETTINGS_2", true, true, false},
                    {std::make_unique<GooglePreLogin>(), "SETTINGS_3", true, false, false},
                    {std::make_unique<ApplePreLogin>(), "SETTINGS_3", true, false, false},
                    {std::make_unique<FaceBookPreLogin>(), "SETTINGS_3", false, false, true}};
    for (Case& c : cases) {
        GameLogin login(std::move(c.account), server);
        // login dies at the end of this turn, so the pointer to it is cleared below before that.
        // The page draws the account when shown, hence the reopening.
        LoginMgr::Instance()->mCurrentLogin = &login;
        Close();
        Open();
        EXPECT_EQ(TextAt(std::string(kAccount) + "connectRewardTips_txt"), Localization::GetStr(c.words));
        EXPECT_EQ(IsShown(std::string(kAccount) + "btnFacebookConnect_tr"), c.connectFacebook);
        EXPECT_EQ(IsShown(std::string(kAccount) + "btnGoogleConnect_tr"), c.connectGoogle);
        EXPECT_EQ(IsShown(std::string(kAccount) + "btnFacebookLogout_tr"), c.logOut);
        LoginMgr::Instance()->mCurrentLogin = nullptr;
    }
}

TEST_F(SettingsTest, AFriendsCode) {
    const std::string tabs = "setting_view/normalTabs_tr/", page = "setting_view/inviteCodeNode_tr/";
    Click(tabs + "tabInviteCode_tr");
    // Nothing has been typed yet, so the press brings the tip about an empty code.
    Click(page + "confirm_tr");
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SETTINGS_INVITE_CODE_4")));
    Click(page + "inputCode_tr");
    EXPECT_EQ(player.Do("type 100007"), "ok");
    Click(page + "confirm_tr");
    EXPECT_EQ(Next<gin::role::InvitationCodeReward>(CMD_C2S_ROLE_INVITATION_CODE_REWARD).code(), "100007");
    gin::role::InvitationCodeRewardRet answer;
    answer.set_success(3);
    Close();
    Say(CMD_S2C_ROLE_INVITATION_CODE_RETURN, answer);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SETTINGS_INVITE_CODE_8"))) << "also when the view has gone";

    // Whether the page still holds the invite code's tab or starts afresh, it must come up on the
    // settings tab.
    Lobby().isDeliver = true;
    Open();
    EXPECT_FALSE(IsShown(tabs + "tabInviteCode_tr"));
    EXPECT_TRUE(IsShown("setting_view/selectTabs_tr/tabSetting_tr"));
}

TEST_F(SettingsTest, FriendsToHearOf) {
    const std::string all = std::string(kFriends) + "searchNode/chooseAll_tr",
                      rows = std::string(kFriends) + "bar_dark/list_tr/Viewport/searchContent_tr",
                      count = std::string(kFriends) + "searchNode/selectAllLabel_txt";
    // The fixture's opening of the page has already sent this request through mFriends->Ask().
    EXPECT_EQ(Asked<EmptyMessage>(CMD_C2S_ROLE_GET_FRIEND_LIST).size(), 1u) << "nobody is known yet";
    Click("setting_view/normalTabs_tr/tabNotification_tr");
    Click(std::string(kFriends) + "btnCreate_tr");
    EXPECT_TRUE(Asked<gin::role::GetNeedPushFriens>(CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS).empty())
        << "it would wipe a choice that isn't known yet";
    // The choice arrives before the friends it speaks of, so there is nobody to count yet. Once
    // the friends are known, Meera counts and Stranger, who is not among them, doesn't.
    SayChosen({"Meera", "Stranger"});
    EXPECT_EQ(TextAt(count), "0 of 0 chosen");
    SayFriends({"Meera", "Asha", "Amir"});
    SayChosen({"Meera", "Stranger"});  // twice: no row is doubled
    Frame();
    EXPECT_EQ(TextAt(count), "1 of 3 chosen");
    // Rows may stay in the list unused, so just the active ones are read. The frame lets the list
    // redraw first.
    auto shown = [&] {
        std::string names;
        Frame();
        for (Node* row : Node::FindInScene("UGUI/Root/" + rows)->GetChildren())
            if (row->IsActive()) names += row->Find<Text>("nameLabel")->GetText() + " ";
        return names;
    };
    auto search = [&](const std::string& text) {
        Click(std::string(kFriends) + "searchNode/searchInput_tr");
        // Ten backspaces are enough for the longest text typed here, which has nine characters.
        for (int i = 0; i < 10; ++i) player.Do("key backspace");
        if (!text.empty()) player.Do("type " + text);
        player.Do("key enter");
    };
    auto save = [&] { Click(std::string(kFriends) + "btnCreate_tr"); };

    // Case doesn't matter: "a" finds Asha and Amir by their capitals, and "AM" finds Amir alone.
    search("a");
    EXPECT_EQ(shown(), "Meera Asha Amir ");
    search("AM");
    EXPECT_EQ(shown(), "Amir ");
    search("((a+)+)+$");
    EXPECT_EQ(shown(), "") << "only words, no patterns";
    // The search hides each row at this point, yet Meera's choice must still be sent.
    save();
    EXPECT_THAT(Saved(), UnorderedElementsAre("Meera")) << "whether they are shown or not, and no strangers";
    save();
    EXPECT_THAT(Saved(), UnorderedElementsAre()) << "one at a time";
    // The answer ends the wait, so the next save may go out.
    SayBool(CMD_S2C_ROLE_RET_NEED_FORWARD_NEWS, true);
    search("");
    EXPECT_EQ(shown(), "Meera Asha Amir ");

    Click(all);
    EXPECT_TRUE(IsShown(all + "/selectAll"));
    save();
    EXPECT_THAT(Saved(), UnorderedElementsAre("Meera", "Asha", "Amir"));
    // The last save got no answer. After this wait the page must accept another one, or a lost
    // answer would block saving for good.
    Wait(11);  // no answer comes
    Click(all);
    EXPECT_EQ(TextAt(count), "0 of 3 chosen");
    save();
    // Reads the message itself, because Saved() would also be empty if nothing had been sent.
    EXPECT_EQ(Next<gin::role::GetNeedPushFriens>(CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS).frole_size(), 0);

    // A long list must not make a row for each friend: the count says 1000 while fewer than ten
    // nodes exist.
    gin::role::RetFriendList many;
    for (int i = 0; i < 1000; ++i) many.add_data()->set_role(std::to_string(i));
    Say(CMD_S2C_ROLE_RET_FRIEND_LIST, many);
    Frame();
    EXPECT_EQ(TextAt(count), "0 of 1000 chosen");
    EXPECT_LT(Node::FindInScene("UGUI/Root/" + rows)->GetChildCount(), 10) << "only what is seen is made";
}

}  // namespace
}  // namespace cr
