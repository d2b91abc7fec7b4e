/*
 * Shows the countdown after a rebirth together with the prices for ending it. Begin hands Write to
 * the timer, and Write refreshes the label and both prices. Price reckons from the time left at
 * the moment of the call, so an amount quoted earlier may have changed.
 */
#include "features/retrieve/rebirth_cooldown.h"

#include "data/heroes/hero_rebirth.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "features/retrieve/modes.h"
#include "tables/rows/retrieve.h"

// The wait after a hero's rebirth, and what ends it sooner.
namespace game::retrieve {

static const ComponentClass<RebirthCooldown> kCooldownClass;

bool RebirthCooldown::Runs() const { return HeroRebirthControl::TimeLeft() >= 1; }

void RebirthCooldown::Begin(Callback<> ended) {
  countdown->SetShowTimeFunc({this, &RebirthCooldown::Write});
  countdown->StartCountDown(Deadline::In(HeroRebirthControl::TimeLeft()), std::move(ended));
}

Cost RebirthCooldown::Price(bool by_item) {
  const int64_t left = HeroRebirthControl::TimeLeft();
  const auto row = HeroRebirthControl::GetCons();
  // Without a row of costs, the price for an item falls back to diamonds.
  if (!by_item || !row) return {EItemType::Diamond, 0, HeroRebirthControl::GetConsumeDiamond(left)};
  return {EItemType{row->consumeType}, row->consumeId, HeroRebirthControl::GetConsumeItem(left)};
}

void RebirthCooldown::Write(int64_t left, UILabel& label) {
  label.SetText(TimeLeftText(left));
  diamondPrice->Show(Price(/*by_item=*/false));
  itemPrice->Show(Price(/*by_item=*/true));
}

}  // namespace game::retrieve
