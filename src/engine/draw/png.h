#pragma once

#include <functional>
#include <string_view>
#include <utility>

#include "engine/draw/image.h"

namespace game {

// As Image::ReadPng, into memory that `room` gives for so many columns and rows, whatever it holds.
void ReadPng(std::string_view bytes, const std::function<Rgba*(int width, int height)>& room);
// From the file's header; 0 by 0 if it is none, or one of an image that is too large to read.
std::pair<int, int> PngSize(std::string_view bytes);

}  // namespace game
