#include "lobby/play_info_panel.h"

#include <algorithm>
#include <array>

#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/pop_page.h"
#include "core/small_widgets.h"
#include "core/ui_render_util.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/template.h"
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

static const ViewPaths kPaths("prefab/ui/PlayInfo_view",
                              {"ViewNode_tr/privateTabs_tr/privateTabs/privateTabItem0_tr/choose",
                               "ViewNode_tr/privateTabs_tr/privateTabs/privateTabItem1_tr/choose",
                               "ViewNode_tr/privateTabs_tr/privateTabs/privateTabItem2_tr/choose",
                               "ViewNode_tr/privateTabs_tr/privateTabs/privateTabItem3_tr/choose",
                               "ViewNode_tr/privateTabs_tr/privateTabs/surTimeNode_tr/surTime_txt",
                               "ViewNode_tr/rankListNode_tr/bg/winnerRankItem_tr",
                               "ViewNode_tr/rankListNode_tr/bg/rankScroll_tr",
                               "ViewNode_tr/rankListNode_tr/bg/rankScroll_tr/Viewport/rankList_tr",
                               "ViewNode_tr/rankListNode_tr/bg/rankNoData_tr",
                               "ViewNode_tr/detailInfoNode/bg1/titleBg/OneTabNode_tr",
                               "ViewNode_tr/detailInfoNode/bg1/twoTabNode_tr/TabGoldImage_tr",
                               "ViewNode_tr/detailInfoNode/bg1/twoTabNode_tr/TabGemImage_tr",
                               "ViewNode_tr/detailInfoNode/bg1/twoTabNode_tr/TabGold_tr",
                               "ViewNode_tr/detailInfoNode/bg1/twoTabNode_tr/TabGem_tr",
                               "ViewNode_tr/detailInfoNode/bg1/twoTabNode_tr/TabPrivate_tr",
                               "ViewNode_tr/detailInfoNode/bg1/MalayTabNode_tr/Tab4Image_tr",
                               "ViewNode_tr/detailInfoNode/bg1/MalayTabNode_tr/Tab3Image_tr",
                               "ViewNode_tr/detailInfoNode/bg1/MalayTabNode_tr/Tab4_tr",
                               "ViewNode_tr/detailInfoNode/bg1/MalayTabNode_tr/Tab3_tr",
                               "ViewNode_tr/detailInfoNode/bg1/RummyTabNode_tr/TabPointsImage_tr",
                               "ViewNode_tr/detailInfoNode/bg1/RummyTabNode_tr/TabPoolImage_tr",
                               "ViewNode_tr/detailInfoNode/bg1/RummyTabNode_tr/TabPoints_tr",
                               "ViewNode_tr/detailInfoNode/bg1/RummyTabNode_tr/TabPool_tr",
                               "ViewNode_tr/detailInfoNode/bg1/RummyTabNode_tr/TabPrivate_tr",
                               "ViewNode_tr/detailInfoNode/wait_txt",
                               "ViewNode_tr/detailInfoNode/GoldNode_tr",
                               "ViewNode_tr/detailInfoNode/GemNode_tr"});

// --- What both kinds of page share

static constexpr eMsg kStakeNews[] = {eMsg::eRefGameChipsData, eMsg::eRefreshHeadInfo};

void GameDetailBase::OnCreate() {
    for (int i = 0; i < kGoldButtons + kGemButtons; ++i) {
        Node* b = GetButton(i);
        mPlaces.push_back(b ? Mirrored::Place(b, b->GetAnchoredPosition()) : Vec2());
        if (b) ButtonWarp::Get(b, 2)->SetClickFunc([this](PointerEvent&, Node* clicked) { OnClickMenuItem(clicked); });
    }
    for (eMsg id : kStakeNews) MsgMgr::Instance()->Regist(id, this);
}

void GameDetailBase::OnDestroy() {
    mEntering.Kill();
    for (eMsg id : kStakeNews) MsgMgr::Instance()->UnRegist(id, this);
}

