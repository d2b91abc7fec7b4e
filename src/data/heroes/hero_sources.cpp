#include "data/heroes/hero_sources.h"

#include "protocol/arena.h"

namespace game::hero_sources {

HeroList GridRunHeroes() { return {}; }
HeroList GridRunAssistants() { return {}; }

std::vector<Shared<ArenaEmbattleInfo>> ArenaFormation() { return {}; }
bool IsOnPvPFormation(const HeroData&) { return false; }

std::vector<WornPiece> WornPieces(const HeroData&) { return {}; }
bool HasEquipmentAdvice(const HeroData&) { return false; }
bool HasStrongerOrnament(EmEquipPosition, int64_t) { return false; }

bool MayCarryArtifact(int64_t) { return false; }
std::optional<Artifact> CarriedArtifact(int64_t) { return {}; }
std::vector<Artifact> ArtifactsOfLine(int32_t) { return {}; }

std::optional<Activity> ActivityOfType(int32_t) { return {}; }

}  // namespace game::hero_sources
