#include "profile/profile.h"

#include "core/ui_manager.h"
#include "profile/setting_view.h"

namespace cr {

void RegistProfile() {
    UIManager::RegistView<setting_view>();
}

}  // namespace cr
