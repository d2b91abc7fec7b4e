#include "battle/sim/places.h"

#include <algorithm>

namespace game::battle {
namespace {

constexpr float kCellSize = 96, kBeyond = 2;  // so many cells lie left of the board and below it

// Beyond the grid, the cells at its edge go on.
size_t Along(float way, size_t cells) {
  return static_cast<size_t>(std::clamp(way / kCellSize + kBeyond, 0.0f, static_cast<float>(cells - 1)));
}

}  // namespace

size_t Places::CellOf(Vec3 point) {
  return Along(point.z, kCells / kColumns) * kColumns + Along(point.x, kColumns);
}

Places::Cells Places::CellsAround(Vec3 point, float reach) {
  const Vec3 far = {reach + kStep, 0, reach + kStep};
  const size_t first = CellOf(point - far), last = CellOf(point + far);
  return {first % kColumns, last % kColumns + 1, first - first % kColumns, last - last % kColumns + kColumns};
}

void Places::Sort() {
  starts_ = {};
  unhurt_at_.fill(-1);
  for (const ActorAIBase* actor : side_) ++starts_[CellOf(actor->position)];
  for (size_t i = 1; i <= kCells; ++i) starts_[i] += starts_[i - 1];
  places_.resize(side_.size());
  // Each cell is filled from its end, which leaves its start.
  for (size_t i = side_.size(); i-- > 0;)
    places_[--starts_[CellOf(side_[i]->position)]] = {side_[i], side_[i]->position};
}

// Every healer of a crowd asks in every tick, and most of the crowd is unhurt.
bool Places::AnyHurtAround(int32_t tick, Vec3 point, float reach, int32_t wounds) {
  if (std::exchange(tick_, tick) != tick) Sort();
  const Cells cells = CellsAround(point, reach);
  for (size_t row = cells.row; row < cells.end_row; row += kColumns) {
    for (size_t cell = row + cells.column; cell < row + cells.end_column; ++cell) {
      if (unhurt_at_[cell] == wounds) continue;
      bool unhurt = true;
      for (size_t i = starts_[cell]; i < starts_[cell + 1]; ++i) {
        const ActorAIBase* actor = places_[i].actor.Get();
        if (!actor || actor->actorInfo.curHp == actor->actorInfo.maxHp || !actor->IsAlive()) continue;
        if (IsAround(places_[i], point, reach)) return true;
        unhurt = false;
      }
      if (unhurt) unhurt_at_[cell] = wounds;
    }
  }
  return false;
}

}  // namespace game::battle
