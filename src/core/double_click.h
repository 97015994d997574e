#pragma once
#include "engine/input.h"

namespace cr {

constexpr double kDoubleClick = .5;  ///< seconds: two quicker clicks are one double click

// The second click of two counts only for what the first one hit, whatever that has brought under the pointer.

/// Hears each click before it acts. True: it was not meant for this.
bool IsStrayClick(const PointerEvent& e);
/// The same for a press that may become a click.
bool IsSecondOfTwo(const PointerEvent& e);
/// A page opens. If a click does it, the half second begins when the page has unfolded: nobody aims at it sooner.
void NotePage();
/// From a click whose next step comes to lie under the pointer on purpose: that one counts, however quick.
void ExpectSecondClick();

}  // namespace cr
