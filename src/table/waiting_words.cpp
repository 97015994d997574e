/*
 * Keeps a table's waiting text up to date by a component on the text's own node, and removes it
 * when the round is about to begin.
 */
#include "table/waiting_words.h"

#include "core/localization.h"
#include "engine/text.h"

namespace cr {

void WaitingWords::Count(Text* text, std::function<int()> here, int seats) {
    if (!text) return;
    auto* words = text->GetNode()->GetOrAdd<WaitingWords>();
    words->mHere = std::move(here);
    words->mSeats = seats;
    // Differs from any real count, so the call below writes the text at once.
    words->mShown = -1;
    words->OnUpdate();
}

void WaitingWords::BeginSoon(Text* text) {
    if (!text) return;
    // Otherwise its next update could write a count over the final words.
    if (auto* words = text->GetNode()->Get<WaitingWords>()) words->Destroy();
    text->SetText(Localization::GetStr("TIPS_PJ_017"));
}

std::string WaitingWords::Of(int here, int seats) {
    return here < 2 ? Localization::GetStr("TIPS_PJ_006") : Localization::Format("TABLE_HERE", here, seats);
}

void WaitingWords::OnUpdate() {
    const int here = mHere();
    if (std::exchange(mShown, here) != here) Get<Text>()->SetText(Of(here, mSeats));
}

}  // namespace cr
