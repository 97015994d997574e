#pragma once
#include <string>
#include <string_view>

namespace cr {

class Text;

/// A text of any length in its box: wrapped, and where that isn't enough, in smaller type.
void SetFitting(Text* t, std::string_view words, float size);

/// For names and chat where they arrive, since other players may send anything: the first so many letters, as a reader
/// counts them, in one line.
std::string OneLine(std::string_view words, size_t mostLetters);

/// Likewise another player's name. One that shows nothing is replaced, so that there is something to read and to touch.
std::string PlayerName(std::string_view sent, size_t mostLetters);

}  // namespace cr
