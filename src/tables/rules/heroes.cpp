/*
 * Answers questions about heroes from the table rows: their attributes, what a star opens, how far
 * they can grow, which forms belong together, and what levels and rebirth cost or return. Nothing
 * is kept between calls. AwakeningList walks from line to line, and FragmentOfLine searches the
 * forms it finds; LevelCosts gathers its rows through Sum.
 */
#include "tables/rules/heroes.h"

#include <algorithm>
#include <cmath>

#include "engine/base/math.h"
#include "enums/items.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rows/retrieve.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Halves go up.
int32_t Round(double value) {
  const double whole = std::trunc(value);
  return TruncTo<int32_t>(value - whole >= 0.5 ? whole + 1 : whole);
}

// Adds to the entry of the same kind and id, or appends a new one, so the list keeps the order of
// first appearance. A kind of 0 or less marks an unused slot and is dropped.
void Sum(std::vector<Reward>& list, Reward more) {
  if (more.kind <= 0) return;
  const auto same = std::ranges::find_if(
      list, [&](const Reward& reward) { return reward.kind == more.kind && reward.id == more.id; });
  if (same == list.end()) {
    list.push_back(more);
  } else {
    same->count += more.count;
  }
}

}  // namespace

HeroAttributes AttributesOf(int32_t id, int32_t star, int32_t level) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(id, true);
  if (!hero) return {};
  const auto by_level = GrowupLvTemplateVODataCenter::GetTemplateVO(level, true);
  const auto by_star = GrowupNewStarTemplateVODataCenter::GetTemplateVO(star, false);
  const double unit = StaticDataCenter::GetConstVO()->chance;
  const auto grown = [&](int32_t base, int32_t GrowupLvTemplateVO::*per_level,
                         int32_t GrowupNewStarTemplateVO::*per_star) {
    // A level or star without a row adds no growth; the other one still counts.
    const int32_t growth = (by_level ? (*by_level).*per_level : 0) + (by_star ? (*by_star).*per_star : 0);
    // Growth is a share of `unit`: were that 10000, a base of 200 with a growth of 5000 would give
    // 300. The product is formed in double, so a large base cannot overflow an int32_t.
    return Round((unit + growth) * base / unit);
  };
  using Level = GrowupLvTemplateVO;
  using Star = GrowupNewStarTemplateVO;
  // critDamage is the one value that neither level nor star raises; it is the unit plus the hero's
  // own number.
  return {
      .hp = grown(hero->hp, &Level::hpUp, &Star::hpUp),
      .KXattack = grown(hero->KXattack, &Level::KXattackUp, &Star::KXattackUp),
      .attack = grown(hero->attack, &Level::attackUp, &Star::attackUp),
      .armor = grown(hero->armor, &Level::armorUp, &Star::armorUp),
      .magicResistance = grown(hero->magicResistance, &Level::magicResistanceUp, &Star::magicResistanceUp),
      .hit = grown(hero->hit, &Level::hitUp, &Star::hitUp),
      .dodge = grown(hero->dodge, &Level::dodgeUp, &Star::dodgeUp),
      .crit = grown(hero->crit, &Level::critUp, &Star::critUp),
      .tenacity = grown(hero->tenacity, &Level::tenacityUp, &Star::tenacityUp),
      .block = grown(hero->block, &Level::blockUp, &Star::blockUp),
      .rudov = grown(hero->rudov, &Level::rudovUp, &Star::rudovUp),
      .critDamage = StaticDataCenter::GetConstVO()->chance + hero->critDamage};
}

bool StarOpens(int32_t star, EmGrowUpNewStarOpenType type) {
  const auto row = GrowupNewStarTemplateVODataCenter::GetTemplateVO(star, true);
  return row && std::ranges::find(row->openType, static_cast<int32_t>(type)) != row->openType.end();
}

int32_t ValueOfStar(int32_t star, EmGrowUpNewStarOpenType type) {
  const auto row = GrowupNewStarTemplateVODataCenter::GetTemplateVO(star, true);
  if (!row) return 0;
  // The two lists run in parallel: the position of the type in openType is that of its value in
  // openValue. A type that is not found yields the size, which the next line turns into 0, as it
  // does when openValue is shorter.
  const auto at = static_cast<size_t>(std::ranges::find(row->openType, static_cast<int32_t>(type)) -
                                      row->openType.begin());
  return at < row->openType.size() && at < row->openValue.size() ? row->openValue[at] : 0;
}

int32_t MostLevels(int32_t star) {
  const auto row = heroLimitTemplateVODataCenter::GetTemplateVO(star, false);
  return row ? row->levelLimit : 0;
}

