#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "panels/NBOnTrackPanel.h"
#include "panels/stay_check.h"
#include "support/running_game.h"
#include "tables/rows/city.h"

namespace {

constexpr const char* kUsage =
    "check_stays [-v] [-jN] [PLAYER]...\n"
    "Lets sample players stay signed in over the ends of events, seasons and waits, and compares what they "
    "then\n"
    "see with what a new login shows. Without a player it takes a few stays, and all of them if TEST_LONG "
    "is\n"
    "set. -v prints the log.\n";

using Stays = std::vector<game::Stay>;

constexpr double kToFive = 17;               // from noon to the new day
constexpr const char* kRegular = "regular";  // who meets the events by the calendar

// Events end at whole days after a sample player's beginning. The new day, which signs everybody out, is at
// five, and the players begin at noon. What comes every few hours, such as a siege, doesn't begin just then.
game::Stay OverTheEndOfDay(std::string player, int day) {
  return {std::move(player), 24.0 * day - 5, 24.0 * day + 3.1};
}

// The first day of a week of the calendar, and the last evening of the week before.
void AddWeek(int week, Stays& stays) {
  const double begins = 24.0 * (7 * week - 1) + kToFive;
  stays.push_back({kRegular, begins - 10, begins - 1});
  stays.push_back({kRegular, begins + 0.5, begins + 23});
}

Stays ShortList() {
  Stays stays;
  for (const int day : {2, 3, 5, 6}) stays.push_back(OverTheEndOfDay("reveller", day));
  for (const char* player : {"trainer", "veteran"}) stays.push_back(OverTheEndOfDay(player, 1));
  stays.push_back({.player = "veteran", .from = 0, .to = 3, .is_busy = true});
  AddWeek(2, stays);
  return stays;
}

// The wheel and the golden eggs come to town for six days now and then.
void AddVisits(const std::string& player, Stays& stays) {
  const std::pair<int, std::string> visits[] = {{30, "City/RoulettePanel"}, {37, "City/OperationCardsPanel"}};
  for (const auto& [day, screen] : visits) {
    const int end = day + 6;
    for (const int edge : {day, end}) stays.push_back(OverTheEndOfDay(player, edge));
    stays.push_back({player, 24.0 * end - 2, 24.0 * end + 1.1, game::Stay::PutAside, screen});
  }
}

void AddAll(const std::string& player, Stays& stays) {
  constexpr int kWeeks = 10;  // after which the calendar begins anew
  if (player == kRegular) {
    for (int week = 1; week <= kWeeks; ++week) AddWeek(week, stays);
    return;
  }
  constexpr int kDays = 8;
  for (int day = 0; day < kDays; ++day)
    stays.push_back({player, day ? kToFive + 24 * (day - 1) + 0.5 : 0, kToFive + 24 * day - 1});
  for (const auto& row : game::timeLimitedTemplateVODataCenter::All()) {
    // None of the others is told of this event, and its screen, to which no way leads them, would ask for it.
    if (row.goTo == std::string_view(game::panels::NBOnTrackPanel) && player != "patron") continue;
    // At the full hour a fight of the World Championship begins, whose bets close while the two looks are
    // taken, and eight minutes later the second local championship ends since the login.
    constexpr double kPastTheHour = 0.2;
    for (const int day : {1, 6})
      stays.push_back({player, 24.0 * day - 2, 24.0 * day + 1 + kPastTheHour, game::Stay::PutAside,
                       std::string(row.goTo)});
  }
  AddVisits(player, stays);
}

}  // namespace

int main(int argc, char** argv) {
  using namespace game;
  RunningGame game;
  size_t jobs = std::max(1u, std::thread::hardware_concurrency());
  bool verbose = false;
  std::vector<std::string> players;
  for (const std::string& word : std::vector<std::string>(argv + 1, argv + argc)) {
    if (word == "-v") {
      verbose = true;
    } else if (word.starts_with("-j")) {
      jobs = static_cast<size_t>(std::max(1, std::atoi(word.c_str() + 2)));
    } else if (word.starts_with("-")) {
      std::fputs(kUsage, stderr);
      return 2;
    } else {
      players.push_back(word);
    }
  }
  if (players.empty() && std::getenv("TEST_LONG"))
    players = {"reveller", "veteran", "member", "host", "patron", "keeper", "leader", "trainer", kRegular};
  Stays stays = players.empty() ? ShortList() : Stays();
  for (const std::string& player : players) AddAll(player, stays);

  const std::vector<std::string> found = CheckStays(game, stays, jobs, verbose);
  for (const std::string& line : found) std::printf("%s\n", line.c_str());
  std::printf("%zu stays, %zu findings\n", stays.size(), found.size());
  return found.empty() ? 0 : 1;
}
