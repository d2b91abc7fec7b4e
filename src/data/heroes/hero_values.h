#pragma once

#include <cstdint>

#include "data/heroes/hero_store.h"
#include "tables/rules/heroes.h"

namespace game {

enum class EmGrowUpNewStarOpenType : int32_t;

// Attributes and power, computed from the tables.
class HeroValues : public HeroStore {
 public:
  // The attack in tower battles, called KX: of the hero's row and his pieces, and with `isModuleAddtion` also
  // what his record adds.
  static int32_t GetHeroKXAttack(int32_t heroId, int32_t heroStep, int32_t heroLv, int64_t heroKey,
                                 bool isModuleAddtion);
  // All of it, for anybody's hero: his record tells what he has gained. With a record alone, the pieces are
  // those that the player's hero of its key wears.
  static int32_t TowerAttack(const HeroData& hero);
  static int32_t TowerAttack(const HeroAttributeBean& record);
  static int64_t GetHeroPower(const Shared<HeroStaticData>& data);
  static Shared<HeroStaticData> MakeHeroStaticShowData(int32_t heroId, int32_t heroLv);
  // Whether a hero of this star has what the higher stars open.
  static bool IsHeightStarUnLock(EmGrowUpNewStarOpenType openType, int32_t heroStar);
};

}  // namespace game
