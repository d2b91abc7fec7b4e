#pragma once

#include <cstdint>

#include "core/registered.h"

namespace game {

struct HeroData;

// One number to compare gear by: its grade, then its level, then its power. 0 is for nothing.
constexpr int64_t GearRank(int32_t grade, int32_t level, int32_t power = 0) {
  return (int64_t{grade} << 48) + (int64_t{level} << 32) + power + 1;
}

// What a topic tells of its things that heroes wear:
//
//   const Registered<GearKind> kArtifactGear{{.is_worn = CarriesArtifact, .lead = LeadOfArtifact}};
struct GearKind {
  bool (*is_worn)(const HeroData& hero) = nullptr;  // any that one tap takes off
  // By how much the player's best spare thing outranks what the hero wears, 0 if it doesn't: at one of the
  // six places that have dots of their own, or anywhere else.
  int64_t (*lead_at)(int32_t place, int64_t hero) = nullptr;
  int64_t (*lead)(const HeroData& hero) = nullptr;
  int64_t (*tower_attack)(const HeroData& hero, int32_t camp) = nullptr;  // what it adds
};

}  // namespace game
