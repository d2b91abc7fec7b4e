#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "data/items/cost.h"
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

  bool awaitsClimb = false, awaitsFloor = false;  // since they were asked for
  int32_t guardedFloor = kNone;                   // whose guards stand in the scene

  bool isMysteryTold = false, isTreasureTold = false;  // the player has been shown that it is open

  static constexpr int32_t kNone = -1;
};

// The tower with a scene of its own, climbed floor by floor for stars.
class InfiniteTowerDataCenter {
 public:
  static InfiniteTowerState& State();
  static void BackFromFight() { State().isGoingToFight = false; }
  static Shared<List<Shared<PassStar>>> TakeEarlierStars() {
    return std::exchange(State().preFloorStarList, nullptr);
  }
  static bool IsMysteryOpen();
  static bool IsTreasureOffered() { return State().expandInfo->preciousstatus == kTreasureOffered; }
  // Whether the player is to be told that it is open, which he then has been.
  static bool TakeMysteryNews();
  static bool TakeTreasureNews();

  static void OnClimbInfoReceived(const Shared<GC_Climb_Info_Msg>& msg);
  static void OnClimbStepsInfoReceived(const Shared<GC_Climb_StepsInfo_Msg>& msg);
  static void OnClimbExpandInfoReceived(const Shared<GC_Climb_ExpandInfo_Msg>& msg);
  static void OnSweepFinished(const Shared<GC_Sweep_Steps_Msg>& msg);
  static void OnAttainRewardGot(const Shared<GC_Pass_Reward_Msg>& msg);
  static void OnAttriubtesUpdated();

  static void RequirestSeverData();
  // These send their request, or tell the player what stands in its way.
  static void Challenge(int32_t difficulty);
  static void ChallengeMysteriousFloor();
  static void SweepOut();
  static void Reset();
  static int32_t ResetsOfDay();               // with those that the player has used
  static std::optional<Cost> PriceOfReset();  // of the next one, which may be free
  static void CreateBossModels();

  static std::string GetPassConditionText(int32_t condition, int32_t arg);
  static std::string GoalOfFloor(int32_t floor);  // without which no victory there counts
  static std::string TellMissedGoal();            // of the fight that was won, and still doesn't count
  static int32_t StarsOfFight() { return State().challengeDifficulty; }  // if it is won
  static bool CouldSKipPVP() { return State().chalengingHistoryMaxFloor >= State().challengeFloor; }

 private:
  static constexpr int32_t kTreasureOffered = 1;
  static void AwaitAnswers();
  static void EndWait(bool& awaited);  // for one of them; the last brings the guards
};

}  // namespace game
