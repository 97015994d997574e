/*
 * Draws a ladder of rewards, one slot each, and lets the player claim the first step that is not
 * gained yet by watching a video. The ladder belongs to Rewards; this page keeps only the index of
 * the current step and redraws everything from the ladder when it is shown, when
 * eUpdateRewardsFromAds comes and when the wait for the next step runs out. A click starts the
 * video, the video's callback hands the claim to Claims, and the server's answer settles that
 * claim. The page closes by itself once an accepted answer leaves no step open.
 */
#include "rewards/rewards_from_ads_view.h"

#include <algorithm>

#include "boot/platform_bridges.h"
#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/view_nodes.h"
#include "engine/image.h"
#include "engine/log.h"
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

// The parts of one slot, looked up again for each drawing, so that nothing about single slots is
// stored in the page.
struct Slot {
    Node *taken, *light, *waits, *time;
    Image* icon;
    Text* amount;
};
const ViewNodes<Slot> kSlot("rewardsFromAds_view", "ViewNode_tr/RewardNode/slot_1",
                            {{"signed", &Slot::taken},
                             {"light", &Slot::light},
                             {"itemSurplusTimeNode", &Slot::waits},
                             {"itemSurplusTimeNode/timeLabel", &Slot::time},
                             {"icon", &Slot::icon},
                             {"numlabel", &Slot::amount}});

auto& GetLadder() {
    return Rewards::Get().mCurRewardFromAdsItemList;
}

// The steps go in order, so the first one not gained is the current one: with gained, gained,
// open, open it gives 2. An empty ladder gives -1, just like one that is wholly claimed.
int FindCurrent() {
    const auto& ladder = GetLadder();
    const auto next = std::ranges::find_if(ladder, [](auto& r) { return !r->isgained(); });
    return next == ladder.end() ? -1 : static_cast<int>(next - ladder.begin());
}

/// Gold or gems have words of their own.
std::string Say(const gin::role::RewardItem& reward, const char* gold, const char* gems) {
    // A reward type of zero is gold and anything else is gems. The same test picks icons and
    // labels below.
    return Localization::Format(reward.rewardtype() ? gems : gold, Amount(reward.rewardnum()));
}

}  // namespace

const ViewNodes<rewardsFromAds_view::Nodes> rewardsFromAds_view::kNodes(
    "rewardsFromAds_view",
    {{"mask_tr", &Nodes::mask},
     {"ViewNode_tr/constNode/bar_blue2/btnClose1_tr", &Nodes::close},
     {"ViewNode_tr/RewardNode", &Nodes::slots},
     {"ViewNode_tr/constNode/bar_blue2/surplusTime_txt", &Nodes::timeLeft},
     {"ViewNode_tr/constNode/curRewardLabel_txt", &Nodes::words},
     {"ViewNode_tr/btnNode", &Nodes::buttons},
     {"ViewNode_tr/btnNode/normalStateNode_tr", &Nodes::ready},
     {"ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr", &Nodes::watch},
     {"ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/{}",
      &Nodes::faces,
      {"DetailInfoBtn_tr", "watchVideoBtn_tr"}},
     {"ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/curRewardNumLabel_txt", &Nodes::amount},
     {"ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/label", &Nodes::collect},
     {"ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/icon_coin", &Nodes::gold},
     {"ViewNode_tr/btnNode/normalStateNode_tr/btnWathchAds_tr/DetailInfoBtn_tr/icon_diamond", &Nodes::gems},
     {"ViewNode_tr/btnNode/gainedStateNode_tr", &Nodes::notYet},
     {"ViewNode_tr/btnNode/gainedStateNode_tr/btnNextRewardSurplus_tr", &Nodes::later},
     {"ViewNode_tr/btnNode/gainedStateNode_tr/btnNextRewardSurplus_tr/nextSurplus_txt", &Nodes::nextTime}});

void rewardsFromAds_view::OnCreate() {
    PopPage::OnCreate();
    mNodes = kNodes.Find(GetNode());
    // The button that shows the time to the next reward closes the page too, as there is nothing
    // to watch until then.
    CloseBy({mNodes.mask, mNodes.close, mNodes.later});
    ButtonWarp::Get(mNodes.watch.Get(), kClick)->SetClickFunc({this, &rewardsFromAds_view::OnClickWatch});
}

void rewardsFromAds_view::OnShow(const Args& args) {
    // The answers and the message are taken up here and dropped in OnHide, so a hidden page
    // neither redraws nor closes itself on an answer.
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
    // The flipping of the button repeats without end, so it has to be stopped by hand.
    canGainRewardBtnTransTween.Kill();
}

bool rewardsFromAds_view::HandleMsg(int, eMsg, const Extra&) {
    UpdateDisplayState();
    return false;
}

