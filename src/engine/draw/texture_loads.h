#pragma once

#include <cstdint>

namespace game {

// What the pixels of all loaded textures take, on the graphics card or on their way there.
int64_t TextureBytes();

// From now on, large images that the calling thread loads, such as all that a layout names, are decoded
// side by side on other threads; their first drawing waits for them.
void DecodePicturesInBackground();

}  // namespace game
