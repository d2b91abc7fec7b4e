/*
 * Shows an activity's goals with their rewards, and extra lines for certain kinds: overall
 * progress, the current round, or the time until an arena is settled. Fill takes the lines from
 * GoalsOf and ties their buttons to Collect and Go, which work from a line's id.
 */
#include "data/go_to.h"
#include "data/lists.h"
#include "enums/activities.h"
#include "features/activities/goals.h"
#include "features/activities/public/activity_view.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game::activities {
namespace {

using enum ActivityType;

constexpr ActivityType kWithTotal[] = {RECRUIT_GOAL, SUBSTITUTION};
constexpr ActivityType kInRounds[] = {DiamondStandardActivity, RotaryStandardActivity,
                                      RockyCoinStandardActivity, PantheonStandardActivity};

// Goals to reach, each with its reward.
class GoalsView : public ActivityView {
 private:
  void Fill() override {
    rewards->onCollect = {this, &GoalsView::Collect};
    rewards->onGo = {this, &GoalsView::Go};
    rewards->Show(GoalsOf(*activity()));

    const auto& detail = activity()->activityItemDetail;
    // The extra parts are reset before the early return, since the centre keeps one view per
    // layout and the activity shown before may have left its texts here.
    arenaSettleTimer->node().SetActive(detail && activity()->Type() == ARENA_RANK);
    totalProgressLbl->SetText("");
    pollLabel->SetText("");
    if (!detail) return;
    CountDownTo(detail->endTime, AtEnd::Remove);
    // The overall progress is read from the first entry and stands for all of them.
    if (Contains(kWithTotal, activity()->Type()) && !activity()->Items().empty())
      totalProgressLbl->SetText(TextOf("ActivityAllProgress", activity()->Items().front()->param));
    // A single round needs no label; with three, the second reads as 2 of 3.
    if (Contains(kInRounds, activity()->Type()) && detail->lunXunCount > 1)
      pollLabel->SetText(TextOf("activitydabiao", detail->lunXunNum, detail->lunXunCount));
    if (activity()->Type() == ARENA_RANK) {
      const int64_t end = activity()->activityListData->endTime;
      // Set before the countdown starts. Once no time is left, the label says that the season is
      // settled.
      arenaSettleTimer->SetShowTimeFunc([](int64_t left, UILabel& label) {
        label.SetText(left > 0 ? TextOf("Activity_Settled", TimeLeftText(left))
                               : TextOf("Activity_IsSettled"));
      });
      // Counts to the settlement, which comes before the activity's own end.
      ShowTimeLeft(*arenaSettleTimer, SettlementBefore(end, StaticDataCenter::GetConstVO()->settlementTime1));
    }
  }

  void Collect(const RewardLine& goal) {
    // Goals with a progress bar are requested by the activity's type, others by its id with a
    // count of 0.
    const bool by_type = ActivtyTemplateType{activity()->activityListData->modelType} ==
                         ActivtyTemplateType::CommonWithProgressBar;
    by_type ? ActivityCGMessage::CG_Activity_GetReward(type(), goal.id, true)
            : ActivityCGMessage::CG_Get_ActivityReward(activityId(), goal.id, 0, true);
  }
  void Go(const RewardLine& goal) {
    // The line's entry is found again by id for its destination; without a match nothing happens.
    const auto item =
        FirstWhere(activity()->Items(), [&](const auto& one) { return one->activityItemId == goal.id; });
    if (item) GoTo(item->jumpTo);
  }

  Field<RewardList> rewards{"rewards"};
  Field<UICountDownTimer> arenaSettleTimer{"arenaSettleTimer"};
  Field<UILabel> totalProgressLbl{"totalProgressLbl"};
  Field<UILabel> pollLabel{"pollLabel"};
};
const ComponentClass<GoalsView> kGoalsView;
const CentrePage kGoalsPage("ActivityGoals",
                            {ActivtyTemplateType::Common, ActivtyTemplateType::CommonWithProgressBar});

}  // namespace
}  // namespace game::activities
