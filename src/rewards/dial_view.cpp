/*
 * Runs a daily prize wheel: shows the progress of six tasks, asks the server for a spin, turns the
 * wheel to the rows the server names and has the winnings collected. The requests for a spin and
 * for the gold, and their answers, are checked against mState first, so a repeated tap or an
 * answer that no longer fits does nothing. OnShow prepares a new spin or rebuilds the last result,
 * as the player's annex says. The wheel and the result items report back through callbacks. An
 * extra spin sets isRotateAgain and goes through the same steps with the second pair of
 * _lastRewardList.
 */
#include "rewards/dial_view.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/role_rewards.pb.h"
#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/image.h"
#include "engine/log.h"
#include "lobby/count_down.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"
#include "lobby/money_check.h"
#include "lobby/rewards.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rewards/wheel.h"
#include "rewards/wheel_door.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr int kCanGainReward = 4;  // in the annex: today's spin is still to be had
constexpr int kTaskRows = 3, kOuter = Wheel::kOuter;
// After this time without an answer mState falls back, and the player can ask again.
constexpr float kDialPatience = 8;
// Slots 0 and 1, left and right, are for the first spin; 2 and 3 share one x for the extra spin,
// so the first gold can stay at slot 0. Combine relies on this: the two places of a pair differ
// along one axis alone, x for the first spin and y for the extra one.
const Vec3 kPlaces[] = {{-430, 0, 0}, {430, 0, 0}, {430, -160, 0}, {430, 160, 0}};

struct TaskNodes {
    Image* icon;
    Text *words, *progress;
    Node* done;
};
const ViewNodes<TaskNodes> kTask("dial_view",
                                 "spinNode_tr/outCircleTaskParentNode_tr/outCircleBg/outCircleTaskNode_tr/task_1",
                                 {{"icon_img", &TaskNodes::icon},
                                  {"label_txt", &TaskNodes::words},
                                  {"progress_txt", &TaskNodes::progress},
                                  {"mask", &TaskNodes::done}});

int GetReward(int row, const char* column) {
    return XLuaMgr::Instance()->spin_reward.GetInt(row, column);
}

int GetTarget(int task) {
    return XLuaMgr::Instance()->spin_condition.GetInt(task + 1, "count");
}

}  // namespace

// --- The tasks, and what stands on the rings

int dial_view::TaskFinishCount(int index) {
    const auto& done = Rewards::Get().spinTaskStateList;
    return index < std::ssize(done) ? done[index] : 0;
}

bool dial_view::IsAllTaskFinish() {
    for (int i = 0; i < 2 * kTaskRows; ++i)
        if (TaskFinishCount(i) < GetTarget(i)) return false;
    return true;
}

void dial_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    mAnswers = std::make_unique<Answers>();
    mAnswers->On(CMD_S2C_ROLE_RETURN_ROULETTE_NUM, this, &dial_view::ResponseRewardIndex);
    mAnswers->On(CMD_S2C_ROLE_RETURN_REWARD_ROULETTE, this, &dial_view::ResponseGainReward);
    MsgMgr::Instance()->Regist(eMsg::eRefreshLobbyActivity, this);
    auto* lobby = GameLobby::Instance();
    _lastRewardList = Rewards::Get().lastRewardIndexList;
    AskForWheel();
    InitData();
    ShowRings();
    if (lobby->GetPlayer().annexs().reward() & kCanGainReward)
        BeginAnimation();
    else
        InitLastSpinResultData();
}

void dial_view::OnHide() {
    UIBase::OnHide();
    mAnswers.reset();
    MsgMgr::Instance()->UnRegist(eMsg::eRefreshLobbyActivity, this);
    mPatience.Kill();
}

/// The tasks have moved on, or there is a result that nobody here has seen.
bool dial_view::HandleMsg(int, eMsg, const Extra&) {
    InitData();
    const auto* lobby = GameLobby::Instance();
    const bool canSpin = lobby->GetPlayer().annexs().reward() & kCanGainReward;
    // In eReady alone: while a spin is asked for or turns, its own steps will show the result.
    // ResponseRewardIndex fills both lists at once, so a result from this page does not come here
    // a second time.
    if (mState == eReady && !canSpin && _lastRewardList.empty() && !Rewards::Get().lastRewardIndexList.empty()) {
        _lastRewardList = Rewards::Get().lastRewardIndexList;
        InitLastSpinResultData();
    }
    return false;
}

