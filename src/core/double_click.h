#pragma once
#include "engine/input.h"

namespace cr {

constexpr double kDoubleClick = .5;  ///< seconds: two quicker clicks are one double click

// The second click of two counts only for what the first one hit, whatever that has brought under the pointer.

/// Hears each click before it acts. True: it was not meant for this.
bool IsStrayClick(const PointerEvent& e);
/// It has acted.
void EndClick();
/// The same for a press that may become a click.
bool IsSecondOfTwo(const PointerEvent& e);
/// A page opens or closes, or other buttons come to lie there. If a click does it, the half second begins when they
/// have unfolded, and lasts as long as one taps on there without a pause.
void NotePage();
/// The same for one that the player can use: until it has unfolded, no press can be meant for it.
void NoteUnfolding();
/// Something comes by itself: with an answer, or with the next turn. Who taps on at that moment doesn't mean it, not
/// even where the same button comes again.
void NoteArrival();
/// What stands where something else stood comes up slowly: until it is there, no press can be meant for it.
void ComeUp(Node* part, float seconds = .6f);

}  // namespace cr
