/*
 * Shows how a hero's values change, either as lines of old and new values, which can also count
 * up, or as gains and losses that float away. Both ways take two Growth arrays indexed by
 * GrowthValue and find their labels in kGrowthKinds by the same index. GrowthOf makes such an
 * array from a hero's record, so a caller takes one before the change and one after it.
 */
#include "features/heroes/growth_lines.h"

#include <algorithm>

#include "data/heroes/hero_values.h"
#include "data/items/quality.h"
#include "data/soul_gear/soul_gear.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "enums/heroes.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/number_effect.h"
#include "protocol/common.h"
#include "shell/texts.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/attribute_line.h"

namespace game::heroes {
namespace {

const ComponentClass<GrowthLines> kGrowthLinesClass;
const ComponentClass<HeroAttributeChangingAnimation> kChangeAnimationClass;

// A row with an attribute is drawn through that attribute. One without it uses its key and image
// instead.
struct GrowthKind {
  std::string_view key;
  EmHeroAttributes attribute = EmHeroAttributes::None;
  int32_t image = 0;  // of what is no attribute
};
// The rows must follow the order of GrowthValue, since they are found by index. The keys of the
// attribute rows are used too, by the floating animation.
constexpr GrowthKind kGrowthKinds[kGrowthValues] = {
    {"Heroes_Level", EmHeroAttributes::None, AttributeLine::kLevelImage},
    {"Heroes_Power", EmHeroAttributes::None, AttributeLine::kPowerImage},
    {"Id_HeroInfo_KXAttack", EmHeroAttributes::KXAttack},
    {"Id_General_Attack", EmHeroAttributes::Attack},
    {"Id_General_Hp", EmHeroAttributes::HP},
    {"Id_General_PhyDefense", EmHeroAttributes::PhyDefense}};

}  // namespace

void ShowGrownHero(UIModel& guest, UILabel& name, int32_t hero_id) {
  const auto hero = StaticDataCenter::GetHeroTemplate(hero_id);
  StandHero(guest, hero_id);
  name.SetText(hero ? TextOf(hero->nameType) : "");
}

Growth GrowthOf(const HeroAttributeBean& hero) {
  // The totals of the worn pieces are added to attack, health and armour only. Level, power and
  // tower attack go in without them.
  const HeroYuHunData gear = TotalsOfWornYuHun(YuHunDataCenter::GetHeroYuHunDic(hero.key));
  return {
      hero.lv,           hero.fightPower,         HeroValues::TowerAttack(hero), hero.attack + gear.attack,
      hero.hp + gear.hp, hero.armor + gear.armor,
  };
}

void GrowthLines::Show(const Growth& before, const Growth& after) {
  // Lines are matched to values by position, so the node needs at least kGrowthValues of them, in
  // the order of the enum.
  const auto lines = node().GetComponentsInChildren<AttributeLine>(Inactive::Include);
  for (size_t i = 0; i < kGrowthValues; ++i) {
    if (kGrowthKinds[i].attribute != EmHeroAttributes::None) {
      lines[i]->Show(kGrowthKinds[i].attribute, before[i], after[i]);
    } else {
      lines[i]->Show(TextOf(kGrowthKinds[i].key), Format("{0:N0}", before[i]),
                     after[i] == before[i] ? "" : Format("{0:N0}", after[i]), kGrowthKinds[i].image);
    }
  }
}

void GrowthLines::CountUp(const Growth& before, const Growth& after) {
  // An earlier count must end first, or two routines would write to the same lines.
  StopRoutines();
  StartRoutine(Roll(before, after));
}

// Takes copies, because the routine goes on over later frames, when the caller's arrays may be
// gone.
Routine GrowthLines::Roll(Growth before, Growth after) {
  // The wait stands in the loop's last clause, so the first step shows at once. The test for the
  // end comes after Show, so the final values are drawn before the loop stops.
  for (Growth shown = before;; co_await NextFrame()) {
    for (size_t i = 0; i < kGrowthValues; ++i) {
      if (shown[i] != after[i])
        shown[i] = std::llround(RollStep(static_cast<double>(shown[i]), static_cast<double>(after[i])));
    }
    Show(before, shown);
    if (shown == after) break;
  }
}

void HeroAttributeChangingAnimation::Play(const Growth& before, const Growth& after) {
  Stop();
  // Starts at the tower attack and so leaves out level and power. That leaves four values, and
  // more labels than that would run past the arrays.
  size_t i = kTowerAttack;
  for (UILabel* line : node().GetComponentsInChildren<UILabel>(Inactive::Include)) {
    const int64_t change = after[i] - before[i];
    // A gain gets its plus here, while a loss brings its own minus: 1200 to 1350 reads "+150", and
    // the way back "-150".
    line->SetText(MUtils::Colored(
        change > 0 ? palette::kGain : palette::kLack,
        Join(TextOf(kGrowthKinds[i++].key), "  ", change > 0 ? "+" : "", Format("{0:N0}", change))));
    line->node().SetActive(change != 0);
  }
  node().SetActive(true);
  StartRoutine(Rise());
}

void HeroAttributeChangingAnimation::Stop() {
  StopRoutines();
  node().SetActive(false);
}

Routine HeroAttributeChangingAnimation::Rise() {
  constexpr float kFadeIn = 0.1f, kRest = 0.6f, kRise = 0.5f, kWay = 70;
  Routine rising = Over(kRest + kRise, [this](float done) {
    // The whole takes 1.1 seconds. Opacity climbs from 0.7 to 1 in the first 0.1, and the text
    // rests until 0.6. Then it rises 70 units while it fades: at 0.85 seconds risen is 0.5, which
    // gives half the opacity and a height of 35.
    const float time = done * (kRest + kRise), risen = std::max(0.0f, time - kRest) / kRise;
    attrsTable->SetAlpha(std::min(0.7f + 0.3f * time / kFadeIn, 1 - risen));
    attrsTable->node().SetPosition({0, kWay * risen, 0});
  });
  co_await std::move(rising);
  // Also ends IsPlaying(), which reads the node's active state.
  node().SetActive(false);
}

}  // namespace game::heroes
