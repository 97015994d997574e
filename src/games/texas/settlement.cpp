/*
 * Plays the result of a hand from the server's over message. One sequence in mTween goes through
 * the pots from the last to the first; for each, ShowPot turns up the hands, names the best one if
 * it was shown, lights the cards and pays the winners. The name of the hand runs in mType and the
 * money in mPay, and the next pot completes both before it starts its own. Coins and the table's
 * total change when a pot's payment is set up, ahead of the amounts that fly.
 */
#include <set>

#include "contracts/game_table.pb.h"
#include "contracts/game_texas.pb.h"
#include "core/localization.h"
#include "core/sounds.h"
#include "games/texas/hand_score.h"
#include "games/texas/poker_view.h"
#include "games/texas/stages.h"
#include "games/texas/table_data.h"
#include "lobby/view_parts.h"
#include "table/rank_rise.h"

namespace cr {
namespace {

using Settle = gin::game::PlayerSettle;

constexpr int kBar = 90;  ///< height

bool HasWon(const Settle& s) {
    return s.winstate() == 0;
}
/// 0: the own cards; 1: the best five. Empty where the server sends nonsense.
std::vector<CardValue> GetCards(const Settle& s, int group) {
    // Group 1 needs five cards, group 0 two, and a single invalid card empties the whole result. A
    // caller that gets a non-empty own hand may therefore use index 0 and 1 without a further
    // test.
    if (group >= s.groups_size() || s.groups(group).cards_size() != (group ? 5 : 2)) return {};
    const auto& cards = s.groups(group).cards();
    return std::ranges::all_of(cards, IsTexasCard) ? std::vector<CardValue>(cards.begin(), cards.end())
                                                   : std::vector<CardValue>();
}
/// Whose hand names the pot; none: nobody showed one.
const Settle* FindWinner(const gin::game::Over& pot) {
    // In a split pot the first winner in message order is taken. The pointer leads into the pot
    // and lives no longer than it does.
    for (auto& s : pot.settles())
        if (HasWon(s) && !GetCards(s, 1).empty() && TexasScore(s.texasscore()).IsValid()) return &s;
    return nullptr;
}

}  // namespace

void TexasSettlement::begin() {
    if (!mTable.mView || !mTable.mServerOverData) return;
    ShowNode(mTable.mView->mNodes.tip_tr, false);
    constexpr float kPotRead = .3f;
    // The first pot waits until the bets have been gathered and the sum could be read. With .4 and
    // .5 seconds for collecting and moving, this is 1.2, which outlasts a settle delay of 1.
    const float gathered = GetTexasTime("texasCollectBet") + GetTexasTime("texasBetMoveTime") + kPotRead;
    const float wait = std::max(GetTexasTime("texasSettleDelayTime"), gathered),
                each = GetTexasTime("texasOneSettleShowTime");
    Sequence s;
    s.Interval(wait);
    // Three pots are shown as 2, 1, 0. Without a pot only the closing step below remains, so
    // eSettleDown still fires.
    for (int i = mTable.mServerOverData->poolsettles_size() - 1; i >= 0; --i) {
        // The step holds its own over, so each pot comes from this result even if the table's
        // pointer changes meanwhile.
        s.Call([this, i, over = mTable.mServerOverData] {
            if (over->poolsettles_size() > 1) NamePot(over->poolsettles(i), i == 0);
            ShowPot(over->poolsettles(i));
        });
        // This also follows the last pot, which gets its full time before the closing step.
        s.Interval(each);
    }
    s.Call([this] {
        if (mTable.mView && mTable.mView->mNodes.betTotal1_tr)
            mTable.mView->mNodes.betTotal1_tr->SetLocalScale(0);  // whatever the server's sums
        TexasData::Fire(eSettleDown);
        if (!TexasData::IsRebuild()) ShowRankRise(0);  // the next hand is near
    });
    mTween = PlayTexas(s);
}

void TexasSettlement::end() {
    // The steps of the pot sequence are what starts mType and mPay, so these two are stopped after
    // the base class has dealt with the sequence.
    TableStage::end();
    StopPot();
}

void TexasSettlement::StopPot() {
    mType.Kill();
    mPay.Kill();
}

/// Of several pots, the players are told which one is shown.
void TexasSettlement::NamePot(const gin::game::Over& pot, bool isMain) {
    if (!mTable.mView) return;
    int64_t chips = 0;
    // The size of the pot is the sum of what is paid from it: a split of 300 and 300 is named as
    // 600.
    for (auto& settle : pot.settles()) chips += settle.gold();
    const auto& n = mTable.mView->mNodes;
    ShowNode(n.potName_tr, true);
    if (!n.potName_txt) return;
    n.potName_txt->SetText(
        fmt::format("{}  {}", Localization::GetStr(isMain ? "TEXAS_MAIN_POT" : "TEXAS_SIDE_POT"), Amount(chips)));
}

void TexasSettlement::ShowPot(const gin::game::Over& pot) {
    if (!mTable.mView) return;
    // The last pot's name has to be finished and cleared first, or its late steps would write over
    // this one.
    HideType();
    const bool isShown = FindWinner(pot);
    ShowHands(pot);
    // With a shown hand ShowType lights the cards itself, together with the name; without one
    // there is nothing to wait for.
    if (isShown)
        ShowType(pot);
    else
        LightCards(pot);
    // The money waits until the hand could be read: with a show time of 1 it leaves after 1.6
    // seconds. If nobody showed a hand, it leaves at once.
    PayPot(pot, isShown ? GetTexasTime("texasSettleCardShowTime") + .6f : 0);
}

/// Everybody's cards turn up, once.
void TexasSettlement::ShowHands(const gin::game::Over& pot) {
    for (auto& settle : pot.settles()) {
        auto* player = mTable.Find(settle.id());
        const int seat = mTable.GetSeat(settle.id());
        const auto cards = GetCards(settle, 0);
        // Known cards in mTurnCards mean that the hand is open already, be it the own one or one
        // turned up for an earlier pot. So a player who has a share in three pots is turned up
        // once.
        if (!player || seat < 0 || cards.empty() || !player->mTurnCards.empty()) continue;
        player->mTurnCards = cards;
        Sequence s;
        for (int i : {0, 1}) {
            // Each seat owns two neighbouring deal cards: seat 3 has 6 and 7.
            Node* card = mTable.mView->GetDealCard(2 * seat + i);
            if (!card) continue;
            mTable.mView->SetFace(card, cards[static_cast<size_t>(i)]);
            card->SetActive(true);
            s.Insert(0, RotateTo(card, Vec3(0), .5f).SetEase(eEase::eOutBack));
            s.Insert(0, ScaleTo(card, Vec3(.62f), .4f));
            // The two cards also spread by 20 to each side: seat 1 ends at -50 and -10, seat 4 at
            // 10 and 50.
            const float inwards = seat < 3 ? -30.f : 30.f;  // away from the head
            s.Insert(0, MoveLocalTo(card, {inwards + (i ? 20.f : -20.f), 0, 0}, .4f));
        }
        s.CallAt(0, [] { PlayTexasSound(eSound::eCardFlipped); });
        PlayTexas(s);
    }
}

// --- What won it

void TexasSettlement::HideType() {
    // Completing runs the steps still due, among them the one that fills in the name and the
    // ranks. It must come before the clearing, which would otherwise be undone.
    mType.Complete();
    const auto& n = mTable.mView->mNodes;
    if (!n.SettleBack_tr || !n.texasTypeInfo_txt) return;
    // The width stays and the height goes to 0, from where ShowType lets the bar grow again.
    n.SettleBack_tr->SetSize({n.SettleBack_tr->GetSize().x, 0});
    n.texasTypeInfo_txt->SetText("");
    ShowNode(n.cardAdd_tr, false);
    for (auto& card : n.settleCards) ShowNode(card, false);
    for (auto& card : n.subCards) ShowNode(card, false);
}

void TexasSettlement::ShowType(const gin::game::Over& pot) {
    // Indexed by the type of the hand, from 1 for a high card to 10 for a royal flush, so the
    // order has to follow the types. Entry 0 only fills the place before them.
    static constexpr int kSounds[] = {0,
                                      eSound::eWomanSaysHighCard,
                                      eSound::eWomanSaysPair,
                                      eSound::eTwoPairs,
                                      eSound::eThreeOfAKind,
                                      eSound::eStraight,
                                      eSound::eFlush,
                                      eSound::eFullHouse,
                                      eSound::eFourOfAKind,
                                      eSound::eStraightFlush,
                                      eSound::eRoyalFlush};
    const float wait = GetTexasTime("texasShowOneSettleTypeDelayTime");
    const auto& n = mTable.mView->mNodes;
    Node* bar = n.SettleBack_tr.Get();
    if (!bar || !n.cardAdd_tr) return;
    // Not null here: ShowPot comes this way only after FindWinner has found somebody.
    const auto* winner = FindWinner(pot);
    const TexasScore score(winner->texasscore());
    // The scores of this pot's losers go into the choice of kickers, so the same winning hand may
    // show different ones from pot to pot.
    std::vector<TexasScore> lost;
    for (auto& settle : pot.settles())
        if (!HasWon(settle)) lost.emplace_back(settle.texasscore());
    const auto kickers = score.GetDecidingKickers(GetCards(*winner, 1), lost);

    Sequence s;
    s.CallAt(wait, [type = score.GetType()] { PlayTexasSound(kSounds[type]); });
    s.Insert(wait, SizeTo(bar, {bar->GetSize().x, kBar}, GetTexasTime("texasOneSettleTypeScaleTime")));
    // The pot is copied, since this runs after ShowPot has returned and its reference may be gone
    // by then. The view is fetched anew and tested for the same reason.
    s.CallAt(wait + .2f, [this, pot, score, kickers] {
        const auto view = mTable.mView;
        if (!view) return;
        const auto& nodes = view->mNodes;
        nodes.texasTypeInfo_txt->SetText(Localization::GetStr(fmt::format("TEXAS_CARD_TYPE_{}", +score.GetType())));
        auto show = [](const Ref<Node>& card, const Ref<Text>& text, int rank) {
            ShowNode(card, true);
            ShowText(text, GinVodiData::mRankStrs[static_cast<size_t>(rank)]);
        };
        for (size_t i = 0; i < static_cast<size_t>(score.CountMain()); ++i)
            show(nodes.settleCards[i], nodes.settleRanks[i], score.GetRank(static_cast<int>(i)));
        // The plus sign stands between the main cards and the kickers and would lead to nothing
        // without the latter.
        ShowNode(nodes.cardAdd_tr, !kickers.empty());
        // There may be more kickers than places for them; the surplus is left out.
        for (size_t i = 0; i < std::min(kickers.size(), nodes.subCards.size()); ++i)
            show(nodes.subCards[i], nodes.subRanks[i], GinVodiUtil::GetRank(kickers[i]));
        LightCards(pot);
    });
    mType = PlayTexas(s);
}

/// The winners' cards and heads stay bright; what made the hand shines.
void TexasSettlement::LightCards(const gin::game::Over& pot) {
    poker_view& view = *mTable.mView;
    std::vector<CardValue> lit;
    std::set<CardValue> open, bright;
    // The board takes part only if a hand was shown. After a win by folding its cards are not
    // darkened.
    if (const auto* first = FindWinner(pot)) {
        open.insert(mTable.mCards.begin(), mTable.mCards.end());
        std::vector<TexasScore> lost;
        for (auto& settle : pot.settles())
            if (!HasWon(settle)) lost.emplace_back(settle.texasscore());
        for (CardValue card : TexasScore(first->texasscore()).GetDecidingKickers(GetCards(*first, 1), lost))
            lit.push_back(card);
    }
    std::set<std::string_view> winners;
    for (auto& settle : pot.settles()) {
        // The views point into the ids of the pot, which outlives this call.
        if (HasWon(settle)) winners.insert(settle.id());
        for (CardValue card : GetCards(settle, 0)) open.insert(card);
        const auto five = GetCards(settle, 1);
        // Each winner of a split pot adds cards here, so a board card that both use may be in lit
        // twice.
        if (!HasWon(settle) || five.empty() || !TexasScore(settle.texasscore()).IsValid()) continue;
        bright.insert(five.begin(), five.end());
        for (CardValue card : TexasScore(settle.texasscore()).GetMainCards(five)) lit.push_back(card);
    }
    view.Light(lit);

    std::vector<Ref<Node>> dark;
    // Open cards that are in no winner's best five go dark. If the winner uses both own cards and
    // three of the board against one shown hand, nine are open, five stay bright and four go dark.
    for (CardValue card : open)
        if (!bright.contains(card)) dark.emplace_back(view.FindCard(card));
    for (int seat = 0; seat < TexasData::kSeats; ++seat) {
        const auto* player = mTable.FindAt(seat);
        const auto& head = view.GetHeadUi(seat);
        if (!head.root) continue;
        const bool hasWon = player && winners.contains(player->RoleId());
        if (hasWon) {  // a pot, and another one changes nothing about that
            ShowNode(head.win, true);
            ShowNode(head.bar, false);  // the sign is there
        }
        // Empty seats and players who are not in are left as they are.
        if (player && player->IsIn() && !hasWon) dark.emplace_back(head.root);
    }
    view.Darken(std::move(dark));
}

// --- The money

/// It belongs to the winners at once; the amounts fly after it.
void TexasSettlement::PayPot(const gin::game::Over& pot, float wait) {
    constexpr float kFlight = .9f, kRead = 1, kOverHead = 104;
    // The previous pot's amounts reach their end before new ones start, and its total is written
    // before this pot's.
    mPay.Complete();
    const auto& n = mTable.mView->mNodes;
    Text* original = n.settleNum_txt.Get();
    if (!original || !n.betTotal1_tr) return;
    // The amounts live under another parent than the pot, so the pot's place is converted into
    // that parent's coordinates.
    const Vec3 from = original->GetNode()->GetParent()->ToLocal(n.betTotal1_tr->GetPosition());
    Sequence s;
    s.Interval(wait);
    for (auto& settle : pot.settles()) {
        // Taken off before the test below, so a share also leaves the pot when its owner is no
        // longer at the table.
        mTable.mTotalBet -= settle.gold();
        auto* player = mTable.Find(settle.id());
        const int seat = mTable.GetSeat(settle.id());
        if (settle.gold() <= 0 || !player || seat < 0) continue;
        player->mCoins += settle.gold();
        // The node in the view serves as the pattern; each winner gets a copy, which is destroyed
        // after the flight.
        Node* amount = original->GetNode()->Clone(original->GetNode()->GetParent());
        amount->Get<Text>()->SetText("+" + Amount(settle.gold()));
        amount->SetLocalPosition({from.x, from.y, 0});
        const Vec3 head = amount->GetParent()->ToLocal(mTable.mView->GetHead(seat)->GetPosition());
        s.CallAt(wait, [amount = Ref(amount)] {
            if (amount) amount->SetActive(true);
            PlayTexasSound(eSound::eGoldCollected);
        });
        // With a wait of 1.6 the amount arrives at 2.5, the player is refreshed at 2.6 and the
        // amount vanishes at 3.5.
        s.Insert(wait, MoveLocalTo(amount, {head.x, head.y + kOverHead, 0}, kFlight));
        s.CallAt(wait + kFlight + .1f, [id = player->RoleId()] { Tell(eMsg::eFreshPlayer, id); });
        s.CallAt(wait + kFlight + kRead, [amount = Ref(amount)] {
            if (amount) amount->Destroy();
        });
    }
    // left is fixed after all shares of this pot are off. Of 1,000 chips with a side pot of 300,
    // the table shows 700 after the side pot and hides the sum after the main one.
    s.CallAt(wait, [view = mTable.mView, left = mTable.mTotalBet] {
        if (!view) return;
        view->mNodes.betTotalNum1_txt->SetText(Amount(left));
        view->mNodes.betTotal1_tr->SetLocalScale(left > 0 ? 1.f : 0.f);
    });
    s.CallAt(wait + GetTexasTime("texasOneSettleVictorAudioPlayDelayTime"), [] { PlayTexasSound(eSound::eWon); });
    mPay = PlayTexas(s);
}

}  // namespace cr
