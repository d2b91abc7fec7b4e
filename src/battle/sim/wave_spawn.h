#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "tables/rules/waves.h"

namespace game::battle {

class BattleWorld;

// Turns a wave's script into monsters. Times are milliseconds.
class WaveSpawn {
 public:
  // Throws GameError for a script that could never be completed.
  WaveSpawn(BattleWorld& world, std::string_view script);

  void StartWave();
  // With `onePerFrame` monsters that are due together queue up, and each comes in a tick of its own.
  void UpdateWave(float deltaTime, bool onePerFrame);
  int32_t SpawnNow();  // ends a running interval; returns the time skipped
  void StopWave();

  // Every monster has been created, not just queued.
  bool IsCompleted() const { return completed_ && queue_.empty(); }
  bool IsLastMonsterGroup() const { return wave_index_ == wave_count_; }
  int32_t WaveIndex() const { return std::min(wave_index_, wave_count_); }
  int32_t WaveCount() const { return wave_count_; }
  int32_t TotalSpawnCount() const;
  int32_t GetMonsterCount(int32_t id) const;
  std::vector<int32_t> GetMonsterIDs() const;
  int32_t GetTotalScoreMonster() const;

  bool IsInInterval() const { return !completed_ && waves_[big_wave_].is_pause; }
  int32_t Timer() const { return timer_; }
  int32_t IntervalLength() const { return IsInInterval() ? waves_[big_wave_].duration : 0; }
  // The paths of the running spawn wave or, during an interval, of the next.
  std::span<const int32_t> ComingPaths() const;

 private:
  bool UpdateSpawnWave(const BigWave& wave, bool onePerFrame);
  void NextWave();
  void SpawnEnemy(const SpawnGroup& group);

  BattleWorld& world_;
  std::vector<BigWave> waves_;            // the script: waves of monsters, and the intervals between them
  std::vector<int32_t> sent_;             // for each group of the running one
  std::vector<const SpawnGroup*> queue_;  // monsters that are due, of which one comes in each frame
  size_t big_wave_ = 0;                   // the running one
  int32_t timer_ = 0, wave_sent_ = 0, wave_index_ = 0, wave_count_ = 0;
  bool completed_ = false;
};

}  // namespace game::battle
