/*
 * Keeps what the server has told about the club's boss, its damage ranking, its rewards and the
 * warehouse of its drops, and works out from it what the screens ask for. Answers change the state
 * first and publish a data type afterwards, so a reader finds the new values in place. Handing out
 * an item takes two steps: SendItem notes the count before the request leaves, and the answer, of
 * which just the key is used, is matched with that note to lower the entry's count.
 */
#include "data/club/club_boss_data_center.h"

#include <algorithm>
#include <utility>

#include "core/lifetime.h"
#include "data/has_base.h"
#include "data/items/item_info.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/ARMY_BOSS_BUYCOUNT.h"
#include "data_types/ARMY_BOSS_FENFAITEM.h"
#include "data_types/ARMY_BOSS_GETBattleREWARD.h"
#include "data_types/ARMY_BOSS_GETREWARD.h"
#include "data_types/ARMY_BOSS_HURTRANKLIST.h"
#include "data_types/ARMY_BOSS_INFOLIST.h"
#include "data_types/ARMY_BOSS_REWARDLIST.h"
#include "data_types/ARMY_BOSS_WAREHOUSE.h"
#include "enums/items.h"
#include "protocol/answers.h"
#include "tables/bands.h"
#include "tables/by_column.h"
#include "tables/rows/club_boss.h"
#include "tables/rows/items.h"