void dial_view::InitData() {
    auto* lobby = GameLobby::Instance();
    ShowTasks(mNodes.outerTasks.Get(), 0);
    ShowTasks(mNodes.innerTasks.Get(), kTaskRows);

    const int needed = XLuaMgr::Instance()->activity_open.GetInt(1, "level");
    isUnlock = LevelFormula::TranslateExp2Lv(lobby->GetPlayer().exp()) >= needed;
    ShowText(mNodes.needs, Localization::Format("LUCKY_SPIN_23", needed));
    mNodes.needs->GetNode()->SetActive(!isUnlock);
    ShowNode(mNodes.timeLeft, isUnlock);
    const auto& open = Rewards::Get().openActivityItemDic;
    const auto wheel = open.find(ActivityType::LuckSpin);
    CountDown::SetLeft(mNodes.time.Get(), wheel == open.end() ? 0 : wheel->second->time());
}

void dial_view::ShowTasks(Node* rows, int first) {
    const auto& tasks = XLuaMgr::Instance()->spin_condition;
    for (int i = 0; i < rows->GetChildCount(); ++i) {
        const TaskNodes row = kTask.Find(rows->GetChild(i));
        // Row i of the inner ring is task 3 + i, and the table starts at 1: its second row is task
        // 4, read from table row 5.
        const int task = first + i, done = TaskFinishCount(task), target = GetTarget(task);
        row.icon->SetSprite("ui_atlas/activity/" + tasks.GetStr(task + 1, "icon"));
        ShowText(row.words, Localization::Format(tasks.GetStr(task + 1, "chars"), Amount(target)));
        ShowAside(row.progress, Localization::Format("SHARED_24", Amount(std::min(done, target)), Amount(target)));
        ShowNode(row.done, done >= target);
    }
}

void dial_view::ShowRings() {
    const Wheel::Nodes& wheel = mWheel->GetNodes();
    for (int i = 0; i < kOuter; ++i) ShowText(wheel.rewards[i], Amount(GetReward(i + 1, "reward")));
    for (int i = 0; i < Wheel::kInner; ++i) {
        const auto result = ReadInner(kOuter + i + 1);
        ShowText(wheel.factors[i], fmt::format("x{}", result.contNum));
        wheel.factors[i]->GetNode()->SetActive(result.type == diaRewardItem::eTimes);
        ShowNode(wheel.tables[i], result.type == diaRewardItem::eTable);
        ShowNode(wheel.again[i], result.type == diaRewardItem::eAgain);
    }
}

// --- A spin

void dial_view::AskForSpin() {
    auto* lobby = GameLobby::Instance();
    if (mState != eReady || Rewards::Get().spinFinish || !isUnlock || !IsAllTaskFinish()) return;
    mState = eAsking;
    lobby->SendNetMsg(CMD_C2S_ROLE_QUERY_ROULETTE_NUM, gin::role::QueryRoulettelNum());
    mPatience = After(kDialPatience, [this] { mState = eReady; });
}

void dial_view::ResponseRewardIndex(const gin::role::ReturnRoulettelNum& answer) {
    // eReady is accepted as well: the answer may come when mPatience has already given up, and the
    // rows are chosen by then.
    if (mState != eAsking && mState != eReady) return;  // a late one: it turns already
    mPatience.Kill();
    // The answer replaces the whole list, so after an extra spin it must hold both pairs:
    // SetDialWorkData then reads entries 2 and 3.
    _lastRewardList.assign(answer.roulette().begin(), answer.roulette().end());
    Rewards::Get().lastRewardIndexList = _lastRewardList;  // who goes now finds it when they come back
    SetDialWorkData();
}

void dial_view::SetDialWorkData() {
    const size_t at = isRotateAgain ? 2 : 0;
    // Set before the checks, so each early return leaves the wheel ready for another try;
    // eSpinning follows once Spin has accepted the sectors.
    mState = eReady;
    if (_lastRewardList.size() < at + 2) return;  // refused
    // Inner rows follow the outer ones in the table, so the inner sector is the row minus kOuter:
    // row kOuter + 3 is sector 3. Raising negatives to 0 first keeps the subtraction from
    // overflowing; such a row then fails the range check.
    const int outer = _lastRewardList[at], inner = std::max(_lastRewardList[at + 1], 0) - kOuter;
    if (outer < 1 || outer > kOuter || inner < 1 || inner > Wheel::kInner)
        return LogError("the wheel has no rows {} and {}", outer, inner + kOuter);
    if (!mWheel->Spin(outer, inner, {this, &dial_view::InitDialResult})) return;
    mState = eSpinning;
    DialWorkMaskAnimation();
}

diaRewardItem::Data dial_view::ReadInner(int row) const {
    const int kind = GetReward(row, "type");
    if (kind == 1) return {diaRewardItem::eTimes, GetReward(row, "multiple")};
    return {kind == 2 ? diaRewardItem::eTable : diaRewardItem::eAgain, -1};
}

