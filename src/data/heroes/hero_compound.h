#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "data/heroes/hero_materials.h"

namespace game {

struct formulaTemplateVO;

enum class EnumHeroCompoundRedPointType { Type_Hero, Type_Material };

// What a compound dot stands for: an owned hero, or a material slot of a formula.
struct HeroCompoundRedPointData {
  EnumHeroCompoundRedPointType redPointType = EnumHeroCompoundRedPointType::Type_Hero;
  int32_t HeroCamp = 0;
  int32_t HeroId = 0;
  int64_t HeroKey = 0;
  int32_t NeedNum = 0;
  int32_t MaterialId = 0;
  int32_t MaterialStar = 0;

  static HeroCompoundRedPointData ForHero(int32_t heroId, int32_t camp, int64_t heroKey) {
    return {.HeroCamp = camp, .HeroId = heroId, .HeroKey = heroKey};
  }
  static HeroCompoundRedPointData ForMaterial(int32_t needNum, int32_t id, int32_t camp, int32_t star) {
    return {EnumHeroCompoundRedPointType::Type_Material, camp, 0, 0, needNum, id, star};
  }
};

// Whether the player has what a compound formula consumes.
class UIRedPointHeroCompoundManager {
 public:
  using Candidates = std::vector<HeroAndMaterialHeroData>;

  static bool CheckReadPoint(const HeroCompoundRedPointData& data, std::span<const int64_t> ignoreKeys = {});
  // The heroes, followed by the material units of this star (0: of every star).
  static Candidates GetHeroAndMaterialList(const HeroList& heroes, int32_t star);
  static bool JudgeHeroCanCompound(Ptr<const formulaTemplateVO> formula, const Shared<HeroData>& main,
                                   const Candidates& candidates);
  // Fills one slot, last candidates first, and adds what it takes to `taken`.
  static bool JudgeCanCompound(int32_t heroId, int32_t camp, int32_t star, int32_t num,
                               const Candidates& candidates, Candidates& taken);
};

}  // namespace game
