#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "protocol/club.h"

namespace game {

struct ClubJobTab {
  int32_t jobType = 0;
  std::string jobName;
  int32_t rewardId = 0;
};

struct ClubJobAwardState {
  std::unordered_map<int32_t, Shared<List<Shared<RewardData>>>> rewardDic;  // by reward id
  std::vector<ClubJobTab> clubJobList;
  int32_t jobPosition = 0;  // the tab of the player's post, or -1
  int32_t rewardId = -1;    // that the player has earned, or -1
  Shared<GC_Show_Job_Award_Msg> jobShowAwardMsg;
  Shared<GC_Get_Job_Award_Msg> jobGetAwardMsg;
};

// The rewards of the club's posts. The screen has the two lists rebuilt whenever the state arrives.
class ClubJobAwardDataCenter {
 public:
  static ClubJobAwardState& State();
  static void RemoveAllData();

  static void UpdateClubJobList();
  static void UpdateClubJobAwardList();
  static void FindClubPosition();
  static void FindClubRewardId();
  static std::string GetNameByType(int32_t jobType);  // empty for an unknown post

  static void ReceiveClubShowJobAward(const Shared<GC_Show_Job_Award_Msg>& msg);
  static void ReceiveClubGetJobAward(const Shared<GC_Get_Job_Award_Msg>& msg);
};

}  // namespace game
