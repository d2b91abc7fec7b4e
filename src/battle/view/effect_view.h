#pragma once

#include "battle/view/aim_mark.h"
#include "battle/view/figures.h"

namespace game::battle {

class EffectData;

// Effects are drawn in passes: rings below the figures, and glows apart because they blend differently.
enum class EffectPass { Ground, Glow, Air };

// An effect as a frame shows it. Its motion follows from its sprite, its role and its age.
struct EffectSight {
  std::string_view sprite{};
  Vec3 at{};
  float age = 0, duration = 0;  // seconds; one without a duration lasts until it is stopped
  float scale = 1, stretch = 0;
  bool isPlaced = false, isHit = false, isAtHead = false;
  uint32_t number = 0;            // keeps equal effects apart
  std::optional<AimMark> area{};  // what a placed effect covers, if that is known
};
// These draw the effect if it belongs to the pass.
void DrawEffect(StagePen& pen, const EffectSight& effect, EffectPass pass);
void DrawFlight(StagePen& pen, const EffectSight& effect, Vec3 heading, EffectPass pass);
void DrawEffect(StagePen& pen, const Figures& figures, const EffectData& effect, EffectPass pass);

}  // namespace game::battle