int32_t MostAdvances(int32_t star) {
  // The steps of a star have rows of their own, whose ids go on by a hundred from this one.
  const int32_t line = star * 1000;
  if (!heroLimitTemplateVODataCenter::CheckHasID(line)) return 0;
  int32_t steps = 0;
  // For star 50000 this reads 50000100, 50000200 and so on until the first id without a row, so
  // the ids must have no gaps. The last row found gives the answer, and 0 remains if there is no
  // step.
  for (int32_t id = line + 100; const auto row = heroLimitTemplateVODataCenter::GetTemplateVO(id, false);
       id += 100) {
    steps = row->grades;
  }
  return steps;
}

Ptr<const heroLimitTemplateVO> NextLimit(int32_t level, int32_t star) {
  for (const heroLimitTemplateVO& row : heroLimitTemplateVODataCenter::All()) {
    // The star bounds the row's id from above while the level bounds its limit from below.
    if (row.levelLimit >= level && row.id <= star) return &row;
  }
  return nullptr;
}

Ptr<const HeroTemplateVO> FormAtStar(int32_t first_form, int32_t star) {
  for (const HeroTemplateVO& hero : HeroTemplateVODataCenter::All()) {
    if (hero.baseheroID == first_form && hero.star == star) return &hero;
  }
  return nullptr;
}

std::vector<int32_t> AwakeningList(int32_t id) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(id, true);
  // A hero that is unknown or has no first form stands alone in its list.
  if (!hero || hero->baseheroID <= 0) return {id};
  std::vector<int32_t> list;
  // The search through the list ends a chain that leads back into itself: 1 to 2 to 1 gives 1 and
  // 2.
  for (int32_t next = hero->baseheroID; next > 0 && std::ranges::find(list, next) == list.end();) {
    list.push_back(next);
    const auto form = HeroTemplateVODataCenter::GetTemplateVO(next, true);
    next = form ? form->reincarnationhero : 0;
  }
  return list;
}

int32_t FragmentOfLine(int32_t hero) {
  for (const int32_t form : AwakeningList(hero)) {
    // The earliest line with a fragment wins; for a form 12 the id looked up is 1200.
    if (HeroFragmentTemplateVODataCenter::CheckHasID(FragmentOf(form))) return FragmentOf(form);
  }
  return 0;
}

std::vector<Reward> LevelCosts(int32_t level) {
  constexpr auto kSilver = static_cast<int32_t>(EItemType::Silver);
  std::vector<Reward> costs;
  for (const heroExpTemplateVO& row : heroExpTemplateVODataCenter::All()) {
    // Level 3 takes the rows of levels 1 and 2, but not its own.
    if (row.lv >= level) continue;
    Sum(costs, {row.materialType, row.materialID, row.material});
    Sum(costs, {row.materialType2, row.materialID2, row.material2});
    // Silver uses its kind as its id too, so the amounts of all rows fall into one entry.
    if (row.spendMoney > 0) Sum(costs, {kSilver, kSilver, row.spendMoney});
  }
  return costs;
}

Ptr<const HeroRetrieveTemplateVO> RebirthOf(const HeroTemplateVO& hero) {
  for (const HeroRetrieveTemplateVO& row : HeroRetrieveTemplateVODataCenter::All()) {
    // Despite its name, heroLevel is compared with the star here.
    if (row.factionType == hero.campType && row.heroLevel == hero.star) return &row;
  }
  return nullptr;
}

std::vector<Reward> RebirthReturns(const HeroTemplateVO& hero, const HeroRetrieveTemplateVO& rebirth) {
  std::vector<Reward> list{{static_cast<int32_t>(EItemType::Hero), hero.baseheroID, rebirth.heroNum}};
  for (Reward reward : rebirth.returns()) {
    // A return without a kind is kept and becomes a hero group, unlike in Sum, where it would
    // vanish.
    if (reward.kind <= 0) reward.kind = static_cast<int32_t>(EItemType::MaterialHeroGroup);
    list.push_back(reward);
  }
  return list;
}

int32_t BagPurchases(int32_t places) {
  int32_t count = 1;
  // Rows are numbered from 1 without gaps. If they add 5, 5 and 10 places, 7 places take 2
  // purchases; 0 places still give 1.
  for (int64_t bought = 0; const auto row = HeroBagNumTemplateVODataCenter::GetTemplateVO(count, false);
       ++count) {
    bought += row->addBagNum;
    if (bought >= places) return count;
  }
  // Here `count` is the first id without a row, so one less is the last purchase; an empty table
  // gives 1.
  return std::max(count - 1, 1);  // more places than all purchases give
}

}  // namespace game
