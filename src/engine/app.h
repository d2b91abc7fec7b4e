#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/app_options.h"
#include "engine/base/singular.h"

namespace game {

// The running program: its window, its frames, and one of each service.
class App : public Singular<App> {
 public:
  App(const std::string& title, const AppOptions& options);
  ~App();

  // Frames until somebody quits, then the exit code. Game code counts in frames, so the rate is held.
  int Run();
  void SetFrameRate(int frames_a_second) { frame_rate_ = frames_a_second; }
  const AppOptions& Options() const { return options_; }
  void RunUntilQuit() { options_.frames = 0; }  // whatever number of frames was asked for
  // While what was asked for is not up yet, neither taps nor the end of the run come closer.
  void HoldCount() { held_frames_ = frame_; }
  // Ends the program after the next frame, so that what is sent in this one still leaves.
  void Quit(int exit_code = 0) { exit_code_ = exit_code; }

 private:
  struct Services;
  void Frame(double seconds);
  void PlayTap(const AppOptions::Tap& tap);
  int64_t Counted() const { return frame_ - held_frames_; }

  AppOptions options_;
  std::unique_ptr<Services> services_;
  int frame_rate_ = 30;
  int64_t frame_ = 0;
  int64_t held_frames_ = 0;  // which don't count for the options
  Vec2 tapped_;
  std::optional<int> exit_code_;  // null until somebody quits
};

struct AppSetup {
  std::string title;
  std::vector<AppOption> options;
  std::function<void()> start;  // builds the first scene
};

// Where the program's own file lies.
Path ProgramFolder();

// The whole of main().
int RunApp(int argc, char** argv, AppSetup setup);

}  // namespace game
