/*
 * Runs the idle rewards of one login. Refresh takes over the server's account, sets the times and
 * the yield row, counts the steps that have passed and starts a timer; at each step TakeStep adds
 * the yield and sets the timer again, until the team is full. steps_ holds how many steps since
 * currentLevelBeginTime_ are already counted, which keeps a step from being added twice. Collect,
 * CollectItems and ChangeIdleWave only send requests and leave the reward lists and the wave as
 * they are until the next account arrives.
 */
#include "data/campaign/hang_up_data_center.h"

#include <algorithm>
#include <cmath>

#include "core/deadline.h"
#include "core/durations.h"
#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_data.h"
#include "data/items/reward_notice.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data/role/role_screens.h"
#include "data/system/notification_manager.h"
#include "data_types/HangIdleReward.h"
#include "data_types/HangUpRefresh.h"
#include "data_types/HangUpRefreshToCity.h"
#include "data_types/HangUpRewardAdv.h"
#include "data_types/HangUpWaveUpdate.h"
#include "engine/base/math.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/war.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/rows/charge.h"
#include "tables/rows/role.h"
#include "tables/rows/waves.h"
#include "tables/rules/shares.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using IdleRewards = HangUpDataCenter::RewardList;

constexpr int32_t kIdleResources = 0, kIdleItems = 1;  // what a request collects
constexpr int64_t kItemCoolDown = 10000;
constexpr char kCollections[] = "fbWaveHangResGetTimes";
constexpr char kIdleTimer[] = "HangUpDataCenter";

// Timers and request callbacks go through this name instead of capturing a pointer, because the
// object is made anew for each login.
PerLogin<HangUpDataCenter> hang_up;

int64_t IdleStepTime() { return StaticDataCenter::GetConstVO()->idleTime; }

bool HoldsAnything(const IdleRewards& rewards) {
  return std::ranges::any_of(rewards, [](const auto& reward) { return reward->rewardCount > 0; });
}

// Adds in 64 bits and stops at INT32_MAX, where a sum in 32 bits would overflow.
void Grow(RewardData& reward, int64_t by) {
  reward.rewardCount = static_cast<int32_t>(std::min<int64_t>(reward.rewardCount + by, INT32_MAX));
}

// Rounded only once, or small yields would never get any.
int64_t VipBonusOf(int32_t each_step, int64_t steps) {
  // Multiplies before it divides. With 3 a step and a ratio of a tenth of kWholeShare, one step
  // gives 3 / 10 = 0, but 4 steps give 12 / 10 = 1. Without a privilege row there is no bonus.
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  return vip ? steps * each_step * vip->hangupRewardRatio / kWholeShare : 0;
}

// The new hourly yield of each slot that keeps its kind, with the old yield in `data`.
Shared<IdleRewards> CompareYields(const IdleearnTemplateVO& before, const IdleearnTemplateVO& after) {
  auto yields = MakeShared<IdleRewards>();
  const auto old_slots = before.resources(), new_slots = after.resources();
  for (size_t slot = 0; slot < new_slots.size(); ++slot) {
    const Reward now = new_slots[slot];
    // Slots are paired by position, so a kind that has moved to another slot is left out too.
    if (now.kind != old_slots[slot].kind) continue;
    RewardData& yield =
        *yields->emplace_back(MakeRewardData({now.kind, now.id, HangUpDataCenter::InAnHour(now.count)}));
    yield.data = MakeShared<ActivityItemBean>();
    yield.data->rewardState = HangUpDataCenter::InAnHour(old_slots[slot].count);
  }
  return yields;
}

void TellOfIdleRewards(const Shared<GC_Sys_Reward_Msg>& notice) {
  Publish(EmDataType::HangIdleReward, {notice});
}
const Registered<RewardNotice> kIdleRewards{{EmSytemAwardType::IDLE_AWARD, TellOfIdleRewards}};

// The bonus also grows for what has been earned since the last collection.
void FollowVip(const RoleInfoBean& before) {
  if (before.vipLv != RoleDataCenter::Info().vipLv) WarCGMessage::CG_On_Hook_Info();
}
const Registered<RoleFollower> kTakingsFollowRole{{.updated = FollowVip}};

}  // namespace

