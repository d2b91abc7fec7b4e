#include "tables/arena.h"

#include <algorithm>
#include <string>
#include <unordered_set>

namespace game {

// Blocks grow, since the system hands out a few large ones much faster than many small ones.
constexpr size_t kLargestBlock = 8 * 1024 * 1024;

void* Arena::Take(size_t size, size_t align) {
  const size_t skip = -reinterpret_cast<uintptr_t>(at_) % align;
  if (size + skip > left_) {
    const size_t block = std::max(size, next_block_);
    next_block_ = std::min(next_block_ * 2, kLargestBlock);
    blocks_.emplace_back(new std::byte[block]);
    // The old block may have more room for what comes next.
    if (block - size <= left_) return blocks_.back().get();
    at_ = blocks_.back().get();
    left_ = block;
    return Take(size, align);
  }
  std::byte* taken = at_ + skip;
  at_ = taken + size;
  left_ -= skip + size;
  return taken;
}

std::string_view Arena::Copy(std::string_view text) {
  const auto copy = Take<char>(text.size());
  std::copy(text.begin(), text.end(), copy.begin());
  return {copy.data(), copy.size()};
}

Arena& Lasting() {
  // Never destroyed: other statics may still look at rows when the program ends.
  static auto& arena = *new Arena;
  return arena;
}

std::string_view KeepText(std::string_view text) {
  static auto& texts = *new std::unordered_set<std::string>;
  return *texts.emplace(text).first;
}

}  // namespace game
