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
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/template.h"
#include "games/rummy500/entries.h"
#include "games/rummy500/rummy500_data.h"
#include "games/rummy500/rummy500_view.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/game_rules.h"
#include "lobby/horse_lamp.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/jackpot.h"
#include "table/rank_rise.h"
#include "table/result_cards.h"
#include "table/share_link.h"
#include "table/tutorial.h"

namespace cr {
namespace {

constexpr size_t kRows = 4, kRounds = 5, kLongestName = 24;
const Color kGood = Color::Hex(0x2f8f57), kBad = Color::Hex(0xc4202e), kEven = Color::Hex(0x43260f);
enum { eWin, eLost, eDraw };

const ViewPaths kSettlePaths("prefab/ui/ry500jiesuan_view",
                             {"constNode/btnClose_tr",
                              "constNode/btnShare_tr",
                              "contentNode/goal_txt",
                              "contentNode/stake_txt",
                              "contentNode/laid_txt",
                              "contentNode/left_txt",
                              "contentNode/score_txt",
                              "contentNode/total_txt",
                              "constNode/surplusTime_tr/surplusTimeValue_txt",
                              "constNode/title_img/title_txt",
                              "JackpotNode/goldParent",
                              "contentNode/mask/SingleItem0_tr",
                              "contentNode/mask/SingleItem3_tr",
                              "contentNode/mask/SingleItem0_tr/own",
                              "contentNode/mask/SingleItem0_tr/head/mask/headImg",
                              "contentNode/mask/SingleItem0_tr/head/playerName",
                              "contentNode/mask/SingleItem0_tr/winNode/mask",
                              "contentNode/mask/SingleItem0_tr/winNode/totalSorce/score",
                              "contentNode/mask/SingleItem0_tr/lostNode/mask",
                              "contentNode/mask/SingleItem0_tr/lostNode/totalSorce/score",
                              "contentNode/mask/SingleItem0_tr/singleScore",
                              "contentNode/mask/SingleItem0_tr/allScore",
                              "contentNode/mask/SingleItem0_tr/winGold",
                              "contentNode/mask/SingleItem0_tr/coin",
                              "contentNode/mask/SingleItem0_tr/house_txt",
                              "contentNode/mask/SingleItem0_tr/result",
                              "contentNode/mask/SingleItem0_tr/gone"});
const ViewPaths kDetailPaths("prefab/ui/rummy500Detail_view",
                             {"bgmask_tr", "ViewNode_tr/icon_close_tr", "ViewNode_tr/title_txt",
                              "ViewNode_tr/c_rank_tr/rankingInfo/round1_txt",
                              "ViewNode_tr/c_rank_tr/rankingInfo/round5_txt",
                              "ViewNode_tr/c_rank_tr/rank_item1_tr/name", "ViewNode_tr/c_rank_tr/rank_item4_tr/point5",
                              "ViewNode_tr/c_rank_tr/rank_item4_tr/total"});
#define WON "ViewNode_tr/normalWinNode_tr/"
#define LOST "ViewNode_tr/normalLostAndSpWinNode_tr/"
const ViewPaths kResultPaths("prefab/ui/RummyTowJiesuanResult_view",
                             {WON "headNode/light_tr", WON "headNode/mask/headImage_img",
                              WON "valuePoint/normalWinCoins_txt", WON "btnLeaveNormalWin_tr/surplusLabel",
                              WON "btnBackNormalWin_tr", LOST "btnLeave_tr/surplusLabel", LOST "btnNewGame_tr"});

bool IsSelf(const std::string& role) {
    return RoleInfo::Instance()->isSelfId(role);
}

int64_t GetScore(const gin::game::PersianRummySettleItem& item) {
    return int64_t{item.winscore()} + item.lostscore();
}

/// What a loser has paid for; 0: for something else, or not in full.
int64_t GetPointsBehind(const gin::game::PersianRummySettleItem& item) {
    const auto match = GinEntryUtil::mMatchInfo();
    const auto settle = Rummy500Data::Get()->mSettleData;
    if (!match || !settle || Rummy500Data::Get()->mIsMatch) return 0;
    const int64_t stake = match->game_detail().point2glod(), paid = -int64_t{item.winlostgold()};
    if (stake <= 0 || paid <= 0 || paid % stake) return 0;
    for (auto& winner : settle->items())
        if (winner.resulttype() == eWin && GetScore(winner) - GetScore(item) == paid / stake) return paid / stake;
    return 0;
}

std::string ShortName(const std::string& name) {
    constexpr size_t kWhole = 12, kShort = 10;
    const std::string whole = PlayerName(name, kWhole);
    return PlayerName(name, kWhole + 1) == whole ? whole : OneLine(name, kShort) + "...";
}

/// With what they count; no cards, no badge. Returns the seconds until they lie there.
template <class List>
float LayCards(Node* group, const List& list, int points) {
    constexpr int kMost = 54;
    R500Cards cards(list.begin(), list.begin() + std::min<int>(list.size(), kMost));
    for (CardValue& card : cards) card = strategyUtil::RemoveExtensionData(card);
    std::erase_if(cards, std::not_fn(IsR500Card));
    Node* area = group ? group->Find("mask") : nullptr;
    if (!area || cards.empty()) return 0;
    ShowPart(group, "totalSorce", true);
    ShowText(group, "totalSorce/score", std::to_string(points));
    return LayResultCards(area, group->Find("totalSorce"), cards);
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
    BackKey::Set(GetNode(), {this, &ry500jiesuan_view::OnClickClose}, {"constNode/btnClose_tr"});
    ShareLink::Bind(GetNode()->Find("constNode/btnShare_tr"));
}

void ry500jiesuan_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    const auto data = Rummy500Data::Get();
    const auto settle = data ? data->mSettleData : nullptr;
    ShowPart(GetNode(), "JackpotNode", false);  // another view may have cut it short
    if (mIsFilled || !settle) return;
    mIsFilled = true;
    ShowRankRise().SetOwner(GetNode());
    std::string title = "R500_OVER";
    const int rows = std::min<int>(settle->items_size(), kRows);
    if (Node* content = GetNode()->Find("contentNode")) {  // fewer rows stand lower
        constexpr float kLower = 50;
        content->SetLocalPosition({0, kLower * static_cast<float>(rows - static_cast<int>(kRows)), 0});
    }
    ShareRoom(*settle);
    for (const char* path : {"constNode/btnClose_tr", "constNode/surplusTime_tr"})  // a lesson has a way out of its own
        ShowPart(GetNode(), path, !Tutorial::IsInTutorial());
    ShowStake(GetNode(), !data->mIsMatch);
    ShowPart(GetNode(), "contentNode/goal_txt", data->mIsMatch && !data->mBigSettleData);
    float landed = 0;
    for (int i = 0; i < rows; ++i) {
        const auto& item = settle->items(i);
        landed = std::max(landed, Fill(GetNode()->Find(fmt::format("contentNode/mask/SingleItem{}_tr", i)), item));
        if (!IsSelf(item.role())) continue;
        PlaySound(item.resulttype() == eWin ? eSound::eWon : eSound::eLost);
        if (item.resulttype() == eWin) title = "JS_WON";
    }
    ShowText(GetNode(), "constNode/title_img/title_txt", Localization::GetStr(title));
    StartRoutine(CountGold(settle, landed));
    // Behind this view the table is made ready.
    data->ClearTable();
    if (data->mView && !data->mBigSettleData) data->mView->ShowBanner("TIPS_PJ_017");
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshUI);
    auto tick = [this, left = std::clamp(singleValue::GetInt("RUMMY_500_JIESUAN_TIME"), 3, 60)]() mutable {
        if (left)
            ShowText(GetNode(), "constNode/surplusTime_tr/surplusTimeValue_txt", std::to_string(--left));
        else if (!Tutorial::IsInTutorial())
            OnClickClose();
    };
    tick();
    After(1, {}).SetLoops(-1).OnStep(tick).SetOwner(GetNode());
}

