#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/cross_arena/cross_arena_data_center.h"

// Two lists of the city lead to the game's modes: one to challenges, one to duels with other players.
namespace game::entrances {

// A mode that a list leads to, as a row of either table tells it.
struct Entry {
  int32_t id = 0;
  int32_t function = 0;
  int32_t picture = 0;           // a model
  std::string_view name, about;  // text keys

  bool IsPreview() const { return id == kPreview; }  // "more to come", which leads nowhere
  static constexpr int32_t kPreview = 999;
};

// What a mode says of itself while it runs. Times are the server's milliseconds.
struct Live {
  std::string_view text = {};  // with {0} for what is left until `until`
  int64_t until = 0;           // 0: the text stands alone
  std::string_view button = "FB_button_Enter";
  bool closed = false;   // nobody may enter now
  bool running = false;  // marked, since it will not wait
};

// Where an entry leads. Without a way it is not listed.
struct Way {
  int32_t function;
  std::string_view panel = {};
  void (*go)() = nullptr;  // in place of leading to the panel
  Live (*live)() = nullptr;
  std::string_view dots = {};  // what lights the entry, with commas between
};

// The rows of the first list (`CompetiveEntranceTemplateVO`) and of the one for duels
// (`pvpEntranceTemplateVO`) that lead somewhere, and the preview. `type` is the column of that
// name, which allows for several such lists; the screens show list 1.
std::vector<Entry> Challenges(int32_t type);
std::vector<Entry> Duels(int32_t type);

const Way* WayOf(int32_t function);
void Enter(const Entry& entry);  // or tells the player why not

Live CrossArenaLive(ActivityStatus status, int64_t prepared, int64_t end, bool has_honours);

}  // namespace game::entrances
