#pragma once

#include <array>
#include <utility>
#include <vector>

#include "battle/sim/actors/actor.h"

namespace game::battle {

// One side, sorted into the cells of a grid once a tick, for those who look around in a crowd. Whoever
// appears in this tick is found in the next one.
class Places {
 public:
  struct Place {
    ActorRef actor;
    Vec3 position;     // as the tick began
    int32_t halo = 0;  // the last one that has refreshed its buffs in this tick
  };

  Places(const ActorList& side, bool heroes) : side_(side), heroes_(heroes) { places_.reserve(128); }

  // Visits all within `reach` of a point until `visit` returns true.
  template <class Visit>
  bool AnyAround(int32_t tick, Vec3 point, float reach, Visit visit) {
    if (std::exchange(tick_, tick) != tick) Sort();
    const Cells cells = CellsAround(point, reach);
    for (size_t row = cells.row; row < cells.end_row; row += kColumns) {
      const size_t end = starts_[row + cells.end_column];
      for (size_t i = starts_[row + cells.column]; i < end; ++i) {
        if (IsAround(places_[i], point, reach) && visit(places_[i])) return true;
      }
    }
    return false;
  }

  // Whether somebody within `reach` lacks hit points. `wounds` is BattleWorld::wounds.
  bool AnyHurtAround(int32_t tick, Vec3 point, float reach, int32_t wounds);

 private:
  static constexpr size_t kColumns = 20, kCells = 12 * kColumns;
  static constexpr float kStep = 24;  // the farthest that anybody goes in a tick, save by magic

  // Rows are named by their first cell.
  struct Cells {
    size_t column, end_column, row, end_row;
  };
  static Cells CellsAround(Vec3 point, float reach);
  static size_t CellOf(Vec3 point);
  void Sort();
  bool IsAround(const Place& place, Vec3 point, float reach) const {
    const float far = reach + kStep;
    if ((place.position - point).SquaredLength() > far * far) return false;
    const ActorAIBase* actor = place.actor.Get();
    return actor && actor->isCampHero == heroes_ &&
           (actor->position - point).SquaredLength() <= reach * reach;
  }

  const ActorList& side_;
  const bool heroes_;
  int32_t tick_ = -1;
  std::vector<Place> places_;
  std::array<uint32_t, kCells + 1> starts_{};
  std::array<int32_t, kCells> unhurt_at_{};  // the count of wounds at which nobody in the cell was hurt
};

}  // namespace game::battle
