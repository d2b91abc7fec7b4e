/*
 * Takes the server's answers about the tournament, keeps them in one state per login and publishes
 * the matching topic, so that screens read the state again. Answers to a single action, such as a
 * bet or a sign-up, amend the main record instead of replacing it. The status answer drives the
 * rest: it sets the timer for the next poll, whose answer comes back to the same handler, and a
 * change of status asks for fresh records. State is stored before its topic goes out, since
 * subscribers read it from there.
 */
#include <algorithm>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/competition/competition_data_center.h"
#include "data/has_base.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data_types/Competition_BetRoleInfo.h"
#include "data_types/Competition_BetStatus.h"
#include "data_types/Competition_Buff.h"
#include "data_types/Competition_HistoryKnockout.h"
#include "data_types/Competition_MeetCondition.h"
#include "data_types/Competition_MyBattleData.h"
#include "data_types/Competition_MyHistory.h"
#include "data_types/Competition_SignState.h"
#include "data_types/Competition_Status.h"
#include "data_types/Competition_TodayKnockout.h"
#include "data_types/Competition_YesterdayTop3.h"
#include "engine/base/log.h"
#include "enums/functions.h"
#include "panels/CompetitionPanel.h"
#include "panels/CompetitionSignUpPanel.h"
#include "protocol/answers.h"
#include "shell/toast.h"