/// What lay on the table and what was left get as much room as their longest rows need. A match has no gold to show.
void ry500jiesuan_view::ShareRoom(const gin::game::PersianRummyEnd& settle) {
    constexpr float kLeft = 168, kGap = 8, kRoom = 640, kGold = 130;
    constexpr int kFewest = 5, kBadge = 5;  // as wide as so many cards that lie close
    int laid = kFewest, left = kFewest;
    for (auto& item : settle.items()) {
        laid = std::max(laid, item.wincards_size());
        left = std::max(left, item.lostcards_size());
    }
    const float more = Rummy500Data::Get()->mIsMatch ? kGold : 0, room = kRoom + more;
    const float first = room * static_cast<float>(laid + kBadge) / static_cast<float>(laid + left + 2 * kBadge);
    const auto place = [](Node* node, float x, float width) {
        if (!node) return;
        node->SetAnchoredPosition(Mirrored::Place(node, {x, node->GetAnchoredPosition().y}));
        node->SetSize({width, node->GetSize().y});
    };
    const auto fit = [&](Node* at, const char* laidPath, const char* leftPath, const char* score, const char* total) {
        if (!at) return;
        place(at->Find(laidPath), kLeft, first);
        place(at->Find(leftPath), kLeft + first + kGap, room - first);
        for (const char* path : {score, total})
            if (Node* number = at->Find(path))
                place(number, Mirrored::Place(number, number->GetAnchoredPosition()).x + more, number->GetSize().x);
    };
    fit(GetNode()->Find("contentNode"), "laid_txt", "left_txt", "score_txt", "total_txt");
    for (size_t i = 0; i < kRows; ++i)
        fit(GetNode()->Find(fmt::format("contentNode/mask/SingleItem{}_tr", i)), "winNode", "lostNode", "singleScore",
            "allScore");
}

