/*
 * Plays the effects and the music of the game on a fixed set of audio sources. PlaySound queues a
 * table row; StartNext takes one row a frame, GetAudioInfo finds it a channel, and Play picks a
 * recording. If its clip is held, Start plays it at once; otherwise Load asks for it and
 * LoadSoundFileOver starts the waiting channel when it arrives. PlayBackGround skips the queue and
 * uses the one music channel. The switches "Music" and "Voice" in the preferences decide whether
 * either is heard.
 */
#include "shell/audio_manager.h"

#include <algorithm>
#include <map>

#include "engine/audio/audio.h"
#include "engine/audio/sound_list.h"
#include "engine/preferences.h"
#include "engine/scene/world.h"
#include "shell/asset_provider.h"
#include "tables/rows/sounds.h"

namespace game {
namespace {

constexpr float kMusicFade = 0.4f;  // seconds

// A switch that was never stored counts as on, and so does any switch while there are no
// preferences yet.
bool SoundSwitch(std::string_view name) {
  return !Preferences::Exists() || Preferences::Current().GetInt(name, 1) == 1;
}

void SetSoundSwitch(std::string_view name, bool on) {
  Preferences::Current().SetInt(name, on);
  Preferences::Current().Save();
}

}  // namespace

class AudioMgr::Channels : public Object {
 public:
  struct AudioInfo {
    Ref<AudioSource> source;
    Ptr<const SoundTemplateVO> temp = nullptr;
    // A view of a key of `clips_`. Map keys stay where they are until erased, so this has to be
    // blanked before its clip is removed, as Clear does.
    std::string_view filename = {};  // as in `clips_`
    bool isWaiting = false;
    bool loop = false;
  };

  Channels(Node& parent, std::string_view sound_list, int count)
      : sounds_(sound_list), node_(&parent.world().NewNode("AudioMgr", &parent)) {
    music.source = &node_->AddComponent<AudioSource>();
    music.source->group = SoundGroup::Music;
    music.source->fade = kMusicFade;
    while (count-- > 0) effects.push_back({&node_->AddComponent<AudioSource>()});
    toPlayList.reserve(64);
    // EndFrame runs once a frame, which is what moves the queue on.
    parent.world().At(Phase::Layout).Add(this, &Channels::EndFrame);
  }
  ~Channels() override {
    if (node_) node_->DestroyNow();
  }

  // The first effect of a frame is heard before what else that frame does, such as to build the screen that a
  // button opens. The others follow, one a frame.
  void Ask(const SoundTemplateVO& row) {
    // The same row is dropped if it has started in this frame or is still queued, so three
    // requests for one sound in a frame are heard once. Rows are compared by address.
    if (started_ == &row || std::ranges::count(toPlayList, &row) > 0) return;
    toPlayList.push_back(&row);
    StartNext();
  }

  void Play(AudioInfo& channel, const SoundTemplateVO& row, bool loop) {
    // Must come before `temp` is replaced, since IsOfPlace and the id refer to the old row. While
    // the channel waits, its source does not yet play that row, so its position would be filed
    // under the wrong music.
    if (&channel == &music && IsOfPlace() && !music.isWaiting)
      left_at_[music.temp->soundID] = music.source->SecondsInto();
    channel.temp = &row;
    channel.loop = loop;
    channel.isWaiting = true;
    // Of several recordings of a sound, another one each time.
    const std::string_view name = ShortFileName(row.soundName);
    const SoundList::Entry* recording = sounds_.Pick(name);
    // A sound without an entry in the list is its own single recording, under its short name.
    const auto& [file, clip] = Clip(recording ? recording->file : name);
    channel.filename = file;
    if (clip.Held()) {
      Start(channel, clip.Held());
    } else {
      Load(file);
    }
  }

  void Load(std::string_view name) {
    auto& [file, clip] = Clip(name);
    // One request per file is enough: LoadSoundFileOver looks through the channels for those that
    // wait for it.
    if (clip.Held() || clip.Waiting()) return;
    // The callback refers to the map's own key. Erasing the entry destroys its AssetUse, which
    // cancels the request, so the reference is not used after the key is gone.
    clip.Ask(file, [this, &file](const Ref<Asset>& loaded) { LoadSoundFileOver(file, loaded); });
  }

  // Play picks the recording later, so all of them are fetched ahead, with the same fallback on
  // the short name.
  void LoadAll(const SoundTemplateVO& row) {
    const std::string_view name = ShortFileName(row.soundName);
    const auto recordings = sounds_.Recordings(name);
    for (const SoundList::Entry& recording : recordings) Load(recording.file);
    if (recordings.empty()) Load(name);
  }

