#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"

namespace game {

// What is heard at one instant.
struct StereoSample {
  float left = 0, right = 0;
};

// What a clip holds, shared with the thread that plays it.
struct Sound {
  // Reads an Ogg Vorbis file. From any thread; throws GameError for anything else.
  static std::shared_ptr<Sound> Read(std::string file, std::string_view name);

  std::string file;              // Ogg Vorbis
  std::vector<int16_t> decoded;  // instead of the file, if the sound is short
  int channels = 0;
  int rate = 0;        // samples a second
  int64_t length = 0;  // in samples of all channels
  std::atomic<bool> unloaded = false;
};

// A loaded sound. Short ones are decoded at once, so that they start without delay; music while it plays.
class AudioClip : public Asset {
 public:
  explicit AudioClip(std::shared_ptr<Sound> sound) : sound_(std::move(sound)) {}
  ~AudioClip() override { sound_->unloaded = true; }  // whoever plays it falls silent

  double Seconds() const { return static_cast<double>(sound_->length) / sound_->rate; }
  const std::shared_ptr<Sound>& GetSound() const { return sound_; }

 private:
  std::shared_ptr<Sound> sound_;
};

// Reads a sound from its start to its end, or again and again.
class SoundReader {
 public:
  SoundReader();
  ~SoundReader();
  SoundReader(const SoundReader&) = delete;

  void Open(std::shared_ptr<const Sound> sound, bool loop, double start = 0);  // seconds
  void Close();
  size_t Read(StereoSample* out, size_t count);  // fewer only at the end
  int64_t At() const;                            // the sample that comes next
  const Sound& GetSound() const { return *sound_; }

 private:
  friend struct Sound;
  struct Stream;
  size_t ReadPiece(StereoSample* out, size_t count);

  std::shared_ptr<const Sound> sound_;
  bool loop_ = false;
  size_t at_ = 0;  // in the decoded samples
  std::unique_ptr<Stream> stream_;
};

}  // namespace game
