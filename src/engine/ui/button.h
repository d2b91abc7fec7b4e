#pragma once

#include <string>

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/ui/event_list.h"
#include "engine/ui/widget.h"

namespace game {

// A sheet of paper that sinks onto its edge while it is pressed. It dresses the sprite beside it: pressed it
// shows the picture "NAME_down", disabled the one that ends with "_off", where the atlas has them; otherwise
// it sinks as a whole or turns grey. SetEnabled(false) disables it; a tap then runs `onRefuse`, which says
// why.
class UIButton : public Component, public PointerTarget {
 public:
  Field<EventList> onClick{"onClick"};
  Field<EventList> onRefuse{"onRefuse"};
  // Of the widget beside it, by state.
  Field<Color> defaultColor{"defaultColor"};
  Field<Color> pressedColor{"pressedColor"};
  Field<Color> disabledColor{"disabledColor"};
  Field<std::string> pressedSprite{"pressedSprite"};
  Field<std::string> disabledSprite{"disabledSprite"};
  Field<float> depth{"depth", 5};  // how far it sinks

  // The button whose click is being handled; none otherwise.
  static Ref<UIButton> Current();

  // Stays pressed while it waits for an answer, and takes no clicks.
  void SetWaiting(bool waiting);
  bool Waiting() const { return waiting_; }

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnPress(bool pressed) override;
  void OnDragOver(Node& dragged) override;
  void OnDragOut(Node& dragged) override;
  void OnClick() override;

 private:
  void Dress();

  std::string normal_sprite_;
  bool pressed_ = false;
  bool waiting_ = false;
};

// Sends one message to a node, with another node as its argument.
class UIButtonCustomMessage : public Component, public PointerTarget {
 public:
  enum class Trigger { OnClick, OnMouseOver, OnMouseOut, OnPress, OnRelease };

  Field<Node> target{"target"};  // none: its own node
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
