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
#include "core/xlua_mgr.h"
#include "engine/image.h"
#include "engine/template.h"
#include "engine/tween.h"
#include "games/malay/malay_data.h"
#include "games/malay/malay_view.h"
#include "games/malay/net_system.h"
#include "lobby/game_rules.h"
#include "lobby/horse_lamp.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "table/rank_rise.h"
#include "table/result_cards.h"
#include "table/tutorial.h"

namespace cr {
namespace {

using gin::game::S2CPlayerSettleInfo;

constexpr eMsg kPopBus[] = {eMsg::eMalayRyCloseDownPage, eMsg::eGameOver, eMsg::eFreshUI};

constexpr int kRows = 4;
const Color kGood = Color::Hex(0x56f561), kBad = Color::Hex(0xfc414d);

#define HEAD "ViewNode_tr/headNode/"
const ViewPaths kPopPaths("prefab/ui/malayRyJiesuanResult_view",
                          {HEAD "stars_tr", HEAD "light_tr", HEAD "mask/headImage_img", HEAD "ribbon_img/ribbon_txt",
                           "ViewNode_tr/why_img", "ViewNode_tr/why_txt", "ViewNode_tr/btnBack_tr",
                           "ViewNode_tr/btnStay_tr"});
#define ROW "contentNode/mask/SingleItem0_tr/"
const ViewPaths kPaths("prefab/ui/malayRyJiesuan_view", {"constNode/btnPlayAgain_tr",
                                                         "constNode/btnExit_tr",
                                                         "constNode/title_img/title_txt",
                                                         "constNode/surplusTime_tr/surplusTimeValue_txt",
                                                         "contentNode/stake_txt",
                                                         "contentNode/mask/SingleItem3_tr",
                                                         ROW "rank",
                                                         ROW "head/mask/headImg",
                                                         ROW "head/playerName",
                                                         ROW "result/winner",
                                                         ROW "result/win",
                                                         ROW "result/lost",
                                                         ROW "result/out",
                                                         ROW "joker_txt",
                                                         ROW "boom_txt",
                                                         ROW "score_txt",
                                                         ROW "cardsArea/mask",
                                                         ROW "cardsArea/totalSorce/label",
                                                         ROW "discount/label",
                                                         ROW "surNode",
                                                         ROW "house_txt",
                                                         ROW "settleSorce",
                                                         ROW "selfFrame"});

bool IsSelf(const std::string& role) {
    return RoleInfo::Instance()->isSelfId(role);
}

template <class List>
void LayCards(Node* area, Node* points, const List& list) {
    constexpr int kMost = 54;
    MalayCards cards(list.begin(), list.begin() + std::min<int>(list.size(), kMost));
    for (CardValue& card : cards) card = strategyUtil::RemoveExtensionData(card);
    std::erase_if(cards, [](CardValue card) { return !IsMalayCard(card); });
    std::ranges::sort(cards, {}, [](CardValue c) { return GinVodiUtil::GetSuit(c) * 20 + GinVodiUtil::GetRank(c); });
    LayResultCards(area, points, cards);
}

}  // namespace

std::string MalayWinner(const gin::game::S2CGameSettle& settle) {
    for (auto& player : settle.players())
        if (player.winflag() == S2CPlayerSettleInfo::Winner) return player.role();
    return "";
}

// --- Who has won

void malayRyJiesuanResult_view::OnCreate() {
    PopPage::OnCreate();
    CloseBy({"ViewNode_tr/btnStay_tr"});
    ButtonWarp::Get(GetNode()->Find("ViewNode_tr/btnBack_tr"), kCloseSound)->SetClickFunc([this] {
        MalayRyNetSystem::AskToLeave();
        Dismiss();
    });
    for (eMsg id : kPopBus) MsgMgr::Instance()->Regist(id, this);
}

void malayRyJiesuanResult_view::OnRelease() {
    PopPage::OnRelease();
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
    if (mPrice < 0 || !data) return;
    if (data->mSettlement) return UIManager::Instance()->CloseView("malayRyJiesuanResult_view", this);
    const int64_t price = data->GetLeavingPrice();
    if (std::exchange(mPrice, price) == price) return;
    ShowPrice();
    auto* leave = ButtonWarp::Get(GetNode()->Find("ViewNode_tr/btnBack_tr"), kCloseSound);
    leave->SetBtnState(ButtonWarp::eDisable);
    mReads.Kill();
    mReads = After(kReads, [leave] { leave->SetBtnState(ButtonWarp::eNormal); }).SetOwner(leave->GetNode());
}

void malayRyJiesuanResult_view::ShowPrice() {
    ShowText(GetNode(), "ViewNode_tr/why_txt", Localization::Format("MALAY_OUT_WHY", Amount(mPrice)));
}

void malayRyJiesuanResult_view::OnShow(const Args& args) {
    constexpr float kSeen = 4, kFade = 1, kTurn = 3;
    PopPage::OnShow(args);
    const auto data = MalayRyData::Get();
    if (!data) return;
    const bool isOut = !data->mSettlement;
    const auto* player = isOut ? data->GetSelf() : data->Find(MalayWinner(*data->mSettlement));
    const bool isOwn = player && IsSelf(player->RoleId());
    if (player)
        HeadImgLoad::FreshHead({GetNode()->Find<Image>(HEAD "mask/headImage_img"), false,
                                player->Info().headinfo().avator(), player->Info().headinfo().icon()});
    for (const char* path : {"ViewNode_tr/btnBack_tr", "ViewNode_tr/btnStay_tr", "ViewNode_tr/why_img"})
        ShowPart(GetNode(), path, isOut);
    for (const char* path : {HEAD "stars_tr", HEAD "light_tr"}) ShowPart(GetNode(), path, !isOut);
    if (auto* ribbon = GetNode()->Find<Image>(HEAD "ribbon_img"))
        ribbon->SetSprite(isOut ? "ui_atlas/common/ribbon_grey" : "ui_atlas/common/ribbon_red");
    ShowText(GetNode(), HEAD "ribbon_img/ribbon_txt",
             Localization::GetStr(isOut   ? "MALAY_YOU_OUT"
                                  : isOwn ? "MALAY_YOU_GAME"
                                          : "SIGN_WINNER"));
    if (isOut) {
        mPrice = data->GetLeavingPrice();
        return ShowPrice();
    }
    ShowText(GetNode(), "ViewNode_tr/why_txt", player && !isOwn ? player->Info().headinfo().name() : "");
    PlaySound(isOwn ? eSound::eWon : eSound::eLost);
    if (auto* stars = GetNode()->Find<OpacityGroup>(HEAD "stars_tr")) {
        stars->SetAlpha(0);
        FadeTo(stars, 1, kFade).SetLoops(-1, eLoop::eYoyo);
    }
    if (Node* light = GetNode()->Find(HEAD "light_tr"))
        RotateTo(light, {0, 0, 360}, kTurn).SetEase(eEase::eLinear).SetLoops(-1);
    After(kSeen, {this, &malayRyJiesuanResult_view::Dismiss}).SetOwner(GetNode());
}

// --- What it has brought

void malayRyJiesuan_view::OnCreate() {
    UIBase::OnCreate();
    HorseLampTips::WaitWhileShown(GetNode());
    BackKey::Set(GetNode(), {this, &malayRyJiesuan_view::OnClickPlayAgain}, {"constNode/btnPlayAgain_tr"});
    ButtonWarp::Get(GetNode()->Find("constNode/btnExit_tr"), kClick)->SetClickFunc(&MalayRyNetSystem::AskToLeave);
}

void malayRyJiesuan_view::OnShow(const Args& args) {
    constexpr float kRead = 4;
    UIBase::OnShow(args);
    MsgMgr::Instance()->SendMsg(0, eMsg::eMalayRyCloseDownPage);
    const auto data = MalayRyData::Get();
    if (mSurTime || !data || !data->mSettlement) return;  // another view lay over it
    PlaySound(eSound::eGoldCounted);
    ShowRankRise().SetOwner(GetNode());
    const auto settle = data->mSettlement;
    for (int i = 0; i < std::min(settle->players_size(), kRows); ++i)
        Fill(GetNode()->Find(fmt::format("contentNode/mask/SingleItem{}_tr", i)), settle->players(i), settle->boom());
    for (const char* path : {"constNode/btnPlayAgain_tr", "constNode/btnExit_tr", "constNode/surplusTime_tr"})
        ShowPart(GetNode(), path, !Tutorial::IsInTutorial());  // a lesson has a way out of its own
    if (Tutorial::IsInTutorial())
        After(kRead, [] { MsgMgr::Instance()->SendMsg(0, eMsg::eTutorialTriggerFromLocal); }).SetOwner(GetNode());
    ShowStake(GetNode(), true);
    const std::string winner = MalayWinner(*settle);
    ShowText(GetNode(), "constNode/title_img/title_txt",
             Localization::GetStr(IsSelf(winner) ? "JS_WON" : "TIPS_PJ_015"));
    // Behind this view the table is made ready.
    data->ClearTable();
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshUI);
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshPlayer);
    mSurTime = std::clamp(singleValue::GetInt("RUMMY_500_JIESUAN_TIME"), 3, 60);
    const auto tick = [this] {
        if (mSurTime)
            ShowText(GetNode(), "constNode/surplusTime_tr/surplusTimeValue_txt", std::to_string(--mSurTime));
        else if (!Tutorial::IsInTutorial())
            OnClickPlayAgain();
    };
    After(1, {}).SetLoops(-1).OnStep(tick).SetOwner(GetNode());
    tick();
}

