#pragma once

#include "engine/base/signal.h"

namespace game {

// What a press of the back key closes or opens.
struct ReturnUtil {
  static void AndroidEscapeForReturn();
  // The same, which no step of the guide holds back.
  static void ReAndroidEscapeForReturn();
  // For a screen with a back action of its own, which runs if nothing lies above the screen.
  static void AndroidReturnLogic(int mainLayer, bool isMainActive, const Callback<>& callBack);
};

}  // namespace game
