#pragma once

#include <vector>

#include "protocol/clubboss.h"

namespace game {

struct ArmyBossRankingTemplateVO;
struct ItemTemplateVO;

enum class ERewardType {
  EReward_HadGet,  // also if he fell without the player's help
  EReward_CanGet,
  EReward_NotCanGet
};

// The gift bag for killing the boss of one level.
struct ArmyBossRewardData {
  int32_t giftID = 0;
  int32_t lv = 0;
  bool isNew = false;
  ERewardType rwType = ERewardType::EReward_NotCanGet;
  int32_t itemType = 0;
  int32_t iconID = 0;
};

struct ClubWarehouseItemData : Record {
  int64_t Key() const { return bossItem->key; }

  Shared<ClubBossItem> bossItem;
  Ptr<const ItemTemplateVO> tmpl;  // null for an unknown item
};

struct ClubBossState {
  Shared<GC_Get_Club_BossInfo_Msg> clubBossInfo;
  Shared<GC_ClubBoss_Lv_Reward_List_Msg> clubRewardInfo;
  Shared<GC_Get_Club_BossRanking_Msg> msgCache;  // the members by damage
  int64_t firstHurtValue = 0;
  bool canSentItem = false;                // the player may distribute
  int32_t seenArmyBoss = 0;                // the level at which the player last saw the club's next boss
  std::vector<Shared<DonateRank>> donors;  // who has paid for new fights; no message tells of them yet
};

// The club boss, its rankings and rewards, and the warehouse of its drops. That a fight is one against the
// boss is part of the fight's ticket.
class ClubBossDataCenter {
 public:
  static ClubBossState& State();
  static void RemoveAllData();

  static float ShareOfFirstHurt(int64_t hurt);  // for a member's bar; 0 while nobody has done damage
  static int32_t BuyLimitAtVip(int32_t vipLV);

  // One entry for each row of the reward table that has such a bag.
  static std::vector<ArmyBossRewardData> firstKillRewards();
  static std::vector<ArmyBossRewardData> reKillRewards();
  static int32_t GetClubBossRewardAlreadyCount(int32_t lv);
  static bool HasCanGetFirstKillReward(int32_t lv);
  static bool HasCanGetReward();  // of any level

  static int32_t SeeArmyBoss(int32_t level);  // returns the one that the player saw before

  static const std::vector<Shared<ClubWarehouseItemData>>& wareHouseList();
  // Hands out a part of an entry. The answer names no count, so it is kept with the request.
  static void SendItem(int64_t key, int32_t count, int64_t memberUid, const RequestEnded& ended = {});
  static void KeepWarehouseItem(const Shared<ClubBossItem>& item);
  static void RemoveWareHouseItem(int64_t key);
  static void DropWarehouse();  // it belongs to the club that the player leaves

  static void RecieveBossList(const Shared<GC_Get_Club_BossInfo_Msg>& msg);
  static void RecieveArmyBoss_RankList(const Shared<GC_Get_Club_BossRanking_Msg>& msg);
  static void RecieveArmyBoss_BuyCount(const Shared<GC_ClubBoss_Buy_BattleCount_Msg>& msg);
  static void RecieveArmyBoss_GetBattleReward(const Shared<GC_ClubBoss_battle_reward_Msg>& msg);
  static void RecieveArmyBoss_Warehouse(const Shared<GC_ClubBoss_Show_BagInfo_List_Msg>& msg);
  static void OnItemHandedOut(const Shared<GC_ClubBoss_Send_Item_Msg>& msg);
  static void RecieveClubBoss_RewardList(const Shared<GC_ClubBoss_Lv_Reward_List_Msg>& msg);
};

}  // namespace game
