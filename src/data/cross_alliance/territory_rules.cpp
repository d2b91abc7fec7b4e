/*
 * Turns the war's tables and the stored server data into figures and texts for the screens: what
 * each tier of fort yields, what can be robbed, how morale weakens a fight and which defenders are
 * visible. Most fort questions follow one path: the fort id gives the tier, the tier picks a slot
 * in the territory's row, and the slot names the stronghold row. Table descriptions need no server
 * answer, but the actual output speed also needs the territories stored from the main answer.
 */
#include "data/bag/bag_data_center.h"
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/formation/common_formation.h"
#include "data/items/item_helpers.h"
#include "data/items/item_info.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "engine/format.h"
#include "engine/text.h"
#include "shell/texts.h"
#include "tables/bands.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/cross_alliance.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using TerritoryRow = crossAllianceCompetPTemplateVO;
using StrongholdRow = crossAllianceCityTemplateVO;

constexpr int32_t kFortsOfTier = 100;  // a fort's id is its tier times this, plus its number there

// Outputs are computed in single precision; in double some come out one less.
float RatioOfChance(int32_t value) {
  // The table's own scale for ratios: with chance at 10000, a value of 2500 becomes 0.25. A scale
  // of 0 gives a ratio of 0 instead of a division by zero.
  const int32_t chance = StaticDataCenter::GetConstVO()->chance;
  return chance == 0 ? 0 : static_cast<float>(value) / static_cast<float>(chance);
}

// The integer division comes first, so only whole steps of a day count. With a step of 7,000,000
// ms a day has 12 steps, and an outputNum of 50 gives 600.
float PlainDailyOutput(const StrongholdRow& stronghold) {
  const int64_t step = CrossAllianceDataCenter::Constants().resourcesTime;
  return step == 0 ? 0
                   : static_cast<float>(CrossAllianceDataCenter::ONE_DAY_TIME / step * stronghold.outputNum);
}

float TerritoryFactor(const TerritoryRow& territory) { return RatioOfChance(territory.territoryBonus) + 1; }

StrongholdData DescribeTier(const TerritoryRow& territory, StrongholdType type,
                            const TerritoryRow::Stronghold& slot, const StrongholdRow& row) {
  // Carries the territory's bonus but no club bonus, since this describes the tier whoever holds
  // it. A plain output of 600 with a bonus of 0.25 gives 750.
  const auto daily = TruncTo<int32_t>(PlainDailyOutput(row) * TerritoryFactor(territory));
  StrongholdData tier{.type = type,
                      .number = slot.strongholdNum,
                      .name = std::string(row.name),
                      .icon = row.model,
                      .rewards = {MakeRewardData({row.outputType, row.outputId, daily})},
                      .outputProbab = slot.OutputProbab,
                      .probabilityWord = std::string(row.probabilityWord),
                      .level = row.Level};
  // Special rewards follow the daily output, which stays first in the list. Their weight travels
  // as text in param.
  for (const auto* special : CrossAllianceDataCenter::SpecialRewardsOf(slot.specialOutput)) {
    const auto reward = MakeRewardData({special->rewardType, special->rewardId, special->rewardNum});
    reward->param = std::to_string(special->outputProbability);
    tier.rewards.push_back(reward);
  }
  return tier;
}

}  // namespace

// Searches the list that the main answer fills, so there is nothing to find before the first one
// has been accepted.
Shared<TerritorData> CrossAllianceDataCenter::GetTerritoryById(int32_t territoryId) {
  return FirstWhere(State().allTerritoryData,
                    [territoryId](const auto& territory) { return territory->tempDatas->id == territoryId; });
}

TerritoryInfoData CrossAllianceDataCenter::CreateTerritoryData(int32_t territoryId) {
  TerritoryInfoData detail;
  detail.tempData = RowLoggedOnce<TerritoryRow>(territoryId);
  if (!detail.tempData) return detail;
  int32_t tier = 0;
  for (const auto& slot : detail.tempData->strongholds()) {
    // Counted before the slot is checked, so a skipped slot still uses up its tier. If the second
    // of three slots is empty, the result holds SENIOR and PRIMARY, not SENIOR and MIDDLE.
    ++tier;
    // A strongholdTpye of 0 marks an unused slot and is passed over without looking for a row.
    const auto row = slot.strongholdTpye == 0 ? nullptr : RowLoggedOnce<StrongholdRow>(slot.strongholdTpye);
    if (row)
      detail.strongholdDatas.push_back(DescribeTier(*detail.tempData, StrongholdType{tier}, slot, *row));
  }
  return detail;
}

Ptr<const StrongholdRow> CrossAllianceDataCenter::GetStronghoDataById(int32_t terrId, int32_t strongholdId) {
  const auto territory = RowLoggedOnce<TerritoryRow>(terrId);
  if (!territory) return nullptr;
  const auto slots = territory->strongholds();
  const int32_t tier = strongholdId / kFortsOfTier;
  const bool has_slot = tier >= 1 && tier <= std::ssize(slots);
  // Fort 203 has tier 2 and so takes the row named by slots[1]. If the territory has no slot for
  // the tier, the tier itself serves as the row id: with three slots, fort 503 looks up row 5.
  return RowLoggedOnce<StrongholdRow>(has_slot ? slots[tier - 1].strongholdTpye : tier);
}

