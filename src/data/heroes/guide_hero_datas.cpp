/*
 * Builds hero records from the guide tables and keeps them in a list. CreateHeroServerDataByID
 * looks for a kept record first and builds one only if there is none.
 * CreateHeroAttributeBeanFromTemplate can be called alone too: its record is then not kept, but
 * its keys still come from the shared counter.
 */
#include "data/heroes/guide_hero_datas.h"

#include "core/lifetime.h"
#include "data/heroes/hero_skills.h"
#include "data/lists.h"
#include "protocol/common.h"
#include "tables/rows/guide.h"
#include "tables/rows/skills.h"

namespace game {
namespace {

struct GuideHeroes {
  std::vector<Shared<HeroAttributeBean>> heroServerDataList;
  // The next free key. A first hero with three skills takes 1 and gives its skills 2, 3 and 4.
  int32_t heroKey = 1;
};
PerLogin<GuideHeroes> guide_heroes;

void CopyGuideValues(const GuideHeroTemplateVO& row, HeroAttributeBean& hero) {
  hero.heroId = row.heroID;
  hero.stepLv = row.tier;
  hero.lv = row.lv;
  hero.exp = row.exp;
  hero.fightPower = row.fightPower;
  hero.hp = row.hp;
  hero.attack = row.attack;
  hero.attackSpeed = row.attackSpeed;
  hero.armor = row.armor;
  hero.magicResistance = row.magicResistance;
  hero.hit = row.hit;
  hero.dodge = row.dodge;
  hero.crit = row.crit;
  hero.critDamage = row.critDamage;
  hero.tenacity = row.tenacity;
  hero.block = row.block;
  hero.rudov = row.rudov;
}

}  // namespace

void GuideHeroDatas::CreateHeroServerDataByID(int32_t heroId) {
  if (GetHeroServerData(heroId)) return;
  if (auto hero = CreateHeroAttributeBeanFromTemplate(heroId))
    guide_heroes->heroServerDataList.push_back(std::move(hero));
}

Shared<HeroAttributeBean> GuideHeroDatas::GetHeroServerData(int32_t heroId) {
  return FirstWhere(guide_heroes->heroServerDataList,
                    [&](const auto& hero) { return hero->heroId == heroId; });
}

Shared<HeroAttributeBean> GuideHeroDatas::CreateHeroAttributeBeanFromTemplate(int32_t heroId) {
  const auto row = GuideHeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  const auto skills = HeroSkillTemplateVODataCenter::GetTemplateVO(heroId, true);
  // Checked before a key is drawn, so a hero without its rows uses none up.
  if (!row || !skills) return nullptr;
  auto hero = MakeShared<HeroAttributeBean>();
  hero->key = guide_heroes->heroKey++;
  CopyGuideValues(*row, *hero);
  const auto add = [&](int32_t skill) {
    // The skill's id depends on the hero's level, so the values must be copied before. A key is
    // spent even if AddSkill turns the id down.
    AddSkill(*hero, HeroSkills::GetSkillIDByHeroLv(skill, hero->lv), guide_heroes->heroKey++);
  };
  add(skills->skill1);
  for (const int32_t skill : {skills->skill2, skills->skill3, skills->skill4, skills->skill5}) {
    if (skill > 0) add(skill);
  }
  return hero;
}

void GuideHeroDatas::AddSkill(HeroAttributeBean& bean, int32_t skillID, int32_t skillKey) {
  if (skillID < 1) return;
  // The list is made with the first skill and stays unset until then.
  if (!bean.heroSkillList) bean.heroSkillList = MakeShared<List<Shared<HeroSkill>>>();
  HeroSkill& skill = *bean.heroSkillList->emplace_back(MakeShared<HeroSkill>());
  skill.key = skillKey;
  skill.skillId = skillID;
}

}  // namespace game
