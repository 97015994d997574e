/*
 * Draws the seats, their bets and the pot from what HoldemTable() holds, and moves the bets into
 * the pot when a betting round ends. Table events and the bus message eFreshPlayer set it going;
 * the heads exist once eGameViewCreate has built them, so turns and collections test mHeads[0]
 * before they draw. The flight of the chips, mCollect, is shared: while it plays, FreshBet leaves
 * the bets alone, and a new turn or collection completes it first.
 */
#include "games/texas/heads.h"

#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "core/number_show_ani.h"
#include "core/system_setting.h"
#include "core/ui_render_util.h"
#include "engine/platform.h"
#include "games/texas/poker_view.h"
#include "games/texas/stages.h"
#include "games/texas/table_data.h"
#include "lobby/view_parts.h"
#include "table/seat_head.h"

namespace cr {

class TexasHead : public SeatHead {
public:
    explicit TexasHead(const poker_view::Head& nodes)
        : SeatHead(nodes.root.Get()), mNodes(nodes), mCoins(NumberShowAni::Get(nodes.coinNum->GetNode())) {
        mCoins->mPositiveCol_ = Color::Hex(0x9dff8a);
        mCoins->mNegativeCol_ = Color::Hex(0xff9a86);
        mCoins->mFrom_ = {-14, 160};  // above the face, as what is won
    }
    /// A mark that pops up once.
    static void ShowMark(const Ref<Node>& mark, bool on) {
        // Fresh runs at every change, so a mark that already stands as wanted is left alone;
        // otherwise it would pop again each time.
        if (!mark || mark->IsSelfActive() == on) return;
        mark->SetActive(on);
        if (!on) return;
        // It shrinks from twice its size to 1 in half a second, and eOutBack carries it a little
        // below 1 before it settles.
        mark->SetLocalScale(2);
        PlayTexas(ScaleTo(mark.Get(), Vec3(1), .5f).SetEase(eEase::eOutBack));
    }
    void SetCoins(const std::string& id, int64_t coins) {
        // Counting makes sense from a sum of the same player. After a change of player, or in a
        // rebuild, the sum is set directly. Fresh updates mShownId after this call, so it still
        // names the former player here.
        if (mShownId != id || TexasData::IsRebuild()) return mCoins->InitFromNum(coins);
        // Has to be read before SetToNum replaces the old target.
        const bool isWon = HoldemTable().mServerOverData && coins > mCoins->GetToNum();
        mCoins->SetToNum(coins);
        isWon ? mCoins->ShowAniOnlyNumber() : mCoins->ShowAni();  // the sum that flew here can still be read
    }

    const poker_view::Head mNodes;
    const Ref<NumberShowAni> mCoins;
    // Role id of the player drawn here last; empty for a free seat.
    std::string mShownId;
};

TexasPlayerSystem::TexasPlayerSystem() {
    auto& table = HoldemTable();
    table.On(eHandBegin, {this, &TexasPlayerSystem::FreshAll});
    table.On(eTurnBegin, {this, &TexasPlayerSystem::ShowTurn});
    // A fold comes as this event too, so the cards are looked through each time, while the clock
    // stops only if the turn is no longer open.
    table.On(eServerTurnBetDown, [this] {
        if (!HoldemTable().IsTurnOpen()) EndTurn();
        DropHands();
    });
    table.On(eBigTurnEnd, {this, &TexasPlayerSystem::CollectBets});
    table.On(eGameSettle, {this, &TexasPlayerSystem::FreshAll});  // all-in is over
}

// Defined here, where TexasHead is complete: the header only declares it, and a unique_ptr can't
// destroy an incomplete type.
TexasPlayerSystem::~TexasPlayerSystem() = default;

std::span<const eMsg> TexasPlayerSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eFreshPlayer, eMsg::ePlayerLevelGame};
    return kBus;
}

void TexasPlayerSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    // The sequence calls ShowPot on this object, so it must not run on after the system has signed
    // off.
    mCollect.Kill();
}

