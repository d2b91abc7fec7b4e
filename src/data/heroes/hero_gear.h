#pragma once

#include <span>

#include "data/heroes/hero_sources.h"

namespace game {

// What worn pieces add to the tower attack of a hero of this camp.
int64_t TowerAttackOfPieces(std::span<const hero_sources::WornPiece> pieces, int32_t camp);

// Whether one of the candidates is better than what the hero carries.
bool HasBetterArtifact(const std::optional<hero_sources::Artifact>& carried,
                       std::span<const hero_sources::Artifact> candidates);

}  // namespace game
