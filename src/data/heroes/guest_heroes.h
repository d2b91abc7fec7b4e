#pragma once

#include "core/registered.h"
#include "data/heroes/hero_data.h"

namespace game {

// Heroes who fight for the player without being his. They are found by their key like his own.
struct GuestHeroes {
  HeroList (*team)();        // listed beside his own, where a list asks for them
  HeroList (*assistants)();  // never listed
};

}  // namespace game
