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
  virtual void TellExpulsion() {}  // from the club
};

namespace MUtils {

// False for success. Otherwise shows why the server refused, does what that code calls for, and returns true.
bool ShowGCMessageError(int32_t feedback);
// The same for the codes of the login centre: true if it was an error, which has been shown.
bool ShowLoginCentreError(int32_t code);

}  // namespace MUtils
}  // namespace game
