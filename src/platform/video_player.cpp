/*
 * Plays the intro movie and runs a callback when it is over. PlayIntroVideo picks a mode from what
 * was seen before, marks the intro as seen and loads the screen's layout. MovieScreen then shows
 * the frames and destroys its node at the end or on a skip. VideoPlayer::OnUpdate takes the
 * absence of that screen as the end, so a movie that could not start finishes the same way as one
 * that was watched.
 */
#include "platform/video_player.h"

#include "data/login/game_servers.h"
#include "data/login/login_account.h"
#include "engine/audio/audio.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/movie.h"
#include "engine/preferences.h"
#include "engine/ui/sprite.h"
#include "framework/lasting_layout.h"
#include "shell/game_state.h"
#include "shell/tokens.h"

namespace game {
namespace {

constexpr std::string_view PLAYER_TAG = "PLAYER_TAG";

// Prefixed, or an account could be named like another preference.
std::string IntroServerKey() { return "IntroVideo_server_" + GameServers::Current().GetEffectServerId(); }
std::string IntroAccountKey() { return "IntroVideo_account_" + LoginAccount::Current().userID; }

// Destroys its node when the movie is over.
class MovieScreen : public Component {
 public:
  void Play(std::string file, int32_t mode) {
    // Not moved here, because the sound is read from the same bytes further down.
    movie_.emplace(file);
    ends_by_tap_ = mode == VideoPlayer::kEndedByTap;
    skip->SetActive(mode == VideoPlayer::kWithControls);
    pause_ = PauseGame();
    // Only the music's group is silenced, so the movie's own sound is still heard. OnDestroy
    // brings the music back.
    Audio::Current().Voices().SetGroupVolume(SoundGroup::Music, 0);
    try {
      sound_.emplace(Sound::Read(std::move(file), VideoPlayer::introVedioPath));
      Audio::Current().Play(&*sound_);
    } catch (const GameError&) {  // a silent movie
    }
  }

  void OnSkip() { node().Destroy(); }
  void OnTap() {
    // In the other modes a tap does nothing.
    if (ends_by_tap_) OnSkip();
  }

  void OnUpdate() override {
    if (!movie_) return;
    // The count before Advance tells whether a new frame was decoded. With 60 updates a second and
    // a movie of 30 frames, about half the updates have none and need no new texture.
    const int64_t shown = movie_->FramesDecoded();
    if (!movie_->Advance(seconds_)) return OnSkip();
    // Added after Advance, so the first update asks for second 0 and the movie starts at its
    // beginning. It counts real_delta because Play has paused the game.
    seconds_ += world().Clock().real_delta;
    if (movie_->FramesDecoded() != shown) Show(movie_->Frame());
  }

  void OnDestroy() override {
    // Audio may already be gone when the program closes. The volume is taken from the current
    // setting and not from a saved copy, so a change made meanwhile holds.
    if (Audio::Exists())
      Audio::Current().Voices().SetGroupVolume(SoundGroup::Music, Audio::Current().Volume(SoundGroup::Music));
  }

 private:
  void Show(Image frame) {
    const Vec2 size(static_cast<float>(frame.width), static_cast<float>(frame.height));
    // The smaller ratio fits the whole picture on the screen: 1280x720 on 1920x1200 gives 1.5 and
    // 1.67, so it is drawn at 1920x1080. The size must be taken before the frame is moved into the
    // texture.
    picture->SetSize(size * std::min(MainScreen().Width() / size.x, MainScreen().height / size.y));
    texture_.Write(std::move(frame));
    picture->SetTexture(&texture_);
  }

  Field<UITexture> picture{"picture"};
  Field<Node> skip{"skip"};
  std::optional<Movie> movie_;
  std::optional<AudioClip> sound_;
  Texture texture_{Image(1, 1)};
  PauseToken pause_;
  double seconds_ = 0;
  bool ends_by_tap_ = false;
};

// For a start scene that consists of the intro.
class PlayIntroVideo : public Component {
 public:
  void OnStart() override {
    VideoPlayer::PlayIntroVideo({this, [] { GameStateManager::Instance().StartSplash(); }});
  }
};

const ComponentClass<VideoPlayer> kVideoPlayerClass;
const ComponentClass<MovieScreen, &MovieScreen::OnSkip, &MovieScreen::OnTap> kMovieScreenClass;
const ComponentClass<PlayIntroVideo> kPlayIntroClass;

}  // namespace

// Whoever has seen it on this server and with this account is spared it.
VideoPlayer::Mode VideoPlayer::NextMode() {
  const Preferences& stored = Preferences::Current();
  // SavePlay stores 1 under each key, so the sum is 1 if only the server or only the account has
  // seen the intro, and 2 if both have. PLAYER_TAG, which belongs to neither, counts only when the
  // sum is 0.
  const int32_t seen = stored.GetInt(IntroServerKey()) + stored.GetInt(IntroAccountKey());
  return Mode{seen != 0 ? seen : stored.GetInt(PLAYER_TAG)};
}

void VideoPlayer::SavePlay() {
  for (const std::string& key : {IntroServerKey(), IntroAccountKey(), std::string(PLAYER_TAG)})
    Preferences::Current().SetInt(key, 1);
}

void VideoPlayer::PlayIntroVideo(Callback<> callback) {
  VideoPlayer& self = *Instance();
  if (self.is_playing_) return LogError("a video is playing");
  const Mode mode = NextMode();
  LogInfo(int32_t{mode}, " PlayerType");
  // No screen and no marks: the callback runs at once, inside this call.
  if (mode == kSkipped) return callback();
  self.play_end_ = std::move(callback);
  self.is_playing_ = true;
  self.start_frame_ = self.world().Clock().frame;
  // Must follow NextMode, which would otherwise find the new marks and never see a first time.
  // Written before the movie starts, so an intro broken off halfway counts as seen.
  SavePlay();
  auto file = ReadFile(PackagedFolder() / introVedioPath);
  // is_playing_ stays set on purpose of the flow: with no screen and no layout awaited, OnUpdate
  // ends the playback and runs the callback.
  if (!file) return;
  self.layout_.Ask("MovieScreen", {&self, [&self, mode, file = std::move(*file)](const Ref<Asset>& layout) {
                                     self.screen_ = &AddToGlobalRoot(*layout.As<Template>());
                                     if (!Guarded(introVedioPath, [&] {
                                           self.screen_->GetComponent<MovieScreen>()->Play(file, mode);
                                         }))
                                       self.screen_->Destroy();
                                   }});
}

void VideoPlayer::OnUpdate() {
  // Still busy while the screen exists or its layout is loading.
  if (!is_playing_ || screen_ || layout_.Waiting()) return;
  // Counted from the start of playback, so the callback waits at least this many frames even if no
  // movie appeared.
  if (world().Clock().frame - start_frame_ < MIN_PLAY_FRAME_COUNT) return;
  Preferences::Current().SetInt("isIntroVideoPlayed", 1);
  Preferences::Current().Save();
  // Cleared before the callback, which could otherwise not start another video. exchange empties
  // play_end_ first for the same reason: a callback stored during the call is not overwritten.
  is_playing_ = false;
  layout_.Drop();
  std::exchange(play_end_, {})();
}

}  // namespace game
