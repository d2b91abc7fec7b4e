#pragma once

#include <string_view>

#include "core/singleton_behaviour.h"
#include "engine/scene/template.h"
#include "shell/asset_provider.h"

namespace game {

// Plays the intro over the whole screen while the game stands still. On the node that outlives all scenes.
class VideoPlayer : public KXCore::SingletonBehaviour<VideoPlayer> {
 public:
  static constexpr std::string_view introVedioPath = "Videos/IntroVideo.ogv";  // in the packaged folder
  static constexpr int MIN_PLAY_FRAME_COUNT = 5;

  // The first time on a device only its button skips it; for another server or account any tap does.
  enum Mode : int32_t { kWithControls, kEndedByTap, kSkipped };
  static Mode NextMode();
  static void SavePlay();

  // Without the file, the callback follows after a few frames.
  static void PlayIntroVideo(Callback<> callback);

  void OnUpdate() override;

 private:
  Callback<> play_end_;
  AssetUse layout_{ClassOf<Template>()};
  Ref<Node> screen_;  // until the movie is over
  int64_t start_frame_ = 0;
  bool is_playing_ = false;
};

}  // namespace game
