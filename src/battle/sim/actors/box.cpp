/*
 * Takes a tappable box from its birth to its removal. Born leads to Idle when its animation is
 * over, and Idle to Disappear when the lifetime runs out. A tap goes through Die instead, which
 * pays out the value and hands over to Disappear at once. The first update in Disappear destroys
 * the actor.
 */
#include "battle/sim/actors/box.h"

#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/world.h"
#include "tables/rows/waves.h"

namespace game::battle {
namespace {

constexpr float kBoxFadeSeconds = 0.5f;  // at the end of its time

}  // namespace

void BoxAI::Init(const SceneBoxTemplateVO& row, Vec3 mark) {
  InitData();
  boxTemp = &row;
  position = mark;
  actorInfo.name = row.assetName;
  actorInfo.myId = row.boxID;
  actorInfo.curHp = actorInfo.maxHp = 1;
  actorInfo.camp = CampType::SceneInteractive;
  actorInfoBackUp = actorInfo;
  actorHeight = 150;
  model = row.resID;
  InitAtt();
  ChangeState(ActorStatus::Born);
}

void BoxAI::OnEnter(ActorStatus state) {
  switch (state) {
    case ActorStatus::Born: PlayEffect(boxTemp->bornEffect); return PlayForState(AniType::Appear);
    case ActorStatus::Idle:
      await_effect_ = PlayEffect(boxTemp->awaitEffect);
      actorAnim.PlayAni(AniType::BattleIdle);
      // Lifetime is in milliseconds and counts from birthTime, so the time spent appearing is
      // taken off: 5000 with 0.8 s gone leaves 4.2 s.
      stateDuration = static_cast<float>(boxTemp->lifetime) / 1000 - (world.Now() - birthTime);
      return;
    case ActorStatus::Die:
      world.effects->PlayEffectRelease(boxTemp->clickEffect, position);  // it outlasts the box
      ChangeState(ActorStatus::Disappear);
      return world.ObtainBox(*this, boxTemp->value);
    default: actorInfo.curHp = 0; return StopEffect(await_effect_);
  }
}

void BoxAI::OnUpdate(ActorStatus state) {
  if (state == ActorStatus::Disappear) return world.DestroyActor(*this);
  // Fully opaque until half a second is left; with 0.2 s left alpha is 0.4.
  if (state == ActorStatus::Idle) alpha = std::min((stateDuration - stateTimer) / kBoxFadeSeconds, 1.0f);
  if (IsStateOver()) ChangeState(state == ActorStatus::Born ? ActorStatus::Idle : ActorStatus::Disappear);
}

}  // namespace game::battle
