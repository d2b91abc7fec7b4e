/*
 * Works out from the server's last message how long the year boss stays open, how many fights
 * remain and how much life it shows, and draws the boss's taunts. Times and life are computed on
 * each call, not stored. ReceivePlannnerInfo replaces the kept message, while
 * ReceivePlannnerBuyInfo edits it in place. InitSpeakData must run before GetPopTip, which takes
 * lines out of speakDic and refills it from speakBackDic.
 */
#include "data/year_boss/hit_plannner_data_center.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/durations.h"
#include "core/lifetime.h"
#include "core/numbers.h"
#include "data/publish.h"
#include "data/system/server_day.h"
#include "data_types/HITPLANNNER_BUYINFO.h"
#include "data_types/HITPLANNNER_INFO.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/answers.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/year_boss.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using Taunts = HitPlannnerState::Libraries::mapped_type;

constexpr PlayerPreferEntries::Global<std::string> kBuyQuestionSilencedOn{"hitPlannnerBuyFightNoticPrefs"};
constexpr int32_t kBossStages = 4;
constexpr float kStageLife = 25, kMaxLossWhileOpen = 24.9f;  // percentage points

PerLogin<HitPlannnerState> year_boss;

// Milliseconds from a server time to an hour of its day, on the server's clock face.
int64_t TimeUntilHour(int64_t from, int32_t hour) {
  const LocalTime time = ServerDateTime(from);
  // From 10:30, hour 12 gives 1.5 hours, or 5400000, and hour 9 gives -5400000. The day is that of
  // the given time, so a past hour doesn't move on to tomorrow.
  return hour * kHour - (time - std::chrono::floor<std::chrono::days>(time)).count();
}

// A negative chance counts as 0, so that it can't raise the roll in TakeTaunt.
int32_t TauntWeight(const anniversarySpeakTemplateVO& line) { return std::max(0, line.chance); }

int32_t TotalTauntWeight(const Taunts& lines) {
  int32_t total = 0;
  for (const auto& line : lines) total += TauntWeight(*line);
  return total;
}

// Empty if no line has any weight.
std::string TakeTaunt(Taunts& lines) {
  int32_t roll = MUtils::GetRandomInt(0, TotalTauntWeight(lines));
  for (auto line = lines.begin(); line != lines.end(); ++line) {
    // With weights 3, 0 and 2, a roll of 0 to 2 falls below 0 at the first line, while 3 goes to
    // 0, stays there and drops to -2 at the third. A line of weight 0 is thus passed over.
    roll -= TauntWeight(**line);
    if (roll >= 0) continue;
    // The text must be fetched before erase invalidates the iterator.
    std::string text = TextOf((*line)->speakID);
    lines.erase(line);
    return text;
  }
  return {};
}

const AnswerHandlers kYearBossHandlers{HitPlannnerDataCenter::ReceivePlannnerInfo,
                                       HitPlannnerDataCenter::ReceivePlannnerBuyInfo,
                                       HitPlannnerDataCenter::KeepResult};

}  // namespace

HitPlannnerState& HitPlannnerDataCenter::State() { return *year_boss; }

void HitPlannnerDataCenter::ReceivePlannnerInfo(const Shared<GC_Show_Year_World_Boss_Data_Msg>& info) {
  State().curPlannnerInfo = info;
  Publish(EmDataType::HITPLANNNER_INFO, {info});
}

void HitPlannnerDataCenter::ReceivePlannnerBuyInfo(const Shared<GC_Buy_Fight_Boss_Msg>& msg) {
  // Before the first full message there is nowhere to keep the counts, but listeners still get
  // them with the event.
  if (const auto& info = GetPlannnerInfo()) {
    info->buNum = msg->buNum;
    info->fightNum = msg->fightNum;
  }
  Publish(EmDataType::HITPLANNNER_BUYINFO, {msg});
}

Ptr<const anniversaryBossTemplateVO> HitPlannnerDataCenter::GetPlannnerVOById(int32_t id) {
  return anniversaryBossTemplateVODataCenter::GetTemplateVO(id, true);
}

Ptr<const anniversaryBossTemplateVO> HitPlannnerDataCenter::GetCurPlannnerVO() {
  return GetPlannnerInfo() ? GetPlannnerVOById(GetPlannnerInfo()->bossId) : nullptr;
}

