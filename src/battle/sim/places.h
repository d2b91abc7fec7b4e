#pragma once

#include <array>
#include <utility>
#include <vector>

#include "battle/sim/actors/actor.h"

namespace game::battle {

// One side, sorted into columns of the board once a tick, for those who look around in a crowd.
class Places {
 public:
  struct Place {
    ActorRef actor;
    Vec3 position;     // as the tick began
    int32_t halo = 0;  // the last one that has refreshed its buffs in this tick
  };

  // Visits all within `reach` of a point, and some that are a little farther, until `visit` returns true.
  // Whoever appears in this tick is found in the next one.
  template <class Visit>
  bool AnyAround(const ActorList& side, int32_t tick, Vec3 point, float reach, Visit visit) {
    if (std::exchange(tick_, tick) != tick) Sort(side);
    reach += kStep;
    const size_t end = starts_[ColumnOf(point.x + reach) + 1];
    for (size_t i = starts_[ColumnOf(point.x - reach)]; i < end; ++i) {
      if ((places_[i].position - point).SquaredLength() <= reach * reach && visit(places_[i])) return true;
    }
    return false;
  }

 private:
  static constexpr size_t kColumns = 64;
  static constexpr float kStep = 24;  // the farthest that anybody goes in a tick, save by magic
  static size_t ColumnOf(float x);
  void Sort(const ActorList& side);

  int32_t tick_ = -1;
  std::vector<Place> places_;
  std::array<size_t, kColumns + 1> starts_{};
};

}  // namespace game::battle