float ry500jiesuan_view::Fill(Node* row, const gin::game::PersianRummySettleItem& item) {
    if (!row) return 0;
    const bool isMatch = Rummy500Data::Get()->mIsMatch;
    const int64_t gold = item.winlostgold(), score = GetScore(item);
    const auto sign = [](int64_t n) { return n > 0 ? kGood : n < 0 ? kBad : kEven; };
    row->SetActive(true);
    const bool isKnown = item.resulttype() >= eWin && item.resulttype() <= eDraw;
    if (!isKnown) LogError("data is error !!!");
    const Outcome& outcome = kOutcomes[isKnown ? item.resulttype() : eDraw];
    row->Get<Image>()->SetSprite(outcome.ground);
    ShowPart(row, "own", IsSelf(item.role()));
    if (auto* mark = row->Find<Image>("result"); mark && isKnown && !isMatch && !item.isescape()) {
        mark->SetSprite(outcome.sign);
        mark->GetNode()->SetActive(true);
    }
    ShowPart(row, "gone", item.isescape());
    ShowText(row, "head/playerName", PlayerName(item.name(), kLongestName));
    HeadImgLoad::FreshHead({row->Find<Image>("head/mask/headImg"), false, item.avator(), item.icon()});
    ShowText(row, "singleScore", std::to_string(score));
    ShowText(row, "allScore", std::to_string(item.finalscore()));
    ShowText(row, "winGold", (gold > 0 ? "+" : "") + Amount(gold));
    ShowPart(row, "winGold", !isMatch);
    ShowPart(row, "coin", !isMatch);
    ShowPart(row, "house_txt", !isMatch && gold > 0 && !Tutorial::IsInTutorial());
    if (const int64_t behind = GetPointsBehind(item)) {
        ShowText(row, "house_txt", Localization::Format("R500_BEHIND", behind));
        ShowPart(row, "house_txt", true);
    }
    for (auto [path, amount] : {std::pair{"singleScore", score}, std::pair{"winGold", gold}})
        if (auto* text = row->Find<Text>(path)) text->SetColor(sign(amount));
    return std::max(LayCards(row->Find("winNode"), item.wincards(), item.winscore()),
                    LayCards(row->Find("lostNode"), item.lostcards(), item.lostscore()));
}

