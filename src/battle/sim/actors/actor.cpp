/*
 * Holds the behaviour that the actors of a battle share: their values, their timers and a state
 * machine. Tick counts the timers down, lets OnUpdate run the current state, and then moves on to
 * skills, buffs and passive triggers. States change through ChangeState, which runs OnQuit for the
 * old one and OnEnter for the new one. The Be... methods are how outside effects force silence,
 * dizziness or movement on an actor; the moves share forced_point_, so each sets it anew after its
 * change of state.
 */
#include "battle/sim/actors/actor.h"

#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/waves.h"
#include "tables/rules/shares.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr float kConfusionDistance = 60;
constexpr float kAttractionSpeed = 2, kRepelSpeed = 5;  // times the actor's own
constexpr float kEndless = std::numeric_limits<float>::max();

// Where a confused actor stumbles next, on the ground.
Vec3 StumbleFrom(Vec3 place, Random& random) {
  return place + Flat(RandomInSphere(random)) * kConfusionDistance;
}

}  // namespace

ActorAIBase::ActorAIBase(BattleWorld& owner, ActorKind actor_kind) : world(owner), kind(actor_kind) {
  attackerList.reserve(8);
}

ActorAIBase::~ActorAIBase() = default;

void ActorAIBase::InitData() {
  actorInfo = {};
  curState = preState = ActorStatus::Born;
  stateTimer = stateDuration = attackCdTimer = 0;
  dizzyFor = silencedFor = invisibleFor = temptedFor = 0;
  isMeleeCanLock = true;
  isNextHitCritical = isCastingSkill = isHidden = falling_down_ = false;
  attack_index_ = 0;
  alpha = 1;
}

void ActorAIBase::InitAtt() {
  actorAnim.SetModel(model);
  canUpdate = !world.IsEnd();
  // The flag stays set for good, so an actor who returns gets his model and canUpdate back but is
  // not announced as added a second time.
  if (std::exchange(isInited, true)) return;  // reborn
  birthTime = world.Now();
  world.Emit({.kind = EventKind::ActorAdded, .actor = Id(), .id = model, .position = position});
}

void ActorAIBase::ReadMonsterRow(const MonsterTemplateVO& row) {
  ActorInfo& info = actorInfo;
  info.name = row.nameID;
  info.myId = row.monsterID;
  info.camp = isCampHero ? CampType::Hero : CampType::Enemy;
  info.moveSpeed = static_cast<float>(row.moveSpeed);
  info.warning = row.warning;
  info.range = row.range;
  info.colliderRadius = row.colliderRadius;
  info.taunt = row.taunt;
  info.tauntPriority = row.tauntPriority;
  info.curHp = info.maxHp = row.hp;
  info.attack = row.attack;
  info.attackCd = StaticDataCenter::GetTime(row.attackSpeed);
  info.armor = row.armor;
  info.magicResistance = row.magicResistance;
  info.hit = row.hit;
  info.dodge = row.dodge;
  info.crit = row.crit;
  info.critDamage = row.critDamage;
  info.tenacity = row.tenacity;
  info.block = row.block;
  info.blockValue = row.blockValue;
  info.rudov = row.rudov;
  SetType(row.monsterType, row.target);
  for (size_t i = 0; i < keyTimes.size(); ++i) {
    keyTimes[i] = StaticDataCenter::GetFrameTime(row.keyFrames()[i]);
    attackEffectIds[i] = row.attackEffects()[i];
  }
  soundAttack = row.gongji;
  model = row.model;
  // The column is a share of kWholeShare. A 0 and any summon mean the natural size. The height
  // below follows the scale, the collider size does not.
  modelScale = row.scale != 0 && kind != ActorKind::Summon ? static_cast<float>(row.scale) / kWholeShare : 1;
  actorHeight = modelScale * static_cast<float>(row.high);
  actorSize = static_cast<float>(row.colliderRadius);
}