bool TexasPlayerSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (id == eMsg::eGameViewCreate) CreateHeads();
    if (!mHeads[0] || !mHeads[0]->mRoot) return false;
    // The net system marks a leaver as folded before it sends this, so DropHands finds his cards
    // to clear away.
    if (id == eMsg::ePlayerLevelGame) DropHands();
    if (id != eMsg::eFreshPlayer) return false;
    // An id narrows the redraw to one seat. Free seats are reached only without an id, which is
    // why a departure has to be told that way.
    const std::string_view only = Read<eMsg::eFreshPlayer>(extra).value_or("");
    for (int seat = 0; seat < TexasData::kSeats; ++seat) {
        const auto* player = HoldemTable().FindAt(seat);
        if (only.empty() || (player && player->RoleId() == only)) Fresh(seat);
    }
    FreshOwnGold();
    return false;
}

void TexasPlayerSystem::CreateHeads() {
    for (int seat = 0; seat < TexasData::kSeats; ++seat) {
        const auto& head = HoldemTable().mView->MakeHead(seat);
        // Without nodes for a seat the work stops, and eHeadCreateDown is not sent.
        if (!head.root) return;
        auto& ui = mHeads[static_cast<size_t>(seat)] = std::make_unique<TexasHead>(head);
        ui->mIsMyTurn = [seat] { return seat == 0; };
        Fresh(seat);
    }
    Tell(eMsg::eHeadCreateDown);
}

void TexasPlayerSystem::Fresh(int seat) {
    using P = TexasPlayerData;
    const auto* player = HoldemTable().FindAt(seat);
    auto& head = *mHeads[static_cast<size_t>(seat)];
    const auto& n = head.mNodes;
    const std::string id = player ? player->RoleId() : "";
    if (head.mShownId != id || !player) head.SetPlayer(player ? &player->Info() : nullptr);
    if (seat == 0 && head.name) head.name->SetText(player ? Localization::GetStr("GV_YOU") : "");
    // A free seat counts as playing, so no mark for folding, watching or all-in shows there.
    const auto state = player ? player->mPlayerGameState : P::eGamePlay;
    // Between hands the dealer's id is empty, as is that of a free seat; the test for a player
    // keeps the two from matching.
    ShowNode(n.bar, player && id == HoldemTable().mDealerId && !n.win->IsSelfActive());
    ShowNode(n.coinControl, player);
    ShowNode(n.plate, player);
    ShowNode(n.dark, state == P::eGameFold || state == P::eGameObserver);
    head.ShowMark(n.fold, state == P::eGameFold);
    head.ShowMark(n.observer, state == P::eGameObserver);
    if (state == P::eGameObserver)  // may have left this hand, and come back
        for (int card : {2 * seat, 2 * seat + 1}) ShowNode(HoldemTable().mView->GetDealCard(card), false);
    head.ShowMark(n.allIn, state == P::eGameAllIn && !HoldemTable().mServerOverData);
    head.ShowMark(n.flame, state == P::eGameAllIn && !HoldemTable().mServerOverData);
    // For the own seat this shows in the view's robot_tr instead.
    head.SetRobotState(player && player->mIsRobot && seat != 0);
    if (seat == 0) ShowNode(HoldemTable().mView->mNodes.robot_tr, player && player->mIsRobot);
    if (player) head.SetCoins(id, player->mCoins);
    head.mShownId = id;
    FreshBet(seat);
}

