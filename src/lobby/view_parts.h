#pragma once
#include <string>
#include <string_view>

#include "core/number_show.h"
#include "core/pop_ui_animation.h"
#include "engine/text.h"

namespace gin::common {
class PlayerInfo;
}

namespace cr {

class Image;

// What the views of this room do all the time. A part that a template lacks is left out; the template check names it.

inline void ShowText(const Ref<Text>& t, std::string_view text) {
    if (t) t->SetText(text);
}
/// A number, a time or a name: stands where the player's own language begins its lines.
void ShowAside(const Ref<Text>& t, std::string_view text);
/// Before or behind a number with a sign, such as 100+: where one reads from the right, the sign would change its side.
const char* KeepSign();
inline void ShowNode(const Ref<Node>& n, bool on) {
    if (n) n->SetActive(on);
}
/// What wasn't shown comes up.
inline void ShowUp(const Ref<Node>& n, bool on) {
    if (on && n && !n->IsSelfActive()) ComeUp(n.Get());
    ShowNode(n, on);
}
/// 1.2M, 12,345
inline std::string Amount(int64_t number) {
    return NumberShow::GetShowNumber(number, true, false);
}
/// 01:02:05
std::string TranslateTimeStr(int64_t seconds);

/// A player's name, gold, head and level.
struct PlayerParts {
    Ref<Text> name, gold, level;
    Ref<Image> head;
    void Show(const gin::common::PlayerInfo& player) const;
};

}  // namespace cr
