#pragma once

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <optional>
#include <thread>

#include "engine/draw/renderer.h"
#include "engine/scene/world.h"
#include "shell/game_content.h"
#include "support/running_game.h"

namespace game {

// The running game in a window that nobody sees.
class DrawnGame {
 public:
  DrawnGame(int width, int height) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    game_.emplace();
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window_ = SDL_CreateWindow("", 0, 0, width, height, Renderer::PrepareWindow());
    renderer_.emplace(window_);
  }
  ~DrawnGame() {
    renderer_.reset();
    SDL_DestroyWindow(window_);
  }
  DrawnGame(const DrawnGame&) = delete;

  RunningGame& Game() { return *game_; }
  Renderer& Drawing() { return *renderer_; }
  // As a player sees it: only what changed is drawn.
  void Frame(double seconds = 1.0 / 30) {
    game_->Frames(1, seconds);
    renderer_->Draw();
    renderer_->Present();
  }
  // From now on content arrives over several frames, as in the program.
  void LoadInBackground() {
    World::Current().At(Phase::Poll).Remove(&game_->Content(), &GameContent::FinishLoads);
    game_->Content().StartWorkers();
  }
  // Other threads get the time that they have in the program.
  void FrameOfClock() {
    Frame();
    next_ = std::max(next_ + kFrame, std::chrono::steady_clock::now());
    std::this_thread::sleep_until(next_);
  }

 private:
  static constexpr std::chrono::milliseconds kFrame{33};

  std::optional<RunningGame> game_;
  SDL_Window* window_ = nullptr;
  std::optional<Renderer> renderer_;
  std::chrono::steady_clock::time_point next_;
};

}  // namespace game
