/*
 * Runs a buff from its start to its removal and keeps the pool that its record comes from.
 * InitBuffInfo resets a record, since it may have served before, and ends in AddBuff, which is
 * called again for one more layer. UpdateBuff then counts ticks and calls ProcessBuff when one is
 * due, until it returns false. RemoveBuff undoes the changes through RestoreBuff, whereas Clear
 * leaves them.
 */
#include "battle/sim/buffs/buff.h"

#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {

BuffInfo::BuffInfo() = default;
BuffInfo::~BuffInfo() = default;

void BuffInfo::InitBuffInfo(SkillEffectAI& seAI, const SkillBuffTemplateVO& buffVO, ActorAIBase& curActor) {
  skillEffectAISource = Shared<SkillEffectAI>(&seAI);
  buffTempVO = &buffVO;
  myActor = &curActor;
  type_ = BuffType{buffVO.type};
  // Damage over time meets the carrier's defences once, at its start.
  baseAttack = static_cast<float>(CasterInfo().attack);
  const bool takes_hit_points = buffVO.percentValue <= 0 && buffVO.numberValue < 1;
  if (takes_hit_points)
    baseAttack =
        std::max(curActor.buffManager.ModifyHurt(seAI.attackProperty, std::max(baseAttack, 0.0f)), 0.0f);
  // A halo with a trigger rests until that happens; any other acts all the time.
  haloActive = buffVO.auraTrigger < 1 ? std::numeric_limits<int32_t>::max() : 0;
  startTime = StaticDataCenter::GetTime(buffVO.startTime);
  interval = StaticDataCenter::GetTime(buffVO.interval);
  stackNum = 0;
  has_acted_ = false;
  report = nullptr;
  updated_at_ = -1;
  AddBuff();
}

void BuffInfo::AddBuff() {
  if (const Shared<WarReportSkill>& skill = skillEffectAISource->reportSkill; skill && !report) {
    report = myActor->world.record->GetBuff(skill, buffTempVO->buffId);
    report->type = Saturate<int16_t>(buffTempVO->type);
  }
  isActive = true;
  halo_ = nullptr;
  buffCount = age_ = 0;
  const int32_t layers = stackNum;
  // With stack 3 the layers go 1, 2, 3; a fourth call only restarts the time and emits nothing.
  if (stackNum < buffTempVO->stack) ++stackNum;
  if (layers > 0 && stackNum == layers) return;
  myActor->world.Emit({.kind = EventKind::BuffAdded,
                       .actor = myActor->Id(),
                       .other = skillEffectAISource->myActor.Id(),
                       .id = buffTempVO->buffId,
                       .value = stackNum});
}

void BuffInfo::Renew() {
  const bool is_fresh = isActive && age_ == 0 && buffCount == 0 && stackNum >= buffTempVO->stack;
  if (!is_fresh) AddBuff();
}

bool BuffInfo::IsTickDue() const {
  if (interval == 0 && buffCount != 0) return false;
  // buffCount sets the next due time: with startTime 0.5 and interval 2 it is 0.5, 2.5 and 4.5
  // seconds for counts 0, 1 and 2.
  return HasReached(SecondsOf(age_), startTime + interval * static_cast<float>(buffCount));
}

bool BuffInfo::UpdateBuff() {
  if (!isActive) return true;
  ++age_;
  if (IsTickDue()) {
    // The end is seen when one tick too many falls due, so the last tick also lasts its interval:
    // amount 3, interval 1 and no delay act at 0, 1 and 2 seconds and run out at 3. Amount 0 sets
    // no limit.
    if (interval != 0 && buffTempVO->amount != 0 && buffCount >= buffTempVO->amount) return false;
    if (buffCount == 0 && buffTempVO->showId > 0 && !show_effect_)
      show_effect_ =
          myActor->world.effects->PlayEffect(buffTempVO->showId, *myActor, EffectPlayType::RELEASE);
    ProcessBuff();
  }
  if (isActive && type_ == BuffType::Temptation) UpdateTemptationLine();
  if (isActive && type_ == BuffType::Connection) SearchConnection();
  return true;
}

void BuffInfo::RemoveBuff() {
  // The flag falls before anything else, so a second call, even from within RestoreBuff, returns
  // at once.
  if (!std::exchange(isActive, false)) return;
  if (buffTempVO->showEndId > 0)
    myActor->world.effects->PlayEffect(buffTempVO->showEndId, *myActor, EffectPlayType::RELEASE);
  RestoreBuff();
  Clear();
}

