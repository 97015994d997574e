/*
 * Compares the selected cards at each tap with those a lesson awaits, and takes the lesson on when
 * they match.
 */
#include "table/tutorial.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "core/msg_mgr.h"
#include "table/table_web.h"

namespace cr {

void GuidedGroup::OnTap(Node* card, const Cards& selected) {
    if (mCards.empty()) return;
    Tell(eMsg::eRefreshTutorialArrowWhenGroupCards, card);
    // Both tests are needed: the size rules out a part of the group, the search a wrong card.
    // Order doesn't matter.
    const bool isDone = mCards.size() == selected.size() && std::ranges::all_of(selected, [&](auto& one) {
                            return one && std::ranges::count(mCards, one);
                        });
    if (!isDone) return;
    mCards.clear();  // first: the next step may await its own
    Tutorial::TriggerTutorial();
}

void TellLesson() {
    if (auto* web = TableWeb::Now()) web->SendNetMsg(eMsgId::CMD_C2S_TUTORIAL_STEP, gin::common::EmptyMessage());
}

}  // namespace cr
