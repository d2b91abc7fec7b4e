#pragma once

#include <array>
#include <span>
#include <vector>

#include "battle/sim/actors/actor.h"

namespace game::battle {

// One side, sorted into the cells of a grid once a tick, for those who look around in a crowd. Whoever
// appears in this tick is found in the next one.
class Places {
 public:
  Places(const ActorList& side, bool heroes) : side_(side), heroes_(heroes) { places_.reserve(128); }

  // Whether somebody within `reach` lacks hit points. `wounds` is BattleWorld::wounds.
  bool AnyHurtAround(int32_t tick, Vec3 point, float reach, int32_t wounds);
  // Adds those within `reach` whom no halo of this kind has found in this tick.
  void FindForHalo(int32_t tick, Vec3 point, float reach, int32_t halo, std::vector<ActorRef>& found);

 private:
  static constexpr size_t kColumns = 20, kCells = 12 * kColumns;
  static constexpr float kStep = 24;  // the farthest that anybody goes in a tick, save by magic

  struct Place {
    ActorRef actor;
    Vec3 position;     // as the tick began
    int32_t halo = 0;  // the kind that found the actor last
  };

  static size_t CellOf(Vec3 point);
  void Sort();
  // Visits the cells that `reach` touches until `visit` returns true.
  template <class Visit>
  bool AnyCellAround(int32_t tick, Vec3 point, float reach, Visit visit);
  std::span<Place> PlacesIn(size_t cell) {
    return std::span(places_).subspan(starts_[cell], starts_[cell + 1] - starts_[cell]);
  }
  bool IsAround(const Place& place, Vec3 point, float reach) const;

  const ActorList& side_;
  const bool heroes_;
  int32_t tick_ = -1;
  std::vector<Place> places_;
  std::array<uint32_t, kCells + 1> starts_{};
  // Cells that need no second look: the count of wounds at which nobody there was hurt, and the kind of halo
  // that has found everybody there.
  std::array<int32_t, kCells> unhurt_at_{}, found_by_{};
};

}  // namespace game::battle
