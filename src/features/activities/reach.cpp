/*
 * Shows the targets of a reach activity and lets the player choose and claim their rewards.
 * ReachView draws its list from the shared state of NewReachActivityControl, again whenever that
 * data changes, and each row draws one target. A row opens the choice panel for its target or asks
 * for the reward, the latter only once every choice is made. The panel copies the choosable slots
 * into a PoolPicker and sends what was newly picked, by the same indices with which it filled the
 * picker.
 */
#include <algorithm>

#include "core/deadline.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/new_reach.h"
#include "data/dots/dots.h"
#include "data/go_to.h"
#include "data/items/item_tips.h"
#include "data/lists.h"
#include "data_types/NewReachActivityDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/pool_picker.h"
#include "framework/dots/red_points.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/NewReachSelectAwardPanel.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"

namespace game::activities {
namespace {

using Target = NewReachActivityItemData;
using Slot = NewReachActivityOneRewardData;

// The values are compared with the number from GetRewardState, so their order must stay: 0, 1, 2.
enum TargetState { kUnderWay, kReached, kClaimed };

// A target with its rewards, some of which the player chooses. Once claimed it comes back in the next round,
// which the server calls a poll, and after the last one it is complete.
class UIOperationNewReachItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto target = Data<Target>();
    title->SetText(target->GetTitle());
    const int32_t state = target->GetRewardState();
    rewardBtn->SetActive(state == kReached);
    jumpBtn->SetActive(state == kUnderWay && !target->GetJumpTo().empty());
    // A claimed target on the last of 3 rounds shows as complete. With a single round, or with
    // rounds still to come, it shows as already claimed instead.
    const bool has_ended_rounds = target->IsLastPoll() && target->detail->lunXunCount > 1;
    completeGo->SetActive(state == kClaimed && has_ended_rounds);
    alreadyGetGo->SetActive(state == kClaimed && !has_ended_rounds);
    // Offered only if there is a choice to replace. A slot that is still empty is filled by a
    // click on the slot itself.
    replaceGo->SetActive(state != kClaimed &&
                         std::ranges::any_of(target->GetRewardList(), [](const auto& slot) {
                           return !slot->IsFixedReward() && slot->HaveReward();
                         }));
    // One reward for each slot, in the slots' order, since OnClickRewardItem finds the slot by the
    // index of its cell.
    std::vector<Shared<RewardData>> rewards;
    for (const auto& slot : target->GetRewardList()) rewards.push_back(slot->GetReward());
    slotGrid->SetInfoList(rewards, slotCell);
    slotGrid->SetItemCallbackAction({this, &UIOperationNewReachItem::OnClickRewardItem});
  }
  void OnClickReplace() { Open(panels::NewReachSelectAwardPanel, Data<Target>()); }
  void OnRewardBtnClick() {
    const auto target = Data<Target>();
    // Without all choices made, the claim is not sent and the player gets a hint instead.
    if (!target->IsSelectComplete()) return Toast("dabiaoUniversal1");
    ActivityCGMessage::CG_Get_ActivityReward(target->GetActivityID(), target->GetActivityItemID(), 0, true);
  }
  void OnJumpToBtnClick() { GoTo(Data<Target>()->GetJumpTo()); }

 private:
  // A slot with a choice leads to the panel until the target is claimed. After that it behaves
  // like a fixed one and shows the tips of its reward.
  void OnClickRewardItem(UISuperGridItemCtrl& cell) {
    const auto target = Data<Target>();
    const Slot& slot = *target->GetRewardList()[static_cast<size_t>(cell.nDataIndex)];
    if (!slot.IsFixedReward() && target->GetRewardState() != kClaimed) return OnClickReplace();
    if (slot.HaveReward()) MUtils::ShowItemPoptips(slot.GetReward(), &cell.node());
  }

  Field<UILabel> title{"title"};
  Field<UISuperGrid> slotGrid{"slotGrid"};
  Field<PoolCell> slotCell{"slotCell"};
  Field<Node> rewardBtn{"rewardBtn"};
  Field<Node> jumpBtn{"jumpBtn"};
  Field<Node> completeGo{"completeGo"};
  Field<Node> alreadyGetGo{"alreadyGetGo"};
  Field<Node> replaceGo{"replaceGo"};
};
const ComponentClass<UIOperationNewReachItem, &UIOperationNewReachItem::OnClickReplace,
                     &UIOperationNewReachItem::OnRewardBtnClick, &UIOperationNewReachItem::OnJumpToBtnClick>
    kReachItem;

// The targets, and which of the rounds it is.
class ReachView : public ActivityView {
 public:
  void OnEnable() override { Watch(EmDataType::NewReachActivityDetail, &ReachView::Redraw); }

