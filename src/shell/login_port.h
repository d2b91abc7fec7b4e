#pragma once

#include <string>
#include <string_view>

#include "engine/base/port.h"

namespace game {

// What the start-up and the scene changes need of the login.
class LoginPort : public Port<LoginPort> {
 public:
  virtual bool IsShowUserAgreenment() { return false; }  // its panel calls GameStateManager::StartSplash
  // False if the list is refused or unreadable; the start-up then shows the notice and offers a retry.
  virtual bool SetGameServerInfoByStr(std::string_view /*answer*/) { return true; }
  virtual void MarkGameAwake() {}                 // reports the start to the login centre
  virtual int32_t EffectServerId() { return 0; }  // 0 while there is none
  virtual void ReturningToLogin(bool /*clearPreUser*/) {}
  virtual void LogOff() {}  // the player's data is being cleared
};

}  // namespace game