/// The own gold, once the rows have been seen. There is none in a match, in a draw, and for who has watched.
Routine ry500jiesuan_view::CountGold(std::shared_ptr<const gin::game::PersianRummyEnd> settle, float landed) {
    constexpr float kSeen = 1, kClears = .2f;
    const bool isMatch = Rummy500Data::Get()->mIsMatch;
    co_await Seconds(landed + kSeen);
    Node *panel = GetNode()->Find("JackpotNode"), *layer = GetNode()->Find("JackpotNode/goldParent");
    const gin::game::PersianRummySettleItem* own = nullptr;
    std::vector<Vec2> winners;
    for (int i = 0; layer && i < std::min<int>(settle->items_size(), kRows); ++i) {
        const auto& item = settle->items(i);
        const Node* coin = GetNode()->Find(fmt::format("contentNode/mask/SingleItem{}_tr/coin", i));
        if (IsSelf(item.role()))
            own = &item;
        else if (coin && item.resulttype() == eWin)
            winners.emplace_back(layer->ToLocal(coin->ToWorld(Vec3(coin->GetRect().Center(), 0))));
    }
    if (own && own->resulttype() != eDraw && !isMatch) {
        const int64_t gold = std::abs(int64_t{own->winlostgold()});
        Routine jackpot = ShowJackpot(Ref(panel), own->resulttype() == eWin, gold, winners);
        co_await std::move(jackpot);
        if (panel) FadeTo(panel->GetOrAdd<OpacityGroup>(), 0, kClears);
        co_await Seconds(kClears);
        ShowPart(GetNode(), "JackpotNode", false);
    }
    if (Tutorial::IsInTutorial()) Tell(eMsg::eRefreshTutorial);
}

void ry500jiesuan_view::OnClickClose() {
    const auto data = Rummy500Data::Get();
    PlaySound(kCloseSound);
    UIManager::Instance()->CloseView("ry500jiesuan_view");
    if (data) data->mSettleData = nullptr;
    if (TableWeb::IsHere() && data && data->mBigSettleData)
        UIManager::Instance()->OpenView("RummyTowJiesuanResult_view");
}

// --- The points of a match

void rummy500Detail_view::OnCreate() {
    PopPage::OnCreate();
    CloseBy({"bgmask_tr", "ViewNode_tr/icon_close_tr"});
    ShowText(GetNode(), "ViewNode_tr/title_txt", Localization::GetStr("R500_SCORES"));
    MsgMgr::Instance()->Regist(eMsg::eR500ReapDetail, this);
    MsgMgr::Instance()->Regist(eMsg::eGameOver, this);
}

/// With a true argument it goes by itself.
void rummy500Detail_view::OnShow(const Args& args) {
    constexpr float kGlance = 2;
    PopPage::OnShow(args);
    MsgMgr::Instance()->SendMsg(0, eMsg::eR500SendDetail);
    if (args.Flag(0)) After(kGlance, {this, &rummy500Detail_view::Close}).SetOwner(GetNode());
}

void rummy500Detail_view::OnRelease() {
    PopPage::OnRelease();
    for (eMsg id : {eMsg::eR500ReapDetail, eMsg::eGameOver}) MsgMgr::Instance()->UnRegist(id, this);
}

bool rummy500Detail_view::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eGameOver) UIManager::Instance()->CloseView("rummy500Detail_view", this);
    if (const auto* scores = extra.As<gin::game::Rummy500ScoreList>()) Fill(*scores);
    return false;
}

void rummy500Detail_view::Fill(const gin::game::Rummy500ScoreList& scores) {
    const auto& players = scores.perplayerscoreitems();
    const int rounds = players.empty() ? 0 : players[0].scorelist_size();
    for (int k = 1; k <= static_cast<int>(kRounds); ++k) {
        const std::string path = fmt::format("ViewNode_tr/c_rank_tr/rankingInfo/round{}_txt", k);
        ShowPart(GetNode(), path, k <= rounds);
        ShowText(GetNode(), path, Localization::Format("R500_ROUND", rounds - k + 1));
    }
    const auto sum = [](auto& player) {
        return std::accumulate(player.scorelist().begin(), player.scorelist().end(), int64_t{0});
    };
    if (Node* panel = GetNode()->Find("ViewNode_tr")) {  // as high as its lines
        constexpr float kHead = 206, kLine = 66;
        const int lines = std::clamp<int>(players.size(), 1, kRows);
        panel->SetSize({panel->GetSize().x, kHead + kLine * static_cast<float>(lines)});
    }
    int leader = -1;
    for (int i = 0; i < std::min<int>(players.size(), kRows); ++i)
        if (leader < 0 || sum(players[i]) > sum(players[leader])) leader = i;
    for (int i = 0; i < static_cast<int>(kRows); ++i) {
        Node* row = GetNode()->Find(fmt::format("ViewNode_tr/c_rank_tr/rank_item{}_tr", i + 1));
        if (!row) continue;
        row->SetActive(i < players.size());
        if (i >= players.size()) continue;
        const auto& list = players[i].scorelist();
        ShowText(row, "name", ShortName(players[i].playername()));
        if (auto* name = row->Find<Text>("name")) name->SetColor(rounds && i == leader ? kGood : kEven);
        const bool isOwn = players[i].playername() == GameLobby::Instance()->GetPlayer().headinfo().name();
        row->Get<Image>()->SetSprite(isOwn ? "ui_atlas/common/row_mark" : "ui_atlas/common/row");
        for (int k = 1; k <= static_cast<int>(kRounds); ++k) {
            const std::string path = fmt::format("point{}", k);
            ShowPart(row, path, k <= list.size());
            if (k <= list.size()) ShowText(row, path, std::to_string(list[list.size() - k]));
        }
        ShowText(row, "total", std::to_string(sum(players[i])));
    }
}

