#pragma once

#include "data/items/cost.h"

namespace game {
struct vowConstantTemplateVO;
}

// Wish draws: the player draws prizes from a board on the wishing tree. Names call them horoscope or vow.
namespace game::wish_draws {

// Items pay a draw, or ten at once, if the player holds as many as that takes; otherwise diamonds do.
Cost PriceOfDraws(const vowConstantTemplateVO& rules, int32_t times, int64_t held);
int32_t DrawItem(const vowConstantTemplateVO& rules);

}  // namespace game::wish_draws