void BuffInfo::Clear() {
  isActive = has_line_ = false;
  connectToId = connectFromId = 0;
  StopEffect(show_effect_);
  for (EffectRef& line : lines_) StopEffect(line);
  lines_.clear();
}

void BuffInfo::CalcBuff() {
  for (int32_t left = buffTempVO->amount - std::exchange(buffCount, 0); left > 0; --left) UpdateBuff();
  RemoveBuff();
}

// With amount 3 the calls return true, true, false: the third charge still counts but is the last.
bool BuffInfo::ConsumeBuff() { return ++buffCount < buffTempVO->amount; }

void BuffInfo::ShortenTo(float share) {
  const int32_t amount = buffTempVO->amount;
  // Share 0.75 of amount 10 cuts 2.5, truncated to 2: buffCount 3 becomes 5, and 9 stops at 10.
  const int32_t cut = TruncTo<int32_t>((1 - share) * static_cast<float>(amount));
  buffCount = std::min(buffCount + cut, amount);
}

float BuffInfo::GetPercentValue(float baseValue) const {
  // GetNumber() already has the layers in it. Base 100, first share 0.2, further share 0.05,
  // numberValue 10 and 3 layers give 10 + 20 + 30 = 60.
  const auto extra_layers = static_cast<float>(std::max(stackNum - 1, 0));
  return StaticDataCenter::GetPercent(buffTempVO->moreLvBuffEffect) * baseValue * extra_layers +
         StaticDataCenter::GetPercent(buffTempVO->percentValue) * baseValue + static_cast<float>(GetNumber());
}

float BuffInfo::GetModifyPercentValue(float baseValue) const {
  return (GetPercent() + 1) * baseValue + static_cast<float>(GetNumber());
}

float BuffInfo::LayeredPercent(int32_t percent) const {
  return StaticDataCenter::GetPercent(Saturate<int32_t>(int64_t{percent} * stackNum));
}

float BuffInfo::GetPercent() const { return LayeredPercent(buffTempVO->percentValue); }

int32_t BuffInfo::GetNumber() const { return Saturate<int32_t>(int64_t{buffTempVO->numberValue} * stackNum); }

void BuffInfo::ReportCure(int32_t value) {
  if (!report) return;
  CountUp(report->hitCount);
  CountUp(report->totalValue, value);
}

std::string BuffInfo::BuffTip(const SkillBuffTemplateVO& temp, int32_t attack,
                              const SkillManager::Texts& texts) {
  if (BuffType{temp.type} != BuffType::CurHP && BuffType{temp.type} != BuffType::CurHPPrecent) return {};
  const int64_t value =
      TruncTo<int32_t>(StaticDataCenter::GetPercent(temp.percentValue) * static_cast<float>(attack) +
                       static_cast<float>(temp.numberValue));
  return Join(texts(value < 1 ? "pve_damage_overtime" : "pve_cure_overtime"), value * temp.amount);
}

void BuffPool::Recycle(int32_t tick) {
  // The first call in a new tick frees the records released before it; further calls in the same
  // tick return here, so what is released in this tick keeps resting.
  if (std::exchange(resting_since_, tick) == tick) return;
  for (BuffInfo* buff : resting_) {
    buff->skillEffectAISource = nullptr;
    free_.push_back(buff);
  }
  resting_.clear();
}

void BuffPool::Grow() {
  constexpr size_t kGrowth = 256;
  // Both lists get room for all records, so that Release and Recycle never have to allocate. The
  // deque leaves the records in place as it grows, which keeps the pointers valid.
  for (auto* list : {&free_, &resting_}) list->reserve(records_.size() + kGrowth);
  while (free_.size() < kGrowth) free_.push_back(&records_.emplace_back());
}

BuffInfo& BuffPool::Take(int32_t tick) {
  Recycle(tick);
  if (free_.empty()) Grow();
  BuffInfo& buff = *free_.back();
  free_.pop_back();
  buff.id_ = ++last_id_;
  return buff;
}

void BuffPool::Release(BuffInfo& buff, int32_t tick) {
  Recycle(tick);
  buff.id_ = 0;
  resting_.push_back(&buff);
}

}  // namespace game::battle
