#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/files.h"

namespace game {

// One switch of the command line. An empty `value` takes none; otherwise it names it in the help.
struct AppOption {
  std::string name;
  std::string value;
  std::string help;
  std::function<void(const std::string&)> take;  // throws GameError for a value that makes no sense
};

// How the program was started.
struct AppOptions {
  struct Tap {
    std::string node;  // empty: the pixel
    Vec2 pixel;
    int64_t frame;
  };

  int width = 1280;
  int height = 720;
  int cut_out = 0;  // pixels at the left and at the right
  bool headless = false;
  bool fast = false;
  int64_t frames = 0;  // 0: until the player quits
  std::vector<Tap> taps;
  Path screenshot;
  Path data;
  Path content;
  std::vector<std::string> words;  // "name=value": what a program says that has started this one

  // Reads what the system passed on; `more` are the options of the program itself. False: something was
  // printed that the player asked for or has to know, and the program shall end with `exit_code`.
  bool Read(int argc, char** argv, std::vector<AppOption> more, int& exit_code);
};

}  // namespace game
