// How the lobby's pages close: by the back key, their cross and a tap beside them; once, and only what lies on top.
#include "boot/login_mgr.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_social.pb.h"
#include "core/android_back.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/top_view.h"
#include "core/xlua_mgr.h"
#include "engine/canvas.h"
#include "engine/input.h"
#include "lobby/at_screen.h"
#include "lobby/private_table_purchase.h"
#include "lobby/server_rig.h"
#include "lobby/view_inputs.h"
#include "profile/season.h"
#include "rewards/inner_dial.h"
#include "rooms.h"
#include "social/emoji_panel.h"

namespace cr {
namespace {

// Logs in once for each test and then opens pages straight through their views, so that each case
// starts from a lobby at rest.
class Closing : public ServerRig, public AtScreen {
protected:
    Closing() : AtScreen(*engine) {
        RegistRooms();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage("eng");
        EXPECT_EQ(all.Control("quiet"), "ok");
        // The login only begins here. The wait for the lobby and the pause after it must both be
        // over before a test opens its first page.
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        EXPECT_TRUE(Until([] { return IsShown("lobby_view_v2"); }));
        Settle();
        // The selected role becomes the player's own, so that a view which reads the selection
        // finds somebody, although it is opened here by its name alone.
        RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    }
    /// All has come to rest, and no answer is waited for.
    void Settle(double seconds = 1) {
        // The fixed wait comes first, so that a request sent by the last step has time to put up
        // the waiting view. Asked at once, that view might not be there yet, and the test would go
        // on too early.
        Wait(seconds);
        EXPECT_TRUE(Until([] { return !MsgHideView::IsShowing(); }));
    }
    // A wait of zero seconds asks about this very moment. "ok" means that the path is gone, and
    // whatever else is answered counts as seen.
    bool Sees(const std::string& path) { return player.Do("wait gone " + path + " 0") != "ok"; }
    static bool AsksToQuit() { return Node::FindInScene("messagebox_model(Clone)") != nullptr; }
    static Action View(const char* name) {
        // Keeps the pointer and not the text, so the name must live until the action is called.
        // Literals do, and so does the path of a page that is called on the spot.
        return [name] { UIManager::Instance()->OpenView(name); };
    }
};

TEST_F(Closing, EachPageGoesOnceByEachOfItsWays) {
    // The path is what must appear and vanish again, and the buttons are paths below it. A name
    // with a slash is no view that could be opened by name, hence such pages bring their own
    // action.
    struct Page {
        std::string path;
        std::vector<std::string> buttons;  ///< the cross, and the ground beside it
        Action open = {};                  ///< else a view of this name
    };
    const Action rank = [] {
        auto change = std::make_shared<gin::game::SeasonInfoUpdateData>();
        change->mutable_nowitem()->set_index(20);
        // The view is opened without arguments, so the change of rank has to lie in the manager
        // before that.
        SeasonManager::Instance()->mRankUpdateInfo = change;
        UIManager::Instance()->OpenView("rankUpdate_view");
    };
    const Action request = [] {
        gin::role::PushAddFriendQuery ask;
        ask.set_role("stranger");
        RoomHooks::Get().people.askFriend(UIManager::Instance()->GetTopView()->GetNode(), ask);
    };
    // Each row is opened once for the key and once more for each of its buttons. The setting_view
    // with one button is opened twice, the mailDetail_view with two three times, and the
    // rankUpdate_view with none only for the key.
    const Page pages[] = {
        {"setting_view", {"constNode/btnClose_tr"}},
        {"help_view", {"constNode/btnClose_tr"}},
        {"store_view", {"btnClose_tr"}},
        {"innerStore_view", {"btnClose_tr"}},
        {"gold2gem_view", {"ViewNode_tr/constNode/btnClose_tr", "mask_tr"}},
        {"mail_view", {"constNode/btnClose_tr"}},
        {"mailDetail_view", {"ViewNode_tr/icon_close_tr", "bgmask_tr"}},
        {"friends_view", {"ViewNode_tr/btnClose_tr", "mask_tr"}},
        {"privat_friends_view", {"ViewNode_tr/btnClose_tr", "mask_tr"}},
        {"globalChat_view", {"viewport_tr/close_tr", "mask_tr"}},
        {"chat_warm_view", {"backTouch_tr"}},
        {"gamechat_view_v1", {"backTouch_tr"}},
        {"buyemoji_view", {"Root_tr/btnClose_tr", "close_img"}},
        {"buyemoji_view_v1", {"Root_tr/btnClose_tr", "mask_tr"}},
        {"roleinfo_view_v2", {"ViewNode_tr/btnClose_tr", "maskBg_tr"}},
        {"rankUpdate_view", {}, rank},
        {"newseasontip_view", {"ViewNode_tr/btnClose_tr", "maskBg_tr"}},
        {"dailyPrix_view1", {"ViewNode_tr/titleNode/btnClose_tr", "maskBg_tr"}},
        {"winning_goals_view", {"btnClose_tr"}},
        {"winningBetTip_view", {"ViewNode_tr/btnClose_tr", "bgmask_tr"}},
        {"winningclub_view", {"ViewNode_tr/titleNode/btnClose_tr", "maskBg_tr"}},
        {"PlayInfo_view", {"ViewNode_tr/btnClose_tr", "maskBg_tr"}},
        {"roundDetail_view", {"ViewNode_tr/btnLeave_tr", "maskBg_tr"}},
        {"privateTablePurchase_view", {"btnClose_tr"}},
        {"lobby_notice_view", {"ViewNode_tr/bar_common_bg1/icon_close_tr"}},
        {"newGameTips_view", {"ViewNode_tr/grop/act1_close_tr", "mask_tr"}},
        {"comPopWindow_view", {"ViewNode_tr/btnClose_tr", "bgmask_tr"}},
        {"award_view", {"btnOk_tr", "maskUI_tr"}},
        {"allActive_view", {"ViewNode_tr/btnClose_tr", "maskBg_tr"}},
        {"sevenDayDaily_view", {"ViewNode_tr/constNode/btnClose_tr", "mask_tr"}},
        {"rewardsFromAds_view", {"mask_tr"}},
        {"share_view", {"ViewNode_tr/BtnClose_tr", "mask_tr"}},
        {"fbreward_view", {"ViewNode_tr/btnClose_tr", "mask_tr"}},
        {"broke_help_view", {"ViewNode_tr/btnClose_tr"}},
        {"feedback_view", {"ViewNode_tr/btnClose_tr"}},
        {"addFriendPopNode", {"transNode/bg_img/btnNo"}, request},
        {"game_emoji/root_tr", {"BtnUp_tr"}, [] { game_emoji::Instance()->DisplayEmoji(); }},
        {"innerDial_view/innerDial_view", {"mainNode/btnClose"}, [] { innerDial_view::Instance()->Open(); }},
        {"innerPrivatePurchase_view/innerPrivatePurchase_view",
         {"buygems_bluebar/constNode/btnClose_tr"},
         innerPrivatePurchase_view::Open},
    };
    for (const Page& page : pages) {
        std::vector<std::string> ways{"key"};
        ways.insert(ways.end(), page.buttons.begin(), page.buttons.end());
        for (const std::string& way : ways) {
            SCOPED_TRACE(page.path + " by " + way);
            (page.open ? page.open : View(page.path.c_str()))();
            // The page must be open and at rest first, since a page that still unfolds takes no
            // click.
            Settle(1);
            ASSERT_TRUE(Sees(page.path));
            // The click by name fails where something else covers the middle of the button, as
            // with a ground behind its page. Then a point at the edge of the screen is hit
            // instead, at the left for the one page named here and at the right for the others.
            if (way != "key" && player.Do("click " + page.path + "/" + way) != "ok")  // the page lies on its middle
                Click(page.path == "gamechat_view_v1" ? "4 360" : "1276 360");
            // No further key makes it begin anew, or reaches what lies below.
            for (int i = 0; i < 7 && Sees(page.path); ++i) {
                // The key is pressed again in each frame while the page is still seen, up to seven
                // times in 0.7 seconds. A button is clicked only once, before this loop, and here
                // merely gets the time to take effect.
                if (way == "key") AndroidBackInvoke::DoBack();
                Frame(.1);
            }
            ASSERT_FALSE(Sees(page.path));
            // One press too many that reached the lobby would have brought up the question whether
            // to quit.
            ASSERT_FALSE(AsksToQuit());
        }
    }
    // The counterpart to the checks above: with all pages closed, a single press must get through
    // to the lobby. A page that was hidden but still registered for the key would swallow it.
    AndroidBackInvoke::DoBack();
    EXPECT_TRUE(AsksToQuit()) << "nothing unseen keeps the key";
}

TEST_F(Closing, TheKeyClosesOnlyWhatLiesOnTop) {
    // Gives an action that clicks the path later, when the page below has settled. The pointer is
    // kept as it is, which suits the literals in the table.
    auto press = [this](const char* path) { return Action([this, path] { Click(path); }); };
    // The second name is what the action lays over the page, either a part of the same page or
    // another view.
    const struct {
        const char *page, *above;
        Action open;
    } cases[] = {
        {"dial_view", "rulesNode_tr", press("btnRules_tr")},
        {"globalChat_view", "selectArea_tr", press("curColorArea_tr")},
        {"roleinfo_view_v2", "levelTips_tr", press("informationNode_tr/lvStar_tr")},
        {"roleinfo_view_v2", "chooseHeadIcon_tr", press("informationNode_tr/headMask")},
        {"winningclub_view", "btntip_tr", press("btninfo_tr")},
        {"friends_view", "share_view", press("addMoreFriends_tr/btnAddFriend_tr")},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.above);
        View(c.page)();
        Settle(3.5);
        c.open();
        Settle();
        ASSERT_TRUE(Sees(c.above));
        // The first press may take only the upper thing, and the page must outlive it. The second
        // press then takes the page itself, which leaves the lobby clear for the next case.
        AndroidBackInvoke::DoBack();
        Settle(3);
        EXPECT_FALSE(Sees(c.above));
        ASSERT_TRUE(Sees(c.page));
        AndroidBackInvoke::DoBack();
        Settle(3);
        ASSERT_FALSE(Sees(c.page));
    }