HangUpDataCenter& HangUpDataCenter::State() { return *hang_up; }

void HangUpDataCenter::Refresh(const GC_On_Hook_Info_Msg& msg) {
  // The first account after login is no move, since waveId has only its initial value until then.
  if (isInit && waveId != msg.waveId) hangAnim = Move{waveId, msg.waveId};
  isInit = true;
  waveId = msg.waveId;
  const auto wave = waveId != 0 ? StaticDataCenter::GetBattleNormalTemplate(waveId) : nullptr;
  hangId = wave ? wave->IdleID : 0;
  beginTime_ = msg.beginTime;
  currentLevelBeginTime_ = msg.switchTime;
  awardRes = ItemsOf(msg.res);
  awardItems = ItemsOf(msg.items);
  // The old row is kept for CompareYields below, which needs both; hangData must already be the
  // new one when CatchUp runs.
  const auto before =
      std::exchange(hangData, IdleearnTemplateVODataCenter::GetTemplateVO(hangId, hangId != 0));
  UpdatePile(/*begins=*/false);

  // The new account replaces awardRes and may change currentLevelBeginTime_, so the steps are
  // counted from the start again.
  steps_ = 0;
  // With 5 steps passed, the plain yield of all 5 is added, but of the bonus only what the fifth
  // brings: that of 5 steps less that of 4.
  CatchUp(/*bonus_steps=*/1);  // the server's account has the bonus of the steps before
  // CatchUp raises the pile only when the resources go from none to some, so this covers an
  // account that already came with some.
  if (HasRes()) pile_ = std::max(pile_, kSmallestPile);

  // Without a row before or after, as with the first account or when no wave is idle, there is
  // nothing to compare.
  const auto yields = before && hangData ? CompareYields(*before, *hangData) : nullptr;
  if (yields && !yields->empty()) Publish(EmDataType::HangUpRewardAdv, {yields});
  Publish(EmDataType::HangUpRefresh);
  Publish(EmDataType::HangUpRefreshToCity, {IsFull()});
  Publish(EmDataType::HangUpWaveUpdate);
  ScheduleStep();
  NotificationManager::SetHangUpFullNotify(LeftTimeToFull());
}

void HangUpDataCenter::Collect() {
  if (collecting_) return;
  if (!HasRes()) return Toast("NotEnoughIdleRes");
  RoleDataCenter::TakeSnap();
  RolePort::Get().IdleRewardsRequested();
  // Set before the request goes out, so that even a callback that ran at once would find it set
  // and clear it.
  collecting_ = true;
  WarCGMessage::CG_Get_On_Hook_Reward(kIdleResources, true, [](const RequestEnd& end) {
    // Cleared however the request ends, or Collect would stay blocked after a failure. Only a
    // finished one counts as a collection.
    hang_up->collecting_ = false;
    if (end == RequestEnd::Done) hang_up->Collected();
  });
}

void HangUpDataCenter::Collected() {
  ClearDot(EmRedPointType::GUAJI_COPY);
  // The count stops at its maximum. WantsDot limits it once more when reading, in case the stored
  // count is above the present setting.
  PlayerPreferEntries::SetInt(kCollections, std::min(PlayerPreferEntries::GetInt(kCollections, 0) + 1,
                                                     StaticDataCenter::GetConstVO()->idleTimeRedPointDMax));
}

bool HangUpDataCenter::WantsDot() const {
  const auto settings = StaticDataCenter::GetConstVO();
  const int32_t collections =
      std::min(PlayerPreferEntries::GetInt(kCollections, 0), settings->idleTimeRedPointDMax);
  // The wait grows with the collections: with A = 2, B = 60000 and 3 collections it is 60000 * 9 =
  // 540000 ms, unless CMax is lower. With A above 0 and nothing collected yet it is 0, so the dot
  // shows as soon as there are resources.
  const double wait =
      std::min<double>(settings->idleTimeRedPointCMax,
                       settings->idleTimeRedPointB * std::pow(collections, settings->idleTimeRedPointA));
  return HasRes() && static_cast<double>(ServerNow() - beginTime_) >= wait;
}

