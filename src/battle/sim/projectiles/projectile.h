#pragma once

#include <vector>

#include "battle/sim/skills/skill_stage.h"

namespace game::battle {

// The ways in which a projectile finds and hits its targets.
enum class Flight : uint8_t { Line, Bounce, LightningChain, Beam, Ground };

// What moves an effect and lands its hits. Each kind of flight is a row of steps in projectile.cpp.
class AttackAIBase {
 public:
  static constexpr float MOVE_SPEED_MIN = 200, MOVE_SPEED_DEFAULT = 2000;

  explicit AttackAIBase(EffectData& holder) : effect_(holder) {}

  bool Launch(Flight kind, ActorAIBase& attackFrom, ActorAIBase* attackTo, SkillEffectAI* stage, float angle);
  void InitLightningChain();  // right after the launch of a chain's first segment
  void Update();
  void Recycle();  // gives back what it holds once its effect has ended

  bool isRunning = false;
  Flight flight = Flight::Line;
  AttackState state = AttackState::AS_CREATE;
  ActorRef actorFrom, actorTo;
  Vec3 posFrom, posTo;
  float moveSpeed = MOVE_SPEED_DEFAULT;
  float totalDistance = 0;

 private:
  struct Steps {
    void (AttackAIBase::*init)(float angle);
    void (AttackAIBase::*move)();
    bool needsStage;
  };
  static const Steps& StepsOf(Flight kind);

  void InitAI(ActorAIBase& attackFrom, ActorAIBase* attackTo, SkillEffectAI* stage);
  void Release();
  void LeaveStage();
  bool MoveToAim();  // returns whether it has arrived
  void Face(Vec3 point);
  void AimAlong(Vec3 direction);
  void Hit(ActorAIBase& target, float dmgAdjust = 1);
  bool IsAtLimit() const { return count_max_ > 0 && count_ >= count_max_; }
  bool CheckInRange(const ActorAIBase& target, bool fromAttacker) const;
  void CollectCandidates(ActorRef except);
  // These two take what they return out of the candidates.
  ActorAIBase* TakeFirstInRange(bool fromAttacker);
  ActorAIBase* GetClosestTarget(Vec3 to);

  // line_shot.cpp
  void InitLine(float angle);
  void MoveLine();
  void HitInPassing();
  bool Penetrates() const;

  // multi_target.cpp
  void InitSeeker();
  void InitBounce(float angle);
  void MoveBounce();
  void BounceOn();
  void InitChain(float angle);
  void StrikeSegment();
  void FollowChain();
  void MoveChain();
  void AttackNextTarget();
  void InitGround(float angle);
  void MoveGround();

  // beam.cpp
  void InitBeam(float angle);
  void AddExtraBeams(ActorAIBase& shooter);
  void MoveBeam();
  void HitWithBeam(ActorAIBase& shooter, ActorAIBase& target);

  EffectData& effect_;
  Shared<SkillEffectAI> stage_;  // null for a normal attack
  SkillSpecialEffect special_effect_{};
  bool targets_heroes_ = false;
  bool jumps_to_next_ = false;
  float timer_ = 0;
  int32_t radius_ = 0;
  int32_t count_ = 0, count_max_ = 0;  // hits, bounces or links
  std::vector<ActorRef> candidates_;
};

}  // namespace game::battle
