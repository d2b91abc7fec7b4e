/*
 * Lists a hero's attributes, taken either from an owned hero's record or from static data. Both
 * SetData overloads gather their numbers into one HeroAttributeBean and end in ShowValues, which
 * pairs the AttributeLines below the node with the entries of kShownAttributes by position. An
 * owned hero's soul gear is added on the way by WithSoulGear, while static data goes in without
 * it.
 */
#include "widgets/heroes/hero_attributes.h"

#include "data/heroes/hero_values.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "enums/heroes.h"
#include "shell/texts.h"
#include "tables/static_data_center.h"
#include "widgets/items/item_marks.h"
#include "widgets/texts/attribute_line.h"

namespace game {
namespace {

const ComponentClass<HeroAttributeCtrl> kHeroAttributeClass;

// A null value stands for the tower attack, which reaches ShowValues as a separate argument; a
// null gain means that the next level adds nothing to show.
struct ShownAttribute {
  EmHeroAttributes kind;
  int32_t HeroAttributeBean::*value;
  bool is_chance = false;
  int32_t HeroAttributes::*gain = nullptr;
};
// The order is that of the lines on screen: moving an entry changes what a line shows, and a piece
// with four lines gets the first four.
constexpr ShownAttribute kShownAttributes[] = {
    {EmHeroAttributes::KXAttack, nullptr, false, &HeroAttributes::KXattack},
    {EmHeroAttributes::Attack, &HeroAttributeBean::attack, false, &HeroAttributes::attack},
    {EmHeroAttributes::HP, &HeroAttributeBean::hp, false, &HeroAttributes::hp},
    {EmHeroAttributes::PhyDefense, &HeroAttributeBean::armor, false, &HeroAttributes::armor},
    {EmHeroAttributes::HOLYDAMAGE, &HeroAttributeBean::hoktDamage},
    {EmHeroAttributes::HOLYDEFENSE, &HeroAttributeBean::holyDefense},
    {EmHeroAttributes::Dodge, &HeroAttributeBean::dodge, true},
    {EmHeroAttributes::HitRate, &HeroAttributeBean::hit, true},
    {EmHeroAttributes::Critical, &HeroAttributeBean::crit, true},
    {EmHeroAttributes::CRITICALDAMAGE, &HeroAttributeBean::critDamage, true},
    {EmHeroAttributes::Tenacity, &HeroAttributeBean::tenacity, true},
    {EmHeroAttributes::Parry, &HeroAttributeBean::block, true},
    {EmHeroAttributes::Rudov, &HeroAttributeBean::rudov, true},
    {EmHeroAttributes::SPEED, &HeroAttributeBean::speed},
    {EmHeroAttributes::VAMPIRE, &HeroAttributeBean::suckBlood, true},
    {EmHeroAttributes::REBOUNDDAMAGE, &HeroAttributeBean::thorns, true},
    {EmHeroAttributes::ANGERRECOVER, &HeroAttributeBean::angerBack, true},
    {EmHeroAttributes::DOUBLEHIT, &HeroAttributeBean::doubleHit, true}};

// Keyed by position, so a later record for the same position replaces an earlier one; records that
// give no gear are skipped.
WornYuHun SoulGearOf(const List<Shared<YuhunInfoBean>>& records) {
  WornYuHun worn;
  for (const auto& record : records) {
    if (const auto gear = MakeYuHunData(record)) worn[gear->templateData->position] = gear;
  }
  return worn;
}

// The total is a copy, so the hero's own record stays as it was; fields not named here, such as
// dodge, pass through unchanged.
HeroAttributeBean Sum(HeroAttributeBean total, const HeroYuHunData& gear) {
  total.hp += gear.hp;
  total.armor += gear.armor;
  total.attack += gear.attack;
  total.speed += gear.speed;
  total.suckBlood += gear.suckBlood;
  total.thorns += gear.thorns;
  total.angerBack += gear.angerBack;
  total.doubleHit += gear.doubleHit;
  return total;
}

}  // namespace

HeroAttributeBean WithSoulGear(const HeroData& hero) {
  // A shownSoulGear list takes precedence even when it is empty, which then means no gear; without
  // one, the worn gear is looked up by the hero's key.
  return Sum(*hero.heroServerData,
             TotalsOfWornYuHun(hero.shownSoulGear ? SoulGearOf(*hero.shownSoulGear)
                                                  : YuHunDataCenter::GetHeroYuHunDic(hero.Key())));
}

std::string ChanceText(int32_t chance) {
  // A chance of 1234 is the fraction 0.1234 and reads 12.34%.
  return Format("{0:N2}%", StaticDataCenter::GetPercent(chance) * 100);
}

void HeroAttributeCtrl::SetData(const HeroData& hero, const HeroAttributes& gain) {
  ShowValues(WithSoulGear(hero), HeroValues::TowerAttack(hero), gain);
}

void HeroAttributeCtrl::SetData(const HeroStaticData& data) {
  // suckBlood, thorns and doubleHit are not filled from the static data and keep the defaults of a
  // new HeroAttributeBean.
  HeroAttributeBean values;
  values.hp = data.hp;
  values.attack = data.attack;
  values.armor = data.armor;
  values.hoktDamage = data.hoktDamage;
  values.holyDefense = data.holyDefense;
  values.dodge = data.dodge;
  values.hit = data.hit;
  values.crit = data.crit;
  values.critDamage = data.critDamage;
  values.tenacity = data.tenacity;
  values.block = data.block;
  values.rudov = data.rudov;
  values.angerBack = data.angerBack;
  values.speed = data.speed;
  ShowValues(values, data.kxAttack);
}

void HeroAttributeCtrl::ShowValues(const HeroAttributeBean& values, int32_t towerAttack,
                                   const HeroAttributes& gain) {
  const auto lines = node().GetComponentsInChildren<AttributeLine>(Inactive::Include);
  for (size_t i = 0; i < std::min(lines.size(), std::size(kShownAttributes)); ++i) {
    const auto& [kind, member, is_chance, gain_member] = kShownAttributes[i];
    const int32_t value = member ? values.*member : towerAttack;
    if (is_chance) {
      lines[i]->Show(TextOf(Join("propertyName", static_cast<int32_t>(kind))), ChanceText(value), "",
                     MUtils::GetAttrIconID(kind));
    } else {
      // The line gets the value now and after the gain: 500 with a gain of 20 gives 500 and 520,
      // without a gain 500 twice.
      lines[i]->Show(kind, value, value + (gain_member ? gain.*gain_member : 0));
    }
  }
}

}  // namespace game
