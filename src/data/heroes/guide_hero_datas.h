#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {

struct HeroAttributeBean;

// Records of the heroes that the game lends, built from the tables. Heroes and skills take their keys from
// one counter.
class GuideHeroDatas {
 public:
  static void CreateHeroServerDataByID(int32_t heroId);  // builds and keeps one, unless it is kept already
  static Shared<HeroAttributeBean> GetHeroServerData(int32_t heroId);
  // A new record; null without the hero's rows.
  static Shared<HeroAttributeBean> CreateHeroAttributeBeanFromTemplate(int32_t heroId);
  static void AddSkill(HeroAttributeBean& bean, int32_t skillID, int32_t skillKey);
};

}  // namespace game
