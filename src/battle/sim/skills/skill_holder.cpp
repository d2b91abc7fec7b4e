/*
 * Manages the skills of one actor: one active skill, four fixed passive slots and a list of
 * further passives. InitSkillData builds them and notes which events they wait for. The player's
 * orders go through PlayHeroSkill or PlayHeroSkillDir, while OfferToPassives picks at most one
 * passive skill for an event. Both ways start the stages first and then announce the cast, which
 * is itself an event for the passives. UpdateSkill gives the skills their tick in a fixed order
 * and stops at one that tolerates no other beside it.
 */
#include "battle/sim/skills/skill_holder.h"

#include "battle/sim/effects/animation.h"
#include "battle/sim/geometry.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

// By the codes of the column `actType`.
AniType AnimationOfPassive(int32_t actType) {
  switch (actType) {
    case 3: return AniType::Skill1;
    case 4: return AniType::Skill2;
    case 6: return AniType::Skill3;
    case 10: return AniType::Attack1;
    default: return AniType::Idle;
  }
}

// Only the first stage decides.
bool HitsScreenBand(const SkillManager& skill) {
  const auto& stage = skill.stages[0];
  return stage && (stage->Shape() == SkillRangeType::ThroughScreen ||
                   stage->Shape() == SkillRangeType::ThroughScreenUpDown);
}

}  // namespace

void SkillAIBase::InitSkillData() {
  skillCDSpeed = 1;
  isPlaying = false;
  // ListenFor only ever adds bits, so old ones must go before BuildSkills. The listed passives are
  // emptied too, or a rebuild would append them a second time. The fixed slots stay, so that Build
  // can reuse their skills.
  conditions_ = 0;
  waiting_sounds_.clear();
  ClearPassiveSkill();
  BuildSkills();
}

// A slot that already holds this id keeps its record, but SetSkillInfo still resets its cooldown
// and stages. `asAttack` is passed twice on purpose of effect: a skill that counts as a normal
// attack is also left alone by an elite battle's modifiers.
void SkillAIBase::Build(Shared<SkillManager>& slot, SkillType type, int32_t id, int32_t order,
                        int32_t cdModifier, bool asAttack) {
  if (id <= 0) {
    slot = nullptr;
  } else if (!slot || slot->SkillId() != id) {
    slot = SkillManager::CreateSkill(type, id, asAttack, asAttack, myActor.world.TakeSkill());
  }
  if (!slot) return;
  ListenFor(*slot);
  slot->SetSkillInfo(myActor, cdModifier, order);
}

void SkillAIBase::BuildListed(int32_t id, int32_t order) {
  Shared<SkillManager> skill;
  Build(skill, SkillType::Passive, id, order);
  AddPassiveSkill(std::move(skill));
}

void SkillAIBase::ListenFor(const SkillManager& skill) {
  const auto bit = static_cast<uint32_t>(skill.Condition());
  // Without a trigger row Condition answers Always, which must not be noted as an event. A shift
  // by 64 or more is undefined, and a negative code becomes a huge unsigned number that the same
  // test drops. OnAttack, code 1, sets the bit of value 2.
  if (skill.skillTriggerTemp && bit < 64) conditions_ |= uint64_t{1} << bit;
}

void SkillAIBase::AddPassiveSkill(Shared<SkillManager> skill) {
  // Keeps null out of the list; GetPassiveSkillByID reads its entries without a test.
  if (!skill) return;
  ListenFor(*skill);
  passiveSkills.push_back(std::move(skill));
}

void SkillAIBase::ClearPassiveSkill() { passiveSkills.clear(); }

// The order is passiveSkill1, 2 and 4, then the list, then passiveSkill3. With two listed skills,
// indexes 3 and 4 are theirs and 5 is passiveSkill3. Higher indexes give passiveSkill3 again, so a
// loop must end after size + 4 entries.
const Shared<SkillManager>& SkillAIBase::PassiveInOfferOrder(size_t index) const {
  if (index < 3) return index == 0 ? passiveSkill1 : index == 1 ? passiveSkill2 : passiveSkill4;
  return index - 3 < passiveSkills.size() ? passiveSkills[index - 3] : passiveSkill3;
}