 private:
  void Fill() override { Redraw(); }
  // The red dot goes only if the activity is over. Leaving one that still runs keeps its dot. The
  // activity can be null here.
  void Leave() override {
    if (activity() && activity()->activityListData->endTime <= ServerNow())
      SetDot(DotKey(EmRedPointType::NewReachActivity, type()), 0);
  }
  void Redraw() {
    // The watched data may change while no activity is shown.
    if (!activity()) return;
    const auto detail = NewReachActivityControl::State().CurrentActivityData;
    // The shared state holds one current detail, which may belong to another activity or to an
    // earlier run under the same id. If the list says that this run started at 2000, a detail that
    // started at 1000 is not taken.
    const bool known =
        detail && detail->ActivityID == activityId() &&
        detail->StartTime >= activity()->activityListData->startTime;  // not the last edition's
    // Without a fitting detail the list is emptied, so that no targets of the activity shown
    // before remain.
    conditionGrid->SetInfoList(known ? detail->ItemList : std::vector<Shared<Target>>(), conditionPerfab);
    pollLabel->SetText(known && detail->ActivityPollMaxNum > 1
                           ? TextOf("activitydabiao", detail->ActivityPollNum, detail->ActivityPollMaxNum)
                           : "");
    // Until the detail is known, the end comes from the entry in the list, so there is a clock
    // from the start.
    CountDownTo(known ? detail->EndTime : activity()->activityListData->endTime, AtEnd::Remove);
  }

  Field<UISuperGrid> conditionGrid{"conditionGrid"};
  Field<UIOperationNewReachItem> conditionPerfab{"conditionPerfab"};
  Field<UILabel> pollLabel{"pollLabel"};
};
const ComponentClass<ReachView> kReachView;
const CentrePage kReachPage("ActivityReach", {ActivtyTemplateType::NewReachActivity});

// Where the player chooses the rewards of a target.
class UINewReachSelectAwardPanel : public PanelOf<panels::NewReachSelectAwardPanel> {
 public:
  void OnOpen(Shared<Target> target) override {
    target_ = target;
    std::vector<PoolSlot> slots;
    // Only slots with a choice go in, in this order. Send walks through the same list and relies
    // on equal indices.
    for (const auto& slot : target_->GetOptionalRewardList())
      slots.push_back({.reward = slot->GetReward(), .choices = slot->GetRewardList()});
    picker->onPick = {this, &UINewReachSelectAwardPanel::ShowButton};
    picker->Show(slots);
    // onPick reports only picks, so the button's first state has to be set here.
    ShowButton();
    Watch(EmDataType::OperationActivityShowList, &UINewReachSelectAwardPanel::CheckOpen);
  }
  // What has just become complete counts as wanted.
  void CloseClick() override {
    // Choices are sent on closing only if the player picked something and no slot is empty;
    // otherwise the picks are dropped. Nothing waits for the answer, as the panel closes at once.
    if (picker->HasPicks() && IsComplete(picker->Slots())) Send({});
    ClosePanel();
  }
  // Here the panel stays until the request has ended, unlike in CloseClick.
  void OnClickComplete() { Send(CloseWhenDone(*this)); }

 private:
  void Send(RequestEnded ended) const {
    List<Shared<OptionalItemSelectNData>> picks;
    const auto places = target_->GetOptionalRewardList();
    for (size_t i = 0; i < places.size(); ++i) {
      const PoolSlot& slot = picker->Slots()[i];
      // Slots that the player has not touched are left out, even if they hold an earlier choice.
      if (slot.picked < 0) continue;
      OptionalItemSelectNData& pick = *picks.emplace_back(MakeShared<OptionalItemSelectNData>());
      // The position comes from the slot itself and not from i, which counts only the choosable
      // ones.
      pick.activityItemPos = places[i]->GetIndex();
      pick.libId = places[i]->GetPoolID();
      // The request counts places from 1, the picker from 0: the first choice has `picked` 0 and
      // is sent as 1.
      pick.libPosId = slot.picked + 1;
    }
    ActivityCGMessage::CG_Select_ActivityItem_Reward(target_->GetActivityID(), target_->GetActivityItemID(),
                                                     picks, true, std::move(ended));
  }
  void ShowButton() { completeBtn->SetIsEnabled(IsComplete(picker->Slots())); }
  // Runs when the list of activities changes. Once the target's activity is no longer in it, the
  // panel closes without sending the picks.
  void CheckOpen() {
    const auto runs = [this](const auto& one) {
      return one->activityListData->activityId == target_->GetActivityID();
    };
    if (!FirstWhere(ListedActivities::GetAllOperationActiveityList(), runs)) ClosePanel();
  }

  Field<PoolPicker> picker{"picker"};
  Field<UIButton3> completeBtn{"completeBtn"};
  Shared<Target> target_;
};
const PanelClass<UINewReachSelectAwardPanel, &UINewReachSelectAwardPanel::OnClickComplete> kReachChoice(
    panels::NewReachSelectAwardPanel);
// The detail is requested first, because the argument is the first target of the current one.
const PanelSample kReachSample(
    panels::NewReachSelectAwardPanel,
    {.before = [] { ActivityDetails::RequestActivityDetail(ActivityType::NewRecruitReach); },
     .args = [] { return Args{FirstOf(NewReachActivityControl::State().CurrentActivityData->ItemList)}; }});

}  // namespace
}  // namespace game::activities
