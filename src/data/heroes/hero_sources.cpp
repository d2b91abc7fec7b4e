#include "data/heroes/hero_sources.h"

#include "data/arena/arena_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "tables/rows/equipment.h"

namespace game::hero_sources {

HeroList GridRunHeroes() { return {}; }
HeroList GridRunAssistants() { return {}; }

std::vector<Shared<ArenaEmbattleInfo>> ArenaFormation() { return ArenaDataCenter::GetMyFormation(); }
bool IsOnPvPFormation(const HeroData& hero) { return ArenaDataCenter::IsOnPvPFormation(hero); }

std::vector<WornPiece> WornPieces(const HeroData& hero) {
  std::vector<WornPiece> worn;
  for (const auto& piece : EquipmentParts(hero).GetHeroWearsEquipments())
    worn.push_back({piece->Properties().KXAttack, piece->GetBaseProperties().KXAttack,
                    piece->GetData().equipCamp, piece->Row()->countryAdd});
  return worn;
}

bool HasEquipmentAdvice(const HeroData& hero) { return EquipmentDataCenter::IsThereBetterWayToWear(hero); }
bool HasStrongerOrnament(EmEquipPosition, int64_t) { return false; }

bool MayCarryArtifact(int64_t) { return false; }
std::optional<Artifact> CarriedArtifact(int64_t) { return {}; }
std::vector<Artifact> ArtifactsOfLine(int32_t) { return {}; }

}  // namespace game::hero_sources
