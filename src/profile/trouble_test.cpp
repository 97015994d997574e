/*
 * Takes every screen of a table through the same disturbed conversations with the server: answers
 * that are refused, doubled, missing, late or unreadable, and a logout. A table row supplies the
 * preparation, the answers to feed in, the text expected afterwards and the buttons to press; the
 * fixture turns these into opening, answering, checking and closing. Answers go straight into
 * NetMgr's handler, and requests are counted by message id. After each trouble one view must be
 * open and show its words, its button must ask exactly once, and the player's gold must be what it
 * was.
 */
#include "boot/login_mgr.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_social.pb.h"
#include "engine/store.h"
#include "lobby/contests.h"
#include "lobby/entry_rig.h"
#include "lobby/view_inputs.h"
#include "profile/level_up.h"
#include "profile/match_data.h"
#include "profile/profile.h"
#include "profile/season.h"

namespace cr {
namespace {

using enum eMsgId;

// Holds a message already serialised, so that answers of different types fit into one vector and
// the message itself need not outlive the lambda that built it.
struct Told {
    eMsgId id;
    std::string body;
    Told(eMsgId id, const google::protobuf::Message& m) : id(id), body(m.SerializeAsString()) {}
};

/// One screen: what it is told, what it shows then, and a button that asks for something.
struct Screen {
    // Serves twice: as the name given to OpenView and as the node name by which Views() finds the
    // open copies.
    const char* view;
    std::function<void()> prepare;
    std::function<std::vector<Told>()> answers;
    const char *place, *words;  ///< "": it needs no answer to show itself
    // Pressed in order. The last one must send the request; those before it only lead there and
    // are skipped when they are not shown.
    std::vector<const char*> press;
    // Both stay None for a screen with an empty press list, because the test then never calls
    // Press().
    eMsgId asks = None, refusedBy = None;
};

// GoogleTest finds this by argument-dependent lookup and prints the view's name for a failed
// parameter instead of the raw bytes of the struct.
void PrintTo(const Screen& s, std::ostream* out) {
    *out << s.view;
}

// Starts from the own player's data and replaces the id alone, so "7" gives another role with
// otherwise equal data, while "" keeps the own one. The selection is changed through a reference
// and outlasts the call.
void ChoosePlayer(const char* role) {
    auto& player = RoleDisplayInfo::GetSelected();
    player = RoleDisplayInfo::Of(GameLobby::Instance()->GetPlayer());
    if (*role) player.roleId = role;
}

// The lambdas run at each Open() and Answer(), not when the table is built, so a trouble that
// reopens its view gets the prepared state afresh.
const Screen kScreens[] = {
    {"setting_view",
     [] {},
     [] {
         gin::role::RetFirebaseFriend chosen;
         return std::vector<Told>{{CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST, chosen}};
     },
     "notificationNode_tr/searchNode/selectAllLabel_txt",
     "0 of 0 chosen",
     {"setting_view/normalTabs_tr/tabNotification_tr", "setting_view/notificationNode_tr/btnCreate_tr"},
     CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS,
     CMD_S2C_ROLE_RET_NEED_FORWARD_NEWS},
    {"roleinfo_view_v2",
     [] { ChoosePlayer(""); },
     [] {
         gin::role::GetSeasonData data;
         data.set_role("100001");
         data.mutable_seanson()->set_seasonlev(7);
         data.mutable_seasonreward()->set_boxreward(1);
         return std::vector<Told>{{CMD_S2C_ROLE_GET_SEASON_DATA, data}};
     },
     "ViewNode_tr/informationNode_tr/grad_title_txt",
     "Elite, 3 stars",
     {"roleinfo_view_v2/ViewNode_tr/tabsNode/tabSeason_tr", "rewardsNode_tr/awardItem_0"},
     CMD_C2S_ROLE_GET_SEASON_BOX_REWARD,
     CMD_S2C_ROLE_GET_SEASON_BOX_REWARD},
    {"roleinfo_view_v2",
     [] { ChoosePlayer("7"); },
     [] {
         // The expected words of this row are two question marks, a slash and two more. The
         // backslash in the literal keeps the first three characters from being read as a
         // trigraph.
         gin::common::FriendRequestStatus status;
         status.set_success(1);
         return std::vector<Told>{{CMD_S2C_ROLE_RET_FRIEND_STATUS, status}};
     },
     "ViewNode_tr/informationNode_tr/roundDetail/value",
     "?\?/??",
     {"roleinfo_view_v2/ViewNode_tr/informationNode_tr/btnRemoveFriend_tr", "comPopWindow_view/ViewNode_tr/btnSure_tr"},
     CMD_C2S_ROLE_DELETE_FRIEND_REQ,
     CMD_S2C_ROLE_DELETE_FRIEND_RETURN},
    {"dailyPrix_view1",
     [] { Contests::Get().PSinfo = std::make_shared<gin::role::PrixState>(MakeTournament(1, 5000)); },
     [] {
         return std::vector<Told>{{CMD_S2C_ROLE_PRIX_SIGNUP_INFO, MakeSignUps(false, 8, 100'000)}};
     },
     "ViewNode_tr/award_page_tr/jackpot/jackpot_txt",
     "100,000",
     {"dailyPrix_view1/ViewNode_tr/btn_policy_tr"},
     CMD_C2S_ROLE_PRIX_SIGNUP,
     CMD_S2C_ROLE_PRIX_SIGNUP},
    {"winning_goals_view",
     [] { Engine::Get().GetStore().SetText("winningBetTip", "true"); },
     [] {
         gin::game::WinningGoalsData matches;
         *matches.add_data() = MakeGame(1, 5000);
         // The count of 3 becomes the "(3)" on the fifth tab, the page of the player's bets. The
         // match in the other answer supplies the row whose button is pressed.
         gin::game::WinningGoalsBetData bets;
         bets.set_unpublishedresultsnum(3);
         return std::vector<Told>{{CMD_S2C_RET_BET_WINNINGGOALS_DATA_BY_ROLE, bets},
                                  {CMD_S2C_RET_WINNINGGOALS_DATA_BY_LABEL, matches}};
     },
     "main/right_cho/option5_tr/unselected/europe",
     "My bets (3)",
     {"mainScrollView/Viewport/Content/item_tr(Clone)/main_btn1_new_tr"},
     CMD_C2S_BET_WINNINGGOALS_BY_RACE_ID,
     CMD_S2C_RET_BET_WINNINGGOALS_RESULT},
    {"winningclub_view",
     [] {},
     [] {
         gin::role::QuizRankS2C ranking;
         ranking.mutable_myrank()->set_rankno(4);
         return std::vector<Told>{{CMD_S2C_RET_QUIZ_RANK, ranking}};
     },
     "ViewNode_tr/ranking_page_tr/rankingInfo/sort_num",
     "4",
     {}},
    {"lvup_view", [] { lvup_view::level = 20; }, [] { return std::vector<Told>(); }, "viewNode_tr/level_txt", "20", {}},
    {"rankUpdate_view",
     [] {
         auto change = std::make_shared<gin::game::SeasonInfoUpdateData>();
         // Both items have index 4 and only the new one is given a score, so its 60 appears whole
         // as "+60".
         change->mutable_lastitem()->set_index(4);
         change->mutable_nowitem()->set_index(4);
         change->mutable_nowitem()->set_inttergralscore(60);
         SeasonManager::Instance()->mRankUpdateInfo = change;
     },
     [] { return std::vector<Told>(); },
     "ViewNode_tr/updateLabel_txt",
     "+60",
     {}},
    {"newseasontip_view", [] {}, [] { return std::vector<Told>(); }, "", "", {}},
};

class TroubleTest : public EntryRig, public testing::WithParamInterface<Screen> {
protected:
    const Screen& s = GetParam();

    TroubleTest() { RegistProfile(); }
    // The flag is reached through a static call and outlives the fixture, so it is set back for
    // the next test.
    ~TroubleTest() override { RoleDisplayInfo::CanBeAsked() = true; }

    void Open() {
        s.prepare();
        UIManager::Instance()->OpenView(s.view);
        Frame();
    }
    void Close() {
        // Closes every copy of the view, should there be more than one. Views() hands out its own
        // vector, so the loop does not walk the root's children while they change.
        for (Node* n : Views()) UIManager::Instance()->CloseView(s.view, n->Get<UIBase>());
        Frame();
        EXPECT_TRUE(Views().empty());
    }
    std::vector<Node*> Views() const {
        std::vector<Node*> all;
        for (Node* n : Node::FindInScene("UGUI/Root")->GetChildren())
            if (n->GetName() == s.view) all.push_back(n);
        return all;
    }
    void Answer(uint16_t error = 0) {
        // All answers of a screen arrive within the same frame, in the order of the table, and
        // carry the same error code.
        for (auto& told : s.answers()) NetMgr::Instance()->HandleMsg(S2CMsgData::Make(told.id, told.body, 0, error));
        Frame();
    }
    // An empty words entry counts as filled, without looking for any text.
    bool IsFilled() const { return !*s.words || TextAt(std::string(s.view) + "/" + s.place) == s.words; }
    size_t Press() {
        Wait(0.5);
        // Throws away what was asked before, so that the result counts only the requests made by
        // these presses.
        Drain();
        for (const char* path : s.press)
            if (path == s.press.back() || IsShown(path)) {  // a page that is open has no tab to press
                Click(path);
                Wait(0.3);
            }
        return Drain();
    }
    /// How often the button has asked since.
    size_t Drain() { return Asked<gin::common::EmptyMessage>(s.asks).size(); }
};

TEST_P(TroubleTest, NothingStaysWrong) {
    // Each entry begins with the view open and ends with a regular Answer(), so the checks after
    // it ask whether the screen has recovered, not how it looks in between.
    const std::pair<const char*, std::function<void()>> troubles[] = {
        {"none", [&] { Answer(); }},
        {"refused", [&] { Answer(1), Answer(); }},
        {"doubled", [&] { Answer(), Answer(); }},
        {"missing", [&] { Wait(6), Close(), Open(), Answer(); }},
        {"late", [&] { Close(), Answer(), Open(), Answer(); }},
        {"nonsense",
         [&] {
             // The ids are those the screen waits for, but the body is two bytes that did not come
             // from any of its messages.
             for (auto& told : s.answers()) NetMgr::Instance()->HandleMsg(S2CMsgData::Make(told.id, "\xff\x01", 0, 0));
             Answer();
         }},
        {"logged out",
         [&] {
             LoginMgr::Instance()->Logout();
             Frame();
             Answer();
             EXPECT_TRUE(Views().empty());
             EXPECT_TRUE(IsOpen("login_view"));
             GameLobby::Instance()->LobbyEnter();
             // The role id must be back before the view opens again, since requests such as those
             // of winning_goals_view carry it.
             ASSERT_TRUE(Until([] { return !GameLobby::Instance()->GetPlayer().roleid().empty(); }));
             Frame();
             Open();
             Answer();
         }},
    };
    for (auto& [name, happen] : troubles) {
        SCOPED_TRACE(name);
        // Read anew for each trouble and before Open(), so the comparison at the end covers the
        // whole round.
        const int64_t gold = Lobby().GetPlayer().gold();
        Open();
        happen();
        EXPECT_EQ(Views().size(), 1u);
        EXPECT_TRUE(IsFilled());
        if (!s.press.empty()) {
            EXPECT_EQ(Press(), 1u);
            // A press may close the view itself; then there is nobody left to refuse.
            if (!Views().empty()) {
                NetMgr::Instance()->HandleMsg(S2CMsgData::Make(s.refusedBy, "", 0, 1));
                // Eleven seconds outlast the ten for which winning_goals_view holds a bet to be on
                // its way.
                Wait(11);  // whoever waits gives up
                EXPECT_EQ(Press(), 1u) << "once more";
            }
        }
        EXPECT_EQ(Lobby().GetPlayer().gold(), gold) << "only the server moves it";
        Close();
    }
}

// The index keeps test names unique, as GoogleTest requires: the two rows of roleinfo_view_v2 end
// in _1 and _2.
INSTANTIATE_TEST_SUITE_P(All, TroubleTest, testing::ValuesIn(kScreens),
                         [](auto& s) { return fmt::format("{}_{}", s.param.view, s.index); });

}  // namespace
}  // namespace cr
