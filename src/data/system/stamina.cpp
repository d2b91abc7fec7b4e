/*
 * Keeps the stamina and energy that the server last sent and finds the periods of free stamina in
 * their table. Two kinds of answer replace the same record, which the getters and the item
 * holdings both read, so they agree. The period searches take a time of day from the caller.
 */
#include "data/system/stamina.h"

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/items/holding.h"
#include "data/publish.h"
#include "data/system/server_day.h"
#include "data_types/PLAYER_STRENGTH_ENERY.h"
#include "data_types/STRENGTH_RAISE_COUNTDOWN.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "protocol/physical.h"
#include "tables/rows/system.h"

namespace game {
namespace {

constexpr int32_t kFreeMeal = 0;  // the countDownType of the wait for free stamina

PerLogin<PhysicalInfo> last_sent;

// One body serves both answers, as each carries the whole record. It is stored before publishing,
// so listeners already read the new values.
template <class Answer>
void RefreshStrengthRaiseData(const Shared<Answer>& msg) {
  *last_sent = *msg->physicalInfo;
  Publish(EmDataType::PLAYER_STRENGTH_ENERY);
}

void GC_Get_Count_Down(const Shared<GC_Get_Count_Down_Msg>& msg) {
  Publish(EmDataType::STRENGTH_RAISE_COUNTDOWN, {msg});
  // Other countdowns are published too, but leave the dot alone.
  if (msg->countDownType == kFreeMeal) LightDotAt(EmRedPointType::CanStrengthRaise, msg->countDown);
}

const AnswerHandlers kStaminaHandlers{RefreshStrengthRaiseData<GC_Show_Physical_Msg>,
                                      RefreshStrengthRaiseData<GC_Update_Physical_Msg>, GC_Get_Count_Down};

const Registered<Holding> kStaminaHoldings{
    {EItemType::Strength, kByScript, [](int32_t) -> int64_t { return last_sent->physical; }},
    {EItemType::Energy, kByScript, [](int32_t) -> int64_t { return last_sent->energy; }}};

}  // namespace

int32_t StrengthRaiseDataCenter::Stamina() { return last_sent->physical; }
int32_t StrengthRaiseDataCenter::Energy() { return last_sent->energy; }

// This is the time of day on the server's clock face.
int64_t StrengthRaiseDataCenter::GetCurDayTimeJavaLong() { return ServerTimeOfDay(); }

Ptr<const strengthResumeTemplateVO> StrengthRaiseDataCenter::GetCurStrengthResumeTmpl(int64_t time) {
  for (const auto& period : strengthResumeTemplateVODataCenter::All()) {
    // Both ends belong to the period; where two rows overlap, the earlier row wins.
    if (period.resumeStartTime <= time && time <= period.resumeEndTime) return &period;
  }
  return nullptr;
}

// The first row that starts later is taken, so the table must be in order of start time. After the
// day's last start the result is null; it does not wrap to tomorrow.
Ptr<const strengthResumeTemplateVO> StrengthRaiseDataCenter::GetNextStrengthResumeTmpl(int64_t time) {
  for (const auto& period : strengthResumeTemplateVODataCenter::All()) {
    if (time < period.resumeStartTime) return &period;
  }
  return nullptr;
}

}  // namespace game
