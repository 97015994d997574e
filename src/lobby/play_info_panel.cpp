/*
 * Shows the stakes of one game as buttons and leads from a press to a table. SetGame takes the
 * rows from GameChoice, draws the buttons and lights a first choice; news of stakes or money draws
 * them again. A press on another stake lights it and starts a half-second timer, after which Enter
 * checks again and calls the page's own EnterGame. The public page adds tabs and a ranking, the
 * private one a choice of three games and the time left. Buttons count gold and gems together,
 * while rows start at 0 for both, so indexes must be converted.
 */
#include "lobby/play_info_panel.h"

#include <algorithm>
#include <array>

#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/pop_page.h"
#include "core/pop_ui_animation.h"
#include "core/small_widgets.h"
#include "core/ui_render_util.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "lobby/count_down.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/game_rules.h"
#include "lobby/money_check.h"
#include "lobby/offers.h"
#include "lobby/opens_soon.h"
#include "lobby/private_table_purchase.h"
#include "lobby/rewards.h"
#include "lobby/stake_records.h"
#include "lobby/view_parts.h"
#include "lobby/winner_rank_item.h"
#include "net/net_mgr.h"

namespace cr {

using enum PlayMethodType;

namespace {

struct StakeNodes {
    Node *mark, *go, *lock;
    Text *bet, *range;
};
// The paths are relative to one button. Find is called with gold and gem buttons alike, so both
// kinds must have these children.
const ViewNodes<StakeNodes> kStake("PlayInfo_view", "ViewNode_tr/detailInfoNode/GoldNode_tr/stake_0",
                                   {{"choose", &StakeNodes::mark},
                                    {"go_img", &StakeNodes::go},
                                    {"lock_img", &StakeNodes::lock},
                                    {"typeNode/value", &StakeNodes::bet},
                                    {"moneyNode/range", &StakeNodes::range}});

/// Whose purse is right for a stake.
std::string GetRange(int64_t floor, int64_t ceiling) {
    // The limit itself still counts as a ceiling: 0 to 1,500,000,000 reads "0-1.5B", and one more
    // reads "0+".
    constexpr int64_t kNoLimit = 1'500'000'000;  // above it
    return KeepSign() + Amount(floor) + (ceiling > kNoLimit ? "+" : "-" + Amount(ceiling)) + KeepSign();
}

/// The kinds of one game, each with a tab.
constexpr PlayMethodType kKinds[] = {Play_TeenPatti, Play_TeenPattiGem, Play_MalayRy_3,
                                     Play_MalayRy_4, Play_13,           Play_Pool};
// In the order of kKinds: the tab at i opens kKinds[i] and its mark shows that kind. Nodes holds
// six of both, so a further kind has to be added in all three places.
constexpr std::array kKindTabs = {"twoTabNode_tr/TabGold", "twoTabNode_tr/TabGem",      "MalayTabNode_tr/Tab3",
                                  "MalayTabNode_tr/Tab4",  "RummyTabNode_tr/TabPoints", "RummyTabNode_tr/TabPool"};

}  // namespace

// One list of tab names serves two paths: "twoTabNode_tr/TabGold" gives the button "TabGold_tr"
// and its mark "TabGoldImage_tr".
const ViewNodes<GameDetailBase::Nodes> GameDetailBase::kNodes(
    "PlayInfo_view", {{"ViewNode_tr/titleNode/title_txt", &Nodes::title},
                      {"ViewNode_tr/own/own_txt", &Nodes::own},
                      {"ViewNode_tr/own/coin_img", &Nodes::ownGold},
                      {"ViewNode_tr/own/gem_img", &Nodes::ownGems},
                      {"ViewNode_tr/detailInfoNode/wait_txt", &Nodes::wait},
                      {"ViewNode_tr/detailInfoNode/GoldNode_tr", &Nodes::goldPage},
                      {"ViewNode_tr/detailInfoNode/GemNode_tr", &Nodes::gemPage},
                      {"ViewNode_tr/detailInfoNode/GoldNode_tr/stake_{}", &Nodes::goldStakes},
                      {"ViewNode_tr/detailInfoNode/GemNode_tr/stake_{}", &Nodes::gemStakes, kGoldButtons},
                      {"ViewNode_tr/detailInfoNode/bg1/titleBg/OneTabNode_tr", &Nodes::oneKind},
                      {"ViewNode_tr/detailInfoNode/bg1/titleBg/OneTabNode_tr/more", &Nodes::more},
                      {"ViewNode_tr/detailInfoNode/bg1/RummyTabNode_tr", &Nodes::rummyKinds},
                      {"ViewNode_tr/detailInfoNode/bg1/twoTabNode_tr", &Nodes::pattiKinds},
                      {"ViewNode_tr/detailInfoNode/bg1/MalayTabNode_tr", &Nodes::malayKinds},
                      {"ViewNode_tr/detailInfoNode/bg1/{}_tr", &Nodes::kinds, kKindTabs},
                      {"ViewNode_tr/detailInfoNode/bg1/{}Image_tr", &Nodes::kindMarks, kKindTabs},
                      {"ViewNode_tr/detailInfoNode/bg1/RummyTabNode_tr/TabPrivate_tr", &Nodes::privateKind},
                      {"ViewNode_tr/rankListNode_tr/bg/rankScroll_tr", &Nodes::rankScroll},
                      {"ViewNode_tr/rankListNode_tr/bg/rankScroll_tr/Viewport/rankList_tr", &Nodes::ranks},
                      {"ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr", &Nodes::rank},
                      {"ViewNode_tr/rankListNode_tr/bg/rankNoData_tr", &Nodes::noRanks},
                      {"ViewNode_tr/tabsNode_tr", &Nodes::publicGames},
                      {"ViewNode_tr/privateTabs_tr", &Nodes::privatePage},
                      {"ViewNode_tr/privateTabs_tr/privateTabs/privateTabItem{}_tr", &Nodes::privateGames},
                      {"ViewNode_tr/privateTabs_tr/privateTabs/privateTabItem{}_tr/choose", &Nodes::privateMarks},
                      {"ViewNode_tr/privateTabs_tr/privateTabs/surTimeNode_tr", &Nodes::timeLeft},
                      {"ViewNode_tr/privateTabs_tr/privateTabs/surTimeNode_tr/surTime_txt", &Nodes::time}});

// --- What both kinds of page share

static constexpr eMsg kStakeNews[] = {eMsg::eRefGameChipsData, eMsg::eRefreshHeadInfo};

// Finds the nodes first, since GetButton reads them. A button that is missing still gets an entry
// in mPlaces, which keeps that list indexed by button number.
void GameDetailBase::OnCreate() {
    mNodes = kNodes.Find(GetNode());
    for (int i = 0; i < kGoldButtons + kGemButtons; ++i) {
        Node* b = GetButton(i);
        mPlaces.push_back(b ? Mirrored::Place(b, b->GetAnchoredPosition()) : Vec2());
        if (b) ButtonWarp::Get(b, kClick)->SetClickFunc([this, i] { OnClickMenuItem(i); });
    }
    for (eMsg id : kStakeNews) MsgMgr::Instance()->Regist(id, this);
}

// The timer and the message manager both hold this page, so both must let go of it before it is
// gone.
void GameDetailBase::OnDestroy() {
    mEntering.Kill();
    for (eMsg id : kStakeNews) MsgMgr::Instance()->UnRegist(id, this);
}

/// The own money has changed, or the stakes that were asked for are there. Those of other games come too.
bool GameDetailBase::HandleMsg(int, eMsg id, const Extra& extra) {
    // The order matters: the message's content is read as a game only when it is not the one about
    // money, which concerns whatever game is shown.
    if (id == eMsg::eRefreshHeadInfo || Read<eMsg::eRefGameChipsData>(extra) == _nowGameType)
        ChipsDataInit();  // the choice stays
    return false;         // an invitation may wait for them too
}

// Takes the joint number: 0 to 5 are gold, 6 to 9 gems, so 7 is gemStakes[1]. A negative index,
// which stands for no choice, gives null; callers keep the upper end below the sum of both counts.
Node* GameDetailBase::GetButton(int index) const {
    if (index < 0) return nullptr;
    return (index < kGoldButtons ? mNodes.goldStakes[index] : mNodes.gemStakes[index - kGoldButtons]).Get();
}

// 0 while the stakes are still awaited, which makes the loops over rows empty and IsOffered false.
int GameDetailBase::GetNowOpenCount() const {
    return _gameColInfo ? _gameColInfo->chipinfo_size() : 0;
}

// A closed row stays in the list with a bet of -1, so the rows after it keep their numbers. The
// range is tested first because chipinfo needs a valid index.
bool GameDetailBase::IsOffered(int row) const {
    constexpr int kClosed = -1;
    return row >= 0 && row < GetNowOpenCount() && _gameColInfo->chipinfo(row).roombet() != kClosed;
}

// A row outside the list gives a stake of zeros. InitDetailBtnInfo relies on this, as it asks for
// the row of a button before it knows of any limits.
GameDetailBase::Stake GameDetailBase::GetGameExtent(int index) const {
    if (index < 0 || index >= GetNowOpenCount()) return {};
    const auto& row = _gameColInfo->chipinfo(index);
    return {row.roomminlimit(), row.roommaxlimit(), row.roombet()};
}

int64_t GameDetailBase::GetOwn() const {
    const auto& player = GameLobby::Instance()->GetPlayer();
    return IsForGems() ? player.gem() : player.gold();
}

// Both ends belong to the range: with limits of 800 and 20,000, a player who has exactly 800 or
// exactly 20,000 may enter.
bool GameDetailBase::IsOpenFor(const Stake& stake) const {
    return stake.floor <= GetOwn() && GetOwn() <= stake.ceiling;
}

/// One lost round may cost a twentieth of what the player has; where none is so cheap, the cheapest.
int GameDetailBase::FindFitting() const {
    // With a usualLoss of 40 and a purse of 20,000, a bet of 25 counts as 25 * 20 * 40 = 20,000
    // and just fits, while a bet of 100 counts as 80,000 and doesn't. The dearest fitting row
    // wins.
    constexpr int64_t kRounds = 20;
    const GameSign* game = GinEntryUtil::GetSign(_nowGameType);
    const double usualLoss = game ? game->usualLoss : 1;
    int fitting = -1, cheapest = -1;
    // No row at all (-1) is beaten by any row. The comparison is strict, so of two equal bets the
    // earlier row stays.
    auto isDearer = [&](int row, int than) { return than < 0 || GetGameExtent(row).bet > GetGameExtent(than).bet; };
    for (int i = 0; i < GetNowOpenCount(); ++i) {
        const Stake stake = GetGameExtent(i);
        if (!IsOffered(i) || !IsOpenFor(stake)) continue;
        // The test for -1 can't be left to isDearer here, because the arguments are swapped: row
        // -1 would count as a bet of 0 and no real row would replace it.
        if (cheapest < 0 || isDearer(cheapest, i)) cheapest = i;
        const double loss = static_cast<double>(stake.bet * kRounds) * usualLoss;
        if (loss <= static_cast<double>(GetOwn()) && isDearer(i, fitting)) fitting = i;
    }
    // Still -1 if the purse lies outside the limits of all offered rows.
    return fitting < 0 ? cheapest : fitting;
}

// An entry still under way belongs to the former game and is stopped before the type changes.
// Clearing the choice makes ChipsDataInit pick a new one.
void GameDetailBase::SetGame(PlayMethodType type) {
    mEntering.Kill();
    _nowGameType = type;
    _curChooseIndex = -1;
    ChipsDataInit();
    GinEntryUtil::Preload(type);
}

// Runs for a new game and again on news. A choice once made is kept, but -1 is tried anew as soon
// as there are stakes: a player without money gets a lit stake when money arrives, and a page
// opened too early gets one when its stakes come.
void GameDetailBase::ChipsDataInit() {
    _gameColInfo = GameChoice::Get().GetGameChipsDataCarry(_nowGameType);
    InitDetailBtnInfo();
    SetChooseBtnState(_gameColInfo && _curChooseIndex < 0 ? GetFirstChoice() : _curChooseIndex);
}

// Fills the gold and the gem buttons from the same rows; which of the two pages is seen is settled
// elsewhere. Missing stakes leave the buttons hidden and the waiting text in their place.
void GameDetailBase::InitDetailBtnInfo() {
    const bool isHere = GinEntryUtil::IsHere(_nowGameType);
    mNodes.wait->GetNode()->SetActive(!_gameColInfo);
    ShowText(mNodes.wait, Localization::GetStr(isHere ? "PLAY_WAIT" : "OPENS_SOON"));
    const int game = static_cast<int>(_nowGameType);
    int place = 0;
    for (int i = 0; i < kGoldButtons + kGemButtons; ++i) {
        // Gems lie on a page of their own, so their places start over at the first gem button,
        // however many gold stakes were closed.
        if (i == kGoldButtons) place = i;
        Node* button = GetButton(i);
        if (!button) continue;
        const bool isGold = i < kGoldButtons;
        const int row = isGold ? i : i - kGoldButtons;
        button->SetActive(IsOffered(row));
        // The place moves on only for offered rows, which closes the gaps: if row 1 of three is
        // closed, row 2 takes the place of button 1.
        if (IsOffered(row)) button->SetAnchoredPosition(Mirrored::Place(button, mPlaces[place++]));
        const Stake stake = GetGameExtent(row);
        const auto& details = isGold ? XLuaMgr::Instance()->details_gold : XLuaMgr::Instance()->details_gems;
        std::string text =
            Localization::GetStr(details.GetInt(game, "show_type") == 1 ? "MES_GAME_02" : "MES_GAME_12") + ": ";
        // This game names two amounts, half the bet and the bet: 1,000 reads "500/1,000".
        if (isGold && _nowGameType == Play_Texas) text += Amount(stake.bet / 2) + "/";
        text += Amount(stake.bet);
        const StakeNodes n = kStake.Find(button);
        ShowText(n.bet, text);
        ShowAside(n.range, GetRange(stake.floor, stake.ceiling));
        // A stake that doesn't fit the purse is greyed and shows the lock but can still be
        // pressed; EnterGame then deals with the money.
        const bool isOpen = IsOpenFor(stake);
        n.go->SetActive(isOpen);
        n.lock->SetActive(!isOpen);
        button->Get<Image>()->SetSprite(isOpen ? "ui_atlas/lobby/stake" : "ui_atlas/lobby/stake_closed");
        for (Node* part : button->GetChildren())
            if (part != n.mark) UIRenderUtil::GrayAll(part, !isOpen);  // grey, that is too dark to read what lies on it
    }
    const std::string share = fmt::format("{}%", GinJackpot(100));
    // GinJackpot of 100 is at once the percentage. Other games get an empty text, which clears
    // what a former game left there.
    ShowText(mNodes.more, _nowGameType == Play_Gin ? Localization::Format("PLAY_JACKPOT", share) : "");
    ShowAside(mNodes.own, Amount(GetOwn()));
    ShowNode(mNodes.ownGold, !IsForGems());
    ShowNode(mNodes.ownGems, IsForGems());
}

// An index of -1 takes the mark from all buttons. The marks are set on both pages, by the joint
// number.
void GameDetailBase::SetChooseBtnState(int index) {
    _curChooseIndex = index;
    for (int i = 0; i < kGoldButtons + kGemButtons; ++i)
        if (Node* b = GetButton(i)) ShowNode(kStake.Find(b).mark, i == index);
}

void GameDetailBase::OnClickMenuItem(int index) {
    // Whatever was on its way is not what the player wants now.
    mEntering.Kill();
    // The stake lit on opening counts as chosen too, so a single press on it enters without the
    // half second.
    if (index == _curChooseIndex) return Enter();
    SetChooseBtnState(index);
    GinEntryUtil::Preload(_nowGameType);  // they may have gone while the player thought
    mEntering = After(0.5f, {this, &GameDetailBase::Enter});
}

void GameDetailBase::Enter() {
    // Half a second may have passed: the stake can have closed, the page can be on its way out, or
    // a table may already be asked for. EnterGame stands last because it acts, opening windows or
    // asking for a table.
    if (!IsOffered(GetRow()) || Get<PopPage>()->IsClosing() || GameChoice::isConnectMatch() || !EnterGame()) return;
    // Written only after EnterGame returned true. The number is that of the button, not of the
    // row, so gem row 1 is kept as 7 and GetFirstChoice has to convert it back.
    GameMenuDetailRecord::WriteFile(GameDetailItem{static_cast<int>(_nowGameType), _curChooseIndex});
    GameMenuDetailRecord::WriteFile(GameTypeItem{static_cast<int>(_curInnerGameType), static_cast<int>(_nowGameType)});
}

void GameDetailBase::OnClickClose() {
    if (auto* page = Get<PopPage>()) page->Close();  // a table that needs no server has taken its place already
}

void GameDetailBase::SetTitle(PlayMethodType type) {
    const GameSign* game = GinEntryUtil::GetSign(type);
    ShowText(mNodes.title, type == Play_Private ? Localization::GetStr("ROLE_5")
                           : game               ? Localization::GetStr(game->title)
                                                : "");
}

// --- Public tables

void GameDetail_PublicTable::OnCreate() {
    // The base comes first: it finds the nodes that the lines below attach to.
    GameDetailBase::OnCreate();
    for (size_t i = 0; i < std::size(kKinds); ++i)
        ButtonWarp::Get(mNodes.kinds[i].Get(), kClick)->SetClickFunc([this, type = kKinds[i]] {
            // A press on the tab already shown leaves the chosen stake and a running entry alone
            // and just asks for the ranking again.
            if (_nowGameType != type) SetDetailPage(type);
            AskRanking();
        });
    ButtonWarp::Get(mNodes.privateKind.Get(), kClick)->SetClickFunc([this] {
        OnClickClose();
        GameChoice::Get().ePrivateGameType = ePrivateGameType::Play_13;
        OpenPrivateTables();
    });
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO, {this, &GameDetail_PublicTable::OnRanking});
}

