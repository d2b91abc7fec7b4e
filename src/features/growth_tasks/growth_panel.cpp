/*
 * Shows the growth event: tabs for the days, the tasks and the pack of the chosen day, and the
 * rewards for the total of finished tasks. UpdateData redraws all of it from the detail in
 * AchieveActivityDataCenter, both when that data changes and after a change of tab. day_ chooses
 * the day, and gift_ keeps the entry of its pack for OnBuyGift. Collecting, going and buying ask
 * CheckOver before they act, which closes the panel once the event has ended.
 */
#include <algorithm>

#include "data/activities/activity_dots.h"
#include "data/activities/activity_list.h"
#include "data/activities/progress_texts.h"
#include "data/go_to.h"
#include "data/growth_tasks/growth_task_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/AchieveActivitiData.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/growth_tasks/growth_tasks.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIAchieveTaskPanel.h"
#include "shell/ask.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/growth_tasks.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/price.h"
#include "widgets/texts/count_down_timer.h"

namespace game::growth_tasks {
namespace {

// A tab with the marks of its day.
class GrowthDayTab : public Component {
 public:
  // On day 3 the tabs 1 to 4 keep their colour and tab 5 turns grey. Tab 4 carries the lock all
  // the same, since MarksOf locks each day after the current one.
  void Show(int32_t day, const Detail& detail) {
    const DayMarks marks = MarksOf(detail, day);
    lock->SetActive(marks.locked);
    finish->SetActive(marks.finished);
    canGet->SetActive(marks.ready);
    // The next day can be looked at before it has come.
    node().GetComponent<UITabCellCtrl>()->SetGray(day > detail.curDay + 1);
  }

 private:
  Field<Node> lock{"lock"};
  Field<Node> finish{"finish"};
  Field<Node> canGet{"canGet"};
};

// Each day brings tasks and a pack, and the finished tasks of all days earn further rewards.
class AchieveActivityPanel : public PanelOf<panels::UIAchieveTaskPanel> {
 public:
  void OnOpen() override {
    if (CheckOver()) return;
    day_ = 1;
    // The callback is taken off while the first tab is selected, so that this cannot run
    // OnDayTabSelected and redraw before the data has been asked for.
    daysTab->OnTabSelected = {};
    daysTab->SelectTab(0);
    daysTab->OnTabSelected = {this, &AchieveActivityPanel::OnDayTabSelected};
    tasks->onCollect = {this, &AchieveActivityPanel::Collect};
    tasks->onGo = {this, &AchieveActivityPanel::GoTo};
    score->onCollect = {this, &AchieveActivityPanel::Collect};
    content->SetActive(false);
    // The watch stands before the request goes out, so the answer finds it in place. Until then
    // the content stays hidden.
    Watch(EmDataType::AchieveActivitiData, &AchieveActivityPanel::UpdateData);
    AskWith(&AchieveActivityPanel::Ask);
  }

  KXTask<> OnBuyGift() {
    const auto pack = Pack();
    // A pack can be looked at a day early but not bought: with day_ 4 and curDay 3 this returns.
    // gift_ is null when the day has no pack or the detail has no entry for it.
    if (CheckOver() || !pack || !gift_ || Data()->curDay < day_) co_return;
    const Cost price(EItemType::Diamond, 0, pack->pay);
    if (!price.Check()) co_return;
    // The id is copied before the wait, because UpdateData may replace gift_ while the question is
    // open. The event may also end in that time, hence the second CheckOver after the answer.
    const int32_t gift = gift_->activityItemId;
    const auto asking = AskForGems(TextOf("Pack_BuyQuestion"), price);
    const bool agreed = co_await asking;
    if (agreed && !CheckOver()) AchieveActivityDataCenter::CollectReward(gift);
  }

 private:
  static const Shared<Detail>& Data() { return AchieveActivityDataCenter::State().data; }
  static Shared<OperationActiviyData> Activity() {
    return ListedActivities::GetActivityByTYpe(ActivityType::ACIEVETASK);
  }
  void Ask() {
    if (const auto activity = Activity()) activities::RequestDetail(*activity, true);
  }
  Ptr<const GrowupPackTemplateVO> Pack() const {
    return GrowupPackTemplateVODataCenter::GetTemplateVO(day_, false);
  }

  // Tells a player who comes too late, and closes.
  bool CheckOver() {
    // An event that is no longer listed counts as over, like one whose end time has passed. After
    // true the panel is closing, and the caller must stop.
    const auto activity = Activity();
    if (activity && !Deadline::At(activity->activityListData->endTime).Passed()) return false;
    Toast("letterpack13");
    ClosePanel();
    return true;
  }