void ActorAIBase::ScaleByEnemyRatios() {
  const BattleValues& values = world.values;
  const auto scale = [](int32_t& value, int64_t percent) {
    // The product is taken in 64 bits and only then cut to the range of the column: 200 at 150
    // percent gives 300.
    value = Saturate<int32_t>(value * percent / 100);
  };
  // Without hit points an enemy could never die, and its wave never end.
  actorInfo.curHp = actorInfo.maxHp = std::max<int64_t>(actorInfo.maxHp * values.enemyHpRatio / 100, 1);
  scale(actorInfo.attack, values.enemyAttackRatio);
  scale(actorInfo.armor, values.enemyArmorRatio);
  scale(actorInfo.magicResistance, values.enemyMagicResistanceRatio);
}

void ActorAIBase::Clear() {
  ClearAttacker();
  buffManager.HoldBuffRemoveOther(BuffType::BanSkill);
  if (invisibleFor > 0) SetHidden(false);
  lastAttackFrom = nullptr;
}

void ActorAIBase::Release() {
  actorInfo.curHp = 0;  // so that ending buffs start no new state
  Clear();
  buffManager.ClearBuff();
}

void ActorAIBase::WinLose(bool isWin) {
  // The final state is entered first, so its clip still starts; after that canUpdate stops Tick
  // from going past the state.
  if (IsAlive()) ChangeState(isWin ? ActorStatus::Win : ActorStatus::Lose);
  canUpdate = false;
}

bool ActorAIBase::IsAlive(SkillTriggerConditions skillCond) const {
  // Skills triggered by a death must run for an actor who is already dead, so that trigger passes
  // for anyone.
  return skillCond == SkillTriggerConditions::OnDie || IsAlive();
}

const ActorList& ActorAIBase::GetEnemyList() const { return isCampHero ? world.monsterList : world.heroList; }
const ActorList& ActorAIBase::GetFriendList() const {
  return isCampHero ? world.heroList : world.monsterList;
}

Shared<WarReportSkill> ActorAIBase::GetSkillReport(int32_t skillId) {
  return world.record->GetSkill(report, skillId);
}

bool ActorAIBase::Offer(SkillTriggerConditions trigger, int32_t value) {
  return skillAI && skillAI->CheckAndPlayPassiveTigger(trigger, value);
}

void ActorAIBase::CheckPassiveTriggerOnManaChange(int32_t max, int32_t crt) {
  // Mana is offered as a share of kWholeShare, multiplied in 64 bits before the division. A
  // maximum of 0 offers nothing, which also avoids dividing by it.
  if (max > 0)
    Offer(SkillTriggerConditions::OnManaMoreThan, Saturate<int32_t>(int64_t{crt} * kWholeShare / max));
}

EffectRef ActorAIBase::PlayEffect(int32_t effectId) {
  return world.effects->PlayEffect(effectId, *this, EffectPlayType::RELEASE);
}

void ActorAIBase::Tick() {
  UpdateTimer();
  OnUpdate(curState);
  if (!canUpdate) return;  // the state has ended this life or the battle
  UpdateSkill();
  buffManager.UpdateBuffEffect();
  // The cast drops the fraction, so 3.9 seconds on one target are offered as 3.
  Offer(SkillTriggerConditions::AttackTime, static_cast<int32_t>(sameTargetTimer));
  Offer(SkillTriggerConditions::IntervalSecond);
}

void ActorAIBase::UpdateTimer() {
  stateTimer += kTickSeconds;
  attackCdTimer = std::max(attackCdTimer - kTickSeconds, 0.0f);
  // A timer may end slightly below 0 and then stays there, so the checks on these ask for `> 0` or
  // `<= 0` and never for exactly 0.
  for (float* timer : {&silencedFor, &dizzyFor, &invisibleFor, &temptedFor}) {
    *timer -= *timer > 0 ? kTickSeconds : 0;
  }
  if (atkTarget) sameTargetTimer += kTickSeconds;
}

void ActorAIBase::UpdateSkill() {
  if (!skillAI) return;
  skillAI->CheckPlayFlySound();
  isCastingSkill = skillAI->UpdateSkill();
  if (IsAvailable()) Offer(SkillTriggerConditions::OnSomeOneHpNotEnough);
}

