#pragma once

#include <functional>

#include "battle/sim/actors/hero.h"
#include "battle/sim/arena.h"
#include "battle/sim/buffs/buff.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/skills/skill_enums.h"
#include "battle/sim/skills/skill_holder.h"
#include "tables/rows/skills.h"

namespace game::battle {

// The number of an enumerator, as rows hold it: .type = +Effect::Buff.
template <class E>
requires std::is_enum_v<E>
constexpr int32_t operator+(E value) { return static_cast<int32_t>(value); }

// A running fight in which nobody acts by itself: a hero with attack 100 at (500, 0) who looks along +x, and
// monsters that stand still with 10000 hit points. Both have radius 0 and height 0 to keep distances plain.
class MechanicsTest : public ArenaTest {
 protected:
  using Effect = SkillEffectPoint;
  using Target = SkillTargetType;
  using When = SkillTriggerConditions;
  using Shape = SkillRangeType;
  using Center = SkillRangeCenter;
  static constexpr int64_t kHp = 10000;

  struct SkillRows {
    SkillTargetTemplateVO target{.targetType = +Target::EnemyAll,
                                 .castRange = +Shape::Circle,
                                 .castCenter = +Center::mine};  // every enemy
    SkillEffectTemplateVO effect{.type = +Effect::Damage, .numberValue = 100};
    SkillTemplateVO skill{};
    SkillTriggerTemplateVO trigger{};  // with a condition the skill is passive
    SkillControlTemplateVO control{};
    EffectTemplateVO show{};
  };

  MechanicsTest();
  void Begin();  // starts afresh
  BattleWorld& World() { return battle->World(); }
  MonsterAI& Dummy(float x, float z = 0);
  static int64_t Lost(const ActorAIBase& actor) {
    return actor.actorInfoBackUp.curHp - actor.actorInfo.curHp;
  }
  static void Kill(ActorAIBase& actor) { actor.Hurt(nullptr, 1e6); }
  int32_t Playing(int32_t effectId);

  // These add rows under a new id, which they return.
  int32_t AddSkill(SkillRows rows);
  int32_t AddBuff(BuffType type, SkillBuffTemplateVO row = {});  // one layer unless the row says more

  Shared<SkillManager> Teach(ActorAIBase& actor, const SkillRows& rows);
  Shared<SkillManager> Cast(ActorAIBase& actor, const SkillRows& rows, Vec3 aim = {});
  void Give(ActorAIBase& actor, int32_t buffId, ActorAIBase* caster = nullptr);  // the hero by default
  void Afflict(ActorAIBase& actor, BuffType type,
               const SkillBuffTemplateVO& row = {});  // runs its first tick

  Ptr<HeroAI> hero;
  int32_t last_id = 880000;
};

}  // namespace game::battle
