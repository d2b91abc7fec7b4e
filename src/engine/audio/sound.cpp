/*
 * Reads Ogg Vorbis sounds from memory and hands out their samples in stereo. `Sound::Read` decodes
 * a short sound at once and drops the file; a longer one keeps its file, and each SoundReader
 * opens a decoder of its own on it. Whether `file` is empty tells a reader which of the two it
 * has. A reader is opened, read piece by piece and closed before it is opened again, because
 * `Open` doesn't clear an old stream.
 */
#include "engine/audio/sound.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/package.h"

namespace game {
namespace {

constexpr int64_t kDecodedSeconds = 4;  // longer sounds are decoded while they play

// A file in memory, as the decoder wants to read it.
struct MemoryFile {
  // Not owned: the string has to stay in place as long as the decoder reads from it.
  const std::string* bytes;
  size_t at = 0;

  static size_t Read(void* out, size_t size, size_t count, void* self) {
    auto& file = *static_cast<MemoryFile*>(self);
    const size_t length = std::min(size * count, file.bytes->size() - file.at);
    std::memcpy(out, file.bytes->data() + file.at, length);
    file.at += length;
    return length;
  }
  // Any place from 0 to just behind the last byte will do; otherwise `at` stays as it was. The
  // decoder needs this to find the length and to jump.
  static int Seek(void* self, ogg_int64_t offset, int from) {
    auto& file = *static_cast<MemoryFile*>(self);
    const auto size = static_cast<ogg_int64_t>(file.bytes->size());
    const ogg_int64_t base = from == SEEK_SET   ? 0
                             : from == SEEK_CUR ? static_cast<ogg_int64_t>(file.at)
                                                : size;
    if (base + offset < 0 || base + offset > size) return -1;
    file.at = static_cast<size_t>(base + offset);
    return 0;
  }
  static long Tell(void* self) { return static_cast<long>(static_cast<MemoryFile*>(self)->at); }
};

const AssetKind kKind(".ogg", ClassOf<AudioClip>(), [](const AssetSource& source) -> AssetKind::Finish {
  // The sound is read and decoded while this function is being built; calling it only makes the
  // clip.
  return [sound = Sound::Read(source.Bytes(), source.name)] { return std::make_unique<AudioClip>(sound); };
});

// There is nothing to close, as the bytes belong to the Sound.
constexpr ov_callbacks kInMemory = {MemoryFile::Read, MemoryFile::Seek, nullptr, MemoryFile::Tell};

}  // namespace

// The decoder keeps a pointer to `file`, so a Stream must not be moved or copied once it is open.
struct SoundReader::Stream {
  explicit Stream(const std::string& bytes) : file{&bytes} {
    opened = ov_open_callbacks(&file, &vorbis, nullptr, 0, kInMemory) == 0;
  }
  ~Stream() {
    if (opened) ov_clear(&vorbis);
  }

  MemoryFile file;
  OggVorbis_File vorbis = {};
  bool opened;
};

std::shared_ptr<Sound> Sound::Read(std::string file, std::string_view name) {
  auto result = std::make_shared<Sound>();
  Sound& sound = *result;
  sound.file = std::move(file);
  SoundReader::Stream stream(sound.file);
  if (!stream.opened) throw GameError(Join(name, " is no Ogg Vorbis sound"));
  const vorbis_info& info = *ov_info(&stream.vorbis, -1);
  sound.channels = info.channels;
  sound.rate = static_cast<int>(info.rate);
  sound.length = ov_pcm_total(&stream.vorbis, -1);
  // At 44100 Hz the limit is 176400 samples, and a sound of just that length is still decoded.
  if (sound.length > kDecodedSeconds * sound.rate) return result;

  sound.decoded.resize(static_cast<size_t>(sound.length * sound.channels));
  size_t bytes = 0;
  const size_t all = sound.decoded.size() * sizeof(int16_t);
  // The decoder gives a piece at a time. 0 is the end and a negative number an error; both end the
  // loop without changing `bytes`.
  for (long got = 1; got > 0 && bytes < all; bytes += static_cast<size_t>(std::max(0L, got))) {
    got = ov_read(&stream.vorbis, reinterpret_cast<char*>(sound.decoded.data()) + bytes,
                  static_cast<int>(all - bytes), 0, sizeof(int16_t), 1, nullptr);
  }
  sound.decoded.resize(bytes / sizeof(int16_t));
  // Not earlier, since `stream` has been reading from it.
  sound.file = {};
  return result;
}

SoundReader::SoundReader() = default;
// Stands here because destroying a Stream needs its definition, which is in this file.
SoundReader::~SoundReader() = default;

void SoundReader::Open(std::shared_ptr<const Sound> sound, bool loop, double start) {
  sound_ = std::move(sound);
  loop_ = loop;
  // 1.5 seconds at 44100 Hz are sample 66150. A start behind the end becomes the end, where a
  // sound without a loop gives nothing more.
  const int64_t first = std::clamp<int64_t>(std::llround(start * sound_->rate), 0, sound_->length);
  at_ = std::min(static_cast<size_t>(first), sound_->decoded.size() / static_cast<size_t>(sound_->channels));
  if (sound_->file.empty()) return;
  stream_ = std::make_unique<Stream>(sound_->file);
  if (first > 0) ov_pcm_seek(&stream_->vorbis, first);
}

int64_t SoundReader::At() const {
  return stream_ ? ov_pcm_tell(&stream_->vorbis) : static_cast<int64_t>(at_);
}

void SoundReader::Close() {
  // The stream goes first: it points into the file that `sound_` keeps alive.
  stream_ = nullptr;
  sound_ = nullptr;
}

size_t SoundReader::Read(StereoSample* out, size_t count) {
  size_t read = 0;
  // A loop of 300 samples fills 512 with 300, an empty piece, a rewind and 212 more. Two empty
  // pieces in a row end the reading, or a sound without samples would loop here forever.
  bool rewound = false;
  while (read < count) {
    const size_t got = ReadPiece(out + read, count - read);
    read += got;
    if (got > 0) {
      rewound = false;
    } else if (!loop_ || std::exchange(rewound, true)) {  // an empty sound has no second round
      break;
    } else if (stream_) {
      ov_pcm_seek(&stream_->vorbis, 0);
    } else {
      at_ = 0;
    }
  }
  return read;
}

size_t SoundReader::ReadPiece(StereoSample* out, size_t count) {
  const auto channels = static_cast<size_t>(sound_->channels);
  if (stream_) {
    float** samples = nullptr;
    const long got = ov_read_float(&stream_->vorbis, &samples, static_cast<int>(count), nullptr);
    // The decoder has one array for each channel. Mono goes to both sides, and channels after the
    // second are left out.
    for (long i = 0; i < got; ++i) out[i] = {samples[0][i], samples[channels > 1 ? 1 : 0][i]};
    return static_cast<size_t>(std::max(0L, got));
  }
  // Can't fall below zero: `Open` limits `at_` to the decoded samples, and each piece adds no more
  // than what is left.
  const size_t left = sound_->decoded.size() / channels - at_;
  const size_t got = std::min(count, left);
  for (size_t i = 0; i < got; ++i) {
    const int16_t* sample = &sound_->decoded[(at_ + i) * channels];
    // 16 bits become -1 to just under 1: 16384 gives 0.5.
    out[i] = {sample[0] / 32768.0f, sample[channels > 1 ? 1 : 0] / 32768.0f};
  }
  at_ += got;
  return got;
}

}  // namespace game
