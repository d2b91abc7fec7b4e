#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Plays a sound of the game's list when something happens to its node.
class UIPlaySound : public Component, public PointerTarget {
 public:
  enum class Trigger { OnClick, OnMouseOver, OnMouseOut, OnPress, OnRelease, Custom, OnEnable, OnDisable };
  static constexpr int kClick = 200001;

  Field<int> sound{"sound", kClick};
  Field<Trigger> trigger{"trigger", Trigger::OnClick};

  void Play();

  void OnEnable() override { On(Trigger::OnEnable); }
  void OnDisable() override { On(Trigger::OnDisable); }
  void OnClick() override { On(Trigger::OnClick); }
  void OnPress(bool pressed) override { On(pressed ? Trigger::OnPress : Trigger::OnRelease); }
  void OnHover(bool over) override { On(over ? Trigger::OnMouseOver : Trigger::OnMouseOut); }

 private:
  void On(Trigger event);
};

}  // namespace game
