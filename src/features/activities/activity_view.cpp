/*
 * Shows an event's page and handles the moment at which an event runs out. Show() tells a new
 * event from a refreshed one, resets the page for a new one alone, and then lets the derived page
 * do its part in Fill(). A page that calls CountDownTo() chooses what End() does when the clock
 * stops. Screens outside these pages use CloseAtEnd() or CloseWithEvent(), which both lead to
 * LeaveEnded(), where the player is told and the screen closed.
 */
#include "features/activities/public/activity_view.h"

#include "core/deadline.h"
#include "core/durations.h"
#include "data/activities/activity_list.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/open_panels.h"
#include "data/role/city_buttons.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/component_class.h"
#include "enums/activities.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_manager.h"
#include "framework/ui_context.h"
#include "shell/toast.h"
#include "widgets/grid/super_grid.h"

namespace game::activities {

namespace {

// 0 is taken for none, so the table can't ask for a black outline.
constexpr uint32_t kNoOutline = 0;

// A type without an entry gets neither gradient nor outline, but a shadow.
struct TitleColours {
  ActivityType type;
  uint32_t bottom, top, outline = kNoOutline;
};
constexpr TitleColours kTitleColours[] = {{ActivityType::LEVEL_GOAL, 0xFFD25A, 0xFFFBD4, 0x641828},
                                          {ActivityType::LOGIN_GOAL, 0xFFD25A, 0xFFFBD4, 0x5C2512},
                                          {ActivityType::SUBSTITUTION, 0xFFD25A, 0xFFFBD4, 0x08525D},
                                          {ActivityType::CHANGE_ACTIVITY, 0xFFD25A, 0xFFFBD4, 0x00371E},
                                          {ActivityType::RECRUIT_GOAL, 0xD27BFF, 0xF6E4FF, 0x4E0E6F},
                                          {ActivityType::HERO_ACTIVITY, 0xD27BFF, 0xF6E4FF, 0x432B58},
                                          {ActivityType::WEEK_GIFT, 0xCF9BFF, 0xF8DFFF, 0x53046D},
                                          {ActivityType::NEW_TASKREACH_ACTIVITY, 0xCF9BFF, 0xF8DFFF},
                                          {ActivityType::MONTH_GIFT, 0xFFB137, 0xFFE1BB, 0x671817},
                                          {ActivityType::CONSUME_GOAL, 0xF6E4FF, 0xD98FFF},
                                          {ActivityType::RotaryStandardActivity, 0xF6E4FF, 0xD98FFF},
                                          {ActivityType::GIFT_ACTIVITY, 0x89E7FF, 0xD5FCFF, 0x432B6F},
                                          {ActivityType::COUSTOMGIFTBAGACTIVITY, 0x89E7FF, 0xD5FCFF},
                                          {ActivityType::RECRUIT_HEROAWARD, 0x8CF0FF, 0xD7FFFF, 0x2B0C78},
                                          {ActivityType::RockyCoinStandardActivity, 0xFFD8E3, 0x9DF8F9}};

// Without a name the general message is shown.
void TellEnd(std::string_view event) { event.empty() ? Toast("Activity_Over") : Toast("Event_Over", event); }

}  // namespace

void ActivityView::Show(const Activity& activity) {
  // A fresh record of a resident event with the same id and type is still the same event, so clock
  // and scroll positions stay. For other events a different record means a new edition and starts
  // the page anew.
  const bool is_other = !activity_ || activityId() != activity->activityListData->activityId ||
                        type() != activity->activityListData->type ||
                        (!activity->IsResident() && activity != activity_);  // the next edition
  // Leave() runs while activity_ is still the old event, and Begin() after it is the new one,
  // because Ask() reads it.
  if (is_other && activity_) Leave();
  activity_ = activity;
  if (is_other) Begin();
  ShowTitle();
  activityNotice->SetText(TextOf(activity->activityListData->activityNotice));
  picture->SetTexture(PictureOf(*activity, ActivityPicture::Banner));
  Fill();
}

void ActivityView::Begin() {
  // The clock may still run for the last event. Its end must not count for this one, so both the
  // reaction and the clock are reset.
  at_end_ = AtEnd::Nothing;
  countDownTimer->SetCounting(false);
  countDownTimer->SetText("");
  // Hidden lists are included, or one shown later would still be scrolled as for the last event.
  for (UISuperGrid* list : node().GetComponentsInChildren<UISuperGrid>(Inactive::Include))
    list->ResetPosition();
  AskWith(&ActivityView::Ask);
}

void ActivityView::Ask() {
  // OnDisable() sets activity_ to null, and then there is nothing to ask for.
  if (activity_) RequestDetail(*activity_, false);
}

void ActivityView::OnDisable() {
  ScreenPart::OnDisable();
  // Leave() comes before the event is dropped. With activity_ null, the next Show() begins anew
  // even for the same event.
  Leave();
  activity_ = nullptr;
}

void ActivityView::ShowTitle() {
  // The text of a name that ends in "_01" is for the list, that in "_02" for the page.
  titleLabel->SetText(TextOf(Join(activity_->activityListData->activityName, "_02")));
  const auto found = std::ranges::find(kTitleColours, activity_->Type(), &TitleColours::type);
  // `found` may be the end of the table, so its outline is read only after `coloured` is known.
  // LEVEL_GOAL gets gradient and outline, CONSUME_GOAL a gradient with the shadow.
  const bool coloured = found != std::end(kTitleColours), outlined = coloured && found->outline != kNoOutline;
  titleLabel->SetGradient(coloured, coloured ? Color::Hex(found->top) : Color(),
                          coloured ? Color::Hex(found->bottom) : Color());
  titleLabel->SetEffect(outlined ? LabelEffect::Outline : LabelEffect::Shadow);
  titleLabel->SetEffectColor(outlined ? Color::Hex(found->outline) : Color::Hex(0x33233F, 0.6f));
}

void ActivityView::CountDownTo(int64_t end, AtEnd at_end) {
  // Set before the clock starts, so that End() finds it whenever it is called.
  at_end_ = at_end;
  ShowTimeLeft(*countDownTimer, end, {this, &ActivityView::End});
}

void ActivityView::End() {
  if (!activity_ || at_end_ == AtEnd::Nothing) return;
  // An event that has already left the list is passed over, so its end isn't told a second time.
  if (!Contains(ListedActivities::GetAllOperationActiveityList(), activity_)) return;
  // Screen and reaction are read before the removal, in case that leads to a Show() or OnDisable()
  // that resets this view.
  const auto screen = node().GetComponentInParent<UIPanelCtrlBase>();
  const bool closes = at_end_ == AtEnd::Close;
  TellEnd(titleLabel->Text());
  ListedActivities::RemoveActivityFromList(Activity(activity_));  // its next edition is another record
  if (closes) screen->ClosePanel();
}

void ShowTimeLeft(UICountDownTimer& timer, int64_t end, Callback<> ended) {
  timer.StartCountDown(Deadline::At(end), std::move(ended));
}

// True for a moment still to come that lies more than a minute before `end`. With `end` at
// 600,000, a moment at 530,000 counts, but one at 540,000 doesn't, since 540,000 + 60,000 is not
// less.
bool ComesBefore(Deadline moment, int64_t end) {
  constexpr int64_t kSlack = 60'000;  // milliseconds
  return !moment.Passed() && moment.End() + kSlack < end;
}

// Of a full screen or a dialog.
static std::string TitleOf(const UIPanelCtrlBase& screen) {
  // The first place with a labelled title wins. Without any the result is empty, and TellEnd()
  // falls back to its general message.
  for (const std::string_view place : {"topBar", "titleRibbon"}) {
    const auto bar = screen.node().FindInTree(place), title = bar ? bar->FindInTree("title") : Ref<Node>();
    if (const auto label = title ? title->GetComponent<UILabel>() : Ref<UILabel>()) return label->Text();
  }
  return "";
}

void LeaveEnded(UIPanelCtrlBase& screen, const Followers& followers, std::string_view words) {
  if (!screen.uimgr().IsPanelOpen(screen.PanelID())) return;  // it is closing
  // The title is read from the screen, so this comes before anything is closed.
  words.empty() ? TellEnd(TitleOf(screen)) : Toast(words);
  for (const std::string_view follower : followers) CloseLocalPanel(follower);
  // Dialogs on top go before the screen that they belong to.
  screen.uimgr().CloseDialogsOn(screen.PanelID());
  screen.ClosePanel();
  ListedActivities::RemoveEnded();
  ResetCityButtons();  // of what is in no list, too
}

// An event that isn't listed counts as over, too. On true the screen is already closing, so the
// caller should stop there.
bool LeaveIfOver(UIPanelCtrlBase& screen, ActivityType type) {
  const auto event = ListedActivities::GetActivityByTYpe(type);
  if (event && !event->HasEnded()) return false;
  LeaveEnded(screen);
  return true;
}

void CloseWithEvent(UIPanelCtrlBase& screen, ActivityType type, Followers followers, std::string_view words) {
  WhenEnded(screen, ListedActivities::GetActivityByTYpe(type),
            [&screen, followers = std::move(followers), words = std::string(words)] {
              LeaveEnded(screen, followers, words);
            });
}

void WhenEnded(UIPanelCtrlBase& screen, const Shared<OperationActiviyData>& event, Callback<> ended) {
  // Resident events and those without an end time get no timer.
  if (!event || event->IsResident() || event->activityListData->endTime < 1) return;
  // The shared record is read again when the timer fires. If its end has moved, a new timer waits
  // for the new end.
  const auto check = [&screen, event, ended] {
    event->HasEnded() ? ended() : WhenEnded(screen, event, ended);  // it was prolonged
  };
  // `check` holds a bare reference to the screen, so the callback is tied to the screen's scope.
  StartLoginTimer(Join("EndOf", screen.PanelID()), Deadline::At(event->activityListData->endTime),
                  Callback<>(&screen.Scope(), check));
}

namespace {

// What is left of an event, on a screen that closes with it.
class EventClock : public ScreenPart {
 public:
  // Watches the list of events, so that a new end time or a vanished event shows on the open
  // screen.
  void OnEnable() override { Watch(EmDataType::OperationActivityShowList, &EventClock::Redraw); }

