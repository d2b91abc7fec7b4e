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

  static void ShowCalendar();  // "onDateSet" brings the date
  static void ShowPhoto();     // "OnPhotoSelected" brings the picture's file
};

}  // namespace game
