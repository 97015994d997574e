/*
 * Lists the player's own bets, filtered by sport and loaded page by page. Begin empties the list
 * and asks for page 1; OnPage appends what arrives, and filling the last row asks for the next
 * page until an empty one comes. One request is out at a time: mAsked holds its page, or 0, and
 * mIsStale marks that its answer is no longer wanted. ShowTimes renews the countdowns of open
 * matches without loading anything.
 */
#include "profile/match_log.h"

#include "contracts/common.pb.h"
#include "contracts/game_betting.pb.h"
#include "core/button_warp.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/log.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "profile/match_rules.h"
#include "profile/winning_goals_view.h"

namespace cr {
namespace {

using enum eMsgId;

struct BetNodes {
    Text* stake;
    Node *gold, *gems;
    Text *result, *amount;
};
// Described on side1, but FillRow uses it on both sides, so they need the same nodes.
const ViewNodes<BetNodes> kBet("winning_goals_view", "main/myitem_tr/side1",
                               {{"stake", &BetNodes::stake},
                                {"stake/icon_coin", &BetNodes::gold},
                                {"stake/icon_gem", &BetNodes::gems},
                                {"result_txt", &BetNodes::result},
                                {"result_amount", &BetNodes::amount}});

struct BetRow {
    std::array<Node*, 2> sides;  ///< below the teams
};
const ViewNodes<BetRow> kBetRow("winning_goals_view", "main/myitem_tr", {{"side{}", &BetRow::sides, 1}});

// In the order of the buttons in kNodes, since one index stands for the button, its mark, its
// filter and its name here.
constexpr const char* kSports[] = {"BASKETBALL", "SOCCER", "E-SPORTS"};  // as the server calls them
constexpr float kLogPatience = 10;

constexpr Color kWon = Color::Hex(0x2f8f57), kLost = Color::Hex(0xc4202e), kOpen = Color::Hex(0x8a6a48);

}  // namespace

const ViewNodes<MatchLog::Nodes> MatchLog::kNodes(
    "winning_goals_view", "main",
    {{"chType_tr/{}", &Nodes::sports, {"basketball_tr", "soccer_tr", "mvp_tr"}},
     {"chType_tr/{}/icon", &Nodes::sportMarks, {"basketball_tr", "soccer_tr", "mvp_tr"}},
     {"myScrollView", &Nodes::list},
     {"myitem_tr", &Nodes::row}});

void MatchLog::OnCreate() {
    mNodes = kNodes.Find(GetNode());
    for (int i = 0; i < std::ssize(mNodes.sports); ++i)
        ButtonWarp::Get(mNodes.sports[i].Get(), kClick)->SetClickFunc([this, i] { SetFilter(i); });
    mNodes.list->Setup(mNodes.row.Get(), [this](Node* row, int i) { FillRow(row, i); });
    mAnswers.Add(CMD_S2C_RET_BET_LOG_WINNINGGOALS, {this, &MatchLog::OnPage});
    // The reference tells whether the log still exists when the message comes.
    mAnswers.Add(CMD_S2C_WINNINGGOALS_ENTER_RESULT, [self = Ref(this)](const S2CMsgData&) {
        if (!self) return;
        self->GetNode()->GetParent()->Get<winning_goals_view>()->AskBets();  // fewer are open now
        if (self->mIsShown) self->Begin();
    });
}

void MatchLog::SetFilter(int sport) {
    mSports[sport] = !mSports[sport];
    // Sets all marks anew, so they agree with the filters after each change.
    for (size_t i = 0; i < mSports.size(); ++i) ShowNode(mNodes.sportMarks[i], mSports[i]);
    Begin();
}

void MatchLog::Begin() {
    mIsShown = true;
    mBets.clear();
    mPage = 0;
    mIsWhole = false;
    Show();
    if (mSports == std::array{false, false, false}) {
        // With every sport switched off there is nothing to ask for, and an answer still on its
        // way has to be dropped.
        mIsStale = mAsked;
        return GetNode()->GetParent()->Get<winning_goals_view>()->ShowEmpty(true);
    }
    Ask(1);
}

void MatchLog::Leave() {
    mIsShown = false;
    // Keeps a late answer from filling a log that was left. If it is opened again before that
    // answer comes, OnPage asks afresh.
    mIsStale = mAsked;
    mNodes.list->GetNode()->SetActive(false);
}

/// One at a time: what is asked for meanwhile begins anew when the answer is there.
void MatchLog::Ask(int page) {
    if (mAsked) {
        // A wish for a later page is dropped here; the last row asks again when it is next filled.
        // An earlier mark stays set.
        mIsStale |= page == 1;
        return;
    }
    mAsked = page;
    // An answer that never comes would leave mAsked set and block all further requests, so an
    // empty one is delivered after ten seconds.
    mPatience = After(kLogPatience, [self = Ref(this)] {
        if (self) self->OnPage({});
    });
    gin::game::WinningGoalsBetLogReq ask;
    ask.set_roleid(GameLobby::Instance()->GetPlayer().roleid());
    ask.set_pagenum(page);
    // Stays empty when all three sports are on. With the first and third it becomes
    // "BASKETBALL,E-SPORTS".
    std::string label;
    if (mSports != std::array{true, true, true})
        for (int i = 0; i < std::ssize(kSports); ++i)
            if (mSports[i]) label += (label.empty() ? "" : ",") + std::string(kSports[i]);
    ask.set_label(label);
    if (page == 1) LogInfo("请求mydata{}", GlobalGameUtil::GetJsonStr(ask));
    GameLobby::Instance()->SendNetMsg(CMD_C2S_GET_BET_LOG_WINNINGGOALS, ask);
}

/// Also without one: the answer was an error, or never came.
void MatchLog::OnPage(const S2CMsgData& data) {
    // Cleared before anything else, because Ask refuses while a page is out and is called again
    // just below.
    const int asked = std::exchange(mAsked, 0);
    // Otherwise the old timer could end the next request too early.
    mPatience.Kill();
    if (std::exchange(mIsStale, false)) {
        if (mIsShown && mSports != std::array{false, false, false}) Ask(1);
        return;
    }
    gin::game::WinningGoalsBetLogData answer;
    // Drops what nobody asked for, errors and other pages; the bets shown so far remain.
    if (!asked || !mIsShown || data.errorCode || !data.Read(answer) || answer.pagenum() != asked) return;
    LogInfo("刷新自己的下注数据==={}", GlobalGameUtil::GetJsonStr(answer));
    for (auto& bet : answer.data()) mBets.push_back(std::make_shared<gin::game::WinningGoalsBetLogItem>(bet));
    mPage = asked;
    // An empty page marks the end, not the total in the answer. Eight bets on page 1 thus lead to
    // one more request, for page 2. This and mPage have to be set before Show, since filling the
    // rows reads both.
    mIsWhole = answer.data().empty();
    Show();
    GetNode()->GetParent()->Get<winning_goals_view>()->ShowEmpty(mBets.empty());
}

void MatchLog::Show() {
    mNodes.list->GetNode()->SetActive(!mBets.empty());
    mNodes.list->SetCount(static_cast<int>(mBets.size()), mPage > 1);
    mNodes.list->Refresh();
}

void MatchLog::FillRow(Node* row, int index) {
    const auto& bet = *mBets[index];
    const auto& m = bet.race();
    const bool isOver = MatchRules::IsOver(m);
    // The winner is 0 for a draw, otherwise 1 or 2 like the side that was bet on.
    const int side = bet.bettarget(), stake = MatchRules::GetStake(m), winner = MatchRules::GetWinner(m);
    winning_goals_view::ShowMatch(row, m);

    std::string time;
    const char* words = "WG_MAY_WIN";
    Color color = kOpen;
    if (isOver) {
        // Each score on its team's side. They are whole; a handicap shows beside the one that it is added to.
        constexpr const char *kSum = "\u2066", *kSumEnd = "\u2069";  // written from the left everywhere
        // Scores come in tenths. With 20 and 20 and a handicap of 15 the text reads "2 : 2 (+1.5 =
        // 3.5)".
        time = fmt::format("{} : {}", m.ascore() / 10, m.bscore() / 10);
        if (m.atoconcede())
            time += fmt::format(" ({}+{} = {}{})", kSum, MatchRules::Tenths(m.atoconcede()),
                                MatchRules::Tenths(m.bscore() + m.atoconcede()), kSumEnd);
        words = !winner ? "WG_DRAW" : winner == side ? "WG_WON" : "WG_LOST";
        color = !winner ? kOpen : winner == side ? kWon : kLost;
    } else {
        const int64_t left = MatchRules::GetTimeLeft(m);
        // Less than a second left means that the match has begun.
        time = left < 1 ? Localization::GetStr("WG_PLAYING") : TranslateTimeStr(left);
    }
    winning_goals_view::ShowStart(row, time);

    const auto sides = kBetRow.Find(row).sides;
    for (const int each : {1, 2}) {
        const BetNodes below = kBet.Find(sides[each - 1]);
        // A lost or drawn bet shows its stake, a won one its payout. While the match is open, each
        // side shows what it would pay.
        const int amount = isOver && winner != side ? stake : MatchRules::GetPayout(m, each, true);
        ShowNode(sides[each - 1], !isOver || each == side);  // while it is open, also what the other side would pay
        // The stake stands below the chosen team alone, also while both sides are visible.
        below.stake->GetNode()->SetActive(each == side);
        ShowText(below.stake, NumberShow::GetShowNumber(stake, true, true));
        ShowNode(below.gold, !m.currencycategory());
        ShowNode(below.gems, m.currencycategory());
        ShowText(below.result, "\u200e" + Localization::GetStr(words));  // its side is the same in all languages
        ShowText(below.amount, NumberShow::GetShowNumber(amount, true, true));
        for (Text* text : {below.result, below.amount}) text->SetColor(color);
    }
    // The last row has been reached, so the next page is fetched. If one is on its way already,
    // Ask ignores this.
    if (index + 1 == std::ssize(mBets) && !mIsWhole) Ask(mPage + 1);
}

void MatchLog::ShowTimes() {
    for (int i = 0; i < std::ssize(mBets); ++i) {
        const auto& m = mBets[i]->race();
        Node* row = mNodes.list->GetRow(i);
        // Rows that the list has no node for are skipped, and finished matches keep their score.
        if (!row || MatchRules::IsOver(m)) continue;
        const int64_t left = MatchRules::GetTimeLeft(m);
        // Changes the text alone; a refresh would run FillRow again and could ask for another
        // page.
        winning_goals_view::ShowStart(row, left < 1 ? Localization::GetStr("WG_PLAYING") : TranslateTimeStr(left));
    }
}

}  // namespace cr
