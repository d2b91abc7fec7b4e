#include "engine/ui/port.h"

namespace game {

UIPort& UIPort::Get() {
  static UIPort silent;
  return Current();
}

}  // namespace game
