#pragma once

#include <cstdint>

#include "core/registered.h"

namespace game {

// What other topics do when the player's heroes come and go:
//
//   const Registered<HeroFollower> kNewCompanions{{.revealed = HaremDataCenter::OnHeroRevealed}};
struct HeroFollower {
  bool (*shows_new)() = nullptr;               // whether a screen of the topic shows new heroes itself now
  void (*revealed)(int32_t heroId) = nullptr;  // the player has been shown a new one
  void (*left)() = nullptr;                    // some are gone for good
  bool (*lends_level)(int64_t heroKey) = nullptr;  // whether the hero's level is not his own at the moment
};

}  // namespace game
