/*
 * Shows a hand as the table's events come in: the constructor ties each event to a method, which
 * moves nodes of the table view by tweens. The waiting sign and the announcement share mWaiting,
 * while the deal and the board have tweens of their own, so that a later event can complete or
 * kill just what it replaces. PlayTexas is the common way to start the hand's shows; in a rebuild
 * it completes them at once, and the sounds are left out.
 */
#include "games/texas/show.h"

#include "contracts/common.pb.h"
#include "core/audio_mgr.h"
#include "core/ui_render_util.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "games/texas/net_system.h"
#include "games/texas/table_data.h"
#include "games/texas/view.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

constexpr eMsg kMessages[] = {eMsg::eGameEnter, eMsg::ePlayerLevelGame};
constexpr Vec3 kBack{0, 180, 0};
constexpr float kBoardScale = .72f;

TexasData& Data() {
    return *TexasData::Get();
}

}  // namespace

Tween PlayTexas(const Tween& show) {
    // Completing still runs the steps, so the nodes end up where a played show would have left
    // them. The same tween is returned for the caller to keep.
    if (TexasData::IsRebuild()) show.Complete();
    return show;
}

void PlayTexasSound(int id) {
    if (!TexasData::IsRebuild()) AudioMgr::Instance()->PlayOneShot(id);
}

float GetTexasTime(const char* key) {
    return XLuaMgr::Instance()->mViewEffect.GetFloat(key);
}

TexasShowSystem::TexasShowSystem() {
    auto& table = Data();
    table.On(eNotifyBegin, {this, &TexasShowSystem::Announce});
    table.On(eHandBegin, {this, &TexasShowSystem::Deal});
    // The first turn may come while cards are still in the air; completing the deal puts each of
    // them in its place.
    table.On(eTurnBegin, {this, &TexasShowSystem::EndDeal});
    table.On(eServerTurnBetDown, {this, &TexasShowSystem::FreshHands});
    table.On(eBigTurnEnd, {this, &TexasShowSystem::ShowBoard});
    table.On(eGameSettle, {this, &TexasShowSystem::Settle});
}

TexasShowSystem::~TexasShowSystem() = default;

std::span<const eMsg> TexasShowSystem::Hears() const {
    return kMessages;
}

void TexasShowSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    // Steps of these tweens use this system and the table's nodes, so none may stay due once the
    // system has stopped listening.
    for (Tween* t : {&mWaiting, &mDeal, &mBoard, &mSettle, &mType, &mPay}) t->Kill();
}

bool TexasShowSystem::HandleMsgSub(int, eMsg id, const Extra&) {
    if (!Data().mView) return false;
    if (id == eMsg::eGameEnter) ShowWaiting();
    if (id == eMsg::ePlayerLevelGame) FreshHands();
    return false;
}

// --- Before the hand

void TexasShowSystem::ShowWaiting() {
    const Ref<Node> sign = Data().mView->mNodes.waitingPlayer_tr;
    const Ref<Text> dots = Data().mView->mNodes.waitingPlayer_txt;
    // A known dealer means that a hand is on, and then nobody is waited for.
    if (!sign || !dots || !Data().mDealerId.empty()) return;
    mWaiting.Kill();
    // mWaiting holds the short delay first and then, set from within it, the endless loop. Killing
    // mWaiting thus stops whichever of the two is running.
    mWaiting = After(.2f, [this, sign, dots] {
                   sign->SetActive(true);
                   sign->SetLocalScale({1, 0, 1});
                   ScaleTo(sign.Get(), Vec3(1), .3f).SetEase(eEase::eOutBack);
                   mWaiting = Sequence()
                                  .Interval(.5f)
                                  .Call([dots, count = 0]() mutable {
                                      // The count goes 1, 2, 3, 0 and survives from loop to loop
                                      // in the closure, so the text grows to three dots and then
                                      // empties.
                                      dots->SetText(std::string(static_cast<size_t>(count = (count + 1) % 4), '.'));
                                  })
                                  .SetLoops(-1)
                                  .SetOwner(sign.Get());
               }).SetOwner(sign.Get());
}

void TexasShowSystem::HideWaiting() {
    // Killed before the nodes are hidden, or the delayed step would bring the sign back.
    mWaiting.Kill();
    if (!Data().mView) return;
    ShowNode(Data().mView->mNodes.waitingPlayer_tr, false);
    ShowNode(Data().mView->mNodes.beginsSoon_tr, false);
}

/// It may fall through, when somebody leaves: then others are waited for again.
void TexasShowSystem::Announce() {
    constexpr float kLate = 3;
    HideWaiting();
    if (!Data().mView) return;
    ShowNode(Data().mView->mNodes.beginsSoon_tr, true);
    // With a countdown of 5 the waiting sign returns after 8 seconds. If the hand does begin, Deal
    // calls HideWaiting and this never fires.
    mWaiting = After(static_cast<float>(Data().mCountdown) + kLate, [this] {
        HideWaiting();
        ShowWaiting();
    });
}