void ActorAIBase::ChangeState(ActorStatus newState) {
  // A cast cannot be broken off by an attack; the request is dropped and the state goes on.
  if (curState == ActorStatus::CastSkill && newState == ActorStatus::Attack) return;
  // An attack cut short by a cast still costs its full cooldown.
  if (curState == ActorStatus::Attack && newState == ActorStatus::CastSkill)
    attackCdTimer = actorInfo.attackCd;
  // The new state is already in place when OnQuit runs, and the timer is back at 0 before OnEnter.
  preState = std::exchange(curState, newState);
  OnQuit(preState);
  stateTimer = 0;
  OnEnter(curState);
}

void ActorAIBase::OnEnter(ActorStatus state) {
  using enum ActorStatus;
  switch (state) {
    case Idle:
    case AttackIdle:
    case Dizziness:
    case LoseIdle: return PlayForState(AniType::BattleIdle);
    case Move:
    case MovePos:
    case Assault:
    case AssaultBack: return PlayForState(AniType::Run);
    case Attack: return EnterAttack();
    case Disappear: stateDuration = 1; return;
    case CastSkill: return PlayForState(skillAnimType);
    case Win: return PlayForState(AniType::Victory);
    case Lose: return PlayForState(AniType::Defeat);
    case ReachEnd: return PlayForState(AniType::Attack1);
    case BeHurt: return PlayForState(AniType::Hurt);
    case Repel:
    case KnockOff: return PlayForState(AniType::Idle);
    case Confusion:
      PlayForState(AniType::Run);
      // In confusion this point holds the place where it began. Each step is drawn around it and
      // not around the last step, so the actor does not drift away.
      forced_point_ = position;
      nextStepPos = StumbleFrom(forced_point_, world.random);
      return RemoveAttackTarget();
    default: return;
  }
}

void ActorAIBase::OnUpdate(ActorStatus state) {
  using enum ActorStatus;
  const bool exceeded = stateTimer > stateDuration;
  switch (state) {
    case Attack: return UpdateAttack();
    case AttackIdle:
      if (!IsAttackInCD()) return NextAttack();
      if (atkTarget) LookTo(atkTarget->position);
      return;
    case CastSkill:
      // Someone who dies during a cast finishes it first and only then goes over to Die.
      if (exceeded) ChangeState(IsAlive() ? AttackIdle : Die);
      return;
    case Dizziness:
      if (dizzyFor <= 0) ChangeState(AttackIdle);
      return;
    case BeHurt:
      if (exceeded) ChangeState(Idle);
      return;
    case Reborn: return ChangeState(IsAlive() ? AttackIdle : Die);  // only heroes return to life
    case Confusion: return UpdateConfusion();
    case Attraction:
      ForceTo(forced_point_, kAttractionSpeed);
      if (exceeded) ChangeState(AttackIdle);
      return;
    case Repel:
      // A repel has no time limit, so an actor without speed, who would never arrive, has to be
      // let go here.
      if (ForceTo(forced_point_, kRepelSpeed) || actorInfo.moveSpeed <= 0) ChangeState(AttackIdle);
      return;
    case KnockOff: return UpdateKnockOff();
    default: return;
  }
}

void ActorAIBase::OnQuit(ActorStatus state) {
  // A confused actor is put back where the confusion began, however it ends.
  if (state == ActorStatus::Confusion) position = forced_point_;
  if (state != ActorStatus::KnockOff) return;
  falling_down_ = false;
  position.y = knocked_from_.y;  // whatever ends the flight early, nobody stays in the air
}

void ActorAIBase::UpdateConfusion() {
  if (CannotMove()) return;
  LookTo(nextStepPos);
  if (MoveTo(nextStepPos)) nextStepPos = StumbleFrom(forced_point_, world.random);
}

void ActorAIBase::UpdateKnockOff() {
  // Without a positive speed neither end of the flight would be reached, and the state would last
  // for ever.
  const bool stuck = actorInfo.moveSpeed * knock_off_speed_ <= 0;
  if (!ForceTo(falling_down_ ? knocked_from_ : forced_point_, knock_off_speed_) && !stuck) return;
  // The flight has two legs, out to forced_point_ and back to knocked_from_. The first arrival
  // only sets the flag, the second ends the state.
  if (std::exchange(falling_down_, true)) ChangeState(ActorStatus::AttackIdle);
}

