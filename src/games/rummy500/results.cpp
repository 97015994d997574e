/*
 * Shows how things ended: the result of a round, the points of a match so far, and the end of a
 * match. The round view fills itself once from mSettleData, readies the table behind it and closes
 * by button or countdown; closing drops the settlement and opens the match result if
 * mBigSettleData has come. The score sheet asks for its list over the bus and fills when the
 * answer returns. The ViewNodes tables tie node paths to struct fields, and most drawing goes
 * through null-tolerant helpers such as ShowNode.
 */
#include "games/rummy500/results.h"

#include <functional>
#include <numeric>

#include "boot/avator.h"
#include "cards/card_value.h"
#include "contracts/common.pb.h"
#include "contracts/game_rummy500.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/number_show_ani.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/rummy500_data.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/game_rules.h"
#include "lobby/horse_lamp.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/gold_offer.h"
#include "table/jackpot.h"
#include "table/presence.h"
#include "table/rank_rise.h"
#include "table/result_cards.h"
#include "table/share_link.h"
#include "table/table_view.h"
#include "table/tutorial.h"

namespace cr {
namespace {

// The layouts hold this many rows and round columns; longer lists from the server are cut to them.
constexpr size_t kRows = 4, kRounds = 5, kLongestName = 24;
const Color kGood = Color::Hex(0x2f8f57), kBad = Color::Hex(0xc4202e), kEven = Color::Hex(0x43260f);
const Color kGain = Color::Hex(0x56f561), kLoss = Color::Hex(0xfc414d);  ///< of money, on its dark ground
// These follow the numbers in resulttype and also index kOutcomes, so the order of both must stay
// the same.
enum { eWin, eLost, eDraw };

struct RoundNodes {
    Node *content, *leave, *close, *gold, *share, *time, *goal, *jackpot, *coins;
    Text *title, *seconds, *stake;
    std::array<Node*, 2> groupTitles, sumTitles;  ///< laid down, left in the hand; this round, all
    std::array<Node*, kRows> rows;
};
// A path with {} fills an array, from the listed words or from a running number. The rows start
// with SingleItem0_tr here, while the score sheet passes 1 to start at round1_txt.
const ViewNodes<RoundNodes> kRound("ry500jiesuan_view",
                                   {{"contentNode", &RoundNodes::content},
                                    {"constNode/btnLeave_tr", &RoundNodes::leave},
                                    {"constNode/btnClose_tr", &RoundNodes::close},
                                    {"constNode/gold_tr", &RoundNodes::gold},
                                    {"constNode/btnShare_tr", &RoundNodes::share},
                                    {"constNode/surplusTime_tr", &RoundNodes::time},
                                    {"contentNode/goal_txt", &RoundNodes::goal},
                                    {"contentNode/stake_txt", &RoundNodes::stake},
                                    {"JackpotNode", &RoundNodes::jackpot},
                                    {"JackpotNode/goldParent", &RoundNodes::coins},
                                    {"constNode/title_img/title_txt", &RoundNodes::title},
                                    {"constNode/surplusTime_tr/surplusTimeValue_txt", &RoundNodes::seconds},
                                    {"contentNode/{}", &RoundNodes::groupTitles, {"laid_txt", "left_txt"}},
                                    {"contentNode/{}", &RoundNodes::sumTitles, {"score_txt", "total_txt"}},
                                    {"contentNode/mask/SingleItem{}_tr", &RoundNodes::rows}});
// Arrays of two keep the laid cards at 0 and those left in the hand at 1; LayCards picks its nodes
// by that index. In sums, 0 is this round and 1 the total.
struct RoundRow {
    Node *own, *gone, *purse, *coin;
    Image *head, *mark;
    Text *name, *gold, *house;
    std::array<Text*, 2> sums;
    std::array<Node*, 2> groups, cards, badges;
    std::array<Text*, 2> points;
};
// Paths are relative to the row. They are written against the first one, and Find is called on the
// others as well, so all rows need the same build.
const ViewNodes<RoundRow> kRoundRow("ry500jiesuan_view", "contentNode/mask/SingleItem0_tr",
                                    {{"own", &RoundRow::own},
                                     {"gone", &RoundRow::gone},
                                     {"purse", &RoundRow::purse},
                                     {"coin", &RoundRow::coin},
                                     {"head/mask/headImg", &RoundRow::head},
                                     {"result", &RoundRow::mark},
                                     {"head/playerName", &RoundRow::name},
                                     {"winGold", &RoundRow::gold},
                                     {"house_txt", &RoundRow::house},
                                     {"{}", &RoundRow::sums, {"singleScore", "allScore"}},
                                     {"{}", &RoundRow::groups, {"winNode", "lostNode"}},
                                     {"{}/mask", &RoundRow::cards, {"winNode", "lostNode"}},
                                     {"{}/totalSorce", &RoundRow::badges, {"winNode", "lostNode"}},
                                     {"{}/totalSorce/score", &RoundRow::points, {"winNode", "lostNode"}}});

struct ScoreNodes {
    Node *ground, *close, *panel;
    Text* title;
    std::array<Text*, kRounds> rounds;
    std::array<Node*, kRows> rows;
};
const ViewNodes<ScoreNodes> kScores("rummy500Detail_view",
                                    {{"bgmask_tr", &ScoreNodes::ground},
                                     {"ViewNode_tr/icon_close_tr", &ScoreNodes::close},
                                     {"ViewNode_tr", &ScoreNodes::panel},
                                     {"ViewNode_tr/title_txt", &ScoreNodes::title},
                                     {"ViewNode_tr/c_rank_tr/rankingInfo/round{}_txt", &ScoreNodes::rounds, 1},
                                     {"ViewNode_tr/c_rank_tr/rank_item{}_tr", &ScoreNodes::rows, 1}});
struct ScoreRow {
    Text *name, *total;
    std::array<Text*, kRounds> points;
};
const ViewNodes<ScoreRow> kScoreRow("rummy500Detail_view", "ViewNode_tr/c_rank_tr/rank_item1_tr",
                                    {{"name", &ScoreRow::name},
                                     {"total", &ScoreRow::total},
                                     {"point{}", &ScoreRow::points, 1}});

// Index 0 is the page for a win and 1 the page for a loss. Gold, head and light exist on the
// winning page alone.
struct MatchNodes {
    std::array<Node*, 2> pages, leave, again;  ///< won, lost
    std::array<Text*, 2> seconds;
    Text* gold;
    Image* head;
    Node* light;
};
#define WON "normalWinNode_tr"
#define LOST "normalLostAndSpWinNode_tr"
const ViewNodes<MatchNodes> kMatch(
    "RummyTowJiesuanResult_view",
    {{"ViewNode_tr/{}", &MatchNodes::pages, {WON, LOST}},
     {"ViewNode_tr/{}", &MatchNodes::leave, {WON "/btnLeaveNormalWin_tr", LOST "/btnLeave_tr"}},
     {"ViewNode_tr/{}", &MatchNodes::again, {WON "/btnBackNormalWin_tr", LOST "/btnNewGame_tr"}},
     {"ViewNode_tr/{}/surplusLabel", &MatchNodes::seconds, {WON "/btnLeaveNormalWin_tr", LOST "/btnLeave_tr"}},
     {"ViewNode_tr/" WON "/valuePoint/normalWinCoins_txt", &MatchNodes::gold},
     {"ViewNode_tr/" WON "/headNode/mask/headImage_img", &MatchNodes::head},
     {"ViewNode_tr/" WON "/headNode/light_tr", &MatchNodes::light}});

bool IsSelf(const std::string& role) {
    return RoleInfo::Instance()->isSelfId(role);
}

int64_t GetScore(const gin::game::PersianRummySettleItem& item) {
    // Widened before adding. The second part is added, not subtracted, so it brings its own sign.
    return int64_t{item.winscore()} + item.lostscore();
}

/// What a loser has paid for; 0: for something else, or not in full.
int64_t GetPointsBehind(const gin::game::PersianRummySettleItem& item) {
    const auto match = GinEntryUtil::mMatchInfo();
    const auto settle = Rummy500Data::Get()->mSettleData;
    if (!match || !settle || Rummy500Data::Get()->mIsMatch) return 0;
    // With a stake of 5 and a winlostgold of -600, paid is 600 and the loser paid for 120 points.
    // That is shown if some winner's score is exactly 120 higher. A payment of 602 leaves a
    // remainder and gives 0, as does a row that won gold.
    const int64_t stake = match->game_detail().point2glod(), paid = -int64_t{item.winlostgold()};
    if (stake <= 0 || paid <= 0 || paid % stake) return 0;
    for (auto& winner : settle->items())
        if (winner.resulttype() == eWin && GetScore(winner) - GetScore(item) == paid / stake) return paid / stake;
    return 0;
}

std::string ShortName(const std::string& name) {
    constexpr size_t kWhole = 12, kShort = 10;
    const std::string whole = PlayerName(name, kWhole);
    // If room for one more changes nothing, the name fits into 12 and stays whole. A plain name of
    // 13 letters is cut to 10 and gets dots, so it does not grow longer than it was.
    return PlayerName(name, kWhole + 1) == whole ? whole : OneLine(name, kShort) + "...";
}

/// As they lie on the table, meld by meld.
void SortAsLaid(R500Cards& cards) {
    R500Cards table;
    for (auto& meld : Rummy500Data::Get()->GetBoard().melds)
        for (CardValue card : meld ? meld->GetInfo() : R500Cards())
            table.push_back(strategyUtil::RemoveExtensionData(card));
    // The key is the card's place among the melds. A card that is not found gets the table's size
    // as its key and goes to the end, where the stable sort keeps the given order.
    std::ranges::stable_sort(cards, {}, [&](CardValue card) { return std::ranges::find(table, card) - table.begin(); });
}

/// With what they count; no cards, no badge. Returns the seconds until they lie there.
template <class List>
float LayCards(const RoundRow& row, size_t group, const List& list, int points) {
    constexpr int kMost = 54;
    R500Cards cards(list.begin(), list.begin() + std::min<int>(list.size(), kMost));
    // Stripped first, because the check for valid cards, the search in SortAsLaid and the drawing
    // all work with the bare value.
    for (CardValue& card : cards) card = strategyUtil::RemoveExtensionData(card);
    std::erase_if(cards, std::not_fn(IsR500Card));
    if (!group) SortAsLaid(cards);
    // The badge is switched on below, so a group without cards keeps it as the layout has it. The
    // 0 leaves the waiting time to the other groups.
    if (!row.cards[group] || cards.empty()) return 0;
    ShowNode(row.badges[group], true);
    ShowText(row.points[group], std::to_string(points));
    return LayResultCards(row.cards[group], row.badges[group], cards);
}

/// A row's ground and its mark, by its result.
struct Outcome {
    const char *ground, *sign;
};
constexpr Outcome kOutcomes[] = {{"ui_atlas/jiesuan/js_green", "ui_atlas/cards/sign_winner"},
                                 {"ui_atlas/jiesuan/js_red", "ui_atlas/cards/sign_lost"},
                                 {"ui_atlas/jiesuan/js_grey", "ui_atlas/teenpatti/sign_draw"}};

}  // namespace

// --- A round

void ry500jiesuan_view::OnCreate() {
    UIBase::OnCreate();
    HorseLampTips::WaitWhileShown(GetNode());
    const RoundNodes n = kRound.Find(GetNode());
    // The back key and the close button do the same, and so does the countdown in OnShow.
    BackKey::Set(GetNode(), {this, &ry500jiesuan_view::OnClickClose}, {n.close});
    ShareLink::Bind(n.share);
    ButtonWarp::Get(n.leave, -1)->SetClickFunc(&TableView::AskToLeave);
    if (const auto data = Rummy500Data::Get(); data && data->IsPlayedFor()) GetNode()->Add<Presence>();
}

void ry500jiesuan_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    const auto data = Rummy500Data::Get();
    const auto settle = data ? data->mSettleData : nullptr;
    const RoundNodes n = kRound.Find(GetNode());
    ShowNode(n.jackpot, false);  // another view may have cut it short
    // Coming back from under another view must not fill it again, since ShareRoom shifts the sums
    // from where they stand. Without a settlement mIsFilled stays false, and a later showing can
    // still fill it.
    if (mIsFilled || !settle) return;
    mIsFilled = true;
    ShowRankRise();
    bool hasWon = false;
    const int rows = std::min<int>(settle->items_size(), kRows);
    if (n.content) {  // fewer rows stand lower
        constexpr float kLower = 50;
        // With two rows of four this is 50 * (2 - 4), so the content moves by -100.
        n.content->SetLocalPosition({0, kLower * static_cast<float>(rows - static_cast<int>(kRows)), 0});
    }
    ShareRoom(*settle);
    ShowNode(n.time, !Tutorial::IsInTutorial());  // a lesson has a way out of its own
    // Once the match is over there is no button to close with; the countdown then leads on to the
    // match result.
    ShowNode(n.close, !Tutorial::IsInTutorial() && !data->mBigSettleData);
    ShowNode(n.leave, !data->mIsMatch && !Tutorial::IsInTutorial());  // between the rounds of a match it has its price
    if (!data->mIsMatch) GoldOffer::Show(n.gold, n.close);
    ShowStake(n.stake, !data->mIsMatch);
    ShowNode(n.goal, data->mIsMatch && !data->mBigSettleData);
    float landed = 0;
    // Must come before the table is cleared further down, because SortAsLaid reads the melds still
    // lying there. landed becomes the time of the slowest row.
    for (int i = 0; i < rows; ++i) {
        const auto& item = settle->items(i);
        landed = std::max(landed, Fill(n.rows[static_cast<size_t>(i)], item));
        if (!IsSelf(item.role())) continue;
        // Whatever is not a win gets the other sound, a draw included.
        PlaySound(item.resulttype() == eWin ? eSound::eWon : eSound::eLost);
        hasWon |= item.resulttype() == eWin;
    }
    ShowRoundTitle(n.title, hasWon, "TIPS_PJ_015");
    // The routine holds its own pointer to the settlement, so it can go on counting after
    // OnClickClose has dropped the one in the record.
    StartRoutine(CountGold(settle, landed));
    // Behind this view the table is made ready.
    data->ClearTable();
    if (data->mView) data->mView->mBanner.Show("TIPS_PJ_017");
    Tell(eMsg::eFreshUI);
    // Starting from 10 it shows 9 at once and 0 after nine seconds, and the next step closes the
    // view. In a lesson it stays at 0 and the view remains open.
    auto tick = [this, seconds = n.seconds,
                 left = std::clamp(singleValue::GetInt("RUMMY_500_JIESUAN_TIME"), 3, 60)]() mutable {
        if (left)
            ShowText(seconds, std::to_string(--left));
        else if (!Tutorial::IsInTutorial())
            OnClickClose();
    };
    // Run before it is handed to OnStep, which gets a copy: the copy goes on from the lowered
    // count instead of showing the first number twice.
    tick();
    // The timer belongs to the node and ends with it, which matters because the step uses this
    // view.
    After(1, {}).SetLoops(-1).OnStep(tick).SetOwner(GetNode());
}

