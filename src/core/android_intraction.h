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
  static int32_t getPlatformType(int32_t otherwise);
  static std::string getMacAddress();
  static std::string getIMEI() { return {}; }  // never read
  static bool Openquelt();                     // the chat app

  static std::string GetCountryCode();  // or "default"

  // A web page within the application. Each returns whether it was done; a failure is thrown.
  static bool OpenwaibviewJump(const std::string& url, int32_t leftMargin, int32_t topMargin,
                               int32_t rightMargin, int32_t bottomMargin);
  static bool ClosewaibviewJump();
  static bool ReturnwaibviewJump();  // to the page before

  static void ShowCalendar();  // "onDateSet" brings the date
  static void ShowTimer();     // nobody waits for the time that is picked
  static void ShowPhoto();     // "OnPhotoSelected" brings the picture's file
};

}  // namespace game
