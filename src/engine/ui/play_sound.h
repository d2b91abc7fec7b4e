#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

enum class SoundTrigger { OnClick, OnMouseOver, OnMouseOut, OnPress, OnRelease, Custom, OnEnable, OnDisable };
template <>
struct EnumNames<SoundTrigger> {
  static constexpr std::pair<std::string_view, SoundTrigger> kAll[] = {
      {"OnClick", SoundTrigger::OnClick},       {"OnMouseOver", SoundTrigger::OnMouseOver},
      {"OnMouseOut", SoundTrigger::OnMouseOut}, {"OnPress", SoundTrigger::OnPress},
      {"OnRelease", SoundTrigger::OnRelease},   {"Custom", SoundTrigger::Custom},
      {"OnEnable", SoundTrigger::OnEnable},     {"OnDisable", SoundTrigger::OnDisable}};
};

// Plays a sound of the game's list when something happens to its node.
class UIPlaySound : public Component, public PointerTarget {
 public:
  static constexpr int kClickSound = 200001;

  Field<int> sound{"sound", kClickSound};
  Field<SoundTrigger> trigger{"trigger", SoundTrigger::OnClick};

  void Play();

  void OnEnable() override { On(SoundTrigger::OnEnable); }
  void OnDisable() override;
  void OnClick() override { On(SoundTrigger::OnClick); }
  void OnPress(bool pressed) override { On(pressed ? SoundTrigger::OnPress : SoundTrigger::OnRelease); }
  void OnHover(bool over) override { On(over ? SoundTrigger::OnMouseOver : SoundTrigger::OnMouseOut); }

 private:
  void On(SoundTrigger event);
};

}  // namespace game
