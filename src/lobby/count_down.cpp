/*
 * Turns moments of the server's clock into seconds left, and keeps a text counting down to one.
 * Set fills the component and draws at once; OnUpdate then redraws only when the second changes.
 */
#include "lobby/count_down.h"

#include <algorithm>

#include "core/localization.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"

namespace cr {

int64_t SecondsUntil(int64_t moment) {
    const int64_t now = GameLobby::Instance()->ServerTime();
    // Taking the larger first keeps a hugely negative moment from overflowing the subtraction.
    return std::max(moment, now) - now;
}

int64_t MomentIn(int64_t seconds) {
    return GameLobby::Instance()->ServerTime() + std::clamp<int64_t>(seconds, 0, INT32_MAX);
}

CountDown* CountDown::Set(Node* text, int64_t end, Action then, std::string words) {
    auto* clock = text->GetOrAdd<CountDown>();
    clock->mEnd = end;
    // Never a possible remainder, so the first draw happens even at 0, and a past end calls its
    // action before Set returns.
    clock->mShown = -1;
    clock->mThen = std::move(then);
    clock->mWords = std::move(words);
    clock->OnUpdate();  // a view shows no old time for a frame
    return clock;
}

CountDown* CountDown::SetLeft(Node* text, int64_t seconds, Action then, std::string words) {
    return Set(text, MomentIn(seconds), std::move(then), std::move(words));
}

int64_t CountDown::GetLeft() const {
    return SecondsUntil(mEnd);
}

void CountDown::OnUpdate() {
    const int64_t left = GetLeft();
    if (std::exchange(mShown, left) == left) return;
    ShowAside(GetNode()->Get<Text>(), Localization::FormatText(mWords, {TranslateTimeStr(left)}));
    // Emptied before the call, so an action that sets this clock anew keeps its new one.
    if (!left) std::exchange(mThen, {})();
}

}  // namespace cr
