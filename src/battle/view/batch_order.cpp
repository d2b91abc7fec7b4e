/*
 * Sorts by depth, assigns each item a batch, then sorts by batch, so that things that overlap keep
 * their order from far to near.
 */
#include "battle/view/batch_order.h"

#include <tuple>

namespace game::battle {

BatchOrder::BatchOrder() {
  items_.reserve(512);
  batches_.reserve(128);
}

std::span<const BatchOrder::Item> BatchOrder::Sort() {
  const auto by_batch_and_depth = [](const Item& a, const Item& b) {
    return std::tie(a.batch, b.depth, a.index) < std::tie(b.batch, a.depth, b.index);
  };
  std::sort(items_.begin(), items_.end(), by_batch_and_depth);
  batches_.clear();
  for (Item& item : items_) {
    // It joins the first batch of its texture that is not drawn before anything it covers.
    size_t batch = 0;
    for (const Item* behind = items_.data(); behind != &item; ++behind) {
      if (behind->batch > batch && behind->box.Overlaps(item.box)) batch = behind->batch;
    }
    while (batch < batches_.size() && batches_[batch] != item.texture) ++batch;
    // Far to near, textures A, B, A without overlap need two batches; if the last covers B, its
    // search starts at 1 and it opens a third.
    if (batch == batches_.size()) batches_.push_back(item.texture);
    item.batch = batch;
  }
  std::sort(items_.begin(), items_.end(), by_batch_and_depth);
  return items_;
}

}  // namespace game::battle