  void Clear() {
    for (AudioInfo& channel : effects) {
      channel.isWaiting = false;
      channel.filename = {};
    }
    cacheMusicID = 0;
    if (!IsOfPlace()) {
      music.source->Stop();
      music.source->clip = Ref<AudioClip>();
      // Resets everything but the source. With `filename` empty, no clip matches in the erase
      // below and the map is emptied; music of a place keeps its clip.
      music = {music.source};
    }
    std::erase_if(clips_, [&](const Clips::value_type& clip) { return clip.first != music.filename; });
  }

  AudioInfo music;
  std::vector<AudioInfo> effects;
  std::vector<const SoundTemplateVO*> toPlayList;
  int32_t cacheMusicID = 0;  // requested while music was off
  bool music_paused = false;

 private:
  using Clips = std::map<std::string, AssetUse, std::less<>>;

  Clips::value_type& Clip(std::string_view file) {
    const auto found = clips_.find(file);
    return found != clips_.end() ? *found
                                 : *clips_.try_emplace(std::string(file), ClassOf<AudioClip>()).first;
  }

  // If A, B and C are asked for in one frame, A starts inside Ask. The StartNext here then finds
  // `started_` set and does nothing; B starts at the end of the next frame and C one frame later.
  void EndFrame() {
    StartNext();
    started_ = nullptr;
    // Who stays with a fight's result goes on to hear music after its fanfare.
    const bool had_its_turn = music.temp && !music.loop && !music.isWaiting && !music.source->IsPlaying();
    if (had_its_turn && !music_paused && IsMusicOn()) PlayBackGround(MUSIC_CITY);
  }

  // Such music goes on where it was after a fight or a visit elsewhere. That of a fight begins anew.
  bool IsOfPlace() const {
    return music.temp && (music.temp->soundID == MUSIC_CITY || music.temp->soundID == MUSIC_PVPCITY);
  }

  void StartNext() {
    if (started_ || toPlayList.empty() || !IsVoiceOn()) return;
    const SoundTemplateVO& row = *toPlayList.front();
    // Set even for a row without a file name or a free channel, so such a row uses up the turn of
    // its frame.
    started_ = &row;
    toPlayList.erase(toPlayList.begin());
    if (row.soundName.empty()) return;
    // With no channel to be had, the effect is dropped, not put back in the queue.
    if (AudioInfo* channel = GetAudioInfo(row)) Play(*channel, row, false);
  }

  // Tries three things in order: the channel that last had the same positive `solo` number, even
  // if it is busy; an idle channel; the busy one with the highest `priority` number, provided that
  // is above the new row's. A row of 100 against busy channels of 90, 120 and 150 takes over the
  // 150; against 90 and 100 it gets null.
  AudioInfo* GetAudioInfo(const SoundTemplateVO& row) {
    for (AudioInfo& channel : effects) {
      if (row.solo > 0 && channel.temp && channel.temp->solo == row.solo) return &channel;
    }
    AudioInfo* least = nullptr;
    for (AudioInfo& channel : effects) {
      if (!channel.isWaiting && !channel.source->IsPlaying()) return &channel;
      if (channel.temp->priority > (least ? least->temp->priority : row.priority)) least = &channel;
    }
    return least;
  }

  // Of the channels that wait for one clip only the first starts, so that a burst is not heard at once.
  void LoadSoundFileOver(std::string_view file, const Ref<Asset>& clip) {
    if (!clip) LogError("LoadSoundFileOver: Convert ", file, " to clip failed.");
    // Starts as true if loading failed, so the channels below stop waiting and none is started.
    bool started = !clip;
    const auto deliver = [&](AudioInfo& channel) {
      // A channel that was given another file in the meantime no longer matches and is left to
      // wait for that one.
      if (!channel.isWaiting || channel.filename != file) return;
      channel.isWaiting = false;
      if (!std::exchange(started, true)) Start(channel, clip);
    };
    std::ranges::for_each(effects, deliver);
    deliver(music);
  }

  void Start(AudioInfo& channel, const Ref<Asset>& clip) {
    channel.isWaiting = false;
    AudioSource& source = *channel.source;
    // Music that plays fades out by itself; a paused one would go on.
    if (&channel != &music || std::exchange(music_paused, false)) source.Stop();
    source.clip = clip.As<AudioClip>();
    source.priority = channel.temp->priority;
    source.loop = channel.loop;
    // An id with no saved position yields 0, the beginning.
    if (&channel == &music) source.start = left_at_[channel.temp->soundID];
    source.SetVolume(channel.temp->soundVolume);
    // Music switched off during the load still gets its clip, so that LetMusicPlay can start it
    // later.
    if (&channel != &music || IsMusicOn()) source.Play();
  }