// --- Cards

/// One card after the other goes round, twice; the own ones turn up.
void TexasShowSystem::Deal() {
    constexpr float kBegin = .9f, kGap = .16f, kFlight = .4f, kTurn = .35f;
    auto& table = Data();
    HideWaiting();
    if (!table.mView) return;
    poker_view& view = *table.mView;
    ShowNode(view.mNodes.tip_tr, true);  // only while a hand runs need guests be told so
    Sequence s;
    float at = kBegin;
    // The pause between cards counts only dealt ones, as empty seats are skipped before it is
    // added. With three players the cards leave at .9, 1.06 and so on to 1.7, and the last one
    // lands at 2.1.
    for (int round = 0; round < 2; ++round)
        for (int seat = 0; seat < TexasData::kSeats; ++seat) {
            const auto* player = table.FindAt(seat);
            Node* card = view.GetDealCard(2 * seat + round);
            if (!player || !player->IsIn() || !card) continue;
            // Only known cards can be turned up. The face is set beforehand, while the card still
            // shows its back.
            const bool isOpen = !player->mTurnCards.empty();
            if (isOpen) view.SetFace(card, player->mTurnCards[static_cast<size_t>(round)]);
            // Cards start from the middle of the view, converted to the parent of each card; their
            // place at the seat is the local zero.
            const Vec3 from = card->GetParent()->ToLocal(view.GetNode()->GetPosition());
            s.CallAt(at, [card = Ref(card), from] {
                if (!card) return;
                card->SetActive(true);
                card->SetLocalPosition({from.x, from.y, 0});
                card->SetLocalEuler(kBack + Vec3(0, 0, 200));
                PlayTexasSound(11);
            });
            s.Insert(at, MoveLocalTo(card, Vec3(0), kFlight).SetEase(eEase::eOutCubic));
            s.Insert(at, RotateTo(card, kBack, kFlight));
            if (isOpen) s.Insert(at + kFlight, RotateTo(card, Vec3(0), kTurn).SetEase(eEase::eOutBack));
            at += kGap;
        }
    mDeal = PlayTexas(s);
}

void TexasShowSystem::FreshHands() {
    auto& table = Data();
    if (!table.mView) return;
    for (int seat = 0; seat < TexasData::kSeats; ++seat) {
        const auto* player = table.FindAt(seat);
        // An empty seat counts as out too, so the cards of somebody who left are cleared as well.
        if (player && player->mPlayerGameState != TexasPlayerData::eGameFold) continue;
        for (int i : {2 * seat, 2 * seat + 1}) {
            Node* card = table.mView->GetDealCard(i);
            // Cards that are hidden or have shrunk to nothing are done with, so a repeated call
            // does not move them again.
            if (!card || !card->IsSelfActive() || card->GetLocalScale().x == 0) continue;
            if (seat == 0) {  // the own ones stay in sight
                UIRenderUtil::ChangeAll(card, UIRenderUtil::eMulColor, true);
                continue;
            }
            // A rival's cards fly to the pot and shrink on the way; the scale of 0 is what marks
            // them as gone.
            const Node* pot = table.mView->mNodes.betTotal1_tr.Get();
            const Vec3 to = card->GetParent()->ToLocal(pot->GetPosition());
            PlayTexas(Sequence()
                          .Append(MoveLocalTo(card, {to.x, to.y, 0}, .3f))
                          .Join(ScaleTo(card, Vec3(0), .3f).SetEase(eEase::eInQuad)));
        }
    }
}

void TexasShowSystem::ShowBoard() {
    auto& table = Data();
    // A street that follows quickly lets the one before reach its end first.
    mBoard.Complete();
    if (!table.mView || mShown >= table.mCards.size()) return;
    const float wait = GetTexasTime("texasShowDeskCardDelayTime"), grow = GetTexasTime("texasShowDeskCardScaleTime"),
                turn = GetTexasTime("texasShowDeskCardRotateTime");
    Sequence s;
    // mShown goes on from the last street: after a flop of three, the turn adds only index 3. It
    // also moves past a card without a node.
    for (; mShown < table.mCards.size(); ++mShown) {
        Node* card = table.mView->GetDeskCard(static_cast<int>(mShown));
        if (!card) continue;
        table.mView->SetFace(card, table.mCards[mShown]);
        card->SetActive(true);
        card->SetLocalScale(0);
        card->SetLocalEuler(kBack);
        // All cards of a street share these times, so a flop grows together and then turns over
        // together.
        s.Insert(wait, ScaleTo(card, Vec3(kBoardScale), grow));
        s.Insert(wait + grow, RotateTo(card, Vec3(0), turn));
    }
    s.CallAt(wait + grow, [] { PlayTexasSound(13); });
    mBoard = PlayTexas(s);
}

}  // namespace cr
