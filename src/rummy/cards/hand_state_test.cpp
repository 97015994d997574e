/*
 * Checks the player's side of a hand that shows moves at once and lets the server's answers
 * correct them later. Three fixture tests walk through single picks, discards and saved orders on
 * a dealt hand of 13. A randomised test then plays the same state against a small model of the
 * server: requests and answers wait in two queues, and random steps deliver, lose or contradict
 * them. Once both queues are drained, the hand shown must equal the one the model keeps.
 */
#include "rummy/cards/hand_state.h"

#include <gtest/gtest.h>
#include <deque>

#include "cards/cards_in_text.h"
#include "cards/pack.h"

namespace cr {
namespace {

constexpr CardValue kNew = 77, kOther = 76;

struct Thirteen : testing::Test {
    Thirteen() {
        state.Deal(Row("Ah 2h 3h 4h 5h 6h 7h 8h 9h 10h Ac 2c 3c"), random);
        state.Turn(true);
        state.mRemainCard = 20;
    }
    bool Holds(CardValue card) const { return state.GetCardIdxFromClientCards(card) >= 0; }
    size_t Count() const { return state.GetCards().size(); }

    std::mt19937_64 random{1};
    HandState state{13};
};

TEST_F(Thirteen, APickShowsAtOnceAndTheAnswerCorrectsIt) {
    // A pick of type mPile lowers the count of remaining cards from 20 to 19 and a refusal
    // restores 20, while a card from the discard pile leaves it at 20.
    for (int type : {pickCardType::mPile, pickCardType::mDiscardPile}) {
        state.Turn(true);
        state.mRemainCard = 20;
        EXPECT_TRUE(state.SetCachePickCard(type, kNew));
        EXPECT_FALSE(state.SetCachePickCard(type, kNew));
        EXPECT_TRUE(Holds(kNew));
        EXPECT_EQ(state.mRemainCard, type ? 20 : 19);

        auto result = state.PickRefused();
        EXPECT_TRUE(result.takenBack == kNew && result.takenBackTo == type && !result.isShown);
        EXPECT_EQ(state.mRemainCard, 20);
        EXPECT_EQ(state.GetPickCardCound(), 0);
        EXPECT_EQ(Count(), 13);

        EXPECT_TRUE(state.SetCachePickCard(type, kNew));  // once more
        // The server gave another card than the one shown, so the guess goes back to where it came
        // from and the result asks for the new card to be shown.
        result = state.PickAnswered(kOther);
        EXPECT_TRUE(result.takenBack == kNew && result.takenBackTo == type && result.isShown);
        EXPECT_EQ(state.GetCachePickCard(), kOther);
        EXPECT_TRUE(Holds(kOther) && !Holds(kNew));
        EXPECT_TRUE(state.DiscardCard(kOther));
        EXPECT_FALSE(state.DiscardAnswered(kOther));
        state.Deal(state.OriCards(), random);
    }
    state.Turn(true);
    state.SetCachePickCard(pickCardType::mPile, kNew);
    const auto result = state.PickAnswered(kNew);
    EXPECT_TRUE(result.takenBack == -1 && !result.isShown);
    EXPECT_FALSE(state.PickAnswered(kNew).isShown) << "said twice";
    EXPECT_EQ(state.GetPickCardCound(), 1);
    EXPECT_EQ(Count(), 14);
}

TEST_F(Thirteen, ARefusedDiscardComesBackAndAForcedOneGoes) {
    EXPECT_FALSE(state.DiscardCard(state.GetCards()[0].mValue));  // before the pick
    state.PickAnswered(kNew);
    state.DiscardCard(17);
    EXPECT_FALSE(Holds(17));
    // While the discard waits for its answer, the original list still counts the card, 14 in all,
    // although the hand no longer shows it.
    EXPECT_EQ(state.OriCards().size(), 14);
    EXPECT_TRUE(state.DiscardRefused());
    EXPECT_TRUE(Holds(17));
    state.DiscardCard(17);
    // The forced card overrules the discard on its way: 17 returns, 18 leaves, and 14 - 1 = 13
    // cards remain.
    state.ForceDiscard(18);
    EXPECT_TRUE(Holds(17) && !Holds(18));
    EXPECT_EQ(Count(), 13);
    EXPECT_EQ(state.GetDiscardCard(), 18);
}

TEST_F(Thirteen, AnOrderSavedBeforeThePickKeepsThePickedCard) {
    CardList saved = state.GetCards();
    std::ranges::reverse(saved);
    state.PickAnswered(kNew);
    // The saved order knows 13 cards and the hand has 14. It is accepted, and the picked card goes
    // to the end.
    EXPECT_TRUE(state.SetCards(saved));
    saved.emplace_back(kNew);
    EXPECT_EQ(state.GetCards(), saved);

    LogLines log;
    EXPECT_FALSE(state.SetCards(CardSpan(saved).first(12)));
    EXPECT_FALSE(state.ChangeCard(0, 14));
    EXPECT_NE(log.All().find("cards number = 12"), std::string::npos);
    EXPECT_NE(log.All().find("ChangeCard ori:0 to :14"), std::string::npos);
    EXPECT_TRUE(state.ChangeCard(0, 13));
    EXPECT_EQ(state.GetCards().back(), saved.front());
}

/// A table with one rival behind a slow line. Both ways keep their order; what is on its way may get lost with the
/// link.
class ModelServer {
public:
    ModelServer(int size, uint64_t seed) : mRandom(seed), mSize(size), state(size) {
        mStock = ShuffledPacks(mRandom);
        mHand.assign(mStock.end() - size, mStock.end());
        mStock.resize(mStock.size() - size);
        mPile.push_back(TakeFromStock());
        // The message holds its own copy of the hand, because Reconnect() runs it again after
        // mHand has changed.
        Tell([this, hand = mHand] { state.Deal(hand, mRandom); });
        NextTurn(true);
    }

