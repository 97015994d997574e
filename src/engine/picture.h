#pragma once
#include <string>
#include <string_view>

#include "engine/renderer.h"

namespace cr {

/// False, with a log line, when the file cannot be written.
bool SavePng(const Picture& picture, const std::string& file);
/// Empty, with a log line, when the file is missing or damaged.
Picture LoadPng(const std::string& file);
/// PNG, JPEG or WebP bytes from anyone, on any thread. Empty, with a log line, when damaged, animated, larger than
/// mostPixels on a side, or made to keep the decoder busy. What is larger than keptPixels on a side is made smaller.
Picture DecodePicture(std::string_view bytes, int mostPixels, int keptPixels);

}  // namespace cr
