/*
 * Answers what heroes can rise to and whether the player can pay for it: levels, stars,
 * compounding and awakening. The answers are worked out on demand from the static tables, the
 * role's resources and the heroes and fragments owned, and nothing is changed or cached here.
 * Level checks look up the cost row of the present level, star checks go through the formula table
 * and the red point check, and awakening combines owned heroes with fragment stacks.
 */
#include "data/heroes/hero_growth.h"

#include <algorithm>

#include "data/heroes/hero_compound.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_uses.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rules/heroes.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kFirstNamedMaterial = 100;  // smaller ids stand for any hero of the same star

bool IsFormulaOf(const formulaTemplateVO& row, HeroFormulaType type) {
  return row.formulaType == static_cast<int32_t>(type);
}

// The cells of heroes ask this, so it makes no list.
bool CanPayLevel(const heroExpTemplateVO& level) {
  // These are the costs that CostsOf lists, so a change to one belongs in the other. A
  // materialType2 of 0 means that there is no second material.
  return Cost(level.materialType, level.materialID, level.material).Enough() &&
         (level.materialType2 == 0 ||
          Cost(level.materialType2, level.materialID2, level.material2).Enough()) &&
         Cost(EItemType::Silver, 0, level.spendMoney).Enough();
}

}  // namespace

int32_t HeroGrowth::GetHeroMaxLevel(int32_t heroID) {
  // An id without a row gives 0, which makes CouldLevelUp refuse the hero.
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroID, true);
  return row ? MostLevels(row->star) : 0;
}

std::vector<Amount> HeroGrowth::CostsOf(const heroExpTemplateVO& level) {
  std::vector<Amount> costs = {{level.materialType, level.materialID, level.material}};
  if (level.materialType2 != 0) costs.emplace_back(level.materialType2, level.materialID2, level.material2);
  costs.emplace_back(EItemType::Silver, 0, level.spendMoney);
  return costs;
}

bool HeroGrowth::CouldStrength(const Shared<HeroData>& hero) {
  // The role's level is the cap here, while CouldLevelUp uses the cap of the hero's star. Heroes
  // with a lent level are refused by both.
  if (!hero || hero->heroServerData->lv >= RoleDataCenter::GetLevel() || HasLentLevel(hero->Key()))
    return false;
  const auto cost = heroExpTemplateVODataCenter::GetTemplateVO(hero->heroServerData->lv, true);
  // Experience the hero already has counts towards the level: with a cost of 500 and 120 gained,
  // the pool must hold 380.
  return cost && RoleDataCenter::Resources().expPool >= cost->material - hero->heroServerData->exp;
}

bool HeroGrowth::CouldLevelUp(const Shared<HeroData>& hero) {
  if (!hero || hero->heroServerData->lv >= GetHeroMaxLevel(hero->heroServerData->heroId) ||
      HasLentLevel(hero->Key()))
    return false;
  const auto cost = heroExpTemplateVODataCenter::GetTemplateVO(hero->heroServerData->lv, true);
  return cost && CanPayLevel(*cost);
}

bool HeroGrowth::IsMaterialEnough(int32_t itemType, int32_t itemID, int32_t needCount) {
  return Cost(itemType, itemID, needCount).Enough();
}

bool HeroGrowth::HeroCanSpecialLvUp(int32_t heroLv, int32_t heroStar) {
  const auto limit = heroLimitTemplateVODataCenter::GetTemplateVO(heroStar, true);
  // A star without a limit row sets no cap of its own. HeroIsUpgrade adds the condition on the
  // levels of the top heroes.
  if ((limit && heroLv >= limit->levelLimit) || !HeroOrder::HeroIsUpgrade(heroLv)) return false;
  const auto cost = heroExpTemplateVODataCenter::GetTemplateVO(heroLv, true);
  // A level without a complete second material is not a special one, so it gives false even if the
  // player could pay for it.
  return cost && cost->materialType2 != 0 && cost->materialID2 != 0 && cost->material2 != 0 &&
         CanPayLevel(*cost);
}

int32_t HeroGrowth::GetHeroNextStar(int32_t heroStar) {
  const auto limit = heroLimitTemplateVODataCenter::GetTemplateVO(heroStar, true);
  return limit ? limit->nextStar : 0;
}

bool HeroGrowth::CouldUpStar(const Shared<HeroData>& hero) {
  if (!hero || !hero->heroTmpl || hero->heroTmpl->canStar != 1) return false;
  // The template's nextStar is used as a hero id, that of the form the formula produces. Without
  // such a formula the company check is skipped and the red point check alone decides.
  const auto star = GetUpstarFormulaTempData(hero->heroTmpl->nextStar);
  if (star && !HasCompanyFor(*star)) return false;
  return UIRedPointHeroCompoundManager::CheckReadPoint(
      HeroCompoundRedPointData::ForHero(hero->heroTmpl->heroID, hero->heroTmpl->campType, hero->Key()));
}

bool HeroGrowth::HasStarUpPage(const HeroTemplateVO& row) {
  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  // A hero who can rise no further keeps the page if his star is exactly the highest one shown.
  return row.star >= constants.upStar_SheetOutLook_minHeroStar &&
         (row.canStar != 0 || row.star == constants.upStar_SheetOutLook_maxStar) &&
         row.maxStar > constants.upStar_SheetOutLook_Start;
}

