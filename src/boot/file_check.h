#pragma once
#include <memory>
#include <string>

#include "engine/assets.h"

namespace cr {

/// Reads a file on a thread of its own and compares its SHA-256 (in hexadecimal; empty: any will do). Then it is safely
/// on the disk. With a target, it is a copy.
std::shared_ptr<Request> CheckFile(const std::string& file, const std::string& sha256, const std::string& copyTo = "");

}  // namespace cr
