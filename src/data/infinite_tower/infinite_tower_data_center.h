#pragma once

#include <cstdint>
#include <string>

#include "engine/base/signal.h"
#include "protocol/climb.h"

namespace game {

// The tower's panel, through its ScreenSlot. It hears nothing while a challenge is under way.
class InfiniteTowerScreen {
 public:
  virtual ~InfiniteTowerScreen() = default;
  virtual void OnClimbInfoReceived() {}
  virtual void OnFloorInfoReceived() {}
  virtual void OnClimbInfoAndFloorInfoReceived() {}
  virtual void OnExpandInfoReceived() {}
  virtual void ShowSweepResult(int32_t /*floor*/) {}
  virtual void SetAdditionalAttribute() {}
  virtual bool IsSweepResultShown() { return false; }
};

// The tower's scene controller, through its ScreenSlot.
class InfiniteTowerScene {
 public:
  virtual ~InfiniteTowerScene() = default;
  virtual void CreateBosses() = 0;
};

// What lasts for one login.
struct InfiniteTowerState {
  InfiniteTowerState();

  Shared<GC_Climb_Info_Msg> climbInfo = MakeShared<GC_Climb_Info_Msg>();
  // Of the mysterious floor and the treasure.
  Shared<GC_Climb_ExpandInfo_Msg> expandInfo = MakeShared<GC_Climb_ExpandInfo_Msg>();
  Shared<GC_Climb_StepsInfo_Msg> floorInfo = MakeShared<GC_Climb_StepsInfo_Msg>();
  Shared<List<Shared<PassStar>>> preFloorStarList;  // of the previous climb, until the panel has shown them

  bool isGoingToFight = false;  // the scene clears it when the player is back
  int32_t challengeFloor = 0, challengeLevel = 0, challengeDifficulty = 0;
  int32_t chalengingHistoryMaxFloor = 0;  // the highest one ever reached when the challenge began

  bool needClimbAndFloorMsg = false, isClimbInfoReceived = false, isFloorInfoReceived = false;
  bool couldCreateBoss = false;  // the scene still shows the bosses of another floor
  int32_t curFloor = -1;         // whose bosses were last asked for

  bool isMysteriousFloorNewOpen = false, isInfiniteTreasureNewOpen = false;  // a notice is due
  int32_t mysteriousFloorLastStatu = 0, infiniteTreasureLastStatu = 0;

  // Set by the panel.
  bool isMysteriousFloorOpened = false, isInfiniteTreasureOpened = false;  // it has shown the notice
};

// The tower with a scene of its own, climbed floor by floor for stars.
class InfiniteTowerDataCenter {
 public:
  static InfiniteTowerState& State();
  static void BackFromFight() { State().isGoingToFight = false; }
  static Shared<List<Shared<PassStar>>> TakeEarlierStars() {
    return std::exchange(State().preFloorStarList, nullptr);
  }
  static void TreasureShown() {
    State().isInfiniteTreasureOpened = true;
    State().isInfiniteTreasureNewOpen = false;
  }
  static void MysteryShown() {
    State().isMysteriousFloorOpened = true;
    State().isMysteriousFloorNewOpen = false;
  }

  static void OnClimbInfoReceived(const Shared<GC_Climb_Info_Msg>& msg);
  static void OnClimbStepsInfoReceived(const Shared<GC_Climb_StepsInfo_Msg>& msg);
  static void OnClimbExpandInfoReceived(const Shared<GC_Climb_ExpandInfo_Msg>& msg);
  static void OnSweepFinished(const Shared<GC_Sweep_Steps_Msg>& msg);
  static void OnAttainRewardGot(const Shared<GC_Pass_Reward_Msg>& msg);
  static void OnAttriubtesUpdated();

  static void RequirestSeverData();
  static void ResetMsgReceivedStatus();
  // These send their request, or tell the player what stands in its way.
  static void Challenge(int32_t difficulty);
  static void ChallengeMysteriousFloor();
  static void SweepOut();
  static void Reset();
  static void CreateBossModels();

  static std::string GetPassConditionText(int32_t condition, int32_t arg);
  static std::string GoalOfFloor(int32_t floor);  // without which no victory there counts
  static std::string TellMissedGoal();            // of the fight that was won, and still doesn't count
  static int32_t StarsOfFight() { return State().challengeDifficulty; }  // if it is won
  static bool CouldSKipPVP() { return State().chalengingHistoryMaxFloor >= State().challengeFloor; }

 private:
  static void OnClimbInfoAndFloorInfoBothReceived();  // if they are awaited and both have come
};

}  // namespace game
