#pragma once

#include <cstdint>
#include <vector>

#include "data/pvp/lent_heroes.h"

namespace game {

// A hero of a mass battle, on the way to his post.
struct MassPVPHeroData : Record {
  Ptr<const HeroTemplateVO> heroTmpl;
  Shared<HeroAttributeBean> heroServerData;
  int32_t pathID = 0, towerID = 0;
  float spawnTime = 0;  // seconds of the battle
  bool isSpawned = false;
};

// Two sides, each with nine posts, whose heroes enter a battle at fixed times and on fixed paths.
class MassPVPData {
 public:
  static constexpr int32_t TOWER_COUNT = 9;

  std::vector<Shared<MassPVPHeroData>> myHeroList, enemyHeroList;

  // Posts are 1 to 9 or 11 to 19, on either side. Returns null for any other.
  Shared<MassPVPHeroData> AddHero(bool isMy, int32_t towerID, const LentTowerHero& towerHeroData);
  void RemoveHero(bool isMy, int32_t heroID);
  void InitData();  // for a new battle
  // The next hero who is due; null once all of them have entered.
  Shared<MassPVPHeroData> CheckSpawnHero(float battleTime);

 private:
  std::vector<Shared<MassPVPHeroData>>& Side(bool isMy) { return isMy ? myHeroList : enemyHeroList; }
};

}  // namespace game
