/*
 * Keeps what the server tells of the trial hero and his contract in one state. Answers are stored
 * before their event is published, so that listeners read the new values. The trial's end is
 * watched by a login timer, which asks the server again, and by WarnOfExpiry, which notes in the
 * preferences the contract it warned of. A refund comes as a reward notice and waits in the state
 * until TakeRefund.
 */
#include "data/heroes/hero_contract.h"

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/heroes/hero_queries.h"
#include "data/items/reward_notice.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data_types/HeroContractUpdateChangeProInfo.h"
#include "data_types/HeroContractUpdateGetRewardInfo.h"
#include "data_types/HeroContractUpdateMainInfo.h"
#include "enums/items.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/HeroContractSignEndingPanel.h"
#include "protocol/heronew.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr PreferEntry<int32_t> kWarnedContract{"ContractHeroDataTheExpire"};  // its end, in seconds

PerLogin<HeroContractState> contract;

void KeepTrialRefund(const Shared<GC_Sys_Reward_Msg>& notice) {
  HeroContractDataCenter::KeepRefund(notice->rewardList);
}
const Registered<RewardNotice> kTrialRefund{{EmSytemAwardType::TRIALHERO, KeepTrialRefund}};

}  // namespace

HeroContractState& HeroContractDataCenter::State() { return *contract; }

void HeroContractDataCenter::KeepRefund(const Shared<RewardDataList>& refund) {
  contract->heroEndReward = refund;
  Publish(EmDataType::HeroContractUpdateMainInfo, {"TRUE"});
}

void HeroContractDataCenter::UpdateContractInfoData(const Shared<GC_Hero_Trial_Info_Msg>& msg) {
  contract->mainInfoData = msg;
  // The time in this message is what remains, while trialTime in a hero's record is a point in
  // server time.
  contract->guestLeaves = Deadline::In(msg->trialTime);
  Publish(EmDataType::HeroContractUpdateMainInfo, {"TRUE"});
}

void HeroContractDataCenter::UpdateHeroProChangeInfo(const Shared<GC_Compare_Hero_Trial_Msg>& msg) {
  contract->proChangeInfoData = msg;
  Publish(EmDataType::HeroContractUpdateChangeProInfo, {"TRUE"});
}

void HeroContractDataCenter::UpdateGetRewardInfo(const Shared<GC_Fetch_Hero_Trial_Msg>&) {
  Publish(EmDataType::HeroContractUpdateGetRewardInfo, {"TRUE"});
}

Shared<HeroAttributeBean> HeroContractDataCenter::HeroUnderContract() {
  return contract->proChangeInfoData ? contract->proChangeInfoData->heroAttributeBean : nullptr;
}

int64_t HeroContractDataCenter::TrialHeroOrgianlFight() {
  return contract->proChangeInfoData ? contract->proChangeInfoData->fightPower : 0;
}

bool HeroContractDataCenter::WarnOfExpiry(int32_t activityId) {
  const auto hero = HeroQueries::GetContractHeroData();
  if (!hero || activityId == 0) return false;
  const int64_t end = hero->heroServerData->trialTime;
  // Cut from milliseconds to seconds to fit 32 bits: 1,700,000,000,000 becomes 1,700,000,000. The
  // end also tells contracts apart, so one with another end is warned of anew.
  const auto contract = static_cast<int32_t>(end / 1000);
  // With an end at 10,000,000 and a heroTryOutTime of 3,600,000, the warning is due once the
  // server time is past 6,400,000.
  if (end - StaticDataCenter::GetConstVO()->heroTryOutTime >= ServerNow() ||
      kWarnedContract.Get() == contract)
    return false;
  kWarnedContract.Set(contract);
  return true;
}

void HeroContractDataCenter::AwaitFarewell() {
  const auto guest = HeroQueries::GetContractHeroData();
  // Without a trial hero, a timer left from an earlier one is stopped.
  if (!guest) return StopLoginTimer("Guest");
  AskAtEnd("Guest", Deadline::At(guest->heroServerData->trialTime),
           [] { HeronewCGMessage::CG_Hero_Trial_Info(); });
}

void HeroContractDataCenter::ShowPendingRefund() {
  // Opening the panel doesn't clear the refund; that happens when it is taken.
  if (contract->heroEndReward) Open(panels::HeroContractSignEndingPanel);
}

}  // namespace game
