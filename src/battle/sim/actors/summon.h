#pragma once

#include "battle/sim/actors/actor.h"

namespace game {
struct WarReportMonster;
}

namespace game::battle {

// A unit that a hero's skill calls for a while. It fights around the point where it appeared.
class SummonAI : public ActorAIBase {
 public:
  static constexpr ActorKind kKind = ActorKind::Summon;

  explicit SummonAI(BattleWorld& owner);
  ~SummonAI() override;

  void Init(const MonsterTemplateVO& row, const SkillEffectTemplateVO& stage, Vec3 birth,
            ActorAIBase& caller);

  Ptr<const MonsterTemplateVO> enemyTemp;
  ActorRef summoner;
  Vec3 brithPos;
  float lifeTime = 0;  // seconds left

 private:
  void UpdateTimer() override;
  void OnEnter(ActorStatus state) override;
  void OnUpdate(ActorStatus state) override;
  bool AttackOrAssault() override;
  void ReportDie() override;
  void AddShareOf(const ActorInfo& caller, const SkillEffectTemplateVO& stage);
  void UpdateAssault();

  Shared<WarReportMonster> report_monster_;
  bool follows_summoner_ = false;
};

}  // namespace game::battle
