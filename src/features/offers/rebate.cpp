/*
 * Shows the recharge rebate twice: as a panel with a row of boxes, and as a page in the events'
 * list. Both read the steps from the activity's detail, turn each step's reward state into a look,
 * and collect through the same request with the step's own id. The panel asks the server for the
 * detail on opening and redraws whenever that data changes, so a click sends a request and leaves
 * the drawing to the answer. Each drawing ends by storing how many steps the player has now seen,
 * which both views share.
 */
#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/limited_offers.h"
#include "data/activities/rebate_steps.h"
#include "data/go_to.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/RechargeRebateOperationActivityShowItemDetail.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/reward_state.h"
#include "features/offers/public/box_row.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIRechargeRebateOperationPanel.h"
#include "shell/toast.h"
#include "widgets/items/award_grid.h"

namespace game::offers {
namespace {

using Steps = List<Shared<ActivityItemBean>>;

// Without a detail the lookup is made with null, and callers treat the outcome as a list that may
// be empty. The reference points into the activity's data, so the activity must be held for as
// long as the list is used.
const Steps& StepsOf(const OperationActiviyData& rebate) {
  const auto& detail = rebate.activityNoGlobalNormalDetail;
  return ItemsOf(detail ? detail->activityItemBeanList : nullptr);
}
// Part 1 of the progress is the sum that the step asks for; part 0 is what has been paid so far.
int32_t NeedOf(const ActivityItemBean& step) { return ProgressParts(step.progress).Int(1); }
ActivityRewardState StateOfStep(const Shared<ActivityItemBean>& step) {
  return ActivityRewardState{step->rewardState};
}

// The dot of the event comes back once more steps are open than the player has seen.
void KeepStepsSeen(const OperationActiviyData& rebate) {
  // The first unfinished step gives the number of open ones, which relies on the steps being
  // listed in the order in which they open. With five steps and the third unfinished, next is 2;
  // with none unfinished it is -1 and the full count of 5 is stored. The start time in front keeps
  // a later run with another start from matching the old value.
  const Steps& steps = StepsOf(rebate);
  const int32_t next =
      IndexWhere(steps, [](const auto& step) { return StateOfStep(step) == ActivityRewardState::unFinish; });
  kRebateStepsSeen.Set(Join(rebate.activityListData->startTime, '#', next < 0 ? std::ssize(steps) : next));
}

// The second argument is the step's activityItemId, not its place in the list.
void Collect(const OperationActiviyData& rebate, int32_t step) {
  ActivityCGMessage::CG_Get_ActivityReward(rebate.activityListData->activityId, step, 0, true);
}

// The rebate: boxes that open as the player pays.
class UIRechargeRebateOperationPanel : public PanelOf<panels::UIRechargeRebateOperationPanel> {
 public:
  void OnOpen() override {
    // An event that is over ends the opening here, before anything is watched or requested.
    if (activities::LeaveIfOver(*this, ActivityType::RECHARGE_REBATE_ACTIVITY)) return;
    Watch(EmDataType::RechargeRebateOperationActivityShowItemDetail, &UIRechargeRebateOperationPanel::Redraw);
    AskWith(&UIRechargeRebateOperationPanel::Ask);
  }

  void OnClickHideCurMoneyBtn() {
    // The choice lives in a stored setting and not in the panel, so ShowPaid reads it back from
    // there.
    kRebateSumHidden.Set(!kRebateSumHidden.Get());
    ShowPaid();
  }
  void OnClickRechargeBtn() {
    GoTo(HasLimitedOffer() ? "City/LimitActivityPanel" : "City/RechargeCompilationPanel");
  }

 private:
  void Ask() { ActivityDetails::RequestActivityDetail(ActivityType::RECHARGE_REBATE_ACTIVITY); }
  // Looked up anew on each use and null when the event is not listed, so callers test it before
  // they read the steps.
  static ActivityStore::Activity Rebate() {
    return ListedActivities::GetActivityByTYpe(ActivityType::RECHARGE_REBATE_ACTIVITY);
  }
  // Whether the page of limited offers has anything to buy.
  static bool HasLimitedOffer() {
    return RoleDataCenter::IsFunctionOpened(EmFunctionID::LimitActivity) && LimitedOffers::IsAnyOnSale();
  }

  void Redraw() {
    const auto rebate = Rebate();
    // A missing event and an empty list both hide the content. The return below then also protects
    // the reads of rebate and of the selected step, which need at least one step.
    content->SetActive(rebate && !StepsOf(*rebate).empty());
    if (!content->IsActive()) return;
    const Steps& steps = StepsOf(*rebate);
    std::vector<BoxLook> looks;
    for (const auto& step : steps)
      looks.push_back({TextOf("Pay_Price", NeedOf(*step)), activities::StateOf(step->rewardState)});
    // The first step whose reward is not yet collected, whether it is ready or still to be paid
    // for. If all are collected the index is -1, and max turns it into the first box.
    const int32_t open =
        IndexWhere(steps, [](const auto& step) { return StateOfStep(step) < ActivityRewardState::Gained; });
    boxes->onSelect = {this, &UIRechargeRebateOperationPanel::OnBox};
    boxes->Show(looks, std::max(open, 0));
    // The text follows the box that the row reports as selected, not the suggested place, so that
    // the two cannot differ.
    ShowStep(*steps[static_cast<size_t>(boxes->Selected())]);
    ShowPaid();
    activityTimeInfo->ShowAs("RechargeRebate_12");
    activities::CloseAtEnd(*activityTimeInfo, rebate->activityListData->endTime);
    // Comes last, when the open steps have been put on the screen.
    KeepStepsSeen(*rebate);
  }

