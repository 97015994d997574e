/*
 * Fills the two pages that close a round: a short one that names the winner, or offers a way out
 * to a player who is out, and the table of results. Both read `MalayRyData`, and whether
 * `mSettlement` is set decides which face the short page shows. When the results open they send
 * `eMalayRyCloseDownPage`, which closes the short page. They read the whole settlement first, then
 * clear the table behind them, and count down to the same exit that the back key takes.
 */
#include "games/malay/results.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/game_malay.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/tween.h"
#include "games/malay/malay_data.h"
#include "games/malay/malay_view.h"
#include "games/malay/net_system.h"
#include "lobby/game_rules.h"
#include "lobby/horse_lamp.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/gold_offer.h"
#include "table/presence.h"
#include "table/rank_rise.h"
#include "table/result_cards.h"
#include "table/table_view.h"
#include "table/table_web.h"
#include "table/tutorial.h"

namespace cr {
namespace {

using gin::game::S2CPlayerSettleInfo;

// `OnCreate` and `OnRelease` both walk this list, so a message added here is registered and
// unregistered alike. In `HandleMsg` whatever isn't `eFreshUI` closes the page, which a new entry
// would do too.
constexpr eMsg kPopBus[] = {eMsg::eMalayRyCloseDownPage, eMsg::eGameOver, eMsg::eFreshUI};

// Results beyond the fourth player are not shown, and ranks are cut to this range as well.
constexpr int kRows = 4;
const Color kGood = Color::Hex(0x56f561), kBad = Color::Hex(0xfc414d);

struct WinnerNodes {
    Node *stars, *light, *reason, *leave, *stay;
    Image *head, *ribbon;
    Text *title, *words;
};
const ViewNodes<WinnerNodes> kWinner("malayRyJiesuanResult_view",
                                     {{"ViewNode_tr/headNode/stars_tr", &WinnerNodes::stars},
                                      {"ViewNode_tr/headNode/light_tr", &WinnerNodes::light},
                                      {"ViewNode_tr/headNode/mask/headImage_img", &WinnerNodes::head},
                                      {"ViewNode_tr/headNode/ribbon_img", &WinnerNodes::ribbon},
                                      {"ViewNode_tr/headNode/ribbon_img/ribbon_txt", &WinnerNodes::title},
                                      {"ViewNode_tr/why_img", &WinnerNodes::reason},
                                      {"ViewNode_tr/why_txt", &WinnerNodes::words},
                                      {"ViewNode_tr/btnBack_tr", &WinnerNodes::leave},
                                      {"ViewNode_tr/btnStay_tr", &WinnerNodes::stay}});

struct RoundNodes {
    Node *playOn, *gold, *leave, *time;
    Text *title, *seconds, *stake;
    std::array<Node*, kRows> rows;
};
const ViewNodes<RoundNodes> kRound("malayRyJiesuan_view",
                                   {{"constNode/btnPlayAgain_tr", &RoundNodes::playOn},
                                    {"constNode/gold_tr", &RoundNodes::gold},
                                    {"constNode/btnExit_tr", &RoundNodes::leave},
                                    {"constNode/surplusTime_tr", &RoundNodes::time},
                                    {"constNode/title_img/title_txt", &RoundNodes::title},
                                    {"constNode/surplusTime_tr/surplusTimeValue_txt", &RoundNodes::seconds},
                                    {"contentNode/stake_txt", &RoundNodes::stake},
                                    {"contentNode/mask/SingleItem{}_tr", &RoundNodes::rows}});
// The paths are relative to one row. `Fill` passes the root of whichever row it fills, so a node
// must have the same path in all of them.
struct RoundRow {
    Node* own;
    Image *rank, *head;
    Node *winner, *won, *lost, *out, *broke, *discount;
    Text *name, *jokers, *boom, *score, *points, *percent, *house, *gold;
    Node *cards, *badge;
};
const ViewNodes<RoundRow> kRoundRow("malayRyJiesuan_view", "contentNode/mask/SingleItem0_tr",
                                    {{"selfFrame", &RoundRow::own},
                                     {"rank", &RoundRow::rank},
                                     {"head/mask/headImg", &RoundRow::head},
                                     {"head/playerName", &RoundRow::name},
                                     {"result/winner", &RoundRow::winner},
                                     {"result/win", &RoundRow::won},
                                     {"result/lost", &RoundRow::lost},
                                     {"result/out", &RoundRow::out},
                                     {"joker_txt", &RoundRow::jokers},
                                     {"boom_txt", &RoundRow::boom},
                                     {"score_txt", &RoundRow::score},
                                     {"cardsArea/mask", &RoundRow::cards},
                                     {"cardsArea/totalSorce", &RoundRow::badge},
                                     {"cardsArea/totalSorce/label", &RoundRow::points},
                                     {"discount", &RoundRow::discount},
                                     {"discount/label", &RoundRow::percent},
                                     {"surNode", &RoundRow::broke},
                                     {"house_txt", &RoundRow::house},
                                     {"settleSorce", &RoundRow::gold}});

bool IsSelf(const std::string& role) {
    return RoleInfo::Instance()->isSelfId(role);
}

// Takes at most 54 values, strips their extension data, drops what is no card of this game and
// sorts the rest. The stripping comes before `IsMalayCard` and the sort, so both see the bare
// card.
template <class List>
void LayCards(Node* area, Node* points, const List& list) {
    constexpr int kMost = 54;
    // The smaller number keeps the end iterator inside the list: 13 cards give 13, and 300 give
    // 54.
    MalayCards cards(list.begin(), list.begin() + std::min<int>(list.size(), kMost));
    for (CardValue& card : cards) card = strategyUtil::RemoveExtensionData(card);
    std::erase_if(cards, [](CardValue card) { return !IsMalayCard(card); });
    // Suit first, then rank: rank 13 of suit 1 makes 33 and rank 2 of suit 2 makes 42. Ranks have
    // to stay below 20, or suits would mix.
    std::ranges::sort(cards, {}, [](CardValue c) { return GinVodiUtil::GetSuit(c) * 20 + GinVodiUtil::GetRank(c); });
    LayResultCards(area, points, cards);
}

}  // namespace

std::string MalayWinner(const gin::game::S2CGameSettle& settle) {
    // Only the `Winner` flag counts here, not `Win`, which the results show with a mark of its
    // own.
    for (auto& player : settle.players())
        if (player.winflag() == S2CPlayerSettleInfo::Winner) return player.role();
    return "";
}

// --- Who has won

void malayRyJiesuanResult_view::OnCreate() {
    PopPage::OnCreate();
    const WinnerNodes n = kWinner.Find(GetNode());
    CloseBy({n.stay});
    ButtonWarp::Get(n.leave, kCloseSound)->SetClickFunc([this] {
        // While the link is cut, nobody knows whether the price still holds that stands here.
        TableWeb::IsIn() ? MalayRyNetSystem::AskToLeave() : TableView::AskToLeave();
        Dismiss();
    });
    for (eMsg id : kPopBus) MsgMgr::Instance()->Regist(id, this);
}

void malayRyJiesuanResult_view::OnRelease() {
    PopPage::OnRelease();
    // The bus was given a plain pointer to this page, so each registration of `OnCreate` is taken
    // back here.
    for (eMsg id : kPopBus) MsgMgr::Instance()->UnRegist(id, this);
}

bool malayRyJiesuanResult_view::HandleMsg(int, eMsg id, const Extra&) {
    if (id == eMsg::eFreshUI)
        FreshPrice();
    else
        UIManager::Instance()->CloseView("malayRyJiesuanResult_view", this);
    return false;
}

/// It grows with the multiplier: whoever was about to leave reads the new one first. With the round it is gone.
void malayRyJiesuanResult_view::FreshPrice() {
    constexpr float kReads = 1.5f;
    const auto data = MalayRyData::Get();
    // The price stays at -1 on the page that names a winner, so a refresh changes nothing there.
    if (mPrice < 0 || !data) return;
    // Once the round is settled there is no price of leaving any more, so the offer goes.
    if (data->mSettlement) return UIManager::Instance()->CloseView("malayRyJiesuanResult_view", this);
    const int64_t price = data->GetLeavingPrice();
    // Stores the new price and compares the old one: 340 to 680 goes on, while 680 to 680 returns
    // and doesn't lock the button again.
    if (std::exchange(mPrice, price) == price) return;
    ShowPrice();
    auto* leave = ButtonWarp::Get(kWinner.Find(GetNode()).leave, kCloseSound);
    leave->SetBtnState(ButtonWarp::eDisable);
    // A timer from an earlier rise would unlock too soon: with rises at 0 and 1 second the button
    // must wait until 2.5, not 1.5.
    mReads.Kill();
    mReads = After(kReads, [leave] { leave->SetBtnState(ButtonWarp::eNormal); }).SetOwner(leave->GetNode());
}

void malayRyJiesuanResult_view::ShowPrice() {
    ShowText(kWinner.Find(GetNode()).words, Localization::Format("MALAY_OUT_WHY", Amount(mPrice)));
}

void malayRyJiesuanResult_view::OnShow(const Args& args) {
    constexpr float kSeen = 4, kFade = 1, kTurn = 3;
    PopPage::OnShow(args);
    const auto data = MalayRyData::Get();
    if (!data) return;
    // Without a settlement the round is still running, so the page can only be about the player
    // being out.
    const bool isOut = !data->mSettlement;
    // May be null, when nobody has won or the winner isn't known at the table. The head is then
    // left as it is and the name stays empty.
    const auto* player = isOut ? data->GetSelf() : data->Find(MalayWinner(*data->mSettlement));
    const bool isOwn = player && IsSelf(player->RoleId());
    const WinnerNodes n = kWinner.Find(GetNode());
    if (player) {
        const auto& head = player->Info().headinfo();
        HeadImgLoad::FreshHead({n.head, false, head.avator(), head.icon()});
    }
    for (Node* part : {n.leave, n.stay, n.reason}) ShowNode(part, isOut);
    for (Node* part : {n.stars, n.light}) ShowNode(part, !isOut);
    n.ribbon->SetSprite(isOut ? "ui_atlas/common/ribbon_grey" : "ui_atlas/common/ribbon_gold");
    n.title->SetColor(Color::Hex(isOut ? 0xfff6e2 : 0x43260f));
    ShowText(n.title, Localization::GetStr(isOut ? "MALAY_YOU_OUT" : isOwn ? "JS_ROUND_WON" : "SIGN_WINNER"));
    // Returns before the timer below: the offer waits for a choice or a closing message, while the
    // winner's page goes after 4 seconds.
    if (isOut) {
        mPrice = data->GetLeavingPrice();
        return ShowPrice();
    }
    ShowText(n.words, player && !isOwn ? player->Info().headinfo().name() : "");
    PlaySound(isOwn ? eSound::eWon : eSound::eLost);
    if (auto* stars = n.stars->Get<OpacityGroup>()) {
        stars->SetAlpha(0);
        FadeTo(stars, 1, kFade).SetLoops(-1, eLoop::eYoyo);
    }
    // A full turn at even speed ends where it began, so the endless loop shows no jolt.
    RotateTo(n.light, {0, 0, 360}, kTurn).SetEase(eEase::eLinear).SetLoops(-1);
    After(kSeen, {this, &malayRyJiesuanResult_view::Dismiss}).SetOwner(GetNode());
}

// --- What it has brought

void malayRyJiesuan_view::OnCreate() {
    UIBase::OnCreate();
    HorseLampTips::WaitWhileShown(GetNode());
    const RoundNodes n = kRound.Find(GetNode());
    // The back key goes on to the next round here; it doesn't leave the table.
    BackKey::Set(GetNode(), {this, &malayRyJiesuan_view::OnClickPlayAgain}, {n.playOn});
    ButtonWarp::Get(n.leave, -1)->SetClickFunc(&TableView::AskToLeave);
    const auto data = MalayRyData::Get();
    if (const auto* self = data ? data->GetSelf() : nullptr; self && self->mIsAuto) GetNode()->Add<Presence>();
}

void malayRyJiesuan_view::OnShow(const Args& args) {
    constexpr float kRead = 4;
    UIBase::OnShow(args);
    Tell(eMsg::eMalayRyCloseDownPage);
    const auto data = MalayRyData::Get();
    // A running countdown means that the page was filled before. Filling it again would read a
    // table already cleared and start a second ticker.
    if (mSurTime || !data || !data->mSettlement) return;  // another view lay over it
    PlaySound(eSound::eGoldCounted);
    ShowRankRise();
    const auto settle = data->mSettlement;
    const RoundNodes n = kRound.Find(GetNode());
    // Three players fill three rows. `Fill` switches on the rows it uses, and the others are not
    // touched.
    for (int i = 0; i < std::min(settle->players_size(), kRows); ++i)
        Fill(n.rows[static_cast<size_t>(i)], settle->players(i), settle->boom());
    for (Node* part : {n.playOn, n.leave, n.time})
        ShowNode(part, !Tutorial::IsInTutorial());  // a lesson has a way out of its own
    if (Tutorial::IsInTutorial()) After(kRead, [] { Tell(eMsg::eTutorialTriggerFromLocal); }).SetOwner(GetNode());
    GoldOffer::Show(n.gold, n.playOn);
    ShowStake(n.stake, true);
    // Rows, stake and title are all done before `ClearTable`; whatever else needs the round's data
    // belongs above that call too.
    const std::string winner = MalayWinner(*settle);
    ShowRoundTitle(n.title, IsSelf(winner), "TIPS_PJ_015");
    // Behind this view the table is made ready.
    data->ClearTable();
    // Sent after the clearing, so that whoever redraws finds the empty table and not the round
    // just played.
    Tell(eMsg::eFreshUI);
    Tell(eMsg::eFreshPlayer);
    // A setting of 0 gives 3 and one of 600 gives 60. The lower bound also matters because 0 in
    // `mSurTime` stands for a countdown that hasn't begun.
    mSurTime = std::clamp(singleValue::GetInt("RUMMY_500_JIESUAN_TIME"), 3, 60);
    // Counts down before it shows: from 10 the first call writes 9, the tenth writes 0, and the
    // next one, ten seconds after the first, plays on. In a tutorial it stops at 0 and the page
    // stays.
    const auto tick = [this, seconds = n.seconds] {
        if (mSurTime)
            ShowText(seconds, std::to_string(--mSurTime));
        else if (!Tutorial::IsInTutorial())
            OnClickPlayAgain();
    };
    After(1, {}).SetLoops(-1).OnStep(tick).SetOwner(GetNode());
    // The first tick comes at once, or the number would wait a second for its first value.
    tick();
}

void malayRyJiesuan_view::Fill(Node* root, const S2CPlayerSettleInfo& player, int boom) {
    if (!root) return;
    const RoundRow row = kRoundRow.Find(root);
    // Used without a check, since `OnShow` has already returned if there is no data.
    const auto data = MalayRyData::Get();
    const auto* known = data->Find(player.role());
    const auto flag = player.winflag();
    root->SetActive(true);
    root->Get<Image>()->SetSprite(flag == S2CPlayerSettleInfo::Winner ? "ui_atlas/jiesuan/js_green"
                                                                      : "ui_atlas/jiesuan/js_grey");
    ShowNode(row.own, IsSelf(player.role()));
    // Ranks count from 0 and the pictures from 1: rank 0 takes `flag_1`, and a rank of 7 is cut to
    // 3 and takes `flag_4`.
    row.rank->SetSprite(fmt::format("ui_atlas/malay/flag_{}", std::clamp(player.rank(), 0, kRows - 1) + 1));
    // Name and head come from the table's players, everything else from the settlement, so the row
    // of an unknown player still gets its numbers.
    if (known) {
        const auto& head = known->Info().headinfo();
        ShowText(row.name, head.name());
        HeadImgLoad::FreshHead({row.head, false, head.avator(), head.icon()});
    }
    ShowNode(row.out, flag == S2CPlayerSettleInfo::Out);
    ShowNode(row.winner, flag == S2CPlayerSettleInfo::Winner);
    ShowNode(row.won, flag == S2CPlayerSettleInfo::Win);
    // `Normal` has no mark of its own and is shown as lost.
    ShowNode(row.lost, flag == S2CPlayerSettleInfo::Lost || flag == S2CPlayerSettleInfo::Normal);
    ShowText(row.jokers, std::to_string(player.jokernum()));
    ShowText(row.boom, fmt::format("X {}", boom));
    ShowText(row.score, std::to_string(player.score()));
    ShowNode(row.discount, player.percentage() >= 1);
    ShowText(row.percent, fmt::format("{}%", player.percentage()));
    ShowNode(row.broke, player.isbankrupted());
    // A share of 50 with -50 gold explains the smaller loss; a bankrupt player gets the `broke`
    // mark and no such line.
    const bool paysLess = player.percentage() >= 1 && player.lostgold() < 0 && !player.isbankrupted();
    if (paysLess) ShowText(row.house, Localization::Format("MALAY_SECOND", player.percentage()));
    // One line serves two cases. A loss at a reduced share has just written its own text; a gain
    // shows the text that the view already holds, except in a tutorial.
    row.house->GetNode()->SetActive(paysLess || (player.lostgold() > 0 && !Tutorial::IsInTutorial()));
    row.gold->SetText((player.lostgold() > 0 ? "+" : "") + Amount(player.lostgold()));
    // A result of 0 gets no plus and is red like a loss; 1 is the first green one.
    row.gold->SetColor(player.lostgold() < 1 ? kBad : kGood);
    ShowText(row.points, std::to_string(player.point()));
    LayCards(row.cards, row.badge, player.cards());
}

// The back key and the end of the countdown both arrive here, so this has to work without a tap.
// Data or view may already be gone, and null is then passed on.
void malayRyJiesuan_view::OnClickPlayAgain() {
    PlaySound(kCloseSound);
    const auto data = MalayRyData::Get();
    if (data && data->mView) data->mView->mBanner.Show("TIPS_PJ_017");
    CloseOverTable(data ? data->mView.Get() : nullptr, {"malayRyJiesuan_view"});
}

}  // namespace cr
