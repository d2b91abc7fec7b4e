#pragma once

#include <array>

#include "engine/ui/label.h"
#include "engine/ui/widget.h"
#include "features/heroes/common.h"
#include "protocol/common.h"
#include "widgets/stage/model.h"

namespace game::heroes {

// The values that growth changes, in the order in which the screens list them.
enum GrowthValue { kLevel, kPower, kTowerAttack, kAttack, kHealth, kDefence, kGrowthValues };
using Growth = std::array<int64_t, kGrowthValues>;
// As the hero's page shows them, with what the soul stones add.
Growth GrowthOf(const HeroAttributeBean& hero);

// "Now and next" for each of them. The piece is `GrowthLines`.
class GrowthLines : public Component {
 public:
  void Show(const Growth& before, const Growth& after);
  void CountUp(const Growth& before, const Growth& after);

 private:
  Routine Roll(Growth before, Growth after);
};

// Stands the hero behind the edge of a dialog about his growth, and writes his name.
void ShowGrownHero(UIModel& guest, UILabel& name, int32_t hero_id);

// The gains and losses of a change, which appear over the hero, rise and fade.
class HeroAttributeChangingAnimation : public Component {
 public:
  void Play(const Growth& before, const Growth& after);
  void Stop();
  bool IsPlaying() const { return node().IsActive(); }

 private:
  Routine Rise();

  Field<UIWidget> attrsTable{"attrsTable"};
};

}  // namespace game::heroes