void GameDetail_PublicTable::OnDestroy() {
    GameDetailBase::OnDestroy();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO,
                                       {this, &GameDetail_PublicTable::OnRanking});
}

// The inner type keeps what the page was opened for, while tabs change _nowGameType. SetDetailPage
// has to precede AskRanking, which asks for the game that it sets.
void GameDetail_PublicTable::InitData(PlayMethodType type) {
    _curInnerGameType = type;
    ShowNode(mNodes.privatePage, false);
    ShowNode(mNodes.publicGames, true);
    SetDetailPage(type);
    AskRanking();
    SetTitle(type);
}

void GameDetail_PublicTable::SetDetailPage(PlayMethodType type) {
    // Has to come first: IsForGems, used all through the rest, reads the type that SetGame stores.
    SetGame(type);
    const bool isRummy13 = type == Play_13 || type == Play_Pool, isPatti = type == Play_TeenPatti || IsForGems();
    ShowNode(mNodes.oneKind, !isRummy13 && !isPatti);
    ShowNode(mNodes.rummyKinds, isRummy13);
    ShowNode(mNodes.pattiKinds, isPatti);
    ShowNode(mNodes.malayKinds, false);
    for (size_t i = 0; i < std::size(kKinds); ++i) ShowNode(mNodes.kindMarks[i], kKinds[i] == type);
    ShowNode(mNodes.goldPage, !IsForGems());
    ShowNode(mNodes.gemPage, IsForGems());
    ComeUp((IsForGems() ? mNodes.gemPage : mNodes.goldPage).Get());
}

