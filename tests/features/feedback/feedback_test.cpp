#include "data/feedback/feedback_data_center.h"
#include "panels/FeedBackInletPanel.h"
#include "panels/FeedBackListPanel.h"
#include "support/game_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

class FeedbackTest : public GameTest {};

TEST_F(FeedbackTest, AReportIsSentAndThenHeadsTheHistory) {
  Open(UIPanelDefine::FeedBackInletPanel);
  Tap("write");
  Tap("typeSelect");
  Tap("choiceGrid/1");
  Sent();
  Tap("send");
  EXPECT_THAT(Sent(), IsEmpty());

  Type("messageInput", "Charged twice");
  Tap("send");
  Tap("without");
  EXPECT_THAT(Sent(), Contains(testing::AllOf(HasSubstr("type=2"), HasSubstr("Charged twice"),
                                              HasSubstr("isLog=0"))));
  Tap("history");
  EXPECT_THAT(Texts("grid/0"), testing::IsSupersetOf({"A payment", "Open", "1 new"}));
}

TEST_F(FeedbackTest, MessagesWaitForTheirCoolDownAndSettledReportsTakeNone) {
  Open(UIPanelDefine::FeedBackListPanel);
  Tap("grid/0");
  Type("feedBackMsgInput", "Thanks");
  Tap("send");
  EXPECT_THAT(Texts(), Contains("Thanks"));
  Sent();
  Tap("send");
  EXPECT_THAT(Sent(), IsEmpty());

  Tap("FeedBackListTalkPanel/closeButton");
  Tap("grid/1");
  EXPECT_FALSE(IsShown("feedBackMsgInput"));
}

}  // namespace
}  // namespace game
