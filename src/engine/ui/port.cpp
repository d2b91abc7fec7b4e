/*
 * Falls back to one shared default port while none is plugged.
 */
#include "engine/ui/port.h"

namespace game {

UIPort& UIPort::Get() {
  if (Exists()) return Current();
  static UIPort silent;
  return silent;
}

}  // namespace game
