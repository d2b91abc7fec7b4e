#pragma once

#include <vector>

#include "battle/sim/actors/actor.h"
#include "battle/sim/commands.h"
#include "battle/sim/effects/effect_types.h"

namespace game {
struct HeroAttributeBean;
struct HeroSkillTemplateVO;
struct HeroTemplateVO;
}  // namespace game

namespace game::battle {

struct TowerCtrl;

// A hero on a post. A ranged one fights from the post, a melee one from a guard position near it.
class HeroAI : public ActorAIBase {
 public:
  static constexpr ActorKind kKind = ActorKind::Hero;
  static constexpr int32_t MOVE_RANGE_TOLERANCE = 100;
  static constexpr float GUARD_RANGE = 10;

  explicit HeroAI(BattleWorld& owner);

  void Init(int32_t heroEntry, const TowerCtrl& post);
  void StartBattle() override;
  void Clear() override;
  void CastSkill(AniType type, SkillManager& skill) override;
  bool CanUseSkill(int32_t skillId) const override;
  bool CanAttack(const ActorAIBase& targetActor) const override;

  void LevelUp();
  bool CanLevelUp() const { return IsAlive() && !isLevelUp; }
  int32_t GetLevelUpRes() const;
  int32_t GetHeroSellGold() const;
  Refusal CheckAssemblePos(Vec3 newGuardPos) const;
  Refusal SetAssemblePos(Vec3 newGuardPos, bool force);
  Refusal CheckActiveSkill() const;
  const HeroAttributeBean& GetHeroAttributeBean() const;

  int32_t entry = 0;  // in BattleSetup::heroes
  int64_t playerKey = 0, heroKey = 0;
  int32_t heroLevel = 0;
  Ptr<const HeroTemplateVO> heroTemp;
  Ptr<const HeroSkillTemplateVO> heroSkillTemp;
  bool isLevelUp = false;
  int32_t paidForLevelUp = 0;  // nothing by those who start levelled up
  int32_t towerID = 0;
  Vec3 towerPos;
  Vec3 gravePosition;  // of the fire that returns to the post after death

 private:
  void Release() override;
  void OnEnter(ActorStatus state) override;
  void OnUpdate(ActorStatus state) override;
  void OnQuit(ActorStatus state) override;
  bool AttackOrAssault() override;
  void NextAttack() override;
  bool IsInReach(const ActorAIBase& target) const;

  void Build();
  void BuildActorInfo();
  void ReadLooks();
  void StartBorn();
  Vec3 ClampToMoveRange(Vec3 pos) const;
  void UpdateMove();
  void UpdateAssault();
  void UpdateCastSkill();
  void EndScreenEffect();
  void EnterDie();
  void EnterGrave();
  void UpdateGrave();

  std::vector<Vec3> way_points_;
  EffectRef grave_effect_;
  int32_t level_up_cost_ = 0;
  Vec3 guard_direction_{0, 0, -1};
  float black_screen_time_ = 0;
  bool in_screen_effect_ = false;
};

}  // namespace game::battle
