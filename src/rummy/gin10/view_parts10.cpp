/*
 * Fits the shared parts of the rummy table to a game of two: heads, buttons, the own gold and the
 * panel in the middle. They keep little of their own and read the state from Gin10Rummy through
 * Game() whenever a click or a message comes in. The buttons pass the player's wishes back to it,
 * while the gold and the middle panel redraw from current data on the messages they listen to.
 */
#include "rummy/gin10/view_parts10.h"

#include <algorithm>

#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/number_show.h"
#include "core/view_nodes.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/game_rules.h"
#include "lobby/help_pages.h"
#include "lobby/view_parts.h"
#include "table/tutorial.h"
#include "table/way_out.h"

namespace cr {
namespace {

/// Over buttons that only name an order.
struct SortNodes {
    Node* word;
};
const ViewNodes<SortNodes> kSort("game_view", {{"firstView_tr/HeadParent_tr/sort_txt", &SortNodes::word}});

struct CenterNodes {
    Text *stake, *jackpot;
    std::array<Text*, 2> scores, targets;  ///< the own player's, the other's
};
// The braces are filled with the two words in turn, so index 0 is SelfScore_txt and index 1
// RivalScore_txt. Fill() relies on that order when it writes the scores.
const ViewNodes<CenterNodes> kCenter(
    "gin10game_center", {{"Bet_txt", &CenterNodes::stake},
                         {"JackPot_txt", &CenterNodes::jackpot},
                         {"{}Score_txt", &CenterNodes::scores, {"Self", "Rival"}},
                         {"{0}Score_txt/{0}ScoreDenominator_txt", &CenterNodes::targets, {"Self", "Rival"}}});

// Dereferences the instance without a check, so it must exist whenever one of these parts is
// called.
Gin10Rummy& Game() {
    return *Gin10Rummy::Instance();
}

}  // namespace

// --- Heads

void Gin10Head::posHead() {
    if (!Game().mSelfPlayer()) return;
    constexpr size_t kOpposite = 3;
    // Index 0 is the own head and index 1 the rival's, wherever the server seats them;
    // GetHeadInfoByPos() counts on exactly these two.
    mHeadInfos.resize(2);
    Place(0, 0);
    Place(1, kOpposite);
}

GameViewHeadInfo* Gin10Head::GetHeadInfoByPos(int pos) const {
    const auto self = Game().mSelfPlayer();
    if (mHeadInfos.empty() || !self) return nullptr;
    // The comparison is the index: with the own player at position 2, position 2 gives 0 and any
    // other position gives 1.
    return mHeadInfos[self->GetPos() != pos];
}

GameViewHeadInfo* Gin10Head::GetHeadInfoById(std::string_view roleId) const {
    if (const auto player = Game().GetPlayerById(roleId)) return GetHeadInfoByPos(player->GetPos());
    LogError("此局中没有对应的角色:{}", roleId);
    return nullptr;
}

// --- Buttons

void Gin10BtnsListener::RegistBtnEvent() {
    RummyBtnsListener::RegistBtnEvent();
    auto& help = mView->mNodes.GinHelpBtn_tr;
    if (!help) return;
    Bind(help, [] { OpenRules(eRulesPage::eGin); });
    if (Node* history = mView->mNodes.RecordBtn_tr.Get()) {  // beside the menu, as at every table
        help->SetParent(history->GetParent(), false);
        // The index is counted among the history button's siblings, so the help button has to be
        // under the same parent first.
        help->SetSiblingIndex(history->GetSiblingIndex() + 1);
    }
    help->SetActive(true);
}

void Gin10BtnsListener::EnableOnlyRunningBtns(bool enable) {
    RummyBtnsListener::EnableOnlyRunningBtns(enable);
    // Comes after the base has switched its buttons, so that the state of the game has the last
    // word on changing tables.
    FreshSwitchBtn();
}

void Gin10BtnsListener::OnMsg(eMsg id, const Extra& extra) {
    RummyBtnsListener::OnMsg(id, extra);
    if (id == eMsg::eNotifyGameBegin) FreshSwitchBtn();
}

/// Until a rival has come. Then both play to the end.
void Gin10BtnsListener::FreshSwitchBtn() {
    if (auto* change = mView->getButton(mView->mNodes.BtnSwitchTable_tr.Get()))
        change->SetBtnState(Game().isGameIn() ? ButtonWarp::eDisable : ButtonWarp::eNormal);
}

void Gin10BtnsListener::SetBtnText() {
    auto& n = mView->mNodes;
    auto set = [](Text* text, const std::string& words) {
        if (text) text->SetText(words);
    };
    set(n.declareTime_txt.Get(), "");
    if (n.Start_tr) set(n.Start_tr->GetInChildren<Text>(true), Localization::GetStr("SHARED_26"));
    if (n.Sort_tr) set(n.Sort_tr->GetInChildren<Text>(true), Localization::GetStr("R500_BY_SUIT"));
    if (n.Group_tr) set(n.Group_tr->GetInChildren<Text>(true), Localization::GetStr("TUT_RUL_13C_11"));
    ShowNode(kSort.Find(mView->GetNode()).word, true);
}

void Gin10BtnsListener::ExitGame() {
    if (Game().mCurGinJiesuanResultData) return;  // the game is over, and the page that tells it leads out
    // The price is worked out when it is asked for, not when the button is clicked, because a
    // rival may come or the game may end in between. With a stake of 500 already paid and a rival
    // at the table the sum is 500; alone, or before paying, it is 0.
    const auto price = []() -> LeavingPrice {
        if (!Gin10Rummy::mIsInGame() || Game().mCurGinJiesuanResultData) return {};
        const bool isPaid = Game().GetPlayerCount() > 1 && Game().isStakePaid();
        return {.sum = isPaid ? Game().GetPoint2Gold() : 0, .isPaid = true};
    };
    WayOut::Ask(WayOut::eLeave, price, [] {
        // Checked again on the answer: the game may have ended while the question was open.
        if (Gin10Rummy::mIsInGame()) Game().QuitGame();
    });
}

void Gin10BtnsListener::GinLockClick() {
    if (!Tutorial::MayClick()) return;
    // A count other than zero means a knock, zero means gin. The sound is chosen before the
    // declaration, which may change that state.
    PlaySound(Game().mKikeNum() ? eSound::eKnock : eSound::eGin);
    Game().DeclareCard(Game().mGinOrKikeDiscardCard());
    Tutorial::TriggerTutorial();
}

void Gin10BtnsListener::Arrange(int (*key)(CardValue)) {
    if (Game().mCalResult().empty()) return LogError("当前还没有计算牌组");
    if (!Tutorial::MayClick() || Game().IsLocked()) return;
    CardList cards, others;
    // Tagged cards keep the order of the calculated result and come first. The others are sorted
    // by the key, and the stable sort leaves cards with equal keys in their order.
    for (auto& card : Game().mCalResult()) (card.mTag ? cards : others).push_back(card.mGinVodiData);
    std::ranges::stable_sort(others, {}, [key](auto& card) { return key(card.mValue); });
    cards.insert(cards.end(), others.begin(), others.end());
    Game().SetCards(cards);
    Tutorial::TriggerTutorial();
}

void Gin10BtnsListener::SortBtnClick() {
    // Suit weighs more than rank: rank 13 of suit 1 gives 113 and comes before rank 7 of suit 2
    // with 207. The factor only has to be larger than the highest rank.
    Arrange([](CardValue card) { return GinVodiUtil::GetSuit(card) * 100 + GinVodiUtil::GetRank(card); });
}

void Gin10BtnsListener::GroupBtnClick() {
    // Here rank weighs more: rank 7 of suit 2 gives 702 and comes before rank 13 of suit 1 with
    // 1301.
    Arrange([](CardValue card) { return GinVodiUtil::GetRank(card) * 100 + GinVodiUtil::GetSuit(card); });
}

// --- Gold

void Gin10CoinModel::OnInit(game_view& view) {
    auto* gold = view.mCoinTxt();
    if (!gold) return;
    // Starts from the gold the player came in with, then goes to what the player has now.
    gold->InitFromNum(Game().mEnterGameCoinNum());
    gold->SetToNum(GameLobby::Instance()->GetPlayer().gold());
}

void Gin10CoinModel::OnMsg(eMsg id, const Extra&) {
    auto* gold = mView->mCoinTxt();
    if (!gold) return;
    gold->SetToNum(GameLobby::Instance()->GetPlayer().gold());
    if (id == eMsg::eBuyGoldSuc) gold->ShowAni();
}

// --- The middle of the table

/// Until the game is announced, only the stake's row is known; who has just started the client knows no stakes yet.
static std::optional<int> GetStake() {
    if (const auto notice = Game().mNotifyBeginData()) return notice->point2gold();
    const auto match = GinEntryUtil::mGinMatchInfo();
    const auto stakes = GameChoice::Get().GetGameChipsDataCarry(PlayMethodType::Play_Gin);
    // Unlike the notice's point2gold, which is the amount itself, this field is a row in the table
    // of stakes: 2 means the roombet of the third entry. Without a match it becomes -1 and the
    // range check below turns it away.
    const int row = match ? match->game_detail().point2glod() : -1;
    if (!stakes || row < 0 || row >= stakes->chipinfo_size()) return {};
    return stakes->chipinfo(row).roombet();
}

void gin10game_center::Init(game_view& view) {
    CenterPanel::Init(view);
    // On this message HandleMsg() fills the panel again, so a stake left blank for want of the
    // table of stakes can still appear.
    MsgMgr::Instance()->Regist(eMsg::eRefGameChipsData, this);
}

void gin10game_center::Close() {
    MsgMgr::Instance()->UnRegist(eMsg::eRefGameChipsData, this);
}

bool gin10game_center::HandleMsg(int, eMsg, const Extra&) {
    // The panel may not be there when the message arrives.
    if (Node* panel = GetPrint()) Fill(panel);
    return false;
}

void gin10game_center::Fill(Node* panel) {
    const CenterNodes n = kCenter.Find(panel);
    auto amount = [](int64_t number) { return NumberShow::GetShowNumber(number, true, number > 99'999); };
    const auto match = GinEntryUtil::mGinMatchInfo();
    for (Text* target : n.targets) ShowText(target, fmt::format("/{}", match ? match->game_detail().score() : 0));
    // An unknown stake leaves both the stake and the jackpot blank, as the jackpot is worked out
    // from it. The scores don't depend on it and read 0 until a round has been settled.
    const auto stake = GetStake();
    ShowText(n.stake, stake ? amount(*stake) : "");
    ShowText(n.jackpot, stake ? amount(GinJackpot(*stake)) : "");
    const auto last = Game().mCopyCurGinRoundJiesuanData;
    ShowText(n.scores[0], std::to_string(last ? last->ownTotalPoint : 0));
    ShowText(n.scores[1], std::to_string(last ? last->opTotalPoint : 0));
    FacePlayer();
}

}  // namespace cr
