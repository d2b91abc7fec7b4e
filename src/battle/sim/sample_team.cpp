/*
 * Builds a battle's starting data without a player account. SampleSetup picks a team and a level
 * span by the wave's chapter, scales the level by the wave's place in the chapter, and lets an
 * elite or nightmare wave replace that level. SampleHero then turns each hero id into a filled
 * attribute bean from the static tables.
 */
#include "battle/sim/sample_team.h"

#include "enums/battle.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/rules/heroes.h"
#include "tables/rules/skills.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

struct SampleChapter {
  int32_t firstLevel, lastLevel;       // of the heroes, at the chapter's first and tenth wave
  int32_t eliteLevel, nightmareLevel;  // those waves open much later
  std::vector<int32_t> heroes;         // ids of HeroTemplateVO
};

SampleChapter SampleChapterOf(int32_t waveId) {
  switch (LevelOfWave(waveId)) {  // 101 is the first chapter
    case 102: return {13, 26, 31, 55, {10182, 10093, 10153, 10052, 10303, 10023}};
    case 103: return {26, 50, 60, 72, {10183, 10094, 10154, 10034, 10053, 10303, 10023}};
    default: return {1, 9, 21, 45, {10182, 10093, 10153, 10052}};
  }
}

}  // namespace

HeroEntry SampleHero(int32_t heroId, int32_t level, int64_t key) {
  const HeroTemplateVO& row = *StaticDataCenter::GetHeroTemplate(heroId);
  const HeroAttributes own = AttributesOf(heroId, row.star, level);
  const auto bean = MakeShared<HeroAttributeBean>();
  bean->key = key;
  bean->heroId = heroId;
  bean->lv = level;
  bean->hp = own.hp;
  bean->attack = own.attack;
  bean->attackSpeed = row.attackSpeed;
  bean->armor = own.armor;
  bean->magicResistance = own.magicResistance;
  bean->hit = own.hit;
  bean->dodge = own.dodge;
  bean->crit = own.crit;
  bean->critDamage = row.critDamage;
  bean->tenacity = own.tenacity;
  bean->block = own.block;
  bean->rudov = own.rudov;
  for (const int32_t id : HeroSkillTemplateVODataCenter::GetTemplateVO(heroId, true)->skills()) {
    // An id of 0 is an empty place in the row. A skill that opens above `level` is left out, so a
    // hero of low level gets fewer skills than its row lists.
    if (id > 0 && SkillOpenLevel(id) <= level)
      bean->heroSkillList->emplace_back(MakeShared<HeroSkill>())->skillId = id;
  }
  return {.roleKey = kSampleRoleKey, .xyKey = key, .attack = own.KXattack, .heroBean = bean};
}

BattleSetup SampleSetup(int32_t waveId, Level level, uint64_t seed) {
  BattleSetup setup;
  setup.seed = seed;
  setup.waveId = waveId;
  setup.level = std::move(level);
  setup.roleKey = kSampleRoleKey;
  const SampleChapter chapter = SampleChapterOf(waveId);
  // The clamp keeps the level between firstLevel and lastLevel for wave numbers outside 1 to 10.
  const int32_t progress = std::clamp(NumberInLevel(waveId) - 1, 0, 9);
  // Multiplies before it divides, since progress / 9 in whole numbers would be 0 up to the ninth
  // wave. In chapter 102 the fifth wave has progress 4 and gives 13 + 13 * 4 / 9 = 18.
  int32_t hero_level = chapter.firstLevel + (chapter.lastLevel - chapter.firstLevel) * progress / 9;
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveId, false);
  // A wave without a row here counts as a normal one.
  const auto kind = wave ? static_cast<BattleXtreme>(wave->isXtreme) : BattleXtreme::NORMAL;
  if (kind == BattleXtreme::ELITE) hero_level = chapter.eliteLevel;
  if (kind == BattleXtreme::NIGHTMARE) hero_level = chapter.nightmareLevel;
  // The bool becomes 0 or 1, so a listed 10182 is sent as 10183 in a nightmare wave.
  const int32_t more_stars = kind == BattleXtreme::NIGHTMARE;  // a hero's id ends in its stars
  for (const int32_t id : chapter.heroes)
    setup.heroes.push_back(SampleHero(id + more_stars, hero_level, std::ssize(setup.heroes) + 1));
  return setup;
}

}  // namespace game::battle
