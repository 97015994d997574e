// What the server gives for a time: rewards, offers, competitions, private tables.
#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_compete.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "contracts/role_shop.pb.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "lobby/award.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/private_table_purchase.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

// The sequence loops without end, so whoever takes the tween must keep it and Kill it. The
// interval stands before the call, so the first call comes after a full second and not at once.
Tween EverySecond(Action then) {
    Sequence every;
    every.Interval(1).Call(std::move(then)).SetLoops(-1);
    return every;
}

void SetMasked(GameLobby& lobby, eSkipDetail offer, bool masked) {
    // Erasing first keeps an offer in the list at most once, however often the server repeats the
    // same state.
    std::erase(lobby.mMaskSkipDetails, offer);
    if (masked) lobby.mMaskSkipDetails.push_back(offer);
}

// --- Activities and rewarded videos

void ReceiveActivityData(GameLobby& lobby, gin::role::ActiveIsOpen& push) {
    // The old countdowns hold their own pointers to the activities, so clearing the dictionary
    // alone would leave them running on entries that nobody reads.
    for (const Tween& countdown : lobby.activityTweens) countdown.Kill();
    lobby.activityTweens.clear();
    lobby.openActivityItemDic.clear();
    // Of two activities with the same type the later one in the push wins, since the type is the
    // key.
    for (auto& activity : push.activeinfo())
        lobby.openActivityItemDic[static_cast<ActivityType>(activity.type())] =
            std::make_shared<gin::role::ActiveType>(activity);
    // Each countdown shares ownership of its activity. CloseActivity may therefore erase the entry
    // while the tween still runs; the next push kills it.
    for (auto& [type, activity] : lobby.openActivityItemDic)
        lobby.activityTweens.push_back(EverySecond([a = activity] { a->set_time(a->time() - 1); }));
    Post(eMsg::eRefreshLobbyActivity);
}

void CloseActivity(GameLobby& lobby, gin::role::ActiveClose& push) {
    const auto type = static_cast<ActivityType>(push.type());
    if (type == ActivityType::LuckSpin) UIManager::Instance()->CloseView("dial_view");
    lobby.openActivityItemDic.erase(type);
    Post(eMsg::eRefreshLobbyActivity);
}

void ReceiveRewardsFromAdsData(GameLobby& lobby, gin::role::RewardFromAds& push) {
    lobby.mCurRewardFromAdsItemList.clear();
    for (auto& step : push.itemlist())
        lobby.mCurRewardFromAdsItemList.push_back(std::make_shared<gin::role::RewardItem>(step));
    lobby.mCurRewardFromAdsGainedFinish = push.gainfinsh();
    LogInfo("mCurRewardFromAdsGainedFinish :{}", push.gainfinsh());
    if (!push.gainfinsh()) {
        const int reset = lobby.mRewardFromAdsTotalSurplusTime = push.resetsurplustime();
        if (reset < 0) LogError("服务器发送的看广告倒计时为负, number: {}", reset);
        // The tick reads the lobby's field each time, so a new push only has to write the field. A
        // second tween beside a living one would take two seconds off per second.
        if (!lobby.totalSurplusTime_RewardFromAds.IsAlive())
            lobby.totalSurplusTime_RewardFromAds =
                EverySecond([&lobby] { --lobby.mRewardFromAdsTotalSurplusTime; });  // ends with the lobby
        // Only the first step not yet gained runs down. With steps gained, 3 s and 5 s, a second
        // later they stand at gained, 2 and 5.
        for (auto& step : lobby.mCurRewardFromAdsItemList) {
            if (step->isgained()) continue;
            lobby.UpdateCurrentTween_RewardFromAds(
                EverySecond([step] { step->set_surplustime(step->surplustime() - 1); }));
            break;
        }
    }
    Post(eMsg::eUpdateLobbyRewardsFromAds);
    Post(eMsg::eUpdateRewardsFromAds);
}

// --- The lucky spin

void LuckSpinInfoCallBack(GameLobby& lobby, gin::role::S2CLuckySpinData& push) {
    lobby._curLuckSpinData = std::make_shared<gin::role::S2CLuckySpinData>(std::move(push));
    UIManager::Instance()->OpenView("luckSpin_view");
}

