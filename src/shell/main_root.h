#pragma once

#include <string_view>

#include "engine/base/log.h"
#include "engine/base/port.h"

namespace game {

enum class EmMarkPoint : int32_t;

// The statistics server, as the program's root reaches it.
class ReportPort : public Port<ReportPort> {
 public:
  virtual void SendException(LogKind, std::string_view /*errorInfo*/) {}
  virtual void SendMarkPointInfo(EmMarkPoint) {}
};

// The pace of the whole game, and its end.
class Main {
 public:
  static constexpr std::string_view BundleVersion = "1.0.3";

  static constexpr int FPS_DEFAULT = 30;
  static constexpr int FPS_LOADING = 120;  // a load takes a step a frame, as fast as the display allows
  static void ChangeFPS(bool loading);
  static inline float standardDeltaTime = 0.033f;  // seconds a frame, by the rate that is asked for

  // Pauses do not nest, and a new speed ends the standstill; a screen holds a PauseGame() token instead.
  static void Pause();
  static void Resume();
  static bool isPause() { return is_pause_; }
  static void SetGameSpeed(float timeScale);            // 1 or more
  static void SetGameSlow(bool slow, float timeScale);  // 1 or less
  static float gameTimeScale() { return game_scale_; }
  static float slowTimeScale() { return slow_scale_; }
  static void ResetPace();

  static void QuitGame();  // says goodbye to the game server, if there is a session
  static void SendException(LogKind type, std::string_view errorInfo) {
    ReportPort::Get().SendException(type, errorInfo);
  }
  static void SendMarkPointInfo(EmMarkPoint markPoint) { ReportPort::Get().SendMarkPointInfo(markPoint); }

 private:
  static void ApplyPace();

  static inline bool is_pause_ = false;
  static inline float game_scale_ = 1;
  static inline float slow_scale_ = 1;
};

}  // namespace game
