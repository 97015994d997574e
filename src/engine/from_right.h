#pragma once
#include "engine/node.h"

namespace cr {

/// Beside a text: its surroundings are written from the right, so that numbers and foreign names, too, begin there.
/// Beside a row, a column, a grid or a slider: left and right change places in it.
class FromRight : public Component {};

}  // namespace cr