Ptr<const formulaTemplateVO> HeroGrowth::GetCompoundFormulaTempDataByMainMaterial(int32_t heroId,
                                                                                  int32_t heroCamp) {
  Ptr<const formulaTemplateVO> first;  // in the order of the camp's list
  for (const formulaTemplateVO& row : formulaTemplateVODataCenter::All()) {
    if (row.heroID1 != heroId || row.indexType != heroCamp) continue;
    // The highest index wins, and on a tie the earlier row stays, which matches the first match in
    // GetAllCompoundDataByCamp.
    if (IsFormulaOf(row, HeroFormulaType::Compound) && (!first || row.index > first->index)) first = &row;
  }
  return first;
}

Ptr<const formulaTemplateVO> HeroGrowth::GetUpstarFormulaTempData(int32_t heroId) {
  for (const formulaTemplateVO& row : formulaTemplateVODataCenter::All()) {
    if (row.heroID == heroId && IsFormulaOf(row, HeroFormulaType::UpStar)) return &row;
  }
  return nullptr;
}

int32_t HeroGrowth::CompanyFor(const formulaTemplateVO& star) {
  // needType1 is passed as the camp and needStar1 as the star to count from.
  return static_cast<int32_t>(HeroQueries::GetHerosByCampFromStar(star.needType1, star.needStar1).size());
}

bool HeroGrowth::HasCompanyFor(const formulaTemplateVO& star) {
  // A needStar1 of 0 means that no company is asked for. Otherwise, with needNum1 at 3, two such
  // heroes are too few.
  return star.needStar1 == 0 || CompanyFor(star) >= star.needNum1;
}

std::vector<const formulaTemplateVO*> HeroGrowth::GetAllCompoundDataByCamp(int32_t camp) {
  std::vector<const formulaTemplateVO*> rows;
  for (const formulaTemplateVO& row : formulaTemplateVODataCenter::All()) {
    if (row.indexType == camp && IsFormulaOf(row, HeroFormulaType::Compound)) rows.push_back(&row);
  }
  // Highest index first; the stable sort keeps rows of equal index in table order.
  std::stable_sort(rows.begin(), rows.end(), [](auto* a, auto* b) { return a->index > b->index; });
  return rows;
}

int32_t HeroGrowth::GetHeroMaxStep(int32_t heroID) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroID, true);
  return row ? MostAdvances(row->star) : 0;
}

bool HeroGrowth::CouldAwaken(const Shared<HeroData>& hero) {
  if (!hero || !hero->heroTmpl) return false;
  const HeroTemplateVO& form = *hero->heroTmpl;
  // The cheap tests on star, form and step come first, so the walk over heroes and stacks is
  // reached just by candidates for awakening.
  if (form.star <= 2 * kStar || !DoesHeroHasAwaken(form)) return false;
  const auto row = GrowupAwakenVODataCenter::GetTemplateVO(form.heroID, true);
  if (!row || hero->heroServerData->stepLv < row->stage) return false;
  int32_t unnamed = 0;
  for (const int32_t id : {row->Material1, row->Material2, row->Material3, row->Material4, row->Material5}) {
    // Named materials are checked one by one, while unnamed ones are added up and compared with a
    // common pool at the end. Ids 5, 6 and 21034 would give two unnamed places and one named
    // check.
    if (id < kFirstNamedMaterial) {
      ++unnamed;
    } else if (!CouldAwaken_IsMaterialEnough(id)) {
      return false;
    }
  }
  return CouldAwaken_GetNonredundantHeroCount(form.star) >= unnamed;
}

bool HeroGrowth::CouldAwaken_IsMaterialEnough(int32_t itemId) {
  // Without a fragment row for the item, owning the hero himself is the one way left to meet the
  // need.
  const auto fragment = HeroFragmentTemplateVODataCenter::GetTemplateVO(FragmentOf(itemId), true);
  return (fragment && HeroFragments::GetHeroDebrisCountByID(FragmentOf(itemId)) > fragment->synthesis) ||
         HeroQueries::GetHeroDataByHeroId(itemId);
}

// Heroes of the star plus compoundable stacks, less the pairs of a hero and its own fragments.
int32_t HeroGrowth::CouldAwaken_GetNonredundantHeroCount(int32_t grade) {
  std::vector<int32_t> stacks;
  for (const auto& stack : HeroFragments::GetHeroDebrisData()) {
    if (stack->couldCompound) stacks.push_back(stack->heroDebrisTmpl->heroID);
  }
  auto count = std::ssize(stacks);
  for (const auto& hero : HeroQueries::GetAllHero()) {
    // With compoundable stacks for ids 11 and 12, a hero of the star whose fragmentID is 11 adds 1
    // - 1 = 0 and the count stays 2. One whose fragmentID matches no stack adds 1.
    if (hero->heroTmpl->star == grade) count += 1 - std::ranges::count(stacks, hero->heroTmpl->fragmentID);
  }
  return static_cast<int32_t>(count);
}

bool HeroGrowth::DoesHeroHasAwaken(const HeroTemplateVO& row) {
  return row.baseheroID != 0 && row.reincarnationhero != 0;
}

bool HeroGrowth::IsHeroTrained(const Shared<HeroData>& hero) {
  if (!hero || !hero->heroServerData) return false;
  // Untrained means level 1 or lower, no experience and no stars. A missing template just leaves
  // out the star test, but a missing hero or server record counts as untrained.
  return hero->heroServerData->lv > 1 || hero->heroServerData->exp > 0 ||
         (hero->heroTmpl && hero->heroTmpl->star > 0);
}

}  // namespace game