    int Below(int n) { return std::uniform_int_distribution(0, n - 1)(mRandom); }

    // Of 100 values, 70 deliver a message, 2 let the time run out, 1 breaks the link, 7 rearrange,
    // 10 pick and 10 discard, so several messages can be under way at once.
    void Step() {
        const int what = Below(100);
        if (what < 35) return Deliver(mUp);
        if (what < 70) return Deliver(mDown);
        if (what < 72) return TimeOut();
        if (what < 73) return Reconnect();
        if (what < 80) return Arrange();
        if (what < 90) return Pick();
        Discard();
    }
    void Settle() {
        // Delivering a request can add to mDown, but no message in mDown adds to mUp, so the loop
        // ends.
        while (!mUp.empty() || !mDown.empty()) {
            Deliver(mUp);
            Deliver(mDown);
        }
    }
    const std::vector<CardValue>& GetHand() const { return mHand; }
    int refusedPicks = 0, refusedDiscards = 0, wrongPicks = 0, discards = 0;

private:
    using Messages = std::deque<std::function<void()>>;

    static void Deliver(Messages& messages) {
        if (messages.empty()) return;
        const auto message = std::move(messages.front());
        messages.pop_front();
        message();
    }
    // What changes the table goes through here and is recorded. Refusals are pushed to mDown
    // directly, so a replay does not repeat them.
    void Tell(std::function<void()> message) {
        mRecord.push_back(message);
        mDown.push_back(std::move(message));
    }

    // the player
    void Pick() {
        const int type = Below(2);
        // The state shows the card the player was told of, while the request carries the type
        // alone, so the answer may name another card.
        if (state.SetCachePickCard(type, type ? mUpCard : mPileCard)) mUp.push_back([this, type] { OnPick(type); });
    }
    void Discard() {
        if (!state.isCanDiscardCard()) return;
        const CardValue card = state.GetCards()[Below(static_cast<int>(state.GetCards().size()))].mValue;
        if (state.DiscardCard(card)) mUp.push_back([this, card] { OnDiscard(card); });
    }
    void Arrange() {
        if (state.GetCards().empty()) return;
        const int count = static_cast<int>(state.GetCards().size());
        state.ChangeCard(Below(count), Below(count));
        std::vector<CardGroup> groups(1 + Below(4));
        for (const GinVodiData& card : state.GetCards())
            groups[Below(static_cast<int>(groups.size()))].push_back(card.mValue);
        state.SetServerGroups(groups);
        mUp.push_back([this, cards = state.GetCards()] { mSaved = cards; });
    }

