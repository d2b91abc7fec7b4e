#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/app_events.h"
#include "engine/input.h"

struct SDL_TouchFingerEvent;
struct SDL_Window;
struct SDL_WindowEvent;
union SDL_Event;

namespace game {

// The program's window. Hands on what the system reports: touches and keys to the input, the rest as events.
class Window {
 public:
  // Hidden windows draw into memory. Throws GameError if there can be no window.
  Window(const std::string& title, int width, int height, bool hidden, AppEvents& events, Input& input);
  ~Window();
  Window(const Window&) = delete;

  SDL_Window* Handle() const { return window_; }

  // Takes in what happened since the last call. While the program is in the background this waits.
  void Poll();
  bool CloseAsked() const { return close_asked_; }

 private:
  void Take(const SDL_Event& event);
  void TakeChange(const SDL_WindowEvent& change);
  void TakeTouch(const SDL_TouchFingerEvent& touch);
  void TakeKey(const SDL_Event& event);
  void ToggleFullScreen();
  void SetPaused(bool paused);
  void FitScreen();
  Vec2 Point(float x, float y) const;  // a place in the window, in its own units
  int32_t Finger(int64_t id, bool lifted);
  void FollowTextPlace();

  AppEvents& events_;
  Input& input_;
  SDL_Window* window_;
  std::vector<std::optional<int64_t>> fingers_;  // the system's number for each of ours
  std::optional<Rect> text_place_;
  int modifiers_ = 0;  // that were down with the last key
  bool paused_ = false;
  bool close_asked_ = false;
};

}  // namespace game
