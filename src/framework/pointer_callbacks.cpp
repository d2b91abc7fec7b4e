/*
 * Passes what the pointer does on a node to the callbacks set there. A click goes to the UI
 * context and the scripts before the node's own callbacks, and a press starts the time that
 * OnUpdate adds up. For drags, `armed_` decides whether a move is reported.
 */
#include "framework/pointer_callbacks.h"

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "framework/ui_context.h"
#include "shell/script_entries.h"

namespace game {

static const ComponentClass<UIMouseClick> kClick;
static const ComponentClass<UIMouseDrag> kDrag;

// A button that is off keeps its touch area, so that a tap can say why.
bool UIMouseClick::Muted() const {
  const auto button = node().GetComponent<UIButton>();
  return button && !button->Enabled();
}

void UIMouseClick::OnClick() {
  if (Muted()) return;
  if (UiContext::Exists()) UiContext::Current().clicked(node());
  ILRContext::CallStaticFunc("ILRUISuperGridItemCtrl", "OnClickValueChange", {&node()});
  MouseEvent(node());
  MouseActon();
}

void UIMouseClick::OnPress(bool pressed) {
  // A button switched off during a press still lets the release through, so that the press ends.
  if (Muted() && !is_pressed_) return;
  MouseEventUpDown(node(), pressed);
  MousePress(node());
  is_pressed_ = pressed;
  pressed_for_ = 0;
}

void UIMouseClick::OnUpdate() {
  if (!is_pressed_ || Muted()) return;
  pressed_for_ += world().Clock().delta;
  // With frames of 0.04 s, the default of 0.1 s is reached in the third update.
  if (pressed_for_ >= longPressDownDelayTime) OnLongPressDownCallBack();
}

void UIMouseDrag::OnPress(bool pressed) {
  if (!m_isDrag && !pressed) armed_ = true;
}

void UIMouseDrag::OnDragStart() {
  if (m_isDrag) armed_ = true;
}

void UIMouseDrag::OnDrag(Vec2 delta) {
  if (!armed_) return;
  if (m_isDrag) {
    MouseEventDrag(node(), delta);
  } else if (MouseEvent) {
    armed_ = false;
    MouseEvent(node());
  }
}

void UIMouseDrag::OnDragEnd() {
  if (m_isDrag) armed_ = false;
}

}  // namespace game
