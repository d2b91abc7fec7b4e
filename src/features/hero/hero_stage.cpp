/*
 * Puts one hero on the stage, with the frame and base picked by quality and the doll by figure;
 * Show must run again after the card changes.
 */
#include "features/hero/hero_stage.h"

#include "engine/format.h"

namespace game {

static const ComponentClass<HeroStage> kHeroStageClass("HeroStage");

void HeroStage::Show(const HeroCard& hero) {
  frame->SetSprite(Join("scenes/hero_frame_", NameOf(hero.quality)));
  base->SetSprite(Join("bases/", NameOf(hero.quality)));
  doll->Appear(Join("heroes/", hero.figure));
  caption->SetText(hero.name);
  ShowStars(*stars, hero.stars);
  power->SetText(Format("{0:N0}", hero.Power()));
}

}  // namespace game
