/*
 * Passes a panel's events to the script object that it carries. A handler offers its event to the
 * script under a method name, and the base class acts only when Forward returns false, so a script
 * method replaces the native one. The first opening also initialises the script, and layout
 * buttons come in through a method entry that takes the script method's name as an argument.
 */
#pragma once

#include <utility>

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "scripting/carrier.h"

namespace game::scripting {

// Carries a script class that derives from the panel class `Base`.
template <class Base>
class PanelCarrier : public Base, public Carrier {
 public:
  void OnOpen(const Args& args) override {
    // The flag is set before the script runs, so opening the panel again, even from within these
    // calls, does not initialise it twice.
    if (!std::exchange(initialised_, true)) {
      Forward("OnInitPublicFields");
      Forward("_OnInit");
    }
    // The arguments travel as one list: opened with 5 and 7, the script's Open gets a single
    // argument holding both.
    if (!Forward("Open", {MakeShared<List<Value>>(args)})) Base::OnOpen(args);
  }
  void OnResume() override {
    if (!Forward("_OnResume")) Base::OnResume();
  }
  void OnPause() override {
    if (!Forward("_OnPause")) Base::OnPause();
  }
  void OnClose() override {
    if (!Forward("_OnClose")) Base::OnClose();
  }
  void CloseClick() override {
    if (!Forward("CloseClick")) Base::CloseClick();
  }
  void ClearLogicRef() override {
    // The result is ignored on purpose: this call comes in addition, and ClearLogicRef alone
    // decides whether the base runs.
    Forward("ClearCompent");
    if (!Forward("ClearLogicRef")) Base::ClearLogicRef();
  }

  // "CallScript", through which a layout's buttons reach the script: the method's name, then its arguments.
  static Method ButtonMethod() {
    // CloseClick merely gives the constructor a member to take; the parameters and the call are
    // both replaced below.
    Method method("CallScript", &PanelCarrier::CloseClick);
    method.parameters = {typeid(std::string)};
    method.call = [](Component& self, const Args& args) {
      const auto name = args.at(0).As<std::string>();
      // Arguments "Buy" and 3 call the script's Buy with 3.
      if (!dynamic_cast<PanelCarrier&>(self).Forward(name, Args(args.begin() + 1, args.end())))
        LogError("the script of ", self.node().Name(), " has no method ", name);
      return Value();
    };
    return method;
  }

 private:
  bool initialised_ = false;
};

}  // namespace game::scripting