  void OnBox(int32_t place) {
    const auto rebate = Rebate();
    // The click brings just a place, so the step is fetched from the current data, and a place
    // without one is ignored.
    const auto step = rebate ? EntryAt(StepsOf(*rebate), place) : nullptr;
    if (!step) return;
    ShowStep(*step);
    // A click on a box always shows its step, but asks for the reward only when it is ready.
    if (activities::StateOf(step->rewardState) == RewardState::Collect)
      Collect(*rebate, step->activityItemId);
  }
  void ShowStep(const ActivityItemBean& step) {
    const RewardState state = activities::StateOf(step.rewardState);
    // Three texts for three cases: ready, collected, and anything else, which is a step still to
    // be paid for. Each gets the needed sum.
    const std::string_view key = state == RewardState::Collect     ? "RechargeRebate_open"
                                 : state == RewardState::Collected ? "RechargeRebate_Collected"
                                                                   : "RechargeRebate_11";
    obtainConditionLab->SetText(TextOf(key, NeedOf(step)));
    awards->ShowAwards(step.itemRewardList);
  }
  void ShowPaid() {
    // The button names what the next click will do, so it offers to show the sum while the sum is
    // hidden.
    hide->SetText(TextOf(kRebateSumHidden.Get() ? "RechargeRebate_Show" : "RechargeRebate_Hide"));
    curRechargeMoneyLab->SetText(
        kRebateSumHidden.Get() ? TextOf("RechargeRebate_14", kHiddenSum)
                               : TextOf("RechargeRebate_10", ActivityDetails::GetRechargeRebateMoneyCount()));
  }

  Field<Node> content{"content"};
  Field<BoxRow> boxes{"boxes"};
  Field<UILabel> obtainConditionLab{"condition"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UILabel> curRechargeMoneyLab{"paid"}, hide{"hide"};
  Field<UICountDownTimer> activityTimeInfo{"timeLeft"};
};
const PanelClass<UIRechargeRebateOperationPanel, &UIRechargeRebateOperationPanel::OnClickHideCurMoneyBtn,
                 &UIRechargeRebateOperationPanel::OnClickRechargeBtn>
    kRebatePanel(panels::UIRechargeRebateOperationPanel);
const PanelSample kRebateSample(panels::UIRechargeRebateOperationPanel, {.player = "reveller"});

// The same in the events' list.
class RebateView : public activities::ActivityView {
 private:
  void Fill() override {
    const Steps& steps = StepsOf(*activity());
    std::vector<RewardLine> lines;
    for (const auto& step : steps) {
      // If the parts are 30 and 100, the line has 30 of the 100 it needs.
      const ProgressParts parts(step->progress);
      lines.push_back({.id = step->activityItemId,
                       .title = TextOf("RechargeRebate_04", parts.Int(1)),
                       .rewards = step->itemRewardList,
                       .state = activities::StateOf(step->rewardState),
                       .have = parts.Int(0),
                       .need = parts.Int(1)});
    }
    // Sorts the lines by the needed sum and leaves the steps themselves in their order, which
    // KeepStepsSeen depends on. Equal sums stay as they were listed.
    std::ranges::stable_sort(lines, {}, &RewardLine::need);
    // The line's id was filled from activityItemId, so sorting the lines does not change which
    // reward is asked for.
    rewards->onCollect = [this](const RewardLine& step) { Collect(*activity(), step.id); };
    rewards->Show(lines);
    // Collected steps count as reached too: two collected and one ready out of five give "( 3/5
    // )".
    const auto reached = std::ranges::count_if(
        steps, [](const auto& step) { return StateOfStep(step) > ActivityRewardState::unFinish; });
    bigProgress->SetText(TextOf("RechargeRebate_03", Join("( ", reached, "/", steps.size(), " )")));
    // Unlike the panel, which is closed at the end time, the page does nothing when the countdown
    // runs out.
    CountDownTo(activity()->activityListData->endTime, AtEnd::Nothing);
    KeepStepsSeen(*activity());
  }

  Field<RewardList> rewards{"rewards"};
  Field<UILabel> bigProgress{"bigProgress"};
};
const ComponentClass<RebateView> kRebateView;
const activities::CentrePage kRebatePage("ActivityRebate", {ActivtyTemplateType::RechargeRebate});

}  // namespace
}  // namespace game::offers
