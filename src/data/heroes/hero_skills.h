#pragma once

#include <cstdint>
#include <optional>

#include "data/heroes/hero_store.h"

namespace game {

// What a hero can do at its level.
class HeroSkills : public HeroStore {
 public:
  // Slots 1 to 3 are the PvE skills, 4 to 7 the PvP skills.
  struct OpenedSkill {
    int32_t openSkillId = 0;
    int32_t openSkillIndex = 0;  // 1 to 3 within its kind
    int32_t pvx = 0;             // 1 PvE, 2 PvP
  };
  static bool IsHeroSkillOpen(int32_t heroId, int32_t heroLv, int32_t skillIndex);
  static int32_t GetSkillOpenLv(int32_t heroId, int32_t skillIndex);  // 0 for the slot that a star opens
  // A skill grows with its hero and has another id each time. This is what it is at that level.
  static int32_t GetSkillIDByHeroLv(int32_t skillId, int32_t heroLv);
  // The skill that follows, if it changes at exactly this level.
  static std::optional<int32_t> GetNextLvCanOpenSkill(int32_t curryLv, int32_t skillId);
  static int32_t GetLvUpSkillID(int32_t curryLv, int32_t skillId);  // the same, or else its last form
  // The first of the hero's skills that opens or changes at exactly this level.
  static OpenedSkill GetHeroDifOpenSkill(int32_t heroId, int32_t heroLv);
  // The form in which the hero had this skill at first; 0 if it is none of his.
  static int32_t GetSkillIDBeforLvUp(int32_t heroId, int32_t skillId);
  static int32_t GetHeroPvpSkill4IdByHeroId(int32_t heroId);  // that of slot 7, as his star has it; or 0
};

}  // namespace game