Shared<SkillManager> SkillAIBase::GetPassiveSkillByID(int32_t skillId) const {
  for (const auto& skill : passiveSkills) {
    if (skill->SkillId() == skillId) return skill;
  }
  return nullptr;
}

Shared<SkillManager> SkillAIBase::GetPassiveSkillByIndex(int32_t index) const {
  return index >= 0 && index < std::ssize(passiveSkills) ? passiveSkills[index] : nullptr;
}

void SkillAIBase::ReleaseSkill() {
  if (skill1) skill1->ClearSkillEffect();
  ForEachPassive([](SkillManager& skill) { skill.ClearSkillEffect(); });
}

bool SkillAIBase::UpdateSkill() {
  // The copy keeps a skill alive whose own stage rebuilds the slots.
  const auto blocks = [this](const Shared<SkillManager> skill) {
    if (!skill || !skill->UpdateSkill(skillCDSpeed)) return false;
    isPlaying = true;
    return skill->skillTemp->skillCoexistence == 0;
  };
  // SkillManager::UpdateSkill also runs the cooldown, so the skills after a blocking one don't
  // cool down in that tick.
  for (const auto* slot : {&skill1, &passiveSkill1, &passiveSkill2, &passiveSkill3, &passiveSkill4}) {
    if (*slot && blocks(*slot)) return true;
  }
  // Goes by index because a stage that rebuilds the skills can change the list, which would leave
  // an iterator dangling.
  for (size_t i = 0; i < passiveSkills.size(); ++i) {
    if (blocks(passiveSkills[i])) return true;
  }
  // A playing skill that tolerates others doesn't count here: isPlaying stays true only when a
  // blocking one ended the method earlier.
  return isPlaying = false;
}

void SkillAIBase::CheckPlayFlySound() {
  // Runs backwards so that an erase doesn't shift entries that are still to be visited.
  for (size_t i = waiting_sounds_.size(); i-- > 0;) {
    if (--waiting_sounds_[i].ticksLeft > 0) continue;
    myActor.world.PlaySound(waiting_sounds_[i].soundId);
    waiting_sounds_.erase(waiting_sounds_.begin() + i);
  }
}

void SkillAIBase::AnnounceCast(const SkillManager& skill, Vec3 aim) {
  isPlaying = true;
  myActor.world.Emit({.kind = EventKind::SkillCast,
                      .actor = myActor.Id(),
                      .id = skill.SkillId(),
                      .value = static_cast<int32_t>(skill.skillType),
                      .position = aim});
  const SkillControlTemplateVO& control = *skill.skillCtrlTemp;
  if (control.flyTimeSound < 1) {
    myActor.world.PlaySound(control.SoundID);
  } else {
    waiting_sounds_.push_back({TicksOfMilliseconds(control.flyTimeSound), control.SoundID});
  }
  // Comes last because it may start a passive skill, which then makes its own announcement after
  // this one is complete.
  CheckAndPlayPassiveTigger(SkillTriggerConditions::OnCastSkill, skill.SkillId());
}

bool SkillAIBase::CanActiveSkill(const SkillManager& skill) const {
  return skill.CanCast() && myActor.IsAvailable() && !myActor.CannotCastSkill();
}

