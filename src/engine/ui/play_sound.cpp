#include "engine/ui/play_sound.h"

#include "engine/audio/audio.h"
#include "engine/scene/component_class.h"
#include "engine/ui/port.h"

namespace game {

static const ComponentClass<UIPlaySound, &UIPlaySound::Play> kPlaySoundClass;

void UIPlaySound::Play() {
  if (audioClip) {
    if (Audio::Exists()) Audio::Current().Play(audioClip, {.group = SoundGroup::Ui, .volume = volume});
  } else if (trigger == SoundTrigger::OnClick) {
    UIPort::Get().PlaySound(kClickSound);
  }
}

void SoundClick(const Node& node, int sound) {
  if (!node.GetComponent<UIPlaySound>()) UIPort::Get().PlaySound(sound);
}

void UIPlaySound::On(SoundTrigger event) {
  if (event == trigger && Running()) Play();
}

void UIPlaySound::OnDisable() {
  if (trigger == SoundTrigger::OnDisable) Play();
}

}  // namespace game