/// It lies there until the betting round ends, whatever becomes of its player.
void TexasPlayerSystem::FreshBet(int seat) {
    const auto& bet = HoldemTable().mView->GetBet(seat);
    // The record is ahead of the chips while they fly, so a redraw now would disturb bets that are
    // still on their way.
    if (mCollect.IsPlaying()) return;
    const auto* player = HoldemTable().GetBetAt(seat);
    const auto state = player ? player->mTurnState : eTexasBet::eNone;
    // Who folds after betting 100 keeps the 100 in sight; who folds with nothing bet shows
    // nothing. A missing player counts as eNone, so the pointer is valid in the last test.
    const bool isShown = state != eTexasBet::eNone && (state != eTexasBet::eFold || player->mTurnBet);
    ShowNode(bet.root, isShown);
    if (!isShown) return;
    // By their names in the texts: blinds, check, raise, call, fold, all-in.
    static constexpr int kNames[] = {0, 1, 2, 5, 6, 4, 3, 7};
    // The state is the index, so the table must keep the order of eTexasBet: state 4 gives 6 and
    // the text TEXAS_SHOW_6.
    const int name = kNames[static_cast<size_t>(state)];
    ShowText(bet.turnState, Localization::GetStr(fmt::format("TEXAS_SHOW_{}", name)));
    ShowText(bet.num, player->mTurnBet ? Amount(player->mTurnBet) : "");
    ShowNode(bet.ground, player->mTurnBet);
    ShowNode(bet.chip, player->mTurnBet);
}

/// Who is out has no cards.
void TexasPlayerSystem::DropHands() {
    auto& table = HoldemTable();
    if (!table.mView) return;
    for (int seat = 0; seat < TexasData::kSeats; ++seat) {
        const auto* player = table.FindAt(seat);
        // A free seat counts as out, so cards left by someone already removed go as well.
        if (player && player->mPlayerGameState != TexasPlayerData::eGameFold) continue;
        // Dealt cards lie in pairs by seat: seat 3 has 6 and 7.
        for (int i : {2 * seat, 2 * seat + 1}) {
            Node* card = table.mView->GetDealCard(i);
            // Flown cards stay active at scale 0; without this test every later bet would send
            // them off again.
            if (!card || !card->IsSelfActive() || card->GetLocalScale().x == 0) continue;
            if (seat == 0) {  // the own ones stay in sight
                UIRenderUtil::ChangeAll(card, UIRenderUtil::eMulColor, true);
                continue;
            }
            const Node* pot = table.mView->mNodes.betTotal1_tr.Get();
            // The move is local to the card's parent, so the pot's place is translated into it
            // first.
            const Vec3 to = card->GetParent()->ToLocal(pot->GetPosition());
            PlayTexas(Sequence()
                          .Append(MoveLocalTo(card, {to.x, to.y, 0}, .3f))
                          .Join(ScaleTo(card, Vec3(0), .3f).SetEase(eEase::eInQuad)));
        }
    }
}

void TexasPlayerSystem::FreshOwnGold() {
    const auto* self = HoldemTable().GetSelf();
    const auto& text = HoldemTable().mView->mNodes.remainCoin_txt;
    if (!self) return LogError("没有自己");
    if (!text) return;
    const int64_t rest = HoldemTable().GetRest();
    auto* number = NumberShowAni::Get(text->GetNode());
    // The number counts only from one already shown. A rebuild leaves mHasRest untouched, so if it
    // was still false, the first refresh afterwards sets the sum directly too.
    if (TexasData::IsRebuild() || !std::exchange(mHasRest, true)) return number->InitFromNum(rest);
    number->SetToNum(rest);
    number->ShowAniOnlyNumber();
}

// --- Turns

void TexasPlayerSystem::FreshAll() {
    // Comes back to HandleMsgSub without an id, which means all seats.
    Tell(eMsg::eFreshPlayer);
}

void TexasPlayerSystem::ShowTurn() {
    auto& table = HoldemTable();
    EndTurn();
    // Chips in flight land now; while mCollect plays, FreshBet would skip the bets of the new
    // turn.
    mCollect.Complete();
    const int seat = table.GetSeat(table.mTurnId);
    // The end of a replay fires eTurnBegin as well, when perhaps nobody has the turn.
    if (seat < 0 || !mHeads[0]) return;
    mTimed = mHeads[static_cast<size_t>(seat)].get();
    mTimed->ShowTurn(static_cast<float>(table.mTurnTime));
    if (!table.IsMyTurn()) return;
    PlayTexasSound(eSound::eMyTurn);
    if (!TexasData::IsRebuild() && SystemSetting::Instance()->Vibration()) Platform::Get().device->Vibrate(500);
}

