#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "battle/sim/actors/actor_info.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/effects/animation.h"
#include "battle/sim/effects/effect_types.h"
#include "battle/sim/handle.h"
#include "battle/sim/paths/positioning.h"
#include "engine/base/math.h"

namespace game {
struct MonsterTemplateVO;
struct SkillEffectTemplateVO;
struct skinTemplateVO;
struct WarReportActor;
struct WarReportSkill;
}  // namespace game

namespace game::battle {

class BattleWorld;
class BuffInfo;
class SkillAIBase;
class SkillEffectAI;
class SkillManager;
enum class SkillTriggerConditions : int32_t;
enum class SkillType : int32_t;

enum class ActorKind : uint8_t { Hero, Monster, Npc, Summon, EndPoint, Box, Interactive };

using ActorList = std::vector<ActorAIBase*>;

// A unit of the battle. The world owns it and gives it a new life, and a new Id(), each time it leaves the
// pool.
class ActorAIBase : public Pooled {
 public:
  static constexpr int32_t ATTACK_MORE_RANGE = 1000;
  static constexpr int32_t ASSAULT_MORE_RANGE = 20;
  static constexpr int32_t TargetNone = 0, TargetMelee = 1, TargetRange = 2, TargetBoth = 3;

  ActorAIBase(BattleWorld& world, ActorKind kind);
  virtual ~ActorAIBase();

  // This actor as a HeroAI, a MonsterAI and so on; null when it is something else.
  template <class T>
  T* As() {
    return kind == T::kKind ? static_cast<T*>(this) : nullptr;
  }
  template <class T>
  const T* As() const {
    return kind == T::kKind ? static_cast<const T*>(this) : nullptr;
  }

  // Life cycle and states.
  virtual void StartBattle() {}
  virtual void Tick();
  virtual void Clear();
  virtual bool AcceptsClick() const { return false; }
  virtual void OnClick() {}
  void WinLose(bool isWin);  // the fight is over: takes its last pose
  void ChangeState(ActorStatus newState);
  bool IsAlive() const { return actorInfo.curHp > 0 && curState != ActorStatus::Disappear; }
  bool IsAlive(SkillTriggerConditions skillCond) const;  // a skill cast at death needs no life
  bool IsAvailable() const { return isInited && invisibleFor <= 0 && IsAlive(); }
  bool IsInCastSkillState() const { return curState == ActorStatus::CastSkill; }
  bool IsMoving() const { return curState == ActorStatus::Move; }
  // Hits may change these lists: walk a Snapshot of them where the walk can hurt, summon or tempt.
  const ActorList& GetEnemyList() const;
  const ActorList& GetFriendList() const;

  // Skills.
  virtual void CastSkill(AniType, SkillManager&) {}
  virtual bool CanUseSkill(int32_t skillId) const { return skillId > 0; }
  virtual void ModifyPathAndPos(const SkillEffectTemplateVO&) {}  // puts it on another path
  // Its summoner, who has carried it so far, sets it down.
  virtual void HangOver() { ChangeState(ActorStatus::AttackIdle); }
  virtual Shared<WarReportSkill> GetSkillReport(int32_t skillId);
  // Offers an event to the passive skills; returns whether one fired.
  bool Offer(SkillTriggerConditions trigger, int32_t value = 0);
  void CheckPassiveTriggerOnManaChange(int32_t max, int32_t crt);

  // Facing and movement.
  void LookTo(Vec3 endPos);
  bool MoveTo(Vec3 endPos) { return ForceTo(endPos, 1); }  // returns whether it has arrived
  bool ForceTo(Vec3 endPos, float speedRatio);
  bool IsOnPosition(Vec3 pos) const { return (pos - position).SquaredLength() < actorSize * actorSize; }
  virtual int32_t GetDistanceOnPath(const ActorAIBase& target) const;
  Vec3 Center() const { return position + Vec3(0, actorHeight / 2, 0); }
  Vec3 Head() const { return position + Vec3(0, actorHeight, 0); }

