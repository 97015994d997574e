/*
 * Fills a LessonTable with callbacks that connect a lesson to the rummy hand and the running game.
 * They look up the hand and the game when called, not when the table is made, so a lesson may
 * outlast either.
 */
#include "rummy/table/lesson.h"

#include "contracts/common.pb.h"
#include "rummy/table/hand.h"
#include "rummy/table/rummy_game.h"

namespace cr {

LessonTable MakeRummyLesson(Action leave) {
    LessonTable table;
    // A card without a widget gives null; the check comes first so that GetSingleCard is asked
    // only for cards that are there.
    table.findCard = [](int value, bool) -> Node* {
        const GinVodiData card(value);
        return GinVodiMono::IsContainCard(card) ? GinVodiMono::GetSingleCard(card)->GetNode() : nullptr;
    };
    table.awaitMove = [](Node* card, int index) {
        if (CardOperatorManager::Exists()) Hand().SetGuideMoveEvent(card, index);
    };
    table.awaitGroup = [](const std::vector<Ref<Node>>& cards) {
        if (CardOperatorManager::Exists()) Hand().SetGuideGroupEvent(cards);
    };
    table.tell = [] {
        // The message carries no data: its id alone is the news.
        if (auto* game = RummyGame::Get()) game->SendNetMsg(eMsgId::CMD_C2S_TUTORIAL_STEP, gin::common::EmptyMessage());
    };
    table.leave = std::move(leave);
    // The money is a lesson's, not the player's.
    table.distracting = {"firstView_tr/OutBtns_tr/chatBtn_tr",     "firstView_tr/OutBtns_tr/emojiBtn_tr",
                         "firstView_tr/OutBtns_tr/rightTopBtn_tr", "firstView_tr/OutBtns_tr/Drop_tr",
                         "firstView_tr/HeadParent_tr/purse",       "firstView_tr/HeadParent_tr/gold",
                         "firstView_tr/HeadParent_tr/Coin_txt",    "firstView_tr/turn_tr"};
    return table;
}

}  // namespace cr
