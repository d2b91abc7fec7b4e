#pragma once

#include <string_view>

#include "engine/base/port.h"

namespace game {

// Takes all touches during a long operation, such as a login or a payment. Switch-ons do not nest.
class ForceInputCtrl {
 public:
  // Switching off takes effect a second later. A `closeAuto` above 0.5 hides it after that many seconds.
  static void ShowForceInputPanel(bool isShow, std::string_view showStr = "", bool /*isrecharge*/ = false,
                                  float closeAuto = 0) {
    View::Get().Switch(isShow, showStr, closeAuto);
  }
  static void HideForceInputPanel() { ShowForceInputPanel(false); }
  static void Hide() { View::Get().HideSelf(); }  // at once
  static bool IsActive() { return View::Get().IsActive(); }

  class View : public Port<View> {
   public:
    virtual void Switch(bool /*isShow*/, std::string_view /*showStr*/, float /*closeAuto*/) {}
    virtual void HideSelf() {}
    virtual bool IsActive() { return false; }
  };
};

}  // namespace game
