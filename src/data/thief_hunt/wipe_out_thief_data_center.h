#pragma once

#include <cstdint>
#include <vector>

#include "core/deadline.h"
#include "data/mirror.h"
#include "data/thief_hunt/wipe_out_thief_records.h"

namespace game {

enum class WipeOutThierItemType { Inspire = 1, Conciliate, Lapidation };

// What lasts for one login.
struct WipeOutThierState {
  int32_t MyTeamID = 0;  // 0 until one is chosen
  int32_t CurrentActivityBossNum = 0;
  int64_t BeginTime = 0, EndTime = 0;
  int32_t SettlementStatus = 0;  // 1 while the results are counted, when nobody may draw
  Deadline SettlementEndTime;

  int32_t AttackCount = 0;
  int64_t Damage = 0;  // of the player's last attack
  int64_t LastBossDamage = 0, LastShopOpenHpCondition = 0;
  std::vector<Shared<TumblingItemData>> ItemListData;
  std::vector<Shared<TumblingTeamData>> ServerTeamData;
  std::vector<Shared<WipeOutThierTeamData>> TeamDataList;
  std::vector<Shared<TumblingFightRecordData>> HitRecordList;

  int64_t MyAbilityValue = 0;    // the draw's currency
  Deadline FreeDrawCountOfDown;  // a draw is free once it has passed
  std::vector<Shared<WipeOutThierAwardData>> AwardDataList;
  std::vector<Shared<RewardData>> AccumulativeGainAwardList;

  std::vector<Shared<TumblingTeamRankData>> TeamRankData;
  std::vector<Shared<WipeOutThierRankAwardData>> PersonRankAwardData, TeamRankAwardData;

  std::vector<Shared<WipeOutThierShopData>> ShopData;
  Mirror<TumblingShopData, &TumblingShopData::shopId> ServerShopData;
};

// The timed hunt in which teams of players fight a chain of bosses each.
class WipeOutThierDataCenter {
 public:
  static WipeOutThierState& State();
  static void RemoveAllData() { State() = {}; }

  static void ReceiveWipeOutThierActivityMsg(const Shared<GC_Show_Tumbling_Activity_ILR_Msg>& msg);
  static void ReceiveWipeOutThierBossMsg(const Shared<GC_Show_Tumbling_Boss_ILR_Msg>& msg);
  static void ReceiveWipeOutThierHitBossMsg(const Shared<GC_Tumbling_Fight_ILR_Msg>& msg);
  static void ReceiveWipeOutThierUseItemMsg(const Shared<GC_Tumbling_Item_ILR_Msg>& msg);
  static void ReceiveWipeOutThierLotteryMsg(const Shared<GC_Tumbling_Draw_ILR_Msg>& msg);
  static void ReceiveWipeOutThierAwardRecordMsg(const Shared<GC_Tumbling_RewardRecord_ILR_Msg>& msg);
  static void ReceiveWipeOutThierHitBossRecordMsg(const Shared<GC_Tumbling_FightRecord_ILR_Msg>& msg);
  static void ReceiveWipeOutThierSelectTeamMsg(const Shared<GC_Tumbling_Choose_Team_ILR_Msg>& msg);
  static void ReceiveWipeOutThierShopMsg(const Shared<GC_Tumbling_Shop_Show_ILR_Msg>& msg);
  static void ReceiveWipeOutThierPersonRankMsg(const Shared<GC_Tumbling_RoleRank_ILR_Msg>& msg);
  static void ReceiveWipeOutThierTeamRankMsg(const Shared<GC_Tumbling_TeamRank_ILR_Msg>& msg);
  static void ReceiveWipeOutThierSettlementMsg(const Shared<GC_Tumbling_SettlementStatus_Msg>& msg);
  static void PopErrorCode(const GC_Tumbling_Item_ILR_Msg& msg);

  // These two build their lists from the tables.
  static void BuildRankAwards();
  static void BuildShop();

  static bool CanLottery();  // a reward is chosen in every pool
  // A day that has begun counts as a whole one.
  static int32_t GetActivityTotalDay();
  static int32_t GetActivityCurrentDay();
  static Shared<TumblingShopData> GetServerShopData(int32_t id) { return State().ServerShopData.Find(id); }
  static std::vector<Shared<WipeOutThierShopData>> GetShopDataByBossID(int32_t bossId);
  static Shared<TumblingTeamData> GetServerTeamData(int32_t teamId);
  static Shared<WipeOutThierTeamData> GetTeamDataByTeamID(int32_t teamId);
  static std::vector<Shared<WipeOutThierTeamData>> GetTeamListExceptTeamID(int32_t teamId);
  static int32_t GetItemNum(int32_t itemId);
  // Of the player's team; false while it has no boss.
  static bool JudgeEliminateFirstBoss();
  static bool IsThiefCaught(int32_t bossId);
};

}  // namespace game