void rewardsFromAds_view::UpdateDisplayState() {
    // This comes first, because ShowSlot compares each slot with mCurItemIndex to find the lit
    // one.
    mCurItemIndex = FindCurrent();
    LogInfo("mCurItemIndex : {}", mCurItemIndex);
    const auto& ladder = GetLadder();
    for (int i = 0; i < kSlots; ++i) {
        Node* slot = mNodes.slots->GetChild(i);
        // A ladder shorter than kSlots hides the slots left over: with three rewards, the slots at
        // 3 and 4 go dark.
        const bool exists = i < std::ssize(ladder);
        slot->SetActive(exists);
        if (exists) ShowSlot(slot, i, *ladder[i]);
    }
    // With no step open there is no reward to describe, so ShowCurrent is left out and the buttons
    // and words are hidden.
    if (mCurItemIndex >= 0) ShowCurrent(*ladder[mCurItemIndex]);
    ShowNode(mNodes.buttons, mCurItemIndex >= 0);
    mNodes.words->GetNode()->SetActive(mCurItemIndex >= 0);
    CountDown::SetLeft(mNodes.timeLeft.Get(), Rewards::Get().mRewardFromAdsTotalSurplusTime, {},
                       Localization::GetStr("LUCKY_SPIN_01"));
}

void rewardsFromAds_view::ShowSlot(Node* n, int index, const gin::role::RewardItem& reward) {
    const Slot slot = kSlot.Find(n);
    ShowNode(slot.taken, reward.isgained());
    ShowNode(slot.light, index == mCurItemIndex);
    // Gold has a picture for each step, numbered from 1, so index 0 takes sign_gold1. Gems share
    // one picture.
    slot.icon->SetSprite(reward.rewardtype() ? "ui_atlas/common/gems"
                                             : fmt::format("ui_atlas/sevensign/sign_gold{}", index + 1));
    slot.icon->SetGrey(reward.isgained());
    slot.amount->SetColor(reward.isgained() ? Color::Hex(0x2f8f57) : Color::Hex(0x43260f));
    ShowText(slot.amount, Amount(reward.rewardnum()));
    // Only the current step shows a wait; later ones have none until their turn. This label needs
    // no action at its end, since the counter set in ShowCurrent redraws the page.
    const bool waits = index == mCurItemIndex && reward.surplustime() > 0;
    ShowNode(slot.waits, waits);
    if (waits) CountDown::SetLeft(slot.time, reward.surplustime());
}

void rewardsFromAds_view::ShowCurrent(const gin::role::RewardItem& reward) {
    // Zero and negative seconds both count as ready.
    const bool isReady = reward.surplustime() < 1;
    ShowNode(mNodes.ready, isReady);
    ShowNode(mNodes.notYet, !isReady);
    if (isReady) return ShowReady(reward);
    ShowText(mNodes.words, Say(reward, "WATCH_content_4", "WATCH_content_5"));
    // Besides stopping the flips on a hidden button, this lets ShowReady start them afresh, as it
    // does nothing while the tween is alive.
    canGainRewardBtnTransTween.Kill();
    CountItDown(mNodes.nextTime.Get(), reward.surplustime());
}

/// The button says by turns what there is, and how to get it.
void rewardsFromAds_view::ShowReady(const gin::role::RewardItem& reward) {
    const bool isGems = reward.rewardtype();
    ShowText(mNodes.words, Say(reward, "WATCH_content_2", "WATCH_content_3"));
    ShowText(mNodes.amount, Amount(reward.rewardnum()));
    ShowText(mNodes.collect, Localization::GetStr(isGems ? "WATCH_button_7" : "WATCH_button_6"));
    ShowNode(mNodes.gold, !isGems);
    ShowNode(mNodes.gems, isGems);
    // Redraws may come at any moment. Without this check each would flip the faces out of turn and
    // add another endless loop beside the first.
    if (canGainRewardBtnTransTween.IsAlive()) return;
    // Each face is turned to the opposite of what it is, so the two take turns only if one starts
    // on and the other off. The nodes are copied, so the loop doesn't reach into the page.
    auto flip = [faces = mNodes.faces] {
        for (auto& face : faces) ShowNode(face, face && !face->IsSelfActive());
    };
    flip();
    Sequence every;
    every.Interval(3).Call(flip).SetLoops(-1);
    canGainRewardBtnTransTween = every;
}

// When the seconds are over the whole page is drawn again, which moves the button from waiting to
// ready if the ladder says so.
void rewardsFromAds_view::CountItDown(Node* text, int seconds) {
    CountDown::SetLeft(text, seconds, {this, &rewardsFromAds_view::UpdateDisplayState});
}

void rewardsFromAds_view::OnClickWatch() {
    gin::role::WatchAdClick click;
    click.set_adtype(gin::role::WatchAdClick::RewardAd);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_WATCH_ADDS_CLICK, click);
    LogClick(GeneralDataPoint::WatchAds);
    FirebaseAnalytics::LogEvent("click_ad_watch");
    // The callback holds nothing of the page, so the claim can be made even if the page has gone
    // by then. The step is read when the claim is asked, not at the click. The check holds while
    // that step is still the open one: for step 2 it turns false once FindCurrent gives 3. A step
    // of -1 never counts as open.
    AdMobMgr::Instance()->PlayAdmob([] {
        // The list comes anew after a lost link, and says whether this one was given.
        Claims::Instance()->Ask(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM, gin::common::EmptyMessage(),
                                [step = FindCurrent()] { return step >= 0 && FindCurrent() == step; });
    });
}

/// The lobby has shown it and marked the step.
void rewardsFromAds_view::ReceiveReward(const gin::role::RewardAdsType& answer) {
    // The claim is settled whether it was granted or refused. A refusal leaves the page open, and
    // so does a success with steps still to come.
    Claims::Instance()->Settle(CMD_C2S_ROLE_GET_REWARD_ADS_ITEM);
    if (answer.success() && FindCurrent() < 0) Close();
}

}  // namespace cr
