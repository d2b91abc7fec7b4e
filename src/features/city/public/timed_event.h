#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace game {
enum class ActivityType : int32_t;
enum class EmFunctionID : int32_t;
}  // namespace game

namespace game::city {

// What the list of limited events tells of one beyond its row of `timeLimitedTemplateVO`. The dots are keys
// with commas between them.
struct TimedEvent {
  ActivityType activity{};        // either this
  EmFunctionID function{};        // or this is the row's `functionId`
  int64_t (*left)() = nullptr;    // milliseconds; without it a script says, or the activity's end
  std::string_view visited = {};  // the dot of a first visit, which the way there puts out
  std::string_view served = {};   // what is ready there, until it is done
  void (*ended)() = nullptr;      // asks for what comes next
  bool (*between)() = nullptr;    // whether `left` is the time until the next edition, as none runs now
  std::string_view (*obstacle)() = nullptr;  // the key of what keeps the player from going there, or nothing
  // In place of the row's title, picture and text.
  std::string (*title)() = nullptr;
  int32_t (*icon)() = nullptr;
  std::string (*about)(std::string_view text) = nullptr;
};

// Adds to the list. Each event has its own beside its screen:
//
//   constexpr city::TimedEvent kHarvest[] = {{.activity = ActivityType{801}, .served = "Harvest"}};
//   const city::TimedEvents kHarvestEvent(kHarvest);
class TimedEvents {
 public:
  explicit TimedEvents(std::span<const TimedEvent> events);
};

}  // namespace game::city