/// The own money has changed, or the stakes that were asked for are there. Those of other games come too.
bool GameDetailBase::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eRefreshHeadInfo || static_cast<PlayMethodType>(extra.Int()) == _nowGameType)
        ChipsDataInit();  // the choice stays
    return false;         // an invitation may wait for them too
}

Node* GameDetailBase::GetButton(int index) const {
    const bool isGold = index < kGoldButtons;
    Node* parent = View(isGold ? "detailInfoNode/GoldNode_tr" : "detailInfoNode/GemNode_tr");
    return parent && index >= 0 ? parent->GetChild(isGold ? index : index - kGoldButtons) : nullptr;
}

int GameDetailBase::GetNowOpenCount() const {
    return _gameColInfo ? _gameColInfo->chipinfo_size() : 0;
}

bool GameDetailBase::IsOffered(int row) const {
    constexpr int kClosed = -1;
    return row >= 0 && row < GetNowOpenCount() && _gameColInfo->chipinfo(row).roombet() != kClosed;
}

GameDetailBase::Stake GameDetailBase::GetGameExtent(int index) const {
    if (index < 0 || index >= GetNowOpenCount()) return {};
    const auto& row = _gameColInfo->chipinfo(index);
    return {row.roomminlimit(), row.roommaxlimit(), row.roombet()};
}

int64_t GameDetailBase::GetOwn() const {
    const auto& player = GameLobby::Instance()->GetPlayer();
    return IsForGems() ? player.gem() : player.gold();
}

bool GameDetailBase::IsOpenFor(const Stake& stake) const {
    return stake.floor <= GetOwn() && GetOwn() <= stake.ceiling;
}

/// One lost round may cost a twentieth of what the player has; where none is so cheap, the cheapest.
int GameDetailBase::FindFitting() const {
    constexpr int64_t kRounds = 20;
    const GameSign* game = GinEntryUtil::GetSign(_nowGameType);
    const double usualLoss = game ? game->usualLoss : 1;
    int fitting = -1, cheapest = -1;
    auto isDearer = [&](int row, int than) { return than < 0 || GetGameExtent(row).bet > GetGameExtent(than).bet; };
    for (int i = 0; i < GetNowOpenCount(); ++i) {
        const Stake stake = GetGameExtent(i);
        if (!IsOffered(i) || !IsOpenFor(stake)) continue;
        if (cheapest < 0 || isDearer(cheapest, i)) cheapest = i;
        const double loss = static_cast<double>(stake.bet * kRounds) * usualLoss;
        if (loss <= static_cast<double>(GetOwn()) && isDearer(i, fitting)) fitting = i;
    }
    return fitting < 0 ? cheapest : fitting;
}

void GameDetailBase::SetGame(PlayMethodType type) {
    mEntering.Kill();
    _nowGameType = type;
    _curChooseIndex = -1;
    ChipsDataInit();
    GinEntryUtil::Preload(type);
}

void GameDetailBase::ChipsDataInit() {
    _gameColInfo = GameChoice::Get().GetGameChipsDataCarry(_nowGameType);
    InitDetailBtnInfo();
    SetChooseBtnState(_gameColInfo && _curChooseIndex < 0 ? GetFirstChoice() : _curChooseIndex);
}

