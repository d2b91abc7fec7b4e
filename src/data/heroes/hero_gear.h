#pragma once

#include <cstdint>

#include "data/heroes/hero_store.h"

namespace game {

// What heroes wear.
class HeroGear : public HeroStore {
 public:
  static bool WearsSomething(const HeroData& hero);  // that one tap takes off

  // The effect that unlocks a hero's artifact slot plays once.
  static void AwaitArtifactSlotEffect(int64_t heroKey);
  static bool AwaitsArtifactSlotEffect(int64_t heroKey);
  static void AritfactSlotEffectPlayed(int64_t heroKey);
};

}  // namespace game