int32_t HitPlannnerDataCenter::GetCanFightCount() {
  const auto& info = GetPlannnerInfo();
  if (!info) return 0;
  // With 2 bought, 3 from the rules and 4 fought, 1 is left.
  return std::max(0,
                  info->buNum + StaticDataCenter::GetConstVO()->anniversaryBossBattleCount - info->fightNum);
}

void HitPlannnerDataCenter::KeepResult(const Shared<GC_Fight_Year_World_Boss_Msg>& result) {
  State().result = result;
}

bool HitPlannnerDataCenter::AsksBeforeFightCost() {
  // The stored text is a day, so the silence ends by itself when the server's day changes.
  return kBuyQuestionSilencedOn.Get() != Format("{0:yyyyMMdd}", LocalTime(ServerDay()));
}

int64_t HitPlannnerDataCenter::GetCountDownMilliseconds(bool isStartTime) {
  const auto& info = GetPlannnerInfo();
  return info ? TimeUntilHour(info->nowTime, isStartTime ? info->beginHour : info->endHour) : 0;
}

float HitPlannnerDataCenter::GetCurBossLastTime() {
  const auto& info = GetPlannnerInfo();
  return info ? static_cast<float>(std::max<int64_t>(0, -TimeUntilHour(ServerNow(), info->beginHour))) / 1000
              : 0;
}

float HitPlannnerDataCenter::GetCurBossHp(int32_t curStage) {
  if (!GetPlannnerInfo()) return 0;
  const bool is_stage = curStage >= 1 && curStage <= kBossStages;
  const float start = is_stage ? kStageLife * static_cast<float>(kBossStages + 1 - curStage) : 0;
  const auto rules = StaticDataCenter::GetConstVO();
  const auto step_time = static_cast<float>(rules->anniversaryBossHPTime);
  const float steps = step_time == 0 ? 0 : GetCurBossLastTime() / step_time;
  // anniversaryBossHP is the loss per step in ten-thousandths of the full life: at 50, with steps
  // of 60 seconds, 600 seconds cost 5 points. In stage 2, which starts at 75, that leaves 0.70.
  // Steps aren't rounded, so the life falls smoothly.
  float loss = static_cast<float>(rules->anniversaryBossHP) / 10000 * steps * 100;
  // Until the closing hour the loss stops at 24.9, which holds stage 1 at 75.1 percent; from then
  // on it is the full 25.
  if (loss >= kStageLife)
    loss = TimeUntilHour(ServerNow(), GetPlannnerInfo()->endHour) > 0 ? kMaxLossWhileOpen : kStageLife;
  return (start - loss) / 100;
}

void HitPlannnerDataCenter::InitSpeakData() {
  // Later calls end here, so they neither double the lines in speakBackDic nor restart a cycle.
  if (std::exchange(State().isInitSpeakDic, true)) return;
  for (const anniversarySpeakTemplateVO& row : anniversarySpeakTemplateVODataCenter::All())
    State().speakBackDic[row.speakLibrary].emplace_back(&row);
  State().speakDic = State().speakBackDic;
}

std::string HitPlannnerDataCenter::GetPopTip(EmHitPlannnerPopType type) {
  const auto boss = GetCurPlannnerVO();
  const auto libraries =
      boss ? anniversarSpeakdeployTemplateVODataCenter::GetTemplateVO(boss->speakLibraryID, true) : nullptr;
  if (!libraries) return {};
  const int32_t key =
      type == EmHitPlannnerPopType::DODGE ? libraries->speakLibrary2 : libraries->speakLibrary1;
  const auto library = State().speakDic.find(key);
  if (library == State().speakDic.end()) return {};
  std::string text = TakeTaunt(library->second);
  // Lines without weight are never drawn, so the cycle ends when only those are left.
  if (TotalTauntWeight(library->second) == 0) CopyBackSpeakData(key);
  return text;
}

void HitPlannnerDataCenter::CopyBackSpeakData(int32_t libraryKey) {
  const auto all = State().speakBackDic.find(libraryKey);
  if (all != State().speakBackDic.end()) State().speakDic[libraryKey] = all->second;
}

}  // namespace game