// The last choice wins if its stake is still offered and fits the purse; otherwise FindFitting
// decides. On the gem page a saved 7 becomes row 1, and a fitting row 1 goes back as button 7.
// Without a record lastRow is negative, IsOffered refuses it, and last isn't dereferenced.
int GameDetail_PublicTable::GetFirstChoice() const {
    auto* last = GameMenuDetailRecord::Instance()->GetSaveItem(static_cast<int>(_nowGameType));
    const int lastRow = !last ? -1 : last->_btnIndex - (IsForGems() ? kGoldButtons : 0);
    if (IsOffered(lastRow) && IsOpenFor(GetGameExtent(lastRow))) return last->_btnIndex;
    const int row = FindFitting();
    return row >= 0 && IsForGems() ? row + kGoldButtons : row;
}

bool GameDetail_PublicTable::EnterGame() {
    const Stake stake = GetGameExtent(GetRow());
    if (!GinEntryUtil::IsHere(_nowGameType)) {
        OpensSoon::Tell();
        return false;
    }
    // Before the store: it costs nothing. At a dearer stake it wouldn't be enough.
    if (!IsForGems() && Rewards::Get().BrokeHelp() && stake.floor <= Rewards::Get().brokenValue()) {
        Rewards::Get().OpenBroke(true);
        return false;
    }
    // A true answer ends the attempt with the page still open. OnClickClose goes along so that the
    // page can be closed from there.
    if (IsMoneyLess(IsForGems() ? eMoneyEnum::eDiamond : eMoneyEnum::eGold, stake.floor, stake.ceiling,
                    {this, &GameDetail_PublicTable::OnClickClose}))
        return false;
    // The whole choice is laid down before EnterGame starts. NoPrivate replaces the state that an
    // earlier private table may have left.
    GameChoice::Get().mCurChooseGameType = _nowGameType;
    GameChoice::Get().mCurPointIndex = GetRow();
    GameChoice::Get().mCurPointScore = static_cast<int>(stake.bet);
    GameChoice::Get().ePrivateGameState = ePrivateGameState::NoPrivate;
    GinEntryUtil::EnterGame(GinEntryUtil::kNewTable, false);
    CloseOnceAnswered();
    return true;
}