bool SkillAIBase::PlayHeroSkill(Vec3 pos) {
  if (!skill1 || !CanActiveSkill(*skill1)) return false;
  // A skill that hits a band of the screen has the actor face along negative z, wherever the
  // player pointed.
  myActor.LookTo(HitsScreenBand(*skill1) ? myActor.position + Vec3(0, 0, -1) : pos);
  myActor.RemoveAttackTarget();
  // Read before the cast, which may rebuild the slot.
  const int32_t id = skill1->SkillId();
  if (!PlayActiveSkill(Flat(pos))) return false;
  CheckAndPlayPassiveTigger(SkillTriggerConditions::OnPressSkill, 0);
  myActor.world.Emit({.kind = EventKind::SkillOrdered, .actor = myActor.Id(), .id = id});
  return true;
}

bool SkillAIBase::PlayHeroSkillDir(Vec3 dir) {
  if (!skill1 || !CanActiveSkill(*skill1)) return false;
  myActor.LookTo(myActor.position + dir);
  myActor.RemoveAttackTarget();
  // Only the direction of `dir` matters for the aim, which lies one unit from the actor.
  if (!PlayActiveSkill(myActor.position + dir.Unit())) return false;
  CheckAndPlayPassiveTigger(SkillTriggerConditions::OnPressSkill, 0);
  return true;
}

bool SkillAIBase::PlayActiveSkill(Vec3 pos) {
  // Holds the skill through the cast in case its own stages replace the slot.
  const Shared<SkillManager> skill = skill1;
  if (!skill || !skill->StartSkillEffects(pos)) return false;
  // Done only after the start has succeeded, so a refused cast leaves running passives alone.
  InterruptPassive();
  AnnounceCast(*skill, pos);
  myActor.CastSkill(AniType::Skill1, *skill);
  return true;
}

// While the active skill plays, the passive ones hear of nothing but its own cast.
bool SkillAIBase::IsHeldBackByCast(SkillTriggerConditions triggerType, int32_t param) const {
  using enum SkillTriggerConditions;
  if (!skill1 || !skill1->isPlaying) return false;
  // OnPressSkill has to pass because PlayHeroSkill raises it when the skill already plays.
  // OnCastSkill passes only with the active skill's id, so the cast of a passive is held back.
  return triggerType != OnPressSkill && (triggerType != OnCastSkill || param != skill1->SkillId());
}

bool SkillAIBase::OfferToPassives(SkillTriggerConditions triggerType, int32_t param) {
  if (IsHeldBackByCast(triggerType, param) || myActor.CannotCastSkill()) return false;
  // An actor who dies may no longer be available, yet his OnDie skills must still be offered the
  // event.
  if (!myActor.IsAvailable() && triggerType != SkillTriggerConditions::OnDie) return false;
  const Shared<SkillManager> chosen =
      FindPassive([&](SkillManager& skill) { return skill.CheckPassiveSkillTrigger(triggerType, param); });
  if (!chosen) return false;
  // A skill that waits for this one plays in its place.
  if (!CheckAndPlayPassiveTigger(SkillTriggerConditions::BeforeSkill, chosen->SkillId()))
    return PlayPassiveSkilll(chosen);
  // The skill that gave way starts its cooldown although it didn't play, and the event counts as
  // answered.
  chosen->StartSkillCD();
  return true;
}

bool SkillAIBase::PlayPassiveSkilll(Shared<SkillManager> passiveSkill) {
  if (!passiveSkill->StartSkillEffects(myActor.position)) return false;
  AnnounceCast(*passiveSkill, myActor.position);
  // Stages and announcement have gone ahead by now; only the animation depends on this check.
  if (myActor.IsAlive(passiveSkill->Condition()))
    myActor.CastSkill(AnimationOfPassive(passiveSkill->skillTemp->actType), *passiveSkill);
  return true;
}

void SkillAIBase::Interrupt() {
  if (!isPlaying) return;
  if (skill1) skill1->Interrupt();
  InterruptPassive();
  // A skill may refuse to be interrupted. If it is a blocking one, the next UpdateSkill sets the
  // flag again.
  isPlaying = false;
}

void SkillAIBase::InterruptPassive() {
  ForEachPassive([](SkillManager& skill) { skill.Interrupt(); });
}

}  // namespace game::battle
