/*
 * Builds the heads around the table and keeps their names, gold and winnings up to date, and
 * throws chips from them. eGameViewCreate has to come first: it fills mSeats, and without a root,
 * head or gold the later steps return early. Seats below kOthers get a head of their own, while
 * kOthers stands for the crowd and has just a root to throw from. Chips take two ways:
 * eRBShowGolds throws one at once, whereas eRBFreshGolds fills queues that Tick empties bit by
 * bit. Both end in Throw and then Shake.
 */
#include "games/redblack/seats.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/button_warp.h"
#include "core/number_show_ani.h"
#include "core/transform_helper.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "games/redblack/chips.h"
#include "games/redblack/red_black_view.h"
#include "lobby/view_parts.h"
#include "table/table_web.h"

namespace cr {
namespace {

using Data = RedBlackFightData;

constexpr float kNameWidth = 160;
const Color kWon = Color::Hex(0x7dff8a), kLost = Color::Hex(0xffa99c);
struct HeadNodes {
    Image* head;
    Text *name, *gold, *win;
    Node *purse, *star, *crown;
};
const ViewNodes<HeadNodes> kHead("rb_head", {{"headImg", &HeadNodes::head},
                                             {"name", &HeadNodes::name},
                                             {"coinControl", &HeadNodes::purse},
                                             {"coinControl/coinRoot/coinNum", &HeadNodes::gold},
                                             {"winText", &HeadNodes::win},
                                             {"proCap", &HeadNodes::star},
                                             {"winCap", &HeadNodes::crown}});
}  // namespace

std::span<const eMsg> RedBlackFightPlayerSystem::Hears() const {
    static constexpr eMsg kBus[] = {eMsg::eGameViewCreate, eMsg::eFreshPlayer, eMsg::eRBFreshGolds, eMsg::eRBShowGolds,
                                    eMsg::eRBShowWinGolds};
    return kBus;
}

// Answers false in each case, even for a message it has acted on. Without a view there are no
// nodes to work on, so nothing happens.
bool RedBlackFightPlayerSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (!mData.mView) return false;
    if (id == eMsg::eGameViewCreate) {
        CreateSeats();
        Tell(eMsg::eHeadCreateDown);
    } else if (id == eMsg::eRBShowGolds) {
        if (const auto* t = Read<eMsg::eRBShowGolds>(extra)) {
            Throw(t->seat, t->area, t->chip, t->seat == Data::kSelf);
            Shake(mSeats[t->seat]);
        }
    } else {
        // Three messages arrive here, and each refreshes the gold. The loop stops before kOthers,
        // as the crowd has neither head nor gold; Queue covers its chips.
        for (size_t seat = 0; seat < Data::kOthers; ++seat) {
            if (id == eMsg::eFreshPlayer) FreshHead(seat);
            FreshGold(seat, id == eMsg::eRBShowWinGolds);
            if (id == eMsg::eRBShowWinGolds) ShowWin(seat);
        }
        if (id == eMsg::eRBFreshGolds) Queue();
    }
    return false;
}

// --- The heads

void RedBlackFightPlayerSystem::CreateSeats() {
    // Five ticks a second, looping without end. Tick itself decides whether anything may be
    // thrown.
    constexpr float kTick = .2f;
    for (size_t seat = 0; seat < Data::kOthers; ++seat) CreateHead(seat);
    Seat& others = mSeats[Data::kOthers];
    others.root = mData.mView->mHeades[Data::kOthers];
    others.rest = others.root->GetAnchoredPosition();
    others.shake = {0, 30, 0};
    Sequence s;
    s.CallAt(kTick, {this, &RedBlackFightPlayerSystem::Tick});
    s.SetLoops(-1).SetOwner(mData.mView->mNodes.Number_tr.Get());
}

