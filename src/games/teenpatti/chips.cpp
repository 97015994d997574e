/*
 * Flies chips from the seats into the pot, keeps the pot's sum and pile up to date, sends the pot
 * to the winner and shows the banner of a round that the server ended. A chip in the air is an
 * entry in mFlights; the end of its tween or a call to LandAll takes the entry out, whichever
 * comes first, and Land then runs the bet's event. Bets wait in the table's mAddBetsInfos until
 * FlyBoots or FlyBets takes the whole list. During a rebuild the bets land at once, and winner and
 * banner go straight to their end, so the events still run.
 */
#include "games/teenpatti/chips.h"

#include <cmath>

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/number_show_ani.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/graphic.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

struct ChipNodes {
    Text* sum;
    Node *gold, *gems;
};
const ViewNodes<ChipNodes> kChip("addBetsItem",
                                 {{"coinNum", &ChipNodes::sum}, {"coin", &ChipNodes::gold}, {"gem", &ChipNodes::gems}});
constexpr float kBootFlight = .8f, kBetFlight = .4f;

}  // namespace

// The callbacks of the tweens hold this object, so none may outlive it. Events of chips still in
// the air are not run.
PattiChips::~PattiChips() {
    for (auto& [id, flight] : mFlights) flight.run.Kill();
}

/// From where the player sits. Used chips wait, hidden, where they came from.
void PattiChips::Fly(const TeenPattiUi::AddBetsData& bet, float seconds, bool isBoot) {
    auto& table = PattiTable();
    const auto* player = table.Find(bet.mRoleId);
    Node *from = table.mView->mNodes.chipsNodeParent_tr.Get(), *to = table.mView->mNodes.deskChips_tr.Get();
    // A bet that cannot be shown still runs its event, so the game goes on without the picture.
    if (!player || !from || !to) return bet.mEvent();
    // The first child of the seats' node is a chip that has landed before. Moving it to the pot
    // below takes it off this pile, so the next flight gets another one.
    Node* chip =
        from->GetChildCount() ? from->GetChild(0) : Engine::Get().GetAssets().Make("prefab/ui/addBetsItem", from);
    if (!chip) return bet.mEvent();
    PlaySound(eSound::eChip);
    KillTweens(chip);
    chip->SetParent(to, false);
    // The new parent comes first, because this position and the target Vec3(0) are both in the
    // pot's coordinates.
    chip->SetLocalPosition(table.mView->GetHeadPlaceIn(player->mPos, to));
    chip->SetLocalScale(1);
    const ChipNodes n = kChip.Find(chip);
    ShowText(n.sum, Amount(bet.mBets));
    ShowNode(n.gold, !table.mIsGemTable);
    ShowNode(n.gems, table.mIsGemTable);
    chip->SetActive(true);
    // PayWinner leaves the pot faded to 0, and chips of the next bets would be unseen in it.
    to->GetOrAdd<OpacityGroup>()->SetAlpha(1);

    const int id = ++mLast;
    Sequence run;
    run.Append(MoveLocalTo(chip, Vec3(0), seconds).SetEase(eEase::eInOutSine));
    // Goes by number and not by reference: if LandAll was quicker, extract finds nothing and the
    // event is not run a second time.
    run.Call([this, id] {
        if (auto flight = mFlights.extract(id)) Land(std::move(flight.mapped()));
    });
    mFlights[id] = {chip, run.SetOwner(table.mView->GetNode()), bet.mEvent, isBoot};
}

// The flight is already out of the map when it comes here. The event runs last, with the chip put
// away, so it may itself start another flight.
void PattiChips::Land(Flight flight) {
    flight.run.Kill();
    const auto view = PattiTable().mView;
    if (flight.chip && view) {
        flight.chip->SetActive(false);
        flight.chip->SetParent(view->mNodes.chipsNodeParent_tr.Get(), false);
    }
    flight.then();
}

void PattiChips::LandAll(bool areBoots) {
    std::vector<Flight> landing;
    for (auto i = mFlights.begin(); i != mFlights.end();) {
        if (i->second.isBoot != areBoots) {
            ++i;
            continue;
        }
        // Landing waits until the loop is over, because an event may change mFlights while the
        // iterator is in use.
        landing.push_back(std::move(i->second));
        i = mFlights.erase(i);
    }
    for (auto& flight : landing) Land(std::move(flight));
}

void PattiChips::FlyBoots() {
    for (auto& bet : std::exchange(PattiTable().mUiData.mAddBetsInfos, {})) Fly(bet, kBootFlight, true);
}

void PattiChips::LandBoots() {
    LandAll(true);
}

void PattiChips::FlyBets() {
    if (!PattiTable().mView) return;
    // The list is emptied before the first chip flies, so a bet that an event adds meanwhile is
    // kept for the next call.
    for (auto& bet : std::exchange(PattiTable().mUiData.mAddBetsInfos, {})) Fly(bet, kBetFlight, false);
    if (PattiTable().IsRebuild()) EndBets();
}

