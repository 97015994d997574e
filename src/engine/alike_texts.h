#pragma once
#include <map>

#include "engine/node.h"

namespace cr {

/// On a list: of the texts below that shrink to their rectangles, those of one type size do so together, as far as the
/// longest needs it.
class AlikeTexts : public Component {
public:
    AlikeTexts() = default;
    AlikeTexts(const AlikeTexts& o) : Component(o) {}

    /// How much smaller such a text is drawn. own: what it needs for itself.
    float GetShrink(float typeSize, float own);
    void Changed();  ///< one of the texts, or its room

private:
    void Redraw();
    std::map<float, float> mLeast;  ///< by type size
    bool mIsKnown = false;
};

}  // namespace cr
