#pragma once

#include "core/registered.h"
#include "data/dots/dots.h"

namespace game {

// A check of dots that lead to something with a price:
//
//   const Registered<DotOfMeans> kTalentDots{{CheckTalentDots}};
struct DotOfMeans {
  DotCheck check;
};

// After money or items have come or gone: touches all of them.
void TouchDotsOfMeans();

}  // namespace game
