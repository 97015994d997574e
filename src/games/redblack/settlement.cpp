/*
 * Plays the result of a round as four steps: the hands open, the winner is lit, the chips travel,
 * and the amounts won are shown. Each step is an RBStep that gives its length with GetAniTime,
 * starts with BeginAni and tidies up with EndAni. They share RedBlackFightData and read the
 * server's result from mSettle, which must be set before BeginAni. HasLuck and GetWinners derive
 * from it whether the luck field pays and which seats collect. The four Make functions at the end
 * hand out the steps, whose classes are private to this place.
 */
#include <algorithm>
#include <list>

#include "cards/card_value.h"
#include "contracts/game_redblack.pb.h"
#include "core/audio_mgr.h"
#include "core/localization.h"
#include "engine/assets.h"
#include "engine/effect.h"
#include "engine/engine.h"
#include "games/redblack/chips.h"
#include "games/redblack/red_black_data.h"
#include "games/redblack/red_black_view.h"
#include "games/redblack/steps.h"
#include "lobby/view_parts.h"

/// What a round's result shows, step by step.
namespace cr {
namespace {

// The kinds of hand run from 0 to 5, and these are the ones the code needs by name. Prefab names,
// sounds, texts and the payout table are all picked by this number.
constexpr int kHigh = 0, kPair = 1, kSet = 5;

/// The value of two cards alike, the ace above all; -1: there are none.
int GetPair(const gin::game::CardInfo& hand) {
    std::vector<int> ranks;
    for (int card : hand.cards()) {
        const int rank = GinVodiUtil::GetRank(card);
        // Stops at the first rank seen before: 9, 4, 9 gives 9. Three alike are found as well.
        // Aces have rank 1 but count as 14, so that they beat kings.
        if (std::ranges::count(ranks, rank)) return rank == 1 ? 14 : rank;
        ranks.push_back(rank);
    }
    return -1;
}

/// "king high", "pair of nines" in the player's words.
std::string Describe(const gin::game::CardInfo& hand) {
    int best = 0;
    for (int card : hand.cards()) {
        const int rank = GinVodiUtil::GetRank(card);
        best = std::max(best, rank == 1 ? 14 : rank);
    }
    const int kind = std::clamp(hand.cardtype(), kHigh, kSet), pair = GetPair(hand);
    const auto name = [](int rank) {
        // Ranks up to 10 are written as digits; 11 to 14 are looked up as RB_RANK_11 to
        // RB_RANK_14, the last being the ace.
        return rank > 10 ? Localization::GetStr(fmt::format("RB_RANK_{}", std::min(rank, 14))) : std::to_string(rank);
    };
    if (kind == kHigh) return Localization::Format("RB_HIGH", name(best));
    // If the server says pair but the cards hold none, the general name of the kind is used
    // instead.
    if (kind == kPair && pair > 0) return Localization::Format("RB_PAIR", name(pair));
    // The text keys count from 1 and the kinds from 0, so kind 5 reads RED_BLUE_CARD_TYPE_6.
    return Localization::GetStr(fmt::format("RED_BLUE_CARD_TYPE_{}", kind + 1));
}

// Turns up the blue hand and then the red one. Cards 0 to 2 of mCards are blue, 3 to 5 red, hence
// the first index given to Open.
class OpenHands : public RBStep {
public:
    explicit OpenHands(RedBlackFightData& data) : mData(data) {}
    float GetAniTime() const override { return 2 * kHand; }
    void BeginAni() override {
        auto* view = mData.mView.Get();
        if (!view) return;
        for (auto& result : {view->mNodes.blueResult_tr, view->mNodes.redResult_tr}) result->SetActive(true);
        Sequence s;
        // Both calls read mSettle and mView when they fire, the second one 2.3 s after the start.
        // The two must still be there then, unless EndAni has killed the tweens.
        s.CallAt(0, [this] { Open(0, mData.mSettle->bluecard().cardtype(), mData.mView->mNodes.blueResult_tr); });
        s.CallAt(kHand, [this] { Open(3, mData.mSettle->redcard().cardtype(), mData.mView->mNodes.redResult_tr); });
        s.SetOwner(view->GetNode());
        mTweens.emplace_back() = s;
    }
    // Also turns the cards away again, so calling it hides the hands. If the step never began,
    // mTweens is empty and the cards are left alone.
    void EndAni() override {
        for (auto& tween : mTweens) tween.Kill();
        if (!mData.mView || mTweens.empty()) return;
        for (auto& card : mData.mView->mCards) {
            card->SetLocalScale(1);
            card->SetLocalEuler(kTurnedAway);
        }
    }

private:
    // One hand takes .3 + 3 * .5 + 2 * .25 = 2.3 s, both together 4.6 s. GetAniTime relies on this
    // sum, so a change to the sequence in Open must be made here too.
    static constexpr float kFlip = .5f, kSwell = .25f, kEffect = .3f, kHand = kEffect + 3 * kFlip + 2 * kSwell;
    static constexpr Vec3 kTurnedAway{0, 180, 0};

