#include "engine/ui/play_sound.h"

#include "engine/scene/component_class.h"
#include "engine/ui/port.h"

namespace game {

static const ComponentClass<UIPlaySound> kClass("UIPlaySound", {{"Play", &UIPlaySound::Play}});

void UIPlaySound::Play() { UIPort::Get().PlaySound(sound); }

void UIPlaySound::On(SoundTrigger event) {
  if (event == trigger && Running()) Play();
}

void UIPlaySound::OnDisable() {
  if (trigger == SoundTrigger::OnDisable) Play();
}

}  // namespace game
