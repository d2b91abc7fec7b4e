#pragma once

#include <functional>
#include <memory>

#include "engine/clock.h"

namespace game {

// Makes the session and the timers, and plugs the ports by which lower folders reach higher ones. Needs the
// world, HTTP, the device, its stores and the UiContext. `clock` gives the seconds by which requests time
// out.
class Wiring {
 public:
  explicit Wiring(std::function<double()> clock = DeviceSeconds);
  ~Wiring();

 private:
  class Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace game
