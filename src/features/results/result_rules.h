#pragma once

#include <cstdint>

namespace game::results {

// Whether to hint at how three stars are earned. `draw` lies from 0 to 9999. The first hint is remembered.
bool WantsStarHint(int32_t stars, int32_t draw);

// The ways on from a result. Each ends in some scene, whatever the battle was.
void ContinueAfterWin();
void ContinueAfterDefeat();

}  // namespace game::results
