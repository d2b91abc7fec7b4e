/*
 * Joins table rows with what the server has recorded for them, so that screens can ask one object
 * for both. The joining happens in the constructors: a team finds its record in the data center's
 * state, then builds its bosses, which ask the team for theirs. That state must therefore be
 * filled before teams are built, and a later answer shows up only in newly built teams. Shop
 * offers differ, as UpdateServerData renews their record in place.
 */
#include "data/thief_hunt/wipe_out_thief_records.h"

#include "data/items/item_info.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/thief_hunt/wipe_out_thief_data_center.h"
#include "engine/text.h"
#include "shell/texts.h"
#include "tables/rows/thief_hunt.h"

namespace game {

WipeOutThierBossData::WipeOutThierBossData(const WipeOutThierTeamData& team,
                                           const TumblingBossTemplateVO& row)
    : teamId(team.GetTeamID()), bossData(team.GetServerBossData(row.id)), bossTemplate(&row) {}

int32_t WipeOutThierBossData::GetBossID() const { return bossTemplate->id; }
std::string WipeOutThierBossData::GetBossName() const { return TextOf(bossTemplate->nameId); }
int32_t WipeOutThierBossData::GetBossTexture() const { return bossTemplate->picture; }

WipeOutThierTeamData::WipeOutThierTeamData(const TumblingTeamTemplateVO& row)
    : teamTemplate(&row), teamData(WipeOutThierDataCenter::GetServerTeamData(row.id)) {
  // The first entry is taken as the boss being fought. If there is none, the team keeps an empty
  // boss list.
  const auto fought = teamData ? EntryAt(ItemsOf(teamData->tumblingBossDataList), 0) : nullptr;
  if (!fought) return;
  for (const auto& boss : TumblingBossTemplateVODataCenter::All()) {
    // Bosses up to the current one are added, in table order. If boss 3 is being fought, the list
    // holds 1, 2 and 3, and the record of 3 makes GetCurrentBossIndex give 2. The new boss calls
    // back into this half-built team, which works because teamData is already set.
    if (boss.id <= fought->bossId) bossList.push_back(MakeShared<WipeOutThierBossData>(*this, boss));
  }
}

Shared<TumblingBossData> WipeOutThierTeamData::GetServerBossData(int32_t bossId) const {
  if (!teamData) return nullptr;
  return FirstWhere(ItemsOf(teamData->tumblingBossDataList),
                    [&](const auto& boss) { return boss->bossId == bossId; });
}

int32_t WipeOutThierTeamData::GetTeamID() const { return teamTemplate->id; }
std::string WipeOutThierTeamData::GetTeamName() const { return TextOf(teamTemplate->nameId); }
int32_t WipeOutThierTeamData::GetTotalBossNum() {
  return WipeOutThierDataCenter::State().CurrentActivityBossNum;
}
Shared<WipeOutThierBossData> WipeOutThierTeamData::GetCurrentFightBoss() const {
  return EntryAt(bossList, GetCurrentBossIndex());
}

int32_t WipeOutThierTeamData::GetCurrentBossIndex() const {
  return IndexWhere(bossList, [](const auto& boss) { return boss->IsCurrentFightBoss(); });
}

int32_t WipeOutThierTeamData::GetCurrentFightBossID() const {
  const auto boss = GetCurrentFightBoss();
  return boss ? boss->GetBossID() : 0;
}

std::string WipeOutThierAwardPond::GetItemName() const {
  const ItemAppearance item = AppearanceOf(rewardData->rewardKind, rewardData->rewardId);
  // An item without a name gives empty text rather than colour marks around nothing.
  return item.Name().empty() ? "" : Join(MUtils::GetItemQualityColor(item.grade), item.Name(), "[-]");
}

WipeOutThierAwardData::WipeOutThierAwardData(Shared<ActivityItemBean> bean) : itemBean(std::move(bean)) {
  for (const auto& reward : ItemsOf(itemBean->itemRewardList))
    awardPond.push_back(MakeShared<WipeOutThierAwardPond>(reward));
}

int32_t WipeOutThierAwardData::GetSelectAwardIndex() const {
  // The choice is stored as text, and text that is no number counts as no choice here, though
  // IsSelectAward asks only whether there is text.
  return ParseNumber<int32_t>(itemBean->param).value_or(-1);
}
Shared<WipeOutThierAwardPond> WipeOutThierAwardData::GetSelectAward() const {
  // The stored number counts from 1 and the list from 0: "2" gives awardPond[1]. Without a choice,
  // -1 becomes -2, which is no place in the list.
  return EntryAt(awardPond, GetSelectAwardIndex() - 1);
}

WipeOutThierRankAwardData::WipeOutThierRankAwardData(const TumblingRewardTemplateVO& row)
    : rewardTemplate(&row), dataList(Rewards(row.rewards()).ToRewardData()) {}

void WipeOutThierShopData::UpdateServerData() {
  // Null when the server has no record of this offer, which GetLimitCount reads as nothing bought.
  shopData = WipeOutThierDataCenter::GetServerShopData(shopTemplate->ID);
}

CommonItemInfoBundle WipeOutThierShopData::GetItemBundle() const {
  return GetCommonItemInfo(shopTemplate->itmeType, shopTemplate->itmeID);
}

// The column `sort` holds how many can be bought.
int32_t WipeOutThierShopData::GetLimitCount() const {
  // A limit of 5 with 2 bought leaves 3, and without a record all 5.
  return shopTemplate->sort - (shopData ? shopData->buyCount : 0);
}

}  // namespace game
