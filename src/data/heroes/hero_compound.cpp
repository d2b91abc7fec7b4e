/*
 * Finds out whether formulas can be filled from the player's spare heroes and material units, and
 * picks whole sets of materials for one-key compounds. Gather lists heroes first and units after
 * them, and the slots take from the end, so units are spent before heroes. CheckReadPoint answers
 * for one material slot or one main hero. GetOneKeyCompounds goes through the heroes of a star
 * with one shared list of used candidates, so nothing is promised twice. Slot 0 is the main
 * hero's, which is why the loops over slots start at 1.
 */
#include "data/heroes/hero_compound.h"

#include <algorithm>
#include <tuple>

#include "core/numbers.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_uses.h"
#include "data/lists.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes_growth.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// The wanted heroes whom nobody would miss, followed by the wanted material units.
template <class Test>
UIRedPointHeroCompoundManager::Candidates Gather(const HeroList& heroes, Test is_wanted) {
  UIRedPointHeroCompoundManager::Candidates candidates;
  for (const auto& hero : heroes) {
    const HeroAndMaterialHeroData entry(*hero);
    // Only heroes must be spare; a material unit needs no more than to be wanted.
    if (is_wanted(entry) && IsSpare(*hero)) candidates.push_back(entry);
  }
  for (const auto& unit : HeroMaterialControl::GetMaterialPackList()) {
    const HeroAndMaterialHeroData entry(*unit);
    if (is_wanted(entry)) candidates.push_back(entry);
  }
  return candidates;
}

bool HasMaterialsFor(const HeroCompoundRedPointData& slot, std::span<const int64_t> ignored) {
  const MaterialNeed need = {slot.MaterialId, slot.HeroCamp, slot.MaterialStar, slot.NeedNum};
  const auto is_wanted = [&](const HeroAndMaterialHeroData& entry) {
    // The ignored keys are keys of heroes, so a unit is counted whatever its own key is.
    return need.Fits(entry) && !(entry.IsHero() && Contains(ignored, entry.material.key));
  };
  return std::ssize(Gather(HeroQueries::GetAllHero(), is_wanted)) >= need.count;
}

// Fills the slots after the main one in a single pass, last candidates first. A slot that any camp may fill
// is left to the player.
bool FillSlots(OneKeyCompoundData& compound, const FormulaNeeds& needs,
               const UIRedPointHeroCompoundManager::Candidates& candidates, std::vector<bool>& used) {
  // Kept apart from the shared list until every slot is full, so that a failed try leaves its
  // materials free for others.
  std::vector<size_t> taken;
  size_t slot = 1;
  const auto skip_full = [&] {
    while (slot < kFormulaSlots && std::ssize(compound.materials[slot]) >= needs[slot].count) ++slot;
  };
  skip_full();
  // The index runs down once for all slots, so what one slot passes over isn't offered to the
  // next. JudgeHeroCanCompound starts again for each slot and can therefore find a set where this
  // finds none.
  for (size_t i = candidates.size(); i-- > 0 && slot < kFormulaSlots;) {
    const MaterialNeed& need = needs[slot];
    if (used[i] || (need.heroId < 1 && need.camp < 1) || !need.Fits(candidates[i])) continue;
    compound.materials[slot].push_back(candidates[i]);
    taken.push_back(i);
    skip_full();
  }
  // A formula that takes nothing besides its main hero isn't offered either.
  if (slot < kFormulaSlots || taken.empty()) return false;
  for (const size_t i : taken) used[i] = true;
  return true;
}

}  // namespace

FormulaNeeds NeedsOf(const formulaTemplateVO& row) {
  return {{{row.heroID1, row.heroType1, row.heroStar1, row.heroNum1},
           {row.heroID2, row.heroType2, row.heroStar2, row.heroNum2},
           {row.heroID3, row.heroType3, row.heroStar3, row.heroNum3},
           {row.heroID4, row.heroType4, row.heroStar4, row.heroNum4}}};
}

bool UIRedPointHeroCompoundManager::CheckReadPoint(const HeroCompoundRedPointData& data,
                                                   std::span<const int64_t> ignoreKeys) {
  // A material dot asks only whether enough candidates fit its one slot. The ignored keys matter
  // here alone, not for a hero's dot.
  if (data.redPointType == EnumHeroCompoundRedPointType::Type_Material) {
    return HasMaterialsFor(data, ignoreKeys);
  }
  const auto formula = HeroGrowth::GetCompoundFormulaTempDataByMainMaterial(data.HeroId, data.HeroCamp);
  if (!formula) return false;
  const auto is_wanted = [needs = NeedsOf(*formula)](const HeroAndMaterialHeroData& entry) {
    // The first need is skipped, as it describes the main hero and not a material.
    return std::any_of(needs.begin() + 1, needs.end(), [&](const auto& need) { return need.Fits(entry); });
  };
  return JudgeHeroCanCompound(formula, HeroQueries::GetHeroDataByKey(data.HeroKey),
                              Gather(HeroQueries::GetAllHero(), is_wanted));
}