// If the prefab can't be made, the seat stays empty: its null root and gold then make Throw, Shake
// and FreshGold return early.
void RedBlackFightPlayerSystem::CreateHead(size_t seat) {
    constexpr float kRanked = .78f;
    Node* anchor = mData.mView->mHeades[seat].Get();
    Node* head = Engine::Get().GetAssets().Make("prefab/ui/rb_head", anchor);
    if (!head) return;
    const bool isSelf = seat == Data::kSelf;
    head->SetLocalPosition(Vec3(0));
    head->SetLocalScale(isSelf ? 1 : kRanked);
    Seat& s = mSeats[seat];
    s.root = head;
    // Taken after the head has been moved to its anchor, because Shake measures from this point.
    s.rest = head->GetAnchoredPosition();
    const HeadNodes n = kHead.Find(head);
    s.head = n.head;
    s.name = n.name;
    s.gold = n.gold;
    s.win = n.win;
    // Seats 0 to 2 shake towards positive x, the further ones towards negative x, and the own head
    // upwards. The win text below uses the same split.
    s.shake = isSelf ? Vec3(0, 30, 0) : Vec3(seat < 3 ? 30 : -30, 0, 0);
    // Beside the head, where the table is: above it stands the next one's name. The own one rises from its gold.
    if (n.win) n.win->GetNode()->SetLocalPosition(isSelf ? Vec3(130, 20, 0) : Vec3(seat < 3 ? 140 : -140, 0, 0));
    ShowNode(n.purse, isSelf);
    if (n.name) ShowNode(n.name->GetNode(), !isSelf);
    Node* badge = seat == 0 ? n.crown : seat == Data::kBestWinner ? n.star : nullptr;
    if (badge) badge->SetLocalScale(1);

    // Just the seat number is captured. Who sits there is looked up at the click, so the question
    // names the present player, and an empty seat sends nothing.
    ButtonWarp::Get(anchor, kClick)->SetClickFunc([seat] {
        const auto data = Data::Get();
        if (!data || !data->GetHeadData(seat)) return;
        gin::common::PlayerInfo ask;
        ask.set_roleid(data->GetHeadId(seat));
        TableWeb::Send(eMsgId::CMD_C2S_REQ_PLAYER, ask);
    });
}

// Without a player the name is cleared and the picture replaced, so that nobody who has left stays
// on show. A name wider than kNameWidth is cut and ends in dots.
void RedBlackFightPlayerSystem::FreshHead(size_t seat) {
    Seat& s = mSeats[seat];
    if (!s.head || !s.name) return;
    const RBHeadData* player = mData.GetHeadData(seat);
    if (!player) {
        s.name->SetText("");
        HeadImgLoad::FreshHead({s.head.Get(), true});
        return;
    }
    TextHelper::SetDetailToSimplify(s.name.Get(), player->mPlayerName, kNameWidth, "...");
    HeadImgLoad::FreshHead({s.head.Get(), false, player->mAvator, player->mIcon});
}

/// quietly: the difference is told beside the head.
void RedBlackFightPlayerSystem::FreshGold(size_t seat, bool quietly) {
    Seat& s = mSeats[seat];
    const RBHeadData* player = mData.GetHeadData(seat);
    if (!s.gold || !player) return;
    auto* amount = NumberShowAni::Get(s.gold->GetNode());
    amount->mNegativeCol_ = kLost;
    // A new face in the seat, or a rebuilt table, sets the number outright. Otherwise the gap
    // between two players' gold would be counted as if somebody had won or lost it.
    if (s.shown != player->mID || TableWeb::IsRebuild()) {
        s.shown = player->mID;
        return amount->InitFromNum(player->mGold());
    }
    if (amount->GetFromNum() == player->mGold()) return;
    // Who bets all the time loses something every second: one difference at a time.
    if (Node* last = s.gold->GetNode()->GetParent()->Find("coinNum(Clone)")) last->Destroy();
    amount->SetToNum(player->mGold());
    // Only the own gold is seen; the others' need not count.
    if (seat != Data::kSelf) return amount->InitFromNum(player->mGold());
    // After a round ShowWin tells the difference next to the head, so here the number alone
    // counts. At other times, such as after a bet, ShowAni is used.
    quietly ? amount->ShowAniOnlyNumber() : amount->ShowAni();
}

