/*
 * Connects the mixer to an SDL device, keeps the volume of each group in the preferences and lets
 * a scene node play a clip. With a device, SDL calls the mixer from its own thread whenever it
 * needs samples; without one, `Update` moves the voices on by the time of the frame. In both cases
 * `Update` collects the voices that have ended. AudioSource holds just a voice's number, which
 * finds nothing in the mixer once that voice is over.
 */
#include "engine/audio/audio.h"

#include <SDL.h>

#include "engine/app_events.h"
#include "engine/preferences.h"
#include "engine/scene/world.h"

namespace game {
namespace {

// Indexed by SoundGroup, so the order has to be that of the enum.
constexpr const char* kVolumeKeys[] = {"MusicVolume", "VoiceVolume", "UiVolume"};
constexpr int kSamplesAhead = 512;  // 12 ms: a click is heard at once
constexpr double kShortLife = 1;    // seconds: a device that is lost so soon is broken

}  // namespace

Audio::Audio(World& world, AppEvents& events, Preferences& preferences, Output output)
    : world_(world), preferences_(preferences) {
  for (size_t i = 0; i < kSoundGroups; ++i) {
    volumes_[i] = std::clamp(preferences.GetFloat(kVolumeKeys[i], 1), 0.0f, 1.0f);
    mixer_.SetGroupVolume(static_cast<SoundGroup>(i), volumes_[i]);
  }
  // Comes before the early returns, because voices need `Update` most where there is no device.
  world.At(Phase::Poll).Add(this, &Audio::Update);
  if (output == Output::None) return;
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
    LogWarning("no sound: ", SDL_GetError());
    return;
  }
  OpenDevice();
  // The state is also kept in `paused_`, so that a device opened later starts with it.
  events.paused.Add({this, [this](bool paused) { SDL_PauseAudioDevice(device_, paused_ = paused); }});
  events.speakersChanged.Add(this, &Audio::FollowSpeakers);
}

Audio::~Audio() {
  // Has to happen before the members go: the callback holds a pointer to `mixer_`, and SDL lets a
  // running call finish here.
  if (device_ != 0) SDL_CloseAudioDevice(device_);
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void Audio::OpenDevice() {
  SDL_AudioSpec wanted = {};
  wanted.freq = Mixer::kRate;
  wanted.format = AUDIO_F32SYS;
  wanted.channels = 2;
  wanted.samples = kSamplesAhead;
  wanted.userdata = &mixer_;
  wanted.callback = [](void* mixer, Uint8* out, int bytes) {
    static_cast<Mixer*>(mixer)->Mix(reinterpret_cast<StereoSample*>(out),
                                    static_cast<size_t>(bytes) / sizeof(StereoSample));
  };
  // The last 0 allows no deviation from `wanted`: SDL converts for the device, and the mixer can
  // count on its own rate and format.
  device_ = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
  opened_at_ = world_.Clock().real_time;
  if (device_ == 0) return LogWarning("no sound: ", SDL_GetError());
  SDL_PauseAudioDevice(device_, paused_);
}

// Leaves a working device alone and replaces a lost one. One opened at 10.0 s and lost at 10.4 s
// is closed but not reopened, or a broken device could be opened and lost without end. The next
// change of speakers finds `device_` at 0 and tries again.
void Audio::FollowSpeakers() {
  if (device_ != 0 && SDL_GetAudioDeviceStatus(device_) != SDL_AUDIO_STOPPED) return;
  const bool was_broken = device_ != 0 && world_.Clock().real_time < opened_at_ + kShortLife;
  if (device_ != 0) SDL_CloseAudioDevice(std::exchange(device_, 0));
  if (!was_broken) OpenDevice();
}

void Audio::Update() {
  // A frame of 1/30 s passes 1470 samples. A long stall counts as one second at most.
  if (device_ == 0)
    mixer_.Pass(
        static_cast<size_t>(static_cast<float>(Mixer::kRate) * std::min(world_.Clock().real_delta, 1.0f)));
  mixer_.ClearFinished();
}

int32_t Audio::Play(const Ref<AudioClip>& clip, const PlayOptions& options) {
  return clip ? mixer_.Play(clip->GetSound(), options) : 0;
}

void Audio::SetVolume(SoundGroup group, float volume) {
  const auto index = static_cast<size_t>(group);
  volumes_[index] = std::clamp(volume, 0.0f, 1.0f);
  mixer_.SetGroupVolume(group, volumes_[index]);
  preferences_.SetFloat(kVolumeKeys[index], volumes_[index]);
}

void AudioSource::SetVolume(float volume) {
  volume_ = volume;
  Audio::Current().Voices().SetVolume(voice_, volume);
}

void AudioSource::Play() {
  if (!Audio::Exists()) return;
  Audio& audio = Audio::Current();
  // A paused voice goes on where it was. If it has ended or lost its place meanwhile, the clip
  // starts anew below.
  if (std::exchange(paused_, false)) {
    audio.Voices().Pause(voice_, false);
    if (IsPlaying()) return;
  }
  // The old voice fades out while the new one fades in, so for `fade` seconds both are heard.
  audio.Voices().Stop(voice_, fade);
  voice_ = audio.Play(clip, {.group = group,
                             .volume = volume_,
                             .pitch = pitch,
                             .priority = priority,
                             .loop = loop,
                             .fade = fade,
                             .start = start});
}

void AudioSource::Pause() {
  paused_ = IsPlaying();
  Audio::Current().Voices().Pause(voice_, true);
}

void AudioSource::Stop() {
  paused_ = false;
  if (Audio::Exists()) Audio::Current().Voices().Stop(voice_, fade);
}

bool AudioSource::IsPlaying() const { return Audio::Current().Voices().IsPlaying(voice_); }

double AudioSource::SecondsInto() const { return Audio::Current().Voices().SecondsInto(voice_); }

void AudioSource::OnEnable() {
  if (play_on_enable) Play();
}

void AudioSource::OnDisable() { Stop(); }

static const ComponentClass<AudioSource, &AudioSource::Play, &AudioSource::Pause, &AudioSource::Stop>
    kAudioSource;

}  // namespace game
