#pragma once

#include <cstdint>
#include <vector>

#include "protocol/crossrecruit.h"
#include "protocol/crossrecruitnew.h"
#include "protocol/newbierecruitup.h"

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
  int32_t num = 0;
  Shared<CrossRecruitRankAwardBean> CrossIntegralAward;
  std::vector<Shared<CrossRecruitRankAwardBean>> CrossRankAward;
  Shared<CrossRecruitRoleRankBean> CrossSelfBean;
  std::vector<Shared<CrossRecruitRoleRankBean>> CrossRankList;
};

class CrossRecruitRankControl {
 public:
  static CrossRecruitRankState& State();
  static void OnReceivePersonRecruitRankMsg(const Shared<GC_Show_CrossRecruit_Info_Msg>& msg);
  static void OnReceiveCrossRecruitRankMsg(const Shared<GC_Show_CrossRecruit_ServerRankInfo_Msg>& msg);
  static void OnReceivePersonAwardMsg(const Shared<GC_CrossRecruit_Day_Award_Msg>& msg);
};

class CrossRecruitRankControlNew {
 public:
  static RecruitRankState& State();
  static void OnReceivePersonRecruitRankMsg(const Shared<GC_Show_CrossRecruit_Info_New_Msg>& msg);
  static void OnReceivePersonAwardMsg(const Shared<GC_CrossRecruit_Day_Award_New_Msg>& msg);
};

struct NewbieUpState {
  Shared<GC_Show_NewbieRecruit_Up_Info_Msg> newbieUpInitMsg;
  Shared<GC_NewbieRecruit_Up_Agree_Info_Msg> newbieUpUpdateMsg;
};

// The event that raises a beginner's chances for a chosen group of heroes.
class NewbieUpControl {
 public:
  static NewbieUpState& State();
  static void OnReceiveNewbieUpMsg(const Shared<GC_Show_NewbieRecruit_Up_Info_Msg>& msg);
  static void OnReceiveNewbieUpUpdateMsg(const Shared<GC_NewbieRecruit_Up_Agree_Info_Msg>& msg);
};

}  // namespace game
