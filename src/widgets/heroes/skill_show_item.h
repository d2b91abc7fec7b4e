#pragma once

#include <string>
#include <vector>

#include "data/heroes/hero_data.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

// Skill slots: 1 to 3 serve in battles, 4 to 6 in the arena, and 7 opens with the hero's stars.
constexpr int32_t kSkillsOfFamily = 3, kStarSkillSlot = 7;
constexpr int32_t kArenaFamily = 2;  // the battle skills are family 1
constexpr int32_t SkillSlot(int32_t index, int32_t family) {
  return index + (family == kArenaFamily ? kSkillsOfFamily : 0);
}

// Removes colour tags and every other bracketed word.
std::string WithoutBrackets(std::string_view text);

namespace MUtils {
// Null for a skill without a row.
Shared<HeroSkillInfo> makeHeroSkillInfo(int32_t heroId, int32_t heroLv, int32_t skillId, int32_t skillIndex,
                                        bool isOpen);
}  // namespace MUtils

// One skill; a tap opens the skill book. A layout leaves out what it doesn't show. The piece is `SkillCell`.
class UIHeroSkillShowItem : public Component, public PointerTarget {
 public:
  Field<UILabel> skillLvText{"skillLvText"};
  Field<UIImageCtrl> iconImage{"iconImage"};
  Field<UILabel> skillNameText{"skillNameText"};
  Field<UILabel> skillDesText{"skillDesText"};
  Field<UILabel> skillOpenConditionsText{"skillOpenConditionsText"};
  Field<Node> lockObg{"lockObg"};
  Field<UIParticleEffect> unlockEffect{"unlockEffect"};
  Field<bool> canShowSkillInfo{"canShowSkillInfo", true};
  Field<bool> isShowGray{"isShowGray", true};

  // A skill without a row leaves the cell as it is.
  void SetData(const Shared<HeroAttributeBean>& hero, int32_t skillId, int32_t skillIndex,
               int32_t addHeroLv = 0);
  void SetData(const Shared<HeroSkillInfo>& info);
  void SetData(int32_t skillId);
  void SetDataWithoutNumLabel(const Shared<HeroSkillInfo>& info);
  void LockSkill(bool isLock);
  bool SkillIsOpen() const { return shown_ && shown_->isOpen; }
  const Shared<HeroSkillInfo>& heroSkillInfo() const { return shown_; }

  void OnClick() override;

 private:
  Shared<HeroSkillInfo> shown_;
};

// A hero's three battle skills and three arena skills, each at the level that the hero has reached. A family
// without skills is hidden. The piece is `SkillCells`.
class HeroSkillCells : public Component {
 public:
  void Show(int32_t heroId, int32_t heroLv);
  void Show(const HeroAttributeBean& hero) { Show(hero.heroId, hero.lv); }
  Ref<UIHeroSkillShowItem> Cell(int32_t slot) const;  // null outside 1 to 6

 private:
  Field<Node> arenaSkills{"arenaSkills"};
};

}  // namespace game