  SoundList sounds_;
  Ref<Node> node_;
  Clips clips_;
  Ptr<const SoundTemplateVO> started_ = nullptr;  // in this frame
  std::map<int32_t, double> left_at_;             // seconds, by the id of the music
};

AudioMgr::AudioMgr(Node& parent, std::string_view sound_list, int channels)
    : channels_(std::make_unique<Channels>(parent, sound_list, channels)) {}
AudioMgr::~AudioMgr() = default;

// True means that the request was passed on, not that it will be heard: it may be a repeat or find
// no channel.
bool AudioMgr::PlaySound(int32_t soundId) {
  if (soundId == 0 || !Exists() || !IsVoiceOn()) return false;
  const auto row = SoundTemplateVODataCenter::GetTemplateVO(soundId, false);
  if (!row) return false;
  Current().channels_->Ask(*row);
  return true;
}

bool AudioMgr::PlayBackGround(int32_t musicId, bool loop) {
  if (musicId == 0 || !Exists()) return false;
  Channels& channels = *Current().channels_;
  // Noted before the row is looked up, so that LetMusicPlay can ask for this music once it is on
  // again. A request while music is on clears the note.
  channels.cacheMusicID = IsMusicOn() ? 0 : musicId;
  if (!IsMusicOn()) return false;
  const auto row = SoundTemplateVODataCenter::GetTemplateVO(musicId, true);
  if (!row) return false;
  if (row->soundName.empty()) {
    LogError("MusicName Is Not Exist：");
    return false;
  }
  Channels::AudioInfo& music = channels.music;
  // Compared by file name, so two ids that share a recording count as the same music, and asking
  // again does not restart it.
  const bool same = music.temp && music.temp->soundName == row->soundName;
  if (same && !music.isWaiting && !channels.music_paused && music.source->IsPlaying()) return true;
  channels.Play(music, *row, loop);
  return true;
}

void AudioMgr::PlayOutcome(bool won) { PlayBackGround(won ? SOUND_WIN : SOUND_LOSE, false); }

bool AudioMgr::CheckSoundIsPlaying(int32_t soundID) {
  const auto row = SoundTemplateVODataCenter::GetTemplateVO(soundID, false);
  if (!row || !Exists()) return false;
  const Channels& channels = *Current().channels_;
  for (const SoundTemplateVO* queued : channels.toPlayList) {
    // An effect still in the queue counts as playing.
    if (queued->soundName == row->soundName) return true;
  }
  for (const Channels::AudioInfo& channel : channels.effects) {
    if (channel.temp && channel.temp->soundName == row->soundName) return channel.source->IsPlaying();
  }
  return false;
}

void AudioMgr::LoadSound(int32_t soundId) {
  const auto row = SoundTemplateVODataCenter::GetTemplateVO(soundId, false);
  if (!row || row->soundName.empty() || !Exists()) return;
  Current().channels_->LoadAll(*row);
}

void AudioMgr::ClearAudioMgr() {
  if (Exists()) Current().channels_->Clear();
}

bool AudioMgr::IsMusicOn() { return SoundSwitch("Music"); }
bool AudioMgr::IsVoiceOn() { return SoundSwitch("Voice"); }

void AudioMgr::SetMusicOn(bool on) {
  // Stored first, because LetMusicPlay may call PlayBackGround, which reads the switch and would
  // merely note the id again if it were still off.
  SetSoundSwitch("Music", on);
  LetMusicPlay(on);
}

// Pauses or resumes without touching the stored switch. On resuming, music requested in the
// meantime goes before the paused one, and it loops whatever the request said, since the id alone
// was kept.
void AudioMgr::LetMusicPlay(bool plays) {
  if (!Exists()) return;
  Channels& channels = *Current().channels_;
  AudioSource& source = *channels.music.source;
  if (!plays) {
    source.Pause();
    channels.music_paused = true;
  } else if (channels.cacheMusicID != 0) {
    PlayBackGround(channels.cacheMusicID, true);
  } else if (std::exchange(channels.music_paused, false) || !source.IsPlaying()) {
    source.Play();
  }
}

void AudioMgr::SetVoiceOn(bool on) {
  Audio::Current().SetVolume(SoundGroup::Ui, on ? 1 : 0);
  SetSoundSwitch("Voice", on);
}

// "ui/click/open" gives "open". A name without a slash, or with one at the very start, is returned
// whole.
std::string_view AudioMgr::ShortFileName(std::string_view name) {
  const size_t first = name.find('/');
  return first == name.npos || first == 0 ? name : name.substr(name.rfind('/') + 1);
}

// Music whose clip is still loading counts as current; 0 means none.
int32_t AudioMgr::CurrentMusic() {
  if (!Exists() || !IsMusicOn()) return 0;
  const Channels::AudioInfo& music = Current().channels_->music;
  return music.temp && (music.isWaiting || music.source->IsPlaying()) ? music.temp->soundID : 0;
}

}  // namespace game
