#pragma once

#include <cstdint>
#include <vector>

#include "data/items/cost.h"
#include "engine/base/random.h"
#include "protocol/arenanew.h"

namespace game {

struct ArenaDailyRewardTemplateVO;
struct ArenaSeasonRewardTemplateVO;
struct ArenaSeasonTimeTemplateVO;
struct ArenaTaskTemplateVO;

struct ArenaNewState {
  Shared<GC_Show_Arenanew_Msg> ArenaNewData;       // the season, as the home screen last got it
  Shared<ArenanewBattleInfo> challengeBattleInfo;  // the fight being shown
};

// The new arena: seasons of challenges for points.
class ArenaNewDataCenter {
 public:
  static ArenaNewState& State();
  static void ClearAllData() { State() = {}; }
  static void SyncData(const Shared<GC_Show_Arenanew_Msg>& msg) { State().ArenaNewData = msg; }
  static void SyncChallengMsg(const Shared<ArenanewBattleInfo>& info) { State().challengeBattleInfo = info; }
  static void SyncArenaNewDataTaskBeanList(const Shared<List<Shared<ArenanewTaskBean>>>& beans);

  // A player without a rank gets the last row.
  static Ptr<const ArenaDailyRewardTemplateVO> GetArenaDailyRewardByRank(int32_t rank);
  static Ptr<const ArenaSeasonRewardTemplateVO> GetArenaSeasonRewardByRank(int32_t rank);
  // What the other cards after a fight might have held, at these points. Empty without a row.
  static std::vector<Shared<RewardData>> makeRewardsFromArenaCardReward(int32_t integral,
                                                                        const RewardData& won,
                                                                        Random& chance);

  static int32_t GetCurrentVIPFreeTimes();
  static Cost GetChallengeCost();  // of the next one: tickets, or none of them
  static Ptr<const ArenaSeasonTimeTemplateVO> GetArenaSeasonTimeTemplateVO();
  static int32_t GetIntegralAwardState(int32_t taskTempID);  // 0: not earned; 1: claimable; 2: claimed
};

}  // namespace game
