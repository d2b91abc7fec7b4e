#pragma once

#include <array>
#include <vector>

#include "battle/sim/skills/skill.h"

namespace game::battle {

// The skills of one actor. It stays with the pooled actor; InitSkillData starts each life.
class SkillAIBase {
 public:
  explicit SkillAIBase(ActorAIBase& actor) : myActor(actor) {}
  virtual ~SkillAIBase() = default;

  void InitSkillData();
  virtual void InitPassiveSkillData() {}
  void AddPassiveSkill(Shared<SkillManager> skill);
  void ClearPassiveSkill();
  void ReleaseSkill();  // stops the effects of all skills

  bool UpdateSkill();        // returns whether a skill plays that allows no other beside it
  void CheckPlayFlySound();  // plays the cast sounds that were to come a little later
  void ChangeCDSpeed(float newPercent) { skillCDSpeed = newPercent; }

  // The player's orders. Skills that hit a band of the screen take a ground point too.
  bool PlayHeroSkill(Vec3 pos);
  bool PlayHeroSkillDir(Vec3 dir);
  bool PlayActiveSkill(Vec3 pos);  // without the player's checks
  bool CanActiveSkill(const SkillManager& skill) const;

  // Offers an event to the passive skills; returns whether one fired.
  bool CheckAndPlayPassiveTigger(SkillTriggerConditions triggerType, int32_t param) {
    return (conditions_ >> static_cast<int32_t>(triggerType) & 1) && OfferToPassives(triggerType, param);
  }
  bool PlayPassiveSkilll(Shared<SkillManager> passiveSkill);
  // These two search `passiveSkills` only.
  Shared<SkillManager> GetPassiveSkillByID(int32_t skillId) const;
  Shared<SkillManager> GetPassiveSkillByIndex(int32_t index) const;
  // Returns the first passive skill that `visit` accepts. The order decides which of several skills fires at
  // an event: 1, 2, 4, the list, 3.
  template <class Visit>
  Shared<SkillManager> FindPassive(Visit visit) const {
    for (size_t i = 0; i < passiveSkills.size() + 4; ++i) {
      if (Shared<SkillManager> skill = PassiveInOfferOrder(i); skill && visit(*skill)) return skill;
    }
    return nullptr;
  }

  template <class Visit>
  void ForEachPassive(Visit visit) const {
    FindPassive([&](SkillManager& skill) {
      visit(skill);
      return false;
    });
  }

  void Interrupt();
  void InterruptPassive();

  ActorAIBase& myActor;
  Shared<SkillManager> skill1;  // the active skill; every slot may be null
  Shared<SkillManager> passiveSkill1, passiveSkill2, passiveSkill3, passiveSkill4;
  std::vector<Shared<SkillManager>> passiveSkills;  // added by the mode's modifiers
  float skillCDSpeed = 1;
  bool isPlaying = false;

 protected:
  virtual void BuildSkills() = 0;
  // Sets the slot's skill up again when it has this id, else replaces it.
  void Build(Shared<SkillManager>& slot, SkillType type, int32_t id, int32_t order, int32_t cdModifier = 0,
             bool asAttack = false);
  void BuildListed(int32_t id, int32_t order);

 private:
  struct WaitPlayAudioStruct {
    int32_t ticksLeft, soundId;
  };

  const Shared<SkillManager>& PassiveInOfferOrder(size_t index) const;
  void ListenFor(const SkillManager& skill);
  bool OfferToPassives(SkillTriggerConditions triggerType, int32_t param);
  bool IsHeldBackByCast(SkillTriggerConditions triggerType, int32_t param) const;
  void AnnounceCast(const SkillManager& skill, Vec3 aim);

  uint64_t conditions_ = 0;  // a bit for each trigger condition that some passive skill has
  std::vector<WaitPlayAudioStruct> waiting_sounds_;
};

class SkillAIHero : public SkillAIBase {
 public:
  using SkillAIBase::SkillAIBase;
  void InitPassiveSkillData() override;  // also after a level-up

 private:
  void BuildSkills() override;
};

// For monsters, NPCs and summons.
class SkillAIBoss : public SkillAIBase {
 public:
  using SkillAIBase::SkillAIBase;

 private:
  void BuildSkills() override;
};

// For the traps and machines of a level.
class SkillAIInteractive : public SkillAIBase {
 public:
  using SkillAIBase::SkillAIBase;

 private:
  void BuildSkills() override;
};

}  // namespace game::battle
