#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/math.h"

namespace game::battle {

// Orders upright things for drawing: far ones first where they overlap, and otherwise by texture, which saves
// draw calls.
class BatchOrder {
 public:
  struct Item {
    int32_t index = 0;  // the caller's
    float depth = 0;
    const void* texture = nullptr;
    Rect box;
    size_t batch = 0;
  };

  BatchOrder();
  void Clear() { items_.clear(); }
  void Add(const Item& item) { items_.push_back(item); }
  std::span<const Item> Sort();

 private:
  std::vector<Item> items_;
  std::vector<const void*> batches_;  // their textures
};

}  // namespace game::battle