int32_t HangUpDataCenter::InAnHour(int32_t each_step) {
  // Only whole steps count: a step of 7 minutes fits 8 times into the hour. A step time of 0
  // yields nothing instead of dividing by it.
  const int64_t steps = IdleStepTime() > 0 ? kHour / IdleStepTime() : 0;
  return static_cast<int32_t>(steps * each_step + VipBonusOf(each_step, steps));
}

void HangUpDataCenter::CollectItems() {
  // One exchange both tests and sets the gap. Unlike in Collect, it ends with the timer after 10
  // seconds, whatever becomes of the request.
  if (std::exchange(itemGap_, true)) return Toast("IdleItemCoolDown");
  StartLoginTimer("HangUpGetItem", kItemCoolDown, [] { hang_up->itemGap_ = false; });
  WarCGMessage::CG_Get_On_Hook_Reward(kIdleItems, true);
}

void HangUpDataCenter::ChangeIdleWave(int32_t wave) {
  // Without a saved team an empty one is sent.
  const auto team = CommonFormation::LoadFormation(CommonFormation::HangUpFormationTag);
  WarCGMessage::CG_Change_On_Hook_WaveId(wave, team.value_or(CommonFormation::Keys()), true);
}

int64_t HangUpDataCenter::HangUpTimePool() const { return StaticDataCenter::GetConstVO()->idleMustTime; }
bool HangUpDataCenter::HasRes() const { return HoldsAnything(awardRes); }
bool HangUpDataCenter::HasItem() const { return HoldsAnything(awardItems); }
int64_t HangUpDataCenter::HangUpTimePassed() const {
  // A clock behind beginTime_ counts as 0. The inner max keeps the upper bound from falling below
  // 0, which std::clamp doesn't allow.
  return std::clamp<int64_t>(ServerNow() - beginTime_, 0, std::max<int64_t>(HangUpTimePool(), 0));
}
int64_t HangUpDataCenter::LeftTimeToFull() const {
  return Deadline::At(beginTime_ + HangUpTimePool()).Left();
}

int32_t HangUpDataCenter::GetRewardCount(int32_t rewardType) const {
  const auto found =
      FirstWhere(awardRes, [&](const auto& reward) { return reward->rewardKind == rewardType; });
  return found ? found->rewardCount : 0;
}

int32_t HangUpDataCenter::GetLeftTimeToLevel(int32_t toLevel) const {
  auto row = PlayerExpTemplateVODataCenter::GetTemplateVO(RoleDataCenter::GetLevel(), false);
  const int32_t in_an_hour = hangData ? InAnHour(hangData->rewardCount02) : 0;
  if (!row || in_an_hour == 0) return 0;
  // Starts below zero by the experience held and the idle experience not yet collected, then adds
  // what each level from the present one up to toLevel - 1 needs. With 300 held, 200 idle and rows
  // of 1000 and 1200, two levels up leaves 1700 missing; at 850 an hour that is 7200000 ms. If
  // enough is there already, the result is negative.
  int64_t missing =
      -RoleDataCenter::Info().curExp - GetRewardCount(static_cast<int32_t>(EItemType::PlayerExp));
  for (; row && row->lv < toLevel; row = PlayerExpTemplateVODataCenter::GetTemplateVO(row->lv + 1, false))
    missing += row->exp;
  return TruncTo<int32_t>(std::nearbyint(static_cast<double>(missing * kHour) / in_an_hour));
}

