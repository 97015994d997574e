#pragma once
#include "boot/plugins.h"

namespace cr {

/// What a phone's store does, with play money: it shows prices, asks the buyer in a sheet of its own, and names each
/// purchase until that is consumed. The stand-in servers keep the purchases; without them it is out of reach.
PluginPtr MakeDesktopBilling();

}  // namespace cr