// Uses the same tier arithmetic as GetStronghoDataById but has no fallback: a tier without a slot
// has a chance of 0.
int32_t CrossAllianceDataCenter::BoxChance(int32_t territoryId, int32_t strongholdId) {
  const auto territory = RowLoggedOnce<TerritoryRow>(territoryId);
  if (!territory) return 0;
  const auto slots = territory->strongholds();
  const int32_t tier = strongholdId / kFortsOfTier;
  return tier >= 1 && tier <= std::ssize(slots) ? slots[tier - 1].OutputProbab : 0;
}

std::span<const crossAllianceOutput1TemplateVO* const> CrossAllianceDataCenter::SpecialRewardsOf(int32_t id) {
  return AllBy<&crossAllianceOutput1TemplateVO::outputGroup>(id);
}

int64_t CrossAllianceDataCenter::StrongholdOutputSpeed(int32_t territoryId, int32_t strongholdId) {
  const auto stronghold = GetStronghoDataById(territoryId, strongholdId);
  const auto territory = GetTerritoryById(territoryId);
  if (!stronghold || !territory) return 0;
  const TerritoryRow& row = *territory->tempDatas;
  const CrossMineManorData& manor = *territory->serverData;
  // The bonuses add up: stage 1 brings the first, stage 2 or higher both. isMyClub enters as a
  // number, so 0 cancels them. With a plain output of 600, a territory bonus of 0.25 and two club
  // bonuses of 0.25 each, the speed is 1050 for the player's own club and 750 for others.
  const float club_bonus = (manor.manorStage >= 1 ? RatioOfChance(row.allianceBonus1) : 0) +
                           (manor.manorStage >= 2 ? RatioOfChance(row.allianceBonus2) : 0);
  return TruncTo<int64_t>(PlainDailyOutput(*stronghold) *
                          (TerritoryFactor(row) + club_bonus * static_cast<float>(manor.isMyClub)));
}

int64_t CrossAllianceDataCenter::StrongholdCanrobRes(int32_t terrId, int32_t strongholdId,
                                                     int64_t pebbleNum) {
  const auto stronghold = GetStronghoDataById(terrId, strongholdId);
  return stronghold ? TruncTo<int32_t>(RatioOfChance(stronghold->grabRatio) * static_cast<float>(pebbleNum))
                    : 0;
}

int32_t CrossAllianceDataCenter::FightLowerPercent(int32_t moraleValue) {
  using Band = crossAllianceMoraleTemplateVO;
  if (const auto band = FindBand<&Band::moraleLower, &Band::moraleTop>(moraleValue))
    return band->reducedStrength;
  // A morale value outside every band takes the reduction of the table's first row; only an empty
  // table gives 0.
  const auto bands = DataCenter<Band>::All();
  return bands.empty() ? 0 : bands.front().reducedStrength;
}

// Pads the caller's own list, not a copy, so the empty slots remain in it afterwards and a second
// call adds none.
std::vector<Shared<ItemInfo>> CrossAllianceDataCenter::DefendersToShow(List<Shared<OtherHeroBean>>& others,
                                                                       bool hidden) {
  while (std::ssize(others) < StaticDataCenter::GetConstVO()->pvpBattleHeroSize)
    others.emplace_back(MakeShared<OtherHeroBean>())->heroKey = CommonFormation::kEmptySlot;
  std::vector<Shared<ItemInfo>> items = MUtils::MakeItemInfo(others);
  // Signed on purpose: with 15 items and 6 hidden, items 0 to 8 are shown and 9 to 14 masked,
  // while with fewer than 6 items the limit is negative and all are masked. Padded empty slots are
  // at the end and so are masked first.
  const auto shown = std::ssize(items) - (hidden ? defaultMaskCount : 0);
  for (int32_t i = 0; i < std::ssize(items); ++i) items[i]->comParam = i < shown ? "Show" : "Mask";
  return items;
}

std::string CrossAllianceDataCenter::PackageWarRecordRewardDesc(std::string_view formatStr,
                                                                std::span<const Shared<RewardData>> rewards) {
  std::string text;
  for (const auto& reward : rewards) {
    const std::string one =
        Format(formatStr, GetItemInfo(reward->rewardKind, reward->rewardId).myName, reward->rewardCount);
    // Joins from the left, nesting the text so far into the next call: A, then A with B, then that
    // with C. The first entry is taken as it is, and no rewards give an empty text.
    text = text.empty() ? one : TextOf("Text_List", text, one);
  }
  return text;
}

std::string CrossAllianceDataCenter::GetClubAbbreviation(std::string_view clubAbbStr,
                                                         std::string_view clubNameStr) {
  // The club's own abbreviation wins; the full name is cut down only when that is empty.
  return clubAbbStr.empty() ? ClubDataCenter::CutClubShortNameByClubFullName(clubNameStr)
                            : std::string(clubAbbStr);
}

int64_t CrossAllianceDataCenter::GetMilitaryItemNumber() {
  // Which item counts as the military one is set in the constants table, not in code.
  return BagDataCenter::GetItemNumLongByID(Constants().specialProps);
}

CommonItemInfoBundle CrossAllianceDataCenter::GetItemInfo(int32_t itemType, int32_t itemId) {
  return GetCommonItemInfo(itemType, itemId);
}

}  // namespace game
