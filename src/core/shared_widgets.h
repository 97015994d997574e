#pragma once

namespace cr {

/// Registers the template widgets of the engine and of this room. Once, before the first template is read.
void RegisterCoreWidgets();

}  // namespace cr