namespace game {
namespace {

using ClubBoss = ClubBossDataCenter;

struct Distribution {
  uint64_t request;  // never repeats, not even in the next login
  int64_t key;
  int32_t count;
};

// State() hands out the ClubBossState base, which keeps the members added here out of its callers'
// reach. `warehouse_club` is the club of the last warehouse answer, 0 before the first.
struct BossAndWarehouse : ClubBossState {
  Mirror<ClubWarehouseItemData, &ClubWarehouseItemData::Key> warehouse;
  int64_t warehouse_club = 0;
  std::vector<Distribution> distributions;  // under way, oldest first
};
PerLogin<BossAndWarehouse> club_boss;

// The bags of one column of the reward table, of which the levels in `waiting` can be collected.
std::vector<ArmyBossRewardData> BagsOf(int32_t ArmyBossRewardTemplateVO::*column, bool isNew,
                                       const Shared<List<int32_t>>& waiting) {
  const auto& info = club_boss->clubBossInfo;
  const auto has_fallen = [&info](int32_t level) {
    return info && IndexWhere(ItemsOf(info->clubBossBeanList), [level](const auto& boss) {
                     return boss->barrierId == level && boss->hp < 1;
                   }) >= 0;
  };
  std::vector<ArmyBossRewardData> bags;
  for (const auto& row : ArmyBossRewardTemplateVODataCenter::All()) {
    // A value below 1 means that the level has no such bag, so the row gives no entry.
    if (row.*column < 1) continue;
    const ItemAppearance bag = AppearanceOf(EItemType::GoodieBag, row.*column);
    using enum ERewardType;
    // Waiting goes before fallen. If level 3 is in `waiting`, its bag is EReward_CanGet even while
    // the boss has hp 0. If it isn't, hp 0 gives EReward_HadGet for the first kill but
    // EReward_NotCanGet for a repeated one.
    const bool waits = std::ranges::count(ItemsOf(waiting), row.bossLv) > 0;
    bags.push_back({.giftID = row.*column,
                    .lv = row.bossLv,
                    .isNew = isNew,
                    .rwType = waits                             ? EReward_CanGet
                              : isNew && has_fallen(row.bossLv) ? EReward_HadGet
                                                                : EReward_NotCanGet,
                    .itemType = bag.itemType,
                    .iconID = bag.iconID});
  }
  return bags;
}

// Takes the oldest note for the key, which relies on answers coming in the order of their
// requests. After sends of 2 and then 3 from one entry, the first answer yields 2 and the second
// 3. Without a note the result is 0.
int32_t TakeDistributedCount(int64_t key) {
  const auto sent = std::ranges::find(club_boss->distributions, key, &Distribution::key);
  if (sent == club_boss->distributions.end()) return 0;
  const int32_t count = sent->count;
  club_boss->distributions.erase(sent);
  return count;
}

const AnswerHandlers kClubBossHandlers{
    ClubBoss::RecieveBossList,           ClubBoss::RecieveArmyBoss_RankList,
    ClubBoss::RecieveArmyBoss_BuyCount,  ClubBoss::RecieveArmyBoss_GetBattleReward,
    ClubBoss::RecieveArmyBoss_Warehouse, ClubBoss::OnItemHandedOut,
    ClubBoss::RecieveClubBoss_RewardList};

}  // namespace

ClubBossState& ClubBossDataCenter::State() { return *club_boss; }

void ClubBossDataCenter::RemoveAllData() {
  club_boss->clubBossInfo = nullptr;
  club_boss->clubRewardInfo = nullptr;
  club_boss->seenArmyBoss = 0;
  DropWarehouse();
  using namespace EmDataType;
  Unpublish({ARMY_BOSS_INFOLIST, ARMY_BOSS_HURTRANKLIST, ARMY_BOSS_BUYCOUNT, ARMY_BOSS_WAREHOUSE,
             ARMY_BOSS_FENFAITEM, ARMY_BOSS_REWARDLIST, ARMY_BOSS_GETREWARD, ARMY_BOSS_GETBattleREWARD});
}

// Converts before dividing, as integers would give 0 to everyone below the first: 50 of 200 is
// 0.25. The check for 0 avoids a division that has no usable result.
float ClubBossDataCenter::ShareOfFirstHurt(int64_t hurt) {
  const int64_t first = club_boss->firstHurtValue;
  return first == 0 ? 0 : static_cast<float>(hurt) / static_cast<float>(first);
}

int32_t ClubBossDataCenter::BuyLimitAtVip(int32_t vipLV) {
  const auto rows = ArmyBossBuyTemplateVODataCenter::All();
  // The last row is taken to have the highest vip, and its limit holds for anyone above it. If the
  // table ended with vip 10 and buyNum 6, vip 12 would get 6. Below that an exact match is needed,
  // and a level without a row gets 0.
  if (!rows.empty() && rows.back().vip < vipLV) return rows.back().buyNum;
  int32_t count = 0;
  for (const auto* row : AllBy<&ArmyBossBuyTemplateVO::vip>(vipLV)) count = std::max(count, row->buyNum);
  return count;
}

std::vector<ArmyBossRewardData> ClubBossDataCenter::firstKillRewards() {
  const auto& told = club_boss->clubRewardInfo;
  return BagsOf(&ArmyBossRewardTemplateVO::firstKill, true, told ? told->fist : nullptr);
}

std::vector<ArmyBossRewardData> ClubBossDataCenter::reKillRewards() {
  const auto& told = club_boss->clubRewardInfo;
  return BagsOf(&ArmyBossRewardTemplateVO::repeatKill, false, told ? told->repetition : nullptr);
}

int32_t ClubBossDataCenter::GetClubBossRewardAlreadyCount(int32_t lv) {
  if (!club_boss->clubRewardInfo) return 0;
  int32_t count = 0;
  for (const auto& box : ItemsOf(club_boss->clubRewardInfo->boxInfos)) {
    if (box->lv == lv) count = box->num;
  }
  return count;
}

bool ClubBossDataCenter::HasCanGetFirstKillReward(int32_t lv) {
  const auto& told = club_boss->clubRewardInfo;
  return told && game::Contains(ItemsOf(told->fist), lv);
}

bool ClubBossDataCenter::HasCanGetReward() {
  const auto& told = club_boss->clubRewardInfo;
  return told && !(ItemsOf(told->fist).empty() && ItemsOf(told->repetition).empty());
}

int32_t ClubBossDataCenter::SeeArmyBoss(int32_t level) {
  return std::exchange(club_boss->seenArmyBoss, level);
}

const std::vector<Shared<ClubWarehouseItemData>>& ClubBossDataCenter::wareHouseList() {
  return club_boss->warehouse.All();
}

void ClubBossDataCenter::SendItem(int64_t key, int32_t count, int64_t memberUid, const RequestEnded& ended) {
  const uint64_t request = Version().Value();
  club_boss->distributions.push_back({request, key, count});
  ClubbossCGMessage::CG_ClubBoss_Send_Item(key, count, memberUid, true, [=](const RequestEnd& end) {
    // Clears the note of a request that ended without an answer. After an answer,
    // TakeDistributedCount has removed it and nothing matches. A note left behind would be taken
    // for the next send of the key, with the wrong count. Comparing `request` instead of the key
    // spares other sends from the same entry.
    std::erase_if(club_boss->distributions,
                  [=](const Distribution& sent) { return sent.request == request; });
    ended(end);
  });
}

// Adds an entry or refreshes the one with the same key in place, so whoever holds it sees the new
// item. The count of the message replaces the old one and isn't added to it.
void ClubBossDataCenter::KeepWarehouseItem(const Shared<ClubBossItem>& item) {
  const auto known = club_boss->warehouse.Find(item->key);
  const auto entry = known ? known : MakeShared<ClubWarehouseItemData>();
  // Set before Append, because the entry's Key() reads `bossItem`.
  entry->bossItem = item;
  entry->tmpl = ItemTemplateVODataCenter::GetTemplateVO(item->itemId, true);
  if (!known) club_boss->warehouse.Append(entry);
}

void ClubBossDataCenter::RemoveWareHouseItem(int64_t key) {
  // Taken even if the entry is gone, or the note would be left for a later answer.
  const int32_t count = TakeDistributedCount(key);
  const auto entry = club_boss->warehouse.Find(key);
  if (!entry) return;
  entry->bossItem->count -= count;
  // From an entry of 5, handing out 2 leaves 3; handing out those 3 as well leaves 0 and removes
  // it.
  if (entry->bossItem->count < 1) club_boss->warehouse.Remove(key);
}

void ClubBossDataCenter::DropWarehouse() {
  club_boss->warehouse.Replace({});
  club_boss->canSentItem = false;
}

void ClubBossDataCenter::RecieveBossList(const Shared<GC_Get_Club_BossInfo_Msg>& msg) {
  club_boss->clubBossInfo = msg;
  Publish(EmDataType::ARMY_BOSS_INFOLIST);
}

void ClubBossDataCenter::RecieveArmyBoss_RankList(const Shared<GC_Get_Club_BossRanking_Msg>& msg) {
  if (const auto first = EntryAt(ItemsOf(msg->roleList), 0)) club_boss->firstHurtValue = first->hurt;
  club_boss->msgCache = msg;
  Publish(EmDataType::ARMY_BOSS_HURTRANKLIST);
}

void ClubBossDataCenter::RecieveArmyBoss_BuyCount(const Shared<GC_ClubBoss_Buy_BattleCount_Msg>& msg) {
  // A purchase adds one to the stored boss info, so without that info there is nothing to count
  // on.
  if (!HasBase(club_boss->clubBossInfo, *msg)) return;
  ++club_boss->clubBossInfo->surplustimes;
  Publish(EmDataType::ARMY_BOSS_BUYCOUNT);
}

void ClubBossDataCenter::RecieveArmyBoss_GetBattleReward(const Shared<GC_ClubBoss_battle_reward_Msg>&) {
  Publish(EmDataType::ARMY_BOSS_GETBattleREWARD);
}

void ClubBossDataCenter::RecieveArmyBoss_Warehouse(const Shared<GC_ClubBoss_Show_BagInfo_List_Msg>& msg) {
  // An expelled player changes clubs without any answer that tells of leaving.
  const int64_t club_id = RoleDataCenter::Info().clubId;
  // Has to come before `canSentItem` is set, since DropWarehouse clears it. Within one club the
  // items are merged by key.
  if (std::exchange(club_boss->warehouse_club, club_id) != club_id) DropWarehouse();
  club_boss->canSentItem = msg->issend == 1;
  for (const auto& item : ItemsOf(msg->showClubBossBagList)) KeepWarehouseItem(item);
  Publish(EmDataType::ARMY_BOSS_WAREHOUSE);
}

void ClubBossDataCenter::OnItemHandedOut(const Shared<GC_ClubBoss_Send_Item_Msg>& msg) {
  RemoveWareHouseItem(msg->key);
  Publish(EmDataType::ARMY_BOSS_FENFAITEM);
}

void ClubBossDataCenter::RecieveClubBoss_RewardList(const Shared<GC_ClubBoss_Lv_Reward_List_Msg>& msg) {
  club_boss->clubRewardInfo = msg;
  Publish(EmDataType::ARMY_BOSS_REWARDLIST);
}

}  // namespace game
