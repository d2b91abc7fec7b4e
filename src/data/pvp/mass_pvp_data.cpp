/*
 * Plans when and where the heroes of both sides enter. AddHero derives path and time from the
 * post, and CheckSpawnHero hands out one due hero per call, so call it until it returns null.
 * InitData clears the entered marks but keeps the heroes.
 */
#include "data/pvp/mass_pvp_data.h"

#include <algorithm>
#include <array>

#include "protocol/common.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

// By the slot of a post.
constexpr std::array<int32_t, MassPVPData::TOWER_COUNT> kMyPaths = {1, 0, 2, 1, 0, 2, 1, 0, 2},
                                                        kEnemyPaths = {4, 3, 5, 4, 3, 5, 4, 3, 5},
                                                        kSeconds = {0, 0, 0, 2, 2, 2, 3, 3, 3};

}  // namespace

Shared<MassPVPHeroData> MassPVPData::AddHero(bool isMy, int32_t towerID, const LentTowerHero& towerHeroData) {
  // Posts 7 and 17 both give slot 6: path 1 for the player's side or 4 for the enemy's, after 3
  // seconds. Post 10 gives -1 and is refused.
  const int32_t slot = towerID < 10 ? towerID - 1 : towerID - 11;
  if (slot < 0 || slot >= TOWER_COUNT) return nullptr;
  const auto at = static_cast<size_t>(slot);
  auto hero = MakeShared<MassPVPHeroData>();
  hero->heroTmpl = towerHeroData.heroTemp;
  hero->heroServerData = towerHeroData.heroBean;
  hero->pathID = isMy ? kMyPaths[at] : kEnemyPaths[at];
  hero->towerID = towerID;
  hero->spawnTime = static_cast<float>(kSeconds[at]);
  return Side(isMy).emplace_back(hero);
}

void MassPVPData::RemoveHero(bool isMy, int32_t heroID) {
  auto& side = Side(isMy);
  // Only the first match goes, and heroes without a row are passed over.
  const auto found = std::ranges::find_if(
      side, [&](const auto& hero) { return hero->heroTmpl && hero->heroTmpl->heroID == heroID; });
  if (found != side.end()) side.erase(found);
}

void MassPVPData::InitData() {
  for (const bool is_mine : {true, false}) {
    for (const auto& hero : Side(is_mine)) hero->isSpawned = false;
  }
}

Shared<MassPVPHeroData> MassPVPData::CheckSpawnHero(float battleTime) {
  for (const bool is_mine : {true, false}) {
    for (const auto& hero : Side(is_mine)) {
      // The player's side comes first, and within a side the order of adding counts, not the
      // earlier time.
      if (hero->isSpawned || hero->spawnTime > battleTime) continue;
      hero->isSpawned = true;
      return hero;
    }
  }
  return nullptr;
}

}  // namespace game
