#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "protocol/worldboss.h"

namespace game {

struct worldBossRewardTemplateVO;

// What lasts for one login.
struct WorldBossState {
  bool IsAwake() const { return crtStatus == 1; }
  // Then activityCountDown leads to the next siege. Within one, the next boss comes after a while.
  bool IsBetweenSieges() const { return !IsAwake() && bossRefreshCountDown.Passed(); }

  int32_t crtStatus = 0;
  Deadline activityCountDown, bossRefreshCountDown, fightCoolDown;
  int32_t fightTimes = 0, boughtTimes = 0;
  // Null before the first answer.
  Shared<List<int32_t>> buffIDs;
  Shared<WorldBossInfo> bossInfo;
  Shared<WorldBossRankInfo> myRankInfo;
  Shared<List<Shared<WorldBossRankInfo>>> rankListInfo;
  Shared<GC_Boss_battle_reward_Msg> result;  // of the last fight, while it can be watched again
};

// The timed boss that all players attack.
class WorldBossDataCenter {
 public:
  static WorldBossState& State();
  static void RemoveAllData() { State() = {}; }

  static void RequestData();
  static void FollowData();  // the same while the player looks on, who needn't wait for it
  static void KeepResult(const Shared<GC_Boss_battle_reward_Msg>& result) { State().result = result; }
  static void ForgetResult() { State().result = nullptr; }
  static void BuyFightTimes(RequestEnded ended = {});
  static void BuyBuff(int32_t buffid, RequestEnded ended = {});
  static void FightBoss();

  static void ReceiveData(const Shared<GC_WorldBoss_Update_Msg>& data);
  static void ReceiveFightTimes(int32_t leftTimes, int32_t havBuyTimes);
  static void ReceiveBuff(Shared<List<int32_t>> buffList);

  static std::span<const worldBossRewardTemplateVO> rankRewardList();
};

void DispatchWorldBossRedPoint();

}  // namespace game
