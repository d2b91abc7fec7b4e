/*
 * Turns the server's answers into what the panel of the seven-day draw shows, and keeps it for one
 * login. A full answer rebuilds the grid, both award lists and the count of open cells, then
 * publishes. An award answer starts the draw animation or shows a popup, and then asks for the
 * full data again. ShowDrawnAwards can put the stored draw into the cells in the meantime.
 */
#include "data/offers/great_feedback.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/FeedbackPlay.h"
#include "engine/base/math.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/offers.h"

namespace game {
namespace {

constexpr int32_t kFeedbackDays = 7;
constexpr int32_t kMayDraw = 0, kHasDrawn = 1;                        // the drawStatus of today
constexpr int32_t kFeedbackDraw = 4;                                  // a type of award
constexpr int32_t kPerDayRows = 1, kPerLevelRows = 2, kPoolRows = 1;  // the tables' activityType

PerLogin<GreatFeedbackState> great_feedback;

template <class Row>
std::vector<Shared<RewardData>> FeedbackRewards(int32_t activityType, int32_t times) {
  std::vector<Shared<RewardData>> rewards;
  for (const Row* row : AllBy<&Row::activityType>(activityType)) {
    // Multiplied as double, so that a large amount does not overflow before it is cut to an
    // integer. An itemNum of 50 over 3 days gives 150.
    const auto count = TruncTo<int32_t>(static_cast<double>(row->itemNum) * times);
    rewards.push_back(MakeRewardData({row->itemType, row->itemId, count}));
  }
  return rewards;
}

const AnswerHandlers kGreatFeedbackHandlers{GreatFeedbackDataCenter::ReceiveFeedbackShowData,
                                            GreatFeedbackDataCenter::ReceiveFeedbackAwardData};

}  // namespace

GreatFeedbackState& GreatFeedbackDataCenter::State() { return *great_feedback; }

void GreatFeedbackDataCenter::ReceiveFeedbackShowData(const Shared<GC_Show_FeedBack_Data_Msg>& msg) {
  State().feedbackMsg = msg;
  // Each full answer makes new cells, so a cell kept from before no longer changes.
  State().feedbackGridBeanList.clear();
  for (int32_t day = 0; day < kFeedbackDays; ++day) {
    GreatFeedbackGridBean& cell =
        *State().feedbackGridBeanList.emplace_back(MakeShared<GreatFeedbackGridBean>());
    cell.rewardData = EntryAt(ItemsOf(msg->drawRewardList), day);
    // With drawNum 2, days 0 and 1 are open, and day 2 as well while today's draw is still to be
    // made.
    cell.isOpen = day < msg->drawNum || (day == msg->drawNum && msg->drawStatus == kMayDraw);
    // The keys run from Feedback_draw_Day01 to Feedback_draw_Day07; the 0 is part of the text,
    // which fits one-digit days only.
    cell.day = TextOf(Join("Feedback_draw_Day0", day + 1));
  }
  State().timeAwardList = FeedbackRewards<AnniversaryTemplateVO>(kPerDayRows, msg->timeDay);
  // The level is read now, so a later level-up shows in this list only after the next full answer.
  State().levelAwardList = FeedbackRewards<AnniversaryTemplateVO>(kPerLevelRows, RoleDataCenter::GetLevel());
  State().gridOpenNum = msg->drawNum + (msg->drawStatus != kHasDrawn);
  Publish(EmDataType::FeedbackPlay, {msg});
}

void GreatFeedbackDataCenter::ReceiveFeedbackAwardData(const Shared<GC_Get_FeedBack_Award_Msg>& msg) {
  // ShowDrawnAwards dereferences the list of the stored message unchecked, so a message without
  // one must not get past this line.
  if (!msg->drawRewardList) return;
  if (msg->type == kFeedbackDraw) {
    // Stored before the screen is called, so that the animation can already use ShowDrawnAwards.
    State().feedBackDrawAwardMsg = msg;
    ScreenSlot<GreatFeedbackScreen>::Call(&GreatFeedbackScreen::StartDrawAnim);
  } else {
    CommonRewardPanel::Show(msg->drawRewardList);
  }
  ActivityCGMessage::CG_Show_FeedBack_Data();
}

void GreatFeedbackDataCenter::InitDrawPoolList() {
  State().drawPoolList = FeedbackRewards<WinAnniversaryTemplateVO>(kPoolRows, 1);
}

void GreatFeedbackDataCenter::ShowDrawnAwards() {
  if (!State().feedBackDrawAwardMsg) return;
  const auto& drawn = *State().feedBackDrawAwardMsg->drawRewardList;
  const auto& cells = State().feedbackGridBeanList;
  // The two lists may differ in length, and only the part they share is written. The cells are
  // shared objects, so their holders see the rewards at once.
  for (size_t i = 0; i < std::min(drawn.size(), cells.size()); ++i) cells[i]->rewardData = drawn[i];
}

}  // namespace game
