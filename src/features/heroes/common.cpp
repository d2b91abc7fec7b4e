/*
 * Gives the hero screens small helpers for opening the information panel, turning away trial
 * heroes, showing returned rewards, and putting attributes and classes into words. They keep no
 * state between calls, and a caller can use each on its own. The sample pair at the end serves
 * panel samples: one picks a hero, the other computes its grown record.
 */
#include "features/heroes/common.h"

#include <algorithm>

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_values.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/items/reward_popup.h"
#include "data/open_panels.h"
#include "engine/scene/component_class.h"
#include "enums/heroes.h"
#include "features/heroes/public/hero_screens.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroInfoPanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "tables/rules/heroes.h"
#include "widgets/texts/attribute_line.h"

namespace game::heroes {
namespace {

// A button that explains a term of the hero screens with the texts `<topic>_title` and `<topic>_des`.
class HeroTermTip : public Component {
 public:
  void OnTipClick() {
    const std::string& key = topic;
    MUtils::ShowTextTip(TextOf(key + "_title"), TextOf(key + "_des"), &node());
  }

 private:
  Field<std::string> topic{"topic"};
};
const ComponentClass<HeroTermTip, &HeroTermTip::OnTipClick> kTermTipClass;

}  // namespace

void OpenInfo(int64_t heroKey) { Open(panels::HeroInfoPanel, 0, heroKey); }

bool RefusesTrial(const HeroData& hero) {
  if (hero.IsTrial()) Toast("heroTryOut31");
  return hero.IsTrial();
}

void ShowRefund(const Shared<GC_Sys_Reward_Msg>& notice) {
  if (notice && notice->rewardList && !IsPanelActive(panels::UIOrnamentPickPanel))
    CommonRewardPanel::Show(notice->rewardList);
}

std::string AttributeName(EmHeroAttributes attribute) {
  return TextOf(Join("propertyName", static_cast<int32_t>(attribute)));
}

std::string ClassName(const HeroTemplateVO& row) {
  return MUtils::GetHeroTypeName(HeroClassOf(row.heroType));
}

// The lines are told apart by position alone, so the sheet needs at least four. Inactive ones are
// counted too, or a hidden line would shift those after it.
void ShowMainAttributes(const Node& sheet, const HeroAttributeBean& hero) {
  const auto lines = sheet.GetComponentsInChildren<AttributeLine>(Inactive::Include);
  lines[0]->Show(EmHeroAttributes::HP, hero.hp);
  lines[1]->Show(EmHeroAttributes::Attack, hero.attack);
  lines[2]->Show(EmHeroAttributes::PhyDefense, hero.armor);
  lines[3]->Show(EmHeroAttributes::MagDefense, hero.magicResistance);
}

Shared<HeroData> SampleHero() {
  const HeroList& heroes = HeroQueries::GetAllHero();
  FirstOf(heroes);  // a newcomer has none
  // Pairs compare canStar first: a hero with canStar 1 and power 500 beats one with canStar 0 and
  // power 9000.
  return std::ranges::max(heroes, {}, [](const auto& hero) {
    return std::pair(hero->heroTmpl->canStar, hero->heroServerData->fightPower);
  });
}

Bean SampleGrowth(int32_t levels, bool next_star, const Shared<HeroData>& hero) {
  // A copy, so that the player's own record stays as it is.
  const auto grown = MakeShared<HeroAttributeBean>(*hero->heroServerData);
  // Must be computed before lv and heroId change. Only the difference from the later values is
  // added, which keeps what the hero has beyond them: with hp 1200, 1000 before and 1100 after,
  // the result is 1300.
  const auto before = HeroValues::MakeHeroStaticShowData(grown->heroId, grown->lv);
  grown->lv += levels;
  if (next_star) grown->heroId = hero->heroTmpl->nextStar;
  const auto after = HeroValues::MakeHeroStaticShowData(grown->heroId, grown->lv);
  grown->hp += after->hp - before->hp;
  grown->attack += after->attack - before->attack;
  grown->armor += after->armor - before->armor;
  grown->fightPower += after->FightPower - before->FightPower;
  return grown;
}

}  // namespace game::heroes
