#pragma once

#include "data/heroes/hero_data.h"
#include "enums/heroes.h"

namespace game {

// The orders that all hero lists share. They are stable, and heroes without a row come last.
namespace MUtils {

HeroList SortHeroList(HeroList list);                   // trial heroes first, then by star, power and id
HeroList SortHeroListByLevel(HeroList list);            // by level, power and time gained
HeroList& SortHeroListTrait(HeroList& list);            // moves trial heroes to the front
HeroList& SortHeroListEliteTranscript(HeroList& list);  // moves the heroes of a grid-map run to the front

}  // namespace MUtils

// As the player has chosen: trial heroes first, then by the order's keys, each descending.
void SortForList(HeroList& heroes, HeroListSortType order);
}  // namespace game
