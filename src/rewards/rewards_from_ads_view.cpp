#include "rewards/rewards_from_ads_view.h"

#include <algorithm>

#include "boot/platform_bridges.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/ui_render_util.h"
#include "engine/image.h"
#include "engine/log.h"
#include "engine/template.h"
#include "lobby/click_log.h"
#include "lobby/count_down.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/claims.h"
#include "rewards/rewarded_video.h"

namespace cr {
namespace {

using enum eMsgId;

const ViewPaths kPaths("prefab/ui/rewardsFromAds_view",
                       {"mask_tr", "ViewNode_tr/RewardNode", "ViewNode_tr/constNode/bar_blue2/surplusTime_txt",
                        "ViewNode_tr/constNode/bar_blue2/btnClose1_tr", "ViewNode_tr/constNode/curRewardLabel_txt",
                        "ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/curRewardNumLabel_txt",
                        "ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/label",
                        "ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/icon_coin",
                        "ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/icon_diamond",
                        "ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/watchVideoBtn_tr",
                        "ViewNode_tr/btnNode/gainedStateNode_tr/btnNextRewardSurplus_tr/nextSurplus_txt"});

const std::string kWatch = "ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr";

auto& GetLadder() {
    return Rewards::Get().mCurRewardFromAdsItemList;
}

int FindCurrent() {
    const auto& ladder = GetLadder();
    const auto next = std::ranges::find_if(ladder, [](auto& r) { return !r->isgained(); });
    return next == ladder.end() ? -1 : static_cast<int>(next - ladder.begin());
}

/// Gold or gems have words of their own.
std::string Say(const gin::role::RewardItem& reward, const char* gold, const char* gems) {
    return Localization::Format(reward.rewardtype() ? gems : gold, Amount(reward.rewardnum()));
}

}  // namespace

void rewardsFromAds_view::OnCreate() {
    PopPage::OnCreate();
    CloseBy({"mask_tr", "ViewNode_tr/constNode/bar_blue2/btnClose1_tr",
             "ViewNode_tr/btnNode/gainedStateNode_tr/btnNextRewardSurplus_tr"});
    ButtonWarp::Get(GetNode()->Find(kWatch), kClick)->SetClickFunc({this, &rewardsFromAds_view::OnClickWatch});
}

void rewardsFromAds_view::OnShow(const Args& args) {
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_RET_REWARD_ADS_TYPE, this, &rewardsFromAds_view::ReceiveReward, false);
    MsgMgr::Instance()->Regist(eMsg::eUpdateRewardsFromAds, this);
    UpdateDisplayState();
    PopPage::OnShow(args);
}

void rewardsFromAds_view::OnHide() {
    PopPage::OnHide();
    mAnswers.reset();
    MsgMgr::Instance()->UnRegist(eMsg::eUpdateRewardsFromAds, this);
    canGainRewardBtnTransTween.Kill();
}

bool rewardsFromAds_view::HandleMsg(int, eMsg, const Extra&) {
    UpdateDisplayState();
    return false;
}

void rewardsFromAds_view::UpdateDisplayState() {
    mCurItemIndex = FindCurrent();
    LogInfo("mCurItemIndex : {}", mCurItemIndex);
    const auto& ladder = GetLadder();
    Node* slots = GetNode()->Find("ViewNode_tr/RewardNode");
    for (int i = 0; i < kSlots; ++i) {
        Node* slot = slots->GetChild(i);
        const bool exists = i < std::ssize(ladder);
        slot->SetActive(exists);
        if (exists) ShowSlot(slot, i, *ladder[i]);
    }
    if (mCurItemIndex >= 0) ShowCurrent(*ladder[mCurItemIndex]);
    ShowPart(GetNode(), "ViewNode_tr/btnNode", mCurItemIndex >= 0);
    ShowPart(GetNode(), "ViewNode_tr/constNode/curRewardLabel_txt", mCurItemIndex >= 0);
    CountDown::SetLeft(GetNode()->Find("ViewNode_tr/constNode/bar_blue2/surplusTime_txt"),
                       Rewards::Get().mRewardFromAdsTotalSurplusTime, {}, Localization::GetStr("LUCKY_SPIN_01"));
}

