/*
 * Keeps the list of buffs on one actor and decides which may join, stay or leave. AddBuff()
 * refreshes a listed buff, or lets a newcomer compete with the one of its kind and direction;
 * UpdateBuffEffect() ticks the list and drops what has ended. Buff objects come from the world's
 * pool and go back through Unlist(), so a pointer may outlive its buff and ids tell whether it is
 * still the same one. InitBuffMgr() has to come first, as the pool and the tick are reached
 * through the actor.
 */
#include "battle/sim/buffs/buff_manager.h"

#include "battle/sim/buffs/buff.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

// One positive column is enough: -20 percent with a number of 5 still raises. Rows with nothing
// positive count as lowering.
bool Raises(const SkillBuffTemplateVO& row) { return row.percentValue > 0 || row.numberValue > 0; }

// What further layers add has a column of its own where the buff acts by each tick.
int64_t PercentOfLayers(const BuffInfo& buff) {
  const SkillBuffTemplateVO& row = *buff.buffTempVO;
  const bool by_tick = buff.Type() == BuffType::CurHP || buff.Type() == BuffType::CurHPPrecent;
  const int64_t further = by_tick ? row.moreLvBuffEffect : row.percentValue;
  // With a percentValue of 10, a moreLvBuffEffect of 4 and 3 layers, a buff that acts by tick has
  // 10 + 4 * 2 = 18, any other 10 + 10 * 2 = 30.
  return row.percentValue + further * std::max(buff.stackNum - 1, 0);
}

// Of two rivals the stronger stays, and a tie goes to the newcomer.
bool IsWeakerBuff(const SkillBuffTemplateVO& newcomer, const BuffInfo& listed) {
  // The newcomer counts with a single layer: 25 loses to three layers of 10, while 30 ties and
  // wins. For lowering buffs the smaller value is the stronger, so -25 loses to -30.
  return Raises(newcomer) ? PercentOfLayers(listed) > newcomer.percentValue
                          : PercentOfLayers(listed) < newcomer.percentValue;
}

}  // namespace

template <class Visit>
void BuffManager::ForEachBuff(Visit visit) {
  struct Listed {
    BuffInfo* buff;
    ActorId id;
  };
  // The enum names 46 kinds, so one buff per direction makes 92 at most.
  std::array<Listed, 96> listed;  // room for two of every kind
  const size_t count = std::min(buffs_.size(), listed.size());
  for (size_t i = 0; i < count; ++i) listed[i] = {buffs_[i], buffs_[i]->Id()};
  for (const auto& [buff, id] : std::span(listed).first(count)) {
    // The object may have gone back to the pool during an earlier visit; then its id no longer
    // matches and it is skipped.
    if (buff->Id() == id) visit(*buff);
  }
}

void BuffManager::InitBuffMgr(ActorAIBase& curActor) {
  // Set before the clearing, since Unlist() needs the actor for every buff it drops.
  actor_ = &curActor;
  ClearBuff();
}

void BuffManager::Unlist(BuffInfo& buff) {
  BattleWorld& world = actor_->world;
  std::erase(buffs_, &buff);
  // The event below and the callers still use the object, so a release must leave its contents in
  // place.
  world.buffPool->Release(buff, world.tick);
  world.Emit({.kind = EventKind::BuffRemoved, .actor = actor_->Id(), .id = buff.buffTempVO->buffId});
}

void BuffManager::ClearBuff() {
  ForEachBuff([this](BuffInfo& buff) {
    Unlist(buff);
    buff.Clear();
  });
}

void BuffManager::RemoveBuff(BuffInfo& bi) {
  // An id of 0 marks a buff already let go, which makes a second removal harmless.
  if (bi.Id() == 0) return;
  // Taken off the list first, so that whatever the buff undoes on the actor no longer finds it
  // among Buffs().
  Unlist(bi);
  bi.RemoveBuff();
}

void BuffManager::HoldBuffRemoveOther(BuffType buffType) {
  ForEachBuff([&](BuffInfo& buff) {
    if (buff.Type() != buffType) RemoveBuff(buff);
  });
}

// A tick may refresh or remove other buffs and so shift the list; the stamp keeps each to one update.
void BuffManager::UpdateBuffEffect() {
  // From the newest to the oldest, so removing the current buff does not move those still to come.
  for (size_t i = buffs_.size(); i-- > 0 && i < buffs_.size();) {
    BuffInfo& buff = *buffs_[i];
    const int32_t tick = actor_->world.tick;
    if (std::exchange(buff.updated_at_, tick) == tick) continue;
    if (buff.HasLeftHalo()) {
      RemoveBuff(buff);
      // Only leaving a halo is offered to the passive skills here; a buff that simply runs out is
      // not.
      actor_->Offer(SkillTriggerConditions::RemoveBuffCount, 1);
    } else if (!buff.UpdateBuff()) {
      RemoveBuff(buff);
    }
  }
}

