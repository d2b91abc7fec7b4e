#pragma once

#include <optional>

#include "engine/base/math.h"
#include "engine/base/singular.h"

struct _SDL_Sensor;

namespace game {

// How the player moves the device. The sensor runs only while a screen holds one of these, of which the
// newest gets the readings. Where there is no sensor none come.
class Accelerometer : public Singular<Accelerometer> {
 public:
  Accelerometer();
  ~Accelerometer();

  // The latest, in units of gravity, which a device at rest feels, too: x to the right of the screen, y to
  // its upper edge, z out of it.
  const std::optional<Vec3>& Reading() const { return reading_; }
  // What the window, a tool or a test reports.
  void Report(Vec3 reading) { reading_ = reading; }

 private:
  _SDL_Sensor* sensor_ = nullptr;
  std::optional<Vec3> reading_;
};

// Tells when the device is shaken sideways, once for each shake.
class Shake {
 public:
  // Takes the sideways acceleration of each frame, in units of gravity, and the time in seconds.
  bool Feel(float sideways, double now);

 private:
  std::optional<float> last_;
  double rests_until_ = 0;
};

}  // namespace game
