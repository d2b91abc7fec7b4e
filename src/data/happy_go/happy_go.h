#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "protocol/activity.h"

namespace game {

struct HeroTemplateVO;

// The happy-go board and its game of rock, paper and scissors, each through its ScreenSlot.
class HappyGoScreen {
 public:
  virtual ~HappyGoScreen() = default;
  virtual void OnPlayResultReceivedFromSvr(const Shared<GC_HappyGo_Dice_Msg>& roll) = 0;
};

class MorraScreen {
 public:
  virtual ~MorraScreen() = default;
  virtual void StartShowMarraResult() = 0;
};

// A board game with a bar of favour towards one hero. Before its detail has come, all is null or 0.
class HappyGoDataCenter {
 public:
  static void RequestDataFromServer();
  static void ReceiveHappyGoDetail(const Shared<GC_Show_HappyGo_ActivityDetail_Msg>& msg);
  static const Shared<GC_Show_HappyGo_ActivityDetail_Msg>& GetHappyGoDetail();
  static bool isHappyGoIsActive();

  static int32_t GetMyFavorValue();
  static void ChangFavorValue(int32_t favor);
  static float GetFavorValue(const ActivityItemBean& entry);  // that the entry needs
  static float GetMaxFavorValue();
  static Shared<List<Shared<ActivityItemBean>>> GetFavorRewardDataList();  // by the favour needed
  static Shared<List<Shared<RewardData>>> GetFavorRewardData(int32_t id);
  static Ptr<const HeroTemplateVO> GetFavorHeroVO();
};

class OperationHappyGoMorraDataCenter {
 public:
  // Each beats the one before it, and the first the last.
  enum class MorraType : int32_t { ROCK, PAPER, SCISSORS };
  struct Game {
    MorraType leftMorra = MorraType::ROCK;   // the player's, set by the panel
    MorraType rightMorra = MorraType::ROCK;  // the hero's
    std::vector<int32_t> activityItemId;     // the favour entries that it unlocked
  };
  static Game& State();

  static void Play(MorraType hand, const RequestEnded& ended);
  static void ReceiveMorraResult(const Shared<GC_HappyGo_Finger_Guessing_Msg>& msg);
  static MorraType GetMorraTypeByResult(int32_t result);  // the hero's hand: 1 the player won, 2 a draw
  static std::string_view GetMorraImageName(MorraType hand);
  static void CheckShowAward();
};

}  // namespace game