  // Targeting.
  void SetType(int32_t type, int32_t target);
  bool CheckCanAttackType(bool targetIsMelee) const;
  bool IsTargetInAlertRange(const ActorAIBase& actor, int32_t moreRange) const;
  bool IsTargetInAttackRange() const;
  bool IsTargetInMobileRange(const ActorAIBase& actor, Vec3 center) const;
  bool IsTargetInAttackDirection() const;
  virtual bool CanAttack(const ActorAIBase& targetActor) const;
  int64_t GetTargetPriority(const ActorAIBase& target) const;
  bool FindNewTarget();
  bool LookingForEnemy();  // goes for its target or a new one; false where there is none
  bool CheckTargetAvailable(int32_t moreRange);  // gives the target up when it is out of reach
  ActorAIBase* attackTarget() const { return atkTarget.Get(); }
  bool StandsOff() const;  // has long had this target, and nobody else fights it
  void SetAttackTarget(ActorAIBase& actor);
  void RemoveAttackTarget();
  void ClearAttacker();
  void RemoveMeleeAttacker();
  bool IsAttackInCD() const;

  // Damage and cure, run on the target. They return the amount.
  int32_t CalculateAttackDamage(ActorAIBase& attackFrom, int32_t hitEffectId);
  int32_t CalculateSkillDamage(ActorAIBase& attackFrom, SkillEffectAI& stage, float dmgAdjust,
                               bool playEffect);
  int32_t CalculateBuffDamage(BuffInfo& buffInfo, float damage);
  int32_t CalculateCure(float cureNum, SkillEffectAI& stage, bool playEffect);
  int32_t CalculateBuffCure(BuffInfo& buffInfo, float cureNum);
  void Hurt(ActorAIBase* attackFrom, float damage);  // the attacker may be gone
  void Cure(int32_t value) { actorInfo.ModifyHp(value); }
  float AttackDamage(const ActorAIBase&) const { return static_cast<float>(actorInfo.attack); }
  // These draw a random number. `rate` is what lowers the chance.
  bool RollDodge(int32_t rate);
  bool RollParry(int32_t rate);
  bool RollCrit(int32_t rate);
  void MakeNextHitCritical(bool critical) { isNextHitCritical = critical; }
  int32_t StackCountOfFirst(std::string_view buffSet) const;  // of the listed buffs that it has
  void ShowDamageNumber(int32_t damage, bool isCrit, bool isParry, const ActorAIBase* attackFrom = nullptr);
  void PlayHitEffect(int32_t effectId, bool playHitEffect);
  void PlayHealEffect(int32_t effectId, bool playHealEffect);

  // Control effects; durations are seconds.
  void BeSilence(float dur);
  void BeDizziness(float dur);
  void BeChallenged(ActorAIBase& by);  // drops everything and fights him for as long as it can reach him
  void BeTempted(float dur);
  void BeInvisible(bool invisible, float dur) { invisibleFor = invisible ? dur : 0; }
  void SetHidden(bool hidden) { isHidden = hidden; }
  void BeAttraction(Vec3 point, float duration);
  void BeRepel(Vec3 direction, int32_t repelMagnitude);
  void BeKnockOff(Vec3 point, float speed);
  bool CannotMove() const { return dizzyFor > 0; }
  bool CannotAttack() const;
  bool CannotCastSkill() const;

  // What others ask of each one in a crowd comes first, side by side, and then what its own tick needs.
  BattleWorld& world;
  const ActorKind kind;
  bool isCampHero = false, isBoss = false, isMelee = false;
  bool isInited = false, canUpdate = false, isCastingSkill = false;
  Vec3 position;
  ActorStatus curState = ActorStatus::Born;
  float invisibleFor = 0;  // seconds in which nobody can target it; the next three count them too
  ActorInfo actorInfo;
  float dizzyFor = 0, silencedFor = 0, temptedFor = 0;
  float stateTimer = 0, stateDuration = 0;
  float attackCdTimer = 0, sameTargetTimer = 0;
  int32_t targetType = TargetNone;
  ActorRef atkTarget;
  Vec3 forward{0, 0, -1};  // flat, of length 1
  float actorHeight = 0;
  AnimationController actorAnim;
  BuffManager buffManager;
  std::unique_ptr<SkillAIBase> skillAI;  // null for boxes and end points