void TexasPlayerSystem::EndTurn() {
    // Read and cleared in one step, so a second call finds no clock to stop.
    if (auto* head = std::exchange(mTimed, nullptr)) head->DisableTime();
    Tell(eMsg::eFreshTurn);  // no warning outlives its turn
}

// --- The pot

/// The record has the new sum at once; the chips follow.
void TexasPlayerSystem::CollectBets() {
    auto& table = HoldemTable();
    EndTurn();
    // The former collection has to hide its bets and put them back before their places are read
    // below.
    mCollect.Complete();
    // The sums are moved even when there is no view to show it.
    const bool isMoving = table.CollectBets() > 0;
    if (!table.mView || !mHeads[0]) return;
    const float wait = GetTexasTime("texasCollectBet"), move = GetTexasTime("texasBetMoveTime");
    Sequence s;
    for (int seat = 0; seat < TexasData::kSeats; ++seat) {
        Node* bet = table.mView->GetBet(seat).root.Get();
        if (!bet || !bet->IsSelfActive()) continue;
        Node* head = table.mView->GetHead(seat);
        // A bet at x 100 beside a head at x 60 keeps the distance 40; if the head is at 80 when
        // the chips land, the bet returns to 120.
        const Vec3 beside = bet->GetLocalPosition() - head->GetLocalPosition();  // the head moves with the window
        const Vec3 pot = bet->GetParent()->ToLocal(table.mView->mNodes.betTotal1_tr->GetPosition());
        // A bet without chips has nothing to fly, but its text still vanishes with the others.
        if (table.mView->GetBet(seat).chip->IsSelfActive())
            s.Insert(wait, MoveLocalTo(bet, {pot.x, pot.y, 0}, move).SetEase(eEase::eInQuad));
        s.CallAt(wait + move, [bet = Ref(bet), head = Ref(head), beside] {
            if (!bet || !head) return;
            bet->SetActive(false);
            bet->SetLocalPosition(head->GetLocalPosition() + beside);
        });
    }
    if (isMoving) s.CallAt(wait, [] { PlayTexasSound(eSound::eGoldCollected); });
    s.CallAt(wait + move, [this] { ShowPot(); });
    mCollect = PlayTexas(s);
}

void TexasPlayerSystem::ShowPot() {
    auto& table = HoldemTable();
    if (!table.mView || !table.mTotalBet) return;
    const auto& n = table.mView->mNodes;
    n.betTotal1_tr->SetLocalScale(1);
    n.betTotalNum1_txt->SetText(Amount(table.mTotalBet));
    // The pile grows with the number of big blinds, so it means the same at every stake: a pot of
    // 850 at a blind of 100 counts as 8. The max keeps a blind of 0 from dividing.
    const auto blinds = static_cast<float>(table.mTotalBet / std::max<int64_t>(1, table.mOneBet));
    const int size = blinds > GetTexasTime("texasTotalBetShow2Num")   ? 3
                     : blinds > GetTexasTime("texasTotalBetShow1Num") ? 2
                                                                      : 1;
    ShowNode(n.pile1, size == 1);
    ShowNode(n.pile2, size == 2);
    ShowNode(n.pile3, size == 3);
    // After a round of checks the sum is the same, and the pile doesn't jump.
    if (std::exchange(mPotShown, table.mTotalBet) == table.mTotalBet) return;
    Node* pile = (size == 3 ? n.pile3 : size == 2 ? n.pile2 : n.pile1).Get();
    // The punch swings around the scale it finds, so one that was cut short must not leave its
    // size behind.
    pile->SetLocalScale(1);
    SingleAnimation::Get(pile)->ShowAni(PlayTexas(PunchScale(pile, Vec3(.15f), .4f, 2)));
}

}  // namespace cr
