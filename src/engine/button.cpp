/*
 * A pointer click reaches onClick only while the button is active and interactive.
 */
#include "engine/widgets.h"

namespace cr {

void Button::Click() {
    if (IsActive() && IsInteractive()) onClick();
}

void Button::OnPointerClick(PointerEvent&) {
    Click();
}

}  // namespace cr