    // Each has come later than the one before, and lies below it.
    const char* const stack[] = {"comPopWindow_view", "roleinfo_view_v2", "friends_view"};
    // All three are opened without a pause between them, and the loop below closes them in this
    // same order, from the one opened first to the one opened last.
    for (const char* view : stack) View(view)();
    for (const char* view : stack) {
        Settle();
        ASSERT_TRUE(Sees(view)) << view;
        AndroidBackInvoke::DoBack();
        Settle();
        ASSERT_FALSE(Sees(view)) << view;
    }
    // Three presses for three views, so none was left over for the lobby.
    EXPECT_FALSE(AsksToQuit());
}

TEST_F(Closing, ADoubleClickOpensAPageOrClosesIt) {
    // Press and release fall into the same frame. Then one frame of 0.01 s and five equal ones
    // pass, so that a gap of 0.05 means 0.06 s until the next click.
    auto click = [this](Vec2 at, double then) {
        engine->GetInput().PointerDown(at);
        engine->GetInput().PointerUp(at);
        Frame(.01);
        for (int i = 0; i < 5; ++i) Frame(then / 5);
    };
    // Gives the middle of the node's rectangle in screen coordinates. The node is used without a
    // check, so the path must name one that is in the scene at that moment.
    auto getPlace = [](const std::string& path) {
        const Node* n = Node::FindInScene("UGUI/Root/" + path);
        return WorldToScreen(n, n->ToWorld(Vec3(n->GetRect().Center(), 0)));
    };
    const std::string lobby = "lobby_view_v2/AlphaEvent_tr/";
    const std::pair<const char*, const char*> cases[] = {{"menuNode/btnSetting_tr", "setting_view"},
                                                         {"menuNode/btnFriends_tr", "friends_view"},
                                                         {"menuNode/btnMail_tr", "mail_view"},
                                                         {"menuNode/btnHelp_tr", "help_view"},
                                                         {"lobbyChat_tr", "chat_warm_view"},
                                                         {"buychip_tr", "store_view"},
                                                         {"HeadInfo/headMask/headImage_img", "roleinfo_view_v2"}};
    for (auto [button, page] : cases)
        for (double gap : {.05, .2, .3}) {
            SCOPED_TRACE(fmt::format("{} after {}", page, gap));
            // Taken before the first click, so that the second goes to the same spot whatever has
            // opened over the button by then.
            const Vec2 at = getPlace(lobby + button);
            click(at, gap);
            // The second click lies 3 to the side and 3 in height from the first, about 4.2 in
            // all, as a hand does not hit the same point twice. The page must be open afterwards,
            // neither closed by this click nor covered so that one key would not end it.
            click(at + Vec2(3, -3), 1);
            ASSERT_TRUE(Sees(page));
            AndroidBackInvoke::DoBack();
            Settle();
            ASSERT_FALSE(Sees(page));
        }

    // A page that still unfolds takes nothing, wherever it was hit: here the cross of the settings.
    View("setting_view")();
    Settle();
    // The place of the cross is read while the page is open and at rest. The clicks further down
    // use it when the page is still unfolding or already gone.
    const Vec2 cross = getPlace("setting_view/constNode/btnClose_tr");
    AndroidBackInvoke::DoBack();
    Settle();
    click(getPlace(lobby + "menuNode/btnSetting_tr"), .1);
    click(cross, 1);
    EXPECT_TRUE(Sees("setting_view"));
    AndroidBackInvoke::DoBack();
    Settle();

    // The settings' cross lies over a button of the lobby, which is seen beside a smaller page.
    struct {
        const char* page;
        // Clicks at the same spot after the one that closes the page.
        int taps;
        // Seconds that pass after each of these clicks, the closing one included.
        double gap;
        // Whether the further clicks count for what lies below. They do not at 0.3 s after the
        // close, nor twice at 0.1 s, but one at 0.45 s does.
        bool isMeant;
    } const others[] = {{"setting_view", 1, .3, false}, {"setting_view", 2, .1, false}, {"award_view", 1, .45, true}};
    for (auto& c : others) {
        SCOPED_TRACE(fmt::format("{}, {} more after {}", c.page, c.taps, c.gap));
        View(c.page)();
        Settle();
        const Ref<IMsg> page = AndroidBackInvoke::GetFront();
        click(cross, c.gap);
        // The first click has closed the page, so the front is now what lay under it. All that
        // follows is measured against this.
        const Ref<IMsg> below = AndroidBackInvoke::GetFront();
        ASSERT_FALSE(below == page);
        for (int i = 0; i < c.taps; ++i) click(cross, c.gap);
        // A click that got through has opened something, and the front is no longer the same. One
        // that was swallowed leaves it as it was.
        EXPECT_EQ(AndroidBackInvoke::GetFront() != below, c.isMeant);
        Settle();
        // Where the quick clicks were swallowed, a late one must still work. So in every case
        // something is open at the end, and the key below has a page to close.
        if (!c.isMeant) click(cross, 1);
        EXPECT_FALSE(AndroidBackInvoke::GetFront() == below) << "a click of its own counts";
        AndroidBackInvoke::DoBack();
        Settle();
    }
}

}  // namespace
}  // namespace cr
