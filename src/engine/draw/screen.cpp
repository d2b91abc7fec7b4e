/*
 * Keeps one screen for all callers, made at the first call.
 */
#include "engine/draw/screen.h"

namespace game {

Screen& MainScreen() {
  static Screen screen;
  return screen;
}

}  // namespace game
