#pragma once
#include <string>

#include "engine/renderer.h"

namespace cr {

/// False, with a log line, when the file cannot be written.
bool SavePng(const Picture& picture, const std::string& file);
/// Empty, with a log line, when the file is missing or damaged.
Picture LoadPng(const std::string& file);

}  // namespace cr
