#pragma once
#include "engine/input.h"

namespace cr {

constexpr double kDoubleClick = .5;  ///< seconds: two quicker clicks are one double click

/// Hears each click before it acts. True for the second of a double click whose first has opened or closed a page: it
/// was not meant for what lies under the pointer now.
bool IsStrayClick(const PointerEvent& e);
/// A press or click of a double click whose first has brought something else under the pointer.
bool IsSecondOfTwo(const PointerEvent& e);
/// From a click whose next step comes to lie under the pointer on purpose: that one counts, however quick.
void ExpectSecondClick();

}  // namespace cr
