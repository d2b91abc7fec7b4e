#include "battle/sim/places.h"

#include <algorithm>

namespace game::battle {
namespace {

constexpr float kWidth = 32;  // of a column

}  // namespace

size_t Places::ColumnOf(float x) {
  return static_cast<size_t>(std::clamp(x / kWidth + kColumns / 8, 0.0f, static_cast<float>(kColumns - 1)));
}

void Places::Sort(const ActorList& side) {
  starts_ = {};
  for (const ActorAIBase* actor : side) ++starts_[ColumnOf(actor->position.x) + 1];
  for (size_t i = 1; i <= kColumns; ++i) starts_[i] += starts_[i - 1];
  std::array<size_t, kColumns + 1> next = starts_;
  places_.resize(side.size());
  for (ActorAIBase* actor : side) places_[next[ColumnOf(actor->position.x)]++] = {actor, actor->position};
}

}  // namespace game::battle
