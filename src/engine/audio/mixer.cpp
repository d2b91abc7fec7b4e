/*
 * Mixes up to 32 voices into one stereo stream. `Play` gives a voice an opened reader, `Mix` or
 * `Pass` moves it on and marks it `over` at its end, and `ClearFinished` brings the reader back to
 * the spare ones. One mutex guards voices, spare readers and group volumes; readers are opened and
 * closed outside it, so that the sound thread doesn't wait for the decoder. A voice that is not
 * `over` has a reader, and the code relies on that.
 */
#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>

namespace game {
namespace {

constexpr float kSoftEdge = 0.01f;  // seconds: a sound that is cut off at once would click

}  // namespace

void Mixer::Voice::FadeTo(float target, float seconds) {
  // The step is meant for the whole way between 0 and 1: half a second makes it 1/22050. Even a
  // fade of 0 seconds is stretched to 441 samples.
  const float samples = std::max(seconds, kSoftEdge) * kRate;
  fade_step = (target > fade ? 1 : -1) / samples;
}

Mixer::Mixer() {
  constexpr size_t kReaders = kVoices + 1;  // one more waits for a voice
  spare_readers_.reserve(kReaders);
  while (spare_readers_.size() < kReaders) spare_readers_.push_back(std::make_unique<SoundReader>());
}

std::unique_ptr<SoundReader> Mixer::TakeReader() {
  // Locks for itself, so `Play` has to call it before taking the mutex, which can't be locked
  // twice by one thread.
  const std::lock_guard lock(mutex_);
  if (spare_readers_.empty()) return std::make_unique<SoundReader>();
  std::unique_ptr<SoundReader> reader = std::move(spare_readers_.back());
  spare_readers_.pop_back();
  return reader;
}

int32_t Mixer::Play(std::shared_ptr<const Sound> sound, const PlayOptions& options) {
  // Read first, because `sound` is moved away below.
  const double rate = sound->rate;
  std::unique_ptr<SoundReader> reader = TakeReader();
  reader->Open(std::move(sound), options.loop, options.start);
  const std::lock_guard lock(mutex_);
  auto voice = std::find_if(voices_.begin(), voices_.end(), [](const Voice& v) { return v.over; });
  if (voice == voices_.end()) {
    // The largest number is the least important. A sound of priority 100 takes the place of one
    // with 128, but an equal one gets no voice.
    voice = std::max_element(voices_.begin(), voices_.end(), [](const Voice& a, const Voice& b) {
      return a.options.priority < b.options.priority;
    });
    if (voice->options.priority <= options.priority) return 0;
  }
  // The voice's former reader, if it still had one, is now in `reader`. Declared before the lock,
  // it is destroyed after the mutex is free again.
  std::swap(voice->reader, reader);
  // After INT32_MAX comes 1, so the number neither overflows nor becomes 0.
  voice->id = last_id_ = last_id_ % INT32_MAX + 1;
  voice->options = options;
  voice->filled = 0;
  voice->at = 0;
  // Samples of the sound for each one put out: 22050 Hz at pitch 2 gives 0.5 * 2 = 1.
  voice->step = rate / kRate * static_cast<double>(std::clamp(options.pitch, 0.1f, 10.0f));
  voice->fade = options.fade > 0 ? 0 : 1;
  voice->fade_step = 0;
  if (options.fade > 0) voice->FadeTo(1, options.fade);
  voice->heard = -1;
  voice->paused = voice->stopping = voice->over = false;
  return voice->id;
}

// The caller holds the mutex, and the pointer is good only as long as it does.
Mixer::Voice* Mixer::Find(int32_t id) {
  const auto found = std::find_if(voices_.begin(), voices_.end(),
                                  [&](const Voice& voice) { return !voice.over && voice.id == id; });
  return found == voices_.end() ? nullptr : &*found;
}

void Mixer::Stop(int32_t id, float fade) {
  const std::lock_guard lock(mutex_);
  Voice* voice = Find(id);
  if (!voice) return;
  voice->stopping = true;
  // A paused voice that is already silent has nothing to fade and ends at once.
  voice->over = voice->paused && voice->fade == 0;
  voice->FadeTo(0, fade);
}

void Mixer::Pause(int32_t id, bool paused) {
  const std::lock_guard lock(mutex_);
  Voice* voice = Find(id);
  // A voice that is stopping can't be paused, so its fade to the end is not disturbed.
  if (!voice || voice->stopping || voice->paused == paused) return;
  voice->paused = paused;
  voice->FadeTo(paused ? 0 : 1, 0);
}

void Mixer::SetVolume(int32_t id, float volume) {
  const std::lock_guard lock(mutex_);
  if (Voice* voice = Find(id)) voice->options.volume = volume;
}

bool Mixer::IsPlaying(int32_t id) const {
  const std::lock_guard lock(mutex_);
  const Voice* voice = const_cast<Mixer*>(this)->Find(id);
  return voice && !voice->paused && !voice->stopping;
}

double Mixer::SecondsInto(int32_t id) const {
  const std::lock_guard lock(mutex_);
  const Voice* voice = const_cast<Mixer*>(this)->Find(id);
  if (!voice || voice->reader->GetSound().length == 0) return 0;
  const Sound& sound = voice->reader->GetSound();
  const auto length = static_cast<double>(sound.length);
  // The reader is ahead by what lies in the block. With the reader at 1024, 512 filled and `at`
  // 100, sample 612 is next. After a loop the reader may be at 100 with `at` 50: that gives -362,
  // counted back from the sound's end.
  const double next =
      static_cast<double>(voice->reader->At()) - static_cast<double>(voice->filled) + voice->at;
  return (next < 0 ? next + length : std::fmod(next, length)) / sound.rate;  // the reader may have gone round
}

void Mixer::SetGroupVolume(SoundGroup group, float volume) {
  const std::lock_guard lock(mutex_);
  group_volumes_[static_cast<size_t>(group)] = volume;
}

// Keeps the samples that are still needed and reads more behind them.
bool Mixer::Voice::Refill() {
  // With `at` 511.5 and 512 filled, 511 samples go, the last one moves to the front and `at`
  // becomes 0.5. A high pitch may have carried `at` past the block; the rest then stays in `at`
  // and is skipped in the next one.
  const size_t used = std::min(static_cast<size_t>(at), filled);
  std::copy(block.begin() + static_cast<ptrdiff_t>(used), block.begin() + static_cast<ptrdiff_t>(filled),
            block.begin());
  filled -= used;
  at -= static_cast<double>(used);
  const size_t got = reader->Read(block.data() + filled, block.size() - filled);
  filled += got;
  return got > 0;
}

void Mixer::Voice::Mix(StereoSample* out, size_t count, float group_volume) {
  if (reader->GetSound().unloaded) over = true;
  const float volume = options.volume * group_volume;
  if (heard < 0) heard = volume;
  // A new volume is reached evenly over this buffer, since a jump would click.
  const float volume_step = (volume - heard) / static_cast<float>(count);
  for (size_t i = 0; i < count && !over; ++i) {
    if (fade_step != 0) {
      fade = std::clamp(fade + fade_step, 0.0f, 1.0f);
      if (fade == 1) fade_step = 0;
      if (fade == 0) over = stopping;
    }
    // Leaves before anything is read, so a paused voice keeps its position.
    if (paused && fade == 0) break;
    while (at + 1 >= static_cast<double>(filled) && !over) over = !Refill();
    if (over) break;
    // At 10.25 the result is three quarters of sample 10 and one quarter of sample 11. The
    // refilling above makes sure that the second one is there.
    const auto index = static_cast<size_t>(at);
    const auto part = static_cast<float>(at - static_cast<double>(index));
    const StereoSample &a = block[index], &b = block[index + 1];
    heard += volume_step;
    out[i].left += (a.left + (b.left - a.left) * part) * heard * fade;
    out[i].right += (a.right + (b.right - a.right) * part) * heard * fade;
    at += step;
  }
  heard = volume;
}

void Mixer::Mix(StereoSample* out, size_t count) {
  // The voices add to what is there, so the buffer has to start from silence.
  std::fill(out, out + count, StereoSample());
  {
    const std::lock_guard lock(mutex_);
    for (Voice& voice : voices_) {
      if (!voice.over) voice.Mix(out, count, group_volumes_[static_cast<size_t>(voice.options.group)]);
    }
  }
  for (size_t i = 0; i < count; ++i) {
    out[i] = {std::clamp(out[i].left, -1.0f, 1.0f), std::clamp(out[i].right, -1.0f, 1.0f)};
  }
}

// Here `at` counts from where the sound has started.
void Mixer::Voice::Pass(size_t count) {
  if (fade_step != 0) {
    fade = std::clamp(fade + fade_step * static_cast<float>(count), 0.0f, 1.0f);
    // After a `count` of 0 a fade-out is still at 1; without the test of its sign it would be
    // dropped here.
    if (fade == 1 && fade_step > 0) fade_step = 0;
    if (fade == 0) over = stopping;
  }
  if (paused && fade == 0) return;
  at += step * static_cast<double>(count);
  const Sound& sound = reader->GetSound();
  // The reader stays where `Open` has put it. A sound of 88200 samples started at 44100 has 44100
  // left; a loop goes round its whole length.
  const auto length = static_cast<double>(options.loop ? sound.length : sound.length - reader->At());
  if (options.loop && length > 0) at = std::fmod(at, length);
  if (at >= length || sound.unloaded) over = true;
}

void Mixer::Pass(size_t count) {
  const std::lock_guard lock(mutex_);
  for (Voice& voice : voices_) {
    if (!voice.over) voice.Pass(count);
  }
}

void Mixer::ClearFinished() {
  for (Voice& voice : voices_) {
    std::unique_ptr<SoundReader> finished;
    {
      const std::lock_guard lock(mutex_);
      // Mixing skips voices that are over, so their readers can be taken out and closed without
      // the lock.
      if (voice.over) finished = std::move(voice.reader);
    }
    if (!finished) continue;
    finished->Close();  // without holding up the sound
    const std::lock_guard lock(mutex_);
    spare_readers_.push_back(std::move(finished));
  }
}

}  // namespace game
