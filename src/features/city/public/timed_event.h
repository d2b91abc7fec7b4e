#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace game {
enum class ActivityType : int32_t;
}

namespace game::city {

// What the list of limited events tells of one beyond its row of `timeLimitedTemplateVO`. The dots are keys
// with commas between them.
struct TimedEvent {
  ActivityType activity{};        // either this
  int32_t function = 0;           // or this is the row's `functionId`
  int64_t (*left)() = nullptr;    // milliseconds; without it a script says, or the activity's end
  std::string_view visited = {};  // the dot of a first visit, which the way there puts out
  std::string_view served = {};   // what is ready there, until it is done
  void (*ended)() = nullptr;      // asks for what comes next
  bool (*between)() = nullptr;    // whether `left` is the time until the next edition, as none runs now
};

// Adds to the list. A further event has its own beside its screen:
//
//   constexpr city::TimedEvent kHarvest[] = {{.activity = ActivityType{801}, .served = "Harvest"}};
//   const city::TimedEvents kHarvestEvent(kHarvest);
class TimedEvents {
 public:
  explicit TimedEvents(std::span<const TimedEvent> events);
};

}  // namespace game::city
