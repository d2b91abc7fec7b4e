#pragma once

#include <cstdint>

namespace game {

// The product that the limited offers are to begin with, told once; 0 if none is wanted.
int32_t TakeWantedOffer();

}  // namespace game