void ActorAIBase::LookTo(Vec3 endPos) {
  const Vec3 direction = Flat(endPos - position).Unit();
  // On the same spot there is no direction to take, so the old one is kept.
  if (direction.SquaredLength() > 0) forward = direction;
}

bool ActorAIBase::ForceTo(Vec3 endPos, float speedRatio) {
  // A negative speed counts as 0, so nobody is moved away from the goal. Being less than 1 from it
  // counts as having arrived.
  position = MoveTowards(position, endPos, std::max(actorInfo.moveSpeed * speedRatio, 0.0f) * kTickSeconds);
  return SquaredDistance(position, endPos) < 1;
}

int32_t ActorAIBase::GetDistanceOnPath(const ActorAIBase& target) const {
  return TruncTo<int32_t>(Distance(position, target.position));
}

void ActorAIBase::BeSilence(float dur) {
  // A shorter silence does not cut a longer one: with 5 seconds left, 3 are ignored and 8 replace
  // them. A value of 0 passes the check and ends the silence.
  if (dur > 0 && dur < silencedFor) return;
  silencedFor = dur;
  if (!IsAlive() || !IsInCastSkillState()) return;
  if (skillAI) skillAI->Interrupt();
  ChangeState(ActorStatus::AttackIdle);
}

void ActorAIBase::BeDizziness(float dur) {
  if (dur > 0 && dur < dizzyFor) return;
  dizzyFor = dur;
  if (!IsAlive()) return;
  if (skillAI && IsInCastSkillState()) skillAI->Interrupt();
  ClearAttacker();
  // This also happens for 0, as BeChallenged uses it: a cast is broken off, and the next update
  // finds no dizziness left and returns to AttackIdle.
  ChangeState(ActorStatus::Dizziness);
}

void ActorAIBase::BeChallenged(ActorAIBase& by) {
  BeDizziness(0);
  SetAttackTarget(by);
  is_challenged_ = true;
}

void ActorAIBase::BeTempted(float dur) {
  if (dur > 0 && dur < temptedFor) return;
  temptedFor = dur;
  // A duration of 0 is the call that takes the actor out of the temptation again, with `false` for
  // the team.
  world.ChangeTeam(*this, dur > 0);
}

// The three forced moves leave the dead alone, who would otherwise walk on without hit points.
void ActorAIBase::BeAttraction(Vec3 point, float duration) {
  if (!IsAlive()) return;
  ChangeState(ActorStatus::Attraction);
  stateDuration = duration;
  forced_point_ = point;
}

void ActorAIBase::BeRepel(Vec3 direction, int32_t repelMagnitude) {
  if (repelMagnitude < 1 || !IsAlive()) return;
  ChangeState(ActorStatus::Repel);
  stateDuration = kEndless;
  // The position is read after the change of state, because leaving Confusion or KnockOff may just
  // have moved the actor.
  forced_point_ = position + direction.Unit() * static_cast<float>(repelMagnitude);
}

void ActorAIBase::BeKnockOff(Vec3 point, float speed) {
  if (!IsAlive()) return;
  ChangeState(ActorStatus::KnockOff);
  stateDuration = kEndless;
  // An actor knocked off again in mid-air has been set back to his old height by OnQuit, so the
  // new flight starts from there and not from the air.
  knocked_from_ = position;
  knock_off_speed_ = speed;
  forced_point_ = point;
}

bool ActorAIBase::CannotAttack() const {
  // Temptation is missing here but not in CannotCastSkill: a tempted actor may attack, yet casts
  // no skills. Silence likewise stops only the skills.
  return dizzyFor > 0 || invisibleFor > 0 || curState == ActorStatus::Confusion || targetType == TargetNone;
}

bool ActorAIBase::CannotCastSkill() const {
  return silencedFor > 0 || dizzyFor > 0 || invisibleFor > 0 || temptedFor > 0 ||
         curState == ActorStatus::Confusion;
}

}  // namespace game::battle
