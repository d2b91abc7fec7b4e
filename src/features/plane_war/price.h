#pragma once

#include "data/items/cost.h"
#include "data/items/rewards.h"

namespace game::plane_war {

// "kind,id,count", as the constants write a price.
inline Cost PriceIn(std::string_view text) {
  const Rewards price = Rewards::Parse(text);
  return price.empty() ? Cost() : Cost(price.front());
}

}  // namespace game::plane_war
