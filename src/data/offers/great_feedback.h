#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/activity.h"

namespace game {

// The activity's panel, through its ScreenSlot.
class GreatFeedbackScreen {
 public:
  virtual ~GreatFeedbackScreen() = default;
  virtual void StartDrawAnim() = 0;
};

struct GreatFeedbackGridBean : Record {
  Shared<RewardData> rewardData;  // null until it is drawn
  bool isOpen = false;
  std::string day;
};

struct GreatFeedbackState {
  std::vector<Shared<RewardData>> drawPoolList;
  std::vector<Shared<GreatFeedbackGridBean>> feedbackGridBeanList;
  Shared<GC_Show_FeedBack_Data_Msg> feedbackMsg;
  std::vector<Shared<RewardData>> timeAwardList, levelAwardList;
  int32_t gridOpenNum = 0;  // the cells up to today's draw
  Shared<GC_Get_FeedBack_Award_Msg> feedBackDrawAwardMsg;
};

// A draw on each of seven days, and rewards for the days played and the role's level.
class GreatFeedbackDataCenter {
 public:
  static GreatFeedbackState& State();

  static void ReceiveFeedbackShowData(const Shared<GC_Show_FeedBack_Data_Msg>& msg);
  static void ReceiveFeedbackAwardData(const Shared<GC_Get_FeedBack_Award_Msg>& msg);
  static void InitDrawPoolList();
  static void ShowDrawnAwards();  // writes the last draw into the cells
};

}  // namespace game