void HangUpDataCenter::UpdatePile(bool begins) {
  if (beginTime_ < 1 || HangUpTimePool() <= 0) {
    pile_ = 0;
    return;
  }
  const auto pool = static_cast<float>(HangUpTimePool());
  pile_ = static_cast<float>(HangUpTimePassed()) / pool;
  // The time until the share reaches the next multiple of kPileStep: at 0.12 of a 10-hour pool,
  // 0.03 is missing, which is 18 minutes.
  pileLasts_ = Deadline::In(static_cast<int64_t>((kPileStep - std::fmod(pile_, kPileStep)) * pool));
  if (!begins) return;
  // Raised only after the deadline is worked out, which must follow the true share of the time.
  pile_ = std::max(pile_, kSmallestPile);
  Publish(EmDataType::HangUpRefresh);
}

int64_t HangUpDataCenter::StepsPassed() const {
  // The end is held at the moment the team is full, so time beyond it earns nothing. A wave begun
  // after that moment gives 0 steps.
  const int64_t step = IdleStepTime(), end = std::min(ServerNow(), beginTime_ + HangUpTimePool());
  return step > 0 ? std::max<int64_t>(0, end - currentLevelBeginTime_) / step : 0;
}

void HangUpDataCenter::CatchUp(std::optional<int64_t> bonus_steps) {
  // Only steps not counted yet are added, so a second call within the same step changes nothing.
  // Without a yield row steps_ stays as it is.
  const int64_t steps = StepsPassed() - steps_;
  if (!hangData || steps < 1) return;
  steps_ += steps;
  const bool had_resources = HasRes();
  const auto slots = hangData->resources();
  if (awardRes.empty()) {
    // An empty list gets an entry of 0 for each slot, since the loop below only grows entries that
    // exist.
    for (const Reward& slot : slots) awardRes.push_back(MakeRewardData({slot.kind, slot.id, 0}));
  }
  const int64_t has_bonus = steps_ - bonus_steps.value_or(steps);
  for (const auto& reward : awardRes) {
    for (const Reward& slot : slots) {
      if (slot.kind != reward->rewardKind) continue;
      // The bonus is the difference between two totals, so fractions aren't lost at each step.
      // With 3 a step and a bonus of a tenth, going from 3 steps to 4 adds 12 / 10 - 9 / 10 = 1 -
      // 0 = 1. By default the second total is that of the steps counted before this call.
      Grow(*reward, slot.count * steps + VipBonusOf(slot.count, steps_) - VipBonusOf(slot.count, has_bonus));
    }
  }
  if (!had_resources && HasRes()) UpdatePile(/*begins=*/true);
}

bool HangUpDataCenter::IsFull() const { return waveId != 0 && ServerNow() - beginTime_ > HangUpTimePool(); }

void HangUpDataCenter::TakeStep() {
  if (waveId == 0) return;  // nobody rests
  if (pileLasts_.Passed()) UpdatePile(/*begins=*/false);
  CatchUp();
  const bool full = IsFull();
  // Once the team is full the timer isn't set again; the next Refresh sets it. The resources were
  // brought up to date before this, so the last steps are included.
  if (!full) ScheduleStep();
  Publish(EmDataType::HangUpRefresh);
  Publish(EmDataType::HangUpRefreshToCity, {full});
}

void HangUpDataCenter::ScheduleStep() {
  const int64_t step = IdleStepTime();
  if (step < 1) return;
  // Reckoned from the start at this wave, not from now, so a late timer doesn't shift the later
  // ones: with steps of 60 s and 200 s passed, 3 steps are done and the next is due at 240 s.
  StartLoginTimer(kIdleTimer, Deadline::At(currentLevelBeginTime_ + (StepsPassed() + 1) * step),
                  [] { hang_up->TakeStep(); });
}

void SortIdleRewards(IdleRewards& rewards) {
  constexpr int32_t kRowsPerKind = 10000;
  std::ranges::stable_sort(rewards, std::greater(), [](const Shared<RewardData>& reward) {
    // The row's id joins kind and reward: kind 2 with id 15 is row 20015. A reward without a row
    // gets -1 and comes after those whose order is 0 or more; equal ones keep their places.
    const auto row =
        IdleearnOrderVODataCenter::GetTemplateVO(reward->rewardKind * kRowsPerKind + reward->rewardId, false);
    return row ? row->rewardOrder : -1;
  });
}

}  // namespace game
