#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/port.h"
#include "engine/clock.h"
#include "engine/device.h"

namespace game {

// What the session shows. Texts are given by their keys.
class SessionUi : public Port<SessionUi> {
 public:
  virtual void ShowFlower(bool) {}  // the loading indicator; set every frame
  virtual bool ReconnectPanelIsOpen() { return false; }
  virtual void OpenReconnectPanel(std::string_view /*text*/) {}
  virtual void ShowNotice(std::string_view /*text*/, std::function<void()> /*ok*/) {}
  virtual void HideInputBlocker() {}
  virtual bool InLoginScene() { return false; }
};

// One answered request, for those who report slow replies.
struct ReplyTime {
  int16_t serialID;
  int16_t messageID;
  int16_t sendTimes;
  double seconds;  // since the last posting
};

// What the session needs of the device, and whom it tells of answers.
struct SessionPorts {
  std::function<void(const ReplyTime&)> answered = {};
  std::function<double()> now = DeviceSeconds;
  std::function<bool()> has_network = [] { return Device::Current().Reachability() != Network::None; };
};

}  // namespace game
