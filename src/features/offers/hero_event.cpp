/*
 * Lists the goals of a hero event, one camp to a tab, with rewards to collect and places to go to.
 * The stored activity is looked up again at each use, so the panel holds no goals itself. News of
 * the detail runs Redraw, which sets picture and end time and then calls ShowGoals; a change of
 * tab runs ShowGoals alone. The lines come from GoalsOfCamp, which turns the activity's items into
 * sorted reward lines. A tap on a line comes back to Collect or Go, where the line's id leads to
 * the item.
 */
#include "features/offers/hero_event.h"

#include <algorithm>
#include <array>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_store.h"
#include "data/activities/progress_texts.h"
#include "data/go_to.h"
#include "data/heroes/hero_texts.h"
#include "data/lists.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "engine/scene/field.h"
#include "engine/scene/palette.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/reward_state.h"
#include "features/city/public/timed_event.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/NewHeroRecruitPanel.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "widgets/buttons/tabs.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::offers {
namespace {

// The index is the tab and the value the camp: tab 0 shows camp 3, tab 1 camp 1 and tab 2 camp 2.
constexpr std::array kCamps = {3, 1, 2};                         // of the tabs
// Part 2 is passed over, hence the jump to 3; kReached follows as 4.
enum GoalPart : size_t { kText, kCamp, kTarget = 3, kReached };  // what a goal's `progress` lists

// Whether it rewards the camp's other goals. Such a goal has no place to go to, which some write as "1".
bool IsCollection(const ActivityItemBean& goal) { return goal.jumpTo.empty() || goal.jumpTo == "1"; }

// Goals for the heroes of each camp, and a reward for all of a camp.
class UINewHeroRecruitActivityPanel : public PanelOf<panels::NewHeroRecruitPanel> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::NEW_HERORECRUITACTIVITY)) return;
    Watch(EmDataType::OperationActivityShowItemDetail, &UINewHeroRecruitActivityPanel::Redraw);
    // Set before SelectTab, so that the first selection already finds its handler.
    tabCtrl->OnTabSelected = [this](int) { ShowGoals(); };
    tabCtrl->SelectTab(0);
    AskWith(&UINewHeroRecruitActivityPanel::Ask);
  }

 private:
  void Ask() { ActivityDetails::RequestActivityDetail(ActivityType::NEW_HERORECRUITACTIVITY); }
  static ActivityStore::Activity Event() {
    return ListedActivities::GetActivityByTYpe(ActivityType::NEW_HERORECRUITACTIVITY);
  }

  void Redraw() {
    const auto event = Event();
    // The end time is part of the detail, which can still be missing when the event is already
    // listed.
    if (!event || !event->activityItemDetail) return;
    textureCtrl->SetTexture(ProgressParts(event->activityListData->activityPic, '|').Int(0));
    activities::CloseAtEnd(*countDownTimer, event->activityItemDetail->endTime);
    ShowGoals();
  }
  void ShowGoals() {
    const auto event = Event();
    if (!event) return;
    goals->onCollect = {this, &UINewHeroRecruitActivityPanel::Collect};
    goals->onGo = {this, &UINewHeroRecruitActivityPanel::Go};
    goals->Show(GoalsOfCamp(event->Items(), EntryAt(kCamps, tabCtrl->curSelect())));
    for (size_t tab = 0; tab < kCamps.size(); ++tab) {
      const auto is_ready = [](const RewardLine& goal) { return goal.state == RewardState::Collect; };
      // All camps are worked out each time, not just the open one, so that a dot also tells of a
      // reward behind another tab. `news` needs a node for each camp, in the order of kCamps.
      news.at(tab)->SetActive(std::ranges::any_of(GoalsOfCamp(event->Items(), kCamps[tab]), is_ready));
    }
  }

  void Collect(const RewardLine& goal) {
    // The event can go while the panel is open. Then no request is sent, and the panel closes with
    // a notice.
    if (!Event()) return TellEnd();
    ActivityCGMessage::CG_Activity_GetReward(static_cast<int32_t>(ActivityType::NEW_HERORECRUITACTIVITY),
                                             goal.id, true);
  }
  void Go(const RewardLine& goal) {
    const auto event = Event();
    if (!event) return TellEnd();
    // A reward line doesn't carry jumpTo, so the item is looked up by its id. If it is no longer
    // listed, the tap does nothing.
    const auto item =
        FirstWhere(event->Items(), [&](const auto& one) { return one->activityItemId == goal.id; });
    if (item) GoTo(item->jumpTo);
  }
  void TellEnd() {
    ClosePanel();
    MUtils::ShowNoticeWithoutCancel(TextOf("Herocollection14"));
  }

  Field<std::vector<Ref<Node>>> news{"news"};  // on the tabs
  Field<UITabCtrl> tabCtrl{"camps"};
  Field<RewardList> goals{"goals"};
  Field<UITextureCtrl> textureCtrl{"picture"};
  Field<UICountDownTimer> countDownTimer{"timeLeft"};
};
const PanelClass<UINewHeroRecruitActivityPanel> kEventPanel(panels::NewHeroRecruitPanel);
const PanelSample kEventSample(panels::NewHeroRecruitPanel, {.player = "reveller"});

constexpr city::TimedEvent kNewHeroEvents[] = {{.activity = ActivityType::NEW_HERORECRUITACTIVITY,
                                                .visited = "NewHeroRecruitRedPoint",
                                                .served = "NewHeroRecruitActivity"}};
const city::TimedEvents kNewHeroListed(kNewHeroEvents);

}  // namespace

// Works in two passes. The first makes a line for each goal of the camp and counts the ordinary
// ones; the second gives these counts to the collection goal. One pass wouldn't do, as that goal
// may come before others in `items`, when the total isn't known yet. A camp without goals gives an
// empty list.
std::vector<RewardLine> GoalsOfCamp(const List<Shared<ActivityItemBean>>& items, int32_t camp) {
  std::vector<RewardLine> goals;
  int64_t reached = 0, total = 0;
  for (const auto& item : items) {
    const ProgressParts parts(item->progress);
    // The size is checked first, because the camp is the second part.
    if (parts.size() < 2 || parts.Int(kCamp) != camp) continue;
    // The reference is good only until the next emplace_back, which may move the lines, so it must
    // not be kept beyond this turn.
    RewardLine& goal = goals.emplace_back(RewardLine{.id = item->activityItemId,
                                                     .rewards = item->itemRewardList,
                                                     .state = activities::StateOf(item->rewardState)});
    if (IsCollection(*item)) {
      goal.title = TextOf(parts.Text(kText), MUtils::GetCampName(camp));
      // Leaves `need` untouched, by which the second loop finds this goal, and keeps NotYet, as
      // there is no place to go to.
      continue;
    }
    goal.title = ProgressTexts::GetNewSpecialProgressText(*item);
    goal.need = parts.Long(kTarget);
    goal.have = parts.Long(kReached);
    // An unfinished goal offers the way to where it can be reached.
    if (goal.state == RewardState::NotYet) goal.state = RewardState::Go;
    ++total;
    // Adds 1 or 0. A goal without a fifth part raises the total but never counts as reached.
    reached += parts.size() > kReached && goal.have == goal.need;
  }
  for (RewardLine& goal : goals) {
    if (goal.need != 0) continue;  // only the one for all others has no need of its own
    // With three ordinary goals, two of them reached, the collection goal gets 2 of 3.
    goal.have = reached;
    goal.need = total;
  }
  std::ranges::stable_sort(goals, {}, &RewardLine::id);
  return goals;
}

}  // namespace game::offers
