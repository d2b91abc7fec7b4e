/*
 * Opens the first accelerometer it finds, and turns jumps between sideways readings into single
 * shakes.
 */
#include "engine/accelerometer.h"

#include <SDL.h>

namespace game {

Accelerometer::Accelerometer() {
  SDL_InitSubSystem(SDL_INIT_SENSOR);
  for (int i = 0; i < SDL_NumSensors() && !sensor_; ++i) {
    if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL) sensor_ = SDL_SensorOpen(i);
  }
}

Accelerometer::~Accelerometer() {
  if (sensor_) SDL_SensorClose(sensor_);
  SDL_QuitSubSystem(SDL_INIT_SENSOR);
}

bool Shake::Feel(float sideways, double now) {
  constexpr float kJolt = 2;
  constexpr double kRest = 0.5;
  if (now < rests_until_) return false;
  const bool shaken = last_ && sideways - *last_ > kJolt;
  last_ = sideways;
  if (!shaken) return false;
  // The first reading after the rest is just a new baseline, so it can't count as a jump from the
  // old one.
  last_.reset();
  rests_until_ = now + kRest;
  return true;
}

}  // namespace game
