#pragma once

#include "engine/scene/component.h"
#include "framework/panels/subscriptions.h"

namespace game {

// Base of a part of a screen that follows data by itself, such as a page or a purse. In its OnEnable it
// watches, asks and listens as a panel does in OnOpen; all of it ends when the part is switched off.
class ScreenPart : public Component {
 public:
  void OnDisable() override { subscriptions_.End(); }

 protected:
  template <class T>
  void Watch(std::initializer_list<DataType> types, void (T::*redraw)()) {
    subscriptions_.Watch(types, {static_cast<T*>(this), redraw});
  }
  template <class T>
  void Watch(DataType type, void (T::*redraw)()) {
    Watch({type}, redraw);
  }
  template <class T>
  void AskWith(void (T::*ask)()) {
    subscriptions_.AskWith({static_cast<T*>(this), ask});
  }
  template <class T, class... Parameters>
  void Listen(DataType type, void (T::*method)(Parameters...)) {
    subscriptions_.Listen(type, static_cast<T*>(this), method);
  }

 private:
  Subscriptions subscriptions_;
};

}  // namespace game
