#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct HeroAttributeBean;
struct HeroTemplateVO;

using HeroBeans = std::vector<Shared<HeroAttributeBean>>;

// A hero whom a mode hands to the battle in place of the player's team. Whether it is free to be sent, only
// the running battle knows.
struct LentTowerHero {
  int64_t roleKey = 0, xyKey = 0;  // both the hero's key
  Ptr<const HeroTemplateVO> heroTemp;
  std::string heroName;
  Shared<HeroAttributeBean> heroBean;
};

// Heroes without a row are left out.
std::vector<LentTowerHero> LentTowerHeroes(const HeroBeans& heroes);
Shared<HeroAttributeBean> LentHeroWithKey(const HeroBeans& heroes, int64_t key);

}  // namespace game
