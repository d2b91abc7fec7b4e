#pragma once

#include "data/heroes/hero_data.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid_item.h"

namespace game {

struct GrowupStarTemplateVO;

// A skill's name and description, from a list of HeroSkillInfo with `varyH`. The piece is `SkillText`.
class HeroSkillDesCtrl : public UISuperGridItemCtrl {
 public:
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> descLabel{"descLabel"};

  void SetInfo() override;
  void SetData(const HeroSkillInfo& skillInfo);
};

// What one star-up brings.
struct HeroUpgradeInstruction : Record {
  enum Status : int32_t { kLocked, kNext, kUnlocked };

  int32_t skillId = 0;
  std::string text;
  Ptr<const HeroTemplateVO> heroTmpl;
  Ptr<const GrowupStarTemplateVO> growupTmpl;
  int32_t status = kLocked;
};

// Shows one, from a list with `varyH`. The piece is `StarUpText`.
class HeroUpgradeInstructionCtrl : public UISuperGridItemCtrl {
 public:
  Field<Node> lockedGrup{"lockedGrup"};  // the mark of each status
  Field<Node> unlockingGrup{"unlockingGrup"};
  Field<Node> unlockedGroup{"unlockedGroup"};
  Field<UILabel> labelTitle1{"labelTitle1"};
  Field<UILabel> labelTitle2{"labelTitle2"};
  Field<UILabel> labelDesc{"labelDesc"};

  void SetInfo() override;
  // By `unlockSkill` of the table of star-ups: 1 to 5 are the skills of battles, 11 to 13 those of the arena.
  static int32_t GetSkillId(const HeroTemplateVO& heroTemp, int32_t skillOpenSign);
};

}  // namespace game
