/*
 * Plays a wave's script on a clock in milliseconds. Each UpdateWave either releases one queued
 * monster or advances the timer and runs the current entry, a pause or a spawn wave; when that is
 * done, NextWave clears the counters and moves on. The queue points into waves_, so the script
 * must not change once it has been read.
 */
#include "battle/sim/wave_spawn.h"

#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/saturate.h"
#include "battle/sim/world.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {

WaveSpawn::WaveSpawn(BattleWorld& world, std::string_view script)
    : world_(world), waves_(ReadSpawns(script)) {
  while (!waves_.empty() && waves_.back().is_pause) waves_.pop_back();
  size_t most_groups = 0;
  for (const BigWave& wave : waves_) {
    if (wave.is_pause) continue;
    if (wave.count <= 0) throw GameError(Join("A wave without monsters in \"", script, "\""));
    ++wave_count_;
    most_groups = std::max(most_groups, wave.groups.size());
  }
  // Sized for the largest wave, so that every wave can use the same counters.
  sent_.resize(most_groups);
  queue_.reserve(most_groups);
  completed_ = waves_.empty();
}

void WaveSpawn::StartWave() {
  wave_index_ = 1;
  world_.Emit({.kind = EventKind::WaveChanged, .id = WaveIndex(), .value = wave_count_});
}

void WaveSpawn::StopWave() {
  completed_ = true;
  // Monsters that are due but still queued are dropped, so IsCompleted() holds at once.
  queue_.clear();
}

void WaveSpawn::UpdateWave(float deltaTime, bool onePerFrame) {
  // The timer stands still while the queue drains, so no further monsters fall due meanwhile.
  if (!queue_.empty()) {
    const SpawnGroup& group = *queue_.front();
    queue_.erase(queue_.begin());
    return SpawnEnemy(group);
  }
  if (completed_) return;
  timer_ += TruncTo<int32_t>(deltaTime * 1000);
  const BigWave& wave = waves_[big_wave_];
  // A pause with a duration of 0 does not run out; it lasts until SpawnNow or StopWave.
  const bool done =
      wave.is_pause ? wave.duration != 0 && timer_ >= wave.duration : UpdateSpawnWave(wave, onePerFrame);
  if (done) NextWave();
}

bool WaveSpawn::UpdateSpawnWave(const BigWave& wave, bool onePerFrame) {
  for (size_t i = 0; i < wave.groups.size(); ++i) {
    const SpawnGroup& group = wave.groups[i];
    // With a begin of 1000 and an interval of 500, the third monster comes once the timer has
    // passed 2000. A group sends at most one monster per update, even when it is late.
    if (sent_[i] >= group.count || group.begin + int64_t{group.interval} * sent_[i] >= timer_) continue;
    ++sent_[i];
    if (onePerFrame) {
      queue_.push_back(&group);
    } else {
      SpawnEnemy(group);
    }
    // The wave ends at its own count, even if a group still has monsters left.
    if (++wave_sent_ >= wave.count) return true;
  }
  return false;
}

void WaveSpawn::NextWave() {
  timer_ = wave_sent_ = 0;
  std::fill(sent_.begin(), sent_.end(), 0);
  // big_wave_ stays on the last entry, so it remains a valid index after completion.
  if (big_wave_ + 1 == waves_.size()) {
    completed_ = true;
    return;
  }
  if (!waves_[++big_wave_].is_pause) ++wave_index_;
  world_.Emit({.kind = EventKind::WaveChanged, .id = WaveIndex(), .value = wave_count_});
}

int32_t WaveSpawn::SpawnNow() {
  if (!IsInInterval()) return 0;
  // Must be read before NextWave resets the timer: a pause of 10000 ended at 4000 returns 6000, an
  // open-ended one 0.
  const int32_t skipped = std::max(0, waves_[big_wave_].duration - timer_);
  NextWave();
  return skipped;
}

void WaveSpawn::SpawnEnemy(const SpawnGroup& group) {
  const auto choices = static_cast<int32_t>(group.paths.size());
  // A list of paths takes precedence over the single path, and one is drawn from it for each
  // monster.
  const int32_t id = choices > 0 ? group.paths[world_.random.Int(0, choices)] : group.path;
  float distance = 0;
  Vec3 point;
  if (const auto path = world_.paths->GetEnemyPathData(id); path && group.path_percent != 0) {
    // A path_percent of 2500 on a path 80 long starts the monster at 20.
    distance = path->pathLength * static_cast<float>(group.path_percent) * 0.0001f;  // in ten-thousandths
    point = path->InterpPathByDistance(distance);
  }
  world_.CreateMonster(group.monster, id, distance, point, group.birth_time);
}

std::span<const int32_t> WaveSpawn::ComingPaths() const {
  for (size_t i = big_wave_; i < waves_.size() && !completed_; ++i) {
    if (!waves_[i].is_pause) return waves_[i].paths;
  }
  return {};
}

int32_t WaveSpawn::TotalSpawnCount() const {
  int32_t count = 0;
  for (const BigWave& wave : waves_) count += wave.count;
  return count;
}

int32_t WaveSpawn::GetMonsterCount(int32_t id) const {
  int32_t count = 0;
  for (const BigWave& wave : waves_) {
    for (const SpawnGroup& group : wave.groups) count += group.monster == id ? group.count : 0;
  }
  return count;
}

std::vector<int32_t> WaveSpawn::GetMonsterIDs() const {
  std::vector<int32_t> ids;
  for (const BigWave& wave : waves_) {
    for (const SpawnGroup& group : wave.groups) {
      if (std::find(ids.begin(), ids.end(), group.monster) == ids.end()) ids.push_back(group.monster);
    }
  }
  return ids;
}

int32_t WaveSpawn::GetTotalScoreMonster() const {
  int32_t score = 0;
  for (const int32_t id : GetMonsterIDs()) {
    const auto row = StaticDataCenter::GetMonsterTemplate(id);
    // The ids are distinct, so each kind is scored once, with its count over all waves; 64 bits
    // keep the product from overflowing.
    if (row && row->score > 0) CountUp(score, int64_t{row->score} * GetMonsterCount(id));
  }
  return score;
}

}  // namespace game::battle