namespace game {
namespace {

constexpr char kStatusTimer[] = "CompetitcionCheckState";
constexpr int64_t kPollDelay = 3000;  // after the server's count-down
constexpr int32_t kOwnMatchesTab = 1;

PerLogin<CompetitionState> competition;

// Subscribes behind the screens, so that it ends the mark of a bet once they have all seen it.
struct BetDelivery : Object {
  // Leaving first drops the place taken for an earlier bet; the new subscription then comes after
  // those of screens opened since.
  void Await() {
    if (!DynamicDataCenter::Exists()) return;
    Leave();
    DynamicDataCenter::Current().RequestData(EmDataType::Competition_BetStatus, {this, &BetDelivery::Done},
                                             false, false);
  }
  // The mark is ended here and not in the handler of the answer, which would have to guess when
  // the screens have read it. Leaving makes this good for one bet only.
  void Done(const Args&) {
    competition->betRoleSuccess = false;
    Leave();
  }
  void Leave() {
    DynamicDataCenter::Current().RemoveCallBack(EmDataType::Competition_BetStatus,
                                                {this, &BetDelivery::Done});
  }
};
PerLogin<BetDelivery> bet_delivery;

// The answer itself is not read; the schedule is asked for again instead.
void GC_Get_ContestReward(const Shared<GC_Get_ContestReward_Msg>&) {
  ContestCGMessage::CG_Get_SelfScheduleInfo(true);
}

void GC_Get_ContestOpen(const Shared<GC_Get_ContestOpen_Msg>& msg) {
  competition->isMeetCondition = msg->isopen == 1;
  Publish(EmDataType::Competition_MeetCondition);
}

const AnswerHandlers kContestHandlers{CompetitionDataCenter::SetMainCompetitionInfo,
                                      CompetitionDataCenter::SetTop3RoleInfo,
                                      CompetitionDataCenter::ReceiveKnockoutResoult,
                                      CompetitionDataCenter::ReceiveSignUpState,
                                      CompetitionDataCenter::ReceiveBettingList,
                                      CompetitionDataCenter::SetMyBattleInfoToday,
                                      CompetitionDataCenter::SetHistroyEliminateInfoList,
                                      CompetitionDataCenter::SetMyYestordayData,
                                      CompetitionDataCenter::ReceiveBettingState,
                                      CompetitionDataCenter::ReceiveBuffData,
                                      CompetitionDataCenter::ReceiveTopOneData,
                                      CompetitionDataCenter::ReceiveStatusData,
                                      GC_Get_ContestReward,
                                      GC_Get_ContestOpen};

const Registered<TopicFunction> kTournamentFunction{
    {.id = EmFunctionID::LeiTaiSai, .opened = [] { ContestCGMessage::CG_Get_ContestOpen(false); }}};

// The end makes the tournament the last one, and a new list ends what the player had signed up for.
void FollowTournament() {
  using Competition = CompetitionDataCenter;
  // Reads the status just stored by ReceiveStatusData, so it must run after that assignment.
  const EmCompetitionStatus status = Competition::Status();
  const bool is_over = status == EmCompetitionStatus::CONTEST_STATUS_BEGIN_SETTLEMENT;
  if (is_over && competition->myhistroyEliminateInfo) {  // its page may be open
    ContestCGMessage::CG_Get_LastContest(false);
    ContestCGMessage::CG_Get_SelfContest(false);
  }
  // Without a main record there is nothing to bring up to date, and RequestPanel will ask for the
  // first one.
  if (Competition::HasDataInfo() && (is_over || status == EmCompetitionStatus::CONTEST_STATUS_SIGNUP))
    ContestCGMessage::CG_Get_MainContestInfo(false);
}

}  // namespace

CompetitionState& CompetitionDataCenter::State() { return *competition; }

// A panel's subscriptions end with it; those of others, such as the city's notice, must stay.
void CompetitionDataCenter::RemoveDataMarks() {
  // Walks the enum by value with both ends included, so the competition's topics must stay in one
  // unbroken run from Competition_SignState to Competition_BetStatus. A topic placed outside that
  // run keeps its mark, and a foreign one placed inside it loses its own.
  for (auto type = static_cast<int32_t>(EmDataType::Competition_SignState);
       DataType{type} <= EmDataType::Competition_BetStatus; ++type)
    DynamicDataCenter::Current().RemoveDataMark(DataType{type});
}

void CompetitionDataCenter::SetMainCompetitionInfo(const Shared<GC_Get_MainContestInfo_Msg>& msg) {
  State().mainMsg = msg;
  // Only the answer awaited by RequestPanel opens the panel. The wait is ended at once, so that a
  // later record, such as one asked for by FollowTournament, just refreshes the screens. The
  // record is stored before this because OpensOnOwnMatches reads the sign-up from it.
  if (State().opening) {
    State().opening.End();
    Open(panels::CompetitionPanel, OpensOnOwnMatches() ? kOwnMatchesTab : 0);
  }
  Publish(EmDataType::Competition_SignState);
}

void CompetitionDataCenter::SetTop3RoleInfo(const Shared<GC_Get_HistroyHigh_Msg>& msg) {
  State().top3Yesterday = ItemsOf(msg->roleInfo);
  Publish(EmDataType::Competition_YesterdayTop3);
}

void CompetitionDataCenter::ReceiveKnockoutResoult(const Shared<GC_Get_Eliminate_Msg>& msg) {
  // Sorts the list inside the message, before it is shared through the state. Being stable, the
  // sort keeps the server's order within a group: groups 2, 1, 2 become 1, 2, 2, with the two
  // matches of group 2 in the order they came.
  std::ranges::stable_sort(*msg->histroyEliminateInfoList, {},
                           [](const auto& match) { return match->group; });
  State().curKnockoutResoultData = msg;
  Publish(EmDataType::Competition_TodayKnockout);
}

void CompetitionDataCenter::ReceiveSignUpState(const Shared<GC_ContestSignup_Msg>& msg) {
  // HasBase has to come before the next line, which writes into the main record through its
  // pointer. A refused sign-up leaves the panel open and the state as it was.
  if (msg->feedback != kSuccess || !HasBase(State().mainMsg, *msg)) return;
  State().mainMsg->hadsignup = 1;
  Publish(EmDataType::Competition_SignState);
  Toast("Competition_signup_success");
  CloseLocalPanel(panels::CompetitionSignUpPanel);
}

void CompetitionDataCenter::ReceiveBettingList(const Shared<GC_Get_SignupRoleList_Msg>& msg) {
  // A refusal keeps the list and the count of the last good answer.
  if (msg->feedback != kSuccess) return;
  State().betRoleInfoList = ItemsOf(msg->signupRoleInfo);
  State().bettingCount = msg->bettingCount;
  Publish(EmDataType::Competition_BetRoleInfo);
}

void CompetitionDataCenter::SetMyBattleInfoToday(const Shared<GC_Get_SelfScheduleInfo_Msg>& msg) {
  State().myCurBattleInfo = msg;
  Publish(EmDataType::Competition_MyBattleData);
}

void CompetitionDataCenter::SetHistroyEliminateInfoList(const Shared<GC_Get_LastContest_Msg>& msg) {
  State().historyKnockoutResoult = ItemsOf(msg->histroyEliminateInfoList);
  Publish(EmDataType::Competition_HistoryKnockout);
}

void CompetitionDataCenter::SetMyYestordayData(const Shared<GC_Get_SelfContest_Msg>& msg) {
  // Once this is set, the end of a tournament makes FollowTournament ask for both histories again.
  State().myhistroyEliminateInfo = msg;
  Publish(EmDataType::Competition_MyHistory);
}

void CompetitionDataCenter::ReceiveBettingState(const Shared<GC_Contest_Betting_Msg>& msg) {
  if (msg->feedback != kSuccess) return;
  State().bettingCount = msg->bettingCount;
  UpdateMyBetRoleInfo(msg->betting);
  // The mark and the subscription that ends it must both be in place before Competition_BetStatus
  // is published: the screens look at the mark while they are being told, and BetDelivery clears
  // it after them.
  State().betRoleSuccess = true;
  bet_delivery->Await();
  Publish(EmDataType::Competition_BetStatus);
  Publish(EmDataType::Competition_BetRoleInfo);
}

void CompetitionDataCenter::ReceiveBuffData(const Shared<GC_Select_Buff_Msg>& msg) {
  if (!HasBase(State().mainMsg, *msg)) return;
  State().mainMsg->buffId = msg->buffId;
  Publish(EmDataType::Competition_Buff);
}

void CompetitionDataCenter::ReceiveStatusData(const Shared<GC_Get_ContestStatus_Msg>& msg) {
  State().contestStatus = msg;
  // The exchange stores the new status and yields the old one, so the test is true only on a
  // change. From 1 to 1 nothing follows; the first answer of a login always differs from NONE,
  // unless the server itself sends -2.
  if (std::exchange(State().prestate, Status()) != Status()) FollowTournament();
  KXDebug::LogCompetition(Join("competition status ", msg->status, ", ms left: ", msg->countdown.Left()));
  // An answer whose count-down has run out is logged but still gets its timer, or the polling
  // would end here.
  if (msg->countdown.Passed()) LogError("the competition's status has no count-down");
  // With 5000 ms left, the next poll is due in 8000 ms, by which time the server should have moved
  // on to the next status.
  State().serverCountDownTime = Deadline::In(msg->countdown.Left() + kPollDelay);
  AskAtEnd(kStatusTimer, State().serverCountDownTime, CompetitcionCheckState);
  Publish(EmDataType::Competition_Status);
}

void CompetitionDataCenter::RequestPanel() {
  // Begin marks the request as the one that opens the panel; SetMainCompetitionInfo looks for that
  // mark.
  ContestCGMessage::CG_Get_MainContestInfo(true, State().opening.Begin());
  ContestCGMessage::CG_Get_ContestStatus(true);
}

// The poll also runs during fights and on other screens, where the loading sign would be in the way.
void CompetitionDataCenter::CompetitcionCheckState() {
  ContestCGMessage::CG_Get_ContestStatus(IsLocalPanelOpen(panels::CompetitionPanel));
}

}  // namespace game