/// What lay on the table and what was left: cards lie as close in both. A match has no gold to show.
void ry500jiesuan_view::ShareRoom(const gin::game::PersianRummyEnd& settle) {
    constexpr float kLeft = 168, kGap = 8, kRoom = 640, kGold = 130;
    constexpr int kFewest = 5;
    constexpr float kEnds = 145;  // the last card, the badge and the edges
    // Both counts start at five, so the divisor below is at least 8 and a short group keeps room
    // enough.
    int laid = kFewest, left = kFewest;
    for (auto& item : settle.items()) {
        laid = std::max(laid, item.wincards_size());
        left = std::max(left, item.lostcards_size());
    }
    const float more = Rummy500Data::Get()->mIsMatch ? kGold : 0, room = kRoom + more;
    // The room without both ends is shared by the gaps between cards. With 5 laid and 5 left
    // outside a match, first is 145 + 350 * 4 / 8 = 320, half of 640. With 13 and 5 it is 145 +
    // 350 * 12 / 16 = 407.5, which leaves 232.5 for the second group.
    const float first = kEnds + (room - 2 * kEnds) * static_cast<float>(laid - 1) / static_cast<float>(laid + left - 2);
    const auto place = [](Node* node, float x, float width) {
        if (!node) return;
        // The x values are meant for the unmirrored layout; this turns them for the one in use.
        // Height and y stay as they are.
        node->SetAnchoredPosition(Mirrored::Place(node, {x, node->GetAnchoredPosition().y}));
        node->SetSize({width, node->GetSize().y});
    };
    const auto fit = [&](const std::array<Node*, 2>& groups, const std::array<Node*, 2>& sums) {
        place(groups[0], kLeft, first);
        place(groups[1], kLeft + first + kGap, room - first);
        // Read through Mirrored::Place before the shift, because place mirrors once more when it
        // writes. In a match the sums move by 130 into the space of the gold; otherwise they stay.
        for (Node* sum : sums)
            if (sum) place(sum, Mirrored::Place(sum, sum->GetAnchoredPosition()).x + more, sum->GetSize().x);
    };
    const RoundNodes n = kRound.Find(GetNode());
    // The headings go through the same reckoning as the rows, so the columns stay in line.
    fit(n.groupTitles, n.sumTitles);
    for (Node* one : n.rows) {
        const RoundRow row = kRoundRow.Find(one);
        fit(row.groups, {row.sums[0]->GetNode(), row.sums[1]->GetNode()});
    }
}

