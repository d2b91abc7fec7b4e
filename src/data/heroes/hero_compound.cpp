#include "data/heroes/hero_compound.h"

#include "data/heroes/hero_data_center.h"
#include "data/lists.h"
#include "tables/rows/hero_growth.h"

namespace game {
namespace {

bool FitsSlot(const HeroAndMaterialHeroData& entry, int32_t id, int32_t camp, int32_t star) {
  if (id >= 1) return entry.IsHero && entry.GetHeroID() == id;
  return entry.GetHeroStar() == star && (camp < 1 || entry.GetHeroCamp() == camp);
}

// Heroes and material units are not added together: one kind has to suffice.
bool HasMaterialsFor(const HeroCompoundRedPointData& slot, std::span<const int64_t> ignored) {
  const int32_t need = slot.NeedNum, star = slot.MaterialStar;
  if (slot.MaterialId >= 1) return HeroDataCenter::GetHeroCountByHeroId(slot.MaterialId, ignored) >= need;
  if (slot.HeroCamp >= 1) {
    return std::ssize(HeroDataCenter::GetHeroCountByCampAndStar(slot.HeroCamp, star, need, ignored)) >=
               need ||
           HeroMaterialControl::GetHeroMaterialPackByCampAndStar(slot.HeroCamp, star) >= need;
  }
  return star >= 1 && HeroDataCenter::GetHeroCountByStar(star, ignored) >= need;
}

}  // namespace

bool UIRedPointHeroCompoundManager::CheckReadPoint(const HeroCompoundRedPointData& data,
                                                   std::span<const int64_t> ignoreKeys) {
  if (data.redPointType == EnumHeroCompoundRedPointType::Type_Material) {
    return HasMaterialsFor(data, ignoreKeys);
  }
  const auto formula = HeroDataCenter::GetCompoundFormulaTempDataByMainMaterial(data.HeroId, data.HeroCamp);
  return formula && JudgeHeroCanCompound(formula, HeroDataCenter::GetHeroDataByKey(data.HeroKey),
                                         GetHeroAndMaterialList(HeroDataCenter::GetAllHero(), 0));
}

UIRedPointHeroCompoundManager::Candidates UIRedPointHeroCompoundManager::GetHeroAndMaterialList(
    const HeroList& heroes, int32_t star) {
  Candidates candidates(heroes.begin(), heroes.end());
  for (const auto& unit : HeroMaterialControl::GetMaterialHeroListByStar(star)) candidates.emplace_back(unit);
  return candidates;
}

bool UIRedPointHeroCompoundManager::JudgeHeroCanCompound(Ptr<const formulaTemplateVO> formula,
                                                         const Shared<HeroData>& main,
                                                         const Candidates& candidates) {
  if (!formula || !main) return false;
  Candidates taken{HeroAndMaterialHeroData(main)};
  const auto fill = [&](int32_t id, int32_t camp, int32_t star, int32_t num) {
    return (id < 1 && camp < 1 && star < 1) || JudgeCanCompound(id, camp, star, num, candidates, taken);
  };
  const formulaTemplateVO& row = *formula;
  return fill(row.heroID2, row.heroType2, row.heroStar2, row.heroNum2) &&
         fill(row.heroID3, row.heroType3, row.heroStar3, row.heroNum3) &&
         fill(row.heroID4, row.heroType4, row.heroStar4, row.heroNum4);
}

bool UIRedPointHeroCompoundManager::JudgeCanCompound(int32_t heroId, int32_t camp, int32_t star, int32_t num,
                                                     const Candidates& candidates, Candidates& taken) {
  for (auto entry = candidates.rbegin(); entry != candidates.rend() && num > 0; ++entry) {
    if (!FitsSlot(*entry, heroId, camp, star) || Contains(taken, *entry)) continue;
    if (entry->IsHero && !HeroDataCenter::CheckCanUpStar(entry->heroData)) continue;
    taken.push_back(*entry);
    --num;
  }
  return num <= 0;
}

}  // namespace game
