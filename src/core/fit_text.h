#pragma once
#include <string>
#include <string_view>

#include "engine/math.h"

namespace cr {

class Text;

/// A text of any length in its box: wrapped, and where that isn't enough, in smaller type. What still doesn't fit is cut.
void SetFitting(Text* t, std::string_view words, float size);

/// For rows that grow with their text: wrapped to the width, it gets no higher. Without markup, whose tags would break.
void CutToFit(Text* t, Vec2 most);

/// For names and chat where they arrive, since other players may send anything: the first so many letters, as a reader
/// counts them, in one line.
std::string OneLine(std::string_view words, size_t mostLetters);

}  // namespace cr
