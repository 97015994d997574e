#include "profile/season_page.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/sounds.h"
#include "core/ui_render_util.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "lobby/award.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "profile/role_view.h"

namespace cr {
namespace {

using enum eSeasonRewardState;

const ViewPaths kPaths("prefab/ui/roleinfo_view_v2",
                       {"ViewNode_tr/seasonNode_tr/seasonInfoBg_img",
                        "ViewNode_tr/seasonNode_tr/seasonRankHead_tr/starsListNode",
                        "ViewNode_tr/seasonNode_tr/rank_txt",
                        "ViewNode_tr/seasonNode_tr/seasonTime_txt",
                        "ViewNode_tr/seasonNode_tr/seasonPos_txt",
                        "ViewNode_tr/seasonNode_tr/expSlider_tr",
                        "ViewNode_tr/seasonNode_tr/expLabel_txt",
                        "ViewNode_tr/seasonNode_tr/rewardsNode_tr/awardItem_0/icon",
                        "ViewNode_tr/seasonNode_tr/rewardsNode_tr/awardItem_0/gainedSign",
                        "ViewNode_tr/seasonNode_tr/myRank_txt",
                        "ViewNode_tr/seasonNode_tr/rankListNode/Viewport/rankListContent_tr",
                        "ViewNode_tr/seasonNode_tr/seasonRankItem_tr/rankIndexLabel",
                        "ViewNode_tr/seasonNode_tr/noRank_txt",
                        "ViewNode_tr/seasonNode_tr/seasonRankItem_tr/headImg",
                        "ViewNode_tr/seasonNode_tr/seasonRankItem_tr/nameLabel",
                        "ViewNode_tr/seasonNode_tr/seasonRankItem_tr/rankImg",
                        "ViewNode_tr/seasonNode_tr/seasonRankItem_tr/stars",
                        "ViewNode_tr/seasonNode_tr/seasonRankItem_tr/coins",
                        "ViewNode_tr/seasonNode_tr/seasonRankItem_tr/gems",
                        "rewardRulesNode_tr/rewardRulesMask_tr",
                        "rewardRulesNode_tr/panel_tr/btnCloseRules_tr",
                        "rewardRulesNode_tr/panel_tr/ruleContent_tr"});

/// Three bits a box, of which only two values say something.
eSeasonRewardState GetState(int boxes, int index) {
    const int value = boxes >> (3 * index) & 7;
    return value == 1 ? eNoGain : value == 2 ? eGained : eNoReach;
}

void FillRow(Node* row, const gin::common::SeasonRankItemData& data) {
    const auto* season = SeasonManager::Instance();
    const auto& rewards = XLuaMgr::Instance()->season_rank_award;
    const int tier = season->GetRank(data.seasonlev()), stars = season->GetStarsNum(data.seasonlev());
    ShowText(row, "rankIndexLabel", std::to_string(data.rankindex()));
    AvatorSetUtil::Instance()->SetImage(row->Find<Image>("headImg"), data.headinfo().icon(), data.headinfo().avator(),
                                        false);
    ShowAside(row, "nameLabel", PlayerName(data.headinfo().name(), 40));
    row->Find<Image>("rankImg")->SetSprite(SeasonManager::GetSprite(tier));
    // Beyond the ladder's end, what counts is how far.
    const bool isAtEnd = tier == SeasonManager::kTiers - 1 && stars == SeasonManager::kStars;
    const int64_t beyond = int64_t{data.seasonscore()} - season->GetNextRankIntegral(data.seasonlev());
    ShowAside(row, "stars", isAtEnd && beyond > 0 ? "\u200e+" + Amount(beyond) : fmt::format("x{}", stars));
    ShowAside(row, "coins", Amount(std::max(0, rewards.GetInt(data.rankindex(), "reward_gold"))));
    ShowAside(row, "gems", Amount(std::max(0, rewards.GetInt(data.rankindex(), "reward_gem"))));
}

}  // namespace

void SeasonPage::OnCreate() {
    Node* view = GetNode()->GetParent()->GetParent();
    for (int i = 0; i < kBoxes; ++i)
        EventListener::get(GetNode()->Find(fmt::format("rewardsNode_tr/awardItem_{}", i)))->onClick = [this, i] {
            Claim(i);
        };
    ButtonWarp::Get(GetNode()->Find("seasonRankHead_tr"), kClick)->SetClickFunc({this, &SeasonPage::ShowRules});
    const Action back = [view = Ref(view)] {
        PlaySound(kCloseSound);
        ShowPart(view.Get(), "rewardRulesNode_tr", false);
        view->Get<roleinfo_view_v2>()->ShowCard(true);
    };
    BackKey::Set(view->Find("rewardRulesNode_tr"), back, {"rewardRulesMask_tr", "panel_tr/btnCloseRules_tr"});
    GetNode()
        ->Find<RecyclingList>("rankListNode")
        ->Setup(GetNode()->Find("seasonRankItem_tr"),
                [this](Node* row, int i) { FillRow(row, _rankListInfo->allranklist(i)); });
    mAnswers.On(eMsgId::CMD_S2C_ROLE_PULL_SEASON_TOP_RANK, this, &SeasonPage::OnRanking);
    mAnswers.On(eMsgId::CMD_S2C_ROLE_GET_SEASON_BOX_REWARD, this, &SeasonPage::OnClaimed);
    ShowStanding();
    SetBoxes({});
}

void SeasonPage::Ask() {
    if (_rankListInfo) return;
    gin::role::SeasonRankDataC2S ask;
    ask.set_role(GameLobby::Instance()->GetPlayer().roleid());
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_PULL_SEASON_TOP_RANK, ask);
}