void ResponseLuckSpinReward(GameLobby&, gin::role::S2CRewardLuckySpin& answer) {
    // Zero is success here; with another value nothing is awarded and only the tip appears.
    if (answer.ret() != 0) return TipsMessage::Open(Localization::GetStr("TIPS_LOBBY_8"));
    ShowAward(answer.rewardtype() ? eRewardType::Gem : eRewardType::Gold, Localization::GetStr("LUCKY_SPIN_27"),
              Amount(answer.rewardnum()));
}

// --- Competitions

void RefDailyPrix(GameLobby& lobby, gin::role::PrixState& push) {
    lobby.PSinfo = std::make_shared<gin::role::PrixState>(std::move(push));
    SetMasked(lobby, eSkipDetail::Prix, false);
    Post(eMsg::eRefDailyPrixInfo);
}

// It posts no message, so whoever shows the season has to look at quizInfo again by itself.
void UpdateQuizInfo(GameLobby& lobby, gin::role::QuizSeasonState& push) {
    lobby.quizInfo = std::make_shared<gin::role::QuizSeasonState>(std::move(push));
}

void UpdateSeasonInfo(GameLobby&, gin::game::SeasonInfoUpdateData& push) {
    const auto &last = push.lastitem(), &now = push.nowitem();
    // One difference is enough to pass the update on: a new season with the same score, or a new
    // score in the same season.
    if (last.index() == now.index() && last.inttergralscore() == now.inttergralscore()) return;
    RoomHooks::Get().profile.updateRank(push);
}

void ResponseSeasonRewards(GameLobby& lobby, gin::role::BigRewardStatus& push) {
    lobby.mRedPointFreshs[eRedPointEnum::eSeasonRewards] = push.updatestatus();
    Post(eMsg::eFreshRedPoint);
}

// --- Offers, private tables, thanks

void OpenSpecial(GameLobby& lobby, gin::role::NotifySpecialOffer& push) {
    // During a game the push is dropped whole, the mask included.
    if (GameLobby::InGame()) return;
    SetMasked(lobby, eSkipDetail::SpecialSale, !push.opened());
    // The push may be moved from here, so nothing below reads it. A closing push leaves an earlier
    // SpecialOffer in place, and the shop is then told again.
    if (push.opened()) lobby.SpecialOffer = std::make_shared<gin::role::NotifySpecialOffer>(std::move(push));
    if (lobby.SpecialOffer) RoomHooks::Get().shop.offered();
}

void ResponseByPrivateTime(GameLobby& lobby, gin::role::BuyPrivateRoomTimeRet& answer) {
    // A result other than zero is a refusal, and the server's own words are shown. The room time
    // and the windows stay as they were.
    if (answer.result()) return TipsMessage::Open(answer.msg());
    lobby.GetPlayer().set_room_time(static_cast<int32_t>(answer.endtime()));
    TipsMessage::Open("Purchase suceess !!!");
    auto* views = UIManager::Instance();
    views->CloseView("privateTablePurchase_view");
    innerPrivatePurchase_view::Close();
    if (lobby.mIsInLobby) views->OpenView("PlayInfo_view", {PlayMethodType::Play_Private});
}

void ResponseTutorialRewards(GameLobby& lobby, gin::role::BeginnerReward& push) {
    // The amount is turned into text and captured by value, because the action may run long after
    // the push is gone.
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

// The condition is asked again when the action runs, not when it was queued: who has won enough
// gold by the time he reaches the lobby sees no window.
void ShowBrokeHelp() {
    if (GameLobby::Instance()->BrokeHelp()) UIManager::Instance()->OpenView("broke_help_view");
}

}  // namespace

void AddRewardHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_OPEN, ReceiveActivityData);
    h.On(eMsgId::CMD_S2C_ROLE_ACTIVE_IS_CLOSE, CloseActivity);
    h.On(eMsgId::CMD_S2C_ROLE_RET_REWARD_FORM_ADS, ReceiveRewardsFromAdsData);
    h.On(eMsgId::CMD_S2C_ROLE_LUCKY_SPIN_DATA, LuckSpinInfoCallBack);
    h.On(eMsgId::CMD_S2C_ROLE_REWARD_LUCKT_SPIN, ResponseLuckSpinReward);
    h.On(eMsgId::CMD_S2C_ROLE_PRIX_STATE, RefDailyPrix);
    h.On(eMsgId::CMD_S2C_QUIZ_RANK_STATE, UpdateQuizInfo);
    h.On(eMsgId::CMD_S2C_GAME_SEASON_INFO, UpdateSeasonInfo);
    h.On(eMsgId::CMD_S2C_ROLE_NOTIFY_SEASON_BOX_REWARD, ResponseSeasonRewards);
    h.On(eMsgId::CMD_S2C_ROLE_SPECIAL_OFFER, OpenSpecial);
    h.On(eMsgId::CMD_S2C_ROLE_BUY_PRIVATE_ROOM_TIME, ResponseByPrivateTime);
    h.On(eMsgId::CMD_S2C_ROLE_BEGINNER_REWARD, ResponseTutorialRewards);
    h.On(eMsgId::CMD_S2C_ROLE_STAR, FeedBackAwardCallBack);
}

void GameLobby::UpdateCurrentTween_RewardFromAds(Tween countdown) {
    // The old countdown must be killed before its handle is overwritten, or it would go on with
    // nobody able to stop it. An empty tween just stops the current one.
    mCurItemSurplusTime_RewardFromAds.Kill();
    mCurItemSurplusTime_RewardFromAds = std::move(countdown);
}

void GameLobby::ReleaseDataWhenRewardsFromAdsFinsihed() {
    totalSurplusTime_RewardFromAds.Kill();
    UpdateCurrentTween_RewardFromAds({});
}

bool GameLobby::GetRedPointShow(eRedPointEnum point) const {
    // A point that was never reported counts as not shown; find also keeps the map from growing,
    // as this method is const.
    auto shown = mRedPointFreshs.find(point);
    return shown != mRedPointFreshs.end() && shown->second;
}

int64_t GameLobby::PrivateRoomTime() const {
    const int32_t end = GetPlayer().room_time();
    // Zero means that no time was bought. Otherwise the difference is taken modulo 2^32: an end of
    // 2147483748 arrives as -2147483548, and at server time 2147483648 the subtraction still gives
    // 100. An end that has passed gives a negative number, which becomes 0.
    if (!end) return 0;
    // The end is 32 bits wide on its way here; near the present, the rest is known.
    const auto left = static_cast<int32_t>(static_cast<uint32_t>(end) - static_cast<uint32_t>(ServerTime()));
    return std::max(left, 0);
}

// --- Bankruptcy

int GameLobby::brokenValue() const {
    // The limit comes from the first stake the server sent for Play_13; until there is one, the
    // Lua table supplies it.
    auto stakes = mGameChipsControl.find(PlayMethodType::Play_13);
    if (stakes != mGameChipsControl.end() && stakes->second->chipinfo_size())
        return stakes->second->chipinfo(0).roomminlimit();
    return XLuaMgr::Instance()->detail.GetInt(static_cast<int>(PlayMethodType::Play_13), "min_judge_value_0");
}

bool GameLobby::BrokeHelp() const {
    const auto& player = GetPlayer();
    // Both limits are strict: with a limit of 500, a player with 500 gold gets no help and one
    // with 499 does, as long as backroptnum is below BROKE_TIME.
    return player.gold() < brokenValue() && player.annexs().backroptnum() < singleValue::GetInt("BROKE_TIME");
}

void GameLobby::OpenBroke() {
    // Inside a game the window waits for the return to the lobby. Both ways end in ShowBrokeHelp,
    // which decides whether it opens at all.
    if (InGame()) {
        LogInfo("添加弹破产事件");
        return AddBrokeHelp();
    }
    LogInfo("弹破产");
    ShowBrokeHelp();
}

void GameLobby::AddBrokeHelp() {
    AddEnterLobbyAction("BrokeHelp", ShowBrokeHelp);
}

}  // namespace cr
