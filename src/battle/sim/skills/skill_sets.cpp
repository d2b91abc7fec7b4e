/*
 * Chooses the skill ids that go into an actor's slots and hands them to Build and BuildListed. An
 * id starts in the actor's own table row and may be replaced by the mode's modifiers; for a hero
 * it is then raised to his level, and a passive one may be upgraded as well. Heroes keep the
 * passive part in a method of its own so that a level-up can repeat it without touching the active
 * skill. An actor whose row is missing gets no skills here.
 */
#include "battle/sim/actors/hero.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/rules/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int64_t kLastGuideHeroKey = 999;  // the guide's heroes have all their skills
constexpr size_t kAttackSlot = 2;           // its skill stands in for the normal attack
constexpr int32_t kTriggeredByClick = 1;

std::span<const int32_t> ModeSkills(const ActorAIBase& actor, PVEEffectType type) {
  return actor.world.modifiers->GetModifyValueByActor(actor, type);
}

int32_t ActiveSkillInMode(const ActorAIBase& actor, int32_t own) {
  const auto ids = ModeSkills(actor, PVEEffectType::PVEET_ReplaceActiveSkill);
  return ids.empty() ? own : ids.front();
}

// The mode's list goes by slot, and a missing entry or one below 1 keeps the actor's own skill.
// With the list {0, 70}, slot 0 keeps its own, slot 1 gets 70 and later slots keep theirs.
int32_t PassiveSkillInMode(const ActorAIBase& actor, size_t slot, int32_t own) {
  const auto ids = ModeSkills(actor, PVEEffectType::PVEET_ReplacePassiveSkill);
  return slot < ids.size() && ids[slot] >= 1 ? ids[slot] : own;
}

int32_t UpgradedSkill(const HeroAI& hero, int32_t id) {
  const auto row = hero.isLevelUp ? SkillTemplateVODataCenter::GetTemplateVO(id, false) : nullptr;
  return row && row->pveUpgradeSkillId != 0 ? row->pveUpgradeSkillId : id;
}

}  // namespace

void SkillAIHero::BuildSkills() {
  const Ptr<const HeroAI> hero = myActor.As<HeroAI>();
  if (!hero->heroSkillTemp) return;
  const int32_t id =
      SkillAtHeroLevel(ActiveSkillInMode(myActor, hero->heroSkillTemp->skill1), hero->heroLevel);
  Build(skill1, SkillType::Active, id, 0, myActor.world.waveData.activeSkillCD);
  // The passive step leaves a slot alone when the hero may not use its skill, so without this a
  // pooled actor could keep a skill from an earlier life.
  passiveSkill1 = passiveSkill2 = passiveSkill3 = passiveSkill4 = nullptr;
  InitPassiveSkillData();
}

void SkillAIHero::InitPassiveSkillData() {
  const Ptr<const HeroAI> hero = myActor.As<HeroAI>();
  if (!hero->heroSkillTemp) return;
  const HeroSkillTemplateVO& row = *hero->heroSkillTemp;
  const std::array own = {row.skill2, row.skill3, row.skill4, row.skill5};
  const std::array slots = {&passiveSkill1, &passiveSkill2, &passiveSkill3, &passiveSkill4};
  for (size_t i = 0; i < slots.size(); ++i) {
    Shared<SkillManager>& slot = *slots[i];
    // The slot is emptied before Build sees it, so a skill with an unchanged id is made anew
    // instead of being set up again, and a slot that is not rebuilt stays empty.
    if (slot && hero->isLevelUp) std::exchange(slot, nullptr)->ClearSkillEffect();
    const int32_t id = SkillAtHeroLevel(PassiveSkillInMode(myActor, i, own[i]), hero->heroLevel);
    // The test takes the id before the upgrade. The attack slot skips it, so a hero gets that
    // skill in any case.
    if (i == kAttackSlot || hero->heroKey <= kLastGuideHeroKey || myActor.CanUseSkill(id))
      Build(slot, SkillType::Passive, UpgradedSkill(*hero, id), static_cast<int32_t>(i) + 1, 0,
            i == kAttackSlot);
  }
  ClearPassiveSkill();  // or a level-up would list them twice
  // The order numbers go on from the slots: 0 is the active skill, 1 to 4 are the passive slots.
  int32_t order = 5;
  for (const int32_t id : ModeSkills(myActor, PVEEffectType::PVEET_AppendPassiveSkill))
    BuildListed(UpgradedSkill(*hero, SkillAtHeroLevel(id, hero->heroLevel)), order++);
}

// Ids are used as they stand in the row or the mode's list, with no step for level or upgrade.
// Three slots are filled, so the added skills start at order 4.
void SkillAIBoss::BuildSkills() {
  const auto row = StaticDataCenter::GetMonsterTemplate(myActor.actorInfo.myId);
  if (!row) return;
  Build(skill1, SkillType::Active, ActiveSkillInMode(myActor, row->skill1), 0);
  Build(passiveSkill1, SkillType::Passive, PassiveSkillInMode(myActor, 0, row->skill2), 1);
  Build(passiveSkill2, SkillType::Passive, PassiveSkillInMode(myActor, 1, row->skill3), 2);
  Build(passiveSkill3, SkillType::Passive, PassiveSkillInMode(myActor, 2, row->skill4), 3);
  int32_t order = 4;
  for (const int32_t id : ModeSkills(myActor, PVEEffectType::PVEET_AppendPassiveSkill))
    BuildListed(id, order++);
}

// The row has a single skill. A click makes it the active one; with any other trigger it becomes a
// passive skill that waits for its event.
void SkillAIInteractive::BuildSkills() {
  const auto row = StaticDataCenter::GetSceneInteractiveTemplate(myActor.actorInfo.myId);
  if (!row) return;
  if (row->triggerType == kTriggeredByClick) return Build(skill1, SkillType::Active, row->skillId, 0);
  Build(passiveSkill1, SkillType::Passive, row->skillId, 1);
}

}  // namespace game::battle
