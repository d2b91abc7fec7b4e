#pragma once

namespace game {

// Fits the heap to large images and to a software driver. A program that calls this first in main() also
// starts with large pages.
void SetUpHeap();

}  // namespace game
