#pragma once

namespace game {

// Keeps the program's memory small and its graphics fast, although it loads many large images and may draw
// without a graphics card. A program that calls this first in main() also starts with large pages of memory.
void SetUpHeap();

// Gives back what is free but kept for later, which takes some milliseconds.
void TrimHeap();

}  // namespace game
