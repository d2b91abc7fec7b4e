#pragma once

#include <string_view>

#include "widgets/effects/particle_effect.h"

namespace game {

// Starts an effect on the node anew, right above `layer`, or stops it. It lasts `time` seconds; 0 is endless.
// The node gets its component with the first start; until then stopping returns null.
Ref<UIParticleEffect> SetEffectStatus(bool isPlay, std::string_view effectName, const Ref<UIWidget>& layer,
                                      Node& target, float time = 0, Callback<> endFunc = {});

}  // namespace game