// Destroys the item that was under key before. If the prefab cannot be made, it returns null and
// the old item stays, so check the result before using it.
diaRewardItem* dial_view::CreateDialResultItem(int key, const diaRewardItem::Data& data, int slot) {
    Node* n = Engine::Get().GetAssets().Make("prefab/ui/dialRewardItem", mNodes.results.Get());
    if (!n) return nullptr;
    auto* item = n->Add<diaRewardItem>();
    Drop(key);
    dialResultDic[key] = item;
    item->InitData(data, slot, kPlaces[slot], {this, &dial_view::CheckResultItemState});
    return item;
}

void dial_view::Drop(int key) {
    if (auto& item = dialResultDic[key]) item->GetNode()->Destroy();
    dialResultDic[key] = nullptr;
}

/// After a moment for the light on what was won.
void dial_view::InitDialResult() {
    constexpr float kJoy = .9f;
    mState = eResult;
    After(kJoy, [this] {
        const size_t at = isRotateAgain ? 2 : 0;
        const diaRewardItem::Data gold{diaRewardItem::eGold, GetReward(_lastRewardList[at], "reward")};
        const auto inner = ReadInner(_lastRewardList[at + 1]);
        // The first spin fills keys 0 and 1 at slots 0 and 1, the extra spin keys 1 and 2 at slots
        // 2 and 3. Key 1 is free again by then, as the extra-spin item was dropped, and the first
        // gold stays under key 0.
        CreateDialResultItem(isRotateAgain ? 1 : 0, gold, isRotateAgain ? 2 : 0);
        CreateDialResultItem(isRotateAgain ? 2 : 1, inner, isRotateAgain ? 3 : 1);
    }).SetOwner(GetNode());
}

/// Two that have arrived become one, or float side by side.
void dial_view::CheckResultItemState() {
    const int gold = isRotateAgain ? 1 : 0, more = gold + 1;
    auto &a = dialResultDic[gold], &b = dialResultDic[more];
    // Both items hold this callback; while one of the two is still on its way nothing happens, and
    // the work is left to a later call.
    if (!a || !b || !a->IsAnimationFinished() || !b->IsAnimationFinished()) return;
    switch (b->GetData().type) {
        case diaRewardItem::eTimes:
            return Combine(gold, more, isRotateAgain ? eAxis::eY : eAxis::eX);
        case diaRewardItem::eTable:
            a->SetFloating(true);
            b->SetFloating(true);
            return OfferCollect();
        case diaRewardItem::eAgain:
            break;
        default:
            return;
    }
    if (isRotateAgain) return LogError("第二次抽奖，不能抽到再来一次，Warming!!!");
    a->SetFloating(true);
    Node* again = b->GetNode();
    Sequence()
        .Append(RotateTo(again, {0, 0, 5}, .1f))
        .Append(RotateTo(again, {0, 0, -5}, .1f))
        .SetLoops(-1)
        .SetOwner(again);
    FadeTo(again->GetOrAdd<OpacityGroup>(), 0, 1).OnComplete([this] {
        const Vec3 from = dialResultDic[1] ? dialResultDic[1]->GetNode()->GetLocalPosition() : Vec3(0);
        Drop(1);
        isRotateAgain = true;
        // mState stays eResult until the tutorial has ended, so a swipe before that is refused.
        // isRotateAgain is set by then, and the next answer is read from its second pair.
        PlayHeadTutorial(Vec2(from), [this] { mState = eReady; });
    });
}

void dial_view::Combine(int gold, int times, eAxis along) {
    Node *a = dialResultDic[gold]->GetNode(), *b = dialResultDic[times]->GetNode();
    const float wait = isRotateAgain ? .5f : 0;
    MoveLocalTo(a, Vec3(0), .5f, along).SetDelay(wait);
    // Both moves have the same length and delay, so when b arrives a is there too. After a first
    // spin x runs to 0 and they meet at (0, 0); after an extra spin y runs to 0 and they meet at
    // (430, 0), away from the first gold at (-430, 0).
    MoveLocalTo(b, Vec3(0), .5f, along).SetDelay(wait).OnComplete([this, gold, times] {
        auto& all = dialResultDic[gold];
        // One factor is widened first, so the product is formed in 64 bits: 3000 gold and x3 give
        // 9000.
        const int64_t sum = int64_t{all->GetData().contNum} * dialResultDic[times]->GetData().contNum;
        all->SetCombineItemData(sum);
        all->Straighten();
        Drop(times);
        Node* n = all->GetNode();
        Sequence()
            .Append(ScaleTo(n, Vec3(2), .3f))
            .Append(ScaleTo(n, Vec3(1.3f), .3f))
            .Call([this, gold] {
                if (isRotateAgain && dialResultDic[gold]) dialResultDic[gold]->SetFloating(true);
                OfferCollect();
            })
            .SetOwner(n);
    });
}

