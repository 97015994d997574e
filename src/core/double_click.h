#pragma once
#include "engine/input.h"

namespace cr {

/// Hears each click before it acts. True for the second of a double click whose first has opened or closed a page: it
/// was not meant for what lies under the pointer now.
bool IsStrayClick(const PointerEvent& e);
/// From a click whose next step comes to lie under the pointer on purpose: that one counts, however quick.
void ExpectSecondClick();

}  // namespace cr
