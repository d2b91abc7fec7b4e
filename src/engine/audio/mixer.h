#pragma once

#include <array>
#include <memory>
#include <mutex>

#include "engine/audio/sound.h"

namespace game {

// The player sets the loudness of each group.
enum class SoundGroup { Music, Voice, Ui };
inline constexpr size_t kSoundGroups = 3;

struct PlayOptions {
  SoundGroup group = SoundGroup::Voice;
  float volume = 1;
  float pitch = 1;     // 2: twice as fast, an octave higher
  int priority = 128;  // larger is less important
  bool loop = false;
  float fade = 0;    // seconds until it has its full volume
  double start = 0;  // seconds into the sound
};

// Adds up what plays. Its thread only mixes; voices are made and cleared away by the others.
class Mixer {
 public:
  static constexpr int kRate = 44100;
  static constexpr size_t kVoices = 32;

  Mixer();

  // Returns the number of the voice, never 0. With all voices busy the least important one makes room; 0 if
  // none is less important than this sound.
  int32_t Play(std::shared_ptr<const Sound> sound, const PlayOptions& options);
  void Stop(int32_t voice, float fade = 0);
  void Pause(int32_t voice, bool paused);
  void SetVolume(int32_t voice, float volume);
  bool IsPlaying(int32_t voice) const;      // neither over nor paused
  double SecondsInto(int32_t voice) const;  // its sound; 0 once it is over
  void SetGroupVolume(SoundGroup group, float volume);

  void Mix(StereoSample* out, size_t count);
  // Instead, where nobody ever hears anything: time passes, but no sound is decoded.
  void Pass(size_t count);
  void ClearFinished();

 private:
  // A voice reads its sound in blocks and steps through them as fast as its pitch asks.
  struct Voice {
    int32_t id = 0;
    PlayOptions options;
    std::unique_ptr<SoundReader> reader;
    std::array<StereoSample, 512> block;
    size_t filled = 0;
    double at = 0;  // in the block
    double step = 1;
    float heard = 0;      // the volume of the last sample, group included; -1 before the first
    float fade = 1;       // 0 to 1
    float fade_step = 0;  // a sample
    bool paused = false;
    bool stopping = false;
    bool over = true;

    void FadeTo(float target, float seconds);
    bool Refill();
    void Mix(StereoSample* out, size_t count, float group_volume);
    void Pass(size_t count);
  };
  Voice* Find(int32_t id);
  std::unique_ptr<SoundReader> TakeReader();

  mutable std::mutex mutex_;
  std::array<Voice, kVoices> voices_;
  std::vector<std::unique_ptr<SoundReader>> spare_readers_;
  std::array<float, kSoundGroups> group_volumes_ = {1, 1, 1};
  int32_t last_id_ = 0;
};

}  // namespace game
