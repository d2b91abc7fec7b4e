#pragma once

#include <source_location>
#include <string>
#include <string_view>

namespace game {
namespace MUtils {

bool HaveNetwork();
bool IsSupportASTC();  // false without a graphics context
void SafeGC();         // hands the heap's free pages back to the system
std::string GetStackTraceInfo(std::source_location caller = std::source_location::current());

}  // namespace MUtils

struct PlatformName {
  static std::string GetPlatformName();  // the device's maker and model
  // The name under which the model is sold; an unknown identifier is returned unchanged.
  static std::string_view GetIOSPlatformName(std::string_view platform);
};

}  // namespace game
