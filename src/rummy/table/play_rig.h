#pragma once
#include <set>

#include "rummy/table/game_view.h"
#include "rummy/table/hand.h"
#include "rummy/table/rummy_game.h"
#include "table/card_widget.h"
#include "table/play_rig.h"

namespace cr {

/// A player at the rummy tables of the stand-in server.
class PlayRig : public TableRig {
protected:
    explicit PlayRig(void (*registGame)(), EngineConfig c = {}) : TableRig(registGame, "game_view", std::move(c)) {}

    static std::vector<int> Cards() {
        std::vector<int> cards;
        for (auto& card : RummyGame::Get()->mCards()) cards.push_back(card.mValue);
        return cards;
    }

    bool IsAtTable() const override { return RummyGame::Get(); }
    void Quit() override { RummyGame::Get()->QuitGame(); }
    Words GetWords() const override {
        return {{CMD_C2S_GAME_DISCARD, CMD_C2S_GAME_PICK, CMD_C2S_GAME_PICK},
                {CMD_S2C_GAME_PICK, CMD_S2C_GAME_DISCARD}};
    }
    /// Left in peace, the client comes to hold what the server says it holds.
    [[nodiscard]] bool Agrees() override {
        return AgreesOnce([&] {
            if (!RummyGame::Get()) return true;
            const Truth truth = GetTruth();
            const auto cards = truth.cards.find(Role());
            return !truth.isPlaying || cards == truth.cards.end() || RummyGame::Get()->isWatcher() ||
                   (Sorted(Cards()) == Sorted(cards->second) && ShowsPile(truth.pile));
        });
    }
    /// Its newest cards, and none that has gone.
    static bool ShowsPile(const std::vector<int>& pile) {
        if (!game_view::mIns) return true;
        std::vector<int> shown;
        for (Node* n : game_view::mIns->mNodes.ThrowCardParent_tr->GetChildren())
            shown.push_back(n->Get<GinVodiMono>()->value);
        return shown.empty() == pile.empty() && shown.size() <= pile.size() &&
               std::equal(shown.rbegin(), shown.rend(), pile.rbegin());
    }

    /// What blinks goes when the time is up, rather than another that the server would choose. hand: cards between
    /// turns; getAdvice: what the table would throw; arrange: lays the hand well, which is else in no order.
    void LetTurnsRunOut(size_t hand, const std::function<CardValue()>& getAdvice,
                        const std::function<void()>& arrange = {}) {
        auto& game = *RummyGame::Get();
        int checked = 0;
        for (int turn = 0; turn < 6; ++turn) {
            SCOPED_TRACE(turn);
            if (!Passes([&] { return game.isCanGetCard() || game.mDeclareShowData(); }) || game.mDeclareShowData())
                break;  // somebody was quicker
            game.SetCachePickCard(pickCardType::mPile, game.GetTurnData()->pilecard());
            ASSERT_TRUE(Until([&] { return game.OriCards().size() == hand + 1; }));
            ASSERT_TRUE(Until([&] { return CardOperatorManager::Instance()->CardsList().size() == hand + 1; }, .01));
            if (turn % 2 && arrange) {
                arrange();
            } else {
                CardList cards = game.mCards();
                std::ranges::shuffle(cards, mRandom);
                game.SetCards(cards);
            }
            Settle();
            if (game.OriCards().size() != hand + 1) continue;  // the turn was nearly over when it was seen
            const CardValue marked = GetCardToThrow(getAdvice(), game.mCards());
            ASSERT_TRUE(Passes([&] { return game.OriCards().size() == hand; }));
            EXPECT_EQ(game.GetDiscardCard(), marked);
            ++checked;
        }
        EXPECT_GE(checked, 2);
    }

    void PlayInTrouble(int rounds) {
        size_t pack = 0;
        int compared = 0;
        TableRig::PlayInTrouble(rounds, [&](const Truth& truth) {
            if (!truth.isPlaying) return;
            std::vector<int> cards = truth.stock;
            cards.insert(cards.end(), truth.pile.begin(), truth.pile.end());
            for (auto& [role, hand] : truth.cards) cards.insert(cards.end(), hand.begin(), hand.end());
            if (!pack) pack = cards.size();
            ASSERT_EQ(cards.size(), pack);
            ASSERT_EQ(std::set(cards.begin(), cards.end()).size(), pack);
            compared += RummyGame::Get() && !Cards().empty();
        });
        EXPECT_GT(compared, rounds);
    }
};

}  // namespace cr
