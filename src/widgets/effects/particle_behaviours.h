#pragma once

#include <vector>

#include "engine/animation/clip_player.h"
#include "engine/draw/particle_system.h"

// Small behaviours that effect templates carry.
namespace game {

// The screen's aspect ratio as a share of 16:9, at most 1.
float NarrowScreenFactor();

enum class EmParticleQuality { Low, Middle, High };
enum class EmDeviceLevel { Low, Middle, High };

// A part of an effect that weaker devices leave out.
class ParticleQuality : public Component {
 public:
  Field<EmParticleQuality> emQuality{"emQuality", EmParticleQuality::Low};  // the lowest level that shows it
};

class ParticleQualityManager {
 public:
  static EmDeviceLevel DeviceLevel() { return device_level_; }
  static void ChangeDeviceLevel(EmDeviceLevel level) { device_level_ = level; }
  static void ChangeParticleQuality(Node& effect);  // parts that are hidden already stay so

 private:
  static inline EmDeviceLevel device_level_ = EmDeviceLevel::High;
};

// Registered as "Destroy": ends its node some time after it was made.
class DestroyAfterLifetime : public Component {
 public:
  Field<float> lifetime{"lifetime", 2};
  void OnWake() override { CallLater(&DestroyAfterLifetime::End, lifetime); }

 private:
  void End();
};

}  // namespace game
