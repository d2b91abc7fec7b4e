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

// The same for what is drawn again and again: an effect that plays already goes on.
inline void KeepPlaying(UIParticleEffect& effect, std::string_view name) {
  if (effect.uiEffectName != name || (!name.empty() && !effect.IsPlaying())) PlayNamed(effect, name);
}

}  // namespace game
