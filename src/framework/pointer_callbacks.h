#pragma once

#include "engine/base/signal.h"
#include "engine/pointer.h"
#include "engine/scene/component.h"

namespace game {

// Callbacks that code puts on a node for what the pointer does there. Each is set or replaced by itself.
class UIMouseEvent : public Component, public PointerTarget {
 public:
  Callback<> MouseOver;
  Callback<> MouseOut;
  Callback<> MouseActon;                   // a click
  Callback<Node&> MouseEvent;              // a click, or the first move of a drag, with the node
  Callback<Node&, Vec2> MouseEventDrag;    // with the way since the last frame
  Callback<Node&, bool> MouseEventUpDown;  // true when it is pressed
  Callback<Node&> MousePress;              // on press and on release
  Callback<> OnLongPressDownCallBack;

  // The node's own, made if need be.
  template <class T>
  static T& On(Node& node) {
    const Ref<T> old = node.GetComponent<T>();
    return old ? *old : node.AddComponent<T>();
  }
};

// Clicks, presses, the mouse passing over, and a long press, which is reported in every frame that it lasts.
class UIMouseClick : public UIMouseEvent {
 public:
  float longPressDownDelayTime = 0.1f;

  void OnClick() override;
  void OnPress(bool pressed) override;
  void OnDragStart() override { is_pressed_ = false; }
  void OnHover(bool over) override { over ? MouseOver() : MouseOut(); }
  void OnEnable() override { is_pressed_ = false; }
  void OnUpdate() override;

 private:
  bool Muted() const;

  float pressed_for_ = 0;
  bool is_pressed_ = false;
};

class UIMouseDrag : public UIMouseEvent {
 public:
  bool m_isDrag = false;  // reports each move as MouseEventDrag; otherwise each drag once, as MouseEvent

  void OnPress(bool pressed) override;
  void OnDragStart() override;
  void OnDrag(Vec2 delta) override;
  void OnDragEnd() override;

 private:
  bool armed_ = true;
};

}  // namespace game
