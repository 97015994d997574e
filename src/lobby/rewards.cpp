/*
 * Keeps what the server says about activities, rewarded videos, spins and help for the bankrupt,
 * and shows the awards that follow. Handlers write into the one shared Rewards and then send a
 * message so that views read it again. The server sends remaining times once; repeating tweens
 * count them down here until a new push replaces them. Pages that are not urgent go through the
 * StackUIManager or wait for the return to the lobby, so their conditions are checked again when
 * their turn comes.
 */
#include "lobby/rewards.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "lobby/award.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/role_info.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

// The first call comes after one second, not at once. It repeats without end, so whoever starts it
// must keep the tween and kill it.
Tween EverySecond(Action then) {
    Sequence every;
    every.Interval(1).Call(std::move(then)).SetLoops(-1);
    return every;
}

// Stops at zero and lifts negative numbers to it: 5 gives 4, while 1, 0 and -3 all give 0.
int OneLess(int seconds) {
    return std::max(seconds, 1) - 1;
}

// --- Activities and rewarded videos

void ReceiveActivityData(GameLobby&, gin::role::ActiveIsOpen& push) {
    // A push replaces the whole list, so the old countdowns are killed before their handles are
    // dropped and new ones start.
    for (const Tween& countdown : Rewards::Get().activityTweens) countdown.Kill();
    Rewards::Get().activityTweens.clear();
    Rewards::Get().openActivityItemDic.clear();
    for (auto& activity : push.activeinfo())
        Rewards::Get().openActivityItemDic[static_cast<ActivityType>(activity.type())] =
            std::make_shared<gin::role::ActiveType>(activity);
    // Started only once the map is complete: of two entries with the same type the later one stays
    // and gets a single countdown. Tween and map share the object, so whoever reads the map sees
    // the time that is left.
    for (auto& [type, activity] : Rewards::Get().openActivityItemDic)
        Rewards::Get().activityTweens.push_back(EverySecond([a = activity] { a->set_time(OneLess(a->time())); }));
    Tell(eMsg::eRefreshLobbyActivity);
}

void CloseActivity(GameLobby&, gin::role::ActiveClose& push) {
    const auto type = static_cast<ActivityType>(push.type());
    if (type == ActivityType::LuckSpin) UIManager::Instance()->CloseView("dial_view");
    // The countdown has its own reference to the activity, so it runs on without the map's entry
    // until the next push kills it.
    Rewards::Get().openActivityItemDic.erase(type);
    Tell(eMsg::eRefreshLobbyActivity);
}

void KeepWheel(GameLobby& lobby, gin::role::ReturnRouletteInfo& answer) {
    constexpr int kCollected = 8;  // today's result
    Rewards::Get().spinTaskStateList.assign(answer.task().begin(), answer.task().end());
    Rewards::Get().lastRewardIndexList.assign(answer.roulette().begin(), answer.roulette().end());
    // The field holds several flags in one number, and only the bit of value 8 matters: 12 counts
    // as collected, 7 does not.
    Rewards::Get().spinFinish = lobby.GetPlayer().annexs().reward() & kCollected;
    Tell(eMsg::eRefreshLobbyActivity);
}

// The first step not yet gained, in the server's order; null when the list is empty or all are
// gained.
std::shared_ptr<gin::role::RewardItem> FindNextVideo() {
    const auto& ladder = Rewards::Get().mCurRewardFromAdsItemList;
    const auto next = std::ranges::find_if(ladder, [](auto& step) { return !step->isgained(); });
    return next == ladder.end() ? nullptr : *next;
}

// Only the next step counts down, the later ones keep their full time. The tween shares ownership
// of the step, which therefore outlives a list cleared by a new push.
void CountNextVideo() {
    if (const auto next = FindNextVideo())
        Rewards::Get().UpdateCurrentTween_RewardFromAds(
            EverySecond([next] { next->set_surplustime(OneLess(next->surplustime())); }));
}

void TellVideos() {
    Tell(eMsg::eUpdateLobbyRewardsFromAds);
    Tell(eMsg::eUpdateRewardsFromAds);
}

void ReceiveRewardsFromAdsData(GameLobby&, gin::role::RewardFromAds& push) {
    Rewards::Get().mCurRewardFromAdsItemList.clear();
    for (auto& step : push.itemlist())
        Rewards::Get().mCurRewardFromAdsItemList.push_back(std::make_shared<gin::role::RewardItem>(step));
    Rewards::Get().mCurRewardFromAdsGainedFinish = push.gainfinsh();
    LogInfo("mCurRewardFromAdsGainedFinish :{}", push.gainfinsh());
    if (!push.gainfinsh()) {
        const int reset = Rewards::Get().mRewardFromAdsTotalSurplusTime = push.resetsurplustime();
        // A negative time is only logged; the first tick turns it into 0.
        if (reset < 0) LogError("服务器发送的看广告倒计时为负, number: {}", reset);
        // A running countdown is kept, as it works on the shared number that was just overwritten.
        // A second one beside it would take off two each second.
        if (!Rewards::Get().totalSurplusTime_RewardFromAds.IsAlive())
            Rewards::Get().totalSurplusTime_RewardFromAds = EverySecond([] {  // ends with the lobby
                int& left = Rewards::Get().mRewardFromAdsTotalSurplusTime;
                left = OneLess(left);
            });
        CountNextVideo();
    }
    TellVideos();
}

