#pragma once

#include "engine/preferences.h"

namespace game {

// Shows some screens' buttons for developers, on this device. A sequence of taps on heads switches it.
struct DeveloperMode {
  static constexpr std::string_view kPreference = "MyIcon";

  static bool IsOn() { return Preferences::Current().GetInt(kPreference) != 0; }
  static void Toggle() {
    IsOn() ? Preferences::Current().Delete(kPreference) : Preferences::Current().SetInt(kPreference, 1);
  }
};

}  // namespace game
