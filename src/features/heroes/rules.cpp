/*
 * Decides for the hero screens which tabs are open, what stands before the next level and what it
 * brings, and how a skill's later levels are described. The functions keep no state: they read the
 * hero, the tables and the player's data and return plain values. NextLevelGain builds on
 * NextLevelStep and on SharesOf, so a change to either shows in the previewed numbers.
 */
#include "features/heroes/rules.h"

#include <algorithm>

#include "core/numbers.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/resonance/resonance_crystal.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/heroes/common.h"
#include "features/heroes/shares.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"

namespace game::heroes {
namespace {

constexpr int64_t kWhole = 10000;  // shares are ten-thousandths, and round up

bool HasSkins(const HeroTemplateVO& row) {
  const auto advice = HeroRecommendTemplateVODataCenter::GetTemplateVO(row.baseheroID, false);
  return advice && advice->skin != 0;
}

}  // namespace

int64_t NeighbourKey(std::span<const int64_t> keys, int64_t key, int direction) {
  const auto found = std::ranges::find(keys, key);
  if (found == keys.end()) return 0;
  // The index is signed, so a step below the first key ends the loop. The direction must not be 0,
  // which would never move on. With keys 11, 12 and 13, of which 12 is not owned, going up from 11
  // gives 13.
  for (auto i = found - keys.begin() + direction; i >= 0 && i < std::ssize(keys); i += direction) {
    if (HeroQueries::GetHeroDataByHeroKey(keys[i])) return keys[i];
  }
  return 0;
}

bool IsTabOpen(int32_t tab, const HeroData& hero) {
  switch (tab) {
    case kSoulGearTab: return RoleDataCenter::IsOpenYuHunFunction(hero.heroServerData->lv);
    case kStarUpTab: return HeroGrowth::HasStarUpPage(*hero.heroTmpl);
    case kSkinTab: return HasSkins(*hero.heroTmpl) && RoleDataCenter::IsFunctionOpened(EmFunctionID::Skin);
    // A number that is no tab, kTabCount included, counts as closed.
    default: return tab == kAttributeTab || tab == kEquipmentTab || tab == kBondTab;
  }
}

LevelStep NextLevelStep(const HeroData& hero) {
  const int32_t level = hero.heroServerData->lv;
  // Only the limit of the hero's own star counts; a lower star's would hold it below its cap.
  if (level >= HeroGrowth::GetHeroMaxLevel(hero.heroTmpl->heroID)) return {LevelStep::kAtCap};
  const auto row = heroExpTemplateVODataCenter::GetTemplateVO(level, false);
  if (!row) return {};
  // The second material needs its type, id and amount; with one of them 0 the step is plain.
  const bool advance = row->materialType2 != 0 && row->materialID2 != 0 && row->material2 != 0;
  return {advance ? LevelStep::kAdvance : LevelStep::kPlain, row};
}

HeroAttributes NextLevelGain(const HeroData& hero) {
  const bool lent = hero.IsTrial() || ResonanceCrystalDataCenter::JudgeHeroInTheSlot(hero.Key());
  // The row is null both at the cap and when the table has none, so one test covers both.
  if (lent || !NextLevelStep(hero).row) return {};
  const HeroTemplateVO& row = *hero.heroTmpl;
  const int32_t level = hero.heroServerData->lv;
  const HeroAttributes now = AttributesOf(row.heroID, row.star, level),
                       next = AttributesOf(row.heroID, row.star, level + 1);
  const std::vector<Share> shares = SharesOf(hero);
  using enum EmHeroAttributes;
  const auto part = [](int64_t value, int64_t share) { return (value * share + kWhole - 1) / kWhole; };
  const auto gain = [&](int32_t HeroAttributes::*value, EmHeroAttributes own, EmHeroAttributes percentage) {
    // Each share is rounded at both levels before subtracting, which differs from rounding the
    // difference. From 101 to 105 with a share of 1000, it adds 11 - 11 and the gain is 4; a tenth
    // of the difference, rounded up, would make it 5.
    int64_t sum = next.*value - now.*value;
    for (const auto& [attribute, share] : shares) {
      if (EmHeroAttributes{attribute} == own || EmHeroAttributes{attribute} == percentage)
        sum += part(next.*value, share) - part(now.*value, share);
    }
    return static_cast<int32_t>(sum);
  };
  // Both kinds of attack take ATTACKPERCENT, so one such share raises the two of them.
  return {.hp = gain(&HeroAttributes::hp, HP, HPPERCENT),
          .KXattack = gain(&HeroAttributes::KXattack, KXAttack, ATTACKPERCENT),
          .attack = gain(&HeroAttributes::attack, Attack, ATTACKPERCENT),
          .armor = gain(&HeroAttributes::armor, PhyDefense, ARMORPERCENT)};
}

std::vector<SkillLevelLine> SkillLevelLines(const SkillUpTemplateVO& row, int32_t base_level, bool is_open,
                                            int32_t hero_level) {
  const std::vector<int32_t> levels = MUtils::SplitToIntList(row.SkillUpLevel, ",");
  std::vector<SkillLevelLine> lines;
  bool hinted = false;
  for (const std::string_view key :
       {row.LevelDescribe2, row.LevelDescribe3, row.LevelDescribe4, row.LevelDescribe5}) {
    // Counts the lines made so far, so an empty description leaves no gap in the levels.
    const auto i = static_cast<int32_t>(lines.size());
    if (key.empty() || i >= row.LevelDescribeLock) continue;
    SkillLevelLine& line = lines.emplace_back(SkillLevelLine{i + base_level + 1, key});
    if (!is_open || i + 1 >= std::ssize(levels)) continue;
    // The first number of the list is skipped, and a level is reached only above its number. With
    // "1,40,80,120", base level 1 and a hero of level 60, skill level 2 is reached, level 3 hints
    // at 81, and level 4 gets no hint because only the first unreached line has one.
    line.reached = levels[i + 1] < hero_level;
    if (!line.reached && !std::exchange(hinted, true)) line.hint_level = levels[i + 1] + 1;
  }
  return lines;
}

}  // namespace game::heroes
