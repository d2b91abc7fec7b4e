#pragma once

#include <cstdint>

namespace game {

// What the pixels of all loaded textures take, on the graphics card or on their way there.
int64_t TextureBytes();

}  // namespace game
