#pragma once

#include "engine/audio/sound.h"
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

// Plays a sound when something happens to its node. A click without a clip has the game's own sound.
class UIPlaySound : public Component, public PointerTarget {
 public:
  Field<AudioClip> audioClip{"audioClip"};
  Field<float> volume{"volume", 1};
  Field<SoundTrigger> trigger{"trigger", SoundTrigger::OnClick};

  void Play();

  void OnEnable() override { On(SoundTrigger::OnEnable); }
  void OnDisable() override;
  void OnClick() override;
  void OnPress(bool pressed) override { On(pressed ? SoundTrigger::OnPress : SoundTrigger::OnRelease); }
  void OnHover(bool over) override { On(over ? SoundTrigger::OnMouseOver : SoundTrigger::OnMouseOut); }

 private:
  void On(SoundTrigger event);

  int64_t clicked_in_ = -1;  // that frame
};

inline constexpr int kClickSound = 200001, kTapSound = 10001;  // of a button, and of any small touch

// For what acts on a click, before it does: the node's own sound, or the game's with this number.
void SoundClick(const Node& node, int sound);

}  // namespace game
