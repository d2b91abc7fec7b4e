#include "data/recruit/recruit_events.h"

#include "core/lifetime.h"
#include "data/lists.h"
#include "data/publish.h"
#include "protocol/answers.h"

namespace game {
namespace {

PerLogin<CrossRecruitRankState> first_ranking;
PerLogin<RecruitRankState> second_ranking;
PerLogin<NewbieUpState> newbie_up;

template <class Answer>
void StoreRanking(RecruitRankState& state, const Answer& answer) {
  state.ShowEndTime = answer.endTime;
  state.PersonRankAward = *answer.rankRewardList;
  state.PersonAwardPerDay = *answer.itemList;
  state.PersonRankList = *answer.recruitRankList;
  state.SelfBean = answer.myArenaRank;
}

// Awards that are not held are dropped.
void UpdateDailyAwards(RecruitRankState& state, const List<Shared<ActivityItemBean>>& awards) {
  for (const auto& award : awards) {
    const int32_t index = IndexWhere(state.PersonAwardPerDay, [&](const auto& held) {
      return held->activityItemId == award->activityItemId;
    });
    if (index >= 0) state.PersonAwardPerDay[static_cast<size_t>(index)] = award;
  }
}

const AnswerHandlers kRecruitEventHandlers{CrossRecruitRankControl::OnReceivePersonRecruitRankMsg,
                                           CrossRecruitRankControl::OnReceiveCrossRecruitRankMsg,
                                           CrossRecruitRankControl::OnReceivePersonAwardMsg,
                                           CrossRecruitRankControlNew::OnReceivePersonRecruitRankMsg,
                                           CrossRecruitRankControlNew::OnReceivePersonAwardMsg,
                                           NewbieUpControl::OnReceiveNewbieUpMsg,
                                           NewbieUpControl::OnReceiveNewbieUpUpdateMsg};

}  // namespace

CrossRecruitRankState& CrossRecruitRankControl::State() { return *first_ranking; }

void CrossRecruitRankControl::OnReceivePersonRecruitRankMsg(
    const Shared<GC_Show_CrossRecruit_Info_Msg>& msg) {
  StoreRanking(State(), *msg);
  State().num = msg->num;
  State().CrossRankAward = *msg->crossRankRewardList;
  State().CrossIntegralAward = msg->crossScoreReward;
  Publish(EmDataType::CrossRecruitRankPerson, {msg});
}

void CrossRecruitRankControl::OnReceiveCrossRecruitRankMsg(
    const Shared<GC_Show_CrossRecruit_ServerRankInfo_Msg>& msg) {
  State().CrossRankList = *msg->recruitRankList;
  State().CrossSelfBean = msg->myArenaRank;
  Publish(EmDataType::CrossRecruitRankAllServer, {msg});
}

void CrossRecruitRankControl::OnReceivePersonAwardMsg(const Shared<GC_CrossRecruit_Day_Award_Msg>& msg) {
  UpdateDailyAwards(State(), *msg->itemList);
  Publish(EmDataType::CrossRecruitAwardPerDay, {msg});
}

RecruitRankState& CrossRecruitRankControlNew::State() { return *second_ranking; }

void CrossRecruitRankControlNew::OnReceivePersonRecruitRankMsg(
    const Shared<GC_Show_CrossRecruit_Info_New_Msg>& msg) {
  StoreRanking(State(), *msg);
  Publish(EmDataType::CrossRecruitRankPersonNew, {msg});
}

void CrossRecruitRankControlNew::OnReceivePersonAwardMsg(
    const Shared<GC_CrossRecruit_Day_Award_New_Msg>& msg) {
  UpdateDailyAwards(State(), *msg->itemList);
  Publish(EmDataType::CrossRecruitAwardPerDayNew, {msg});
}

NewbieUpState& NewbieUpControl::State() { return *newbie_up; }

void NewbieUpControl::OnReceiveNewbieUpMsg(const Shared<GC_Show_NewbieRecruit_Up_Info_Msg>& msg) {
  State().newbieUpInitMsg = msg;
  Publish(EmDataType::NewbieUpInit, {msg});
}

void NewbieUpControl::OnReceiveNewbieUpUpdateMsg(const Shared<GC_NewbieRecruit_Up_Agree_Info_Msg>& msg) {
  State().newbieUpUpdateMsg = msg;
  Publish(EmDataType::NewbieUpUpdate, {msg});
}

}  // namespace game
