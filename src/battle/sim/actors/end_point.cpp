/*
 * Guards the goal of the monsters and keeps the count of hearts. In a fight, Tick passes moving
 * monsters that are near enough to their own ReachEndPoint, while PlayOnHurt takes the hearts and
 * ends the battle as lost when they run out. The count lives in world.values, which Init fills
 * from the wave data, so a hit on one end point weakens them all.
 */
#include "battle/sim/actors/end_point.h"

#include "battle/sim/actors/monster.h"
#include "battle/sim/geometry.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/world.h"
#include "tables/rows/waves.h"

namespace game::battle {
namespace {

constexpr float kEndPointHeight = 500;
constexpr int32_t kEndPointHurtSound = 10000;
constexpr int32_t kEndPointClickSound = 10001, kEndPointClickSounds = 3;  // the first, and how many
constexpr int32_t kEndPointHurtEffect = 27, kEndPointFallEffect = 28;

}  // namespace

void EndPointAI::Init(const LevelMark& mark) {
  InitData();
  position = mark.position;
  forward = DirectionOfYaw(mark.yaw);
  actorInfo.myId = model = mark.id;
  actorInfo.curHp = world.values.heart = world.waveData.endHP;
  actorInfo.maxHp = world.values.maxHeart = world.waveData.endMaxHP;
  actorInfoBackUp = actorInfo;
  actorHeight = kEndPointHeight;
  world.modifiers->ProcessPveEffect(*this);  // which may add hearts
  // The maximum follows the hearts upward: 22 hearts under a maximum of 20 make it 22.
  world.values.maxHeart = std::max(world.values.maxHeart, world.values.heart);
  InitAtt();
  ChangeState(ActorStatus::Idle);
}

void EndPointAI::Tick() {
  UpdateTimer();
  OnUpdate(curState);
  // Timers and states run on outside a fight, but no monster is taken in.
  if (!world.IsFighting()) return;
  for (ActorAIBase* actor : world.monsterList) {
    if (!actor->IsMoving() ||
        SquaredGroundDistance(actor->position, position) > END_POINT_RANGE * END_POINT_RANGE)
      continue;
    if (auto* monster = actor->As<MonsterAI>()) monster->ReachEndPoint(*this);
  }
}

void EndPointAI::OnUpdate(ActorStatus state) {
  if (state != ActorStatus::Disappear) return ActorAIBase::OnUpdate(state);
  alpha = std::max(1 - stateTimer, 0.0f);
  isHidden = stateTimer > 1;
}

// The tick picks the variant without a random draw: tick 7 gives 7 % 3 = 1 and so sound 10002.
void EndPointAI::OnClick() { world.PlaySound(kEndPointClickSound + world.tick % kEndPointClickSounds); }

bool EndPointAI::PlayOnHurt(int32_t damage) {
  if (damage >= 0) return true;
  int32_t& heart = world.values.heart;
  // Capped at what is left, so hearts never go below zero and the event reports the real loss: 3
  // hearts hit by -5 lose 3.
  const int32_t lost = std::min(heart, -damage);
  heart -= lost;
  world.PlaySound(kEndPointHurtSound);
  world.Emit({.kind = EventKind::EndPointHurt, .actor = Id(), .value = lost});
  const bool stands = heart > 0;
  if (!stands) world.WinLose(false);
  ChangeState(stands ? ActorStatus::BeHurt : ActorStatus::Disappear);
  PlayEffect(stands ? kEndPointHurtEffect : kEndPointFallEffect);
  return stands;
}

}  // namespace game::battle
