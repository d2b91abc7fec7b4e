#pragma once

#include <cstdint>

#include "core/registered.h"

namespace game {

enum class EItemType : int32_t;

// The views that count a kind, as OwnedView names them. Where that is left to scripts, every view asks its
// script entry, whose built-in answer is OwnedCount.
constexpr int kByScript = 0;
constexpr int kAsMoney = 1, kAsCost = 2, kAsGoods = 4, kAsCell = 8, kAsAny = 15;

// How many things of a kind the player has, beside the store that knows:
//
//   const Registered<Holding> kSoulHolding{{EItemType::flag, kAsGoods | kAsCell, CountSouls}};
//
// A kind that views count differently has several entries, named together; OwnedCount takes the first.
struct Holding {
  EItemType kind;
  int views;
  int64_t (*count)(int32_t id);
};

}  // namespace game
