/*
 * Shows a battle pass and, beside its grid of tiers, the next great tier out of sight. Three data
 * watches feed it: the list of activities, the detail with the tiers, and the player's own data.
 * The last one asks for a new detail after a gain or a purchase, and ShowPass takes that in.
 * OnUpdate follows the scrolling and relies on tiers_ as ShowPass left it.
 */
#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/items/rewards.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/battle_passes/pass_view.h"
#include "features/battle_passes/passes.h"
#include "features/privileges/public/privilege_ctrl.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"

namespace game::battle_passes {
namespace {

// A battle pass among the privileges, with the next great tier behind those that are in sight.
class PassFrame : public privileges::PrivilegeCtrlBase {
 public:
  void OnEnable() override {
    // Forgetting the record makes ShowPass draw it again. Points and ownership are read before the
    // watches start, so that ShowOwned only reacts to later changes.
    season_ = nullptr;
    points_ = pass().Points();
    owned_ = pass().IsOwned();
    Watch(EmDataType::OperationActivityShowList, &PassFrame::ShowEdition);
    Watch(EmDataType::OperationActivityShowItemDetail, &PassFrame::ShowPass);
    Watch(EmDataType::PLAYERINFO, &PassFrame::ShowOwned);
  }
  // Runs all the time but acts only when the first tier beyond the visible ones changes. With -1,
  // for no such tier, the great tier shown last stays.
  void OnUpdate() override {
    const int next = season_ && !tierGrid->itemObjList().empty() ? tierGrid->FirstBeyond() : -1;
    if (std::exchange(next_, next) != next && next >= 0) ShowGreatTier(static_cast<size_t>(next));
  }

 private:
  const Pass& pass() const { return PassOf(type); }

  // The next season is another record, whose tiers the view asks for.
  void ShowEdition() {
    const auto activity = ListedActivities::GetActivityByTYpe(type);
    view->node().SetActive(!!activity);
    if (activity) view->Show(activity);
  }
  void ShowPass() {
    const auto activity = ListedActivities::GetActivityByTYpe(type);
    // The record that is already shown is skipped.
    if (!activity || !activity->activityItemDetail || activity->activityItemDetail == season_) return;
    // Has to be worked out before season_ is replaced. A newer record of the same season has the
    // same start time, and the grid then keeps the player's scroll position.
    const bool is_first = !season_ || season_->startTime != activity->activityItemDetail->startTime;
    season_ = activity->activityItemDetail;
    view->Show(activity);
    tiers_.clear();
    std::vector<int32_t> states;
    for (const auto& item : activity->Items()) {
      const auto tier = pass().tier(item->activityItemId);
      // Skipped in both lists, so that tiers_ and states keep the same indices.
      if (!tier) continue;
      tiers_.push_back(*tier);
      states.push_back(item->rewardState);
    }
    // Makes OnUpdate show the great tier anew even if the grid hasn't moved, since the tiers may
    // be others now.
    next_ = -1;
    if (is_first && !tiers_.empty())
      tierGrid->SelectItem(static_cast<int>(PlaceToShow(states)), {.bcenter = true, .beSelect = false});
  }
  // Whoever has gained points or bought the pass may have more to collect.
  void ShowOwned() {
    const bool owned = pass().IsOwned();
    locked->SetActive(!owned);
    unlocked->SetActive(owned);
    const int32_t points = pass().Points();
    // Both exchanges stand on lines of their own, because within the condition below a purchase
    // would keep the points from being updated.
    const bool has_bought = std::exchange(owned_, owned) != owned;
    const bool has_gained = std::exchange(points_, points) != points;
    if (has_bought || has_gained) ActivityDetails::RequestActivityDetail(ActivityType{int32_t{type}});
  }

  // If no great tier follows, the one on show stays.
  void ShowGreatTier(size_t from) {
    const auto tier = GreatTierFrom(from, tiers_);
    if (!tier) return;
    atPoints->SetText(TextOf("BattlePass_AtPoints", tier->points));
    Rewards rewards;
    for (const Amount& reward : tier->rewards) {
      // A tier can have empty reward slots, which are of kind None.
      if (reward.kind != EItemType::None) rewards.push_back(reward);
    }
    greatAwards->ShowAwards(rewards.ToRewardData());
  }

  Field<int> type{"type", 0};  // of the activity
  Field<PassView> view{"passView"};
  Field<UISuperGrid> tierGrid{"tierGrid"};
  Field<Node> locked{"locked"};
  Field<Node> unlocked{"unlocked"};
  Field<UILabel> atPoints{"atPoints"};
  Field<AwardGridCtrl> greatAwards{"greatAwards"};
  Shared<GC_Show_ActivityDetail_Msg> season_;  // that is shown
  std::vector<Tier> tiers_;
  int next_ = -1;  // the one after those in sight
  int32_t points_ = 0;
  bool owned_ = false;
};
const ComponentClass<PassFrame> kFrame;

}  // namespace
}  // namespace game::battle_passes