/// What the round has brought, as the server says it.
void RedBlackFightPlayerSystem::ShowWin(size_t seat) {
    constexpr float kHeight = 80, kOwnHeight = 38;  // between the own gold and the black field, which would cover it
    const RBHeadData* player = mData.GetHeadData(seat);
    const Ref<Text> text = mSeats[seat].win;
    if (!player || !text || !player->mWinNum) return;
    const bool hasWon = player->mWinNum > 0;
    text->SetText((hasWon ? "+" : "-") + NumberShow::GetShowNumber(std::abs(player->mWinNum), false, false));
    text->SetColor(hasWon ? kWon : kLost);
    // The text fades in within .1 s, climbs for .5 s, starts to fade at 1.7 s and is gone at 2 s.
    // The move touches y alone, so the sideways place from CreateHead is kept.
    Sequence s;
    s.Insert(0, FadeTo(text.Get(), 1, .1f));
    s.Insert(0, MoveLocalTo(text->GetNode(), {0, seat == Data::kSelf ? kOwnHeight : kHeight, 0}, .5f, eAxis::eY));
    s.Insert(1.7f, FadeTo(text.Get(), 0, .3f));
    SingleAnimation::Get(text->GetNode())->ShowAni(s);
}

// --- Their chips

/// What a crowd bets in a second cannot all fly: the amounts tell the rest.
void RedBlackFightPlayerSystem::Queue() {
    // The cap holds for each cell, a pair of area and chip kind. With 4 waiting and 5 new ones, 6
    // remain queued and 3 are never seen flying.
    constexpr int kMostQueued = 6;
    for (size_t seat = 0; seat < mSeats.size(); ++seat)
        for (size_t cell = 0; cell < mSeats[seat].queue.size(); ++cell)
            mSeats[seat].queue[cell] = std::min(kMostQueued, mSeats[seat].queue[cell] + mData.mNewChips[seat][cell]);
}

/// A player throws one chip at a time, the crowd one of each kind.
void RedBlackFightPlayerSystem::Tick() {
    // Once the result is there no queued chip flies any more, as the chips on the fields are then
    // being moved to the winners.
    if (!mData.mView || mData.mSettle) return;
    for (size_t seat = 0; seat < mSeats.size(); ++seat) {
        bool hasThrown = false;
        for (size_t cell = 0; cell < mSeats[seat].queue.size(); ++cell) {
            int& left = mSeats[seat].queue[cell];
            // After a player's first chip the remaining cells wait for a later tick; the lowest
            // cell goes first. The crowd passes on and throws from each cell that has one left.
            if (left <= 0 || (hasThrown && seat != Data::kOthers)) continue;
            --left;
            hasThrown = true;
            // A cell is area * kRBChips + chip, so division gives the area back and the remainder
            // the chip.
            Throw(seat, static_cast<int>(cell / kRBChips), static_cast<int>(cell % kRBChips), seat == Data::kSelf);
        }
        if (hasThrown) Shake(mSeats[seat]);
    }
}

void RedBlackFightPlayerSystem::Throw(size_t seat, int area, int chip, bool isOwn) {
    constexpr double kBetweenSounds = .12;
    auto* chips = RBChips::Of(mData);
    if (!chips || !mSeats[seat].root) return;
    chips->Throw(mSeats[seat].root->GetPosition(), static_cast<size_t>(area), chip, isOwn);
    const double now = Engine::Get().GetRealTime();
    // Chips thrown in the same tick would sound on top of each other, so those less than .12 s
    // after the last sound stay silent. The own chip is heard regardless, and restarts the wait
    // for the others.
    if (now - mLastSound < kBetweenSounds && !isOwn) return;
    mLastSound = now;
    PlaySound(chip < 2 ? eSound::eChip : chip < 4 ? eSound::eChips : eSound::eManyChips);
}

// Needs a living mView; both callers have checked it. Each frame is reckoned from rest and not
// from where the head is, so a shake that interrupts another can't make the head drift.
void RedBlackFightPlayerSystem::Shake(Seat& seat) {
    if (!seat.root) return;
    const auto curve = mData.mView->GetCurve(0);
    auto move = [root = seat.root, rest = seat.rest, shake = seat.shake, curve](float v) {
        if (root) root->SetAnchoredPosition(rest + Vec2(shake) * (curve ? curve->At(v) : 0));
    };
    SingleAnimation::Get(seat.root.Get())->ShowAni(ValueTo(0, 1, .5f, move));
}

}  // namespace cr
