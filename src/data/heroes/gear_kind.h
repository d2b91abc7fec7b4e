#pragma once

#include <cstdint>

#include "core/registered.h"

namespace game {

struct HeroData;

// What a topic tells of its things that heroes wear:
//
//   const Registered<GearKind> kArtifactGear{{.is_worn = CarriesArtifact, .has_better = HasBetterArtifact}};
struct GearKind {
  bool (*is_worn)(const HeroData& hero) = nullptr;  // any that one tap takes off
  // Whether the player has something better for the hero: at one of the six places that have dots of their
  // own, or anywhere else.
  bool (*has_better_at)(int32_t place, int64_t hero) = nullptr;
  bool (*has_better)(const HeroData& hero) = nullptr;
  int64_t (*tower_attack)(const HeroData& hero, int32_t camp) = nullptr;  // what it adds
};

}  // namespace game
