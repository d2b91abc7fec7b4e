/*
 * Spreads the server's list of dots over the client. An answer first goes to the red point
 * manager, then to the dots that single entries stand for, then to the registered topics and last
 * to the scripts. Besides this it can ask for the list again at a given time, and light a dot for
 * an activity that the preferences do not know yet.
 */
#include "data/dots/server_dots.h"

#include <algorithm>

#include "data/dots/dots.h"
#include "data/login_timers.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "protocol/answers.h"
#include "shell/script_entries.h"

namespace game {
namespace {

using DotType = EmRedPointType;

constexpr DotType kFreeGifts[] = {DotType::DAILY_GIFT_FREE, DotType::WEEK_GIFT_FREE,
                                  DotType::MONTH_GIFT_FREE};

// Whether the entry stands for a dot of its own.
bool SetSubDot(const RedPointInfo& entry) {
  // Both ends belong to the range: with 1 to 5, a param1 of 3 sets the dot whose key is made of
  // the kind and 3. Ranges go before single entries, and the first match ends the search.
  for (const NumberedDots& range : Registered<NumberedDots>::All()) {
    if (range.kind != DotType{entry.type} || entry.param1 < range.first || entry.param1 > range.last)
      continue;
    SetDot(DotKey(range.kind, entry.param1), entry.isLight);
    return true;
  }
  for (const ServerDot& sub : Registered<ServerDot>::All()) {
    if (sub.kind != DotType{entry.type} || sub.param1 != entry.param1) continue;
    SetDot(sub.dot, entry.isLight);
    return true;
  }
  return false;
}

auto FirstEntry(const RedPointList& entries, DotType type) {
  return std::ranges::find(entries, type, [](const auto& entry) { return DotType{entry->type}; });
}

// Publishes the dots that the entries stand for.
void FanOutDots(const RedPointList& entries) {
  for (const auto& entry : entries) {
    const DotType type{entry->type};
    // Has to come before the branches: RESIDENT_FREE reads dots that are already published, and
    // NewDailyRecharge puts its two dots out only if the entry had none of its own.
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
    // Only the first entry of the kind counts. Without one the dot keeps its state.
    if (const auto first = FirstEntry(entries, type); first != entries.end()) SetDot(type, (*first)->isLight);
  }
}

void GC_Red_Point(const Shared<GC_Red_Point_Msg>& msg) {
  if (!msg->redPointsList) msg->redPointsList = MakeShared<RedPointList>();
  // Copied before the resets are taken out, because the topics called below need them.
  const RedPointList told = *msg->redPointsList;
  // Not each day it counts, which its topic knows.
  std::erase_if(*msg->redPointsList,
                [](const auto& entry) { return DotType{entry->type} == DotType::ACTIVITY_RESET; });
  UiContext::Current().redPoints.HandleRedPointMessage(*msg);
  FanOutDots(*msg->redPointsList);
  Registered<AfterServerDots>::Call(&AfterServerDots::call, told);
  ILRContext::CallStaticFunc("ILRRedPointManager", "HandleRedPointMessage", {msg});
}

const AnswerHandlers kDotHandlers{GC_Red_Point};

}  // namespace

void AskForDotAt(EmRedPointType dot, Deadline due) {
  const std::string key = DotKey(dot);
  // Nothing is asked for a time that has passed, but an earlier wait under this key still has to
  // end.
  if (due.Passed()) return StopLoginTimer(key);
  AskAtEnd(key, due, [] { RedpointCGMessage::CG_Red_Point(); });
}

void SetFirstOpenDot(EmRedPointType dot, int32_t activityId) {
  const std::string key = DotKey(dot);
  // The preference under the dot's key holds the last activity. With 12 stored, 13 lights the dot
  // and is stored, and 13 again puts it out. A 0 is stored as well, so 13 would light the dot once
  // more after it.
  const bool changed = PlayerPreferEntries::GetInt(key, 0) != activityId;
  SetDot(key, activityId != 0 && changed);
  if (changed) PlayerPreferEntries::SetInt(key, activityId);
}

}  // namespace game
