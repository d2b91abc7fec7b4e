#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "data/heroes/hero_sources.h"
#include "data/heroes/hero_store.h"

namespace game {

// What worn pieces add to the tower attack of a hero of this camp.
int64_t TowerAttackOfPieces(std::span<const hero_sources::WornPiece> pieces, int32_t camp);

// Whether one of the candidates is better than what the hero carries.
bool HasBetterArtifact(const std::optional<hero_sources::Artifact>& carried,
                       std::span<const hero_sources::Artifact> candidates);

// What heroes wear.
class HeroGear : public HeroStore {
 public:
  // What a reset gives back: the hero at level 1, what he wears, and what his levels have cost. A rebirth
  // gives back the same without the hero. Null for an unknown hero.
  static Shared<RewardDataList> GetHeroResetGain(int64_t heroKey);
  static Shared<RewardDataList> GetHeroResetGainWithRebirth(int64_t heroKey);
  static bool WearsSomething(const HeroData& hero);  // that one tap takes off
  static bool HasStrongArtifact(int64_t heroKey);

  // The effect that unlocks a hero's artifact slot plays once.
  static void AwaitArtifactSlotEffect(int64_t heroKey);
  static bool AwaitsArtifactSlotEffect(int64_t heroKey);
  static void AritfactSlotEffectPlayed(int64_t heroKey);
};

}  // namespace game
