/*
 * Computes a hero's figures from the tables. AttributesOf gives the base values for a hero, his
 * star and his level; the methods turn these into the attack for tower battles, or into a display
 * record whose fields then feed the fight power. For the tower attack, the registered gear kinds
 * and the hero's server record add their shares to that base.
 */
#include "data/heroes/hero_values.h"

#include "data/heroes/gear_kind.h"
#include "data/heroes/hero_queries.h"
#include "engine/base/math.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kBaseCritDamage = 15000;  // only what lies above it counts as power

// Member pointers pair an attribute with its weight column, so one loop in GetHeroPower can sum
// them. An attribute without a row here adds nothing to that sum.
struct PowerTerm {
  int32_t HeroStaticData::*value;
  int64_t constantTemplateVO::*weight;
};
constexpr PowerTerm kPowerTerms[] = {
    {&HeroStaticData::hp, &constantTemplateVO::hpdefcorrect},
    {&HeroStaticData::attack, &constantTemplateVO::atkcorrect},
    {&HeroStaticData::armor, &constantTemplateVO::pdefcorrect},
    {&HeroStaticData::magicResistance, &constantTemplateVO::mdefcorrect},
    {&HeroStaticData::crit, &constantTemplateVO::critcorrect},
    {&HeroStaticData::hit, &constantTemplateVO::hitcorrect},
    {&HeroStaticData::tenacity, &constantTemplateVO::tenacitycorrect},
    {&HeroStaticData::dodge, &constantTemplateVO::dodgecorrect},
    {&HeroStaticData::realDamage, &constantTemplateVO::damcorrect},
    {&HeroStaticData::realAvoid, &constantTemplateVO::undamcorrect},
    {&HeroStaticData::block, &constantTemplateVO::blockcorrect},
    {&HeroStaticData::rudov, &constantTemplateVO::stormcorrect},
};

}  // namespace

// The unnamed step is ignored and the star comes from the table row. A key without a hero of the
// player gives the bare base for `heroLv`.
int32_t HeroValues::GetHeroKXAttack(int32_t heroId, int32_t, int32_t heroLv, int64_t heroKey,
                                    bool isModuleAddtion) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  if (!row) return 0;
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  // This record already holds the full attack, so it must return before base and pieces are added,
  // whatever `isModuleAddtion` says.
  if (hero && hero->heroServerData->sourceId == kLabyrinthHeroSource) return hero->heroServerData->kxAttack;
  // The additions are whole numbers, so the base can be rounded before them.
  int64_t attack = AttributesOf(heroId, row->star, heroLv).KXattack;
  if (hero && heroKey > 0) {
    for (const GearKind& kind : Registered<GearKind>::All()) {
      if (kind.tower_attack) attack += kind.tower_attack(*hero, row->campType);
    }
    if (isModuleAddtion) attack += hero->heroServerData->kxAttack;
  }
  return TruncTo<int32_t>(static_cast<double>(attack));
}

// Unlike GetHeroKXAttack, this takes level and star from the hero himself and adds the record's
// share without being asked.
int32_t HeroValues::TowerAttack(const HeroData& hero) {
  const HeroAttributeBean& record = *hero.heroServerData;
  if (record.sourceId == kLabyrinthHeroSource) return record.kxAttack;  // which is all of it
  if (!hero.heroTmpl) return 0;
  int64_t attack = AttributesOf(record.heroId, hero.heroTmpl->star, record.lv).KXattack + record.kxAttack;
  for (const GearKind& kind : Registered<GearKind>::All()) {
    if (kind.tower_attack) attack += kind.tower_attack(hero, hero.heroTmpl->campType);
  }
  return TruncTo<int32_t>(static_cast<double>(attack));
}

int32_t HeroValues::TowerAttack(const HeroAttributeBean& record) {
  return TowerAttack(HeroData(MakeShared<HeroAttributeBean>(record)));
}

int64_t HeroValues::GetHeroPower(const Shared<HeroStaticData>& data) {
  const auto weights = StaticDataCenter::GetConstVO();
  // Without the row of constants, or with a divisor of 0, the power is 0 instead of a division by
  // zero.
  if (!data || !weights || weights->fightpowercorrect == 0) return 0;
  int64_t sum = 0;
  // The weights are 64 bits wide, so each product is formed in 64 bits as well.
  for (const PowerTerm& term : kPowerTerms) sum += (*data).*term.value * (*weights).*term.weight;
  // A critDamage of 18000 counts as 3000. One of 14000 counts as 0, as it would otherwise lower
  // the power.
  const double crit_damage = std::max(data->critDamage - double{kBaseCritDamage}, 0.0);
  // Kept in floating point, so that the fraction left by `chance` survives until the final
  // truncation.
  const double crit = crit_damage * static_cast<double>(weights->criticaldamagecorrect) / weights->chance;
  return TruncTo<int64_t>((crit + static_cast<double>(sum)) /
                          static_cast<double>(weights->fightpowercorrect));
}

Shared<HeroStaticData> HeroValues::MakeHeroStaticShowData(int32_t heroId, int32_t heroLv) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  if (!row) return nullptr;
  const HeroAttributes values = AttributesOf(heroId, row->star, heroLv);
  auto data = MakeShared<HeroStaticData>();
  data->HeroId = heroId;
  data->HeroTempl = row;
  data->Lv = heroLv;
  data->hp = values.hp;
  data->kxAttack = values.KXattack;
  data->attack = values.attack;
  data->armor = values.armor;
  data->magicResistance = values.magicResistance;
  data->hit = values.hit;
  data->dodge = values.dodge;
  data->crit = values.crit;
  data->critDamage = values.critDamage;
  data->tenacity = values.tenacity;
  data->block = values.block;
  data->rudov = values.rudov;
  // Has to come last, as GetHeroPower reads the fields filled above.
  data->FightPower = GetHeroPower(data);
  return data;
}

bool HeroValues::IsHeightStarUnLock(EmGrowUpNewStarOpenType openType, int32_t heroStar) {
  return StarOpens(heroStar, openType);
}

}  // namespace game
