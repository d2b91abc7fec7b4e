#pragma once

#include <cstdint>

#include "tables/rules/shares.h"

namespace game::shop {

// What a way to get gold gives: the level's amount, and some ten-thousandths more by the VIP level.
constexpr int64_t WorkshopGold(int32_t base, int32_t bonus) {
  return int64_t{base} * (kWholeShare + bonus) / kWholeShare;
}

}  // namespace game::shop
