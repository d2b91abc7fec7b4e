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

}  // namespace game
