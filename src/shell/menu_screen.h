#pragma once

namespace game {

// A screen on which the back key asks about leaving the game. What lies open within it closes first. The
// screen fills ScreenSlot<MenuScreen>.
class MenuScreen {
 public:
  virtual ~MenuScreen() = default;
  virtual bool CloseMenu() = 0;  // returns whether one was open
};

}  // namespace game
