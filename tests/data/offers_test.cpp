/*
 * Checks how the feedback status opens cells and scales rewards, and that drawn rewards are held
 * until they are asked for.
 */
#include "data/offers/great_feedback.h"
#include "support/events_test.h"

namespace game {
namespace {

using GreatFeedbackTest = EventsTest;

TEST_F(GreatFeedbackTest, FeedbackCellsOpenDayByDayAndADrawNeedsNoPanel) {
  LoadTables({{"AnniversaryTemplateVO", "ID,activityType,itemType,itemNum\n1,1,2,10\n2,2,1,100\n3,3,1,1\n"}});
  RoleDataCenter::Info().lv = 5;
  const GreatFeedbackState& feedback = GreatFeedbackDataCenter::State();
  // Two days' draws are done. Today's is open at status 0, and done at 1.
  for (const auto& [status, open_cells, open_count] : {std::tuple(0, 3, 3), {1, 2, 2}, {2, 2, 3}}) {
    Receive<GC_Show_FeedBack_Data_Msg>([status = status](auto& answer) {
      answer.drawStatus = status;
      answer.drawNum = 2;
      answer.timeDay = 4;
    });
    EXPECT_EQ(std::ranges::count_if(feedback.feedbackGridBeanList, [](auto& cell) { return cell->isOpen; }),
              open_cells);
    EXPECT_EQ(feedback.gridOpenNum, open_count);
  }
  // Rewards grow with a factor: 10 times day 4 is 40, and 100 times role level 5 is 500.
  EXPECT_EQ(feedback.timeAwardList.at(0)->rewardCount, 40);
  EXPECT_EQ(feedback.levelAwardList.at(0)->rewardCount, 500);

  // Type 4 is a draw, whose reward waits for the panel.
  for (const int32_t type : {4, 1}) {
    Receive<GC_Get_FeedBack_Award_Msg>([type](auto& answer) {
      answer.type = type;
      for (int32_t id = 1; id <= 9; ++id) Append(answer.drawRewardList).rewardId = id * type;
    });
    EXPECT_EQ(requests.Take(), Texts{"CG_Show_FeedBack_Data"});
  }
  GreatFeedbackDataCenter::ShowDrawnAwards();
  // The last cell takes the seventh drawn reward, 7 * 4 = 28. The later answer of type 1 carried 7
  // in that place and must not replace it.
  EXPECT_EQ(feedback.feedbackGridBeanList.back()->rewardData->rewardId, 28);
}

}  // namespace
}  // namespace game
