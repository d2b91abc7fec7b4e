#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "protocol/activity.h"
#include "protocol/system.h"

namespace game {

// One seat, as the panel shows it.
struct GoldenInfo : Record {
  enum State : int32_t { kWhole = 1, kBroken };

  int32_t index = 0;  // from 1
  State state = kWhole;
  bool isImportant = false, isEffectsShow = false;
  Shared<RewardData> alreadyGet;  // of a broken egg
};

// One line of the list of prizes.
struct EggStringInfo : Record {
  std::string content;
  bool gotFlag = false;
};

struct GoldenState {
  std::deque<Shared<GC_Sys_Reward_Msg>> rewardCacheList;  // shown as the break animations end
  std::vector<Shared<EggBean>> brokengoldenInfoDataList;
  std::vector<Shared<EggBean>> canGetGoldenItemList;  // the batch's pool
  std::vector<Shared<RewardData>> canGetSuperItemList;
  Deadline end, freeRefresh;
  Shared<RewardData> scoreRewardItem = MakeShared<RewardData>();
  int32_t maxScore = 0, curScore = 0;
  int32_t freeRefreshesLeft = 0;
  bool received = false;
};

// The golden eggs: a batch of eight, each broken with more hammers than the one before.
class GoldenDataCenter {
 public:
  static constexpr int32_t kEggCount = 8;

  static GoldenState& State();

  static void ReciveGoldEggData(const Shared<GC_Show_Egg_Data_Msg>& msg);
  static void ReciveRefreshGoldEggData(const Shared<GC_Refresh_Egg_Data_Msg>& msg);
  static void ReciveDataAfterHit(const Shared<GC_Egg_Frenzy_Msg>& msg);
  static void ReceiveIntegral(const Shared<GC_Egg_Score_Award_Msg>& msg);

  static void CacheRewardNotice(const Shared<GC_Sys_Reward_Msg>& notice);
  static Shared<GC_Sys_Reward_Msg> PopRewardNotice();  // the oldest, or null

  static int32_t hitTimes() { return static_cast<int32_t>(State().brokengoldenInfoDataList.size()); }
  static int32_t GetCurHammerCost();        // -1 if there is no next hit
  static int32_t GetAllBrokenHammerCost();  // of all remaining eggs
  static int32_t GetRefreshCost();          // 0 once nothing is left to break

  static bool EggOver() { return State().end.Passed(); }

  static bool HasGot(const EggBean& egg);
  static bool HasSplendid();  // a highlighted prize is still to be won
  static std::array<Shared<GoldenInfo>, kEggCount> GetGoldenEggList();
  static std::vector<Shared<EggStringInfo>> GetCanGetThisTime();
};

}  // namespace game