void GameDetailBase::InitDetailBtnInfo() {
    const bool isHere = GinEntryUtil::IsHere(_nowGameType);
    ShowPart(GetNode(), "ViewNode_tr/detailInfoNode/wait_txt", !_gameColInfo);
    ShowText(GetNode(), "ViewNode_tr/detailInfoNode/wait_txt",
             Localization::GetStr(isHere ? "PLAY_WAIT" : "OPENS_SOON"));
    const int game = static_cast<int>(_nowGameType);
    int place = 0;
    for (int i = 0; i < kGoldButtons + kGemButtons; ++i) {
        if (i == kGoldButtons) place = i;
        Node* button = GetButton(i);
        if (!button) continue;
        const bool isGold = i < kGoldButtons;
        const int row = isGold ? i : i - kGoldButtons;
        button->SetActive(IsOffered(row));
        if (IsOffered(row)) button->SetAnchoredPosition(Mirrored::Place(button, mPlaces[place++]));
        const Stake stake = GetGameExtent(row);
        const auto& details = isGold ? XLuaMgr::Instance()->details_gold : XLuaMgr::Instance()->details_gems;
        std::string text =
            Localization::GetStr(details.GetInt(game, "show_type") == 1 ? "MES_GAME_02" : "MES_GAME_12") + ": ";
        if (isGold && _nowGameType == Play_Texas) text += Amount(stake.bet / 2) + "/";
        text += Amount(stake.bet);
        if (_nowGameType == Play_Gin) text += " + " + Amount(GinJackpot(stake.bet));
        ShowText(button, "typeNode/value", text);
        constexpr int64_t kNoLimit = 1'500'000'000;  // above it
        ShowAside(button, "moneyNode/range",
                  stake.ceiling > kNoLimit
                      ? Localization::Format("PLAY_NEED_LEAST", Amount(stake.floor))
                      : Localization::Format("PLAY_NEED", Amount(stake.floor), Amount(stake.ceiling)));
        UIRenderUtil::GrayAll(button, !IsOpenFor(stake));
    }
    ShowAside(GetNode(), "ViewNode_tr/own/own_txt", Amount(GetOwn()));
    for (auto [icon, on] : {std::pair("coin_img", !IsForGems()), std::pair("gem_img", IsForGems())})
        ShowPart(GetNode(), std::string("ViewNode_tr/own/") + icon, on);
}

void GameDetailBase::SetChooseBtnState(int index) {
    _curChooseIndex = index;
    for (int i = 0; i < kGoldButtons + kGemButtons; ++i)
        if (Node* b = GetButton(i)) ShowPart(b, "choose", i == index);
}

void GameDetailBase::OnClickMenuItem(Node* button) {
    const std::string& name = button->GetName();
    const int index = name[name.rfind('_') + 1] - '0';
    // Whatever was on its way is not what the player wants now.
    mEntering.Kill();
    if (index == _curChooseIndex) return Enter();
    SetChooseBtnState(index);
    GinEntryUtil::Preload(_nowGameType);  // they may have gone while the player thought
    mEntering = After(0.5f, {this, &GameDetailBase::Enter});
}

void GameDetailBase::Enter() {
    if (!IsOffered(GetRow()) || Get<PopPage>()->IsClosing() || GameChoice::isConnectMatch() || !EnterGame()) return;
    GameMenuDetailRecord::WriteFile(GameDetailItem{static_cast<int>(_nowGameType), _curChooseIndex});
    GameMenuDetailRecord::WriteFile(GameTypeItem{static_cast<int>(_curInnerGameType), static_cast<int>(_nowGameType)});
}

void GameDetailBase::OnClickClose() {
    if (auto* page = Get<PopPage>()) page->Close();  // a table that needs no server has taken its place already
}

void GameDetailBase::SetTitle(PlayMethodType type) {
    const GameSign* game = GinEntryUtil::GetSign(type);
    ShowText(GetNode(), "ViewNode_tr/titleNode/title_txt",
             type == Play_Private ? Localization::GetStr("ROLE_5")
             : game               ? Localization::GetStr(game->title)
                                  : "");
}

// --- Public tables

void GameDetail_PublicTable::OnCreate() {
    GameDetailBase::OnCreate();
    const std::pair<const char*, PlayMethodType> kTabs[] = {
        {"twoTabNode_tr/TabGold_tr", Play_TeenPatti}, {"twoTabNode_tr/TabGem_tr", Play_TeenPattiGem},
        {"MalayTabNode_tr/Tab3_tr", Play_MalayRy_3},  {"MalayTabNode_tr/Tab4_tr", Play_MalayRy_4},
        {"RummyTabNode_tr/TabPoints_tr", Play_13},    {"RummyTabNode_tr/TabPool_tr", Play_Pool}};
    for (auto [path, type] : kTabs)
        if (Node* tab = View(std::string("detailInfoNode/bg1/") + path))
            ButtonWarp::Get(tab, 2)->SetClickFunc([this, t = type] {
                if (_nowGameType != t) SetDetailPage(t);
                AskRanking();
            });
    for (auto [path, game] : {std::pair("RummyTabNode_tr", Play_13), std::pair("twoTabNode_tr", Play_TeenPatti)})
        if (Node* tab = View(fmt::format("detailInfoNode/bg1/{}/TabPrivate_tr", path)))
            ButtonWarp::Get(tab, 2)->SetClickFunc([this, type = static_cast<ePrivateGameType>(game)] {
                OnClickClose();
                GameChoice::Get().ePrivateGameType = type;
                OpenPrivateTables();
            });
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO, {this, &GameDetail_PublicTable::OnRanking});
}

