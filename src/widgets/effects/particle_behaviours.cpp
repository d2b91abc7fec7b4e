/*
 * Fits effects to the device, by a factor for narrow screens and by hiding parts above its level,
 * and removes nodes whose lifetime is over.
 */
#include "widgets/effects/particle_behaviours.h"

#include "engine/draw/screen.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<ParticleQuality> kParticleQualityClass;
const ComponentClass<DestroyAfterLifetime> kDestroyClass("Destroy");

}  // namespace

float NarrowScreenFactor() {
  constexpr float kWide = 16.0f / 9;
  const Vec2 screen = MainScreen().Size();
  // A 4:3 screen gives 0.75, a 2:1 screen is held at 1.
  return screen.y > 0 ? std::min(1.0f, screen.x / screen.y / kWide) : 1;
}

void ParticleQualityManager::ChangeParticleQuality(Node& effect) {
  for (ParticleQuality* part : effect.GetComponentsInChildren<ParticleQuality>(Inactive::Include)) {
    const EmParticleQuality needed = part->emQuality;
    // Parts are only switched off, so a higher level set later does not bring them back.
    if (static_cast<int>(device_level_) < static_cast<int>(needed)) part->node().SetActive(false);
  }
}

void DestroyAfterLifetime::End() { node().Destroy(); }

}  // namespace game
