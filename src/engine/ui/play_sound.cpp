#include "engine/ui/play_sound.h"

#include <utility>

#include "engine/audio/audio.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/port.h"

namespace game {
namespace {

const ComponentClass<UIPlaySound, &UIPlaySound::Play> kPlaySoundClass;

// A button or an icon may pass its click on to the cell around it, and what acts on a click may hide the node
// that has the sound. So the first to tell of it is heard, and nobody else in that frame.
bool IsFirstToTell(const Node& clicked) {
  static std::pair<int32_t, int64_t> last;  // the world and its frame
  const std::pair now(clicked.world().Dormant().Id(), clicked.world().Clock().frame);
  return std::exchange(last, now) != now;
}

}  // namespace

void UIPlaySound::Play() {
  if (audioClip) {
    if (Audio::Exists()) Audio::Current().Play(audioClip, {.group = SoundGroup::Ui, .volume = volume});
  } else if (trigger == SoundTrigger::OnClick) {
    UIPort::Get().PlaySound(kClickSound);
  }
}

void SoundClick(const Node& node, int sound) {
  const Ref<UIPlaySound> own = node.GetComponent<UIPlaySound>();
  const bool is_heard = own ? own->trigger == SoundTrigger::OnClick && own->Running() : sound > 0;
  if (!is_heard || !IsFirstToTell(node)) return;
  own ? own->Play() : UIPort::Get().PlaySound(sound);
}

// A button tells of the clicks that it takes: neither while it is off nor those that come too soon.
void UIPlaySound::OnClick() {
  if (!node().GetComponent<UIButton>()) SoundClick(node(), 0);
}

void UIPlaySound::On(SoundTrigger event) {
  if (event == trigger && Running()) Play();
}

void UIPlaySound::OnDisable() {
  if (trigger == SoundTrigger::OnDisable) Play();
}

}  // namespace game
