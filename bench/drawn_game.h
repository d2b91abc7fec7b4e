#pragma once

#include <SDL.h>

#include <optional>

#include "engine/draw/renderer.h"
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

 private:
  std::optional<RunningGame> game_;
  SDL_Window* window_ = nullptr;
  std::optional<Renderer> renderer_;
};

}  // namespace game
