#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/scene/world.h"
#include "protocol/clubfight.h"

namespace game::club_war {

enum class EmWinLose { None, Win, Lose };  // None: not fought yet

// What the two states of the war mean together, for the player. In Accounting the round or the war is over.
enum class Phase { None, Preparing, Fighting, Accounting };
Phase PhaseOf(int32_t clubFightStatus, int32_t roundStatus);

// A club's place in one of the three rounds, or none's.
struct TreePlace {
  int32_t clubId = 0;
  std::string clubName = {};
  EmWinLose winLose = EmWinLose::None;
  bool isAlive = false;  // of the first round: the club is still in the tournament

  bool IsEmpty() const { return clubId < 1; }
};

// The war as a tree: eight places in the first round, then four, then two, and the champion.
class MatchTree {
 public:
  static constexpr int32_t kRounds = 3, kMostPlaces = 8;
  enum class Line { Lost, Won, WonToFinal };  // the last goes on into the third round

  MatchTree(const List<Shared<MatchInfo>>& matches, bool is_finished);

  const TreePlace& At(int32_t round, int32_t place) const { return rounds_[round - 1][place]; }
  const TreePlace& Champion() const { return champion_; }
  Line LineOf(int32_t round, int32_t place) const;  // how far the club got from there

 private:
  bool HasPlace(int32_t round, int32_t club) const;

  std::array<std::array<TreePlace, kMostPlaces>, kRounds> rounds_;
  TreePlace champion_;
};

}  // namespace game::club_war
