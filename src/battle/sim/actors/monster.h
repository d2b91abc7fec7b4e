#pragma once

#include "battle/sim/actors/walker.h"
#include "battle/sim/effects/effect_types.h"

namespace game {
struct WarReportMonster;
}

namespace game::battle {

class EndPointAI;

// An enemy: it walks its road, fights the heroes in its way and takes hearts at the end point.
class MonsterAI : public PathWalker {
 public:
  static constexpr ActorKind kKind = ActorKind::Monster;

  explicit MonsterAI(BattleWorld& owner);
  ~MonsterAI() override;

  void Init(const MonsterTemplateVO& row, int32_t birthDelay);
  void StartBattle() override;
  void Clear() override;
  void CastSkill(AniType type, SkillManager& skill) override;
  void ModifyPathAndPos(const SkillEffectTemplateVO& stage) override;
  void HangOver() override;
  bool CanAttack(const ActorAIBase& targetActor) const override;
  void ReachEndPoint(EndPointAI& endPoint);
  void ShiftShape() { shapeShift = 1; }
  bool IsCharging() const { return pre_cast_time_ > 0; }  // shows a cast bar
  float ChargeProgress() const { return IsCharging() ? std::min(stateTimer / pre_cast_time_, 1.0f) : 0; }

  ActorRef summoner;
  int32_t killRes = 0, killMana = 0, shapeShift = 0;
  int32_t whenDeathAdditionCoin = 0, underAttackSkillType = 0;  // promised by the hit in progress

 private:
  enum class CastPart { Whole, A, B, C };  // a clip in parts: raises, holds while it casts, and ends

  void OnEnter(ActorStatus state) override;
  void OnUpdate(ActorStatus state) override;
  void OnQuit(ActorStatus state) override;
  bool AttackOrAssault() override;
  bool CanWalkTo(const ActorAIBase& target) const override;
  void HandleAfterHurt() override { whenDeathAdditionCoin = underAttackSkillType = 0; }
  void ReportDie() override;

  void BuildActorInfo();
  void UpdateIdle();
  void UpdateMove();
  void EnterPortal();
  void UpdatePortal();
  void QuitPortal();
  void EndPortal();
  void UpdateHang();
  void UpdateMovePos();
  void UpdateAssault();
  void UpdateReachEnd();
  void MoveOver(EndPointAI* endPoint);  // its way is over: it takes hearts and leaves
  void EnterDie();
  void UpdateDie();
  void UpdateDisappear();
  void EndSlowMotion();
  void EnterCastSkill();
  void UpdateCastSkill();
  void EndCharge();

  Shared<WarReportMonster> report_monster_;
  EffectRef cast_warning_;
  ActorRef passed_;  // a hero to whom it pays no heed until he comes for it
  float birth_idle_time_ = 0, pre_cast_time_ = 0;
  float portal_speed_ = 0, portal_start_time_ = 0;
  CastPart cast_part_ = CastPart::Whole;
  bool portal_arrived_ = false, slows_time_ = false;
};

}  // namespace game::battle
