/*
 * Queues the registered checks through TouchDots, so that several changes of means before a frame
 * run each check once.
 */
#include "data/dots/means_dots.h"

namespace game {

void TouchDotsOfMeans() {
  for (const DotOfMeans& dot : Registered<DotOfMeans>::All()) TouchDots(dot.check);
}

}  // namespace game
