/*
 * Keeps returned render targets in one list, oldest first, and hands one out again only where
 * width and height both match; BorrowTarget() makes a new one otherwise.
 */
#include "engine/draw/spare_targets.h"

#include <algorithm>
#include <vector>

namespace game {
namespace {

constexpr size_t kMostSpare = 6;  // enough for the screens that stand still, and a small one or two

std::vector<std::unique_ptr<RenderTarget>>& SpareTargets() {
  // Never destroyed, so the targets in it aren't freed among the static objects at exit.
  static auto& targets = *new std::vector<std::unique_ptr<RenderTarget>>;
  return targets;
}

}  // namespace

std::unique_ptr<RenderTarget> BorrowTarget(int width, int height) {
  auto& spare = SpareTargets();
  const auto found = std::ranges::find_if(
      spare, [&](const auto& target) { return target->Width() == width && target->Height() == height; });
  if (found == spare.end()) return std::make_unique<RenderTarget>(width, height);
  auto target = std::move(*found);
  spare.erase(found);
  return target;
}

void GiveBack(std::unique_ptr<RenderTarget> target) {
  if (!target) return;
  auto& spare = SpareTargets();
  // A full list drops the one that has waited longest.
  if (spare.size() >= kMostSpare) spare.erase(spare.begin());
  spare.push_back(std::move(target));
}

void DropSpareTargets() { SpareTargets().clear(); }

}  // namespace game
