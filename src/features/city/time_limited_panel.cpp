/*
 * Lists the events and modes that are open for a limited time, and lights the city's button to
 * that list. Rows come from a table, and Find matches a row with a registered event, which may
 * supply its title, icon, clock, text and dots. Where an event has nothing of its own, the table,
 * the script or the listed activity fills in. The cells, the button and the panel share the events
 * in Events(), which TimedEvents objects add. A changed dot just sets a flag, and the panel
 * redraws at its next update if the order of the rows has changed.
 */
#include <algorithm>
#include <array>

#include "core/deadline.h"
#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/dots/dots.h"
#include "data/go_to.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/TimeLimitEntryUpdate.h"
#include "engine/ui/play_sound.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "features/city/button_rules.h"
#include "features/city/public/timed_event.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "framework/ui_context.h"
#include "panels/WorldBossEntencePanel.h"
#include "protocol/activity.h"
#include "shell/percent.h"
#include "shell/script_entries.h"
#include "shell/toast.h"
#include "tables/rows/city.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::city {
namespace {

using Row = timeLimitedTemplateVO;
// The values of a row's activityType, which tell whether its functionId is a function or a type of
// activity.
enum Kind : int32_t { kFunction, kActivity };

constexpr std::string_view kScript = "ILRTimeLimitEntryItemCtrl";
constexpr ActivityType kMineBonus = ActivityType::MINERALDOUBLEAWARD,
                       kHeroTrial = ActivityType::HeroContractActivity;

// NONE for the row of a function.
ActivityType ActivityOf(const Row& row) {
  return row.activityType == kActivity ? ActivityType{row.functionId} : ActivityType::NONE;
}

// Null for the row of a function and for an activity that is not listed at present.
auto ListedOf(const Row& row) {
  return row.activityType == kActivity ? ListedActivities::GetActivityByTYpe(ActivityOf(row)) : nullptr;
}

int64_t LeftOfActivity(ActivityType type) {
  const auto activity = ListedActivities::GetActivityByTYpe(type);
  // An unlisted activity gives 0 and one past its end a negative number; both count as nothing
  // left.
  return activity ? activity->activityListData->endTime - ServerNow() : 0;
}

// Outlives the login: what is known of an event does not depend on the player.
auto& Events() {
  // Built at first use, because TimedEvents objects in other source files may be constructed
  // before the globals of this one. It is never deleted, so the order of destruction does not
  // matter either.
  static auto* events = new std::vector<Ptr<const TimedEvent>>;
  return *events;
}

// An activity and a function may share a number, so each kind of row is compared with its own
// field. The first registered match wins, and without one the result is null.
Ptr<const TimedEvent> Find(const Row& row) {
  const ActivityType activity = ActivityOf(row);
  const auto event = std::ranges::find_if(Events(), [&](const auto& one) {
    return activity != ActivityType::NONE ? one->activity == activity
                                          : one->function == EmFunctionID{row.functionId};
  });
  return event == Events().end() ? nullptr : *event;
}

// The remaining time, and the caption before it. Below 1 there is none to show.
struct Remaining {
  int64_t left = 0;
  std::string_view key = "worldBossTips55";
  int32_t bonus = 0;  // hundredths of a percent
};

// The bonus of the mines runs by its own clock, or without an end.
Remaining OfMineBonus(const OperationActiviyData& activity) {
  // Needs at least one item, which RemainingOf checks. "a|b|3600|5000" gives 3600 left and a bonus
  // of 5000, which is 50 percent. With 0 in the third place, the time runs to the end of the
  // activity under another caption.
  const ProgressParts parts(activity.Items().front()->param, '|');
  constexpr size_t kLeft = 2, kBonus = 3;
  if (parts.size() <= kLeft) return {0, "DoubleGoldEvent_countdown"};
  const int64_t left = parts.Long(kLeft);
  if (left > 0) return {left, "DoubleGoldEvent_countdown", parts.Int(kBonus)};
  return {activity.activityListData->endTime - ServerNow(), "worldBossTips40", parts.Int(kBonus)};
}

// Tries the sources from the most special to the most general: the bonus of the mines, the event's
// own clock, the script, and the end of the listed activity.
Remaining RemainingOf(const Row& row) {
  const auto activity = ListedOf(row);
  if (activity && ActivityOf(row) == kMineBonus && !activity->Items().empty()) return OfMineBonus(*activity);
  const auto event = Find(row);
  if (event && event->left)
    return {event->left(), event->between && event->between() ? "Timed_NextBegins" : Remaining().key};
  const auto told =
      ILRContext::CallStaticFunc<int64_t>(kScript, "GetActivityEndTime", {row.activityType, row.functionId});
  // A 0 from the script counts as no answer. For the row of a function the last resort gives 0 as
  // well, so no countdown is shown.
  return {told != 0 ? told : LeftOfActivity(ActivityOf(row))};
}

std::string Description(const Row& row, int32_t bonus) {
  // The text of the bonus is built around its percentage, so without a bonus it is left empty.
  if (ActivityOf(row) == kMineBonus) return bonus > 0 ? TextOf(row.text, PercentText(bonus)) : "";
  const auto event = Find(row);
  return event && event->about ? event->about(row.text) : TextOf(row.text);
}

// An empty list has no pieces and is therefore not lit.
bool IsAnyLit(std::string_view dots) {
  return std::ranges::any_of(Split(dots, ',', EmptyPieces::Dropped),
                             [](std::string_view dot) { return IsDotKeyLit(std::string(dot)); });
}

// Puts both kinds of dots into one list with commas. OnGoto puts out the visited one alone.
std::string DotsOf(const TimedEvent& event) { return Join(event.visited, ',', event.served); }

// Whether the player may go there; a refusal is shown.
bool CheckWay(const Row& row) {
  const auto event = Find(row);
  // The event's own obstacle comes first, and the script is asked just when there is none.
  const std::string_view obstacle = event && event->obstacle ? event->obstacle() : "";
  if (!obstacle.empty()) {
    Toast(obstacle);
    return false;
  }
  return ILRContext::CallStaticFunc<bool>(kScript, "CheckOnGoto", {row.activityType, row.functionId});
}

// An event with its dots, what is left of it and the way there.
class TimeLimitEntryItemCtrl : public UISuperGridItemCtrl {
 public:
  void OnEnable() override {
    subscriptions_.Listen(EmDataType::OperationActivityShowItemDetail, this,
                          &TimeLimitEntryItemCtrl::ShowTime);
  }
  void OnDisable() override { subscriptions_.End(); }

