#pragma once

#include <functional>
#include <string_view>

#include "engine/draw/image.h"

namespace game {

// As Image::ReadPng, into memory that `room` gives for so many columns and rows, whatever it holds.
void ReadPng(std::string_view bytes, const std::function<Rgba*(int width, int height)>& room);

}  // namespace game
