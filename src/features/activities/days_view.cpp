/*
 * Shows an activity that has one goal per day: a row of day marks, today's goal, and a reward for
 * the whole run. DaysOf works out which days were missed, and both the marks and the total
 * reward's state depend on that. Tapping a mark opens a panel for that day, which is handed the
 * goal, the activity's list data and the missed flag. Rewards of single days are requested through
 * CollectDay from the view and the panel alike, while the total goes out in a request of its own.
 */
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/progress_texts.h"
#include "data/go_to.h"
#include "data/lists.h"
#include "enums/activities.h"
#include "features/activities/goals.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationDayDetail.h"
#include "shell/texts.h"
#include "widgets/items/award_grid.h"

namespace game::activities {
namespace {

// The day's number is the id of its entry, and it is sent as the id of the reward.
void CollectDay(int32_t activityId, int32_t day) {
  constexpr int32_t kNoCount = 0;  // a day's reward can't be taken several times at once
  ActivityCGMessage::CG_Get_ActivityReward(activityId, day, kNoCount, true);
}

struct Day {
  Shared<ActivityItemBean> goal;
  bool missed = false;  // it is over, and its goal was not reached
};

std::vector<Day> DaysOf(const OperationActiviyData& activity) {
  // Until the detail is there, today counts as 0, so that days numbered from 1 aren't taken for
  // missed.
  const int32_t today = activity.activityItemDetail ? activity.activityItemDetail->curDay : 0;
  std::vector<Day> days;
  for (const auto& goal : activity.Items()) {
    // With curDay 3, unfinished days 1 and 2 are missed, while day 3 can still be done. A day in
    // state Finish isn't missed however old it is, as its reward is waiting.
    const bool is_open = ActivityRewardState{goal->rewardState} == ActivityRewardState::unFinish;
    days.push_back({goal, is_open && goal->activityItemId < today});
  }
  return days;
}

// A day of the activity: its chest is open once its reward is taken.
class DayMark : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto day = Data<Day>()->goal;
    number->SetText(TextOf("Activity_Day", day->activityItemId));
    const auto state = ActivityRewardState{day->rewardState};
    // Each part is set for either case, not just switched on, so that a mark filled again with
    // another day keeps nothing of the former one.
    chest->SetSprite(state == ActivityRewardState::Gained ? "items/chest_open" : "items/chest_silver");
    ready->SetActive(state == ActivityRewardState::Finish);
    missed->SetActive(Data<Day>()->missed);
    // The selection is applied here too, from what the grid has noted, so that refilling a mark
    // doesn't lose it.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool today) override { selected->SetActive(today); }

