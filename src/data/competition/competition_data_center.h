#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/deadline.h"
#include "data/under_way.h"
#include "protocol/contest.h"

namespace game {

struct ArenaEmbattleInfo;

enum class EmCompetitionStatus : int32_t {
  NONE = -2,  // no answer yet
  CONTEST_STATUS_SIGNUP = 1,
  CONTEST_STATUS_SIGNUP_END,
  CONTEST_STATUS_AUDITION_START_BATTLE,
  CONTEST_STATUS_AUDITION_END_BATTLE,
  CONTEST_STATUS_AUDITION_ALLBATTLE_END,
  CONTEST_STATUS_AUDITION_END,
  CONTEST_STATUS_BETTING_BUFF,
  CONTEST_STATUS_ELIMINATE_START_BATTLE,
  CONTEST_STATUS_ELIMINATE_END_BATTLE,
  CONTEST_STATUS_ELIMINATE_END,
  CONTEST_STATUS_BEGIN_SETTLEMENT,
  CONTEST_STATUS_CLOSE = 100,
};

struct CompetitionState {
  Shared<GC_Get_MainContestInfo_Msg> mainMsg;
  Shared<GC_Get_ContestStatus_Msg> contestStatus;
  EmCompetitionStatus prestate = EmCompetitionStatus::NONE;  // of the last answer
  Deadline serverCountDownTime;                              // of the next poll
  bool isMeetCondition = false;                              // the player may take part

  Shared<GC_Get_Eliminate_Msg> curKnockoutResoultData;  // by group
  Shared<GC_Get_SelfScheduleInfo_Msg> myCurBattleInfo;

  // Of yesterday.
  Shared<GC_TopOne_Info_Msg> topOneMsg;
  std::vector<Shared<ContestRoleInfo>> top3Yesterday;
  std::vector<Shared<ContestBattleInfo>> historyKnockoutResoult;
  Shared<GC_Get_SelfContest_Msg> myhistroyEliminateInfo;

  std::vector<Shared<ContestRoleInfo>> betRoleInfoList;
  int32_t bettingCount = 0;
  bool betRoleSuccess = false;  // until the subscribers of Competition_BetStatus have been told of the bet

  // Set by the screens.
  UnderWay opening;  // the request whose main record opens the competition's panel
  int32_t curShowbattleInfoIndex = 0;
  bool watchesShownMatch = false;
  int32_t signupIndex = 0;
};

// The daily tournament of one server: sign-up, audition, bets and a knockout of the best eight.
class CompetitionDataCenter {
 public:
  using Matches = std::vector<Shared<ContestBattleInfo>>;
  enum FightState : int32_t { kNoFights, kAudition, kKnockout };
  static constexpr std::string_view auditionReslutLocalization[] = {"Competition_Audition_ResultDes1",
                                                                    "Competition_Audition_ResultDes2",
                                                                    "Competition_Audition_ResultDes3"};

  static CompetitionState& State();
  static void RemoveDataMarks();  // the next subscriber asks the server again

  static void SetMainCompetitionInfo(const Shared<GC_Get_MainContestInfo_Msg>& msg);
  static void SetTop3RoleInfo(const Shared<GC_Get_HistroyHigh_Msg>& msg);
  static void ReceiveKnockoutResoult(const Shared<GC_Get_Eliminate_Msg>& msg);
  static void ReceiveSignUpState(const Shared<GC_ContestSignup_Msg>& msg);
  static void ReceiveBettingList(const Shared<GC_Get_SignupRoleList_Msg>& msg);
  static void SetMyBattleInfoToday(const Shared<GC_Get_SelfScheduleInfo_Msg>& msg);
  static void SetHistroyEliminateInfoList(const Shared<GC_Get_LastContest_Msg>& msg);
  static void SetMyYestordayData(const Shared<GC_Get_SelfContest_Msg>& msg);
  static void ReceiveBettingState(const Shared<GC_Contest_Betting_Msg>& msg);
  static void ReceiveBuffData(const Shared<GC_Select_Buff_Msg>& msg);
  static void ReceiveTopOneData(const Shared<GC_TopOne_Info_Msg>& msg) { State().topOneMsg = msg; }
  // From the first of these answers on, the status is asked for again whenever it has run out.
  static void ReceiveStatusData(const Shared<GC_Get_ContestStatus_Msg>& msg);
  static void CompetitcionCheckState();
  static void RequestPanel();  // asks for the main record and the status; the answer opens the panel

  static void ChooseTeam(int32_t team) { State().signupIndex = team; }  // to sign up for
  static bool HasDataInfo() { return State().mainMsg != nullptr; }
  static bool HasSignUp() { return HasDataInfo() && State().mainMsg->hadsignup == 1; }
  static bool OpensOnOwnMatches();  // instead of on the panel's first tab
  static EmCompetitionStatus Status();
  static int32_t RoundNum() { return State().contestStatus ? State().contestStatus->round : 0; }
  static FightState GetFightstate();
  static std::string GetCurFightstateDes();
  static std::string GetFightStateDes(int32_t pstate, int32_t roundNum);
  static std::string GetBuffTips(int32_t buffID);

  static const Matches& CurKnockoutResoult();
  static const Matches& HistoryKnockoutResoult() { return State().historyKnockoutResoult; }
  static const std::vector<Shared<ContestRoleInfo>>& Top3Yesterday() { return State().top3Yesterday; }
  static bool AmIInTop8();

  // The player's matches of today.
  static int32_t CurShowbattleInfoIndex() { return State().curShowbattleInfoIndex; }
  static void SetCurShowbattleInfoIndex(int32_t index);  // clamped to them; -1 if there are none
  // Whoever watches one comes back to it, and not to the newest.
  static void WatchShownMatch() { State().watchesShownMatch = true; }
  static bool ComesFromMatch() { return std::exchange(State().watchesShownMatch, false); }
  static int32_t GetSumOfRoundNum();  // those that are decided
  static std::vector<Shared<ArenaEmbattleInfo>> GetMyCurArenaHeroOn();

  static bool BetRoleSuccess() { return State().betRoleSuccess; }
  static constexpr int32_t kGoldBet = 1, kDiamondBet = 2;
  struct Stakes {
    int32_t gold = 0, diamonds = 0;
  };
  static Stakes GetMyBetOnOneRole(int64_t roleUID);  // none before the main record
  static void UpdateMyBetRoleInfo(const Shared<ContestBetting>& contestBetInfo);

  static int64_t GetContestRoleInfoBattlePower(const ContestRoleInfo& info);
  static Shared<ArenaHeroInfo> GetContestArenaHeroInfo(const ContestRoleInfo& info);  // the strongest
  static int32_t GetContestRoleInfoModelID(const ContestRoleInfo& info);
  // -1, 0 or 1; null comes first.
  static int32_t CompareArenaInfoByPower(const Shared<ArenaHeroInfo>& x, const Shared<ArenaHeroInfo>& y);
};

}  // namespace game