    static Tween Flip(const Ref<Node>& card) {
        return ValueTo(180, 0, kFlip, [card](float angle) {
            if (card) card->SetLocalEuler({0, angle, 0});
        });
    }
    void Open(size_t first, int kind, const Ref<Node>& result) {
        // The three sequences start together and wait their turn: the cards flip at 0, .5 and 1.25
        // s. The last one swells from 1 s on, shrinks back until 2 s, and then the kind is shown,
        // with .3 s left for its effect.
        for (size_t i = 0; i < 3; ++i) {
            const Ref<Node> card = mData.mView->mCards[first + i];
            Sequence s;
            s.Interval(static_cast<float>(i) * kFlip);
            const bool isLast = i == 2;
            if (isLast) s.Append(ScaleTo(card.Get(), Vec3(1.5f, 1.5f, 0), kSwell));
            s.Call([] { PlaySound(eSound::eCardShown); });
            s.Append(Flip(card));
            if (isLast)
                s.Append(ScaleTo(card.Get(), Vec3(1, 1, 0), kSwell)).Call([=, this] { ShowKind(kind, result); });
            s.SetOwner(card.Get());
            mTweens.emplace_back() = s;
        }
    }
    static void ShowKind(int kind, const Ref<Node>& result) {
        constexpr float kScale = 60;
        // A kind outside 0 to 5 has neither prefab nor sound, so it is passed over.
        if (kind < kHigh || kind > kSet || !result) return;
        if (Node* n = Engine::Get().GetAssets().Make(fmt::format("prefab/ui/cardsGrpType{}", kind), result.Get())) {
            n->SetLocalPosition(Vec3(0));
            n->SetLocalScale({kScale, kScale, 0});
            if (auto* effect = n->GetInChildren<Effect>()) effect->Play("newanimation");
        }
        // Adds the kind to the first sound, so the six sounds must stand in a row and in the order
        // of the kinds.
        PlaySound(eSound::eWomanSaysHighCard + kind);
    }
    RedBlackFightData& mData;
    // Open adds to this from inside a sequence that is itself kept here. A list leaves its
    // elements where they are when it grows.
    std::list<OwnTween> mTweens;
};

/// What has won blinks and shines, all else lies in the shade, and the banner tells why.
class FrameLight : public RBStep {
public:
    explicit FrameLight(RedBlackFightData& data) : mData(data) {}
    float GetAniTime() const override { return kBlinks * kBlink; }
    void BeginAni() override {
        auto* view = mData.mView.Get();
        if (!view) return;
        const auto& n = view->mNodes;
        const bool hasRedWon = mData.mSettle->winstate(), hasLuck = HasLuck(mData);
        Blink(hasRedWon ? n.redHighTip_tr : n.blackHighTip_tr);
        ShowNode(hasRedWon ? n.redRays_tr : n.blueRays_tr, true);
        Crown(hasRedWon ? n.redResult_tr : n.blueResult_tr);
        Darken(hasRedWon ? n.blueResult_tr : n.redResult_tr);
        for (size_t i = 0; i < 3; ++i) {
            Hop(view->mCards[i + (hasRedWon ? 3 : 0)], static_cast<float>(i));
            view->mCards[i + (hasRedWon ? 0 : 3)]->Get<Image>()->SetColor(kDark);
        }
        ShowNode(view->mLost[hasRedWon ? eRBBlue : eRBRed], true);
        // Set either way, unlike the shade of the losing side above, because luck doesn't depend
        // on who won.
        ShowNode(view->mLost[eRBLuck], !hasLuck);
        const auto& winner = hasRedWon ? mData.mSettle->redcard() : mData.mSettle->bluecard();
        std::string words = Localization::Format(hasRedWon ? "RB_RED_WINS" : "RB_BLACK_WINS", Describe(winner));
        if (hasLuck) {
            // Indexed by the better hand's kind: a pair pays 2, kind 5 pays 11. The 0 in front
            // isn't reached, since HasLuck asks for at least a pair.
            constexpr int kTimes[] = {0, 2, 3, 4, 6, 11};  // as the field tells
            const int best = std::max(mData.mSettle->redcard().cardtype(), mData.mSettle->bluecard().cardtype());
            // The sentence about the winner goes into this one as its first argument, so the
            // banner tells both.
            words = Localization::Format("RB_LUCK_WINS", words, kTimes[std::clamp(best, kHigh, kSet)]);
            Blink(n.resultHighTip_tr);
        }
        view->ShowWinner(words);
        PlaySound(hasRedWon ? eSound::eRedWon : eSound::eBlackWon);
    }
    void EndAni() override {
        if (!mData.mView) return;
        auto& n = mData.mView->mNodes;
        for (auto& frame : {n.redHighTip_tr, n.blackHighTip_tr, n.resultHighTip_tr}) {
            KillTweens(frame.Get());
            frame->Get<OpacityGroup>()->SetAlpha(0);
        }
        for (auto& rays : {n.blueRays_tr, n.redRays_tr}) ShowNode(rays, false);
        for (auto& shade : mData.mView->mLost) ShowNode(shade, false);
    }

private:
    static constexpr Color kDark{.42f, .42f, .42f, 1};
    // An even number, so that the fading to and fro ends where it began. Six times .5 s make the
    // step 3 s long.
    static constexpr int kBlinks = 6;
    static constexpr float kBlink = .5f;
    static void Blink(const Ref<Node>& frame) {
        FadeTo(frame->Get<OpacityGroup>(), 1, kBlink).SetLoops(kBlinks, eLoop::eYoyo);
    }
    static void Hop(const Ref<Node>& card, float turn) {
        constexpr float kUp = .18f;
        // Up for .18 s and down for .18 s, each card starting .18 s after the one before it: one
        // rises while its neighbour sinks.
        ScaleTo(card.Get(), Vec3(1.16f), kUp).SetDelay(turn * kUp).SetLoops(2, eLoop::eYoyo);
    }
    /// The ribbon with the hand's worth.
    static void Crown(const Ref<Node>& result) {
        constexpr Color kInk = Color::Hex(0x43260f);
        if (auto* ribbon = result->GetInChildren<Image>()) ribbon->SetSprite("ui_atlas/common/ribbon_gold");
        if (auto* words = result->GetInChildren<Text>()) words->SetColor(kInk);
    }
    static void Darken(const Ref<Node>& result) {
        if (auto* ribbon = result->GetInChildren<Image>()) ribbon->SetColor(kDark);
        if (auto* words = result->GetInChildren<Text>()) words->SetAlpha(.5f);
    }
    RedBlackFightData& mData;
};

/// What was lost goes to the winning side, and all of it to those who bet there.
class WinGolds : public RBStep {
public:
    explicit WinGolds(RedBlackFightData& data) : mData(data) {}
    float GetAniTime() const override { return 3 * kPhase; }
    void BeginAni() override {
        auto* chips = RBChips::Of(mData);
        if (!chips) return;
        const auto& view = *mData.mView;
        const int winner = mData.mSettle->winstate() ? eRBRed : eRBBlue;
        const Vec3 emblem =
            (winner == eRBRed ? view.mNodes.JokerRed_img : view.mNodes.JokerBlue_img)->GetNode()->GetPosition();
        std::vector<Vec3> seats;
        // Places are taken now, at the start, and the vector is copied into the callback, which
        // fires after BeginAni has returned.
        for (size_t seat : GetWinners(mData)) seats.push_back(view.mHeades[seat]->GetPosition());
        auto step = [this](auto f) {
            return [this, f] {
                PlaySound(eSound::eGoldCollected);
                // The chips are looked up anew in each phase, as the view may have gone since the
                // start.
                if (auto* c = RBChips::Of(mData)) f(*c);
            };
        };
        Sequence s;
        s.CallAt(0, step([=](RBChips& c) { c.LostToEmblem(winner, emblem); }));
        s.CallAt(kPhase, step([=](RBChips& c) { c.LostToWinner(winner); }));
        s.CallAt(2 * kPhase, step([=](RBChips& c) { c.ToSeats(seats); }));
        // The phases start at 0, .8 and 1.6 s; at 2.4 s the step clears the chips by itself.
        s.CallAt(3 * kPhase, [this] { EndAni(); });
        s.SetOwner(chips->GetNode());
        mTween = s;
    }
    void EndAni() override {
        if (!mTween.Get()) return;  // they lie where they were bet
        // Emptying mTween marks the step as finished, so a second EndAni returns above and doesn't
        // clear the chips again.
        mTween = Tween();
        if (auto* chips = RBChips::Of(mData)) chips->Clear();
    }

private:
    static constexpr float kPhase = .8f;
    RedBlackFightData& mData;
    OwnTween mTween;
};

class ShowWin : public RBStep {
public:
    explicit ShowWin(RedBlackFightData& data) : mData(data) {}
    float GetAniTime() const override { return 0; }
    void BeginAni() override {
        if (mData.mView)  // what each has won floats over the fields
            for (auto& shade : mData.mView->mLost) ShowNode(shade, false);
        // The seats answer this by refreshing their gold quietly and letting the won or lost
        // amount rise.
        Tell(eMsg::eRBShowWinGolds);
    }

private:
    RedBlackFightData& mData;
};

}  // namespace

// Either hand will do, even the losing one. Any kind above a pair is enough; a pair must be nines
// or higher, so eights fail, while aces pass as 14.
bool HasLuck(const RedBlackFightData& data) {
    const auto &blue = data.mSettle->bluecard(), &red = data.mSettle->redcard();
    const int best = std::max(blue.cardtype(), red.cardtype());
    return best > kPair || (best == kPair && std::max(GetPair(blue), GetPair(red)) > 8);
}

// Entry i of goldchange belongs to seat i, and a seat beyond its end counts as not having won.
// Seats that IsRepeated reports are left out, so they draw no chips.
std::vector<size_t> GetWinners(const RedBlackFightData& data) {
    std::vector<size_t> seats;
    for (size_t seat = RedBlackFightData::kSeats; seat-- > 0;) {
        const int i = static_cast<int>(seat);
        const bool hasWon = i < data.mSettle->goldchange_size() && data.mSettle->goldchange(i) > 0;
        if (hasWon && !data.IsRepeated(seat)) seats.push_back(seat);
    }
    // The chips need somewhere to go, so with no winner among the seats they fly to the crowd.
    // Callers can rely on a list that isn't empty.
    if (seats.empty()) seats.push_back(RedBlackFightData::kOthers);
    return seats;
}

std::unique_ptr<RBStep> MakeOpenHands(RedBlackFightData& data) {
    return std::make_unique<OpenHands>(data);
}

std::unique_ptr<RBStep> MakeFrameLight(RedBlackFightData& data) {
    return std::make_unique<FrameLight>(data);
}

std::unique_ptr<RBStep> MakeWinGolds(RedBlackFightData& data) {
    return std::make_unique<WinGolds>(data);
}

std::unique_ptr<RBStep> MakeShowWin(RedBlackFightData& data) {
    return std::make_unique<ShowWin>(data);
}

}  // namespace cr
