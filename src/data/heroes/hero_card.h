#pragma once

#include <cstdint>

#include "engine/base/shared.h"

namespace game {

struct HeroAttributeBean;
struct HeroData;

// What the card of a hero is opened with: the id of a fragment or of a kind of hero, one of the player's
// heroes, or any record.
enum class HeroCard : int32_t { OfFragment = 0, OfKind = 1, OfOwned = 2, OfRecord = 4 };

// The read-only card of any hero.
void ShowHeroCard(int32_t hero, int32_t level = 1, int32_t step = 0);
void ShowHeroCard(const Shared<HeroData>& hero);
void ShowHeroCard(const Shared<HeroAttributeBean>& hero);

}  // namespace game
