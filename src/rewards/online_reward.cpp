/*
 * Tracks the rewards that a day's rounds unlock, and runs the panel that collects them at a table.
 * All state is derived from two numbers in the player's annex, the round count and a bit mask of
 * collected steps, set against the online_reward table. Init binds the nodes that a table has,
 * Show and Hide limit the time in which server answers are heard, and RefOlRewards redraws
 * everything. WatchOnlineRewards offers all this to the tables through RoomHooks.
 */
#include "rewards/online_reward.h"

#include <algorithm>
#include <bit>

#include "contracts/common.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/trans_press.h"
#include "core/xlua_mgr.h"
#include "lobby/award.h"
#include "lobby/game_lobby.h"
#include "lobby/rewards.h"
#include "lobby/view_parts.h"
#include "rewards/inner_dial.h"

namespace cr {
namespace {

using enum eMsgId;

// mSteps has five places and the schedule text ends in a literal "/5", so all three must change
// together.
constexpr int kSteps = RoomHooks::OnlineRewards::kMost;

enum eState { eLocked, eReady, eCollected };

// Points into the lobby's player, so callers use it at once and don't keep it. Null, for no lobby
// or no annexs, reads as nothing played and nothing collected.
const gin::common::Annex* FindAnnex() {
    if (!GameLobby::Exists()) return nullptr;
    const auto& player = GameLobby::Instance()->GetPlayer();
    return player.has_annexs() ? &player.annexs() : nullptr;
}

int GetRoundsToday() {
    const auto* annex = FindAnnex();
    return annex ? annex->todayboard() : 0;
}

int GetNumber(int step, const char* column) {
    return XLuaMgr::Instance()->online_reward.GetInt(step, column);
}

eState GetState(int step) {
    // The annex is checked apart from the rounds, because a missing one counts as 0 rounds and
    // would pass a step whose "times" is 0. A step not reached is locked, whatever its bit says.
    if (!FindAnnex() || GetRoundsToday() < GetNumber(step, "times")) return eLocked;
    return OnlineReward::GetAwardIsGet(step) ? eCollected : eReady;
}

/// Each table keeps it at a place of its own.
Node* FindBelow(Node* from, std::string_view name) {
    if (from->GetName() == name) return from;
    for (Node* child : from->GetChildren())
        if (Node* found = FindBelow(child, name)) return found;
    return nullptr;
}

}  // namespace

// --- What the player has

bool OnlineReward::GetAwardIsGet(int step) {
    const auto* annex = FindAnnex();
    // One bit for each step, from the lowest: 5 is binary 101, so steps 0 and 2 are collected.
    return annex && annex->onlinereward() >> step & 1;
}

int OnlineReward::GetRewardsNum() {
    const auto* annex = FindAnnex();
    // The mask drops bits beyond the last step: 37 is binary 100101, of which 101 remains and
    // counts 2. std::popcount takes unsigned types only, hence the cast.
    return annex ? std::popcount(static_cast<uint32_t>(annex->onlinereward()) & ((1u << kSteps) - 1)) : 0;
}

bool OnlineReward::GetIsRewardsCanGet() {
    for (int i = 0; i < kSteps; ++i)
        if (GetState(i) == eReady) return true;
    return false;
}

int OnlineReward::GetRewardsScheduleByInt() {
    int reached = 0;
    for (int i = 0; i < kSteps; ++i) reached += GetState(i) != eLocked;
    return reached;
}

std::string OnlineReward::GetRewardsSchedule() {
    if (!GameLobby::Exists()) return "";
    const int reached = GetRewardsScheduleByInt();
    return GetIsRewardsCanGet() ? fmt::format("<color=#4ffd3c>{}</color>/5", reached) : fmt::format("{}/5", reached);
}

// --- The panel

/// As all tables have them.
const ViewNodes<OnlineReward::StepNodes> OnlineReward::kStep(
    "game_view", "firstView_tr/Ol_rewards_win_tr/steps/rewards_schedule1_tr",
    {{"rewards_get", &StepNodes::collect},
     {"rewards_get/rewards_get", &StepNodes::sum},
     {"rewards_schedule", &StepNodes::rounds},
     {"rewards_induce", &StepNodes::collected}});

void OnlineReward::Init() {
    for (int i = 0; i < kSteps; ++i) {
        Node* step = FindBelow(GetNode(), fmt::format("rewards_schedule{}_tr", i + 1));
        // A table may lack a step; its collect then stays empty and RefOlRewards passes over it.
        if (!step) continue;
        kStep.Find(step, mSteps[i]);
        ShowText(mSteps[i].sum, Amount(GetNumber(i, "reward")));
        ButtonWarp::Get(mSteps[i].collect.Get(), kClick)->SetClickFunc([this, i] { Collect(i); });
    }
    if (Node* wheel = FindBelow(GetNode(), "wheel_btn")) {
        wheel->SetActive(GameLobby::Exists() && Rewards::Get().IsOpenSpinActivity());
        ButtonWarp::Get(wheel, kClick)->SetClickFunc([] {
            if (auto* tasks = innerDial_view::Instance()) tasks->DisplayShow();
        });
    }
    // What bounces is found by position, not by name, so the order of the children in the prefab
    // matters.
    if (Node* schedule = FindBelow(GetNode(), "Ol_rewards_schedule_txt")) mGift = schedule->GetParent()->GetChild(0);
    if (Node* reached = FindBelow(GetNode(), "reached_txt")) mReached = reached->Get<Text>();
    MsgMgr::Instance()->Regist(eMsg::eRefOlRewardBtnState, this);
    RefOlRewards();
}

void OnlineReward::OnDestroy() {
    // MsgMgr was given this pointer, and the bounce loops without end or owner, so both are ended
    // by hand.
    MsgMgr::Instance()->UnRegist(eMsg::eRefOlRewardBtnState, this);
    mBounce.Kill();
    innerDial_view::Close();
}

/// The server counts a round, or has paid.
bool OnlineReward::HandleMsg(int, eMsg, const Extra&) {
    RefOlRewards();
    return false;
}

void OnlineReward::Show() {
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_ONLINE_REWARD, this, &OnlineReward::ResponseGetRewards);
    RefOlRewards();
}