// --- The end of a match

void RummyTowJiesuanResult_view::OnCreate() {
    UIBase::OnCreate();
    HorseLampTips::WaitWhileShown(GetNode());
    const auto bind = [this](const char* path, void (RummyTowJiesuanResult_view::*click)()) {
        ButtonWarp::Get(GetNode()->Find(path), kClick)->SetClickFunc({this, click});
    };
    for (const char* path : {WON "btnLeaveNormalWin_tr", LOST "btnLeave_tr"})
        bind(path, &RummyTowJiesuanResult_view::Leave);
    for (const char* path : {WON "btnBackNormalWin_tr", LOST "btnNewGame_tr"})
        bind(path, &RummyTowJiesuanResult_view::PlayAgain);
    BackKey::Set(GetNode(), {this, &RummyTowJiesuanResult_view::Leave});
}

void RummyTowJiesuanResult_view::OnShow(const Args& args) {
    constexpr float kTurn = 6;
    UIBase::OnShow(args);
    if (std::exchange(mIsFilled, true)) return;                                 // another view lay over it
    GameChoice::Get().GetGameChipsDataCarry(PlayMethodType::Play_Rummy500Tow);  // for the next match
    const auto data = Rummy500Data::Get();
    int64_t won = -1;
    if (data && data->mBigSettleData)
        for (auto& item : data->mBigSettleData->items())
            if (IsSelf(item.winroleid())) won = std::abs(int64_t{item.winlostgold()});
    ShowPart(GetNode(), "ViewNode_tr/normalWinNode_tr", won >= 0);
    ShowPart(GetNode(), "ViewNode_tr/normalLostAndSpWinNode_tr", won < 0);
    PlaySound(won >= 0 ? eSound::eWon : eSound::eLost);
    if (auto* coins = GetNode()->Find<Text>(WON "valuePoint/normalWinCoins_txt"); coins && won >= 0) {
        auto* amount = NumberShowAni::Get(coins->GetNode());
        amount->InitFromNum(0);
        amount->SetToNum(won);
        amount->ShowAniOnlyNumber();
    }
    const auto& head = GameLobby::Instance()->GetPlayer().headinfo();
    HeadImgLoad::FreshHead(
        {GetNode()->Find<Image>(WON "headNode/mask/headImage_img"), false, head.avator(), head.icon()});
    if (Node* light = GetNode()->Find(WON "headNode/light_tr"))
        RotateTo(light, {0, 0, 360}, kTurn).SetEase(eEase::eLinear).SetLoops(-1);
    auto tick = [this, left = std::clamp(singleValue::GetInt("Ry500Two_Settle_Time"), 3, 60)]() mutable {
        --left;
        for (const char* path : {WON "btnLeaveNormalWin_tr/surplusLabel", LOST "btnLeave_tr/surplusLabel"})
            ShowText(GetNode(), path, std::to_string(left));
        if (!left) Leave();
    };
    tick();
    After(1, {}).SetLoops(-1).OnStep(tick).SetOwner(GetNode());
}

void RummyTowJiesuanResult_view::Leave() {
    TableWeb::Leave(true);
}

void RummyTowJiesuanResult_view::PlayAgain() {
    TableWeb::Leave(true);
    GinEntryUtil::EnterAgain(PlayMethodType::Play_Rummy500Tow);
}

}  // namespace cr
