#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/deadline.h"
#include "protocol/crossallstar.h"

namespace game {

enum class EmCrossServAllStarStatus : int32_t;
enum class EmCrossServAllStarStatus_UI : int32_t;
struct csaConstantTemplateVO;

struct CrossAllStarState {
  EmCrossServAllStarStatus crtStatus{-1};                         // -1 until it is known
  std::map<EmCrossServAllStarStatus, Shared<Record>> StatusData;  // the latest answer of each stage
  Deadline statusCountDown;                                       // of the current stage
  int64_t crossServRoleKey = 0;  // the player in the brackets; the score battle goes by the role's key

  // Of the latest answer of any stage.
  int32_t specialId = 0;
  int32_t levelInspireTimes = 0, haveInspireTimes = 0, buyInspireTimes = 0;
  bool canGetInspireReward = false;
  int64_t activityStartTimeStamp = 0;
  Deadline activityEndCountDown;

  Shared<GC_Cross_AllStar_Honor_Msg> honorData;
  std::map<int32_t, Shared<GC_Cross_AllStar_Champ_History_Msg>> role123Infos;  // the best three, by edition
  Shared<GC_Cross_AllStar_GuessChampion_Msg> championMsg;
  Shared<GC_Cross_AllStar_Rank_Msg> popRankData;
  std::vector<Shared<CrossAllStarBetLog>> BetList;
  std::vector<int64_t> BetRoleKeyList;  // the players bet on
  bool bets_asked = false, bets_known = false;

  bool stage_is_new = true;  // the city has yet to announce the stage
};

// The championship between servers. Its stage changes only when an answer says so.
class CrossServAllStarDataCenter {
 public:
  using Stage = EmCrossServAllStarStatus;
  static constexpr Stage kNoStage{-1};  // CSASS_None
  using Matches = std::vector<Shared<AllstarBattleInfo>>;
  using Bracket = std::array<Matches, 6>;  // a column each; the last three stay empty
  using Players = std::vector<Shared<AllStarRoleInfo>>;

  static CrossAllStarState& State();
  static bool TakeNewStage() { return std::exchange(State().stage_is_new, false); }
  static Ptr<const csaConstantTemplateVO> Constants();
  static void RemoveAllData();

  // Stages.
  static void ReceiveServData(const Shared<Record>& answer);  // one of the five with a stage record
  static void RequestDataByStatus(Stage status);              // CSASS_None: the current one
  static Shared<Record> GetDataByStatus(Stage status, bool request);
  static Shared<CrossAllStarStageBean> GetCrossAllStarStageBean(Stage status);
  static EmCrossServAllStarStatus_UI GetUIStatus(Stage status);
  static int64_t GetTimeSinceActivityStart();  // seconds
  static bool IsCanSetFormation();
  static bool HasEntrance() { return GetSessionCount() > 0 || State().crtStatus != kNoStage; }

  // The hall of fame.
  static void ReceiveHonorData(const Shared<GC_Cross_AllStar_Honor_Msg>& msg);
  static void ReceiveRole123Data(const Shared<GC_Cross_AllStar_Champ_History_Msg>& msg);
  static int32_t GetSessionCount() { return State().honorData ? State().honorData->champHistoryCount : 0; }
  // -1 is the latest edition. One that has not come is asked for.
  static Shared<GC_Cross_AllStar_Champ_History_Msg> GetHonor(int32_t session);

  // The stage's blessings.
  static std::vector<int32_t> MakeBuffStrToListInt(std::string_view buffStr);  // ascending
  static int32_t Buff1();
  static int32_t Buff2();
  static std::string GetCsaBuffShow(int32_t csaBuffId);

  // The answer of a stage, or null. CSASS_None takes the preferred one of those that have come.
  static Shared<GC_Cross_Prebattle_msg_Msg> GetPlayerPerBattle(Stage status = kNoStage);
  static Shared<GC_Cross_Teambattle_msg_Msg> GetPlayerTeamBattle(Stage status = kNoStage);
  static Shared<GC_Cross_Championbattle_msg_Msg> GetPlayerChampionBattle(Stage status = kNoStage);

  // Preliminaries and score battle.
  static void ReceivePrebattleOpponent(const Shared<GC_Cross_AllStar_Arena_Update_Msg>& msg);
  static bool SelfIsInScoreBattle();
  static Shared<CrossArenaRankBean> GetSelfScoreBattle();
  static Shared<List<Shared<CrossArenaRankBean>>> GetScoreBattlePlayers();

  // The bracket, each round by group. A round whose answer has not come has no matches.
  static Matches GetPlayer16();
  static Matches GetPlayer8();
  static Matches GetPlayer4();
  static Matches GetPlayer2();
  static Matches GetPlayer12();  // the final
  static Matches GetPlayer34();  // for third place
  static Matches GetBattleInfo(int32_t curRound);
  static Bracket GetTeamBattleData(int32_t areaNum, int32_t crtArea);  // one of `areaNum` pages, from 0
  static int32_t GetStartIndexByBattleNum(int32_t total, int32_t areaNum, int32_t crtArea);
  static Bracket GetChampionBattleData();
  static bool IsTeamBattleHasMe();
  static bool IsChampionBattleHasMe();

  // Popularity. A place counts from 1; it is 0 for a player who is not listed and -1 without a list.
  static void ReceiveRankData(const Shared<GC_Cross_AllStar_Rank_Msg>& msg);
  static std::optional<Players> GetPopularRankList(Stage status);
  static int32_t GetPopularRank() { return GetPopularRank(State().crossServRoleKey); }
  static int32_t GetPopularRank(int64_t roleKey);

  // Bets.
  static void ReceiveGuessHistoryData(const Shared<GC_Cross_AllStar_BetInfo_Msg>& msg);
  static void ReceiveGuessBetData(const Shared<GC_Cross_AllStar_Bet_Msg>& msg);
  static void ReceiveGuessChampionData(const Shared<GC_Cross_AllStar_GuessChampion_Msg>& msg);
  static void RebuildBetRoleKeys();  // rebuilds BetRoleKeyList
  static void AddBetRoleKey(const GC_Cross_AllStar_Bet_Msg& msg);
  static int32_t GetAlreadyBetNum(int32_t round);
  static int32_t GetRemainBetNum();
};

}  // namespace game
