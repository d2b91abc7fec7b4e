/*
 * Controls the frame rate, the world's time scale and the end of the program. Speed-up and
 * slow-down are kept as separate factors that ApplyPace multiplies: 2 and 0.5 give 1. A pause
 * writes 0 to the world but leaves the factors alone, which is how Resume finds the old pace
 * again.
 */
#include "shell/main_root.h"

#include "engine/app.h"
#include "engine/app_events.h"
#include "engine/scene/world.h"
#include "net/net_service.h"
#include "protocol/system.h"

namespace game {

void Main::ChangeFPS(bool loading) {
  const int rate = loading ? FPS_LOADING : FPS_DEFAULT;
  if (App::Exists()) App::Current().SetFrameRate(rate);
  standardDeltaTime = 1.0f / static_cast<float>(rate);
}

void Main::Pause() {
  if (!std::exchange(is_pause_, true)) World::Current().SetTimeScale(0);
}

void Main::Resume() {
  if (std::exchange(is_pause_, false)) ApplyPace();
}

void Main::SetGameSpeed(float timeScale) {
  if (timeScale < 1) return LogError("SetGameSpeed = ", timeScale);
  game_scale_ = timeScale;
  ApplyPace();
}

void Main::SetGameSlow(bool slow, float timeScale) {
  if (slow && timeScale > 1) return LogError("SetGameSlow = ", timeScale);
  slow_scale_ = slow ? timeScale : 1;
  // Ending a slow-down during a pause only stores the factor 1; applying it here would set time
  // running again.
  if (slow || !is_pause_) ApplyPace();
}

void Main::ResetPace() {
  is_pause_ = false;
  game_scale_ = slow_scale_ = 1;
  ApplyPace();
}

void Main::ApplyPace() { World::Current().SetTimeScale(game_scale_ * slow_scale_); }

void Main::QuitGame() {
  // The goodbye has to go out before the quit begins, while there is still a session to send it
  // through.
  if (NetService::Exists() && NetService::Current().HasSession()) SystemCGMessage::CG_Sys_Exit(true);
  if (App::Exists()) {
    App::Current().Quit();
  } else {
    AppEvents::Current().quitting();  // without a program around the game, as in tests, that is all
  }
}

}  // namespace game
