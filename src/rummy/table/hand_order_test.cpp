/*
 * Sends the same order before, during and after its window and counts what gets through.
 */
#include "rummy/table/hand_order.h"

#include <gtest/gtest.h>

#include "engine/engine.h"

namespace cr {
namespace {

TEST(HandOrder, TheSavedOrderWaitsForTheHandAndEndsWithTheRound) {
    Engine engine;
    int applied = 0;
    auto* order = ReBuildCardSequence::Instance();
    // Adds up cards, not calls; each message carries one card, so 1 means applied exactly once,
    // and the last check shows that nothing came after the result view.
    order->SetUpdateSequenceAction([&](const CardList& cards) { applied += static_cast<int>(cards.size()); });
    auto say = [](eMsg id) { MsgMgr::Instance()->SendMsg(0, id, CardList{GinVodiData(17)}); };
    say(eMsg::eUpdateCardSequence);
    order->BeginRebuild();
    say(eMsg::eUpdateCardSequence);
    EXPECT_EQ(applied, 0);
    Tell(eMsg::ePlayCardStage);
    say(eMsg::eUpdateCardSequence);
    EXPECT_EQ(applied, 1);
    Tell(eMsg::eJiesuanViewOpen);
    say(eMsg::eUpdateCardSequence);
    EXPECT_EQ(applied, 1);
    SingleBase::ReleaseAll();
}

}  // namespace
}  // namespace cr
