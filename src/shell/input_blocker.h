#pragma once

#include <string_view>

#include "engine/base/port.h"

namespace game {

class Node;

// Takes all touches during a long operation, such as a login or a payment. Switch-ons do not nest.
class ForceInputCtrl {
 public:
  // More than half a second in `closeAuto` hides it after that time.
  static void ShowForceInputPanel(std::string_view message = "", float closeAuto = 0) {
    View::Get().Switch(true, message, closeAuto);
  }
  static void HideForceInputPanel() { View::Get().Switch(false, "", 0); }  // a second later
  static void Hide() { View::Get().HideSelf(); }                           // at once
  static bool IsActive() { return View::Get().IsActive(); }
  // What tells above all screens that the game waits; null before there is any.
  static Node* Signs() { return View::Get().Signs(); }

  class View : public Port<View> {
   public:
    virtual void Switch(bool /*isShow*/, std::string_view /*showStr*/, float /*closeAuto*/) {}
    virtual void HideSelf() {}
    virtual bool IsActive() { return false; }
    virtual Node* Signs() { return nullptr; }
  };
};

}  // namespace game
