#pragma once

#include <cstdint>
#include <string_view>

#include "engine/base/port.h"

namespace game {

// What some refusals set off in screens and stores.
class ServerErrorPort : public Port<ServerErrorPort> {
 public:
  virtual void ClosePanel(std::string_view /*id*/) {}  // of the scene, if it is open
  virtual void RefreshCrossMineFort() {}               // asks for the fort being looked at, if there is one
  virtual void ClearOrnamentChips() {}
  virtual void QuitClub() {}  // if the player still has club data
};

namespace MUtils {

// False for success. Otherwise shows why the server refused, does what that code calls for, and returns true.
bool ShowGCMessageError(int32_t feedback);
// For the login centre's codes. Unlike the above, false means that it was an error, and has been shown.
bool ShowErrorCodeMessage(int32_t code);

}  // namespace MUtils
}  // namespace game