float ry500jiesuan_view::Fill(Node* root, const gin::game::PersianRummySettleItem& item) {
    if (!root) return 0;
    const RoundRow row = kRoundRow.Find(root);
    const bool isMatch = Rummy500Data::Get()->mIsMatch;
    const int64_t gold = item.winlostgold(), score = GetScore(item);
    root->SetActive(true);
    // An unknown result is logged and drawn on the ground of a draw, without a mark, so kOutcomes
    // is not read past its end.
    const bool isKnown = item.resulttype() >= eWin && item.resulttype() <= eDraw;
    if (!isKnown) LogError("data is error !!!");
    const Outcome& outcome = kOutcomes[isKnown ? item.resulttype() : eDraw];
    root->Get<Image>()->SetSprite(outcome.ground);
    ShowNode(row.own, IsSelf(item.role()));
    // Who has fled gets the sign in gone instead of a mark, and a match shows no marks for its
    // rounds.
    if (row.mark && isKnown && !isMatch && !item.isescape()) {
        row.mark->SetSprite(outcome.sign);
        row.mark->GetNode()->SetActive(true);
    }
    ShowNode(row.gone, item.isescape());
    ShowText(row.name, PlayerName(item.name(), kLongestName));
    HeadImgLoad::FreshHead({row.head, false, item.avator(), item.icon()});
    ShowText(row.sums[0], std::to_string(score));
    ShowText(row.sums[1], std::to_string(item.finalscore()));
    // A loss brings its minus from the number itself, so only the plus has to be added.
    ShowText(row.gold, (gold > 0 ? "+" : "") + Amount(gold));
    row.gold->GetNode()->SetActive(!isMatch);
    for (Node* part : {row.purse, row.coin}) ShowNode(part, !isMatch);
    // One text serves two uses that cannot meet: here it belongs to a row that won gold, and below
    // to one that paid, where GetPointsBehind is above 0.
    row.house->GetNode()->SetActive(!isMatch && gold > 0 && !Tutorial::IsInTutorial());
    if (const int64_t behind = GetPointsBehind(item)) {
        ShowText(row.house, Localization::Format("R500_BEHIND", behind));
        row.house->GetNode()->SetActive(true);
    }
    row.sums[0]->SetColor(score > 0 ? kGood : score < 0 ? kBad : kEven);
    row.gold->SetColor(gold > 0 ? kGain : gold < 0 ? kLoss : Color::White());
    // Both groups are laid at the same time, so the row is done when the slower one is.
    return std::max(LayCards(row, 0, item.wincards(), item.winscore()),
                    LayCards(row, 1, item.lostcards(), item.lostscore()));
}