UIRedPointHeroCompoundManager::Candidates UIRedPointHeroCompoundManager::GetHeroAndMaterialList(
    const HeroList& heroes, int32_t star) {
  return Gather(heroes, [star](const HeroAndMaterialHeroData& entry) {
    // Heroes pass whatever their star, because the caller has chosen them already; the star sifts
    // only the units.
    return entry.IsHero() || star == 0 || entry.star == star;
  });
}

bool UIRedPointHeroCompoundManager::JudgeHeroCanCompound(Ptr<const formulaTemplateVO> formula,
                                                         const Shared<HeroData>& main,
                                                         const Candidates& candidates) {
  if (!formula || !main) return false;
  const CompoundMaterial main_material = {main->Key()};
  const FormulaNeeds needs = NeedsOf(*formula);
  // Keeps a candidate from counting for two slots: two slots that each want 2 of the same star
  // need four different candidates.
  std::vector<size_t> taken;
  for (size_t slot = 1; slot < kFormulaSlots; ++slot) {
    const MaterialNeed& need = needs[slot];
    if (need.heroId < 1 && need.camp < 1 && need.star < 1) continue;
    int32_t missing = need.count;
    for (size_t i = candidates.size(); i-- > 0 && missing > 0;) {
      // The main hero can be among the candidates, and must not be spent on himself.
      if (!need.Fits(candidates[i]) || candidates[i].material == main_material || Contains(taken, i))
        continue;
      taken.push_back(i);
      --missing;
    }
    if (missing > 0) return false;
  }
  return true;
}

std::vector<Shared<OneKeyCompoundData>> UIRedPointHeroCompoundManager::GetOneKeyCompounds(int32_t star,
                                                                                          size_t most) {
  HeroList heroes = HeroQueries::GetHerosByStar(star);
  // Brings heroes of one kind together, the highest level first: levels 80 and 100 sort as -80 and
  // -100, so 100 leads. The loop below relies on both, and since materials are taken from the end,
  // the lower levels of a kind are spent first.
  std::ranges::stable_sort(heroes, {}, [](const auto& hero) {
    return std::tuple(hero->heroTmpl->heroID, -hero->heroServerData->lv);
  });
  const Candidates candidates = GetHeroAndMaterialList(heroes, star);
  std::vector<bool> used(candidates.size());
  std::vector<Shared<OneKeyCompoundData>> found;
  Ptr<const formulaTemplateVO> formula;
  int32_t id = 0;
  bool exhausted = false;  // the heroes that follow find no more than the one of their kind who failed
  // Heroes stand before the units, so the first unit ends the search for main heroes.
  for (size_t i = 0; i < candidates.size() && candidates[i].IsHero() && found.size() < most; ++i) {
    if (used[i]) continue;
    const HeroAndMaterialHeroData& main = candidates[i];
    // The exchange gives back the former id, so the formula is looked up only when a new kind
    // begins.
    if (std::exchange(id, main.id) != main.id) {
      formula = HeroGrowth::GetCompoundFormulaTempDataByMainMaterial(main.id, main.camp);
      exhausted = false;
    }
    // A hero without a formula isn't marked as used, and so can still serve as material for a
    // later one.
    if (!formula) continue;
    // Marked before the slots are filled, or the hero could be taken as his own material.
    used[i] = true;  // and stays so: a hero who failed is not used up for another
    if (exhausted) continue;
    const auto compound = MakeShared<OneKeyCompoundData>();
    compound->formulaTemp = formula;
    compound->materials[0].push_back(main);
    exhausted = !FillSlots(*compound, NeedsOf(*formula), candidates, used);
    if (!exhausted) found.push_back(compound);
  }
  return found;
}

int32_t UIRedPointHeroCompoundManager::GetOneKeyStar() {
  // The order of the stars in the settings decides: with 5,6 the 6 is tried only if no compound is
  // found at 5.
  for (const int32_t star :
       MUtils::SplitToIntList(StaticDataCenter::GetConstVO()->oneKeyCompoundHeroStar, ",")) {
    if (CheckCanOneKeyCompound(star)) return star;
  }
  return 0;
}

}  // namespace game
