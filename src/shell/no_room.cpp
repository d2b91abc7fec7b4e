#include "shell/no_room.h"

#include "engine/device.h"
#include "shell/texts.h"

namespace game {

std::string NoRoomText(int64_t bytes) {
  return Device::Current().FreeSpace() < bytes ? TextOf("StartUp_NoRoom") : "";
}

}  // namespace game
