#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/signal.h"

// The phone's own pickers; a desktop has none, so no result comes there. A result goes once to the last
// caller.
namespace game {

struct Calendar {
  using SelectCallBack = Callback<int32_t, int32_t, int32_t>;
  static void Show(SelectCallBack callback);
  static void CallBack(int32_t year, int32_t month, int32_t dayOfmonth);  // from the platform; January is 1
  static std::string Now(std::string_view format);                        // with today's year, month and day
};

struct PhotoPicker {
  using SelectCallBack = Callback<const std::string&>;
  static void Show(SelectCallBack callback);
  static void CallBack(const std::string& photoContent);  // from the platform
};

}  // namespace game
