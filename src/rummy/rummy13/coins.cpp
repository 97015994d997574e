/*
 * Shows what a round costs and brings: chips for the losers, the count of the own gold, and the
 * final flight to the winner. Chip3dInfo is shared by these steps: the desk model adds chips to
 * mEachChips while the round runs, and GameEndEffect gathers, totals and hides them. The coin
 * model sets the number the purse should reach, often without moving it, and the effect later
 * starts the count. When a table is rebuilt, the end states are set directly instead of being
 * played.
 */
#include "rummy/rummy13/coins.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/number_show.h"
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "rummy/table/chips.h"

namespace cr {
namespace {

struct CoinIcons {
    Image *purse, *drop;
};
const ViewNodes<CoinIcons> kCoinIcons("game_view",
                                      {{"firstView_tr/HeadParent_tr/gold", &CoinIcons::purse},
                                       {"firstView_tr/OutBtns_tr/Drop_tr/drop_txt/coin", &CoinIcons::drop}});

Gin13Rummy& Game() {
    return *Gin13Rummy::Instance();
}

}  // namespace

// --- Losses

Gin13DeskChipShowModel::Gin13DeskChipShowModel()
    : PoolDropDeclareShow(
          {eMsg::ePlayerLevelGame, eMsg::ePlayerDroped, eMsg::eRivalDeclared, eMsg::eGameDeclarCallBack}) {}

// Leaving and dropping are handled here and return; the base takes declarations and calls back
// into OnDeclared. The chip message follows the base call, so a chip laid by it is already there
// when others hear.
void Gin13DeskChipShowModel::OnMsg(eMsg id, const Extra& extra) {
    if (id == eMsg::ePlayerLevelGame) return RivalLevelOrDropCard(Read<eMsg::ePlayerLevelGame>(extra));
    if (id == eMsg::ePlayerDroped) return RivalLevelOrDropCard(Read<eMsg::ePlayerDroped>(extra));
    PoolDropDeclareShow::OnMsg(id, extra);
    if (id == eMsg::eRivalDeclared) Tell(eMsg::eRivalDeclaredShowChipDown, Read<eMsg::eRivalDeclared>(extra));
}

void Gin13DeskChipShowModel::RivalLevelOrDropCard(std::string_view roleId) {
    auto player = Game().GetPlayerById(roleId);
    if (!player) {
        LogError("游戏中没有对应的角色:{}", roleId);
        return;
    }
    auto* head = mView->mGameHead()->GetHeadInfoByPos(player->GetPos());
    if (!head) return;
    head->DisableTime();
    // mMisc holds the points lost; with none there is no chip to lay.
    if (player->mMisc == 0) {
        LogWarning("丢失的金币为0！！！");
        return;
    }
    ChipNumber* chip = CreatePlayerChipNumber(*mView, *head);
    if (!chip) return;
    auto chips = Chip3dInfo::Get();
    // The first loser's chip becomes the pile in the middle. It alone joins mEachChips, since
    // later chips are destroyed on reaching it and the end of the round would otherwise find them
    // twice or gone.
    const bool isFirst = !chips->mDropNum;
    if (isFirst) {
        chips->mDropNum = chip;
        chips->mEachChips.push_back(chip);
    }
    const int64_t lost = Game().GetGoldFromPoint(player->mMisc);
    chip->mNum(lost);
    if (auto* gold = RoleInfo::Instance()->isSelfId(roleId) ? mView->mCoinTxt() : nullptr) {
        if (Game().isRebuild()) {
            gold->InitFromNum(player->mGamePlayer->info().gold());  // what the purse shows may know of the loss already
        } else {
            gold->SetCurrentAddNum(-lost);
            gold->ShowAni();
        }
    }
    int64_t points = 0;
    // The total is counted anew from the players who are out, not added to the pile's number. If
    // one lost 20 points and now another loses 40, the second chip shows the gold for 40 and the
    // pile, on its arrival, the gold for 60.
    for (auto& other : Game().mWarpPlayers())
        if (other->mActionState() == ePlayerActionState::eLeaveTable ||
            other->mActionState() == ePlayerActionState::eDroped)
            points += other->mMisc;
    const Vec3 place = mView->GetScenePos(e3DPos::drop).pos;
    // Chips are held by Ref and tested on arrival, because the table may have been cleared during
    // the flight. The total is the one known at its start.
    auto arrive = [isFirst, total = Game().GetGoldFromPoint(points), sum = chips->mDropNum, chip = Ref(chip)] {
        if (sum) sum->mNum(total);
        if (chip && !isFirst) chip->DestroyChip();
    };
    // A rebuilt table gets the chip in its place and the new sum in the same call, with no flight.
    if (Game().isRebuild()) {
        chip->mEnable(true);
        chip->mChip()->SetPosition(place);
        return arrive();
    }
    Sequence s = chip->GetShowSeq();
    s.Interval(1);
    s.Append(MoveTo(chip->mChip(), place, .5f).SetEase(eEase::eLinear));
    s.Call(arrive);
    SingleAnimation::Get(chip->mChip())->ShowAni(s);
}

void Gin13DeskChipShowModel::OnDeclared(const WarpPlayer& player, GameViewHeadInfo& head) {
    auto* gold = RoleInfo::Instance()->isSelfId(player.GetRoleId()) ? mView->mCoinTxt() : nullptr;
    // The target was set before by Gin13CoinModel; a rebuild jumps to it, otherwise the number
    // counts there.
    if (gold) Game().isRebuild() ? gold->InitFromNum(gold->GetToNum()) : gold->ShowAni();
    ChipNumber* chip = CreatePlayerChipNumber(*mView, head);
    if (!chip) return;
    // Nobody lays more than they own: if the points come to 800 and the player has 500 gold, the
    // chip says 500.
    chip->mNum(std::min<int64_t>(player.mGamePlayer->info().gold(), Game().GetGoldFromPoint(player.mMisc)));
    Game().isRebuild() ? chip->mEnable(true) : chip->ShowEffect();
    Chip3dInfo::Get()->mEachChips.push_back(chip);
}

// --- The own gold

Gin13CoinModel::Gin13CoinModel()
    : BusModel({eMsg::eRefreshHeadInfo, eMsg::eBuyGoldSuc, eMsg::eBucklePoolGold, eMsg::eGameOverCallback}) {}

int64_t Gin13CoinModel::GetLobbyGold() const {
    return GameLobby::Instance()->GetPlayer().gold();
}

// Before the own player sits at the table, the lobby's amount stands in.
int64_t Gin13CoinModel::GetGold() const {
    auto self = Game().mSelfPlayer();
    return self ? self->mGamePlayer->info().gold() : GetLobbyGold();
}

/// Not every server's table tells of it before the round's result.
void Gin13CoinModel::TakeBought() const {
    if (auto self = Game().mSelfPlayer()) self->mGamePlayer->mutable_info()->set_gold(static_cast<int>(GetLobbyGold()));
}

const char* Gin13CoinModel::GetIcon(bool small) const {
    return small ? "ui_atlas/cards/coin_small" : "ui_atlas/cards/gold";
}

void Gin13CoinModel::OnInit(game_view& view) {
    if (auto* gold = view.mCoinTxt()) gold->InitFromNum(GetGold());
    const CoinIcons icons = kCoinIcons.Find(view.GetNode());
    if (icons.purse) icons.purse->SetSprite(GetIcon(false));
    if (icons.drop) icons.drop->SetSprite(GetIcon(true));
}

void Gin13CoinModel::OnMsg(eMsg id, const Extra&) {
    auto* gold = mView->mCoinTxt();
    if (!gold) return;
    // First the table's gold is brought up to the lobby's, or GetGold() below would still give the
    // amount before the purchase.
    if (id == eMsg::eBuyGoldSuc) TakeBought();
    gold->SetToNum(id == eMsg::eBucklePoolGold ? GetGoldAfterEntry() : GetGold());
    // What the round brings counts up at its end, with the coins.
    if (id == eMsg::eBuyGoldSuc || id == eMsg::eBucklePoolGold) gold->ShowAni();
}

int64_t Gin13CoinModelPRIX::GetLobbyGold() const {
    return GameLobby::Instance()->GetPlayer().prixscore();
}

const char* Gin13CoinModelPRIX::GetIcon(bool small) const {
    return small ? "ui_atlas/common/icon_chip" : "ui_atlas/cards/chip";
}

// --- The end of the round

void GameEndEffect::Play(Action end) {
    mView = game_view::mIns;
    if (!mView) return end();
    const auto& times = XLuaMgr::Instance()->mViewEffect;
    const bool hasChips = !Chip3dInfo::Get()->mEachChips.empty();
    const float more = hasChips ? 2 : 0;
    Sequence s;
    s.CallAt(.5f, {this, &GameEndEffect::Chips2Center});
    // ShowPot reads the front of the list, so it is planned only if there is a chip.
    if (hasChips) s.CallAt(1.5f, {this, &GameEndEffect::ShowPot});
    s.CallAt(1.5f + more, {this, &GameEndEffect::FlyCoins});
    // A short time in the table could give a moment before the start: 1 - 2 without chips is -1,
    // which becomes 0.
    s.CallAt(std::max(0.f, times.GetFloat("coinDown2HeadTime") - 2 + more), [] { PlaySound(eSound::eGoldCollected); });
    const float counts = 1.5f + more + times.GetFloat("coinPreInter");
    s.CallAt(counts, [view = mView] {
        if (!view) return;
        if (auto* gold = view->mCoinTxt()) gold->ShowAni();
        PlaySound(eSound::eGoldCounted);
    });
    s.CallAt(std::max(6.3f, counts + times.GetFloat("coinLaterInter")), end);
    MultiAnimation::Get(GetNode())->ShowAni(s);
}

void GameEndEffect::Chips2Center() {
    if (!mView) return;
    const Vec3 center = mView->GetScenePos(e3DPos::centerPos).pos;
    const float time = XLuaMgr::Instance()->mViewEffect.GetFloat("chipMove2Center");
    for (auto& chip : Chip3dInfo::Get()->mEachChips) {
        if (!chip || !chip->mChip()) continue;
        // A chip may still be on its way from its head; that move is stopped so that two do not
        // pull at it.
        SingleAnimation::Get(chip->mChip())->ClearAni();
        Sequence s;
        s.Append(MoveTo(chip->mChip(), center, time));
        // The single amounts go while the chips slide, before ShowPot writes the total on the
        // first.
        s.CallAt(.8f, [chip] {
            if (chip) chip->EnableNumber(false);
        });
        s.SetEase(eEase::eInQuart);
        MultiAnimation::Get(GetNode())->ShowAni(s);
    }
}

/// One pile is left, with all that was lost; what the house takes floats off.
void GameEndEffect::ShowPot() {
    auto chips = Chip3dInfo::Get()->mEachChips;
    auto over = Game().mGameOverData();
    if (!mView || !over || !chips.front()) return;
    for (size_t i = 1; i < chips.size(); ++i)
        if (chips[i]) chips[i]->mEnable(false);
    Ref<ChipNumber> pot = chips.front();
    pot->mNum(over->totalwin());
    pot->EnableNumber(true);
    // The number is gone after 2 seconds, just when the coins of that pile start to fly.
    After(2, [pot] {
        if (pot) pot->EnableNumber(false);
    }).SetOwner(GetNode());
    if (over->commistion() <= 0 || !pot->GetText()) return;
    // The label is cloned under the view, so hiding the pot's number does not hide the fee.
    // Position and scale are set again because the parent is another one.
    Node* fee = pot->GetText()->GetNode()->Clone(mView->GetNode());
    fee->SetPosition(pot->GetText()->GetNode()->GetPosition());
    fee->SetLocalScale(1);
    auto* text = fee->Get<Text>();
    text->SetText("-" + NumberShow::GetShowNumber(over->commistion(), true, false));
    text->SetColor(Color::Hex(0xff6a5a));
    Sequence s;
    s.Append(MoveLocalTo(fee, fee->GetLocalPosition() + Vec3(0, 80, 0), 1).SetEase(eEase::eInCubic));
    s.Join(FadeTo(text, 0, 1).SetEase(eEase::eInCubic));
    s.Call([fee = Ref(fee)] {
        if (fee) fee->Destroy();
    });
}

void GameEndEffect::FlyCoins() {
    auto chips = Chip3dInfo::Get()->mEachChips;
    if (!mView || chips.empty() || !chips.front() || !chips.front()->mChip()) return;
    auto winner = Game().GetPlayerById(Game().mWiner());
    if (!winner) {
        LogError("游戏中没有对应的角色:{}", Game().mWiner());
        return;
    }
    auto* head = mView->mGameHead()->GetHeadInfoByPos(winner->GetPos());
    if (!head || !head->mHead) return;
    const Node* face = head->mHead->GetNode();
    // The coins end .26 off the face along its own axis, whichever way the head is turned.
    const Vec3 to = face->GetPosition() - face->GetRotation() * Vec3(0, 0, .26f);
    // The middle of the path lies towards the head at height 0: for a head at x 3.4 and y 1.7 it
    // is (2, 1, 0).
    const Vec3 over{to.x / 1.7f, to.y / 1.7f, 0};
    const auto& times = XLuaMgr::Instance()->mViewEffect;
    float begin = 0;
    for (Node* coin : chips.front()->mChip()->GetChildren()) {
        if (!coin->GetName().starts_with("coin")) continue;
        const float flight = times.GetFloat("coinFlyTime");
        const Vec3 lies = coin->GetLocalEuler();
        Sequence s;
        // Flight and spin begin together, and each coin starts coinInterTime after the one before:
        // at .1 the third leaves at .2. The spin grows with the flight, so a speed of 360 over .5
        // seconds turns it by 180.
        s.Insert(begin, MoveAlong(coin, {coin->GetPosition(), over, to}, flight).SetEase(eEase::eInQuart));
        s.Insert(begin, RotateTo(coin, lies + Vec3(0, 0, times.GetFloat("coinRotateSpeed") * flight), flight));
        s.Call([coin = Ref(coin), lies] {
            // The coin is shrunk away, not destroyed, and gets its old angle back, so the chip
            // stays whole.
            if (!coin) return;
            coin->SetLocalScale(0);
            coin->SetLocalEuler(lies);
        });
        MultiAnimation::Get(GetNode())->ShowAni(s);
        begin += times.GetFloat("coinInterTime");
    }
    // After the loop begin is the number of coins times the interval; with five at .1 the shadow
    // fades over .7 seconds.
    if (auto* shadow = chips.front()->mChip()->Find<Image>("shadow"))
        MultiAnimation::Get(GetNode())->ShowAni(FadeTo(shadow, 0, begin + .2f));
}

// The effect can be cut short at any step, so the chips are hidden here and the purse is set to
// its target even if its count has not begun. With the game left there is no table to tidy.
void GameEndEffect::OnDestroy() {
    if (!mView || !Gin13Rummy::mIsInGame()) return;
    for (auto& chip : Chip3dInfo::Get()->mEachChips)
        if (chip) chip->mEnable(false);
    if (auto* gold = mView->mCoinTxt()) gold->InitFromNum(gold->GetToNum());
}

}  // namespace cr
