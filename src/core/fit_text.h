#pragma once
#include "engine/text.h"

namespace cr {

/// A text of any length in its box: wrapped, and where that isn't enough, in smaller type.
inline void SetFitting(Text* t, std::string_view words, float size) {
    if (!t) return;
    const Vec2 box = t->GetNode()->GetSize();
    t->SetOverflow(eOverflow::eWrap);
    t->SetText(words);
    t->SetSize(size);
    while (size > 14 && t->GetPreferred(box.x).y > box.y) t->SetSize(size -= 2);
}

}  // namespace cr
