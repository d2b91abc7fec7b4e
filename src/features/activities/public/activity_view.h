#pragma once

#include <initializer_list>
#include <string_view>
#include <vector>

#include "data/activities/activity_record.h"
#include "framework/panels/screen_part.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game {
enum class ActivtyTemplateType : int32_t;
class UIPanelCtrlBase;
}  // namespace game

namespace game::activities {

// What a screen shows of one activity, such as the activity centre beside its list. Its layout is an
// `ActivityPage` with what belongs to this kind of activity. A kind derives from it and fills that:
//
//   class GoalsView : public ActivityView {
//     void Fill() override;
//   };
//   const ComponentClass<GoalsView> kGoalsView;
class ActivityView : public ScreenPart {
 public:
  using Activity = Shared<OperationActiviyData>;

  // When the player comes to the activity, and again with each new detail of it. The view asks for the detail
  // itself, whenever its screen is refreshed, and forgets the activity that it showed before.
  void Show(const Activity& activity);

  void OnDisable() override;

 protected:
  // What the end of a count-down does: nothing, or the activity leaves the list, or its screen closes, too.
  // The detail is asked for again in any case.
  enum class AtEnd { Nothing, Remove, Close };

  // A new detail may not have come yet. What the last activity left has to go.
  virtual void Fill() = 0;
  // The activity has been left for another one, or its screen closed.
  virtual void Leave() {}

  const Activity& activity() const { return activity_; }
  int32_t activityId() const { return activity_->activityListData->activityId; }
  int32_t type() const { return activity_->activityListData->type; }

  void CountDownTo(int64_t end, AtEnd at_end);  // a server time

  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
  Field<UILabel> titleLabel{"titleLabel"};
  Field<UILabel> activityNotice{"activityNotice"};

 private:
  void Begin();
  void Ask();
  void ShowTitle();
  void End();

  Field<UITextureCtrl> picture{"picture"};
  Activity activity_;
  AtEnd at_end_ = AtEnd::Nothing;
};

// Lists activities of these kinds in the activity centre, which shows them by a layout with a view:
//
//   const CentrePage kGoalsPage("ActivityGoals", {ActivtyTemplateType::Common});
//
// A page for one type of activity goes before that for all of its kind.
class CentrePage {
 public:
  CentrePage(std::string_view layout, std::initializer_list<ActivtyTemplateType> kinds,
             ActivityType only = {});
  static std::string_view LayoutFor(const OperationActiviyData& activity);  // empty if there is none
};

// Counts down to a server time, with the days of a long time in front.
void ShowTimeLeft(UICountDownTimer& timer, int64_t end, Callback<> ended = {});
// Whether what is new at that moment still comes before the event's end, so that it can be promised. Both
// were told as what was left, so they may be some seconds off.
bool ComesBefore(Deadline moment, int64_t end);

// The full screens to which the one of an event leads, and which are of no use without it.
using Followers = std::vector<std::string_view>;
// What the screen of an event does once that is over. It tells so, by the screen's title if there are no
// other `words`, and closes with all that stands on it. The event leaves the list, but its next edition stays
// there.
void LeaveEnded(UIPanelCtrlBase& screen, const Followers& followers = {}, std::string_view words = {});
// Leaves at once if no event of this type runs any more, and tells whether. For the OnOpen of a screen to
// which the way back from elsewhere may lead.
bool LeaveIfOver(UIPanelCtrlBase& screen, ActivityType type);
// Leaves at the end of the event of this type that runs now. For the OnOpen of a screen without a clock.
void CloseWithEvent(UIPanelCtrlBase& screen, ActivityType type, Followers followers = {},
                    std::string_view words = {});
// Calls `ended` instead, for a screen that has something to finish first. Without an event it does nothing.
void WhenEnded(UIPanelCtrlBase& screen, const Shared<OperationActiviyData>& event, Callback<> ended);
// Counts down to leaving.
void CloseAtEnd(UICountDownTimer& timer, int64_t end, const Followers& followers = {},
                std::string_view words = {});

// Asks the server for the activity's detail, which there is until it ends. `needWait` blocks touches
// meanwhile.
void RequestDetail(const OperationActiviyData& activity, bool needWait);

// The number of one of the activity's pictures, in the order in which `activityPic` names them.
enum class ActivityPicture : size_t { Banner, EntryIcon, SelectedIcon, View };
int32_t PictureOf(const OperationActiviyData& activity, ActivityPicture picture);

}  // namespace game::activities
