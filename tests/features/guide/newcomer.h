#pragma once

#include <SDL.h>

#include <cstdlib>
#include <filesystem>
#include <functional>

#include "app/road.h"
#include "data/guide/dialogue_logic.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/ui/dump.h"
#include "enums/game_flow.h"
#include "features/guide/beginners_guide.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "support/running_game.h"
#include "support/scripted_network.h"

namespace game::guide {

// One run of the program, from its first frame, in the hands of somebody who taps nothing but the login's
// buttons, dialogues, and what the pointer shows. With GUIDE_SHOTS=FOLDER each of his moves leaves a
// screenshot there, in GUIDE_LANGUAGE and GUIDE_WIDTH pixels wide if those are set.
class Newcomer : public RunningGame {
 public:
  static constexpr double kFrame = 0.1;

  explicit Newcomer(ServerProcess& server) : RunningGame(Begin::BeforeStartUp), network(server) {
    WriteFile(PersistentFolder() / "device_id",
              "0123456789abcdef0123456789abcdef");  // the same guest each time
    if (std::getenv("GUIDE_SHOTS")) OpenWindow();
    StartUp(ScriptedNetwork::CentreServer());
  }
  ~Newcomer() {
    renderer_.reset();
    if (window_) SDL_DestroyWindow(window_);
  }

  static int32_t StepID() { return GetCurGuideTemplate() ? GetCurGuideTemplate()->ID : 0; }
  bool IsAsked() const {
    return IsShown("BeginnersGuidePanel/ring") || IsShown("DialoguePanel") ||
           IsShown("StorytellingPanel/closeTip");
  }

  // Returns false if nothing has asked for a touch for minutes.
  bool PlayUntil(const std::function<bool()>& done) {
    constexpr int kMaxIdleFrames = 2400;
    Road road(GameState::GS_CITY);
    for (int idle = 0; idle < kMaxIdleFrames; ++idle) {
      if (done()) return true;
      if (!Machine()) road.Step();  // through the login, until the guide runs
      if (moves_ > kMaxMoves) break;
      if (IsAsked() && !GameStateManager::Instance().IsLoading() && Obey()) idle = 0;
      Frames(1, kFrame);
    }
    Shoot();
    return false;
  }
  bool PlayToStep(int32_t id) {
    return PlayUntil(
        [&] { return StepID() == id && IsAsked() && !GameStateManager::Instance().IsLoading(); });
  }
  bool PlayToTheEnd() { return PlayUntil(BeginnersGuideLogic::IsBeginnersGuideFinished); }

  void Touch(Vec2 from, Vec2 to) {
    Input::Current().Down(0, from);
    Frames(1, kFrame);
    Input::Current().Move(0, to);
    Frames(1, kFrame);
    Input::Current().Up(0, to);
    Frames(2, kFrame);
  }
  Vec2 PlaceOf(std::string_view name) const { return Find(name).Position().Xy() + MainScreen().Size() / 2; }

  // Returns false if a finger cannot reach it.
  bool TapByHimself(std::string_view name) {
    Frames(15, kFrame);
    Shoot();
    const std::optional<Vec2> point = PointToTap(name);
    if (point) Touch(*point, *point);
    return point.has_value();
  }

  // Taps what the pointer shows, or the dialogue. Returns false if a finger cannot reach it.
  bool Obey() {
    ++moves_;
    Shoot();
    const Vec2 middle = MainScreen().Size() / 2;
    if (!IsShown("BeginnersGuidePanel/ring")) {
      Touch(middle, middle);
      Frames(3, kFrame);
      return true;
    }
    const std::optional<Vec2> point = PointToTap(*ScreenSlot<GuideScreen>::Get()->GetBeginnerUIClickArea());
    if (point) Touch(*point, PlaceOf("BeginnersGuidePanel/ring"));
    return point.has_value();
  }

  void Shoot() {
    if (!renderer_) return;
    if (const char* language = std::getenv("GUIDE_LANGUAGE")) Localization::SetLanguage(language);
    Frames(24, 0.1);
    std::filesystem::create_directories(std::getenv("GUIDE_SHOTS"));
    renderer_->Draw();
    renderer_->Screenshot(Join(std::getenv("GUIDE_SHOTS"), "/", 100 + shots_++, "_", StepID(), ".png"));
  }

  ScriptedNetwork network;

 private:
  static constexpr int kMaxMoves = 110;

  void OpenWindow() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    const char* width = std::getenv("GUIDE_WIDTH");
    MainScreen().pixel_width = width ? std::atoi(width) : 1280;
    window_ = SDL_CreateWindow("", 0, 0, MainScreen().pixel_width, 720, Renderer::PrepareWindow());
    renderer_ = std::make_unique<Renderer>(window_);
  }

  SDL_Window* window_ = nullptr;
  std::unique_ptr<Renderer> renderer_;
  int moves_ = 0, shots_ = 0;
};

}  // namespace game::guide
