#include "battle/sim/places.h"

#include <algorithm>
#include <utility>

namespace game::battle {
namespace {

constexpr float kCellSize = 96, kBeyond = 2;  // so many cells lie left of the board and below it

// Beyond the grid, the cells at its edge go on.
size_t Along(float way, size_t cells) {
  const float cell = std::clamp(way / kCellSize + kBeyond, 0.0f, static_cast<float>(cells - 1));
  return static_cast<size_t>(static_cast<int32_t>(cell));  // faster than in one step
}

}  // namespace

size_t Places::CellOf(Vec3 point) {
  return Along(point.z, kCells / kColumns) * kColumns + Along(point.x, kColumns);
}

void Places::Sort() {
  starts_ = {};
  unhurt_at_.fill(-1);
  found_by_ = {};
  for (const ActorAIBase* actor : side_) ++starts_[CellOf(actor->position)];
  for (size_t i = 1; i <= kCells; ++i) starts_[i] += starts_[i - 1];
  places_.resize(side_.size());
  // Each cell is filled from its end, which leaves its start.
  for (size_t i = side_.size(); i-- > 0;)
    places_[--starts_[CellOf(side_[i]->position)]] = {side_[i], side_[i]->position};
}

template <class Visit>
bool Places::AnyCellAround(int32_t tick, Vec3 point, float reach, Visit visit) {
  if (std::exchange(tick_, tick) != tick) Sort();
  const Vec3 far = {reach + kStep, 0, reach + kStep};
  const size_t first = CellOf(point - far), last = CellOf(point + far);
  const size_t width = last % kColumns - first % kColumns;
  for (size_t row = first; row <= last; row += kColumns) {
    for (size_t cell = row; cell <= row + width; ++cell) {
      if (visit(cell)) return true;
    }
  }
  return false;
}

bool Places::IsAround(const Place& place, Vec3 point, float reach) const {
  const float far = reach + kStep;
  if ((place.position - point).SquaredLength() > far * far) return false;
  const ActorAIBase* actor = place.actor.Get();
  return actor && actor->isCampHero == heroes_ && (actor->position - point).SquaredLength() <= reach * reach;
}

// Every healer of a crowd asks in every tick, and most of the crowd is unhurt.
bool Places::AnyHurtAround(int32_t tick, Vec3 point, float reach, int32_t wounds) {
  return AnyCellAround(tick, point, reach, [&](size_t cell) {
    if (unhurt_at_[cell] == wounds) return false;
    bool unhurt = true;
    for (const Place& place : PlacesIn(cell)) {
      const ActorAIBase* actor = place.actor.Get();
      if (!actor || actor->actorInfo.curHp == actor->actorInfo.maxHp || !actor->IsAlive()) continue;
      if (IsAround(place, point, reach)) return true;
      unhurt = false;
    }
    if (unhurt) unhurt_at_[cell] = wounds;
    return false;
  });
}

void Places::FindForHalo(int32_t tick, Vec3 point, float reach, int32_t halo, std::vector<ActorRef>& found) {
  AnyCellAround(tick, point, reach, [&](size_t cell) {
    if (found_by_[cell] == halo) return false;
    bool all = true;
    for (Place& place : PlacesIn(cell)) {
      if (place.halo == halo) continue;
      if (IsAround(place, point, reach)) {
        place.halo = halo;
        found.push_back(place.actor);
      } else {
        all = false;
      }
    }
    if (all) found_by_[cell] = halo;
    return false;
  });
}

}  // namespace game::battle
