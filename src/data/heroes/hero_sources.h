#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "data/heroes/hero_data.h"

// What the hero rules read from the stores of other topics. Those stores need the heroes in turn, so only
// hero_sources.cpp includes them.
namespace game {

enum class EmEquipPosition : int32_t;
struct ArenaEmbattleInfo;

namespace hero_sources {

// Those of the run through the labyrinth; both are empty outside a run.
HeroList GridRunHeroes();
HeroList GridRunAssistants();

std::vector<Shared<ArenaEmbattleInfo>> ArenaFormation();
bool IsOnPvPFormation(const HeroData& hero);

// A worn piece of strengthen equipment.
struct WornPiece {
  int64_t total_kx_attack = 0, base_kx_attack = 0;
  int32_t camp = 0;
  int32_t camp_bonus = 0;  // ten-thousandths of the base, for a hero of the same camp
};
std::vector<WornPiece> WornPieces(const HeroData& hero);
bool HasEquipmentAdvice(const HeroData& hero);
bool HasStrongerOrnament(EmEquipPosition position, int64_t heroKey);
bool WearsOrnament(int64_t heroKey);

struct Artifact {
  int32_t id = 0, grade = 0, total_level = 0;
};
bool MayCarryArtifact(int64_t heroKey);
std::optional<Artifact> CarriedArtifact(int64_t heroKey);
std::vector<Artifact> SpareArtifactsOfLine(int32_t baseHeroId);

}  // namespace hero_sources
}  // namespace game
