/*
 * Holds what the server reports about the two editions of the recruit ranking. Each edition has
 * its own state and its own answer types, while StoreRanking, UpdateDailyAwards and IsRanked are
 * shared. A full answer replaces the lists, and a daily award answer then patches single entries
 * in them. Each handler stores first and publishes last, so that a receiver which reads State()
 * finds the new values.
 */
#include "data/recruit/recruit_events.h"

#include "core/lifetime.h"
#include "data/dots/server_dots.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/CrossRecruitAwardPerDay.h"
#include "data_types/CrossRecruitAwardPerDayNew.h"
#include "data_types/CrossRecruitRankAllServer.h"
#include "data_types/CrossRecruitRankPerson.h"
#include "data_types/CrossRecruitRankPersonNew.h"
#include "enums/red_points.h"
#include "protocol/answers.h"

namespace game {
namespace {

PerLogin<CrossRecruitRankState> first_ranking;
PerLogin<RecruitRankState> second_ranking;

// Works for the full answers of both editions, which need the same field names. The lists are
// dereferenced unchecked, so an answer must carry all three; myArenaRank is stored as it comes and
// may be null. CrossRecruitRankRedPointPerDay is left alone, so a new answer does not bring the
// daily dot back.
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
    // Matched by activityItemId, not by position, since the answer may hold only some of the
    // awards. With 1, 2, 3 held and an answer of 2, only the second entry is replaced and the
    // order stays.
    const int32_t index = IndexWhere(state.PersonAwardPerDay, [&](const auto& held) {
      return held->activityItemId == award->activityItemId;
    });
    if (index >= 0) state.PersonAwardPerDay[static_cast<size_t>(index)] = award;
  }
}

bool IsRanked(const Shared<CrossRecruitRoleRankBean>& own,
              const std::vector<Shared<CrossRecruitRoleRankBean>>& rows) {
  // Having an own record is not enough, for it may lie outside the rows that were sent. Records
  // are compared by roleKey because the two are separate objects; without an own record the answer
  // is false.
  return own && IndexWhere(rows, [&](const auto& row) { return row->roleKey == own->roleKey; }) >= 0;
}

// An answer type that is missing here is not handled, so a new handler has to be added to this
// list too.
const AnswerHandlers kRecruitEventHandlers{CrossRecruitRankControl::OnReceivePersonRecruitRankMsg,
                                           CrossRecruitRankControl::OnReceiveCrossRecruitRankMsg,
                                           CrossRecruitRankControl::OnReceivePersonAwardMsg,
                                           CrossRecruitRankControlNew::OnReceivePersonRecruitRankMsg,
                                           CrossRecruitRankControlNew::OnReceivePersonAwardMsg};

const Registered<ServerDot> kGatheringDot{{EmRedPointType::Hero_Gather, 0, EmRedPointType::Hero_Gather}};

}  // namespace

CrossRecruitRankState& CrossRecruitRankControl::State() { return *first_ranking; }

void CrossRecruitRankControl::OnReceivePersonRecruitRankMsg(
    const Shared<GC_Show_CrossRecruit_Info_Msg>& msg) {
  // Fills the part that both editions share; the lines below add what only the first edition has.
  StoreRanking(State(), *msg);
  State().num = msg->num;
  State().CrossRankAward = *msg->crossRankRewardList;
  State().CrossIntegralAward = msg->crossScoreReward;
  Publish(EmDataType::CrossRecruitRankPerson, {msg});
}

void CrossRecruitRankControl::OnReceiveCrossRecruitRankMsg(
    const Shared<GC_Show_CrossRecruit_ServerRankInfo_Msg>& msg) {
  // The ranking across servers comes in an answer of its own. Until then CrossSelfInRank works
  // with the earlier list, or says false if there was none.
  State().CrossRankList = *msg->recruitRankList;
  State().CrossSelfBean = msg->myArenaRank;
  Publish(EmDataType::CrossRecruitRankAllServer, {msg});
}

void CrossRecruitRankControl::OnReceivePersonAwardMsg(const Shared<GC_CrossRecruit_Day_Award_Msg>& msg) {
  // Only entries that an earlier full answer has stored can change. Before that the list is empty
  // and the whole update is dropped.
  UpdateDailyAwards(State(), *msg->itemList);
  Publish(EmDataType::CrossRecruitAwardPerDay, {msg});
}

bool CrossRecruitRankControl::PersonIsInRank() { return IsRanked(State().SelfBean, State().PersonRankList); }
bool CrossRecruitRankControl::CrossSelfInRank() {
  // Pairs the record across servers with the list across servers; SelfBean belongs to
  // PersonRankList.
  return IsRanked(State().CrossSelfBean, State().CrossRankList);
}

RecruitRankState& CrossRecruitRankControlNew::State() { return *second_ranking; }

void CrossRecruitRankControlNew::OnReceivePersonRecruitRankMsg(
    const Shared<GC_Show_CrossRecruit_Info_New_Msg>& msg) {
  // Takes the plain RecruitRankState, as this edition has no ranking across servers.
  StoreRanking(State(), *msg);
  Publish(EmDataType::CrossRecruitRankPersonNew, {msg});
}

void CrossRecruitRankControlNew::OnReceivePersonAwardMsg(
    const Shared<GC_CrossRecruit_Day_Award_New_Msg>& msg) {
  UpdateDailyAwards(State(), *msg->itemList);
  Publish(EmDataType::CrossRecruitAwardPerDayNew, {msg});
}

bool CrossRecruitRankControlNew::PersonIsInRank() {
  return IsRanked(State().SelfBean, State().PersonRankList);
}

}  // namespace game