// --- What was asked for: a lost link may have closed the page by then

/// A page that was to open by itself has nothing to offer any more.
void StopWaiting(std::string_view view) {
    // Removes the page only while it waits in the stack. One whose state_ is set is left alone.
    const auto* page = StackUIManager::Instance()->GetUI(view);
    if (page && !page->state_) StackUIManager::Instance()->RemoveUi(view);
}

void ReceiveVideoReward(GameLobby&, gin::role::RewardAdsType& answer) {
    if (!answer.success()) return LogError("the reward for a video was refused");
    // The reward is booked on the first step not yet gained. If a push has left none, the answer
    // is dropped without an award.
    const auto reward = FindNextVideo();
    if (!reward) return;
    // Must come before the search below, which would otherwise find this same step again.
    reward->set_isgained(true);
    const std::string amount = Amount(reward->rewardnum());
    const bool isGems = reward->rewardtype();
    ShowAward(isGems ? eRewardType::Gem : eRewardType::Gold,
              Localization::Format(isGems ? "WATCH_tips_2" : "WATCH_tips_1", amount), amount);
    // Stores the result and uses it at once. With two of three steps gained before, the third
    // leaves none: both countdowns end. After the second, the third starts counting instead.
    const bool isLast = Rewards::Get().mCurRewardFromAdsGainedFinish = !FindNextVideo();
    isLast ? Rewards::Get().ReleaseDataWhenRewardsFromAdsFinsihed() : CountNextVideo();
    TellVideos();
}

void ReceiveSignIn(GameLobby& lobby, gin::role::RetSignIn& answer) {
    if (answer.success()) return LogError("gain reward failed");
    lobby.GetPlayer().mutable_annexs()->set_sendtype(false);
    StopWaiting("sevenDayDaily_view");
    ShowAward(false, answer.golds());
}

void ReceiveBrokeHelp(GameLobby&, gin::role::Retbankrupt& answer) {
    if (!answer.success()) return;
    const std::string amount = Amount(answer.reward());
    ShowAward(eRewardType::Gold, Localization::Format("LOBBY_REWARD_7", amount), amount);
}

// --- The lucky spin

void LuckSpinInfoCallBack(GameLobby&, gin::role::S2CLuckySpinData& push) {
    // Stored before the page is queued, so that the page finds its data when it opens.
    Rewards::Get()._curLuckSpinData = std::make_shared<gin::role::S2CLuckySpinData>(std::move(push));
    StackUIManager::Instance()->AddUi("luckSpin_view");
}

void ResponseLuckSpinReward(GameLobby&, gin::role::S2CRewardLuckySpin& answer) {
    // Here zero means success; anything else shows a hint and no award.
    if (answer.ret() != 0) return TipsMessage::Open(Localization::GetStr("TIPS_LOBBY_8"));
    ShowAward(answer.rewardtype() ? eRewardType::Gem : eRewardType::Gold, Localization::GetStr("LUCKY_SPIN_27"),
              Amount(answer.rewardnum()));
}

// --- Thanks

void ResponseSeasonRewards(GameLobby&, gin::role::BigRewardStatus& push) {
    Rewards::Get().mRedPointFreshs[eRedPointEnum::eSeasonRewards] = push.updatestatus();
    Tell(eMsg::eFreshRedPoint);
}

void ResponseTutorialRewards(GameLobby& lobby, gin::role::BeginnerReward& push) {
    // The reward has come, so the note that a lesson is still unpaid goes, even if the award is
    // shown later.
    Engine::Get().GetStore().Delete(Rewards::UnpaidLesson());
    // Holds the finished text, not the message: at a table the action runs only on the return to
    // the lobby, long after the handler has ended.
    const Action show = [amount = Amount(push.rewardnum())] {
        ShowAward(eRewardType::Gold, Localization::Format("LOBBY_REWARD_4", amount), amount);
    };
    if (GameLobby::InGame()) return lobby.AddEnterLobbyAction("tutorialReward", show);
    show();
}

void FeedBackAwardCallBack(GameLobby& lobby, const S2CMsgData&) {
    const std::string amount = Amount(singleValue::GetInt("RATE_REWARD"));
    ShowAward(eRewardType::Gold, Localization::Format("LOBBY_REWARD_3", amount), amount);
    lobby.GetPlayer().mutable_annexs()->set_comment(true);  // asked once
}

