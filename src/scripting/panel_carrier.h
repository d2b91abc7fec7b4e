#pragma once

#include <utility>

#include "scripting/carrier.h"

namespace game::scripting {

// Carries a script class that derives from the panel class `Base`.
template <class Base>
class PanelCarrier : public Base, public Carrier {
 public:
  void OnOpen(const Args& args) override {
    if (!std::exchange(initialised_, true)) {
      Forward("OnInitPublicFields");
      Forward("_OnInit");
    }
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
    Forward("ClearCompent");
    if (!Forward("ClearLogicRef")) Base::ClearLogicRef();
  }

 private:
  bool initialised_ = false;
};

}  // namespace game::scripting