 private:
  Field<UILabel> number{"number"};
  Field<UISprite> chest{"chest"};
  Field<Node> ready{"ready"};
  Field<Node> missed{"missed"};
  Field<Node> selected{"selected"};
};
const ComponentClass<DayMark> kDayMark;

// A goal for each day, and a reward for all of them.
class DaysView : public ActivityView {
 private:
  void Fill() override {
    const auto& detail = activity()->activityItemDetail;
    daysList->SetItemCallbackAction({this, &DaysView::OnDayConditionClick});
    // Kept for the whole method: the grid shows these days, and the total's state below asks
    // whether any was missed.
    const std::vector<Day> days = DaysOf(*activity());
    daysList->SetInfoList(days, dayMark);
    std::vector<RewardLine> lines;
    if (detail) {
      CountDownTo(detail->endTime, AtEnd::Remove);
      const auto is_today = [&](const RewardLine& goal) { return goal.id == detail->curDay; };
      // Of all goals, the one whose id is curDay goes into the reward list; the others are reached
      // through their marks. If no entry has that id, the list holds the total alone and no mark
      // is selected.
      std::ranges::copy_if(GoalsOf(*activity()), std::back_inserter(lines), is_today);
      const int32_t today = IndexWhere(
          activity()->Items(), [&](const auto& day) { return day->activityItemId == detail->curDay; });
      if (today >= 0) daysList->SelectItem(today);
      // Added last, under the id kTotalReward, by which onCollect tells it from a day; no day may
      // therefore have the id 100. While the total is unfinished, a single missed day turns it
      // from Shown to Missed, since not all goals can be reached any more.
      lines.push_back({.id = kTotalReward,
                       .title = TextOf("Operation_activity_daily_prompt", activity()->Items().size()),
                       .rewards = detail->globalRewardList,
                       .state = StateOf(detail->globalRewardState, std::ranges::any_of(days, &Day::missed)
                                                                       ? RewardState::Missed
                                                                       : RewardState::Shown)});
    }
    rewards->onCollect = [this](const RewardLine& line) {
      // The total is asked for by the activity's type, a day by the activity's id.
      if (line.id == kTotalReward) return ActivityCGMessage::CG_Activity_GetReward(type(), line.id, true);
      CollectDay(activityId(), line.id);
    };
    rewards->onGo = [this](const RewardLine& today) {
      // The line is traced back to its entry by id, because the entry holds the place to go to.
      // Nothing happens if there is no such entry.
      const auto is_it = [&](const auto& day) { return day->activityItemId == today.id; };
      if (const auto day = FirstWhere(activity()->Items(), is_it)) GoTo(day->jumpTo);
    };
    rewards->Show(lines);
  }
  void OnDayConditionClick(UISuperGridItemCtrl& cell) {
    const auto day = cell.Data<Day>();
    // The flag goes along because the panel gets a single goal and not curDay, and so couldn't
    // work it out.
    Open(panels::OperationDayDetail, day->goal, activity()->activityListData, day->missed);
  }

  Field<UISuperGrid> daysList{"daysGrid"};
  Field<DayMark> dayMark{"dayMark"};
  Field<RewardList> rewards{"rewards"};
};
const ComponentClass<DaysView> kDaysView;
const CentrePage kDaysPage("ActivityDays", {ActivtyTemplateType::Daily});

// What one day asks for and gives.
class UIOperationDayDetail : public PanelOf<panels::OperationDayDetail> {
 public:
  void OnOpen(Shared<ActivityItemBean> day, Shared<ActivityList> activity, bool missed) override {
    day_ = day;
    entry_ = activity;
    noticeLabel->SetText(ProgressTexts::GetProgressText(*day_));
    rewardGrid->ShowAwards(day_->itemRewardList);
    const auto state = ActivityRewardState{day_->rewardState};
    // The button works in state Finish alone, so OnRewardBtnClick needs no check of its own. Its
    // text tests the reward's state before the flag: Gained and Finish win, and just the remaining
    // cases are told apart by missed.
    rewardBtn->SetIsEnabled(state == ActivityRewardState::Finish);
    rewardBtn->label->SetText(TextOf(state == ActivityRewardState::Gained   ? "Operation_acitivity_over"
                                     : state == ActivityRewardState::Finish ? "Operation_acitivity_reward"
                                     : missed                               ? "Reward_Missed"
                                                                            : "Reward_NotYet"));
  }
  void OnRewardBtnClick() {
    CollectDay(entry_->activityId, day_->activityItemId);
    // Closes at once, without waiting for the answer; what the panel shows would be out of date
    // after it.
    ClosePanel();
  }

 private:
  Field<UILabel> noticeLabel{"noticeLabel"};
  Field<AwardGridCtrl> rewardGrid{"rewardGrid"};
  Field<UIButton3> rewardBtn{"rewardBtn"};
  Shared<ActivityItemBean> day_;
  Shared<ActivityList> entry_;
};
const PanelClass<UIOperationDayDetail, &UIOperationDayDetail::OnRewardBtnClick> kDayPanel(
    panels::OperationDayDetail);
const PanelSample kDaySample(panels::OperationDayDetail,
                             {.before =
                                  [] { ActivityDetails::RequestActivityDetail(ActivityType::DAILY_CHARGE); },
                              .args =
                                  [] {
                                    const auto days =
                                        ListedActivities::GetActivityByTYpe(ActivityType::DAILY_CHARGE);
                                    return Args{FirstOf(days->Items()), days->activityListData};
                                  }});

}  // namespace
}  // namespace game::activities