void PattiChips::EndBets() {
    LandAll(false);
}

// --- The pot

void PattiChips::FreshPot() {
    auto& table = PattiTable();
    if (!table.mView || !table.mView->mNodes.totalChips_txt) return;
    table.mView->ShowPot();
    auto* number = NumberShowAni::Get(table.mView->mNodes.totalChips_txt->GetNode());
    if (table.IsRebuild()) {
        number->InitFromNum(table.mTableBets);
    } else {
        number->SetToNum(table.mTableBets);
        number->ShowAniOnlyNumber();
        Node* pile = table.mView->mNodes.pile_tr.Get();
        if (pile && table.mTableBets > mPotShown) {  // heavy: the whole pile gives a little
            pile->SetLocalScale(1);
            SingleAnimation::Get(pile)->ShowAni(Sequence()
                                                    .Append(ScaleTo(pile, {1.08f, .9f, 1}, .07f))
                                                    .Append(ScaleTo(pile, Vec3(1), .25f).SetEase(eEase::eOutBack)));
        }
    }
    // Comes last: it overwrites mPotShown, by which the squeeze above knows that the pot has
    // grown.
    FreshPile(table.mTableBets);
}

/// Grows with the pot, ever more slowly.
void PattiChips::FreshPile(int64_t pot) {
    mPotShown = pot;
    Node* pile = PattiTable().mView->mNodes.pile_tr.Get();
    // At least 1, since the pot is divided by it.
    const int64_t boot = std::max<int64_t>(1, PattiTable().GetBoot());
    if (!pile) return;
    // A pot of 1 boot shows 4 pieces, of 3 boots 8, of 15 boots 16. An empty pot shows none, and
    // the number of children is the upper limit.
    const int count = static_cast<int>(4 * std::log2(1 + static_cast<double>(pot) / static_cast<double>(boot)));
    for (int i = 0; i < pile->GetChildCount(); ++i) pile->GetChild(i)->SetActive(i < count);
}

void PattiChips::PayWinner() {
    auto& table = PattiTable();
    const auto* winner = table.Find(table.mWinnerId);
    Node* pot = table.mView ? table.mView->mNodes.deskChips_tr.Get() : nullptr;
    // Used at once or after the flight. mIsPaid is set before the message, so those who hear it
    // already find the pot paid.
    auto end = [view = table.mView] {
        if (view) view->ShowPot(false);
        PattiTable().mIsPaid = true;
        Tell(eMsg::eFreshPlayer);
    };
    if (!pot || !winner || table.IsRebuild()) return end();
    PlaySound(eSound::eGoldCollected);
    auto* opacity = pot->GetOrAdd<OpacityGroup>();
    opacity->SetAlpha(1);
    // The target is in the coordinates of the pot's parent, as a local move needs. With .4 seconds
    // of flight and .5 of fading, the end comes after .9.
    mToWinner = Sequence()
                    .Append(MoveLocalTo(pot, table.mView->GetHeadPlaceIn(winner->mPos, pot->GetParent()), .4f)
                                .SetEase(eEase::eInOutSine))
                    .Append(FadeTo(opacity, 0, .5f))
                    .Call(end);
    mToWinner.SetOwner(pot);
}

// --- A round that the server ended

void PattiChips::ShowForced() {
    auto& table = PattiTable();
    if (!table.mView || table.IsRebuild()) return EndForced();
    auto& n = table.mView->mNodes;
    if (!n.forceResultTopBg_tr || !n.forceResultDownBg_tr || !n.forceResult_txt) return EndForced();
    for (Image* bar : {n.forceResultTopBg_tr.Get(), n.forceResultDownBg_tr.Get()}) {
        bar->SetFill(0);
        bar->GetNode()->SetActive(true);
    }
    n.forceResult_txt->GetNode()->SetActive(true);
    // Both bars fill together in .5 seconds and stay for 2, so the settlement follows after 2.5
    // unless EndForced is called earlier.
    mForced = Sequence()
                  .Append(FillTo(n.forceResultTopBg_tr.Get(), 1, .5f))
                  .Join(FillTo(n.forceResultDownBg_tr.Get(), 1, .5f))
                  .Interval(2)
                  .Call([this] { EndForced(); });
    mForced.SetOwner(table.mView->GetNode());
}

void PattiChips::EndForced() {
    mForced.Kill();
    auto& table = PattiTable();
    if (table.mView) {
        auto& n = table.mView->mNodes;
        if (n.forceResultTopBg_tr) n.forceResultTopBg_tr->GetNode()->SetActive(false);
        if (n.forceResultDownBg_tr) n.forceResultDownBg_tr->GetNode()->SetActive(false);
        if (n.forceResult_txt) n.forceResult_txt->GetNode()->SetActive(false);
    }
    // Taken out before it runs, so an event that sets the next one does not have it wiped
    // afterwards.
    std::exchange(table.mUiData.mSettleEvent, {})();
}

}  // namespace cr
