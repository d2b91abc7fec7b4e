/*
 * Turns hero beans into the entries that a battle offers, each with its table row and display
 * name, and finds a bean again by the key that is stored in both key fields of its entry.
 */
#include "data/pvp/lent_heroes.h"

#include "data/lists.h"
#include "data/missing_rows.h"
#include "protocol/common.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"

namespace game {

std::vector<LentTowerHero> LentTowerHeroes(const HeroBeans& heroes) {
  std::vector<LentTowerHero> lent;
  for (const auto& hero : heroes) {
    if (const auto row = RowLoggedOnce<HeroTemplateVO>(hero->heroId))
      lent.push_back({hero->key, hero->key, row, TextOf(row->nameType), hero});
  }
  return lent;
}

Shared<HeroAttributeBean> LentHeroWithKey(const HeroBeans& heroes, int64_t key) {
  return FirstWhere(heroes, [&](const auto& hero) { return hero->key == key; });
}

}  // namespace game