  ActorInfo actorInfoBackUp;  // without what buffs have changed
  ActorStatus preState = ActorStatus::Born;
  ActorType attackType{};
  AttackProperty attackProperty{};
  ActorRef lastAttackFrom;
  std::vector<ActorRef> attackerList;
  int32_t tauntCount = 0;  // the melee fighters who have locked on to it
  bool isMeleeCanLock = true, isNextHitCritical = false;
  int32_t sameTargetAtkCounter = 0, attackCounter = 0, killedByMe = 0;
  ActorId targetID = 0;       // whom the running laser hits
  int32_t attackEffects = 0;  // the effect of the attack in progress
  Vec3 guardPosition, nextStepPos;
  PositioningDataList dataList;  // the slots taken around this actor
  PositioningData posingData;    // its own slot around its target

  Shared<WarReportActor> report;  // null where the actor is not reported

  // Looks.
  int32_t model = 0;
  Ptr<const skinTemplateVO> skinTemp;
  float modelScale = 1, actorSize = 0, alpha = 1;
  bool isHidden = false;

 protected:
  friend class BattleWorld;

  void InitData();
  void InitAtt();
  virtual void Release();  // the life is over
  void ReadMonsterRow(const MonsterTemplateVO& row);
  void ScaleByEnemyRatios();
  void PlayForState(AniType type) { stateDuration = actorAnim.PlayAni(type); }
  EffectRef PlayEffect(int32_t effectId);
  bool IsStateOver() const { return stateTimer >= stateDuration; }
  bool CanStrike() const { return IsTargetInAttackRange() && IsTargetInAttackDirection(); }
  void UpdateSkill();
  void ChaseTarget();
  void FreeSlot();
  virtual void UpdateTimer();
  // Subclasses handle the states that they replace and pass the others on.
  virtual void OnEnter(ActorStatus state);
  virtual void OnUpdate(ActorStatus state);
  virtual void OnQuit(ActorStatus state);
  virtual bool AttackOrAssault();
  virtual bool CanWalkTo(const ActorAIBase&) const { return true; }  // in a straight line
  virtual void NextAttack();
  virtual void HandleAfterHurt() {}
  virtual void ReportDie();

  std::array<float, 3> keyTimes{};  // the hit moments of the three attack animations
  std::array<int32_t, 3> attackEffectIds{};
  int32_t soundAttack = 0;
  float attackKeyframeTime = 0, birthTime = 0;
  bool attackCasted = false;  // the attack in progress has hit or shot
  AniType skillAnimType{};

 private:
  struct Hit {
    float damage;
    bool isCrit = false, isParry = false;
  };

  void EnterAttack();
  void PrepareNormalAttack();
  void UpdateAttack();
  void PlayAttackEffect();
  void UpdateConfusion();
  void UpdateKnockOff();
  bool CanBeHit() const;
  bool RollWithLuck(int32_t probability, int32_t max, int32_t& luck);
  bool Dodges(ActorAIBase& attackFrom);
  float TakeThroughBuffs(float damage, AttackProperty property, SkillEffectAI* stage);
  Hit RollHit(ActorAIBase& attackFrom, float damage);
  void Deal(ActorAIBase& attackFrom, float damage);
  bool ShowsSkillHit(const ActorAIBase& attackFrom, const SkillEffectAI& stage) const;
  void CountAsNormalAttack(SkillEffectAI& stage);
  void CheckPassiveTriggerAfterHurt(ActorAIBase* attackFrom, Hit hit, SkillType skillType);
  int32_t TakeCure(float amount, bool isCrit);
  void ReportNormalHit(ActorAIBase& attackFrom, Hit hit, int32_t value);
  void ReportBeSkill(bool isCrit, int32_t value);

  int32_t attack_index_ = 0;
  int32_t dodge_luck_ = 0, parry_luck_ = 0, crit_luck_ = 0;
  Vec3 forced_point_;  // where a pull, a push or a knock-off leads, and the home of confused wandering
  Vec3 knocked_from_;
  float knock_off_speed_ = 0;
  bool falling_down_ = false;
  bool is_challenged_ = false;     // by its target
  bool holds_melee_lock_ = false;  // as counted by the target, whose type a buff may change meanwhile
};

}  // namespace game::battle