/// The own gold, once the rows have been seen. There is none in a match, in a draw, and for who has watched.
Routine ry500jiesuan_view::CountGold(std::shared_ptr<const gin::game::PersianRummyEnd> settle, float landed) {
    constexpr float kSeen = 1, kClears = .2f;
    const bool isMatch = Rummy500Data::Get()->mIsMatch;
    // The wait starts from the time the last card lands, plus one second to look at the rows.
    co_await Seconds(landed + kSeen);
    // Looked up after the wait, so the nodes are those of the view as it is now.
    const RoundNodes n = kRound.Find(GetNode());
    const gin::game::PersianRummySettleItem* own = nullptr;
    std::vector<Vec2> winners;
    // Without a node for the coins the loop does not run, own stays null and the counting is
    // skipped.
    for (int i = 0; n.coins && i < std::min<int>(settle->items_size(), kRows); ++i) {
        const auto& item = settle->items(i);
        const Node* coin = kRoundRow.Find(n.rows[static_cast<size_t>(i)]).coin;
        // The coins need the places of the other winners, reckoned in the space of the jackpot's
        // coin node; the own row just supplies the amount.
        if (IsSelf(item.role()))
            own = &item;
        else if (coin && item.resulttype() == eWin)
            winners.emplace_back(n.coins->ToLocal(coin->ToWorld(Vec3(coin->GetRect().Center(), 0))));
    }
    if (own && own->resulttype() != eDraw && !isMatch) {
        // The amount goes without its sign: -600 becomes 600, and the flag in the call below says
        // whether it was won.
        const int64_t gold = std::abs(int64_t{own->winlostgold()});
        Routine jackpot = ShowJackpot(Ref(n.jackpot), own->resulttype() == eWin, gold, winners);
        co_await std::move(jackpot);
        if (n.jackpot) FadeTo(n.jackpot->GetOrAdd<OpacityGroup>(), 0, kClears);
        co_await Seconds(kClears);
        ShowNode(n.jackpot, false);
    }
    // Told after the counting, or after the first wait if there was none, so that the lesson does
    // not go on over moving numbers.
    if (Tutorial::IsInTutorial()) Tell(eMsg::eRefreshTutorial);
}

