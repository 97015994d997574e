/*
 * Keeps the least shrink per type size among the texts below its node, so that needs of 1, .8 and
 * .9 are all drawn at .8. The first question after a change gathers it; a text that later needs
 * less lowers it and has all redrawn.
 */
#include "engine/alike_texts.h"

#include "engine/text.h"

namespace cr {

float AlikeTexts::GetShrink(float typeSize, float own) {
    if (!mIsKnown) {
        mIsKnown = true;
        mLeast.clear();
        std::vector<Text*> texts;
        GetNode()->CollectInChildren(texts);
        for (const Text* t : texts) {
            float& least = mLeast.try_emplace(t->GetStyle().size, 1.f).first->second;
            least = std::min(least, t->GetOwnShrink());
        }
    }
    float& least = mLeast.try_emplace(typeSize, 1.f).first->second;
    if (own < least) {  // it has come since
        least = own;
        Redraw();
    }
    return least;
}

void AlikeTexts::Changed() {
    // Further changes do nothing until GetShrink has gathered again.
    if (std::exchange(mIsKnown, false)) Redraw();
}

void AlikeTexts::Redraw() {
    std::vector<Text*> texts;
    GetNode()->CollectInChildren(texts);
    for (Text* t : texts) t->SetDirty();
}

}  // namespace cr