void GameDetail_PublicTable::OnDestroy() {
    GameDetailBase::OnDestroy();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_QUERY_RANK_INFO,
                                       {this, &GameDetail_PublicTable::OnRanking});
}

void GameDetail_PublicTable::InitData(PlayMethodType type) {
    _curInnerGameType = type;
    ShowPart(GetNode(), "ViewNode_tr/privateTabs_tr", false);
    SetDetailPage(type);
    AskRanking();
    SetTitle(type);
}

void GameDetail_PublicTable::SetDetailPage(PlayMethodType type) {
    SetGame(type);
    const bool isRummy13 = type == Play_13 || type == Play_Pool, isPatti = type == Play_TeenPatti || IsForGems();
    const std::pair<const char*, bool> kParts[] = {{"bg1/titleBg/OneTabNode_tr", !isRummy13 && !isPatti},
                                                   {"bg1/RummyTabNode_tr", isRummy13},
                                                   {"bg1/RummyTabNode_tr/TabPointsImage_tr", type == Play_13},
                                                   {"bg1/RummyTabNode_tr/TabPoolImage_tr", type == Play_Pool},
                                                   {"bg1/twoTabNode_tr", isPatti},
                                                   {"bg1/MalayTabNode_tr", false},
                                                   {"bg1/twoTabNode_tr/TabGoldImage_tr", type == Play_TeenPatti},
                                                   {"bg1/twoTabNode_tr/TabGemImage_tr", IsForGems()},
                                                   {"bg1/MalayTabNode_tr/Tab4Image_tr", false},
                                                   {"bg1/MalayTabNode_tr/Tab3Image_tr", false},
                                                   {"GoldNode_tr", !IsForGems()},
                                                   {"GemNode_tr", IsForGems()}};
    for (auto [path, on] : kParts) ShowPart(GetNode(), std::string("ViewNode_tr/detailInfoNode/") + path, on);
}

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
    if (!IsForGems() && Rewards::Get().BrokeHelp() && stake.floor <= Rewards::Get().brokenValue()) {
        Rewards::Get().OpenBroke(true);
        return false;
    }
    if (IsMoneyLess(IsForGems() ? eMoneyEnum::eDiamond : eMoneyEnum::eGold, stake.floor, stake.ceiling,
                    {this, &GameDetail_PublicTable::OnClickClose}))
        return false;
    GameChoice::Get().mCurChooseGameType = _nowGameType;
    GameChoice::Get().mCurPointIndex = GetRow();
    GameChoice::Get().mCurPointScore = static_cast<int>(stake.bet);
    GameChoice::Get().ePrivateGameState = ePrivateGameState::NoPrivate;
    GinEntryUtil::EnterGame(GinEntryUtil::kNewTable, false);
    OnClickClose();
    return true;
}

void GameDetail_PublicTable::AskRanking() {
    SetRankData({});
    gin::role::QueryRankData ask;
    ask.set_qureygametype(static_cast<int>(_nowGameType));
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_QUERY_RANK_INFO, ask);
}

void GameDetail_PublicTable::OnRanking(const S2CMsgData& data) {
    gin::role::WinRateRankItem answer;
    if (!data.Read(answer) || answer.respgametype() != static_cast<int>(_nowGameType)) return;  // of a former page
    WinRateRankItem item{answer.respgametype(), {}};
    for (auto& p : answer.winranklist())
        item._rankList.push_back(
            {p.rank(), p.headicon(), p.headavator(), p.playername(), p.winrate(), p.area() & kAreaBits});
    SetRankData(item);
}

