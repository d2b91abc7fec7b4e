/*
 * Decides which activities stand in the centre's list, in which order, and what each entry shows.
 * Pages register their layouts through CentrePage; Listed then drops activities that have no
 * layout or have ended and sorts the rest. DotsOf builds the red-dot keys of one activity as
 * comma-separated text, which an entry follows for itself and DotsOfTab strings together for a
 * whole tab.
 */
#include "features/activities/centre_list.h"

#include <algorithm>
#include <map>

#include "core/deadline.h"
#include "core/durations.h"
#include "core/split.h"
#include "data/activities/activity_centre.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_store.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "engine/base/log.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "framework/dots/dot_widgets.h"
#include "framework/dots/red_points.h"
#include "framework/ui_context.h"
#include "shell/format_time.h"
#include "shell/resource_facade.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::activities {
namespace {

using Model = ActivtyTemplateType;
using Activities = ActivityStore::Activities;

// The layout for each kind, or for one type of it. Outlives the login: what can be shown does not depend on
// the player.
auto& Layouts() {
  // Built on first use, so CentrePage objects set up at program start in other source files can
  // register in whatever order they come. The map keeps views of the layout names, not copies, so
  // the callers' text must last as long as the map; string literals do.
  static auto* layouts = new std::map<std::pair<Model, ActivityType>, std::string_view>;
  return *layouts;
}

// Two exceptions from the order by type: `kFirst` leads the list if `kFirstBefore` is listed, too, and
// `kFollower` stands right behind `kFollowed`.
constexpr ActivityType kFirst = ActivityType::RECHARGE_RESET_ACTIVITY, kFirstBefore = ActivityType::WEEK_GIFT,
                       kFollower = ActivityType::COUSTOMGIFTBAGACTIVITY, kFollowed = ActivityType::DAILY_GIFT;

auto Find(Activities& list, ActivityType type) {
  return std::ranges::find(list, type, [](const auto& activity) { return activity->Type(); });
}

// What entries are called and look like whose activity does not say so itself.
struct FixedEntry {
  ActivityType type;
  std::string_view name;
  int32_t icon;
};
constexpr FixedEntry kFixedEntries[] = {{ActivityType::NEWLIMIT_RECRUIT, "recruitmentCarnival1", 9001023},
                                        {ActivityType::NewDailyRecharge, "MAIL_TITLE148", 9005182},
                                        {ActivityType::PantheonRecruitUpActivity, "statueUp1", 9001028},
                                        {ActivityType::RecruitEggActivity, "heroEgg5", 9001029}};

// What can be collected there. That an event is new lights nothing.
struct EntryDot {
  ActivityType type;
  EmRedPointType dot;
};
// A type may have several rows, as NewDailyRecharge has, and DotsOf adds the key of each.
constexpr EntryDot kEntryDots[] = {
    {ActivityType::LEVEL_GOAL, EmRedPointType::LEVEL_GOAL},
    {ActivityType::RECRUIT_GOAL, EmRedPointType::ActivityRecruit},
    {ActivityType::LOGIN_GOAL, EmRedPointType::LOGIN_GOAL},
    {ActivityType::WEEK_GIFT, EmRedPointType::WEEK_GIFT_FREE},
    {ActivityType::MONTH_GIFT, EmRedPointType::MONTH_GIFT_FREE},
    {ActivityType::DAILY_GIFT, EmRedPointType::DAILY_GIFT_FREE},
    {ActivityType::SUBSTITUTION, EmRedPointType::CampRecruit},
    {ActivityType::RECRUIT_HEROAWARD, EmRedPointType::HeroSendGift},
    {ActivityType::HERO_ACTIVITY, EmRedPointType::HeroMiracleActivity},
    {ActivityType::NEW_TASKREACH_ACTIVITY, EmRedPointType::TaskReachActivity},
    {ActivityType::COUSTOMGIFTBAGACTIVITY, EmRedPointType::CoustomGiftBag},
    {ActivityType::NewDailyRecharge, EmRedPointType::NewDailyRechargeBuy},
    {ActivityType::NewDailyRecharge, EmRedPointType::NewDailyRechargeGetBigPrize}};

std::string DotsOf(ActivityType type) {
  const auto number = static_cast<int32_t>(type);
  std::string dots = DotKey(EmRedPointType::OperationActivity, number);
  for (const EntryDot& entry : kEntryDots) {
    if (entry.type == type) dots += Join(',', DotKey(entry.dot));
  }
  // Goes by the enumerators' numbers, so a type whose number falls between the two ends gets this
  // dot as well.
  if (type >= ActivityType::NewRecruitReach && type <= ActivityType::NewFeteReach)
    dots += Join(',', DotKey(EmRedPointType::NewReachActivity, number));
  return dots;
}

// An activity in the list at the left. In its last day it tells how long it still runs.
class UIOperationItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto activity = Data<OperationActiviyData>();
    const auto fixed = std::ranges::find(kFixedEntries, activity->Type(), &FixedEntry::type);
    const bool own = fixed == std::end(kFixedEntries);
    title->SetText(own ? TextOf(Join(activity->activityListData->activityName, "_01")) : TextOf(fixed->name));
    icon->SetImage(own ? PictureOf(*activity, ActivityPicture::EntryIcon) : fixed->icon);
    // Counts from 1: a 2 lights the badge at index 1, and 0 or a number past the last badge lights
    // none.
    const int32_t hot = activity->activityListData->isHot;
    for (int32_t kind = 1; kind <= std::ssize(badges); ++kind)
      EntryAt(badges, kind - 1)->SetActive(kind == hot);
    FollowDots(node(), DotsOf(activity->Type()));
    SetSelectedState(info->bSelectedState);
    const auto& detail = activity->activityItemDetail;
    // The detail's end time wins once there is a detail; until then the list's own has to do.
    const int64_t end = detail ? detail->endTime : activity->activityListData->endTime;
    countDownTimer->SetShowTimeFunc([](int64_t left, UILabel& label) {
      label.SetText(left > 0 && left <= kDay ? TimeLeftText(left) : "");
    });
    countDownTimer->StartCountDown(Deadline::At(end));
  }
  void SetSelectedState(bool state) override { selected->SetActive(state); }

 private:
  Field<UILabel> title{"title"};
  Field<UIImageCtrl> icon{"icon"};
  Field<Node> selected{"selected"};
  Field<std::vector<Ref<Node>>> badges{"badges"};  // hot, great value, limited time
  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
};
const ComponentClass<UIOperationItem> kEntry;

}  // namespace

