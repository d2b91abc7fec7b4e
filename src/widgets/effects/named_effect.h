#pragma once

#include <string>
#include <string_view>

#include "widgets/effects/particle_effect.h"

namespace game {

// Plays the effect of this name, or none.
inline void PlayNamed(UIParticleEffect& effect, std::string_view name) {
  effect.uiEffectName = std::string(name);
  name.empty() ? effect.Clear() : effect.Play();
}

}  // namespace game
