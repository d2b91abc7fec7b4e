#pragma once

#include <string>

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/widget.h"

namespace game {

// A sheet of paper that sinks onto its edge while it is pressed, and runs `onClick`. Switched off with
// SetEnabled(false) it is grey, and a tap runs `onRefuse`, which says why. Without that it shakes.
//
// It gives the widget beside it the sprites that the atlas has for its states: "button_red" becomes
// "button_red_down" and "button_off". What lies on the button sinks along.
class UIButton : public Component, public PointerTarget {
 public:
  Field<EventList> onClick{"onClick"};
  Field<EventList> onRefuse{"onRefuse"};
  Field<std::string> pressedSprite{"pressedSprite"};    // instead of the sprite found by its name
  Field<std::string> disabledSprite{"disabledSprite"};  // likewise
  Field<float> sinks{"sinks", 5};

  // Stays pressed while an answer is on its way, and takes no clicks.
  void SetWaiting(bool waiting);
  bool Waiting() const { return waiting_; }

  void OnWake() override;
  void OnEnable() override { Dress(); }
  void OnDisable() override;
  void OnPress(bool pressed) override;
  void OnDragStart() override;
  void OnClick() override;

 protected:
  virtual void Dress();  // as its state wants it
  virtual int ClickSound() const { return onClick.Empty() ? 0 : kTapSound; }

 private:
  bool pressed_ = false;
  bool waiting_ = false;
};

// Sends one message to a node, with another node as its argument.
class UIButtonCustomMessage : public Component, public PointerTarget {
 public:
  enum class Trigger { OnClick, OnMouseOver, OnMouseOut, OnPress, OnRelease };

  Field<Node> target{"target"};  // null: its own node
  Field<std::string> functionName{"functionName"};
  Field<Node> parameter{"parameter"};
  Field<Trigger> trigger{"trigger", Trigger::OnClick};
  Field<bool> isInterceptEvent{"isInterceptEvent", false};  // muted

  void OnClick() override { Send(Trigger::OnClick); }
  void OnPress(bool pressed) override { Send(pressed ? Trigger::OnPress : Trigger::OnRelease); }
  void OnHover(bool over) override { Send(over ? Trigger::OnMouseOver : Trigger::OnMouseOut); }

 private:
  void Send(Trigger event);
};
template <>
struct EnumNames<UIButtonCustomMessage::Trigger> {
  static constexpr std::pair<std::string_view, UIButtonCustomMessage::Trigger> kAll[] = {
      {"OnClick", UIButtonCustomMessage::Trigger::OnClick},
      {"OnMouseOver", UIButtonCustomMessage::Trigger::OnMouseOver},
      {"OnMouseOut", UIButtonCustomMessage::Trigger::OnMouseOut},
      {"OnPress", UIButtonCustomMessage::Trigger::OnPress},
      {"OnRelease", UIButtonCustomMessage::Trigger::OnRelease}};
};

}  // namespace game
