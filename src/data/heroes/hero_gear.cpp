#include "data/heroes/hero_gear.h"

#include <algorithm>

#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_state.h"
#include "data/items/rewards.h"
#include "data/resonance/resonance_crystal.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "enums/items.h"
#include "tables/rules/heroes.h"

namespace game {
namespace {

constexpr int64_t kCampBonusUnit = 10000;

Shared<RewardData> GainOf(EItemType kind, int32_t id, int32_t count) {
  return MakeRewardData({kind, id, count});
}

// The preference holds a JSON array of keys.
std::vector<int64_t>& PlayedArtifactEffects() {
  auto& played = HeroStore::State().playedHeroArtifact;
  if (played) return *played;
  played.emplace();
  std::string text = PlayerPreferEntries::PlayedArtifactSlotEffect.Get();
  std::erase_if(text, [](char c) { return c == '[' || c == ']'; });
  for (const std::string_view piece : Split(text, ',', EmptyPieces::Dropped)) {
    if (const auto key = ParseNumber<int64_t>(piece)) played->push_back(*key);
  }
  return *played;
}

bool WasArtifactEffectPlayed(int64_t key) { return std::ranges::count(PlayedArtifactEffects(), key) > 0; }

}  // namespace

int64_t TowerAttackOfPieces(std::span<const hero_sources::WornPiece> pieces, int32_t camp) {
  int64_t attack = 0;
  for (const hero_sources::WornPiece& piece : pieces) {
    attack += piece.total_kx_attack;
    if (piece.camp == camp) attack += piece.base_kx_attack * piece.camp_bonus / kCampBonusUnit;
  }
  return attack;
}

bool HasBetterArtifact(const std::optional<hero_sources::Artifact>& carried,
                       std::span<const hero_sources::Artifact> candidates) {
  return std::ranges::any_of(candidates, [&](const hero_sources::Artifact& other) {
    return !carried ||
           std::pair(other.grade, other.total_level) > std::pair(carried->grade, carried->total_level);
  });
}

Shared<RewardDataList> HeroGear::GetHeroResetGain(int64_t heroKey) {
  const auto gains = GetHeroResetGainWithRebirth(heroKey);
  if (!gains) return nullptr;
  gains->insert(gains->begin(),
                GainOf(EItemType::Hero, HeroQueries::GetHeroDataByHeroKey(heroKey)->heroTmpl->heroID, 1));
  return gains;
}

Shared<RewardDataList> HeroGear::GetHeroResetGainWithRebirth(int64_t heroKey) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  if (!hero) return nullptr;
  const HeroAttributeBean& record = *hero->heroServerData;
  auto gains = MakeShared<RewardDataList>();
  for (const auto& piece : BagDataCenter::GetEquipsOnHero(heroKey)) {
    if (piece) gains->push_back(GainOf(EItemType::EquipmentAndDebris, piece->equipTemplateVO->equipID, 1));
  }
  if (const auto artifact = hero_sources::CarriedArtifact(heroKey)) {
    gains->push_back(GainOf(EItemType::Artifact, artifact->id, 0));
    gains->back()->quality = artifact->grade;
  }
  for (const auto& gear : YuHunDataCenter::GetHeroYuHun(heroKey)) {
    const int32_t code = gear->serverData->yuhunCode;
    gains->push_back(GainOf(EItemType::Yuhun, code, 1));
  }
  if (record.skinId > 0) gains->push_back(GainOf(EItemType::Skin, record.skinId, 1));
  // The levels that a crystal lends were never paid for.
  const int32_t level =
      ResonanceCrystalDataCenter::JudgeHeroInTheSlot(heroKey) ? record.originalLv : record.lv;
  for (const Reward& cost : LevelCosts(level)) gains->push_back(MakeRewardData(cost));
  return gains;
}

bool HeroGear::WearsSomething(const HeroData& hero) {
  const BagDataCenter::Outfit worn = BagDataCenter::GetEquipsOnHero(hero.Key());
  return !hero_sources::WornPieces(hero).empty() || hero_sources::WearsOrnament(hero.Key()) ||
         hero_sources::CarriedArtifact(hero.Key()) ||
         std::ranges::any_of(worn, [](const auto& piece) { return bool(piece); });
}

bool HeroGear::HasStrongArtifact(int64_t heroKey) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  return hero && hero_sources::MayCarryArtifact(heroKey) &&
         HasBetterArtifact(hero_sources::CarriedArtifact(heroKey),
                           hero_sources::SpareArtifactsOfLine(hero->heroTmpl->baseheroID));
}

void HeroGear::AwaitArtifactSlotEffect(int64_t heroKey) { State().waitForPlayHeroArtifact.insert(heroKey); }

// The preference is read only here: the first hero list may come before the role that it belongs to.
bool HeroGear::AwaitsArtifactSlotEffect(int64_t heroKey) {
  return State().waitForPlayHeroArtifact.contains(heroKey) && !WasArtifactEffectPlayed(heroKey);
}

void HeroGear::AritfactSlotEffectPlayed(int64_t heroKey) {
  State().waitForPlayHeroArtifact.erase(heroKey);
  if (!WasArtifactEffectPlayed(heroKey)) PlayedArtifactEffects().push_back(heroKey);
  std::string keys;
  for (const int64_t key : PlayedArtifactEffects()) keys += Join(keys.empty() ? "" : ",", key);
  PlayerPreferEntries::PlayedArtifactSlotEffect.Set("[" + keys + "]");
}

}  // namespace game