void ry500jiesuan_view::OnClickClose() {
    const auto data = Rummy500Data::Get();
    PlaySound(kCloseSound);
    // The view is closed before the settlement is dropped. From then on a MatchEnd that comes late
    // finds no settlement and opens the match result by itself.
    CloseOverTable(data ? data->mView.Get() : nullptr, {"ry500jiesuan_view"});
    if (data) data->mSettleData = nullptr;
    // The match ended with this round, and MatchEnd left the opening to this place.
    if (TableWeb::IsHere() && data && data->mBigSettleData)
        UIManager::Instance()->OpenView("RummyTowJiesuanResult_view");
}

// --- The points of a match

void rummy500Detail_view::OnCreate() {
    PopPage::OnCreate();
    const ScoreNodes n = kScores.Find(GetNode());
    CloseBy({n.ground, n.close});
    ShowText(n.title, Localization::GetStr("R500_SCORES"));
    // Both are given back in OnRelease; a new id has to be added there too.
    MsgMgr::Instance()->Regist(eMsg::eR500ReapDetail, this);
    MsgMgr::Instance()->Regist(eMsg::eGameOver, this);
}

/// With a true argument it goes by itself.
void rummy500Detail_view::OnShow(const Args& args) {
    constexpr float kGlance = 2;
    PopPage::OnShow(args);
    // The net system sends this on to the server, and the list comes back as eR500ReapDetail to
    // HandleMsg. Until then the sheet shows what it had.
    Tell(eMsg::eR500SendDetail);
    if (args.Flag(0)) After(kGlance, {this, &rummy500Detail_view::Close}).SetOwner(GetNode());
}