void SeasonPage::ShowStanding() {
    const auto* season = SeasonManager::Instance();
    const auto& own = season->GetMySeasonInfo();
    const int tier = season->GetRank(own.seasonlev()), stars = season->GetStarsNum(own.seasonlev());
    const int next = season->GetNextRankIntegral(own.seasonlev());
    Node* n = GetNode();
    SeasonManager::ShowHead(n->Find("seasonRankHead_tr"), tier, stars);
    n->Find<Image>("seasonInfoBg_img")->SetSprite(fmt::format("ui_atlas/roleinfo/season_bg{}", tier + 1));
    ShowText(n, "rank_txt", SeasonManager::GetName(tier) + " " + SeasonManager::GetStars(stars));
    n->Find<Slider>("expSlider_tr")->SetValue(static_cast<float>(own.score()) / static_cast<float>(next));
    ShowText(n, "expLabel_txt", fmt::format("{}/{}", Amount(own.score()), Amount(next)));
    ShowText(n, "seasonTime_txt", OneLine(own.timedescript(), 60));
    ShowText(n, "seasonPos_txt", fmt::format("S{}", own.seasonid()));
}

void SeasonPage::OnRanking(const gin::role::SeasonRankDataS2C& answer) {
    _rankListInfo = std::make_shared<gin::role::SeasonRankDataS2C>(answer);
    auto* list = GetNode()->Find<RecyclingList>("rankListNode");
    list->SetCount(answer.allranklist_size());
    list->Refresh();
    ShowPart(GetNode(), "noRank_txt", answer.allranklist().empty());
    ShowText(GetNode(), "myRank_txt",
             Localization::Format("SEASON_PLACE", answer.myrank() < 1 ? "--" : std::to_string(answer.myrank())));
}

// --- The boxes

void SeasonPage::SetBoxes(const gin::common::SeasonRewardInfo& boxes) {
    for (int i = 0; i < kBoxes; ++i) {
        _finishState[i] = GetState(boxes.boxreward(), i);
        ShowBox(i);
    }
}

void SeasonPage::ShowBox(int index) {
    Node* box = GetNode()->Find(fmt::format("rewardsNode_tr/awardItem_{}", index));
    Node* icon = box->Find("icon");
    const eSeasonRewardState state = _finishState[index];
    ShowPart(box, "gainedSign", state == eGained);
    icon->Get<Image>()->SetColor(state == eGained ? Color{.5f, .5f, .5f} : Color{});
    UIRenderUtil::GrayAll(icon, state == eNoReach);
    SingleAnimation::Get(icon)->ClearAni();
    icon->SetLocalScale(Vec3(1));
    if (state == eNoGain)
        SingleAnimation::Get(icon)->ShowAni(
            PunchScale(icon, Vec3(.3f, .3f, .3f), 3.5f, 3, .5f).SetEase(eEase::eInQuad).SetLoops(-1));
}

void SeasonPage::Claim(int index) {
    constexpr double kPatience = 5;  // for the answer
    const double now = Engine::Get().GetRealTime();
    if (_finishState[index] != eNoGain || now < mClaimed[index]) return;
    mClaimed[index] = now + kPatience;
    PlaySound(eSound::eGoldCollected);
    gin::common::SeasonNeedIndex claim;
    claim.set_rewardindex(index);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_BOX_REWARD, claim);
}

void SeasonPage::OnClaimed(const gin::common::SeasonGotStatus& answer) {
    const int index = answer.rewardindex();
    if (!answer.getstatus()) {  // perhaps it was opened before, and that answer was lost
        gin::role::CommonRole ask;
        ask.set_role(GameLobby::Instance()->GetPlayer().roleid());
        return GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_SEASON_DATA, ask);
    }
    if (index < 0 || index >= kBoxes || _finishState[index] != eNoGain) return;
    _finishState[index] = eGained;
    ShowBox(index);
    ShowAward(answer.rewardtype(), answer.goldnum());
    if (std::ranges::find(_finishState, eNoGain) != _finishState.end()) return;
    Rewards::Get().mRedPointFreshs[eRedPointEnum::eSeasonRewards] = false;
    MsgMgr::Instance()->SendMsg(0, eMsg::eFreshRedPoint);
}

// --- The ladder

void SeasonPage::ShowRules() {
    Node* view = GetNode()->GetParent()->GetParent();
    const auto* season = SeasonManager::Instance();
    Node* tiers = view->Find("rewardRulesNode_tr/panel_tr/ruleContent_tr");
    for (int tier = 0; tier < tiers->GetChildCount(); ++tier) {
        ShowText(tiers->GetChild(tier), "label", SeasonManager::GetName(tier));
        for (int star = 0; star < SeasonManager::kStars; ++star) {
            const int row = tier * SeasonManager::kStars + star;
            const bool isLast = row == SeasonManager::kTiers * SeasonManager::kStars - 1;
            ShowText(tiers->GetChild(tier), fmt::format("singleRulesItem_{}/label", star),
                     Amount(season->GetFloor(row)) + (isLast ? "+" : "-" + Amount(season->GetNextRankIntegral(row))));
        }
    }
    ShowPart(view, "rewardRulesNode_tr", true);
    view->Get<roleinfo_view_v2>()->ShowCard(false);
}

}  // namespace cr
