#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "battle/sim/actors/actor_info.h"
#include "battle/sim/buffs/buff_type.h"
#include "engine/base/shared.h"

namespace game {
struct SkillBuffTemplateVO;
}  // namespace game

namespace game::battle {

class ActorAIBase;
class BuffInfo;
class SkillEffectAI;

// The buffs of one actor: of each kind at most one that raises its value and one that lowers it, which act
// side by side. Lists of ids are texts like "101|102".
class BuffManager {
 public:
  BuffManager() { buffs_.reserve(8); }

  void InitBuffMgr(ActorAIBase& curActor);  // until then it refuses every buff
  void ClearBuff();                         // drops all buffs without undoing them
  void UpdateBuffEffect();
  void HoldBuffRemoveOther(BuffType buffType);  // removes all others

  Ptr<BuffInfo> AddBuff(SkillEffectAI& seAI, int32_t buffId);  // null if the actor refuses it
  void RemoveBuff(BuffInfo& bi);
  // Both return the number of matches and offer it to the passive skills.
  int32_t RemoveBuff(std::string_view buffIds);
  int32_t CalcBuff(std::string_view buffIds);           // settles them: all their ticks act at once
  void ModifyBuffCount(int32_t buffId, float percent);  // leaves so large a share of its ticks

  std::span<BuffInfo* const> Buffs() const { return buffs_; }  // in order of arrival
  Ptr<BuffInfo> Find(BuffType buffType) const;
  // Both return the number of layers.
  int32_t StackCount(BuffType buffType) const;
  int32_t StackCount(int32_t buffId) const;
  bool ConsumeOneBuff(BuffType buffType);  // uses up a charge; returns whether there was one
  void CheckHaloActive(int32_t conditionType,
                       int32_t param);  // a halo that waits for this acts `param` times

  // The steps of a hit: buff_damage.cpp. A null stage means a normal attack.
  void CheckCounterAttack(ActorAIBase& actor, float damage, AttackProperty attackProperty);
  // A buff of this type heals somebody by a share of the damage. The attacker may be gone.
  void HealFromHit(float damage, ActorAIBase* actorFrom, ActorAIBase& actorTo, BuffType buffType);
  // Each returns the damage as the actor's buffs of one kind change it:
  float ModifyHurtByRange(const ActorAIBase& actorFrom, const ActorAIBase& actorTo, float damage) const;
  float ModifyHurt(AttackProperty attackProperty, float damage) const;      // by physical or magic attacks
  float IncreaseHurt(float damage, const SkillEffectAI* skillEffAI) const;  // by attacks or kinds of skills
  float ReduceHurt(float damage, const SkillEffectAI* skillEffAI) const;
  float ReduceHurtByHeroType(float damage, const ActorAIBase& attackFrom) const;  // from some kinds of heroes
  float ReduceHurtByRange(float damage) const;  // all of it, whatever the buff's name says
  void TransportDamageToConnection(float damage);

 private:
  // Visits the buffs listed now that are still listed at their turn; `visit` may change the list.
  template <class Visit>
  void ForEachBuff(Visit visit);
  void Unlist(BuffInfo& buff);
  template <class Share>
  float SumOf(BuffType type, Share share) const;                  // over the buffs of the kind
  Ptr<BuffInfo> FindRival(const SkillBuffTemplateVO& row) const;  // of its kind and direction

  Ptr<ActorAIBase> actor_;
  std::vector<BuffInfo*> buffs_;
};

}  // namespace game::battle