void rummy500Detail_view::OnRelease() {
    PopPage::OnRelease();
    for (eMsg id : {eMsg::eR500ReapDetail, eMsg::eGameOver}) MsgMgr::Instance()->UnRegist(id, this);
}

bool rummy500Detail_view::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eGameOver) UIManager::Instance()->CloseView("rummy500Detail_view", this);
    // Gives null when the news carries no scores, so eGameOver passes by without a fill.
    if (const auto* scores = Read<eMsg::eR500ReapDetail>(extra)) Fill(*scores);
    return false;
}

void rummy500Detail_view::Fill(const gin::game::Rummy500ScoreList& scores) {
    const auto& players = scores.perplayerscoreitems();
    // The first player's list sets the number of columns for everybody.
    const int rounds = players.empty() ? 0 : players[0].scorelist_size();
    const ScoreNodes n = kScores.Find(GetNode());
    // After seven rounds the five columns are headed 7, 6, 5, 4 and 3. After two, the last three
    // are hidden.
    for (int k = 0; k < static_cast<int>(kRounds); ++k) {  // the latest first
        Text* round = n.rounds[static_cast<size_t>(k)];
        round->GetNode()->SetActive(k < rounds);
        ShowText(round, Localization::Format("R500_ROUND", rounds - k));
    }
    const auto sum = [](auto& player) {
        return std::accumulate(player.scorelist().begin(), player.scorelist().end(), int64_t{0});
    };
    if (n.panel) {  // as high as its lines
        constexpr float kHead = 206, kLine = 66;
        // Two players give 206 + 66 * 2 = 338. An empty list still gets the height of one line.
        const int lines = std::clamp<int>(players.size(), 1, kRows);
        n.panel->SetSize({n.panel->GetSize().x, kHead + kLine * static_cast<float>(lines)});
    }
    int leader = -1;
    // A later player has to have more, not just as much, so in a tie the first in the list leads.
    for (int i = 0; i < std::min<int>(players.size(), kRows); ++i)
        if (leader < 0 || sum(players[i]) > sum(players[leader])) leader = i;
    for (int i = 0; i < static_cast<int>(kRows); ++i) {
        Node* root = n.rows[static_cast<size_t>(i)];
        if (!root) continue;
        root->SetActive(i < players.size());
        if (i >= players.size()) continue;
        const ScoreRow row = kScoreRow.Find(root);
        const auto& list = players[i].scorelist();
        ShowText(row.name, ShortName(players[i].playername()));
        // Before the first round has points nobody is coloured as the leader.
        for (Text* text : {row.name, row.total}) text->SetColor(rounds && i == leader ? kGood : kEven);
        const bool isOwn = players[i].playername() == GameLobby::Instance()->GetPlayer().headinfo().name();
        root->Get<Image>()->SetSprite(isOwn ? "ui_atlas/common/row_mark" : "ui_atlas/common/row");
        for (int k = 0; k < static_cast<int>(kRounds); ++k) {
            Text* points = row.points[static_cast<size_t>(k)];
            points->GetNode()->SetActive(k < list.size());
            // The list runs from the oldest round to the latest and is read from its end: of 10,
            // -5 and 30 the first column shows 30.
            if (k < list.size()) ShowText(points, std::to_string(list[list.size() - 1 - k]));
        }
        // Sums the whole list, so rounds that no longer have a column still count.
        ShowText(row.total, std::to_string(sum(players[i])));
    }
}