/// What was won today and not collected yet waits here; what was collected is only shown.
void dial_view::InitLastSpinResultData() {
    SetStage(true);
    const auto& last = _lastRewardList;
    if (last.size() < 2) {  // nobody has spun
        mState = eReady;
        return;
    }
    mState = eResult;
    // The second pair counts if the first ended in an extra spin. Of {7, 14, 1, 13}, with row 14
    // an extra spin, the wheel must point at 1 and 13, where it stopped last.
    const size_t newest = last.size() >= 4 && ReadInner(last[1]).type == diaRewardItem::eAgain ? 2 : 0;
    mWheel->PointAt(last[newest], std::max(last[newest + 1], kOuter) - kOuter);
    auto show = [this](size_t at) {
        const int gold = GetReward(_lastRewardList[at], "reward"), key = at ? 1 : 0;
        const auto inner = ReadInner(_lastRewardList[at + 1]);
        // Combine moved a multiplied second gold to y 0, which is slot 1; with a table won beside
        // it, it stayed in slot 2. The product is shown at once here, so no factor item is made.
        const int slot = !at ? 0 : inner.type == diaRewardItem::eTimes ? 1 : 2;  // where the spin left it
        auto* item = CreateDialResultItem(key, {diaRewardItem::eGold, gold}, slot);
        if (item && inner.type == diaRewardItem::eTimes) {
            item->SetCombineItemData(int64_t{gold} * inner.contNum);
            item->Straighten();
        }
        if (inner.type == diaRewardItem::eTable) CreateDialResultItem(key + 1, inner, slot + 1);
        return inner.type;
    };
    // show draws as well as tells the type, so the order matters: the second pair is drawn if the
    // first was an extra spin and the list has four entries.
    if (show(0) == diaRewardItem::eAgain && last.size() >= 4 && show(2) == diaRewardItem::eAgain)
        LogError("转盘第二次内圈结果不能是ExtraSpin");
    OfferCollect();
}

// --- Collecting

void dial_view::OfferCollect() {
    ShowNode(mNodes.collect, !Rewards::Get().spinFinish);
}

void dial_view::OnClickCollectReward() {
    if (mState != eResult) return;
    mState = eCollecting;
    auto* lobby = GameLobby::Instance();
    mGoldBefore = lobby->GetPlayer().gold();
    lobby->SendNetMsg(CMD_C2S_ROLE_QUERY_REWARD_ROULETTE, gin::role::QueryRewardRoulette());
    mPatience = After(kDialPatience, [this] { mState = eResult; });
}

void dial_view::ResponseGainReward(const gin::role::ReturnRewardRoulette& answer) {
    constexpr int kPaid = 8;
    if (mState != eCollecting && mState != eResult) return;
    mPatience.Kill();
    // & binds tighter than ||: paid means success, or the kPaid bit in the player's annex. The bit
    // settles the case where the gold came but its answer did not, and a second request has no
    // success.
    const bool isPaid = answer.success() || GameLobby::Instance()->GetPlayer().annexs().reward() & kPaid;
    mState = eResult;
    if (!isPaid) return TipsMessage::Open("gain rewards failed !!!", 5);
    Rewards::Get().spinFinish = true;
    ShowNode(mNodes.collect, false);
    if (!answer.success()) return;  // an answer was lost, the gold was not
    // No handler here lets eLeaving through, so taps, swipes and late answers do nothing while the
    // items shrink away.
    mState = eLeaving;
    for (auto& item : dialResultDic) {
        if (!item) continue;
        item->SetFloating(false);
        MoveLocalTo(item->GetNode(), Vec3(0), .5f);
        ScaleTo(item->GetNode(), Vec3(0), .5f);
    }
    After(.5f, {this, &dial_view::InitSettlementNode}).SetOwner(GetNode());
}

/// To a table whose stake suits the player.
void dial_view::OnClickPlayNow() {
    constexpr auto kGame = PlayMethodType::Play_13;
    // A negative index becomes 0, so the columns read are then value_0 and min_judge_value_0.
    const int stake = std::max(RoleInfo::Instance()->GetPlayMehodPointIndex(kGame), 0);
    auto get = [stake](const char* column) {
        return XLuaMgr::Instance()->detail.GetInt(static_cast<int>(kGame), fmt::format("{}_{}", column, stake));
    };
    auto& choice = GameChoice::Get();
    choice.mCurChooseGameType = kGame;
    choice.ePrivateGameState = ePrivateGameState::NoPrivate;
    choice.mCurPointIndex = stake;
    choice.mCurPointScore = get("value");
    if (GameLobby::Instance()->GetPlayer().gold() >= get("min_judge_value"))
        UIManager::Instance()->OpenView("roundDetail_view");
    else if (!Rewards::Get().BrokeHelp())
        OpenTipsWhenMoneyLess(eMoneyEnum::eGold, "TIPS_LACK_GOLD_2", true);
}

}  // namespace cr
