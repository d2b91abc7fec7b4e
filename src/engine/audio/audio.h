#pragma once

#include <string_view>
#include <vector>

#include "engine/audio/mixer.h"
#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

struct AppEvents;
class Preferences;

// What the player hears. Without a device everything plays all the same, as fast as the frames say.
class Audio : public Object, public Singular<Audio> {
 public:
  enum class Output { Device, None };
  Audio(World& world, AppEvents& events, Preferences& preferences, Output output);
  ~Audio() override;

  // A sound that nobody has to hold. Returns its number among the mixer's voices, 0 if it can't be heard.
  int32_t Play(const Ref<AudioClip>& clip, const PlayOptions& options = {});

  // Kept between runs, 0 to 1.
  float Volume(SoundGroup group) const { return volumes_[static_cast<size_t>(group)]; }
  void SetVolume(SoundGroup group, float volume);

  Mixer& Voices() { return mixer_; }

 private:
  void Update();
  void OpenDevice();
  void FollowSpeakers();

  World& world_;
  Preferences& preferences_;
  Mixer mixer_;
  uint32_t device_ = 0;
  std::array<float, kSoundGroups> volumes_;
  double opened_at_ = 0;
  bool paused_ = false;
};

template <>
struct EnumNames<SoundGroup> {
  static constexpr std::pair<std::string_view, SoundGroup> kAll[] = {
      {"Music", SoundGroup::Music}, {"Voice", SoundGroup::Voice}, {"Ui", SoundGroup::Ui}};
};

// Plays one clip at a time and falls silent with its node.
class AudioSource : public Component {
 public:
  Field<AudioClip> clip{"clip"};
  Field<SoundGroup> group{"group", SoundGroup::Voice};
  Field<int32_t> priority{"priority", 128};  // larger is less important
  Field<float> pitch{"pitch", 1};
  Field<bool> loop{"loop", false};
  Field<float> fade{"fade", 0};  // seconds in which a clip ends or gives way to the next
  Field<bool> play_on_enable{"playOnEnable", false};

  double start = 0;  // seconds into the clip

  float Volume() const { return volume_; }
  void SetVolume(float volume);

  void Play();  // from `start`, or on from where it was paused
  void Pause();
  void Stop();
  bool IsPlaying() const;
  double SecondsInto() const;  // the clip; 0 once it is over

  void OnEnable() override;
  void OnDisable() override;

 private:
  Field<float> volume_{"volume", 1};
  int32_t voice_ = 0;
  bool paused_ = false;
};

}  // namespace game