  void SetInfo() override {
    const Row& row = *Data<Row>();
    const auto event = Find(row);
    funcName->SetText(event && event->title ? event->title() : TextOf(row.title));
    icon->SetImage(event && event->icon ? event->icon() : row.icon);
    guidePoint->SetActive(ActivityOf(row) == ActivityType::ACIEVETASK);  // newcomers are led there
    ShowTime();
    ShowDots(row);
    const auto activity = ListedOf(row);
    // The cell is drawn with what is known now. ShowTime runs again when the event for the details
    // arrives.
    if (activity && !activity->HasEnded())
      ActivityCGMessage::CG_Show_ActivityDetail(activity->activityListData->activityId, false);
  }

  void OnClick() override {
    SoundClick(node(), kTapSound);
    OnGoto();
  }
  void OnGoto() {
    const Row& row = *Data<Row>();
    // Such a target is handed to the script whole, so neither CheckWay nor the clearing of the dot
    // below applies to it.
    if (row.goTo.starts_with("ILR_")) {
      ILRContext::CallStaticFunc(kScript, "OnGoto",
                                 {row.activityType, row.functionId, std::string(row.goTo)});
      return;
    }
    if (!CheckWay(row)) return;
    GoTo(row.goTo);
    const auto event = Find(row);
    if (!event || event->visited.empty()) return;
    // Reached after CheckWay has agreed, so a refused visit leaves the dot lit.
    SetDot(std::string(event->visited), 0);
  }

 private:
  void ShowTime() {
    // The event for the details may come before the cell has been given a row.
    if (!info) return;
    const Row& row = *Data<Row>();
    const Remaining remaining = RemainingOf(row);
    funcdesc->SetText(Description(row, remaining.bonus));
    timeDescription->SetText(TextOf(remaining.key));
    countDownRoot->SetActive(remaining.left > 0);
    if (remaining.left <= 0) return;
    countDown->AskAtEnd(Deadline::In(remaining.left), {this, &TimeLimitEntryItemCtrl::ActivityEnd});
  }

  void ActivityEnd() {
    countDownRoot->SetActive(false);
    const auto event = Find(*Data<Row>());
    if (event && event->ended) event->ended();
    // Comes after the event's own handler, which can thus still find the activity in the list.
    ListedActivities::RemoveEnded();
  }

  void ShowDots(const Row& row) {
    const auto event = Find(row);
    // Called with an empty list too, so that a cell used again for another row drops the dots it
    // followed before. Rows without an event are then left to the script.
    FollowDots(node(), event ? DotsOf(*event) : "");
    if (!event) {
      ILRContext::CallStaticFunc(kScript, "RegisterRedPoint",
                                 {row.activityType, row.functionId, Ref<Node>(&node())});
    }
  }

  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> funcName{"funcName"};
  Field<UILabel> funcdesc{"funcdesc"};
  Field<UILabel> timeDescription{"timeDescription"};
  Field<Node> guidePoint{"guidePoint"};
  Field<Node> countDownRoot{"countDownRoot"};
  Field<UICountDownTimer> countDown{"countDown"};
  Subscriptions subscriptions_;
};

// The city's button to the list, lit by whatever lights an entry.
class LimitedEventsButton : public ScreenPart {
 public:
  void OnEnable() override {
    Watch({EmDataType::OperationActivityShowList, EmDataType::OperationActivityShowItemDetail,
           EmDataType::TimeLimitEntryUpdate, EmDataType::PLAYERINFO},
          &LimitedEventsButton::Redraw);
  }

