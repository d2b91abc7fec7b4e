#pragma once

#include <cstdint>

#include "core/deadline.h"
#include "data/heroes/hero_data.h"

namespace game {

struct HeroContractState {
  Shared<GC_Hero_Trial_Info_Msg> mainInfoData = MakeShared<GC_Hero_Trial_Info_Msg>();  // blank at first
  Deadline guestLeaves;
  Shared<GC_Compare_Hero_Trial_Msg> proChangeInfoData;
  Shared<RewardDataList> heroEndReward;  // until the ending screen takes it
};

// The activity that lends a trial hero, and the contract that turns it into the target hero.
class HeroContractDataCenter {
 public:
  static HeroContractState& State();
  static void KeepRefund(const Shared<RewardDataList>& refund);
  static Shared<RewardDataList> TakeRefund() { return std::exchange(State().heroEndReward, nullptr); }
  static void UpdateContractInfoData(const Shared<GC_Hero_Trial_Info_Msg>& msg);
  static void UpdateHeroProChangeInfo(const Shared<GC_Compare_Hero_Trial_Msg>& msg);
  static void UpdateGetRewardInfo(const Shared<GC_Fetch_Hero_Trial_Msg>& msg);

  static int32_t TrialHeroSkinCode() { return Main().trialSkinId; }
  static int32_t TargetHeroSkinCode() { return Main().targetSkinId; }
  static int64_t ActivityCountdown() { return Main().endTime; }  // a server time
  static Deadline TrialHeroCountdown() { return State().guestLeaves; }
  static int32_t TrialHeroLv() { return Main().trialHeroLv; }
  static int32_t TrialHeroCodeId() { return Main().trialHeroCode; }
  static int32_t TrialHeroCodeIdModel() { return Main().trialHeroModel; }
  static int32_t TargetHeroCodeId() { return Main().targetHeroCode; }
  static int32_t TrialState() { return Main().trialState; }  // 0 until the contract is signed
  static int32_t TargetHeroLv() { return Main().targetHeroLv; }
  static Shared<HeroAttributeBean> HeroUnderContract();
  static int64_t TrialHeroOrgianlFight();

  // True once for each contract, when the trial hero is about to expire. 0 is no running activity.
  static bool WarnOfExpiry(int32_t activityId);
  static void AwaitFarewell();  // of the trial hero, after which the server tells who is left
  static void ShowPendingRefund();

 private:
  static const GC_Hero_Trial_Info_Msg& Main() { return *State().mainInfoData; }
};

}  // namespace game