constexpr const char* kHelp = "broke_help_view";

/// Once, however often the gold falls, and after what else the lobby has to say.
void OfferBrokeHelp() {
    // Asked at the moment of queuing, not when the gold fell: after a table the player may have
    // won enough again.
    if (Rewards::Get().BrokeHelp()) StackUIManager::Instance()->AddUi(kHelp);
}

}  // namespace

void AddRewardHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_OPEN, ReceiveActivityData);
    h.On(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_CLOSE, CloseActivity);
    h.On(eMsgId::CMD_S2C_ROLE_RETURN_ROULETTE_INFO, KeepWheel);
    h.On(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, ReceiveRewardsFromAdsData);
    h.On(eMsgId::CMD_S2C_ROLE_RET_REWARD_ADS_TYPE, ReceiveVideoReward);
    h.On(eMsgId::CMD_S2C_ROLE_RET_SIGN_IN, ReceiveSignIn);
    h.On(eMsgId::CMD_S2C_ROLE_BANKRUPT_PROTECTION, ReceiveBrokeHelp);
    h.On(eMsgId::CMD_S2C_ROLE_LUCKY_SPIN_DATA, LuckSpinInfoCallBack);
    h.On(eMsgId::CMD_S2C_ROLE_REWARD_LUCKT_SPIN, ResponseLuckSpinReward);
    h.On(eMsgId::CMD_S2C_ROLE_NOTIFY_SEASON_BOX_REWARD, ResponseSeasonRewards);
    h.On(eMsgId::CMD_S2C_ROLE_BEGINNER_REWARD, ResponseTutorialRewards);
    h.On(eMsgId::CMD_S2C_ROLE_STAR, FeedBackAwardCallBack);
}

// Kills the old countdown before taking the new one, so one step at most is counted. An empty
// tween just ends it.
void Rewards::UpdateCurrentTween_RewardFromAds(Tween countdown) {
    mCurItemSurplusTime_RewardFromAds.Kill();
    mCurItemSurplusTime_RewardFromAds = std::move(countdown);
}

void Rewards::ReleaseDataWhenRewardsFromAdsFinsihed() {
    totalSurplusTime_RewardFromAds.Kill();
    UpdateCurrentTween_RewardFromAds({});
}

// The player's id comes first, so that accounts sharing a device keep separate entries: id 7 gives
// 7lessonCompleted.
std::string Rewards::UnpaidLesson() {
    return RoleInfo::Instance()->mSelfId() + "lessonCompleted";
}

// Looks up without adding an entry; a point the server has not mentioned counts as not shown.
bool Rewards::GetRedPointShow(eRedPointEnum point) const {
    auto shown = mRedPointFreshs.find(point);
    return shown != mRedPointFreshs.end() && shown->second;
}

// --- Bankruptcy

int Rewards::brokenValue() const {
    // The limit is the first stake's minimum for Play_13 as the server sent it. Until stakes are
    // there, or if their list is empty, the local table supplies it.
    auto stakes = GameChoice::Get().mGameChipsControl.find(PlayMethodType::Play_13);
    if (stakes != GameChoice::Get().mGameChipsControl.end() && stakes->second->chipinfo_size())
        return stakes->second->chipinfo(0).roomminlimit();
    return XLuaMgr::Instance()->detail.GetInt(static_cast<int>(PlayMethodType::Play_13), "min_judge_value_0");
}

bool Rewards::BrokeHelp() const {
    const auto& player = GameLobby::Instance()->GetPlayer();
    // Both limits are strict: with a limit of 100, a player with 99 gold gets help and one with
    // 100 does not. If BROKE_TIME is 2, help is due after 0 or 1 earlier ones.
    return player.gold() < brokenValue() && player.annexs().backroptnum() < singleValue::GetInt("BROKE_TIME");
}

// At a table the offer is put off until the lobby, even when asked for. In the lobby it joins the
// queue, or opens at once for a player who asked.
void Rewards::OpenBroke(bool isAsked) {
    if (GameLobby::InGame()) {
        LogInfo("添加弹破产事件");
        return AddBrokeHelp();
    }
    LogInfo("弹破产");
    if (!isAsked) return OfferBrokeHelp();
    // Nothing to do when help is not due or the page is already on the screen.
    if (!BrokeHelp() || UIManager::Instance()->UiParent()->Find(kHelp)) return;
    StopWaiting(kHelp);  // once is enough
    UIManager::Instance()->OpenView(kHelp);
}

void Rewards::AddBrokeHelp() {
    GameLobby::Instance()->AddEnterLobbyAction("BrokeHelp", OfferBrokeHelp);
}

void Rewards::ForgetBroke() {
    // Takes back an offer still waiting; a page already open stays, even if the gold now suffices.
    if (!BrokeHelp()) StopWaiting(kHelp);
}

}  // namespace cr