/// The lobby isn't seen between the stakes and the table.
void GameDetail_PublicTable::CloseOnceAnswered() {
    constexpr float kLook = .05f;
    // If no request is running after EnterGame, there is nothing to wait for and the page closes
    // at once. Otherwise the loop looks every twentieth of a second until the request has ended,
    // with or without a table; its owner is the page's node.
    if (!GameChoice::isConnectMatch()) return OnClickClose();
    Sequence()
        .Interval(kLook)
        .Call([this] {
            if (!GameChoice::isConnectMatch()) OnClickClose();
        })
        .SetLoops(-1)
        .SetOwner(GetNode());
}

void GameDetail_PublicTable::AskRanking() {
    // Clears the list before asking, so that the former game's winners don't stand under the new
    // tab while the answer is on its way.
    SetRankData({});
    gin::role::QueryRankData ask;
    ask.set_qureygametype(static_cast<int>(_nowGameType));
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_QUERY_RANK_INFO, ask);
}

void GameDetail_PublicTable::OnRanking(const S2CMsgData& data) {
    gin::role::WinRateRankItem answer;
    if (!data.Read(answer) || answer.respgametype() != static_cast<int>(_nowGameType)) return;  // of a former page
    WinRateRankItem item{answer.respgametype(), {}};
    // The mask drops the other bits of the area number before it reaches a row of the list.
    for (auto& p : answer.winranklist())
        item._rankList.push_back(
            {p.rank(), p.headicon(), p.headavator(), p.playername(), p.winrate(), p.area() & kAreaBits});
    SetRankData(item);
}