void GameDetail_PublicTable::SetRankData(const WinRateRankItem& item) {
    const std::string bg = "rankListNode_tr/bg/";
    Node *list = View(bg + "rankScroll_tr/Viewport/rankList_tr"), *row = View(bg + "winnerRankItem_tr");
    if (!list || !row) return;
    list->DestroyChildren();
    View(bg + "rankScroll_tr")->SetActive(!item._rankList.empty());
    View(bg + "rankNoData_tr")->SetActive(item._rankList.empty());
    for (size_t i = 0; i < item._rankList.size(); ++i) {
        Node* copy = row->Clone(list);
        copy->SetName(fmt::format("_winnerRateItem_{}", i));
        copy->SetActive(true);
        copy->GetOrAdd<winnerRankItem>()->InitData(static_cast<int>(i), item._rankList[i]);
    }
}

// --- Private tables

static constexpr std::array kPrivateGames{Play_13, Play_Gin, Play_Rummy500, Play_TeenPatti};  // by tab

void GameDetail_PrivateTable::OnCreate() {
    GameDetailBase::OnCreate();
    for (int i = 0; i < static_cast<int>(kPrivateGames.size()); ++i)
        if (Node* tab = View(fmt::format("privateTabs_tr/privateTabs/privateTabItem{}_tr", i)))
            ButtonWarp::Get(tab, 2)->SetClickFunc([this, i] { SetPrivateTabState(i); });
}

void GameDetail_PrivateTable::InitData(PlayMethodType) {
    ShowPart(GetNode(), "ViewNode_tr/privateTabs_tr", true);
    SetTitle(Play_Private);
    const auto last = std::ranges::find(kPrivateGames, static_cast<PlayMethodType>(GameChoice::Get().ePrivateGameType));
    SetPrivateTabState(last == kPrivateGames.end() ? 0 : static_cast<int>(last - kPrivateGames.begin()));
    SetSurplusTime();
}

void GameDetail_PrivateTable::SetPrivateTabState(int tab) {
    _curInnerGameType = kPrivateGames[tab];
    for (size_t i = 0; i < kPrivateGames.size(); ++i)
        ShowPart(GetNode(), fmt::format("ViewNode_tr/privateTabs_tr/privateTabs/privateTabItem{}_tr/choose", i),
                 static_cast<int>(i) == tab);
    SetGame(kPrivateGames[tab]);
}

int GameDetail_PrivateTable::GetFirstChoice() const {
    return std::max(FindFitting(), 0);
}

bool GameDetail_PrivateTable::EnterGame() {
    const Stake stake = GetGameExtent(GetRow());
    if (IsMoneyLess(eMoneyEnum::eGold, stake.floor, stake.ceiling)) {
        OnClickClose();
        return false;
    }
    if (Offers::Get().PrivateRoomTime() <= 0) {
        OpenPrivateTables();
        OnClickClose();
        return false;
    }
    GameChoice::Get().mCurChooseGameType = _nowGameType;
    GameChoice::Get().ePrivateGameType = static_cast<ePrivateGameType>(_nowGameType);
    GameChoice::Get().mCurPointIndex = GetRow();
    GameChoice::Get().mCurPointScore = static_cast<int>(stake.bet);
    GameChoice::Get().ePrivateGameState = ePrivateGameState::PrivateMaster;
    GinEntryUtil::EnterGame(GinEntryUtil::kNewTable, false);
    return false;
}

void GameDetail_PrivateTable::SetSurplusTime() {
    const std::string node = "ViewNode_tr/privateTabs_tr/privateTabs/surTimeNode_tr";
    const int64_t left = Offers::Get().PrivateRoomTime();
    ShowPart(GetNode(), node, left > 0);
    if (left > 0)
        CountDown::SetLeft(GetNode()->Find(node + "/surTime_txt"), left, {this, &GameDetail_PrivateTable::OnClickClose},
                           Localization::GetStr("LUCKY_SPIN_01"));
}

}  // namespace cr
