#include "data/dots/server_dots.h"

#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/dots/dots.h"
#include "data/login_timers.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "protocol/answers.h"
#include "shell/script_entries.h"

namespace game {
namespace {

using DotType = EmRedPointType;

struct SubDot {
  DotType type;
  int64_t param1;
  DotType dot;
};
constexpr SubDot kSubDots[] = {
    {DotType::RESIDENT_FREE, 1, DotType::WEEK_GIFT_FREE},
    {DotType::RESIDENT_FREE, 2, DotType::MONTH_GIFT_FREE},
    {DotType::RESIDENT_FREE, 7, DotType::DAILY_GIFT_FREE},
    {DotType::NewDailyRecharge, 1, DotType::NewDailyRechargeBuy},
    {DotType::NewDailyRecharge, 2, DotType::NewDailyRechargeGetBigPrize},
    {DotType::CHRISTMA, 1, DotType::CHRISTMA_PerUnreceived},
    {DotType::CHRISTMA, 2, DotType::CHRISTMA_allSerUnreceived},
    {DotType::CHRISTMA, 3, DotType::CHRISTMA_UnusedItem},
    {DotType::CROSS_ARENA, 1, DotType::CrossArenaFormationNotMeet},
    {DotType::CROSS_ARENA, 2, DotType::CrossArenaDailyCanAward},
    {DotType::CROSS_ARENA, 3, DotType::CrossArenaDanCanAward},
    {DotType::SpringFestival, 1, DotType::SpringFestival_PerUnreceived},
    {DotType::SpringFestival, 2, DotType::SpringFestival_allSerUnreceived},
    {DotType::SpringFestival, 3, DotType::SpringFestival_UnusedItem},
    {DotType::CROSS_MINE, 1, DotType::CrossAlliance_LoseFort},
    {DotType::CROSS_MINE, 2, DotType::CrossAlliance_DailyReward},
    {DotType::Advert_TreasureBox, 0, DotType::Advert_TreasureBox},
    {DotType::Advert_Roulette, 0, DotType::Advert_Roulette},
    {DotType::Hero_Gather, 0, DotType::Hero_Gather},
    {DotType::CROSS_PLANE, 1, DotType::CrossPlane_DailyChallenges},
    {DotType::CROSS_PLANE, 2, DotType::CrossPlane_ChallengesReward},
    {DotType::CROSS_PLANE, 3, DotType::CrossPlane_Equipment},
    {DotType::CROSS_PLANE, 4, DotType::CrossPlane_Talent},
    {DotType::DoubleTower, 1, DotType::DoubleTowerBox},
    {DotType::DoubleTower, 2, DotType::DoubleTowerChapterAward},
    {DotType::SECRET_TREASURE, 1, DotType::SearchTreasureGiftFree},
};

// Kinds with a dot for each `param1` of a range.
struct NumberedDots {
  DotType type;
  int64_t first, last;
};
constexpr NumberedDots kNumberedDots[] = {{DotType::InviteActive, 1, 2},
                                          {DotType::OperationActivity, 1, 9999},  // types of activities
                                          {DotType::NewReachActivity, 437, 437},  // the power race
                                          {DotType::NewReachActivity, 492, 497},
                                          {DotType::WipeOutThierShop, 1, 7}};

constexpr DotType kFreeGifts[] = {DotType::DAILY_GIFT_FREE, DotType::WEEK_GIFT_FREE,
                                  DotType::MONTH_GIFT_FREE};

// Whether the entry stands for a dot of its own.
bool SetSubDot(const RedPointInfo& entry) {
  for (const NumberedDots& range : kNumberedDots) {
    if (range.type != DotType{entry.type} || entry.param1 < range.first || entry.param1 > range.last)
      continue;
    SetDot(DotKey(range.type, entry.param1), entry.isLight);
    return true;
  }
  for (const SubDot& sub : kSubDots) {
    if (sub.type != DotType{entry.type} || sub.param1 != entry.param1) continue;
    SetDot(sub.dot, entry.isLight);
    return true;
  }
  return false;
}

auto FirstEntry(const RedPointList& entries, DotType type) {
  return std::ranges::find(entries, type, [](const auto& entry) { return DotType{entry->type}; });
}

void GC_Red_Point(const Shared<GC_Red_Point_Msg>& msg) {
  if (!msg->redPointsList) msg->redPointsList = MakeShared<RedPointList>();
  RedPointList& entries = *msg->redPointsList;
  RedPointManager& dots = UiContext::Current().redPoints;
  if (const auto reset = FirstEntry(entries, DotType::ACTIVITY_RESET); reset != entries.end()) {
    dots.OperationActivityResetGiftBag((*reset)->isLight, SystemDataCenter::newDay());
    entries.erase(reset);
  }
  dots.HandleRedPointMessage(*msg);
  FanOutDots(entries);
  SetFirstOpenDot(DotType::CHRISTMA_FirstOpen,
                  ListedActivities::GetActivityIdByType(ActivityType::ChristmasWishActivity));
  SetFirstOpenDot(DotType::SpringFestival_FirstOpen,
                  ListedActivities::GetActivityIdByType(ActivityType::SpringFestivalActivity));
  CrossArenaDataCenter::CheckFirstLoginDot();
  CrossAllianceDataCenter::CheckFirstLoginDot();
  if (RoleDataCenter::IsFunctionOpened(EmFunctionID::TeamFighting))
    TeamFightingDataCenter::ReceiveTeamRedPointInfo(entries);
  ILRContext::CallStaticFunc("ILRRedPointManager", "HandleRedPointMessage", {msg});
}

const AnswerHandlers kDotHandlers{GC_Red_Point};

}  // namespace

void FanOutDots(const RedPointList& entries) {
  for (const auto& entry : entries) {
    const DotType type{entry->type};
    const bool has_dot = SetSubDot(*entry);
    if (type == DotType::RESIDENT_FREE) {
      // An answer may tell of one gift only.
      SetDot(type, std::ranges::any_of(kFreeGifts, IsDotLit));
    } else if (type == DotType::NewDailyRecharge && !has_dot) {
      SetDot(DotType::NewDailyRechargeBuy, 0);
      SetDot(DotType::NewDailyRechargeGetBigPrize, 0);
    } else if (type == DotType::Anniversary2ndSevenActivity ||
               (type == DotType::SECRET_TREASURE && entry->isLight == 1)) {
      SetDot(type, entry->isLight);
    }
  }
  for (const DotType type : {DotType::HeroSendGift, DotType::Role_Figure}) {
    if (const auto first = FirstEntry(entries, type); first != entries.end()) SetDot(type, (*first)->isLight);
  }
}

void AskForDotAt(EmRedPointType dot, Deadline due) {
  const std::string key = DotKey(dot);
  if (due.Passed()) return StopLoginTimer(key);
  AskAtEnd(key, due, [] { RedpointCGMessage::CG_Red_Point(); });
}

void SetFirstOpenDot(EmRedPointType dot, int32_t activityId) {
  const std::string key = DotKey(dot);
  const bool changed = PlayerPreferEntries::GetInt(key, 0) != activityId;
  SetDot(key, activityId != 0 && changed);
  if (changed) PlayerPreferEntries::SetInt(key, activityId);
}

}  // namespace game
