/*
 * Works out which skills a hero has, at which level they open and which skill id follows. A hero
 * has seven slots: three skills, three PvP skills and a last one that depends on the star. The
 * levels of a skill are separate ids linked by nextLevelSkillId, and SkillThresholds lists the
 * hero levels that matter for them. The position of a level in that list is the number of links to
 * follow.
 */
#include "data/heroes/hero_skills.h"

#include <array>

#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "enums/heroes.h"
#include "shell/pop_tips.h"
#include "tables/rows/base.h"
#include "tables/rows/skills.h"
#include "tables/rules/heroes.h"
#include "tables/rules/skills.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kSkillsPerKind = 3;
constexpr int32_t kStarSkillSlot = 7;  // opened by the star, not by the level

// All 0 for a hero without skills.
std::array<int32_t, kStarSkillSlot> SkillSlots(int32_t hero) {
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(hero, true);
  if (!row) return {};
  return {row->skill1,    row->skill2,    row->skill3,   row->skillPVP1,
          row->skillPVP2, row->skillPVP3, row->skillPVP4};
}

// Slots count from 1, so slot 4 is skillPVP1 at index 3.
int32_t SkillInSlot(int32_t hero, int32_t slot) { return EntryAt(SkillSlots(hero), slot - 1); }

int32_t SkillAfterSteps(int32_t skill, int32_t steps) {
  for (; steps > 0; --steps) {
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(skill, true);
    // The id reached last is returned even if it has no row, so a caller that needs the row must
    // check for it.
    if (!row) break;
    skill = row->nextLevelSkillId;
  }
  return skill;
}

// Matches the exact level: with thresholds 20 and 40, level 30 is not found.
int32_t IndexOfThreshold(const std::vector<int32_t>& thresholds, int32_t level) {
  return IndexWhere(thresholds, [&](int32_t threshold) { return threshold == level; });
}

bool SkillGrowsInto(int32_t first, int32_t wanted) {
  std::vector<int32_t> seen;
  // The ids already seen end the walk if the links form a circle.
  for (int32_t skill = first; skill > 0 && !Contains(seen, skill);) {
    if (skill == wanted) return true;
    seen.push_back(skill);
    const auto row = SkillTemplateVODataCenter::GetTemplateVO(skill, false);
    skill = row ? row->nextLevelSkillId : 0;
  }
  return false;
}

}  // namespace

bool HeroSkills::IsHeroSkillOpen(int32_t heroId, int32_t heroLv, int32_t skillIndex) {
  const int32_t skill = SkillInSlot(heroId, skillIndex);
  if (skill == 0) return false;
  if (skillIndex == kStarSkillSlot) {
    const int32_t star = HeroQueries::GetHeroStarByHeroId(heroId);
    return star > StaticDataCenter::GetConstVO()->upStar_SheetOutLook_Start &&
           StarOpens(star, EmGrowUpNewStarOpenType::OpenSkill);
  }
  if (!SkillUpTemplateVODataCenter::GetTemplateVO(skill, true)) {
    UIPopTipsManager::PopText(Join("Can't find SkillUpTemplateVO where skillId = ", skill));
    return false;
  }
  const auto thresholds = SkillThresholds(skill);
  // The level must be above the first threshold: with 20 the skill is closed at level 20 and open
  // at 21.
  return !thresholds.empty() && thresholds.front() < heroLv;
}

int32_t HeroSkills::GetSkillOpenLv(int32_t heroId, int32_t skillIndex) {
  // The star slot counts as no skill here, since no level opens it, and gives 0.
  const int32_t skill = skillIndex == kStarSkillSlot ? 0 : SkillInSlot(heroId, skillIndex);
  return skill == 0 ? 0 : SkillOpenLevel(skill);
}

int32_t HeroSkills::GetSkillIDByHeroLv(int32_t skillId, int32_t heroLv) {
  return skillId == 0 ? 0 : SkillAtHeroLevel(skillId, heroLv);
}

std::optional<int32_t> HeroSkills::GetNextLvCanOpenSkill(int32_t curryLv, int32_t skillId) {
  const int32_t steps = skillId < 1 ? -1 : IndexOfThreshold(SkillThresholds(skillId), curryLv);
  if (steps < 0) return std::nullopt;
  // With thresholds 20 and 40, level 20 gives the skill itself, level 40 the one after it, and
  // level 30 nothing.
  return SkillAfterSteps(skillId, steps);
}

int32_t HeroSkills::GetLvUpSkillID(int32_t curryLv, int32_t skillId) {
  const auto thresholds = SkillThresholds(skillId);
  const int32_t steps = IndexOfThreshold(thresholds, curryLv);
  // A level that is no threshold is not refused here: it follows one link per threshold, so two
  // for 20 and 40.
  return SkillAfterSteps(skillId, steps < 0 ? static_cast<int32_t>(thresholds.size()) : steps);
}

HeroSkills::OpenedSkill HeroSkills::GetHeroDifOpenSkill(int32_t heroId, int32_t heroLv) {
  const auto slots = SkillSlots(heroId);
  OpenedSkill opened;
  for (int32_t slot = 0; slot < 2 * kSkillsPerKind && opened.openSkillId == 0; ++slot) {
    if (const auto skill = GetNextLvCanOpenSkill(heroLv, EntryAt(slots, slot))) {
      // Holds the id, the place among its kind and the kind, both from 1: index 4, skillPVP2,
      // gives place 2 of kind 2.
      opened = {*skill, slot % kSkillsPerKind + 1, slot / kSkillsPerKind + 1};
    }
  }
  return opened;
}

int32_t HeroSkills::GetSkillIDBeforLvUp(int32_t heroId, int32_t skillId) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  std::vector<int32_t> seen;
  // Walks from the base form along nextStar and returns the first slot skill whose chain contains
  // skillId. The ids already seen stop a circle of forms.
  for (int32_t id = hero ? hero->baseheroID : 0; id > 0 && !Contains(seen, id);) {
    seen.push_back(id);
    const auto form = HeroTemplateVODataCenter::GetTemplateVO(id, true);
    if (!form || !HeroSkillTemplateVODataCenter::GetTemplateVO(id, true)) break;
    for (const int32_t first : SkillSlots(id)) {
      if (SkillGrowsInto(first, skillId)) return first;
    }
    id = form->nextStar;
  }
  return 0;
}

int32_t HeroSkills::GetHeroPvpSkill4IdByHeroId(int32_t heroId) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  const int32_t first = hero ? SkillInSlot(heroId, kStarSkillSlot) : 0;
  if (first == 0) return 0;
  // The value for the star counts from 1: a value of 3 follows two links, and 1 keeps the first
  // skill.
  const int32_t skill =
      SkillAfterSteps(first, ValueOfStar(hero->star, EmGrowUpNewStarOpenType::OpenSkill) - 1);
  // The walk can end on an id without a row, which is reported as 0.
  return SkillTemplateVODataCenter::GetTemplateVO(skill, true) ? skill : 0;
}

}  // namespace game