CentrePage::CentrePage(std::string_view layout, std::initializer_list<Model> kinds, ActivityType only) {
  for (const Model kind : kinds) {
    // The first page to claim a kind keeps it. A second claim changes nothing but is logged with
    // both layout names.
    const auto [place, added] = Layouts().try_emplace({kind, only}, layout);
    if (!added) LogError("the pages ", place->second, " and ", layout, " show the same kind of activity");
  }
}
std::string_view CentrePage::LayoutFor(const OperationActiviyData& activity) {
  const Model kind{activity.activityListData->modelType};
  // A layout for this very type is tried before the one for the whole kind, which is stored under
  // NONE; the other way round the general one would hide the special one. An empty result means
  // that no page can show the activity, and Listed drops it.
  for (const ActivityType type : {activity.Type(), ActivityType::NONE}) {
    if (const auto found = Layouts().find({kind, type}); found != Layouts().end()) return found->second;
  }
  return {};
}

std::string DotsOfTab(int32_t tab) {
  std::string dots;
  for (const auto& activity : Listed(tab)) dots += Join(dots.empty() ? "" : ",", DotsOf(activity->Type()));
  return dots;
}

bool IsTabLit(int32_t tab) {
  const std::string dots = DotsOfTab(tab);
  // An empty tab gives no keys once empty pieces are dropped, so it stays unlit.
  return std::ranges::any_of(Split(dots, ',', EmptyPieces::Dropped),
                             [](std::string_view dot) { return IsDotKeyLit(std::string(dot)); });
}

void SortForCentre(Activities& list) {
  std::ranges::stable_sort(list, {}, [](const auto& activity) { return activity->Type(); });
  // Moves this entry to the head and those before it back by one: A, B, F, C becomes F, A, B, C.
  if (const auto first = Find(list, kFirst); first != list.end() && Find(list, kFirstBefore) != list.end())
    std::rotate(list.begin(), first, first + 1);
  // Looked up after the first rotation, which shifts entries and would leave earlier iterators on
  // others.
  const auto follower = Find(list, kFollower), followed = Find(list, kFollowed);
  if (follower == list.end() || followed == list.end()) return;
  if (followed < follower) {
    // With D as the followed and C as the follower, D, x, C becomes D, C, x.
    std::rotate(followed + 1, follower, follower + 1);
  } else {
    // Here the follower stands in front and is carried back past D: C, x, D becomes x, D, C.
    std::rotate(follower, follower + 1, followed + 1);
  }
}

Activities Listed(int32_t tab) {
  Activities list = ActivityCentre::GetOperationActivityListShowInPanel(tab, true);
  // Filtered before sorting, because SortForCentre lets kFirst lead just if kFirstBefore is
  // listed, and one that has ended must not count.
  std::erase_if(list, [](const auto& activity) {
    return CentrePage::LayoutFor(*activity).empty() || activity->HasEnded();
  });
  SortForCentre(list);
  return list;
}

}  // namespace game::activities
