// The friends' page and the profile together, with the stand-in's lobby.
#include "lobby/people.h"
#include "boot/login_mgr.h"
#include "contracts/role_social.pb.h"
#include "core/localization.h"
#include "core/xlua_mgr.h"
#include "engine/widgets.h"
#include "lobby/at_screen.h"
#include "lobby/role_info.h"
#include "lobby/server_rig.h"
#include "lobby/view_inputs.h"
#include "rooms.h"

namespace cr {
namespace {

// The order of the bases matters: AtScreen is built from *engine, so ServerRig has to be complete
// before it. The constructor logs in as a guest, and each test begins in the lobby with a filled
// friends' list.
class AmongPeople : public ServerRig, public AtScreen {
protected:
    AmongPeople() : AtScreen(*engine) {
        HeartCycle::sLookEvery = 3600;  // the test's clock may run faster than answers come
        RegistRooms();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage("eng");
        LoginMgr::Instance()->Login(eGuist, eProcessMove);
        // EXPECT, because a constructor cannot be left by an ASSERT: a login that fails is
        // reported here, and the test still runs on.
        EXPECT_TRUE(Until([] { return GameLobby::Exists() && !People::Get().friendsList.empty(); }));
        Wait(1);
    }
    /// Whom the server knows as blocked.
    std::string GetKept() {
        const std::string role = RoleInfo::Instance()->mSelfId();
        std::string kept;
        // kept is filled inside the host's Do and read after it. The account must exist, for the
        // result of Find is dereferenced at once. With nobody blocked the text is empty.
        all.GetHost().Do([&] { kept = all.GetPlayers().Find(role)->annexs().blacklist(); });
        return kept;
    }
    // A view that is not in the scene is left alone, so open can call this before the page was
    // ever shown.
    static void Close(const std::string& view) {
        if (Node* n = Node::FindInScene("UGUI/Root/" + view)) UIManager::Instance()->CloseView(view, n->Get<UIBase>());
    }
    static RecyclingList* ListAt(const std::string& path) {
        return Node::FindInScene("UGUI/Root/" + path)->GetInChildren<RecyclingList>(true);
    }
    // Each label adds its text and a semicolon, as in "2;Bilal;". A null row gives "(none);" per
    // label instead, so that a comparison fails with something readable.
    static std::string Read(Node* row, std::initializer_list<const char*> labels) {
        std::string all;
        for (const char* label : labels) all += (row ? row->Find<Text>(label)->GetText() : "(none)") + ";";
        return all;
    }
};

TEST_F(AmongPeople, WhoIsBlockedIsListedUntilHeIsLetGo) {
    const std::string best = "friends_view/ViewNode_tr/top25Node_tr",
                      blocked = "friends_view/ViewNode_tr/blackListNode_tr";
    auto open = [&] {
        Close("friends_view");
        UIManager::Instance()->OpenView("friends_view");
        ASSERT_TRUE(Until([&] { return ListAt(best)->GetCount() > 0; }));
        Wait(1);
    };
    auto read = [](const std::string& list, int row) {
        return Read(ListAt(list)->GetRow(row), {"name_txt", "coin_txt", "lv_txt"});
    };
    /// Returns when the server has been asked.
    auto block = [&](int row) {
        // The new name makes the path of the tap unique: "chosen0/head_img" can only mean this
        // row. The number keeps the second call from hitting the row that the first one renamed.
        ListAt(best)->GetRow(row)->SetName("chosen" + std::to_string(row));
        Click(fmt::format("chosen{}/head_img", row));
        EXPECT_TRUE(Until([] { return IsShown("roleinfo_view_v2/ViewNode_tr"); }));
        Wait(.5);
        Click("btnAddBlackList_tr");
        Wait(.5);
        Click("comPopWindow_view/ViewNode_tr/btnSure_tr");
        return RoleDisplayInfo::GetSelected().roleId;
    };
    auto isBlocked = [](const std::string& role) { return People::Get().IsContainInBlackList(role); };
    open();
    // Taken before anybody is blocked. The same people must later show the same name, coins and
    // level in the other list, in the order in which they were blocked.
    const std::string rows[] = {read(best, 0), read(best, 1)};
    const std::string first = block(0);
    ASSERT_TRUE(Until([&] { return isBlocked(first); }));
    EXPECT_FALSE(IsShown("roleinfo_view_v2/ViewNode_tr/informationNode_tr/btnAddBlackList_tr"));
    Close("roleinfo_view_v2");
    Wait(1);

    // An answer counts although the page that asked is gone.
    all.GetServer().Spoil(eMsgId::CMD_S2C_ROLE_BLACKLIST_RESULT, {standin::Fault::eDelay, 1, 1});
    // The server's own list is awaited first, so that the clock moves on only once the request has
    // been carried out. Then the delayed answer can fall due, and the client's list has to follow.
    // With isNowBlocked false, both waits are for the role to be gone.
    auto answerLate = [&](const std::string& role, bool isNowBlocked) {
        EXPECT_TRUE(Until([&] { return (GetKept().find(role) != std::string::npos) == isNowBlocked; }));
        all.GetHost().Advance(1.1);
        return Until([&] { return isBlocked(role) == isNowBlocked; });
    };
    const std::string second = block(1);
    Close("roleinfo_view_v2");
    EXPECT_TRUE(answerLate(second, true));
    Wait(1);

    // The first pass reads the page that has been open since before both were blocked; the second
    // reads one opened afresh at the end of the first. The text tells in a failure which pass it
    // was.
    for (const char* known : {"from the page's other lists", "from the server"}) {
        Click("btnBlackListNor_tr");
        ASSERT_TRUE(Until([&] { return ListAt(blocked)->GetCount() == 2; })) << known;
        Frame();
        for (int i : {0, 1}) EXPECT_EQ(read(blocked, i), rows[i]) << known;
        open();
    }
    Click("btnBlackListNor_tr");
    Frame();
    // Two rows have a btnRemove now, so the wanted one gets a name for the path. Further down one
    // row is left, and the bare button is enough.
    ListAt(blocked)->GetRow(0)->SetName("forgiven");
    Click("forgiven/btnRemove");
    ASSERT_TRUE(Until([&] { return ListAt(blocked)->GetCount() == 1; }));
    Wait(1);  // a finger that is still there means the first one
    EXPECT_FALSE(isBlocked(first));
    EXPECT_EQ(read(blocked, 0), rows[1]);

    all.GetServer().Spoil(eMsgId::CMD_S2C_ROLE_BLACKLIST_RESULT, {standin::Fault::eDelay, 1, 1});
    Click("btnRemove");
    Close("friends_view");
    EXPECT_TRUE(answerLate(second, false));
    open();
    Click("btnBlackListNor_tr");
    EXPECT_TRUE(IsShown(blocked + "/empty_tr"));
    EXPECT_EQ(GetKept(), "");
}

TEST_F(AmongPeople, TheSeasonRanksThoseWhoHavePoints) {
    const std::string page = "roleinfo_view_v2/ViewNode_tr/seasonNode_tr", role = RoleInfo::Instance()->mSelfId();
    const std::string name = GameLobby::Instance()->GetPlayer().headinfo().name();
    // Without points the player is not ranked: 8 rows and "--". With 600 there are 9 rows, and the
    // own place is 8. With 3000 the player comes second, so the second row shows the own name
    // where Bilal stood; Asha stays first in all three.
    const struct {
        int points, count;
        std::string place, second;
    } cases[] = {{0, 8, "--", "2;Bilal;"}, {600, 9, "8", "2;Bilal;"}, {3000, 9, "2", "2;" + name + ";"}};
    for (auto& c : cases) {
        all.GetHost().Do([&] {
            // This is a copy: the new score counts only once Save has put the account back.
            auto account = *all.GetPlayers().Find(role);
            account.mutable_annexs()->mutable_seanson()->set_score(c.points);
            all.GetPlayers().Save(account);
        });
        RoleDisplayInfo::GetSelected() = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
        UIManager::Instance()->OpenView("roleinfo_view_v2");
        Wait(1);
        Click("tabSeason_tr");
        ASSERT_TRUE(Until([&] { return ListAt(page)->GetCount() > 0; }));
        Frame();
        EXPECT_EQ(ListAt(page)->GetCount(), c.count);
        EXPECT_EQ(TextAt(page + "/myRank_txt"), "Your place: " + c.place);
        EXPECT_EQ(Read(ListAt(page)->GetRow(0), {"rankIndexLabel", "nameLabel", "stars"}), "1;Asha;x1;");
        EXPECT_EQ(Read(ListAt(page)->GetRow(1), {"rankIndexLabel", "nameLabel"}), c.second);
        // Closed before the next case, else the wait for a filled list could be met by the rows of
        // this one.
        Close("roleinfo_view_v2");
    }
}

}  // namespace
}  // namespace cr