    // the server
    void NextTurn(bool isMine) {
        mIsMine = isMine;
        mHasPicked = false;
        if (mStock.size() < 5) std::swap(mStock, mPile);
        if (mPile.empty()) mPile.push_back(TakeFromStock());
        // Four times in five the player hears of the card that TakeFromStock() will give.
        // Otherwise the one at the front is named, and a pick has to be corrected.
        const CardValue next = Below(5) ? mStock.back() : mStock.front();  // sometimes another one comes
        Tell([this, isMine, next, up = mPile.back()] {
            mPileCard = next;
            mUpCard = up;
            state.Turn(isMine);
        });
        if (isMine) return;
        // This is the rival's whole turn: one card goes from the stock to the pile, and the
        // player's turn follows. The recursion is one level deep, and mIsMine is true again when
        // it returns.
        mPile.push_back(TakeFromStock());
        NextTurn(true);
    }
    CardValue TakeFromStock() {
        const CardValue card = mStock.back();
        mStock.pop_back();
        return card;
    }
    void Give(int type) {
        if (type) {
            mHand.push_back(mPile.back());
            mPile.pop_back();
        } else {
            mHand.push_back(TakeFromStock());
        }
        mHasPicked = true;
        Tell([this, card = mHand.back()] { wrongPicks += state.PickAnswered(card).takenBack >= 0; });
    }
    void OnPick(int type) {
        if (mIsMine && !mHasPicked && Below(5)) return Give(type);
        ++refusedPicks;
        mDown.push_back([this] { state.PickRefused(); });
    }
    void OnDiscard(CardValue card) {
        // A discard can name a card that the server never gave, because the pick before it was
        // refused or corrected; the count over mHand catches that.
        if (mHasPicked && std::ranges::count(mHand, card) && Below(5)) {
            ++discards;
            std::erase(mHand, card);
            mPile.push_back(card);
            Tell([this, card] { state.DiscardAnswered(card); });
            return NextTurn(false);
        }
        ++refusedDiscards;
        mDown.push_back([this] { state.DiscardRefused(); });
    }
    // Between steps it is the player's turn, so no check is needed. A card is drawn first if none
    // was, which keeps the hand at its size after the throw. A pick still under way counts for the
    // new turn.
    void TimeOut() {
        if (!mHasPicked) Give(0);
        const CardValue card = mHand[Below(static_cast<int>(mHand.size()))];
        std::erase(mHand, card);
        mPile.push_back(card);
        Tell([this, card] { state.ForceDiscard(card); });
        NextTurn(false);
    }
    void Reconnect() {
        // Whatever was under way is lost, but the record also holds the answers that never
        // arrived, so the replay from the deal brings the player up to the server's table. The
        // saved order comes last because it arranges the cards that the replay brings back.
        mUp.clear();
        mDown.clear();
        for (auto& message : mRecord) message();
        if (!mSaved.empty()) state.SetCards(mSaved);
    }

    std::mt19937_64 mRandom;
    const int mSize;
    std::vector<CardValue> mStock, mPile, mHand;
    CardList mSaved;
    bool mIsMine = false, mHasPicked = false;
    Messages mUp, mDown;
    std::vector<std::function<void()>> mRecord;
    CardValue mPileCard = -1, mUpCard = -1;  // as the player was told

public:
    HandState state;
};

TEST(HandState, WhateverTheServerAnswersEveryCardIsThereOnce) {
    int refusedPicks = 0, refusedDiscards = 0, wrongPicks = 0, discards = 0;
    for (int round = 0; round < 400; ++round) {
        const int size = round % 2 ? 13 : 10;
        ModelServer server(size, round);
        for (int step = 0; step < 400; ++step) {
            server.Step();
            // At steps 49, 99 and so on up to 399 everything is delivered, so the last check in
            // the loop can compare with the server's own hand.
            if (step % 50 == 49) server.Settle();

            std::vector<CardValue> seen;
            for (const GinVodiData& card : server.state.GetCards()) seen.push_back(card.mValue);
            std::ranges::sort(seen);
            ASSERT_EQ(std::ranges::adjacent_find(seen), seen.end()) << round << ", " << step;
            std::vector<CardValue> sent;
            for (const CardGroup& group : server.state.GetServerGroups())
                sent.insert(sent.end(), group.begin(), group.end());
            std::ranges::sort(sent);
            ASSERT_EQ(sent, seen);
            // Only the discard on its way may be missing.
            const auto isMissing = [&](CardValue card) { return !std::ranges::binary_search(seen, card); };
            ASSERT_LE(std::ranges::count_if(server.state.OriCards(), isMissing), 1) << round << ", " << step;
            if (step % 50 != 49) continue;
            std::vector<CardValue> held = server.GetHand();
            std::ranges::sort(held);
            ASSERT_EQ(seen, held) << round << ", " << step;
        }
        refusedPicks += server.refusedPicks;
        refusedDiscards += server.refusedDiscards;
        wrongPicks += server.wrongPicks;
        discards += server.discards;
    }
    // Each of the four outcomes must have come up more than 300 times over all rounds, or the
    // checks above would prove little about it.
    EXPECT_GT(std::min({refusedPicks, refusedDiscards, wrongPicks, discards}), 300);
}

}  // namespace
}  // namespace cr