 private:
  void Redraw() {
    const auto event = ListedActivities::GetActivityByTYpe(ActivityType{int32_t{activity}});
    // The parent is switched, so that what stands around the clock disappears with it.
    left->node().Parent()->SetActive(event && !event->HasEnded());
    if (event) ShowTimeLeft(*left, event->activityListData->endTime);
  }

  // The number of an ActivityType, which Redraw() looks up.
  Field<int32_t> activity{"activity", 0};
  Field<UICountDownTimer> left{"eventLeft"};
};
const ComponentClass<EventClock> kEventClockClass;

}  // namespace

// The timer has to lie within a panel: the one around it is looked up when the time is over and
// used without a check.
void CloseAtEnd(UICountDownTimer& timer, int64_t end, const Followers& followers, std::string_view words) {
  ShowTimeLeft(timer, end, [&timer, followers, words = std::string(words)] {
    LeaveEnded(*timer.node().GetComponentInParent<UIPanelCtrlBase>(), followers, words);
  });
}

// Nothing is asked about an event that has ended. Resident events are requested by their type,
// others by their id.
void RequestDetail(const OperationActiviyData& activity, bool needWait) {
  const ActivityList& entry = *activity.activityListData;
  if (activity.HasEnded()) return;
  if (activity.IsResident()) return ActivityCGMessage::CG_Resident_Activity(entry.activityType, needWait);
  ActivityCGMessage::CG_Show_ActivityDetail(entry.activityId, needWait);
  if (ActivtyTemplateType{entry.modelType} == ActivtyTemplateType::Exchange)  // its dot goes once it is seen
    UiContext::Current().redPoints.OperationActiviyModeExchange(entry.activityId, false);
}

int32_t PictureOf(const OperationActiviyData& activity, ActivityPicture picture) {
  // The value of `picture` is the index into numbers separated by '|': with "7|9" the value 1
  // gives 9.
  return ProgressParts(activity.activityListData->activityPic, '|').Int(static_cast<size_t>(picture));
}

}  // namespace game::activities
