#pragma once

#include "engine/device.h"

namespace game {

// One that may run out of room.
struct SmallDevice : Device {
  SmallDevice() : Device(PersistentFolder()) { AssumeNetwork(); }
  int64_t FreeSpace() const override { return space; }
  int64_t space = 1 << 20;
};

}  // namespace game
