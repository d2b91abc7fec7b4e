#pragma once

#include <cstdint>
#include <vector>

#include "data/recruit/recruit_rank_event.h"
#include "protocol/crossrecruit.h"
#include "protocol/crossrecruitnew.h"

namespace game {

// One edition of the event in which draws earn ranking points.
struct RecruitRankState {
  bool CrossRecruitRankRedPointPerDay = true;  // the daily dot has not been lit yet
  int64_t ShowEndTime = 0;
  std::vector<Shared<ActivityItemBean>> PersonAwardPerDay;
  std::vector<Shared<CrossRecruitRankAwardBean>> PersonRankAward;
  Shared<CrossRecruitRoleRankBean> SelfBean;
  std::vector<Shared<CrossRecruitRoleRankBean>> PersonRankList;
};

// The first edition also ranks across servers.
struct CrossRecruitRankState : RecruitRankState {
  int32_t num = 0;  // points that all other servers have earned together
  Shared<CrossRecruitRankAwardBean> CrossIntegralAward;
  std::vector<Shared<CrossRecruitRankAwardBean>> CrossRankAward;
  Shared<CrossRecruitRoleRankBean> CrossSelfBean;
  std::vector<Shared<CrossRecruitRoleRankBean>> CrossRankList;
};

class CrossRecruitRankControl : public RecruitRankEvent<RecruitRankEdition::First> {
 public:
  static CrossRecruitRankState& State();
  static void OnReceivePersonRecruitRankMsg(const Shared<GC_Show_CrossRecruit_Info_Msg>& msg);
  static void OnReceiveCrossRecruitRankMsg(const Shared<GC_Show_CrossRecruit_ServerRankInfo_Msg>& msg);
  static void OnReceivePersonAwardMsg(const Shared<GC_CrossRecruit_Day_Award_Msg>& msg);
  // Whether the player has a row in that ranking.
  static bool PersonIsInRank();
  static bool CrossSelfInRank();
};

class CrossRecruitRankControlNew : public RecruitRankEvent<RecruitRankEdition::Second> {
 public:
  static RecruitRankState& State();
  static void OnReceivePersonRecruitRankMsg(const Shared<GC_Show_CrossRecruit_Info_New_Msg>& msg);
  static void OnReceivePersonAwardMsg(const Shared<GC_CrossRecruit_Day_Award_New_Msg>& msg);
  static bool PersonIsInRank();
};

}  // namespace game
