/*
 * Turns the command line into the fields of AppOptions. `Read` joins its own switches and the
 * program's into one table, walks the arguments from left to right and hands each value to the
 * `take` of its switch, which stores it or throws GameError. Such an error ends the walk with a
 * line on stderr and exit code 2; fields set before it keep their new values. The order of
 * arguments counts, since a tap without a frame is placed after the tap before it.
 */
#include "engine/app_options.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/error.h"
#include "engine/text.h"

namespace game {
namespace {

template <class T = int>
T Number(std::string_view text) {
  const auto number = ParseNumber<T>(text);
  if (!number || *number < 0) throw GameError(Join("\"", text, "\" is no number"));
  return *number;
}

// "640x480" or "100,200" as two numbers.
Vec2 Pair(std::string_view text, char separator) {
  // Without a separator `find` gives npos. Cut down to the text's length, it leaves the second
  // part empty and keeps `substr` from starting behind the end, where it would throw.
  const size_t middle = std::min(text.find(separator), text.size());
  return {Number<float>(text.substr(0, middle)),
          Number<float>(text.substr(std::min(middle + 1, text.size())))};
}

constexpr int64_t kFramesToSettle = 45;

// A comma makes it a pixel, as in "100,200"; anything else is a node's name. After a tap in frame
// 60, "play" falls in frame 105 and "play@80" in frame 80.
AppOptions::Tap ReadTap(std::string_view text, int64_t frame_before) {
  const size_t at = text.find('@');
  const int64_t frame = at == text.npos ? frame_before + kFramesToSettle : Number(text.substr(at + 1));
  const std::string_view what = text.substr(0, at);
  if (what.empty() || what.find(',') != what.npos) return {"", Pair(what, ','), frame};
  return {std::string(what), {}, frame};
}

}  // namespace

bool AppOptions::Read(int argc, char** argv, std::vector<AppOption> more, int& exit_code) {
  std::vector<AppOption> all = {
      {"--size", "WxH", "window size, 1280x720 if not given",
       [this](const std::string& value) {
         const Vec2 size = Pair(value, 'x');
         width = static_cast<int>(size.x);
         height = static_cast<int>(size.y);
         // Tested after the cut to whole pixels, so a width of 0.5 is refused as 0.
         if (width < 1 || height < 1) throw GameError(Join("\"", value, "\" is no size"));
       }},
      {"--cut-out", "N", "as if the case covered N pixels at the left and at the right",
       [this](const std::string& value) { cut_out = Number(value); }},
      {"--headless", "", "run without window and sound", [this](const std::string&) { headless = true; }},
      {"--fast", "", "do not wait between frames; each counts as 1/30 s",
       [this](const std::string&) { fast = true; }},
      {"--frames", "N", "end after N frames", [this](const std::string& value) { frames = Number(value); }},
      {"--screenshot", "FILE",
       "write the last picture as PNG; without --frames, 90 frames after the last tap",
       [this](const std::string& value) { screenshot = value; }},
      {"--tap", "WHAT[@N]",
       "tap a node by its name, or the pixel X,Y from the upper left, in frame N or 45 after the tap before",
       [this](const std::string& value) {
         taps.push_back(ReadTap(value, taps.empty() ? 0 : taps.back().frame));
       }},
      {"--data", "FOLDER", "keep settings and downloads there",
       [this](const std::string& value) { data = value; }},
      {"--content", "FOLDER", "take the game's content from there",
       [this](const std::string& value) { content = value; }},
  };
  all.insert(all.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));

  exit_code = 0;
  for (int i = 1; i < argc; ++i) {
    const std::string name = argv[i];
    if (name == "--help") {
      for (const AppOption& option : all) {
        std::printf("  %-20s %s\n", (option.name + " " + option.value).c_str(), option.help.c_str());
      }
      return false;
    }
    if (!name.starts_with("--") && name.find('=') != name.npos) {
      words.push_back(name);
      continue;
    }
    // The first match wins, so a switch of the program can't replace one of the same name from the
    // table above.
    const auto option =
        std::find_if(all.begin(), all.end(), [&](const AppOption& option) { return option.name == name; });
    const bool lacks_value = option != all.end() && !option->value.empty() && i + 1 == argc;
    try {
      if (option == all.end()) throw GameError("unknown option; --help lists them all");
      if (lacks_value) throw GameError(Join(option->value, " is missing"));
      // Steps over the value, or the loop would take it for a switch. Whatever comes next is the
      // value, even if it starts with dashes.
      option->take(option->value.empty() ? "" : argv[++i]);
    } catch (const GameError& error) {
      std::fprintf(stderr, "%s: %s\n", name.c_str(), error.what());
      exit_code = 2;
      return false;
    }
  }
  // With the last tap in frame 60 the run gets 150 frames, without taps 90.
  if (!screenshot.empty() && frames == 0)
    frames = (taps.empty() ? 0 : taps.back().frame) + 2 * kFramesToSettle;
  return true;
}

}  // namespace game
