#pragma once

#include <string>

#include "shell/script_entries.h"

namespace game::MUtils {

// Hands an operation to the scripts' class of the same name with "ILR" before it.
template <class T = Value>
T HookHere(std::string_view className, std::string_view methodName, const Args& args) {
  LogInfo(className, " . ", methodName, "   :   ", args.size(), " arguments");
  return ILRContext::CallStaticFunc<T>(Join("ILR", className), methodName, args);
}

// "12.50kb/s". A negative count is how scripts start a timer: the result is then its key, with which
// MoudleApplication.OnTick is called after `inTime` seconds.
std::string FormatBytesSpeed(int64_t bytesCount, float inTime);

}  // namespace game::MUtils
