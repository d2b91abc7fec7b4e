/*
 * Calls static Java methods by name through `PlatformBridge` and logs the name before each call.
 * Methods with a result go through `Ask`, where a failure leaves an empty value that is replaced
 * by a default. `CallMethodReturnVoid` and `CallWebView` let a failure reach the caller instead.
 * The pickers only start something and return no choice.
 */
#include "core/android_intraction.h"

#include <chrono>

#include "core/kx_debug.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/platform_bridge.h"

namespace game {
namespace {

constexpr std::string_view kUtilsClass = "com.korvane.trov.common.Utils";
// The bridge keeps just a view of the class name, so that text must outlive it, as a literal does.
constexpr CSharpCallJavaBridge kUtils(kUtilsClass);
constexpr int32_t kDone = 1;

// Goes to the platform directly, because `CallMethodReturnInt` would turn a failure into its
// default and hide it from the caller. An empty answer counts as 0 and thus as not done.
bool CallWebView(std::string_view method, const Args& args = {}) {
  KXDebug::LogT(Join("Call api:", method));
  return PlatformBridge::Current().Call(kUtilsClass, method, args).Or(0) == kDone;
}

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

// A failed call yields 0 and so reads as false.
bool AndroidIntraction::Openquelt() { return kUtils.CallMethodReturnInt("Openquelt") == kDone; }

std::string AndroidIntraction::GetCountryCode() {
  const std::string country = kUtils.CallMethodReturnString("GetCountry");
  // Empty stands for a failed call as well as for an empty answer.
  return country.empty() ? "default" : country;
}

bool AndroidIntraction::OpenwaibviewJump(const std::string& url, int32_t leftMargin, int32_t topMargin,
                                         int32_t rightMargin, int32_t bottomMargin) {
  return CallWebView("Openwaibview", {url, leftMargin, topMargin, rightMargin, bottomMargin});
}
bool AndroidIntraction::ClosewaibviewJump() { return CallWebView("Closewaibview"); }
bool AndroidIntraction::ReturnwaibviewJump() { return CallWebView("Returnwaibview"); }

void AndroidIntraction::ShowCalendar() {
  // The change to local time comes before the cut to whole days; otherwise the date would be wrong
  // around midnight. At 23:30 UTC, a phone two hours ahead already has the next day.
  const std::chrono::year_month_day today(std::chrono::floor<std::chrono::days>(ToLocal(UtcNow())));
  const auto month = static_cast<int32_t>(unsigned{today.month()}) - 1;  // January is 0 there
  CSharpCallJavaBridge("android.app.DatePickerDialog")
      .CallMethodReturnVoid("show", {int{today.year()}, month, static_cast<int32_t>(unsigned{today.day()})});
}

void AndroidIntraction::ShowTimer() {
  const auto now = ToLocal(UtcNow());
  // Subtracting the day's start leaves the time since midnight: 14:35:50 becomes 875 minutes,
  // which split into 14 and 35 below.
  const auto minutes =
      std::chrono::floor<std::chrono::minutes>(now - std::chrono::floor<std::chrono::days>(now));
  CSharpCallJavaBridge("android.app.TimePickerDialog")
      .CallMethodReturnVoid("show", {static_cast<int32_t>(minutes.count() / 60),
                                     static_cast<int32_t>(minutes.count() % 60), true});
}

void AndroidIntraction::ShowPhoto() {
  CSharpCallJavaBridge("currentActivity").CallMethodReturnVoid("TakePhoto", {PersistentFolder().string()});
}

}  // namespace game