// --- The end of a match

void RummyTowJiesuanResult_view::OnCreate() {
    UIBase::OnCreate();
    HorseLampTips::WaitWhileShown(GetNode());
    const MatchNodes n = kMatch.Find(GetNode());
    for (Node* button : n.leave) ButtonWarp::Get(button, -1)->SetClickFunc(&TableView::AskToLeave);
    for (Node* button : n.again)
        ButtonWarp::Get(button, kClick)->SetClickFunc({this, &RummyTowJiesuanResult_view::PlayAgain});
    // The back key asks about leaving here; simply closing the view would leave a finished match
    // with no way on.
    BackKey::Set(GetNode(), &TableView::AskToLeave);
}

void RummyTowJiesuanResult_view::OnShow(const Args& args) {
    constexpr float kTurn = 6;
    UIBase::OnShow(args);
    // The mark is set in the same step as it is read, so a second showing neither restarts the
    // countdown nor plays the sound again.
    if (std::exchange(mIsFilled, true)) return;  // another view lay over it
    const auto data = Rummy500Data::Get();
    // Stays at -1 unless an item names the own role as winner. A win of 0 gold therefore still
    // shows the winning page.
    int64_t won = -1;
    if (data && data->mBigSettleData)
        for (auto& item : data->mBigSettleData->items())
            if (IsSelf(item.winroleid())) won = item.winlostgold();
    const MatchNodes n = kMatch.Find(GetNode());
    ShowNode(n.pages[0], won >= 0);
    ShowNode(n.pages[1], won < 0);
    PlaySound(won >= 0 ? eSound::eWon : eSound::eLost);
    if (n.gold && won >= 0) {
        // Counts up from 0 to the amount won.
        auto* amount = NumberShowAni::Get(n.gold->GetNode());
        amount->mIsGain_ = true;
        amount->InitFromNum(0);
        amount->SetToNum(won);
        amount->ShowAniOnlyNumber();
    }
    const auto& head = GameLobby::Instance()->GetPlayer().headinfo();
    HeadImgLoad::FreshHead({n.head, false, head.avator(), head.icon()});
    if (n.light) RotateTo(n.light, {0, 0, 360}, kTurn).SetEase(eEase::eLinear).SetLoops(-1);
    // Starting from 10 it shows 9 at once and 0 nine seconds later, and leaves the table in that
    // same step. Further steps go below zero, where !left is false, so the leaving is not
    // repeated.
    auto tick = [this, seconds = n.seconds,
                 left = std::clamp(singleValue::GetInt("Ry500Two_Settle_Time"), 3, 60)]() mutable {
        --left;
        for (Text* label : seconds) ShowText(label, std::to_string(left));
        if (!left) TableWeb::Leave(true);
    };
    // As in the round view, the first step comes before the copy for OnStep is made.
    tick();
    After(1, {}).SetLoops(-1).OnStep(tick).SetOwner(GetNode());
}

/// The next match begins here, with the same rival.
void RummyTowJiesuanResult_view::PlayAgain() {
    // Closing comes first, because the countdown belongs to this view's node and would otherwise
    // take the player from the table.
    UIManager::Instance()->CloseView("RummyTowJiesuanResult_view");
    const auto data = Rummy500Data::Get();
    if (!data) return;
    // Tells MatchEnd not to open this view again, should it come once more; EndResult clears it
    // when the next round begins.
    data->mPlaysOn = true;
    if (data->IsPlayedFor()) Presence::Tell();
}

}  // namespace cr
