/*
 * Builds the staged fight and the table rows that the mechanics tests share. Rows get fresh ids
 * and go into the global tables; skills and buffs are then created from those ids, so a row must
 * be added before it is used. `Afflict` rests on `AddBuff` and `Give`, and `Cast` on `Teach`,
 * which itself calls `AddSkill`.
 */
#include "battle/sim/mechanics/fixture.h"

namespace game::battle {

MechanicsTest::MechanicsTest() {
  walker.hp = kHp;
  walker.moveSpeed = walker.colliderRadius = 0;
  wave.startMana = 5;
}

void MechanicsTest::Begin() {
  Open();
  hero = &Send(kArcher, 1);
  Fight();
  hero->position = {500, 0, 0};
  hero->forward = {1, 0, 0};
  hero->targetType = ActorAIBase::TargetNone;
  hero->actorInfo.attack = 100;
  hero->actorInfo.colliderRadius = 0;
  hero->actorInfo.curHp = hero->actorInfo.maxHp = kHp;
  // Comes after the changes above, since `Lost` and the buffs measure against this copy.
  hero->actorInfoBackUp = hero->actorInfo;
  battle->ClearEvents();
}

MonsterAI& MechanicsTest::Dummy(float x, float z) {
  MonsterAI& monster = *World().CreateMonster(kWalker, 1, x, {x, 0, z}, 0);
  monster.ChangeState(ActorStatus::Move);
  return monster;
}

int32_t MechanicsTest::Playing(int32_t effectId) {
  int32_t count = 0;
  World().effects->ForEachPlaying(
      [&](const EffectData& effect) { count += effect.GetEffectId() == effectId; });
  return count;
}

int32_t MechanicsTest::AddSkill(SkillRows rows) {
  // One id serves all six rows, so the number returned also finds the skill's effect in `Playing`.
  // The counter does not restart with `Begin`, and no row replaces an earlier one.
  const int32_t id = ++last_id;
  rows.skill.skillId = rows.control.skillId = rows.skill.effectId = rows.show.effectID = id;
  rows.skill.targetId1 = rows.target.targetId = rows.skill.effectId1 = rows.effect.effectId = id;
  rows.skill.triggerId1 = rows.trigger.triggerId = id;
  SkillTemplateVODataCenter::AddTemplateVO(id, rows.skill);
  SkillControlTemplateVODataCenter::AddTemplateVO(id, rows.control);
  SkillTargetTemplateVODataCenter::AddTemplateVO(id, rows.target);
  SkillEffectTemplateVODataCenter::AddTemplateVO(id, rows.effect);
  SkillTriggerTemplateVODataCenter::AddTemplateVO(id, rows.trigger);
  EffectTemplateVODataCenter::AddTemplateVO(id, rows.show);
  return id;
}

int32_t MechanicsTest::AddBuff(BuffType type, SkillBuffTemplateVO row) {
  row.buffId = ++last_id;
  row.type = static_cast<int32_t>(type);
  row.stack = std::max(row.stack, 1);
  SkillBuffTemplateVODataCenter::AddTemplateVO(row.buffId, row);
  return row.buffId;
}

Shared<SkillManager> MechanicsTest::Teach(ActorAIBase& actor, const SkillRows& rows) {
  // A trigger condition of 0 means an active skill, which takes the place of `skill1`; passives
  // are added to a list.
  const bool passive = rows.trigger.condition != 0;
  const auto skill =
      SkillManager::CreateSkill(passive ? SkillType::Passive : SkillType::Active, AddSkill(rows));
  skill->SetSkillInfo(actor, 0, 0);
  if (passive) {
    actor.skillAI->AddPassiveSkill(skill);
  } else {
    actor.skillAI->skill1 = skill;
  }
  return skill;
}

Shared<SkillManager> MechanicsTest::Cast(ActorAIBase& actor, const SkillRows& rows, Vec3 aim) {
  const auto skill = Teach(actor, rows);
  EXPECT_TRUE(skill->StartSkillEffects(aim));
  return skill;
}

void MechanicsTest::Give(ActorAIBase& actor, int32_t buffId, ActorAIBase* caster) {
  // A buff enters through a skill stage, so a default skill is made just to name the caster.
  const auto skill = SkillManager::CreateSkill(SkillType::Active, AddSkill({}));
  skill->SetSkillInfo(caster ? *caster : *hero, 0, 0);
  actor.buffManager.AddBuff(*skill->stages[0], buffId);
}

void MechanicsTest::Afflict(ActorAIBase& actor, BuffType type, const SkillBuffTemplateVO& row) {
  Give(actor, AddBuff(type, row));
  Run(1);
}

}  // namespace game::battle
