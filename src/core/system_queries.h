#pragma once

#include <source_location>
#include <string>
#include <string_view>

namespace game {
namespace MUtils {

bool HaveNetwork();
bool IsSupportASTC();  // false without a graphics context
void SafeGC();         // hands the heap's free pages back to the system
// The caller's file, function and line, for the log.
std::string CallerPlace(std::source_location caller = std::source_location::current());

}  // namespace MUtils

struct PlatformName {
  static std::string DeviceModel();  // with its maker
  // The name under which "iPad2,6" is sold; an unknown identifier is returned unchanged.
  static std::string_view AppleModelName(std::string_view identifier);
};

}  // namespace game