void rewardsFromAds_view::ShowSlot(Node* slot, int index, const gin::role::RewardItem& reward) {
    ShowPart(slot, "signed", reward.isgained());
    ShowPart(slot, "light", index == mCurItemIndex);
    auto* icon = slot->Find<Image>("icon");
    icon->SetSprite(reward.rewardtype() ? "ui_atlas/common/gems"
                                        : fmt::format("ui_atlas/sevensign/sign_gold{}", index + 1));
    icon->SetColor(reward.isgained() ? Color::Hex(0x808080) : Color());
    slot->Find<Text>("numlabel")->SetColor(reward.isgained() ? Color::Hex(0x2f8f57) : Color::Hex(0x43260f));
    ShowText(slot, "numlabel", Amount(reward.rewardnum()));
    const bool waits = index == mCurItemIndex && reward.surplustime() > 0;
    ShowPart(slot, "itemSurplusTimeNode", waits);
    if (waits) CountDown::SetLeft(slot->Find("itemSurplusTimeNode/timeLabel"), reward.surplustime());
}

void rewardsFromAds_view::ShowCurrent(const gin::role::RewardItem& reward) {
    const bool isReady = reward.surplustime() < 1;
    ShowPart(GetNode(), "ViewNode_tr/btnNode/normalStateNode_tr", isReady);
    ShowPart(GetNode(), "ViewNode_tr/btnNode/gainedStateNode_tr", !isReady);
    if (isReady) return ShowReady(reward);
    ShowText(GetNode(), "ViewNode_tr/constNode/curRewardLabel_txt", Say(reward, "WATCH_content_4", "WATCH_content_5"));
    canGainRewardBtnTransTween.Kill();
    CountItDown(GetNode()->Find("ViewNode_tr/btnNode/gainedStateNode_tr/btnNextRewardSurplus_tr/nextSurplus_txt"),
                reward.surplustime());
}

/// The button says by turns what there is, and how to get it.
void rewardsFromAds_view::ShowReady(const gin::role::RewardItem& reward) {
    Node* button = GetNode()->Find(kWatch);
    const bool isGems = reward.rewardtype();
    ShowText(GetNode(), "ViewNode_tr/constNode/curRewardLabel_txt", Say(reward, "WATCH_content_2", "WATCH_content_3"));
    ShowText(button, "DetailInfoBtn_tr/curRewardNumLabel_txt", Amount(reward.rewardnum()));
    ShowText(button, "DetailInfoBtn_tr/label", Localization::GetStr(isGems ? "WATCH_button_7" : "WATCH_button_6"));
    ShowPart(button, "DetailInfoBtn_tr/icon_coin", !isGems);
    ShowPart(button, "DetailInfoBtn_tr/icon_diamond", isGems);
    if (canGainRewardBtnTransTween.IsAlive()) return;
    auto flip = [button = Ref(button)] {
        if (!button) return;
        for (const char* face : {"DetailInfoBtn_tr", "watchVideoBtn_tr"}) {
            Node* n = button->Find(face);
            n->SetActive(!n->IsSelfActive());
        }
    };
    flip();
    Sequence every;
    every.Interval(3).Call(flip).SetLoops(-1);
    canGainRewardBtnTransTween = every;
}

void rewardsFromAds_view::CountItDown(Node* text, int seconds) {
    CountDown::SetLeft(text, seconds, {this, &rewardsFromAds_view::UpdateDisplayState});
}

void rewardsFromAds_view::OnClickWatch() {
    gin::role::WatchAdClick click;
    click.set_adtype(gin::role::WatchAdClick::RewardAd);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_WATCH_ADDS_CLICK, click);
    LogClick(GeneralDataPoint::WatchAds);
    FirebaseAnalytics::LogEvent("click_ad_watch");
    AdMobMgr::Instance()->PlayAdmob([] {
        // The list comes anew after a lost link, and says whether this one was given.
        Claims::Instance()->Ask(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM, gin::common::EmptyMessage(),
                                [step = FindCurrent()] { return step >= 0 && FindCurrent() == step; });
    });
}

/// The lobby has shown it and marked the step.
void rewardsFromAds_view::ReceiveReward(const gin::role::RewardAdsType& answer) {
    Claims::Instance()->Settle(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM);
    if (answer.success() && FindCurrent() < 0) Close();
}

}  // namespace cr
