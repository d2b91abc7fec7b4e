#pragma once

#include <string>
#include <string_view>

#include "widgets/effects/particle_effect.h"

namespace game {

// Plays an effect that a table names, or none.
inline void PlayNamed(UIParticleEffect& effect, std::string_view name) {
  if (name.empty()) return effect.Clear();
  effect.uiEffectName = std::string(name);
  effect.Play();
}

}  // namespace game
