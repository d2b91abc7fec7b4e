#pragma once

#include <optional>
#include <string>

#include "engine/base/ref.h"

namespace game {

enum class GameState : int32_t;

// A player who taps through the first screens as a guest, until the login or the city is on the screen.
class Road : public Object {
 public:
  explicit Road(GameState goal) : goal_(goal) {}

  void Step();  // once a frame
  bool Arrived() const;

  struct Notice {
    std::string_view panel;
    std::string text;
  };
  static std::optional<Notice> NoticeInTheWay();

 private:
  GameState goal_;
  int64_t next_tap_ = 0;   // frame
  std::string_view seen_;  // the button that is tapped then
};

// Walks the road in the running program, prints each state with its times and memory, and ends the program:
// with 0 at the goal, with 1 and the reason if a notice or a standstill comes first. `started` is in device
// seconds.
class RoadRun : public Object {
 public:
  RoadRun(GameState goal, double started);

 private:
  void Update();
  void EndLap(double& longest);
  void Print(std::string_view what);
  void PrintSummary() const;

  Road road_;
  double started_;
  int64_t empty_memory_;
  std::string state_;
  double state_since_;
  // CPU seconds of the main thread: at the last lap, and the longest laps since the last line.
  double lap_began_;
  double longest_update_ = 0;
  double longest_drawing_ = 0;
  double waited_ = 0;              // seconds that the title has blocked touches before its news
  std::optional<double> arrived_;  // real seconds of the world
  int64_t settled_ = 0;            // frame
  bool ended_ = false;
};

}  // namespace game