void GameDetail_PublicTable::SetRankData(const WinRateRankItem& item) {
    mNodes.ranks->DestroyChildren();
    ShowNode(mNodes.rankScroll, !item._rankList.empty());
    ShowNode(mNodes.noRanks, item._rankList.empty());
    for (size_t i = 0; i < item._rankList.size(); ++i) {
        // The node in the view is the pattern for all rows. A copy is switched on explicitly,
        // whatever state the pattern is in.
        Node* copy = mNodes.rank->Clone(mNodes.ranks.Get());
        copy->SetName(fmt::format("_winnerRateItem_{}", i));
        copy->SetActive(true);
        copy->GetOrAdd<winnerRankItem>()->InitData(static_cast<int>(i), item._rankList[i]);
    }
}

// --- Private tables

static constexpr std::array kPrivateGames{Play_13, Play_Gin, Play_Rummy500};  // by tab

void GameDetail_PrivateTable::OnCreate() {
    GameDetailBase::OnCreate();
    for (int i = 0; i < static_cast<int>(kPrivateGames.size()); ++i)
        ButtonWarp::Get(mNodes.privateGames[i].Get(), kClick)->SetClickFunc([this, i] { SetPrivateTabState(i); });
}

// The argument isn't used: the game comes from the last private choice. If that is none of the
// three, the first tab opens.
void GameDetail_PrivateTable::InitData(PlayMethodType) {
    ShowNode(mNodes.privatePage, true);
    ShowNode(mNodes.publicGames, false);
    SetTitle(Play_Private);
    const auto last = std::ranges::find(kPrivateGames, static_cast<PlayMethodType>(GameChoice::Get().ePrivateGameType));
    SetPrivateTabState(last == kPrivateGames.end() ? 0 : static_cast<int>(last - kPrivateGames.begin()));
    SetSurplusTime();
}

