/*
 * Picks texts for a full device and for too many open files.
 */
#include "shell/no_room.h"

#include "engine/device.h"
#include "shell/texts.h"

namespace game {

std::string NoRoomText(int64_t bytes) {
  // Exactly enough is enough: 1048576 bytes free for 1048576 gives no text.
  return Device::Current().FreeSpace() < bytes ? TextOf("StartUp_NoRoom") : "";
}

std::string UnlessFewFiles(std::string text) {
  const int64_t limit = Device::Current().ReachedFileLimit();
  return limit > 0 ? TextOf("StartUp_FewFiles", limit) : std::move(text);
}

}  // namespace game
