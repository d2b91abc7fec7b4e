/*
 * Reads what the stores of the arena, artifacts, equipment, ornaments and the labyrinth know of
 * heroes, and hands it on as plain values. Nothing is kept here: each call asks the stores anew.
 * Several functions only forward a call, while the others leave out empty entries or copy a few
 * fields into the small structs of the header.
 */
#include "data/heroes/hero_sources.h"

#include "data/arena/arena_data_center.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/ornaments/ornament_data_center.h"
#include "tables/rows/equipment.h"

namespace game::hero_sources {

// A card of the expedition is fought without them.
HeroList GridRunHeroes() {
  const auto run =
      EliteCopyManager::IsFighting() ? nullptr : EliteTranscriptDataCenter::EliteTranscriptDatas();
  // The caller gets a list of its own and may sort or shorten it without touching the run.
  return run && run->heros ? HeroList(*run->heros) : HeroList();
}

HeroList GridRunAssistants() {
  HeroList heroes;
  if (const auto run = EliteTranscriptDataCenter::EliteTranscriptDatas()) {
    for (const auto& assistant : run->assistantHeros) heroes.push_back(assistant->heroData);
  }
  return heroes;
}

std::vector<Shared<ArenaEmbattleInfo>> ArenaFormation() { return ArenaDataCenter::GetMyFormation(); }
bool IsOnPvPFormation(const HeroData& hero) { return ArenaDataCenter::IsOnPvPFormation(hero); }

// Takes the total from the piece's full properties and the base from its base properties, because
// the camp bonus counts on the base alone: a base of 2000 with a camp_bonus of 500 gives a hero of
// that camp 100 more.
std::vector<WornPiece> WornPieces(const HeroData& hero) {
  std::vector<WornPiece> worn;
  for (const auto& piece : EquipmentParts(hero).GetHeroWearsEquipments())
    worn.push_back({piece->Properties().KXAttack, piece->GetBaseProperties().KXAttack,
                    piece->GetData().equipCamp, piece->Row()->countryAdd});
  return worn;
}

bool HasEquipmentAdvice(const HeroData& hero) { return EquipmentDataCenter::IsThereBetterWayToWear(hero); }

bool HasStrongerOrnament(EmEquipPosition position, int64_t heroKey) {
  return OrnamentDataCenter::HasBetterOrnamentInBag(static_cast<int32_t>(position), heroKey);
}

// The list may hold empty places, so its length does not tell whether anything is worn.
bool WearsOrnament(int64_t heroKey) {
  return std::ranges::any_of(OrnamentDataCenter::GetOrnamentsOnHero(heroKey),
                             [](const auto& ornament) { return bool(ornament); });
}

bool MayCarryArtifact(int64_t heroKey) { return ArtifactDataCenter::IsFunctionOpenByHero(heroKey); }

// Id and grade come from the bag record, but the level is worked out by the artifact itself.
static Artifact Summary(const ArtifactDataInfo& artifact) {
  const ArtifactData& record = *artifact.artifactBagInfo;
  return {record.artifactId, record.artifactGrade, artifact.GetArtifactStrengLevel()};
}

std::optional<Artifact> CarriedArtifact(int64_t heroKey) {
  const auto artifact = ArtifactDataCenter::GetArtifactOnHero(heroKey);
  return artifact ? std::optional(Summary(*artifact)) : std::nullopt;
}

std::vector<Artifact> SpareArtifactsOfLine(int32_t baseHeroId) {
  std::vector<Artifact> artifacts;
  for (const auto& each : ArtifactDataCenter::GetArtifactListByHeroID(baseHeroId)) {
    // A heroKey of 0 means that no hero carries it.
    if (each->artifactBagInfo->heroKey == 0) artifacts.push_back(Summary(*each));
  }
  return artifacts;
}

}  // namespace game::hero_sources