void malayRyJiesuan_view::Fill(Node* row, const S2CPlayerSettleInfo& player, int boom) {
    if (!row) return;
    const auto data = MalayRyData::Get();
    const auto* known = data->Find(player.role());
    const auto flag = player.winflag();
    row->SetActive(true);
    row->Get<Image>()->SetSprite(flag == S2CPlayerSettleInfo::Winner ? "ui_atlas/jiesuan/js_green"
                                                                     : "ui_atlas/jiesuan/js_grey");
    ShowPart(row, "selfFrame", IsSelf(player.role()));
    if (auto* rank = row->Find<Image>("rank"))
        rank->SetSprite(fmt::format("ui_atlas/malay/flag_{}", std::clamp(player.rank(), 0, kRows - 1) + 1));
    if (known) {
        const auto& head = known->Info().headinfo();
        ShowText(row, "head/playerName", head.name());
        HeadImgLoad::FreshHead({row->Find<Image>("head/mask/headImg"), false, head.avator(), head.icon()});
    }
    ShowPart(row, "result/out", flag == S2CPlayerSettleInfo::Out);
    ShowPart(row, "result/winner", flag == S2CPlayerSettleInfo::Winner);
    ShowPart(row, "result/win", flag == S2CPlayerSettleInfo::Win);
    ShowPart(row, "result/lost", flag == S2CPlayerSettleInfo::Lost || flag == S2CPlayerSettleInfo::Normal);
    ShowText(row, "joker_txt", std::to_string(player.jokernum()));
    ShowText(row, "boom_txt", fmt::format("X {}", boom));
    ShowText(row, "score_txt", std::to_string(player.score()));
    ShowPart(row, "discount", player.percentage() >= 1);
    ShowText(row, "discount/label", fmt::format("{}%", player.percentage()));
    ShowPart(row, "surNode", player.isbankrupted());
    const bool paysLess = player.percentage() >= 1 && player.lostgold() < 0 && !player.isbankrupted();
    if (paysLess) ShowText(row, "house_txt", Localization::Format("MALAY_SECOND", player.percentage()));
    ShowPart(row, "house_txt", paysLess || (player.lostgold() > 0 && !Tutorial::IsInTutorial()));
    if (auto* gold = row->Find<Text>("settleSorce")) {
        gold->SetText((player.lostgold() > 0 ? "+" : "") + Amount(player.lostgold()));
        gold->SetColor(player.lostgold() < 1 ? kBad : kGood);
    }
    ShowText(row, "cardsArea/totalSorce/label", std::to_string(player.point()));
    if (Node* area = row->Find("cardsArea/mask")) LayCards(area, row->Find("cardsArea/totalSorce"), player.cards());
}

void malayRyJiesuan_view::OnClickPlayAgain() {
    PlaySound(kCloseSound);
    if (const auto data = MalayRyData::Get(); data && data->mView) data->mView->ShowBanner("TIPS_PJ_017");
    UIManager::Instance()->CloseView("malayRyJiesuan_view");
}

}  // namespace cr
