/*
 * Shows the localized tip that something will open later.
 */
#include "lobby/opens_soon.h"

#include "core/localization.h"
#include "core/tips_message.h"

namespace cr {

void OpensSoon::Tell() {
    TipsMessage::Open(Localization::GetStr("OPENS_SOON"));
}

}  // namespace cr
