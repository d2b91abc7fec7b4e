/*
 * Opens the attribute panel for a hero, each time with a HeroCard value first that tells which
 * arguments follow: an id with level and step, or one object.
 */
#include "data/heroes/hero_card.h"

#include "data/heroes/hero_data.h"
#include "panels/HeroAttributePanel.h"

namespace game {

void ShowHeroCard(int32_t hero, int32_t level, int32_t step) {
  Open(panels::HeroAttributePanel, HeroCard::OfKind, hero, level, step);
}
void ShowHeroCard(const Shared<HeroData>& hero) { Open(panels::HeroAttributePanel, HeroCard::OfOwned, hero); }
void ShowHeroCard(const Shared<HeroAttributeBean>& hero) {
  Open(panels::HeroAttributePanel, HeroCard::OfRecord, hero);
}

}  // namespace game
