#pragma once

#include "battle/sim/actors/walker.h"
#include "battle/sim/level.h"

namespace game::battle {

// The ally whom the player escorts or guards. The end of its path and its death both end the battle.
class NpcAI : public PathWalker {
 public:
  static constexpr ActorKind kKind = ActorKind::Npc;

  explicit NpcAI(BattleWorld& owner);

  void Init(const MonsterTemplateVO& row, const LevelMark& mark);
  void StartBattle() override;
  void CastSkill(AniType type, SkillManager& skill) override;

 private:
  void OnEnter(ActorStatus state) override;
  void OnUpdate(ActorStatus state) override;
  bool TryMove();
  void UpdateAssault();
};

}  // namespace game::battle