Ptr<BuffInfo> BuffManager::AddBuff(SkillEffectAI& seAI, int32_t buffId) {
  if (buffId <= 0 || !actor_ || !actor_->IsAvailable()) return nullptr;
  // Halos renew theirs again and again.
  if (!buffs_.empty() && buffs_.back()->buffTempVO->buffId == buffId) {
    buffs_.back()->Renew();
    return buffs_.back();
  }
  const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(buffId, true);
  if (!row || (actor_->isBoss && row->bossImmune == 1)) return nullptr;
  if (const Ptr<BuffInfo> listed = FindRival(*row)) {
    if (listed->buffTempVO->buffId == buffId) {
      // Moved to the end, where the shortcut above finds it at the next renewal.
      std::erase(buffs_, listed.Get());
      buffs_.push_back(listed.Get());
      listed->AddBuff();
      return listed;
    }
    if (IsWeakerBuff(*row, *listed)) return nullptr;
    // The loser goes before the newcomer is set up, so two of the same kind and direction are
    // never listed together.
    RemoveBuff(*listed);
  }
  BuffInfo& buff = actor_->world.buffPool->Take(actor_->world.tick);
  buff.InitBuffInfo(seAI, *row, *actor_);
  buffs_.push_back(&buff);
  return &buff;
}

int32_t BuffManager::RemoveBuff(std::string_view buffIds) {
  int32_t count = 0;
  ForEachBuff([&](BuffInfo& buff) {
    const int32_t matches = CountId(buffIds, buff.buffTempVO->buffId);
    if (matches > 0) RemoveBuff(buff);
    count += matches;
  });
  if (actor_) actor_->Offer(SkillTriggerConditions::RemoveBuffCount, count);
  return count;
}

// A settled buff stays listed, inactive, until one of its kind replaces or restarts it.
int32_t BuffManager::CalcBuff(std::string_view buffIds) {
  int32_t count = 0;
  ForEachBuff([&](BuffInfo& buff) {
    const int32_t matches = CountId(buffIds, buff.buffTempVO->buffId);
    if (matches > 0) buff.CalcBuff();
    count += matches;
  });
  if (actor_) actor_->Offer(SkillTriggerConditions::CalcBuffCount, count);
  return count;
}

void BuffManager::ModifyBuffCount(int32_t buffId, float percent) {
  for (BuffInfo* buff : buffs_) {
    if (buff->buffTempVO->buffId == buffId) buff->ShortenTo(percent);
  }
}

// Where a raising and a lowering buff of the kind are both listed, the one nearer the front is
// returned. StackCount() by type, ConsumeOneBuff() and CheckHaloActive() thus see just that one.
Ptr<BuffInfo> BuffManager::Find(BuffType buffType) const {
  for (BuffInfo* buff : buffs_) {
    if (buff->Type() == buffType) return buff;
  }
  return nullptr;
}

Ptr<BuffInfo> BuffManager::FindRival(const SkillBuffTemplateVO& row) const {
  for (BuffInfo* buff : buffs_) {
    if (buff->Type() == BuffType{row.type} && Raises(*buff->buffTempVO) == Raises(row)) return buff;
  }
  return nullptr;
}

int32_t BuffManager::StackCount(BuffType buffType) const {
  const Ptr<BuffInfo> buff = Find(buffType);
  return buff ? buff->stackNum : 0;
}

int32_t BuffManager::StackCount(int32_t buffId) const {
  for (const BuffInfo* buff : buffs_) {
    if (buff->buffTempVO->buffId == buffId) return buff->stackNum;
  }
  return 0;
}

bool BuffManager::ConsumeOneBuff(BuffType buffType) {
  const Ptr<BuffInfo> buff = Find(buffType);
  // A false result means the last charge is gone, and the buff goes with it.
  if (buff && !buff->ConsumeBuff()) RemoveBuff(*buff);
  return static_cast<bool>(buff);
}

void BuffManager::CheckHaloActive(int32_t conditionType, int32_t param) {
  if (const Ptr<BuffInfo> halo = Find(BuffType::Halo)) halo->CheckHaloActiveCondition(conditionType, param);
}

}  // namespace game::battle