 private:
  void Redraw() {
    std::string dots;
    for (const auto& row : TimedEntries(false)) {
      if (const auto event = Find(*row)) dots += DotsOf(*event) + ',';
    }
    // The exchange stores the new list and returns the old one, so the dots are followed anew just
    // when the list differs.
    if (std::exchange(dots_, dots) != dots) FollowDots(node(), dots);
  }

  // No real list, so that the first Redraw sees a difference even when there are no dots at all.
  std::string dots_ = "?";
};

// What runs for a limited time and is open now.
class TimeLimitEntryPanel : public PanelOf<panels::WorldBossEntencePanel> {
 public:
  void OnOpen() override {
    // Set before Watch, so that the first Redraw resets the position of the list. Redraw clears
    // it, and later ones keep the player's place.
    opens_ = true;
    Watch({EmDataType::TimeLimitEntryUpdate, EmDataType::OperationActivityShowList},
          &TimeLimitEntryPanel::Redraw);
    for (const std::string& dot : AllDots()) Dots().RegisterEvent(dot, {this, &TimeLimitEntryPanel::OnDot});
  }
  void OnClose() override {
    // Works out the keys again instead of storing them, so the events must still give the keys
    // they gave in OnOpen.
    for (const std::string& dot : AllDots()) Dots().UnRegisterEvent(dot, {this, &TimeLimitEntryPanel::OnDot});
    CrossAllianceDataCenter::RequestMainPanelData();
  }
  void OnUpdate() override {
    // The flag is cleared first, whether or not the order differs. Several dots that change
    // between two updates cost a single sort.
    if (std::exchange(dot_changed_, false) && Entries() != shown_) Redraw();
  }

 private:
  static EventDispatcher& Dots() { return UiContext::Current().redPoints.eventDispatcher; }
  static std::vector<std::string> AllDots() {
    std::vector<std::string> dots;
    for (const auto& event : Events()) {
      // Needs its own variable, since the pieces from Split are views into it; emplace_back then
      // copies them.
      const std::string keys = DotsOf(*event);
      for (const std::string_view dot : Split(keys, ',', EmptyPieces::Dropped)) dots.emplace_back(dot);
    }
    return dots;
  }
  // The panel passes the real state of the trial's dot, while the button passes false, as it needs
  // the dots and not the place of the trial.
  static std::vector<Ptr<const Row>> Entries() { return TimedEntries(IsDotLit(EmRedPointType::HERO_TRIAL)); }

  void OnDot(const Payload&) { dot_changed_ = true; }
  void Redraw() {
    shown_ = Entries();
    grid->SetInfoList(shown_, item, {.bResetPos = std::exchange(opens_, false)});
  }

  Field<UISuperGrid> grid{"grid"};
  Field<TimeLimitEntryItemCtrl> item{"item"};
  std::vector<Ptr<const Row>> shown_;
  bool opens_ = false;
  bool dot_changed_ = false;  // which may put another event first
};

const ComponentClass<TimeLimitEntryItemCtrl, &TimeLimitEntryItemCtrl::OnGoto> kEntryClass;
const ComponentClass<LimitedEventsButton> kButtonClass;
const PanelClass<TimeLimitEntryPanel> kTimedPanel(panels::WorldBossEntencePanel);
const PanelSample kTimedSample(panels::WorldBossEntencePanel, {.player = "reveller"});

}  // namespace

// Keeps pointers to the events and no copies, so the array behind the span must last as long as
// the program.
TimedEvents::TimedEvents(std::span<const TimedEvent> events) {
  for (const TimedEvent& event : events) Events().push_back(&event);
}

// Events that are soon over come before the modes that always come back, and in both whatever waits comes
// first. The trial of a hero leads the list while its dot is lit, and ends it otherwise.
std::vector<Ptr<const Row>> TimedEntries(bool trialIsLit) {
  std::vector<Ptr<const Row>> entries;
  for (const Row& row : timeLimitedTemplateVODataCenter::All()) {
    if (IsTimedEntryOpen(row)) entries.push_back(&row);
  }
  // The order of the enumerators is the order of the list, and rows of equal rank keep that of the
  // table. A mode with a lit dot has rank 3 and so still comes after an event without one, which
  // has rank 2.
  std::ranges::stable_sort(entries, {}, [=](const auto& row) {
    enum { TrialWaits, EventWaits, Event, ModeWaits, Mode, Trial };
    // Comes before the general ranks, because the trial's place depends on the argument and not on
    // the dots of its event.
    if (ActivityOf(*row) == kHeroTrial) return trialIsLit ? TrialWaits : Trial;
    const auto event = Find(*row);
    const bool waits = event && IsAnyLit(DotsOf(*event));
    if (row->activityType == kActivity) return waits ? EventWaits : Event;
    return waits ? ModeWaits : Mode;
  });
  return entries;
}

}  // namespace game::city
