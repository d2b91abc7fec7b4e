#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "core/deadline.h"
#include "engine/base/shared.h"

namespace game {

struct GC_On_Hook_Info_Msg;
struct IdleearnTemplateVO;
struct RewardData;

// The idle rewards. The server keeps the account; between its answers the resources grow here, step by step.
// Times are milliseconds.
class HangUpDataCenter {
 public:
  using RewardList = List<Shared<RewardData>>;
  // The camp's pile, as a share of the time that can be idled through: by how much it grows at once, and how
  // it begins.
  static constexpr float kPileStep = 0.05f, kSmallestPile = 0.26f;

  static HangUpDataCenter& State();  // anew for each login

  void Refresh(const GC_On_Hook_Info_Msg& msg);
  void Collect();  // the resources; ignored while its request is under way
  bool WantsDot() const;
  void CollectItems();
  void ChangeIdleWave(int32_t wave);

  static int32_t InAnHour(int32_t each_step);  // with the VIP's bonus
  int64_t HangUpTimePool() const;
  float Pile() const { return pile_; }  // how large the camp shows what has accrued; 1 is full
  bool HasRes() const;
  bool IsFull() const;  // the team has found as much as it can carry
  bool HasItem() const;
  int64_t HangUpTimePassed() const;
  int64_t LeftTimeToFull() const;
  int32_t GetRewardCount(int32_t rewardType) const;
  int32_t GetLeftTimeToLevel(int32_t toLevel) const;  // with the experience that idling brings

  bool isInit = false;
  int32_t waveId = 0;  // 0: no wave is idle
  int32_t hangId = 0;  // the row of its yield
  Ptr<const IdleearnTemplateVO> hangData;
  RewardList awardRes, awardItems;

  // The last change of the idle wave, until the map takes it to play it.
  struct Move {
    int32_t hangWaveIDBefore, hangWaveIDAfter;
  };
  std::optional<Move> hangAnim;
  std::optional<Move> TakeMove() { return std::exchange(hangAnim, {}); }

 private:
  void Collected();  // counted, so that the dot waits longer each time
  void UpdatePile(bool begins);
  int64_t StepsPassed() const;  // at this wave, until the team is full
  // Adds what those steps have earned that were not counted yet, with the VIP's bonus of all of them or of so
  // many.
  void CatchUp(std::optional<int64_t> bonus_steps = {});
  void TakeStep();
  void ScheduleStep();

  bool itemGap_ = false;                               // items were collected a moment ago
  bool collecting_ = false;                            // a request for the resources is under way
  int64_t beginTime_ = 0, currentLevelBeginTime_ = 0;  // of idling, and of idling at this wave
  int64_t steps_ = 0;                                  // since then, as far as they are counted
  float pile_ = 0;
  Deadline pileLasts_;  // until when it looks so
};

// The highest `rewardOrder` first.
void SortIdleRewards(HangUpDataCenter::RewardList& rewards);

}  // namespace game
