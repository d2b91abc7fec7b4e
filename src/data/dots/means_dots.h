#pragma once

namespace game {

// After money or items have come or gone: judges all dots anew that lead to something with a price.
void TouchDotsOfMeans();

}  // namespace game
