#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/deadline.h"
#include "protocol/allstar.h"

namespace game {

struct AllStarState {
  Shared<GC_Show_AllStar_Msg> allstarData = MakeShared<GC_Show_AllStar_Msg>();  // never null
  Shared<GC_AllStar_GetStep_Msg> allStarIsOpen;
  Deadline nextStep, editionEnd;  // its two count-downs
  Shared<GC_AllStar_Entrance_Msg> entranceData;
  Shared<GC_AllStar_Rank_List_Msg> allStarRankData;             // newest edition first
  Shared<GC_AllStar_ChampionGame_Msg> allStarChampionGameData;  // by group
  Shared<GC_AllStar_BetLog_Msg> allStarBetLogData;
  Shared<AllstarBattleInfo> curGuessBattle;  // the match whose bet screen is open
  int32_t rankUp = 0;
  bool IsOpenAllStar = false;        // the wait for the city's button is over
  bool AllStarRedPointFlag = false;  // the dot has been lit for this championship

  Deadline refreshCdTime, fightCdTime;  // until others are offered, and until the next challenge
  bool challenged = false;              // the next answer tells what a challenge has changed
};

// The championship of the player's own server.
class AllStarDataCenter {
 public:
  // The `period` of the answers.
  static constexpr int32_t STATUS_TOP10_ING = 1, STATUS_TOP32_ING = 2, STATUS_TOP16_ING = 3,
                           STATUS_CHAMPION_ING = 4;
  // The `stage` in which an edition waits for its start, and the one that warms up for it.
  static constexpr int32_t kWaitingStep = 1, kWarmUpStep = 2;
  static constexpr int64_t RefreshCDTime = 5000;

  static AllStarState& State();
  static void RemoveAllData();

  // The ladder.
  static void Challenge(const ArenaInfo& rival);
  static void RefreshRivals();
  static void OnAllStarDataReceived(const Shared<GC_Show_AllStar_Msg>& msg);
  static void OnAllStarLoseCDTimeUpdated(int64_t loseCdTime);
  static void OnBattleBought(const Shared<GC_AllStar_BuyBattle_Msg>& msg);
  static void OnAllStarUpdateDataReceived(const Shared<GC_Update_AllStarList_Msg>& msg);
  static void OnAllStarRankDataReceived(const Shared<GC_AllStar_Rank_List_Msg>& msg);
  static void OnAllStarBetLogReceived(const Shared<GC_AllStar_BetLog_Msg>& msg);
  static void OnAllStarChampionBattleDataReceived(const Shared<GC_AllStar_ChampionGame_Msg>& msg);
  static void OnAllStarEntranceDataReceived(const Shared<GC_AllStar_Entrance_Msg>& msg);
  static void OnAllStarTop8DataReceived(const Shared<GC_AllStar_EightStrong_Msg>& msg);
  static void OnAllStarIsOpenReceived(const Shared<GC_AllStar_GetStep_Msg>& msg);
  static void OnPlayerRankUp();
  // Exchanges the two players of the groups that the constants name.
  static void SwapRole(const std::vector<Shared<AllstarBattleInfo>>& knockoutResoult);

  // The answer opens the bet screen. A match without two players takes no bets.
  static void RequestGuessInfo(const Shared<AllstarBattleInfo>& battleinfo, int32_t battletype);
  static void GuessToServer(int32_t battletype, int32_t betType, int64_t betPlayer, int32_t Score);
  // So many gems on a result of that match. `on` and `result` are the fields of the request.
  static void Stake(int32_t on, int32_t result, int32_t count, RequestEnded ended);
  static void SendTop8List() { AllstarCGMessage::CG_AllStar_EightStrong(true); }

  static Shared<GC_AllStar_GetStep_Msg> GetAllStarData() { return State().allStarIsOpen; }
  static std::string_view ScreenOfStep();  // where the championship's doors lead
  static int32_t CurrentStep() { return GetAllStarData() ? GetAllStarData()->stage : 0; }
  // Until the edition ends, or between two until the next one begins.
  static int64_t GetAllStarCountdown() {
    return (CurrentStep() == kWaitingStep ? State().nextStep : State().editionEnd).Left();
  }
  static bool IsFirstSession();  // the first step of the very first edition
  // In that step the city shows the championship only shortly before the next one.
  static bool IsAllStarButtonOpen() { return State().IsOpenAllStar || TimeUntilButtonShows() == 0; }
  static std::string GetCurFightstateDes(int32_t stage);
  static Shared<ArenaHeroInfo> GetAllStarEightStrongArenaHeroInfo(const AllStarEightStrongBean& info);

  static void StartCityAllStarEnterScene();

 private:
  static int64_t TimeUntilButtonShows();
};

}  // namespace game
