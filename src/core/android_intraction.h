#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/value.h"

namespace game {

// A class of the application's Java side, whose static methods are called by name.
class CSharpCallJavaBridge {
 public:
  constexpr explicit CSharpCallJavaBridge(std::string_view javaClassNameStr) : class_(javaClassNameStr) {}

  void CallMethodReturnVoid(std::string_view apiName, const Args& args = {}) const;  // a failure is thrown
  int32_t CallMethodReturnInt(std::string_view apiName, const Args& args = {}, int32_t otherwise = 0) const;
  std::string CallMethodReturnString(std::string_view apiName, const Args& args = {}) const;  // or empty

 private:
  Value Ask(std::string_view apiName, const Args& args) const;  // nothing after a failure

  std::string_view class_;
};

// What the phone offers beside the SDKs. A desktop has none of it.
struct AndroidIntraction {
  static int32_t getPlatformType(int32_t otherwise);  // the store edition that the phone's package is for
  static std::string getMacAddress();
  static std::string getIMEI() { return {}; }  // identifies the phone, so the game never asks for it
  static bool Openquelt();                     // opens the chat app; false without it

  static std::string GetCountryCode();  // "default" if the phone tells none

  // A web page within the application. Each returns whether it was done; a failure is thrown.
  static bool OpenwaibviewJump(const std::string& url, int32_t leftMargin, int32_t topMargin,
                               int32_t rightMargin, int32_t bottomMargin);
  static bool ClosewaibviewJump();
  static bool ReturnwaibviewJump();  // to the page before

  // The phone's own pickers. What is picked arrives as the named message.
  static void ShowCalendar();  // "onDateSet", with the date
  static void ShowTimer();     // a time of day, which nobody waits for yet
  static void ShowPhoto();     // "OnPhotoSelected", with the picture's file
};

}  // namespace game