void OnlineReward::Hide() {
    // Ends the listening: an answer that comes after this shows no award here.
    mAnswers.reset();
    innerDial_view::Close();
}

void OnlineReward::RefOlRewards() {
    const int rounds = GetRoundsToday();
    for (int i = 0; i < kSteps; ++i) {
        if (!mSteps[i].collect) continue;
        const int times = GetNumber(i, "times");
        // Reached: both numbers and what stands between them are green.
        const std::string done =
            rounds < times ? fmt::format("<color=#4ffd3c>{}</color>", rounds) : fmt::format("<color=#4ffd3c>{}", times);
        // With "times" at 5, 3 rounds give a green 3 and a plain 5. 7 rounds give 5 and 5: the
        // first argument is capped and opens the colour tag, the second closes it, so a
        // translation of GV_26 must keep their order.
        ShowText(mSteps[i].rounds,
                 Localization::Format("GV_26", done, fmt::format("{}{}", times, rounds < times ? "" : "</color>")));
        SetRewardsState(i);
    }
    if (mReached) mReached->SetText(Localization::Format("ONLINE_GIFTS", GetRewardsSchedule()));
    RefGiftBagAmin();
}

void OnlineReward::SetRewardsState(int step) {
    const StepNodes& n = mSteps[step];
    const eState state = GetState(step);
    ButtonWarp::Get(n.collect.Get(), kClick)->SetBtnState(state == eReady ? ButtonWarp::eNormal : ButtonWarp::eDisable);
    n.collect->SetActive(state != eCollected);
    ShowNode(n.collected, state == eCollected);
}

void OnlineReward::RefGiftBagAmin() {
    if (!mGift) return;
    if (auto* schedule = mGift->GetParent()->Find<Text>("Ol_rewards_schedule_txt"))
        schedule->SetText(GetRewardsSchedule());
    if (!GetIsRewardsCanGet()) {
        // A punch killed midway leaves its scale behind, so the scale is put back to 1.
        mBounce.Kill();
        return mGift->SetLocalScale(Vec3(1));
    }
    // Refreshes come often; a running bounce is left alone so that it does not start over.
    if (!mBounce.IsAlive())
        mBounce = PunchScale(mGift.Get(), Vec3(.3f), 3.5f, 3, .5f).SetEase(eEase::eInQuad).SetLoops(-1);
}

void OnlineReward::Collect(int step) {
    gin::role::OnlineReward ask;
    // Counts from 0, like the num of the answer. Nothing is marked as collected here; that shows
    // once the annex says so.
    ask.set_num(step);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_ONLINE_REWARD, ask);
}

void OnlineReward::ResponseGetRewards(const gin::role::ReOnlineReward& answer) {
    if (answer.num() < 0 || answer.num() >= kSteps) return;
    ShowAward(false, GetNumber(answer.num(), "reward"));
    Tell(eMsg::eRefOlRewardBtnState);
    if (!GetIsRewardsCanGet()) ClosePanel();
}

/// As a press beside it does: the table knows that it is closed.
void OnlineReward::ClosePanel() {
    Node* layer = FindBelow(GetNode(), "TopEv_tr");
    auto* panels = layer ? layer->Get<WarpTransePress>() : nullptr;
    panels ? panels->HideAll() : Hide();
}

void WatchOnlineRewards() {
    RoomHooks::Get().onlineRewards = {
        .add = [](Node* table) { table->GetOrAdd<OnlineReward>()->Init(); },
        .show =
            [](Node* table, bool on) {
                auto* panel = table ? table->Get<OnlineReward>() : nullptr;
                if (panel) on ? panel->Show() : panel->Hide();
            },
        .getSchedule = [] { return OnlineReward::GetRewardsSchedule(); },
        .getCount = &OnlineReward::GetRewardsNum,
        .getReached = &OnlineReward::GetRewardsScheduleByInt,
    };
}

}  // namespace cr
