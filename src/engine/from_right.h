#pragma once
#include "engine/node.h"

namespace cr {

/// Beside a text: its surroundings are written from the right, so that numbers and foreign names, too, begin there.
class FromRight : public Component {};

}  // namespace cr
