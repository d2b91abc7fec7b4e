#include "core/android_intraction.h"

#include <chrono>

#include "core/kx_debug.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/platform_bridge.h"

namespace game {
namespace {

constexpr CSharpCallJavaBridge kUtils("com.korvane.trov.common.Utils");
constexpr int32_t kDone = 1;

}  // namespace

void CSharpCallJavaBridge::CallMethodReturnVoid(std::string_view apiName, const Args& args) const {
  KXDebug::LogT(Join("Call api:", apiName));
  PlatformBridge::Current().Call(class_, apiName, args);
}

Value CSharpCallJavaBridge::Ask(std::string_view apiName, const Args& args) const {
  KXDebug::LogT(Join("Call api:", apiName));
  Value answer;
  Guarded(apiName, [&] { answer = PlatformBridge::Current().Call(class_, apiName, args); });
  return answer;
}

int32_t CSharpCallJavaBridge::CallMethodReturnInt(std::string_view apiName, const Args& args,
                                                  int32_t otherwise) const {
  return Ask(apiName, args).Or(otherwise);
}

std::string CSharpCallJavaBridge::CallMethodReturnString(std::string_view apiName, const Args& args) const {
  return Ask(apiName, args).Or(std::string());
}

int32_t AndroidIntraction::getPlatformType(int32_t otherwise) {
  constexpr CSharpCallJavaBridge kHandler("com.korvane.trov.GetPlatformTypeHandler");
  return kHandler.CallMethodReturnInt("getPlatformType", {}, otherwise);
}

std::string AndroidIntraction::getMacAddress() { return kUtils.CallMethodReturnString("getPhoneMAC"); }

bool AndroidIntraction::Openquelt() { return kUtils.CallMethodReturnInt("Openquelt") == kDone; }

void AndroidIntraction::ShowCalendar() {
  const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(ToLocal(UtcNow())));
  const auto month = static_cast<int32_t>(unsigned{today.month()}) - 1;  // January is 0 there
  CSharpCallJavaBridge("android.app.DatePickerDialog")
      .CallMethodReturnVoid("show", {int{today.year()}, month, static_cast<int32_t>(unsigned{today.day()})});
}

void AndroidIntraction::ShowPhoto() {
  CSharpCallJavaBridge("currentActivity").CallMethodReturnVoid("TakePhoto", {PersistentFolder().string()});
}

}  // namespace game
