/*
 * Fills a small stage with one hero: colours frame and base by its stars, writes name and power,
 * and hands the model to the stage manager. Both ways in go through Draw() and then decide whether
 * the power counts up or jumps to its value.
 */
#include "widgets/stage/hero_theatre.h"

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_texts.h"
#include "shell/texts.h"

namespace game {

static const ComponentClass<HeroTheatre> kHeroTheatreClass;

void HeroTheatre::Show(const HeroData& hero, EmModelDisplayType type) {
  const auto own = HeroQueries::GetHeroDataByKey(hero.Key());  // another player's may have the same key
  // Compared by address, not by key: the very record that the query returns passes its key as
  // wearer, any other passes 0.
  Draw(*hero.heroTmpl, NameWithAdvances(hero), type,
       HeroSkins::GetHeroModel(*hero.heroTmpl, *hero.heroServerData), hero.heroServerData->fightPower,
       own && &*own == &hero ? hero.Key() : 0);
  // Comes after Draw() has set the number; the same key as last time lets it count on.
  if (std::exchange(key_, hero.Key()) != hero.Key()) heroPower->SetNumEnd();
}

void HeroTheatre::Show(const HeroTemplateVO& row, EmModelDisplayType type, int32_t model, int64_t power) {
  Draw(row, TextOf(row.nameType), type, model, power, 0);
  heroPower->SetNumEnd();
}

void HeroTheatre::Draw(const HeroTemplateVO& row, std::string_view name, EmModelDisplayType type,
                       int32_t model, int64_t power, int64_t wearer) {
  const std::string_view color = HeroPaperOf(row.star).color;
  frame->SetSprite(Join("scenes/hero_frame_", color));
  base->SetSprite(Join("bases/", color));
  heroName->SetText(name);
  heroStar->SetStar(row.star);
  powerLine->SetActive(power > 0);
  heroPower->SetNumValue(static_cast<double>(power));
  // A redraw of the same hero leaves it standing.
  stage->Show(model > 0 ? model : row.model, true, type,
              {.heroData = &row, .isPlayAni = false, .wearer = wearer});
}

}  // namespace game