void GameDetail_PrivateTable::SetPrivateTabState(int tab) {
    _curInnerGameType = kPrivateGames[tab];
    for (size_t i = 0; i < kPrivateGames.size(); ++i) ShowNode(mNodes.privateMarks[i], static_cast<int>(i) == tab);
    SetGame(kPrivateGames[tab]);
}

// Unlike the public page, this one lights row 0 even if no stake fits the purse.
int GameDetail_PrivateTable::GetFirstChoice() const {
    return std::max(FindFitting(), 0);
}

// Returns false on all paths, so Enter doesn't record private choices. After a successful request
// the page also stays open, as nothing here closes it.
bool GameDetail_PrivateTable::EnterGame() {
    const Stake stake = GetGameExtent(GetRow());
    if (IsMoneyLess(eMoneyEnum::eGold, stake.floor, stake.ceiling)) {
        OnClickClose();
        return false;
    }
    // Time is checked after money, so a player who can't pay the stake isn't sent on to buy time
    // first.
    if (Offers::Get().PrivateRoomTime() <= 0) {
        OpenPrivateTables();
        OnClickClose();
        return false;
    }
    GameChoice::Get().mCurChooseGameType = _nowGameType;
    // The cast relies on both enums using the same numbers for these games; InitData casts back
    // the other way to find the tab.
    GameChoice::Get().ePrivateGameType = static_cast<ePrivateGameType>(_nowGameType);
    GameChoice::Get().mCurPointIndex = GetRow();
    GameChoice::Get().mCurPointScore = static_cast<int>(stake.bet);
    GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateMaster;
    GinEntryUtil::EnterGame(GinEntryUtil::kNewTable, false);
    return false;
}

void GameDetail_PrivateTable::SetSurplusTime() {
    const int64_t left = Offers::Get().PrivateRoomTime();
    ShowNode(mNodes.timeLeft, left > 0);
    // The end of the countdown closes the page. Without time left no countdown starts, and the
    // page stays to offer the stakes.
    if (left > 0)
        CountDown::SetLeft(mNodes.time.Get(), left, {this, &GameDetail_PrivateTable::OnClickClose},
                           Localization::GetStr("LUCKY_SPIN_01"));
}

}  // namespace cr
