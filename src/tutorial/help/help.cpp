/*
 * Registers both views with UIManager, which must happen before either is opened by name.
 */
#include "tutorial/help/help.h"

#include "core/ui_manager.h"
#include "tutorial/help/feedback.h"
#include "tutorial/help/help_view.h"

namespace cr {

void RegistHelp() {
    UIManager::RegistView<help_view>();
    UIManager::RegistView<feedback_view>();
}

}  // namespace cr
