/*
 * Turns the tables and the player's state into plain answers for the trial panels: which trials to
 * list, which difficulties to show, what a sweep brings and whether another try can be bought.
 * TrialsFor folds the table's rows into one Trial for each type and works from a Visitor, so the
 * player's own data enters only through Visitor::Player. MoreTries is likewise filled by Of, after
 * which Asked and Price are mere arithmetic on its three counts and a table lookup.
 */
#include "features/daily_trials/trial_rules.h"

#include <algorithm>
#include <tuple>

#include "core/split.h"
#include "data/campaign/stage_rules.h"
#include "data/charge/charge_data_center.h"
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/battle.h"
#include "tables/rows/charge.h"
#include "tables/rows/daily_trials.h"
#include "tables/rules/trials.h"
#include "tables/static_data_center.h"

namespace game::daily_trials {

// The type must have at least one row, since the minimum of an empty list is undefined. TrialsFor
// takes the type from a row, which ensures this.
static int32_t EasiestLevelOf(int32_t type) {
  const auto rows = AllBy<&DailyInstanceTemplateVO::instanceType>(type);
  return std::ranges::min(rows, {}, &DailyInstanceTemplateVO::openLv)->openLv;
}

// Compares whole pieces, so type 1 is not found in "11,12".
static bool Opens(std::string_view vipTrials, int32_t type) {
  return Contains(Split(vipTrials, ',', EmptyPieces::Dropped), std::to_string(type));
}

// Gives the first level in table order whose list names the type, or 0 if none does.
static int32_t VipLevelFor(int32_t type) {
  for (const VipPrivilegeTemplateVO& row : VipPrivilegeTemplateVODataCenter::All()) {
    if (Opens(row.dailyInstanceVip, type)) return row.vipLv;
  }
  return 0;
}

Visitor Visitor::Player() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  const RoleInfoBean& role = RoleDataCenter::Info();
  // The list is a view into the VIP row's text, so a Visitor must not outlive that text.
  return {role.lv, role.vipLv, vip ? std::string_view(vip->dailyInstanceVip) : ""};
}

std::vector<Shared<Trial>> TrialsFor(const Visitor& visitor, std::span<const int32_t> openToday) {
  std::vector<Shared<Trial>> trials;
  for (const DailyInstanceTemplateVO& row : DailyInstanceTemplateVODataCenter::All()) {
    if (row.isVip == 1 && visitor.vipLevel < StaticDataCenter::GetConstVO()->vipBattlestart) continue;
    // Later rows of a type are its other difficulties; the first one stands for the kind.
    if (FirstWhere(trials, [&](const auto& trial) { return trial->type == row.instanceType; })) continue;
    const auto trial = trials.emplace_back(MakeShared<Trial>());
    trial->type = row.instanceType;
    trial->row = &row;
    trial->openLevel = EasiestLevelOf(row.instanceType);
    const bool admitted = row.isVip != 1 || Opens(visitor.vipTrials, row.instanceType);
    trial->vipLevel = admitted ? 0 : VipLevelFor(row.instanceType);
    trial->isOpen = admitted && visitor.level >= trial->openLevel && Contains(openToday, row.instanceType);
  }
  // Descending by the pair: open types 2 and 5 with a closed 7 give 5, 2, 7. The panel looks at
  // the front entry alone to learn whether any is open.
  std::ranges::sort(trials, std::greater(),
                    [](const auto& trial) { return std::tuple(trial->isOpen, trial->type); });
  return trials;
}

Difficulties DifficultiesOf(int32_t type, int32_t level) {
  Difficulties found;
  for (const auto* row : AllBy<&DailyInstanceTemplateVO::instanceType>(type)) {
    if (row->showLv > level) continue;
    // The index is taken before the row is added. With opening levels 10, 25 and 40, all shown at
    // level 30, it ends at 1.
    if (row->openLv <= level) found.hardestOpen = static_cast<int32_t>(found.rows.size());
    found.rows.emplace_back(row);
  }
  return found;
}

int64_t SweepReward(const DailyInstanceTemplateVO& trial, int32_t best) {
  const auto reward = RewardTemplateVODataCenter::GetTemplateVO(trial.rewardType, true);
  // A factor below 1 counts as 1, so it cannot wipe out the reward.
  return reward ? TrialReward(*reward, best) * std::max(1, RewardFactorOf(trial.battleID)) : 0;
}

MoreTries MoreTries::Of(int32_t type) {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  const auto counts = DailyInstanceDataCenter::GetSubCustomsCountData(type);
  return {vip ? vip->buyDailyInstance : 0, ChargeDataCenter::ExtraTriesOfCard(),
          counts ? counts->surplusBuyCount : 0};
}

MoreTries::Answer MoreTries::Asked() const {
  if (left > 0 && byVip + byCard > 0) return Answer::Offer;
  // The card is advised before VIP: with neither, the answer is SeeCard; with a card only and
  // nothing left, SeeVip.
  if (byCard <= 0) return Answer::SeeCard;
  return byVip <= 0 ? Answer::SeeVip : Answer::NoneLeft;
}

int32_t MoreTries::Price() const {
  constexpr int32_t kDailyTry = 3;
  // Looks up the number of the next purchase: 2 by VIP and 1 by card with 3 left give 1, with 1
  // left give 3. Without such a row the price is 0.
  const auto row = FirstBy<&BattleResetTemplateVO::battleType, &BattleResetTemplateVO::frequency>(
      kDailyTry, byVip + byCard - left + 1);
  return row ? row->useUp : 0;
}

}  // namespace game::daily_trials
