/*
 * Runs a called unit from its appearance to its end. Init adds a share of the caller's stats to
 * those of the unit's own row and fixes the ground point that the unit is tied to. It then waits,
 * fights and, if it is a melee unit, walks back to that point. UpdateTimer works beside the states
 * and removes the unit when its time is up or, for a shadow, when its caller is gone.
 */
#include "battle/sim/actors/summon.h"

#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/report.h"
#include "battle/sim/saturate.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr float kSummonFallSpeed = 500;

}  // namespace

SummonAI::SummonAI(BattleWorld& owner) : ActorAIBase(owner, kKind) {
  skillAI = std::make_unique<SkillAIBoss>(*this);
}

SummonAI::~SummonAI() = default;

void SummonAI::Init(const MonsterTemplateVO& row, const SkillEffectTemplateVO& stage, Vec3 birth,
                    ActorAIBase& caller) {
  InitData();
  enemyTemp = &row;
  summoner = caller;
  position = birth;
  // The birth point may lie in the air; this is the ground below it, which melee units return to
  // and from which their range of movement is measured.
  brithPos = {birth.x, 0, birth.z};
  forward = caller.forward;
  lifeTime = StaticDataCenter::GetTime(stage.duration);
  follows_summoner_ = static_cast<SkillEffectPoint>(stage.type) == SkillEffectPoint::SummonShadow;
  report_monster_ = world.record->GetSummon(row.monsterID);
  CountUp(report_monster_->monsterCount);
  report = report_monster_->reportActor;
  ReadMonsterRow(row);
  actorInfo.mobile = row.warning;
  // The caller's backup is used instead of its current stats. The unit's own backup follows, so
  // that it holds the shares as well.
  AddShareOf(caller.actorInfoBackUp, stage);
  actorInfoBackUp = actorInfo;
  buffManager.InitBuffMgr(*this);
  skillAI->InitSkillData();
  InitAtt();
  ChangeState(ActorStatus::Born);
}

void SummonAI::AddShareOf(const ActorInfo& caller, const SkillEffectTemplateVO& stage) {
  const float share = StaticDataCenter::GetPercent(stage.percentValue);
  const auto with_share = [&](auto attribute) {
    return share * static_cast<float>(caller.*attribute) + static_cast<float>(actorInfo.*attribute);
  };
  // With a share of one half, a caller of 1000 hp and a row of 200 hp give 700.
  actorInfo.curHp = actorInfo.maxHp = TruncTo<int64_t>(with_share(&ActorInfo::maxHp));
  // The second percent scales the sum, not just the caller's part: a row of 40, half of a caller's
  // 100 and a factor of 2 make 180.
  actorInfo.attack =
      TruncTo<int32_t>(StaticDataCenter::GetPercent(stage.percentValue2) * with_share(&ActorInfo::attack));
  actorInfo.armor = TruncTo<int32_t>(with_share(&ActorInfo::armor));
  actorInfo.magicResistance = TruncTo<int32_t>(with_share(&ActorInfo::magicResistance));
  for (const auto chance :
       {&ActorInfo::hit, &ActorInfo::dodge, &ActorInfo::crit, &ActorInfo::critDamage, &ActorInfo::tenacity,
        &ActorInfo::block, &ActorInfo::blockValue, &ActorInfo::rudov}) {
    // These are added in full, without the share: 5 of its own and 10 of the caller's make 15.
    CountUp(actorInfo.*chance, caller.*chance);
  }
}

void SummonAI::UpdateTimer() {
  ActorAIBase::UpdateTimer();
  // Once it is dying or fading the clock stands still, so the end below is not started a second
  // time.
  if (curState == ActorStatus::Die || curState == ActorStatus::Disappear) return;
  lifeTime -= kTickSeconds;
  const bool orphaned = follows_summoner_ && !(summoner && summoner->IsAlive());
  if (lifeTime > 0 && !orphaned) return;
  // Time running out leads straight to Disappear, without the death clip.
  actorInfo.curHp = 0;
  ChangeState(ActorStatus::Disappear);
}

void SummonAI::OnEnter(ActorStatus state) {
  switch (state) {
    case ActorStatus::Born: return PlayForState(AniType::Appear);
    case ActorStatus::Idle: return PlayForState(AniType::Idle);
    case ActorStatus::Die: PlayForState(AniType::Death1); return Clear();
    default: return ActorAIBase::OnEnter(state);
  }
}

void SummonAI::OnUpdate(ActorStatus state) {
  using enum ActorStatus;
  switch (state) {
    case Born:
    case Die:
      if (IsStateOver()) ChangeState(state == Born ? Idle : Disappear);
      return;
    case Idle:
      // It looks for enemies only on the ground. The clamp below reaches exactly 0, so the
      // comparison holds after a fall.
      if (position.y == 0) LookingForEnemy();
      position.y = std::max(position.y - kSummonFallSpeed * kTickSeconds, 0.0f);
      return;
    case Assault: return UpdateAssault();
    case AssaultBack:
      // An enemy met on the way back takes precedence over going home.
      if (LookingForEnemy()) return;
      LookTo(brithPos);
      if (MoveTo(brithPos)) ChangeState(Idle);
      return;
    case Disappear:
      alpha = std::max(1 - stateTimer / stateDuration, 0.0f);
      if (stateTimer > stateDuration) world.DestroyActor(*this);
      return;
    default: return ActorAIBase::OnUpdate(state);
  }
}

bool SummonAI::AttackOrAssault() {
  // A melee unit accepts a target only within its range of movement around brithPos, or it would
  // be drawn away from its post. One that it can strike from where it stands is accepted in any
  // case.
  const bool reachable =
      IsTargetInAlertRange(*atkTarget, 0) && (!isMelee || IsTargetInMobileRange(*atkTarget, brithPos));
  if (reachable || CanStrike()) return ActorAIBase::AttackOrAssault();
  RemoveAttackTarget();
  return false;
}

void SummonAI::UpdateAssault() {
  if (CheckTargetAvailable(ASSAULT_MORE_RANGE)) {
    // The step comes before the check, so a target is judged from the unit's new position.
    ChaseTarget();
    if (isMelee ? IsTargetInMobileRange(*atkTarget, brithPos) : IsTargetInAttackRange()) {
      if (CanStrike()) ChangeState(ActorStatus::Attack);
      return;
    }
    // The target is out of bounds, so it is dropped and another is sought on the same tick.
    RemoveAttackTarget();
  }
  if (!LookingForEnemy()) ChangeState(isMelee ? ActorStatus::AssaultBack : ActorStatus::Idle);
}

void SummonAI::ReportDie() {
  ActorAIBase::ReportDie();
  world.record->ReportLifeTime(*report_monster_, world.Now() - birthTime);
}

}  // namespace game::battle
