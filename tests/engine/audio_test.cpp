/*
 * Checks playback without a sound device. Sounds started through Audio or an AudioSource become
 * voices of the Mixer, and time passes for them in two ways: Listen mixes samples by hand and
 * measures them, or world.Frame moves the scene on. The expected moments follow from the lengths
 * of two real recordings, 0.789 s and 5 s. Other tests cover packages, saved volumes and the list
 * of sound names.
 */
#include "engine/audio/audio.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <set>

#include "engine/app_events.h"
#include "engine/audio/sound_list.h"
#include "engine/package.h"
#include "engine/package_writer.h"
#include "engine/preferences.h"
#include "engine/scene/world.h"
#include "support/folders.h"

namespace game {
namespace {

const Path kSounds = Path(SourceFolder()) / "content/sounds";

std::unique_ptr<AudioClip> Load(const char* file) {
  return std::make_unique<AudioClip>(Sound::Read(ReadFile(kSounds / file).value(), file));
}

// The loudest sample of the next seconds.
float Listen(Mixer& mixer, double seconds) {
  // Mixing moves the voices on, so a call whose result is dropped serves to let time pass.
  std::vector<StereoSample> heard(static_cast<size_t>(seconds * Mixer::kRate));
  mixer.Mix(heard.data(), heard.size());
  float loudest = 0;
  for (const StereoSample& sample : heard)
    loudest = std::max({loudest, std::abs(sample.left), std::abs(sample.right)});
  return loudest;
}

class AudioTest : public testing::Test {
 protected:
  ~AudioTest() override { std::filesystem::remove_all(folder); }
  const Path folder = std::filesystem::temp_directory_path() / Join("audio_test_", getpid());
  World world;
  AppEvents events;
  Preferences preferences{folder, events};
  // The order of the members matters: audio is built from the three above it, and the clips below
  // are destroyed before it, while the mixer still exists.
  Audio audio{world, events, preferences, Audio::Output::None};
  Mixer& mixer = audio.Voices();
  std::unique_ptr<AudioClip> effect = Load("effects/gem.ogg");  // 0.789 s
  std::unique_ptr<AudioClip> piece = Load("music/defeat.ogg");  // 5 s
};

TEST_F(AudioTest, ASoundEndsWhenItsTimeIsOver) {
  EXPECT_NEAR(effect->Seconds(), 0.789, 0.001);
  // Pitch 2 halves the length to 0.789 / 2 = 0.395 s. That voice still plays at 0.38 s and is over
  // at 0.41 s; the plain one is over at 0.81 s.
  const int32_t plain = audio.Play(effect.get()), high = audio.Play(effect.get(), {.pitch = 2});
  EXPECT_GT(Listen(mixer, 0.38), 0.01f);
  EXPECT_TRUE(mixer.IsPlaying(high));
  Listen(mixer, 0.03);
  EXPECT_FALSE(mixer.IsPlaying(high));
  EXPECT_TRUE(mixer.IsPlaying(plain));
  Listen(mixer, 0.4);
  EXPECT_FALSE(mixer.IsPlaying(plain));
  EXPECT_EQ(Listen(mixer, 0.1), 0);
}

TEST_F(AudioTest, WithoutADeviceSoundsEndOnTimeAllTheSame) {
  const int32_t plain = audio.Play(effect.get()), high = audio.Play(effect.get(), {.pitch = 2});
  const int32_t once = audio.Play(piece.get());
  // Nothing is mixed here; the frames of the world alone have to bring the voices to their end.
  // The checks fall at 0.35, 0.45, 0.85 and 5.85 s.
  const auto pass = [&](double seconds) {
    constexpr int kFrames = 10;
    for (int frame = 0; frame < kFrames; ++frame) world.Frame(seconds / kFrames);
  };
  pass(0.35);
  EXPECT_TRUE(mixer.IsPlaying(high));
  pass(0.1);
  EXPECT_FALSE(mixer.IsPlaying(high));
  EXPECT_TRUE(mixer.IsPlaying(plain));
  pass(0.4);
  EXPECT_FALSE(mixer.IsPlaying(plain));
  EXPECT_TRUE(mixer.IsPlaying(once));
  pass(5);
  EXPECT_FALSE(mixer.IsPlaying(once));

  auto& source = world.NewNode().AddComponent<AudioSource>();
  source.clip = piece.get();
  source.loop = true;
  source.Play();
  // Longer than the piece of 5 s, so without the loop it would be over.
  pass(8);
  EXPECT_TRUE(source.IsPlaying());
}

TEST_F(AudioTest, MusicGoesRoundAndGivesWay) {
  auto& source = world.NewNode().AddComponent<AudioSource>();
  source.clip = piece.get();
  source.loop = true;
  source.fade = 1;
  source.Play();
  // Two full rounds of 5 s and one second of the third.
  Listen(mixer, 11);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_GT(Listen(mixer, 1), 0.01f);

  source.clip = effect.get();
  // The new clip is silent, so whatever is heard now comes from the old piece, which fades out
  // over one second. After 0.9 + 0.2 s it must be gone.
  source.SetVolume(0);
  source.Play();
  EXPECT_GT(Listen(mixer, 0.9), 0.01f) << "the old piece was cut off";
  Listen(mixer, 0.2);
  EXPECT_EQ(Listen(mixer, 1), 0);
  // A voice without volume still counts as playing; switching off the node ends it.
  EXPECT_TRUE(source.IsPlaying());
  source.node().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, APausedSoundGoesOnWhereItWas) {
  auto& source = world.NewNode().AddComponent<AudioSource>();
  source.clip = effect.get();
  source.Play();
  Listen(mixer, 0.5);
  source.Pause();
  Listen(mixer, 5);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  EXPECT_TRUE(source.IsPlaying());
  // Together 0.5 + 0.35 = 0.85 s, more than the 0.789 s of the clip. Had it begun anew, it would
  // still be playing.
  Listen(mixer, 0.35);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, APieceBeginsWhereItWasLeft) {
  auto& source = world.NewNode().AddComponent<AudioSource>();
  source.clip = piece.get();
  source.loop = true;
  source.start = 4;
  source.Play();
  Listen(mixer, 0.5);
  EXPECT_NEAR(source.SecondsInto(), 4.5, 0.001);
  Listen(mixer, 1.5);
  // 4 + 2 = 6 s, less one round of 5. The new round begins at 0 and not at the start of 4, which
  // would give 5 here.
  EXPECT_NEAR(source.SecondsInto(), 1, 0.001) << "it has gone round";
  source.loop = false;
  // Play goes back to 4 s, so one second is left: still playing after 0.9 s, over after 1.1 s.
  source.Play();
  world.Frame(0.9);
  EXPECT_TRUE(source.IsPlaying());
  world.Frame(0.2);
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTest, TheLeastImportantSoundMakesRoom) {
  std::vector<int32_t> voices;
  for (size_t i = 0; i < Mixer::kVoices; ++i) {
    // A higher number means less important, so voice 5 is the first to go.
    voices.push_back(audio.Play(effect.get(), {.priority = i == 5 ? 200 : 100}));
  }
  // An equal priority does not push out a playing sound, and 0 says that no voice was given. With
  // 199 the new sound is more important than voice 5 and takes its place.
  EXPECT_EQ(audio.Play(effect.get(), {.priority = 200}), 0);
  EXPECT_NE(audio.Play(effect.get(), {.priority = 199}), 0);
  EXPECT_FALSE(mixer.IsPlaying(voices[5]));
  EXPECT_TRUE(mixer.IsPlaying(voices[4]));
}

TEST_F(AudioTest, AnUnloadedClipFallsSilent) {
  auto& source = world.NewNode().AddComponent<AudioSource>();
  source.clip = piece.get();
  source.Play();
  Listen(mixer, 1);
  // The source still has this clip set. Its voice must stop with the clip, and a later Play must
  // start nothing.
  piece.reset();
  EXPECT_EQ(Listen(mixer, 1), 0);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_THROW(Sound::Read("no sound", "x"), GameError);
}

TEST_F(AudioTest, SoundsLieInPackages) {
  const std::string path = folder / "sounds.bundle";
  std::filesystem::create_directories(folder);
  WritePackage(path, {{"gem.ogg", ReadFile(kSounds / "effects/gem.ogg").value()}, {"bad.ogg", "no sound"}});
  Package package(path);
  const Ref<AudioClip> clip = package.Load<AudioClip>("gem.ogg");
  EXPECT_EQ(clip->Name(), "gem");
  EXPECT_NE(audio.Play(clip), 0);
  // A broken file in a package gives null, where Sound::Read by itself throws.
  EXPECT_EQ(package.Load<AudioClip>("bad.ogg"), nullptr);
}

TEST_F(AudioTest, VolumesOutliveTheProgram) {
  audio.SetVolume(SoundGroup::Music, 0);
  audio.Play(piece.get(), {.group = SoundGroup::Music});
  EXPECT_EQ(Listen(mixer, 1), 0);
  // The pause makes the preferences write their file, which the second set then reads.
  events.paused(true);
  Preferences later(folder, events);
  EXPECT_EQ(Audio(world, events, later, Audio::Output::None).Volume(SoundGroup::Music), 0);
}

TEST_F(AudioTest, ANameStandsForSeveralRecordings) {
  SoundList list(ReadText(kSounds / "sounds.json").value());
  std::set<std::string> heard;
  std::string last;
  for (int i = 0; i < 30; ++i) {
    const std::string file = list.Pick("tap")->file;
    EXPECT_NE(file, last);
    // Also remembers the file for the next round, where the same one must not follow itself.
    heard.insert(last = file);
  }
  EXPECT_EQ(heard, std::set<std::string>({"tap_1.ogg", "tap_2.ogg", "tap_3.ogg"}));
  EXPECT_TRUE(list.Pick("city")->loop);
  EXPECT_EQ(list.Pick("silence"), nullptr);
}

}  // namespace
}  // namespace game
