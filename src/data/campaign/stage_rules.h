#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "data/campaign/map_position.h"
#include "data/items/rewards.h"

namespace game {

struct BattleNormalSetVO;

// What a fight on a stage needs. Power is only advice, and a won stage stays open whatever its level.
struct StageConditions {
  static StageConditions Of(const BattleNormalSetVO& wave);
  bool Met() const { return level && previous; }
  bool level, previous;
};

// Why the stage is closed, for the player; empty if it is open.
std::string ObstacleTo(const BattleNormalSetVO& wave);
// With all its stars, and not to be fought again.
bool IsStageDone(const BattleNormalSetVO& wave);
// Of today. Nightmare stages have none of their own: they share a few, to which more can be bought.
int32_t FightsLeft(const BattleNormalSetVO& wave);
int32_t FightsADay(const BattleNormalSetVO& wave);  // without those that are bought

constexpr int32_t kMaxSweepsAtOnce = 5;
enum class SweepObstacle { None, NotPassed, NeedsAllStars, NoFightsLeft };
SweepObstacle ObstacleToSweep(const BattleNormalSetVO& wave);

Rewards FixedRewardsOf(const BattleNormalSetVO& wave);  // at the role's level
Rewards DropsOf(const BattleNormalSetVO& wave);         // each thing once, with its first count

int32_t RewardFactorOf(int32_t waveID);  // 2 or 3 while an event multiplies its rewards

enum class EmAwardState : int32_t { CAN_NOT_GET, CAN_GET, ALREADY_GET, NONE };

// The three star boxes of a normal level, or of an elite or nightmare chapter.
struct StarBoxes {
  struct Box {
    int32_t needed = 0;  // 0: there is no such box
    bool taken = false;
    std::string_view rewards;
  };
  static constexpr int32_t kCount = 3;
  static constexpr int32_t MAX_SPECIAL_NORMAL_LEVEL_ID = 101;  // up to it no wave guards the last box

  static StarBoxes Of(EmFbDifficulty difficulty, int32_t levelOrChapterID);
  // Boxes are numbered from 1.
  const Box& operator[](int32_t number) const { return boxes.at(number - 1); }
  EmAwardState StateOf(int32_t number) const;
  float Progress(int32_t ofStars) const;                 // towards the last box, 0 to 1
  int32_t FirstReachedSince(int32_t starsBefore) const;  // 0 if none was
  // The wave that has to be won for this box, or 0 for one that is simply claimed.
  int32_t ChallengeWave(int32_t number) const;

  EmFbDifficulty difficulty = EmFbDifficulty::Normal;
  int32_t levelOrChapterID = 0, stars = 0;
  std::array<Box, kCount> boxes;
};

// Resets of one stage, or bought fights of its difficulty, that the role's VIP level allows today.
struct FightRefills {
  static constexpr int32_t kUnknownCost = 9999;
  static FightRefills Of(int32_t waveID, bool isReset);
  int32_t left = 0, max = 0, cost = kUnknownCost;
};

}  // namespace game