  void OnDayTabSelected(int index) {
    // The index counts from 0 and days from 1. When curDay is 3, index 3 is day 4 and may be
    // opened, while index 4 is refused.
    if (Data() && index > Data()->curDay) {
      Toast("Growth_TooEarly");
      // day_ still holds the last day that was accepted, so the tabs go back to it.
      return daysTab->SelectTab(day_ - 1);
    }
    day_ = index + 1;
    if (!CheckOver()) UpdateData();
  }
  void Collect(const RewardLine& line) {
    if (!CheckOver()) AchieveActivityDataCenter::CollectReward(line.id);
  }
  void GoTo(const RewardLine& line) {
    // TasksOf has matched the entry to its row by this param, so it leads back to the same row.
    // The row is tested below before its travelID is read.
    const int32_t id = IntOrZero(line.entry.As<ActivityItemBean>()->param);
    const auto row = GrowupTaskTemplateVODataCenter::GetTemplateVO(id, true);
    if (CheckOver() || !row || !RoleDataCenter::IsFunctionOpenedAndShowTips(row->travelID)) return;
    game::GoTo(row->travel);
  }

  void UpdateData() {
    const auto& detail = Data();
    content->SetActive(bool(detail));
    if (!detail) return;
    finished->SetText(TextOf("Growth_Finished", detail->finishTaskCount));
    score->Show(detail->finishTaskCount, ScoreRewardsOf(*detail));
    tasks->Show(TasksOf(*detail, day_));
    // Days are given out in the order in which the tab components are found, starting at 1, so the
    // tabs must lie in the order of the days.
    for (int32_t day = 1; GrowthDayTab * tab : daysTab->node().GetComponentsInChildren<GrowthDayTab>()) {
      tab->Show(day++, *detail);
    }
    ShowGift(*detail);
    ShowTime();
    DispatchAchieveTaskRedPoint(AchieveActivityDataCenter::RewardDotState());
  }
  void ShowGift(const Detail& detail) {
    const auto pack = Pack();
    // Without a pack or its entry gift_ becomes null, which hides the gift and makes OnBuyGift
    // return at once.
    gift_ = pack ? EntryOf(detail.activityGiftList, pack->id) : nullptr;
    giftRoot->SetActive(bool(gift_));
    if (!gift_) return;
    const int32_t left = ProgressTexts::GetLimitNum(*gift_);
    gift->SetRewardData(MakeRewardData({pack->rewardType, pack->rewardID, pack->rewardNum}),
                        {.isshowitemname = true});
    giftDiscount->SetText(Join("-", PercentText(pack->discount)));
    giftCondition->SetText(left > 0 ? TextOf("growupTask27", left) : TextOf("growupTask47"));
    buyBtn->node().GetComponent<PriceCtrl>()->Show({EItemType::Diamond, 0, pack->pay});
    // A pack that is used up or whose day is yet to come stays visible with its button disabled.
    // OnBuyGift tests the day once more.
    buyBtn->SetIsEnabled(left > 0 && detail.curDay >= day_);
    giftShines->SetActive(left > 0);
  }
  void ShowTime() {
    const auto activity = Activity();
    if (!activity) return;
    // The callback lets CheckOver close the panel without waiting for a tap.
    activities::ShowTimeLeft(*timer, activity->activityListData->endTime, [this] { CheckOver(); });
  }

  Field<Node> content{"content"};
  Field<UICountDownTimer> timer{"timer"};
  Field<UILabel> finished{"finished"};
  Field<RewardBar> score{"score"};
  Field<UITabCtrl> daysTab{"days"};
  Field<RewardList> tasks{"tasks"};
  Field<Node> giftRoot{"giftRoot"};
  Field<AwardCtrl> gift{"gift"};
  Field<Node> giftShines{"giftShines"};
  Field<UILabel> giftDiscount{"giftDiscount"};
  Field<UILabel> giftCondition{"giftCondition"};
  Field<UIButton3> buyBtn{"buyBtn"};
  Shared<ActivityItemBean> gift_;  // of the day that is shown
  int32_t day_ = 1;
};

const ComponentClass<GrowthDayTab> kDayTab;
// OnBuyGift is handed over here, as OnOpen attaches no handler to buyBtn.
const PanelClass<AchieveActivityPanel, &AchieveActivityPanel::OnBuyGift> kPanel(panels::UIAchieveTaskPanel);
const PanelSample kSample(panels::UIAchieveTaskPanel, {.player = "reveller"});

constexpr city::TimedEvent kGrowthEvents[] = {{.activity = ActivityType::ACIEVETASK, .served = "GROWUPTASK"}};
const city::TimedEvents kGrowthListed(kGrowthEvents);

}  // namespace
}  // namespace game::growth_tasks
