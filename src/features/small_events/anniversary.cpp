/*
 * Runs the entrance panels of two anniversaries and the seven days of gifts that belong to the
 * second. The entrances check that an event is running before they lead to it, and tell the player
 * with a toast if it isn't. The week asks for its details when it opens, turns the answer into one
 * entry for each day, and sends a claim when a finished day is clicked. All of them read the
 * shared list of activities, where an entry can be absent or past its end, so it is looked up
 * again at each use. The table at the end names the events for the city.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/go_to.h"
#include "data/items/item_tips.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/recruit/recruit_egg.h"
#include "data/role/role_data_center.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AnniversaryInletlPanel.h"
#include "panels/AnniversaryTwoIntelPanel.h"
#include "panels/AnniversaryTwoSignPanel.h"
#include "panels/UIRecruitEggPanel.h"
#include "panels/UIWishingWellPanel.h"
#include "shell/event_date.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::small_events {
namespace {

using Listed = ListedActivities;
constexpr std::string_view kLetters = "City/AnniversaryAwardPanel", kSkyWar = "City/AirshipMainPanel";

// Being in the list isn't enough, since an entry can stay there after its end time until it is
// removed. A missing entry counts as not running.
bool IsRunning(ActivityType type) {
  const auto activity = Listed::GetActivityByTYpe(type);
  return activity && !Deadline::At(activity->activityListData->endTime).Passed();
}

// An event of the anniversary with the time that is left of it.
class FestivityCtrl : public Component {
 public:
  // Both numbers are fields of the component, so the same class serves the letters and the wishing
  // well.
  Field<int> activity{"activity", 0};
  Field<int> function{"function", 0};

  bool IsOpen() const {
    return IsRunning(ActivityType{int32_t{activity}}) && RoleDataCenter::IsFunctionOpened(function);
  }
  void Show() {
    time->SetActive(IsOpen());
    // IsOpen also proves that the activity is in the list, which the next call relies on when it
    // reads the end time.
    if (!IsOpen()) return;
    activities::ShowTimeLeft(*countDown, Listed::GetActivityByTYpe(activity)->activityListData->endTime,
                             {this, &FestivityCtrl::End});
  }

 private:
  // Called when the countdown runs out. The time is hidden at once, and then the ended activities
  // leave the shared list.
  void End() {
    time->SetActive(false);
    Listed::RemoveEnded();
  }

  Field<Node> time{"time"};
  Field<UICountDownTimer> countDown{"countDown"};
};

// The way to what the anniversary brings.
class AnniversaryUIPanel : public PanelOf<panels::AnniversaryInletlPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::OperationActivityShowList, &AnniversaryUIPanel::Redraw);
    activities::CloseWithEvent(*this, ActivityType::ANNIVERSARYENTRY);
  }

  void OnClickLetter() {
    // IsOpen fails for two reasons, and the toast tells them apart: the first text is for an event
    // that runs while its function is still closed, the second for an event that doesn't run.
    if (!letters->IsOpen()) return Toast(IsRunning(ActivityType::LETTER) ? "letterOne18" : "letterOne19");
    // The panel stays open if the way to the letters couldn't be taken.
    if (GoTo(kLetters)) ClosePanel();
  }
  void OnClickWishingWell() {
    // The event is checked first with a toast of its own. A closed function is left to the next
    // call, which does its own telling.
    if (!IsRunning(ActivityType::WishingWell)) return Toast("treviTips23");
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(int32_t{well->function}))
      GoTo(panels::UIWishingWellPanel);
  }

 private:
  void Redraw() {
    letters->Show();
    well->Show();
  }

  Field<FestivityCtrl> letters{"letters"};
  Field<FestivityCtrl> well{"well"};
};

// The same for the second anniversary.
class UIAnniversary2ndEntrancePanel : public PanelOf<panels::AnniversaryTwoIntelPanel> {
 public:
  void OnOpen() override {
    constexpr int32_t kTraditional = 9922108, kSimplified = 9922107, kOtherLanguages = 9922109;
    // The pictures go in as traditional, simplified, then the other languages. This isn't the
    // order of their numbers, so take care when they are replaced.
    MUtils::LocalzationTextureCtrl(*title, kTraditional, kSimplified, kOtherLanguages);
    Watch(EmDataType::OperationActivityShowItemDetail, &UIAnniversary2ndEntrancePanel::OnInitData);
    AskWith(&UIAnniversary2ndEntrancePanel::Ask);
    activities::CloseWithEvent(*this, ActivityType::Anniversary2ndEntrance);
  }

  void OnClickSkyWar() {
    // The event may run with another kind of entrance. It counts here only if its entrance is that
    // of the anniversary.
    const bool flies = IsRunning(ActivityType::PlaneWarActivity) &&
                       PlaneWarDataCenter::GetActivityShowEnter() == EnterType::ANNIVERSARY;
    if (IsOn(flies)) GoTo(kSkyWar);
  }
  void OnClickWishingPool() {
    if (IsOn(IsRunning(ActivityType::WishingWell))) GoTo(panels::UIWishingWellPanel);
  }
  void OnClickAnniversaryEgg() {
    // As with the sky war, a running event isn't enough: its status has to be that of the
    // anniversary too.
    const bool hatches = IsRunning(ActivityType::RecruitEggActivity) &&
                         RecruitEggDataCenter::GetActivityStatus() == RecruitEggActivityStatus::ANNIVERSARY;
    if (IsOn(hatches)) Open(panels::UIRecruitEggPanel, true);
  }

 private:
  // Tells the player if it isn't.
  static bool IsOn(bool event_runs) {
    // The anniversary itself has to run as well, so its end shuts all three ways, even if the
    // event behind one of them goes on.
    const bool on = event_runs && IsRunning(ActivityType::Anniversary2ndEntrance);
    if (!on) Toast("anniversary2ndTips8");
    return on;
  }
  void Ask() {
    if (const auto activity = Listed::GetActivityByTYpe(ActivityType::Anniversary2ndEntrance))
      activities::RequestDetail(*activity, true);
  }
  void OnInitData() {
    const auto activity = Listed::GetActivityByTYpe(ActivityType::Anniversary2ndEntrance);
    // The answer may come when the activity has already left the list, and there are no dates to
    // show then.
    if (!activity) return;
    activityTime->SetText(TextOf("anniversary2ndTips7", EventDate(activity->activityListData->startTime),
                                 EventDate(activity->activityListData->endTime)));
  }

  Field<UITextureCtrl> title{"picture"};
  Field<UILabel> activityTime{"activityTime"};
};

// A day of the week of gifts, and its cell.
struct AnniversaryDay : Record {
  int32_t number = 0;  // from 1
  ActivityRewardState state = {};
  // Stays null if the activity names no reward for the day.
  Shared<RewardData> reward;
};

// A day with its gift.
class AnniversaryTwoSignRewardItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto day = Data<AnniversaryDay>();
    dayLabel->SetText(TextOf("SignIn_XthDay", day->number));
    award->SetRewardData(day->reward);
    // Drops the handler of an earlier state. Without this, a cell that was ready and is now taken
    // would still pass its click on as a claim.
    award->ClearClickFunc();
    if (day->state == ActivityRewardState::Finish) {
      // The gift has its own click, so it is passed on to the cell, and from there to OnClickItem
      // of the panel.
      award->SetOnClickFunc({this, &UISuperGridItemCtrl::OnClick});
      award->PlayImportantEffect();
    }
    // The three marks follow one state, so no two of them show together. Each is set both ways,
    // which clears the mark of the state before.
    lock->SetActive(day->state == ActivityRewardState::unFinish);
    ready->SetActive(day->state == ActivityRewardState::Finish);
    taken->SetActive(day->state == ActivityRewardState::Gained);
  }

 private:
  Field<UILabel> dayLabel{"dayLabel"};
  Field<AwardCtrl> award{"award"};
  Field<Node> lock{"lock"};
  Field<Node> ready{"ready"};
  Field<Node> taken{"taken"};
};

// Seven days, each with a gift.
class UIAnniversaryTwoSignPanel : public PanelOf<panels::AnniversaryTwoSignPanel> {
 public:
  void OnOpen() override {
    // Has to come first, because the end time is read further down without a check that the
    // activity is there.
    if (activities::LeaveIfOver(*this, kWeek)) return;
    const auto activity = Listed::GetActivityByTYpe(kWeek);
    constexpr int32_t kTraditional = 9922111, kSimplified = 9922110, kOtherLanguages = 9922112;
    MUtils::LocalzationTextureCtrl(*title, kTraditional, kSimplified, kOtherLanguages);
    days->SetItemCallbackAction({this, &UIAnniversaryTwoSignPanel::OnClickItem});
    activities::CloseAtEnd(*countDown, activity->activityListData->endTime);
    Watch(EmDataType::OperationActivityShowItemDetail, &UIAnniversaryTwoSignPanel::OnInitData);
    AskWith(&UIAnniversaryTwoSignPanel::Ask);
  }

 private:
  static constexpr ActivityType kWeek = ActivityType::Anniversary2ndSevenDay;

  void Ask() {
    if (const auto activity = Listed::GetActivityByTYpe(kWeek)) activities::RequestDetail(*activity, true);
  }
  void OnInitData() {
    const auto activity = Listed::GetActivityByTYpe(kWeek);
    if (!activity) return;
    std::vector<Shared<AnniversaryDay>> list;
    for (const auto& item : activity->Items()) {
      const auto& day = list.emplace_back(MakeShared<AnniversaryDay>());
      // The entry is already in the list, so the size is its number: 1 for the first item, 7 for
      // the seventh. OnClickItem sends the same number with the claim, so the order of the items
      // matters.
      day->number = static_cast<int32_t>(list.size());
      day->state = ActivityRewardState{item->rewardState};
      // A day shows one gift, the first of its rewards. The check is needed because front on an
      // empty list is undefined.
      if (!item->itemRewardList->empty()) day->reward = item->itemRewardList->front();
    }
    days->SetInfoList(list, sample);
  }
  void OnClickItem(UISuperGridItemCtrl& cell) {
    const auto day = cell.Data<AnniversaryDay>();
    // A day that is still locked or already taken shows what its gift is, and nothing is sent.
    if (day->state != ActivityRewardState::Finish) return MUtils::ShowItemPoptips(day->reward, &cell.node());
    // The event can end between the last answer and the click, so the time is checked again before
    // the claim goes out.
    if (!IsRunning(kWeek)) return Toast("anniversary2ndTips8");
    ActivityCGMessage::CG_Get_ActivityReward(Listed::GetActivityIdByType(kWeek), day->number, 0, true);
  }

  Field<UITextureCtrl> title{"picture"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<UISuperGrid> days{"days"};
  Field<AnniversaryTwoSignRewardItemCtrl> sample{"day"};
};

const ComponentClass<FestivityCtrl> kFestivity;
const ComponentClass<AnniversaryTwoSignRewardItemCtrl> kAnniversaryDay;
const PanelClass<AnniversaryUIPanel, &AnniversaryUIPanel::OnClickLetter,
                 &AnniversaryUIPanel::OnClickWishingWell>
    kAnniversaryPanel(panels::AnniversaryInletlPanel);
const PanelClass<UIAnniversary2ndEntrancePanel, &UIAnniversary2ndEntrancePanel::OnClickSkyWar,
                 &UIAnniversary2ndEntrancePanel::OnClickWishingPool,
                 &UIAnniversary2ndEntrancePanel::OnClickAnniversaryEgg>
    kFairPanel(panels::AnniversaryTwoIntelPanel);
const PanelClass<UIAnniversaryTwoSignPanel> kWeekPanel(panels::AnniversaryTwoSignPanel);
const PanelSample kAnniversarySample(panels::AnniversaryInletlPanel, {.player = "reveller"});
const PanelSample kFairSample(panels::AnniversaryTwoIntelPanel, {.player = "reveller"});
const PanelSample kWeekSample(panels::AnniversaryTwoSignPanel, {.player = "reveller"});

// The names in served are parted by commas. The two strings of the second entry join into one, so
// the comma at the end of the first has to stay, or two names would run together. The wishing well
// is served by both entrances.
constexpr city::TimedEvent kAnniversaryEvents[] = {
    {.activity = ActivityType::ANNIVERSARYENTRY, .served = "LETTER,WishingWell"},
    {.activity = ActivityType::Anniversary2ndEntrance,
     .served = "WishingWell,CrossPlane_DailyChallenges,CrossPlane_ChallengesReward,CrossPlane_Equipment,"
               "CrossPlane_Talent"},
    {.activity = ActivityType::Anniversary2ndSevenDay, .served = "Anniversary2ndSevenActivity"}};
const city::TimedEvents kAnniversaryListed(kAnniversaryEvents);

}  // namespace
}  // namespace game::small_events
