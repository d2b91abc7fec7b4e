/*
 * Runs a device of the level in a cycle of TriggerReady, TriggerCast and TriggerCD. StartBattle
 * enters the cycle, ready or cooling down as its row says. A tap or a condition tested each tick
 * then starts the cast, whose skill is played on entering the state. When its casts are used up,
 * Clear takes it out of the cycle. A single effect shows the current state and is replaced as the
 * state changes.
 */
#include "battle/sim/actors/interactive.h"

#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/report.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "protocol/war.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {

InteractiveAI::InteractiveAI(BattleWorld& owner) : ActorAIBase(owner, kKind) {
  skillAI = std::make_unique<SkillAIInteractive>(*this);
}

void InteractiveAI::Init(const SceneInteractiveTemplateVO& row, const LevelMark& mark) {
  InitData();
  sceneInteractiveTemp = &row;
  position = mark.position;
  forward = DirectionOfYaw(mark.yaw);
  actorInfo.name = row.name;
  actorInfo.myId = row.sceneID;
  actorInfo.curHp = actorInfo.maxHp = 1;
  actorInfo.camp = CampType::SceneInteractive;
  actorInfo.warning = row.castRange;
  actorInfoBackUp = actorInfo;
  model = row.showID;
  skillAI->InitSkillData();
  InitAtt();
  // The same pair as in OnEnter, effect2 for ready and effect1 for cooling down, so the player
  // sees the state before the battle starts.
  ShowEffect(row.BeginIsAbled != 0 ? row.effect2 : row.effect1);
}

void InteractiveAI::StartBattle() {
  ChangeState(sceneInteractiveTemp->BeginIsAbled == 1 ? ActorStatus::TriggerReady : ActorStatus::TriggerCD);
}

void InteractiveAI::Tick() {
  UpdateTimer();
  OnUpdate(curState);
  UpdateSkill();
}

// Leaves it in Born, where it takes no taps and OnUpdate does nothing, until StartBattle is called
// again.
void InteractiveAI::Clear() {
  StopEffect(effect_);
  castedTimes = 0;
  canUpdate = false;
  ChangeState(ActorStatus::Born);
}

bool InteractiveAI::AcceptsClick() const {
  return sceneInteractiveTemp->triggerType == TriggerClick && curState == ActorStatus::TriggerReady;
}

Shared<WarReportSkill> InteractiveAI::GetSkillReport(int32_t skillId) {
  return world.record->GetInteractSkill(skillId);
}

void InteractiveAI::ShowEffect(int32_t effectId) {
  StopEffect(effect_);
  effect_ = PlayEffect(effectId);
}

void InteractiveAI::OnEnter(ActorStatus state) {
  const SceneInteractiveTemplateVO& row = *sceneInteractiveTemp;
  switch (state) {
    case ActorStatus::TriggerReady: return ShowEffect(row.effect2);
    case ActorStatus::TriggerCD:
      stateDuration = StaticDataCenter::GetTime(row.cooldown);
      return ShowEffect(row.effect1);
    case ActorStatus::TriggerCast:
      ++castedTimes;
      stateDuration = StaticDataCenter::GetTime(row.effectLastTime);
      // The passive route is taken only if no active skill could be played.
      if (!skillAI->PlayActiveSkill(position)) Offer(SkillTriggerConditions::Always);
      return StopEffect(effect_);
    default: return;
  }
}

void InteractiveAI::OnUpdate(ActorStatus state) {
  using enum ActorStatus;
  const SceneInteractiveTemplateVO& row = *sceneInteractiveTemp;
  if (state == TriggerCD && IsStateOver()) return ChangeState(TriggerReady);
  if (state == TriggerReady && row.triggerType == TriggerCondition && ConditionHolds())
    return ChangeState(TriggerCast);
  if (state != TriggerCast || stateTimer <= stateDuration) return;
  // Zero means no limit. With 3, the third cast ends in Clear instead of another cooldown.
  if (row.triggerTimes != 0 && castedTimes >= row.triggerTimes) return Clear();
  ChangeState(TriggerCD);
}

bool InteractiveAI::ConditionHolds() const {
  using enum SceneInteractiveTriggerConditions;
  const auto condition =
      static_cast<SceneInteractiveTriggerConditions>(sceneInteractiveTemp->triggerCondition);
  const auto any_of = [&](const ActorList& side) {
    return std::any_of(side.begin(), side.end(), [&](const ActorAIBase* actor) {
      // Relies on the order of the enum: the conditions about casting must all come from
      // OnHaveAICastMagic onwards. They ignore distance, so a caster anywhere on the list counts.
      const bool asks_for_cast = condition >= OnHaveAICastMagic;
      if (asks_for_cast) return actor->IsInCastSkillState();
      // Measured to the edge of the actor: with a warning range of 300 and a collider radius of
      // 50, it triggers below 350.
      return Distance(actor->position, position) <
             static_cast<float>(actorInfo.warning + actor->actorInfo.colliderRadius);
    });
  };
  switch (condition) {
    case OnHaveAI:
    case OnHaveAICastMagic: return any_of(world.monsterList);
    case OnHavePlayer:
    case OnHavePlayerCastMagic: return any_of(world.heroList);
    case OnHaveAIOrPlayer:
    case OnHaveAIOrPlayerCastMagic: return any_of(world.monsterList) || any_of(world.heroList);
    case OnHaveAIAndPlayer:
    case OnHaveAIAndPlayerCastMagic: return any_of(world.monsterList) && any_of(world.heroList);
    // An unknown condition never holds, so such a device stays ready without casting.
    default: return false;
  }
}

}  // namespace game::battle
