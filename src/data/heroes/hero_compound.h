#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include "data/heroes/hero_materials.h"

namespace game {

struct formulaTemplateVO;

// What one slot of a formula takes: so many of one hero, or of a star and a camp (0 for any).
struct MaterialNeed {
  int32_t heroId = 0, camp = 0, star = 0, count = 0;
  bool operator==(const MaterialNeed&) const = default;

  bool Fits(const HeroAndMaterialHeroData& entry) const {
    if (heroId >= 1) return entry.IsHero() && entry.id == heroId;
    return entry.star == star && (camp < 1 || entry.camp == camp);
  }
};

// The slots of a formula. The first one takes the hero that gains the star.
constexpr size_t kFormulaSlots = 4;
using FormulaNeeds = std::array<MaterialNeed, kFormulaSlots>;
FormulaNeeds NeedsOf(const formulaTemplateVO& formula);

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
  static HeroCompoundRedPointData ForMaterial(const MaterialNeed& need) {
    return {EnumHeroCompoundRedPointType::Type_Material, need.camp, 0, 0, need.count, need.heroId, need.star};
  }
};

// A compound that can be made at once, with a material for every place of its formula.
struct OneKeyCompoundData : Record {
  Ptr<const formulaTemplateVO> formulaTemp;
  std::array<std::vector<HeroAndMaterialHeroData>, kFormulaSlots> materials;

  const HeroAndMaterialHeroData& Main() const { return materials[0].front(); }
};

// Whether the player has what a compound formula consumes.
class UIRedPointHeroCompoundManager {
 public:
  using Candidates = std::vector<HeroAndMaterialHeroData>;

  static bool CheckReadPoint(const HeroCompoundRedPointData& data, std::span<const int64_t> ignoreKeys = {});
  // Those of the heroes whom nobody would miss, followed by the material units of this star (0: of every
  // star).
  static Candidates GetHeroAndMaterialList(const HeroList& heroes, int32_t star);
  // Fills the slots with the last candidates first.
  static bool JudgeHeroCanCompound(Ptr<const formulaTemplateVO> formula, const Shared<HeroData>& main,
                                   const Candidates& candidates);

  // Compounds of heroes of one star that don't take each other's materials. Each is tried with the most
  // advanced hero of its kind.
  static std::vector<Shared<OneKeyCompoundData>> GetOneKeyCompounds(
      int32_t star, size_t most = std::numeric_limits<size_t>::max());
  static bool CheckCanOneKeyCompound(int32_t star) { return !GetOneKeyCompounds(star, 1).empty(); }
  // The first star of the settings at which there is one; 0 if there is none.
  static int32_t GetOneKeyStar();
};

}  // namespace game
