/*
 * Plays a clip, or the game's numbered click sound, when the event chosen as trigger arrives.
 * Events go through On(), which compares them with the trigger; OnClick() lets just one report a
 * frame through, so SoundClick() can come ahead of the click's own action.
 */
#include "engine/ui/play_sound.h"

#include <utility>

#include "engine/audio/audio.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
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
  const Ref<UIPlaySound> own = node.GetComponent<UIPlaySound>();
  own ? own->OnClick() : UIPort::Get().PlaySound(sound);
}

// Once, whoever is the first to tell of the click: what acts on it may hide the node.
void UIPlaySound::OnClick() {
  const int64_t frame = world().Clock().frame;
  if (std::exchange(clicked_in_, frame) != frame) On(SoundTrigger::OnClick);
}

void UIPlaySound::On(SoundTrigger event) {
  if (event == trigger && Running()) Play();
}

void UIPlaySound::OnDisable() {
  // Not through On(), so the sound doesn't depend on Running() while the component goes off.
  if (trigger == SoundTrigger::OnDisable) Play();
}

}  // namespace game
