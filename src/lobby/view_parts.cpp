/*
 * Fills the text and picture parts that lobby views share, and picks the invisible direction marks
 * that keep names and signed numbers in order whichever way the player's language runs.
 */
#include "lobby/view_parts.h"

#include "boot/avator.h"
#include "contracts/common.pb.h"
#include "core/small_widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/level_formula.h"

namespace cr {

static constexpr const char *kFromRight = "\u200F", *kFromLeft = "\u200E";

void ShowAside(const Ref<Text>& t, std::string_view text) {
    const bool isForeign = std::ranges::any_of(text, [](char c) { return c < 0; });  // perhaps written from the right
    // The player's own direction wins; otherwise only a text with foreign characters gets a mark,
    // and plain ASCII stays as it is.
    ShowText(t, (Mirrored::IsRightToLeft() ? kFromRight : isForeign ? kFromLeft : "") + std::string(text));
}

const char* KeepSign() {
    return Mirrored::IsRightToLeft() ? kFromLeft : "";
}

std::string TranslateTimeStr(int64_t seconds) {
    // 3725 seconds give 01:02:05. Hours don't wrap at a day: 100 hours show as 100:00:00.
    return fmt::format("{:02}:{:02}:{:02}", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

void PlayerParts::Show(const gin::common::PlayerInfo& player) const {
    const auto& own = player.headinfo();
    ShowText(name, GameLobby::ShowpPlayerName(own.name(), true));
    ShowText(gold, Amount(player.gold()));
    ShowText(level, std::to_string(LevelFormula::TranslateExp2Lv(player.exp())));
    AvatorSetUtil::Instance()->SetImage(head.Get(), own.icon(), own.avator(), false);
}

}  // namespace cr
